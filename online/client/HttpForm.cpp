/*
 * Runs one method on a worker thread and the other on the UI thread once that is done. Init starts
 * the worker, Run stores its result and then sets the state, and Update polls that state each
 * frame. The state is also what guards the result: the UI thread leaves it alone until the worker
 * has finished. A failure ends in ShowError or, if ProcessError is off, in the result method.
 */
#include "online/client/HttpForm.h"

#include "base/app/IApplication.h"
#include "base/app/dialogs/Dialog.h"
#include "base/graphics/Graphics.h"
#include "base/port/UiThread.h"
#include "base/resources/Tarvexlib.h"
#include "framework/world/surfaces/TfGameView.h"
#include "online/http/Http.h"

namespace tarvex::framework {
namespace {

/// Never empty: the player is to be told something.
Text ErrorForPlayer(const std::exception& error) {
    // Fetched even if the exception has a message of its own, so that it is popped in either case.
    const Text ofRequest = Http::PopErrorText();
    const auto* own = dynamic_cast<const TarvexException*>(&error);
    if (own && !own->DisplayMessage().IsEmpty()) return own->DisplayMessage();
    return ofRequest.IsEmpty() ? Text(u"通信エラーが発生しました") : ofRequest;
}

void DrawTransmission(Graphics& g, int frame) {
    const Size view = TfGameView::GameSize();
    const int x = view.Width / 2, y = view.Height / 2;
    g.PushOrigin(0, 0, false);
    g.PushFont(10);
    const Finally pop([&] {
        g.PopFont();
        g.PopOrigin();
    });
    {
        g.PushMatrix(Matrix::Scale(0.5f, 0.5f));
        const Finally unscale([&] { g.PopMatrix(); });
        Tarvexlib::DrawSeb(g, x, y, Tarvexlib::CONNECTING_BG);
        // A twelfth of a turn every two frames: frame 7 gives 7 / 2 % 12 * 30 = 90 degrees.
        g.PushMatrix(Matrix::Rotate(static_cast<float>(frame / 2 % 12 * 30)));
        const Finally unturn([&] { g.PopMatrix(); });
        Tarvexlib::DrawSeb(g, x, y, Tarvexlib::CONNECTING_ANIM);
    }
    const Text word = u"Transmission";
    g.SetColor(255, 255, 255);
    // From no dots to three, one more every four frames. The word is centred without them, so that
    // it stands still.
    g.DrawString(word + Text(u"...").Substring(0, frame / 4 % 4), x - g.StringWidth(word) / 2 - 7, y - 42);
}

}  // namespace

HttpForm::HttpForm(HttpMethod connectMethod, HttpMethod resultMethod)
    : TfFormBase(FormStyles::Dialog, FORMID_HTTP),
      connectMethod_(std::move(connectMethod)),
      resultMethod_(std::move(resultMethod)) {}

bool HttpForm::Init() {
    // Before the thread starts, or it could overwrite the worker's final state.
    threadState_ = THSTATE_RUN;
    resultData_ = {};
    // The worker holds the form too, which therefore lives until Run has returned, even if it is
    // closed earlier.
    JThread([self = Self(this)]() mutable {
        self->Run();
        RunOnUiThread(Job([&] { self = nullptr; }));  // forms end on the UI thread
    }).Start();
    SetSoftLabel(TfSoftLabel::EMPTY, TfSoftLabel::EMPTY);
    return true;
}

void HttpForm::Run() {
    try {
        if (connectMethod_) connectMethod_(*this, resultData_);
        resultData_.Succeed = true;
    } catch (const std::exception& error) {
        Log::Info(error);
        resultData_.Error = ErrorForPlayer(error);
        resultData_.Exception = std::current_exception();
    }
    // Has to be last: from here on Update may read the result.
    threadState_ = resultData_.Succeed ? THSTATE_SUCCESS : THSTATE_FAILURE;
}

bool HttpForm::Update() {
    if (threadState_ == THSTATE_NONE || threadState_ == THSTATE_RUN) return true;
    // Back to none, so that the result is handed over once.
    const bool hasFailed = threadState_.exchange(THSTATE_NONE) == THSTATE_FAILURE;
    // Before the methods below, so that a form they push isn't the one that is closed.
    Pop();
    if (hasFailed && ProcessError)
        ShowError(resultData_.Error);
    else if (resultMethod_)
        resultMethod_(*this, resultData_);
    return true;
}

void HttpForm::Draw(Graphics& g) {
    if (threadState_ != THSTATE_NONE)
        Wire::Try(u"HttpForm", [&] { DrawTransmission(g, IApplication::TotalFrames()); });
}

void HttpForm::ShowError(const Text& error) {
    Dialog::Ask(Dialog::DIALOG_ERROR, u"ｴﾗｰ", error);
}

}  // namespace tarvex::framework

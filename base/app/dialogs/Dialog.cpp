/*
 * Shows a message with buttons in one of two ways, chosen by Config::GUI_DIALOG. With the
 * platform's dialog the call waits and has the answer at once. As a form of the game, the dialog
 * enters the shared open_ list, and repeated calls of Update wait until the form is closed, then
 * hand its answer to the handler. GetButtons gives each type its captions and codes, and a link in
 * the text opens after yes or OK.
 */
#include "base/app/dialogs/Dialog.h"

#include "base/app/dialogs/DialogForm.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/input/Canvas.h"
#include "base/port/Config.h"
#include "base/text/Language.h"

#include <algorithm>
#include <utility>

namespace tarvex {

// Captions and results leave here with the same length, as callers use one index for both.
// DIALOG_YESNO with "A,B,C" gives the codes 4, 8, 8; an unknown type with "A,B" gives 0, 1.
Dialog::Buttons Dialog::GetButtons(int type, const Text& captions) {
    Buttons buttons;
    switch (type) {
        case DIALOG_INFO:
        case DIALOG_WARNING:
        case DIALOG_ERROR:
            buttons = {{u"了解"}, {BUTTON_OK}};
            break;
        case DIALOG_YESNO:
            buttons = {{u"はい", u"いいえ"}, {BUTTON_YES, BUTTON_NO}};
            break;
        case DIALOG_YESNOCANCEL:
            buttons = {{u"はい", u"いいえ", u"中止"}, {BUTTON_YES, BUTTON_NO, BUTTON_CANCEL}};
            break;
        default:
            buttons = {{u"了解"}, {BUTTON_OK}};
            if (captions.IsEmpty()) break;
            buttons.results.clear();
            for (int i = 0; i < static_cast<int>(captions.Split(u",").size()); ++i) {
                buttons.results.push_back(i);
            }
    }
    if (captions.IsEmpty()) {
        for (Text& caption : buttons.captions) {
            caption = Language::LT(caption, u"");
        }
    } else {
        buttons.captions = captions.Split(u",");
        // One caption too many answers as the last one that has a code.
        buttons.results.resize(buttons.captions.size(), buttons.results.back());
    }
    return buttons;
}

Dialog::Dialog(int type, const Text& title) : type_(type), title_(Language::TranslateText(title)) {}

void Dialog::SetText(const Text& msg) {
    // Parts after a second TAB are dropped. The link is trimmed but, unlike the message, not
    // translated.
    const std::vector<Text> parts = msg.Split(u"\t");
    msg_ = Language::TranslateText(parts[0].Trim()).Replace(u"<br>", u"\n");
    url_ = parts.size() > 1 ? parts[1].Trim() : Text();
}

Text Dialog::JoinedCaptions() const {
    if (cmds_.empty()) return nullptr;
    port::TextBuilder captions;
    for (const Text& caption : cmds_) {
        if (captions.Length() > 0) captions.Add(u',');
        captions.Add(caption);
    }
    return captions.Build();
}

int Dialog::ShowSelection() {
    if (Config::GUI_DIALOG) {
        // A handler left from an earlier Show must not receive this answer.
        onFinishMethod_ = nullptr;
        Start();
        return -1;
    }
    const int answer = TarvexPlugin::ShowDialog(type_, title_, msg_, JoinedCaptions());
    OpenLink(answer);
    // The key that closed it doesn't reach the game.
    Canvas::GetInstance().ClearKeyBuffer();
    return answer;
}

void Dialog::Show(OnFinishMethod onFinishMethod) {
    if (Config::GUI_DIALOG) {
        onFinishMethod_ = std::move(onFinishMethod);
        Start();
        return;
    }
    const int answer = ShowSelection();
    if (onFinishMethod) onFinishMethod(answer);
}

void Dialog::Start() {
    // A dialog shown again while still listed moves to the top instead of standing there twice.
    std::erase(open_, Self(this));
    open_.push_back(Self(this));
    form_ = DialogForm::Start(type_, title_, msg_, JoinedCaptions());
}

bool Dialog::Update() {
    if (form_ && !form_->IsClosed()) return false;
    // Keeps the dialog alive to the end of this method, as open_ may hold the last reference to
    // it.
    const auto self = weak_from_this().lock();
    std::erase(open_, self);
    const int answer = form_ ? form_->Result() : DialogForm::NO_RESULT;
    // Form and handler are cleared before the call, so a handler that shows this dialog again
    // doesn't lose the new ones.
    form_ = nullptr;
    if (const OnFinishMethod method = std::exchange(onFinishMethod_, nullptr)) method(answer);
    OpenLink(answer);
    return true;
}

void Dialog::OpenLink(int answer) const {
    if (!url_.IsEmpty() && (answer == BUTTON_YES || answer == BUTTON_OK)) Canvas::OpenBrowser(url_);
}

}  // namespace tarvex

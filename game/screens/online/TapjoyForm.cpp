/*
 * Shows one of two things, chosen by type_: a report that spends the ticket balance, or an offer
 * wall. The report takes its balance and loads its pictures in Init, animates in Draw, and
 * subtracts the balance once Update sees it confirmed. The wall draws nothing itself and just
 * polls the state of the offers until it can close.
 */
#include "game/screens/online/TapjoyForm.h"

#include "base/graphics/Graphics.h"
#include "base/io/AssetReader.h"
#include "base/resources/ResourceManager.h"
#include "base/resources/Seb.h"
#include "framework/core/FormManager.h"
#include "framework/core/R.h"
#include "framework/widgets/Window.h"
#include "framework/world/surfaces/TfGameView.h"
#include "game/screens/base/SubForm.h"
#include "online/client/ReportAnimation.h"

namespace game {

// The object is built once, but Init runs on every call.
MyTapjoy& MyTapjoy::GetInstance() {
    static MyTapjoy wall;
    wall.Init();
    return wall;
}

bool TapjoyForm::AcquireBalance() {
    return MyTapjoy::GetInstance().GetBalance() >= 1 && Open(TYPE_GET_TAP_JOY);
}

// Types are compared by Value, so a report and a wall don't block each other, while a second form
// of the same type is refused.
bool TapjoyForm::Open(const FormState& type) {
    FormManager& forms = FormManager::GetInstance();
    for (int i = 0; i < forms.GetFormsNum(); i++) {
        const auto open = As<TapjoyForm>(forms.GetForm(i));
        if (open && open->type_.Value == type.Value) return false;
    }
    return forms.Push(Make<TapjoyForm>(type));
}

bool TapjoyForm::Init() {
    MyFormBase::Init();
    balance_ = MyTapjoy::GetInstance().GetBalance();
    if (!IsReport()) {
        MyTapjoy::GetInstance().ShowOffers();
    } else if (balance_ < 1) {
        Pop();
    } else {
        resBilling_ = Make<ResourceManager>();
        resBilling_->Load(AssetReader::GetData(u"billing.dat").value());
    }
    return true;
}

bool TapjoyForm::Update() {
    if (!IsReport()) {
        UpdateWall();
    } else if (ReportAnimation::Confirm(frame_)) {
        // Subtracts the amount read in Init and shown to the player, not the current balance, so
        // tickets added in the meantime remain.
        MyTapjoy::GetInstance().SubBalance(balance_);
        Pop();
    }
    return true;
}

void TapjoyForm::UpdateWall() {
    const Tapjoy::OfferState state = MyTapjoy::GetInstance().GetOfferState();
    // Start and Disp mean that the wall is still busy. Other states close the form, and Failed
    // also brings up a dialog.
    if (state == Tapjoy::OfferState::Start || state == Tapjoy::OfferState::Disp) return;
    Pop();
    if (state == Tapjoy::OfferState::Failed)
        formMan_->Push(SubForm::MakeDialog(LT(u"通信に失敗しました"), u"OK"));
}

void TapjoyForm::Draw(Graphics& g) {
    using namespace ReportAnimation;
    if (!resBilling_) return;
    const WindowInfo window =
        Window::Draw(&g, 214, 118, {.title = LT(u"報告"), .side = 6, .header = 4, .footer = 7});
    const int left = window.Box.Left, top = window.Box.Top;
    // The frame wraps at the sheet's length, so the ever-growing frame_ can be passed in and the
    // animation loops.
    const auto draw = [&](int sheet, int x, int y, int frame) {
        Seb& seb = *port::At(resBilling_->seb, sheet);
        seb.Draw(g, left + x, top + y, frame % seb.GetMaxFrame());
    };
    draw(RESBILLING_FOUNDATION, 4, 6, 0);
    // The assistant holds her first frame until the jump begins.
    draw(RESBILLING_JUMP_ASSIST01, 46, 70, frame_ < kFirstJumpFrame ? 0 : frame_);
    draw(RESBILLING_TICKET, 24, 15, 0);
    draw(RESBILLING_GET, 44, 18, 0);
    if (const int spark = SparkFrame(frame_); spark >= 0) draw(RESBILLING_EFFECT00, 32, 23, spark);
    DrawName(g, LT(u"ﾁｹｯﾄ <0>枚", balance_), {117, top + 16, 100, 16}, frame_);
    DrawMessage(g, LT(u"アイテムが無事に\n届きました"), {left + 98, top + 41, 100, 30}, frame_);
    if (frame_ >= MAKET_ITEM_GET_END_FRAME2)
        R::Framework::Component::Get(R::Framework::Component::PUSH)
            ->Draw(g, window.Right - 17, window.Bottom - 14);
    TfGameView::AddTouch(TfGameView::ID_DLGCMD);
}

bool TapjoyForm::Finish() {
    // The member is cleared before the pictures are disposed of, so Draw can't use them afterwards
    // and a second call does nothing.
    if (const Ref<ResourceManager> pictures = std::exchange(resBilling_, nullptr)) pictures->Dispose();
    return true;
}

}  // namespace game

/*
 * Keeps track of the current game view, supplies the touch kinds for its surface base, and
 * remembers the marked list entry. The constructor makes the new view the one that the static
 * methods work on. TfSurfaceBase::Touches calls MakeTouchKinds once, on first use, and keeps the
 * table for later views. SetMarker stores an entry's key with the component whose code runs,
 * CheckMarker needs both to match, and DoMarker builds on the two.
 */
#include "framework/world/surfaces/TfGameView.h"

#include "base/app/IApplication.h"
#include "base/graphics/Graphics.h"
#include "framework/world/surfaces/TfGamePad.h"
#include "framework/world/surfaces/TfTouchEffect.h"

#include <utility>

namespace tarvex::framework {

TfGameView::TfGameView() {
    instance_ = this;
    if (const IApplication* app = IApplication::GetCurrentApp()) SetScaleRatio(app->GetScaleRatio());
}

TfGameView::~TfGameView() {
    TouchEffectManager::GetInstance().RemoveSurface(*this);
    // A newer view may have taken over instance_ already; it must stay registered when the older
    // one goes.
    if (instance_ == this) instance_ = nullptr;
}

TouchKinds TfGameView::MakeTouchKinds() {
    constexpr Padding kNone, kWide(5, 5, 5, 5);
    constexpr Padding kScrollBar(20, 0, 40, 0);
    std::vector<TouchKind> kinds;
    // The two flags are IsCollision and the limited view, in the order that RegistTouchComponent
    // passes them.
    for (const int id : {TID_CAMERA, TID_SCROLL, TID_SWIPEBOX, TOUCH_BACK, TID_MAINMENU, TID_SUBMENU}) {
        kinds.push_back({id, kNone, false, true});
    }
    // IsCollision is true here, so overlapping areas of the same id are divided by
    // TfSurface::Share.
    for (const int id :
         {ID_KEYPRESS, ID_KEYDOWN, ID_KEYUP, ID_ARROW, ID_PLUS, ID_MINUS, ID_OVER, ID_ARROWPRESS,
          ID_ARROWPRESS_L, ID_ARROWPRESS_R, ID_PAGE_L, ID_PAGE_R, ID_NOTES, ID_BUTTON, ID_CHAT, ID_TAB}) {
        kinds.push_back({id, kNone, true, true});
    }
    for (const int id : {ID_VSCROLLBTN, ID_TRACKBAR, ID_APPLINK, ID_BACK}) {
        kinds.push_back({id, kNone, false, false});
    }
    for (const int id : {ID_KEYCLICK, ID_UNMARKER, ID_CAMERA}) {
        kinds.push_back({id, kNone, false, true});
    }
    for (const int id : {ID_VSCROLLBAR, ID_VSCROLLBAR2, ID_VSCROLLBAR3}) {
        kinds.push_back({id, kScrollBar, false, true});
    }
    // Left, top, right, bottom
    kinds.push_back({ID_DLGPAGE, {80, 120, 80, 20}, true, true});
    kinds.push_back({ID_DLGCMD, {31, 18, 31, 18}, true, true});
    kinds.push_back({ID_DLGSEL, {16, 8, 16, 8}, true, true});
    kinds.push_back({ID_LIST, {240, 10, 240, 10}, true, true});
    kinds.push_back({ID_SLIST, {80, 3, -10, 3}, true, true});
    kinds.push_back({ID_SHARE_BUTTON, kWide, false, false});

    // Up to VALUE_TAB a name's position equals its kind number: VALUE_PAGE is 12 << 16 and stands
    // at index 12. Keep the order when adding names.
    return {std::move(kinds),
            {u"VALUE_KEY", u"VALUE_SELECT", u"VALUE_SELECT2", u"VALUE_SELECT3", u"VALUE_SCROLL",
             u"VALUE_CATEGORY", u"VALUE_QUALITY", u"VALUE_GAMESPEED", u"VALUE_BGM_VOLUME", u"VALUE_SE_VOLUME",
             u"VALUE_CURRENCY", u"VALUE_ORIENTATION", u"VALUE_PAGE", u"VALUE_TAB", u"VALUE_DUMMY"}};
}

Size TfGameView::GameSize() {
    return instance_ ? Size(instance_->GetGameWidth(), instance_->GetGameHeight()) : Size();
}

int TfGameView::GetSideSoftWidth() const {
    return ToInt(GetBottomSize().x);
}

int TfGameView::GetSideSoftHeight() const {
    const TfGamePad* pad = TfGamePad::GetInstance();
    if (!pad || (pad->Style != TfGamePad::Styles::Overlap && pad->Style != TfGamePad::Styles::Tiny)) return 0;
    // Converts 39 units of the pad to units of this view: with ratios 2 and 1 it is 78, plus the
    // 0.01.
    return ToInt(pad->GetScaleRatio() * 39 / GetScaleRatio() + 0.01f);
}

// --- The marked entry of a list -------------------------------------------------------------------------

void TfGameView::SetMarker(int id, int value) {
    markComponentKey_ = TouchComponent::GetKey(id, value);
    // A weak reference, so a mark doesn't keep its component alive.
    markComponentCom_ =
        UIComponent::Current ? UIComponent::Current->weak_from_this() : std::weak_ptr<UIComponent>();
}

void TfGameView::ClearMarker() {
    if (!instance_) return;
    instance_->markComponentKey_ = -1;
    instance_->markComponentCom_.reset();
    instance_->markComponentFrame_ = 0;
}

// Without a current component both sides of the second test are null, so marks set outside
// components match too.
bool TfGameView::CheckMarker(std::int64_t key) {
    return instance_ && instance_->markComponentKey_ == key &&
           Lock(instance_->markComponentCom_) == UIComponent::Current;
}

bool TfGameView::DoMarker(const TouchComponent& area) {
    if (!area.Check(TouchOption::FLAG_MARKER) || CheckMarker(area.GetKey())) return true;
    if (instance_) instance_->SetMarker(area.id, area.value);
    return false;
}

// The scale is stored with the area because drawing happens later, when the context may have
// another one.
void TfGameView::AddDelayPaintBuffer(const Graphics& g, Markers kind, const Rect& area) {
    delayPaintBuffer_.push_back({kind, area, g.GetScale()});
}

}  // namespace tarvex::framework

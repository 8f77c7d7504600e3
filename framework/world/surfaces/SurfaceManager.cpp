/*
 * Owns the game view, the pad and the banner, and fits them to the screen. Install makes the one
 * manager, and Setup must follow before the surfaces exist. A layout pass settles the orientation,
 * reads the facts of the screen, lets the pad have the last word on the style and hands the result
 * of LayOut to Apply, which writes it into the surfaces. GetAdHeight and GetSafeAreaBottom serve
 * both layout and painting, so the two agree on the band that is kept free. The player's choice of
 * rotation is static and kept in the settings.
 */
#include "framework/world/surfaces/SurfaceManager.h"

#include "base/app/IApplication.h"
#include "base/app/KeyRoom.h"
#include "base/app/OnlineServices.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/input/TouchEvent.h"
#include "base/io/SettingsStore.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/resources/Image.h"
#include "base/resources/Tarvexlib.h"
#include "framework/core/EngineTypes.h"
#include "framework/core/FormManager.h"
#include "framework/core/R.h"
#include "framework/core/TfFormBase.h"
#include "framework/widgets/TfTouchGuide.h"
#include "framework/widgets/components/TfPopupMessageComponent.h"
#include "framework/world/surfaces/TfGameBanner.h"
#include "framework/world/surfaces/TfGameView.h"
#include "framework/world/surfaces/TfTouchEffect.h"

#include <algorithm>
#include <memory>

namespace tarvex::framework {
namespace {

constexpr char16_t PREF_AUTO_ROTATION[] = u"@PREF_AUTO_ROTATION";
constexpr char16_t PREF_SCREEN_ORIENTATION[] = u"@PREF_SCREEN_ORIENTATION";
// Doubles as the sign that no orientation has been stored yet.
constexpr int kAutomatic = -1;

std::unique_ptr<SurfaceManager> instance;

IApplication& App() {
    return Checked(IApplication::GetCurrentApp());
}

constexpr int kFittingAd = 4;  // the size that fits a wide screen, too

/// Pixels of the banner that lies beside the surfaces.
int GetAdHeight() {
    // A wide screen gives room to the banner just at that size; to the callers, 0 means that there
    // is no advert to make room for.
    const bool wide = App().GetWidth() >= App().GetHeight();
    return Config::ADMOB_ENABLE && (!wide || Config::AD_SIZE == kFittingAd)
               ? OnlineServices::GetInstance().GetAdHeight()
               : 0;
}

bool IsPortrait(int orientation) {
    return orientation == 0 || orientation == 2;
}

/// The new place; the effects of a surface that changes its size go.
void Place(SurfaceBase& surface, const Rect& rect) {
    // Compared before SetSize overwrites the old size; a mere move keeps the effects.
    if (surface.GetWidth() != rect.Width || surface.GetHeight() != rect.Height)
        TouchEffectManager::GetInstance().RemoveSurface(surface);
    surface.SetLocation(rect.X, rect.Y);
    surface.SetSize(rect.Width, rect.Height);
}

}  // namespace

void SurfaceManager::Install() {
    if (instance) return;
    instance = std::make_unique<SurfaceManager>();
    GameScreen::SetInstance(instance.get());
}

void SurfaceManager::Uninstall() noexcept {
    if (!instance) return;
    Canvas& canvas = Canvas::GetInstance();
    // The canvas and GameScreen are given plain pointers, so these are withdrawn before the
    // manager is destroyed. A canvas that has another manager by now keeps it.
    if (canvas.GetSurfaceManager() == instance.get()) canvas.SetSurfaceManager(nullptr);
    GameScreen::SetInstance(nullptr);
    TouchEffectManager::GetInstance().Clear();
    instance = nullptr;
}

SurfaceManager* SurfaceManager::GetInstance() noexcept {
    return instance.get();
}

void SurfaceManager::Setup() {
    // The view marks that Setup has run, so a second call changes nothing.
    if (view_) return;
    Canvas::GetInstance().SetSurfaceManager(this);
    autoRotation_ = SettingsStore::GetInt(PREF_AUTO_ROTATION, 1) == 1;
    screenOrientation_ = SettingsStore::GetInt(PREF_SCREEN_ORIENTATION, kAutomatic);
    // The first start takes the present orientation as the fixed one and stores it. That must come
    // before GetUprightOrientation, which reads it when rotation is off.
    if (screenOrientation_ == kAutomatic) {
        screenOrientation_ = App().GetOrientation();
        SettingsStore::SetInt(PREF_SCREEN_ORIENTATION, screenOrientation_);
        SettingsStore::Save();
    }
    if (Config::SCREEN_ROTATION) App().SetOrientation(autoRotation_ ? kAutomatic : GetUprightOrientation());

    R::Framework::Load();
    using Types = EngineTypes;
    view_ = Types::GameView.Create();
    gpad_ = Types::GamePad.Create();
    gban_ = Types::GameBanner.Create();
    for (const Ref<SurfaceBase>& surface :
         {Ref<SurfaceBase>(view_), Ref<SurfaceBase>(gpad_), Ref<SurfaceBase>(gban_)})
        GetSurfaceList().Add(surface);
}

// --- What the forms ask ------------------------------------------------------------------------------------

SurfaceBase* SurfaceManager::GetView() const {
    return view_.Get();
}

void SurfaceManager::RemoveTouchEffects() {
    if (view_) TouchEffectManager::GetInstance().RemoveSurface(*view_);
}

void SurfaceManager::AddPageEffect(const TouchEvent& e, bool right) {
    view_->AddArrowEffect(*e.component, right);
}

Text SurfaceManager::NameOfTouchValue(int type) const {
    const Text name = TfGameView::Touches().NameOfValue(type);
    // A value without a name is shown as its number.
    return name ? name : ToText(type);
}

GameScreen::KeyModes SurfaceManager::GetKeyMode() const {
    return gpad_ ? gpad_->GetKeyMode() : KeyModes::None;
}

void SurfaceManager::SetDefaultKeyMode(KeyModes mode) {
    if (gpad_) gpad_->SetDefaultKeyMode(mode);
}

void SurfaceManager::UpdateTouchGuide() {
    TfTouchGuide::GetInstance().UpdateVisibility();
}

void SurfaceManager::ClearPopupMessages() {
    TfPopupMessageComponent::ClearAll();
}

// --- Layout ------------------------------------------------------------------------------------------------

/// A phone goes to full screen where its status bar would be in the way. A window has none, and stays a
/// window.
void SurfaceManager::AdjustSurfaceLayout() {
    if (!view_ || FormManager::GetInstance().GetFormsNum() == 0) return;
    AdjustOrientation();
    UpdateAdMobView();
    const float scale = App().GetScaleRatio();
    // ReadFacts takes the scale from the view, so it is set before the facts are read.
    view_->SetScaleRatio(scale);
    gpad_->SetScaleRatio(scale);
    const ScreenFacts facts = ReadFacts();
    // An empty screen keeps the last layout; working one out may divide by the height.
    if (facts.screen.Width > 0 && facts.screen.Height > 0)
        Apply(LayOut(facts, gpad_->OnUpdateStyle(ChooseStyle(facts))));
}

void SurfaceManager::UpdateAdMobView() {
    if (!FormManager::GetInstance().IsCapturing()) Canvas::GetInstance().UpdateAdMobView();
}

/// The present one, turned upright; what the player has fixed comes first.
int SurfaceManager::GetUprightOrientation() {
    // With rotation on, a present 2 stays 2, and a 1 or 3 becomes 0. With it off, a fixed 0 or 2
    // wins over the present one.
    if (!autoRotation_ && IsPortrait(screenOrientation_)) return screenOrientation_;
    const int present = App().GetOrientation();
    return IsPortrait(present) ? present : 0;
}

/// The topmost form that fills the screen decides.
void SurfaceManager::AdjustOrientation() const {
    if (Config::LANDSCAPE_GAME || !Config::SCREEN_ROTATION) return;
    const FormManager& forms = FormManager::GetInstance();
    // Counted down from the top; forms that don't fill the screen are passed over. If none fills
    // it, the orientation stays as it is.
    for (int i = forms.GetFormsNum(); --i >= 0;) {
        const Ref<TfFormBase> form = As<TfFormBase>(forms.GetForm(i));
        if (!form || !form->IsFilledScreen()) continue;
        // With adverts enabled no form turns, in line with what IsAutoRotation reports.
        const bool turns = form->CanRotatateScreen() && !Config::ADMOB_ENABLE;
        App().SetOrientation(!turns          ? GetUprightOrientation()
                             : autoRotation_ ? kAutomatic
                                             : screenOrientation_);
        return;
    }
}

ScreenFacts SurfaceManager::ReadFacts() const {
    const IApplication& app = App();
    const Canvas& canvas = Canvas::GetInstance();
    // The advert replaces the safe area and isn't added to it: an advert of 150 takes 150 even
    // where the device asks for 102. The safe area depends on the style of the last layout, as
    // Apply sets the new one later.
    const int advert = GetAdHeight(), band = advert > 0 ? advert : GetSafeAreaBottom();
    const bool wide = app.GetWidth() >= app.GetHeight();
    return {.screen = Size(canvas.GetWidth2(), canvas.GetHeight2() - band),
            .top = Config::AD_LOCATION == 0 ? advert : 0,
            .statusBar = StatusBar && !wide && !Config::LANDSCAPE_GAME ? canvas.GetStatusBarHeight() : 0,
            .scale = view_->GetScaleRatio(),
            .viewportHeight = app.GetViewport().Height,
            .keysBeside = KeyRoom::beside,
            .wide = wide,
            .landscape = Config::LANDSCAPE_GAME,
            .fullPad = FullPad,
            .pullFullPad = gpad_->PullFullPad,
            .developerKeys = Config::DEBUG && !gpad_->hide_ && !FormManager::GetInstance().IsCapturing(),
            .layoutMode = layoutMode_,
            .defaultStyle = TfGamePad::DefaultStyle};
}

void SurfaceManager::Apply(const SurfaceLayout& layout) {
    // The exchange stores the new style and hands back the old one for the comparison. The first
    // layout doesn't count as a change, so adjusted_ must be read before the next line sets it.
    const bool changed = std::exchange(gpad_->Style, layout.style) != layout.style && adjusted_;
    adjusted_ = true;
    gpad_->fullPadCapacity_ = layout.fullPadCapacity;
    gpad_->plainSize_ = layout.plainSize;
    gpad_->padHeight_ = layout.padHeight;
    Place(*view_, layout.view);
    Place(*gpad_, layout.pad);
    // A Y at the height of the screen is what TfGameBanner::Visible takes for hidden.
    const int advert = GetAdHeight();
    // Without adverts it waits below the screen.
    gban_->SetLocation(0, advert == 0                ? App().GetHeight()
                          : Config::AD_LOCATION == 0 ? 0
                                                     : layout.pad.Bottom());
    gban_->SetSize(App().GetWidth(), advert);
    if (!changed) return;

    if (const Ref<TfFormBase> form = As<TfFormBase>(FormManager::GetInstance().GetTopForm())) {
        // The surfaces are placed already, so a failure while the labels are renewed is logged and
        // doesn't stop the layout.
        try {
            form->UpdateSoftLabel();
            Canvas::GetInstance().UpdateSoftLabel();
        } catch (const std::exception& error) {
            Log::Info(u"soft keys", error);
        }
    }
    if (Config::DEBUG && gpad_->IsOverlapStyle()) gpad_->ShowDebugPanel();
}

int SurfaceManager::GetSafeAreaBottom() {
    const TfGamePad* pad = TfGamePad::GetInstance();
    // In an overlap style the surfaces reach down to the edge, with no band kept free.
    if (pad && pad->IsOverlapStyle()) return 0;
    const std::optional<Padding> insets = TarvexPlugin::GetSafeArea();
    return insets ? insets->Bottom * 3 : 0;
}

// --- Each paint --------------------------------------------------------------------------------------------

void SurfaceManager::Draw(Graphics& g) {
    const int band = gpad_ && GetAdHeight() == 0 ? GetSafeAreaBottom() : 0;
    const Ref<Image> image = band > 0 ? Tarvexlib::GetImage(Tarvexlib::SAFEAREA_BG) : nullptr;
    if (image) {
        // A low band shows just the top rows of the picture, such as 40 of 60; a band of 100
        // stretches all 60.
        const int height = std::min(band, image->GetHeight());
        g.DrawScaledImage(image, Rect(0, gpad_->GetY() + gpad_->GetHeight(), gpad_->GetWidth(), band),
                          {0, 0, image->GetWidth(), height});
    }
    SurfaceManagerBase::Draw(g);
    TouchEffectManager& effects = TouchEffectManager::GetInstance();
    effects.Draw(g);
    effects.Frame();
}

void SurfaceManager::DrawComponents(Graphics& g) {
    // Setup makes the view before the pad, so a pad proves that there is a view.
    if (gpad_ && gpad_->visibleTouchRange_ && (gpad_->IsTouch() || view_->IsTouch()))
        SurfaceManagerBase::DrawComponents(g);
}

// --- The player's choice -----------------------------------------------------------------------------------

bool SurfaceManager::IsAutoRotation() {
    return Config::SCREEN_ROTATION && !Config::ADMOB_ENABLE && autoRotation_;
}

void SurfaceManager::SetAutoRotation(bool enable) {
    if (!Config::SCREEN_ROTATION || Config::ADMOB_ENABLE) return;
    autoRotation_ = enable;
    // Turning rotation off pins the screen as it stands now; turning it on leaves the old fixed
    // value. The screen itself follows at the next AdjustOrientation.
    if (!enable) screenOrientation_ = App().GetOrientation();
    SettingsStore::SetInt(PREF_AUTO_ROTATION, enable ? 1 : 0);
    SettingsStore::SetInt(PREF_SCREEN_ORIENTATION, screenOrientation_);
    SettingsStore::Save();
}

}  // namespace tarvex::framework

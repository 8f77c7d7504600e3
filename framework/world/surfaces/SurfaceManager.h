#pragma once

#include "base/input/SurfaceManagerBase.h"
#include "base/port/Core.h"
#include "framework/core/GameScreen.h"
#include "framework/world/surfaces/SurfaceLayout.h"

namespace tarvex::framework {

class TfGameBanner;
class TfGamePad;
class TfGameView;

/// Makes the game view, the pad and the banner, and lays them out before each paint.
class SurfaceManager : public SurfaceManagerBase, public GameScreen {
  public:
    /// TarvexEngine::Awake makes the manager; the forms know it as the GameScreen from then on.
    static void Install();
    /// With the surfaces.
    static void Uninstall() noexcept;
    /// Null before that.
    static SurfaceManager* GetInstance() noexcept;

    // --- GameScreen -------------------------------------------------------------------------------------

    void Setup() override;
    SurfaceBase* GetView() const override;
    void RemoveTouchEffects() override;
    void AddPageEffect(const TouchEvent& e, bool right) override;
    Text NameOfTouchValue(int type) const override;
    KeyModes GetKeyMode() const override;
    void SetDefaultKeyMode(KeyModes mode) override;
    void UpdateTouchGuide() override;
    void ClearPopupMessages() override;

    // --- Each paint -------------------------------------------------------------------------------------

    void Draw(Graphics& g) override;
    void DrawComponents(Graphics& g) override;

    /// Lets the advert follow the screen, except while pictures are taken.
    void UpdateAdMobView();

    /// The view is held to the height of the base viewport.
    void SetLayoutMode(bool enable) noexcept { layoutMode_ = enable; }
    bool IsLayoutMode() const noexcept { return layoutMode_; }

    /// The player's choice: screens that may turn follow the device.
    static void SetAutoRotation(bool enable);
    static bool IsAutoRotation();
    /// Pixels below all surfaces that the device needs.
    static int GetSafeAreaBottom();

  protected:
    void AdjustSurfaceLayout() override;

  private:
    static int GetUprightOrientation();
    void AdjustOrientation() const;
    ScreenFacts ReadFacts() const;
    void Apply(const SurfaceLayout& layout);

    Ref<TfGameView> view_;
    Ref<TfGamePad> gpad_;
    Ref<TfGameBanner> gban_;
    bool layoutMode_ = false;
    bool adjusted_ = false;  // at least one layout has run

    static inline bool autoRotation_ = true;
    static inline int screenOrientation_ = -1;  // while the screen doesn't turn
};

}  // namespace tarvex::framework

#pragma once

#include "base/input/SurfaceBase.h"
#include "base/input/developer/PaintMode.h"
#include "base/port/Core.h"
#include "base/port/Vector.h"
#include "base/types/Rect.h"

#include <optional>
#include <vector>

namespace tarvex {

/// The surfaces of the screen in their drawing order, and the touch cycle over them.
class SurfaceManagerBase {
  public:
    SurfaceManagerBase() = default;
    SurfaceManagerBase(const SurfaceManagerBase&) = delete;
    SurfaceManagerBase& operator=(const SurfaceManagerBase&) = delete;
    virtual ~SurfaceManagerBase() = default;

    Vector<Ref<SurfaceBase>>& GetSurfaceList() noexcept { return surfaceList_; }
    const Vector<Ref<SurfaceBase>>& GetSurfaceList() const noexcept { return surfaceList_; }
    /// The one that is being drawn; null outside.
    static SurfaceBase* CurrentSurface() noexcept { return currentSurface_; }

    // Layout
    void DoAdjustSurfaceLayout();
    /// The smallest rectangle around all surfaces.
    Rect GetBoundingRect() const;

    // Each paint
    void ClearTouchComponent();
    void BeginTouchRegist(Graphics& g);
    void EndTouchRegist(Graphics& g);
    virtual void Draw(Graphics& g);
    /// Shows the touch areas.
    virtual void DrawComponents(Graphics& g);

    /// One touch cycle.
    void DoEvents();
    /// In the next cycle, for the area under the mouse.
    void TurnWheel(const WheelTurn& wheel) noexcept { wheel_ = wheel; }
    const PaintMode& GetPaintMode() const noexcept { return paintMode_; }

    void OnKeyDown(int key);
    void OnKeyUp(int key);
    void OnKeyDown(int keyCode, const KeyEvent& evt);
    void OnKeyUp(int keyCode, const KeyEvent& evt);

    /// Draws each surface inside an immediate-mode section of its own.
    static bool IsAutoGLRender() noexcept { return autoGLRender_; }
    static void SetAutoGLRender(bool use, bool clipEnable) noexcept {
        autoGLRender_ = use, autoGLRenderClipEnable_ = clipEnable;
    }

    // The band that covers the lower end of a screen without bezel
    static bool IsDrawAutoSafeArea();
    static void UpdateAutoSafeArea();
    /// Pixels; the index counts left, top, right, bottom.
    static int GetAutoSafeArea(int safeIndex);

    // The screen turns without our help.
    static void CheckScreenRotation(bool /*skip*/ = false) {}
    static void DisposeRotatingBuffer() {}
    static constexpr bool CheckRotatingBuffer() noexcept { return false; }
    static constexpr bool IsRotating() noexcept { return false; }
    static constexpr bool CheckNativeRotation() noexcept { return true; }

  protected:
    virtual void AdjustSurfaceLayout() = 0;

  private:
    void DrawDeveloperAids(Graphics& g) const;

    Vector<Ref<SurfaceBase>> surfaceList_;
    std::vector<Ref<TouchComponent>> components_;  // work list of the cycle
    WheelTurn wheel_;
    PaintMode paintMode_;

    static inline bool autoGLRender_ = false, autoGLRenderClipEnable_ = false;
    static inline SurfaceBase* currentSurface_ = nullptr;
    static inline std::optional<Padding> safeArea_;
};

}  // namespace tarvex

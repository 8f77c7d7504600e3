#pragma once

#include "base/port/Core.h"

namespace tarvex {

class Image;
class Offscreen;
class UIComponent;

/// How a component draws itself into a picture of its own, and that picture. It exists while this is enabled
/// and a container holds the component.
class UIOffscreen {
  public:
    explicit UIOffscreen(UIComponent& component) noexcept : com_(component) {}
    UIOffscreen(const UIOffscreen&) = delete;
    UIOffscreen& operator=(const UIOffscreen&) = delete;
    ~UIOffscreen();

    // Each change makes the picture anew.
    bool Enable() const noexcept { return enable_; }
    void SetEnable(bool enable);
    /// Pixels a unit.
    int Density() const noexcept { return density_; }
    void SetDensity(int density);
    /// Among all off-screen pictures.
    int Order() const noexcept { return order_; }
    void SetOrder(int order);
    void ResetOffscreen();
    /// Paints it now.
    void Render();

    /// Null while there is none.
    Ref<tarvex::Image> Image() const;
    Ref<Offscreen> Object;

  private:
    UIComponent& com_;
    int order_ = 0, density_ = 1;
    bool enable_ = false;
};

}  // namespace tarvex

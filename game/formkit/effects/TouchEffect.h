#pragma once

#include "game/formkit/Kit.h"

#include <vector>

namespace MyFormEditor {

/// The ripple where a finger went down.
struct TouchEffect {
    static constexpr int MAX_FRAME = 15;

    int TouchX = 0, TouchY = 0;
    int frame_ = 0;

    /// True when it has ended.
    bool Update() { return ++frame_ >= MAX_FRAME; }
    void Draw(Graphics& g, const Ref<Image>& image) const;
};

class TouchEffectControler {
  public:
    /// Adds a ripple for a new press, once between two draws.
    void Update();
    /// Where the pointer is.
    void AddTouchEffect();
    /// Ages them, too.
    void Draw(Graphics& g);

  private:
    std::vector<TouchEffect> listTouchEffects_;
    bool isDrawed_ = true;
};

}  // namespace MyFormEditor

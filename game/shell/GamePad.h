#pragma once

#include "framework/core/TfSoftLabel.h"
#include "framework/world/surfaces/TfGamePad.h"
#include "game/Prelude.h"

namespace game {

/// The captions of soft keys that the game adds.
struct Soft : TfSoftLabel {
    static constexpr SoftButton DETAIL = SYOUSAI;
};

/// The soft keys, with a mark on the menu's while something in the menu is new.
class GamePad : public TfGamePad {
  public:
    /// Null before it is made.
    static GamePad* GetInstance() noexcept { return static_cast<GamePad*>(TfGamePad::GetInstance()); }

    /// Set by the game menu: whether any of its entries is marked.
    static inline bool (*HasMenuNew)() = nullptr;
    static void UpdateMenuNew() { menuNew_ = HasMenuNew && HasMenuNew(); }
    static bool IsMenuNew() noexcept { return menuNew_; }

    Text ClassName() const override { return u"GamePad"; }
    using TfGamePad::Draw;
    void Draw(Graphics& g, const Rect& rect) override;

  private:
    static inline bool menuNew_ = false;
    int newFrame_ = 0;
};

}  // namespace game

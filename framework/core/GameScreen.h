#pragma once

#include "base/port/Core.h"

namespace tarvex {
class SurfaceBase;
struct TouchEvent;
}  // namespace tarvex

namespace tarvex::framework {

/// What the forms ask of the screen around them: its surfaces, the pad and the guides, which register
/// themselves. Until then there is only the view that the canvas knows.
class GameScreen {
  public:
    enum class KeyModes { None, Keyboard, Joystick };

    // What the game's authors set; the surfaces read it.
    static inline bool StatusBar = true;   // shown over the game in portrait
    static inline bool FullPad = true;     // the large pad where there is room
    static inline int DefaultDensity = 1;  // of the pictures of new worlds
    /// The kind of a touch value that nobody reads.
    static constexpr int VALUE_DUMMY = 14 << 16;

    GameScreen() = default;
    GameScreen(const GameScreen&) = delete;
    GameScreen& operator=(const GameScreen&) = delete;
    virtual ~GameScreen() = default;

    static GameScreen& GetInstance() noexcept;
    /// Null for none. The owner takes it away before it goes.
    static void SetInstance(GameScreen* screen) noexcept;

    /// Makes the surfaces. Once, before the first form.
    virtual void Setup() {}
    /// The surface that shows the forms; null before there is one.
    virtual SurfaceBase* GetView() const;
    /// Those on the view.
    virtual void RemoveTouchEffects() {}
    /// The arrow that turned a window's page flies off to its side.
    virtual void AddPageEffect(const TouchEvent& /*e*/, bool /*right*/) {}
    /// For developers: "VALUE_SELECT", say.
    virtual Text NameOfTouchValue(int type) const { return ToText(type); }

    virtual KeyModes GetKeyMode() const { return KeyModes::None; }
    virtual void SetDefaultKeyMode(KeyModes /*mode*/) {}

    /// After each update of a form: the touch guide chooses what it points at.
    virtual void UpdateTouchGuide() {}
    /// A game begins: messages of the last one don't pop up any more.
    virtual void ClearPopupMessages() {}
};

}  // namespace tarvex::framework

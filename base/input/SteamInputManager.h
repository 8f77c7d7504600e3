#pragma once

#include "base/port/Core.h"

#include <cstdint>
#include <functional>
#include <utility>

namespace tarvex {
class Graphics;
class Image;
class TouchOption;
struct TouchComponent;
}  // namespace tarvex

/// The controllers of the desktop store. Its client isn't there: no button is ever pressed.
namespace tarvex::SteamInputManager {

class Button {
  public:
    explicit Button(std::u16string_view name) noexcept : Name(name) {}

    std::u16string_view Name;
    float X = 0, Y = 0;
    bool State = false;
    explicit operator bool() const noexcept { return State; }
    /// Newly pressed; reported once.
    bool Pulse() noexcept { return std::exchange(pulse_, false); }
    void SetPulse(bool pulse) noexcept { pulse_ = pulse; }

    static constexpr bool Check() noexcept { return false; }
    void Update() noexcept { X = Y = 0, State = pulse_ = false; }
    const Ref<Image>& GetImage() const noexcept { return image_; }
    /// Turns a glyph that is white all over black, so that it shows on a light window.
    static void CreateVisibility(Image& img);

  private:
    bool pulse_ = false;
    Ref<Image> image_;
};
using DigialButton = Button;
using AnalogButton = Button;

struct Buttons {
    static inline DigialButton Up{u"Up"}, Down{u"Down"}, Left{u"Left"}, Right{u"Right"};
    static inline DigialButton SoftL{u"L"}, SoftR{u"R"}, TriggerL{u"TriggerL"}, TriggerR{u"TriggerR"};
    static inline DigialButton Start{u"Start"}, Option{u"Option"};
    static inline DigialButton Select{u"A"}, Back{u"B"}, X{u"X"}, Y{u"Y"};
    static inline AnalogButton StickL{u"StickL"}, StickR{u"StickR"};
};

inline void Update() {}
inline void ShowBindingPanel() {}
inline void Vibrator(std::int64_t /*ms*/) {}
inline void StartVibration() {}
inline void StopVibration() {}
inline void Dipose() {}
constexpr bool HasController() {
    return false;
}
inline Ref<Image> GetDPadImage() {
    return nullptr;
}

using AddTouchDelegate = std::function<Ref<TouchComponent>(Graphics& g, int id, int x, int y, int w, int h,
                                                           int value, Ref<TouchOption> opt)>;
/// The store's button with its touch area; only in the store's own build.
void DrawButton(Graphics& g, int x, int y, int id, const AddTouchDelegate& method);

}  // namespace tarvex::SteamInputManager

#pragma once

#include "base/input/ControllerInput.h"
#include "base/input/Keypad.h"
#include "base/input/Keys.h"
#include "base/input/MotionEvent.h"
#include "base/input/PressGate.h"
#include "base/input/developer/EditorPad.h"
#include "base/input/developer/TimeSkip.h"
#include "base/port/Core.h"

#include <array>
#include <bitset>
#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <vector>

namespace host::input {
struct Touch;
}

namespace tarvex {

class FormBase;
class Graphics;
class IApplication;
class KeyEvent;
class PlatformObject;
class SurfaceManagerBase;

/// The screen with its soft keys, and what the player does on it. UI thread, unless a function says
/// otherwise.
class Canvas : public KeyMasks, public ControllerInput {
  public:
    static constexpr int SOFT_KEY_1 = 0, SOFT_KEY_2 = 1, SOFT_KEY_3 = 2, SOFT_KEY_4 = 3;

    /// Made on first use.
    static Canvas& GetInstance();
    /// Null while there is none and none is to be made.
    static Canvas* GetInstance(bool make) { return make ? &GetInstance() : instance_; }

    // --- Screen ------------------------------------------------------------------------------------------

    int GetWidth() const;
    int GetHeight() const;
    int GetWidth2() const { return GetWidth(); }
    int GetHeight2() const { return GetHeight(); }
    /// Fixes the height to a share of the width; without arguments it is the screen's own again.
    void SetAspectRatio(int width, int height);
    void SetAspectRatio();

    int GetStatusBarHeight() const;
    static constexpr bool IsGetStatusBarHeight() noexcept { return true; }
    int GetStatusBarPosition() const;
    static constexpr bool IsGetStatusBarPosition() noexcept { return false; }
    bool IsFullscreen() const;
    /// Not while screenshots are being taken.
    void Fullscreen(bool enable);

    /// What Graphics::ClearRect fills with.
    void SetBackground(int argb) noexcept;
    void SetBackColor(int argb) noexcept { SetBackground(argb); }
    int GetBackColor() const noexcept;

    SurfaceManagerBase* GetSurfaceManager() const noexcept { return surfaceManager_; }
    /// Null takes it away; the owner does so before the manager goes.
    void SetSurfaceManager(SurfaceManagerBase* manager) noexcept { surfaceManager_ = manager; }

    // --- Painting ----------------------------------------------------------------------------------------

    /// Opens the paint of the screen; null when one is open.
    Graphics* BeginPaint();
    void EndPaint();
    /// The same for a context of one's own; meshId -1 means all its mesh managers.
    void BeginPaint(Graphics& g, int meshId = -1);
    void EndPaint(Graphics& g, int meshId = -1);
    /// Collects what is drawn for later replay.
    void BeginAlterStaticRender(Graphics& g, int meshId);
    void EndAlterStaticRender(Graphics& g, int meshId);
    /// The context of the paint that is open, or null.
    Graphics* GetGraphicsInstance() const noexcept { return graphics_; }

    // --- Soft keys ---------------------------------------------------------------------------------------

    /// Shown from the next UpdateSoftLabel on.
    void SetSoftLabel(Text sk1, Text sk2, Text sk3, Text sk4);
    /// Shown at once. Throws IndexOutOfRangeException for an unknown key.
    void SetSoftLabel(int type, Text label);
    void UpdateSoftLabel();
    const Text& GetSoftLabel(int id) const;
    const Text& GetSoftLabelL() const noexcept { return showSoftLabel_[SOFT_KEY_1]; }
    const Text& GetSoftLabelR() const noexcept { return showSoftLabel_[SOFT_KEY_2]; }

    /// Labels that make a soft key the back or the menu key. Upper and lower case are the same.
    void RegistBackSoftLabel(const Text& label);
    void UnregistBackSoftLabel(const Text& label);
    void RegistMenuSoftLabel(const Text& label);
    void UnregistMenuSoftLabel(const Text& label);
    /// KEY_SOFT1 or KEY_SOFT2, or -1 when neither shows such a label.
    int GetShowBackSoftKey() const;
    int GetShowMenuSoftKey() const;

    // --- Device ------------------------------------------------------------------------------------------

    static void Vibrator(bool on);
    static void Vibrator(std::int64_t ms);
    /// Pause, vibration, pause … in milliseconds.
    static void Vibrator(std::span<const std::int64_t> pattern);

    // --- Touches -----------------------------------------------------------------------------------------

    /// Turns the fingers of this frame into motion events for the surfaces.
    void OnInputUpdate();
    void OnTouchEvent(const MotionEvent& evt);
    bool OnTrackballEvent(const MotionEvent& evt);
    static bool IsFingerTouch();
    PressGate& Presses() noexcept { return presses_; }
    /// The form on top shows another page: what is held now no longer clicks there.
    void OnNewPage();
    /// No finger touches the screen: gathering goes on after a developer's cancel.
    void ReleaseTouchCancel() noexcept { touchCancel_ = false; }
    /// Asks for a screenshot.
    void CaptureStart() noexcept { cpatureStart_ = true; }
    bool IsCaptureRequested() const noexcept { return cpatureStart_; }

    // Ripples where a finger went down
    void AddTouchEffect(float x, float y);
    void DrawTouchEffect(Graphics& g);

    // --- Keys. Queries answer from the current keypad, the same throughout a step of the forms. -----------

    /// The keypad of the component whose code runs, or the canvas's own.
    Keypad& CurrentKeypad() noexcept { return currentKeypad_ ? *currentKeypad_ : keypad_; }
    /// As it was set: null for the canvas's own. For `Temporarily`.
    Keypad*& CurrentKeypadSlot() noexcept { return currentKeypad_; }
    void SetCurrentKeypad(Keypad* keypad) noexcept { currentKeypad_ = keypad; }
    /// That of the component that takes the keys.
    Keypad& GetFocusKeypad();

    int GetKeyState() { return CurrentKeypad().GetKeyState(); }
    int GetKeypadState() { return CurrentKeypad().GetKeypadState(); }
    /// The last key came from a device.
    bool CheckPhysicalKey() { return CurrentKeypad().IsPhysicalInput(); }
    bool CheckKeyState(int key);
    /// Newly pressed. The first reports a press once.
    bool CheckKeyPulse(int key);
    bool GetKeyPulse(int key);
    bool CheckKeyRepeat(int key) { return CheckKeyRepeat(key, defaultKeyRepeatInterval_); }
    bool CheckKeyRepeat(int key, int interval);
    bool CheckKeyDouble(int key) { return CheckKeyDouble(key, defaultKeyDoubleInterval_); }
    bool CheckKeyDouble(int key, int interval);
    void SetKeyRepeatInterval(int frame) noexcept { defaultKeyRepeatInterval_ = frame; }
    int GetKeyRepeatInterval() const noexcept { return defaultKeyRepeatInterval_; }
    void SetKeyDoubleInterval(int frame) noexcept { defaultKeyDoubleInterval_ = frame; }
    int GetKeyDoubleInterval() const noexcept { return defaultKeyDoubleInterval_; }

    /// Keys that the program presses; -1 does nothing.
    void KeyDown(int key, bool pulse);
    void KeyUp(int key);
    void KeyClick(int key);
    void KeyClickImmediate(int key);
    /// What is pressed between these counts as pressed on a device.
    void BeginPhysicalInput() noexcept { beginPhysicalInput_ = true; }
    void EndPhysicalInput() noexcept { beginPhysicalInput_ = false; }

    /// No key answers for so many milliseconds, or until all are released.
    void SetInputGuard(std::int64_t ms);
    void SetInputGuardKey() noexcept { inputGuardAnyKey_ = true; }
    bool IsAnyInput() const;
    bool HasKeyboard() const noexcept { return pressKeyboardCount_ > 0; }
    /// What the player used last was a key, not a finger or the mouse.
    bool IsPlayedByKeys() const noexcept { return playedByKeys_; }
    void SetDisableKeyBits(int keyBits) noexcept { disableKeyBits_ = keyBits; }

    /// The key cycle: takes the keys of the keyboard and fixes what the queries of the coming step answer.
    /// Any thread.
    void DecideKeyState();
    /// Forgets keys and touches; fingers that are down are ignored until all are lifted. Any thread.
    void ClearKeyBuffer();
    /// A key of the keyboard, for these keypads.
    void OnKeyDown(int keyCode, const KeyEvent& evt, std::span<Keypad* const> keypads);
    void OnKeyUp(int keyCode);

    // --- Links, adverts and developer's views ------------------------------------------------------------

    /// In the player's browser; any thread. False when that failed.
    static bool OpenBrowser(const Text& url);
    static int LastOpenBrowserFrame() noexcept { return lastOpenBrowserFrame_; }
    static Text ImeOnBlock(const Text& text, int displayMode, int inputMode);

    /// Makes the banner advert or takes it away, as the settings are now. True when there was something to
    /// do.
    bool UpdateAdMobView();
    void RemoveAdMobView();
    /// For the functions of AdMobPlugin; null while there is none.
    const Ref<PlatformObject>& GetAdMobView() const noexcept { return admobView_; }

    static void DrawStringBG(Graphics& g, const Text& text, int x, int y, int fontSize, int textColor,
                             int bgColor, int anchor);
    void DrawDebugInfo(Graphics& g);
    void DrawDebugForm(Graphics& g);
    // Only with Config::ENGINE_EDITOR
    void LoadEditorPad() { editorPad_.Load(); }
    /// The right button or a control key is held: the game runs fast.
    bool IsGameSkip() const;
    /// The right button is held after a click: the game's clock does.
    bool IsTimeSkip() const;
    const TimeSkip& GetTimeSkip() const noexcept { return timeSkip_; }

    // --- Without effect here -----------------------------------------------------------------------------

    static void SetDisplayCurrent(const IApplication* /*app*/) noexcept {}
    static void LockAndUnlock() noexcept {}
    static void Paint(const void* /*object*/) noexcept {}
    static constexpr void SetLinearFilterEnable(bool /*enable*/) noexcept {}
    static constexpr bool IsLinearFilterEnable() noexcept { return false; }
    static constexpr int GetSyncMillSecound(int /*framerate*/) noexcept { return 0; }
    static constexpr bool IsMessageSkip() noexcept { return false; }
    static void BackLight(bool /*on*/) {}
    static void RemoveView() {}
    static constexpr bool JumpStore(std::int64_t /*id*/) noexcept { return false; }
    static constexpr bool JumpStore(const Text& /*id*/) noexcept { return false; }
    static constexpr bool JumpStoreTarvexsoft() noexcept { return false; }
    static void VersionUp(const Text& /*url*/) {}

  private:
    Canvas();
    void Init();

    void OpenPaint(Graphics& g, int meshId);
    /// The soft key among the first so many that shows one of the labels; -1 for none.
    int FindSoftKey(const std::vector<Text>& labels, int keys) const;

    MotionEvent::Pointer FollowFinger(const host::input::Touch& touch);
    void CancelTouches();

    bool CheckInputGuard();
    /// No guard holds keys back, and the key is none of a controller's.
    bool CanAnswer(int key);
    void CountQuery(int key) noexcept;
    void RunKeyCycle();
    void PollKeys(std::span<Keypad* const> keypads);
    bool IsShiftTapped(int code, bool guiOpen);
    void PressBack(int keyCode);
    /// The arrow key that the wheel presses, or 0.
    int GetWheelKey();
    bool IsWheelZooming() const;
    void RunMouseSteps();
    void FollowRightButton();
    void TakeScreenshot();
    void ZoomByWheel();

    static inline Canvas* instance_ = nullptr;

    // Screen
    float aspectRatio_ = 0;  // height in percent of the width; 0: the screen's own
    SurfaceManagerBase* surfaceManager_ = nullptr;
    Graphics* graphics_ = nullptr;
    std::unique_ptr<Graphics> graphicsBuffer_;

    // Soft keys: as set by the forms, and as shown
    std::array<Text, 4> softLabel_{u"", u""}, showSoftLabel_{u"", u""};
    std::vector<Text> backSoftLabels_, menuSoftLabels_;  // in lower case

    // Touches
    struct TouchPointer {
        float x = 0, y = 0;
    };
    struct TouchEffect {
        int x, y, frame;
    };
    std::map<int, TouchPointer> onTouchPointer_;  // by finger
    std::vector<TouchEffect> touchEffects_;
    PressGate presses_;
    bool invalidTouch_ = false;  // until every finger is lifted
    bool touchCancel_ = false;
    bool cpatureStart_ = false;

    // Keys
    Keypad keypad_;
    Keypad* currentKeypad_ = nullptr;
    int defaultKeyRepeatInterval_ = 10, defaultKeyDoubleInterval_ = 4;
    bool beginPhysicalInput_ = false;
    int checkUpDownKeyCount_ = 0;
    std::int64_t inputGuard_ = 0;
    bool inputGuardAnyKey_ = false;
    int disableKeyBits_ = 0;
    int pressKeyboardCount_ = 0;
    bool playedByKeys_ = false;
    enum class ShiftKey { Up, Alone, Combined };
    std::array<ShiftKey, 2> shiftKeys_{};  // left, right
    std::bitset<32> onValidKeys_;          // which rows of the table of keys are down
    /// While this form is on top, the wheel stays on the left and right keys.
    Weak<FormBase> wheelScrollForm_;

    // For developers
    bool onMouseRight_ = false;
    TimeSkip timeSkip_;
    EditorPad editorPad_;

    Ref<PlatformObject> admobView_;
    bool updateAdMobViewRun_ = false;

    static inline int lastOpenBrowserFrame_ = -1;
};

}  // namespace tarvex

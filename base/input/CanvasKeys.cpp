// The keyboard: which keys count, who gets them, and what the forms ask.

#include "base/app/ActionReplay.h"
#include "base/app/IApplication.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/app/forms/UIComponent.h"
#include "base/input/Canvas.h"
#include "base/input/KInput.h"
#include "base/input/KeyEvent.h"
#include "base/input/SurfaceManagerBase.h"
#include "base/port/Config.h"
#include "base/port/UiThread.h"
#include "host/Clock.h"

#include <algorithm>
#include <limits>

namespace tarvex {
namespace {

namespace key = host::input::key;

/// Keys of the keyboard that mean the same. They are reported under the first one's code.
struct KeyRow {
    int number;  // of ours; -1: none, the key only goes back or to the menu
    // Unused places are 0, a code that IsHeld never reports as held. Only the first code goes on
    // to OnKeyDown and GetKeyID.
    std::array<int, 4> codes;
};

// Digit(4) gives number 4 with Keypad0 + 4 in front and '4' behind it, so both keys arrive as
// Keypad0 + 4.
constexpr KeyRow Digit(int n) {
    return {n, {key::Keypad0 + n, '0' + n}};
}

constexpr KeyRow kFixedKeys[] = {
    Digit(0),
    Digit(1),
    Digit(2),
    Digit(3),
    Digit(4),
    Digit(5),
    Digit(6),
    Digit(7),
    Digit(8),
    Digit(9),
    {Canvas::KEYID_ASTERISK, {'*'}},
    {Canvas::KEYID_POUND, {'#'}},
    {Canvas::KEYID_ASTERISK, {key::KeypadMultiply}},
    {Canvas::KEYID_POUND, {key::KeypadDivide}},
    {Canvas::KEYID_UP, {key::Up, 'w'}},
    {Canvas::KEYID_RIGHT, {key::Right, 'd'}},
    {Canvas::KEYID_DOWN, {key::Down, 's'}},
    {Canvas::KEYID_LEFT, {key::Left, 'a'}},
    {-1, {key::Escape}},
    {-1, {key::Home}},
    {Canvas::KEYID_B_BACK, {key::Backspace}},
    {-1, {'m'}},
    {Canvas::KEYID_SOFT3, {key::F1 + 10, key::Tab}},
    {Canvas::KEYID_SOFT4, {key::F1 + 11}},
};

/// Which keys are the two soft keys and the select key depends on the developer's switches.
using ActionKeys = std::array<KeyRow, 3>;
// Here 'z' selects, while in kLetterKeys it is the first soft key, so that table lists its own
// select row without 'z'.
constexpr KeyRow kSelectKeys{Canvas::KEYID_SELECT, {key::KeypadEnter, key::Space, 'z', key::Return}};
constexpr ActionKeys kShiftKeys{
    {{Canvas::KEYID_SOFT1, {key::LeftShift}}, {Canvas::KEYID_SOFT2, {key::RightShift}}, kSelectKeys}};
constexpr ActionKeys kControlKeys{
    {{Canvas::KEYID_SOFT1, {key::LeftControl}}, {Canvas::KEYID_SOFT2, {key::RightControl}}, kSelectKeys}};
constexpr ActionKeys kLetterKeys{{{Canvas::KEYID_SOFT1, {'z'}},
                                  {Canvas::KEYID_SOFT2, {'x'}},
                                  {Canvas::KEYID_SELECT, {key::KeypadEnter, key::Space, key::Return}}}};

// The rows are built anew for each call, so a changed switch counts at once. The index of a row
// must keep its meaning between polls, because onValidKeys_ is kept by index: the fixed rows come
// first, and the three action tables share the order soft 1, soft 2, select.
auto GetValidKeys() {
    const ActionKeys& actions = !IApplication::IsMetaKeyEnable()    ? kLetterKeys
                                : IApplication::IsPaintModeEnable() ? kControlKeys
                                                                    : kShiftKeys;
    // The inner copy returns the place after the last fixed row, where the action rows go on.
    std::array<KeyRow, std::size(kFixedKeys) + std::size(kShiftKeys)> rows;
    std::ranges::copy(actions, std::ranges::copy(kFixedKeys, rows.begin()).out);
    return rows;
}

/// -1 for a key without a number.
int GetKeyID(int keyCode) {
    // The search below compares only the first code of a row. These letters, and Return and Space
    // further down, head no row while their test applies, so it would miss them. Without the meta
    // switch 'z' does head a row and is found there as KEYID_SOFT1.
    if (keyCode == 'q') return Canvas::KEYID_SOFT3;
    if (keyCode == 'e') return Canvas::KEYID_SOFT4;
    if (keyCode == 'z' && IApplication::IsMetaKeyEnable()) return Canvas::KEYID_SELECT;
    if (keyCode == key::Return || keyCode == key::Space) return Canvas::KEYID_SELECT;
    for (const KeyRow& row : GetValidKeys())
        if (row.codes.front() == keyCode) return row.number;
    return -1;
}

/// The key that stands for it in the build of the desktop store; 0 for those that move its cursor.
int OnDesktopStore(int code) {
    constexpr int kCursorKeys[] = {'a',     'd',       's',        'w',      key::Return, key::KeypadEnter,
                                   key::Up, key::Down, key::Right, key::Left};
    // IsHeld takes 0 as not held, so these keys move the cursor without also pressing anything in
    // the game.
    if (Canvas::GetInstance().IsScreenCursor() && std::ranges::count(kCursorKeys, code) > 0) return 0;
    if (code == key::F1 + 10) return 'q';
    return code == key::F1 + 11 ? 'e' : code;
}

/// In the editor two soft keys stand for the lower shoulder buttons.
int EmulateButton(int key) {
    // GetKeyPulse and CheckKeyDouble don't pass through here, so they look for the key exactly as
    // it was asked for.
    if (!Config::ENGINE_EDITOR) return key;
    if (key == Canvas::KEY_ZL) return Canvas::KEY_SOFT3;
    return key == Canvas::KEY_ZR ? Canvas::KEY_SOFT4 : key;
}

bool IsGuiOpen() {
    const IApplication* app = IApplication::GetCurrentApp();
    return app && app->IsGuiOpen();
}

bool IsHeld(int code, bool guiOpen) {
    if (Config::APPLI_TYPE == Config::APPLITYPE_STEAM) code = OnDesktopStore(code);
    if (code == 0 || !KInput::GetKey(code)) return false;
    // While the GUI is open only the arrows and Return get through, so that typed letters don't
    // play the game. The range test needs the four arrow codes to lie together, from Up to Left.
    return !guiOpen || (code >= key::Up && code <= key::Left) || code == key::Return;
}

constexpr bool IsShift(int code) {
    return code == key::LeftShift || code == key::RightShift;
}

bool IsOtherKeyHeld(int code) {
    // Starts at 1 because 0 stands for no key. The other shift key counts as another key too.
    for (int other = 1; other < key::Count; ++other) {
        if (other != code && KInput::GetKey(other)) return true;
    }
    return false;
}

Ref<FormBase> GetTopForm() {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    return forms ? forms->GetTopForm() : nullptr;
}

}  // namespace

// --- What the forms ask ------------------------------------------------------------------------------------

/// A form that asks for up and down leaves the wheel to these keys.
void Canvas::CountQuery(int key) noexcept {
    // GetWheelKey reads this count in the next key cycle, and DecideKeyState clears it afterwards.
    if (key == KEY_UP || key == KEY_DOWN) ++checkUpDownKeyCount_;
}

/// Buttons of a controller, which is never there, share bits with the digits.
bool Canvas::CanAnswer(int key) {
    return !CheckInputGuard() && GetJoystickIndex(key) == -1;
}

bool Canvas::CheckKeyState(int key) {
    // Must come before CanAnswer, which then judges the soft key and not the shoulder button it
    // stands for.
    key = EmulateButton(key);
    return CanAnswer(key) && CurrentKeypad().CheckKeyState(key);
}

bool Canvas::CheckKeyPulse(int key) {
    // Counted before the guard is asked, so a form keeps its claim to the wheel even while it gets
    // no answers.
    CountQuery(key);
    key = EmulateButton(key);
    return CanAnswer(key) && CurrentKeypad().CheckKeyPulse(key);
}

bool Canvas::GetKeyPulse(int key) {
    CountQuery(key);
    return !CheckInputGuard() && CurrentKeypad().GetKeyPulse(key);
}

bool Canvas::CheckKeyRepeat(int key, int interval) {
    CountQuery(key);
    key = EmulateButton(key);
    return CanAnswer(key) && CurrentKeypad().CheckKeyRepeat(key, interval);
}

bool Canvas::CheckKeyDouble(int key, int interval) {
    CountQuery(key);
    return !CheckInputGuard() && CurrentKeypad().CheckKeyDouble(key, interval);
}

bool Canvas::IsAnyInput() const {
    return KInput::anyKey || IsFingerTouch();
}

// --- Guards ------------------------------------------------------------------------------------------------

void Canvas::SetInputGuard(std::int64_t ms) {
    // The new time replaces the old one, even a later one: 100 ms set right after 500 ms leaves
    // 100 ms.
    inputGuard_ = host::clock::MonotonicMs() + ms;
}

bool Canvas::CheckInputGuard() {
    // Asking also moves the state on: the guard holds while some key is down and falls at the
    // first call that finds none. It doesn't come back by itself when a key is pressed again.
    inputGuardAnyKey_ = inputGuardAnyKey_ && KInput::anyKey;
    return inputGuardAnyKey_ || host::clock::MonotonicMs() < inputGuard_;
}

// --- Who gets the keys -------------------------------------------------------------------------------------

/// Of the components that want all keys the one in the highest layer; those that float lie above all forms.
Keypad& Canvas::GetFocusKeypad() {
    constexpr int kFloating = 1000;
    // The canvas's own keypad gets the keys when no component qualifies.
    Keypad* focus = &keypad_;
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    const int count = forms ? forms->GetFormsNum() : 0;
    int best = std::numeric_limits<int>::min();
    for (int i = 0; i < count; ++i) {
        for (const Ref<UIComponent>& component : forms->GetForm(i)->Components.List()) {
            const bool floats = component->DisplayMode == DisplayModes::Float;
            // Components that don't float count only in the last form; those that float count in
            // every form.
            if (!component->Visible() || !component->Enable || !component->Keypad() ||
                (i < count - 1 && !floats))
                continue;
            // A floating component in layer 5 counts as 1005 and so wins over one in layer 900 of
            // the last form. On a tie the later one wins, since only a lower layer is skipped.
            const int layer = component->Layer + (floats ? kFloating : 0);
            if (layer < best) continue;
            best = layer;
            focus = component->Keypad();
        }
    }
    return *focus;
}

// --- Keys that the program presses -------------------------------------------------------------------------

void Canvas::KeyDown(int key, bool pulse) {
    if (key == Keys::None) return;
    // PollKeys raises beginPhysicalInput_ while it runs, so a click that the back key causes
    // through PressBack is passed on as physical input.
    GetFocusKeypad().KeyDown(key, pulse, beginPhysicalInput_);
    if (surfaceManager_) surfaceManager_->OnKeyDown(key);
}

void Canvas::KeyUp(int key) {
    if (key == Keys::None) return;
    GetFocusKeypad().KeyUp(key, beginPhysicalInput_);
    if (surfaceManager_) surfaceManager_->OnKeyUp(key);
}

void Canvas::KeyClick(int key) {
    if (key == Keys::None) return;
    GetFocusKeypad().KeyClick(key, beginPhysicalInput_);
    if (!surfaceManager_) return;
    surfaceManager_->OnKeyDown(key);
    surfaceManager_->OnKeyUp(key);
}

void Canvas::KeyClickImmediate(int key) {
    if (key == Keys::None) return;
    GetFocusKeypad().KeyClickImmediate(key, beginPhysicalInput_);
    if (!surfaceManager_) return;
    surfaceManager_->OnKeyDown(key);
    surfaceManager_->OnKeyUp(key);
}

// --- The key cycle -----------------------------------------------------------------------------------------

void Canvas::DecideKeyState() {
    RunOnUiThread([this] { RunKeyCycle(); }, true);
    // Cleared after the cycle, because GetWheelKey needs the questions that the forms asked since
    // the cycle before.
    checkUpDownKeyCount_ = 0;
}

void Canvas::RunKeyCycle() {
    Keypad::InvalidKeyRepeat = false;
    // A key press or another form on top ends the wheel's hold on left and right, and GetWheelKey
    // may choose up and down again.
    if (KInput::anyKey || Lock(wheelScrollForm_) != GetTopForm()) wheelScrollForm_.reset();
    // ClearKeyBuffer sets this mark. A finger that was down at that time stays unheard until no
    // finger is left on the screen.
    if (!IsFingerTouch()) invalidTouch_ = false;
    if (IsFingerTouch()) playedByKeys_ = false;
    // IsHeld hides Escape while the GUI is open, so the dialog is cancelled here and not through
    // PressBack. IsGuiOpen is true only with a current app, so the pointer in the next line isn't
    // null.
    if (IsGuiOpen() && KInput::GetKey(key::Escape)) {
        IApplication::GetCurrentApp()->CancelGUI_Dialog();
        SetInputGuardKey();
    }
    {
        // The focus is chosen once: all keys of this poll go to the same keypad, even if one of
        // them opens or closes a form.
        Keypad* const focus = &GetFocusKeypad();
        const Ref<const UIComponent> hold = focus->Owner();  // the back key may close it
        PollKeys({&focus, 1});
    }
    if (Config::ENGINE_EDITOR && KInput::GetKeyUp(key::F1 + 5)) ChangeJoystickButtonType();
    RunMouseSteps();
    // Decided last, after the keyboard and the right mouse button have handed over their presses
    // and releases.
    CurrentKeypad().DecideKeyState();
}

/// A shift key is a soft key when it went down and up alone: not for a capital letter or the layout of the
/// keyboard.
bool Canvas::IsShiftTapped(int code, bool guiOpen) {
    ShiftKey& state = shiftKeys_[code == key::RightShift];
    // True for a single poll, the first after the release. PollKeys then sees a press, and at the
    // next poll its end: the soft key goes down only when the shift key is already up.
    if (!KInput::GetKey(code)) return std::exchange(state, ShiftKey::Up) == ShiftKey::Alone;
    // Combined stays until the key is released, since only Up can turn into Alone. Letting go of
    // the other key first doesn't make it a tap.
    if (guiOpen || IsOtherKeyHeld(code)) {
        state = ShiftKey::Combined;
    } else if (state == ShiftKey::Up) {
        state = ShiftKey::Alone;
    }
    return false;
}

void Canvas::PollKeys(std::span<Keypad* const> keypads) {
    const Temporarily physical(beginPhysicalInput_, true);
    const bool guiOpen = IsGuiOpen();
    // Asked once per poll, as the call may also remember the top form. Its 0 for no turn matches
    // no row.
    const int wheelKey = GetWheelKey();
    const bool middleButton =
        host::input::IsMouseHeld(2) && !IsWheelZooming() && ActionReplay::Mode() == ActionReplay::Modes::None;
    const auto rows = GetValidKeys();
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const KeyRow& row = rows[i];
        const int code = row.codes.front();
        const bool byWheel = wheelKey == code, byButton = middleButton && row.number == KEYID_SELECT;
        const bool pressed =
            byWheel || byButton || editorPad_.IsHeld(code) || std::ranges::any_of(row.codes, [&](int each) {
                return IsShift(each) ? IsShiftTapped(each, guiOpen) : IsHeld(each, guiOpen);
            });
        // A turned wheel switches off key repeat for this cycle; RunKeyCycle allows it again at
        // the start of the next.
        Keypad::InvalidKeyRepeat = Keypad::InvalidKeyRepeat || byWheel;
        if (pressed) ++pressKeyboardCount_;
        // From here on only changes count, so a held key is reported once when it goes down and
        // once when it comes up.
        if (pressed == onValidKeys_[i]) continue;
        // Stored before presses_ is asked. A press that it refuses therefore isn't offered again
        // at each poll, but only after the key was released.
        onValidKeys_[i] = pressed;
        if (pressed && !byWheel && !presses_.HearKey(code)) continue;
        if (pressed) {
            if (!guiOpen) playedByKeys_ = !byWheel && !byButton;  // whoever types a name may use the mouse
            OnKeyDown(code, {KeyEvent::ACTION_DOWN, code}, keypads);
        } else {
            OnKeyUp(code);
        }
    }
}

void Canvas::OnKeyDown(int keyCode, const KeyEvent& evt, std::span<Keypad* const> keypads) {
    if (surfaceManager_) surfaceManager_->OnKeyDown(keyCode, evt);
    const int id = GetKeyID(keyCode);
    // The test for -1 must come first, as a shift by a negative number is undefined. A disabled
    // key reaches neither the keypads nor the surfaces by its number, though the surfaces have
    // already heard its code.
    if (id != -1 && (disableKeyBits_ & 1 << id) == 0) {
        for (Keypad* keypad : keypads) {
            keypad->HostKeyDown(1 << id, beginPhysicalInput_);
        }
        if (surfaceManager_) surfaceManager_->OnKeyDown(id);
    }
    // Escape and 'm' have no number and act only here. Backspace was also delivered above as
    // KEYID_B_BACK, and disabling that bit doesn't stop the way back.
    if (keyCode == key::Backspace || keyCode == key::Escape || keyCode == 'm') PressBack(keyCode);
}

void Canvas::OnKeyUp(int keyCode) {
    const int id = GetKeyID(keyCode);
    if (id == -1) return;
    // The release names no keypad and ignores disableKeyBits_, so a key that was disabled, or
    // whose focus moved, while it was held can still come up.
    Keypad::HostKeyUp(1 << id);
    if (surfaceManager_ && (disableKeyBits_ & 1 << id) == 0) surfaceManager_->OnKeyUp(id);
}

/// The soft key that shows a label for going back, or for the menu, else the forms' own way back.
void Canvas::PressBack(int keyCode) {
    const IApplication* app = IApplication::GetCurrentApp();
    if (app && app->IsTermination()) return;
    GetFocusKeypad().KeyBack();
    const int softKey = FindSoftKey(keyCode == 'm' ? menuSoftLabels_ : backSoftLabels_, 4);
    if (softKey != -1) {
        // Asks for the focus anew, so the click may go to another keypad than the key that caused
        // it. The guard is checked only for the forms' own way back.
        KeyClick(softKey);
    } else if (FormManagerBase* forms = FormManagerBase::GetInstance(); forms && !CheckInputGuard()) {
        forms->ProcessBackKey(keyCode == key::Escape);
    }
}

// --- Forgetting --------------------------------------------------------------------------------------------

void Canvas::ClearKeyBuffer() {
    RunOnUiThread(
        [this] {
            CurrentKeypad().ClearKeyBuffer();
            if (surfaceManager_) {
                for (const Ref<SurfaceBase>& surface : surfaceManager_->GetSurfaceList().List()) {
                    surface->ClearTouchEvent();
                }
            }
            // OnInputUpdate now ignores the fingers, but CancelTouches hands its event directly to
            // the surfaces and still gets through.
            invalidTouch_ = true;
            CancelTouches();
        },
        true);
}

}  // namespace tarvex

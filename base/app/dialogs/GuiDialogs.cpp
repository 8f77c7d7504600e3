/*
 * Runs a text entry panel and a message box above the game, one at a time, with guiMode_ telling
 * which is open. A StartGUI call stores texts and button codes and resets the shared state in
 * Start; after that DrawGUI polls the input once a frame through UpdateGUI and then paints.
 * Drawing the entry panel also stores where its parts lie on the screen, and the next poll tests
 * touches against these places. Each way of closing goes through EndGUI, which keeps the result
 * and holds back the input that caused it. WaitForGUI drives the same steps in a loop of its own.
 */
#include "base/app/dialogs/GuiDialogs.h"

#include "base/app/IApplication.h"
#include "base/app/dialogs/BoxPaint.h"
#include "base/app/dialogs/Dialog.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/input/KInput.h"
#include "base/resources/Tarvexlib.h"
#include "host/Display.h"
#include "host/Input.h"
#include "host/Program.h"

#include <algorithm>
#include <utility>

namespace tarvex {
namespace {

namespace input = host::input;
namespace key = host::input::key;

constexpr std::int64_t kGuardMs = 100;

/// Whole pixels a unit of the panel, which is 240 wide.
float PanelScale() {
    // The shorter side decides and the remainder is dropped: 1920 by 1080 gives 1080 / 240 = 4. A
    // side below 240 still gives 1.
    const int side = std::min(TarvexPlugin::GetAppWidth(), TarvexPlugin::GetAppHeight());
    return static_cast<float>(std::max(side / 240, 1));
}

bool IsPressed(auto... codes) {
    return (input::IsKeyPressed(codes) || ...);
}

std::u16string ToUtf16(const Text& text) {
    return text ? std::u16string(text.View()) : std::u16string();
}

}  // namespace

GuiDialogs::~GuiDialogs() = default;

void GuiDialogs::Start(int mode) {
    guiMode_ = mode;
    guiSelect_ = FIELD;
    guiResult_ = 0;
    // Places of an earlier panel are forgotten, so nothing can be pressed there before the new one
    // is drawn.
    press_ = {};
    places_ = {};
    // Counts the current frame as polled, so the input that opened the dialog isn't taken as its
    // answer.
    polledFrame_ = IApplication::TotalFrames();
    waitsForKeys_ = true;
    if (mode == GUI_MODE_INPUT) {
        input::StartText();
    } else {
        input::StopText();
    }
}

void GuiDialogs::StartGUI_Input(const Text& title, const Text& text, int /*mode*/, const Text& positive,
                                const Text& negative) {
    inputTitle_ = title ? title : Text(u"");
    field_.SetText(text ? text : Text(u""));
    // In the order of Part, with nothing for FIELD; the parameters come the other way round.
    inputButtonsText_ = {nullptr, negative, positive};
    Start(GUI_MODE_INPUT);
}

void GuiDialogs::StartGUI_Dialog(int type, const Text& title, const Text& msg, const Text& cmds) {
    Dialog::Buttons buttons = Dialog::GetButtons(type, cmds);
    std::vector<std::u16string> captions;
    for (const Text& caption : buttons.captions)
        captions.push_back(ToUtf16(caption));
    message_.emplace(ToUtf16(title), ToUtf16(msg), std::move(captions));
    // Same order as the captions, because the box reports the index of a button and this list
    // turns it into the code.
    inputButtonsResult_ = std::move(buttons.results);
    Start(GUI_MODE_DIALOG);
}

/// What closed it doesn't act on the game as well.
void GuiDialogs::EndGUI(int result) {
    // The result is set before the mode, and the guards come last, when the dialog already counts
    // as closed.
    guiResult_ = result;
    guiMode_ = GUI_MODE_NONE;
    input::StopText();
    Canvas::GetInstance().SetInputGuard(kGuardMs);
    Canvas::GetInstance().SetInputGuardKey();
}

bool GuiDialogs::ImeComposition() {
    return input::IsComposing();
}

void GuiDialogs::CancelGUI_Dialog() {
    // During composition the escape key belongs to the input method, so the panel stays open.
    if (guiMode_ == GUI_MODE_INPUT && !ImeComposition()) EndGUI(Dialog::BUTTON_CANCEL);
    // The last button stands for backing out: "no" for DIALOG_YESNO, cancel for
    // DIALOG_YESNOCANCEL, and OK where it is the sole one.
    if (guiMode_ == GUI_MODE_DIALOG) EndGUI(inputButtonsResult_.back());
}

// --- What the player does ----------------------------------------------------------------------------------

bool GuiDialogs::UpdateGUI() {
    const int frame = IApplication::TotalFrames();
    // IsEndGUI and DrawGUI may both get here in one frame; the second call must not take the same
    // key press again. A closed dialog leaves polledFrame_ alone.
    if (!IsGuiOpen() || std::exchange(polledFrame_, frame) == frame) return false;
    if (guiMode_ == GUI_MODE_DIALOG) {
        const int button = message_->Poll();
        if (button >= 0) EndGUI(port::At(inputButtonsResult_, button));
    } else if (const Part chosen = UpdateGUI_InputField(); chosen != FIELD) {
        EndGUI(chosen == POSITIVE ? Dialog::BUTTON_OK : Dialog::BUTTON_CANCEL);
    }
    // True just for the call that closed it.
    return !IsGuiOpen();
}

GuiDialogs::Part GuiDialogs::UpdateGUI_InputField() {
    if (field_.TakeFingers(places_[FIELD], PanelScale())) guiSelect_ = FIELD;
    const int pressed = press_.Poll(places_);
    // Buttons are numbered from 1, so 0 for the field and negative values both mean that none was
    // pressed. Touches work even while the keys are still waited for.
    if (pressed > FIELD) return static_cast<Part>(pressed);

    const auto isHeld = [](auto... codes) { return (input::IsKeyHeld(codes) || ...); };
    // Once all of these keys are up, the flag stays false until the next Start. Until then the key
    // that opened the panel can neither answer it nor type into it.
    waitsForKeys_ = waitsForKeys_ && isHeld(key::Return, key::KeypadEnter, key::Space, int{'z'}, key::Escape);
    return waitsForKeys_ ? FIELD : TakePanelKeys();
}

/// The field has its own keys; up, down and Tab lead to the buttons and back. What is typed goes into the
/// field from anywhere.
GuiDialogs::Part GuiDialogs::TakePanelKeys() {
    const std::string& typed = input::TypedText();
    // A lone space doesn't lead to the field, because it presses the selected button below.
    if ((!typed.empty() && typed != " ") || IsPressed(key::Backspace, key::Delete)) guiSelect_ = FIELD;
    // Before Return: what was typed in the same frame still counts.
    if (guiSelect_ == FIELD) field_.TakeKeys();
    // Return, Escape and the arrows now serve the input method, so none of them may answer or move
    // the selection.
    if (ImeComposition()) return FIELD;

    const bool back = input::IsKeyHeld(key::LeftShift) || input::IsKeyHeld(key::RightShift);
    Canvas& canvas = Canvas::GetInstance();  // has keys of other devices, too
    if (IsPressed(key::Escape) || canvas.CheckKeyPulse(Canvas::KEY_B_BACK)) return NEGATIVE;
    // Return in the field confirms as well; it declines just when the negative button is selected.
    if (IsPressed(key::Return, key::KeypadEnter) || canvas.CheckKeyPulse(Canvas::KEY_SELECT))
        return guiSelect_ == NEGATIVE ? NEGATIVE : POSITIVE;
    if (guiSelect_ != FIELD && IsPressed(key::Space)) return static_cast<Part>(guiSelect_);
    if (IsPressed(key::Up)) guiSelect_ = FIELD;
    if (IsPressed(key::Down)) guiSelect_ = NEGATIVE;
    // Left and right move between the buttons; in the field they are left to the cursor.
    if (IsPressed(key::Right) && guiSelect_ != FIELD) guiSelect_ = POSITIVE;
    if (IsPressed(key::Left) && guiSelect_ != FIELD) guiSelect_ = NEGATIVE;
    // Goes round in the order of Part. Adding PARTS - 1 = 2 is one step back modulo 3: from FIELD
    // (0) to POSITIVE (2).
    if (IsPressed(key::Tab)) guiSelect_ = (guiSelect_ + (back ? PARTS - 1 : 1)) % PARTS;
    return FIELD;
}

void GuiDialogs::WaitForGUI() {
    const auto frame = [this] {
        // The application's frames stand still.
        KInput::Update();
        // The application's frame number doesn't advance here, so UpdateGUI would otherwise skip
        // all polls after the first.
        polledFrame_ = -1;
        DrawGUI();
    };
    // Without a player only a script can answer; it gets so many frames.
    const int end = host::program::TotalFrames() + 600;
    const auto isHeard = [end] {
        return !host::program::GetOptions().headless || host::program::TotalFrames() < end;
    };
    while (IsGuiOpen() && isHeard() && host::program::RunInnerFrame(frame)) {
    }
    // The loop can also end without an answer; callers still find a closed dialog and a result
    // other than 0.
    if (IsGuiOpen()) EndGUI(Dialog::BUTTON_CANCEL);
}

// --- Drawing -----------------------------------------------------------------------------------------------

void GuiDialogs::DrawGUI() {
    // Polls before painting, so a dialog that ends in this frame isn't drawn once more.
    if (!IsGuiOpen() || UpdateGUI()) return;
    Canvas& canvas = Canvas::GetInstance();
    Graphics* g = canvas.BeginPaint();
    if (!g) return;
    const Finally end([&] { canvas.EndPaint(); });
    g->FillRect(0, 0, static_cast<float>(host::display::Width()), static_cast<float>(host::display::Height()),
                Graphics::GetColorOfRGB(0, 0, 0, 128));
    if (guiMode_ == GUI_MODE_INPUT) {
        DrawGUI_InputField(*g);
    } else {
        DrawMessageBox(*g, *message_,
                       {.width = 244,
                        .leastHeight = 160,
                        .mostHeight = 160,
                        .titleHeight = 43,
                        .messageWidth = 200,
                        .buttonWidth = 80,
                        .fontSize = TextField::FONT_SIZE,
                        .scale = PanelScale()});
    }
}

void GuiDialogs::DrawGUI_InputField(Graphics& g) {
    constexpr float kTitleRow = 42, kLineHeight = 12, kButtonWidth = 108, kButtonHeight = 28;
    const RectF field(20, kTitleRow + 12, 200, 26),
        text(field.X + 6, field.Y, field.Width - 12, field.Height);
    const std::vector<Text> lines = inputTitle_.Split(u"\n");
    const float scale = PanelScale();
    const BoxPaint box(g, lines.front(), {240, 124}, scale, TextField::FONT_SIZE);
    for (std::size_t i = 1; i < lines.size(); ++i)
        box.DrawLine(lines[i],
                     {field.X, kTitleRow + static_cast<float>(i - 1) * kLineHeight - kLineHeight, field.Width,
                      kLineHeight},
                     12, Tarvexlib::COLOR_TEXT);

    box.DrawPanel(field);
    field_.Draw(g, text.X, text.Y, text.Width, text.Height, guiSelect_ == FIELD);
    places_[FIELD] = box.OnScreen(text);
    // CursorX counts in units of the panel, places_ in pixels of the screen. The rectangle for the
    // text input runs from the cursor to the field's right end.
    const float cursor = field_.CursorX() * scale;
    input::PlaceText(places_[FIELD].x + cursor, places_[FIELD].y, places_[FIELD].width - cursor,
                     places_[FIELD].height);

    for (const Part part : {NEGATIVE, POSITIVE}) {
        // Both buttons lie evenly in the width of 240: 9 + 108 = 117, a gap of 6, then 123 + 108 =
        // 231, which leaves 9 again.
        const RectF area(part == NEGATIVE ? 9 : 123, 88, kButtonWidth, kButtonHeight);
        box.DrawButton(area, inputButtonsText_[part], part == POSITIVE, press_.Held() == part,
                       guiSelect_ == part);
        places_[part] = box.OnScreen(area);
    }
}

}  // namespace tarvex

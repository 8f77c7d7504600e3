#include "base/app/dialogs/GuiDialogs.h"

#include "base/app/IApplication.h"
#include "base/app/dialogs/Dialog.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextLayout.h"
#include "base/input/Canvas.h"
#include "base/input/KInput.h"
#include "host/Clock.h"
#include "host/Display.h"
#include "host/Input.h"
#include "host/Program.h"

#include <algorithm>
#include <utility>

namespace tarvex {
namespace {

constexpr int kFrame = Graphics::GetColorOfRGB(250, 208, 64), kBox = Graphics::GetColorOfRGB(26, 26, 31);
constexpr int kField = Graphics::GetColorOfRGB(18, 76, 86), kCaption = Graphics::GetColorOfRGB(179, 179, 179);
constexpr int kFocus = Graphics::GetColorOfRGB(28, 140, 136);
constexpr int kCentre = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
constexpr std::int64_t kGuardMs = 100, kRepeatMs = 40, kFirstRepeatMs = 400;

struct Box {
    float x, y, width, height;

    /// A finger was lifted there.
    bool IsTapped() const {
        return std::ranges::any_of(host::input::Touches(), [&](const host::input::Touch& touch) {
            const float top = static_cast<float>(host::display::Height()) - touch.y;
            return touch.phase == host::input::Phase::Ended && touch.x >= x && touch.x < x + width &&
                   top >= y && top < y + height;
        });
    }
    void Fill(Graphics& g, int color) const { g.FillRect(x, y, width, height, color); }
};

Font MakeFont(int size) {
    Font font;
    font.SetSize(size, false);
    return font;
}

void DrawCentred(Graphics& g, const Box& box, int size, const Text& text, int color) {
    g.SetFont(MakeFont(size));
    g.DrawString(text, box.x + box.width / 2, box.y + box.height / 2, kCentre, color);
}

/// True when it is pressed.
bool DrawButton(Graphics& g, const Box& box, int size, const Text& caption, bool focus) {
    box.Fill(g, focus ? kFocus : kField);
    DrawCentred(g, box, size, caption, focus ? Graphics::WHITE : kCaption);
    return box.IsTapped();
}

/// The frame and its dark inside, in the middle of the dimmed screen.
Box DrawBox(Graphics& g, float width, float height, float scale) {
    const auto screenWidth = static_cast<float>(TarvexPlugin::GetAppWidth());
    const auto screenHeight = static_cast<float>(TarvexPlugin::GetAppHeight());
    g.FillRect(0, 0, screenWidth, screenHeight, Graphics::GetColorOfRGB(0, 0, 0, 128));
    const Box box{static_cast<float>(ToInt(screenWidth) / 2) - width / 2,
                  static_cast<float>(ToInt(screenHeight) / 2) - height / 2, width, height};
    g.FillRect(box.x - scale, box.y - scale, width + 2 * scale, height + 2 * scale, kFrame);
    box.Fill(g, kBox);
    return box;
}

}  // namespace

GuiDialogs::~GuiDialogs() = default;

void GuiDialogs::Start(int mode) {
    guiMode_ = mode;
    guiSelect_ = guiResult_ = 0;
    scroll_ = 0;
    if (mode == GUI_MODE_INPUT) {
        host::input::StartText();
    } else {
        host::input::StopText();
    }
}

void GuiDialogs::StartGUI_Input(const Text& title, const Text& text, int /*mode*/, const Text& positive,
                                const Text& negative) {
    inputTitle_ = title;
    inputText_ = text ? text : Text(u"");
    inputPositive_ = positive;
    inputNegative_ = negative;
    Start(GUI_MODE_INPUT);
}

void GuiDialogs::StartGUI_Dialog(int type, const Text& title, const Text& msg, const Text& cmds) {
    Dialog::Buttons buttons = Dialog::GetButtons(type, cmds);
    inputTitle_ = title;
    inputText_ = msg;
    inputButtonsText_ = std::move(buttons.captions);
    inputButtonsResult_ = std::move(buttons.results);
    Start(GUI_MODE_DIALOG);
}

/// What closed it doesn't act on the game as well.
void GuiDialogs::EndGUI(int result) {
    guiResult_ = result;
    guiMode_ = GUI_MODE_NONE;
    host::input::StopText();
    Canvas::GetInstance().SetInputGuard(kGuardMs);
}

void GuiDialogs::CancelGUI_Dialog() {
    if (guiMode_ == GUI_MODE_INPUT) EndGUI(Dialog::BUTTON_CANCEL);
    if (guiMode_ == GUI_MODE_DIALOG) EndGUI(port::At(inputButtonsResult_, guiSelect_));
}

// --- Keys --------------------------------------------------------------------------------------------------

bool GuiDialogs::UpdateGUI() {
    return guiMode_ == GUI_MODE_INPUT ? UpdateGUI_InputField() : IsGuiOpen() && UpdateGUI_Dialog();
}

bool GuiDialogs::UpdateGUI_InputField() {
    // Before the keys: what was typed in the same frame as Return still counts.
    if (std::exchange(typedFrame_, IApplication::TotalFrames()) != IApplication::TotalFrames()) TypeText();
    if (host::input::IsComposing()) return false;
    Canvas& canvas = Canvas::GetInstance();
    if (canvas.CheckKeyPulse(Canvas::KEY_UP)) {
        guiSelect_ = 0;
    } else if (canvas.CheckKeyPulse(Canvas::KEY_DOWN)) {
        guiSelect_ = 1;
    } else if (canvas.CheckKeyPulse(Canvas::KEY_RIGHT)) {
        if (guiSelect_ != 0) guiSelect_ = 2;
    } else if (canvas.CheckKeyPulse(Canvas::KEY_LEFT)) {
        if (guiSelect_ != 0) guiSelect_ = 1;
    } else if (canvas.CheckKeyPulse(Canvas::KEY_SELECT)) {
        EndGUI(guiSelect_ == 1 ? Dialog::BUTTON_CANCEL : Dialog::BUTTON_OK);
    } else if (canvas.CheckKeyPulse(Canvas::KEY_B_BACK)) {
        EndGUI(Dialog::BUTTON_CANCEL);
    }
    return !IsGuiOpen();
}

bool GuiDialogs::UpdateGUI_Dialog() {
    Canvas& canvas = Canvas::GetInstance();
    const int last = static_cast<int>(inputButtonsResult_.size()) - 1;
    if (canvas.CheckKeyPulse(Canvas::KEY_RIGHT)) {
        guiSelect_ = std::min(guiSelect_ + 1, last);
    } else if (canvas.CheckKeyPulse(Canvas::KEY_LEFT)) {
        guiSelect_ = std::max(guiSelect_ - 1, 0);
    } else if (canvas.CheckKeyPulse(Canvas::KEY_SELECT) || canvas.CheckKeyPulse(Canvas::KEY_B_BACK)) {
        CancelGUI_Dialog();
    }
    return !IsGuiOpen();
}

void GuiDialogs::TypeText() {
    const std::string& typed = host::input::TypedText();
    if (!typed.empty()) inputText_ = inputText_ + Text::FromUtf8(typed);

    if (!host::input::IsKeyHeld(host::input::key::Backspace) || host::input::IsComposing()) return;
    const std::int64_t now = host::clock::MonotonicMs();
    const bool pressed = host::input::IsKeyPressed(host::input::key::Backspace);
    if (!pressed && now < nextErase_) return;
    nextErase_ = now + (pressed ? kFirstRepeatMs : kRepeatMs);
    int length = inputText_.Length();
    if (length == 0) return;
    --length;
    // Letters of two units go as a whole.
    if (length > 0 && (inputText_[length] & 0xFC00) == 0xDC00) --length;
    inputText_ = inputText_.Substring(0, length);
}

// --- Drawing -----------------------------------------------------------------------------------------------

void GuiDialogs::InitGUI(float scale) {
    const auto scaled = [scale](int size) { return ToInt(static_cast<float>(size) * scale); };
    style_ = {scaled(20), scaled(20), scaled(20), scaled(12)};
}

void GuiDialogs::WaitForGUI() {
    const auto frame = [this] {
        // The application's frames stand still, and the canvas's keys with them.
        KInput::Update();
        typedFrame_ = -1;
        DrawGUI();
        if (!IsGuiOpen() || host::input::IsComposing()) return;
        if (host::input::IsKeyPressed(host::input::key::Return)) EndGUI(Dialog::BUTTON_OK);
        if (host::input::IsKeyPressed(host::input::key::Escape)) EndGUI(Dialog::BUTTON_CANCEL);
    };
    // Without a player only a script can answer; it gets so many frames.
    const int end = host::program::TotalFrames() + 600;
    const auto isHeard = [end] {
        return !host::program::GetOptions().headless || host::program::TotalFrames() < end;
    };
    while (IsGuiOpen() && isHeard() && host::program::RunInnerFrame(frame)) {
    }
    if (IsGuiOpen()) EndGUI(Dialog::BUTTON_CANCEL);
}

void GuiDialogs::DrawGUI() {
    if (!IsGuiOpen() || UpdateGUI()) return;
    Canvas& canvas = Canvas::GetInstance();
    Graphics* g = canvas.BeginPaint();
    if (!g) return;
    const Finally end([&] { canvas.EndPaint(); });
    const auto scale = static_cast<float>(
        std::max(std::min(TarvexPlugin::GetAppWidth(), TarvexPlugin::GetAppHeight()) / BOX_W, 1));
    InitGUI(scale);
    if (guiMode_ == GUI_MODE_INPUT) {
        DrawGUI_InputField(*g, scale);
    } else {
        DrawGUI_Dialog(*g, scale);
    }
}

void GuiDialogs::DrawGUI_InputField(Graphics& g, float s) {
    const Box box = DrawBox(g, BOX_W * s, BOX_H * s, s);
    DrawCentred(g, {box.x, box.y, box.width, LABEL_H * s}, style_.label, inputTitle_, Graphics::WHITE);

    const Box field{box.x + (BOX_W - INPUTFIELD_W) / 2 * s, box.y + (LABEL_H + OFFSET) * s, INPUTFIELD_W * s,
                    INPUTFIELD_H * s};
    field.Fill(g, guiSelect_ == 0 ? kFocus : kField);
    if (field.IsTapped()) guiSelect_ = 0;
    const Text composing = Text::FromUtf8(host::input::Composition());
    const Text shown = Concat(inputText_, composing, host::clock::MonotonicMs() / 500 % 2 == 0 ? u"|" : u" ");
    g.SetFont(MakeFont(style_.input));
    // The end of a long text stays in view.
    const float width = g.StringWidthF(shown), room = field.width - 8 * s;
    g.PushClip(field.x + 4 * s, field.y, room, field.height);
    g.DrawString(shown, field.x + 4 * s + std::min(room - width, 0.0f), field.y + field.height / 2,
                 Graphics::ANCHOR_LEFT | Graphics::ANCHOR_MIDDLE, Graphics::WHITE);
    g.PopClip();

    const Box negative{box.x, box.y + (BOX_H - BUTTON_H) * s, box.width / 2 - s, BUTTON_H * s};
    const Box positive{box.x + box.width / 2 + s, negative.y, negative.width, negative.height};
    if (DrawButton(g, negative, style_.button, inputNegative_, guiSelect_ == 1)) {
        EndGUI(Dialog::BUTTON_CANCEL);
    } else if (DrawButton(g, positive, style_.button, inputPositive_, guiSelect_ == 2)) {
        EndGUI(Dialog::BUTTON_OK);
    }
}

/// The wheel and fingers scroll what doesn't fit.
void GuiDialogs::DrawMessage(Graphics& g, const RectF& area, float s) {
    TextLayout message(false, false);
    message.SetFont(MakeFont(style_.message));
    message.SetSize(area.Width, -1);
    message.SetColor(Graphics::WHITE);
    message.SetLineSpace(ToInt(2 * s));
    message.SetText(inputText_);
    message.Flush();

    const auto height = static_cast<float>(message.GetHeight());
    scroll_ -= host::input::Wheel().y * static_cast<float>(message.GetLineStep());
    for (const host::input::Touch& finger : host::input::Touches())
        scroll_ += finger.dy;
    scroll_ = std::clamp(scroll_, 0.0f, std::max(height - area.Height, 0.0f));
    if (height > area.Height) {
        const float share = area.Height / height;
        g.FillRect(area.X + area.Width + 4 * s, area.Y + scroll_ * share, 3 * s, area.Height * share,
                   kCaption);
    }
    g.PushClip(area.X, area.Y, area.Width, area.Height);
    const Finally pop([&] { g.PopClip(); });
    message.Draw(g, area.X, area.Y - scroll_);
}

void GuiDialogs::DrawGUI_Dialog(Graphics& g, float s) {
    const Box box = DrawBox(g, (BOX_W + 4) * s, MESSAGE_BOX_H * s, s);
    DrawCentred(g, {box.x, box.y, box.width, LABEL_H * s}, style_.label, inputTitle_, Graphics::WHITE);
    g.FillRect(box.x, box.y + LABEL_H * s, box.width, s, kFrame);

    const float top = box.y + (LABEL_H + 4) * s, buttons = box.y + (MESSAGE_BOX_H - BUTTON_H - 4) * s;
    DrawMessage(g, {box.x + (box.width - INPUTFIELD_W * s) / 2, top, INPUTFIELD_W * s, buttons - top - 4 * s},
                s);

    const auto count = static_cast<float>(inputButtonsResult_.size());
    const float width = std::min((box.width - 4 * s) / count - 4 * s, BUTTON_W * s);
    float x = box.x + (box.width - count * (width + 4 * s) + 4 * s) / 2;
    for (std::size_t i = 0; i < inputButtonsResult_.size(); ++i) {
        const bool focus = guiSelect_ == static_cast<int>(i);
        if (DrawButton(g, {x, buttons, width, BUTTON_H * s}, style_.button, inputButtonsText_[i], focus)) {
            guiSelect_ = static_cast<int>(i);
            CancelGUI_Dialog();
            return;
        }
        x += width + 4 * s;
    }
}

}  // namespace tarvex

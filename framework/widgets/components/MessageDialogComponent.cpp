/*
 * Finds a window size for a text, draws the window with the text and its buttons, and notes which
 * button was chosen. SetText has to come first, because OnDraw shows the layout that FitSize made
 * and not the Text field. OnDraw also stores the window's measures, from which DrawButtons places
 * the row. Keys and touches both change SelectionIndex; the select key copies it to DecidedIndex,
 * and the back key pops the form without deciding.
 */
#include "framework/widgets/components/MessageDialogComponent.h"

#include "base/app/forms/FormBase.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/types/Color.h"
#include "base/types/Graph.h"
#include "framework/core/TfSoftLabel.h"
#include "framework/world/surfaces/TfGameView.h"

#include <algorithm>
#include <utility>

namespace tarvex::framework {
namespace {

// FitSize measures with these, whatever HeaderSize and FooterSize are; OnDraw makes up the
// difference.
constexpr int kSide = 12, kHeader = 8, kFooter = 27;
constexpr int kSmallestFont = 7;  // a text that needs it gets a larger window

}  // namespace

MessageDialogComponent::MessageDialogComponent(tarvex::Text name) : ComponentBase(std::move(name)) {
    // No size of its own until SetText finds one.
    SetSize({0, 0});
    ForeColor = Color(37, 35, 54);
    DefaultLayer = -1;
    KeyInputMode = KeyInputModes::Modal;
}

void MessageDialogComponent::SetText(const tarvex::Text& text,
                                     std::optional<std::vector<tarvex::Text>> buttons, int selectionIndex) {
    Text = text;
    FitSize(text);
    SetButton(std::move(buttons), selectionIndex);
}

void MessageDialogComponent::SetButton(std::optional<std::vector<tarvex::Text>> buttons, int selectionIndex) {
    // Leaving the list out gives the one default button, but an empty list stays empty and no
    // buttons are drawn. DecidedIndex is left alone, so an owner who uses the dialog again has to
    // reset it.
    Buttons = buttons ? std::move(*buttons) : std::vector<tarvex::Text>{u"了解"};
    SelectionIndex = selectionIndex;
}

/// The window grows until the text isn't drawn too small.
void MessageDialogComponent::FitSize(const tarvex::Text& text) {
    const tarvex::Size game = TfGameView::GameSize();
    TextLayout& layout = textLay_.emplace(true, true);
    layout.SetLineSpace(6);
    layout.SetColor(ForeColor);
    layout.SetAnchor(Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
    // Tries up to eleven sizes, from the default to nearly the whole game area.
    for (int frame = 0; frame <= 100; frame += 10) {
        const int width = Graph::Easing(DefaultWindowSize.Width, game.Width - 10, 100, frame);
        const int height = Graph::Easing(DefaultWindowSize.Height, game.Height - 30, 100, frame);
        // Without a Graphics and with HideAll, this call serves only to get the inner measures for
        // the size.
        const framework::WindowInfo window =
            Window::Draw(nullptr, width, height,
                         {.title = u"",
                          .side = kSide,
                          .header = kHeader,
                          .footer = kFooter,
                          .flag = Window::HideAll | Window::InvalidTouchClose});
        // Set in each round, so the largest size remains when the text fits none of them well.
        SetSize(tarvex::Size(width, height));
        layout.SetSize(static_cast<float>(window.Box.Width() - 6),
                       static_cast<float>(window.Area.Height + 9));
        layout.SetText(text);
        layout.Flush();
        const int size = layout.GetRenderingFontSize();
        // Enough when the text keeps the font size it asked for or gets at least 8. A text that
        // asks for 12 and gets 7 goes on to the next size.
        if (size >= layout.GetRenderingRequestFontSize() || size > kSmallestFont) return;
    }
}

void MessageDialogComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    // With a header of 8 and a footer of 27 the height stays as it is. A header of 18 makes the
    // window 10 higher, so the text keeps the room it was laid out for.
    WindowInfo = Window::Draw(&g, ToInt(width), ToInt(height) + HeaderSize + FooterSize - kHeader - kFooter,
                              {.title = Title,
                               .side = kSide,
                               .header = HeaderSize,
                               .footer = FooterSize,
                               .offset = Point(ToInt(x), ToInt(y))});
    // Half of the 6 and 9 by which FitSize made the layout differ from the box and the area, which
    // keeps the text centred.
    if (textLay_)
        textLay_->Draw(g, static_cast<float>(WindowInfo.Box.Left + 3),
                       static_cast<float>(WindowInfo.Area.Y - 4));
    if (ShowButtons && !Buttons.empty()) DrawButtons(g);
}

void MessageDialogComponent::DrawButtons(Graphics& g) {
    const int count = static_cast<int>(Buttons.size());
    int widest = 0;
    for (const tarvex::Text& caption : Buttons)
        widest = std::max(widest, g.StringWidth(caption));
    // The distance from button to button, limited by the window. In a window 217 wide, three
    // buttons with a widest caption of 50 would like 80 but get 211 / 3 = 70, and are then 68
    // wide. The caller makes sure that count isn't 0.
    const int step = std::min(std::max(65, widest + 30), (WindowInfo.Width() - 6) / count);
    // Side by side, however many there are.
    const int width = count > 1 ? std::min(widest + 20, step - 2) : widest + 20;
    // Footer.X is the middle of the row: a single button starts half its width before it, and more
    // buttons move the start left by half the steps between them.
    const int left = WindowInfo.Footer.X - (count - 1) * step / 2 - (width - 18) / 2 - 9;
    for (int i = 0; i < count; i++) {
        g.SetColor(Graphics::BLACK);
        // With several buttons the touch value carries the index, which comes back through
        // SetTouchValue. A single one has nothing to select, so the command touch below stands for
        // it.
        WindowInfo.DrawCommandBox(
            Buttons[static_cast<std::size_t>(i)], left + i * step, WindowInfo.Footer.Y + 2, width,
            {.active = i == SelectionIndex, .touchValue = count == 1 ? -1 : TfGameView::VALUE_SELECT | i});
    }
    if (count == 1) TfGameView::AddTouch(TfGameView::ID_DLGCMD);
}

void MessageDialogComponent::OnUpdate() {
    Canvas& canvas = Canvas::GetInstance();
    const int count = static_cast<int>(Buttons.size());
    // Without buttons the remainder by count would divide by zero.
    if (ShowButtons && count > 0) {
        if (canvas.CheckKeyRepeat(Canvas::KEY_LEFT))
            SelectionIndex = (SelectionIndex + count - 1) % count;
        else if (canvas.CheckKeyRepeat(Canvas::KEY_RIGHT))
            SelectionIndex = (SelectionIndex + 1) % count;
    }
    if (ShowButtons && canvas.CheckKeyPulse(Canvas::KEY_SELECT)) DecidedIndex = SelectionIndex;
    if (TfSoftLabel::MODORU.IsPush()) Checked(Form).Pop();
}

TouchValue MessageDialogComponent::GetTouchValue(int type, int index) {
    return type == TfGameView::VALUE_SELECT ? TouchValue(SelectionIndex)
                                            : ComponentBase::GetTouchValue(type, index);
}

// A touch on a button only moves the selection; DecidedIndex waits for the select key.
bool MessageDialogComponent::SetTouchValue(int type, int value) {
    if (type != TfGameView::VALUE_SELECT) return ComponentBase::SetTouchValue(type, value);
    SelectionIndex = value;
    return true;
}

}  // namespace tarvex::framework

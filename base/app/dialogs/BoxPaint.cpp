/*
 * Draws message boxes in the middle of the screen. A BoxPaint sets the scale and origin of the
 * graphics for as long as it lives, and its methods draw the parts in units from the window's
 * corner. DrawMessageBox first measures the buttons and the text, derives the height of the window
 * from them, then paints and hands the places of the buttons back to the box in screen pixels. The
 * shorter overload supplies a graphics context and measures of its own.
 */
#include "base/app/dialogs/BoxPaint.h"

#include "base/bridge/TarvexPlugin.h"
#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextLayout.h"
#include "base/resources/Tarvexlib.h"
#include "host/Display.h"
#include "host/MessageBox.h"

#include <algorithm>
#include <vector>

namespace tarvex {
namespace {

constexpr int kTextSize = 12, kSmallest = 6;
constexpr int kTextMargin = 7, kScrollBar = 3;
constexpr int kInk = Graphics::GetColorOfRGB(32, 32, 32), kShadow = Graphics::GetColorOfRGB(200, 153, 84);
constexpr int kFocus = Graphics::GetColorOfRGB(232, 48, 48);

}  // namespace

BoxPaint::BoxPaint(Graphics& g, const Text& title, const Size& size, float scale, int fontSize)
    : g_(g), outerScale_(g.GetScale()), scale_(scale), fontSize_(fontSize) {
    // Whole pixels, so that the pictures stay sharp.
    const auto middle = [scale](int pixels, float units) {
        // Rounded in pixels, then turned back into units: 1081 pixels, 216 units and a scale of
        // 4.5 leave 109 pixels, half of that is cut to 54, which makes 12 units.
        return std::floor((static_cast<float>(pixels) - units * scale) / 2) / scale;
    };
    const auto width = static_cast<float>(size.Width), height = static_cast<float>(size.Height);
    corner_ = {middle(host::display::Width(), width), middle(host::display::Height(), height)};
    // The graphics count in percent, so 4.5 pixels a unit become 450. The old scale was read in
    // the initialiser list, before this line replaces it.
    g.Scale(scale * 100);
    g.PushOrigin(corner_, false);
    constexpr float kFrame = 8;
    Tarvexlib::DrawWindow(g, kFrame, kFrame, width - 2 * kFrame, height - 2 * kFrame);
    DrawLine(title, {20, kFrame, width - 40, 20}, fontSize, Graphics::WHITE, Graphics::BLACK);
}

BoxPaint::~BoxPaint() {
    g_.PopOrigin();
    g_.Scale(outerScale_);
}

// Units count down from the top, the result up from the bottom, so the lower edge decides. With a
// screen height of 480, a scale of 2 and the corner at 20, an area at 100 that is 30 high gets y =
// 480 - (20 + 130) * 2 = 180.
host::gpu::RectF BoxPaint::OnScreen(const RectF& area) const {
    return {(corner_.X + area.X) * scale_,
            static_cast<float>(host::display::Height()) - (corner_.Y + area.Bottom()) * scale_,
            area.Width * scale_, area.Height * scale_};
}

void BoxPaint::DrawPanel(const RectF& area) const {
    Tarvexlib::DrawBox(g_, area, Tarvexlib::Box::Panel);
}

void BoxPaint::DrawButton(const RectF& area, const Text& caption, bool confirms, bool held,
                          bool focus) const {
    Tarvexlib::DrawBox(g_, area, held ? Tarvexlib::Box::HeldButton : Tarvexlib::Box::Button);
    // The room for the check mark is taken off both sides, which keeps the caption centred: a
    // button 88 wide leaves it 54 units with the mark and 76 without.
    const float down = held ? 2 : 0, mark = confirms ? 17 : 6;
    if (confirms)
        Tarvexlib::DrawSeb(g_, area.X + 3, area.Y + 6 + down, Tarvexlib::WINDOW, Tarvexlib::CHECK_MARK);
    const RectF words(area.X + mark, area.Y + 1 + down, area.Width - 2 * mark, area.Height - 4);
    // The shadow has to come before the ink, which covers it except for one unit to the right and
    // below.
    DrawLine(caption, {words.X + 1, words.Y + 1, words.Width, words.Height}, fontSize_, kShadow);
    DrawLine(caption, words, fontSize_, kInk);
    if (!focus) return;
    for (const float out : {1.0f, 2.0f})
        g_.DrawRect2({area.X - out, area.Y - out, area.Width + 2 * out, area.Height + 2 * out}, kFocus);
}

void BoxPaint::DrawLine(const Text& text, const RectF& area, int fontSize, int color,
                        std::optional<int> outline) const {
    Font font;
    font.SetHeight(fontSize);
    if (font.IsNeedLocalizeScale()) font.SetHeight(fontSize = std::min(fontSize, font.GetLocalizeScale()));
    // Shrinks the text a unit at a time until it fits. At kSmallest it stops, and a line that is
    // still too wide runs over the area.
    while (fontSize > kSmallest && font.PlainWidth(text) > area.Width)
        font.SetHeight(--fontSize);
    g_.PushFont(font);
    const Finally pop([&] { g_.PopFont(); });
    constexpr int kCentre = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
    const float x = area.X + area.Width / 2, y = area.Y + area.Height / 2;
    if (outline)
        g_.DrawPlainStringBold(text, x, y, kCentre, color, *outline);
    else
        g_.DrawPlainString(text, x, y, kCentre, color);
}

// --- Messages ----------------------------------------------------------------------------------------------

namespace {

constexpr int kLeft = 9;

/// In a row, or below each other where a caption is too wide for that.
std::vector<RectF> PlaceButtons(const BoxMeasures& measures, const std::vector<Text>& captions, int bottom) {
    constexpr int kCheck = 12;
    const int inner = measures.width - 2 * kLeft;
    const int count = static_cast<int>(captions.size());
    // An equal share of the inner width, up to the usual button width. In a window of 216 units
    // with buttons of 88, two captions get 88 each, three get (198 - 12) / 3 = 62.
    const int width =
        std::min((inner - BoxPaint::GAP * (count - 1)) / std::max(count, 1), measures.buttonWidth);
    const bool row = std::ranges::all_of(captions, [&](const Text& caption) {
        return Font().PlainWidth(caption) <= static_cast<float>(width - kCheck);
    });
    std::vector<RectF> places;
    for (int i = 0; i < count; ++i) {
        const int rowWidth = width * count + BoxPaint::GAP * (count - 1);
        const int x = row ? (measures.width - rowWidth) / 2 + i * (width + BoxPaint::GAP) : kLeft;
        // The last button of a column stands where a row would, and the others go up in steps of
        // 32: with the bottom at 200, three buttons lie at 100, 132 and 164.
        const int y = bottom - BoxPaint::GAP - BoxPaint::BUTTON_H -
                      (row ? 0 : (count - 1 - i) * (BoxPaint::BUTTON_H + 2));
        places.emplace_back(static_cast<float>(x), static_cast<float>(y),
                            static_cast<float>(row ? width : inner), static_cast<float>(BoxPaint::BUTTON_H));
    }
    return places;
}

// The width is fixed and the height left open, so that GetHeight tells the caller how much room
// the lines take. The letters have kTextSize whatever the font size in the measures.
TextLayout LayOut(const Text& message, int width) {
    TextLayout layout(false, true);
    Font font;
    font.SetSize(kTextSize);
    layout.SetFont(font);
    layout.SetSize(static_cast<float>(width), -1);
    layout.SetColor(Graphics::BLACK);
    layout.SetLineSpace(3);
    layout.SetAnchor(Graphics::ANCHOR_CENTER | Graphics::ANCHOR_TOP);
    layout.SetText(message);
    layout.Flush();
    return layout;
}

}  // namespace

void DrawMessageBox(Graphics& g, host::dialogs::MessageBox& box, const BoxMeasures& measures) {
    constexpr int kLeast = 48;
    const int textWidth = measures.messageWidth - 2 * kTextMargin;
    std::vector<Text> captions;
    for (const std::u16string& caption : box.Buttons())
        captions.emplace_back(std::u16string_view(caption));
    TextLayout message = LayOut(Text(std::u16string_view(box.Message())), textWidth);

    // Placed against a bottom of 0, the topmost button has a negative Y, whose size is the room
    // that the buttons need. One row under a title of 31 gives 31 + 36 + 3 = 70, the 3 being the
    // gap below the panel.
    const int otherRows = measures.titleHeight - ToInt(PlaceButtons(measures, captions, 0).front().Y) + 3;
    const int text = message.GetHeight() + 2 * kTextMargin;
    // With a greatest height of 228 and 70 for the other rows, the panel may have 48 to 158 units.
    // A text of 200 gets 158 and hides 42; one of 30 gets 48, and hidden becomes -18.
    const int panel = std::clamp(text, std::max(measures.leastHeight - otherRows, kLeast),
                                 std::max(measures.mostHeight - otherRows, kLeast));
    const int height = panel + otherRows;
    const float scale = measures.scale;
    const BoxPaint paint(g, Text(std::u16string_view(box.Title())), {measures.width, height}, scale,
                         measures.fontSize);
    const RectF ground(static_cast<float>(measures.width - measures.messageWidth) / 2,
                       static_cast<float>(measures.titleHeight), static_cast<float>(measures.messageWidth),
                       static_cast<float>(panel));
    paint.DrawPanel(ground);

    const auto hidden = static_cast<float>(text - panel);
    box.PlaceMessage(hidden * scale, static_cast<float>(message.GetLineStep()) * scale);
    {
        const RectF inner(ground.X + kTextMargin, ground.Y + 4, static_cast<float>(textWidth),
                          ground.Height - 8);
        g.PushClip(inner);
        const Finally pop([&] { g.PopClip(); });
        // The box scrolls in pixels, hence the division. A text that fits is moved down by half of
        // the spare room instead: -18 gives 9 + 7 = 16.
        const float top = hidden > 0 ? kTextMargin - box.Scroll() / scale : -hidden / 2 + kTextMargin;
        message.Draw(g, inner.X, ground.Y + top);
    }
    if (hidden > 0) {
        // The knob is to the track as the visible part to the whole: a track of 150 with 42 hidden
        // gives about 117. At the end of the scroll it touches the bottom of the track.
        const float track = ground.Height - 8, knob = track * track / (track + hidden);
        g.FillRect(ground.Right() - 7, ground.Y + 4 + (track - knob) * box.Scroll() / (hidden * scale),
                   kScrollBar, knob, Graphics::GetColorOfRGB(234, 122, 0));
    }

    // Same captions and measures as before, so row or column comes out as it did when the height
    // was worked out.
    const std::vector<RectF> buttons = PlaceButtons(measures, captions, height);
    for (std::size_t i = 0; i < buttons.size(); ++i) {
        const int number = static_cast<int>(i);
        // A lone button gets no check mark; among several, the first one confirms.
        paint.DrawButton(buttons[i], captions[i], i == 0 && buttons.size() > 1, box.Held() == number,
                         box.ShowsFocus() && box.Focus() == number);
        box.Place(i, paint.OnScreen(buttons[i]));
    }
}

void DrawMessageBox(host::dialogs::MessageBox& box) {
    // The canvas's own context may be in the middle of a paint.
    static Graphics& g = *new Graphics;
    Graphics* const outer = Graphics::GetCurrent();
    g.Init();
    Graphics::SetCurrent(&g);
    const Finally restore([&] { Graphics::SetCurrent(outer); });
    const auto height = static_cast<float>(host::display::Height());
    // The short side of the screen counts 240 units: 1920 by 1080 gives 4.5 pixels a unit and a
    // greatest height of 240 - 12 = 228.
    const float scale = std::min(static_cast<float>(host::display::Width()), height) / 240;
    DrawMessageBox(g, box,
                   {.width = 216,
                    .mostHeight = ToInt(height / scale) - 2 * BoxPaint::GAP,
                    .titleHeight = 31,
                    .messageWidth = 198,
                    .buttonWidth = 88,
                    .fontSize = kTextSize,
                    .scale = scale});
}

}  // namespace tarvex

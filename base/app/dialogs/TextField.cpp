/*
 * Edits and draws a single line of text that may be wider than its field. The state is the text, a
 * cursor and an anchor, all counted in UTF-16 units; what lies between the two is marked. Typing,
 * pasting, cutting and erasing all end in Insert, which replaces the marked part, and every cursor
 * movement ends in MoveTo. Key and finger input change this state once a frame, and Draw then
 * adjusts the scroll position that the next finger input uses to find its letter.
 */
#include "base/app/dialogs/TextField.h"

#include "base/graphics/Graphics.h"
#include "host/Clock.h"
#include "host/Input.h"

#include <algorithm>

namespace tarvex {
namespace {

namespace input = host::input;
namespace key = host::input::key;

// A held key counts at once, again after 400 ms, and from then on at most every 40 ms.
constexpr std::int64_t kFirstRepeatMs = 400, kRepeatMs = 40, kBlinkMs = 500;
constexpr int kMarkedColor = Graphics::GetColorOfRGB(160, 214, 250);
constexpr int kLetters = Graphics::GetColorOfRGB(32, 32, 32);

// Measuring and drawing share this font; with different ones the cursor, the marking and the
// finger positions would not fit the letters.
Font FieldFont() {
    Font font;
    font.SetHeight(TextField::FONT_SIZE);
    return font;
}

/// Control characters, and those of Unicode that nothing is drawn for.
bool IsInvisible(char16_t c) {
    constexpr std::pair<char16_t, char16_t> kRanges[] = {
        {0x0000, 0x001F}, {0x007F, 0x009F}, {0x00AD, 0x00AD}, {0x034F, 0x034F}, {0x061C, 0x061C},
        {0x115F, 0x1160}, {0x17B4, 0x17B5}, {0x180B, 0x180F}, {0x200B, 0x200F}, {0x2028, 0x202E},
        {0x2060, 0x206F}, {0x2800, 0x2800}, {0x3164, 0x3164}, {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF},
        {0xFFA0, 0xFFA0}, {0xFFF0, 0xFFFB}};
    // Both ends of a range belong to it. Surrogates are in none of them, so letters of two units
    // pass unit by unit.
    return std::ranges::any_of(kRanges, [c](auto range) { return c >= range.first && c <= range.second; });
}

}  // namespace

Text WithoutInvisible(const Text& text) {
    std::u16string seen;
    for (const char16_t c : text) {
        // Tested before IsInvisible, whose first range holds both of these as well. A carriage
        // return is simply dropped, so a Windows line end gives one blank.
        if (c == u'\n' || c == u'\t')
            seen += u' ';
        else if (!IsInvisible(c))
            seen += c;
    }
    return Text(seen);
}

// --- Editing -----------------------------------------------------------------------------------------------

void TextField::SetText(const Text& text) {
    *this = {};
    // The reset leaves nothing marked and the cursor at 0, so this fills the empty field and ends
    // behind the text.
    Insert(text);
}

// With "abcd" marked from 1 to 3, inserting "X" gives "aXd" and puts the cursor at 2. The cursor
// moves by the filtered length, not by that of the argument. An empty text just deletes the marked
// part.
void TextField::Insert(const Text& text) {
    const auto [from, to] = Marked();
    const Text seen = WithoutInvisible(text);
    text_ = Concat(text_.Substring(0, from), seen, text_.Substring(to));
    MoveTo(from + seen.Length(), false);
}

void TextField::Erase(bool after) {
    // With nothing marked, the neighbouring letter is marked first and then removed like any
    // marked part. At the edge of the text the step goes nowhere and nothing is removed.
    if (cursor_ == anchor_) Step(after, true);
    Insert(u"");
}

void TextField::MoveTo(int index, bool marks) {
    // Clamped against the current text, so Insert has to change text_ before it calls this.
    cursor_ = std::clamp(index, 0, text_.Length());
    if (!marks) anchor_ = cursor_;
    // Restarts the blinking with its visible half, so the cursor can be seen while it moves.
    blinkStart_ = host::clock::MonotonicMs();
}

/// Letters of two units, and marks that are drawn over the letter before them, go as a whole.
int TextField::Next(int index) const {
    const int length = text_.Length();
    // A high surrogate counts as two units if another unit follows; a lone one at the end counts
    // as one, which keeps the index within the text.
    const auto unitsAt = [&](int i) { return i + 1 < length && (text_[i] & 0xFC00) == 0xD800 ? 2 : 1; };
    if (index >= length) return length;
    index += unitsAt(index);
    const Font font = FieldFont();
    // A mark is recognised by its width of zero in this font. For "e", a combining accent and "x",
    // Next(0) gives 2 if the accent has no width.
    while (index < length &&
           font.PlainWidth(text_.View().substr(static_cast<std::size_t>(index),
                                               static_cast<std::size_t>(unitsAt(index)))) == 0)
        index += unitsAt(index);
    return index;
}

// Walks from the start, since only Next knows where letters begin. With letters starting at 0, 2
// and 3, Before(3) gives 2; Before(0) stays 0.
int TextField::Before(int index) const {
    int before = 0;
    for (int next = 0; next < index; next = Next(next))
        before = next;
    return before;
}

// --- Keys --------------------------------------------------------------------------------------------------

/// It was pressed, or is held long enough to count again.
bool TextField::IsRepeated(int key) {
    const std::int64_t now = host::clock::MonotonicMs();
    if (input::IsKeyPressed(key)) {
        repeatedKey_ = key;
        nextRepeat_ = now + kFirstRepeatMs;
        return true;
    }
    if (repeatedKey_ != key || !input::IsKeyHeld(key) || now < nextRepeat_) return false;
    // Counted from now and not from the time that was due, so a slow frame is not followed by a
    // burst of repeats.
    nextRepeat_ = now + kRepeatMs;
    return true;
}

bool TextField::TakeShortcuts() {
    const auto [from, to] = Marked();
    if (input::IsKeyPressed('a')) {
        anchor_ = 0;
        MoveTo(text_.Length(), true);
    } else if (input::IsKeyPressed('v')) {
        Insert(Text::FromUtf8(input::Clipboard()));
    } else if ((input::IsKeyPressed('c') || input::IsKeyPressed('x')) && from != to) {
        // Without a marked part, copy and cut fall through to the other keys and the clipboard
        // keeps its content.
        input::SetClipboard(text_.Substring(from, to).ToUtf8());
        if (input::IsKeyPressed('x')) Insert(u"");
    } else {
        return false;
    }
    return true;
}

bool TextField::TakeKeys() {
    const std::string& typed = input::TypedText();
    if (!typed.empty()) Insert(Text::FromUtf8(typed));
    // While a composition is open, the editing keys below are left to it and must not change the
    // text.
    if (input::IsComposing()) return true;
    // In a slow frame it may be up again already.
    const auto isHeld = [](auto... codes) {
        return ((input::IsKeyHeld(codes) || input::IsKeyReleased(codes)) || ...);
    };
    if (typed.empty() && isHeld(key::LeftControl, key::RightControl) && TakeShortcuts()) return true;

    const bool marks = isHeld(key::LeftShift, key::RightShift);
    // Read after the typed text went in, because Insert changes both ends.
    const auto [from, to] = Marked();
    const bool leaves = !marks && from != to;  // the cursor goes to the edge of what was marked
    if (IsRepeated(key::Backspace)) {
        Erase(false);
    } else if (IsRepeated(key::Delete)) {
        Erase(true);
    } else if (IsRepeated(key::Left)) {
        leaves ? MoveTo(from, false) : Step(false, marks);
    } else if (IsRepeated(key::Right)) {
        leaves ? MoveTo(to, false) : Step(true, marks);
    } else if (input::IsKeyPressed(key::Home)) {
        MoveTo(0, marks);
    } else if (input::IsKeyPressed(key::End)) {
        MoveTo(text_.Length(), marks);
    } else {
        return !typed.empty();
    }
    return true;
}

// --- Fingers and drawing -----------------------------------------------------------------------------------

float TextField::WidthTo(int index) const {
    return FieldFont().PlainWidth(text_.View().substr(0, static_cast<std::size_t>(index)));
}

int TextField::IndexAt(float x) const {
    int index = 0;
    for (int next; index < text_.Length(); index = next) {
        next = Next(index);
        // The middle of a letter decides. With edges at 0, 10 and 20, an x of 4 gives the first
        // edge and 6 the second; beyond the last middle it is the end of the text.
        if (x < (WidthTo(index) + WidthTo(next)) / 2) break;
    }
    return index;
}

bool TextField::TakeFingers(const host::gpu::RectF& onScreen, float scale) {
    bool began = false;
    for (const input::Touch& touch : input::Touches()) {
        const float x = touch.x - onScreen.x, y = touch.y - onScreen.y;
        // From pixels to units of the text: 60 pixels at a scale of 2, scrolled by 10, are 40
        // units.
        const int index = IndexAt(x / scale + scroll_);
        if (touch.phase == input::Phase::Began && x >= 0 && x < onScreen.width && y >= 0 &&
            y < onScreen.height) {
            finger_ = touch.id;
            began = true;
            MoveTo(index, false);
        } else if (touch.id == finger_) {
            // Not bound to the field's area, so a finger that began inside goes on marking after
            // it slides out.
            if (touch.phase == input::Phase::Moved) MoveTo(index, true);
            if (touch.phase >= input::Phase::Ended) finger_ = -1;
        }
    }
    return began;
}

void TextField::Draw(Graphics& g, float x, float y, float width, float height, bool focus) {
    g.PushFont(FieldFont());
    const Text composed = Text::FromUtf8(input::Composition());
    const float before = WidthTo(cursor_), composedWidth = FieldFont().PlainWidth(composed);
    const float cursor = before + composedWidth, all = WidthTo(text_.Length()) + composedWidth;
    // The cursor stays in view, and no room is wasted at the end.
    scroll_ = std::min(std::clamp(scroll_, cursor + 1 - width, cursor), std::max(all + 1 - width, 0.0f));
    g.PushClip(x, y, width, height);
    const Finally pop([&] {
        g.PopClip();
        g.PopFont();
    });

    constexpr int kAnchor = Graphics::ANCHOR_LEFT | Graphics::ANCHOR_MIDDLE;
    const float left = x - scroll_, middle = y + height / 2, top = middle - FONT_SIZE / 2 - 1;
    const auto [from, to] = Marked();
    if (focus && from != to)
        g.FillRect(left + WidthTo(from), top, WidthTo(to) - WidthTo(from), FONT_SIZE + 2, kMarkedColor);
    const Text head = text_.Substring(0, cursor_), tail = text_.Substring(cursor_);
    g.DrawPlainString(head, left, middle, kAnchor, kLetters);
    g.DrawPlainString(composed, left + before, middle, kAnchor, kLetters);
    g.DrawPlainString(tail, left + cursor, middle, kAnchor, kLetters);
    if (!composed.IsEmpty()) g.FillRect(left + before, top + FONT_SIZE + 1, composedWidth, 1, kLetters);
    // Even halves of a second show the cursor, odd ones hide it, counted from the last MoveTo.
    const std::int64_t blinks = (host::clock::MonotonicMs() - blinkStart_) / kBlinkMs;
    if (focus && blinks % 2 == 0) g.FillRect(left + cursor, top, 1, FONT_SIZE + 2, kLetters);
}

}  // namespace tarvex

/*
 * Asks the player a question in a modal box and paints short notices over the picture. A question
 * goes through Show or ShowLast into Ask, which runs frames in a nested loop until a button is
 * chosen; each frame polls the box, calls the idle function, then paints the saved picture and the
 * box on top. Notices need no loop: Toast stores one, PaintNotices draws or expires it, and
 * CloseNotice removes one that stays. Scripted answers, hooks and the notice are globals without a
 * lock, so all this belongs to the UI thread.
 */
#include "host/Dialogs.h"

#include "host/Clock.h"
#include "host/Display.h"
#include "host/Fonts.h"
#include "host/Gpu.h"
#include "host/Input.h"
#include "host/Log.h"
#include "host/MessageBox.h"
#include "host/Program.h"
#include "host/sdl/Notices.h"
#include "host/sdl/Screen.h"

#include <SDL_stdinc.h>

#include <deque>
#include <optional>
#include <utility>

namespace host::dialogs {
namespace {

constexpr gpu::Color kDim{0, 0, 0, 0.5f}, kFrame{0.05f, 0.42f, 0.42f, 1}, kPanel{1, 0.97f, 0.88f, 1},
    kInk{0.13f, 0.13f, 0.15f, 1}, kButton{1, 0.8f, 0.25f, 1}, kPressed{0.85f, 0.62f, 0.15f, 1},
    kFocus{0.9f, 0.2f, 0.2f, 1}, kNotice{0.1f, 0.1f, 0.1f, 0.8f}, kLight{1, 1, 1, 1};

constexpr std::int64_t kNoticeMs = 2000;
constexpr std::int64_t kLastMs = 20'000;  // the machine may be shutting down

// First in, first out: AddAnswer appends and Show takes from the front. ShowLast leaves them
// alone.
std::deque<int> answers;
void (*idle)() = nullptr;
void (*painter)(MessageBox& box) = nullptr;

// There is one notice at a time, and an empty text means none. The area stays empty until the
// first painting, and CloseNotice tests touches against it.
struct Notice {
    std::u16string text;
    std::int64_t start = 0;
    std::optional<std::int64_t> end = {};  // none for one that stays
    gpu::RectF area{};                     // where it was painted
} notice;

// The copy supplies the terminating null that a string_view may lack, and the + 1 converts it as
// well, since the result is read up to its first null. A failed conversion gives "?" instead of an
// error.
std::u16string ToUtf16(std::string_view text) {
    const std::string copy(text);
    char* converted = SDL_iconv_string("UTF-16LE", "UTF-8", copy.c_str(), copy.size() + 1);
    if (!converted) return u"?";
    const std::u16string result = reinterpret_cast<const char16_t*>(converted);
    SDL_free(converted);
    return result;
}

// Letters scale with the window, so that a box looks the same in every one.
int FontSize() {
    // A picture of 540 x 960 gives 540 / 24 = 22; below 288 on the shorter side the minimum of 12
    // holds.
    return std::max(12, std::min(display::Width(), display::Height()) / 24);
}

// Breaks the text at line feeds and where a line gets too wide: at a blank if it has one, else anywhere.
std::u16string Wrap(const fonts::Style& style, std::u16string_view text, float width) {
    std::u16string out;
    std::size_t line = 0;  // where the current one starts in `out`
    for (const char16_t c : text) {
        out += c;
        if (c == u'\n') line = out.size();
        const bool isHalf = (c & 0xFC00) == 0xD800;  // its other half comes next
        // Half a surrogate pair can't be measured, so the check waits for the second half.
        if (isHalf || fonts::Width(style, std::u16string_view(out).substr(line)) <= width) continue;
        const std::size_t blank = out.rfind(u' ');
        // With room for five letters, "abc defg" gets too wide at "abc de"; the blank becomes the
        // line feed, and "de" starts the next line. A blank before `line` belongs to an earlier
        // line and doesn't count.
        if (blank != std::u16string::npos && blank > line) {
            out[blank] = u'\n';
            line = blank + 1;
        } else {
            // The letter just added moves to the next line, and a surrogate pair moves as a whole:
            // "abcdef" with room for five becomes "abcde", line feed, "f".
            const std::size_t last = out.size() - ((c & 0xFC00) == 0xDC00 ? 2 : 1);
            if (last == line) continue;  // not even one letter fits
            out.insert(last, 1, u'\n');
            line = last + 1;
        }
    }
    return out;
}

float LineStep(const fonts::Style& style) {
    return fonts::LineHeight(style) * 1.25f;
}

// Even an empty text counts as one line, so callers that want no space for it must check first.
float Height(const fonts::Style& style, std::u16string_view text) {
    return LineStep(style) * static_cast<float>(1 + std::ranges::count(text, u'\n'));
}

// Lines from the top on.
void DrawLines(const fonts::Style& style, std::u16string_view text, float x, float top,
               const gpu::State& state = {}) {
    // y grows upwards, so each line lowers `top`. The last line is the one where no line feed is
    // found.
    for (std::size_t end = 0; end != text.npos; top -= LineStep(style)) {
        end = text.find(u'\n');
        fonts::Draw(style, text.substr(0, end), x, top, state);
        if (end != text.npos) text.remove_prefix(end + 1);
    }
}

// --- Message boxes -----------------------------------------------------------------------------------------

void PaintPlainly(MessageBox& box) {
    const float width = static_cast<float>(display::Width()), height = static_cast<float>(display::Height());
    const fonts::Style text{.size = FontSize(), .color = kInk};
    fonts::Style heading = text;
    heading.bold = true;
    const float gap = static_cast<float>(text.size), edge = gap / 5, buttonHeight = gap * 2.2f;
    const float left = width * 0.05f + gap, inner = width * 0.9f - gap * 2;

    const std::u16string title = Wrap(heading, box.Title(), inner),
                         message = Wrap(text, box.Message(), inner);
    const float titleHeight = title.empty() ? 0 : Height(heading, title) + gap / 2;
    // The 2.5 gaps are one above the title, one below the message and a half at the bottom, which
    // the half gap after the last button makes whole.
    const float rest =
        titleHeight + gap * 2.5f + (buttonHeight + gap / 2) * static_cast<float>(box.Buttons().size());
    // The message gets what the title and buttons leave. If it needs more, the difference is the
    // part to scroll through; otherwise that is 0.
    const float whole = Height(text, message), room = std::min(whole, height - gap - rest);
    box.PlaceMessage(whole - room, LineStep(text));

    // Centres the panel: in a height of 960, a panel of 200 has its top at 580 and its bottom at
    // 380.
    float top = (height + rest + room) / 2;
    gpu::DrawRect(
        {}, {width * 0.05f - edge, top - rest - room - edge, width * 0.9f + edge * 2, rest + room + edge * 2},
        kFrame);
    gpu::DrawRect({}, {width * 0.05f, top - rest - room, width * 0.9f, rest + room}, kPanel);
    top -= gap;
    DrawLines(heading, title, left, top);
    top -= titleHeight;
    // Clips the scrolled message so that it doesn't run over title and buttons. The extra row
    // makes up for the fraction the cast cuts off.
    const gpu::Rect visible{0, static_cast<int>(top - room), display::Width(), static_cast<int>(room) + 1};
    DrawLines(text, message, left, top + box.Scroll(), {.scissor = visible});
    top -= room + gap;
    for (int i = 0; i < static_cast<int>(box.Buttons().size()); i++) {
        const std::u16string& caption = box.Buttons()[static_cast<std::size_t>(i)];
        const gpu::RectF area{left, top - buttonHeight, inner, buttonHeight};
        // Handed over anew with each painting, because the areas change with the window's size.
        box.Place(static_cast<std::size_t>(i), area);
        if (box.ShowsFocus() && box.Focus() == i)
            gpu::DrawRect({}, {area.x - edge, area.y - edge, area.width + edge * 2, area.height + edge * 2},
                          kFocus);
        gpu::DrawRect({}, area, box.Held() == i ? kPressed : kButton);
        fonts::Draw(text, caption, left + (inner - fonts::Width(text, caption)) / 2,
                    top - (buttonHeight - fonts::LineHeight(text)) / 2);
        top -= buttonHeight + gap / 2;
    }
}

void Paint(MessageBox& box) {
    if (painter) {
        try {
            return painter(box);
        } catch (const std::exception& error) {
            log::Line(std::string("A message box can only be drawn plainly: ") + error.what());
            // Dropped for good, so a failing painter is tried and logged once, not in every frame.
            // The plain box is then painted in this same frame.
            painter = nullptr;
        }
    }
    PaintPlainly(box);
}

// The picture that was there before, darker.
class Background {
  public:
    // Must be built before the first frame of the box, or the box itself would be in the picture.
    // It owns the texture, hence no copies.
    Background() {
        const int width = gpu::Width(gpu::kScreen), height = gpu::Height(gpu::kScreen);
        picture_ = gpu::CreateTexture(gpu::ReadPixels(gpu::kScreen, {0, 0, width, height}));
    }
    ~Background() { gpu::Destroy(picture_); }
    Background(const Background&) = delete;
    Background& operator=(const Background&) = delete;

    void Paint() const {
        const gpu::RectF all{0, 0, static_cast<float>(display::Width()),
                             static_cast<float>(display::Height())};
        // Also sets the target for the box, as PaintPlainly sets none itself.
        gpu::SetTarget(gpu::kScreen);
        gpu::DrawRect({.texture = picture_}, all);
        gpu::DrawRect({}, all, kDim);
    }

  private:
    gpu::TextureId picture_;
};

bool IsQuiet() {
    return !input::IsAnyHeld() && input::Touches().empty();
}

// None when the frames end before a button is pressed.
std::optional<int> Ask(std::string_view title, std::string_view message, std::span<const std::string> buttons,
                       const std::function<bool(const std::function<void()>&)>& runFrame) {
    std::vector<std::u16string> captions;
    for (const std::string& caption : buttons)
        captions.push_back(ToUtf16(caption));
    MessageBox box(ToUtf16(title), ToUtf16(message), std::move(captions));
    const Background background;
    display::Restore();
    int answer = -1;
    const auto paint = [&] {
        // Once there is an answer the box isn't polled again, so a further press while waiting for
        // release can't change it.
        if (answer < 0) answer = box.Poll();
        if (idle) idle();
        background.Paint();
        Paint(box);
    };
    // The press that chose the button is over before the caller goes on, or it would press something there,
    // too.
    while ((answer < 0 || !IsQuiet()) && runFrame(paint)) {
    }
    return answer < 0 ? std::nullopt : std::optional(answer);
}

}  // namespace

int Show(std::string_view title, std::string_view message, std::span<const std::string> buttons) {
    log::Line(std::string(title) + ": " + std::string(message));
    // The last button is the fallback throughout; without buttons it is -1.
    const int last = static_cast<int>(buttons.size()) - 1;
    if (!answers.empty()) {
        // Scripted answers go first, even with a window open. An answer of 5 for two buttons
        // becomes 1.
        const int answer = std::min(answers.front(), last);
        answers.pop_front();
        return answer;
    }
    if (clock::IsVirtual() || !display::IsOpen() || buttons.empty()) return last;

    return Ask(title, message, buttons, program::RunInnerFrame).value_or(last);
}

void SetPainter(void (*paint)(MessageBox& box)) {
    painter = paint;
}

void SetIdle(void (*function)()) {
    idle = function;
}

void AddAnswer(int button) {
    answers.push_back(std::max(button, 0));
}

void ShowLast(std::string_view title, std::string_view message) {
    log::Line(message);
    if (program::GetOptions().headless || !display::IsOpen()) return;
    const std::string buttons[] = {"OK"};
    const std::int64_t end = clock::MonotonicMs() + kLastMs;
    // The time is checked before each frame, and the answer is ignored, since there is nothing
    // left to decide.
    Ask(title, message, buttons,
        [&](const auto& paint) { return clock::MonotonicMs() < end && program::RunLastFrame(paint); });
}

void Toast(std::string_view text, bool stays) {
    log::Line(text);
    // Replaces any earlier notice and resets its end and area.
    notice = {ToUtf16(text), clock::MonotonicMs()};
    if (!stays) notice.end = notice.start + kNoticeMs;
}

bool CloseNotice(float x, float y) {
    // Only a notice that stays can be closed; a timed one lets the touch through. True tells the
    // caller that the touch was used up.
    if (notice.text.empty() || notice.end || !Holds(notice.area, x, y)) return false;
    notice = {};
    return true;
}

bool CloseNotice(int key) {
    constexpr int kKeys[] = {input::key::Return, input::key::KeypadEnter, input::key::Space,
                             input::key::Escape};
    // A key pressed just as the notice appears was meant for something else, so it doesn't close
    // it yet.
    const bool isSeen = clock::MonotonicMs() >= notice.start + kUnseenMs;
    if (notice.text.empty() || notice.end || !isSeen || std::ranges::find(kKeys, key) == std::end(kKeys))
        return false;
    notice = {};
    return true;
}

void PaintNotices() {
    if (notice.text.empty()) return;
    // A timed notice expires here and nowhere else: one shown at 5000 ms is dropped by the first
    // painting from 7000 ms on.
    if (notice.end && clock::MonotonicMs() >= *notice.end) {
        notice = {};
        return;
    }
    const fonts::Style style{.size = FontSize(), .color = kLight};
    const float width = static_cast<float>(display::Width()), gap = static_cast<float>(style.size);
    const std::u16string text = Wrap(style, notice.text, width * 0.8f);
    const float textWidth = fonts::Width(style, text), textHeight = Height(style, text);
    const float left = (width - textWidth) / 2, bottom = static_cast<float>(display::Height()) * 0.15f;
    notice.area = {left - gap, bottom - gap / 2, textWidth + gap * 2, textHeight + gap};
    gpu::SetTarget(gpu::kScreen);
    gpu::DrawRect({}, notice.area, kNotice);
    // Half the extra line spacing goes above the text, half below: a line height of 20 makes a
    // step of 25, so the text starts 2.5 lower.
    DrawLines(style, text, left, bottom + textHeight - (LineStep(style) - fonts::LineHeight(style)) / 2);
}

}  // namespace host::dialogs

#include "host/Dialogs.h"

#include "host/Clock.h"
#include "host/Display.h"
#include "host/Fonts.h"
#include "host/Gpu.h"
#include "host/Input.h"
#include "host/Log.h"
#include "host/Program.h"
#include "host/sdl/Notices.h"
#include "host/sdl/Screen.h"

#include <SDL_stdinc.h>

#include <deque>
#include <optional>
#include <utility>

namespace host::dialogs {
namespace {

constexpr gpu::Color kDim{0, 0, 0, 0.5f}, kPanel{0.97f, 0.97f, 0.95f, 1}, kInk{0.13f, 0.13f, 0.15f, 1},
    kButton{0.25f, 0.45f, 0.7f, 1}, kPressed{0.15f, 0.3f, 0.5f, 1}, kNotice{0.1f, 0.1f, 0.1f, 0.8f},
    kLight{1, 1, 1, 1};

constexpr std::int64_t kNoticeMs = 2000;

std::deque<int> answers;
void (*idle)() = nullptr;

struct Notice {
    std::u16string text;
    std::optional<std::int64_t> end = {};  // none for one that stays
    gpu::RectF area{};                     // where it was painted
} notice;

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
        if (isHalf || fonts::Width(style, std::u16string_view(out).substr(line)) <= width) continue;
        const std::size_t blank = out.rfind(u' ');
        if (blank != std::u16string::npos && blank > line) {
            out[blank] = u'\n';
            line = blank + 1;
        } else {
            const std::size_t last = out.size() - ((c & 0xFC00) == 0xDC00 ? 2 : 1);
            if (last == line) continue;  // not even one letter fits
            out.insert(last, 1, u'\n');
            line = last + 1;
        }
    }
    return out;
}

float Height(const fonts::Style& style, std::u16string_view text) {
    return fonts::LineHeight(style) * static_cast<float>(1 + std::count(text.begin(), text.end(), u'\n'));
}

bool Holds(const gpu::RectF& area, float x, float y) {
    return x >= area.x && x < area.x + area.width && y >= area.y && y < area.y + area.height;
}

// A message box over the picture that was there before.
class Box {
  public:
    Box(std::string_view title, std::string_view message, std::span<const std::string> buttons)
        : title_(ToUtf16(title)), message_(ToUtf16(message)) {
        for (const std::string& caption : buttons)
            buttons_.push_back({ToUtf16(caption), {}});
        const int width = gpu::Width(gpu::kScreen), height = gpu::Height(gpu::kScreen);
        background_ = gpu::CreateTexture(gpu::ReadPixels(gpu::kScreen, {0, 0, width, height}));
    }
    ~Box() { gpu::Destroy(background_); }
    Box(const Box&) = delete;
    Box& operator=(const Box&) = delete;

    void Paint() {
        const float width = static_cast<float>(display::Width()),
                    height = static_cast<float>(display::Height());
        const fonts::Style text{.size = FontSize(), .color = kInk};
        fonts::Style heading = text;
        heading.bold = true;
        const float gap = static_cast<float>(text.size), inner = width * 0.9f - gap * 2;
        const float buttonHeight = gap * 2.5f;

        const std::u16string title = Wrap(heading, title_, inner), message = Wrap(text, message_, inner);
        const float total = Height(heading, title) + Height(text, message) + gap * 3 +
                            (buttonHeight + gap / 2) * static_cast<float>(buttons_.size());
        float top = (height + total) / 2;
        const float left = width * 0.05f + gap;

        gpu::DrawRect({.texture = background_}, {0, 0, width, height});
        gpu::DrawRect({}, {0, 0, width, height}, kDim);
        gpu::DrawRect({}, {width * 0.05f, top - total, width * 0.9f, total}, kPanel);
        top -= gap;
        fonts::Draw(heading, title, left, top);
        top -= Height(heading, title) + gap / 2;
        fonts::Draw(text, message, left, top);
        top -= Height(text, message) + gap;
        for (std::size_t i = 0; i < buttons_.size(); i++) {
            Button& button = buttons_[i];
            button.area = {left, top - buttonHeight, inner, buttonHeight};
            gpu::DrawRect({}, button.area, pressed_ == static_cast<int>(i) ? kPressed : kButton);
            const fonts::Style caption{.size = text.size, .color = kLight};
            fonts::Draw(caption, button.caption, left + (inner - fonts::Width(caption, button.caption)) / 2,
                        top - (buttonHeight - fonts::LineHeight(caption)) / 2);
            top -= buttonHeight + gap / 2;
        }
    }

    // The button that was chosen in this frame, or -1. A press counts only when it began on the button, for
    // the one that opened the box may still be held.
    int Poll() {
        const int last = static_cast<int>(buttons_.size()) - 1;
        if (input::IsKeyPressed(input::key::Return)) return 0;
        if (input::IsKeyPressed(input::key::Escape)) return last;
        for (const input::Touch& touch : input::Touches()) {
            const int under = Find(touch.x, touch.y);
            if (touch.phase == input::Phase::Began) {
                finger_ = touch.id;
                pressed_ = under;
            } else if (touch.id == finger_ && touch.phase >= input::Phase::Ended) {
                const int was = std::exchange(pressed_, -1);
                if (touch.phase == input::Phase::Ended && was == under) return was;
            }
        }
        return -1;
    }

  private:
    struct Button {
        std::u16string caption;
        gpu::RectF area;
    };

    int Find(float x, float y) const {
        for (std::size_t i = 0; i < buttons_.size(); i++) {
            if (Holds(buttons_[i].area, x, y)) return static_cast<int>(i);
        }
        return -1;
    }

    std::u16string title_, message_;
    std::vector<Button> buttons_;
    gpu::TextureId background_;
    int finger_ = -1, pressed_ = -1;
};

bool IsQuiet() {
    return !input::IsAnyHeld() && input::Touches().empty();
}

// None when the frames end before a button is pressed.
std::optional<int> Ask(Box&& box, bool (*runFrame)(const std::function<void()>&)) {
    int answer = -1;
    const auto paint = [&] {
        if (answer < 0) answer = box.Poll();
        if (idle) idle();
        gpu::SetTarget(gpu::kScreen);
        box.Paint();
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
    const int last = static_cast<int>(buttons.size()) - 1;
    if (!answers.empty()) {
        const int answer = std::min(answers.front(), last);
        answers.pop_front();
        return answer;
    }
    if (clock::IsVirtual() || !display::IsOpen() || buttons.empty()) return last;

    return Ask(Box(title, message, buttons), program::RunInnerFrame).value_or(last);
}

void SetIdle(void (*function)()) {
    idle = function;
}

void AddAnswer(int button) {
    answers.push_back(std::max(button, 0));
}

void ShowLast(std::string_view message) {
    log::Line(message);
    if (program::GetOptions().headless || !display::IsOpen()) return;
    const std::string buttons[] = {"OK"};
    Ask(Box("", message, buttons), program::RunLastFrame);
}

void Toast(std::string_view text, bool stays) {
    log::Line(text);
    notice = {ToUtf16(text)};
    if (!stays) notice.end = clock::MonotonicMs() + kNoticeMs;
}

bool CloseNotice(float x, float y) {
    if (notice.text.empty() || notice.end || !Holds(notice.area, x, y)) return false;
    notice = {};
    return true;
}

void PaintNotices() {
    if (notice.text.empty()) return;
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
    fonts::Draw(style, text, left, bottom + textHeight);
}

}  // namespace host::dialogs

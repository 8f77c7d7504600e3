/*
 * Turns the polled input of a frame into the press of a button, a moved focus and a scrolled
 * message. Poll scrolls first, then asks Press about the fingers, and looks at the keys when no
 * finger has pressed. It relies on Place and PlaceMessage for where things lie.
 */
#include "host/MessageBox.h"

#include "host/Clock.h"
#include "host/Input.h"

#include <utility>

namespace host::dialogs {
namespace {

int Find(std::span<const gpu::RectF> areas, float x, float y) {
    const auto found = std::ranges::find_if(areas, [&](const gpu::RectF& area) { return Holds(area, x, y); });
    return found == areas.end() ? -1 : static_cast<int>(found - areas.begin());
}

}  // namespace

int Press::Poll(std::span<const gpu::RectF> areas) {
    int pressed = -1;
    for (const input::Touch& touch : input::Touches()) {
        const int under = Find(areas, touch.x, touch.y);
        // A finger that goes down takes over from the one followed before, even when it lands
        // beside all areas: held_ is then -1 and its release presses nothing.
        if (touch.phase == input::Phase::Began) {
            finger_ = touch.id;
            held_ = under;
        } else if (touch.id != finger_) {
            continue;
        }
        isOver_ = held_ >= 0 && held_ == under;
        // Goes by the order of Phase, where Ended and Cancelled come last. Both let go of the
        // finger, but a cancelled one presses nothing.
        if (touch.phase < input::Phase::Ended) continue;
        if (isOver_ && touch.phase == input::Phase::Ended) pressed = held_;
        finger_ = held_ = -1;
    }
    return pressed;
}

MessageBox::MessageBox(std::u16string title, std::u16string message, std::vector<std::u16string> buttons)
    : title_(std::move(title)),
      message_(std::move(message)),
      buttons_(std::move(buttons)),
      areas_(buttons_.size(), gpu::RectF{0, 0, 0, 0}),
      focus_(static_cast<int>(buttons_.size()) - 1),
      rests_(clock::MonotonicMs() + kUnseenMs) {}

bool MessageBox::ShowsFocus() const {
    return input::IsPlayedByKeys();
}

void MessageBox::PlaceMessage(float hidden, float lineHeight) {
    // std::clamp in ScrollMessage needs an upper limit of at least 0.
    hidden_ = std::max(hidden, 0.0f);
    lineHeight_ = lineHeight;
    scroll_ = std::min(scroll_, hidden_);
}

int MessageBox::Poll() {
    const bool rests = clock::MonotonicMs() < rests_;
    ScrollMessage();
    // While the box is new, Press gets no areas but is still polled, so a finger that goes down
    // now presses nothing when it is lifted later.
    const int touched = press_.Poll(rests ? std::span<const gpu::RectF>() : areas_);
    if (touched >= 0) return touched;
    const int keyed = PollKeys();
    return rests ? -1 : keyed;
}

int MessageBox::PollKeys() {
    const auto isPressed = [](auto... codes) { return (input::IsKeyPressed(codes) || ...); };
    const int last = static_cast<int>(buttons_.size()) - 1;
    const bool back = input::IsKeyHeld(input::key::LeftShift) || input::IsKeyHeld(input::key::RightShift);
    if (isPressed(input::key::Escape)) return last;
    if (isPressed(input::key::Return, input::key::KeypadEnter, input::key::Space)) return focus_;
    // Adding `last` modulo the count is one step back: of 3 buttons, 0 goes to (0 + 2) % 3 = 2.
    // Tab wraps round, the arrows stop at the ends.
    if (isPressed(input::key::Tab)) focus_ = (focus_ + (back ? last : 1)) % (last + 1);
    const bool scrolls = hidden_ > 0;  // then up and down are for the message
    if (isPressed(input::key::Left) || (!scrolls && isPressed(input::key::Up)))
        focus_ = std::max(focus_ - 1, 0);
    if (isPressed(input::key::Right) || (!scrolls && isPressed(input::key::Down)))
        focus_ = std::min(focus_ + 1, last);
    return -1;
}

void MessageBox::ScrollMessage() {
    float lines = -input::Wheel().y;
    if (input::IsKeyPressed(input::key::Up)) lines -= 1;
    if (input::IsKeyPressed(input::key::Down)) lines += 1;
    if (input::IsKeyPressed(input::key::PageUp)) lines -= 5;
    if (input::IsKeyPressed(input::key::PageDown)) lines += 5;
    scroll_ += lines * lineHeight_;
    for (const input::Touch& finger : input::Touches())
        scroll_ += finger.dy;
    scroll_ = std::clamp(scroll_, 0.0f, hidden_);
}

}  // namespace host::dialogs

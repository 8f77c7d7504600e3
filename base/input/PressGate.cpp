/*
 * Decides which finger and key presses count, by the time since the top form or its page changed.
 * OnPainted and OnNewPage note that time and copy last_ to before_. Hear and HearKey refuse a
 * press while another form than the painted one is on top or GetPause is above 0, and store one
 * that counts in last_, ready for the next change.
 */
#include "base/input/PressGate.h"

#include "base/app/ActionReplay.h"
#include "base/app/forms/FormManagerBase.h"
#include "host/Clock.h"
#include "host/Display.h"

#include <algorithm>
#include <cmath>

namespace tarvex {

using host::input::Phase;
using host::input::Touch;

void PressGate::OnPainted(const FormBase* top) {
    const std::int64_t serial = top ? top->serial_ : -1;
    if (serial == shownForm_) return;
    shownForm_ = serial;
    openedByItself_ = top && top->opensByItself_;
    OnNewPage();
    openedAt_ = changedAt_;
}

void PressGate::OnNewPage() {
    changedAt_ = host::clock::MonotonicMs();
    before_ = last_;
}

// --- How long to wait --------------------------------------------------------------------------------------

/// As far apart as the presses of a double click may be: half a button, of which eight fill the shorter side.
bool PressGate::Press::IsRepeatedAt(float atX, float atY) const {
    // On 1080 by 2400 pixels the limit is 1080 / 16 = 67.5 pixels. A key press leaves x and y at
    // 0, so without the test for kFinger it would match a finger in the top left corner.
    const int side = std::min(host::display::Width(), host::display::Height());
    return code == kFinger && std::hypot(atX - x, atY - y) < static_cast<float>(side) / 16;
}

std::int64_t PressGate::GetPause(bool isRepeated) const {
    // A recording counts frames, whatever time they take.
    if (ActionReplay::Mode() != ActionReplay::Modes::None) return 0;
    const std::int64_t now = host::clock::MonotonicMs();
    const std::int64_t opening = openedByItself_ ? openedAt_ + kPauseMs - now : 0;
    const std::int64_t repeating = isRepeated ? changedAt_ + kPauseMs - now : 0;
    // For a page changed at 1000, a repeated press at 1150 still has 250 ms to wait. The 0 keeps a
    // pause that is over from turning negative.
    return std::max({opening, repeating, std::int64_t{0}});
}

// --- Presses -----------------------------------------------------------------------------------------------

namespace {

bool IsOnTop(std::int64_t serial) {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    const Ref<FormBase> top = forms ? forms->GetTopForm() : nullptr;
    return !top || top->serial_ == serial;
}

}  // namespace

std::span<const Touch> PressGate::Hear(std::span<const Touch> touches) {
    heard_.clear();
    for (const Touch& touch : touches) {
        if (touch.phase == Phase::Began) {
            // Lifting a finger leaves its id here, so that the lift is withheld as well; a new
            // press with the same id is judged afresh.
            std::erase(unheard_, touch.id);
            if (!IsOnTop(shownForm_) || GetPause(touch.x, touch.y) > 0) {
                unheard_.push_back(touch.id);
            } else {
                last_ = {touch.x, touch.y, kFinger};
            }
        }
        if (std::ranges::count(unheard_, touch.id) == 0) heard_.push_back(touch);
    }
    // Points into heard_, so it holds only until the next call.
    return heard_;
}

bool PressGate::HearKey(int code) {
    if (!IsOnTop(shownForm_) || GetPause(before_.code == code) > 0) return false;
    last_ = {.code = code};
    return true;
}

}  // namespace tarvex

#include "base/input/developer/TimeSkip.h"

#include "base/app/forms/FormBase.h"
#include "base/graphics/Graphics.h"
#include "base/input/SurfaceBase.h"
#include "base/port/time/TimeUtil.h"
#include "host/Clock.h"

namespace tarvex {
namespace {

constexpr std::int64_t kClickMs = 150, kMinuteMs = 60'000;

int MinutesOfStep(int step) {
    constexpr std::pair<int, int> kMinutesBefore[] = {{20, 1}, {40, 5}, {60, 10}, {80, 30}, {160, 60}};
    for (const auto& [end, minutes] : kMinutesBefore)
        if (step < end) return minutes;
    return 180;
}

std::int64_t SerialOf(const FormBase* form) {
    return form ? form->serial_ : 0;
}

}  // namespace

void TimeSkip::Update(const FormBase* top) {
    if (running_ && SerialOf(top) != form_) *this = {};
    if (running_) TimeUtil::TimeOffset += MinutesOfStep(++steps_) * kMinuteMs;
}

void TimeSkip::Press(const FormBase* top) {
    const std::int64_t now = host::clock::MonotonicMs();
    if (!pressed_) {
        pressed_ = now;
    } else if (released_ && now - *released_ > kClickMs) {
        *this = {};
    } else if (released_) {
        running_ = true;
        form_ = SerialOf(top);
        beginTime_ = TimeUtil::GetTimeMillis();
    }
}

void TimeSkip::Release() {
    const std::int64_t now = host::clock::MonotonicMs();
    if (pressed_ && !released_ && now - *pressed_ <= kClickMs) {
        released_ = now;
    } else {
        *this = {};
    }
}

void TimeSkip::Draw(Graphics& g, const SurfaceBase& surface) const {
    const auto x = static_cast<float>(surface.GetGameWidth() / 2),
               y = static_cast<float>(surface.GetGameHeight() / 2);
    g.DrawRect2(x - 41, y - 8, 82, 16, Graphics::GetColorOfRGB(255, 0, 0));
    g.FillRect(x - 40, y - 7, 80, 14, Graphics::GetColorOfRGB(0, 0, 0, 128));
    g.DrawString(TimeUtil::GetTimeDigital(TimeUtil::GetTimeMillis() - beginTime_, true, true), x + 35, y,
                 Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_MIDDLE, Graphics::WHITE);
}

}  // namespace tarvex

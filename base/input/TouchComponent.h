#pragma once

#include "base/input/TouchOption.h"
#include "base/port/Core.h"

#include <cstdint>
#include <limits>
#include <vector>

namespace tarvex {

class SurfaceBase;
class UIComponent;

/// A touch area. Forms and components register them on a surface while they draw; they hold until the next
/// paint.
struct TouchComponent {
    SurfaceBase* surface_ = nullptr;
    int id = -1;
    int x = 0, y = 0, width = 0, height = 0;  // units of the surface
    int value = 0;                            // tells areas of one id apart
    Ref<TouchOption> option;                  // null: a plain area
    /// Where the touch is shown; the largest int: not set.
    int paintX = std::numeric_limits<int>::max(), paintY = std::numeric_limits<int>::max();
    int paintFrame = 0;
    int hasCount = 0;             // images that recorded it
    Weak<UIComponent> component;  // what was drawing

    /// An area that an image recorded, to be registered where the image is drawn: with an option of its own
    /// and not held by an image.
    static Ref<TouchComponent> Copy(const TouchComponent& other);

    void SetPaint(int px, int py) noexcept { paintX = px, paintY = py; }
    void SetPaint(int px, int py, int frame) noexcept { paintX = px, paintY = py, paintFrame = frame; }

    static constexpr std::int64_t GetKey(int id, int value) noexcept {
        return static_cast<std::int64_t>(static_cast<std::uint64_t>(id) << 32 |
                                         static_cast<std::uint32_t>(value));
    }
    static constexpr int GetId(std::int64_t key) noexcept { return static_cast<int>(key >> 32); }
    static constexpr int GetValue(std::int64_t key) noexcept { return static_cast<int>(key); }
    std::int64_t GetKey() const noexcept { return GetKey(id, value); }

    bool Check(int bit) const noexcept { return option && option->Check(bit); }
    /// The touch is offered to the highest first.
    int GetPriority() const noexcept;
    bool Contains(int px, int py) const noexcept {
        return px >= x && px < x + width && py >= y && py < y + height;
    }
};

/// The lowest first; equals keep their order.
void SortByPriority(std::vector<Ref<TouchComponent>>& areas);

}  // namespace tarvex

#pragma once

#include "base/port/Core.h"
#include "base/types/Padding.h"

#include <functional>
#include <memory>
#include <optional>
#include <vector>

namespace tarvex {

struct TouchEvent;

/// How a touch area reacts. Options for one paint come from a pool and are built in a chain:
/// `TouchOption::Create(TouchOption::FLAG_THROUGH)->Margin(4, 4, 0, 0)`.
class TouchOption : public std::enable_shared_from_this<TouchOption> {
  public:
    static constexpr int FLAG_THROUGH = 1;  // the areas below are touched as well
    static constexpr int FLAG_MIN_PRIORITY = 2, FLAG_MAX_PRIORITY = 4, FLAG_TOP_PRIORITY = 8;
    static constexpr int FLAG_MARKER = 16;
    static constexpr int FLAG_CANCEL_SCREEN_LIMIT = 32;
    static constexpr int FLAG_CANCEL_COMPONENT = 64;
    static constexpr int FLAG_TOUCH_RECT = 128;
    static constexpr int FLAG_TOUCH_F_RECT = 256;
    static constexpr int FLAG_SCROLL_BAR_ADD_MARGIN = 512;
    static constexpr int FLAG_SAME_ID = 1024;  // ignores a finger that went down on an area of another id
    static constexpr int FLAG_TOUCH_LIGHT = 2048;
    static constexpr int FLAG_WHEEL = 4096;  // takes the mouse's wheel, also under other areas

    using OnTouchEventDelegate = std::function<void(TouchEvent&)>;

    int flag = 0;
    int denyFlag = 0;  // flags that don't count
    float dragGridW = 0, dragGridH = 0;
    /// x, y, width, height, columns, rows; then perhaps start and length of a run of cells that count as one.
    std::vector<int> dragCell;
    std::vector<int> args;
    std::optional<Padding> margin;
    int collisionBits = 0;  // by area id modulo 32: which areas this one is checked against
    std::vector<int> extendValues;
    std::vector<int> keys;
    int hasCount = 0;                   // images that recorded it
    OnTouchEventDelegate onTouchEvent;  // takes the events in the surface's place

    static Ref<TouchOption> Create(int flag = 0);
    static Ref<TouchOption> Create(std::vector<int> args, int flag = 0);
    /// One number in braces is an argument too, not the flags.
    static Ref<TouchOption> Create(std::initializer_list<int> args, int flag = 0) {
        return Create(std::vector<int>(args), flag);
    }
    static Ref<TouchOption> Drag(int gridX, int gridY, int flag = 0);
    static Ref<TouchOption> Drag(int x, int y, int w, int h, int xcells, int ycells, int flag = 0);

    Ref<TouchOption> Arg(std::vector<int> values);
    Ref<TouchOption> Flag(int flags);
    Ref<TouchOption> DenyFlag(int flags);
    Ref<TouchOption> Margin(int left, int right, int top, int bottom);
    Ref<TouchOption> Collision(int bits);
    Ref<TouchOption> ExtendValues(std::vector<int> values);
    Ref<TouchOption> ExtendValues(int value);
    Ref<TouchOption> Keys(std::vector<int> masks);
    Ref<TouchOption> Keys(int mask);
    Ref<TouchOption> OnTouchEvent(OnTouchEventDelegate method);

    /// Back to the start; the lists keep their memory.
    void Init();
    /// Forgets the callback, the cells, the arguments and the margin.
    void Dispose();
    bool Check(int bit) const noexcept { return (bit & flag & ~denyFlag) != 0; }
};

}  // namespace tarvex

#include "base/input/TouchOption.h"

#include "base/input/Pool.h"

#include <utility>

namespace tarvex {

Ref<TouchOption> TouchOption::Create(int flag) {
    static auto& pool = *new Pool<TouchOption>;
    Ref<TouchOption> option = pool.Take();
    option->Init();
    option->flag = flag;
    return option;
}

Ref<TouchOption> TouchOption::Create(std::vector<int> args, int flag) {
    return Create(flag)->Arg(std::move(args));
}

Ref<TouchOption> TouchOption::Drag(int gridX, int gridY, int flag) {
    Ref<TouchOption> option = Create(flag);
    option->dragGridW = static_cast<float>(gridX);
    option->dragGridH = static_cast<float>(gridY);
    return option;
}

Ref<TouchOption> TouchOption::Drag(int x, int y, int w, int h, int xcells, int ycells, int flag) {
    Ref<TouchOption> option = Create(flag);
    option->dragCell = {x, y, w, h, xcells, ycells};
    return option;
}

void TouchOption::Init() {
    flag = denyFlag = collisionBits = hasCount = 0;
    dragGridW = dragGridH = 0;
    extendValues.clear();
    keys.clear();
    Dispose();
}

void TouchOption::Dispose() {
    dragCell.clear();
    args.clear();
    margin.reset();
    onTouchEvent = nullptr;
}

Ref<TouchOption> TouchOption::Arg(std::vector<int> values) {
    args = std::move(values);
    return Self(this);
}

Ref<TouchOption> TouchOption::Flag(int flags) {
    flag = flags;
    return Self(this);
}

Ref<TouchOption> TouchOption::DenyFlag(int flags) {
    denyFlag = flags;
    return Self(this);
}

Ref<TouchOption> TouchOption::Margin(int left, int right, int top, int bottom) {
    margin = Padding(left, top, right, bottom);
    return Self(this);
}

Ref<TouchOption> TouchOption::Collision(int bits) {
    collisionBits |= bits;
    return Self(this);
}

Ref<TouchOption> TouchOption::ExtendValues(std::vector<int> values) {
    extendValues = std::move(values);
    return Self(this);
}

Ref<TouchOption> TouchOption::ExtendValues(int value) {
    extendValues.assign(1, value);
    return Self(this);
}

Ref<TouchOption> TouchOption::Keys(std::vector<int> masks) {
    keys = std::move(masks);
    return Self(this);
}

Ref<TouchOption> TouchOption::Keys(int mask) {
    keys.assign(1, mask);
    return Self(this);
}

Ref<TouchOption> TouchOption::OnTouchEvent(OnTouchEventDelegate method) {
    onTouchEvent = std::move(method);
    return Self(this);
}

}  // namespace tarvex

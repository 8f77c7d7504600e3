/*
 * Works out the pose of an element at a frame of its time line. Track::At finds the key frame that
 * covers a frame; Evaluate takes such a key and blends from the pose of the one before it to its
 * own. PoseOf fills in the element's own values where a key says nothing.
 */
#include "game/formkit/KeyFrame.h"

#include "game/formkit/MyMath.h"

namespace MyFormEditor {
namespace {

Pose PoseOf(const KeyFrame& key, const Pose& own, int screenWidth, int screenHeight) {
    // kOwn lies far below kFull / 2, so ResolveSize passes it through and it is still recognised
    // here. On a screen 240 wide, kFull + 4 becomes 245.
    const auto said = [](int value, int otherwise) { return value == KeyFrame::kOwn ? otherwise : value; };
    return {said(key.x, own.x),
            said(key.y, own.y),
            said(ResolveSize(key.w, screenWidth), own.w),
            said(ResolveSize(key.h, screenHeight), own.h),
            said(key.alpha, own.alpha),
            said(key.scale, own.scale),
            said(key.angle, own.angle)};
}

}  // namespace

const KeyFrame* Track::At(int frame) const {
    const auto key = std::ranges::find_if(keys, [frame](const KeyFrame* k) { return k->Covers(frame); });
    return key == keys.end() ? nullptr : *key;
}

Pose Track::Evaluate(const KeyFrame& key, float frame, const Pose& own, int screenWidth,
                     int screenHeight) const {
    Pose to = PoseOf(key, own, screenWidth, screenHeight);
    if (key.motion == KeyFrame::Jump) {
        to.scale = own.scale;
        to.angle = own.angle;
        return to;
    }
    // A key that starts at 10 moves on from the one covering 9; after a gap the move starts at the
    // element's own pose.
    const KeyFrame* before = At(key.start - 1);
    const Pose from = before ? PoseOf(*before, own, screenWidth, screenHeight) : own;
    // From 30 to 90 in reverse aims at -270; on the way, -120 is returned as 240.
    if (key.isRotReverse) to.angle += from.angle < to.angle ? -360 : 360;

    const float counter = frame - key.start;
    const auto ease = [&](int a, int b) {
        return a == b ? a : MyMath::GetPosByCos(key.length, counter, a, b);
    };
    const auto move = [&](int a, int b) {
        return key.motion == KeyFrame::Linear ? MyMath::GetPosConstant(key.length, counter, a, b)
                                              : ease(a, b);
    };
    const int angle = move(from.angle, to.angle);
    // Linear holds for position and angle; size, alpha and scale are eased even then.
    return {move(from.x, to.x),
            move(from.y, to.y),
            ease(from.w, to.w),
            ease(from.h, to.h),
            ease(from.alpha, to.alpha),
            ease(from.scale, to.scale),
            angle > 360 ? angle % 360
            : angle < 0 ? angle + 360
                        : angle};
}

}  // namespace MyFormEditor

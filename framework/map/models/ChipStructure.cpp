/*
 * Finds the structure that holds for a frame of a model. Deserialize fills frames_, GetFrameSet
 * picks a set by the frame number, and when the model is mirrored or turned in that frame it hands
 * out a changed copy, made at the first request and kept in the set. SetType makes the routes of
 * the sets from a route type, unless that is Custom.
 */
#include "framework/map/models/ChipStructure.h"

#include "base/io/StreamUtil.h"
#include "base/resources/Seb.h"
#include "framework/map/MapSetting.h"
#include "framework/map/Reading.h"
#include "framework/map/models/ModelCore.h"
#include "framework/widgets/TfUtil.h"

namespace tarvex::framework {

ChipStructure::ChipStructure(ModelCore* model, const MapSetting& setting) : Model(model), Setting(&setting) {
    // GetFrameSet falls back to the first set, so a model has one from the start.
    if (model) frames_.push_back(std::make_unique<FrameSet>(*this));
}

void ChipStructure::SetType(RouteType type) {
    type_ = type;
    if (type == RouteType::Custom || !Model) return;
    for (const auto& frame : frames_)
        frame->Route = FrameSet::MakeRoute(type, {frame->Height.Width(), frame->Height.Height()});
}

bool ChipStructure::IsFlip(int frame) const {
    if (Seb::IsFlipFrame(frame)) return true;
    const int base = Model->GetRotationBase();
    // A single set with at most two rotations is mirrored for a quarter turn: with base 0,
    // rotation 1 counts as a flip and rotation 2 doesn't.
    return frames_.size() == 1 && Model->GetRotationNum() <= 2 && base != -1 &&
           base % 2 != Model->GetRotation(frame) % 2;
}

const FrameSet* ChipStructure::GetFrameSet(int frame) {
    if (frames_.empty()) return nullptr;

    // Later sets come first, and the first one is for what is left.
    const auto find = [&](int number, FrameSet::Range& match) -> FrameSet* {
        for (std::size_t i = frames_.size() - 1; i > 0; --i) {
            for (const FrameSet::Range& range : frames_[i]->Frame) {
                if (range.From > number || number > range.To) continue;
                match = range;
                return frames_[i].get();
            }
        }
        return nullptr;
    };
    FrameSet::Range range{};
    FrameSet* set = find(frame, range);
    // A set whose range is just this frame is taken as it is, neither mirrored nor turned.
    if (set && range.From == range.To) return set;
    if (!set) set = frames_.front().get();
    // Without the flip mark the set with the lowest number wins.
    const int bare = Seb::GetRemoveFlipFrame(frame);
    for (std::size_t i = 1; i < frames_.size(); ++i) {
        const auto& ranges = frames_[i]->Frame;
        if (std::any_of(ranges.begin(), ranges.end(),
                        [&](const FrameSet::Range& r) { return r.From <= bare && bare <= r.To; })) {
            set = frames_[i].get();
            break;
        }
    }

    if (IsFlip(frame)) {
        if (!set->flip_) set->flip_ = set->MakeFlip();
        return set->flip_.get();
    }
    // Adding END keeps the difference from going below 0: with four directions, base 3 and
    // rotation 0 give 1 quarter.
    const int turn = (Model->GetRotation(frame) - Model->GetRotationBase() + Dir::END) % Dir::END;
    if (turn == 0) return set;
    auto& rotated = set->rotates_[static_cast<std::size_t>(turn)];
    if (!rotated) rotated = set->MakeRotate(turn);
    return rotated.get();
}

Location ChipStructure::GetRotateLocation(int rot, const Location& loc, int width, int height) noexcept {
    return TfUtil::GetRotateLocation(rot, loc, width, height);
}

void ChipStructure::Deserialize(InputStream& stream) {
    const RouteType type = ReadEnum(stream, RouteType::None);
    Passing = StreamUtil::ReadBoolean(stream);
    InPriority = StreamUtil::ReadBoolean(stream);
    UsageCapacity = StreamUtil::ReadInt(stream);
    BlindStyle = ReadEnum(stream, BlindStyles::Custom);
    for (int* value : {&BlindX, &BlindY, &BlindW, &BlindH})
        *value = StreamUtil::ReadInt(stream);
    const Size size = StreamUtil::ReadValue<Size>(stream), routeSize = StreamUtil::ReadValue<Size>(stream);
    // Each has four lists, with their lengths.
    const int count = ReadLength(stream, 4 * sizeof(std::int32_t));

    frames_.clear();
    for (int i = 0; i < count; ++i)
        frames_.push_back(std::make_unique<FrameSet>(*this));
    // The sets must exist by now, and their own tables are read after this, since a route from the
    // file replaces the one made here if the sizes fit.
    SetType(type);
    for (const auto& frame : frames_)
        frame->Deserialize(stream, size, routeSize);
}

}  // namespace tarvex::framework

/*
 * Answers questions about animation sheets from a table indexed by sheet number, which Add fills
 * and the lookups read through Find. A sheet without a record reads as a default one, with speed
 * 1, no direction and no group. Frame counts aren't stored here but taken from the loaded package
 * at each call.
 */
#include "framework/widgets/SebSet.h"

#include "base/resources/ResourceManager.h"
#include "base/types/Dir.h"

#include <algorithm>
#include <utility>

namespace tarvex::framework {
namespace {

int CountFrames(const ResourceManager& resource, int seb) {
    return port::At(resource.seb, seb)->GetMaxFrame();
}

}  // namespace

void SebSet::Add(int seb, int speed, int dir, std::vector<int> option) {
    if (seb < 0 || speed < 1) throw port::ArgumentException(Concat(u"sheet ", seb, u", speed ", speed));
    const auto slot = static_cast<std::size_t>(seb);
    // Growing leaves default records in the gaps, and their seb_ of -1 marks them as unknown.
    if (slot >= records_.size()) records_.resize(slot + 1);
    records_[slot] = {seb, speed, dir, group_, std::move(option)};
}

const SebSet::Record& SebSet::Find(int seb) const noexcept {
    static const Record unknown;
    return seb >= 0 && static_cast<std::size_t>(seb) < records_.size()
               ? records_[static_cast<std::size_t>(seb)]
               : unknown;
}

int SebSet::FindSeb(int seb, int dir) const noexcept {
    const Record& record = Find(seb);
    // Sheets without a group must leave here, as the search below would match other ungrouped or
    // unknown records on -1.
    if (record.group_ == -1 || record.dir_ == dir) return seb;
    const auto found = std::ranges::find_if(
        records_, [&](const Record& other) { return other.group_ == record.group_ && other.dir_ == dir; });
    return found == records_.end() ? seb : found->seb_;
}

int SebSet::FindFrame(int seb, int frame, bool loop) const {
    const Record& record = Find(seb);
    if (record.seb_ == -1) return frame;
    // With speed 4 and 3 frames, step 14 gives 3, which loops to 0 or else stays at 2.
    frame /= record.speed_;
    const ResourceManager* resource = GetResource();
    if (!resource) return frame;
    const int frames = CountFrames(*resource, seb);
    return loop ? port::Remainder(frame, frames) : std::min(frame, frames - 1);
}

int SebSet::FindLength(int seb) const {
    return CountFrames(Checked(GetResource()), seb) * FindSpeed(seb);
}

int SebSet::FindOption(int seb, int index) const {
    const Record& record = Find(seb);
    return record.seb_ == -1 ? -1 : port::At(record.option_, index);
}

bool SebSet::IsSameGroup(int seb1, int seb2) const noexcept {
    const int group = Find(seb1).group_;
    return seb1 == seb2 || (group != -1 && group == Find(seb2).group_);
}

int SebSet::FindDir(int seb, int frame) const noexcept {
    static constexpr int kMirrored[Dir::END] = {Dir::LEFT, Dir::DOWN, Dir::RIGHT, Dir::UP};
    const int dir = FindDir(seb);
    // A direction outside the table, such as -1, is returned as it is.
    return Seb::IsFlipFrame(frame) && dir >= 0 && dir < Dir::END ? kMirrored[dir] : dir;
}

}  // namespace tarvex::framework

/*
 * Picks the frame with which a chip joins the chips around it. Merge asks the map which neighbours
 * match, packs the answers into a key with one bit per cell, and takes the first pattern of
 * kPatternOrder that needs no other cells and has a usable frame. The table of frames is filled by
 * Deserialize and cut down by ErrorCheck to what the sheets of the set's models can show.
 */
#include "framework/map/models/MergeChipSet.h"

#include "base/io/StreamUtil.h"
#include "base/resources/Seb.h"
#include "framework/map/Reading.h"
#include "framework/map/TfMap.h"
#include "framework/map/models/ChipFolder.h"
#include "framework/map/models/ModelCore.h"

#include <numeric>

namespace tarvex::framework {
namespace {

constexpr int PATTERNS = MergeChipSet::PATTERNS;
using MergePatterns::KeyBit;
using MergePatterns::kKeys;

/// The patterns with the most cells come first.
constexpr std::array<int, PATTERNS> kPatternOrder = [] {
    std::array<int, PATTERNS> order{};
    std::size_t next = 0;
    // Patterns with equally many cells keep the order of their indices. Every pattern has at least
    // its middle cell, so counting down to 1 places all of them: index 48 with nine cells comes
    // first, index 0 last.
    for (int cells = 9; cells > 0; --cells) {
        for (int i = 0; i < PATTERNS; ++i) {
            if (std::popcount(static_cast<unsigned>(kKeys[static_cast<std::size_t>(i)])) == cells)
                order[next++] = i;
        }
    }
    return order;
}();

}  // namespace

const std::array<MergeChipSet::Pattern, PATTERNS>& MergeChipSet::GetPatterns() noexcept {
    static constexpr std::array<Pattern, PATTERNS> patterns = [] {
        std::array<Pattern, PATTERNS> all{};
        for (std::size_t i = 0; i < all.size(); ++i) {
            for (std::size_t cell = 0; cell < 9; ++cell)
                all[i][cell / 3][cell % 3] = MergePatterns::PATTERN_SOURCE[i][cell] == '1';
        }
        return all;
    }();
    return patterns;
}

std::optional<MergeChipSet::Result> MergeChipSet::Merge(TfMap& map, TfMapChip& target, int layer,
                                                        const Around& around) const {
    // Pattern 0 is the middle cell alone and fits whatever the neighbours are. A set without a
    // frame for it merges nothing.
    if (frames_[0] == -1) return std::nullopt;
    for (int modelId : modelIds_) {
        if (!map.OnMapChipMergeVerification(*this, modelId, MergeVerifyType::Target, target, layer)) continue;
        const auto isMatch = [&](const TfMapChip& chip) {
            // Layer -1 is asked about only if the chip has a building; one matching layer is
            // enough.
            for (int l = chip.GetBuilding() ? -1 : 0; l < chip.Length(); ++l) {
                if (map.OnMapChipMergeVerification(*this, modelId, MergeVerifyType::Around, chip, l))
                    return true;
            }
            return false;
        };
        // The middle bit is set beforehand, as every pattern needs it and the loop skips the
        // target.
        int matches = KeyBit(1, 1);
        for (int row = 0; row < 3; ++row) {
            for (int column = 0; column < 3; ++column) {
                // `around` goes by column first, KeyBit by row first: around[2][0] sets KeyBit(0,
                // 2), which is 4.
                const TfMapChip* chip =
                    around[static_cast<std::size_t>(column)][static_cast<std::size_t>(row)];
                if (chip && chip != &target && isMatch(*chip)) matches |= KeyBit(row, column);
            }
        }
        const ModelCore* core = map.Folder().Core(modelId);
        const Seb* seb = core ? core->GetSeb() : nullptr;
        if (!seb) continue;
        for (int pattern : kPatternOrder) {
            const auto i = static_cast<std::size_t>(pattern);
            // Matches that a pattern doesn't ask for do no harm, missing ones rule it out. With
            // the cells above and to the right matched, the key is 2 + 64 + 128 = 194: "000011000"
            // (192) fits, "010110000" (98) doesn't, as its 32 is missing.
            if (frames_[i] != -1 && (kKeys[i] & ~matches) == 0 && frames_[i] < seb->GetMaxFrame())
                return Result{modelId, frames_[i]};
        }
    }
    return std::nullopt;
}

void MergeChipSet::Deserialize(InputStream& stream) {
    id_ = StreamUtil::ReadInt(stream);
    name_ = StreamUtil::ReadString(stream);
    modelIds_.resize(static_cast<std::size_t>(ReadLength(stream, sizeof(std::int32_t))));
    for (int& modelId : modelIds_)
        modelId = StreamUtil::ReadInt(stream);
    for (int count = ReadLength(stream); count > 0; --count) {
        const int pattern = GetIdFromKey(StreamUtil::ReadInt(stream));
        // The frame is read even for an unknown key, or the next pair would start in the wrong
        // place.
        const int frame = StreamUtil::ReadInt(stream);
        if (pattern != -1) frames_[static_cast<std::size_t>(pattern)] = frame;
    }
}

void MergeChipSet::ErrorCheck(const ChipFolder& folder) {
    // This has to come first, since the loop below uses each remaining core without a check.
    std::erase_if(modelIds_, [&](int modelId) { return !folder.Core(modelId); });
    // The shortest sheet sets the limit: with sheets of 12 and 8 frames, frame 7 stays and 8
    // becomes -1. Without models, or with one that has no sheet, the limit is 0 and no frame is
    // left.
    int frames = modelIds_.empty() ? 0 : std::numeric_limits<int>::max();
    for (int modelId : modelIds_) {
        const Seb* seb = folder.Core(modelId)->GetSeb();
        frames = std::min(frames, seb ? seb->GetMaxFrame() : 0);
    }
    for (int& frame : frames_) {
        if (frame >= frames) frame = -1;
    }
}

}  // namespace tarvex::framework

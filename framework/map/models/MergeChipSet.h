#pragma once

#include "base/port/Core.h"
#include "base/port/InputStream.h"
#include "framework/map/models/MergePatterns.h"

#include <array>
#include <optional>
#include <vector>

namespace tarvex::framework {

class TfMap;
class TfMapChip;
struct ChipFolder;

/// Whom the map is asked about: the chip that is merged, or one around it.
enum class MergeVerifyType { Target, Around };

/// Chip models that join up with each other, and what they look like for each pattern of neighbours. From the
/// folder's "merge.sys".
class MergeChipSet {
  public:
    static constexpr int PATTERNS = MergePatterns::PATTERNS;
    /// By row and column; the middle is the chip itself.
    using Pattern = std::array<std::array<bool, 3>, 3>;
    /// The chips around one, by column and row; null outside the map.
    using Around = std::array<std::array<TfMapChip*, 3>, 3>;
    struct Result {
        int ModelId, Frame;
    };

    int id_ = 0;
    Text name_ = u"";
    std::vector<int> modelIds_;
    std::array<int, PATTERNS> frames_;  // -1: doesn't fit

    MergeChipSet() noexcept { frames_.fill(-1); }

    static const std::array<Pattern, PATTERNS>& GetPatterns() noexcept;
    static int GetKeyFromId(int index) { return port::At(MergePatterns::kKeys, index); }
    /// -1 for none.
    static int GetIdFromKey(int key) noexcept { return MergePatterns::Find(key); }

    /// What a layer of the chip should look like, -1 being the building on it.
    std::optional<Result> Merge(TfMap& map, TfMapChip& target, int layer, const Around& around) const;

    void Deserialize(InputStream& stream);
    /// Drops models and frames that the folder doesn't have.
    void ErrorCheck(const ChipFolder& folder);
};

}  // namespace tarvex::framework

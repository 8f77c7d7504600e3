#pragma once

#include "base/port/Core.h"
#include "framework/map/MapSetting.h"
#include "framework/map/models/MergeChipSet.h"

#include <memory>
#include <vector>

namespace tarvex::framework {

class ChipStructure;
class ModelCore;

/// What all maps of a resource folder share. The models come with the game's tables, the rest with the first
/// map of the folder; then it is only read.
struct ChipFolder {
    Text Name;
    std::vector<std::unique_ptr<ModelCore>> Cores;  // by model id; some may be null
    std::vector<std::unique_ptr<ChipStructure>> Structures;
    std::vector<MergeChipSet> Merges;
    MapSetting Setting;  // that the structures are made for

    /// An empty one for a new name.
    static ChipFolder& Get(const Text& name);
    static const std::vector<std::unique_ptr<ChipFolder>>& All() noexcept;

    /// Null for an id without a model.
    ModelCore* Core(int modelId) const noexcept { return Find(Cores, modelId); }
    ChipStructure* Structure(int modelId) const noexcept { return Find(Structures, modelId); }

    /// "merge.sys" and "chip.sys", unless they are loaded. Either may be missing.
    void Load(const JarInflater& archive);

    explicit ChipFolder(Text name);
    ~ChipFolder();

  private:
    template <class T>
    static T* Find(const std::vector<std::unique_ptr<T>>& list, int id) noexcept {
        return id >= 0 && static_cast<std::size_t>(id) < list.size()
                   ? list[static_cast<std::size_t>(id)].get()
                   : nullptr;
    }
};

}  // namespace tarvex::framework

/*
 * Keeps one registry of folders for the whole program and fills a folder from an archive on
 * demand. A folder is found or created by name; its Cores must be in place before Load, which
 * sizes and builds the structures from them. Merges and structures are loaded independently, each
 * only while its own list is empty.
 */
#include "framework/map/models/ChipFolder.h"

#include "base/io/StreamUtil.h"
#include "base/io/VersionCode.h"
#include "framework/core/ToolVersions.h"
#include "framework/map/Reading.h"
#include "framework/map/models/ChipStructure.h"
#include "framework/map/models/ModelCore.h"

namespace tarvex::framework {
namespace {

std::vector<std::unique_ptr<ChipFolder>>& Folders() noexcept {
    // Growing the list moves only the pointers, so references handed out by Get stay valid.
    static std::vector<std::unique_ptr<ChipFolder>> folders;
    return folders;
}

std::vector<MergeChipSet> LoadMerges(const JarInflater& archive) {
    std::vector<MergeChipSet> merges;
    const auto stream = ToolVersions::MapEditor.OpenRead(archive, u"merge.sys");
    if (!stream) return merges;
    for (int count = ReadLength(*stream); count > 0; --count)
        merges.emplace_back().Deserialize(*stream);
    return merges;
}

std::vector<std::unique_ptr<ChipStructure>> LoadStructures(const ChipFolder& folder,
                                                           const JarInflater& archive) {
    std::vector<std::unique_ptr<ChipStructure>> structures(folder.Cores.size());
    if (const auto stream = ToolVersions::MapEditor.OpenRead(archive, u"chip.sys")) {
        for (int count = ReadLength(*stream); count > 0; --count) {
            const int modelId = Within(StreamUtil::ReadInt(*stream), 0, std::numeric_limits<int>::max());
            ModelCore* core = folder.Core(modelId);
            auto structure = std::make_unique<ChipStructure>(core, folder.Setting);
            // Read even without a model, since the stream must move past this record to reach the
            // next one.
            structure->Deserialize(*stream);
            if (core) structures[static_cast<std::size_t>(modelId)] = std::move(structure);
        }
    }
    for (std::size_t i = 0; i < structures.size(); ++i) {
        // A model without a record still gets a structure, so only ids without a core stay null.
        if (folder.Cores[i] && !structures[i])
            structures[i] = std::make_unique<ChipStructure>(folder.Cores[i].get(), folder.Setting);
    }
    return structures;
}

}  // namespace

ChipFolder::ChipFolder(Text name) : Name(std::move(name)) {}
// Defaulted here because deleting what the unique_ptrs hold needs the full types, which the header
// only declares.
ChipFolder::~ChipFolder() = default;

ChipFolder& ChipFolder::Get(const Text& name) {
    for (const auto& folder : Folders()) {
        if (folder->Name == name) return *folder;
    }
    return *Folders().emplace_back(std::make_unique<ChipFolder>(name));
}

const std::vector<std::unique_ptr<ChipFolder>>& ChipFolder::All() noexcept {
    return Folders();
}

void ChipFolder::Load(const JarInflater& archive) {
    if (Merges.empty()) {
        Merges = LoadMerges(archive);
        ModelCore::UpdateMergeables();
    }
    if (Structures.empty()) {
        // Setting comes first because the structures are constructed with it.
        Setting.Load(archive);
        Structures = LoadStructures(*this, archive);
    }
}

}  // namespace tarvex::framework

/*
 * Loads the game's packages into the slots of Resource and finds images and sheets in them by id.
 * The enumeration Package, the record numbers and kPackageFiles are all made from GAME_PACKAGES,
 * so the position in that list is what ties a package to its file and slot. The lookups at the end
 * give null until Load has filled the slot.
 */
#include "game/resid/Res.h"

#include "base/io/AssetReader.h"
#include "base/io/RecordStore.h"

namespace game {
namespace {

struct PackageFile {
    Text name;
    Ref<ResourceManager>* slot;
};

constexpr PackageFile kPackageFiles[] = {
#define F(name, record) {u"" #name, &Resource::name},
    GAME_PACKAGES(F)
#undef F
};

const PackageFile& FileOf(Res::Package package) {
    // None is 0 and has no row, so xls with 1 is at index 0; callers must not pass None.
    return port::At(kPackageFiles, static_cast<int>(package) - 1);
}

template <class T>
const Ref<T>& EntryOf(Res::Package package, std::vector<Ref<T>> ResourceManager::*list, int id) noexcept {
    // Static, so that a reference to it outlives the call.
    static const Ref<T> none;
    const ResourceManager* loaded = Res::GetPackage(package);
    return loaded && id >= 0 && id < std::ssize(loaded->*list) ? (loaded->*list)[id] : none;
}

}  // namespace

void Resource::Regist() {
    int record = 0;
    for (const PackageFile& file : kPackageFiles)
        RecordStore::RegistResource(record++, file.name);
}

Ref<ResourceManager>& Resource::Slot(Res::Package package) {
    return *FileOf(package).slot;
}

void Resource::Load(Res::Package package) {
    const PackageFile& file = FileOf(package);
    const Text name = Concat(file.name, u".dat");
    std::optional<Bytes> archive = AssetReader::GetData(name);
    if (!archive) throw Exception(Concat(u"The package ", name, u" is missing."));

    // The slot is set last, so that a failed load leaves the old package there.
    auto loaded = Make<ResourceManager>();
    loaded->SetFolderName(file.name);
    loaded->Load(std::move(*archive));
    *file.slot = std::move(loaded);
}

void Resource::DisposeAll() {
    for (const PackageFile& file : kPackageFiles)
        *file.slot = nullptr;
}

}  // namespace game

namespace Res {

tarvex::ResourceManager* GetPackage(Package package) noexcept {
    return package == Package::None ? nullptr : game::Resource::Slot(package).Get();
}

const port::Ref<tarvex::Image>& GetImage(Package package, int id) noexcept {
    return game::EntryOf(package, &tarvex::ResourceManager::img, id);
}

const port::Ref<tarvex::Seb>& GetSeb(Package package, int id) noexcept {
    return game::EntryOf(package, &tarvex::ResourceManager::seb, id);
}

}  // namespace Res

/*
 * Shows the build, register, model and shelf screens. The samples work on the real map through
 * MapManager and PlayerData, placing models or changing stock before they open a screen.
 * FirstRegister and FindAllModels hold the setup that several of them share.
 */
#include "game/player/PlayerData.h"
#include "game/screens/layout/SubFormBuild.h"
#include "game/screens/layout/SubFormBuildRegi2.h"
#include "game/screens/layout/SubFormChipInfo.h"
#include "game/screens/layout/SubFormCleanUp.h"
#include "game/screens/layout/SubFormRegiEqiupSetting.h"
#include "game/screens/layout/SubFormShelfList.h"
#include "game/screens/layout/SubFormShelfTemplate.h"
#include "game/screens/layout/SubFormSpRackList.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "game/store/map/ShelfEdit.h"
#include "tests/game/gallery/Gallery.h"
#include "tests/support/game/StoreKit.h"

namespace game::gallery {
namespace {

// Returns the register on the map itself, not a copy, so writes to isClose_ take effect there. The
// current map must have a register.
Building& FirstRegister() {
    return *MapManager::GetInstance().GetCashRegisterList(S::CurrentMapId).at(0);
}

void FindAllModels() {
    for (const ChipModel& model : Data::chipModel) {
        // Leaves out models without a thumbnail and those from CATEGORY_CATEGORY_OTHER upwards.
        if (model.category_ < ChipModel::CATEGORY_CATEGORY_OTHER && model.thumbnail_ != -1)
            Finds::DiscoverChipModel(model.id_);
    }
}

}  // namespace

VARIANT(Build, tutorial) {
    PlayerData::GetInstance().chipModel_stock[support::store::kShelf] = 9;
    screen.Open<SubFormBuildSub>(support::store::kShelf, 0);
}
SAMPLE(Build) {
    FindAllModels();
    screen.Open<SubFormBuildSub>();
    screen.TapRow(SubFormBuild::kModelList, 3);
}
VARIANT(Build, outdoors) {
    FindAllModels();
    screen.Open<SubFormBuildSub>(support::store::kBench);
}
SAMPLE(BuildRegi2) {
    // Closes every place at the register before the screen opens.
    FirstRegister().isClose_.fill(true);
    screen.Open<SubFormBuildRegi2Sub>(FirstRegister());
}
SAMPLE(RegiEqiupSetting) {
    support::store::PlaceAnywhere(ChipModel::ID_2MASK_REGISTER);
    // Alternates closed and open: the first and third are closed, the second and fourth open.
    FirstRegister().isClose_ = {true, false, true, false};
    screen.Open<SubFormRegiEqiupSettingSub>();
}
SAMPLE(ChipInfo2) {
    screen.Open<SubFormChipInfo2Sub>(nullptr, &Data::chipModel[support::store::kCopier]);
}
SAMPLE(ChipInfoOutside) {
    screen.Open<SubFormChipInfoOutsideSub>(nullptr, &Data::chipModel[support::store::kVendingMachine]);
}
VARIANT(ChipInfoOutside, signboard) {
    screen.Open<SubFormChipInfoOutsideSub>(nullptr, &Data::chipModel[ChipModel::ID_SIGNBOARD]);
}
SAMPLE(ShelfList) {
    PlayerData& player = PlayerData::GetInstance();
    player.item_find.assign(player.item_find.size(), true);
    std::ranges::fill(player.item_procession, 3);
    support::store::SellAnything(support::store::PlaceAnywhere(support::store::kBigShelf));
    // Empties the second shelf after the big one has been stocked, so the list has a shelf with
    // nothing on it. Two shelves are needed.
    std::ranges::fill(MapManager::GetInstance().GetShelfList(S::CurrentMapId).at(1)->stock, 0);
    screen.Open<SubFormShelfListSub>();
}
VARIANT(ShelfList, contest) {
    PlayerData::GetInstance().competition_current_id_ = 0;
    screen.Open<SubFormShelfListSub>(MapManager::GetInstance().GetShelfList(S::CurrentMapId), 1);
}
SAMPLE(SpRackList) {
    auto& found = PlayerData::GetInstance().spRack_find;
    // Marks evenly spaced racks as found. With 50 entries the step is 10, which gives ids 0, 10,
    // 20, 30 and 40. Fewer than five entries would make the step zero.
    for (std::size_t id = 0; id < found.size(); ++id)
        found[id] = id % (found.size() / 5) == 0;
    screen.Open<SubFormSpRackListSub>();
}
SAMPLE(ShelfTemplate) {
    const auto shelves = MapManager::GetInstance().GetShelfList(S::CurrentMapId);
    shelves.at(0)->Model()->SaveTemplate(0, *shelves.at(0));
    // Slot 2 takes the second shelf's goods but is saved on the first shelf's model, the one being
    // edited. Slot 1 is not written.
    shelves.at(0)->Model()->SaveTemplate(2, *shelves.at(1));
    // Static, so that the edit outlives this function along with the screen it is passed to.
    // emplace replaces the edit from an earlier run.
    static std::optional<ShelfEdit> edit;
    screen.Open<SubFormShelfTemplateSub>(edit.emplace(*shelves.at(0)));
}
SAMPLE(CleanUp) {
    screen.Open<SubFormCleanUpSub>(0);
}

}  // namespace game::gallery

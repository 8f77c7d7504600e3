/*
 * Works out what may be built in the current store. The lists come from FoundModels, which filters
 * the records in their order and returns pointers to the records themselves. GetAvailableList adds
 * the stock test, and IsBuildable a further one for shelves, so the list can be longer than the
 * number from GetAvailableNum.
 */
#include "game/store/business/BuildCatalogue.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/state/S.h"
#include "game/store/map/MapManager.h"

namespace game::BuildCatalogue {
namespace {

template <class Test>
std::vector<ChipModel*> FoundModels(Test test) {
    std::vector<ChipModel*> models;
    for (ChipModel& model : Data::chipModel) {
        if (port::At(PlayerData::GetInstance().chipModel_find, model.id_) && test(model))
            models.push_back(&model);
    }
    return models;
}

}  // namespace

std::vector<ChipModel*> createBuildingList(int category) {
    auto models = FoundModels([&](const ChipModel& model) { return model.category_ == category; });
    std::ranges::stable_sort(models, std::less{}, &ChipModel::name_);
    // Splits after the sort and keeps the name order in both parts: Altar, Bench and Chair, with
    // Altar already standing, become Bench, Chair, Altar.
    std::stable_partition(models.begin(), models.end(),
                          [](const ChipModel* m) { return !MapManager::ChChipExist(m->id_); });
    return models;
}

bool HasStockLeft(const ChipModel& model) {
    // Tests for 0, so a negative stock counts as left.
    return MapManager::GetInstance().GetBuildingStock(model.id_, S::CurrentMapId) != 0;
}

int GetSellableNum(const ChipModel& model) {
    return PlayerData::GetInstance().GetSellableProductNum(S::CurrentMapId, model, true);
}

bool IsBuildable(const ChipModel& model) {
    return HasStockLeft(model) && (model.type_ != ChipModel::TYPE_SHELF || GetSellableNum(model) > 0);
}

std::vector<ChipModel*> GetAvailableList() {
    // Without a world there is no list, and so nothing new and a count of 0.
    if (!MapManager::GetInstance().world_) return {};
    return FoundModels([](const ChipModel& model) {
        return model.category_ < ChipModel::CATEGORY_CATEGORY_OTHER && HasStockLeft(model);
    });
}

bool GetMenuState() {
    return std::ranges::any_of(GetAvailableList(), [](const ChipModel* model) { return model->new_; });
}

int GetAvailableNum() {
    return static_cast<int>(std::ranges::count_if(
        GetAvailableList(), [](const ChipModel* model) { return IsBuildable(*model); }));
}

}  // namespace game::BuildCatalogue

#pragma once

#include <vector>

namespace game {

class ChipModel;

/// What the player may build in the store that is shown.
namespace BuildCatalogue {

/// The models of a category that have been found: first those that stand in no store yet, each part by name.
std::vector<ChipModel*> createBuildingList(int category);
bool HasStockLeft(const ChipModel& model);
/// The products that a shelf of this model could add to the store's range.
int GetSellableNum(const ChipModel& model);
/// It has stock left and, if it is a shelf, something to sell.
bool IsBuildable(const ChipModel& model);

/// All that the menu lists and that has stock left.
std::vector<ChipModel*> GetAvailableList();
/// Whether one of those is new, and how many are buildable.
bool GetMenuState();
int GetAvailableNum();

}  // namespace BuildCatalogue
}  // namespace game

/*
 * Stages the screens that tell of achievements and of things obtained. The samples first bring the
 * shared tables or the player's data into the state to be shown, then open the screen, and some
 * run frames or tap a row to get past an opening or into a selection. Data holds for the whole
 * program, so a change to it outlasts the sample that made it.
 */
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/achieve/ObtainedNotices.h"
#include "game/screens/achieve/SubFormAchievement.h"
#include "game/screens/achieve/SubFormGetTreasure.h"
#include "game/screens/achieve/SubFormItemList.h"
#include "tests/game/gallery/Gallery.h"

namespace game::gallery {

namespace {

// The pointers lead into the table itself, in its order, and own nothing. With no item of the type
// the list is empty, and at(0) in the samples throws, which the gallery reports as a failure.
std::vector<ItemData*> ItemsOfType(int type) {
    std::vector<ItemData*> items;
    for (ItemData& item : Data::itemData) {
        if (item.itemType_ == type) items.push_back(&item);
    }
    return items;
}

/// Every n-th is finished, and some of the others can be collected.
void FinishAchievements(int n) {
    for (AchievementData& a : Data::achievementData) {
        a.SetFound(true);
        // The first is completed even where it isn't finished. With n = 2 the even ids are
        // finished, 1 can be collected and 3 is still open; with n = 1 everything is finished.
        a.SetCompleted(a.id_ % n == 0 || a.id_ == 1);
        a.SetFinish(a.id_ % n == 0);
        a.finishDate = 30200;
    }
}

}  // namespace

SAMPLE(Achievement) {
    FinishAchievements(2);
    screen.Open<SubFormAchievementSub>();
}
VARIANT(Achievement, selected) {
    // This is the function that SAMPLE(Achievement) defines above: the macro joins Stage, the
    // screen and an empty variant.
    StageAchievement(game, screen);
    screen.TapRow(SubFormAchievement::kOpenList, 3);
}
VARIANT(Achievement, history) {
    StageAchievement(game, screen);
    screen.PressSoft(SoftLabel::HISTORY);
}
VARIANT(Achievement, complete) {
    FinishAchievements(1);
    screen.Open<SubFormAchievementSub>();
}
// Last, as it changes the table.
VARIANT(Achievement, large) {
    FinishAchievements(2);
    int row = 0;
    for (AchievementData& a : Data::achievementData) {
        // Three cases take turns over the rows: a goal just reached with 50,000,000, one far off
        // with 1,234,567 of 150,000,000, and a ranking. For the ranking, row 2 is unranked and row
        // 5 stands at 26 against a goal of 20.
        a.complete_type_ = row % 3 == 2 ? int{a.COMPLETE_SEASON_RANKING} : int{a.COMPLETE_NONE};
        a.complete_value_ = std::array{50'000'000, 150'000'000, 20}[row % 3];
        a.currentValue_ =
            std::array{50'000'000, 1'234'567, row % 2 ? 26 : AchievementData::UNRANKED}[row % 3];
        // Counts unfinished entries only, so the three cases follow one another without gaps among
        // them.
        row += !a.isFinish();
    }
    screen.Open<SubFormAchievementSub>();
}
VARIANT(GetItem, sample) {
    screen.Open<SubFormGetItemSub>(ItemsOfType(ItemData::ITEMTYPE::FOR_CUSTOMER).at(0)->id_, 1);
    game.Frames(60);
}
SAMPLE(GetItem) {
    screen.Open<SubFormGetItemSub>(ItemsOfType(ItemData::ITEMTYPE::FOR_PRODUCT).at(0)->id_, 2);
    game.Frames(90);
}
SAMPLE(GetProduct) {
    screen.Open<SubFormGetProductSub>(3);
}
SAMPLE(GetReward) {
    screen.Open<SubFormGetRewardSub>(1);
    game.Frames(90);
}
SAMPLE(GetTreasure) {
    screen.Open<SubFormGetTreasureSub>(ItemsOfType(ItemData::ITEMTYPE::FOR_CUSTOMER));
}
SAMPLE(NewChipModel) {
    // The first match is used without a check, so the table must hold such a model.
    const auto shelf =
        std::ranges::find_if(Data::chipModel, [](auto& model) { return model.thumbnail_ > 10; });
    screen.Open<SubFormNewChipModelSub>(shelf->id_, -1);
    game.Frames(90);
}
SAMPLE(ItemList) {
    // Gives three of everything before the screen opens, so that there is a third row to tap.
    std::ranges::fill(PlayerData::GetInstance().item_procession, 3);
    screen.Open<SubFormItemListSub>();
    screen.TapRow(5, 2);
}
VARIANT(ItemList, empty) {
    screen.Open<SubFormItemListSub>();
}

}  // namespace game::gallery

/*
 * Works out an area's rules in play: how many appear at a time of day, when its goal is met and
 * how far stores can expand there. Results of the goal and the expansion levels stay in the object
 * once found.
 */
#include "game/data/AreaData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/store/business/RivalManager.h"
#include "game/store/map/GameMap.h"

namespace game {

int AreaData::GetRandomAppearNum() const {
    const int zone = CElapsedTime::GetTimeZone();
    const int least = port::At(appearNumMin_, zone);
    return least + Util::Random(port::At(appearNumMax_, zone) - least);
}

void AreaData::Ch_Goal(int mapId, bool useLastYear) {
    if (isGoalCleared()) return;
    const PlayerData& player = PlayerData::GetInstance();
    const std::int64_t sales =
        useLastYear ? port::At(player.annual_sales_, id_) : player.GetAnnualSales(mapId, -1);
    // The |= keeps a condition passed once it is met, so the sales and the win over the rival may
    // come in different calls.
    goal_passed_[SALES] |= sales >= annualSales_;
    // Without a rival, marked by -1, this half passes at once.
    goal_passed_[RIVAL_WIN] |= rival_ == -1 || port::At(RivalManager::GetInstance().rival_win_num_, id_) > 0;
    if (!goal_passed_[SALES] || !goal_passed_[RIVAL_WIN]) return;
    SetGoalCleared(true);
    screens::Open(screens::AreaGoal{.isLastYears = useLastYear});
}

const AreaData::ExpandLevels& AreaData::GetExpandLevels() const {
    // Loads a whole map, so it is done only on the first call; callers get a reference to the kept
    // result.
    if (!expandLevels_) {
        Trace(u"Create temp world for GetMaxRivalStoreExpandLv");
        const Ref<GameMap> map = GameMap::LoadTemporary(mapName_);
        expandLevels_ = ExpandLevels{map->GetMaxExpandLevel(false), map->GetMaxExpandLevel(true)};
        Trace(u"Area ", name_, u" Max rival expand lv = ", expandLevels_->rival);
    }
    return *expandLevels_;
}

}  // namespace game

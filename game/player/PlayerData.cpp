/*
 * Gives out the single player object and makes the small changes to its state, such as reset,
 * layouts, hiring and the cleaning minigame, with -1 standing for none in the layout and hiring
 * fields.
 */
#include "game/player/PlayerData.h"

#include "game/data/Data.h"
#include "game/shell/MainScreen.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"

namespace game {

PlayerData& PlayerData::GetInstance() {
    static PlayerData player;
    return player;
}

void PlayerData::Reset() {
    // Assigns just the base part, since assigning a PlayerData is deleted.
    static_cast<PlayerState&>(*this) = PlayerState();
}

AreaData& PlayerData::CurrentArea() const {
    return Data::areaData[GetAreaId(S::CurrentMapId)];
}

LayoutData& PlayerData::GetLayout(int mapId) const {
    return Data::layoutData[alt_layout_ != -1 ? alt_layout_ : port::At(map_layout_, mapId)];
}

void PlayerData::ChangeMapAltLayout(int layoutId, int duration) {
    Trace(u"Change layout of all map to ", layoutId, u" duration ", duration);
    alt_layout_ = layoutId;
    alt_layout_cnt_ = duration;
    MainScreen::RedrawMap();
}

void PlayerData::ResetMapAltLayOut() {
    ChangeMapAltLayout(-1, 0);
}

void PlayerData::EndHireClerk() {
    hire_mapId_ = hire_areaId_ = hire_task_ = hire_company_ = -1;
    now_hiring = false;
}

bool PlayerData::IsCleanMiniGameReleased() {
    return S::CleanMiniGameReleased() == 1;
}

void PlayerData::ReleaseCleanMiniGame() {
    // Without this return, a second release would raise the remaining number again.
    if (IsCleanMiniGameReleased()) return;
    S::CleanMiniGameReleased = 1;
    ++S::CleanMiniGameRemainingNum;
}

}  // namespace game

// What each state does in a step, and the camera's trips to what is new on the map.

#include "framework/world/WorldComponent.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/Gains.h"
#include "game/player/PlayerData.h"
#include "game/resid/Res.h"
#include "game/screens/event/SubFormWeatherBg.h"
#include "game/screens/main/GameForm.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/Topics.h"
#include "game/store/business/RivalManager.h"
#include "game/store/goals/MiddleWindowManager.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"
#include "game/turn/TutorialManager.h"
#include "resid/icon.h"

#include <numeric>
#include <set>

namespace game {
namespace {

// A trip: the camera glides, rests a little, and then the effect is watched.
constexpr int GLIDE_FRAME = 20, MOVE_FRAME = 30, EFFECT_FRAME = 30, TUTORIAL_EFFECT_FRAME = 45;

/// The camera's position that has this point of the world in its centre.
Point CenteredOn(const Point& point) {
    // The half view is turned into world units at the zoom of the moment, so a target worked out
    // before a change of zoom would be off centre.
    const Camera& camera = GameForm::GetCamera();
    return {point.X - camera.ToWorld(GameForm::VIEW_W / 2), point.Y - camera.ToWorld(GameForm::VIEW_H / 2)};
}

// The set must not be empty, or this divides by zero; AimAtChips returns before that can happen.
// The quotient is cut: {3, 4} gives 3.
int MeanOf(const std::set<int>& values) {
    return std::accumulate(values.begin(), values.end(), 0) / static_cast<int>(values.size());
}

std::vector<MapChip*> StripOfLevel(std::vector<MapChip*> chips, int level, bool rival) {
    std::erase_if(chips, [&](const MapChip* chip) { return chip->GetExpandLevel(rival) != level; });
    return chips;
}

/// Leaves room for the arrow that points at an alliance's sign.
Point AllianceSignShift() {
    const Ref<Image>& sign = Res::GetImage(Res::RESICON_IMG::ICON_ALLIANCE002);
    const int arrow = Res::GetSeb(Res::RESICON_SEB::INDUCTION_ANIME_UNDER)->GetSprite(0, 2).H;
    return {sign->GetWidth() / 2, -(sign->GetHeight() + arrow)};
}

}  // namespace

// Runs one step. frame_ goes up first, so the first step after a change of state sees 1, and the
// modulo brings it back to 0 before the int could overflow.
void GameForm::_update(int frameCount) {
    frame_ = (frame_ + 1) % std::numeric_limits<int>::max();
    // Stopped unless the simulation says otherwise, which sends the other states to the branches
    // below.
    Simulation::Turned turned{.isStopped = true};
    if (InState(STATE_MAIN)) {
        turned = Simulation::Step();
    } else {
        World().StepObjects();
        FollowWorld();
    }

    if (!turned.isStopped)
        StateMain(frameCount, turned);
    else if (IsBuilding() && frameCount == 0)
        builder_.Update();
    else if (InState(STATE_TUTORIAL))
        UpdateTutorialCamera();
    else if (InState(STATE_PLAYER_STORE_EXPAND, STATE_RIVAL_APPEAR, STATE_RIVAL_EXPAND))
        UpdateShowCamera();
    else if (InState(STATE_MOVE_CAMERA) && !GetCamera().IsTrackingPoint())
        EndMoveCamera();
}

/// The camera, and all that is shown around the store.
bool GameForm::FollowWorld() {
    UpdateComponents();
    if (!InState(STATE_CAPTURE)) infoBarController_.Update(builder_.BarBottom() + 2, bottomBar_.Top());
    MiddleWindowManager::GetInstance().Update();
    if (subFormWeatherBg_ && AppData::IsPriorityDrawing()) subFormWeatherBg_->Update();
    if (!InState(STATE_MAIN)) {  // else the simulation does it
        Gains::Step();
        Topics::UpdateMapTopicAnimation();
    }
    UpdateStatusBar();
    return InState(STATE_MAIN);
}

// tmp_targetPos must hold a target, since front() of an empty vector is undefined; both callers
// look first. Each step starts again from origin_cameraPos, not from where the camera is, so that
// point must not change during a glide.
void GameForm::GlideCamera() {
    const auto along = [this](int from, int to) {
        return static_cast<float>(Util::RateConvert(frame_, 0, GLIDE_FRAME, from, to, true));
    };
    const Point& target = tmp_targetPos.front();
    GetCamera().SetPosition(along(origin_cameraPos.X, target.X), along(origin_cameraPos.Y, target.Y));
}

void GameForm::UpdateTutorialCamera() {
    if (tmp_targetPos.empty()) return;
    GlideCamera();
    const MapChip* target = TutorialManager::GetInstance().tutorialChip_;
    const bool shelf = target && target->Type() == ChipModel::TYPE_SHELF;
    // A shelf is let go at frame 30; another chip, or none, at 30 + 45 = 75. Only the list is
    // emptied here, the state stays.
    if (frame_ >= (shelf ? MOVE_FRAME : MOVE_FRAME + TUTORIAL_EFFECT_FRAME)) tmp_targetPos.clear();
}

/// There, the change, and back again. With nothing to look at, only the change.
void GameForm::UpdateShowCamera() {
    // With two targets the camera glides out, the change comes at frame 30, and at frame 60 the
    // way back starts with frame_ at 0 again. That leg ends at its own frame 30, so the trip takes
    // 90 steps.
    UpdateCameraLimit(true);
    const bool nothingToSee = tmp_targetPos.empty(), outward = tmp_targetPos.size() > 1;
    if (!nothingToSee) GlideCamera();

    // Without a target only a rival's appearance is carried out; the two expansions unlock their
    // chips on an outward leg alone.
    if (nothingToSee || (outward && frame_ == MOVE_FRAME)) {
        if (InState(STATE_RIVAL_APPEAR))
            RivalManager::GetInstance().ReOpenRivalStore(S::CurrentMapId, true);
        else if (outward && InState(STATE_RIVAL_EXPAND))
            MapManager::GetInstance().UnlockRivalExpandChip(S::CurrentMapId);
        else if (outward)
            MapManager::GetInstance().UnlockExpandChip(S::CurrentMapId);
    }
    if (nothingToSee || (!outward && frame_ == MOVE_FRAME)) {
        // Entering STATE_MAIN doesn't empty the list, so a target left here would stay in it.
        tmp_targetPos.clear();
        ChangeState(STATE_MAIN);
    } else if (frame_ == MOVE_FRAME + EFFECT_FRAME) {
        // Where the camera now rests becomes the start of the way back. Only the outward leg gets
        // this far, so one target remains after the erase.
        origin_cameraPos = tmp_targetPos.front();
        tmp_targetPos.erase(tmp_targetPos.begin());
        frame_ = 0;
    }
}

void GameForm::OnChangeState(const FormState& before) {
    // STATE_BUILD_AREA shows the grid too, though IsBuilding leaves it out.
    const bool building = IsBuilding() || InState(STATE_BUILD_AREA), tutorial = InState(STATE_TUTORIAL);
    Camera& camera = GetCamera();
    if (before.Value == STATE_MOVE_CAMERA.Value) camera.TouchEnable = touchBeforeMove_;
    // Has to come before AimAtTutorialChip, whose target depends on the zoom.
    if (tutorial) camera.SetZoom(100);
    camera.ClickEnable = !building && !tutorial;
    camera.SwipeEnable = camera.CursorToTouchEnable = !tutorial;
    camera.MoveToTouchEnable = false;

    if (!InState(STATE_MAIN)) CElapsedTime::IsPassing = false;  // also in the midst of a step
    ResetOffscreen();
    packForEnd_ = true;  // the player may have built
    frame_ = 0;
    selectTouchCamera_.reset();
    builder_.tmp_loc_ = {};
    GameMap& map = Map();
    map.SetGrid(building);
    if (!building) map.MapChanged();

    const int mapId = S::CurrentMapId;
    const PlayerData& player = PlayerData::GetInstance();
    if (tutorial) {
        AimAtTutorialChip();
    } else if (InState(STATE_PLAYER_STORE_EXPAND)) {
        AimAtChips(
            StripOfLevel(map.expandFloor_, port::At(player.area_expand_lv_, player.GetAreaId(mapId)), false));
    } else if (InState(STATE_RIVAL_APPEAR)) {
        AimAtChips(map.rival_mapchipList_);
    } else if (InState(STATE_RIVAL_EXPAND)) {
        // The player's strip is taken at the level itself, the rival's one further: with EXPAND_LV
        // 2 the chips of level 3 are shown.
        const int level = port::At(RivalManager::GetInstance().rivals_,
                                   player.GetAreaId(mapId))[RivalManager::RIVAL::EXPAND_LV];
        AimAtChips(StripOfLevel(map.rival_expandFloor_, level + 1, true));
    }
}

void GameForm::AimAtTutorialChip() {
    // Emptied first, so that each early return leaves nothing for UpdateTutorialCamera to glide
    // to.
    tmp_targetPos.clear();
    TutorialManager& tutorial = TutorialManager::GetInstance();
    if (tutorial.tutorialId_ == -1) return;
    Camera& camera = GetCamera();
    // A followed person would pull the camera off the glide.
    camera.SetFollowTarget(nullptr, 1, 0, 0);
    origin_cameraPos = Point(camera.Position());

    MapManager& maps = MapManager::GetInstance();
    const int modelId = Data::tutorialData[tutorial.tutorialId_].chipId_;
    const auto found = maps.FindBuildings(-1, [&](const Building& b) {
        return b.ModelId() == modelId && PlayerData::GetInstance().IsOpen(b.MapId());
    });
    if (found.empty()) return;
    const Building& building = *found.front();
    // The building may stand on another open map, which has to be the current one before the
    // camera glides to it.
    if (building.MapId() != S::CurrentMapId) maps.ChangeMap(building.MapId(), false, false);
    tutorial.tutorialChip_ = building.GetMapChip();

    Point target = CenteredOn(tutorial.tutorialChip_->GetCenter());
    if (building.Type() == ChipModel::TYPE_ALLIANCE) target = target + AllianceSignShift();
    tmp_targetPos.push_back(target);
}

void GameForm::AimAtChips(const std::vector<MapChip*>& chips) {
    tmp_targetPos.clear();
    if (chips.empty()) return;
    GetCamera().SetFollowTarget(nullptr, 1, 0, 0);
    origin_cameraPos = Point(GetCamera().Position());

    // Sets count each column and row once, however many chips lie in it. Chips (2,5), (2,6) and
    // (2,7) give columns {2} and rows {5, 6, 7}, so the camera aims at cell (2,6).
    std::set<int> columns, rows;
    for (const MapChip* chip : chips) {
        columns.insert(chip->Xi());
        rows.insert(chip->Yi());
    }
    // The way back has its own copy of the start, because UpdateShowCamera overwrites
    // origin_cameraPos when it turns round.
    tmp_targetPos = {CenteredOn(Map().GetCellPosition(MeanOf(columns), MeanOf(rows))), origin_cameraPos};
}

}  // namespace game

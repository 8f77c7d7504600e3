// What the main screen adds to the world's camera: its limits, what touches select, and the keys.

#include "framework/world/WorldComponent.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/main/GameForm.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MyEffect.h"
#include "game/store/people/Human.h"
#include "game/store/people/HumanManager.h"

namespace game {
namespace {

/// The cursor is the centre of the view, and has to get to the store's yard at any size and zoom. A camera
/// that has zoomed in keeps its whole viewport inside the border.
int ReachForBuilding(int dir) {
    constexpr int kYardCells = 2;
    const Camera& camera = GameForm::GetCamera();
    const bool sideways = dir == Dir::LEFT || dir == Dir::RIGHT;
    const int half = (sideways ? camera.GetGameWidth() : camera.GetGameHeight()) / 2;
    const int viewport = sideways ? camera.Viewport.Width : camera.Viewport.Height;
    // A viewport of 640 that shows 640 gives max(320, 320) = 320. Zoomed in to show 320, it gives
    // max(160, 480) = 480; zoomed out to show 1280, max(640, 0) = 640. The two cells of yard come
    // on top.
    return std::max(half, viewport - half) + kYardCells * (sideways ? GameMap::STEP_X : GameMap::STEP_Y);
}

}  // namespace

MapChip* GameForm::SavedCursorChip() {
    return Map().GetCell(static_cast<float>(S::CursorX), static_cast<float>(S::CursorY), false);
}

void GameForm::UpdateCameraLimit(bool isUnLimit) {
    static const std::vector<int> usual{320, 270, 320, 270};
    const AreaData* area = Data::areaData.Find(PlayerData::GetInstance().GetAreaId(S::CurrentMapId));
    // Indexed by Dir, as reach does below. A map whose area isn't found takes the usual distances.
    const std::vector<int>& offset = area ? area->cameraOffset_ : usual;
    const auto reach = [&](int dir) {
        // Building can widen a limit but not narrow it. With an offset of 320 and a reach of 480
        // the side gets 480 while building and 320 in play; unlimited, 320 becomes 1319 and the
        // reach no longer matters.
        return std::max(offset[dir] + (isUnLimit ? 999 : 0), IsBuilding() ? ReachForBuilding(dir) : 0);
    };

    const GameMap& map = Map();
    const Rect& store = map.storeRect;
    // The grid lies slanted in the view, so each side is measured from another corner cell of the
    // store: the left from its left bottom, the top from its left top, and so on around.
    const int left = map.GetCellCenter(store.Left(), store.Bottom()).X - reach(Dir::LEFT);
    const int top = map.GetCellCenter(store.Left(), store.Top()).Y - reach(Dir::UP);
    const int right = map.GetCellCenter(store.Right(), store.Top()).X + reach(Dir::RIGHT);
    const int bottom = map.GetCellCenter(store.Right(), store.Bottom()).Y + reach(Dir::DOWN);

    WorldComponent& world = World();
    using enum WorldComponent::Border;
    for (const auto& [side, at] : {std::pair{Left, left}, {Top, top}, {Right, right}, {Bottom, bottom}})
        world.SetBorder(side, static_cast<float>(at));

    Camera& camera = world.Camera;
    const Point position(camera.Position());
    // The lowest place for the upper edge of the view. It lies above top when the view is higher
    // than the whole range: top 0, bottom 300 and a height of 400 give -100.
    const int lowest = bottom - camera.GetGameHeight();
    // Across, the left limit wins when the view is wider than the range. Down, the two bounds are
    // put in order first, because std::clamp needs the lower one first; in the example above Y may
    // lie from -100 to 0.
    const PointF inside(std::max(std::min(position.X, right - camera.GetGameWidth()), left),
                        std::clamp(position.Y, std::min(top, lowest), std::max(top, lowest)));
    if (builder_.IsDragging())
        camera.SetPosition(inside);  // the cursor is at the finger
    else
        camera.SetPosition(inside.X, inside.Y);
}

/// When the window changes, what was in the centre stays there, and with it the cursor.
void GameForm::FitView() {
    Camera& camera = GetCamera();
    const bool resized = camera.Viewport.Width != VIEW_W || camera.Viewport.Height != VIEW_H;
    // Read before SetPosition changes the viewport, or the old centre would be lost.
    const PointF center = camera.Center();
    world_->SetPosition(VIEW_X, VIEW_Y, VIEW_W, VIEW_H);
    if (!resized) return;
    Trace(u"Screen size change");
    // The limits depend on how much the camera shows, so they are renewed before the centre is put
    // back. This call can also move the view, which is why SetCenter comes last.
    UpdateCameraLimit(PlayerData::GetInstance().flg_game.Has(PlayerData::GAME_TUTORIAL));
    camera.SetCenter(center.X, center.Y);
}

/// The arrow keys move the view, and with it the cursor in its centre.
void GameForm::MoveCursor() {
    if (!InState(STATE_MAIN) && !IsBuilding()) return;
    const auto axis = [](int less, int more) {
        // Gives -1, 0 or 1; two opposite keys held together cancel out. Right and down together
        // move the view by (6, 3) in a frame.
        return int{canvas_().CheckKeyState(more)} - int{canvas_().CheckKeyState(less)};
    };
    const Point step(6 * axis(Canvas::KEY_LEFT, Canvas::KEY_RIGHT),
                     3 * axis(Canvas::KEY_UP, Canvas::KEY_DOWN));
    if (step == Point()) return;

    Camera& camera = GetCamera();
    // Otherwise the camera would go on after the person it follows, against the keys.
    camera.SetFollowTarget(nullptr, 1, 0, 0);
    const PointF to = camera.Position() + PointF(step);
    camera.SetPosition(to.X, to.Y);
    cursorHideWait_ = CURSOR_HIDE_WAIT;
    ForgetTouch();
    isKeyCursor_ = true;
    // In play the cursor settles on the middle of the chip that is seen there. While building, the
    // point itself is saved.
    if (InState(STATE_MAIN))
        Select(Look(World().Cursor()).chip, World().Cursor());
    else
        SaveCursor(World().Cursor());
}

/// Who has left the town isn't followed any more.
void GameForm::LetGo() {
    // Null if nothing is followed, or something other than a person.
    const Ref<Human> human = As<Human>(GetCamera().FollowTarget());
    if (!human) return;
    const bool isHere = !human->IsDisposed() && human->mapId_ == S::CurrentMapId;
    // Somebody who can't be seen is still followed while in the store.
    if (!isHere || !(human->Visible() || human->IsInStore())) GetCamera().SetFollowTarget(nullptr, 1, 0, 0);
}

GameForm::Sight GameForm::Look(const Point& at) {
    GameMap& map = Map();
    // What is drawn at the point comes before the ground beneath it. The result has no type, so it
    // is told apart by comparing it with each building and then with each person.
    if (const void* subject = World().FindSubject(PointF(at))) {
        for (Building* building : map.Buildings()) {
            if (building == subject) return {building->GetMapChip(), nullptr};
        }
        for (const Ref<Human>& human : World().GetObjects<Human>()) {
            if (human.Get() != subject) continue;
            MapChip* chip = map.GetCell(human->Position, false);
            // A person who stands on a building's cell yields to the building; elsewhere the chip
            // is the one under the person's feet, not the one that was touched.
            return {chip, chip && chip->GetBuilding() ? nullptr : human};
        }
    }
    MapChip* ground = map.GetCell(PointF(at), true);
    // People near the point are looked for only on ground without a building. Outside the map,
    // where there is no chip, there is no person either.
    return {ground, ground && !ground->GetBuilding() ? GetHuman(at.X, at.Y) : nullptr};
}

void GameForm::SaveCursor(const Point& at) {
    S::CursorX = at.X;
    S::CursorY = at.Y;
}

/// What is seen at a point is remembered by the middle of its chip, wherever it was touched.
void GameForm::Select(const MapChip* chip, const Point& at) {
    // Without a chip the touched point itself is saved.
    SaveCursor(chip ? chip->GetCenter() : at);
}

void GameForm::OnTouchCamera(TouchEvent& e) {
    // Wider than IsBuilding(): laying out an area and expanding also take the touched ground cell
    // instead of what is seen there.
    const bool building = IsBuilding() || InState(STATE_BUILD_AREA, STATE_EXPAND);
    const auto touchedChip = [&e] { return Map().GetCell(PointF(Point(e.x, e.y)), true); };
    switch (e.type) {
        case TouchEvent::TYPE_DOWN:
            onTouchHuman_.reset();
            onTouchChip_ = building ? touchedChip() : nullptr;
            SaveCursor({e.x, e.y});
            builder_.OnTouchDown({e.x, e.y}, building);
            // After the builder, and only in play, where it fills in the chip and the person that
            // were cleared above.
            if (InState(STATE_MAIN)) OnCameraDown({e.x, e.y});
            break;
        case TouchEvent::TYPE_UP:
            // Where the finger is lifted counts, not where it came down.
            if (building) onTouchChip_ = touchedChip();
            if (InState(STATE_TUTORIAL)) {
                onTouchChip_ = Look({e.x, e.y}).chip;
                if (onTouchChip_) Trace(*onTouchChip_);
            }
            if (building) {
                SaveCursor({e.x, e.y});
                builder_.OnTouchUp({e.x, e.y});
            }
            break;
        case TouchEvent::TYPE_LEAVE:
        case TouchEvent::TYPE_CANCEL:
            builder_.OnTouchEnd();
            if (!InState(STATE_TUTORIAL)) GetCamera().SwipeEnable = GetCamera().ClickEnable = true;
            break;
        case TouchEvent::TYPE_GRID_DRAG:
            builder_.isTouchDrag_ = true;
            // A touch that has become a drag must not select or open what lay under the finger
            // when it began.
            ForgetTouch();
            selectedChip_ = nullptr;
            break;
        case TouchEvent::TYPE_ON:
            builder_.constructBlinkWait_ = 0;
            break;
    }
}

void GameForm::OnCameraDown(const Point& at) {
    cursorHideWait_ = CURSOR_HIDE_WAIT;
    isKeyCursor_ = false;
    const auto [chip, human] = Look(at);
    onTouchChip_ = chip;
    // The selection lasts only if the same chip is touched again.
    if (selectedChip_ != chip) selectedChip_ = nullptr;
    selectTouchCamera_ = GetCamera().Position();
    Select(chip, at);
    if (!human) return;
    onTouchHuman_ = human;
    MyEffect::AddHuman(*human);
}

int GameForm::CheckTouchScreenEnd() const {
    if (!builder_.IsDragging()) return 0;
    const Camera& camera = GetCamera();
    // The margin keeps its width on the screen at any zoom: 24 at a zoom of 100, 12 at 200.
    const int margin = 2400 / camera.Zoom();
    const Point cursor = World().Cursor() - Point(camera.Position());
    // One bit for each direction, numbered by Dir, so a cursor in a corner sets two of them. The
    // lower edge begins 22 higher than the margin alone would put it.
    return (cursor.Y < margin) << Dir::UP | (cursor.X > camera.GetGameWidth() - margin) << Dir::RIGHT |
           (cursor.Y > camera.GetGameHeight() - 22 - margin) << Dir::DOWN | (cursor.X < margin) << Dir::LEFT;
}

Ref<Human> GameForm::GetHuman(int x, int y) {
    constexpr int kWidth = 16, kHeight = 26;
    // Widens the target for a finger when the view is zoomed out. At a zoom of 100 the slack is 12
    // and 8, a box of 40 by 42; at 200 it is 6 and 4, a box of 28 by 34.
    const int slackX = 1200 / GetCamera().Zoom(), slackY = 800 / GetCamera().Zoom();
    Ref<Human> nearest;
    int best = std::numeric_limits<int>::max();
    for (const Ref<Human>& human : World().GetObjects<Human>()) {
        if (!human->Visible() || human->mapId_ != S::CurrentMapId || human->IsBehindDoor() ||
            !human->HasCard())
            continue;
        const int middle = ToInt(human->Position.X),
                  head = ToInt(human->Position.Y - human->Position.H) - kHeight;
        const Rect box(middle - kWidth / 2 - slackX, head - human->GetFloorHeight() - slackY,
                       kWidth + 2 * slackX, kHeight + 2 * slackY);
        // Squared, which is enough for comparing. Of two people equally near, the one met first is
        // kept.
        const int distance = (x - middle) * (x - middle) + (y - head) * (y - head);
        if (!box.Contains(x, y) || distance >= best) continue;
        best = distance;
        nearest = human;
    }
    return nearest;
}

void GameForm::StartMoveCamera(TfMapChip& mapChip) {
    if (!world_) return;
    Camera& camera = GetCamera();
    if (!InState(STATE_MOVE_CAMERA)) {  // a second move goes back to what the first one interrupted
        stateBeforeMove_ = state_;
        touchBeforeMove_ = camera.TouchEnable;
    }
    camera.TouchEnable = false;
    camera.SetTrackPoint(mapChip.X() + GameMap::STEP_X, mapChip.Y() + GameMap::STEP_Y, 20, 80);
    // After the check above, which has to see the state that is being interrupted.
    ChangeState(STATE_MOVE_CAMERA);
}

void GameForm::EndMoveCamera() {
    ChangeState(FormState(stateBeforeMove_));
}

}  // namespace game

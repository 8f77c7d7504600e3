// How a person comes to be, what it does each step, and what it says.
#include "game/store/people/Human.h"

#include "base/text/Language.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/HumanManager.h"

namespace game {
namespace {

/// Whoever has had nothing to do for so long is taken in hand.
constexpr int kIdleLimit = 60;

// Returns the id that the stored counter holds and then moves the counter on past every id in use,
// so the next call finds a free one waiting. The loop steps at least once, so the id just handed
// out isn't offered again even though its owner isn't among the people yet.
int TakeHumanId() {
    const int id = S::HumanCount;
    const auto people = HumanManager::Everybody();
    int next = id;
    do
        Tick(next);
    while (std::ranges::any_of(people, [&](const Ref<Human>& other) { return other->id_ == next; }));
    S::HumanCount = next;
    return id;
}

// Looks at the block of three by three chips around the place: for (5, 7) that is x from 4 to 6
// and y from 6 to 8. One lamp is enough, known by its flag or by its model.
bool IsLit(const GameMap& map, const Location& at) {
    bool lit = false;
    map.ForChips({at.Xi - 1, at.Yi - 1, 3, 3}, [&](const TfMapChip& chip) {
        lit = lit || chip.Check(ChipModel::FLAG_LIGHT) || chip.ModelId() == ChipModel::ID_STREETLIGHT2;
    });
    return lit;
}

}  // namespace

// The base owns the task list, and task_ is a typed pointer to the same object. It is const, so
// the base must keep that one list for as long as the person lives.
Human::Human(int type)
    : MapObject(nullptr, &Tasks<HumanTask>),
      task_(static_cast<HumanTask*>(MapObject::task_.get())),
      type_(type) {}

// Uses up an id, so call it once for each new person, before anything that needs map_().
void Human::Enter(GameMap& map) {
    Map = &map;
    mapId_ = map.MapId();
    id_ = TakeHumanId();
}

Text Human::ToString() const {
    return Concat(MapObject::ToString(), u", type = ", type_);
}

GameMap& Human::map_() const noexcept {
    // Needs Map to be set, and to a GameMap, as Enter does it; there is no check for null.
    return static_cast<GameMap&>(*Map);
}

Building* Human::Target() const noexcept {
    return static_cast<Building*>(targetBuild_.Get());
}

void Human::SetTarget(Building* building) {
    targetBuild_ = building ? Self(building) : nullptr;
}

void Human::SetInvisible(bool on) {
    flag_.Put(FLAG_INVISIBLE, on);
    SetVisible(!on);
}

void Human::PlaceAt(const Point& pos) noexcept {
    Position = PointF(pos);
}

// --- Remarks ---------------------------------------------------------------------------------------------

PointF Human::GetFukidashiPosition() const {
    PointF pos = MapObject::GetFukidashiPosition();
    pos.H += 25;
    return pos;
}

// True doesn't mean that a balloon is seen: a person on another map says nothing and still answers
// true. False comes only from the quality setting.
bool Human::SetFukidashi2(int id, int length, int delay, const Text& arg) {
    const FukidashiData& remark = Data::fukidashiData[id];
    if (AppData::IsPriorityPerformance() && !remark.Check(FukidashiData::FLAG_ALWAYS)) return false;
    if (mapId_ != S::CurrentMapId) return true;
    if (arg)
        SetFukidashi(Point(), Language::LT(remark.text, arg), length, delay, remark.color,
                     static_cast<BalloonStyles>(remark.style));
    else
        SetFukidashi(Point(), id, length, delay);
    return true;
}

// -1 stands for no set, and a set may also answer -1 for no remark this time.
void Human::SayFromSet(int fukidashiSetId) {
    if (fukidashiSetId == -1) return;
    const int id = Data::fukidashiSetData[fukidashiSetId].GetRandomFukidashiId();
    if (id != -1) SetFukidashi2(id);
}

// --- Each step -------------------------------------------------------------------------------------------

/// People have queues of their own, so the framework's watch over those is left out.
void Human::PreUpdate() {}

void Human::OnUpdate() {
    // Whoever is hidden, on a map that isn't shown, or caught while time stands still keeps all
    // counters and tasks as they are.
    if (isInvisible() || mapId_ != S::CurrentMapId || !CElapsedTime::IsPassing) return;
    Tick(frame_);
    Tick(effectFrame_);
    // Comes before the tasks, so that no handler starts its step with a building that is gone.
    if (targetBuild_ && targetBuild_->IsDisposed) Interrupt();
    UpdateMoveSpeed();
    UpdateAlpha();
    if (task_->Empty()) {
        UpdateIdle();
    } else {
        idleTimeCnt_ = 0;
        task_->Update();
    }
    // A task or an interruption may have disposed of it, and then nothing below may touch it.
    if (IsDisposed()) return;
    flag_.Put(FLAG_MOVE_DISTANCE, MoveDistance > 0);
    if (MoveDistance > 0)
        Tick(moveFrame_);
    else
        moveFrame_ = 0;
    UpdateKind();
}

// While MayIdle() holds, the count neither grows nor is reset; OnUpdate sets it to zero once there
// is a task again.
void Human::UpdateIdle() {
    if (MayIdle()) return;
    Tick(idleTimeCnt_);
    if (idleTimeCnt_ >= kIdleLimit) Interrupt();
}

void Human::UpdateAlpha() {
    alpha = 255;
    // The search for lamps is skipped wherever its result wouldn't show. By night outdoors it is
    // 220 beside a lamp and 160 away from one.
    if (IsInStore() || !GameMap::IsNight() || AppData::IsPriorityPerformance()) return;
    alpha = IsLit(map_(), GetLocation()) ? 220 : 160;
}

// The return value tells whether the id was known, and finish whether the task may leave the list.
// Doors are seen to first, on each step of a walk.
bool Human::DoTask(TaskController& controller, Task& task, bool& finish) {
    finish = false;
    const int id = task.Id;
    if (id == HumanTask::ID_MOVE) Task_Move();
    if (id < 0 || id >= HumanTask::ID_END) return false;
    const bool done = RunTask(task);
    // When the handler has begun a new list, finishing would drop the first task of that.
    finish = done && controller.First().Get() == &task;
    return true;
}

void Human::Interrupt() {
    SetTarget(nullptr);
    GiveUp();
}

// Only compares the pointer with the map that the world now has under that id and doesn't look
// into Map, which may point to nothing by then.
void Human::OnDispose() {
    // Its map may have gone before it.
    if (World && World->GetObject<GameMap>(mapId_).Get() == Map) Release();
}

}  // namespace game

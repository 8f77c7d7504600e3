/*
 * Makes, checks and carries out the tasks of a map object. Each Add method writes a task as a row
 * of numbers; IsSound, SearchQueue and DoMapTask read them again by index, so the order of the
 * numbers must agree in all of them. Buildings are stored by model and cell instead of by pointer,
 * and SearchQueue looks them up anew on the map. At run time the object's own delegate is asked
 * first, and only what it declines is handled here.
 */
#include "framework/route/MapTaskController.h"

#include "base/port/Log.h"
#include "base/types/Dir.h"
#include "framework/route/MapObject.h"
#include "framework/world/WorldComponent.h"

#include <utility>

namespace tarvex::framework {

MapTaskController::MapTaskController(MapObject& object, DoTaskDelegate method)
    : WorldTaskController(object), object_(object), ownTask_(std::move(method)) {
    // The callback holds `this`, so the controller must stay at its address for as long as it is
    // in use.
    Init([this](TaskController& controller, Task& task, bool& finish) {
        return DoMapTask(controller, task, finish);
    });
}

// --- Adding tasks --------------------------------------------------------------------------------

namespace {

Ref<Task> MakeRoute(int x, int y, bool strict) {
    return Make<Task>(MapTaskController::ID_ROUTE, std::vector<XInt>{x, y, strict ? 1 : 0});
}

const TfBuilding& Existing(const TfBuilding* building, const char16_t* caller, const char16_t* argument) {
    // The null test must come first, as the second one reads the building.
    if (!building) throw Exception(Concat(caller, u" で指定された ", argument, u" が null です"));
    if (building->IsDisposed)
        throw Exception(Concat(caller, u" で指定された ", argument, u" は削除されてます"));
    return *building;
}

}  // namespace

Ref<Task> MapTaskController::AddRoute(int x, int y, bool strict) {
    return Add(MakeRoute(x, y, strict));
}

Ref<Task> MapTaskController::AddRoute(const TfBuilding* target) {
    const TfBuilding& to = Existing(target, u"AddRoute", u"target");
    // The three zeros fill the places of x, y and strict, so that six numbers mean a building and
    // three a point. A building of model 7 at cell (4, 9) gives 0, 0, 0, 7, 4, 9.
    return Add(Make<Task>(ID_ROUTE, std::vector<XInt>{0, 0, 0, to.ModelId(), to.xi_, to.yi_}));
}

Ref<Task> MapTaskController::AddQueue(const TfBuilding* building, int group, int nodeId) {
    const TfBuilding& to = Existing(building, u"AddQueue", u"building");
    // The order is model, column, row, group, node; both SearchQueue methods count on it.
    return Add(Make<Task>(ID_QUEUE, std::vector<XInt>{to.ModelId(), to.xi_, to.yi_, group, nodeId}));
}

Ref<Task> MapTaskController::AddDir(int dir) {
    return Add(Make<Task>(ID_DIR, std::vector<XInt>{dir}));
}

Ref<Task> MapTaskController::AddRouteGroup(std::span<const int> groups) {
    return Add(Make<Task>(ID_ROUTE_GROUP, std::vector<XInt>{RouteGroup(groups).ToInt()}));
}

Ref<Task> MapTaskController::AddTrace(const MapObject* obj) {
    return Add(Make<Task>(ID_TRACE, std::vector<XInt>(), std::vector<XLong>{WorldObject::GetId(obj)}));
}

// The walk becomes the child of the task and the turn is chained after the walk, so it looks
// around only once it has arrived. The route is strict, because a place in a queue is an exact
// point and not just a cell.
void MapTaskController::WalkFirst(Task& task, const Point& to, int dir) {
    const Ref<Task> route = MakeRoute(to.X, to.Y, true);
    if (dir != -1) route->Next = Make<Task>(ID_DIR, std::vector<XInt>{dir});
    task.Childs = {route};
}

void MapTaskController::Clear() {
    TaskController::Clear();
    object_.ClearPassageHooks();
}

// --- Looking for queue tasks ---------------------------------------------------------------------

MapTaskController::QueueTarget MapTaskController::SearchQueue() const {
    const Ref<Task> task = Search(ID_QUEUE);
    if (!task) return {};
    // The cell may be empty or built over since the task was made. A building of another model
    // there gives no target, so an old task doesn't lead to the wrong one.
    const TfMapChip* chip = object_.Map->GetChipFromLocation((*task)[1], (*task)[2]);
    TfBuilding* building = chip ? chip->GetBuilding() : nullptr;
    if (!building || building->ModelId() != (*task)[0]) return {};
    return {building, (*task)[3]};
}

bool MapTaskController::SearchQueue(const TfBuilding& building, int group) const {
    if (Empty()) return false;
    for (const Ref<Task>& task : SearchAll(ID_QUEUE)) {
        const TfMapChip* chip = object_.Map->GetChipFromLocation((*task)[1], (*task)[2]);
        // Here the caller has the building, so its address is compared and the model number isn't
        // needed.
        if (chip && chip->GetBuilding() == &building && (group == -1 || group == (*task)[3])) return true;
    }
    return false;
}

// --- Doing tasks ---------------------------------------------------------------------------------

bool MapTaskController::IsSound(const Task& task) const {
    switch (task.Id) {
        case ID_ROUTE:
            // Three numbers are a point, six or more a building. Four or five are refused, since
            // part of the building would be missing.
            return task.Length() == 3 || task.Length() >= 6;
        case ID_ROUTE_GRID:
            return RouteGrid::Read(task).has_value();
        case ID_QUEUE:
            return task.Length() >= 5;
        case ID_DIR:
            // Directions run from 0 to Dir::END - 1, and -1 is let through as well.
            return task.Length() >= 1 && task.I[0] >= -1 && task.I[0] < Dir::END;
        case ID_ROUTE_GROUP:
            return task.Length() >= 1;
        case ID_TRACE:
            return !task.L.empty();
        default:
            return WorldTaskController::IsSound(task);
    }
}

bool MapTaskController::DoMapTask(TaskController& controller, Task& task, bool& finish) {
    // A task that the delegate takes is left to it entirely, including whether it is finished.
    if (ownTask_ && ownTask_(controller, task, finish)) return true;
    // The delegate may have set this even though it declined, as MapObject::DoTask does, so it is
    // put back.
    finish = false;
    try {
        switch (task.Id) {
            case ID_ROUTE:
                RunRoute(task);
                break;
            case ID_ROUTE_GRID:
                RunRouteGrid(task);
                break;
            case ID_QUEUE:
                // A queue task goes on over many runs and decides itself when it is finished. The
                // others that are handled here leave the switch and are finished after one run.
                RunQueue(task, finish);
                return true;
            case ID_DIR:
                object_.dir_ = task[0];
                break;
            case ID_ROUTE_GROUP:
                object_.routeGroup_ = RouteGroup::FromInt(task[0]);
                break;
            case ID_TRACE: {
                constexpr int kOffset = 5;
                const std::int64_t id = port::At(task.L, 0);
                const Ref<MapObject> leader =
                    id == -1 ? nullptr : port::Checked(object_.World).GetObject<MapObject>(id);
                // The id -1 ends the following. An id that is no longer found changes nothing, so
                // whoever was followed before still is.
                if (leader || id == -1) object_.SetTrace(leader, kOffset);
                break;
            }
            default:
                // Not handled here, and `finish` is still false, so nothing is marked as done.
                return false;
        }
    } catch (const std::exception&) {
        Log::Info(object_.GetName());
        throw;
    }
    finish = true;
    return true;
}

}  // namespace tarvex::framework

// Where people use a building and wait for it, and who does.

#include "framework/map/TfBuilding.h"
#include "framework/map/TfMap.h"
#include "framework/route/MapObject.h"
#include "framework/widgets/TfUtil.h"
#include "framework/world/WorldComponent.h"

#include <algorithm>

namespace tarvex::framework {

// --- Places --------------------------------------------------------------------------------------

TfBuilding::Place TfBuilding::GetUsagePosition(int nodeGroup, int nodeId) const {
    // Nodes depend on the frame of the building. Without a node the place is the centre, facing
    // UP.
    const auto* node = port::Checked(core_).GetUsageNode(frame_, nodeGroup, nodeId);
    if (!node) return {GetCenter(), Dir::UP};
    // Node positions count from the building's cell at xi_, yi_. The height is not part of this
    // place; GetUsageHeight gives it.
    const Point anchor = port::Checked(Map).GetCellPosition(xi_, yi_);
    return {{anchor.X + node->Pos.X, anchor.Y + node->Pos.Y}, node->Dir};
}

int TfBuilding::GetUsageHeight(int nodeGroup, int nodeId) const {
    const auto* node = port::Checked(core_).GetUsageNode(frame_, nodeGroup, nodeId);
    return node ? node->Pos.H : 0;
}

TfBuilding::Place TfBuilding::GetQueuePosition(const MapObject* obj, const Point& start, int nodeGroup,
                                               int index) {
    // Places are made once and then kept, so everybody in the queue sees the same line, whoever
    // asks.
    std::vector<Place>& places = queuePositions_[nodeGroup];
    // Fills up to the index: with one place known, asking for 3 makes the places 1, 2 and 3, all
    // on behalf of this object and its start.
    while (static_cast<int>(places.size()) <= index)
        places.push_back(MakeQueuePlace(obj, start, nodeGroup, index));
    return port::At(places, index);
}

TfBuilding::Place TfBuilding::GetOuterQueuePosition(const MapObject* obj, const Point& start, int nodeGroup,
                                                    int outerQueueLocation, int outerQueueIndex) {
    // Location -1 means the ordinary queue, and the index then counts in that one.
    if (outerQueueLocation == -1) return GetQueuePosition(obj, start, nodeGroup, outerQueueIndex);
    const OuterPlace& place = port::At(outerQueueLocations_, outerQueueLocation);
    return {Map->GetCellCenter(place.Cell), place.Dir};
}

void TfBuilding::RemoveQueuePositions(int nodeGroup, int beginQueueIndex) {
    const auto places = queuePositions_.find(nodeGroup);
    if (places == queuePositions_.end()) return;
    // A negative index drops all places of the group. The list is only ever cut here, never made
    // longer; GetQueuePosition makes the places anew when they are needed.
    const auto begin = static_cast<std::size_t>(std::max(beginQueueIndex, 0));
    if (begin < places->second.size()) places->second.resize(begin);
}

/// The next place, when the one with the index is asked for.
TfBuilding::Place TfBuilding::MakeQueuePlace(const MapObject* obj, const Point& start, int nodeGroup,
                                             int index) {
    const auto nodes = port::Checked(core_).GetQueueNodes(frame_, nodeGroup);
    const std::size_t next = queuePositions_[nodeGroup].size();
    // The nodes of the structure come first. Only when they are used up are places worked out.
    if (next < nodes.size()) {
        const ChipStructure::ChipNode& node = nodes[next];
        const Point anchor = Map->GetCellPosition(xi_, yi_);
        return {{anchor.X + node.Pos.X, anchor.Y + node.Pos.Y, node.Pos.H}, node.Dir};
    }
    const ChipStructure::QueueData* data = GetQueueData(nodeGroup);
    // With two nodes and a queue that goes on outside, asking for index 2 gives a place at the
    // entrance, not one behind the second node.
    const bool fromOutside = !data || (index == static_cast<int>(nodes.size()) &&
                                       data->Point == ChipStructure::QueuePoints::Outside);
    // Without any place or usage node there is nothing to line up behind, so the queue starts at
    // the entrance too.
    if (fromOutside || (next == 0 && !core_->GetUsageNode(frame_, nodeGroup, 0)))
        return MakeEntryPlace(obj, start);
    return MakeNextPlace(obj, start, nodeGroup);
}

/// Before the side where the object would come in.
TfBuilding::Place TfBuilding::MakeEntryPlace(const MapObject* obj, const Point& start) {
    const Location from = Map->GetCellLocation(PointF(start));
    const Rect cells = Footprint();
    const auto isOutside = [&](const Location& cell) {
        return cell.Xi < cells.Left() || cell.Xi >= cells.Right() || cell.Yi < cells.Top() ||
               cell.Yi >= cells.Bottom();
    };
    const std::vector<Location> route = Map->Route->GetRoute(obj, from.Xi, from.Yi, *this, -1);
    Location cell = from;
    int dir = Dir::UP;
    // Searched from the end of the route, this is the last cell before the building. Without such
    // a cell the object's own cell is used, facing UP.
    const auto last = std::find_if(route.rbegin(), route.rend(), isOutside);
    if (last != route.rend()) {
        cell = *last;
        // The direction leads to the next cell of the route. It must not fall below UP, as it is
        // an index into CELL_OFFSET below.
        if (last != route.rbegin()) dir = std::max(Dir::GetDirect(cell, *(last - 1), true), Dir::UP);
    }
    const Point center = Map->GetCellCenter(cell);
    const Point next =
        Map->GetCellCenter(cell.Xi + Dir::CELL_OFFSET[dir][0], cell.Yi + Dir::CELL_OFFSET[dir][1]);
    // Halfway between the two centres lies the border of the cells. The place is 10 units before
    // it: for an edge at 100, 50 and an inward way of 0.8, 0.6 it is 92, 44.
    const Point edge = center + (next - center) / 2;
    const PointF inward = PointF(next - edge).Normalize();
    constexpr float kBefore = 10;
    return {{ToInt(static_cast<float>(edge.X) - kBefore * inward.X + 0.1f),
             ToInt(static_cast<float>(edge.Y) - kBefore * inward.Y + 0.1f)},
            dir};
}

/// Behind the last one.
TfBuilding::Place TfBuilding::MakeNextPlace(const MapObject* obj, const Point& start, int nodeGroup) {
    const std::vector<Place>& places = queuePositions_[nodeGroup];
    // The group must have queue data; MakeQueuePlace sends those without it to MakeEntryPlace.
    const ChipStructure::QueueData& data = port::Checked(GetQueueData(nodeGroup));
    // The first place lines up behind usage node 0, every later one behind the place made before
    // it.
    const Place last = places.empty() ? GetUsagePosition(nodeGroup, 0) : places.back();
    const PointF lastPos(last.Pos.X, last.Pos.Y);
    const Location lastCell = Map->GetCellLocation(lastPos), startCell = Map->GetCellLocation(PointF(start));
    const int interval = data.Interval < 1 ? Map->Setting.QStriahgt : data.Interval;
    // The direction of the data comes first. If it is -1, the queue goes on in the line of its
    // last two places.
    int dir = data.PriorityDir;
    if (dir == -1 && places.size() >= 2) {
        const Point step = last.Pos - places[places.size() - 2].Pos;
        dir = Map->GetDirect(static_cast<float>(step.X), static_cast<float>(step.Y));
    }

    if (data.Logic == ChipStructure::QueueLogics::Straight) {
        const auto* usage = port::Checked(core_).GetUsageNode(frame_, nodeGroup, 0);
        // With no other hint a straight queue grows away from the way the user of node 0 faces.
        if (dir == -1 && usage) dir = (usage->Dir + 2) % Dir::END;
        if (dir != -1) {
            const auto& step = port::At(Dir::ISOMETRIC_OFFSET, dir);
            const Point next(last.Pos.X + step[0] * interval, last.Pos.Y + step[1] * interval);
            const TfMapChip* chip = Map->GetChipFromLocation(lastCell);
            // A straight step is taken if it stays in the cell or the chip lets people through in
            // that direction. Otherwise the queue bends along a route below. Whoever stands there
            // faces back along the step.
            if (Map->GetCellLocation(PointF(next)) == lastCell || (chip && chip->CheckRoute(dir)))
                return {next, (dir + 2) % Dir::END};
        }
    }

    // Toward the object, as it would come
    const std::vector<Location> route =
        Map->Route->GetRoute(obj, lastCell.Xi, lastCell.Yi, startCell.Xi, startCell.Yi, dir);
    // With no route the first place is where the object is, and later ones share the place of the
    // last.
    if (route.empty()) return places.empty() ? Place{start, last.Dir} : last;
    // Looks at most three cells ahead: a route of eight cells gives its third, one of two its
    // second.
    const Location goal = route[std::min<std::size_t>(route.size(), 3) - 1];
    PointF pos = lastPos;
    // The root of 5 is the length of a step of 2 across and 1 down, so an interval of 4 gives
    // about 8.9 units of way.
    float rest = std::sqrt(5.0f) * static_cast<float>(interval);
    for (const PointF& point : Map->Route->GetObstacleRoute(obj, lastPos.X, lastPos.Y, goal, dir)) {
        const PointF way = point - pos;
        const float length = way.Length();
        // Spends the distance leg by leg. With 8.9 to go and a first leg of 5, the place is 3.9
        // along the second. If the way ends sooner, the place is at its end.
        if (length >= rest) {
            pos += way.Normalize() * rest;
            break;
        }
        pos = point;
        rest -= length;
    }
    // People face the place ahead of them. If no direction comes out, they take that of the last
    // place.
    const int ahead = Map->GetDirect(lastPos.X - pos.X, lastPos.Y - pos.Y);
    return {{ToInt(pos.X + 0.1f), ToInt(pos.Y + 0.1f)}, ahead == -1 ? last.Dir : ahead};
}

// --- People --------------------------------------------------------------------------------------

namespace {

/// Uses the building, waits for it or is on its way; group -1: any.
bool Targets(const MapObject& object, const TfBuilding& building, int group) {
    return object.targetBuild_ == &building && (group == -1 || object.targetNodeGroup_ == group);
}
bool Stays(const MapObject& object, bool onlyArrived) {
    // A queue index of -1 means not waiting in line. Such an object may still be on its way,
    // unless only those who have arrived are wanted.
    return object.targetQueueIndex_ == -1 && (!onlyArrived || object.targetNodeArrived_);
}
bool Expects(const MapObject& object, const TfBuilding& building, int group) {
    // The task is asked only if the object doesn't target the building already.
    return !Targets(object, building, group) && object.task_ && object.task_->SearchQueue(building, group);
}

template <class Test>
std::vector<MapObject*> FindPeople(const TfBuilding& building, Test test) {
    std::vector<MapObject*> found;
    // A building that is off its map, or whose map has no world, has no people; the queries then
    // give empty lists, zero or null.
    if (!building.Map || !building.Map->World) return found;
    for (const Ref<MapObject>& object : building.Map->World->GetObjects<MapObject>()) {
        if (test(*object)) found.push_back(object.Get());
    }
    return found;
}
template <class Test>
std::vector<MapObject*> FindUsers(const TfBuilding& building, int group, Test test) {
    return FindPeople(
        building, [&](const MapObject& object) { return Targets(object, building, group) && test(object); });
}

int Count(const std::vector<MapObject*>& people, const TfBuilding& building, int group, bool seats) {
    int count = 0;
    for (const MapObject* object : people)
        count += seats ? object->GetRequiredSeats(building, group) : 1;
    return count;
}
MapObject* FirstOf(const std::vector<MapObject*>& people) {
    return people.empty() ? nullptr : people.front();
}
/// One more than the greatest of some places, -1 for none.
int NextOf(const std::vector<MapObject*>& people, int MapObject::*place) {
    // -1 comes out only for an empty list: people whose place is -1 already give 0. Places 0, 1
    // and 4 give 5, so gaps are not filled.
    int next = -1;
    for (const MapObject* object : people)
        next = std::max(next, object->*place + 1);
    return next;
}

}  // namespace

int TfBuilding::GetStayNum(int nodeGroup, bool onlyArrived, bool seats) const {
    const auto people =
        FindUsers(*this, nodeGroup, [&](const MapObject& object) { return Stays(object, onlyArrived); });
    return Count(people, *this, nodeGroup, seats);
}

int TfBuilding::GetQueueNum(int nodeGroup, bool includingStay, bool searchTask, bool seats) const {
    const auto people = FindPeople(*this, [&](const MapObject& object) {
        // Both conditions are in one test, so nobody is counted twice.
        return (Targets(object, *this, nodeGroup) && (includingStay || object.targetQueueIndex_ != -1)) ||
               (searchTask && Expects(object, *this, nodeGroup));
    });
    return Count(people, *this, nodeGroup, seats);
}

int TfBuilding::GetQueueArrivedNum(int nodeGroup, bool includingStay, bool searchTask, bool seats) const {
    const auto people = FindPeople(*this, [&](const MapObject& object) {
        // With those who stay included, having arrived at either a node or a place in the queue is
        // enough. Otherwise the object must be waiting in line as well.
        const bool arrived = includingStay ? object.targetNodeArrived_ || object.targetQueueArrived_
                                           : object.targetQueueIndex_ != -1 && object.targetQueueArrived_;
        // People who only have the building among their tasks count here although they haven't
        // arrived.
        return (Targets(object, *this, nodeGroup) && arrived) ||
               (searchTask && Expects(object, *this, nodeGroup));
    });
    return Count(people, *this, nodeGroup, seats);
}

std::vector<MapObject*> TfBuilding::GetQueueObjects(int nodeGroup, bool includingStay) const {
    auto people = FindUsers(*this, nodeGroup, [&](const MapObject& object) {
        return includingStay || object.targetQueueIndex_ != -1;
    });
    // Those who don't wait have index -1 and so come before the queue. People with the same index
    // keep the order of the world.
    std::ranges::stable_sort(people, {}, &MapObject::targetQueueIndex_);
    return people;
}

MapObject* TfBuilding::GetQueueObject(int nodeGroup) const {
    // This gives somebody who stays, if there is one, before the first who waits.
    return FirstOf(GetQueueObjects(nodeGroup, true));
}

MapObject* TfBuilding::GetQueueObject(int nodeGroup, int index) const {
    return FirstOf(FindUsers(*this, nodeGroup,
                             [&](const MapObject& object) { return object.targetQueueIndex_ == index; }));
}

namespace {

std::vector<MapObject*> FindOuterQueue(const TfBuilding& building, int group, int location) {
    return FindUsers(building, group, [&](const MapObject& object) {
        // Both the index in the whole queue and the outer location must fit; GetOuterQueueObject
        // doesn't look at the former.
        return object.targetQueueIndex_ >= 0 && object.targetOuterQueueLocation_ == location;
    });
}

}  // namespace

int TfBuilding::GetOuterQueueNum(int nodeGroup, int outerLocation) const {
    return static_cast<int>(FindOuterQueue(*this, nodeGroup, outerLocation).size());
}

int TfBuilding::GetLastOuterQueueIndex(int nodeGroup, int outerLocation) const {
    return NextOf(FindOuterQueue(*this, nodeGroup, outerLocation), &MapObject::targetOuterQueueIndex_);
}

int TfBuilding::GetLastQueueIndex(int nodeGroup) const {
    // The result is the index after the last one: people at 0 and 1 give 2. It is 0 if everyone is
    // at a node or heading for one, and -1 if nobody is there.
    return NextOf(GetQueueObjects(nodeGroup, true), &MapObject::targetQueueIndex_);
}

MapObject* TfBuilding::GetOuterQueueObject(int nodeGroup, int outerLocation, int index) const {
    return FirstOf(FindUsers(*this, nodeGroup, [&](const MapObject& object) {
        return object.targetOuterQueueLocation_ == outerLocation && object.targetOuterQueueIndex_ == index;
    }));
}

std::vector<MapObject*> TfBuilding::GetStayObjects(int nodeGroup, bool onlyArrived) const {
    return FindUsers(*this, nodeGroup, [&](const MapObject& object) {
        // Unlike GetStayNum, this leaves out people who have no node yet.
        return Stays(object, onlyArrived) && object.targetNodeId_ != -1;
    });
}

MapObject* TfBuilding::GetStayObject(int nodeGroup, bool onlyArrived) const {
    return FirstOf(GetStayObjects(nodeGroup, onlyArrived));
}

MapObject* TfBuilding::GetStayObject(int nodeGroup, int nodeId, bool onlyArrived) const {
    return FirstOf(FindUsers(*this, nodeGroup, [&](const MapObject& object) {
        return Stays(object, onlyArrived) && object.targetNodeId_ == nodeId;
    }));
}

int TfBuilding::PickFreeNode(int nodeGroup) const {
    std::vector<int> free;
    for (int id = 0; id < GetUsageNodeNum(nodeGroup); ++id) {
        // A node also counts as taken while its user is still on the way. With 1 taken out of
        // four, the choice is among 0, 2 and 3.
        if (!GetStayObject(nodeGroup, id, false)) free.push_back(id);
    }
    // When no node is free the answer is 0, so it can't tell a full building from a free first
    // node.
    return free.empty() ? 0 : port::At(free, TfUtil::Random(static_cast<int>(free.size())));
}

void TfBuilding::ClearQueue() {
    // Covers every group and also those who stay. The list is a copy of pointers, so changing the
    // targets of the people doesn't disturb the loop.
    for (MapObject* object : GetQueueObjects(-1, true)) {
        if (object->task_) object->task_->Clear();
        object->ClearQueue();
    }
}

}  // namespace tarvex::framework

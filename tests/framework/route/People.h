/*
 * Provides the world, the map and the people that the route tests share. A test calls Open with
 * its rows, adds people by cell, gives them tasks and moves the world on with Frames or Walk,
 * which updates everyone in it. Person runs its tasks in each update and collects hook arguments,
 * while DoorMap collects the frame numbers of doors that are passed. The models and letters have
 * to be set up before Open, because it writes the files and loads the map from them.
 */
#pragma once

#include "framework/route/MapObject.h"
#include "framework/world/WorldComponent.h"
#include "tests/support/MapFixture.h"

#include <string>

namespace tarvex::framework {

/// Does its tasks and notes what happens to it.
struct Person : MapObject {
    explicit Person(TfMap* map = nullptr) : MapObject(map) {}

    Text ClassName() const override { return u"Person"; }
    using MapObject::DeserializeLocal;
    using MapObject::SerializeLocal;

    std::vector<int> hooks;
    int seats = 1;

    // The same number for each building and group, so a test can ask for more places than there
    // are.
    int GetRequiredSeats(const TfBuilding& /*build*/, int /*nodeGroup*/) const override { return seats; }

  protected:
    void OnUpdate() override { task_->Update(); }
    void OnPassageHook(const std::vector<int>& args) override {
        hooks.insert(hooks.end(), args.begin(), args.end());
    }
};

/// People in a world with a map.
class PeopleTest : public MapTest {
  protected:
    struct World : WorldComponent {
        World() : WorldComponent(u"world") {}
        using WorldComponent::OnUpdate;
    };
    struct DoorMap : TestMap {
        std::vector<int> doorFrames;
        void OnDoorEnter(MapObject& /*obj*/, std::int64_t /*doorId*/, TfBuilding* /*build*/,
                         const Text& /*arg*/, const PointF& /*p1*/, const PointF& /*p2*/,
                         int frame) override {
            // Neither the door nor the person is kept, so tests with several of them see one mixed
            // list.
            doorFrames.push_back(frame);
        }
    };

    void Open(const std::vector<std::string_view>& rows) {
        WriteFiles();
        WriteMap("test", rows);
        map_ = world_->Add(Make<DoorMap>());
        map_->Load(name_, u"test");
    }
    PointF Center(int xi, int yi) const { return PointF(map_->GetCellCenter(xi, yi)); }
    template <class T = Person>
    Ref<T> AddPerson(int xi, int yi) {
        // Needs an opened map, both for the person and for finding the centre of the cell.
        const auto person = world_->Add(Make<T>(map_.Get()));
        person->Position = Center(xi, yi);
        return person;
    }
    void Frames(int count) {
        while (count-- > 0)
            world_->OnUpdate();
    }
    /// Until it has nothing more to do. Returns the cells that it came through.
    std::vector<Location> Walk(const Person& person, int most = 2000) {
        std::vector<Location> cells{person.GetLocation()};
        while (!person.task_->Empty() && most-- > 0) {
            Frames(1);
            if (const Location cell = person.GetLocation(); cell != cells.back()) cells.push_back(cell);
        }
        EXPECT_TRUE(person.task_->Empty()) << "still busy";
        return cells;
    }

    const Ref<World> world_ = Make<World>();
    Ref<DoorMap> map_;
};

}  // namespace tarvex::framework

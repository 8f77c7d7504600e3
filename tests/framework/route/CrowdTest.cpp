/*
 * Runs a small supermarket with 250 customers for 5400 frames while shelves and pillars come and
 * go, and checks that nobody gets stuck. Each customer asks for something new to do through onIdle
 * as soon as its tasks are done, and GoOn answers with the next of three stops. Rebuild changes
 * the map between frames, so routes and queues lose their targets while people are on their way.
 * The test then looks at the longest time that a single step took, at the steps of each customer
 * and at the use of the doors.
 */
#include "framework/widgets/TfUtil.h"
#include "tests/framework/route/People.h"

#include <algorithm>

namespace tarvex::framework {
namespace {

/// Goes shopping for ever: to a shelf, to a register, out to the street and in again.
struct Customer : Person {
    using Person::Person;

    std::function<void(Customer&)> onIdle;
    int steps = 0;
    int frames = 0;  // since the last step began

  protected:
    void OnUpdate() override {
        ++frames;
        // The new tasks are added before Person::OnUpdate runs them, so no frame is lost between
        // two steps. If onIdle adds nothing, the next frame counts as another step and asks again.
        if (task_->Empty()) {
            frames = 0;
            ++steps;
            onIdle(*this);
        }
        Person::OnUpdate();
    }
};

class Crowd : public PeopleTest {
  protected:
    Crowd() {
        using Type = ChipStructure::NodeType;
        // A shelf fills the back of its cells; people stand before it.
        shelf_ = AddHouse({2, 1}).Id();
        auto& shelf = Structure(shelf_).frames[0];
        // Two cells of 3 by 3 parts each; the six parts of row 0 are the back.
        shelf.obstacle = Grid<bool>(6, 3);
        std::fill_n(shelf.obstacle[0], 6, true);
        shelf.nodes = {{Type::Usage, 0, 0, {21, 21}, Dir::UP}, {Type::Usage, 0, 1, {-11, 5}, Dir::UP}};
        shelf.queues = {{}};
        register_ = AddHouse().Id();
        auto& till = Structure(register_).frames[0];
        till.nodes = {{Type::Usage, 0, 0, {32, 16}, Dir::UP}, {Type::Queue, 0, 0, {16, 24}, Dir::RIGHT}};
        till.queues = {{}};
        pillar_ = AddModel({1, 1}, RouteType::Stop).Id();
        Folder().Core(pillar_)->SetFlag(ModelCore::Flags::Building, true);
        legend_['s'] = {{shelf_, 0}, {ground_, 0}};
        legend_['r'] = {{register_, 0}, {ground_, 0}};
    }

    /// Where the fewest people are.
    TfBuilding* Pick(int modelId) const {
        std::vector<std::pair<int, TfBuilding*>> found;
        for (const Ref<TfBuilding>& building : map_->AllBuildings()) {
            if (building->ModelId() == modelId)
                found.emplace_back(building->GetQueueNum(0, true) * 10 + TfUtil::Random(10), building.Get());
        }
        return found.empty() ? nullptr
                             : std::ranges::min(found, {}, &std::pair<int, TfBuilding*>::first).second;
    }

    void GoOn(Customer& customer) const {
        // Gives up the place of the last stop first; otherwise others would go on waiting behind
        // someone who has left.
        customer.ClearQueue();
        // steps is already 1 at the first call, so the round is shelf, register, street.
        const int stop = customer.steps % 3;
        if (stop == 0) {
            const Point street = map_->GetCellCenter(TfUtil::Random(map_->Width()), map_->Height() - 1);
            customer.task_->AddRoute(street, false);
        } else if (const TfBuilding* target = Pick(stop == 1 ? shelf_ : register_)) {
            customer.task_->AddQueue(target, 0, -1);
            customer.task_->AddWait(10);
        }
    }

    /// Something new on a free place, or something old goes, whoever stands there.
    void Rebuild() const {
        // On the map of 24 by 17 cells this gives xi from 2 to 22 and yi from 1 to 12. A shelf
        // also covers the cell to the left, so xi - 1 has to stay inside the outer wall. The
        // doorways in row 14 and the street below are never touched.
        const int xi = 2 + TfUtil::Random(map_->Width() - 3), yi = 1 + TfUtil::Random(map_->Height() - 5);
        const auto isFree = [&](int x) { return map_->GetMapchip(x, yi)->ModelId() == ground_; };
        const TfBuilding* old = map_->GetMapchip(xi, yi)->GetBuilding();
        // Registers stay, so there is always one to go to. Two of three new things are shelves.
        if (old && old->ModelId() != register_)
            map_->Destruct(*map_->GetMapchip(xi, yi));
        else if (isFree(xi) && isFree(xi - 1))
            map_->Build(TfUtil::Random(3) ? shelf_ : pillar_, xi, yi, true);
    }

    int shelf_, register_, pillar_;
};

TEST_F(Crowd, NeverStandsStillForEver) {
    // A fixed seed makes the choices the same in each run, so a failure can be repeated.
    TfUtil::SetRandomSeed(1);
    Open({"########################",  //
          "#......#...............#",  //
          "#..ss.......ss..ss..ss.#",  //
          "#......#...............#",  //
          "#..ss..#....ss..ss..ss.#",  //
          "#......#...............#",  //
          "####.###...............#",  //
          "#...........ss..ss..ss.#",  //
          "#..ss..ss..............#",  //
          "#...........ss..ss..ss.#",  //
          "#......................#",  //
          "#.r.r.r.r.r.r.r.r.r.r..#",  //
          "#......................#",  //
          "#......................#",  //
          "###..######..######..###",  //
          "........................",  //
          "........................"});
    // The gaps in row 14 are two cells wide and begin at 3, 11 and 19; each door reaches (16, 8)
    // past the centres of both cells.
    for (const int xi : {3, 11, 19})
        map_->AddDoor(nullptr, Center(xi, 14) - PointF(16, 8), Center(xi + 1, 14) + PointF(16, 8), 10, u"");
    std::vector<Ref<Customer>> people;
    for (int i = 0; i < 250; ++i) {
        people.push_back(AddPerson<Customer>(i % map_->Width(), map_->Height() - 1));
        people.back()->onIdle = [this](Customer& self) { GoOn(self); };
    }

    constexpr int kMinute = 60 * 30;
    int longest = 0;
    for (int frame = 0; frame < 3 * kMinute; ++frame) {
        if (frame % 20 == 0) Rebuild();
        Frames(1);
        for (const auto& person : people)
            longest = std::max(longest, person->frames);
    }
    // No step may last 1800 frames, and the sixth has to begin within 5400, which means that five
    // were finished.
    EXPECT_LT(longest, kMinute);
    for (const auto& person : people)
        EXPECT_GE(person->steps, 6);
    EXPECT_GT(map_->doorFrames.size(), people.size());
}

}  // namespace
}  // namespace tarvex::framework

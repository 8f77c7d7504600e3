/*
 * Checks buildings while they live on a map: timed work and its completion, the cells around them,
 * the task queues of their objects, and extensions bound to a model. The fixture makes a house of
 * two cells by one with two objects and puts it on ground as 'H'. The tests drive time by hand,
 * with Update for one building or OnUpdate for the whole map. Completion hooks may start new work
 * or remove buildings in the middle of such an update, and several checks depend on the order in
 * which that happens.
 */
#include "framework/map/TfBuilding.h"

#include "base/port/time/TimeUtil.h"
#include "tests/support/MapFixture.h"

namespace tarvex::framework {
namespace {

using Task = ChipObject::Task;

struct Fountain : TfBuildingExtension {
    // Static, so that a test can fill it in once the id of the house is known, before the type is
    // registered.
    static inline Definition definition;
    int water = 0;

    Definition GetDefinition() const override { return definition; }
    void Update() override { ++water; }
    void Serialize(OutputStream& stream) const override { stream.WriteNumber(water); }
    void Deserialize(InputStream& stream) override { water = stream.ReadNumber<int>(); }
};

class TfBuildingTest : public MapTest {
  protected:
    // The structure is changed before any test calls Load, which is why the buildings on the map
    // already have both objects.
    TfBuildingTest() {
        house_ = AddHouse({2, 1}).Id();
        auto& objects = Structure(house_).frames[0].objects;
        objects.resize(2);
        objects[0].Seb = 5;
        objects[0].Frame = 4;
        objects[1].Show = false;
        legend_['H'] = {{house_, 0}, {ground_, 0}};
    }

    int house_;
};

TEST_F(TfBuildingTest, Works) {
    const auto map = Load({"....", "..H.", "...."});
    TestBuilding& house = *map->Buildings()[0];
    const int open = TfBuilding::RegistWork(true, false), closed = TfBuilding::RegistWork(false, true);
    EXPECT_EQ(closed, open + 1);

    house.StartWorking(open, 2, false);
    house.Update();
    EXPECT_EQ(house.WorkingTime, 1);
    // The hook starts new work from within the completion. The mode is still the new one
    // afterwards, so finishing the old work must not reset what the hook has set.
    house.onComplete = [&] { house.StartWorking(closed, 100, true); };
    house.Update();
    EXPECT_EQ(house.completed, open);
    EXPECT_EQ(house.WorkingMode, closed);
    house.onComplete = nullptr;
    house.CancelWorking();
    // Cancelling ordinary work only ends it; cancelling construction, in contrast, disposes of the
    // building.
    EXPECT_FALSE(house.IsWorking() || house.IsDisposed);
    EXPECT_THROW(house.StartWorking(55, 1, false), port::ArgumentException);

    // One that removes itself doesn't keep the next from its turn.
    map->Build(house_, 2, 2, true);
    map->Build(house_, 3, 0, true);
    TestBuilding &first = *map->Buildings()[0], &last = *map->Buildings()[2];
    first.StartWorking(open, 0, false);
    first.onComplete = [&] { map->Destruct(*first.Mapchip()); };
    // Set to 0 just before the update, so that 1 proves exactly one turn, neither skipped nor
    // doubled.
    last.Counter = 0;
    map->OnUpdate();
    EXPECT_EQ(map->Buildings().Size(), 2);
    EXPECT_EQ(last.Counter, 1);

    // Nor does one that removes two before it.
    map->Build(house_, 2, 1, true);
    map->Build(house_, 1, 0, true);
    TestBuilding &third = *map->Buildings()[2], &fourth = *map->Buildings()[3];
    third.StartWorking(open, 0, false);
    // Destruct shortens Buildings() at once, hence index 0 twice. The list shrinks from four to
    // two in mid-update, and the fourth building moves from index 3 to 1 before its turn comes.
    third.onComplete = [&] {
        for (int i = 0; i < 2; ++i)
            map->Destruct(*map->Buildings()[0]->Mapchip());
    };
    fourth.Counter = 0;
    map->OnUpdate();
    EXPECT_EQ(map->Buildings().Size(), 2);
    EXPECT_EQ(fourth.Counter, 1);
}

TEST_F(TfBuildingTest, KnowsItsSurroundings) {
    const auto map = Load({".......", "..H.H..", ".......", "......."});
    const TestBuilding& house = *map->Buildings()[0];
    EXPECT_EQ(house.GetCenter(),
              (map->GetMapchip(1, 1)->GetCenter() + map->GetMapchip(2, 1)->GetCenter()) / 2);
    const std::vector<int> around = house.GetAroundChips(2);
    // The counts are indexed by model id. The neighbour covers two cells but counts once, and the
    // house doesn't count itself.
    EXPECT_EQ(around[static_cast<std::size_t>(house_)], 1);
    EXPECT_GT(around[static_cast<std::size_t>(ground_)], 5);

    std::vector<std::string> places;
    for (const auto& place : house.OuterQueueLocations())
        places.push_back(Concat(place.Cell.Xi, u",", place.Cell.Yi, u":", place.Dir).ToUtf8());
    // The places touch the sides and leave out the corners. Cell 3,1 is listed although the other
    // house covers it.
    EXPECT_THAT(places, testing::ElementsAre("1,0:2", "2,0:2", "0,1:1", "3,1:3", "1,2:0", "2,2:0"));
}

TEST_F(TfBuildingTest, HasObjectsWithTasks) {
    const auto map = Load({"....", "..H."});
    TestBuilding& house = *map->Buildings()[0];
    ASSERT_EQ(house.Objects.size(), 2);
    ChipObject &object = house.Objects[0], &other = house.Objects[1];
    EXPECT_EQ(object.InitialSeb(), 5);

    // Tasks without a duration run together in the first update, up to the Wait. That update
    // counts as the first of the three, so the object disappears in the fourth.
    for (Task task : {Task::SetSeb(0), Task::SetFrame(2), Task::SetParameter(u"k", 7), Task::Wait(3),
                      Task::SetShow(false)})
        object.AddTask(std::move(task));
    house.Update();
    EXPECT_EQ(object.Seb, 0);
    EXPECT_EQ(object.Frame, 2);
    EXPECT_EQ(house.GetParameter(u"k", 0), 7);
    house.Update();
    house.Update();
    EXPECT_TRUE(object.Show);
    house.Update();
    EXPECT_FALSE(object.Show);

    object.AddTask(Task::SetObjectAlpha(1, 0, 10));
    object.AddTask(Task::SetObjectOffset(1, 1, 2, 3));
    object.AddTask(Task::SetObjectShow(9, true));  // there is none
    std::vector<int> alphas;
    // A fade over 10 steps needs 11 updates, as the first still shows the full value: 255, then
    // 255 * 9 / 10 = 229 rounded down, then 204, until 0.
    for (int i = 0; i < 11; ++i) {
        house.Update();
        alphas.push_back(other.Alpha);
    }
    EXPECT_EQ(std::vector(alphas.begin(), alphas.begin() + 4), (std::vector{255, 229, 204, 178}));
    EXPECT_EQ(alphas.back(), 0);
    EXPECT_EQ(other.Offset, Point(1, 2, 3));
    // Frame returns to 4 and not to 1, so the SetFrame queued behind the reset doesn't run in this
    // update. The reset also reaches the other object and the parameters of the building.
    object.AddTask(Task::ResetAll());
    object.AddTask(Task::SetFrame(1));
    house.Update();
    EXPECT_EQ(object.Frame, 4);
    EXPECT_EQ(other.Alpha, 255);
    EXPECT_EQ(house.GetParameter(u"k", 0), 0);

    object.Seb = 0;
    object.Play = true;  // frames 4 to 19 of the sheet
    EXPECT_EQ(object.PlayFrame(), 4);
    // An end before the first frame doesn't lead below it: the answer stays 4.
    object.PlayEnd = 1;
    EXPECT_EQ(object.PlayFrame(), 4);
}

TEST_F(TfBuildingTest, HasAnExtensionOfItsModel) {
    // The definition has to be complete before Regist and MakeAll, and both come before Load makes
    // the house.
    Fountain::definition = {name_, {house_, 99}};
    TfBuildingExtension::Regist<Fountain>();
    ModelCore::MakeAll();
    const auto map = Load({"....", "..H."});
    TestBuilding& house = *map->Buildings()[0];
    map->OnUpdate();
    ASSERT_TRUE(house.GetExtension<Fountain>());
    EXPECT_EQ(house.GetExtension<Fountain>()->water, 1);
    OutputStream out;
    house.Serialize(out);
    // Setting the same model and frame reports no change and keeps the extension. A new frame
    // counts as a change and brings a fresh one, with water back at 0.
    EXPECT_FALSE(house.SetModelId(house_, 0));
    EXPECT_TRUE(house.SetModelId(house_, 1));
    EXPECT_EQ(house.GetExtension<Fountain>()->water, 0);
    InputStream in(out.View());
    house.Deserialize(in);
    EXPECT_EQ(house.GetExtension<Fountain>()->water, 1);
    // The factories are static and would give later tests a Fountain too.
    TfBuildingExtension::Factories().clear();
}

}  // namespace
}  // namespace tarvex::framework

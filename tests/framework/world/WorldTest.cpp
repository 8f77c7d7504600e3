/*
 * Runs a world on the test stage and checks its rules for objects: order of steps, removal,
 * numbers, borders, saving, balloons, effects and queued moves. Many tests use things that write a
 * note for what happens to them, their name followed by c for control, u for update, r for drawing
 * or x for removal. The string of one frame thus shows both what ran and in which order. The last
 * test needs no world and sorts a render list alone.
 */
#include "framework/world/BalloonObject.h"
#include "framework/world/Effect.h"
#include "framework/world/WorldClasses.h"
#include "framework/world/WorldTaskController.h"
#include "framework/world/ZRender.h"
#include "tests/framework/world/Stage.h"
#include "tools/pack/SebWriter.h"

#include <gmock/gmock.h>

namespace tarvex::framework {
namespace {

using testing::ElementsAre;

class World : public Stage {
  protected:
    World() { form_->AddComponent(world_); }

    Ref<Thing> AddThing(const char* name, int flags = WorldObject::Flags::All) {
        return world_->Add(Make<Thing>(name, &notes_, flags));
    }
    std::string RunFrame() {
        // Notes from before the frame are dropped, so the string holds this frame alone.
        notes_.clear();
        app_.Frame();
        return notes_;
    }

    std::string notes_;
    const Ref<WorldComponent> world_ = Make<WorldComponent>(u"world");
};

TEST_F(World, RunsEachObjectOnceAStepHoweverTheyComeAndGo) {
    Frames(1);
    const auto a = AddThing("a"), b = AddThing("b");
    EXPECT_EQ(RunFrame(), "ac bc au bu ar br ");

    Ref<Thing> c, d;
    // The callback stays set in later frames, so the check on c keeps it from adding another thing
    // each time.
    a->onControl = [&] {
        if (!c) c = AddThing("c");
    };
    a->onUpdate = [&] {
        if (!d) d = AddThing("d");
    };
    // c comes during the control pass and d during the update pass, and both miss the pass that is
    // running. c joins the updates that follow; a second round then gives c and d their control
    // and d its update. In the end each has one of both.
    EXPECT_EQ(RunFrame(), "ac bc au bu cu cc dc du ar br cr dr ");

    // Destroy removes at once, so cx stands before d's update. Dispose only marks: b gets no
    // update any more, and its bx follows when the updates are over.
    a->onUpdate = [&] {
        c->Destroy();
        b->Dispose();
    };
    EXPECT_EQ(RunFrame(), "ac bc cc dc au cx du bx ar dr ");
    EXPECT_TRUE(b->IsDisposed());
    EXPECT_EQ(b->World, nullptr);

    a->onUpdate = nullptr;
    // Here a removes itself in the middle of its own drawing. The references held by the test keep
    // both things alive, and d, removed before its turn, is not drawn.
    a->onRender = [&] {
        a->Destroy();
        d->Destroy();
    };
    EXPECT_EQ(RunFrame(), "ac dc au du ar ax dx ");
    EXPECT_TRUE(world_->Objects().empty());
}

TEST_F(World, LetsARemovedObjectBeAskedAndDestroyedAgain) {
    const auto thing = AddThing("a");
    thing->Destroy();
    EXPECT_NO_THROW(thing->Destroy());
    EXPECT_NO_THROW(thing->GetScreenPosition());
    // The second Destroy writes no further note: removal is told once.
    EXPECT_EQ(notes_, "ax ");
}

TEST_F(World, StandsStillWhilePausedButIsDrawn) {
    Frames(1);
    AddThing("a");
    // With the update flag alone b is not drawn, so a paused frame holds nothing but ar.
    const auto b = AddThing("b", WorldObject::Flags::Update);
    world_->IsPlaying = false;
    EXPECT_EQ(RunFrame(), "ar ");
    b->Dispose();
    EXPECT_EQ(world_->GetObject(b->Id), nullptr);
    // The disposed b can no longer be found by number, yet it stays in the list until a step runs.
    // While the world is paused none does, and bx comes with the first frame after it.
    EXPECT_EQ(world_->Objects().size(), 2U);
    world_->IsPlaying = true;
    EXPECT_EQ(RunFrame(), "ac au bx ar ");
}

TEST_F(World, DrawsWhatIsNearerLater) {
    Frames(1);
    const auto a = AddThing("a"), b = AddThing("b"), c = AddThing("c");
    // Fractions count: c at 10.2 is drawn before a at 10.9, although a was added earlier.
    a->Position.Y = 10.9f;
    b->Position.Y = 30;
    c->Position.Y = 10.2f;
    EXPECT_EQ(RunFrame(), "ac bc cc au bu cu cr ar br ");
    // All three now stand at 30. Equal depths keep the order of the frame before, c, a, b, and not
    // the order in which they were added.
    a->Position.Y = c->Position.Y = 30;
    EXPECT_EQ(RunFrame(), "ac bc cc au bu cu cr ar br ");
}

TEST_F(World, FindsObjectsByNumberAndClass) {
    const auto first = world_->Add(Make<Ground>());
    const auto a = AddThing("a");
    EXPECT_EQ(first->Id, 0);
    EXPECT_EQ(a->Id, 1);
    const auto given = Make<Thing>();
    given->Id = 7;
    world_->Add(given);
    const auto next = AddThing("next");
    EXPECT_EQ(next->Id, 2);  // a number that was brought along doesn't count
    EXPECT_EQ(world_->GetObject(7), given);
    // The number exists but belongs to a Thing, and asking for another class gives null.
    EXPECT_EQ(world_->GetObject<Ground>(7), nullptr);

    const auto things = world_->GetObjects<Thing>();
    EXPECT_THAT(things, ElementsAre(a, given, next));
    const auto second = world_->Add(Make<Ground>());  // none of them
    EXPECT_EQ(world_->GetObjects<Thing>(), things);
    given->Dispose();
    // A disposed object leaves the answer at once, without a frame in between.
    EXPECT_THAT(world_->GetObjects<Thing>(), ElementsAre(a, next));
    const auto last = AddThing("last");
    EXPECT_THAT(world_->GetObjects<Thing>(), ElementsAre(a, next, last));
    // The list handed out earlier still has its three entries, whatever was added or disposed
    // since.
    EXPECT_EQ(things.size(), 3U);

    // The seen map counts.
    first->SetVisible(false);
    EXPECT_EQ(world_->GetMap(), second.Get());
    EXPECT_FLOAT_EQ(world_->DepthMethod(3, 4), 7);
}

TEST_F(World, MovesObjectsInsideItsBorder) {
    constexpr float kOpen = WorldComponent::kOpen;
    // Each case is one step: x plus speed, then held between left and right. So 90 + 20 = 110 is
    // brought back to 100, and -3 - 1 = -4 to 0.
    const struct {
        const char* name;
        float x, speed, left, right, moved;
    } kCases[] = {
        {"freely", 5, -10, kOpen, kOpen, -5},
        {"to the left side", 5, -10, 0, kOpen, 0},
        {"to the right side", 90, 20, 0, 100, 100},
        {"back inside", -3, -1, 0, kOpen, 0},
        {"not at all", 5, 0, 0, 100, 5},
    };
    for (const auto& test : kCases) {
        SCOPED_TRACE(test.name);
        world_->SetBorder(WorldComponent::Border::Left, test.left);
        world_->SetBorder(WorldComponent::Border::Right, test.right);
        const auto thing = AddThing("a");
        thing->Position = {test.x, 0};
        thing->Speed = {test.speed, 0, 5};
        thing->Update();
        EXPECT_FLOAT_EQ(thing->Position.X, test.moved);
        // The third part of the speed is 5 in each case, and H still stays at 0.
        EXPECT_FLOAT_EQ(thing->Position.H, 0);
        // The distance is that really covered, not the speed: from 90 to 100 it is 10 and not 20.
        EXPECT_FLOAT_EQ(thing->MoveDistance, std::abs(test.moved - test.x));
    }
    world_->SetBorder(WorldComponent::Border::Left, 0);
    const auto wide = AddThing("wide");
    wide->AddBoundingCylinder({5, 0}, 10, 20);
    wide->AddBoundingLine({0, 0}, {30, 40});
    wide->UpdateBoundings();
    // The cylinder reaches from -5 to 15 across and from -10 to 10 down, the line to (30, 40).
    // Together they go from (-5, -10) to (30, 40), which is 35 wide and 50 high.
    EXPECT_EQ(wide->BoundingRect(), RectF(-5, -10, 35, 50));
    wide->Position = {8, 0};
    wide->Speed = {-10, 0};
    wide->Update();
    // The border holds the bounding's edge and not the position: 8 - 10 = -2 would put the left
    // edge at -7, so X stops at 5, where that edge is at 0.
    EXPECT_FLOAT_EQ(wide->Position.X, 5);
}

TEST_F(World, IsLoadedAsItWasSaved) {
    // Being static, this runs once in a process, even if the test is repeated. Loading needs the
    // classes by name to make the objects again.
    static const bool registered = [] {
        WorldClasses().Add(port::ClassInfo<WorldObject>::Of<Thing>(u"Thing"));
        WorldClasses().Add(port::ClassInfo<WorldObject>::Of<Ground>(u"Ground"));
        return true;
    }();
    ASSERT_TRUE(registered);
    const auto map = world_->Add(Make<Ground>());
    const auto a = AddThing("a"), gone = AddThing("gone");
    AddThing("unsaved", WorldObject::Flags::Update);
    a->Position = {1, 2, 3};
    a->AddBoundingCylinder({0, 0}, 4, 5);
    a->AddBoundingLine({0, 0}, {1, 1});
    gone->Dispose();
    world_->SetBorder(WorldComponent::Border::Right, 900);
    world_->SetCursor(Point(70, 80));
    world_->Camera.SetZoom(150);

    ByteArrayOutputStream out;
    world_->Serialize(out);
    const auto loaded = Make<WorldComponent>(u"loaded");
    InputStream in(out.View());
    loaded->Deserialize(in);
    EXPECT_EQ(in.Available(), 0);
    // The map and a are left. The disposed thing and the one with the update flag alone are not in
    // the record.
    ASSERT_EQ(loaded->Objects().size(), 2U);
    EXPECT_TRUE(loaded->GetObject<Ground>(map->Id));
    const auto copy = loaded->GetObject<Thing>(a->Id);
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->Position, a->Position);
    EXPECT_EQ(copy->Boundings().size(), 2U);
    EXPECT_EQ(loaded->Cursor(), world_->Cursor());
    EXPECT_FLOAT_EQ(loaded->GetBorder().right, 900);
    // A side that was never set is NaN, the one value that differs from itself, so this inequality
    // holds only if the open side came back as open.
    EXPECT_NE(loaded->GetBorder().left, loaded->GetBorder().left);
    EXPECT_EQ(loaded->Camera.Zoom(), 150);
    // The counter is saved as well: a new object gets a number above that of the disposed one,
    // which is not given out again.
    EXPECT_GT(loaded->Add(Make<Thing>())->Id, gone->Id);

    // A damaged record is an error and never more than that.
    for (std::size_t size = 0; size < out.View().size(); size += 7) {
        InputStream cut(out.View().first(size));
        EXPECT_THROW(Make<WorldComponent>(u"cut")->Deserialize(cut), std::exception) << size;
    }
}

TEST_F(World, KeepsTheMoreImportantBalloon) {
    // The last number ranks the balloons. While the one with 5 is shown, plain text and the one
    // with 4 are refused; another with 5 replaces it.
    const int low = TfFukidashi::Regist(u"はい", Balloon::Red, BalloonStyles::Up, 4);
    const int high = TfFukidashi::Regist(u"いいえ", Balloon::Red, BalloonStyles::Up, 5);
    const auto thing = AddThing("a");
    thing->Position = {50, 60};
    EXPECT_TRUE(thing->SetFukidashi(high, 20));
    const Ref<BalloonObject> shown = thing->FukidashiObject();
    EXPECT_EQ(shown->Position, PointF(50, 60));
    EXPECT_FALSE(thing->SetFukidashi(u"こんにちは", 20));
    EXPECT_FALSE(thing->SetFukidashi(low, 20));
    EXPECT_EQ(thing->FukidashiObject(), shown);
    EXPECT_TRUE(thing->SetFukidashi(Point(1, 2), high, 20));
    EXPECT_TRUE(shown->IsDisposed());
    // The point is added to the thing's position: 50 + 1 and 60 + 2.
    EXPECT_EQ(thing->FukidashiObject()->Position, PointF(51, 62));
    thing->SetVisible(false);
    EXPECT_EQ(thing->FukidashiObject(), nullptr);
    // This thing was never added to a world, so there is nowhere to show a balloon.
    EXPECT_FALSE(Make<Thing>()->SetFukidashi(u"nowhere", 20));
}

TEST_F(World, TakesBalloonsAwayWhenTheyHaveBeenSeen) {
    Frames(1);
    const auto thing = AddThing("a");
    thing->SetFukidashi(u"!", 3, 2);
    const Ref<BalloonObject> balloon = thing->FukidashiObject();
    int frames = 0;
    // The limit of 20 ends the loop if the balloon never goes, and the count below then fails.
    for (; !balloon->IsDisposed() && frames < 20; frames++)
        app_.Frame();
    EXPECT_EQ(frames, 4);  // unseen in the first
}

TEST_F(World, PlaysEffectsOnce) {
    Frames(1);
    const auto map = world_->Add(Make<Ground>());
    const auto seb =
        Make<Seb>(ByteView(WriteSeb(4, {{{.FrameNo = 0, .TexId = Sprite::TEXID_FRECT, .W = 5, .H = 5}}})));
    const auto thing = AddThing("a");
    thing->Position = {10, 20};
    const auto effect = Effect::Make(map, {1, 2}, seb, 1, 2);
    effect->SetTracking(thing, {0, -5});
    EXPECT_FLOAT_EQ(effect->GetDepth(), 26);
    // The thing moves after tracking was set. The effect must end at (30, 20 - 5), which shows
    // that it follows and did not just take the first place.
    thing->Position = {30, 20};
    int frames = 0;
    for (; !effect->IsDisposed() && frames < 20; frames++)
        app_.Frame();
    EXPECT_EQ(frames, 9);  // one of waiting, then two for each picture
    EXPECT_EQ(effect->Position, PointF(30, 15));
}

TEST_F(World, SharesTheWayOfAStepAmongMoves) {
    struct Walker : Thing {
        float GetMoveSpeed() const override { return 4; }
    };
    const auto walker = world_->Add(Make<Walker>());
    WorldTaskController tasks(*walker);
    tasks.AddMove(3, 0);
    tasks.AddMove(3, 50);
    tasks.AddWait(0);
    // The speed is emptied first, so Update adds no way of its own and the positions below come
    // from the controller.
    const auto step = [&] {
        walker->Speed = {};
        walker->Update();
        tasks.Update();
    };
    step();
    // A step has a way of 4. The first move uses 3 of it, and the 1 left over goes into the second
    // move at once; the next step gives that move its full 4, from 1 to 5.
    EXPECT_EQ(walker->Position, PointF(3, 1));
    step();
    EXPECT_EQ(walker->Position, PointF(3, 5));

    // Clear drops the unfinished second move. After the removal the queue must not go on, so no
    // balloon appears.
    tasks.Clear();
    tasks.AddRemove();
    tasks.AddFukidashi(u"too late", 10);
    step();
    EXPECT_TRUE(walker->IsDisposed());
    EXPECT_EQ(walker->FukidashiObject(), nullptr);
}

TEST(RenderList, KeepsEqualDepthsInTheirOrder) {
    ZRender list;
    // The largest int and a negative depth stand in one list because comparing by subtraction
    // would overflow there. Numbers 1 and 4 share the depth 5 and must keep their order.
    for (const auto& [id, depth] : {std::pair(1, 5), {2, std::numeric_limits<int>::max()}, {3, -1}, {4, 5}})
        list.Draw({.Id = id, .Depth = depth});
    list.Zsort();
    std::vector<int> ids;
    std::ranges::transform(list.Objects(), std::back_inserter(ids), &ZObject::Id);
    EXPECT_THAT(ids, ElementsAre(3, 1, 4, 2));
}

}  // namespace
}  // namespace tarvex::framework

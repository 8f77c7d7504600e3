/*
 * Simulates a slanted road on which a clerk collects litter until an obstacle knocks him out, and
 * draws it. Update runs one frame in a fixed order: set the velocities, move, collide, remove the
 * dead, animate, spawn, count the distance. The objects share one list whose first entry has to
 * stay the trainer, and whose addresses stay valid while objects are added. The front of the clerk
 * queue is the one running; being pushed out takes him off, and once the queue is empty further
 * updates do nothing.
 */
#include "game/screens/hire/CleaningWorld.h"

#include "base/graphics/Balloon.h"
#include "base/graphics/Graphics.h"
#include "base/resources/Seb.h"
#include "base/types/FastMath.h"
#include "game/data/SoundDefine.h"
#include "game/player/AppData.h"
#include "game/resid/Res.h"
#include "game/shell/Util.h"
#include "game/store/AppDraw.h"
#include "resid/bg.h"
#include "resid/body.h"
#include "resid/chip.h"
#include "resid/effect.h"

namespace game {
namespace cleaning {

// Moving by kAlong leaves IsometricToTopViewX unchanged and lowers IsometricToTopViewY by 2;
// kAcross raises the first by 2 and leaves the second alone. So the two motions can be added
// without disturbing each other.
constexpr CleaningWorld::Vector kAlong{2, -1}, kAcross{2, 1}, kFeet{0, -5};
constexpr float kToUnit = 0.4472136f;  // makes those two of length 1
constexpr float Accel = 0.15f, Decel = 0.95f, MaxSpeed = 5, Bounciness = 0.7f;
constexpr int kTopSpeed = 5, kMetresToSpeedUp = 200;

}  // namespace cleaning

CleaningWorld::CleaningWorld(const std::vector<int>& clerkIds, int bodyImgId)
    : srcClerkIdQueue_(clerkIds.begin(), clerkIds.end()), bodyImgId_(bodyImgId) {
    missionObjects_.push_back({.kind = Kind::Pemko,
                               .Position = {70, 126},
                               .SebId = Res::RESBG_SEB::BICYCLE_PEMKO0,
                               .Interval = 3,
                               .Input = Steering{}});
    // An empty list is over from the start, and ChangeClerk reads the queue's front.
    if (!IsOver()) ChangeClerk();
}

// From 0 to 1 at frame 10 of 20, t is -0.5 and the result about 1.09, already beyond the end; it
// then sinks back to 1.
float CleaningWorld::BackOut(float from, float to, int length, int frame) {
    if (frame < 0) return from;
    if (frame >= length) return to;
    const float t = static_cast<float>(frame) / static_cast<float>(length) - 1;
    return from + (to - from) * (t * t * (2.70158f * t + 1.70158f) + 1);
}

// --- Its objects -------------------------------------------------------------------------------------------

Seb& CleaningWorld::SheetOf(const MissionObject& object) {
    using Res::Package;
    // Indexed by Kind, so the order must follow the enum.
    constexpr Package kByKind[] = {Package::bg, Package::body, Package::bg, Package::chip, Package::effect};
    return *Res::GetSeb(kByKind[static_cast<int>(object.kind)], object.SebId);
}

CleaningWorld::MissionObject* CleaningWorld::Runner() {
    const auto runner = std::ranges::find_if(
        missionObjects_, [](const MissionObject& o) { return o.kind == Kind::Clerk && !o.IsRetired; });
    return runner == missionObjects_.end() ? nullptr : &*runner;
}

// Needs a queue that isn't empty. The id stays at the front while he runs, which keeps IsOver
// false during his turn; PushClerkOut removes it.
void CleaningWorld::ChangeClerk() {
    missionObjects_.push_back({.kind = Kind::Clerk,
                               .Position = {182, 72},
                               .SebId = Res::RESBODY_SEB::CLEAN_D,
                               .Interval = 3,
                               .Radius = 7,
                               .Offset = cleaning::kFeet,
                               .Input = Steering{},
                               .CharaId = srcClerkIdQueue_.front(),
                               .InvincibleFrame = ClerkChangeFrameLength});
    remainingClerkChangeFrames_ = ClerkChangeFrameLength;
}

CleaningWorld::MissionObject& CleaningWorld::CreateBrugo(Vector position) {
    using enum BrugoMoveType;
    // Chairs swerve and carriers go straight. With Hits taken as percentages, that makes 30
    // straight, 49 sine and 21 aimed out of 100.
    const bool isChair = Util::Hits(70);
    const BrugoMoveType move = !isChair ? Straight : Util::Hits(70) ? SinCurve : Aim;
    return missionObjects_.emplace_back(
        MissionObject{.kind = Kind::Brugo,
                      .Position = position,
                      .Velocity = cleaning::kAlong,
                      .SebId = isChair ? Res::RESBG_SEB::BRUGO_CHAIR : Res::RESBG_SEB::BRUGO_CARRIER,
                      .Interval = 1,
                      .Radius = 10,
                      .Offset = cleaning::kFeet,
                      .MoveType = move});
}

CleaningWorld::MissionObject& CleaningWorld::CreateGarbage(Vector position) {
    return missionObjects_.emplace_back(MissionObject{.kind = Kind::Garbage,
                                                      .Position = position,
                                                      .Velocity = cleaning::kAlong,
                                                      .SebId = Res::RESCHIP_SEB::FLOOR_GARBAGE2,
                                                      .Frame = Util::Random(4),
                                                      .Radius = 20});
}

void CleaningWorld::CreateEffect(Vector position, int sebId) {
    missionObjects_.push_back({.kind = Kind::Effect, .Position = position, .SebId = sebId, .Interval = 1});
}

// --- One frame ---------------------------------------------------------------------------------------------

void CleaningWorld::Update(Steering player, int frame) {
    if (IsOver()) return;
    Steer(player, frame);
    for (MissionObject& object : missionObjects_)
        Move(object);
    Collide();
    // The dead are just marked until here, since Collide still holds pointers to them.
    missionObjects_.remove_if([](const MissionObject& object) { return object.isDead; });
    for (MissionObject& object : missionObjects_)
        Animate(object);
    Spawn(frame);
    RunOn(frame);
    for (int* frames :
         {&remainingClerkChangeFrames_, &remainingAdditionExpVisibleFrames_, &remainingSpeedUpVisibleFrames_})
        *frames = std::max(*frames - 1, -1);
}

void CleaningWorld::Steer(Steering player, int frame) {
    Runner()->Input = player;
    if (frame % 15 == 0) {
        const bool left = Util::Hits(50);
        missionObjects_.front().Input = {left, !left && Util::Hits(50)};
    }
    for (MissionObject& object : missionObjects_) {
        Vector& v = object.Velocity;
        if (object.kind == Kind::Brugo) {
            v = BrugoVelocity(object);
        } else if (object.kind == Kind::Garbage) {
            v = cleaning::kAlong * (1 + scrollSpeed_);
        } else if (object.Input && (object.Input->Left || object.Input->Right)) {
            // Adds about 0.34 to the speed per update, so MaxSpeed 5 is reached from rest in 15.
            v = v + cleaning::kAcross * (object.Input->Left ? -cleaning::Accel : cleaning::Accel);
        } else if (object.Input) {
            v = v * cleaning::Decel;
            if (v.Square() < 0.0001f) v = {};
        }
    }
}

CleaningWorld::Vector CleaningWorld::BrugoVelocity(const MissionObject& brugo) {
    float sideways = 0;
    if (brugo.MoveType == BrugoMoveType::SinCurve) {
        // A faster road makes it swing quicker and wider: at scrollSpeed_ 0 the phase grows by 5
        // per update and the amplitude is 2, at 1 they are 10 and 3.
        sideways = FastMath::Sin((brugo.age + 1) * (scrollSpeed_ + 1) * 5) * (scrollSpeed_ + 2);
    } else if (brugo.MoveType == BrugoMoveType::Aim) {
        // Close by it no longer turns, so that the player can dodge.
        const Vector toClerk = Runner()->Position - brugo.Position;
        const float dx = IsometricToTopViewX(toClerk);
        // The product keeps the sign of dx and softens the approach: 0.5 gives 0.25, while 2 gives
        // 4, which is cut to 2.
        if (IsometricToTopViewY(toClerk) < -100) sideways = std::clamp(dx * std::abs(dx), -2.0f, 2.0f);
    }
    return cleaning::kAlong * (1 + scrollSpeed_) + cleaning::kAcross * (cleaning::kToUnit * sideways);
}

void CleaningWorld::Move(MissionObject& object) {
    object.Position = object.Position + object.Velocity;
    // Whatever is steered is held on the road and doesn't die here, so the trainer stays at the
    // front of the list.
    if (object.Input) return KeepOnRoad(object);
    // An effect goes before its frames would start over at 0.
    const bool isSpent = object.kind == Kind::Effect && object.age >= SheetOf(object).GetMaxFrame() - 1;
    object.isDead = isSpent || IsometricToTopViewY(object.Position) < -RoadWidth;
}

void CleaningWorld::KeepOnRoad(MissionObject& object) {
    Vector& v = object.Velocity;
    const float across = IsometricToTopViewX(object.Position);
    if (const bool left = across <= LeftWallX; left || across >= RightWallX) {
        // {1, 0.5} is one unit across: an object at 100 moves by 3, onto the left wall at 103.
        object.Position = object.Position + Vector{1, 0.5f} * ((left ? LeftWallX : RightWallX) - across);
        // Steered objects move along kAcross, whose parts have the same sign, so both parts turn
        // positive at the left wall and negative at the right.
        v = Vector{std::abs(v.X), std::abs(v.Y)} * (left ? cleaning::Bounciness : -cleaning::Bounciness);
        if (object.kind == Kind::Clerk) AppData::PlaySe(SoundDefine::MissionWall);
    }
    if (v.Length() >= cleaning::MaxSpeed) v = v * (cleaning::MaxSpeed / v.Length());
}

/// What is touched is found first: litter counts even when an obstacle ends the turn in the same frame.
void CleaningWorld::Collide() {
    MissionObject& clerk = *Runner();
    std::vector<MissionObject*> touched;
    for (MissionObject& other : missionObjects_) {
        const Vector apart = other.Position + other.Offset - (clerk.Position + clerk.Offset);
        const float reach = other.Radius + clerk.Radius;
        // The clerk finds himself here too, at distance 0, but the loop below has no case for his
        // kind.
        if (other.Radius > 0 && !other.isDead && apart.Square() <= reach * reach) touched.push_back(&other);
    }
    for (MissionObject* other : touched) {
        if (other->kind == Kind::Garbage) CollectGarbage(*other);
        if (other->kind == Kind::Brugo) PushClerkOut(clerk, *other);
    }
}

void CleaningWorld::CollectGarbage(MissionObject& garbage) {
    CreateEffect(garbage.Position, Res::RESEFFECT_SEB::STORE_TAP);
    garbage.isDead = true;
    remainingAdditionExpVisibleFrames_ = AdditionExpVisibleFrameLength;
    ++collectedGarbageNum_;
    // Litter has an Interval of 0, so the random frame it got at creation still tells the rare
    // kind.
    AppData::PlaySe(garbage.Frame == 3 ? SoundDefine::GetRareGarbage : SoundDefine::GetGarbage);
}

void CleaningWorld::PushClerkOut(MissionObject& clerk, const MissionObject& pusher) {
    // Two obstacles can touch him in one frame; the second must not take another clerk off the
    // queue.
    if (clerk.IsRetired || clerk.InvincibleFrame > 0) return;
    AppData::PlaySe(SoundDefine::MissionShove);
    clerk.IsRetired = true;
    // Without Input he is no longer steered or held between the walls: he drifts along the road
    // until Move drops him past its far end.
    clerk.Input.reset();
    clerk.Velocity = cleaning::kAlong * (cleaning::kToUnit * pusher.Velocity.Length());
    clerk.SebId = Res::RESBODY_SEB::BLOW;
    clerk.Interval = 1;
    clerk.Radius = 0;

    srcClerkIdQueue_.pop_front();
    if (IsOver()) return;
    ChangeClerk();
    // Clears the road for the new clerk. The smoke is added to the list being walked, which
    // std::list allows, and those entries are then skipped by their kind.
    for (MissionObject& object : missionObjects_) {
        if (object.isDead || (object.kind != Kind::Garbage && object.kind != Kind::Brugo)) continue;
        object.isDead = true;
        CreateEffect(object.Position, Res::RESEFFECT_SEB::SMOKE_2);
    }
}

void CleaningWorld::Animate(MissionObject& object) {
    object.InvincibleFrame = std::max(object.InvincibleFrame - 1, 0);
    if (object.Input) object.Interval = object.Input->Left || object.Input->Right ? 1 : 3;
    if (object.Interval > 0 && object.age % object.Interval == 0)
        object.Frame = (object.Frame + 1) % SheetOf(object).GetMaxFrame();
    ++object.age;
}

void CleaningWorld::Spawn(int frame) {
    // Comes before the return below, because 40 is no multiple of 15.
    if (frame % 40 == 0) CreateGarbage(missionObjects_.front().Position);
    if (frame % 15 != 0) return;
    const int aside = Util::Random(RoadWidth) - RoadWidth / 2;
    // Shifting x by aside and y by half of it moves the start straight across the road, around the
    // centre at 163, and leaves it about 213 along.
    CreateBrugo({static_cast<float>(-50 + aside), static_cast<float>(188 + aside / 2)});
}

void CleaningWorld::RunOn(int frame) {
    // The wait between metres shrinks from 10 frames to 5, 3, 2, 2 and 1 as scrollSpeed_ goes from
    // 0 to 5.
    if (frame % std::max(10 / (scrollSpeed_ + 1), 1) != 0) return;
    if (++distance_ % cleaning::kMetresToSpeedUp == 0 && scrollSpeed_ < cleaning::kTopSpeed) {
        ++scrollSpeed_;
        remainingSpeedUpVisibleFrames_ = SpeedUpVisibleFrameLength;
    }
    bgFrame_ = (bgFrame_ + 1) % Res::GetSeb(Res::RESBG_SEB::MISSION_BG00)->GetMaxFrame();
}

// --- Drawing -----------------------------------------------------------------------------------------------

void CleaningWorld::Draw(Graphics& g, int frame, bool showColliders) const {
    std::vector<const MissionObject*> backToFront;
    for (const MissionObject& object : missionObjects_)
        backToFront.push_back(&object);
    // Sorts pointers so that the list itself keeps the trainer first. A larger Y is nearer and
    // gets drawn over the rest.
    std::ranges::stable_sort(backToFront, {}, [](const MissionObject* object) { return object->Position.Y; });
    for (const MissionObject* object : backToFront)
        DrawObject(g, *object, frame);
    // A second pass, so that no object covers a balloon.
    for (const MissionObject& object : missionObjects_) {
        if (object.IsRetired)
            Balloon(u"あれー", Balloon::Blue).Draw(g, object.Position.X, object.Position.Y - 30);
    }

    for (const MissionObject& object : missionObjects_) {
        if (!showColliders || object.Radius == 0) continue;
        const auto [x, y] = object.Position + object.Offset;
        g.SetColor(255, 0, 0);
        g.FillRect(x - 1, y - 1, 2, 2);
        g.DrawArc(x - object.Radius, y - object.Radius, 2 * object.Radius, 2 * object.Radius, 0, 360, 1);
    }
}

void CleaningWorld::DrawObject(Graphics& g, const MissionObject& object, int frame) const {
    constexpr int kMiddle = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
    const auto [x, y] = object.Position;
    if (object.kind == Kind::Clerk) {
        // He blinks while he can't be pushed out: even frames leave him undrawn.
        if (object.InvincibleFrame > 0 && frame % 2 == 0) return;
        AppDraw::DrawCharacter(g, AppDraw::CLERK, ToInt(x), ToInt(y), object.CharaId, object.SebId,
                               object.Frame % SheetOf(object).GetMaxFrame(), bodyImgId_);
    } else if (object.kind == Kind::Garbage) {
        // At age 0 the scale is 0, so fresh litter isn't drawn before its first update.
        const float scale = BackOut(0, 1, 20, object.age);
        if (scale <= 0) return;
        g.PushMatrix(Matrix::Scale(scale, scale));
        SheetOf(object).DrawAnchor(g, x, y, object.Frame, kMiddle);
        g.PopMatrix();
    } else if (object.kind == Kind::Effect) {
        SheetOf(object).DrawAnchor(g, x, y, object.Frame, kMiddle);
    } else {
        SheetOf(object).Draw(g, x, y, object.Frame);
    }
}

}  // namespace game

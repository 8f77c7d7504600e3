#pragma once

#include "game/Prelude.h"

#include <cmath>
#include <deque>
#include <list>
#include <optional>
#include <vector>

namespace tarvex {
class Graphics;
class Seb;
}  // namespace tarvex

namespace game {

/// The road of the cleaning training. It runs up to the right past the clerk whose turn it is, who picks up
/// what the trainer drops until an obstacle pushes the clerk out. Places are pixels of the window.
class CleaningWorld {
  public:
    struct Vector {
        float X = 0, Y = 0;

        constexpr Vector operator+(Vector v) const { return {X + v.X, Y + v.Y}; }
        constexpr Vector operator-(Vector v) const { return {X - v.X, Y - v.Y}; }
        constexpr Vector operator*(float factor) const { return {X * factor, Y * factor}; }
        constexpr float Square() const { return X * X + Y * Y; }
        float Length() const { return std::sqrt(Square()); }
    };
    struct Steering {
        bool Left = false, Right = false;
    };
    enum class Kind { Pemko, Clerk, Brugo, Garbage, Effect };
    enum class BrugoMoveType { Straight, SinCurve, Aim };

    struct MissionObject {
        Kind kind = Kind::Effect;
        Vector Position{}, Velocity{};
        int SebId = 0, Frame = 0;
        int Interval = 0;  // updates a frame; 0: it isn't animated
        int age = 0;       // in updates
        float Radius = 0;  // 0: nothing hits it
        Vector Offset{};   // to the centre of that circle
        std::optional<Steering> Input{};
        BrugoMoveType MoveType = BrugoMoveType::Straight;
        int CharaId = -1, InvincibleFrame = 0;
        bool IsRetired = false;
        bool isDead = false;  // it goes at the end of the update
    };

    static constexpr int RoadWidth = 120;
    static constexpr float TopViewCenterX = 163, LeftWallX = 103, RightWallX = 223;
    static constexpr int ClerkChangeFrameLength = 60, AdditionExpVisibleFrameLength = 20,
                         SpeedUpVisibleFrameLength = 50;

    /// Across the road, to the right, and along it, to where the obstacles come from.
    static constexpr float IsometricToTopViewX(Vector p) { return p.X / 2 + p.Y; }
    static constexpr float IsometricToTopViewY(Vector p) { return p.Y - p.X / 2; }
    /// Eases a little beyond `to` and back.
    static float BackOut(float from, float to, int length, int frame);

    /// The clerks run in this order, in that uniform.
    explicit CleaningWorld(const std::vector<int>& clerkIds = {}, int bodyImgId = -1);

    /// `frame` times the drops, the obstacles and the metres.
    void Update(Steering player, int frame);
    void Draw(Graphics& g, int frame, bool showColliders) const;
    bool IsOver() const { return srcClerkIdQueue_.empty(); }
    /// The one that runs; null when it is over.
    MissionObject* Runner();

    MissionObject& CreateBrugo(Vector position);
    MissionObject& CreateGarbage(Vector position);

    std::list<MissionObject> missionObjects_;  // the trainer first, then by age
    std::deque<int> srcClerkIdQueue_;          // the first one runs
    int scrollSpeed_ = 0, distance_ = 0, collectedGarbageNum_ = 0, bgFrame_ = 0;
    // For how long the notices still show; -1: not at all
    int remainingClerkChangeFrames_ = -1, remainingAdditionExpVisibleFrames_ = -1,
        remainingSpeedUpVisibleFrames_ = -1;

  private:
    static Seb& SheetOf(const MissionObject& object);
    void ChangeClerk();
    void CreateEffect(Vector position, int sebId);

    void Steer(Steering player, int frame);
    void Move(MissionObject& object);
    Vector BrugoVelocity(const MissionObject& brugo);
    static void KeepOnRoad(MissionObject& object);
    void Collide();
    void CollectGarbage(MissionObject& garbage);
    void PushClerkOut(MissionObject& clerk, const MissionObject& pusher);
    static void Animate(MissionObject& object);
    void Spawn(int frame);
    void RunOn(int frame);
    void DrawObject(Graphics& g, const MissionObject& object, int frame) const;

    int bodyImgId_;
};

}  // namespace game

#pragma once

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "game/Prelude.h"

#include <vector>

namespace tarvex {
class Graphics;
}  // namespace tarvex

namespace game {

class Building;
class GameMap;

/// The small window of a resting clerk, with its face and how far it has recovered.
class ClerkPanel {
  public:
    enum class STATE { FRAME_IN, STAY, FADE_OUT };
    static constexpr int MOVE_FRAME = 10;

    ClerkPanel() = default;
    ClerkPanel(int clerkId, int x, int y) noexcept : clerkId_(clerkId), x_(x), y_(y) {}

    void Update();
    void SetStopX(int x) noexcept { stopX_ = x; }
    void Draw(Graphics& g) const;
    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

    STATE state_ = STATE::FRAME_IN;
    int clerkId_ = 0;
    int x_ = 0, y_ = 0, stopX_ = 0;
    int frame_ = 0, anim_frame_ = 0;
};

/// Who rests in a break room, and the balloon above it that shows them. Its map owns it.
class BreakRoom {
  public:
    static constexpr int DOOR_OPEN_FRAME = 30;

    /// Without a building for one that is read from a save.
    explicit BreakRoom(GameMap& map, Building* building = nullptr);

    void InitBreakRoom();
    void Update();
    bool isBreakRoomAvailable() const noexcept;
    void AddClerkInBreak(int clerkId);
    bool IsClerkInPanel(int clerkId) const noexcept;
    void RemoveClerkInBreak(int clerkId);
    void UpdateMapChange() noexcept;
    void UpdateStopY();
    /// Its building has been moved.
    void UpdateInfo(Building& building);
    void DrawBreakRoomInfo(Graphics& g) const;
    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

    GameMap* parent_;
    Ref<Building> parentBuilding_;
    int totalClerkInbreak = 0;  // as of the last update
    int xi_ = -1, yi_ = -1;
    int dx_ = 0, dy_ = 0;  // the balloon's corner
    int breakRoomStartXi = 0, breakRoomStartYi = 0, breakRoomWidth = 0, breakRoomHeight = 0;
    std::vector<ClerkPanel> clerkPanels;
};

}  // namespace game

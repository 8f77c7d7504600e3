#pragma once

#include "base/types/Point.h"
#include "game/screens/base/SubFormEx.h"

namespace game {

class Building;
class CompeData;

class SubFormCompetitionResult : public SubFormEx {
  public:
    /// One frame of the time line for each phase of the show.
    enum TimeLineEventId { MoveIn, Wait, LightOut, LightMove, LightToWin, Winner, Result, End };
    static constexpr int kSlots = 3;

    SubFormCompetitionResult();
    virtual void OnDrawShelf(const OnDrawData&) {}
    virtual void OnDrawCharacter(const OnDrawData&) {}
    virtual void OnDrawLighthing(const OnDrawData&) {}

    std::array<std::int64_t, kSlots> score_{};  // from the left
    int mcFrame_ = 0;
};

/// The show of the contest that was entered. It is decided as it opens, and counts as it closes.
class SubFormCompetitionResultSub : public SubFormCompetitionResult {
  public:
    bool Init() override;
    bool Update() override;
    bool OnClick(Key::ID keyId) override;
    void OnFinish() override;
    void OnDrawShelf(const OnDrawData& data) override;
    void OnDrawCharacter(const OnDrawData& data) override;
    void OnDrawLighthing(const OnDrawData& data) override;

    int GetPlace() const;

    bool isWinner_ = false;
    int playerIndex = 0, winnerIndex = 0;

  private:
    int Phase() const { return std::max(currentTimeLineFrameId_, 0); }
    void TakePlaces();
    void ChooseClerks();
    void BeginPhase(int phase);
    void MoveLights();

    void DrawEntrant(const OnDrawData& data, int slot) const;
    void DrawClerk(Graphics& g, int slot, Point at, int sheet, int face) const;
    void DrawBadge(const OnDrawData& data) const;

    CompeData* compe_ = nullptr;
    Building* playerBuilding_ = nullptr;
    std::array<int, kSlots> clerkId_{}, compeChipId_{};
    std::array<Point, 2> lights_{};  // their middles
    int phaseFrame_ = 0, angle = 0, stageAlpha_ = 0;
};

}  // namespace game

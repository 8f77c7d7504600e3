#pragma once

#include "game/Prelude.h"

#include <vector>

namespace game {

class Building;
class CompeData;
class Clerk;

/// The rules of the contests, which the player enters with a clerk and a shelf. The entry lives in
/// PlayerData.
class CompetitionManager {
  public:
    static constexpr int COMPATIBILITY_STRONG = 0, COMPATIBILITY_NORMAL = 1, COMPATIBILITY_WEAK = 2;
    static constexpr Text CLERK_PARAM[] = {u"体力", u"接客", u"早さ", u"給与"};
    static constexpr Text COMPATIBILITY[] = {u"おまかせ下さい", u"いけるかも", u"自信なし"};

    static CompetitionManager& GetInstance();
    void NewGame();
    /// The player has chosen the contests in the menu.
    void Init();
    void UpdateMonth();

    void CheckNewCompetition();
    bool Ch_completeMainCompetition();
    std::vector<CompeData*> CreateAvailableCompetitionList();
    int GetAvailableCompetitionNum();

    void SetCurrentCompetition(const CompeData& competition);
    int GetClerkCompatibility(int clerkId) const;
    void StartCompetition(const Building& shelf, const Clerk& clerk);
    void CalculatePlayerScore(Building& shelf);
    bool Ch_winCompetition(Building& shelf);
    /// Hands out the prizes. Before EndCompetition.
    void GetReward(bool playerWon);
    void EndCompetition(bool playerWon);

  private:
    CompetitionManager() = default;
};

}  // namespace game

#pragma once

#include "tests/game/playthrough/Chronicle.h"
#include "tests/game/playthrough/FloorPlan.h"
#include "tests/game/playthrough/Hands.h"

namespace game {
class Building;
}

namespace game::playthrough {

/// Plays the real program. It reads whatever it likes, but changes the game only through its hands.
///
/// PLAY_LOG=1 prints each screen and each day; PLAY_PICTURES=FOLDER keeps a picture of each kind of screen.
/// Those of each year's store, and of a failure, go there too, or else to "playthrough" in the build's
/// folder. PLAY_SAVES=FOLDER keeps the player's data of each year's winter, for `game --data`.
class AutoPlayer {
  public:
    enum class Style { Careful, Idle };

    AutoPlayer(support::Game& game, Style style);

    /// From the title, in an empty slot.
    void StartGame(int slot = 0);
    void FollowTutorial();
    /// Until that day, counted from 0, has begun.
    void PlayUntil(int year, int day = 0);
    void Save();

    Hands hands;
    Chronicle chronicle;

  private:
    using Rule = void (AutoPlayer::*)();

    // Time (AutoPlayer.cpp)
    void DoTutorialStep();
    void PlayHour();
    void AskToSave();
    void Follow(Rule rule);
    void OnScreen(const std::string& name);
    void KeepPicture(const std::string& name);
    static void PrintDay();
    /// What exceeds the reserve.
    static std::int64_t SpareMoney();
    static std::int64_t SpareIdeas();
    /// The area that the store is to move to at New Year, or null.
    static const AreaData* NextArea();

    // The store (StoreRules.cpp)
    void TidyUp();
    void RestockDryShelves();
    void SetPurchaseAddition();
    void BuildShelf();
    void BuildFacility();
    void FillShelves();
    void RaiseLevels();
    bool Build(const ChipModel& model);
    /// Leads to the screen of its products.
    void OpenShelf(const Building& shelf);
    /// On the screen that chooses them.
    void PutProducts(const Building& shelf);

    // The business (BusinessRules.cpp)
    void ClaimAchievements();
    void Develop();
    void SeatClerks();
    void TrainClerk();
    void Advertise();
    void EnterContest();
    void Negotiate();
    void HandOutSamples();
    void PlayMiniGames();
    void LookAround();
    void ChooseLocation();
    void ChooseArea();
    void ChooseBonus();
    void BuyFromPeddler();
    void ChooseCarryOver();

    Style style_;
    FloorPlan plan_;
    std::set<int> visitedMenus_;
    int contestsEntered_ = 0;
};

}  // namespace game::playthrough

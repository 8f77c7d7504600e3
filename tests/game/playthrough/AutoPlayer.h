#pragma once

#include "tests/game/playthrough/Assortment.h"
#include "tests/game/playthrough/Chronicle.h"
#include "tests/game/playthrough/FloorPlan.h"
#include "tests/game/playthrough/Hands.h"
#include "tests/game/playthrough/Memory.h"

namespace game::playthrough {

/// Plays the real program. It reads whatever it likes, but changes the game only through its hands.
///
/// Pictures of each year's store, and of a failure, go to playthrough/NAME in the build's folder. PLAY_LOG=1
/// prints each screen and each hour. PLAY_SAVES=FOLDER keeps the data folder of each year's winter in
/// FOLDER/NAME, for `game --data`.
class AutoPlayer {
  public:
    enum class Style {
        Careful,
        Careless,  // looks in on six days of ten, heeds no customer, keeps six clerks and the first orders
        Idle,      // only answers
    };

    AutoPlayer(support::Game& game, Style style, std::string name);

    // From the title
    void StartGame(int slot = 0);
    void ContinueGame(int slot = 0);

    void FollowTutorial();
    /// Until that hour has begun. Days count from 0.
    void PlayUntil(int year, int day = 0, int hour = 0);
    void Save();

    Hands hands;
    Memory memory;  // also has the name of each screen that was seen
    Chronicle chronicle;

  private:
    using Rule = void (AutoPlayer::*)();

    bool Cares() const { return style_ == Style::Careful; }

    // Time (AutoPlayer.cpp)
    void ChooseSlot(int slot);
    void DoTutorialStep();
    void HireInTutorial();
    void PlayHour();
    std::span<const Rule> RulesOfTheHour() const;
    void Follow(Rule rule);
    void AskToSave();
    void KeepYear();
    void KeepPicture(const std::string& name);
    void Tell(const std::string& line) const;
    void PrintHour() const;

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
    void Rearrange(const Building& shelf, const Assortment::Plan& plan);
    // On the screen that chooses them
    void PutProducts(const Assortment::Plan& plan);
    void FillChosenShelf(const Building& shelf);

    // The business (BusinessRules.cpp)
    void ClaimAchievements();
    void Develop();
    void SeatClerks();
    void TrainClerk();
    void Advertise();
    void Negotiate();
    /// The same method in each slot.
    void Present(int method);
    void HandOutSamples();
    void Shop();
    void Buy(const ItemData& item);
    void ChooseLocation();
    void ChooseArea();
    void ChooseBonus();
    void BuyFromPeddler();
    void ChooseCarryOver();

    // Contests.cpp
    void EnterContest();
    void Enter(const CompeData& contest, const Building& shelf, const ClerkData& clerk);

    // Pastimes.cpp
    void PlayPairs();
    void TrainCleaning();
    void LookAround();

    Style style_;
    std::string name_;
    FloorPlan plan_{memory};
};

}  // namespace game::playthrough

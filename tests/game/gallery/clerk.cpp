/*
 * Shows the clerk lists, the clerk card, training and the level-up report. Most samples call
 * StaffTheStore first, which fills the store through HumanManager and hands back the champion
 * whose card or shift they then use. The level-up samples run the game until the report reaches a
 * given state instead of counting frames.
 */
#include "game/store/people/Clerk.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/clerk/SubFormAvailableClerkList.h"
#include "game/screens/clerk/SubFormClerkAllList.h"
#include "game/screens/clerk/SubFormClerkCard.h"
#include "game/screens/clerk/SubFormLevelUp.h"
#include "game/screens/clerk/SubFormNewClerk.h"
#include "game/screens/clerk/SubFormPreLvUp.h"
#include "game/store/people/HumanManager.h"
#include "tests/game/gallery/Gallery.h"

namespace game::gallery {
namespace {

/// Everybody is known, and seven more work the morning and the noon. Gives a champion with an aura.
Ref<Clerk> StaffTheStore() {
    PlayerData& player = PlayerData::GetInstance();
    HumanManager& people = HumanManager::GetInstance();
    player.clerk_find.assign(player.clerk_find.size(), true);
    // Clerks already employed are skipped, so nobody is created twice. Ids 10 to 15 are given 1 as
    // the last argument, and id 16 is given 2.
    for (int id = 10; id < 17; ++id) {
        if (!people.GetClerk(id)) people.CreateClerk(0, Data::clerkData[id], id < 16 ? 1 : 2);
    }
    // Needs at least one clerk in list 0.
    const Ref<Clerk> champion = people.GetClerkList(0).front();
    champion->cl_data_->SetFlag2(ClerkData::FLAG2_WIN_COMPETITION);
    champion->cl_data_->bonusParam_[0] = 500;
    champion->AddExp(3);
    champion->cl_data_->routineAddlv_ = 2;
    champion->AuraStart(Clerk::AURA_TYPE::RAINBOW);
    return champion;
}

}  // namespace

SAMPLE(ClerkAllList) {
    StaffTheStore();
    screen.Open<SubFormClerkAllListSub>();
}

SAMPLE(AvailableClerkList) {
    const Ref<Clerk> seated = StaffTheStore();
    Data::eventData[89].AddExeCount();
    seated->SetShift(2);
    screen.Open<SubFormAvailableClerkListSub>(seated->cl_data_id, 2);
}

SAMPLE(ClerkCard) {
    PlayerData::GetInstance().nowWeather_ = PlayerData::WEATHER_RAIN;
    // The staffing happens while the arguments are built, so it is done before the card opens.
    // Clerk 22 is not one of the seven added there.
    screen.Open<SubFormClerkCardSub>(std::vector{StaffTheStore()->cl_data_id, 22}, 0);
}
VARIANT(ClerkCard, training) {
    AppData::AddKPoint(1000);
    screen.Open<SubFormClerkCardSub>(StaffTheStore());
    screen.TapButton(Key::USER1);
    game.Frames(15);
}

SAMPLE(PreLvUp) {
    screen.Open<SubFormPreLvUpSub>(*StaffTheStore());
    screen.TapButton(Key::_2);
    screen.TapButton(Key::_3);
}

SAMPLE(LevelUp) {
    StaffTheStore();
    const auto report = screen.Open<SubFormLevelUpSub>(false, false);
    game.Until([&] { return !report->IsWalking(); });
}
VARIANT(LevelUp, walk) {
    StaffTheStore();
    const auto report = screen.Open<SubFormLevelUpSub>(false, false);
    // Stops during the walk, as soon as scrolled is 2, while the plain sample waits for the walk
    // to end.
    game.Until([&] { return report->walk_.scrolled == 2; });
}

SAMPLE(NewClerk) {
    screen.Open<SubFormNewClerkSub>(0, 9);
}

}  // namespace game::gallery

/*
 * Checks in which order windows open when several pieces of news are due at once. The fixture
 * swaps the screens' factories for ones that note a name in opened and return a blank dialog.
 * Event() rewrites a row of the event table into a script of talks; the test tells two such
 * events, makes other news due and compares opened with the expected order.
 */
#include "game/data/Data.h"
#include "game/data/ScriptType.h"
#include "game/events/ScriptEvent.h"
#include "game/shell/Screens.h"
#include "game/state/S.h"
#include "tests/support/game/GameFixture.h"

namespace game {
namespace {

class NewsTest : public support::GameFixture {
  protected:
    NewsTest() {
        game.NewStockedGame(1);
        Note<screens::Dev, screens::DevGetProduct, screens::RankUp, screens::FirstVisit>();
        screens::factory<screens::Talk> = [this](const screens::Talk& talk) {
            return Blank(std::to_string(talk.talkId));
        };
    }

    template <class... Screens>
    void Note() {
        ((screens::factory<Screens> = [this](const Screens&) { return Blank(Screens::NAME.ToUtf8()); }), ...);
    }
    Ref<TfFormBase> Blank(const std::string& name) {
        opened.push_back(name);
        return Make<TfFormBase>(FormStyles::Dialog);
    }
    /// That says these talks, a moment after each other.
    static int Event(int id, std::initializer_list<int> talkIds) {
        // Event(29, {1, 2}) becomes Talk 1, Delay 9, Talk 2: the delay stands between talks, not
        // before the first.
        EventData& event = Data::eventData[id];
        event.NewGame();
        event.execsScript_.clear();
        for (const int talk : talkIds) {
            if (!event.execsScript_.empty()) event.execsScript_.push_back({int(ScriptType::Delay), 9});
            event.execsScript_.push_back({int(ScriptType::Talk), talk});
        }
        return id;
    }

    std::vector<std::string> opened;
};

TEST_F(NewsTest, WhatIsDueOpensInItsOwnStepButNotBetweenTheWindowsOfAnEvent) {
    ScriptEvent::Tell(Event(29, {1, 2}));
    game.Frames();
    EXPECT_THAT(opened, testing::ElementsAre("1"));
    ScriptEvent::Tell(Event(30, {3}));
    S::FrameToRankUp = 59;
    Data::typeData[TypeData::FOOD].lvUpTimeLeft_ = 1;
    Data::eventData[EventData::TYPE_DEV_FINSH].execsScript_ = {};
    Data::customerData[0].SetFlag2(CustomerData::FLAG2_TELLS_VISIT);
    game.CloseScreens();
    game.Frames(3);
    // What still waits has to outlive a save and a load, as the full list is checked after them.
    game.Save();
    game.Load();
    game.Steps(9);
    EXPECT_THAT(opened, testing::ElementsAre("1", "2", "3", "Dev", "DevGetProduct", "RankUp", "FirstVisit"));
}

}  // namespace
}  // namespace game

/*
 * Compares the whole saved state before and after an event, such as a load or a second new game.
 * Fingerprints() packs the blocks as a save would and adds the plain numbers, and ExpectSameAs()
 * takes the same print again and names each part that differs. PlayAWhile() first brings the state
 * far from its defaults, so that a value left behind or not restored can show. The last case feeds
 * one block through its own streams, to tell harmless differences in length from damage.
 */
#include "game/shell/Util.h"
#include "game/store/Finds.h"
#include "game/store/business/RivalManager.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"
#include "game/turn/SaveManager.h"
#include "tests/game/store/map/Stores.h"

namespace game::stores {
namespace {

using SavedStateTest = support::GameFixture;

// The using declaration makes OnPack public here. Its address still has the type of a SaveManager
// member, so it can be called on the one instance without a cast.
struct Packer : SaveManager {
    using SaveManager::OnPack;
};

/// What a save would hold, part by part, so that a failure names the part.
std::map<std::string, std::size_t> Fingerprints() {
    std::map<std::string, std::size_t> parts;
    // Blocks in front of SAVEB_WORLD are left out of the comparison.
    for (int block = SaveData::SAVEB_WORLD; block < std::ssize(S::bins()); block++) {
        const Bytes bytes = (SaveManager::GetInstance()->*&Packer::OnPack)(block);
        // A hash is enough, as the prints are compared for equality and never unpacked. The
        // numbers below are kept as they are, so a failure shows their values.
        parts["block " + std::to_string(block)] =
            std::hash<std::string>()(std::string(bytes.begin(), bytes.end()));
    }
    for (int i = 0; i < std::ssize(S::ints()); i++)
        parts["int " + std::to_string(i)] = S::ints()[i].Value();
    for (int i = 0; i < std::ssize(S::lngs()); i++)
        parts["long " + std::to_string(i)] = S::lngs()[i].Value();
    return parts;
}

void ExpectSameAs(const std::map<std::string, std::size_t>& before) {
    // A part that the earlier print lacks makes at() throw, so a changed number of blocks doesn't
    // pass unseen.
    for (const auto& [part, print] : Fingerprints())
        EXPECT_EQ(print, before.at(part)) << part;
}

/// A store that has grown and traded, beside a rival that has grown too.
void PlayAWhile(support::Game& game) {
    game.NewStockedGame();
    MapManager::AreaExpandLvUp(0);
    Maps().UnlockExpandChip(0);
    RivalManager::GetInstance().Appear(0, 0, false);
    Maps().UnlockRivalExpandChip(0);
    Player().AddFeverPoint(PlayerData::FEVERID_EVENT, 100);
    // More than a month, so that a month's end falls into the run from whatever time it starts.
    game.Steps(CElapsedTime::MONTH_FRAME + 333);
}

TEST_F(SavedStateTest, ASecondNewGameIsLikeTheFirst) {
    const auto begin = [] {
        // The same seed both times leaves no difference to chance. What still differs was carried
        // over from the game in between.
        Util::SetRandomSeed(5);
        AppData::NewGame(0, false);
    };
    begin();
    const auto first = Fingerprints();
    PlayAWhile(game);
    begin();
    ExpectSameAs(first);
    EXPECT_EQ(Player().business_revise, 0);
}

TEST_F(SavedStateTest, LoadingChangesNoByteOfTheNextSave) {
    PlayAWhile(game);
    game.Save();
    // Taken after saving, so that whatever saving itself changes is already in it.
    const auto saved = Fingerprints();
    const std::size_t floors = Shown().floorList_.size(), rivalFloors = Shown().rival_floorList_.size();
    // Moves the state away from the saved one. Otherwise a load that did nothing would pass too.
    game.Steps(700);
    AppData::LoadGame(0);
    ExpectSameAs(saved);
    // The prints cover what is packed. The floors are counted in the map itself, to see that both
    // extensions were built up again.
    EXPECT_EQ(Shown().floorList_.size(), floors);
    EXPECT_EQ(Shown().rival_floorList_.size(), rivalFloors);

    game.Load();
    const std::int64_t sold = Player().GetOverallSellProductNum(0);
    // Equal bytes don't prove a working store, so the loaded one has to sell something within a
    // week.
    game.Steps(CElapsedTime::WEEK_FRAME);
    EXPECT_GT(Player().GetOverallSellProductNum(0), sold);
}

TEST_F(SavedStateTest, AClerkIsKeptWhateverItDoes) {
    game.NewStockedGame();
    HumanManager& people = HumanManager::GetInstance();
    // The id is carried across the loads and not the pointer, and the clerk is looked up anew in
    // each round.
    const int id = people.GetClerkList(0).front()->cl_data_id;
    for (int task = ClerkTaskData::TASK_COMPETITION; task < ClerkTaskData::MAX_ID; task++) {
        people.GetClerk(id)->cl_task_ = task;
        game.Save();
        AppData::LoadGame(0);
        ASSERT_TRUE(HumanManager::GetInstance().GetClerk(id)) << task;
    }
}

TEST_F(SavedStateTest, ABlockOutlivesLongerTablesButNotDamage) {
    game.NewQuietGame();
    // Writes the changed player to a stream, drops the last cut bytes and reads the rest back. The
    // second Reset is needed so that what is found afterwards can only come from the stream.
    const auto reload = [](const auto& change, std::size_t cut = 0) {
        Player().Reset();
        change(Player());
        OutputStream out;
        Player().Serialize(out);
        InputStream in(out.View().first(out.View().size() - cut));
        Player().Reset();
        Player().Deserialize(in);
    };
    // One list is longer than its table and is cut to the table's size. The other has a single
    // entry, and item 1 then counts as 0.
    reload([](PlayerData& p) {
        p.product_find.assign(5000, true);
        p.item_procession = {7};
    });
    EXPECT_EQ(Player().GetTotalProductFind(), Data::productData.Size());
    EXPECT_EQ(Finds::GetTotalItemNum(0), 7);
    EXPECT_EQ(Finds::GetTotalItemNum(1), 0);

    // One byte short is enough to be refused. The streams after it are complete, but each holds a
    // value outside its range.
    EXPECT_ANY_THROW(reload([](PlayerData&) {}, 1));
    EXPECT_ANY_THROW(reload([](PlayerData& p) { p.map_owed_areaId_[3] = 77; }));
    EXPECT_ANY_THROW(reload([](PlayerData& p) { p.offset_topic_l_.push_back({9, 0, 1}); }));
    EXPECT_ANY_THROW(reload([](PlayerData& p) { p.nowWeather_ = -2; }));
}

}  // namespace
}  // namespace game::stores

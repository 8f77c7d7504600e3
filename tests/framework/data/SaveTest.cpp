/*
 * Saves games and the system's record to the record store and checks what a load brings back, also
 * after damage. ShopSaves plays the game's part: OnPack writes its goods into a block, OnLoadGame
 * reads them back, and steps notes finished saves. Play() sets known values, Forget() replaces
 * them, and ExpectPlayed() tells whether a load restored them. Slot 2 is stored as record 3, and
 * record 0 is the system's. A game gets its backup only after it has been loaded and has run for a
 * while, which Prove() sees to.
 */
#include "base/io/RecordStore.h"
#include "base/port/time/TimeUtil.h"
#include "base/resources/TextTable.h"
#include "framework/data/DataManager.h"
#include "framework/data/TfDataPack.h"
#include "framework/widgets/components/TfPopupMessageComponent.h"
#include "tests/framework/engine/Game.h"

#include <gmock/gmock.h>

namespace tarvex::framework {
namespace {

using testing::ElementsAre;

class Staff : public TableData<Staff> {
  public:
    static DataClass Describe() {
        return {u"data.Staff",
                {u"staff.txt", DataLoad::FieldOrder, 1, {u"skill_"}},
                {DataFieldOf<&Staff::wage_>(u"wage_"), DataFieldOf<&Staff::skill_>(u"skill_")}};
    }
    // The file has a column for the wage but none for the skill, which changes in play and comes
    // back with a saved game.
    int wage_ = 0, skill_ = 0;
};

enum { SAVEI_HOUR, SAVEI_COUNT };
enum { SAVEB_SHOP, SAVEB_STAFF, SAVEB_COUNT = 7 };  // the last are those of other tests' tables

class ShopSave : public TfSaveData {
  public:
    // ints, lngs and strs begin as 8, 100 and 店, and each block is present but empty. Play() sets
    // 9 and 12345, so a load that left the defaults in place would be noticed.
    ShopSave()
        : TfSaveData(
              Property({}, {8}, {100}, {u"店"}, std::vector<std::optional<Bytes>>(SAVEB_COUNT, Bytes()))) {}
};

/// A shop whose goods are packs.
class ShopSaves : public SaveManagerOf<TfSystemData, ShopSave> {
  public:
    TfDataList goods;
    Steps steps;
    std::vector<SaveSlotInfo> slots;
    bool refusesSystem = false;
    std::function<void()> onPostPack;

  protected:
    void OnLoadSystem() override {
        if (refusesSystem) throw port::InvalidOperationException(u"a fault of the game");
    }
    void OnPostPack(std::vector<std::optional<Bytes>>& /*bins*/) override {
        if (onPostPack) onPostPack();
    }
    // OnLoadGame appends to goods, so the list has to be emptied before it, or a second load would
    // double the goods.
    void OnInitGame() override { goods.List.clear(); }
    void OnNewGame(const std::any& arguments) override {
        Save()->ints[SAVEI_HOUR] = std::any_cast<int>(arguments);
    }
    // Writes the count and then the packs, in the order in which OnLoadGame reads them. For blocks
    // other than the shop's it has nothing to add.
    Bytes OnPack(int index) override {
        if (index != SAVEB_SHOP) return {};
        ByteArrayOutputStream stream;
        StreamUtil::WriteInt(stream, static_cast<int>(goods.List.size()));
        for (const Ref<TfDataPack>& pack : goods.List)
            pack->Serialize(stream);
        return stream.ToByteArray();
    }
    void OnLoadGame() override {
        const Bytes block = Save()->bins[SAVEB_SHOP].value_or(Bytes());
        InputStream stream{ByteView(block)};
        for (int count = StreamUtil::ReadInt(stream); count > 0; count--) {
            // Created through Types::DataPack, so that a class bound there, as one test does, also
            // reads the loaded packs.
            goods.List.push_back(TarvexEngine::Types::DataPack.Create());
            goods.List.back()->Deserialize(stream);
        }
    }
    void OnPostSaveGame() override { steps.push_back("saved " + std::to_string(Slot)); }
    std::vector<SaveSlotInfo> GetSaveSlotInfo() const override { return slots; }
};

class SaveTest : public testing::Test {
  protected:
    SaveTest() {
        DataManager::Regist<Staff>();
        constexpr std::string_view kStaff =
            "@id\t@sort\t@name\t@flag\twage\n0\t0\t花\t0\t900\n1\t0\t太郎\t0\t800\n";
        Staff::Table().LoadAll(ByteView(reinterpret_cast<const std::uint8_t*>(kStaff.data()), kStaff.size()));
        Staff::Table().UpdateInitialValues();
        RecordStore::Setup();
        TfSaveManager::UseBackup = true;
    }
    ~SaveTest() override {
        RecordStore::OpenRecordStore(0).RemoveAllRecord();
        TfSaveManager::UseBackup = false;
    }

    void Play() {
        game_.Frame();
        saves_.NewGame(2, 9);
        Staff::Get(1)->skill_ = 5;
        saves_.Save()->lngs[0] = 12345;
        saves_.goods.List = {TfDataPack::Of(*Staff::Get(1), 3), TfDataPack::Of(77)};
        TimeUtil::TimeOffset = 1000;
    }
    void ExpectPlayed() {
        EXPECT_EQ(2, saves_.Slot);
        EXPECT_TRUE(saves_.IsInitialized);
        EXPECT_EQ(TfSaveData::States::OK, TfSaveData::State);
        EXPECT_EQ(9, saves_.Save()->ints[SAVEI_HOUR]);
        EXPECT_EQ(12345, saves_.Save()->lngs[0]);
        EXPECT_EQ(5, Staff::Get(1)->skill_);
        EXPECT_EQ(1000, TimeUtil::TimeOffset);
        ASSERT_EQ(2u, saves_.goods.List.size());
        // Compares the object itself: the pack must lead to the table's own row and not to a copy.
        EXPECT_EQ(Staff::Get(1), saves_.goods.List[0]->Get<Staff>().Get());
        EXPECT_EQ(3, saves_.goods.List[0]->Num());
        EXPECT_TRUE(*saves_.goods.List[1] == 77);
    }
    /// Something else is going on.
    void Forget() {
        saves_.NewGame(0, 1);
        Staff::Get(1)->skill_ = 1;
        TimeUtil::TimeOffset = 0;
    }
    /// Long enough for the loaded record to become the backup.
    void Prove() {
        for (int i = 0; i < TfSaveManager::kProvingFrames; i++)
            game_.Frame();
    }
    // Flips one bit in the middle and leaves the length as it is, so only a look at the content
    // can reveal it. A second call on the same unrepaired file would undo the first.
    static void Damage(int record) {
        const Text name = RecordStore::GetFileName(0, record);
        Bytes file = Storage::Read(Storage::MEDIA_RECORDSTORE, name).value();
        file[file.size() / 2] ^= 1;
        Storage::Write(Storage::MEDIA_RECORDSTORE, name, file);
    }

    TestGame game_;
    ShopSaves saves_;
};

TEST_F(SaveTest, ALoadedGameIsTheOneThatWasSaved) {
    saves_.NewSystem();
    Play();
    saves_.SaveGame();
    const Bytes first = RecordStore::ReadRecord(0, 3);
    Forget();
    EXPECT_EQ(0, Staff::Get(0)->skill_);
    saves_.LoadGame(2);
    ExpectPlayed();
    saves_.SaveGame();
    // A save right after a load gives the same bytes, so nothing was lost or altered on the way.
    EXPECT_EQ(first, RecordStore::ReadRecord(0, 3));
    EXPECT_EQ(2, saves_.System().LastSaveSlot);
    EXPECT_THAT(saves_.steps, ElementsAre("saved 2", "saved 2"));
}

TEST_F(SaveTest, AnAutomaticSaveIsWrittenWhileTheGameGoesOn) {
    saves_.NewSystem();
    // Slots 1 and 2 share a number, and the flag marks slot 2 as the one for automatic saves.
    // AutoSave in slot 1 therefore writes slot 2, and SaveGame after loading slot 2 writes slot 1,
    // which is record 2.
    saves_.slots = {{0, false}, {1, false}, {1, true}, {0, true}};
    Play();
    saves_.Slot = 1;
    saves_.AutoSave();
    EXPECT_TRUE(game_.Until([&] { return !saves_.steps.empty() && !saves_.IsWriting(); }));
    EXPECT_THAT(saves_.steps, ElementsAre("saved 2"));
    EXPECT_EQ(1, saves_.Slot);
    Forget();
    saves_.LoadGame(2);
    ExpectPlayed();
    saves_.SaveGame();  // into the slot beside it
    EXPECT_EQ(RecordStore::ReadRecord(0, 3), RecordStore::ReadRecord(0, 2));
}

TEST_F(SaveTest, TheBackupTakesThePlaceOfADamagedGameWhenThePlayerWantsIt) {
    saves_.NewSystem();
    Play();
    saves_.SaveGame();
    saves_.LoadGame(2);
    Prove();
    Damage(3);
    // Answer 1 declines the backup: the load throws and leaves no game behind, neither slot nor
    // save. Answer 0, further down, accepts it.
    host::dialogs::AddAnswer(1);
    EXPECT_THROW(saves_.LoadGame(2), port::Exception);
    EXPECT_EQ(-1, saves_.Slot);
    EXPECT_FALSE(saves_.Save());
    EXPECT_EQ(TfSaveData::States::None, TfSaveData::State);
    host::dialogs::AddAnswer(0);
    saves_.LoadGame(2);
    ExpectPlayed();
}

TEST_F(SaveTest, TheSystemsRecordComesBackFromItsBackupOrBeginsAnew) {
    saves_.NewSystem();
    EXPECT_EQ(3, saves_.System().BgmLevel);
    saves_.System().BgmLevel = 5;
    saves_.System().NetMoneyHighScore = 1'000'000'000'000;
    saves_.System().RankPlayScore = u"一番";
    saves_.SaveSystem();
    saves_.LoadSystem();
    EXPECT_EQ(5, saves_.System().BgmLevel);
    EXPECT_EQ(1'000'000'000'000, saves_.System().NetMoneyHighScore);
    EXPECT_EQ(Text(u"一番"), saves_.System().RankPlayScore);
    EXPECT_FALSE(saves_.System().SaveName);

    Damage(0);
    // The system's backup comes from the load above, without Prove(), and is taken without a
    // question to the player.
    saves_.LoadSystem();
    EXPECT_EQ(5, saves_.System().BgmLevel);
    saves_.LoadSystem();
    Damage(0);
    TfSaveManager::UseBackup = false;
    saves_.LoadSystem();
    EXPECT_EQ(3, saves_.System().BgmLevel);
}

TEST_F(SaveTest, EmptyAndMissingRecordsComeBackFromTheirBackups) {
    saves_.NewSystem();
    saves_.System().BgmLevel = 5;
    Play();
    saves_.SaveGame();
    EXPECT_FALSE(saves_.ExistsGame(1));
    // The first round leaves empty files, the second deletes them. Each starts with a good load
    // and Prove(), so that there are backups of what the round before brought back.
    for (const bool missing : {false, true}) {
        saves_.LoadSystem();
        saves_.LoadGame(2);
        Prove();
        for (const int record : {0, 3}) {
            const Text name = RecordStore::GetFileName(0, record);
            Storage::Write(Storage::MEDIA_RECORDSTORE, name, {});
            if (missing) Storage::Delete(Storage::MEDIA_RECORDSTORE, name);
        }
        // Both count as existing although their records are empty or gone, because the backups
        // remain.
        ASSERT_TRUE(saves_.ExistsSystem() && saves_.ExistsGame(2));
        saves_.LoadSystem();
        EXPECT_EQ(5, saves_.System().BgmLevel);
        host::dialogs::AddAnswer(0);
        saves_.LoadGame(2);
        ExpectPlayed();
    }
}

TEST_F(SaveTest, OnlyAGameThatCanBePlayedBecomesTheBackup) {
    saves_.NewSystem();
    Play();
    saves_.SaveGame();
    saves_.LoadGame(2);
    game_.Frames(2);
    EXPECT_FALSE(RecordStore::ExistBackup(0, 3));
    // A failed paint while the game is being proved keeps it from becoming the backup.
    ++IApplication::FailedPaints;
    Prove();
    EXPECT_FALSE(RecordStore::ExistBackup(0, 3));

    saves_.LoadGame(2);
    // These bytes, loaded and then proved, become the backup, and not those of the later save with
    // lngs[0] = 1. Restoring puts the backup in the record's place, where it can be compared.
    const Bytes loaded = RecordStore::ReadRecord(0, 3);
    saves_.Save()->lngs[0] = 1;
    saves_.SaveGame();  // nobody knows yet whether this one loads
    Prove();
    ASSERT_TRUE(RecordStore::Restore(0, 3));
    EXPECT_EQ(loaded, RecordStore::ReadRecord(0, 3));
}

TEST_F(SaveTest, TextsThatComeAfterThePacksOutliveTheNextSave) {
    saves_.NewSystem();
    Play();
    int id = -1;
    // Registered after the packs were made, and only in the first save, so the second one must not
    // drop the id although nothing registers it again.
    saves_.onPostPack = [&] { id = TextTable::Regist(u"note"); };
    saves_.SaveGame();
    saves_.onPostPack = nullptr;
    saves_.SaveGame();
    EXPECT_EQ(Text(u"note"), TextTable::Get(id));
}

TEST_F(SaveTest, AFaultOfTheGameIsNoDamage) {
    saves_.NewSystem();
    saves_.SaveSystem();
    saves_.LoadSystem();
    // The backup holds 3 from the load above and the record will hold 5, so reading 5 at the end
    // shows that the exception did not make the record give way to its backup.
    saves_.System().BgmLevel = 5;
    saves_.SaveSystem();
    saves_.refusesSystem = true;
    EXPECT_THROW(saves_.LoadSystem(), port::InvalidOperationException);
    EXPECT_TRUE(RecordStore::ExistBackup(0, 0));
    saves_.refusesSystem = false;
    saves_.LoadSystem();
    EXPECT_EQ(5, saves_.System().BgmLevel);
}

TEST_F(SaveTest, ANewGameKeepsNoNoticeAndKnowsNoStrangeZone) {
    saves_.NewSystem();
    Make<TfPopupMessageComponent>()->Add({.text = u"old", .script = Make<ScriptData>()});
    Play();
    EXPECT_EQ(0, TfPopupMessageComponent::Count());
    saves_.Save()->SetTimeZone(u"No/Where");
    EXPECT_EQ(JTimeZone::GetDefault().UtcOffset(), TimeUtil::TimeZone().UtcOffset());
}

TEST_F(SaveTest, RecordsOfOlderVersionsKeepTheDefaultsOfNewValues) {
    struct Old : TfSaveData {
        Old() : TfSaveData(Property({}, {3}, {}, {}, {Bytes{7}})) {}
    };
    struct New : TfSaveData {
        New() : TfSaveData(Property({}, {1, 2}, {4}, {u"a"}, {Bytes(), Bytes{8}})) {}
    };
    New now;
    // Values are matched by position: the old 3 and {7} replace 1 and the empty block, and what
    // the old save lacks keeps its default, here 2, 4 and {8}.
    now.Load(Old().Save());
    EXPECT_THAT(ToArray<int>(now.ints), ElementsAre(3, 2));
    EXPECT_EQ(4, now.lngs[0]);
    EXPECT_EQ(Bytes{7}, now.bins[0]);
    EXPECT_EQ(Bytes{8}, now.bins[1]);
    Old before;
    before.Load(now.Save());
    EXPECT_TRUE(before.lngs.empty() && before.strs.empty()) << "it knows no such values";
    EXPECT_THROW(now.Load(Bytes(10)), port::Exception);
}

// --- Packs -------------------------------------------------------------------------------------------------

TEST_F(SaveTest, ListsAddUpTheSameThings) {
    const auto number = TfDataPack::Of(5, 2);
    TfDataList list{0, {TfDataPack::Of(*Staff::Get(0), 2), number}};
    // Equal things add up and new ones go to the end: 2 + 3 of the first staff are 5, number and
    // its clone are 2 + 2 = 4. Of(5) is not added to number but stays a pack of its own.
    list.Merge({0,
                {TfDataPack::Of(*Staff::Get(0), 3), TfDataPack::Of(*Staff::Get(1)), number->Clone(),
                 TfDataPack::Of(5)}});
    std::vector<int> counts;
    for (const auto& pack : list.List)
        counts.push_back(pack->Num());
    EXPECT_THAT(counts, ElementsAre(5, 4, 1, 1));

    // Sorted, the keys 3, 1, 3, 2 become 1, 2, 3, 3. The two packs with 3 must land at 2 and 3 in
    // their former order, so the sort has to be stable.
    for (std::size_t i = 0; i < 4; i++)
        list.List[i]->Sort = std::vector{3, 1, 3, 2}[i];
    const auto first = list.List[0], third = list.List[2];
    list.Sort(true);
    EXPECT_EQ(first, list.List[2]);
    EXPECT_EQ(third, list.List[3]);
}

TEST_F(SaveTest, AnObjectInAPackMayHoldAnother) {
    struct Box : PackObject {
        Ref<TfDataPack> content = TfDataPack::Of(0);

        Text ClassName() const override { return u"Box"; }
        void Serialize(OutputStream& stream) const override { content->Serialize(stream); }
        void Deserialize(InputStream& stream) override { content->Deserialize(stream); }
    };
    TfDataPack::Objects().Add(port::ClassInfo<PackObject>::Of<Box>(u"Box"));
    saves_.NewSystem();
    Play();
    const auto outer = Make<Box>(), inner = Make<Box>();
    inner->content = TfDataPack::Of(7);
    outer->content = TfDataPack::Of(TfDataPack::Thing(Ref<PackObject>(inner)));
    saves_.goods.List = {TfDataPack::Of(TfDataPack::Thing(Ref<PackObject>(outer)))};
    saves_.SaveGame();
    saves_.LoadGame(2);
    EXPECT_TRUE(*saves_.goods.List.at(0)->Get<Box>()->content->Get<Box>()->content == 7);
}

TEST_F(SaveTest, AnObjectWithANumberIsFoundAgainAndNotCopied) {
    struct Cat : PackObject {
        Text ClassName() const override { return u"Cat"; }
        // Fails the test when called: a cat with a number must be saved by that number, without
        // its content.
        void Serialize(OutputStream& /*stream*/) const override { ADD_FAILURE(); }
        void Deserialize(InputStream& /*stream*/) override {}
    };
    // Has to be static, because the local class Pack below could not use an ordinary local
    // variable.
    static const Ref<PackObject> cat = Make<Cat>();
    struct Pack : TfDataPack {
        int DataToId(const PackObject& /*data*/) const override { return 7; }
        Ref<PackObject> DataFromId(const Text& name, int id) const override {
            return name == u"Cat" && id == 7 ? cat : nullptr;
        }
    };
    // Puts the former binding back at the end of the test; Types::DataPack is shared, and the Bind
    // below would otherwise affect later tests.
    const Temporarily restore(TarvexEngine::Types::DataPack, TarvexEngine::Types::DataPack);
    TarvexEngine::Types::DataPack.Bind<Pack>();
    saves_.NewSystem();
    Play();
    saves_.goods.List.push_back(TfDataPack::Of(TfDataPack::Thing(cat)));
    saves_.SaveGame();
    saves_.LoadGame(2);
    EXPECT_EQ(Staff::Get(1), saves_.goods.List.at(0)->Get<Staff>().Get());
    EXPECT_EQ(cat, saves_.goods.List.at(2)->Get<PackObject>());
}

}  // namespace
}  // namespace tarvex::framework

/*
 * Tests how slots are saved, loaded, refused, backed up and set aside. The Saves fixture plays a
 * while, saves into slot 0 and keeps the bytes in good_. Tests damage a copy of them through
 * Write(), or let several slots compete, and then look at the loaded game or at the files in rs.
 * Slot n is record n + 1, and a game of slot 0 is saved automatically into slot 2, the file 0003.
 * Since the game is global, several tests put the good record back after a refusal and load it.
 */
#include "game/turn/SaveManager.h"

#include "base/io/RecordStore.h"
#include "base/io/Sealed.h"
#include "base/port/JRandom.h"
#include "base/text/Language.h"
#include "base/text/TypedText.h"
#include "game/data/Data.h"
#include "game/data/Nicknames.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/state/CElapsedTime.h"
#include "game/state/ExNumber.h"
#include "game/state/SaveFields.h"
#include "game/store/Topics.h"
#include "game/store/business/RivalManager.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"
#include "host/Dialogs.h"
#include "host/Files.h"
#include "tests/support/NoThreads.h"
#include "tests/support/game/GameFixture.h"
#include "tests/support/game/StoreKit.h"

namespace game {
namespace {

/// In the middle of a busy day, just saved.
class Saves : public support::GameFixture {
  protected:
    Saves() {
        game.NewStockedGame();
        game.Steps(1500);
        game.Save();
        good_ = RecordStore::ReadRecord(0, 1);
    }

    static std::unique_ptr<SaveData> Unpacked(const Bytes& record) {
        auto data = std::make_unique<SaveData>();
        data->Load(record);
        return data;
    }
    /// With a checksum that fits, which is the damage that gets furthest.
    template <class Damage>
    void Write(Damage damage) {
        // Starts from good_ each time, so the damage of one call doesn't add to that of the next.
        // A damage that does nothing puts the good record back.
        const auto data = Unpacked(good_);
        damage(*data);
        RecordStore::WriteRecord(0, 1, data->Save());
    }
    /// False when it is refused, which must leave no game.
    static bool Loads() {
        // With the backup in use, a damaged slot could still be loaded from it, and the refusal
        // wouldn't show.
        const Temporarily noBackup(TfSaveManager::UseBackup, false);
        try {
            SaveManager::GetInstance()->LoadGame(0);
            return true;
        } catch (const Exception&) {
            EXPECT_EQ(S::Current(), nullptr);
            EXPECT_FALSE(MapManager::GetInstance().world_);
            return false;
        }
    }

    // Set once, by the constructor, and the source of each damaged record.
    Bytes good_;
};

TEST_F(Saves, ALoadedGameIsSavedAsTheSameBytesAndGoesOn) {
    SaveManager::GetInstance()->LoadGame(0);
    SaveManager::GetInstance()->SaveGame();
    const auto before = Unpacked(good_), after = Unpacked(RecordStore::ReadRecord(0, 1));
    // Block by block, so that a failure names the part that changed.
    for (std::size_t block = 0; block < before->bins.size(); block++)
        EXPECT_TRUE(before->bins[block] == after->bins[block]) << "block " << block;
    EXPECT_EQ(before->bins[SaveData::SAVEB_STRTBLE], Bytes(4));
    // The two sizes pin the layout. A field added by mistake would be written and read back alike,
    // and the comparison above wouldn't notice it.
    if (!PlayerData::HaveTablesGrown()) {  // their lists have no counts
        EXPECT_EQ(before->bins[SaveData::SAVEB_MAPMANAGER]->size(), 56U);
        EXPECT_EQ(before->bins[SaveData::SAVEB_RECORD]->size(), 11504U);
    }

    game.Load();
    const std::int64_t sold = PlayerData::GetInstance().GetOverallSellProductNum(-1);
    game.Steps(1500);
    EXPECT_GT(PlayerData::GetInstance().GetOverallSellProductNum(-1), sold);
}

TEST_F(Saves, PeopleAreCalledInThePlayersLanguageUnlessTheyWereRenamed) {
    const Text source = Data::customerData[1].name_;
    const auto languages = Language::TranslateIntoEach(std::vector{source});
    // Two different translations are needed, or the loop below would prove nothing about the
    // language.
    ASSERT_EQ(languages.size(), 2U);
    EXPECT_NE(languages[0][0], languages[1][0]);
    for (const auto& translated : languages) {
        // As older games kept it, whatever their language
        Data::customerData[1].nickName_ = translated[0];
        Data::clerkData[2].nickName_ = u"Sam";
        // SetNickname tells whether something changed: Momo is new for customer 3, then it isn't.
        // Customer 4 may have the same name, and goes back to his own right after.
        EXPECT_TRUE(SetNickname(Data::customerData[3], u"Momo"));
        EXPECT_FALSE(SetNickname(Data::customerData[3], u"Momo"));
        EXPECT_TRUE(SetNickname(Data::customerData[4], u"Momo"));
        EXPECT_TRUE(SetNickname(Data::customerData[4], Data::customerData[4].name_));
        game.Save();
        game.Load();
        // The nickname was stored as a translation of the name, so it counts as no nickname at all
        // and returns to the source text. Sam matches no name and stays.
        EXPECT_EQ(Data::customerData[1].nickName_, source);
        EXPECT_EQ(Data::clerkData[2].nickName_, AsTyped(u"Sam"));
        EXPECT_EQ(Data::customerData[3].nickName_, AsTyped(u"Momo"));
        EXPECT_EQ(Data::customerData[4].nickName_, Data::customerData[4].name_);
        // Makes Momo a change again for the next language; otherwise the first SetNickname of that
        // round would answer false.
        EXPECT_TRUE(SetNickname(Data::customerData[3], u"Kim"));
    }
}

TEST_F(Saves, ANewGameInheritsNothing) {
    // Leaves traces in four places that outlive a game: the rivals, two tables and the waiting
    // events.
    RivalManager::GetInstance().rival_appear_num_ = 5;
    Data::productData[0].lv_ = 9;
    Data::chipModel[ChipModel::ID_SIGNBOARD].lv_ = 3;
    AppData::GetInstance().delayEvents_.emplace_back();
    AppData::NewGame(1, false);
    // Less than the 5 set above, not 0: how many rivals a new game begins with is left open here.
    EXPECT_LT(RivalManager::GetInstance().rival_appear_num_, 5);
    EXPECT_EQ(Data::productData[0].lv_ + Data::chipModel[ChipModel::ID_SIGNBOARD].lv_, 0);
    EXPECT_EQ(PlayerData::GetInstance().GetOverallSellProductNum(-1), 0);
    EXPECT_TRUE(AppData::GetInstance().delayEvents_.empty());
    EXPECT_EQ(std::pair(S::Hour(), S::ElapsedTime()), std::pair(8, std::int64_t{4320}));
}

TEST_F(Saves, TheSummaryIsOfTheSlotThatWasWritten) {
    // Taken before the year is changed. The summary of slot 0 has to keep it, although the running
    // game moves on to another slot.
    const int first = S::System::Save1Date;
    S::Year = 3;
    S::Money = 1234;
    S::strName = u"Corner";
    SaveManager::ChangeSlot(3);
    SaveManager::GetInstance()->AutoSave();
    // The automatic save isn't done when AutoSave returns, so the test waits until the slot has a
    // date; -1 means that it has none.
    ASSERT_TRUE(game.Until([] { return S::System::Auto2Date != -1; }));
    // In the date a year counts 10000, so going from year 1 to year 3 adds 20000.
    EXPECT_EQ(S::System::Auto2Date(), first + 20000);
    EXPECT_EQ(S::System::strAuto2Name(), u"Corner");
    EXPECT_EQ(std::pair(S::System::Save1Date(), S::System::Save2Date()), std::pair(first, -1));
}

TEST_F(Saves, AShortBlockOrAWildNumberIsRefusedButTheBooksMayBeLost) {
    const auto whole = Unpacked(good_);
    // Each block is cut to half its size in turn, beginning with the world. The one loss that a
    // load accepts is SAVEB_RECORD, the books.
    for (int block = SaveData::SAVEB_WORLD; block < std::ssize(whole->bins); block++) {
        Write([&](SaveData& data) { data.bins[block]->resize(data.bins[block]->size() / 2); });
        EXPECT_EQ(Loads(), block == SaveData::SAVEB_RECORD) << "block " << block;
    }
    // 1000 lies far outside what each of these three may be, so the load must check it before
    // using it.
    for (const int index : {SaveData::SAVEI_RANK, SaveData::SAVEI_MONTH, SaveData::SAVEI_CURRENT_MAP_ID}) {
        Write([&](SaveData& data) { data.ints[index] = 1000; });
        EXPECT_FALSE(Loads()) << index;
    }
    Write([](SaveData&) {});
    game.Load();
}

/// Its rows are as short as if each field had been added since.
TEST_F(Saves, WhatAnOldRowLacksKeepsItsFirstValue) {
    const int tables[] = {
        SaveData::SAVEB_CUSTOMERDATA,      SaveData::SAVEB_CLERKDATA,       SaveData::SAVEB_TUTORIALDATA,
        SaveData::SAVEB_EVENTDATA,         SaveData::SAVEB_PRODUCTDATA,     SaveData::SAVEB_ACHIEVEMENTDATA,
        SaveData::SAVEB_ALLIANCEDATA,      SaveData::SAVEB_RESIDENCEDATA,   SaveData::SAVEB_SPECIALREWARD,
        SaveData::SAVEB_COMPETITIONDATA,   SaveData::SAVEB_ITEMDATA,        SaveData::SAVEB_PEDDLERDATA,
        SaveData::SAVEB_TYPEDATA,          SaveData::SAVEB_ANNUALSALESDATA, SaveData::SAVEB_RIVALCLERKDATA,
        SaveData::SAVEB_REGULARREWARDDATA, SaveData::SAVEB_AREADATA,        SaveData::SAVEB_SLOT_DATA,
        SaveData::SAVEB_PROMOTEDATA};
    // Gives access to OnPack, by a pointer to a member that is called on the real manager; no
    // Packer is created.
    struct Packer : SaveManager {
        using SaveManager::OnPack;
    };
    const auto pack = [](int table) { return (SaveManager::GetInstance()->*&Packer::OnPack)(table); };
    for (const int table : tables) {
        Write([&](SaveData& data) {
            const Bytes old = *data.bins[table];
            InputStream rows{ByteView(old)};
            OutputStream shorter;
            // A block is a count and then, for each row, a number and the row's bytes with their
            // length. The count and the numbers are copied, and the bytes are replaced by none.
            int left = rows.ReadNumber<int>();
            for (shorter.WriteNumber(left); left > 0; left--) {
                shorter.WriteNumber(rows.ReadNumber<int>());
                // The old bytes are read just to get past them, to where the next row begins.
                StreamUtil::ReadBytes(rows);
                StreamUtil::WriteBytes(shorter, ByteView());
            }
            data.bins[table] = std::move(shorter).ToByteArray();
        });
        ASSERT_TRUE(Loads()) << "block " << table;
        // Packed before InitAllData(), which sets the tables anew. Rows that had nothing stored
        // must then pack to the same bytes as fresh ones.
        const Bytes loaded = pack(table);
        Data::InitAllData();
        EXPECT_TRUE(loaded == pack(table)) << "block " << table;
    }
}

TEST_F(Saves, WhatAnOlderVersionWasStillBuildingIsReady) {
    Building& room = support::store::PlaceAnywhere(470);
    // Puts the room into the state of an older save: it is being built and isn't among the break
    // rooms yet. The load has to add it and end the work.
    MapManager::GetInstance().RemoveMapBreakRoom(0, room);
    room.StartWorking(TfBuilding::WorkingModes::Build, 1080, false);
    // The load makes the world anew, so afterwards the room is looked up by its number and not
    // through the reference.
    const std::int64_t id = room.uId_;
    const auto charm = [] { return Topics::GetMapTopic(0, PlayerData::TOPICTYPE::BUILDING_CHARM); };
    const int before = charm();
    EXPECT_GT(before, 0);
    game.Save();
    game.Load();
    EXPECT_EQ(before, charm());
    EXPECT_FALSE(Checked(MapManager::GetInstance().GetBuildingByUid(id)).IsConstructing());
    EXPECT_EQ(2U, support::store::Map().breakRoom_.size());
}

TEST_F(Saves, AFieldMayBeAddedAmongOthers) {
    // The first values differ from each other and from the stored ones, so the results show which
    // field got which number.
    struct Person {
        int age = 30, mood = 7, shoes = 42;
    };
    const auto fields = [](auto& p, auto io) {
        io(p.age);
        // Has() goes by S::SavedataVersion. When the field is said to be missing, nothing is read
        // and the value stays as it is.
        if (io.Has(SaveVersion::FIRST)) io(p.mood);
        io(p.shoes);
    };
    const auto read = [&](std::initializer_list<int> stored) {
        OutputStream record;
        for (const int value : stored)
            record.WriteNumber(value);
        InputStream stream(record.View());
        Person person;
        fields(person, FieldReader(stream));
        return std::tuple(person.age, person.mood, person.shoes);
    };
    EXPECT_EQ(read({1, 2, 3}), std::tuple(1, 2, 3));
    S::SavedataVersion = 0;  // as while an older save is loaded
    // With {1, 3}, the 1 goes to age, mood is passed over and stays 7, and the 3 goes to shoes.
    // Without the question the 3 would land in mood, and nothing would be left for shoes.
    EXPECT_EQ(read({1, 3}), std::tuple(1, 7, 3));
}

TEST_F(Saves, ANewerSaveIsNeitherLoadedNorReplaced) {
    game.Load();
    // A loaded game has to run for kProvingFrames before its record is kept as the backup, so one
    // frame more makes sure that there is one.
    game.Frames(TfSaveManager::kProvingFrames + 1);
    Write([](SaveData& data) { data.ints[SaveData::SAVEI_SAVEDATA_VERSION] = SaveData::kVersion + 1; });
    const Bytes newer = RecordStore::ReadRecord(0, 1);
    // If the load asked about the backup, this answer would accept it, and the check of the record
    // below would find it replaced.
    host::dialogs::AddAnswer(0);  // it would be yes
    EXPECT_THROW(SaveManager::GetInstance()->LoadGame(0), NewerSaveException);
    EXPECT_EQ(RecordStore::ReadRecord(0, 1), newer);
    EXPECT_TRUE(RecordStore::ExistBackup(0, 1));
}

TEST_F(Saves, ThePlayerIsOfferedTheBackupOfADamagedSlot) {
    const std::int64_t money = Unpacked(good_)->lngs[SaveData::SAVEL_MONEY];
    game.Load();
    game.Frames(TfSaveManager::kProvingFrames + 1);
    // An empty block lacks even its count of rows, so the slot can't be loaded as it is.
    Write([](SaveData& data) { data.bins[SaveData::SAVEB_PROMOTEDATA]->clear(); });
    host::dialogs::AddAnswer(0);  // yes
    // Called directly and not through Loads(), which would turn the backup off.
    SaveManager::GetInstance()->LoadGame(0);
    EXPECT_EQ(S::Money(), money);
}

TEST_F(Saves, AnEmptyFileWithABackupIsListedWithItsDay) {
    game.Load();
    game.Frames(TfSaveManager::kProvingFrames + 1);
    game.Save();
    // The file of slot 0 is emptied behind the game's back. The summary can then come from nowhere
    // but the backup.
    host::files::Write(host::files::DataFolder() + "/rs/0001", "");
    EXPECT_EQ(SaveSummary::Read(0).value().date, S::System::Save1Date());
}

/// Whatever writes over it, and wherever the game came from.
TEST_F(Saves, ANewerSaveIsSetAsideToldOfOnceAndOffered) {
    SaveManager& saves = *SaveManager::GetInstance();
    // 600 steps on, the same career gives a record that is newer than good_.
    game.Steps(600);
    game.Save();
    const Bytes newer = RecordStore::ReadRecord(0, 1);
    // The slot that the game is loaded from, the slot that is written over, and what does the
    // writing. The first two replace the automatic save of a game from slot 0; the last saves by
    // hand into slot 0 a game that came from slot 2.
    const struct {
        int slot, replaced;
        std::function<void()> save;
    } ways[] = {
        {0, 2, [&] { EXPECT_EQ(saves.SaveForEnd(), SaveRecorder::AtEnd::Saved); }},
        {0, 2,
         [&] {
             saves.AutoSave();
             // The writing goes on after AutoSave returns, so it needs frames to start and then a
             // wait for its end.
             game.Frames(2);
             game.Until([&] { return !saves.IsWriting(); });
         }},
        {2, 0,
         [&] {
             SaveManager::ChangeSlot(0);
             saves.SaveGame();
         }},
    };
    for (const auto& [slot, replaced, save] : ways) {
        SCOPED_TRACE(&save - &ways[0].save);
        RecordStore::WriteRecord(0, slot + 1, good_);
        RecordStore::WriteRecord(0, replaced + 1, newer);
        game.Load(slot);
        // Taken before the saves, since FindNewer compares with the game as it was loaded.
        const SaveSummary loaded(Checked(S::Current()));
        for (const bool isFirst : {true, false}) {
            // Marks that the player has done something. Without a deed, a game counts as only
            // looked at and wouldn't replace the newer save.
            saves.CurrentVisit().NoteDeed();
            testing::internal::CaptureStderr();
            save();
            // The message is expected from the first save alone: the second finds the game's own
            // save in the slot and has nothing to set aside.
            const auto told = testing::HasSubstr("残しました");
            EXPECT_THAT(testing::internal::GetCapturedStderr(),
                        testing::Conditional(isFirst, told, Not(told)));
        }
        const auto offered = SaveManager::FindNewer(slot, loaded);
        ASSERT_TRUE(offered && offered->isKept);
        // Brings the kept bytes back into their slot. From then on that slot is the newest, so
        // nothing is offered beside it.
        saves.GoBackToKept(offered->file);
        EXPECT_EQ(RecordStore::ReadRecord(0, replaced + 1), newer);
        EXPECT_FALSE(SaveManager::FindNewer(replaced, offered->summary));
    }
}

TEST_F(Saves, ASaveThatWasSetAsideIsOfferedUntilTheOtherIsPlayedOn) {
    SaveManager& saves = *SaveManager::GetInstance();
    game.Steps(600);
    saves.SaveForEnd();
    const auto kept = host::files::Read(host::files::DataFolder() + "/rs/0003");
    for (const int sitting : {1, 2, 3}) {
        SCOPED_TRACE(sitting);
        game.Load();
        const auto newer = SaveManager::FindNewer(0, SaveSummary(Checked(S::Current())));
        // In the first sitting the newer save still lies in slot 2 itself. The save after a deed
        // sets it aside, so the second sitting is offered the kept one. When that sitting has been
        // played on as well, the third gets no kept one.
        EXPECT_EQ(newer && newer->isKept, sitting == 2);
        game.Frames(2);
        saves.SaveForEnd();
        EXPECT_TRUE(SaveManager::FindNewer(0, SaveSummary(Checked(S::Current())))) << "it was only looked at";
        saves.CurrentVisit().NoteDeed();
        saves.SaveForEnd();
    }
    // It is no longer offered, but its bytes are still there.
    EXPECT_TRUE(kept == host::files::Read(host::files::DataFolder() + "/rs/aside/0003-2"));
}

TEST_F(Saves, WhoGoesOnFromTheOlderSaveHasTheNewerOneFromThenOn) {
    SaveManager& saves = *SaveManager::GetInstance();
    // Slot 2 gets the older state, and slot 0 is then saved 600 steps later.
    saves.SaveForEnd();
    game.Steps(600);
    game.Save();
    game.Load(2);
    const auto isAsked = [] {
        return SaveManager::FindNewer(2, SaveSummary(Checked(S::Current()))).has_value();
    };
    EXPECT_TRUE(isAsked());
    saves.CurrentVisit().NoteDeed();
    saves.SaveForEnd();
    game.Load(2);
    EXPECT_FALSE(isAsked());
    // Slot 2 now counts as the newer one although its game is some 600 steps behind: what matters
    // is that it was played on, not how far it is.
    EXPECT_TRUE(SaveManager::FindNewer(0, *SaveSummary::Read(0))) << "who goes back to the other one is";
}

TEST_F(Saves, ALaterPlaythroughIsNewerThanAnOldCareer) {
    SaveManager& saves = *SaveManager::GetInstance();
    // The old career is in year 10 and the new game has just begun, so comparing dates alone would
    // pick the wrong one.
    S::Year = 10;
    game.Save();
    const SaveSummary career(Checked(S::Current()));
    game.NewQuietGame();
    saves.SaveForEnd();
    const Bytes begun = RecordStore::ReadRecord(0, 3);
    EXPECT_TRUE(SaveSummary(Checked(S::Current())).IsNewerThan(career));
    game.Load();
    saves.CurrentVisit().NoteDeed();
    saves.SaveForEnd();
    // The career's save at the end replaced the new game in slot 2, which therefore had to be set
    // aside.
    EXPECT_EQ(SaveManager::ReadKept(2), begun);
    saves.GoBackToKept(2);
    game.Load(2);
    saves.SaveGame();
    SaveManager::ChangeSlot(0);
    saves.SaveGame();
    EXPECT_TRUE(SaveManager::ReadKept(0).empty()) << "that the player has agreed to";
}

/// The automatic save that a game finds beside the one that it was loaded from.
TEST_F(Saves, WhatCannotBeReadIsSetAside) {
    const std::string records = host::files::DataFolder() + "/rs/";
    // Loads slot 0, puts the given bytes where the automatic save goes, and saves. The files are
    // compared as they lie on the disk, since some can't be read as records. A missing file
    // differs from before and gives false.
    const auto leaves = [&](const Bytes& automatic, const std::string& aside) {
        game.Load();
        RecordStore::WriteRecord(0, 3, automatic);
        const auto before = host::files::Read(records + "0003");
        SaveManager::GetInstance()->CurrentVisit().NoteDeed();
        EXPECT_EQ(SaveManager::GetInstance()->SaveForEnd(), SaveRecorder::AtEnd::Saved);
        EXPECT_FALSE(before == host::files::Read(records + "0003"));
        return before == host::files::Read(records + aside);
    };
    const auto newer = Unpacked(good_);
    newer->ints[SaveData::SAVEI_SAVEDATA_VERSION] = SaveData::kVersion + 1;
    // A save of the same game that isn't newer may be written over.
    EXPECT_FALSE(leaves(good_, "aside/0003"));
    EXPECT_TRUE(leaves(newer->Save(), "aside/0003"));
    // The name 0003 is taken by the save of the step before, so this one gets -2 instead of
    // replacing it.
    EXPECT_TRUE(leaves(Bytes{1, 2, 3}, "aside/0003-2"));
}

TEST_F(Saves, AYearBeginsWithABackupOrWithoutOne) {
    const std::string backup = host::files::DataFolder() + "/rs/0001_backup";
    const auto endTheYear = [&] {
        const int year = S::Year;
        // The calendar and the elapsed time are both moved to the last moments of the year: in
        // year 1, to two frames before YEAR_FRAME. Four steps then cross into the next year.
        S::Month = 3, S::Week = 3, S::Hour = 23;
        S::ElapsedTime = year * CElapsedTime::YEAR_FRAME - 2;
        game.Steps(4);
        EXPECT_EQ(S::Year(), year + 1);
    };
    {
        // Without threads the backup can't be left to the background, so it has to be on the disk
        // when the steps are over. The block ends before the second year, which has threads again.
        const support::NoThreads refused;
        endTheYear();
        EXPECT_TRUE(host::files::IsFile(backup)) << "it is written at once";
    }
    host::files::Remove(backup);
    // A folder with something in it now stands where the backup should go, so writing it fails.
    // The year has to begin all the same.
    host::files::MakeFolder(backup + "/in the way");
    endTheYear();
}

TEST(SystemRecord, IsCalledDamagedInThePlayersLanguage) {
    const support::TempFolder data;
    // Has to be there before the game is made, since the damage is reported while the game starts.
    host::files::Write((data.Path() / "rs/0000").string(), "no record");
    testing::internal::CaptureStderr();
    const support::Game game({.english = true, .data = data.Path().string()});
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("The data is damaged."));
}

TEST_F(Saves, WhateverItsBytesASlotIsRefusedOrPlays) {
    // A fixed seed, so that a round that fails can be repeated.
    JRandom random(7);
    const int blocks = static_cast<int>(Unpacked(good_)->bins.size());
    // Each block has three turns: with 30 blocks, rounds 5, 35 and 65 would hit the same one with
    // different bytes.
    for (int round = 0; round < 3 * blocks; round++) {
        SCOPED_TRACE(round);
        Write([&](SaveData& data) {
            Bytes& block = *data.bins[round % blocks];
            // Up to three bytes are replaced, and an empty block is left alone, as there is no
            // place to draw in it.
            for (int i = 0; i < 3 && !block.empty(); i++)
                block[random.NextInt(static_cast<int>(block.size()))] =
                    static_cast<std::uint8_t>(random.NextInt(256));
        });
        // Both outcomes are right. A slot that is accepted, however, must then also run.
        if (!Loads()) continue;
        game.Load();
        game.Steps(60);
        game.Frames();
    }
    Write([](SaveData&) {});
    game.Load();
}

/// Random bytes seldom hit a task: most of the world is its maps.
TEST_F(Saves, ATaskWithTooFewOrWildNumbersIsRefusedOrRuns) {
    using T = HumanTask;
    std::vector<int> ids{T::ID_MOVE,       T::ID_WAIT,        WorldTaskController::ID_FUKIDASHI,
                         T::ID_ROUTE,      T::ID_QUEUE,       T::ID_DIR,
                         T::ID_ROUTE_GRID, T::ID_ROUTE_GROUP, T::ID_TRACE};
    for (int id = 0; id <= T::ID_DELIVERY; id++)
        ids.push_back(id);
    // From no numbers at all, through too few, to values far beyond a map.
    const std::vector<std::vector<XInt>> damages{
        {}, {1}, {1, 1}, {0, 0, 0, 1, 0}, {0, 0, 0, 1, 0, 9, 1, 1}, {9999, 9999, 9999, 9999, 9999, 9999}};
    for (const int id : ids) {
        for (const std::vector<XInt>& numbers : damages) {
            SCOPED_TRACE(testing::Message() << "task " << id << " with " << numbers.size());
            const auto task = Make<Task>(Id(id, u"ID", u"HumanTask"), numbers);
            ByteArrayOutputStream saved;
            // task_->Deserialize() reads a flag before the task itself, so a true has to stand in
            // front.
            StreamUtil::WriteBoolean(saved, true);
            task->Serialize(saved);
            for (const Ref<Human>& person : MapManager::GetInstance().world_->GetObjects<Human>()) {
                InputStream stream(saved.View());
                try {
                    person->task_->Deserialize(stream);
                } catch (const IllegalFileException&) {
                    person->task_->Clear();
                    break;
                }
                EXPECT_NO_THROW(person->task_->Update());
            }
        }
    }
}

TEST_F(Saves, AllTheTasksOfADayCanBeReadBack) {
    // Each task is read back into the person it came from, so the day goes on with the tasks that
    // were read. A loss would be carried into the following steps as well.
    for (int step = 0; step < CElapsedTime::MONTH_FRAME; step += 3) {
        game.Steps(3);
        for (const Ref<Human>& person : MapManager::GetInstance().world_->GetObjects<Human>()) {
            ByteArrayOutputStream saved;
            person->task_->Serialize(saved);
            InputStream stream(saved.View());
            ASSERT_NO_THROW(person->task_->Deserialize(stream));
        }
    }
}

TEST_F(Saves, ASlotWithHalfARouteIsRefused) {
    const Ref<Human> person = HumanManager::GetInstance().GetClerkList(-1).at(0);
    // The task gets into the record by an ordinary save, with a checksum that fits. The refusal
    // therefore has to come from reading the task.
    person->task_->Add(Make<Task>(HumanTask::ID_ROUTE_GRID, std::vector<XInt>{0, 0, 0, 1, 0, 2, 1, 1}));
    SaveManager::GetInstance()->SaveGame();
    EXPECT_FALSE(Loads());
    Write([](SaveData&) {});
    game.Load();
}

TEST_F(Saves, WhatWouldFailOnlyInPlayIsRefused) {
    PlayerData& player = PlayerData::GetInstance();
    // Each one spoils the running game, which then saves without complaint. The load has to
    // notice, as the error would otherwise show up much later in play.
    const std::function<void()> damages[] = {
        [] { S::Year = 0; },
        [] { MapManager::GetInstance().GetMap(CountStores() - 1).Id = 99; },
        [&] { player.AddCustomerDreamPopup(0, 9999, 0); },
        [&] { player.AddPlayerGarbagePopup(0, 9999, 0); },
        [&] { player.competition_current_id_ = 9999; },
        [&] { player.flg_game.Set(PlayerData::GAME_IS_COMPETING); },
    };
    for (const auto& damage : damages) {
        damage();
        SaveManager::GetInstance()->SaveGame();
        EXPECT_FALSE(Loads()) << &damage - damages;
        // The refusal has left no game, and the next damage needs a good one to work on. Hence the
        // ASSERT.
        Write([](SaveData&) {});
        ASSERT_TRUE(Loads());
    }
    game.Load();
}

TEST(ExNumber, WrapsAtItsWidth) {
    // 300 - 256 = 44 is what a byte keeps, while the text still shows the 300 it was made from.
    ExByte byte(300);
    EXPECT_EQ(std::pair(int{byte.Get()}, byte.ToString()), std::pair(44, Text(u"300")));
    // 44 + 84 = 128 is one more than a signed byte holds and becomes -128; after the addition the
    // text shows the wrapped value too.
    byte.Add(84);
    EXPECT_EQ(byte.ToString(), u"-128");
    // Adding 1 to the greatest value wraps to the smallest. It happens in the copy, and wide must
    // keep its own value.
    ExLong wide(INT64_MAX), copy;
    copy.Set(wide).Add(1);
    EXPECT_EQ(std::pair(wide.Get(), copy.Get()), std::pair(INT64_MAX, INT64_MIN));
}

}  // namespace
}  // namespace game

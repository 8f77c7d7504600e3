// From the start of the program into the store, by touch.
#include "base/app/IApplication.h"
#include "base/io/RecordStore.h"
#include "base/io/Storage.h"
#include "base/resources/SoundPlayer.h"
#include "base/text/TypedText.h"
#include "framework/world/WorldComponent.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/SubFormDialog.h"
#include "game/screens/boot/SubFormSaveSlot.h"
#include "game/screens/boot/SubFormSecondGameSelect.h"
#include "game/screens/boot/SubFormSetting.h"
#include "game/screens/main/GameForm.h"
#include "game/shell/GamePad.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/HumanManager.h"
#include "game/turn/SaveManager.h"
#include "game/turn/SecondGameManager.h"
#include "host/Display.h"
#include "tests/support/game/ScreenDriver.h"

#include <sys/wait.h>
#include <unistd.h>
#include <filesystem>

namespace game {
namespace {

// The first and last are element ids of the two lists. The middle two are rows that each slot page
// has, the suspended game above the saved one.
constexpr int kSaveList = 6, kSuspended = 0, kSaved = 1, kBonusList = 4;

/// One run of the program on a folder of the player's.
struct Sitting {
    explicit Sitting(const support::TempFolder& data, int width = 480, int height = 854)
        : game({.width = width, .height = height, .data = data.Path().string()}) {}
    // Faults that a test expects must be taken before this point, or they fail it here.
    ~Sitting() { EXPECT_THAT(screen.record.TakeFaults(), testing::IsEmpty()); }

    static Text TopName() { return support::Game::Top()->ClassName(); }
    void Await(const Text& name) {
        // Throws instead of recording a failure, because the steps that follow would press buttons
        // on the wrong screen. In an earlier run the exception also ends the child's play.
        if (!game.Until([&] { return TopName() == name; }, 100))
            throw std::runtime_error(TopName().ToUtf8() + " is on top, not " + name.ToUtf8());
        screen.Settle();
    }
    void AwaitStore() {
        const FormManager& forms = FormManager::GetInstance();
        // The store is known by its form lying at the bottom of the stack, since other forms may
        // open over it as it starts.
        if (!game.Until([&] { return forms.GetDownForm() == AppData::GetInstance().gameForm_; }, 100))
            throw std::runtime_error("no store, but " + TopName().ToUtf8());
        game.Frames(20);
    }
    void OpenSlots(int slot = 0) {
        game.Until([] { return SubFormEx::GetTouchComponent(Key::_0) != nullptr; });
        screen.TapButton(Key::_0);
        Await(u"SubFormSaveSlot");
        // There are two pages, so one turn back from page 0 wraps round to page 1.
        if (screen.Top().pageNum_ != slot) screen.TapButton(Key::_9);
    }
    void OpenSlot(int slot, const Text& next) {
        OpenSlots(slot);
        screen.ChooseRow(kSaveList, kSaved);
        Await(next);
    }
    void Answer(Key::ID button, const Text& next) {
        screen.TapButton(button);
        Await(next);
    }
    void ChooseFirstArea() {
        Answer(Key::_0, u"SubFormMapSelect");
        // The presses on the map aren't awaited by name one by one. AwaitStore at the end is what
        // tells whether they led into the store.
        screen.TapButton(Key::USER1);
        game.TapValue(Key::USER1);
        game.TapValue(Key::USER1);
        AwaitStore();
    }

    support::Game game;
    support::ScreenDriver screen{game};
};

class Start : public testing::Test {
  protected:
    /// A process has only one run of the program, so this one gets its own.
    void Earlier(const std::function<void(Sitting&)>& play) {
        // The child works on a copy of this process's memory, so only the files in the data folder
        // and the exit status come back. The callers do this before they build a Sitting of their
        // own, so the child inherits no running game.
        const pid_t child = fork();
        if (child == 0) {
            // An exception that left this function would land in the test framework's copy inside
            // the child, which would then go on to run the remaining tests a second time.
            try {
                Sitting first(data);
                play(first);
            } catch (const std::exception& error) {
                ADD_FAILURE() << error.what();
            }
            // _exit doesn't flush the standard streams, so the messages of failed checks would be
            // lost without this. It also skips the exit handlers and static destructors that the
            // child has inherited from its parent.
            std::fflush(stdout);
            _exit(HasFailure());
        }
        // Any value but 0 will do: if waitpid fails, the check below fails as well.
        int status = -1;
        waitpid(child, &status, 0);
        ASSERT_EQ(status, 0);
    }
    /// Slot 1 is saved with 111, and suspended in year 2 with 222.
    void SaveEarlier() {
        Earlier([](Sitting& s) {
            s.OpenSlot(1, u"SubFormNewGame");
            s.ChooseFirstArea();
            s.game.CloseScreens();
            S::Money = 111;
            s.game.Save();
            s.game.Steps(30);
            // The later year makes the suspended game the newer of the two, which the questions
            // asked on loading depend on.
            S::Year = 2;
            S::Money = 222;
            SaveManager::GetInstance()->CurrentVisit().NoteDeed();
            AppData::AutoSave();
            // The automatic save goes on over later frames. The child must not exit before
            // Auto2Date shows that it is complete.
            s.game.Until([] { return S::System::Auto2Date != -1; }, 100000);
        });
    }
    /// While the result lives that record can't be written, since a folder has taken the place of its file.
    [[nodiscard]] auto Obstruct(int record) const {
        namespace fs = std::filesystem;
        const std::string name = RecordStore::GetFileName(AppData::RS_SYSTEM, record).ToUtf8();
        fs::path file;
        for (const auto& entry : fs::recursive_directory_iterator(data.Path())) {
            if (entry.path().filename() == name) file = entry.path();
        }
        // The file is moved aside, not deleted, so that it can come back as it was. The name
        // "aside" is shared, so only one obstacle may exist at a time.
        fs::rename(file, data.Path() / "aside");
        // The folder gets something inside it, because an empty one could be removed or replaced
        // by a simple file operation.
        fs::create_directories(file / "taken");
        // The paths are captured by value, since the locals are gone when this runs. The folder
        // has to go first to free the name for the file.
        return Finally([file, aside = data.Path() / "aside"] {
            fs::remove_all(file);
            fs::rename(aside, file);
        });
    }
    /// The player is told and goes on; the log has the reason.
    static void ExpectFailure(Sitting& s, const Text& message, const Text& next) {
        s.Await(u"SubFormDialogOK");
        EXPECT_TRUE(s.screen.Shows(message));
        // Taking the faults here also keeps the expected errors from failing the check in
        // Sitting's destructor.
        EXPECT_THAT(s.screen.record.TakeFaults(), testing::Each(testing::StartsWith("error: ")));
        s.Answer(Key::_0, next);
    }
    /// Its second playthrough has 480 points to spend.
    static void FinishAGame(Sitting& s) {
        AppData::NewGame(0, false);
        S::Money = 1'000'000;
        S::System::GameEnding = 1;
        S::System::Highscore = 6000;
        // Four products, counted again at the end of the playthrough test to see that they were
        // carried over.
        Data::customerData[0].dreamProductIdBought_ = {1, 2, 3, 4};
        SecondGameManager::GetInstance().CreateSecondGameParam();
        s.game.Frames();
    }
    static int RowOf(int bonusId) {
        // Works only while the bonus screen is on top. A bonus that isn't offered gives the number
        // of offers, one past the last row.
        const auto& offers = support::Game::Top<SubFormSecondGameSelect>()->offers_;
        return static_cast<int>(std::ranges::find(offers, bonusId, [](auto& o) { return o.bonus->id_; }) -
                                offers.begin());
    }

    support::TempFolder data;
};

TEST_F(Start, ANewGameTakesItsNameLookAndArea) {
    Sitting s(data);
    s.OpenSlots(1);
    s.screen.ChooseRow(kSaveList, kSuspended);  // there is none
    s.screen.ChooseRow(kSaveList, kSaved);
    s.Await(u"SubFormNewGame");
    s.screen.TapButton(Key::_3);
    s.screen.TapButton(Key::_8);
    s.game.TapValue(Key::_1);
    s.game.Frames(10);
    // The field opens with a name already in it, which has to be emptied before typing.
    for (int i = 0; i < 10; ++i)
        s.game.Key("backspace");
    s.game.Input("1 text Moon Mart");
    s.game.Frames(3);
    s.game.Key("return");
    s.game.Frames(30);
    EXPECT_TRUE(s.screen.Shows(u"Moon Mart"));

    s.Answer(Key::_0, u"SubFormMapSelect");
    s.screen.TapButton(Key::USER1);
    s.screen.Back();
    s.Await(u"SubFormNewGame");
    // Read after the detour to the map and back, so the difference below is the price of the one
    // area that is really taken.
    const std::int64_t money = S::Money;
    s.ChooseFirstArea();

    const PlayerData& player = PlayerData::GetInstance();
    EXPECT_EQ(S::strName(), AsTyped(u"Moon Mart"));
    EXPECT_EQ(S::Money(), money - Data::areaData[0].GetPrice());
    EXPECT_EQ(std::tuple(player.map_layout_[6], player.map_uniformType_[6]), std::tuple(1, 3));
    EXPECT_EQ(std::tuple(S::System::CurrentSave(), SaveManager::GetInstance()->Slot), std::tuple(1, 1));
    EXPECT_TRUE(Data::areaData[0].isOpenHereBefore());
    EXPECT_THAT(HumanManager::GetInstance().GetClerkList(0), testing::SizeIs(4));
    // The camera's centre is turned into a cell of the map, which must belong to the lot.
    const Location seen = GameForm::Map().GetCellLocation(GameForm::GetCamera().Center());
    EXPECT_TRUE(GameForm::Map().CheckLot(seen.Xi, seen.Yi)) << "the view begins at the store";
}

TEST_F(Start, KeysAloneLeadIntoTheStore) {
    Sitting s(data);
    s.game.Frames(60);
    s.screen.Keys("down return");
    s.Await(u"SubFormSaveSlot");
    s.screen.Keys("right");
    EXPECT_TRUE(s.screen.Shows(u"セーブスロット 2 / 2"));
    s.screen.Keys("down");
    // The focus may enter the list at either row, so another step is taken only if it isn't on the
    // saved game yet.
    if (s.screen.Top().GetList(kSaveList).GetSelectId() != kSaved) s.screen.Keys("down");
    s.screen.Keys("return");
    s.Await(u"SubFormNewGame");
    EXPECT_THAT(s.screen.OutOfReach(), testing::IsEmpty());
    s.Answer(Key::_0, u"SubFormMapSelect");
    EXPECT_THAT(s.screen.OutOfReach(), testing::IsEmpty());
    // Twelve steps bound the search for element 23. If the focus never gets there, AwaitStore
    // fails further down.
    for (int i = 0; i < 12 && s.screen.Top().keyFocus_.GetFocusUId() != 23; ++i)
        s.screen.Keys("down");
    s.screen.Keys("return");
    s.game.Key("return");
    s.AwaitStore();
    EXPECT_EQ(S::System::CurrentSave(), 1);
}

TEST_F(Start, BackLeadsToTheTitleWhichAsksBeforeItQuits) {
    Sitting s(data);
    s.OpenSlot(0, u"SubFormNewGame");
    s.screen.Back();
    s.Await(u"SubFormSaveSlot");
    s.screen.Back();
    s.Await(u"TitleForm");
    EXPECT_TRUE(s.game.Top()->IsArriving()) << "it opens anew";
    // The slot screen must be gone, not left lying under the title.
    EXPECT_EQ(FormManager::GetInstance().GetFormsNum(), 1);
    s.screen.PressSoft(SoftLabel::SYURYOU);
    s.Answer(Key::_1, u"TitleForm");
    s.screen.PressSoft(SoftLabel::SYURYOU);
    // The end of the program reaches the test as an exception out of the game's calls, so the
    // frames after the answer belong inside the lambda.
    EXPECT_THAT(
        [&] {
            s.screen.TapButton(Key::_0);
            s.game.Frames(30);
        },
        testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("has ended")));
}

TEST_F(Start, ASavedGameGoesOn) {
    SaveEarlier();
    Sitting s(data);
    s.OpenSlots(1);
    EXPECT_TRUE(s.screen.Shows(u"111円") && s.screen.Shows(u"222円") && s.screen.Shows(u"すこやかコンビニ"));
    s.screen.ChooseRow(kSaveList, kSaved);
    s.Await(u"SubFormSlotSelect");
    s.screen.Back();
    s.Await(u"SubFormSaveSlot");
    s.screen.ChooseRow(kSaveList, kSaved);
    s.Await(u"SubFormSlotSelect");
    // The saved game is older than the suspended one, so loading it asks first. Backing out
    // returns to the slot, and Key::_1 takes the old game with 111 all the same.
    s.Answer(Key::_0, u"SubFormDialog");
    EXPECT_TRUE(s.screen.Shows(u"新しい中断データがあります："));
    s.screen.Back();
    s.Await(u"SubFormSlotSelect");
    s.Answer(Key::_0, u"SubFormDialog");
    s.screen.TapButton(Key::_1);
    s.AwaitStore();
    EXPECT_EQ(S::Money(), 111);
}

TEST_F(Start, TheNewerSaveCanBeTakenInstead) {
    SaveEarlier();
    Sitting s(data);
    s.OpenSlot(1, u"SubFormSlotSelect");
    s.Answer(Key::_0, u"SubFormDialog");
    s.screen.Keys("down");  // where the keys begin
    s.game.Key("return");
    s.AwaitStore();
    EXPECT_EQ(S::Money(), 222);
}

TEST_F(Start, ASaveThatAnOlderGameSetAsideComesBack) {
    SaveEarlier();
    Earlier([](Sitting& s) {
        // File 1 is slot 1's save by hand, with 111. Suspending from it puts an older game in the
        // suspended place, and the newer one with 222 is no longer shown in the slot, though it
        // can still be taken back below.
        s.game.Load(1);
        s.game.Frames(2);
        SaveManager::GetInstance()->CurrentVisit().NoteDeed();
        SaveManager::GetInstance()->SaveForEnd();
    });
    Sitting s(data);
    s.OpenSlots(1);
    EXPECT_FALSE(s.screen.Shows(u"222円"));
    s.screen.ChooseRow(kSaveList, kSuspended);
    s.Await(u"SubFormDialog");
    EXPECT_TRUE(s.screen.Shows(u"新しいデータが残っています："));
    s.screen.TapButton(Key::_0);
    s.AwaitStore();
    EXPECT_EQ(S::Money(), 222);
}

TEST_F(Start, ASuspendedGameGoesOnAndIsSavedIntoItsSlot) {
    SaveEarlier();
    Sitting s(data);
    s.OpenSlots(1);
    s.screen.Keys("return down right right return");  // each page begins at the newer one
    s.AwaitStore();
    EXPECT_EQ(S::Money(), 222);
    s.game.CloseScreens();
    s.game.Save();
    // The suspended game began from slot 1, so saving it by hand replaces the 111 there.
    EXPECT_EQ(std::tuple(S::System::CurrentSave(), S::System::Save2Money()), std::tuple(1, 222));
}

TEST_F(Start, OverwritingAndDeletingAreAskedFirst) {
    SaveEarlier();
    Sitting s(data);
    s.OpenSlot(1, u"SubFormSlotSelect");
    // Both overwriting and deleting can be declined, which leads back to the slot with nothing
    // changed.
    for (const Key::ID button : {Key::_1, Key::_2}) {
        s.Answer(button, u"SubFormDialog");
        s.Answer(Key::_1, u"SubFormSlotSelect");
    }
    s.Answer(Key::_1, u"SubFormDialog");
    // The saves by hand are files 0 and 1 and the suspended games files 2 and 3, so slot 1 has
    // files 1 and 3.
    const Text saved = SaveSummary::Read(1)->GetDay(), suspended = SaveSummary::Read(3)->GetDay();
    EXPECT_TRUE(s.screen.Shows(Concat(suspended, saved))) << "the new game will replace both";
    s.Answer(Key::_0, u"SubFormNewGame");
    s.screen.Back();
    s.Await(u"SubFormSaveSlot");
    EXPECT_TRUE(s.screen.Shows(u"111円"));  // until the new game is saved

    s.screen.ChooseRow(kSaveList, kSaved);
    s.Await(u"SubFormSlotSelect");
    s.Answer(Key::_2, u"SubFormDialog");
    s.Answer(Key::_0, u"SubFormSaveSlot");
    // Deleting takes only the save by hand; the suspended game stays in the slot.
    EXPECT_TRUE(s.screen.Shows(u"空きスロット") && s.screen.Shows(u"222円"));
    EXPECT_FALSE(std::filesystem::exists(data.Path() / "rs/0002"));

    const auto answer = [&](Key::ID button, const Text& next) {
        s.screen.ChooseRow(kSaveList, kSaved);
        s.Await(u"SubFormDialog");  // a new game would soon replace the suspended one
        s.Answer(button, next);
    };
    answer(Key::_1, u"SubFormSaveSlot");
    answer(Key::_0, u"SubFormNewGame");
}

TEST_F(Start, ADamagedSaveIsToldAndLeavesTheOthersPlayable) {
    SaveEarlier();
    Sitting s(data);
    // Its checksum is right, and it breaks off in the middle.
    Bytes record = RecordStore::ReadRecord(AppData::RS_SYSTEM, AppData::RSSYS_SAVE2);
    record.resize(record.size() / 2);
    RecordStore::WriteRecord(AppData::RS_SYSTEM, AppData::RSSYS_SAVE2, record);
    s.OpenSlot(1, u"SubFormSlotSelect");
    s.Answer(Key::_0, u"SubFormDialogOK");
    EXPECT_TRUE(s.screen.Shows(u"ロードに失敗しました"));
    EXPECT_THAT(s.screen.record.TakeFaults(), testing::Each(testing::StartsWith("error: ")));
    // A load that broke off must leave neither a half-read save nor a world behind.
    EXPECT_FALSE(SaveManager::GetInstance()->Save() || MapManager::GetInstance().world_);
    s.Answer(Key::_0, u"SubFormSaveSlot");
    // The title and the slot screen on top of it, with nothing of the failed store in between.
    EXPECT_EQ(FormManager::GetInstance().GetFormsNum(), 2);
    s.screen.ChooseRow(kSaveList, kSuspended);
    s.AwaitStore();
    EXPECT_EQ(S::Money(), 222);
    EXPECT_THAT(s.screen.record.TakeFaults(), testing::Each(testing::StartsWith("error: ")));
}

TEST_F(Start, TheSlotsShowWhatTheFilesAre) {
    SaveEarlier();
    Sitting s(data);
    Storage::Delete(Storage::MEDIA_RECORDSTORE,
                    RecordStore::GetFileName(AppData::RS_SYSTEM, AppData::RSSYS_AUTO2));
    RecordStore::WriteRecord(AppData::RS_SYSTEM, AppData::RSSYS_SAVE2, Bytes{1});
    // The system record now says that there is no save, while an unreadable file lies there. The
    // slot has to go by the file.
    S::System::Save2Date = -1;
    s.OpenSlots(1);
    EXPECT_TRUE(s.screen.Shows(u"中断データなし"));
    EXPECT_TRUE(s.screen.Shows(u"読めないセーブデータ"));
    EXPECT_THAT(s.screen.record.TakeFaults(), testing::Each(testing::StartsWith("error: ")));
}

TEST_F(Start, WhatCannotBeWrittenIsToldAndCanBeTriedAgain) {
    SaveEarlier();
    Sitting s(data);
    s.OpenSlot(1, u"SubFormSlotSelect");
    {
        // The obstacle lasts until the end of this block, so everything in it fails to write the
        // system record.
        const auto obstacle = Obstruct(AppData::RSSYS_SYSSAVE);
        s.Answer(Key::_2, u"SubFormDialog");
        s.screen.TapButton(Key::_0);
        ExpectFailure(s, u"セーブに失敗しました", u"SubFormSaveSlot");
        EXPECT_TRUE(s.screen.Shows(u"111円"));  // not deleted, then

        s.screen.TapButton(Key::_9);
        s.screen.ChooseRow(kSaveList, kSaved);
        ExpectFailure(s, u"ゲームを開始できませんでした", u"SubFormSaveSlot");
        EXPECT_EQ(FormManager::GetInstance().GetFormsNum(), 2);
    }
    s.game.NewQuietGame();
    S::System::CurrentSave = 0;
    S::Money = 111;
    s.game.Save();
    S::Money = 333;
    const Text store = s.TopName();
    // With the save file blocked, the summary must keep the old 111. With only the system record
    // blocked, the save file has been written, so the summary already has 333. Each obstacle is
    // lifted before the next one is made.
    for (const int record : {AppData::RSSYS_SAVE1, AppData::RSSYS_SYSSAVE}) {
        const auto obstacle = Obstruct(record);
        s.game.Frames(2);
        ASSERT_TRUE(s.game.PressSoft(Soft::SAVE));
        ExpectFailure(s, u"セーブに失敗しました", store);
        EXPECT_EQ(S::System::Save1Money(), record == AppData::RSSYS_SAVE1 ? 111 : 333);
    }
    {
        const auto obstacle = Obstruct(AppData::RSSYS_SYSSAVE);
        // Closing the settings writes the system record too, so a failure is told there as well.
        s.screen.Open<SubFormSettingSub>();
        s.screen.Back();
        ExpectFailure(s, u"セーブに失敗しました", store);
    }
    ASSERT_TRUE(s.game.PressSoft(Soft::SAVE));
    s.Await(u"SubFormDialogOK");
    EXPECT_TRUE(s.screen.Shows(u"ゲームセーブ完了"));
}

TEST_F(Start, ASaveByHandDuringAnAutomaticOneLandsInItsOwnFile) {
    Sitting s(data);
    s.game.NewQuietGame();
    S::Money = 222;
    AppData::AutoSave();
    // Stops once the writing has begun, or once it is over, in case it starts and finishes within
    // one frame.
    while (!SaveManager::GetInstance()->IsWriting() && S::System::Auto1Date == -1)
        s.game.Frames();
    S::Money = 111;
    s.game.Save();
    // Both files are read only after the writing has ended, or the automatic one could still be
    // incomplete.
    s.game.Until([] { return !SaveManager::GetInstance()->IsWriting(); });
    // File 0 is the first slot's save by hand and file 2 its automatic one. Each must hold the
    // money of the moment it was made.
    for (const auto& [file, money] : {std::pair{0, 111}, {2, 222}}) {
        s.game.Load(file);
        EXPECT_EQ(S::Money(), money);
    }
}

TEST_F(Start, GainsOfAGameThatWasLeftAreNotBookedAtTheTitle) {
    Sitting s(data);
    s.game.NewQuietGame();
    const std::int64_t money = S::Money;
    AppData::AddMoney(10, true);
    FormManager::GetInstance().ChangeCurrentForm(AppData::GetInstance().frmTitle_);
    // Opening the slots and waiting gives the ten a chance to be booked. `money` was read before
    // they were added, so it must still match.
    s.OpenSlots();
    s.game.Frames(40);
    EXPECT_EQ(S::Money(), money);
}

TEST_F(Start, SettingsTakeEffectAndLast) {
    // Used in the run that changes the settings and again in the next one, which has only the
    // files to go by.
    const auto expectEffects = [](Sitting& s) {
        const SoundPlayer& sound = SoundPlayer::GetInstance();
        s.game.Frames(40);  // the music fades in
        // Level 5 is full volume, 255, and level 2 is two fifths of it, 102.
        EXPECT_EQ(std::tuple(sound.GetVolume(SoundPlayer::TYPE_BGM), sound.GetVolume(SoundPlayer::TYPE_SE)),
                  std::tuple(255, 102));
        EXPECT_EQ(FormManager::GetInstance().FrameRate, 40);
        // Four fifths of the pixels, and upright.
        EXPECT_EQ(std::tuple(host::display::Width(), host::display::Height()), std::tuple(384, 683));
    };
    Earlier([&](Sitting& s) {
        using enum CUSTOM_KEY_ID;
        s.game.NewQuietGame();
        s.screen.Open<SubFormSettingSub>();
        EXPECT_THAT(s.screen.OutOfReach(), testing::IsEmpty());
        s.screen.TapButton(CONFIG1_R);
        s.game.Frames(30);  // the resolution changes
        for (const auto key : {CONFIG2_M, CONFIG2_L, CONFIG3_R, CONFIG3_R, CONFIG3_R, CONFIG4_L, CONFIG5_R})
            s.screen.TapButton(key);
        s.screen.Back();
        expectEffects(s);
    });
    // The window starts lying on its side, so the upright size expected next can come only from
    // the saved orientation.
    Sitting s(data, 854, 480);
    s.game.NewQuietGame();
    expectEffects(s);
    using System = S::System;
    EXPECT_EQ(std::tuple(System::Quality(), System::GameSpeed(), System::BgmLevel(), System::SeLevel(),
                         System::ScreenOrientation()),
              std::tuple(1, 1, 5, 2, 0));
    // With OpenHighspeed set, the button that led to speed 1 in the earlier run leads to speed 2.
    System::OpenHighspeed = 1;
    s.screen.Open<SubFormSettingSub>();
    s.screen.TapButton(CUSTOM_KEY_ID::CONFIG2_L);
    EXPECT_EQ(System::GameSpeed(), 2);

    s.game.Resize(960, 540);
    s.screen.TapButton(CUSTOM_KEY_ID::CONFIG5_R);  // once more, since the window has another shape
    EXPECT_EQ(System::ScreenOrientation(), static_cast<int>(host::display::Orientation::LandscapeLeft));
}

TEST_F(Start, ASecondPlaythroughBuysWhatItTakesOver) {
    using Bonus = SecondGameBonusData;
    Sitting s(data);
    FinishAGame(s);
    s.OpenSlot(1, u"SubFormDialog");
    s.screen.Back();
    s.Await(u"SubFormSaveSlot");
    s.screen.ChooseRow(kSaveList, kSaved);
    s.Await(u"SubFormDialog");
    s.Answer(Key::_0, u"SubFormSecondGameSelect");

    const int money = RowOf(Bonus::MONEY), products = RowOf(Bonus::PRODUCT_FIND);
    // The order matters, since each row is paid from what is left of the 480 points. The first
    // four cost 450 together and leave 30.
    for (const int row : {products, money, money + 1, RowOf(Bonus::CUSTOMER_DREAM), money + 2})
        s.screen.TapRow(kBonusList, row);
    EXPECT_TRUE(s.screen.Shows(u"残り 30pt"));  // the last was refused
    // A second tap gives the bonus back, and its 200 points with it: 30 + 200 = 230.
    s.screen.TapRow(kBonusList, products);
    EXPECT_TRUE(s.screen.Shows(u"残り 230pt"));
    s.screen.TapButton(Key::USER1);
    EXPECT_TRUE(s.screen.Shows(u"1,000,000円 x 10% = 100,000円"));
    s.screen.Back();
    s.screen.TapButton(Key::USER1);
    s.Answer(Key::USER1, u"SubFormNewGame");
    EXPECT_EQ(std::tuple(S::Lap(), S::Money()), std::tuple(2, 600'000));

    s.screen.Back();
    s.Await(u"SubFormSaveSlot");
    s.screen.ChooseRow(kSaveList, kSaved);
    s.Await(u"SubFormDialog");
    s.Answer(Key::_0, u"SubFormSecondGameSelect");
    EXPECT_TRUE(s.screen.Shows(u"残り 480pt")) << "a new choice";
    for (const int row : {money, money + 1, RowOf(Bonus::CUSTOMER_DREAM)})
        s.screen.TapRow(kBonusList, row);
    s.screen.TapButton(Key::USER1);
    s.Answer(Key::USER1, u"SubFormNewGame");
    // The same as after the first choice: what was taken over then isn't added a second time.
    EXPECT_EQ(S::Money(), 600'000);

    // What was paid for survives a change of mind.
    s.Answer(Key::_0, u"SubFormMapSelect");
    s.screen.Back();
    s.Await(u"SubFormNewGame");
    s.ChooseFirstArea();
    EXPECT_EQ(Data::customerData[0].GetDreamProductBoughtNum(), 4);
}

TEST_F(Start, LeavingTheBonusesLosesNothing) {
    SaveEarlier();
    Earlier([](Sitting& s) {
        FinishAGame(s);
        s.OpenSlot(1, u"SubFormSlotSelect");
        s.Answer(Key::_1, u"SubFormDialog");
        s.Answer(Key::_0, u"SubFormDialog");
        s.Answer(Key::_0, u"SubFormSecondGameSelect");
        s.screen.TapRow(kBonusList, RowOf(SecondGameBonusData::MONEY));
        s.screen.Back();
        s.Await(u"TitleForm");
        EXPECT_EQ(FormManager::GetInstance().GetFormsNum(), 1);
        s.OpenSlot(0, u"SubFormDialog");
        // The keys start on the first answer, so one step down reaches the other one.
        s.screen.Keys("down return");  // the answer that gives nothing up
        s.Await(u"SubFormSecondGameSelect");
        EXPECT_TRUE(s.screen.Shows(u"残り 480pt"));
    });
    Sitting s(data);
    // At 6000 the score gave 480 points; these must all give the same 1300, so the points have a
    // ceiling. The scores are large enough for 32-bit arithmetic to wrap: 8 times 1 << 28 is
    // already one more than an int can hold.
    for (const int score : {1 << 28, 1 << 29, std::numeric_limits<int>::max()}) {
        S::System::Highscore = score;
        EXPECT_EQ(SecondGameManager::GetInstance().GetAvailableDataPoint(), 1300);
    }
    // The earlier run agreed to replace the slot but never saved a new game, so the old one must
    // still load with its 111.
    s.game.Load(1);
    EXPECT_EQ(S::Money(), 111);
}

}  // namespace
}  // namespace game

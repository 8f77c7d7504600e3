/*
 * Covers the screen that sends saves to the support service and brings them back, from the bytes
 * of the image up to the dialogs around it. Saves works directly on records in a temporary folder,
 * while the later tests go through a running game and a hub that stands in for the service. An
 * image is checked in both directions, then with damaged input, and finally the same screen is
 * reached through a crash. Dialog answers are queued before the step that asks for them, in the
 * order of the questions.
 */
#include "base/io/RecordStore.h"
#include "framework/core/ServiceHub.h"
#include "framework/engine/TfSpFormEngine.h"
#include "host/Files.h"
#include "host/Settings.h"
#include "tests/framework/engine/Screens.h"
#include "tests/support/TempFolder.h"

#include <gmock/gmock.h>

#include <string_view>

namespace tarvex::framework {
namespace {

using testing::ElementsAre;
using testing::ElementsAreArray;

Bytes BytesOf(std::string_view text) {
    return {text.begin(), text.end()};
}

class Saves {
  public:
    Saves() {
        host::files::OpenDataFolder(folder_.Path().string());
        RecordStore::Setup();
    }
    // The body runs before the members are destroyed, so the data folder is switched away while
    // the temporary one still exists.
    ~Saves() { host::files::OpenDataFolder("data"); }  // for the tests that come after
    // Reads the records in the order of their index. One that was skipped when writing comes back
    // as an empty string.
    std::vector<std::string> All() const {
        std::vector<std::string> records;
        const RecordStore store = RecordStore::OpenRecordStore(0);
        for (int i = 0; i < store.GetNumRecords(); i++) {
            const Bytes record = store.ReadRecord(i);
            records.emplace_back(record.begin(), record.end());
        }
        return records;
    }
    void Write(int record, std::string_view text) { RecordStore::WriteRecord(0, record, BytesOf(text)); }

  private:
    support::TempFolder folder_;
    const Temporarily<bool> quiet_{Config::PRINT, false};
    const Temporarily<bool> release_{Config::DEBUG, false};
};

/// Answers after as many failures as it is told.
class SupportHub : public ServiceHub {
  public:
    // Registers itself as the hub in use for as long as it lives, so a test only has to declare
    // one.
    SupportHub() { SetInstance(this); }
    ~SupportHub() override { SetInstance(nullptr); }

    void SpOut(Progress& progress, ByteView saves, const Text& /*name*/, const Text& information,
               const std::exception_ptr& /*error*/) override {
        // Counts down on each call: with failures = 1 the first call throws and the second goes
        // through. Below zero it keeps succeeding.
        if (failures-- > 0) throw port::IOException(u"offline");
        progress.Value = 100;
        sent = Bytes(saves.begin(), saves.end());
        sentInformation = information;
    }
    Bytes SpIn(Progress& /*progress*/, const Text& /*code*/) override { return received; }

    bool OfflineMode() const override { return isOffline; }

    bool isOffline = false;
    int failures = 0;
    Bytes sent, received;
    Text sentInformation;
};

TEST(SupportTest, AnImageHoldsEverySaveAfterItsLength) {
    Saves saves;
    saves.Write(0, "system");
    // Record 1 is left out on purpose, to see that the gap is kept as a record of length 0.
    saves.Write(2, "ab");
    const Bytes image = TfSpFormEngine::SendSave();
    Bytes expected = BytesOf("save0");
    for (const char c : {static_cast<char>(Config::APPLI_TYPE), '\xFF'})
        expected.push_back(static_cast<std::uint8_t>(c));
    // Each record is a length of four bytes, highest byte first, and then its content: 4 + 6, 4 +
    // 0 and 4 + 2 make 20 bytes. The size is given because the text would otherwise end at its
    // first zero.
    for (const char c : std::string_view("\0\0\0\6system\0\0\0\0\0\0\0\2ab", 20))
        expected.push_back(static_cast<std::uint8_t>(c));
    EXPECT_EQ(image, expected);

    saves.Write(0, "changed");
    saves.Write(2, "too");
    saves.Write(3, "not in the image");
    // Puts back the three records of the image, the empty one included. Record 3 lies beyond them
    // and is left alone.
    TfSpFormEngine::RecvData(image);
    EXPECT_THAT(saves.All(), ElementsAre("system", "", "ab", "not in the image"));
}

TEST(SupportTest, ReceivedSavesMustLoadBeforeTheyReplaceAny) {
    ScreenGame game;
    const auto saves = [] { return TfSpFormEngine::SendSave(); };
    TfSaveManager& manager = *TfSaveManager::GetInstance();
    manager.NewGame(0, {});
    manager.SaveGame();
    const Bytes mine = saves();
    // Hands the image to the engine as the outcome of its receiving job, so neither a worker nor
    // the hub is involved.
    const auto receive = [&](const Bytes& image) {
        game.Open(Make<TfSpFormEngine>())->OnThreadSuccess(TfSpFormEngine::THMODE_RECV, {}, image);
    };
    // Well formed as an image, with two records of four bytes, but their content is no save. So
    // the check has to come from loading them and not from reading the lengths.
    receive(BytesOf({"save0\2\xFF\0\0\0\4junk\0\0\0\4junk", 23}));
    EXPECT_EQ(saves(), mine);
    // Only the stored bytes survive the attempt. The manager no longer has a current save,
    // although NewGame made one before.
    EXPECT_FALSE(manager.Save());

    // The second code replaces what the first one brought; the player's own stay.
    for (const char* folder : {"/rs/replaced", "/rs/replaced-2"}) {
        manager.NewGame(0, {});
        testing::internal::CaptureStderr();
        receive(mine);
        EXPECT_TRUE(host::files::IsFile(host::files::DataFolder() + folder + "/0001"));
        EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr(folder));
        EXPECT_EQ(saves(), mine);
    }
}

TEST(SupportTest, ADamagedImageChangesNothing) {
    Saves saves;
    saves.Write(0, "mine");
    // The damaged cases all begin with a complete record "x". If records were written while the
    // image is still being read, it would replace "mine" before the damage is found.
    constexpr std::string_view kCases[] = {
        "",
        "text, text, text",
        {"save0\2\xFF\0\0\0\1x\0\0", 14},              // ends in a length
        {"save0\2\xFF\0\0\0\1x\0\0\0\5yy", 18},        // ends in a record
        {"save0\2\xFF\0\0\0\1x\xFF\xFF\xFF\xFF", 16},  // negative length
    };
    for (const std::string_view c : kCases) {
        SCOPED_TRACE(c);
        // Input without the mark at its start is ignored silently, while a marked image that
        // breaks off or has a bad length throws. Neither may touch the records.
        if (c.starts_with("save"))
            EXPECT_THROW(TfSpFormEngine::RecvData(BytesOf(c)), Exception);
        else
            TfSpFormEngine::RecvData(BytesOf(c));
        EXPECT_THAT(saves.All(), ElementsAre("mine"));
    }
}

TEST(SupportTest, SavesAreSentAfterAQuestionAndAgainAfterAFailure) {
    ScreenGame game;
    SupportHub hub;
    host::settings::SetText(TfMain::PREF_ERROR, "report");
    const auto engine = game.Open(Make<TfSpFormEngine>());

    // Declining the question leaves the engine without a job.
    host::dialogs::AddAnswer(1);  // no
    game.Press({Canvas::KEY_SELECT});
    EXPECT_EQ(ThreadController::States::None, engine->ThreadState());

    hub.failures = 1;
    // One answer for each dialog on the way: the question, the failure of the first attempt and
    // the message at the end.
    for (int i = 0; i < 3; i++)
        host::dialogs::AddAnswer(0);  // yes, once more, OK
    game.Press({Canvas::KEY_SELECT});
    ASSERT_TRUE(game.Until([&] { return engine->ThreadState() == ThreadController::States::None; }));
    EXPECT_THAT(hub.sent, ElementsAreArray(TfSpFormEngine::SendSave()));
    // The stored error report travels with the saves and is removed from the settings once they
    // have been sent.
    EXPECT_EQ(u"error=report", hub.sentInformation);
    EXPECT_FALSE(host::settings::HasKey(TfMain::PREF_ERROR));
}

TEST(SupportTest, ACrashLeadsHereIfThePlayerAgrees) {
    ScreenGame game;
    SupportHub hub;
    Steps steps;
    const auto form = Make<NotingForm>("shop", steps);
    form->onUpdate = [] { throw port::IOException(u"disk"); };
    game.Forms().Push(form);
    host::dialogs::AddAnswer(0);
    game.Frames(3);
    // The crashed form and those below it have made way for a single form, which carries the
    // support engine with the error set.
    ASSERT_EQ(1, game.Forms().GetFormsNum());
    const auto engine = As<TfFormBase>(game.Forms().GetTopForm())->GetEngine<TfSpFormEngine>();
    ASSERT_TRUE(engine);
    EXPECT_TRUE(engine->Error);
}

TEST(SupportTest, ACrashWithoutServicesEndsTheGame) {
    ScreenGame game;
    SupportHub hub;
    hub.isOffline = true;
    Steps steps;
    const auto form = Make<NotingForm>("shop", steps);
    form->onUpdate = [] { throw port::IOException(u"disk"); };
    game.Forms().Push(form);
    // No answer is queued, as there is nothing to agree to while the hub is offline. The game ends
    // and the report stays in the settings.
    game.Frames(3);
    EXPECT_TRUE(game.IsTermination());
    EXPECT_TRUE(host::settings::HasKey(TfMain::PREF_ERROR));
}

TEST(SupportTest, AfterACrashOnlyTheReportIsOfferedAndTheGameEnds) {
    ScreenGame game;
    SupportHub hub;
    const auto engine = Make<TfSpFormEngine>();
    // Set before the form opens, which is the condition a crash leads to.
    engine->Error = std::make_exception_ptr(port::IOException(u"disk"));
    game.Open(engine);
    game.Press({Canvas::KEY_DOWN});
    // The selection stays at the first entry, so there is no second one to move down to.
    EXPECT_EQ(0, engine->GetTouchValue(TfGameView::VALUE_SELECT, 0).Value);
    game.Press({Canvas::KEY_SOFT2});
    EXPECT_TRUE(game.IsTermination());
}

}  // namespace
}  // namespace tarvex::framework

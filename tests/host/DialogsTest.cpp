#include "host/Dialogs.h"

#include "host/Clock.h"
#include "host/Files.h"
#include "host/Input.h"
#include "host/Log.h"
#include "host/Program.h"

#include <gtest/gtest.h>

namespace host::dialogs {
namespace {

const std::vector<std::string> kButtons = {"はい", "いいえ", "Cancel"};

class DialogsTest : public testing::Test {
  protected:
    DialogsTest() {
        log::SetSink([](std::string_view) {});
    }
    ~DialogsTest() override { log::SetSink({}); }
};

TEST_F(DialogsTest, TakesScriptedAnswersInTheirOrder) {
    clock::UseVirtual(0);
    files::Write("answers.txt", "0 answer 1\n0 answer 0\n0 answer 99\n");
    input::LoadScript("answers.txt");
    program::StartHeadless();
    program::RunInnerFrame([] {});
    for (const int expected : {1, 0, 2, 2})
        EXPECT_EQ(Show("Title", "Message", kButtons), expected);
    clock::UseReal();
}

int idleCalls = 0;

TEST_F(DialogsTest, WaitsForAPressThatBeganOnAButton) {
    program::StartHeadless(540, 960);
    SetIdle([] { idleCalls++; });
    files::Write("press.txt",
                 "1 press 270 100\n"
                 "2 move 270 485\n"
                 "3 release\n"
                 "5 tap 270 550\n");
    input::LoadScript("press.txt");
    Toast("セーブしました");
    EXPECT_EQ(Show("お知らせ",
                   "The quick brown fox jumps over the lazy dog, "
                   "twice.\n吾輩は猫である。名前はまだ無い。どこで生れたかとんと見当がつかぬ。",
                   kButtons),
              1);
    EXPECT_GE(idleCalls, 6);
    EXPECT_TRUE(input::Touches().empty());

    files::Write("press.txt", "1 key escape\n");
    input::LoadScript("press.txt");
    EXPECT_EQ(Show("", "", kButtons), 2);
    SetIdle(nullptr);
}

}  // namespace
}  // namespace host::dialogs

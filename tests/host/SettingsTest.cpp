/*
 * Writes settings to a file in a temporary data folder and opens them again, to check that values
 * survive exactly, that a value of another kind is not converted, and that a damaged file is set
 * aside. Log lines are collected, because a warning is part of what is expected, or must be
 * absent.
 */
#include "host/Settings.h"

#include "host/Files.h"
#include "host/Log.h"
#include "tests/support/TempFolder.h"

#include <gmock/gmock.h>

#include <cmath>
#include <limits>

namespace host {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

class SettingsTest : public testing::Test {
  protected:
    SettingsTest() {
        files::OpenDataFolder(folder_.Path().string());
        settings::Open();
        log::SetSink([this](std::string_view line) { lines_.emplace_back(line); });
    }
    // The sink holds a pointer to this fixture, so it must be removed before the fixture goes.
    ~SettingsTest() override { log::SetSink({}); }

    std::string File() const { return files::DataFolder() + "/settings.txt"; }

    support::TempFolder folder_;
    std::vector<std::string> lines_;
};

TEST_F(SettingsTest, KeepsEachKindExactly) {
    // Holds what a line based file could trip over: the equals sign, real and written out line
    // breaks, and backslashes. It serves as both key and value.
    const std::string odd = "a=b\\n\nc\\e 日本語\r\t";
    settings::SetInt("int", std::numeric_limits<std::int32_t>::min());
    settings::SetFloat("float", 0.1f);
    settings::SetFloat("infinite", -INFINITY);
    settings::SetText(odd, odd);
    settings::SetText("", "");
    settings::SetInt("gone", 1);
    settings::DeleteKey("gone");
    settings::Save();
    settings::SetInt("int", 5);  // not saved
    // Opening again reads the file and drops what was not saved, so "int" is back at its lowest
    // value instead of 5.
    settings::Open();

    EXPECT_EQ(settings::GetInt("int"), std::numeric_limits<std::int32_t>::min());
    EXPECT_EQ(settings::GetFloat("float"), 0.1f);
    EXPECT_EQ(settings::GetFloat("infinite"), -INFINITY);
    EXPECT_EQ(settings::GetText(odd), odd);
    // FindText tells a stored empty text from a missing key, which would give nullopt.
    EXPECT_EQ(settings::FindText(""), "");
    EXPECT_FALSE(settings::HasKey("gone"));
    EXPECT_THAT(lines_, IsEmpty());
}

TEST_F(SettingsTest, AnotherKindGivesTheDefault) {
    settings::SetInt("key", 7);
    EXPECT_EQ(settings::GetFloat("key", 1.5f), 1.5f);
    EXPECT_EQ(settings::GetText("key", "none"), "none");
    EXPECT_EQ(settings::FindText("key"), std::nullopt);
    settings::SetText("key", "7");
    EXPECT_EQ(settings::GetInt("key", 3), 3);
}

TEST_F(SettingsTest, ADamagedFileIsKeptAside) {
    settings::SetInt("volume", 127);
    settings::Save();
    const auto whole = files::Read(File());
    const std::string text(whole->begin(), whole->end());

    // A file cut in half or by its last four characters, one written twice, an empty one, a number
    // with a letter behind it, and zero bytes.
    const std::string kDamaged[] = {
        text.substr(0, text.size() / 2), text.substr(0, text.size() - 4), text + text, "",
        "int volume=12x\nend\n",         std::string(100, '\0')};
    std::size_t count = 0;
    for (const std::string& damaged : kDamaged) {
        files::Write(File(), damaged);
        settings::Open();
        EXPECT_EQ(settings::GetInt("volume", 50), 50);
        ASSERT_THAT(lines_, SizeIs(++count));
        EXPECT_THAT(lines_.back(), HasSubstr("damaged" + std::to_string(count)));
        // Saving must make a new file and leave the one set aside as it was. The number grows with
        // each round, so earlier ones are not overwritten.
        settings::SetInt("volume", 1);
        settings::Save();
        const auto kept = files::Read(File() + ".damaged" + std::to_string(count));
        ASSERT_TRUE(kept);
        EXPECT_EQ(std::string(kept->begin(), kept->end()), damaged);
    }
}

}  // namespace
}  // namespace host

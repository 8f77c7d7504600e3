/*
 * Checks how a key is formed from Config and how the store answers before and after values are
 * set. Both hold static state, so scope guards or DeleteAll must undo each change.
 */
#include "base/io/SettingsStore.h"
#include "base/port/Config.h"
#include "host/Settings.h"

#include <gmock/gmock.h>

using namespace tarvex;

TEST(SettingsStore, KeepsTheKeysOfSeveralGamesApart) {
    const struct {
        Text folder;
        bool severalGames;
        Text stored;
    } cases[] = {
        {u"", false, u"x"}, {u"", true, u"root_x"}, {u"a/b/", false, u"a_b_x"}, {u"a/b/", true, u"a_b_x"}};
    // Slashes turn into underscores. The several-games switch matters only for an empty root
    // folder, where x becomes root_x.
    for (const auto& [folder, severalGames, stored] : cases) {
        const port::Temporarily root(Config::ROOT_FOLDER, folder);
        const port::Temporarily several(Config::MULTIPLE_PACKAGE, severalGames);
        EXPECT_EQ(SettingsStore::GetKey(u"x"), stored);
    }
}

TEST(SettingsStore, GivesDefaultsForWhatWasNeverSet) {
    EXPECT_EQ(SettingsStore::GetString(u"x"), u"");
    EXPECT_EQ(SettingsStore::GetString(u"x", nullptr), nullptr);
    SettingsStore::SetString(u"x", u"店");
    SettingsStore::SetInt(u"n", 5);
    EXPECT_EQ(SettingsStore::GetString(u"x"), u"店");
    EXPECT_EQ(SettingsStore::GetInt(u"n"), 5);
    {
        const port::Temporarily several(Config::MULTIPLE_PACKAGE, true);
        EXPECT_THROW(SettingsStore::DeleteAll(), Exception);
        // The switch changes the key, so n is not found, and the refused DeleteAll must leave it
        // for the check after this scope.
        EXPECT_FALSE(SettingsStore::HasKey(u"n"));
    }
    EXPECT_TRUE(SettingsStore::HasKey(u"n"));
    SettingsStore::DeleteAll();
    EXPECT_FALSE(SettingsStore::HasKey(u"n"));
}

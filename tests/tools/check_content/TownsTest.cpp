/*
 * Changes one text in a copy of the real maps, packs them as the game gets them and expects
 * FindTownProblems to tell what no longer works in the town. TownProblems does all the steps and
 * gives the problems as one string, a line for each. The tables come from the real content, while
 * the changed maps reach the check through Data/map.dat in a temporary folder.
 */
#include "tools/check_content/Towns.h"

#include "base/io/Encrypter.h"
#include "base/io/JarWriter.h"
#include "host/Files.h"
#include "tests/support/PackedContent.h"
#include "tests/support/TempFolder.h"
#include "tools/pack/Maps.h"

#include <gmock/gmock.h>

#include <filesystem>

namespace game::check {
namespace {

/// Of the real maps, with one text of one file replaced.
std::string TownProblems(const std::string& file, const std::string& from, const std::string& to) {
    static const Content content = Content::Read(CONTENT_SOURCE, support::PackedContent());
    const support::TempFolder folder;
    const std::filesystem::path maps = folder.Path() / "maps";
    std::filesystem::copy(CONTENT_SOURCE "/maps", maps);
    const Bytes bytes = host::files::Read((maps / file).string()).value();
    std::string text(bytes.begin(), bytes.end());
    // Replaces the first occurrence alone. If the map no longer holds the text, find gives npos
    // and replace throws, so an outdated case fails instead of checking an unchanged map. With
    // both texts empty, find gives 0 and the file stays as it was.
    host::files::Write((maps / file).string(), text.replace(text.find(from), from.size(), to));

    tarvex::JarWriter archive;
    for (const auto& [name, map] : pack::MakeMaps(maps, "maps"))
        archive.Add(Text::FromUtf8(name), map);
    Bytes packed = archive.Build();
    // Encode changes the bytes in place, so it has to come after Build and before the file is
    // written.
    Encrypter::Encode(packed);
    host::files::Write((folder.Path() / "Data" / "map.dat").string(), packed);

    FindProblems(content);  // which loads the tables
    std::string all;
    for (const Text& problem : FindTownProblems(content, folder.Path()))
        all += problem.ToUtf8() + "\n";
    return all;
}

TEST(CheckTowns, FindsWhereNobodyGetsThrough) {
    // The unchanged maps have to give no problem at all, or the cases below could find one that
    // their change didn't cause.
    EXPECT_EQ(TownProblems("suburb.txt", "", ""), "");
    // A case that adds a line repeats the text it replaces: "scatter" becomes a put or fill line
    // followed by "scatter". One that takes a line away turns its beginning into a comment.
    const struct {
        const char *file, *from, *to, *problem;
    } cases[] = {
        {"suburb.txt", "scatter", "put ROCK 14 31\nscatter",
         "suburb.txt: expected a way from 14,34 to the door"},
        {"suburb.txt", "fill STAFF_FLOOR 19 18 1 2", "put ROCK 19 18 n:2,2,0",
         "to the clerk's place at 20,18"},
        {"suburb.txt", "scatter", "put GROCERY_S 18 20\nscatter", "to a break room at 18,19"},
        {"suburb.txt", "scatter", "fill PAVEMENT 18 23 1 1\nscatter", "a wall between the floor and 18,23"},
        {"suburb.txt", "scatter", "fill PAVEMENT 15 23 1 1\nscatter", "and 15,23 after expansion 2"},
        {"school.txt", "put LIBRARY", "// ", "school.txt: expected the building of alliance 5"},
        {"street.inc", "TRUCK_STOP 17", "TRUCK_STOP 2", "the truck's stop at least 3 cells from both ends"},
        {"street.inc", "put TRUCK_STOP", "put ROCK 9 25 n:2,0,1\nput ROCK 9 24 n:2,0,3\nput TRUCK_STOP",
         "to the vehicles' exit"},
        {"street.inc", "SPAWN_OUT,SPAWN_IN 3 24", "SPAWN_IN 3 24", "an exit beside 3,24"},
        {"street.inc", "put RIVAL_REGISTER", "// ", "expected a register"},
    };
    for (const auto& c : cases)
        EXPECT_THAT(TownProblems(c.file, c.from, c.to), testing::HasSubstr(c.problem));
}

}  // namespace
}  // namespace game::check

/*
 * Exercises the file functions on real files in a temporary folder, then the asset lookup that
 * reads from such a folder. Missing files show in return values, while denied access and other
 * failures throw. Further tests kill a writing process and let threads compete for one path, to
 * show that a reader finds one complete version. The fixture's In() turns a relative name into a
 * path inside the temporary folder, and ReadText() turns content into a string to compare.
 */
#include "host/Files.h"

#include "host/Assets.h"
#include "host/Error.h"
#include "tests/support/TempFolder.h"

#include <gmock/gmock.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <thread>

namespace host {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A missing file gives "(none)", which keeps it apart from an empty one, which gives "".
std::string ReadText(std::string_view path) {
    const auto content = files::Read(path);
    return content ? std::string(content->begin(), content->end()) : "(none)";
}

class FilesTest : public testing::Test {
  protected:
    std::string In(std::string_view name) const { return folder_.Path().string() + "/" + std::string(name); }

    support::TempFolder folder_;
};

TEST_F(FilesTest, WritesReadsAndLists) {
    files::Write(In("a/b/one.txt"), "first, and longer");
    // Shorter than the first text, 6 bytes against 17, so a leftover tail would show in both
    // content and size. The first write also had to make the folders a and b.
    files::Write(In("a/b/one.txt"), "second");
    files::Write(In("a/empty"), "");
    EXPECT_EQ(ReadText(In("a/b/one.txt")), "second");
    EXPECT_EQ(ReadText(In("a/empty")), "");
    EXPECT_EQ(files::Size(In("a/b/one.txt")), 6);
    // The listing goes down into subfolders and names files relative to the folder asked for; b
    // itself isn't an entry.
    EXPECT_THAT(files::List(In("a")), ElementsAre("b/one.txt", "empty"));
    EXPECT_TRUE(files::IsFolder(In("a/b")));
    EXPECT_FALSE(files::IsFile(In("a/b")));

    files::Copy(In("a"), In("copy"));
    EXPECT_EQ(ReadText(In("copy/b/one.txt")), "second");
    // Copy refuses a target that exists, whereas Rename below replaces the file already there.
    EXPECT_THROW(files::Copy(In("a"), In("copy")), std::system_error);
    files::Rename(In("copy/b/one.txt"), In("copy/empty"));
    EXPECT_EQ(ReadText(In("copy/empty")), "second");
    EXPECT_TRUE(files::Remove(In("copy/empty")));
    EXPECT_TRUE(files::RemoveTree(In("a")));
    EXPECT_FALSE(files::IsFolder(In("a")));
}

TEST_F(FilesTest, WhatIsMissingIsNoError) {
    // The last path goes through a regular file, for which the system reports a different error
    // than for a missing name. It must count as missing all the same.
    for (const std::string& path : {In("none"), In("no/folder/none"), In("file/below")}) {
        files::Write(In("file"), "x");
        EXPECT_FALSE(files::Read(path));
        EXPECT_EQ(files::Size(path), -1);
        EXPECT_FALSE(files::IsFile(path));
        EXPECT_FALSE(files::Remove(path));
        EXPECT_FALSE(files::RemoveTree(path));
        EXPECT_THAT(files::List(path), IsEmpty());
    }
}

TEST_F(FilesTest, ThePlayersFolderIsPrivateAndNeverMadeAnew) {
    files::OpenDataFolder(In("player"));
    struct stat facts {};
    ASSERT_EQ(stat(In("player").c_str(), &facts), 0);
    // The mask drops the file type bits; 0700 leaves access to the owner alone.
    EXPECT_EQ(facts.st_mode & 0777, 0700u);
    files::Write(In("player/rs/one"), "1");
    files::Rename(In("player"), In("elsewhere"));
    // Write makes missing folders elsewhere, but not the data folder itself once it has been moved
    // away. The old content under the new name shows that the write didn't follow the move either.
    EXPECT_THROW(files::Write(In("player/rs/one"), "2"), std::system_error);
    EXPECT_THROW(files::Write(In("player/settings.txt"), "2"), std::system_error);
    EXPECT_FALSE(files::IsFolder(In("player")));
    EXPECT_EQ(ReadText(In("elsewhere/rs/one")), "1");
}

TEST_F(FilesTest, TellsDeniedAccessFromOtherErrors) {
    files::MakeFolder(In("folder"));
    // Without the write bit no new file can be made in the folder.
    chmod(In("folder").c_str(), 0500);
    const uid_t user = geteuid();
    ASSERT_EQ(seteuid(user == 0 ? 65534 : user), 0);  // nothing is denied to root
    EXPECT_THROW(files::Write(In("folder/file"), "x"), files::AccessDenied);
    // Put back at once, so that the rest runs as the user who started the test.
    ASSERT_EQ(seteuid(user), 0);

    // Only the last handler lets this pass: Read has to throw, and the error must not be
    // AccessDenied.
    try {
        files::Read(In("folder"));
        ADD_FAILURE() << "a folder can't be read as a file";
    } catch (const files::AccessDenied&) {
        ADD_FAILURE() << "nobody denied anything";
    } catch (const std::system_error&) {
    }
}

TEST_F(FilesTest, AKilledWriterLeavesAWholeFile) {
    // The two contents differ in letter and in length, so a cut or mixed file equals neither.
    const std::string path = In("save"), old(300'000, 'a'), other(200'000, 'b');
    files::Write(path, old);
    for (int round = 0; round < 10; round++) {
        const pid_t child = fork();
        // The child never leaves this loop; the kill below ends it.
        if (child == 0)
            for (bool isOld = false;; isOld = !isOld)
                files::Write(path, isOld ? old : other);
        // Waits of 3 to 12 ms let the kill fall at different points of a write.
        std::this_thread::sleep_for(std::chrono::milliseconds(3 + round));
        kill(child, SIGKILL);
        // Once the child is gone, nothing can change the file while it is checked.
        waitpid(child, nullptr, 0);
        const std::string content = ReadText(path);
        EXPECT_TRUE(content == old || content == other) << "after " << round << " rounds";
        EXPECT_THAT(files::List(folder_.Path().string()), ElementsAre("save"));
    }
    // A killed writer must leave nothing behind that blocks the next write.
    files::Write(path, "new");
    EXPECT_EQ(ReadText(path), "new");
}

TEST_F(FilesTest, WritersOfOneFileDontMix) {
    const std::string path = In("shared");
    std::vector<std::thread> writers;
    // Each thread takes its own copy of the letter, as the loop variable is gone before the thread
    // ends.
    for (const char letter : {'a', 'b', 'c'})
        writers.emplace_back([&, letter] {
            for (int i = 0; i < 20; i++)
                files::Write(path, std::string(50'000, letter));
        });
    for (std::thread& writer : writers)
        writer.join();
    const std::string content = ReadText(path);
    // Any of the writers may come last, so the first character tells which one the rest has to
    // match.
    EXPECT_EQ(content, std::string(50'000, content[0]));
}

TEST_F(FilesTest, AssetsAnswerToTheirNameWithAndWithoutExtension) {
    // Each file holds its own name, so the loaded content tells which file answered.
    for (const char* name :
         {"Data/xls.bytes", "Data/map.png", "Data/map.txt", "Data/plain", "Data/v1.2/x", "snd/a.ogg"})
        files::Write(In(name), name);
    assets::Open(folder_.Path().string());

    // An exact name wins, as with map.txt. Otherwise the extension is left out of account: xls.dat
    // finds xls.bytes, and plain.txt finds plain. The dot in the folder v1.2 is no extension, so
    // v1 finds nothing, and neither does a name in another case or one that leads out of the
    // folder.
    const std::pair<const char*, const char*> kCases[] = {
        {"Data/xls.bytes", "Data/xls.bytes"},
        {"Data/xls.dat", "Data/xls.bytes"},
        {"Data/xls", "Data/xls.bytes"},
        {"Data/map", "Data/map.png"},
        {"Data/map.txt", "Data/map.txt"},
        {"Data/plain.txt", "Data/plain"},
        {"Data/v1.2/x", "Data/v1.2/x"},
        {"Data/v1", nullptr},
        {"data/map.png", nullptr},
        {"../"
         "etc/passwd",
         nullptr},
        {"", nullptr},
    };
    for (const auto& [name, file] : kCases) {
        const auto content = assets::Load(name);
        EXPECT_EQ(assets::Exists(name), file != nullptr) << name;
        EXPECT_EQ(content ? std::string(content->begin(), content->end()) : "(none)", file ? file : "(none)")
            << name;
    }
    EXPECT_TRUE(files::IsFile(assets::Path("snd/a.ogg").value()));
    EXPECT_FALSE(assets::Path("snd/a.png"));
    // Path() wants the exact name, although Load() finds map.png for this one.
    EXPECT_FALSE(assets::Path("Data/map"));
    EXPECT_THROW(assets::Open(In("nowhere")), Error);
    // Still found, so the failed Open() above has left the earlier folder in use.
    assets::Require("Data/xls");
    EXPECT_THROW(assets::Require("Data/sound"), Error);
}

}  // namespace
}  // namespace host

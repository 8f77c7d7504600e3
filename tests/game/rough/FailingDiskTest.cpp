// A disk that refuses to be read, a program that dies between two records, and records that lack another.
#include "base/io/RecordStore.h"
#include "game/turn/SaveManager.h"
#include "host/Dialogs.h"
#include "host/Files.h"
#include "tests/game/rough/Trial.h"
#include "tests/support/game/GameFixture.h"

#include <dlfcn.h>
#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdarg>
#include <fstream>

namespace game::rough {
namespace {

namespace fs = std::filesystem;

/// What happens to the player's records in this process.
struct {
    int failingRead = -1;  // this one, from 0
    int reads = 0;
    bool diesBeforeSummary = false;  // when the system's record is about to be written
} disk;

bool IsRecord(std::string_view path) {
    return path.find("/rs/0") != path.npos;
}

std::string Content(const fs::path& file) {
    std::ifstream stream(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(stream), {}};
}

/// Whatever the player answers, the records are as they were.
TEST(Rough, AnErrorOfReadingCostsNoSave) {
    const support::TempFolder folder;
    const fs::path records = folder.Path() / "rs";
    support::Game game({.data = folder.Path()});
    game.NewStockedGame();
    game.Save();
    const Bytes older = RecordStore::ReadRecord(0, 1);
    RecordStore::WriteBackup(0, 1, older);
    game.Steps(100);
    game.Save();
    const std::string before = Content(records / "0001");

    int& failing = disk.failingRead;
    for (failing = 0; disk.reads >= failing; ++failing) {  // until there are no more
        disk.reads = 0;
        host::dialogs::AddAnswer(0);
        try {
            SaveManager::GetInstance()->LoadSystem();
            SaveManager::GetInstance()->LoadGame(0);
        } catch (const port::IOException&) {
        } catch (const TarvexException&) {
        }
        EXPECT_TRUE(Content(records / "0001") == before) << "read " << failing;
        EXPECT_FALSE(fs::exists(records / "aside")) << "read " << failing;
    }
    std::printf("each of %d reads failed once\n", failing - 1);
    EXPECT_GT(failing, 2);
}

/// The records that the system's one doesn't know are listed, and play.
void ExpectSave(const fs::path& data) {
    EXPECT_TRUE(EndsWell(StartProcess([&] {
        support::Game game({.data = data});
        const std::optional<SaveSummary> save = SaveSummary::Read(0);
        if (!save || save->money != 4321) Fail("the save isn't listed");
        game.Load();
        game.Frames(2);
        if (S::Money() != 4321) Fail("it is another save");
    })));
}

TEST(Rough, ASaveNeedsNoSummary) {
    const support::TempFolder folder;
    const fs::path data = folder.Path() / "data";
    int status = 0;
    waitpid(StartProcess([&] {
                support::Game game({.data = data});
                game.NewStockedGame();
                S::Money = 4321;
                disk.diesBeforeSummary = true;
                SaveManager::GetInstance()->SaveGame();
            }),
            &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status));
    ASSERT_TRUE(fs::exists(data / "rs/0001"));
    ExpectSave(data);

    // Started since, and with that known; then the record that knows it breaks, and then its backup.
    for (const char* lost : {"0000", "0000_backup"}) {
        std::ofstream(data / "rs" / lost) << "damaged";
        ExpectSave(data);
    }
    fs::remove(data / "rs/0000");
    fs::remove(data / "rs/0000_backup");
    ExpectSave(data);
}

}  // namespace

extern "C" int OpenFile(const char* path, int flags, ...) asm("open");
int OpenFile(const char* path, int flags, ...) {
    va_list arguments;
    va_start(arguments, flags);
    const int mode = flags & O_CREAT ? va_arg(arguments, int) : 0;
    va_end(arguments);
    if (IsRecord(path)) {
        const bool reads = (flags & O_ACCMODE) == O_RDONLY;
        if (reads && disk.reads++ == disk.failingRead) {
            errno = EIO;
            return -1;
        }
        if (!reads && disk.diesBeforeSummary &&
            std::string_view(path).find("/rs/0000") != std::string_view::npos)
            kill(getpid(), SIGKILL);
    }
    static const auto real = reinterpret_cast<int (*)(const char*, int, ...)>(dlsym(RTLD_NEXT, "open"));
    return real(path, flags, mode);
}

}  // namespace game::rough

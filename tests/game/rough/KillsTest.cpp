/*
 * Kills the game again and again in the middle of saving and checks that no completed save is
 * lost. A child saves without end, by hand and automatically in turn, while the test watches the
 * folder of records and kills it after a random number of changes. The next child first checks
 * what its predecessor left. The tally outlives them in shared memory, and the medals in a save
 * tell which one it is.
 */
#include "base/io/RecordStore.h"
#include "base/port/JRandom.h"
#include "game/turn/SaveManager.h"
#include "host/Files.h"
#include "tests/game/rough/Trial.h"
#include "tests/support/game/GameFixture.h"

#include <poll.h>
#include <sys/inotify.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <csignal>

namespace game::rough {
namespace {

constexpr int kByHand = 0, kAutomatic = 2;  // slots

/// Each save carries a number of its own, as the game's medals.
struct KillTally {
    // The second is indexed by slot, so of its three entries only 0 and 2 are used. Both processes
    // touch these numbers, hence the atomics.
    std::atomic<std::int64_t> begun, complete[kAutomatic + 1];
    std::atomic<bool> saving;
};

/// The system's record is whole, and each slot has its last complete save or one begun since, without the
/// help of a backup.
void CheckSaves(support::Game& game, const KillTally& tally) {
    if (std::filesystem::exists(host::files::DataFolder() + "/rs/aside/0000"))
        Fail("the system's is damaged");
    const Temporarily noBackup(TfSaveManager::UseBackup, false);
    for (const int slot : {kAutomatic, kByHand}) {
        if (tally.complete[slot] == 0) continue;
        game.Load(slot);
        // The kill may fall just before or after a record is in place, so both sides pass: with
        // save 7 complete and 8 begun, 7 and 8 are right and 6 is a loss.
        if (S::Medal() < tally.complete[slot] || S::Medal() > tally.begun) Fail("a save is lost");
        game.Frames(2);
    }
}

[[noreturn]] void SaveForEver(support::Game& game, KillTally& tally, bool automatic) {
    SaveManager& manager = *SaveManager::GetInstance();
    tally.saving = true;
    for (;; automatic = !automatic) {
        // The number counts as begun before anything is written and as complete only after the
        // writing has ended. CheckSaves relies on this order.
        S::Medal = ++tally.begun;
        manager.CurrentVisit().NoteDeed();
        if (automatic) {
            game.CloseScreens();
            manager.AutoSave();
            game.Frames();
            if (!manager.IsWriting()) continue;  // it waits for a screen that has just opened
            while (manager.IsWriting())
                game.Frames();
        } else {
            manager.SaveGame();
        }
        tally.complete[automatic ? kAutomatic : kByHand] = tally.begun.load();
    }
}

bool IsRunning(pid_t process) {
    siginfo_t end{};
    // WNOWAIT leaves an ended child to be collected, so the test can still ask waitpid how it
    // ended.
    return waitid(P_PID, process, &end, WEXITED | WNOHANG | WNOWAIT) == 0 && end.si_pid == 0;
}

/// Until files of the folder have been made, written, closed or renamed so often since the saving began.
bool AwaitChanges(const std::string& folder, const KillTally& tally, int count, pid_t saver) {
    pollfd changes{inotify_init(), POLLIN, 0};
    inotify_add_watch(changes.fd, folder.c_str(), IN_CREATE | IN_MODIFY | IN_CLOSE_WRITE | IN_MOVED_TO);
    char events[4096];
    while (count > 0 && IsRunning(saver)) {
        // Waiting at most a second lets the loop notice a dead child. However many events one read
        // brings, they count as one, and as none until the saving has begun.
        if (poll(&changes, 1, 1000) == 1 && read(changes.fd, events, sizeof events) > 0)
            count -= tally.saving;
    }
    close(changes.fd);
    return count == 0;
}

bool HasUnfinishedFile(const std::string& folder) {
    // Finished records have names without an extension, so a file with one is taken for a
    // half-written one.
    return std::ranges::any_of(std::filesystem::directory_iterator(folder),
                               [](const auto& file) { return file.path().has_extension(); });
}

TEST(Rough, AKillWhileSavingLeavesAWholeSave) {
    const int kills = Setting("ROUGH_KILLS", 4);
    const Saves saves;
    const std::string data = saves.Copy(saves.late.back()), records = data + "/rs";
    KillTally& tally = Shared<KillTally>();
    JRandom random(Setting("ROUGH_FIRST", 0));
    int halfWritten = 0;
    for (int number = 0; number < kills; ++number) {
        // This is reset before the child starts, or changes made while it still loads and checks
        // would count.
        tally.saving = false;
        const pid_t victim = StartProcess([&] {
            support::Game game({.data = data});
            CheckSaves(game, tally);
            game.Load();
            SaveForEver(game, tally, number % 2);
        });
        const bool wasSaving = AwaitChanges(records, tally, 1 + random.NextInt(12), victim);
        kill(victim, SIGKILL);
        int status = 0;
        waitpid(victim, &status, 0);
        ASSERT_TRUE(wasSaving && WIFSIGNALED(status)) << "after " << number << " kills";
        halfWritten += HasUnfinishedFile(records);
    }
    // The last kill has no successor to check it, so one more process does.
    EXPECT_TRUE(EndsWell(StartProcess([&] {
        support::Game game({.data = data});
        CheckSaves(game, tally);
    })));
    std::printf("%d kills during %ld saves; after %d a half-written file lay there\n", kills,
                tally.begun.load(), halfWritten);
}

}  // namespace
}  // namespace game::rough

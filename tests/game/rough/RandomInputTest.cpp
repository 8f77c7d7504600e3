/*
 * Drives the game with random input in a row of child processes, one for each numbered sitting,
 * until enough frames have been spent. Each child loads or starts a game and hands it to a monkey,
 * which adds its frames to a tally in shared memory, so the parent still has the count when the
 * child is gone. The names of the screens go back through a file to which the sittings append.
 */
#include "host/Program.h"
#include "tests/game/rough/Monkey.h"
#include "tests/game/rough/Trial.h"
#include "tests/support/game/DrawingRecord.h"

#include <fstream>

namespace game::rough {
namespace {

constexpr int kFramesASitting = 2000, kFramesARound = 500;

struct InputTally {
    int frames;  // of random input, without those spent on the way out
};

void ExpectNoFaults(support::DrawingRecord& record) {
    record.TakeLetters();
    for (const std::string& fault : record.TakeFaults()) {
        // The list of languages names each in itself.
        if (fault != "not translated: 日本語") Fail(fault + " in " + Monkey::TopName());
    }
}

/// Rounds of random input, each with a way back to the store and its menu.
void Romp(Monkey& monkey, InputTally& tally, int frames) {
    support::DrawingRecord record;
    for (const int end = tally.frames + frames; tally.frames < end;) {
        // Set anew for each round, so the limit on hanging covers one round and not the whole
        // sitting.
        Watch();
        for (const int pause = std::min(end, tally.frames + kFramesARound); tally.frames < pause;) {
            const int before = host::program::TotalFrames();
            monkey.Act();
            // An action that throws skips this line, so the frames in which a way to quit was
            // found stay uncounted.
            tally.frames += host::program::TotalFrames() - before;
            ExpectNoFaults(record);
        }
        monkey.OpenMenu();
        ExpectNoFaults(record);
    }
}

TEST(Rough, RandomInputBringsNoErrorAndNoScreenThatCannotBeLeft) {
    const int frames = Setting("ROUGH_FRAMES", 4000), first = Setting("ROUGH_FIRST", 0);
    const Saves saves;
    const support::TempFolder notes;
    InputTally& tally = Shared<InputTally>();
    int number = first;
    for (; tally.frames < frames; ++number) {
        const auto& age = number % 2 ? saves.early : saves.late;
        // Even numbers take a late save and odd ones an early one. With five late saves, number 12
        // takes index 6 % 5 = 1.
        const std::string data = saves.Copy(age[number / 2 % age.size()]);
        const int before = tally.frames;
        const pid_t sitting = StartProcess([&] {
            // Remainders 1 and 2 are English, 0 and 3 are not, so both languages meet early and
            // late saves.
            support::Game game({.english = number % 4 == 1 || number % 4 == 2, .seed = number, .data = data});
            if (number % 20 == 9) {
                game.NewGame();
            } else if (number % 20 != 18) {  // that one begins at the title
                game.Load();
            }
            Monkey monkey(game, number);
            try {
                Romp(monkey, tally, kFramesASitting);
            } catch (const Monkey::Quit&) {
            }
            std::ofstream seen(notes.Path() / "seen", std::ios::app);
            std::ranges::copy(monkey.screensSeen, std::ostream_iterator<std::string>(seen, "\n"));
        });
        EXPECT_TRUE(EndsWell(sitting)) << "ROUGH_FIRST=" << number;
        // A sitting that adds no frame would keep this loop turning without end.
        ASSERT_GT(tally.frames, before);
    }
    std::ifstream seen(notes.Path() / "seen");
    const std::set<std::string> screens(std::istream_iterator<std::string>(seen), {});
    std::printf("%d frames of random input in %d sittings, on %zu screens\n", tally.frames, number - first,
                screens.size());
}

}  // namespace
}  // namespace game::rough

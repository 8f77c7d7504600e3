#include "base/io/RecordStore.h"
#include "game/player/CElapsedTime.h"
#include "game/save/SaveManager.h"
#include "tests/game/rough/Monkey.h"
#include "tests/game/rough/Trial.h"

#include <cmath>

namespace game::rough {
namespace {

constexpr int kCasesASave = 200;  // in a row

/// Spoils a record at random. The checksum is made afterwards.
class Vandal {
  public:
    Vandal(const Bytes& record, int seed) : random_(seed * 7919 + 1) { data_.Load(record); }

    /// In up to so many places.
    Bytes Spoil(int places) {
        if (Below(25) == 0) {
            Bytes record = data_.Save();
            // The lists around the blocks lie at its two ends.
            const int reach = 1 + Below(600);
            Spoil(record, Below(2) ? reach : static_cast<int>(record.size()) - reach, "the record");
            return record;
        }
        for (int count = 1 + Below(places); count > 0; --count)
            Below(8) == 0 ? SpoilValue() : SpoilBlock();
        return data_.Save();
    }

    std::string story;

  private:
    int Below(std::size_t count) { return random_.NextInt(static_cast<int>(count)); }

    std::int64_t Extreme(std::int64_t was) {
        const std::int64_t numbers[] = {0,          -1,         -2,         1,          was + 1,
                                        was - 1,    -was,       Below(40),  Below(600), 32767,
                                        1000000,    -1000000,   INT32_MAX,  INT32_MIN,  0x7FC00000,
                                        0x7F800000, 0x7F7FFFFF, 0xFF7FFFFF, INT64_MAX,  INT64_MIN};
        return numbers[Below(std::size(numbers))];
    }

    void SpoilValue() {
        const int index = Below(data_.ints.size() + data_.lngs.size());
        const int wide = index - static_cast<int>(data_.ints.size());
        const std::int64_t value = Extreme(wide < 0 ? data_.ints[index].Value() : data_.lngs[wide].Value());
        if (wide < 0) {
            data_.ints[index] = static_cast<int>(value);
        } else {
            data_.lngs[wide] = value;
        }
        story += " value " + std::to_string(index) + " = " + std::to_string(value) + ";";
    }

    /// A large block is hit more often than a small one, but far from in proportion.
    void SpoilBlock() {
        std::vector<std::pair<Bytes*, int>> lots;
        int number = 0;
        for (auto* blocks : {&data_.bins, &data_.sysBins}) {
            for (std::optional<Bytes>& block : *blocks) {
                if (block) lots.insert(lots.end(), std::lround(std::cbrt(block->size())), {&*block, number});
                ++number;
            }
        }
        const auto [block, name] = lots[Below(lots.size())];
        // What lives lies at the end of the world's block, behind the cells of its maps.
        const int size = static_cast<int>(block->size());
        const int at = Below(2) ? Below(size) : size - 1 - Below(std::min(size, 30'000));
        Spoil(*block, at, "block " + std::to_string(name));
    }

    void Spoil(Bytes& bytes, int at, const std::string& name) {
        const int length = 1 + Below(std::min<std::size_t>(bytes.size() - at, 64));
        const auto here = bytes.begin() + at;
        const auto there = bytes.begin() + Below(bytes.size() - length + 1);
        const Bytes other(there, there + length);
        const int way = Below(30);
        std::string what;
        if (way < 4) {
            *here ^= 1 << Below(8), what = "flipped";
        } else if (way < 7) {
            *here = static_cast<std::uint8_t>(Below(256)), what = "changed";
        } else if (way < 9) {
            std::ranges::copy(other, here), what = "overwritten";
        } else if (way == 9) {
            Below(2) ? bytes.erase(here, bytes.end()) : bytes.erase(here, here + length), what = "cut";
        } else if (way == 10) {
            bytes.insert(here, other.begin(), other.end()), what = "spliced";
        } else {
            what = SetNumber(bytes, at);
        }
        story += " " + name + " at " + std::to_string(at) + " " + what + ";";
    }

    /// The next four bytes that look like a small number most likely are one.
    std::string SetNumber(Bytes& bytes, int& at) {
        const int last = static_cast<int>(bytes.size()) - 4;
        if (last < 0) return "left";
        const auto number = [&](int place) {
            return InputStream(ByteView(bytes).subspan(place)).ReadNumber<int>();
        };
        at = std::min(at, last);
        for (int place = at; place < std::min(last, at + 24); ++place) {
            const int value = number(place);
            if (value == -1 || (value > 0 && value < 4096 && bytes[place + 3] != 0)) {
                at = place;
                break;
            }
        }
        const int was = number(at), value = static_cast<int>(Extreme(was));
        for (int i = 0; i < 4; ++i)
            bytes[at + i] = static_cast<std::uint8_t>(value >> (24 - 8 * i));
        return std::to_string(was) + " to " + std::to_string(value);
    }

    JRandom random_;
    SaveData data_;
};

struct DamageTally {
    int next, refused, played;
    char story[400];
};

bool IsRefused(support::Game& game) {
    try {
        game.Load();
        return false;
    } catch (const std::exception&) {
        if (S::Current()) Fail("an error escaped the first frame");
        return true;
    }
}

/// It is seen, time passes, and the menu opens.
void PlayALittle(support::Game& game, int seed) {
    Monkey monkey(game, seed);
    monkey.Frames(2);
    monkey.Pass(60);
    monkey.OpenMenu();
    monkey.Frames(2);
    game.CloseScreens();
}

TEST(Rough, ADamagedSaveIsRefusedOrPlays) {
    const int first = Setting("ROUGH_FIRST", 0), end = first + Setting("ROUGH_DAMAGES", 100);
    const Saves saves;
    DamageTally& tally = Shared<DamageTally>();
    for (tally.next = first; tally.next < end;) {
        const int row = tally.next / kCasesASave;
        const std::string data = saves.Copy(saves.late[row % saves.late.size()]);
        const pid_t process = StartProcess([&] {
            support::Game game({.english = row % 2 == 0, .data = data});
            TfSaveManager::UseBackup = false;
            const Bytes good = RecordStore::ReadRecord(0, 1);
            for (; tally.next < std::min(end, (row + 1) * kCasesASave); ++tally.next) {
                Watch();
                Vandal vandal(good, tally.next);
                RecordStore::WriteRecord(0, 1, vandal.Spoil(3));
                std::snprintf(tally.story, sizeof tally.story, "%s", vandal.story.c_str());
                if (IsRefused(game)) {
                    ++tally.refused;
                } else {
                    PlayALittle(game, tally.next);
                    ++tally.played;
                }
            }
        });
        if (!EndsWell(process)) ADD_FAILURE() << "ROUGH_FIRST=" << tally.next++ << tally.story;
    }
    std::printf("%d damaged saves: %d refused, %d played\n", end - first, tally.refused, tally.played);
    EXPECT_GT(tally.played, 0);
}

/// Heaps on the first slot all those of so many damages that it isn't refused for. Returns how many.
int Wreck(int seed, int damages) {
    Bytes record = RecordStore::ReadRecord(0, 1);
    int taken = 0;
    for (int i = 0; i < damages; ++i) {
        Watch();
        Vandal vandal(record, seed * 1000 + i);
        const Bytes worse = vandal.Spoil(1);
        RecordStore::WriteRecord(0, 1, worse);
        try {
            SaveManager::GetInstance()->LoadGame(0);
        } catch (const Exception&) {
            continue;
        }
        record = worse;
        ++taken;
        if (Setting("ROUGH_TELL", 0)) std::puts(vandal.story.c_str());
    }
    RecordStore::WriteRecord(0, 1, record);
    return taken;
}

/// Most numbers of a save aren't looked at in its first seconds.
TEST(Rough, ASaveWithAllTheDamageThatIsTakenPlaysForLong) {
    const int first = Setting("ROUGH_FIRST", 0), count = Setting("ROUGH_WRECKS", 1);
    const Saves saves;
    int& damages = Shared<int>();
    for (int number = first; number < first + count; ++number) {
        const std::string data = saves.Copy(saves.late[number % saves.late.size()]);
        const pid_t process = StartProcess([&] {
            support::Game game({.english = number % 2 == 0, .data = data});
            TfSaveManager::UseBackup = false;
            damages += Wreck(number, 120);
            game.Load();
            Monkey monkey(game, number);
            try {
                for (int round = 0; round < 4; ++round) {
                    Watch();
                    monkey.OpenMenu();
                    for (int i = 0; i < 60; ++i)
                        monkey.Act();
                    monkey.Pass(CElapsedTime::MONTH_FRAME / 4);
                }
            } catch (const Monkey::Quit&) {
            }
        });
        EXPECT_TRUE(EndsWell(process)) << "ROUGH_FIRST=" << number;
    }
    std::printf("%d damaged saves with %d damages played for a season\n", count, damages);
}

}  // namespace
}  // namespace game::rough

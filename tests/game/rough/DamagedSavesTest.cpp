/*
 * Spoils good saves at random and expects the game either to refuse them with an exception or to
 * play on. FindSpots picks the places, a Vandal damages a copy there and keeps the story of it,
 * and the result is written over the first slot's record and loaded. The games run in child
 * processes, so a crash costs only the child, while the tallies lie in memory that the test shares
 * with it. All chance comes from the running number, so the printed ROUGH_FIRST brings the same
 * damage again.
 */
#include "base/io/RecordStore.h"
#include "game/state/CElapsedTime.h"
#include "game/turn/SaveManager.h"
#include "tests/game/rough/Monkey.h"
#include "tests/game/rough/Trial.h"

namespace game::rough {
namespace {

// Damages 0 to 199 fall on the first late save in English, 200 to 399 on the next one in the other
// language, and so on.
constexpr int kCasesASave = 200;  // in a row

// The block counts in the order of BlocksOf. The offset was found in the undamaged record, so it
// may lie past the end of a block that has been cut since.
struct Spot {
    int block, at;
};

// A missing block is made an empty one, so the data changes and every place in the lists has its
// number. The pointers hold only as long as the lists aren't resized.
std::vector<Bytes*> BlocksOf(SaveData& data) {
    std::vector<Bytes*> blocks;
    for (auto* list : {&data.bins, &data.sysBins}) {
        for (std::optional<Bytes>& block : *list)
            blocks.push_back(block ? &*block : &block.emplace());
    }
    return blocks;
}

/// Nearly all of a save is long lists of like things, in which chance would never find the single numbers
/// that matter. So each block gives one place for each pattern of 00, FF and other bytes that it has.
std::vector<Spot> FindSpots(const Bytes& record, int seed) {
    constexpr int kPatternBits = 2 * 20, kTableBits = 16;
    JRandom random(seed);
    SaveData data;
    data.Load(record);
    std::vector<Spot> spots;
    for (int number = 0; const Bytes* block : BlocksOf(data)) {
        struct {
            int count, at;
        } patterns[1 << kTableBits] = {};
        std::uint64_t pattern = 0;
        for (int at = 0; const std::uint8_t byte : *block) {
            // Two bits a byte, and none of the codes is 0, so a block's beginning differs from a
            // run of zero bytes. 00 FF 07 becomes 01 10 11.
            pattern = pattern << 2 | (byte == 0 ? 1 : byte == 0xFF ? 2 : 3);
            const std::uint64_t hash = (pattern & ((1ULL << kPatternBits) - 1)) * 0x9E3779B97F4A7C15;
            // The top 16 bits of the product choose the entry. Patterns that meet in one entry
            // share a single spot.
            auto& found = patterns[hash >> (64 - kTableBits)];
            // The first find is taken, the second replaces it with a chance of 1 in 2, the third
            // of 1 in 3, so each is equally likely in the end. The pattern ends at this byte, and
            // going back up to 15 bytes lands inside it.
            if (random.NextInt(++found.count) == 0) found.at = std::max(at - random.NextInt(16), 0);
            ++at;
        }
        for (const auto& found : patterns) {
            if (found.count > 0) spots.push_back({number, found.at});
        }
        ++number;
    }
    return spots;
}

/// Spoils a record at random. The checksum is made afterwards.
class Vandal {
  public:
    Vandal(const Bytes& record, const std::vector<Spot>& spots, int seed)
        : spots_(spots), random_(seed * 7919 + 1) {
        data_.Load(record);
    }

    /// In up to so many places.
    Bytes Spoil(int places) {
        // One time in 25 the finished record is spoiled, and with it the lists around the blocks.
        // Otherwise the damage is done to the parsed data, which Save then wraps properly.
        if (Below(25) == 0) {
            Bytes record = data_.Save();
            // The lists around the blocks lie at its two ends.
            const int reach = 1 + Below(600);
            Spoil(record, Below(2) ? reach : static_cast<int>(record.size()) - reach, "the record");
            return record;
        }
        for (int count = 1 + Below(places); count > 0; --count)
            Below(12) == 0 ? SpoilValue() : SpoilBlock();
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
        // One index runs over both lists, the ints first: with 10 ints, index 12 is the long
        // number 2, and a negative one means an int.
        const int index = Below(data_.ints.size() + data_.lngs.size());
        const int wide = index - static_cast<int>(data_.ints.size());
        const std::int64_t value = Extreme(wide < 0 ? data_.ints[index].Value() : data_.lngs[wide].Value());
        if (wide < 0) {
            // The cast keeps the low 32 bits, so INT64_MAX arrives as -1, though the story names
            // the full number.
            data_.ints[index] = static_cast<int>(value);
        } else {
            data_.lngs[wide] = value;
        }
        story += " value " + std::to_string(index) + " = " + std::to_string(value) + ";";
    }

    void SpoilBlock() {
        const Spot spot = spots_[Below(spots_.size())];
        Bytes& block = *BlocksOf(data_)[spot.block];
        if (block.empty()) return;
        const int size = static_cast<int>(block.size());
        // Seven times in eight the damage goes to the chosen spot, if the block still reaches that
        // far, and otherwise anywhere in it.
        Spoil(block, spot.at < size && Below(8) > 0 ? spot.at : Below(size),
              "block " + std::to_string(spot.block));
    }

    void Spoil(Bytes& bytes, int at, const std::string& name) {
        const int length = 1 + Below(std::min<std::size_t>(bytes.size() - at, 64));
        const auto here = bytes.begin() + at;
        const auto there = bytes.begin() + Below(bytes.size() - length + 1);
        // A copy is needed, since the source may overlap the target and inserting would invalidate
        // iterators into the same bytes.
        const Bytes other(there, there + length);
        // Of 30 lots, 4 flip a bit, 3 change a byte, 2 overwrite, 1 cuts, 1 splices and the other
        // 19 set a number.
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
        for (int place = at; place < std::min(last, at + 6); ++place) {
            const int value = number(place);
            // The last byte must not be 0, or a start one byte late would pass: in 00 00 00 05 00
            // it would read 00 00 05 00, which is 1280. If nothing fits, the place stays as it
            // was. The caller's offset moves along, so the story names the true one.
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

    const std::vector<Spot>& spots_;
    JRandom random_;
    SaveData data_;
};

// The story is a plain array because the text must lie in the shared memory itself. A std::string
// would keep it on the child's own heap.
struct DamageTally {
    int next, refused, played;
    char story[400];
};

bool IsRefused(support::Game& game) {
    try {
        game.Load();
        return false;
    } catch (const std::exception&) {
        // A refusal has to come before there is a current state. An exception after that isn't a
        // refusal but an error.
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
    // The child advances the number, so after a crash it still names the guilty case. The test
    // reports it, steps past it and starts a new child with a fresh copy.
    for (tally.next = first; tally.next < end;) {
        const int row = tally.next / kCasesASave;
        const std::string data = saves.Copy(saves.late[row % saves.late.size()]);
        const pid_t process = StartProcess([&] {
            support::Game game({.english = row % 2 == 0, .data = data});
            // With the backup in use, a damaged record could be replaced by a good one and the
            // damage would go untested.
            TfSaveManager::UseBackup = false;
            const Bytes good = RecordStore::ReadRecord(0, 1);
            const std::vector<Spot> spots = FindSpots(good, row);
            for (; tally.next < std::min(end, (row + 1) * kCasesASave); ++tally.next) {
                Watch();
                Vandal vandal(good, spots, tally.next);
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
    const std::vector<Spot> spots = FindSpots(record, seed);
    int taken = 0;
    for (int i = 0; i < damages; ++i) {
        Watch();
        Vandal vandal(record, spots, seed * 1000 + i);
        const Bytes worse = vandal.Spoil(1);
        RecordStore::WriteRecord(0, 1, worse);
        try {
            SaveManager::GetInstance()->LoadGame(0);
        } catch (const Exception&) {
            continue;
        }
        // Only an accepted record is built upon; after a refusal the next damage starts from the
        // last good one. As the slot may hold a refused record at the end, the accepted one is
        // written back.
        record = worse;
        ++taken;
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
            damages += Wreck(number, 200);
            game.Load();
            Monkey monkey(game, number);
            // The monkey may well leave the game, which is a proper end and not a crash.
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

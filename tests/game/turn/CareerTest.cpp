// Saves of each version load for ever: careers/VERSION/yearN.gz is the record of a game, and
// careers/figures.txt tells what they hold.
#include "base/io/Encrypter.h"
#include "base/io/JarInflater.h"
#include "base/io/JarWriter.h"
#include "base/io/RecordStore.h"
#include "base/port/JRandom.h"
#include "base/port/strings/StringUtil.h"
#include "framework/world/WorldComponent.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/main/GameForm.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/business/RivalManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Human.h"
#include "game/store/people/HumanManager.h"
#include "game/turn/SaveManager.h"
#include "host/Files.h"
#include "host/Program.h"
#include "tests/game/turn/CareerFigures.h"
#include "tests/support/PackedContent.h"
#include "tests/support/game/GameFixture.h"

#include <zlib.h>

#include <filesystem>
#include <iomanip>
#include <map>
#include <sstream>

namespace game {
namespace {

namespace fs = std::filesystem;

// The buffer has room for 4 << 20 bytes, which is 4 MiB, and is cut to what was read, so an
// unpacked record has to fit in that. gzread answers -1 when it fails; the max makes that 0, and
// the result is empty instead of a huge size.
Bytes Unzip(const fs::path& path) {
    const gzFile file = gzopen(path.c_str(), "rb");
    Bytes content(4 << 20);
    content.resize(static_cast<std::size_t>(std::max(gzread(file, content.data(), 4 << 20), 0)));
    gzclose(file);
    return content;
}

// The 9 in the mode is zlib's strongest compression. It is slow, but a file is written just once,
// when its version has no folder yet.
void Zip(const Bytes& content, const fs::path& path) {
    const gzFile file = gzopen(path.c_str(), "wb9");
    gzwrite(file, content.data(), static_cast<unsigned>(content.size()));
    gzclose(file);
}

using Careers = support::GameFixture;

/// Of all versions. A new version gets its first one here, from a career that there is.
std::vector<fs::path> AllCareers(support::Game& game) {
    // Goes through the versions from 1 up, so when a folder is missing the files of the version
    // before it are already in the list.
    std::vector<fs::path> files;
    for (int version = 1; version <= SaveData::kVersion; version++) {
        const fs::path folder = fs::path(CAREERS) / std::to_string(version);
        if (!fs::exists(folder)) {
            // Loads a career of an earlier version and saves it with the present code, which
            // writes it in the present format. Version 1 must have its folder, or there would be
            // nothing to start from. Which year is taken depends on the order in which the folder
            // lists its files, so the new name comes from the year that was loaded.
            RecordStore::WriteRecord(0, 1, Unzip(files.back()));
            game.Load();
            game.Save();
            fs::create_directories(folder);
            Zip(RecordStore::ReadRecord(0, 1), folder / ("year" + std::to_string(S::Year()) + ".gz"));
            // The failure doesn't stop the test: the loop below picks up the new file at once. On
            // the next run the folder is there, but figures.txt still lacks the new column.
            ADD_FAILURE() << folder << " was missing. It is there now, and belongs to your change.";
        }
        for (const auto& file : fs::directory_iterator(folder))
            files.push_back(file.path());
    }
    // A folder lists its files in no fixed order, while the columns of figures.txt need one. The
    // order is that of text, not of numbers: year1, year10, year5, and a folder 10 would come
    // before 2.
    std::ranges::sort(files);
    return files;
}

TEST_F(Careers, OfEveryVersionGoOn) {
    for (const fs::path& file : AllCareers(game)) {
        SCOPED_TRACE(file);
        // Record 1 is slot 0, the one that game.Load() reads when no slot is named.
        RecordStore::WriteRecord(0, 1, Unzip(file));
        game.Load();
        // The file's name tells the year, so year5.gz has to load as year 5. That also shows that
        // nothing is left of the career from the round before.
        EXPECT_EQ("year" + std::to_string(S::Year()), file.stem());
        const std::int64_t sold = PlayerData::GetInstance().GetOverallSellProductNum(-1);
        game.Steps(CElapsedTime::WEEK_FRAME);
        game.Frames(2);
        EXPECT_GT(PlayerData::GetInstance().GetOverallSellProductNum(-1), sold);
    }
}

/// For a new career, take over the table that this prints.
TEST_F(Careers, HoldWhatTheyHeldWhenTheyWereStored) {
    // One list for each file, which becomes a column of the table. The table can be written row by
    // row only when all careers have been read.
    std::vector<std::vector<Figure>> careers;
    std::ostringstream table;
    table << std::setw(25) << "";
    for (const fs::path& file : AllCareers(game)) {
        const Bytes record = Unzip(file);
        SaveData save;
        save.Load(record);
        RecordStore::WriteRecord(0, 1, record);
        // The record is read twice, and in this order. LoadGame fills the tables, maps and rivals,
        // but also gives the player what has been added to the tables since. ReadPlayerAlone then
        // puts the player back as the record has him; the other way round, the figures would
        // change whenever a table grows.
        SaveManager::GetInstance()->LoadGame(0);
        ReadPlayerAlone(save);
        // setw holds for the next output alone, so version and year are joined into one text
        // first, such as 1/year5.
        table << std::setw(12) << std::to_string(S::SavedataVersion()) + "/" + file.stem().string();
        careers.push_back(FiguresOfTheGame());
    }
    // The first career gives the names of the rows, so there must be at least one.
    for (std::size_t row = 0; row < careers[0].size(); row++) {
        // left stays in force until right is set again: names stand at the left of 25 places,
        // numbers at the right of 12.
        table << '\n' << std::left << std::setw(25) << careers[0][row].first << std::right;
        for (const std::vector<Figure>& career : careers)
            table << std::setw(12) << career[row].second;
    }
    table << '\n';
    // The comparison is exact, down to blanks and line ends. When figures.txt is missing it counts
    // as empty, and the failure prints the whole table, ready to be stored.
    const Bytes stored = host::files::Read(CAREERS "/figures.txt").value_or(Bytes());
    EXPECT_EQ(std::string(stored.begin(), stored.end()), table.str()) << table.str();
}

// --- The tables grow ---------------------------------------------------------------------------------------

/// The game's content with a further row in some tables, which is like another row but for some cells.
class GrownContent {
  public:
    // The new row gets the number id and is otherwise a copy of the row whose number is like. The
    // cells replace single values, found by the name of their column.
    struct Row {
        Text table;
        int id, like;
        std::map<Text, Text> cells;
    };

    // Builds a content folder that is made of links but for Data/xls.dat. Data can't be one link
    // as a whole, since the changed file has to lie in it without touching the shared content.
    explicit GrownContent(const std::vector<Row>& rows) {
        const fs::path packed = support::PackedContent(), tables = "Data/xls.dat";
        fs::create_directories(folder_.Path() / "Data");
        for (const auto& file : fs::directory_iterator(packed)) {
            if (file.path().filename() != "Data")
                fs::create_symlink(file.path(), folder_.Path() / file.path().filename());
        }
        for (const auto& file : fs::directory_iterator(packed / "Data")) {
            if (file.path().filename() != tables.filename())
                fs::create_symlink(file.path(), folder_.Path() / "Data" / file.path().filename());
        }
        // The tables are text files in an encoded archive: it is decoded, copied file by file with
        // the new lines put on, and encoded again.
        Bytes archive = host::files::Read((packed / tables).string()).value();
        Encrypter::Decode(archive);
        const JarInflater old(archive);
        JarWriter grown;
        for (const Text& name : old.GetFiles()) {
            const Bytes bytes = old.GetData(name).value();
            std::string file(bytes.begin(), bytes.end());
            for (const Row& row : rows) {
                // The archive's names are in lower case, so Type is looked for as type.txt. Line()
                // gets the file with the rows that were added before, so a row may be like one of
                // those. The table must end with a line break, or the new row would run on from
                // the last one.
                if (name == (row.table + u".txt").ToLower()) file += Line(file, row);
            }
            grown.Add(name, Bytes(file.begin(), file.end()));
        }
        archive = grown.Build();
        Encrypter::Encode(archive);
        host::files::Write((folder_.Path() / tables).string(), archive);
    }
    std::string Path() const { return folder_.Path().string(); }

  private:
    // The tab after the number keeps 4 from finding row 44. The row that is copied must exist. A
    // column that the header lacks gives the header's length as index, which at() refuses for a
    // row no longer than the header.
    static std::string Line(const std::string& file, const Row& row) {
        const std::vector<Text> lines = Text::FromUtf8(file).Split(u"\n"), header = lines[0].Split(u"\t");
        std::vector<Text> cells = std::ranges::find_if(lines, [&](const Text& line) {
                                      return line.StartsWith(Concat(row.like, u"\t"));
                                  })->Split(u"\t");
        cells[0] = ToText(row.id);
        for (const auto& [column, value] : row.cells)
            cells.at(std::ranges::find(header, column) - header.begin()) = value;
        return StringUtil::Join(u"\t", cells).ToUtf8() + "\n";
    }

    // The game reads from this folder, so the test makes the content before the game and thereby
    // destroys it after the game.
    support::TempFolder folder_;
};

// Loads careers that were stored without the new rows, looks for the rows in the player's lists,
// and then moves the store to the new town, plays there, saves and loads again.
TEST(GrownTables, AreThereForEveryCareer) {
    constexpr int kType = 19, kProduct = 240, kShelf = 1010, kTown = 7, kClerk = 24, kPromotion = 6,
                  kCustomer = 119;
    // The rows depend on each other: the product is of the new type, and the shelf takes that
    // type, since its cell becomes 19,15,6,16.
    const GrownContent content({{u"Type", kType, 0, {}},
                                {u"Product", kProduct, 0, {{u"type", ToText(kType)}}},
                                {u"chips", kShelf, 440, {{u"sellProductType", Concat(kType, u",15,6,16")}}},
                                {u"Area", kTown, 3, {}},
                                {u"Clerk", kClerk, 4, {}},
                                {u"Promote", kPromotion, 0, {}},
                                {u"Customer", kCustomer, 0, {}}});
    support::Game game({.content = content.Path()});
    const PlayerData& player = PlayerData::GetInstance();
    MapManager& maps = MapManager::GetInstance();
    for (const char* year : {"year1", "year5", "year10"}) {
        SCOPED_TRACE(year);
        RecordStore::WriteRecord(0, 1, Unzip(fs::path(CAREERS) / "1" / (std::string(year) + ".gz")));
        game.Load();
        EXPECT_TRUE(player.type_find_[kType] && player.Ch_ProductUnlock(kProduct));
        EXPECT_TRUE(player.clerk_find[kClerk] && player.pr_find_[kPromotion] &&
                    player.customer_find[kCustomer]);
        EXPECT_NE(maps.GetBuildingStock(kShelf, S::CurrentMapId), 0);

        AreaData& town = Data::areaData[kTown];
        maps.MoveStore(town);
        // An ASSERT, as the rest would say nothing about the new town if the store hadn't moved.
        ASSERT_EQ(player.GetAreaId(S::CurrentMapId), kTown);
        EXPECT_TRUE(RivalManager::GetInstance().IsOpenOnMap(S::CurrentMapId));
        game.AddShelves(3);
        game.Steps(CElapsedTime::WEEK_FRAME);
        const std::int64_t sold = player.GetOverallSellProductNum(S::CurrentMapId);
        EXPECT_GT(sold, 0);
        // The flag is set by hand and saved. With tables that have grown, the load has to drop it,
        // while the town and the units sold must come back unchanged.
        PlayerData::GetInstance().flg_game.Set(PlayerData::GAME_ALL_PEDDLER_ITEM_BOUGHT);
        game.Save();
        game.Load();
        EXPECT_FALSE(player.flg_game.Has(PlayerData::GAME_ALL_PEDDLER_ITEM_BOUGHT));
        EXPECT_EQ(player.GetAreaId(S::CurrentMapId), kTown);
        EXPECT_EQ(player.GetOverallSellProductNum(S::CurrentMapId), sold);
    }
}

// --- A load changes nothing --------------------------------------------------------------------------------

/// What a load is meant to set anew is made alike: chance, the beat of the events' checks, the street by
/// which people will leave, and whom the camera follows.
void Steer() {
    // This also runs as a step of the program, at times when no game or no world is there.
    if (!S::Current() || !MapManager::GetInstance().world_) return;
    const int now = CElapsedTime::GetTotalFrame();
    // The seed is the game's own time, so two runs that reach frame 9000 draw the same numbers
    // from there, whatever they drew before.
    JRandom::SeedRun(now);
    Util::SetRandomSeed(now);
    GameForm::GetInstance().loopCounter_ = now;
    for (const Ref<Human>& human : HumanManager::Everybody())
        human->spawnPoint_.reset();
    GameForm::GetCamera().SetFollowTarget(nullptr, 1, 0, 0);
}

// Is never created. The using makes the function's name public here, while its address is still
// that of a FormManager member, so it can be called on the real manager without a cast.
struct FormSteps : FormManager {
    using FormManager::ExecuteInitAndFinish;
};

/// Without a step of the game.
void LoadAndWait() {
    // The title comes in between so that the game's form is finished and set up again, as when a
    // player loads. No frame runs here, so each change of form is carried out by hand.
    FormManager& forms = FormManager::GetInstance();
    AppData& data = AppData::GetInstance();
    forms.ChangeCurrentForm(data.frmTitle_);
    (forms.*&FormSteps::ExecuteInitAndFinish)();
    AppData::LoadGame(0);
    forms.ChangeCurrentForm(data.gameForm_);
    (forms.*&FormSteps::ExecuteInitAndFinish)();
}

// Saves, plays 500 frames and saves again; then it goes back to the first save, plays the same 500
// frames and expects the same bytes. A field that is missing from the save or altered by the load
// shows as a difference, if it has an effect within that time.
TEST_F(Careers, GoOnAsIfTheyHadNotBeenLoaded) {
    constexpr int kPlayed = 500;
    const auto play = [&](int steps) {
        // The first frame hooks a world that was loaded to the screen.
        for (const int end = CElapsedTime::GetTotalFrame() + steps; CElapsedTime::GetTotalFrame() < end;) {
            game.CloseScreens();
            // True until the time has moved on from where it began. After that, Update() is called
            // directly, with everything steered just before it.
            if (CElapsedTime::GetTotalFrame() == end - steps) {
                game.Frames();
            } else {
                Steer();
                GameForm::GetInstance().Update();
            }
        }
        game.CloseScreens();
    };
    // The two values are cleared in the running game too, not just in the record. So the run that
    // goes on starts from the same values as the one that is loaded.
    const auto save = [&] {
        // What isn't saved: a hint, for how long it has been seen, and the economy's correction
        PlayerData::GetInstance().flg_game.Clear(PlayerData::GAME_SHOW_AVAILABLE_REGI_EQUIP);
        PlayerData::GetInstance().business_revise = 0;
        game.Save();
        return RecordStore::ReadRecord(0, 1);
    };
    // Covers the frames that game.Frames() runs by itself, where play() doesn't call Steer().
    host::program::StartStep([] { return Steer(), false; });
    for (const char* year : {"year1", "year5", "year10"}) {
        RecordStore::WriteRecord(0, 1, Unzip(fs::path(CAREERS) / "1" / (std::string(year) + ".gz")));
        game.Load();
        for (int moment = 0; moment < 4; ++moment) {
            SCOPED_TRACE(testing::Message() << year << ", " << CElapsedTime::GetHour() << " h");
            // The 0 to 3 further frames shift the saves against the beats of the game, so they
            // don't keep meeting the same phase.
            play(CElapsedTime::MONTH_FRAME / 7 + moment);
            const Bytes before = save();
            play(kPlayed);
            const Bytes after = save();
            // The save just made has replaced the record, so the earlier one is put back before it
            // is loaded.
            RecordStore::WriteRecord(0, 1, before);
            LoadAndWait();
            play(kPlayed);
            EXPECT_TRUE(after == save());
        }
    }
}

}  // namespace
}  // namespace game

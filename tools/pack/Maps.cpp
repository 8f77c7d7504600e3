/*
 * Turns the texts of a map folder into map files. MakeMaps reads models.txt first, because each
 * map text needs its models, and gives every other text to a MapText of its own. MapText goes
 * through its text once: lines outside a grid become keys or go to the plan, and the rows of a
 * grid look up their characters among the keys read so far and lay the layers on rows_.
 */
#include "tools/pack/Maps.h"

#include "host/Files.h"
#include "tools/pack/MapPlan.h"

#include <filesystem>

namespace pack {
namespace {

using namespace tarvex;             // NOLINT: a source of a tool
using namespace tarvex::framework;  // NOLINT

/// Reads the lines of a plan, and "key C MODEL…" lines with the grids below them, each of which lies on the
/// one before it.
class MapText {
  public:
    MapText(const MapModels& models, std::string path, std::string name)
        : models_(models), path_(std::move(path)), name_(std::move(name)), plan_(models, rows_) {}

    port::Bytes Pack() {
        const auto bytes = host::files::Read(path_);
        if (!bytes) throw std::runtime_error("no such file: " + path_);
        const std::string_view text(reinterpret_cast<const char*>(bytes->data()), bytes->size());
        bool inGrid = false;
        for (std::string row : Split(text, '\n')) {
            number_++;
            // For a blank row find_last_not_of gives npos, and npos + 1 is 0, so the whole row is
            // erased.
            row.erase(row.find_last_not_of(" \t\r") + 1);
            // An empty row closes a grid. The word "grid" inside a grid counts as a row, so two
            // grids need an empty line between them.
            if (inGrid && !row.empty()) {
                ReadRow(row);
                continue;
            }
            if (inGrid) EndGrid();
            inGrid = row == "grid";
            // While rows_ is empty the coming grid sets the size of the map; after that a grid has
            // to fit.
            first_ = rows_.empty();
            y_ = 0;
            if (!inGrid) ReadLine(row);
        }
        // A grid that runs to the end of the text has no empty row to close it.
        if (inGrid) EndGrid();
        if (rows_.empty()) Fail(0, "there is no grid");

        Grid<MapFiles::Layers> cells(std::ssize(rows_[0]), std::ssize(rows_));
        ForCells({0, 0, cells.Width(), cells.Height()}, [&](int x, int y) {
            cells[y][x] = rows_[static_cast<std::size_t>(y)][static_cast<std::size_t>(x)];
        });
        return MapFiles::WriteMap(cells);
    }

  private:
    struct Key {
        MapFiles::Layers layers;
        Size size{1, 1};  // of the top one
    };

    // Columns count from 1, and 0 leaves the column out.
    [[noreturn]] void Fail(std::size_t column, const std::string& message) const {
        throw std::runtime_error(name_ + ":" + std::to_string(number_) +
                                 (column > 0 ? ":" + std::to_string(column) : "") + ": " + message);
    }

    void ReadLine(const std::string& row) {
        const Line line = ParseLine(name_, number_, row);
        if (line.words.empty()) return;
        if (line.words[0] == "include") return Include(line.Word(1, "the file"));
        if (line.words[0] != "key") return plan_.Read(line);
        const std::string& letter = line.Word(1, "the character");
        if (letter.size() != 1 || letter == ".") line.Fail("\"" + letter + "\" can't be a key");
        Key key;
        line.Word(2, "the model");
        // The first model is the top one, and its size is what ReadRow checks against the edge of
        // the map.
        for (std::size_t i = 2; i < line.words.size(); i++) {
            const Placed placed = models_.Read(line, line.words[i]);
            if (i == 2) key.size = placed.size;
            key.layers.emplace_back(placed.modelId, placed.frame);
        }
        if (!keys_.emplace(letter[0], std::move(key)).second)
            line.Fail("there is a key " + letter + " already");
    }

    void Include(const std::string& file) {
        const auto beside = [&](const std::string& path) {
            return std::filesystem::path(path).replace_filename(file);
        };
        // These lines go straight to the plan and not through ReadLine, so keys and includes
        // aren't handled here as in the map's own text.
        for (const Line& line : ReadLines(beside(path_), beside(name_)))
            plan_.Read(line);
    }

    void ReadRow(const std::string& row) {
        // The column is the first one missing or too many: where rows have 7 cells, a row of 5
        // fails at column 6 and one of 9 at column 8.
        if (!rows_.empty() && row.size() != rows_[0].size())
            Fail(std::min(row.size(), rows_[0].size()) + 1, "the row has " + std::to_string(row.size()) +
                                                                " cells, not " +
                                                                std::to_string(rows_[0].size()));
        if (first_) rows_.emplace_back(row.size());
        if (y_ >= rows_.size()) Fail(1, "the grid has more rows than the one before it");
        for (std::size_t x = 0; x < row.size(); x++) {
            if (row[x] == '.') continue;
            const auto key = keys_.find(row[x]);
            if (key == keys_.end()) Fail(x + 1, std::string("there is no key ") + row[x]);
            // The model reaches left and up from its cell, and x and y_ count from 0, so one of
            // 2x3 fits from x = 1 and y_ = 2 on.
            if (key->second.size.Width > static_cast<int>(x) + 1 ||
                key->second.size.Height > static_cast<int>(y_) + 1)
                Fail(x + 1, "the model lies partly off the map: it stands on its lowest cell on the right");
            // New layers go in front of what is there: a cell with A that gets a key of B and C
            // holds B, C, A.
            MapFiles::Layers& cell = rows_[y_][x];
            cell.insert(cell.begin(), key->second.layers.begin(), key->second.layers.end());
        }
        y_++;
    }

    void EndGrid() {
        if (y_ != rows_.size()) Fail(0, "the grid has fewer rows than the one before it");
    }

    const MapModels& models_;
    std::string path_, name_;
    int number_ = 0;
    std::map<char, Key> keys_;
    // Must stand before plan_: members are built in this order, and the constructor hands rows_ to
    // plan_.
    std::vector<std::vector<MapFiles::Layers>> rows_;
    MapPlan plan_;
    bool first_ = true;
    std::size_t y_ = 0;
};

}  // namespace

std::map<std::string, port::Bytes> MakeMaps(const std::string& folder, const std::string& name) {
    const MapModels models(folder + "/models.txt", name + "/models.txt");
    std::map<std::string, port::Bytes> files{
        {"setting.sys", MapFiles::WriteSetting(models.setting)},
        {"chip.sys", MapFiles::WriteStructures({models.models.begin(), models.models.end()})},
        {"merge.sys", MapFiles::WriteMerges(models.merges)}};
    for (const std::string& file : host::files::List(folder)) {
        if (file == "models.txt" || !file.ends_with(".txt")) continue;
        files[std::filesystem::path(file).stem()] =
            MapText(models, folder + "/" + file, name + "/" + file).Pack();
    }
    return files;
}

}  // namespace pack

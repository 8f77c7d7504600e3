#pragma once

#include "game/data/Data.h"
#include "tools/check_content/Content.h"

namespace game::check {

using AnyRow = tarvex::framework::BaseData;

/// What the rules share: the loaded tables, where their cells stand, and the list of problems. Tables and
/// columns are named as in their files: "Product", "chips"; "subType", "@flag".
class Checker {
  public:
    explicit Checker(const Content& checked) : content(checked) {}

    /// Checks the form of each file and loads it. One that can't be read is left empty.
    void LoadTables();
    static const DataTable& Table(const Text& name);
    static Text NameOf(const AnyRow& row);
    /// False for one that is missing or can't be read: that has been said, and all that follows from it
    /// needn't.
    bool IsLoaded(const Text& table) const { return files_.contains(table); }

    // Each notes a problem unless it holds, and returns whether it does.
    bool Expect(bool holds, const AnyRow& row, const Text& column, const Text& expected);
    bool Expect(bool holds, const Text& table, const Text& expected);
    bool ExpectRow(const AnyRow& row, const Text& column, const Text& table, int id);
    bool ExpectImage(const AnyRow& row, const Text& column, const Text& package, int image);
    bool ExpectFrame(const AnyRow& row, const Text& column, const Text& package, int sheet, int frame = 0);
    /// Null for none.
    const Content::Sheet* FindSheet(const Text& package, int sheet) const;

    const Content& content;
    std::vector<Text> problems;

    // What the scripts' actions do
    std::set<int> actionsUsed;
    std::map<Text, std::set<int>> given;  // rows that they let the player find, by table

  private:
    struct File {
        std::vector<Text> header;
        std::map<int, int> lines;  // by id
    };

    void LoadTable(DataTable& table);
    void CheckHeader(const DataTable& table, const std::vector<Text>& header);
    void Report(const Text& table, int line, const Text& message);

    std::map<Text, File> files_;
};

/// Numbers of rows, and each cell by itself: lengths, ranges, rows and pictures that it names, translations.
void CheckColumns(Checker& checker);
void CheckScripts(Checker& checker);
/// What must agree between cells, rows and tables. After the scripts.
void CheckRelations(Checker& checker);

}  // namespace game::check

/*
 * Loads the game's tables from the checked content and turns whatever breaks a rule into a line
 * with its place. LoadTables has to run first: it fills the tables and notes in which line each id
 * stands, and the row checks look up that line. A table enters files_ only when it has been read
 * without a problem, so IsLoaded can keep later rules from repeating what follows from a broken
 * file.
 */
#include "tools/check_content/Checker.h"

#include "base/port/strings/StringUtil.h"
#include "game/shell/Util.h"

namespace game::check {
namespace {

// The chips are added by hand to the tables that Data lists.
std::vector<DataTable*> AllTables() {
    std::vector<DataTable*> tables{&TableOf<ChipModel>()};
    tables.insert(tables.end(), Data::Tables().begin(), Data::Tables().end());
    return tables;
}

Text TableName(const DataClass& type) {
    return type.format.File.Replace(u".txt", u"");
}

/// Without those that a game changes.
std::vector<Text> ColumnsOf(const DataClass& type) {
    std::vector<Text> columns;
    for (const DataField& field : type.fields) {
        if (IListExtension::IndexOf(type.format.Fields, field.name) >= 0) continue;
        // Fields may end in an underscore where the column doesn't: "seb_" stands for "seb".
        columns.push_back(field.name.EndsWith(u"_") ? field.name.Substring(0, field.name.Length() - 1)
                                                    : field.name);
    }
    return columns;
}

}  // namespace

// The list is built at the first call and holds pointers, so rows loaded later are seen too. An
// unknown name is a mistake in a rule and not in the content, and therefore throws.
const DataTable& Checker::Table(const Text& name) {
    static const std::vector<DataTable*> tables = AllTables();
    const auto found = std::ranges::find(tables, name + u".txt",
                                         [](const DataTable* table) { return table->Class().format.File; });
    if (found == tables.end())
        throw port::ArgumentException(Concat(u"a rule names the unknown table ", name));
    return **found;
}

Text Checker::NameOf(const AnyRow& row) {
    return TableName(row.Class());
}

// --- The form of the files ---------------------------------------------------------------------------------

void Checker::LoadTables() {
    for (DataTable* table : AllTables())
        LoadTable(*table);
}

void Checker::LoadTable(DataTable& table) {
    const Text name = TableName(table.Class());
    // Empties the table first, so that an early return leaves no rows of a former load.
    table.LoadAll(ByteView());
    const auto source = content.tables.find(table.Class().format.File);
    if (source == content.tables.end()) return Report(name, 1, u"the file is missing");

    const std::vector<Text> lines = StringUtil::LoadStringArray(source->second);
    if (lines.empty() || !lines[0].StartsWith(u"@id\t"))
        return Report(name, 1, u"expected a header that begins with @id");
    File file{lines[0].Split(u"\t"), {}};
    // Only problems of this file may keep it from being loaded, not those of tables before it.
    const std::size_t problemsBefore = problems.size();
    CheckHeader(table, file.header);
    for (int line = 1; line <= std::ssize(lines); line++) {
        const Text& text = lines[line - 1];
        // Gives up at the first one, since the other lines would likely repeat the message.
        if (text.Contains(u"\r")) return Report(name, line, u"expected a plain line feed");
        // An empty last line comes from the final line feed and is allowed; elsewhere it goes on
        // to the count of cells.
        if (line == 1 || (text.IsEmpty() && line == std::ssize(lines))) continue;
        const std::vector<Text> cells = text.Split(u"\t");
        if (cells.size() != file.header.size())
            Report(name, line, Concat(u"expected ", file.header.size(), u" cells, not ", cells.size()));
        else if (const auto [first, isNew] = file.lines.emplace(std::atoi(cells[0].ToUtf8().c_str()), line);
                 !isNew)
            Report(name, line, Concat(u"the id ", cells[0], u" stands in line ", first->second, u" already"));
    }
    if (problems.size() > problemsBefore) return;

    try {
        table.LoadAll(source->second);
        // Comes after LoadAll, which may throw: a table that failed must not count as loaded.
        files_[name] = std::move(file);
    } catch (const Exception& error) {
        problems.push_back(Concat(u"content/tables/", error.Message()));
        // Drops the rows that were read before the failure.
        table.LoadAll(ByteView());
    }
}

void Checker::CheckHeader(const DataTable& table, const std::vector<Text>& header) {
    const Text name = TableName(table.Class());
    const std::vector<Text> columns = ColumnsOf(table.Class());
    std::vector<Text> known{u"@id", u"@sort", u"@name", u"@flag"};
    known.insert(known.end(), columns.begin(), columns.end());
    // Here the cells are taken by their position, so the header must match exactly. Otherwise the
    // order is free, and of the columns with @ only @id, checked by the caller, is required.
    if (table.Class().format.LoadMode == DataLoad::FieldOrder) {
        if (header != known) Report(name, 1, Concat(u"expected the columns ", StringUtil::Join(u" ", known)));
        return;
    }
    for (const Text& column : header) {
        if (IListExtension::IndexOf(known, column) < 0)
            Report(name, 1, Concat(u"there is no column ", column));
    }
    for (const Text& column : columns) {
        // Finds both a missing column and one that stands twice.
        if (std::ranges::count(header, column) != 1)
            Report(name, 1, Concat(u"expected the column ", column, u" once"));
    }
}

// --- Problems ----------------------------------------------------------------------------------------------

void Checker::Report(const Text& table, int line, const Text& message) {
    problems.push_back(Concat(u"content/tables/", table, u".txt:", line, u": ", message));
}

bool Checker::Expect(bool holds, const Text& table, const Text& expected) {
    // Says nothing for a table that isn't loaded, but still returns false.
    if (!holds && IsLoaded(table)) Report(table, 1, Concat(u"expected ", expected));
    return holds;
}

bool Checker::Expect(bool holds, const AnyRow& row, const Text& column, const Text& expected) {
    if (holds) return true;
    // Throws if the row's table wasn't loaded through LoadTables.
    const File& file = files_.at(NameOf(row));
    Report(NameOf(row), file.lines.at(row.id_),
           Concat(u"id ", row.id_, u", column ", IListExtension::IndexOf(file.header, column) + 1, u" (",
                  column, u"): expected ", expected));
    return false;
}

bool Checker::ExpectRow(const AnyRow& row, const Text& column, const Text& table, int id) {
    if (Table(table).Find(id)) return true;
    // A missing target table has been reported once already; the caller still learns that there is
    // no such row.
    if (IsLoaded(table)) Expect(false, row, column, Concat(u"a row of ", table, u".txt, not ", id));
    return false;
}

bool Checker::ExpectImage(const AnyRow& row, const Text& column, const Text& package, int image) {
    // An unknown package throws here, because at finds nothing to return.
    return Expect(content.packages.at(package).images.contains(image), row, column,
                  Concat(u"an image ", image, u" in manifest/", package, u".txt"));
}

const Content::Sheet* Checker::FindSheet(const Text& package, int sheet) const {
    const auto& sheets = content.packages.at(package).sheets;
    const auto found = sheets.find(sheet);
    // Points into content, so it is valid only as long as that is.
    return found == sheets.end() ? nullptr : &found->second;
}

bool Checker::ExpectFrame(const AnyRow& row, const Text& column, const Text& package, int sheet, int frame) {
    const Content::Sheet* found = FindSheet(package, sheet);
    const Text where = Concat(u"sheet ", sheet, u" in manifest/", package, u".txt");
    if (!found) return Expect(false, row, column, Concat(u"a ", where));
    // Frames count from 0: with 4 frames, 3 is the last that passes.
    return Expect(frame >= 0 && frame < found->frames, row, column,
                  Concat(u"one of the ", found->frames, u" frames of ", where, u", not ", frame));
}

}  // namespace game::check

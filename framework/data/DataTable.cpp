/*
 * Turns lines of cells into records, and records into the block of a save and back. While loading,
 * each line becomes a record, is compared with the first one and then goes into the slot of its
 * id; what stays equal in all records is kept as the initial values that a new game puts back. The
 * code tells the first line by data_ being empty, so a record must be placed only after its fields
 * are filled. A block names its fields and their kinds itself, and so can be read after the class
 * has changed.
 */
#include "framework/data/DataTable.h"

#include "base/io/JarInflater.h"
#include "base/io/StreamUtil.h"
#include "base/port/Log.h"
#include "base/port/strings/StringUtil.h"
#include "framework/data/ScriptData.h"

#include <algorithm>
#include <span>

namespace tarvex::framework {
namespace {

/// More than any game has: what asks for more is damaged.
constexpr int kMostSlots = 100'000;

/// "ChipModel" of "data.ChipModel"
Text ShortName(const Text& name) {
    return name.Substring(name.LastIndexOf(u'.') + 1);
}

// Takes the message in parts, so that they are joined only when the check fails.
template <class... Parts>
void Require(bool holds, const Parts&... message) {
    if (!holds) throw port::FormatException(Concat(message...));
}

constexpr int kSystemColumns = 4;  // the system's fields that a table may fill

// An enumeration goes by the number type that it is saved as, and a type that saves don't know is
// called "object".
Text KindName(const DataField& field) {
    const SavedKind* kind = SavedKind::Find(field.kind->savedAs);
    return kind ? kind->name : Text(u"object");
}

}  // namespace

// The order counts: with FieldOrder the first kSystemColumns of these, _id_ to _flag_, are filled
// by position. _new_ and _read_ can be filled only through a header that names them, with
// FieldName. The list never changes, so pointers to its fields stay valid.
const std::vector<DataField>& DataTable::SystemFields() {
    static const std::vector<DataField> fields{
        DataFieldOf<&BaseData::id_>(u"_id_"),     DataFieldOf<&BaseData::sort_>(u"_sort_"),
        DataFieldOf<&BaseData::name_>(u"_name_"), DataFieldOf<&BaseData::flag_>(u"_flag_"),
        DataFieldOf<&BaseData::new_>(u"_new_"),   DataFieldOf<&BaseData::read_>(u"_read_"),
    };
    return fields;
}

const DataField* DataTable::FindField(const Text& name) const noexcept {
    // The system's fields come first and win over a field of the class with the same name.
    for (const std::vector<DataField>* fields : {&SystemFields(), &class_.fields}) {
        const auto found = std::ranges::find(*fields, name, &DataField::name);
        if (found != fields->end()) return &*found;
    }
    return nullptr;
}

int DataTable::SearchID(const Text& name) const noexcept {
    // Goes by slot, so of several records with one name the lowest id is found. Records without a
    // name are passed over.
    const auto found = std::ranges::find_if(
        data_, [&](const Ref<BaseData>& record) { return record && record->name_ && record->name_ == name; });
    return found == data_.end() ? -1 : static_cast<int>(found - data_.begin());
}

int DataTable::GetId(const Text& name) const {
    const int id = SearchID(name);
    if (id < 0)
        throw port::ArgumentException(
            Concat(class_.name, u" に\"", name, u"\"と一致するデータが見つかりません。"));
    return id;
}

// --- Loading -----------------------------------------------------------------------------------------------

void DataTable::LoadAll(const JarInflater& archive) {
    LoadAll(archive.GetData(class_.format.File).value_or(Bytes()));
}

void DataTable::LoadAll(ByteView file) {
    // A second load starts from nothing. data_ and filled_ have to be emptied together, as Fill
    // notes fields only while data_ is empty.
    data_.clear();
    filled_.clear();
    initialFields_.clear();
    // Set even for an empty file, so that SerializeAll writes 0 slots for it and not the -1 of a
    // table that was never loaded.
    loaded_ = true;
    Header header;
    int line = 0, records = 0;
    std::vector<Text> lines = StringUtil::LoadStringArray(file);
    if (!lines.empty() && lines.back().IsEmpty()) lines.pop_back();  // after the last line feed
    for (const Text& text : lines) {
        line++;
        // Counts as a header only until a record is placed; after that, such a line is read as a
        // record.
        if (records == 0 && text.StartsWith(u"@id\t")) {
            header = ReadHeader(text);
            continue;
        }
        DataPointer p(text);
        try {
            const Ref<BaseData> record = LoadRecord(p, header);
            // The first record supplies the candidates, and then every record strikes out those in
            // which it differs. The first is compared with its own copy too: texts and lists are
            // "same" only while both are empty, so a filled one drops out at once.
            if (records == 0 && class_.format.LoadMode != DataLoad::None) BeginInitialValues(*record);
            NarrowInitialValues(*record);
            Place(record, records++);
        } catch (const std::exception& error) {
            data_.clear();
            filled_.clear();
            throw port::FormatException(Concat(class_.format.File, u" line ", line, u", column ",
                                               p.Position + 1, u": ", port::Describe(error)),
                                        std::current_exception());
        }
    }
}

/// "@name" names the system's field "_name_", "price" the class's "price_" or "price".
DataTable::Header DataTable::ReadHeader(const Text& line) {
    Header header;
    for (const Text& cell : line.Split(u"\t")) {
        const bool isSystem = cell.StartsWith(u"@");
        // FieldOrder uses this count as a number of leading columns, so there the @ cells have to
        // stand before all others.
        if (isSystem) header.systemColumns++;
        const Text name = isSystem ? Concat(u"_", cell.Substring(1)) : cell;
        const DataField* field = FindField(Concat(name, u"_"));
        if (!field) field = FindField(name);
        if (!field && class_.format.LoadMode == DataLoad::FieldName)
            Log::Info(Concat(class_.name, u" に変数 \"", name, u"_\" が定義されていません"));
        // An unknown name keeps its column as null, so that the cells after it still meet their
        // own fields.
        header.fields.push_back(field);
    }
    return header;
}

void DataTable::Fill(BaseData& record, const DataField& field, DataPointer& p, const Header& header) {
    try {
        if (!field.kind->parse)
            throw port::FormatException(
                Concat(u"DataPointer.ReadData( BaseData ) では ", KindName(field), u" 型を読み込めません。"));
        field.kind->parse(p.Cell(), field.address(record));
    } catch (const std::exception&) {
        Log::Info(Dump(field, p, header));
        throw;
    }
    // data_ stays empty until the first record is placed, so this collects just the fields of the
    // first line.
    if (data_.empty()) filled_.insert(&field);
    // Moves on only after the cell is parsed: until then, Dump's mark and the column in LoadAll's
    // error point to the cell that failed.
    p.Position++;
}

Text DataTable::Dump(const DataField& failed, const DataPointer& p, const Header& header) const {
    const auto fieldAt = [&](int column) -> Text {
        if (class_.format.LoadMode != DataLoad::FieldOrder) return nullptr;
        // With 2 system columns, column 3 gives own = 1, the second field of the class, while
        // column 1 gives -1 and is shown as "sort_".
        if (const int own = column - header.systemColumns; own >= 0)
            return own < std::ssize(class_.fields) ? port::At(class_.fields, own).name : nullptr;
        return column < kSystemColumns ? port::At(SystemFields(), column).name.Substring(1) : nullptr;
    };
    const Text name = ShortName(class_.name);
    port::TextBuilder dump;
    dump.Add(name).Add(u" Read\n");
    for (int i = 0; i < p.Length(); i++) {
        dump.Add(Concat(u"[", i, u"] ", port::At(p.Cells(), i)));
        if (i == p.Position)
            dump.Add(Concat(u" <-- now! ( ", KindName(failed), u" ", name, u".", failed.name, u" )"));
        else if (const Text field = fieldAt(i))
            dump.Add(u" = ").Add(field);
        dump.Add(u"\n");
    }
    return dump.Build();
}

Ref<BaseData> DataTable::LoadRecord(DataPointer& p, const Header& header) {
    const Ref<BaseData> record = class_.create();
    const DataLoad mode = class_.format.LoadMode;
    if (header.fields.empty()) record->DoWithoutHeader();
    if (mode == DataLoad::FieldName) {
        // Every column of the header needs a cell here: on a shorter line the read throws, and
        // LoadAll reports the line. Without a header nothing is read, and OnLoad gets all cells.
        for (const DataField* field : header.fields) {
            if (field) {
                Fill(*record, *field, p, header);
            } else {
                p.Read();
            }
        }
    } else if (mode == DataLoad::FieldOrder) {
        // Only the number of @ columns matters here, not their names. They fill _id_, _sort_,
        // _name_ and _flag_ in this order, and cells beyond the fourth are skipped.
        for (int i = 0; i < header.systemColumns; i++) {
            if (i < kSystemColumns) {
                Fill(*record, port::At(SystemFields(), i), p, header);
            } else {
                p.Read();
            }
        }
        for (const DataField& field : class_.fields) {
            // A line may end early; the fields left over keep the values that create gave them.
            if (!p.IsEnd()) Fill(*record, field, p, header);
        }
        CollectTexts(*record, p);
    }
    record->OnLoad(p);
    // Runs after OnLoad, so that scripts which it puts into a field are included. DelayScript
    // saves this owner and field name to find the script again.
    for (const DataField& field : class_.fields) {
        if (field.type != port::KeyOf<Ref<ScriptData>>()) continue;
        if (const Ref<ScriptData>& script = field.Of<Ref<ScriptData>>(*record)) {
            script->BelongData = record.Get();
            script->BelongField = field.name;
        }
    }
    return record;
}

/// The pages of talks and manuals stand in a cell each. A comma is part of a talk's page, not its end.
void DataTable::CollectTexts(BaseData& record, DataPointer& p) const {
    const Text name = ShortName(class_.name);
    const bool isTalk = name == u"TalkData" || name == u"EventMessageData";
    if (!isTalk && name != u"ManualData") return;
    // The pages go into the last field of the class, which must be a list of texts; otherwise the
    // cells are left to OnLoad.
    if (class_.fields.empty() || class_.fields.back().type != port::KeyOf<std::vector<Text>>()) return;
    auto& pages = class_.fields.back().Of<std::vector<Text>>(record);
    if (isTalk) {
        // Fill has already split the first cell into a list, so its parts are joined again: "a"
        // and "b" become the one page "a,b". A talk thus has at least one page, even if it is
        // empty.
        Text page = u"";
        for (const Text& part : pages)
            page = page.IsEmpty() ? part : Concat(page, u",", part);
        pages = {page};
    }
    while (!p.IsEnd())
        pages.push_back(TextDecode(p.Read()));
}

void DataTable::Place(const Ref<BaseData>& record, int number) {
    Require(record->id_ >= 0, class_.name, u" の ", number, u"番目のデータIDが ", record->id_, u" です。",
            record->name_ ? record->name_ : Text(u""));
    // Checked before the resize, so that a damaged id can't ask for a huge table.
    Require(record->id_ < kMostSlots, u"id ", record->id_);
    const auto slot = static_cast<std::size_t>(record->id_);
    // Grows but never shrinks, since ids may come in any order. Ids 0 and 5 alone make six slots,
    // four of them null. A repeated id replaces the earlier record.
    data_.resize(std::max(data_.size(), slot + 1));
    data_[slot] = record;
}

void DataTable::BeginInitialValues(BaseData& first) {
    initial_ = class_.create();
    const std::span<const DataField> system = SystemFields();
    const bool byOrder = class_.format.LoadMode == DataLoad::FieldOrder;
    // With FieldOrder the four system fields that are filled by position are never candidates,
    // even when the header has fewer @ columns.
    for (const std::span<const DataField> fields :
         {system.subspan(byOrder ? kSystemColumns : 0), std::span<const DataField>(class_.fields)}) {
        for (const DataField& field : fields) {
            if (filled_.contains(&field)) continue;
            // Taken after OnLoad, so a value that it worked out counts as well. The copy lives in
            // a record of its own, which the game's later changes to the first record don't reach.
            field.kind->assign(field.address(*initial_), field.address(first));
            initialFields_.push_back(&field);
        }
    }
}

void DataTable::NarrowInitialValues(BaseData& record) {
    // Fields only ever leave this list. If OnLoad sets a number to 10 in two records and to 12 in
    // the third, the field is dropped, and a new game leaves it alone in all three.
    std::erase_if(initialFields_, [&](const DataField* field) {
        return !field->kind->same(field->address(*initial_), field->address(record));
    });
}

void DataTable::UpdateInitialValues() {
    for (const Ref<BaseData>& record : data_) {
        if (record) NarrowInitialValues(*record);
    }
}

void DataTable::SetInitialValues(BaseData& record) const {
    for (const DataField* field : initialFields_)
        field->kind->assign(field->address(record), field->address(*initial_));
}

// --- Saves -------------------------------------------------------------------------------------------------

Bytes DataTable::SerializeAll() const {
    ByteArrayOutputStream stream;
    // The block holds the number of slots, the fields with kind and name, the number of records,
    // and then an id and a blob for each. Without records it ends after this first number, which
    // DeserializeAll notices by the empty stream.
    StreamUtil::WriteInt(stream, loaded_ ? static_cast<int>(data_.size()) : -1);
    const auto count = std::ranges::count_if(data_, [](const auto& record) { return bool(record); });
    if (count == 0) return stream.ToByteArray();

    std::vector<const DataField*> fields;
    StreamUtil::WriteInt(stream, static_cast<int>(class_.format.Fields.size()));
    for (const Text& name : class_.format.Fields) {
        const DataField* field = FindField(name);
        const SavedKind* kind = field ? SavedKind::Find(field->kind->savedAs) : nullptr;
        if (!kind)
            throw port::InvalidOperationException(
                Concat(u"SerializeAll: ", class_.name, u" に \"", name, u"\" が定義されていません。"));
        StreamUtil::WriteString(stream, kind->name);
        StreamUtil::WriteString(stream, name);
        fields.push_back(field);
    }

    StreamUtil::WriteInt(stream, static_cast<int>(count));
    for (const Ref<BaseData>& record : data_) {
        if (!record) continue;
        // Every record gets a blob of its own, so that the reader can pass over one, or leave part
        // of it unread, without losing its place in the stream.
        ByteArrayOutputStream blob;
        StreamUtil::WriteBoolean(blob, record->new_);
        for (const DataField* field : fields)
            field->kind->stored.write(blob, field->address(*record));
        record->OnSerialize(blob);
        StreamUtil::WriteInt(stream, record->id_);
        StreamUtil::WriteBytes(stream, blob.View());
    }
    return stream.ToByteArray();
}

void DataTable::DeserializeAll(const std::optional<Bytes>& data) {
    if (!data || data->empty()) return;
    InputStream stream{ByteView(*data)};
    const int slots = StreamUtil::ReadInt(stream);
    Require(slots <= kMostSlots, class_.name, u" with ", slots, u" records");
    const bool fixed = class_.format.FixedRows;
    // Only grows the table: with 10 slots, a save of 12 adds two free ones and a save of 8 changes
    // nothing. The -1 of an unloaded table is never enough. Tables with fixed rows keep their
    // size.
    if (!fixed && slots >= static_cast<int>(data_.size())) {
        data_.resize(static_cast<std::size_t>(slots));
        loaded_ = true;
    }
    if (stream.Available() == 0) return;

    struct SavedField {
        const SavedKind* kind;
        const DataField* field;  // null when the class has it no longer
    };
    std::vector<SavedField> fields;
    for (int count = StreamUtil::ReadInt(stream); count > 0; count--) {
        const Text kind = StreamUtil::ReadString(stream), name = StreamUtil::ReadString(stream);
        fields.push_back({SavedKind::Find(kind), FindField(name)});
        // A field that the class has lost is fine, but an unknown kind is not: without it nobody
        // can tell how many bytes its values take.
        Require(fields.back().kind, class_.name, u".", name, u" is saved as an unknown ", kind);
    }

    for (int count = StreamUtil::ReadInt(stream); count > 0; count--) {
        const int id = StreamUtil::ReadInt(stream);
        const Bytes blob = StreamUtil::ReadBytes(stream).value_or(Bytes());
        // The blob is already read, so skipping it is enough. With fixed rows, a free slot stays
        // free as well.
        if (id < 0 || id >= static_cast<int>(data_.size()) || (fixed && !Find(id))) continue;
        Ref<BaseData>& record = data_[static_cast<std::size_t>(id)];
        if (!record) {
            record = class_.create();
            // Set from the block, because _id_ need not be among the saved fields. OnLoad isn't
            // called for such a record.
            record->id_ = id;
        }
        InputStream values{ByteView(blob)};
        record->new_ = StreamUtil::ReadBoolean(values);
        // Follows the order of the save, not of the class. A value without a field is still read
        // and then dropped, or the ones after it would be taken from the wrong bytes.
        for (const auto& [kind, field] : fields)
            kind->Read(values, field ? field->kind : nullptr, field ? field->address(*record) : nullptr);
        // Gets the rest of the blob, which OnSerialize wrote after the fields.
        record->OnDeserialize(values);
    }
}

}  // namespace tarvex::framework

#pragma once

#include "base/port/Core.h"
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "framework/data/DataField.h"
#include "framework/data/DataPointer.h"

#include <cstdint>
#include <memory>
#include <type_traits>
#include <vector>

namespace tarvex {
class FormBase;
}

namespace tarvex::framework {

class BaseData;

/// How the lines of a table fill the records.
enum class DataLoad {
    None,        // the class reads each line itself, in OnLoad
    FieldOrder,  // the cells are the system fields of the header, then the class's fields in their order
    FieldName,   // each cell belongs to the field that the header names
};

struct DataFormat {
    Text File;  // in the archive of the game's data; empty: no table
    DataLoad LoadMode = DataLoad::None;
    int BinId = -1;            // the block of the game's saves that keeps what changes; -1: nothing does
    std::vector<Text> Fields;  // those that are saved
    bool FixedRows = false;    // what a save holds of rows that the table lacks is dropped
};

/// A class of records. Each has a function that describes it:
/// ```
/// static DataClass Describe() {
///     return {u"data.ChipModel", {u"chips.txt", DataLoad::FieldOrder, SAVEB_CHIP_MODELS, {u"lv_"}},
///             {DataFieldOf<&ChipModel::price_>(u"price_"), DataFieldOf<&ChipModel::lv_>(u"lv_")}};
/// }
/// ```
struct DataClass {
    Text name;  // as saves and formulas know it
    DataFormat format;
    std::vector<DataField> fields;

    // TableData fills these.
    Ref<BaseData> (*create)() = nullptr;
    void (*onLoadAll)() = nullptr;  // null for a class without
    port::TypeKey type = nullptr;
    // Between a record and the pointer to its class
    BaseData* (*fromObject)(void* object) = nullptr;
    void* (*toObject)(BaseData& record) = nullptr;
};

/// A record of a table. Records are made once and live for the whole run; derive them from TableData.
class BaseData : public std::enable_shared_from_this<BaseData> {
  public:
    BaseData() = default;
    BaseData(const BaseData&) = delete;
    BaseData& operator=(const BaseData&) = delete;
    virtual ~BaseData() = default;

    int id_ = 0;  // its place in the table
    int sort_ = 0;
    Text name_;  // in Japanese, to be translated where it is shown
    std::int64_t flag_ = 0;
    bool new_ = false;  // the player hasn't looked at it yet

    /// Whether any of the bits is set.
    bool Check(std::int64_t bits) const noexcept { return (flag_ & bits) != 0; }

    bool IsRead() const noexcept { return read_; }
    /// The player looks at it. It stays new until the screen on which that happens closes; on the lowest
    /// screen it is new no longer at once.
    void SetRead(bool read);
    static void FormClosed(const FormBase& form);

    virtual const DataClass& Class() const = 0;

    /// One line, for a class that reads it itself; the others need the table's header.
    void Load(const Text& line);

    // For records that are events: when they are looked at, whether they are due, whether they are hidden.
    virtual int GetTiming() const { return -1; }
    virtual bool CheckTerm() const { return false; }
    virtual bool CheckNotFind() const { return false; }

    virtual void OnNewGame() {}
    /// After each line, which the pointer has gone through as far as fields were filled.
    virtual void OnLoad(DataPointer& /*p*/) {}
    /// What a save keeps beside the fields.
    virtual void OnSerialize(OutputStream& /*stream*/) const {}
    virtual void OnDeserialize(InputStream& /*stream*/) {}

  private:
    friend class DataTable;

    /// Throws unless the class reads its lines itself.
    void DoWithoutHeader() const;

    bool read_ = false;
};

}  // namespace tarvex::framework

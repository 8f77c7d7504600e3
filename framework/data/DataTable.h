#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "framework/data/BaseData.h"

#include <optional>
#include <set>
#include <vector>

namespace tarvex {
class JarInflater;
}

namespace tarvex::framework {

/// All records of a class, each in the slot of its id.
class DataTable {
  public:
    explicit DataTable(DataClass type) : class_(std::move(type)) {}
    DataTable(const DataTable&) = delete;
    DataTable& operator=(const DataTable&) = delete;

    const DataClass& Class() const noexcept { return class_; }
    /// Null for a free slot; none before it is loaded.
    const std::vector<Ref<BaseData>>& Records() const noexcept { return data_; }
    /// Null for an id without a record.
    BaseData* Find(int id) const noexcept {
        return id >= 0 && static_cast<std::size_t>(id) < data_.size()
                   ? data_[static_cast<std::size_t>(id)].Get()
                   : nullptr;
    }
    /// Null when the class has no field of that name, the system's included ("_flag_").
    const DataField* FindField(const Text& name) const noexcept;

    /// The first record of exactly that name, or -1.
    int SearchID(const Text& name) const noexcept;
    /// Whether there is one.
    bool TryGetId(const Text& name, int& id) const noexcept { return (id = SearchID(name)) != -1; }
    /// Throws, naming the name, when there is none.
    int GetId(const Text& name) const;
    int GetId(const Text& name, int defaultId) const { return name.IsEmpty() ? defaultId : GetId(name); }

    // --- Loading -------------------------------------------------------------------------------------------

    /// The class's file; a missing one gives an empty table.
    void LoadAll(const JarInflater& archive);
    /// Lines of cells between TABs, the first one naming them. An error names the file, the line and the
    /// column.
    void LoadAll(ByteView file);
    /// Once all tables are loaded: what has changed since its line was read isn't put back.
    void UpdateInitialValues();
    /// Puts back what the first line didn't fill and what was the same in every record.
    void SetInitialValues(BaseData& record) const;

    // --- Saves ---------------------------------------------------------------------------------------------

    Bytes SerializeAll() const;
    /// Nothing changes without data. Records that the table lacks are made.
    void DeserializeAll(const std::optional<Bytes>& data);

  private:
    struct Header {
        int systemColumns = 0;
        std::vector<const DataField*> fields;  // by column; null for unknown names
    };

    static const std::vector<DataField>& SystemFields();
    Header ReadHeader(const Text& line);
    Ref<BaseData> LoadRecord(DataPointer& p, const Header& header);
    void Fill(BaseData& record, const DataField& field, DataPointer& p, const Header& header);
    /// The cells of a line that failed, each with the field that it is meant for.
    Text Dump(const DataField& failed, const DataPointer& p, const Header& header) const;
    void CollectTexts(BaseData& record, DataPointer& p) const;
    void BeginInitialValues(BaseData& first);
    void NarrowInitialValues(BaseData& record);
    void Place(const Ref<BaseData>& record, int number);

    DataClass class_;
    std::vector<Ref<BaseData>> data_;
    bool loaded_ = false;
    std::set<const DataField*> filled_;  // by the first line
    Ref<BaseData> initial_;              // holds the values of these fields
    std::vector<const DataField*> initialFields_;
};

/// A record of the class T, which derives from this: `class ChipModel : public TableData<ChipModel>`.
template <class T>
class TableData : public BaseData {
  public:
    static DataTable& Table() {
        static DataTable table([] {
            DataClass type = T::Describe();
            type.create = []() -> Ref<BaseData> { return Make<T>(); };
            type.type = port::KeyOf<T>();
            type.fromObject = [](void* object) -> BaseData* { return static_cast<T*>(object); };
            type.toObject = [](BaseData& record) -> void* { return static_cast<T*>(&record); };
            // After all tables are loaded
            if constexpr (requires { T::OnLoadAll(); }) type.onLoadAll = &T::OnLoadAll;
            return type;
        }());
        return table;
    }
    const DataClass& Class() const final { return Table().Class(); }

    /// Null for an id without a record.
    static T* Get(int id) noexcept { return static_cast<T*>(Table().Find(id)); }

    /// `for (ChipModel* model : ChipModel::data())` meets every record; by index and Size it is the table
    /// with its free slots, which are null.
    class View {
      public:
        class Iterator {
          public:
            Iterator(const Ref<BaseData>* slot, const Ref<BaseData>* end) : slot_(slot), end_(end) { Skip(); }
            T* operator*() const noexcept { return static_cast<T*>(slot_->Get()); }
            Iterator& operator++() noexcept {
                ++slot_;
                Skip();
                return *this;
            }
            bool operator==(const Iterator& other) const noexcept { return slot_ == other.slot_; }

          private:
            void Skip() noexcept {
                while (slot_ != end_ && !*slot_)
                    ++slot_;
            }
            const Ref<BaseData>*slot_, *end_;
        };

        explicit View(const std::vector<Ref<BaseData>>& slots) noexcept : slots_(slots) {}
        Iterator begin() const { return {slots_.data(), End()}; }
        Iterator end() const { return {End(), End()}; }
        int Size() const noexcept { return static_cast<int>(slots_.size()); }
        /// Throws IndexOutOfRangeException beyond the last slot.
        T* operator[](int id) const { return static_cast<T*>(port::At(slots_, id).Get()); }

      private:
        const Ref<BaseData>* End() const noexcept { return slots_.data() + slots_.size(); }

        const std::vector<Ref<BaseData>>& slots_;
    };
    static View data() noexcept { return View(Table().Records()); }
};

}  // namespace tarvex::framework

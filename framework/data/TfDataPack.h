#pragma once

#include "base/io/ISerializable.h"
#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "framework/data/BaseData.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <variant>
#include <vector>

namespace tarvex::framework {

/// An object that packs may refer to. Its class is registered in TfDataPack::Objects.
class PackObject : public ISerializable {
  public:
    virtual Text ClassName() const = 0;
};

/// Something that the player has or sees in a list, with its number: a record, a plain number or an object.
/// The game derives its own class; packs are made through EngineTypes::DataPack.
class TfDataPack : public std::enable_shared_from_this<TfDataPack> {
  public:
    /// Numbers are shared like objects: packs that don't share one count as different things.
    using Thing = std::variant<std::monostate, Ref<const int>, Ref<BaseData>, Ref<PackObject>>;
    /// The way in which a character is drawn
    enum class Directions { Left, Front, Right };

    TfDataPack() = default;
    TfDataPack(const TfDataPack&) = delete;
    TfDataPack& operator=(const TfDataPack&) = delete;
    virtual ~TfDataPack() = default;

    static Ref<TfDataPack> Of(Thing data, int num = 1);
    static Ref<TfDataPack> Of(int number, int num = 1) { return Of(Thing(Make<const int>(number)), num); }
    static Ref<TfDataPack> Of(BaseData& record, int num = 1) { return Of(Thing(Self(&record)), num); }

    Thing Data;
    std::optional<std::vector<int>> Argi;  // for the screen that shows it
    std::optional<std::vector<Text>> Args;
    std::int64_t Sort = 0;  // not saved

    /// How many.
    virtual int Num() const { return num_; }
    virtual void SetNum(int num) { num_ = num; }
    /// What is shown for it: the name of the record, if it is one.
    virtual Text Name() const;
    /// The record or the object as a T, else null.
    template <class T>
    Ref<T> Get() const {
        if (const auto* record = std::get_if<Ref<BaseData>>(&Data)) return As<T>(*record);
        if (const auto* object = std::get_if<Ref<PackObject>>(&Data)) return As<T>(*object);
        return nullptr;
    }
    friend bool operator==(const TfDataPack& pack, int number) {
        const auto* data = std::get_if<Ref<const int>>(&pack.Data);
        return data && **data == number;
    }

    /// For the same thing.
    Ref<TfDataPack> Clone() const;

    void Serialize(OutputStream& stream) const;
    /// A record is there when the whole load has been read.
    void Deserialize(InputStream& stream);

    static port::ClassRegistry<PackObject>& Objects();

    // A save holds each object once. These enclose the packs of a save and of a load.
    static void BeginSerialize() { serializeObjects_.clear(); }
    static Bytes EndSerialize();
    static void BeginDeserialize(const std::optional<Bytes>& data);

  protected:
    /// For objects that the game keeps and finds again by a number; -1: it goes into the save itself.
    virtual int DataToId(const PackObject& /*data*/) const { return -1; }
    /// When the whole load has been read. Null when there is none.
    virtual Ref<PackObject> DataFromId(const Text& /*className*/, int /*id*/) const { return nullptr; }

  private:
    void WriteObject(OutputStream& stream, const Ref<PackObject>& object) const;
    void FindData(const Text& className, int id);

    int num_ = 0;

    static inline std::vector<Ref<PackObject>> serializeObjects_;
};

/// Packs in their order.
/// Nothing in this game uses it.
struct TfDataList {
    int Id = 0;
    std::vector<Ref<TfDataPack>> List;

    /// Adds the numbers of the same things, and what it hasn't got yet.
    void Merge(const TfDataList& other);
    /// By their sort keys; equal ones keep their order.
    void Sort(bool ascend);
};

}  // namespace tarvex::framework

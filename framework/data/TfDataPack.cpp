/*
 * Makes and copies packs, carries them through a save, and merges and sorts lists of them. A pack
 * is written as the number of its class in TextTable, a reference, its count and its arguments.
 * Objects that go into the save themselves are gathered in serializeObjects_, and their packs hold
 * just the index; EndSerialize turns that list into a block after the packs are written. On
 * loading, TextTable comes first, then BeginDeserialize, then the packs, and the final steps of
 * StreamUtil at the end, where records are looked up.
 */
#include "framework/data/TfDataPack.h"

#include "base/io/StreamUtil.h"
#include "base/resources/TextTable.h"
#include "framework/core/EngineTypes.h"
#include "framework/data/DataManager.h"

#include <algorithm>

namespace tarvex::framework {
namespace {

constexpr int kNothing = -1;  // in place of the class
// In place of a record's id
constexpr int kNumber = -1, kObject = -2;

constexpr char16_t kNumberClass[] = u"int32";

void WriteClass(OutputStream& stream, const Text& name) {
    StreamUtil::WriteInt(stream, TextTable::Regist(name));
}

Text ReadClass(int id) {
    const Text name = TextTable::Get(id);
    if (!name) throw port::FormatException(Concat(u"no class has the number ", id));
    return name;
}

}  // namespace

Ref<TfDataPack> TfDataPack::Of(Thing data, int num) {
    // Through EngineTypes, so that the game's own class is made and its SetNum takes the count.
    const Ref<TfDataPack> pack = EngineTypes::DataPack.Create();
    pack->Data = std::move(data);
    pack->SetNum(num);
    return pack;
}

Ref<TfDataPack> TfDataPack::Clone() const {
    // The reference is copied, not the thing, so the clone's Data equals this one's, for plain
    // numbers too.
    const Ref<TfDataPack> pack = Of(Data, Num());
    pack->Argi = Argi;
    pack->Args = Args;
    pack->Sort = Sort;
    return pack;
}

Text TfDataPack::Name() const {
    const auto record = Get<BaseData>();
    return record ? record->name_ : Text(u"");
}

port::ClassRegistry<PackObject>& TfDataPack::Objects() {
    static port::ClassRegistry<PackObject> objects;
    return objects;
}

// --- Saves -------------------------------------------------------------------------------------------------

void TfDataPack::Serialize(OutputStream& stream) const {
    if (const auto* number = std::get_if<Ref<const int>>(&Data)) {
        WriteClass(stream, kNumberClass);
        StreamUtil::WriteInt(stream, kNumber);
        StreamUtil::WriteInt(stream, **number);
    } else if (const auto record = Get<BaseData>()) {
        WriteClass(stream, record->Class().name);
        StreamUtil::WriteInt(stream, record->id_);
    } else if (const auto object = Get<PackObject>()) {
        WriteObject(stream, object);
    } else {
        // Neither count nor arguments follow; Deserialize leaves at the same place.
        StreamUtil::WriteInt(stream, kNothing);
        return;
    }
    StreamUtil::WriteInt(stream, Num());
    StreamUtil::WriteArray(stream, Argi);
    StreamUtil::WriteArray(stream, Args);
}

void TfDataPack::WriteObject(OutputStream& stream, const Ref<PackObject>& object) const {
    WriteClass(stream, object->ClassName());
    // The id is enough for an object that the game keeps. Others go into the list once: two packs
    // of the same object both hold its index.
    if (const int id = DataToId(*object); id >= 0) return StreamUtil::WriteInt(stream, id);
    auto place = std::ranges::find(serializeObjects_, object);
    if (place == serializeObjects_.end()) place = serializeObjects_.insert(place, object);
    StreamUtil::WriteInt(stream, kObject);
    StreamUtil::WriteInt(stream, static_cast<int>(place - serializeObjects_.begin()));
}

void TfDataPack::FindData(const Text& className, int id) {
    // A class with a table means a record, another one is left to the game. When nothing is found,
    // Data stays empty and the count remains.
    if (const DataTable* table = DataManager::Find(className)) {
        if (BaseData* record = table->Find(id)) Data = Self(record);
    } else if (const Ref<PackObject> object = DataFromId(className, id)) {
        Data = object;
    }
}

void TfDataPack::Deserialize(InputStream& stream) {
    Data = {};
    SetNum(0);
    Argi.reset();
    Args.reset();
    const int id = StreamUtil::ReadInt(stream);
    if (id == kNothing) return;
    const Text name = ReadClass(id);
    const int reference = StreamUtil::ReadInt(stream);
    if (reference == kObject) {
        const int index = StreamUtil::ReadInt(stream);
        if (index < std::ssize(serializeObjects_)) {
            Data = port::At(serializeObjects_, index);
        } else {  // in one of the objects, which is read before that one
            // If object 0 holds a pack of object 2, the list is still empty here. The pack may be
            // gone by the end of the load, hence the weak reference.
            StreamUtil::AddFinalDeserialize([weak = weak_from_this(), index] {
                const Ref<PackObject>& object = port::At(serializeObjects_, index);
                if (const auto self = weak.lock()) self->Data = object;
            });
        }
    } else if (reference == kNumber) {
        if (name != kNumberClass) throw port::FormatException(Concat(u"a pack with an unknown ", name));
        Data = Make<const int>(StreamUtil::ReadInt(stream));
    } else {
        // Its table may grow by this load.
        StreamUtil::AddFinalDeserialize([pack = weak_from_this(), name, reference] {
            if (const Ref<TfDataPack> self = Lock(pack)) self->FindData(name, reference);
        });
    }
    // In the order of Serialize and for each kind of thing, so the branches above have to read
    // exactly their own values first.
    SetNum(StreamUtil::ReadInt(stream));
    Argi = StreamUtil::ReadOptionalArray<int>(stream);
    Args = StreamUtil::ReadOptionalArray<Text>(stream);
}

Bytes TfDataPack::EndSerialize() {
    // The list grows when an object holds a pack of another one.
    ByteArrayOutputStream objects;
    // By index and with the size asked anew: writing an object may append to the list, which can
    // move its elements. The copied Ref keeps the present one valid.
    for (std::size_t i = 0; i < serializeObjects_.size(); i++) {
        const Ref<PackObject> object = serializeObjects_[i];
        WriteClass(objects, object->ClassName());
        StreamUtil::WriteObject(objects, object.Get());
    }
    ByteArrayOutputStream stream;
    StreamUtil::WriteInt(stream, static_cast<int>(serializeObjects_.size()));
    stream.Write(objects.View());
    return std::move(stream).ToByteArray();
}

void TfDataPack::BeginDeserialize(const std::optional<Bytes>& data) {
    serializeObjects_.clear();
    if (!data || data->empty()) return;
    InputStream stream{ByteView(*data)};
    for (int count = StreamUtil::ReadInt(stream); count > 0; count--) {
        const Ref<PackObject> object = Objects().Create(ReadClass(StreamUtil::ReadInt(stream)));
        StreamUtil::ReadObject(stream, *object);
        // Appended in the order of the save, so that the indexes in the packs fit.
        serializeObjects_.push_back(object);
    }
}

// --- Lists -------------------------------------------------------------------------------------------------

void TfDataList::Merge(const TfDataList& other) {
    for (const Ref<TfDataPack>& pack : std::vector(other.List)) {
        const auto same =
            std::ranges::find_if(List, [&](const Ref<TfDataPack>& mine) { return mine->Data == pack->Data; });
        if (same == List.end()) {
            // A clone, so that later sums here don't change the other list's pack.
            List.push_back(pack->Clone());
        } else {
            (*same)->SetNum((*same)->Num() + pack->Num());
        }
    }
}

void TfDataList::Sort(bool ascend) {
    std::ranges::stable_sort(List, [ascend](const Ref<TfDataPack>& a, const Ref<TfDataPack>& b) {
        // Descending compares the other way round instead of reversing, which would turn equal
        // ones about.
        return ascend ? a->Sort < b->Sort : a->Sort > b->Sort;
    });
}

}  // namespace tarvex::framework

/*
 * Saves a world to a stream and reads it back: first the camera, the id counter, the border and a
 * few settings, then the objects in groups of one class. Reading replaces the objects the world
 * holds, and each record is read by a new object made from the group's class name. Both directions
 * must keep the same order.
 */
#include "base/io/StreamUtil.h"
#include "framework/world/WorldClasses.h"
#include "framework/world/WorldMap.h"
#include "framework/world/WorldPasses.h"

#include <algorithm>

namespace tarvex::framework {
namespace {

/// The objects of one class, the classes in the order in which the world has them: a map comes before what
/// lies on it.
struct Group {
    Text className;
    std::vector<const WorldObject*> objects;
};

// Map, Person A, Effect, Person B become the groups Map, Person with A and B, and Effect. Objects
// without the Serialize flag are left out.
std::vector<Group> GroupByClass(const std::vector<Ref<WorldObject>>& objects) {
    std::vector<Group> groups;
    for (const Ref<WorldObject>& object : objects) {
        if (!object->Check(WorldObject::Flags::Serialize)) continue;
        const Text name = object->ClassName();
        auto group = std::ranges::find(groups, name, &Group::className);
        if (group == groups.end()) {
            // Checked once for a class, at its first object, so that saving fails here and not
            // later when the class can't be made.
            if (!WorldClasses().Find(name))
                throw port::InvalidOperationException(Concat(u"class can't be saved: ", name));
            // The insertion may move the vector's storage, so the iterator must be taken anew from
            // its result.
            group = groups.insert(group, {name, {}});
        }
        group->objects.push_back(object.Get());
    }
    return groups;
}

}  // namespace

void WorldComponent::Serialize(OutputStream& stream) const {
    Camera.Serialize(stream);
    StreamUtil::WriteLong(stream, nextObjectId_);
    for (const float side : {border_.left, border_.top, border_.right, border_.bottom}) {
        StreamUtil::WriteFloat(stream, side);
    }
    StreamUtil::WriteInt(stream, ZScale);
    StreamUtil::WriteValue<Point>(stream, cursor_);

    const std::vector<Group> groups = GroupByClass(objects_);
    StreamUtil::WriteInt(stream, static_cast<int>(groups.size()));
    for (const Group& group : groups) {
        StreamUtil::WriteString(stream, group.className);
        StreamUtil::WriteInt(stream, static_cast<int>(group.objects.size()));
        for (const WorldObject* object : group.objects) {
            object->Serialize(stream);
        }
    }
}

void WorldComponent::Deserialize(InputStream& stream) {
    Camera.Deserialize(stream);
    nextObjectId_ = StreamUtil::ReadLong(stream);
    for (float* side : {&border_.left, &border_.top, &border_.right, &border_.bottom}) {
        *side = StreamUtil::ReadFloat(stream);
    }
    ZScale = StreamUtil::ReadInt(stream);
    cursor_ = StreamUtil::ReadValue<Point>(stream);

    // Clear leaves the values read above as they are; it empties the object lists before they are
    // filled.
    Clear();
    Ref<WorldMap> map;
    const auto read = [&](WorldObject& object) {
        object.OnLoading(map);
        // The world is set before the record is read, so that the class can reach it from
        // OnDeserialize.
        object.World = this;
        object.Deserialize(stream);
    };
    const int groups = StreamUtil::ReadInt(stream);
    for (int i = 0; i < groups; i++) {
        const Text className = StreamUtil::ReadString(stream);
        const int count = StreamUtil::ReadInt(stream);
        for (int k = 0; k < count; k++) {
            // Kept because the first object may read the record merely to find out its kind. The
            // stream then goes back here, and the object from MakeKind reads it from the
            // beginning.
            const std::int64_t start = stream.Position();
            Ref<WorldObject> object = WorldClasses().Create(className);
            read(*object);
            if (const Ref<WorldObject> kind = object->MakeKind()) {
                stream.SetPosition(start);
                read(*(object = kind));
            }
            // Set after reading: a map gets the one before it in OnLoading, and the objects that
            // follow get this one.
            if (const Ref<WorldMap> loaded = As<WorldMap>(object)) map = loaded;
            objects_.push_back(object);
            RegistBuffer(*object);
        }
    }
    // A record may say that its object was disposed already; such objects leave once all are read.
    RemoveDisposedObjects();
}

/// The objects leave without a word.
void WorldComponent::Clear() {
    for (const Ref<WorldObject>& object : objects_) {
        // Someone may still hold a Ref to the object, and the null tells them it has left.
        object->World = nullptr;
    }
    objects_.clear();
    // These lists hold plain pointers, so they must be emptied along with the list that owns the
    // objects.
    ForEachRole(WorldObject::Flags::All, [](ObjectList& list) { list.clear(); });
    caches_.clear();
    disposeCount_ = 0;
}

}  // namespace tarvex::framework

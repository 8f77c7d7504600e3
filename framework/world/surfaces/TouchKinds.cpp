/*
 * Keeps a table in which a touch kind's id is also its index, and a list of value names whose
 * index sits in the upper half of a number. The constructor, Create and direct callers all add
 * kinds through Regist, and the lookups rest on Find. Pointers and references from Find and Get
 * point into the vector, so a later Regist that grows it can leave them dangling.
 */
#include "framework/world/surfaces/TouchKinds.h"

#include "base/port/Numbers.h"

#include <algorithm>
#include <utility>

namespace tarvex::framework {

TouchKinds::TouchKinds(std::vector<TouchKind> kinds, std::vector<Text> values) : values_(std::move(values)) {
    for (TouchKind& kind : kinds) {
        Regist(std::move(kind));
    }
}

int TouchKinds::Create(const Padding& margin, bool isCollision, bool isLimitedView,
                       TouchKind::OnTouchEventDelegate method) {
    int id = 0;
    // Ends at the latest one past the table, where Find gives null. With ids 0, 1 and 3 taken, the
    // new id is 2.
    while (Find(id))
        id++;
    Regist({id, margin, isCollision, isLimitedView, std::move(method)});
    return id;
}

void TouchKinds::Regist(TouchKind kind) {
    if (Find(kind.Id))
        throw port::ArgumentException(Concat(u"タッチコンポーネントIDが重複しています:", kind.Id));
    // Must precede the cast below, which would turn -1 into a huge index.
    if (kind.Id < 0) throw port::ArgumentException(Concat(u"id of touch areas: ", kind.Id));
    const auto index = static_cast<std::size_t>(kind.Id);
    // Slots skipped here keep the default id -1 and so stay free: registering 5 in an empty table
    // makes six slots, 0 to 4 free.
    if (index >= kinds_.size()) kinds_.resize(index + 1);
    kinds_[index] = std::move(kind);
}

void TouchKinds::SetMethod(int id, TouchKind::OnTouchEventDelegate method) {
    if (Find(id)) kinds_[static_cast<std::size_t>(id)].Method = std::move(method);
}

const TouchKind* TouchKinds::Find(int id) const noexcept {
    if (id < 0 || static_cast<std::size_t>(id) >= kinds_.size()) return nullptr;
    const TouchKind& kind = kinds_[static_cast<std::size_t>(id)];
    return kind.Id == id ? &kind : nullptr;
}

const TouchKind& TouchKinds::Get(int id) const {
    if (const TouchKind* kind = Find(id)) return *kind;
    throw port::ArgumentException(Concat(u"unknown id of touch areas: ", id));
}

int TouchKinds::CreateValue(Text name) {
    values_.push_back(std::move(name));
    return static_cast<int>(values_.size() - 1) << 16;
}

Text TouchKinds::NameOfValue(int type) const {
    // The cast to unsigned keeps the sign bit from spreading in the shift. The lower 16 bits drop
    // out, so 0x20005 gives index 2.
    const auto index = static_cast<std::size_t>(static_cast<unsigned>(type) >> 16);
    return index < values_.size() ? values_[index] : Text();
}

}  // namespace tarvex::framework

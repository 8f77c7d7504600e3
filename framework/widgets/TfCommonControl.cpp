/*
 * Translates between record objects and the integer ids that stand for them, through the data
 * table whose class has the given type key. The id -1 stands for no record in both directions.
 */
#include "framework/widgets/TfCommonControl.h"

#include "framework/data/DataManager.h"

#include <algorithm>

namespace tarvex::framework {
namespace {

/// Null for what is no class of records.
const DataTable* FindTable(port::TypeKey type) noexcept {
    const auto& tables = DataManager::Tables();
    const auto found =
        std::ranges::find_if(tables, [type](const DataTable* table) { return table->Class().type == type; });
    return found == tables.end() ? nullptr : *found;
}

}  // namespace

int TfCommonControl::ToId(port::TypeKey type, const std::shared_ptr<void>& object) {
    // The key of BaseData names no particular table, so the id is read straight from the object.
    if (object && type == port::KeyOf<BaseData>()) return static_cast<const BaseData*>(object.get())->id_;
    const DataTable* table = object ? FindTable(type) : nullptr;
    return table ? table->Class().fromObject(object.get())->id_ : -1;
}

std::shared_ptr<void> TfCommonControl::FromId(port::TypeKey type, int id) {
    const DataTable* table = id == -1 ? nullptr : FindTable(type);
    if (!table) return nullptr;
    const Ref<BaseData>& record = port::At(table->Records(), id);
    if (!record) return nullptr;
    // Shares ownership with the record but points to what toObject gives, so the record stays
    // alive as long as this pointer.
    return {record.Shared(), table->Class().toObject(*record)};
}

}  // namespace tarvex::framework

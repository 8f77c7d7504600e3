/*
 * Runs the registered tables as one: it loads them from a single archive, makes them ready and
 * prepares their records for a new game. These steps only walk the shared list, so a table has to
 * be added before them to take part. Each stage covers the whole list before the next one starts,
 * so that a hook or a record can look into any other table.
 */
#include "framework/data/DataManager.h"

#include "base/io/JarInflater.h"
#include "base/resources/TextTable.h"

#include <algorithm>
#include <utility>

namespace tarvex::framework {

void DataManager::Add(DataTable& table) {
    if (std::ranges::find(tables_, &table) != tables_.end()) return;
    const DataClass& type = table.Class();
    // A class without saved fields may keep -1. Many classes can share it, so the search for a
    // double block below leaves it out.
    if (type.format.BinId == -1 && !type.format.Fields.empty())
        throw port::ArgumentException(
            Concat(type.name, u" に SerializeField が登録されていますが、保存先の binId が未設定です。"));
    if (const DataTable* other = type.format.BinId == -1 ? nullptr : FindBlock(type.format.BinId))
        throw port::ArgumentException(
            Concat(other->Class().name, u" と ", type.name, u" に同じ保存先が設定されています。"));
    tables_.push_back(&table);
}

DataTable* DataManager::Find(const Text& className) noexcept {
    const auto found = std::ranges::find_if(
        tables_, [&](const DataTable* table) { return table->Class().name == className; });
    return found == tables_.end() ? nullptr : *found;
}

DataTable* DataManager::FindBlock(int binId) noexcept {
    const auto found = std::ranges::find_if(
        tables_, [binId](const DataTable* table) { return table->Class().format.BinId == binId; });
    return found == tables_.end() ? nullptr : *found;
}

void DataManager::LoadAllData(Bytes data) {
    LoadAllData(JarInflater(std::move(data)));
}

void DataManager::LoadAllData(const JarInflater& archive) {
    for (DataTable* table : tables_) {
        if (!table->Class().format.File.IsEmpty()) table->LoadAll(archive);
    }
    if (OnTablesLoaded) OnTablesLoaded();
    TextTable::Load(archive);
    for (DataTable* table : tables_) {
        if (table->Class().onLoadAll) table->Class().onLoadAll();
    }
    // Comes after the hooks of all classes: a field that a hook has changed in some record then
    // drops out, and a new game doesn't undo the change.
    for (DataTable* table : tables_)
        table->UpdateInitialValues();
}

void DataManager::NewGame() {
    // All records have their first values before any of them looks at another.
    if (AutoValueInitialize) {
        for (const DataTable* table : tables_) {
            for (const Ref<BaseData>& record : table->Records()) {
                if (record) table->SetInitialValues(*record);
            }
        }
    }
    for (const DataTable* table : tables_) {
        for (const Ref<BaseData>& record : table->Records()) {
            if (record) record->OnNewGame();
        }
    }
}

}  // namespace tarvex::framework

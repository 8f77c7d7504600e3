/*
 * Instantiates, loads and resets the game's tables from the one list in GAME_TABLES, so a table
 * added there needs no edit here. LoadAll depends on its order: the chip models are registered
 * first, then the data is read, and the resets come last because they run over the loaded records.
 */
#include "game/data/Data.h"

#include "base/io/JarInflater.h"
#include "framework/data/DataManager.h"
#include "framework/map/models/ModelCore.h"

namespace game {

template <class T>
DataTable& TableOf() {
    return T::Table();
}
#define X(Record, name) template DataTable& TableOf<Record>();
GAME_TABLES(X)
X(ChipModel, chipModel)
#undef X

void ThrowMissingRow(const DataTable& table, int id) {
    throw port::IndexOutOfRangeException(Concat(table.Class().format.File, u" has no row ", id));
}

std::span<DataTable* const> Data::Tables() {
#define X(Record, name) &Record::Table(),
    static const std::array tables{GAME_TABLES(X)};
#undef X
    return tables;
}

void Data::Regist() {
    DataManager::Regist<ChipModel>();
}

void Data::Load(const JarInflater& archive, int& count) {
    for (DataTable* table : Tables()) {
        const Text& name = table->Class().format.File;
        const std::optional<Bytes> file = archive.GetData(name);
        if (!file) throw port::IOException(Concat(u"The table ", name, u" is missing"));
        table->LoadAll(*file);
        // Comes after the load, so when a table throws, the count is that of the tables finished.
        count++;
    }
}

void Data::LoadAll(const JarInflater& archive) {
    Regist();
    DataManager::OnTablesLoaded = ModelCore::MakeAll;  // for programs that don't start the engine
    DataManager::LoadAllData(archive);
    int count = 0;
    Load(archive, count);
    DataManager::NewGame();
    InitAllData();
}

void Data::InitAllData() {
// Record is the concrete class, so ItemData's own NewGame runs.
#define X(Record, name)          \
    for (Record & record : name) \
        record.NewGame();
    GAME_TABLES(X)
#undef X
    UmbrellaData::OnInitAllData();
}

}  // namespace game

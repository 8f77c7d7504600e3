/*
 * Gathers the start values of both saved records and fits a loaded game record to the present
 * layout. Each .def list is expanded into calls on one collector, so a value lands at the index
 * that the headers compute from the same list. OnStored rearranges the raw numbers, OnValues
 * judges the version in the record's own ints, and the flag methods change single bits through S.
 */
#include "game/state/S.h"

#include "base/text/Language.h"

namespace game {
namespace {

/// Collects the defaults of a list of saved values.
struct Defaults : Property {
    void Int(int value) { ints.push_back(value); }
    void Long(std::int64_t value) { lngs.push_back(value); }
    void String(const Text& value) { strs.push_back(value); }
    void Binary(Bytes value) { bins.emplace_back(std::move(value)); }
};

#define SAVED(kind, index, property, start) defaults.kind(start);

Property DefaultsOfGame() {
    Defaults defaults;
#include "game/state/SaveData.def"
    return defaults;
}

Property DefaultsOfSystem() {
    Defaults defaults;
#include "game/state/SystemData.def"
    return defaults;
}

#undef SAVED

}  // namespace

SaveData::SaveData() : TfSaveData(DefaultsOfGame()) {}
SystemData::SystemData() : TfSystemData(DefaultsOfSystem()) {}

/// For a time, three other numbers stood before that of the game, and one after it.
void SaveData::OnStored(XProperty& stored) {
    std::vector<XInt>& numbers = stored.ints;
    constexpr int kFormerly = SAVEI_GAME_NUMBER + 3;
    // A list no longer than the present one needs no change, and leaves before its version is
    // read.
    if (std::ssize(numbers) <= SAVEI_GAME_NUMBER + 1 ||
        numbers[SAVEI_SAVEDATA_VERSION].Value() > static_cast<int>(SaveVersion::TABLE_LENGTHS))
        return;
    // Read before the resize cuts this place off. A list that ends at or before it gives 0.
    const int game = std::ssize(numbers) > kFormerly ? numbers[kFormerly].Value() : 0;
    numbers.resize(SAVEI_GAME_NUMBER + 1);
    numbers.back() = game;
}

void SaveData::OnValues() {
    const int version = ints[SAVEI_SAVEDATA_VERSION].Value();
    if (version > kVersion)
        throw NewerSaveException(Concat(u"the save has the version ", version, u", the game ", kVersion),
                                 Language::LT(u"新しいバージョンのゲームで<br>セーブされたデータです。"),
                                 nullptr);
}

bool SaveData::CheckStates(int flag) {
    return (S::StFlag & flag) != 0;
}
void SaveData::OnStates(int flag) {
    S::StFlag = S::StFlag | flag;
}
void SaveData::OffStates(int flag) {
    S::StFlag = S::StFlag & ~flag;
}
bool SaveData::CheckEvent(int flag) {
    return (S::EvFlag & flag) != 0;
}
void SaveData::OnEvent(int flag) {
    S::EvFlag = S::EvFlag | flag;
}
void SaveData::OffEvent(int flag) {
    S::EvFlag = S::EvFlag & ~flag;
}

}  // namespace game

/*
 * Passes each request to save or load on to the save manager, which is fetched and checked anew
 * for every call.
 */
#include "framework/core/TfAppData.h"

#include "framework/data/TfSaveManager.h"

namespace tarvex::framework {
namespace {

TfSaveManager& Saves() {
    return Checked(TfSaveManager::GetInstance());
}

}  // namespace

TfAppData::~TfAppData() {
    // A newer object may have registered itself since, and its entry must stay.
    if (instance_ == this) instance_ = nullptr;
}

void TfAppData::NewGame(int slot, const std::any& arguments) {
    Saves().NewGame(slot, arguments);
}

void TfAppData::LoadGame(int slot) {
    Saves().LoadGame(slot);
}

void TfAppData::SaveGame(bool waitForUpdated) {
    Saves().SaveGame(waitForUpdated);
}

void TfAppData::AutoSave() {
    Saves().AutoSave();
}

void TfAppData::SaveSystem() {
    Saves().SaveSystem();
}

}  // namespace tarvex::framework

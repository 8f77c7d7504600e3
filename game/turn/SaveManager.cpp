#include "game/turn/SaveManager.h"

#include "base/app/forms/FormManagerBase.h"
#include "base/port/Log.h"
#include "base/text/Language.h"
#include "game/data/Define.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/HumanManager.h"

namespace game {

SaveManager* SaveManager::GetInstance() {
    TfSaveManager* manager = TfSaveManager::GetInstance();
    auto* ours = dynamic_cast<SaveManager*>(manager);
    if (manager && !ours) throw port::InvalidCastException(u"the save manager isn't the game's");
    return ours;
}

bool SaveManager::IsSecondDataExist() {
    return S::System::GameEnding == 1 && !S::System::binProduct().empty();
}

void SaveManager::OnNewGame(const std::any& arguments) {
    if (arguments.has_value() && arguments.type() != typeid(bool))
        throw port::InvalidCastException(u"a new game takes a bool");
    const bool useSecondData = arguments.has_value() && std::any_cast<bool>(arguments);
    Trace(u"OnNewGame useSecondData = ", useSecondData);
    S::SavedataVersion = SaveData::kVersion;
    SaveData::OnStates(SaveData::States::WEEKDAYS);
    S::Hour = Define::DAY_START_TIME;
    S::ElapsedTime = Define::DAY_START_TIME * CElapsedTime::HOUR_FRAME;
    MapManager::GetInstance().NewGame();
    HumanManager::GetInstance().NewGame();
    PlayerData::GetInstance().NewGame();
    S::Score = S::System::Highscore();
    if (useSecondData && IsSecondDataExist()) {
        S::Lap = std::max(S::System::ClearCount(), 1) + 1;
        Trace(u"NewGame starts with Lap = ", S::Lap(), u".");
    }
    try {
        SaveSystem();
    } catch (const Exception& error) {
        Log::Error(error);
    }
}

/// The slot's other save may be the better choice.
Text SaveManager::DescribeBackup(int slot) const {
    const SaveSummary backup(Checked(S::Current()));
    const bool isAuto = slot >= SaveSummary::kSlots;
    const auto other = SaveSummary::Read(isAuto ? slot - SaveSummary::kSlots : slot + SaveSummary::kSlots);
    if (!other || other->date <= backup.date) return backup.GetDay();
    const Text newer =
        isAuto ? Text(u"セーブデータのほうが新しいです：") : Text(u"中断データのほうが新しいです：");
    return Concat(backup.GetDay(), u"\n", Language::LT(newer), u"\n", other->GetDay());
}

void SaveManager::OnPrePack() {
    S::SavedataVersion = SaveData::kVersion;
    if (!S::strName()) S::strName = u"";
    AppData::GetInstance().strTable_.clear();
    packed_ = SaveSummary(Checked(S::Current()));
}

void SaveManager::OnPostPack(std::vector<std::optional<Bytes>>& bins) {
    ByteArrayOutputStream stream;
    WriteValues(stream, AppData::GetInstance().strTable_);
    port::At(bins, SaveData::SAVEB_STRTBLE) = std::move(stream).ToByteArray();
}

void SaveManager::OnPostSaveGame() {
    Trace(u"save data version = ", SaveData::kVersion);
    Trace(u"> POST SAVE AUTO : ", Slot < 2 ? Text(u"FALSE") : Text(u"TRUE"), u" to slot ", Slot);
    if (Slot >= 0 && Slot < 2 * SaveSummary::kSlots) packed_.Note(Slot);  // the framework saves it after this
}

void SaveManager::DeleteGame(int slot) {
    const int before = S::System::ints()[SystemData::SYSSAVEI_SAVE1_DATE + slot];
    try {
        S::System::ints()[SystemData::SYSSAVEI_SAVE1_DATE + slot] = -1;
        SaveManagerOf::DeleteGame(slot);
    } catch (const std::exception&) {
        S::System::ints()[SystemData::SYSSAVEI_SAVE1_DATE + slot] = before;
        throw;
    }
}

SaveManager::GameState SaveManager::GetGameState() const {
    MainScreen* main = MainScreen::Current();
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    if (!main || !forms || !Save()) return GameState::None;
    for (int i = forms->GetFormsNum(); --i >= 0;) {
        if (forms->GetForm(i).Get() != &main->Form() || !main->Form().IsAlive()) continue;
        return AppData::IsTopForm(&main->Form()) && main->CanSave() ? GameState::Ready : GameState::Covered;
    }
    return GameState::None;
}

}  // namespace game

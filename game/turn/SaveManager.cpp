/*
 * Sets up new games, finds the newest of the saves that belong to a slot, and does what surrounds
 * the packing of the blocks. A summary runs through the saving: OnPrePack takes packed_ from the
 * current values, OnPostPack may raise its game number, and OnPostSaveGame notes it in the
 * system's record, so they need that order. begun_ and hasNewerSave_ keep how the game was begun
 * or loaded, and the game number decides first which save counts as newer.
 */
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
#include "game/turn/PlayerStart.h"

namespace game {

SaveManager* SaveManager::GetInstance() {
    TfSaveManager* manager = TfSaveManager::GetInstance();
    auto* ours = dynamic_cast<SaveManager*>(manager);
    // No manager yet passes as null; only one of another type throws.
    if (manager && !ours) throw port::InvalidCastException(u"the save manager isn't the game's");
    return ours;
}

bool SaveManager::IsSecondDataExist() {
    return S::System::GameEnding == 1 && !S::System::binProduct().empty();
}

int SaveManager::GetVersion() {
    constexpr int kCounts = static_cast<int>(SaveVersion::TABLE_LENGTHS);
    // Once kVersion goes beyond TABLE_LENGTHS this is false, and kVersion itself is written.
    const bool needsNoCounts = SaveData::kVersion == kCounts && !PlayerData::HaveTablesGrown();
    return needsNoCounts ? static_cast<int>(SaveVersion::FIRST) : SaveData::kVersion;
}

void SaveManager::OnNewGame(const std::any& arguments) {
    if (arguments.has_value() && arguments.type() != typeid(bool))
        throw port::InvalidCastException(u"a new game takes a bool");
    const bool useSecondData = arguments.has_value() && std::any_cast<bool>(arguments);
    Trace(u"OnNewGame useSecondData = ", useSecondData);
    S::SavedataVersion = GetVersion();
    // Before begun_ is taken below, which copies the game number.
    BecomeNewest();
    SaveData::OnStates(SaveData::States::WEEKDAYS);
    S::Hour = Define::DAY_START_TIME;
    // Has to agree with S::Hour: a start at 8 would be eight hours' worth of frames.
    S::ElapsedTime = Define::DAY_START_TIME * CElapsedTime::HOUR_FRAME;
    MapManager::GetInstance().NewGame();
    HumanManager::GetInstance().NewGame();
    PlayerStart::NewGame();
    S::Score = S::System::Highscore();
    if (useSecondData && IsSecondDataExist()) {
        // A second playthrough is at least lap 2: a clear count of 0 or 1 gives 2, and 3 gives 4.
        S::Lap = std::max(S::System::ClearCount(), 1) + 1;
        Trace(u"NewGame starts with Lap = ", S::Lap(), u".");
    }
    begun_ = SaveSummary(Checked(S::Current()));
    hasNewerSave_ = false;
    visit_.Begin(false);
    try {
        SaveSystem();
    } catch (const Exception& error) {
        // The new game goes on even if the system's record couldn't be saved.
        Log::Error(error);
    }
}

void SaveManager::BecomeNewest() const {
    // The number only rises: with 5 here and saves of 4 and 6 it becomes 7. The remainder turns
    // the automatic slots 2 and 3 into 0 and 1.
    for (const SlotSave& other : FindSaves(Slot % SaveSummary::kSlots))
        S::GameNumber = std::max(S::GameNumber(), other.summary.game + 1);
}

std::vector<SaveManager::SlotSave> SaveManager::FindSaves(int slot) {
    const int byHand = slot, automatic = slot + SaveSummary::kSlots;
    std::vector<SlotSave> saves;
    const auto add = [&](const Text& isNewer, int file, bool isKept) {
        const auto save = isKept ? SaveSummary::ReadKept(file) : SaveSummary::Read(file);
        // A summary known only from the system's record has no frame or game number to compare, so
        // it is left out.
        if (save && save->WasRead()) saves.push_back({isNewer, file, isKept, *save});
    };
    add(u"新しいセーブデータがあります：", byHand, false);
    add(u"新しい中断データがあります：", automatic, false);
    for (const int file : {byHand, automatic})
        add(u"新しいデータが残っています：", file, true);
    return saves;
}

std::optional<SaveManager::SlotSave> SaveManager::FindNewer(int file, const SaveSummary& than) {
    std::optional<SlotSave> newest;
    for (SlotSave& save : FindSaves(file % SaveSummary::kSlots)) {
        // The best so far, which each save has to beat outright: of two equal ones the first in
        // the order of FindSaves stays.
        const SaveSummary& best = newest ? newest->summary : than;
        if (save.isKept) save.summary.game = best.game;  // the player has been told that he may go back to it
        // The file's own save is no alternative to itself, but the one set aside from it is.
        const bool isOther = save.file != file || save.isKept;
        if (isOther && save.summary.IsNewerThan(best)) newest = save;
    }
    return newest;
}

/// The slot's other save may be the better choice.
Text SaveManager::DescribeBackup(int slot) const {
    // Describes the values that S holds now; the slot only tells where to look for newer saves.
    const SaveSummary backup(Checked(S::Current()));
    const std::optional<SlotSave> newer = FindNewer(slot, backup);
    if (!newer) return backup.GetDay();
    return Concat(backup.GetDay(), u"\n", Language::LT(newer->isNewer), u"\n", newer->summary.GetDay());
}

Text SaveManager::GetDayIfNewer(TfSaveData& other) const {
    const SaveSummary save(dynamic_cast<SaveData&>(other));
    return save.IsNewerThan(begun_) ? save.GetDay() : nullptr;
}

void SaveManager::GoBackToKept(int slot) {
    // Read before the base class goes back, so that nothing it does to the kept save matters here.
    // If it can't be read, the system's record stays as it is.
    const std::optional<SaveSummary> kept = SaveSummary::ReadKept(slot);
    SaveManagerOf::GoBackToKept(slot);
    if (kept) kept->Note(slot);
}

void SaveManager::OnPrePack() {
    S::SavedataVersion = GetVersion();
    if (!S::strName()) S::strName = u"";
    // OnPostPack writes this table, and strings from an earlier pack mustn't get into it.
    AppData::GetInstance().strTable_.clear();
    packed_ = SaveSummary(Checked(S::Current()));
}

void SaveManager::OnPostPack(std::vector<std::optional<Bytes>>& bins) {
    ByteArrayOutputStream stream;
    WriteValues(stream, AppData::GetInstance().strTable_);
    // No entry of kParts has this block, so OnPack leaves it empty and it is filled here.
    port::At(bins, SaveData::SAVEB_STRTBLE) = std::move(stream).ToByteArray();
    visit_.Compare(bins);
    // A mere look returns before the exchange and keeps the flag, so the number is raised only by
    // the first pack after playing on.
    if (visit_.IsOnlyLook() || !std::exchange(hasNewerSave_, false)) return;
    BecomeNewest();  // the player goes on from here, and knows of the other
    // packed_ was taken before the number rose.
    packed_.game = S::GameNumber;
}

void SaveManager::OnPostSaveGame() {
    Trace(u"save data version = ", S::SavedataVersion());
    Trace(u"> POST SAVE AUTO : ", Slot < 2 ? Text(u"FALSE") : Text(u"TRUE"), u" to slot ", Slot);
    if (Slot >= 0 && Slot < 2 * SaveSummary::kSlots) packed_.Note(Slot);  // the framework saves it after this
    // Only a save by hand begins a new visit; an automatic one leaves it running.
    if (Slot < SaveSummary::kSlots) visit_.Begin(FindNewer(Slot, packed_).has_value());
}

void SaveManager::DeleteGame(int slot) {
    const int before = S::System::ints()[SystemData::SYSSAVEI_SAVE1_DATE + slot];
    try {
        // A date of -1 makes the summary unknown. It is set before the base class deletes, and the
        // old date returns if that fails.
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
        // Passes over the other forms, and over the main one once it is no longer alive; if none
        // is left, the state is None.
        if (forms->GetForm(i).Get() != &main->Form() || !main->Form().IsAlive()) continue;
        return AppData::IsTopForm(&main->Form()) && main->CanSave() ? GameState::Ready : GameState::Covered;
    }
    return GameState::None;
}

}  // namespace game

/*
 * Creates, loads, saves and deletes the system's record and the records of the games. LoadGame
 * reads a record and Unpack rebuilds texts, packs, services and tables from the blocks of save_;
 * PackGame makes these blocks again and WriteSaveGame stores the result. Damage leads to the
 * backup, which is renewed only after a load. The records that the present game may overwrite are
 * in own_; before another one is replaced, a newer or unreadable one is kept aside. Errors in
 * making or loading a game end in ForgetGame, so that no half-built game stays.
 */
#include "framework/data/TfSaveManager.h"

#include "base/app/IApplication.h"
#include "base/app/dialogs/Dialog.h"
#include "base/io/RecordStore.h"
#include "base/io/StreamUtil.h"
#include "base/port/Log.h"
#include "base/port/UiThread.h"
#include "base/resources/TextTable.h"
#include "base/text/Language.h"
#include "framework/core/GameScreen.h"
#include "framework/core/ServiceHub.h"
#include "framework/data/DataManager.h"
#include "framework/data/ScriptEngine.h"
#include "framework/data/TfDataPack.h"
#include "host/Program.h"

#include <algorithm>
#include <utility>

namespace tarvex::framework {
namespace {

constexpr int kStore = 0, kSystemRecord = 0;

// Record 0 is the system's, so slot 0 has record 1; CheckRecords counts back the other way.
int RecordOf(int slot) {
    return slot + 1;
}

/// For what a loaded record doesn't depend on.
template <class Action>
void Try(const Text& what, Action action) {
    try {
        action();
    } catch (const std::exception& error) {
        Log::Error(what, error);
    }
}

void Backup(int record, ByteView data) {
    if (TfSaveManager::UseBackup) Try(u"no backup", [&] { RecordStore::WriteBackup(kStore, record, data); });
}

constexpr char kProof = 0;  // its address names the handler

void EndProof() {
    if (IApplication* app = IApplication::GetCurrentApp()) app->RemoveUpdated(&kProof);
}

/// A record may load and yet hold a game that can't be played: the backup waits until it has been.
void BackupOnceProved(int record, Bytes data) {
    IApplication* app = IApplication::GetCurrentApp();
    if (!app) return Backup(record, data);
    const int due = app->GetTotalFrames() + TfSaveManager::kProvingFrames;
    const int failures = IApplication::FailedPaints;
    app->AddUpdated(&kProof, [=, data = std::make_shared<Bytes>(std::move(data))] {
        // A paint that failed since the load, or a failed program, ends the wait at once and
        // leaves the old backup. Otherwise the handler stays until due: loaded at frame 100, that
        // is 100 plus kProvingFrames.
        const bool failed = IApplication::FailedPaints != failures || host::program::HasFailed();
        if (!failed && app->GetTotalFrames() < due) return;
        EndProof();
        if (!failed) Backup(record, *data);
    });
}

bool HasBackup(int record) {
    return TfSaveManager::UseBackup && RecordStore::ExistBackup(kStore, record);
}

bool Exists(int record) {
    // A lone backup counts as a game too, as a load can go back to it.
    return RecordStore::OpenRecordStore(kStore).GetRecordSize(record) > 0 || HasBackup(record);
}

/// Where a deleted record stays until that is certain
constexpr Text kDeleted = u"deleted/";

Storage Records() {
    return Storage::Open(Storage::MEDIA_RECORDSTORE).value();
}

/// False when there is no such file.
bool Move(const Text& from, const Text& to) {
    const Storage records = Records();
    if (records.GetSize(from) <= 0) return false;
    records.Rename(from, to);
    return true;
}

/// Where a record stays that another had to replace: under its own name as long as the player may go back to
/// it, and later with a number.
Text PlaceOfKept(int record) {
    return Concat(u"aside/", RecordStore::GetFileName(kStore, record));
}

/// What was kept there before is no longer offered.
void NumberKept(int record) {
    const Text place = PlaceOfKept(record);
    Move(place, Records().GetFreeName(place));
}

/// Returns where it lies now; null when there was none.
Text SetAside(int record) {
    const Text place = Records().GetFreeName(PlaceOfKept(record));
    return Move(RecordStore::GetFileName(kStore, record), place) ? place : nullptr;
}

}  // namespace

// --- The system's record -----------------------------------------------------------------------------------

bool TfSaveManager::ExistsSystem() const {
    return Exists(kSystemRecord);
}

void TfSaveManager::NewSystem() {
    system_ = MakeSystem();
    OnNewSystem();
}

bool TfSaveManager::ReadSystem() {
    // The damaged record leaves its place to the backup or a new record. False lets LoadSystem try
    // these.
    const auto damaged = [](const std::exception& error) {
        Log::Error(u"The system's record is damaged", error);
        Try(u"The damaged record isn't kept", [] { SetAside(kSystemRecord); });
        return false;
    };
    Bytes record;
    try {
        record = RecordStore::ReadRecord(kStore, kSystemRecord);
    } catch (const IllegalFileException& error) {
        return damaged(error);
    } catch (const Exception& error) {
        // A disk that refuses to be read is no damage.
        throw TarvexException(error.Message(),
                              Concat(Language::LT(u"起動できません。"), u"\n", ReasonOf(error)),
                              std::current_exception());
    }
    if (record.empty()) return false;
    system_ = MakeSystem();
    try {
        system_->Load(record);
    } catch (const Exception& error) {
        return damaged(error);
    }
    // Outside the try: an error in here isn't taken for damage of the record. The backup follows
    // only after a good load, or a damaged record could replace the last whole one.
    OnLoadSystem();
    Backup(kSystemRecord, record);
    return true;
}

void TfSaveManager::LoadSystem() {
    if (ReadSystem()) return;
    // One more attempt, with the restored backup. If that is damaged as well, it is set aside too
    // and the system begins anew.
    if (HasBackup(kSystemRecord) && RecordStore::Restore(kStore, kSystemRecord) && ReadSystem()) return;
    // Without it the game would never start again. The games' own records aren't touched.
    Log::Error(u"The system's record begins anew");
    Dialog::Ask(Dialog::DIALOG_ERROR, u"ｴﾗｰ", u"データが壊れています。");
    NewSystem();
}

Bytes TfSaveManager::PackSystem() {
    OnPreSaveSystem();
    ServiceHub& service = ServiceHub::GetInstance();
    // Until the hub is set up, the block from the last load stays as it is and isn't lost by
    // saving.
    if (service.IsInit()) port::At(system_->sysBins, TfSystemData::SYSBIN_TARVEX_SERVICE) = service.Write();
    return system_->Save();
}

void TfSaveManager::WriteSystem(ByteView record) {
    RecordStore::WriteRecord(kStore, kSystemRecord, record);
}

// --- New and loaded games ----------------------------------------------------------------------------------

void TfSaveManager::InitGame() {
    DataManager::NewGame();
    OnInitGame();
    GameScreen::GetInstance().ClearPopupMessages();
}

void TfSaveManager::ForgetGame() noexcept {
    save_ = nullptr;
    Slot = -1;
    IsInitialized = false;
    TfSaveData::State = TfSaveData::States::None;
}

bool TfSaveManager::ExistsGame(int slot) const {
    return Exists(RecordOf(slot));
}

void TfSaveManager::NewGame(int slot, const std::any& arguments) {
    CancelAutoSave();
    EndProof();
    try {
        Slot = slot;
        // The new game owns no record yet, so its first save in a slot looks at what is there,
        // even in its own slot.
        own_.clear();
        isPlayedOn_ = false;
        IsInitialized = false;
        TfSaveData::State = TfSaveData::States::NewGame;
        save_ = MakeSave();
        ScriptEngine::GetInstance().NewGame();
        InitGame();
        ServiceHub::GetInstance().NewGame();
        OnNewGame(arguments);
        IsInitialized = true;
        system_->LastSaveSlot = slot;
        // Within the try: if the system can't be saved, the new game is given up, whereas LoadGame
        // only logs this.
        SaveSystem();
        TfSaveData::State = TfSaveData::States::OK;
    } catch (const std::exception&) {
        ForgetGame();
        throw;
    }
}

void TfSaveManager::Unpack(int slot, ByteView record) {
    try {
        IsInitialized = false;
        TfSaveData::State = TfSaveData::States::LoadGame;
        Slot = slot;
        // A load that broke off may have left steps for packs that are gone.
        StreamUtil::ClearFinalDeserialize();
        save_ = MakeSave();
        save_->Load(record);

        const auto& blocks = save_->sysBins;
        InputStream texts(port::At(blocks, TfSaveData::SYSBIN_TEXTTABLE).value_or(Bytes()));
        // Before the packs, as these name their classes by numbers of this table.
        TextTable::Deserialize(texts);
        TfDataPack::BeginDeserialize(port::At(blocks, TfSaveData::SYSBIN_DATAPACK));
        ServiceHub::GetInstance().LoadGame(port::At(blocks, TfSaveData::SYSBIN_TARVEX_SERVICE));
        // Sets the tables to a new game, so it has to come before their saved blocks are read.
        InitGame();
        for (DataTable* table : DataManager::Tables()) {
            const int block = table->Class().format.BinId;
            if (block != -1) table->DeserializeAll(port::At(save_->bins, block));
        }
        OnLoadGame();
        // Last, since packs look for records that may have come only with the tables or in
        // OnLoadGame.
        StreamUtil::ExecuteFinalDeserialize();
        IsInitialized = true;
        TfSaveData::State = TfSaveData::States::OK;
    } catch (const std::exception&) {
        ForgetGame();
        throw;
    }
}

void TfSaveManager::LoadGame(int slot) {
    CancelAutoSave();
    EndProof();
    ForgetGame();
    const int record = RecordOf(slot);
    Bytes data;
    std::exception_ptr damage;
    try {
        data = RecordStore::ReadRecord(kStore, record);
    } catch (const IllegalFileException&) {
        // Only this counts as damage while reading; another error goes to the caller and nothing
        // is replaced.
        damage = std::current_exception();
    }
    try {
        if (!damage) Unpack(slot, data);
    } catch (const NewerSaveException&) {
        // A save from a newer program isn't damaged. The backup would throw away progress, so none
        // is offered.
        throw;
    } catch (const std::exception&) {
        damage = std::current_exception();
    }
    if (damage) data = GoBack(slot, damage);
    // The loaded game may overwrite its own record; any other is still looked at before the first
    // write.
    own_ = {record};
    isPlayedOn_ = false;
    system_->LastSaveSlot = slot;
    Try(u"The system's record wasn't saved", [this] { SaveSystem(); });
    BackupOnceProved(record, std::move(data));
}

Bytes TfSaveManager::GoBack(int slot, const std::exception_ptr& damage) {
    const int record = RecordOf(slot);
    const TarvexException refused(port::Describe(damage), Language::LT(u"データが壊れています。"), damage);
    Log::Error(Concat(u"slot ", slot), refused);
    if (!HasBackup(record)) throw refused;
    Bytes backup;
    try {
        backup = RecordStore::ReadFile(RecordStore::GetBackupFileName(kStore, record));
        // The backup is loaded before the question, so the player is only offered one that works.
        // Until the answer the files are untouched.
        Unpack(slot, backup);
    } catch (const std::exception& error) {
        Log::Error(u"the backup", error);
        throw refused;
    }
    try {
        const Text question = Language::LT(u"ロードに失敗しました\n１つ前のデータへ戻しますか？");
        if (Dialog::Ask(Dialog::DIALOG_YESNO, u"ｴﾗｰ", Concat(question, u"\n", DescribeBackup(slot))) !=
            Dialog::BUTTON_YES)
            throw refused;
        // The damaged record first, to free the name for the backup. The slot then has no backup
        // until BackupOnceProved writes one.
        SetAside(record);
        Move(RecordStore::GetBackupFileName(kStore, record), RecordStore::GetFileName(kStore, record));
    } catch (const std::exception&) {
        // The backup's game is already in the tables and has to go again, whether the player
        // refused or a file couldn't be moved.
        InitGame();
        ForgetGame();
        throw;
    }
    return backup;
}

void TfSaveManager::CheckRecords(const std::vector<ByteView>& records) {
    CancelAutoSave();
    // Unpack puts each record into the real tables, so no game is left after a check, whether it
    // passes or throws.
    const Finally forget([this] {
        if (save_) InitGame();
        ForgetGame();
    });
    for (int record = 0; record < std::ssize(records); record++) {
        const ByteView data = records[static_cast<std::size_t>(record)];
        if (data.empty()) continue;
        // A system made just for this, so system_ isn't touched. Record 3 is checked as slot 2.
        if (record == kSystemRecord)
            MakeSystem()->Load(data);
        else
            Unpack(record - 1, data);
    }
}

void TfSaveManager::DeleteGame(int slot) {
    const int record = RecordOf(slot);
    // The backup first: cut off in between, the record is still there and whole.
    const Text names[] = {RecordStore::GetBackupFileName(kStore, record),
                          RecordStore::GetFileName(kStore, record)};
    const auto moveBack = [&] {
        for (const Text& name : names)
            Move(Concat(kDeleted, name), name);
    };
    // What an earlier deletion left must go first, or moveBack could bring it back into this slot.
    Storage::Delete(Storage::MEDIA_RECORDSTORE, kDeleted);
    try {
        for (const Text& name : names)
            Move(name, Concat(kDeleted, name));
        SaveSystem();
    } catch (const std::exception&) {
        moveBack();
        throw;
    }
    Try(u"The deleted save is still there", [] { Storage::Delete(Storage::MEDIA_RECORDSTORE, kDeleted); });
}

// --- Saving ------------------------------------------------------------------------------------------------

int TfSaveManager::GetSaveSlot(bool automatic) const {
    if (!save_) throw port::InvalidOperationException(u"there is no game to save");
    return FindSaveSlot(Slot, automatic);
}

// Slots with the same Index belong together, one saved by hand and one automatically. If slots 0
// and 1 share an Index and only 1 has Auto, 0 leads to 1 for an automatic save. A slot without
// such a partner, or outside the list, is returned unchanged.
int TfSaveManager::FindSaveSlot(int slot, bool automatic) const {
    const std::vector<SaveSlotInfo> slots = GetSaveSlotInfo();
    if (slot < 0 || slot >= static_cast<int>(slots.size())) return slot;
    const int index = slots[static_cast<std::size_t>(slot)].Index;
    const auto target = std::ranges::find_if(
        slots, [&](const SaveSlotInfo& info) { return info.Index == index && info.Auto == automatic; });
    return target == slots.end() ? slot : static_cast<int>(target - slots.begin());
}

Bytes TfSaveManager::Pack(int index) {
    const DataTable* table = DataManager::FindBlock(index);
    return table ? table->SerializeAll() : OnPack(index);
}

Bytes TfSaveManager::PackGame() {
    // Packs name their classes by texts, which are registered anew for each save.
    TextTable::SetTag(u"save");
    const Finally untag([] { TextTable::SetTag(u""); });  // after an error too
    TextTable::Clear();
    TfDataPack::BeginSerialize();
    OnPrePack();
    std::vector<std::optional<Bytes>> blocks(save_->bins.size());
    for (std::size_t i = 0; i < blocks.size(); i++)
        blocks[i] = Pack(static_cast<int>(i));

    auto& system = save_->sysBins;
    // After all blocks, since packing them fills the list of objects. Writing these can register
    // further class names, so the text table is written after them.
    port::At(system, TfSaveData::SYSBIN_DATAPACK) = TfDataPack::EndSerialize();
    ByteArrayOutputStream texts;
    TextTable::Serialize(texts);
    port::At(system, TfSaveData::SYSBIN_TEXTTABLE) = std::move(texts).ToByteArray();
    TextTable::SetTag(u"");
    port::At(system, TfSaveData::SYSBIN_TARVEX_SERVICE) = ServiceHub::GetInstance().WriteGame();
    OnPostPack(blocks);

    // The blocks stay in bins until Save has run, as packed lives to the end of the return.
    const Temporarily packed(save_->bins, std::move(blocks));
    return save_->Save();
}

Text TfSaveManager::WriteSaveGame(int slot, ByteView record) {
    const int number = RecordOf(slot);
    // Only the first write of this game to a record looks for another game there; later ones
    // overwrite their own.
    const Spared spared = own_.contains(number) ? Spared() : SpareOther(number);
    try {
        RecordStore::WriteRecord(kStore, number, record);
    } catch (const std::exception&) {
        // What was kept aside goes back to its name, so that a failed save doesn't cost the slot
        // its record.
        if (spared.place) Move(spared.place, RecordStore::GetFileName(kStore, number));
        throw;
    }
    own_.insert(number);
    if (!std::exchange(isPlayedOn_, true)) StopOffering(slot, spared.place);
    return spared.message;
}

// --- What isn't overwritten --------------------------------------------------------------------------------

TfSaveManager::Spared TfSaveManager::SpareOther(int record) const {
    Text day;
    try {
        // Three ways out: without a record, or with none newer, nothing is spared; a newer one is
        // copied; one that can't be read is moved aside.
        const Bytes data = RecordStore::ReadRecord(kStore, record);
        if (data.empty()) return {};
        InputStream values{ByteView(data)};
        const Ref<TfSaveData> other = MakeSave();
        other->LoadValues(values);
        day = GetDayIfNewer(*other);
        if (!day) return {};
    } catch (const std::exception& error) {
        Log::Error(Concat(u"record ", record), error);
        const Text place = SetAside(record);
        return {place, DescribePlace(place)};
    }
    // A copy: wherever the program is cut off, the slot has a whole record.
    NumberKept(record);
    const Text place = PlaceOfKept(record);
    const Storage records = Records();
    records.Write(place, records.Read(RecordStore::GetFileName(kStore, record)).value());
    return {place, Concat(Language::LT(u"新しいほうを残しました："), u"\n", day, u"\n",
                          Language::LT(u"次に続けるときに戻れます。"))};
}

/// The player has been asked about what an earlier game had set aside, and plays on.
void TfSaveManager::StopOffering(int slot, const Text& justKept) const {
    for (const bool automatic : {false, true}) {
        // Without a partner both turns give the same slot, and the second finds nothing to move.
        const int record = RecordOf(FindSaveSlot(slot, automatic));
        if (PlaceOfKept(record) != justKept)
            Try(u"An old save is still offered", [record] { NumberKept(record); });
    }
}

Bytes TfSaveManager::ReadKept(int slot) {
    return RecordStore::ReadFile(PlaceOfKept(RecordOf(slot)));
}

void TfSaveManager::GoBackToKept(int slot) {
    const Storage records = Records();
    const Text name = RecordStore::GetFileName(kStore, RecordOf(slot)), kept = PlaceOfKept(RecordOf(slot));
    // The present record is copied beside the kept one and stays in the slot until the rename
    // replaces it.
    if (const std::optional<Bytes> present = records.Read(name))
        records.Write(records.GetFreeName(kept), *present);
    records.Rename(kept, name);
}

Text TfSaveManager::DescribePlace(const Text& name) {
    if (!name) return nullptr;
    return Concat(Language::LT(u"前のセーブデータを上書きせず残しました："), u"\n",
                  Text::FromUtf8(Storage::GetFolder(Storage::MEDIA_RECORDSTORE)), u"/", name);
}

}  // namespace tarvex::framework

/*
 * Keeps numbered records as files, or on Android as entries of the device's preferences. Setup
 * must run before a store is opened without a package, because Root throws until then. The methods
 * of an open store go through Visit, which picks the place at each call. Content is sealed and
 * then scrambled on its way out, and the reverse is done on its way in; moves, backups and
 * restores copy the stored bytes unchanged. Once packaged files are registered, store 1 reads
 * those and ignores writes.
 */
#include "base/io/RecordStore.h"

#include "base/io/Compressor.h"
#include "base/io/Encrypter.h"
#include "base/io/StreamUtil.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/port/UiThread.h"

#include <algorithm>
#include <charconv>
#include <mutex>

namespace tarvex {
namespace {

constexpr int kResourceStore = 1;
constexpr int kRecordCount = 1000;  // numbers of three digits

std::mutex rootMutex;  // a worker may save while the root changes
std::optional<Storage> root;

// The index is the record's number in store 1. While the list is empty, store 1 is an ordinary
// store.
std::vector<Text> resourceFiles;

// Visit reads it at every call, so a store that is already open follows a change of mode.
std::atomic<bool> usePreference = false;

/// The device's preferences, with the operations of a Storage.
struct PreferenceStorage {
    std::optional<Bytes> Read(const Text& name) const { return RecordStore::DevicePreferences->get(name); }
    void Write(const Text& name, ByteView data) const { RecordStore::DevicePreferences->put(name, data); }
    void Delete(const Text& name) const { RecordStore::DevicePreferences->remove(name); }
    bool Exists(const Text& name) const { return std::ranges::count(GetFiles(), name) > 0; }
    int GetSize(const Text& name) const {
        const std::optional<Bytes> value = Read(name);
        return value ? static_cast<int>(value->size()) : -1;
    }
    std::vector<Text> GetFiles() const {
        std::vector<Text> names = RecordStore::DevicePreferences->getKeys();
        for (Text& name : names) {
            // Takes the folder off, so that names look the same as those of files and RecordNumber
            // finds the store's digit in front.
            if (name.StartsWith(Config::ROOT_FOLDER)) name = name.Substring(Config::ROOT_FOLDER.Length());
        }
        return names;
    }
};

/// Where the records are, which are in `files` unless the preferences keep them.
auto Visit(const Storage& files, const auto& action) {
    // The two places share no base class, so an action is a generic lambda that has to compile for
    // both and give matching results.
    return usePreference ? action(PreferenceStorage()) : action(files);
}

bool IsResource(int rsId) {
    return rsId == kResourceStore && !resourceFiles.empty();
}

Storage Root() {
    // Returns a copy made under the lock, so a caller can go on with it while Setup puts another
    // root in place.
    const std::lock_guard lock(rootMutex);
    if (!root) port::ThrowNullReference();
    return *root;
}

/// The number of a record by its file's name, or -1 for any other file.
int RecordNumber(int rsId, const Text& name) {
    std::string digits = name.ToUtf8();
    // Without a dot rfind gives the largest size_t, and the minimum then keeps the whole name.
    digits.resize(std::min(digits.size(), digits.rfind('.')));
    int number = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    // The parse must reach the string's closing null. In store 1, "1012" gives 1012 and so record
    // 12, while "1012_backup" stops at the underscore and gives -1.
    if (digits.empty() || digits[0] != '0' + rsId || error != std::errc() || *end != '\0') return -1;
    return number % kRecordCount;
}

/// What a record's file holds; throws IllegalFileException for a damaged one.
Bytes Open(Bytes file, const std::optional<Bytes>& key = std::nullopt) {
    // Decode works in place, on this function's own copy. It has to come before Unseal, since
    // ToFile seals first and scrambles the result.
    Encrypter::Decode(file, key ? *key : Encrypter::GetEncryptionKey());
    return Unseal(file);
}

bool IsWhole(const std::optional<Bytes>& file) {
    // A missing or empty file doesn't count as whole, so Backup and Restore never copy one over a
    // good file.
    if (!file || file->empty()) return false;
    try {
        Open(*file);
        return true;
    } catch (const IllegalFileException&) {
        return false;
    }
}

Bytes ToFile(ByteView data, const std::optional<Bytes>& key = std::nullopt) {
    Bytes file = Seal(data);
    Encrypter::Encode(file, key ? *key : Encrypter::GetEncryptionKey());
    return file;
}

/// As they are stored. One that fails stays where it is.
void MoveRecords(const auto& from, const auto& to) {
    for (const Text& name : from.GetFiles()) {
        const int rsId = name.IsEmpty() ? -1 : name[0] - u'0';
        const int rcId = RecordNumber(rsId, name);
        // The name must be exactly the one GetFileName makes: "0003.dat" also parses as record 3
        // but stays, as backups do. IsResource is asked first because GetFileName would otherwise
        // look into resourceFiles.
        if (rcId < 0 || IsResource(rsId) || name != RecordStore::GetFileName(rsId, rcId)) continue;
        try {
            const Bytes record = from.Read(name).value_or(Bytes());
            // A record that the target already has wins over the moved one. Deleting comes last,
            // so when Write throws, the source is still there.
            if (!record.empty() && !to.Exists(name)) to.Write(name, record);
            from.Delete(name);
        } catch (const std::exception& error) {
            Log::Info(name, error);
        }
    }
}

/// Fills the empty save of a debug build by packaged records, if the developer wants that: "TEST", the count,
/// and for each record its name and its stored form.
void OfferTestData(const Storage& storage) {
    const Bytes file = Storage::Read(Storage::MEDIA_RESOURCE, u"save.bin").value_or(Bytes());
    constexpr std::string_view kMark = "TEST";
    if (file.size() < kMark.size() || !std::equal(kMark.begin(), kMark.end(), file.begin())) return;
    if (!RecordStore::Confirm || !RecordStore::Confirm(u"確認", u"テストデータを使いますか？")) return;

    InputStream stream(ByteView(file).subspan(kMark.size()));
    for (int count = StreamUtil::ReadInt(stream); count > 0; --count) {
        const Text name = StreamUtil::ReadString(stream);
        const Bytes record = StreamUtil::ReadBytes(stream).value_or(Bytes());
        // The name's first digit serves as the store's number, so records of other stores than 0
        // are taken too. They are in their stored form already and mustn't go through ToFile.
        if (RecordNumber(name.IsEmpty() ? 0 : name[0] - u'0', name) >= 0)
            Visit(storage, [&](const auto& place) { place.Write(name, record); });
    }
}

}  // namespace

bool RecordStore::Setup() {
    const std::lock_guard lock(rootMutex);
    // Stores opened earlier keep the Storage they were given; only later calls of Root see the new
    // one.
    root = Storage::Open(Storage::MEDIA_RECORDSTORE);
    return true;
}

void RecordStore::SetPreferenceMode(bool use) {
    // DevicePreferences has to be set before this call, or the records stay files. Moving them is
    // a separate step, made after the mode is chosen.
    usePreference = use && Config::APPLI_TYPE == Config::APPLITYPE_ANDROID && !Config::ENGINE_EDITOR &&
                    DevicePreferences && DevicePreferences->areThere();
}

void RecordStore::PreferencesToFile() {
    if (!usePreference && DevicePreferences) MoveRecords(PreferenceStorage(), Root());
}

void RecordStore::FileToPreferences() {
    // Needs no test of DevicePreferences, because the mode is switched on only when it is there.
    if (usePreference) MoveRecords(Root(), PreferenceStorage());
}

RecordStore RecordStore::OpenRecordStore(int rsId, const Text& package, std::optional<Bytes> key) {
    const RecordStore store(rsId,
                            package.IsEmpty() ? Root() : *Storage::Open(Storage::MEDIA_RECORDSTORE, package),
                            std::move(key));
    static std::atomic<bool> isTestDataOffered = false;
    // The plain test of the flag spares the listing of files on later calls. The exchange comes
    // last, so only one thread makes the offer, and a save that has records doesn't use it up.
    if (Config::DEBUG && !Config::ENGINE_EDITOR && rsId == 0 && !isTestDataOffered &&
        store.GetNumRecords() == 0 && !isTestDataOffered.exchange(true))
        RunOnUiThread([&] { OfferTestData(Root()); });
    return store;
}

int RecordStore::GetNumRecords() const {
    if (IsResource(rsId_)) return 0;
    int count = 0;
    for (const Text& name : Visit(storage_, [](const auto& place) { return place.GetFiles(); }))
        count = std::max(count, RecordNumber(rsId_, name) + 1);
    return count;
}

bool RecordStore::ExistRecord(int rcId) const {
    if (IsResource(rsId_)) return true;
    return Visit(storage_, [&](const auto& place) { return place.Exists(GetFileName(rsId_, rcId)); });
}

Bytes RecordStore::ReadRecord(int rcId) const {
    const Text name = GetFileName(rsId_, rcId);
    // Packaged files are returned as they are, neither unscrambled nor checked.
    if (IsResource(rsId_)) return Storage::Read(Storage::MEDIA_RESOURCE, name).value_or(Bytes());
    Bytes record = Visit(storage_, [&](const auto& place) { return place.Read(name); }).value_or(Bytes());
    // AddRecord and WriteAllRecords store empty files without a checksum, so an empty one is
    // returned before Open. A caller can't tell it from a missing record.
    if (record.empty()) return record;
    return Open(std::move(record), key_);
}

std::optional<Bytes> RecordStore::ReadOptionalRecord(int rsId, int rcId) {
    if (IsResource(rsId)) return Storage::Read(Storage::MEDIA_RESOURCE, GetFileName(rsId, rcId));
    return ReadRecord(rsId, rcId);
}

void RecordStore::WriteRecord(int rcId, ByteView data) const {
    if (!IsResource(rsId_)) Store(rcId, ToFile(data, key_));
}

void RecordStore::Store(int rcId, ByteView record) const {
    Visit(storage_, [&](const auto& place) { place.Write(GetFileName(rsId_, rcId), record); });
}

int RecordStore::AddRecord() const {
    if (IsResource(rsId_)) return -1;
    const int rcId = GetNumRecords();
    // The empty file reserves the number: GetNumRecords counts it, and the next AddRecord goes
    // behind it.
    Store(rcId, {});
    return rcId;
}

int RecordStore::AddRecord(ByteView data) const {
    if (IsResource(rsId_)) return -1;
    const int rcId = GetNumRecords();
    WriteRecord(rcId, data);
    return rcId;
}

void RecordStore::RemoveLastRecord() const {
    const int count = GetNumRecords();
    // With records 0 and 4 alone, this deletes 4 and the count drops from 5 to 1.
    if (count > 0) Visit(storage_, [&](const auto& place) { place.Delete(GetFileName(rsId_, count - 1)); });
}

void RecordStore::RemoveAllRecord() const {
    if (IsResource(rsId_)) return;
    Visit(storage_, [&](const auto& place) {
        for (const Text& name : place.GetFiles()) {
            // Matching the first digit alone takes backups such as "0003_backup" along. Names with
            // a "/" lie in a folder below and stay.
            if (name.StartsWith(ToText(rsId_)) && !name.Contains(u"/")) place.Delete(name);
        }
    });
}

int RecordStore::GetRecordSize(int rcId) const {
    if (IsResource(rsId_)) return 0;
    return Visit(storage_, [&](const auto& place) { return place.GetSize(GetFileName(rsId_, rcId)); });
}

bool RecordStore::IsSupportsBackup() {
    return !usePreference && (Config::APPLI_TYPE == Config::APPLITYPE_ANDROID ||
                              Config::APPLI_TYPE == Config::APPLITYPE_IPHONE);
}

bool RecordStore::Backup(int rsId, int rcId) {
    if (!IsSupportsBackup()) return false;
    const Storage storage = Root();
    const std::optional<Bytes> record = storage.Read(GetFileName(rsId, rcId));
    // Checked with the current key, before anything is written, so a damaged record leaves an
    // older backup as it was.
    if (!IsWhole(record)) return false;
    storage.Write(GetBackupFileName(rsId, rcId), *record);
    return true;
}

bool RecordStore::Restore(int rsId, int rcId) {
    if (!IsSupportsBackup()) return false;
    const Storage storage = Root();
    const Text backup = GetBackupFileName(rsId, rcId);
    const std::optional<Bytes> record = storage.Read(backup);
    if (!IsWhole(record)) return false;
    storage.Write(GetFileName(rsId, rcId), *record);
    // Deleted only after the write, so a write that throws leaves the backup for another try.
    storage.Delete(backup);
    return true;
}

void RecordStore::WriteBackup(int rsId, int rcId, ByteView data) {
    // The data is plain content here, unlike in Backup, so it is sealed and scrambled first.
    if (IsSupportsBackup()) Root().Write(GetBackupFileName(rsId, rcId), ToFile(data));
}

bool RecordStore::ExistBackup(int rsId, int rcId) {
    return IsSupportsBackup() && Root().Exists(GetBackupFileName(rsId, rcId));
}

Bytes RecordStore::ReadFile(const Text& name) {
    Bytes file = Root().Read(name).value_or(Bytes());
    return file.empty() ? file : Open(std::move(file));
}

Bytes RecordStore::ReadAllRecords(const std::vector<int>& exclude, bool compress) {
    const RecordStore store = OpenRecordStore(0);
    OutputStream body;
    for (int rcId = 0, count = store.GetNumRecords(); rcId < count; ++rcId) {
        if (std::ranges::find(exclude, rcId) != exclude.end()) continue;
        StreamUtil::WriteInt(body, rcId);
        // A gap in the numbers goes in as an empty record. A damaged record throws, and then there
        // is no image at all.
        StreamUtil::WriteBytes(body, store.ReadRecord(rcId));
    }
    OutputStream image;
    // The first byte tells WriteAllRecords whether the rest is compressed, so it stays outside the
    // compression itself.
    image.Write(compress ? 1 : 0);
    image.Write(compress ? Compressor::Compress(body.View()) : std::move(body).ToByteArray());
    return std::move(image).ToByteArray();
}

void RecordStore::WriteAllRecords(ByteView data) {
    std::vector<std::pair<int, Bytes>> records;
    // Everything is parsed before the first write, so damaged data can't leave the store half
    // replaced. Other exceptions are turned into IllegalFileException, the one type callers have
    // to expect.
    try {
        InputStream image(data);
        const bool isCompressed = StreamUtil::ReadUnsignedByte(image) == 1;
        const ByteView rest = image.TakeRest();
        InputStream body(isCompressed ? Compressor::Expand(rest) : Bytes(rest.begin(), rest.end()));
        while (body.Available() > 0) {
            const int rcId = StreamUtil::ReadInt(body);
            // Number 1000 would make the file "01000", which RecordNumber reads as record 0.
            if (rcId < 0 || rcId >= kRecordCount) throw IllegalFileException(Concat(u"record ", rcId));
            records.emplace_back(rcId, StreamUtil::ReadBytes(body).value_or(Bytes()));
        }
    } catch (const IllegalFileException&) {
        throw;
    } catch (const Exception& error) {
        throw IllegalFileException(error.Message(), std::current_exception());
    }
    const RecordStore store = OpenRecordStore(0);
    int count = store.GetNumRecords();
    for (const auto& [rcId, payload] : records) {
        // Fills the gap up to the record with empty files. With 2 records in the store and record
        // 4 to come, 2 and 3 are made empty and the count ends at 5. Records that the data doesn't
        // name stay.
        for (; count < rcId; ++count)
            store.Store(count, {});
        store.WriteRecord(rcId, payload);
        count = std::max(count, rcId + 1);
    }
}

Text RecordStore::GetFileName(int rsId, int rcId) {
    if (IsResource(rsId)) {
        const Text& file = port::At(resourceFiles, rcId);
        return file.EndsWith(u".dat") ? file : Concat(file, u".dat");
    }
    // Record 3 of store 0 is "0003".
    return Concat(rsId, ToText(rcId).PadLeft(3, u'0'));
}

Text RecordStore::GetBackupFileName(int rsId, int rcId) {
    const Text name = GetFileName(rsId, rcId);
    // The suffix goes before an extension: "0003" gives "0003_backup", and "a.dat" gives
    // "a_backup.dat".
    const int dot = name.LastIndexOf(u'.');
    return dot < 0 ? Concat(name, u"_backup")
                   : Concat(name.Substring(0, dot), u"_backup", name.Substring(dot));
}

void RecordStore::SetResourceFiles(std::vector<Text> files) {
    resourceFiles = std::move(files);
}

int RecordStore::CreateResource(const Text& file) {
    resourceFiles.push_back(file);
    return static_cast<int>(resourceFiles.size()) - 1;
}

void RecordStore::RegistResource(int id, const Text& file) {
    if (id < 0 || id >= kRecordCount) throw port::ArgumentOutOfRangeException(Concat(u"resource ", id));
    const auto index = static_cast<std::size_t>(id);
    // Ids may come in any order. Registering 3 first makes four places, and 0 to 2 hold default
    // texts until their turn.
    if (resourceFiles.size() <= index) resourceFiles.resize(index + 1);
    resourceFiles[index] = file;
}

Text RecordStore::GetResourceFile(int id) {
    // Gives the name as it was registered, without the ".dat" that GetFileName adds.
    return id >= 0 && id < static_cast<int>(resourceFiles.size())
               ? resourceFiles[static_cast<std::size_t>(id)]
               : nullptr;
}

}  // namespace tarvex

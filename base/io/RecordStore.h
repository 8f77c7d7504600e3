#pragma once

#include "base/io/Sealed.h"
#include "base/io/Storage.h"

namespace port {
class DataOutputStream;
}

namespace tarvex {

/// Kept for the application, which calls it itself.
class RecordStoreListener {
  public:
    virtual ~RecordStoreListener() = default;
    virtual bool OnWriteRecordError(port::DataOutputStream& stream, const std::exception& error) = 0;
};

/// The saved data: numbered records, each a file that carries a checksum and is scrambled as a whole. A store
/// whose records are packaged files (number 1, once such files are registered) is read-only.
class RecordStore {
  public:
    /// Fixes the folder of the records; needed at start-up and whenever Config::ROOT_FOLDER has changed.
    static bool Setup();
    static bool CreateRecordStore() { return Setup(); }
    static void SetListener(RecordStoreListener* listener) noexcept { listener_ = listener; }
    static RecordStoreListener* GetListener() noexcept { return listener_; }
    /// Asks yes or no, on the UI thread. The application sets it; without it the answer is no.
    static inline bool (*Confirm)(const Text& title, const Text& question) = nullptr;

    /// Where an Android device keeps bytes by name. The application sets it.
    struct Preferences {
        bool (*areThere)();
        void (*put)(const Text& key, ByteView data);
        std::optional<Bytes> (*get)(const Text& key);
        void (*remove)(const Text& key);
        std::vector<Text> (*getKeys)();  // with Config::ROOT_FOLDER before them
    };
    static inline const Preferences* DevicePreferences = nullptr;
    /// From now on records are kept there and not as files, where that is possible. It moves none.
    static void SetPreferenceMode(bool use);
    // They move the records to where they are kept now, and out of the other place. What is there stays.
    static void PreferencesToFile();
    static void FileToPreferences();

    /// A package has a folder and a key of its own. Without a key the current one is used.
    static RecordStore OpenRecordStore(int rsId, const Text& package = nullptr,
                                       std::optional<Bytes> key = std::nullopt);
    /// Releases nothing: no file stays open between two calls.
    void CloseRecordStore() const noexcept {}

    /// One more than the highest record number, gaps included.
    int GetNumRecords() const;
    bool ExistRecord(int rcId) const;
    /// Empty for a missing record; throws IllegalFileException for a damaged one.
    Bytes ReadRecord(int rcId) const;
    void WriteRecord(int rcId, ByteView data) const;
    /// Both return the new record's number, -1 from packaged files.
    int AddRecord() const;
    int AddRecord(ByteView data) const;
    void RemoveLastRecord() const;
    /// The store's records and their backups.
    void RemoveAllRecord() const;
    /// As stored, the checksum included; -1 for a missing record.
    int GetRecordSize(int rcId) const;

    static Bytes ReadRecord(int rsId, int rcId) { return OpenRecordStore(rsId).ReadRecord(rcId); }
    /// None for a packaged file that is missing.
    static std::optional<Bytes> ReadOptionalRecord(int rsId, int rcId);
    static void WriteRecord(int rsId, int rcId, ByteView data) {
        OpenRecordStore(rsId).WriteRecord(rcId, data);
    }

    /// Only the phones' builds keep backups, and only of files.
    static bool IsSupportsBackup();
    /// Each tells whether there was something to copy. A damaged record isn't copied.
    static bool Backup(int rsId, int rcId);
    /// The backup takes the record's place, unless it is damaged too.
    static bool Restore(int rsId, int rcId);
    /// What a record held when it was read.
    static void WriteBackup(int rsId, int rcId, ByteView data);
    static bool ExistBackup(int rsId, int rcId);
    /// As ReadRecord, of a record's file that has another name.
    static Bytes ReadFile(const Text& name);

    /// All records of store 0 as one array.
    static Bytes ReadAllRecords(const std::vector<int>& exclude, bool compress);
    /// Throws IllegalFileException for damaged data, with nothing written.
    static void WriteAllRecords(ByteView data);

    static Text GetFileName(int rsId, int rcId);
    static Text GetBackupFileName(int rsId, int rcId);

    // Packaged files as the records of store 1.
    static void SetResourceFiles(std::vector<Text> files);
    static int CreateResource(const Text& file);
    /// Throws ArgumentOutOfRangeException for an id that no record can have.
    static void RegistResource(int id, const Text& file);
    static Text GetResourceFile(int id);

    // What the old handsets asked about the room; there is always enough.
    static constexpr int GetCapacity() { return 1 << 20; }
    static constexpr int GetSizeAvailable() { return GetCapacity(); }
    static constexpr int GetSize() { return 0; }
    static constexpr int GetRecordInfoSize() { return 33; }
    static constexpr int GetDataWriteSize(int size) { return size + 9; }

  private:
    RecordStore(int rsId, Storage storage, std::optional<Bytes> key)
        : rsId_(rsId), storage_(std::move(storage)), key_(std::move(key)) {}

    void Store(int rcId, ByteView record) const;

    static inline RecordStoreListener* listener_ = nullptr;

    int rsId_;
    Storage storage_;
    std::optional<Bytes> key_;
};

}  // namespace tarvex

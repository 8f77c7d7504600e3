/*
 * Checks how records are saved as files and read back. A record is found by the number of its
 * store and its own number, and it is written with a checksum in front and scrambled as a whole.
 * The tests read and replace the raw files behind the store's back to prove that damage is
 * noticed, backups help and a killed program leaves a whole record. Others move records into one
 * array or into the preferences of a device, or try Storage, the layer below, directly. Nearly all
 * state is static, so the fixture opens a new data folder before each test and tests put changed
 * switches back.
 */
#include "base/io/Encrypter.h"
#include "base/io/RecordStore.h"
#include "base/io/ScratchPad.h"
#include "base/io/StreamUtil.h"
#include "base/port/Config.h"
#include "host/Assets.h"
#include "host/Files.h"
#include "tests/support/TempFolder.h"

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <map>
#include <random>
#include <thread>

using namespace tarvex;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsEmpty;

namespace {

class RecordStoreTest : public testing::Test {
  protected:
    // The data folder has to be opened before Setup, so that the record store starts on the folder
    // of this test.
    RecordStoreTest() {
        host::files::OpenDataFolder(folder_.Path().string());
        RecordStore::Setup();
    }
    // Goes through Storage and not the record store, so the bytes are still scrambled and
    // unchecked. A missing file gives no bytes.
    static Bytes Stored(const Text& name) {
        return Storage::Read(Storage::MEDIA_RECORDSTORE, name).value_or(Bytes());
    }
    // Writes straight to the disk, so a test can plant damaged or foreign files that the record
    // store itself would not write.
    void Store(const Text& name, ByteView bytes) {
        std::filesystem::create_directories(folder_.Path() / "rs");
        std::ofstream file(folder_.Path() / "rs" / name.ToUtf8(), std::ios::binary);
        file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    }

    support::TempFolder folder_;
    const port::Temporarily<bool> quiet_{Config::PRINT, false};
};

const Bytes kAbc = {'a', 'b', 'c'};

}  // namespace

TEST_F(RecordStoreTest, StoresAChecksumBeforeTheDataAndScramblesBoth) {
    const RecordStore store = RecordStore::OpenRecordStore(0);
    store.WriteRecord(5, kAbc);
    Bytes stored = Stored(u"0005");
    Encrypter::Decode(stored);
    // Eight bytes of checksum, highest byte first, then the data. It is the value that CRC64 gives
    // for "abc".
    EXPECT_THAT(stored, ElementsAre(0, 0, 0, 0, 0x35, 0x9A, 0x67, 0xD0, 'a', 'b', 'c'));
    EXPECT_EQ(store.ReadRecord(5), kAbc);
    // The size is that of the file, 8 + 3, and not of the data. A missing record has size -1 but
    // reads as empty.
    EXPECT_EQ(store.GetRecordSize(5), 11);
    EXPECT_THAT(store.ReadRecord(6), IsEmpty());
    EXPECT_EQ(store.GetRecordSize(6), -1);
}

TEST_F(RecordStoreTest, CountsUpToTheHighestNumber) {
    const RecordStore store = RecordStore::OpenRecordStore(0);
    EXPECT_EQ(store.GetNumRecords(), 0);
    // Removing from an empty store does nothing.
    store.RemoveLastRecord();
    for (const char16_t* name : {u"0000", u"0002", u"0005_backup", u"1004"})
        Store(Text(std::u16string_view(name)), kAbc);
    // The highest number is 2, so the count is 3 although record 1 is missing. The backup doesn't
    // count, and 1004 belongs to store 1.
    EXPECT_EQ(store.GetNumRecords(), 3);
    // The new record takes the number equal to the count and exists at once, though empty. Once it
    // is removed, the same number is given again.
    EXPECT_EQ(store.AddRecord(), 3);
    EXPECT_THAT(store.ReadRecord(3), IsEmpty());
    store.RemoveLastRecord();
    EXPECT_EQ(store.AddRecord(kAbc), 3);

    store.RemoveAllRecord();
    // The backup of record 5 is gone as well, while the other store keeps its file.
    EXPECT_THAT(Storage::Open(Storage::MEDIA_RECORDSTORE)->GetFiles(), ElementsAre(Text(u"1004")));
}

TEST_F(RecordStoreTest, FindsEveryDamageAndOffersTheBackup) {
    Bytes payload(60);
    for (std::size_t i = 0; i < payload.size(); ++i)
        payload[i] = static_cast<std::uint8_t>(i * 37);
    RecordStore::WriteRecord(0, 0, payload);
    EXPECT_TRUE(RecordStore::Backup(0, 0));
    const Bytes whole = Stored(u"0000");

    // Flips every single bit of the file, checksum included, since none may change without being
    // noticed.
    for (std::size_t i = 0; i < whole.size(); ++i) {
        for (int bit = 0; bit < 8; ++bit) {
            Bytes damaged = whole;
            damaged[i] = static_cast<std::uint8_t>(damaged[i] ^ 1 << bit);
            Store(u"0000", damaged);
            EXPECT_THROW(RecordStore::ReadRecord(0, 0), IllegalFileException) << i;
        }
    }
    // Starts at 1, so a file without any bytes isn't part of this check.
    for (std::size_t length = 1; length < whole.size(); ++length) {
        Store(u"0000", ByteView(whole).first(length));
        EXPECT_THROW(RecordStore::ReadRecord(0, 0), IllegalFileException) << length;
    }

    EXPECT_TRUE(RecordStore::ExistBackup(0, 0));
    const Text backup = RecordStore::GetBackupFileName(0, 0);
    Store(backup, ByteView(whole).first(9));
    // A damaged backup is refused. The whole one below replaces the record, which at this point is
    // still cut short.
    EXPECT_FALSE(RecordStore::Restore(0, 0));
    Store(backup, whole);
    EXPECT_TRUE(RecordStore::Restore(0, 0));
    EXPECT_EQ(RecordStore::ReadRecord(0, 0), payload);
    // Restoring uses up the backup, so a second attempt finds none.
    EXPECT_FALSE(RecordStore::ExistBackup(0, 0));
    EXPECT_FALSE(RecordStore::Restore(0, 0));
    EXPECT_FALSE(RecordStore::Backup(0, 7)) << "nothing to copy";
}

// A child saves one record after the other until it is killed.
TEST_F(RecordStoreTest, HoldsAWholeRecordWhenTheProgramIsKilledWhileItSaves) {
    const auto payload = [](int turn) {  // its first byte tells all of it, however many turns were missed
        const auto byte = static_cast<std::uint8_t>(turn);
        // The size also follows from the byte, from 1000 to 55000. Turn 258 has the byte 2 and
        // gives 19000 bytes of 2, so a mix of two records can't pass as one.
        return Bytes(static_cast<std::size_t>(1000 + byte % 7 * 9000), byte);
    };
    int turn = 1;
    auto oneWrite = std::chrono::steady_clock::duration::max();
    for (int i = 0; i < 5; ++i) {  // the machine may be busy during some
        const auto start = std::chrono::steady_clock::now();
        RecordStore::WriteRecord(0, 0, payload(turn));
        // Keeps the shortest of five times, the one least disturbed by other work. It sets the
        // scale for the pauses below.
        oneWrite = std::min(oneWrite, std::chrono::steady_clock::now() - start);
    }
    std::minstd_rand random(7);
    // Goes on beyond 200 rounds if no child has managed to save anything yet, as the test would
    // prove nothing then.
    for (int kill = 0; kill < 200 || turn == 1; ++kill) {
        // The child reports through this pipe that it runs, so the pause is counted from there and
        // not from the fork.
        int started[2];
        ASSERT_EQ(pipe(started), 0);
        const pid_t child = fork();
        ASSERT_GE(child, 0);
        if (child == 0) {
            if (write(started[1], "!", 1) != 1) _exit(1);
            // Has no end of its own. The child leaves this loop only when it is killed.
            for (int next = turn + 1;; ++next)
                RecordStore::WriteRecord(0, 0, payload(next));
        }
        char mark;
        ASSERT_EQ(read(started[0], &mark, 1), 1);
        close(started[0]);
        close(started[1]);
        // Waits between nothing and almost four times one write, so the kill falls at varying
        // points of a save.
        std::this_thread::sleep_for(oneWrite * (random() % 1000) / 250);
        // The colons are needed because the loop variable has the same name.
        ASSERT_EQ(::kill(child, SIGKILL), 0);
        // Makes sure the child is gone before the record is read, so nothing writes to the folder
        // any more.
        ASSERT_EQ(waitpid(child, nullptr, 0), child);

        const Bytes record = RecordStore::ReadRecord(0, 0);
        ASSERT_FALSE(record.empty());
        // Moves on to the turn whose low byte matches the record. The next child continues from
        // there, so its first record differs from the one on disk.
        while (static_cast<std::uint8_t>(turn) != record[0])
            ++turn;
        ASSERT_EQ(record, payload(turn)) << "after kill " << kill;
    }
    // Whatever the killed writes left in the folder must not count as a record.
    EXPECT_EQ(RecordStore::OpenRecordStore(0).GetNumRecords(), 1);
}

TEST_F(RecordStoreTest, KeepsPackagesApart) {
    const Bytes key = {1, 2, 3};
    RecordStore::OpenRecordStore(0, u"other/", key).WriteRecord(0, kAbc);
    // With or without the slash it is the same package. The key has to match too, or the record
    // looks damaged.
    EXPECT_EQ(RecordStore::OpenRecordStore(0, u"other", key).ReadRecord(0), kAbc);
    EXPECT_THROW(RecordStore::OpenRecordStore(0, u"other").ReadRecord(0), IllegalFileException);
    EXPECT_THAT(RecordStore::ReadRecord(0, 0), IsEmpty());
    // A package name must not lead out of the folder.
    EXPECT_THROW(RecordStore::OpenRecordStore(0, u".."), port::ArgumentException);
}

TEST_F(RecordStoreTest, MovesAllRecordsAsOneArray) {
    // Without any stores the array is a single 0.
    EXPECT_THAT(RecordStore::ReadAllRecords({}, false), ElementsAre(0));
    const RecordStore store = RecordStore::OpenRecordStore(0);
    store.WriteRecord(0, kAbc);
    // Record 1 is left out on purpose, to show that a gap is still a gap after the move.
    store.WriteRecord(2, Bytes(500, 7));
    store.WriteRecord(3, kAbc);
    for (const bool compress : {false, true}) {
        const Bytes image = RecordStore::ReadAllRecords({0, 1}, compress);
        store.RemoveAllRecord();

        // Each shortened image must be refused before its first record is written, because the
        // store has to be empty afterwards.
        for (std::size_t length = 0; length < image.size(); length += 7)
            EXPECT_THROW(RecordStore::WriteAllRecords(ByteView(image).first(length)), IllegalFileException);
        EXPECT_EQ(store.GetNumRecords(), 0) << "a damaged image writes nothing";

        RecordStore::WriteAllRecords(image);
        EXPECT_EQ(store.GetNumRecords(), 4);
        EXPECT_THAT(store.ReadRecord(1), IsEmpty());
        EXPECT_EQ(store.ReadRecord(2), Bytes(500, 7));
        EXPECT_EQ(store.ReadRecord(3), kAbc);
    }
    EXPECT_THROW(RecordStore::WriteAllRecords(Bytes{0, 0, 0, 3, 0xE8, 0, 0, 0, 0}), IllegalFileException)
        << "record 1000";
}

TEST_F(RecordStoreTest, NamesRecordsByStoreAndNumber) {
    EXPECT_EQ(RecordStore::GetFileName(0, 5), u"0005");
    EXPECT_EQ(RecordStore::GetFileName(1, 12), u"1012");
    // The number is padded to three digits but not cut, so 1234 gives a longer name.
    EXPECT_EQ(RecordStore::GetFileName(0, 1234), u"01234");
    EXPECT_EQ(RecordStore::GetBackupFileName(0, 5), u"0005_backup");
}

TEST_F(RecordStoreTest, ReadsOnlyFromPackagedFiles) {
    // Ties store 1 to a packaged file, so all its records share one file name. Writing is ignored
    // without an error, adding gives -1, and ExistRecord says yes even where no data can be read.
    RecordStore::RegistResource(1, u"shop");
    const RecordStore store = RecordStore::OpenRecordStore(1);
    EXPECT_EQ(RecordStore::GetFileName(1, 1), u"shop.dat");
    EXPECT_EQ(store.AddRecord(), -1);
    EXPECT_EQ(store.GetNumRecords(), 0);
    EXPECT_TRUE(store.ExistRecord(1));
    EXPECT_EQ(RecordStore::ReadOptionalRecord(1, 1), std::nullopt);
    EXPECT_THROW(RecordStore::RegistResource(-1, u"shop"), port::ArgumentOutOfRangeException);
    store.WriteRecord(1, kAbc);
    EXPECT_THAT(Storage::Open(Storage::MEDIA_RECORDSTORE)->GetFiles(), IsEmpty());
    // The registration is static and would otherwise turn store 1 into a packaged one for later
    // tests.
    RecordStore::SetResourceFiles({});
}

TEST_F(RecordStoreTest, MovesToTheDevicesPreferencesAndBack) {
    // Static, so that the functions below can reach it without capturing anything.
    static std::map<Text, Bytes> kept;
    static constexpr RecordStore::Preferences kDevice{
        .areThere = [] { return true; },
        .put = [](const Text& key,
                  ByteView data) { kept[Concat(u"g1/", key)].assign(data.begin(), data.end()); },
        .get =
            [](const Text& key) {
                const auto value = kept.find(Concat(u"g1/", key));
                return value == kept.end() ? std::nullopt : std::optional(value->second);
            },
        .remove = [](const Text& key) { kept.erase(Concat(u"g1/", key)); },
        .getKeys =
            [] {
                std::vector<Text> keys;
                // Returns the keys with their folder in front, while the other functions receive
                // them without it and add it themselves.
                for (const auto& [key, value] : kept)
                    keys.push_back(key);
                return keys;
            }};
    const port::Temporarily android(Config::APPLI_TYPE, +Config::APPLITYPE_ANDROID);
    const port::Temporarily outside(Config::ENGINE_EDITOR, false), debug(Config::DEBUG, false);
    const port::Temporarily folder(Config::ROOT_FOLDER, Text(u"g1/"));
    const port::Temporarily device(RecordStore::DevicePreferences, &kDevice);
    // Declared last and so run first: the mode is turned off while the settings above still hold,
    // even if the test ends early.
    const port::Finally files([] { RecordStore::SetPreferenceMode(false); });
    RecordStore::Setup();
    const Storage folderOfFiles = *Storage::Open(Storage::MEDIA_RECORDSTORE);
    RecordStore::WriteRecord(0, 2, kAbc);
    RecordStore::WriteRecord(3, 1, kAbc);
    folderOfFiles.Write(u"0002_backup", kAbc);
    kept[u"g1/ADVERT"] = kAbc;
    // The device already holds this record with other bytes, and the file of the same name must
    // not replace them.
    kept[u"g1/3001"] = {1};

    RecordStore::FileToPreferences();
    EXPECT_EQ(kept.size(), 2U) << "not in this mode";
    RecordStore::SetPreferenceMode(true);
    // Moves the records and removes their files, also the file whose key was already taken. The
    // backup is no record and stays behind.
    RecordStore::FileToPreferences();
    EXPECT_THAT(folderOfFiles.GetFiles(), ElementsAre(Text(u"0002_backup")));
    EXPECT_EQ(kept[u"g1/3001"], Bytes{1}) << "what was there stays";
    const RecordStore store = RecordStore::OpenRecordStore(0);
    EXPECT_EQ(store.ReadRecord(2), kAbc);
    // Count and sizes follow the same rules as for files: highest number plus one, 8 + 3 bytes,
    // and -1 if missing.
    EXPECT_EQ(std::tuple(store.GetNumRecords(), store.GetRecordSize(2), store.GetRecordSize(1)),
              std::tuple(3, 11, -1));
    EXPECT_EQ(store.AddRecord(kAbc), 3);
    EXPECT_TRUE(store.ExistRecord(3));
    store.RemoveLastRecord();
    // There are no backups in this mode, even though the file 0002_backup still exists.
    EXPECT_FALSE(store.ExistRecord(3) || RecordStore::ExistBackup(0, 2) || RecordStore::Backup(0, 2));

    RecordStore::SetPreferenceMode(false);
    // The way back runs with the mode turned off. The key ADVERT isn't a record's name, so it
    // stays on the device.
    RecordStore::PreferencesToFile();
    EXPECT_EQ(store.ReadRecord(2), kAbc);
    EXPECT_EQ(kept.size(), 1U) << "what is no record";
}

TEST_F(RecordStoreTest, OffersTestDataToDevelopersOnce) {
    RecordStore::WriteRecord(0, 0, kAbc);
    // Takes the bytes of a properly written record, checksum and scrambling included, and then
    // deletes it so that it is missing when it is read.
    const Bytes record = Stored(u"0000");
    Storage::Delete(Storage::MEDIA_RECORDSTORE, u"0000");
    OutputStream file;
    for (const char c : {'T', 'E', 'S', 'T'})
        file.Write(c);
    // The number of entries, each a name followed by its bytes. "notes" isn't the name of a record
    // and must not be taken over.
    StreamUtil::WriteInt(file, 2);
    for (const Text& name : {Text(u"0000"), Text(u"notes")}) {
        StreamUtil::WriteString(file, name);
        StreamUtil::WriteBytes(file, record);
    }
    host::files::Write((folder_.Path() / "content/Data/save.bin").string(), file.View());
    host::assets::Open((folder_.Path() / "content").string());

    const port::Temporarily outside(Config::ENGINE_EDITOR, false);
    // Answers the question to the developer with yes.
    RecordStore::Confirm = [](const Text&, const Text&) { return true; };
    // Reading the missing record triggers the offer. After the second deletion the same read gives
    // nothing, since the offer is made once.
    EXPECT_EQ(RecordStore::ReadRecord(0, 0), kAbc);
    EXPECT_THAT(Storage::Open(Storage::MEDIA_RECORDSTORE)->GetFiles(), ElementsAre(Text(u"0000")));
    Storage::Delete(Storage::MEDIA_RECORDSTORE, u"0000");
    EXPECT_THAT(RecordStore::ReadRecord(0, 0), IsEmpty());
}

TEST_F(RecordStoreTest, StorageKeepsNamesInsideItsFolder) {
    const Storage files = *Storage::Open(Storage::MEDIA_DATAFOLDER);
    // The way out is refused at the start, behind a subfolder and with backslashes alike.
    for (const Text& name : {Text(u"../x"), Text(u"a/../../x"), Text(u"a\\..\\x")}) {
        EXPECT_THROW(files.Write(name, kAbc), port::ArgumentException);
        EXPECT_THROW(files.Read(name), port::ArgumentException);
        EXPECT_THROW(files.Delete(name), port::ArgumentException);
    }
    files.Write(u"sub/file", kAbc);
    // These names stand for the folder itself, and deleting it would take all files along.
    for (const Text& name : {Text(u""), Text(u"./"), Text(u"/"), Text(u"//")})
        EXPECT_THROW(files.Delete(name), port::ArgumentException);
    EXPECT_THAT(files.GetFiles(), ElementsAre(Text(u"sub/file")));
    EXPECT_EQ(files.GetSize(u"sub/file"), 3);
    EXPECT_TRUE(files.Exists(u"sub/"));
    // With a slash at the end the name means a folder, which is deleted together with what it
    // holds.
    files.Delete(u"sub/");
    EXPECT_FALSE(files.Exists(u"sub/"));
    EXPECT_EQ(files.Read(u"sub/file"), std::nullopt);
}

TEST_F(RecordStoreTest, StorageOpensFourMedia) {
    EXPECT_FALSE(Storage::Open(0));
    EXPECT_FALSE(Storage::Open(5));
    // Open gives no value for an unknown medium, but the static functions throw.
    EXPECT_THROW(Storage::Read(5, u"a"), port::NullReferenceException);
    Storage::Write(Storage::MEDIA_HEAP, u"a", kAbc);
    EXPECT_EQ(Storage::Read(Storage::MEDIA_HEAP, u"a"), kAbc);
    Storage::Delete(Storage::MEDIA_HEAP, u"a");
    EXPECT_FALSE(Storage::Exists(Storage::MEDIA_HEAP, u"a"));

    const port::Temporarily off(Config::USE_HEAP_STORAGE, false);
    // A medium that exists but is turned off is an error, unlike an unknown number.
    EXPECT_THROW(Storage::Open(Storage::MEDIA_HEAP), IOException);
}

TEST_F(RecordStoreTest, StorageWritesNothingWhileInputIsReplayed) {
    Storage::IsWriteProtected = true;
    RecordStore::WriteRecord(0, 0, kAbc);
    // The write above was dropped without an error. The switch is static, so it must be turned
    // back before anything else is saved.
    Storage::IsWriteProtected = false;
    EXPECT_FALSE(RecordStore::OpenRecordStore(0).ExistRecord(0));
}
TEST_F(RecordStoreTest, StorageIsNotMisledByOddLetters) {
    Storage::Write(Storage::MEDIA_DATAFOLDER, u"12:30.txt", kAbc);
    EXPECT_THROW(Storage::Delete(Storage::MEDIA_DATAFOLDER, u"\0/"), port::ArgumentException);
    // The colon is kept in the name on disk, and the refused deletion has removed nothing.
    EXPECT_TRUE(std::filesystem::exists(folder_.Path() / "files/12:30.txt"));
}

TEST_F(RecordStoreTest, ThePlayersFolderNeedsNoNameInUtf8) {
    // Two names that differ in one byte which isn't valid UTF-8. If that byte were replaced on the
    // way, both could lead to the same folder, and the second round would find the record of the
    // first.
    for (const char* name : {"lat\xE8", "lat\xE9"}) {
        const std::filesystem::path data = folder_.Path() / name;
        host::files::OpenDataFolder(data.string());
        RecordStore::Setup();
        EXPECT_FALSE(RecordStore::OpenRecordStore(0).ExistRecord(1));
        RecordStore::WriteRecord(0, 1, kAbc);
        EXPECT_TRUE(std::filesystem::exists(data / "rs/0001"));
        EXPECT_EQ(RecordStore::ReadRecord(0, 1), kAbc);
    }
}

TEST_F(RecordStoreTest, KeepsTheBackupWhenTheRecordIsDamaged) {
    RecordStore::WriteRecord(0, 1, kAbc);
    EXPECT_TRUE(RecordStore::Backup(0, 1));
    // Twenty zeros are no valid record, so Backup refuses to copy them over the good backup, and
    // Restore can still use it.
    Store(u"0001", Bytes(20));
    EXPECT_FALSE(RecordStore::Backup(0, 1));
    EXPECT_TRUE(RecordStore::Restore(0, 1));
    EXPECT_EQ(RecordStore::ReadRecord(0, 1), kAbc);
}

// Both lengths are upper limits: one letter without an extension passes, while a ninth letter, a
// fourth in the extension or a missing name fails.
TEST(ShortFileNames, HaveEightCharactersAndAnExtensionOfThree) {
    for (const Text& name : {Text(u"ABCDEFGH.TXT"), Text(u"A")})
        EXPECT_TRUE(Storage::_filenameCheck(name));
    for (const Text& name : {Text(u"ABCDEFGHI"), Text(u".TXT"), Text(u"A.TEXT"), Text(u"")})
        EXPECT_FALSE(Storage::_filenameCheck(name));
}

/*
 * Checks the code that packs, scrambles and wraps bytes: compression, bit streams, keys,
 * checksums, text for handing over, archives and version stamps. Most tests pack something and
 * unpack it again, then damage the packed bytes and expect an exception. A second group writes
 * files to a temporary folder, opens it as the packaged content and checks which file a name leads
 * to. Keys, settings and the opened content are shared by the whole program, so tests that change
 * keys or settings mostly put them back.
 */
#include "base/io/AssetReader.h"
#include "base/io/BitStreams.h"
#include "base/io/CRC64.h"
#include "base/io/Compressor.h"
#include "base/io/Encrypter.h"
#include "base/io/IntentUtil.h"
#include "base/io/JarInflater.h"
#include "base/io/JarWriter.h"
#include "base/io/Sealed.h"
#include "base/io/StreamUtil.h"
#include "base/io/VersionCode.h"
#include "base/port/Config.h"
#include "base/port/strings/Encoding.h"
#include "host/Assets.h"
#include "host/Files.h"
#include "tests/support/TempFolder.h"

#include <gmock/gmock.h>

#include <random>

using namespace tarvex;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

Bytes Ascii(std::string_view text) {
    return Bytes(text.begin(), text.end());
}

// Draws from the values 0 to kinds - 1, so 1 gives only zeros and 256 gives any byte. The
// generator is passed by reference so that each call goes on in its sequence.
Bytes RandomBytes(std::minstd_rand& random, std::size_t length, unsigned kinds) {
    Bytes bytes(length);
    for (std::uint8_t& byte : bytes)
        byte = static_cast<std::uint8_t>(random() % kinds);
    return bytes;
}

/// Whatever happens to the bytes, reading them ends, in a result or in an Exception.
void ReadDamaged(const Bytes& whole, const std::function<void(const Bytes&)>& read) {
    // A fixed seed gives the same damage in every run, so a failure can be repeated.
    std::minstd_rand random(3);
    for (int i = 0; i < 3000; ++i) {
        Bytes damaged = whole;
        // Every third round cuts the data to a shorter length, possibly to nothing. The data
        // passed in must not be empty, because its size is the divisor.
        damaged.resize(i % 3 ? damaged.size() : random() % damaged.size());
        // Overwrites up to three bytes, about half of them with 0xFF, which tends to turn counts
        // negative or huge. A round may also leave the data as it was.
        for (unsigned flips = random() % 4; flips > 0 && !damaged.empty(); --flips)
            damaged[random() % damaged.size()] = static_cast<std::uint8_t>(random() % 2 ? 0xFF : random());
        try {
            // Only an Exception is swallowed. Anything else that is thrown leaves this function
            // and fails the test.
            read(damaged);
        } catch (const Exception&) {
        }
    }
}

// The capitals show that names are matched without regard to case, and the entry without content
// shows that empty differs from missing.
Bytes SmallArchive() {
    JarWriter writer;
    writer.Add(u"Data.TXT", Ascii("text"));
    writer.Add(u"sub/a.bin", Ascii("binary"));
    writer.Add(u"empty", {});
    return writer.Build();
}

}  // namespace

/// Without the lines that developers get.
class PackedDataTest : public testing::Test {
    const port::Temporarily<bool> quiet_{Config::PRINT, false};
};

TEST(CRC64, GivesTheChecksumsOfStoredFiles) {
    EXPECT_EQ(CRC64::GetValue({}), 0);
    // Stored files carry these values, so a change here would make existing ones unreadable. The
    // record store writes this same number in eight bytes before "abc".
    EXPECT_EQ(CRC64::GetValue(Ascii("abc")), 0x359A67D0);
    EXPECT_EQ(CRC64::GetValue(Ascii("123456789")), 0xC6DD3518);
    EXPECT_EQ(CRC64::GetValue(Bytes{0}), 0xFF000000);
}

TEST(Encrypter, NestsKeys) {
    // The keys belong to the whole program, so the one found here is put back at the end.
    const Bytes before = Encrypter::GetEncryptionKey();
    Encrypter::SetEncryptionKey({1});
    Encrypter::PushEncryptionKey({2});
    Encrypter::PopEncryptionKey();
    // Nothing is pushed any more, so this second pop leaves the key {1} in place.
    Encrypter::PopEncryptionKey();
    EXPECT_THAT(Encrypter::GetEncryptionKey(), ElementsAre(1));
    Encrypter::BackupKey();
    Encrypter::PushEncryptionKey({2});
    // A key that is set outlasts the pop after it: {3} stays and {1} doesn't return. Only
    // RestoreKey brings back the key saved by BackupKey.
    Encrypter::SetEncryptionKey({3});
    Encrypter::PopEncryptionKey();
    EXPECT_THAT(Encrypter::GetEncryptionKey(), ElementsAre(3));
    Encrypter::RestoreKey();
    EXPECT_THAT(Encrypter::GetEncryptionKey(), ElementsAre(1));
    EXPECT_THROW(Encrypter::SetEncryptionKey({}), port::ArgumentException);
    Encrypter::SetEncryptionKey(before);

    // Each part between commas is a 32-bit number in hex, laid out with its lowest byte first:
    // 01020304 gives 4, 3, 2, 1 and ff gives FF, 0, 0, 0. Spaces and the line end don't count.
    EXPECT_THAT(Encrypter::ParseKey(u"01020304, ff\n"), ElementsAre(4, 3, 2, 1, 0xFF, 0, 0, 0));
    EXPECT_THROW(Encrypter::ParseKey(u"key"), port::FormatException);
}

TEST_F(PackedDataTest, CompressorWritesItsTreeAndCodesBitByBit) {
    // The first four bytes tell how many bits follow, here 0x15 = 21, which need three bytes.
    // "aab" takes 0x17 = 23, one bit more for each of its two further letters. Empty input gives
    // no bytes at all, not even the count.
    EXPECT_THAT(Compressor::Compress(Ascii("A")), ElementsAre(0, 0, 0, 0x15, 6, 0x19, 4));
    EXPECT_THAT(Compressor::Compress(Ascii("aab")), ElementsAre(0, 0, 0, 0x17, 0x86, 0x29, 0x46));
    EXPECT_THAT(Compressor::Compress({}), IsEmpty());
}

TEST_F(PackedDataTest, CompressorGivesBackWhatItCompressed) {
    std::minstd_rand random(1);
    // One kind of byte is the special case of a tree with a single value, and the lengths include
    // empty data and a single byte.
    for (const unsigned kinds : {1u, 2u, 3u, 17u, 256u}) {
        for (const std::size_t length : {0u, 1u, 2u, 100u, 5000u}) {
            const Bytes data = RandomBytes(random, length, kinds);
            EXPECT_EQ(Compressor::Expand(Compressor::Compress(data)), data) << kinds << " " << length;
        }
    }
    // Weights that grow like this make the deepest tree.
    Bytes data;
    // Each value from the third on occurs as often as the two before it together: 1, 2, 3, 5, 8
    // and so on to 4181, in all 10944 bytes. The exchange gives b the old a.
    for (std::size_t value = 0, a = 1, b = 1; value < 18; ++value, b = std::exchange(a, a + b))
        data.insert(data.end(), a, static_cast<std::uint8_t>(value));
    EXPECT_EQ(Compressor::Expand(Compressor::Compress(data)), data);
}

TEST_F(PackedDataTest, CompressorRefusesDamagedData) {
    EXPECT_THROW(Compressor::Expand(Bytes{0, 0}), port::ArgumentException);
    // The count promises 256 bits, but only 16 follow.
    EXPECT_THROW(Compressor::Expand(Bytes{0, 0, 1, 0, 1, 0}), port::IndexOutOfRangeException)
        << "too few bits";
    EXPECT_THROW(Compressor::Expand(Bytes{0, 0, 0, 16, 1, 0}), port::IndexOutOfRangeException) << "one leaf";
    Bytes zeros(100000);
    // Makes the count 0x80000 = 524288 bits, fewer than the 799968 that follow. The count itself
    // is therefore valid, and it is the tree that has to be refused.
    zeros[1] = 8;
    EXPECT_THROW(Compressor::Expand(zeros), port::IndexOutOfRangeException) << "a tree without an end";
    // Damaged data may still expand. The limit makes sure that the 43 letters don't grow into
    // something huge.
    ReadDamaged(Compressor::Compress(Ascii("the quick brown fox jumps over the lazy dog")),
                [](const Bytes& bytes) { EXPECT_LT(Compressor::Expand(bytes).size(), 400u); });
}

TEST(BitStreams, FillBytesFromTheLowestBit) {
    BitArrayOutputStream out;
    for (const int bit : {1, 0, 1})
        out.Write(bit);
    EXPECT_THAT(out.ToByteArray(), ElementsAre(5));
    for (int i = 0; i < 9; ++i)
        out.Write(1);
    // The first call to ToByteArray ended the byte that was begun: the nine ones start a new byte
    // and give 0xFF and 1 instead of filling up the 5.
    EXPECT_THAT(out.ToByteArray(), ElementsAre(5, 0xFF, 1));
    // Three bytes from position 1 on. The last one lies past the end and is filled with 0.
    EXPECT_THAT(out.ToByteArray(1, 3), ElementsAre(0xFF, 1, 0));

    BitArrayInputStream in({5, 0});
    EXPECT_EQ(in.Read(), 1);
    EXPECT_EQ(in.Read(), 0);
    EXPECT_EQ(in.Read(), 1);
    // Three of the 16 bits are read, so only 13 can be skipped, and that number is returned.
    // Reading at the end gives -1.
    EXPECT_EQ(in.Skip(20), 13);
    EXPECT_EQ(in.Read(), -1);
}

TEST_F(PackedDataTest, IntentUtilHandsOverWhatItPacked) {
    for (const Bytes& data : {Bytes(), Ascii("data of the player")})
        EXPECT_EQ(IntentUtil::UnpackReceivedData(IntentUtil::PackSendData(data)), data);

    const Text packed = IntentUtil::PackSendData(Ascii("data"));
    Bytes bytes = Base64::Decode(packed).value();
    // Damages one byte at a time and repairs it at the end of the round, so each position is shown
    // to be covered by the check.
    for (std::uint8_t& byte : bytes) {
        byte ^= 1;
        EXPECT_THROW(IntentUtil::UnpackReceivedData(Base64::Encode(bytes)), IllegalFileException);
        byte ^= 1;
    }
    EXPECT_THROW(IntentUtil::UnpackReceivedData(u"?"), port::FormatException);
    // This is valid Base64 but holds only three bytes, so it fails as a file and not as a text.
    EXPECT_THROW(IntentUtil::UnpackReceivedData(u"QUJD"), IllegalFileException) << "too short";
}

TEST_F(PackedDataTest, JarInflaterFindsEntriesWithoutRegardToCase) {
    const JarInflater archive(SmallArchive());
    // Names come back in lower case and in the order in which they were added.
    EXPECT_THAT(archive.GetFiles(), ElementsAre(Text(u"data.txt"), Text(u"sub/a.bin"), Text(u"empty")));
    EXPECT_EQ(archive.GetData(u"data.txt"), Ascii("text"));
    EXPECT_EQ(archive.GetData(u"SUB/A.bin"), Ascii("binary"));
    EXPECT_EQ(archive.GetData(u"empty"), Bytes());
    EXPECT_EQ(archive.GetSize(u"data.txt"), 4);
    EXPECT_FALSE(archive.Exist(u"other"));
    // A missing entry gives no value, while the empty entry above gives an empty array. The stream
    // is null and the size -1 in the same case.
    EXPECT_EQ(archive.GetData(u"other"), std::nullopt);
    EXPECT_EQ(archive.GetInputStream(u"other"), nullptr);
    EXPECT_EQ(archive.GetSize(u"other"), -1);
}

TEST_F(PackedDataTest, JarInflaterRefusesDamagedArchives) {
    EXPECT_THROW(JarInflater{std::nullopt}, port::NullReferenceException);
    Bytes archive = SmallArchive();
    EXPECT_THROW(JarInflater(Bytes(archive.begin(), archive.end() - 1)), EOFException);
    // Reads every entry as well, since damage may show only when the data is fetched and not when
    // the archive is opened.
    ReadDamaged(archive, [](const Bytes& bytes) {
        const JarInflater damaged(bytes);
        for (const Text& name : damaged.GetFiles())
            damaged.GetData(name);
    });
    // Byte 8 begins the last number before the first name, and 0xFF makes that number negative.
    // The damage above was done to copies, so the archive is still whole here.
    archive[8] = 0xFF;
    try {
        const JarInflater negative(archive);
        ADD_FAILURE();
    } catch (const Exception& error) {
        EXPECT_EQ(error.Message(), u"Jarファイルが破損しています");
    }
}

TEST_F(PackedDataTest, JarInflaterReadsNoCompressedEntries) {
    JarWriter writer;
    writer.Add(u"a", Ascii("12345"));
    Bytes archive = writer.Build();
    // The index starts after 12 bytes. The name takes 4 for its length and 1 for its letter, then
    // come 4 for the offset and 4 for the size, so the flag is byte 25.
    const std::size_t flag = 12 + 5 + 4 + 4;  // behind the name, offset and size
    archive[flag] = 1;
    EXPECT_THROW(JarInflater(archive).GetData(u"a"), Exception);
    // Clears the lowest byte of the size, turning 5 into 0 while the flag stays 1. The entry is
    // then read as plain data, and all five bytes come back although the index says 0.
    archive[flag - 1] = 0;  // the size of the index
    EXPECT_EQ(JarInflater(archive).GetData(u"a"), Ascii("12345"));
}

TEST(VersionCode, TellsTheVersionOfTheFileBeingRead) {
    VersionCode version(3);
    EXPECT_THAT(version.OpenWrite().ToByteArray(), ElementsAre(0, 0, 0, 3));
    {
        // The version of the file counts only while this stream exists, so the reference has to be
        // held. When it goes, the own version 3 is back.
        const Ref<VersionInputStream> stream = version.OpenRead(Bytes{0, 0, 0, 2, 7});
        EXPECT_EQ(version.Version(), 2);
        EXPECT_EQ(stream->Read(), 7);
    }
    EXPECT_EQ(version.Version(), 3);
    // A file newer than the program's version is refused. Neither failed opening changes the
    // version, as the last line shows.
    EXPECT_THROW(version.OpenRead(Bytes{0, 0, 0, 4}), Exception);
    EXPECT_THROW(version.OpenRead(Bytes{0, 0}), EOFException);
    EXPECT_EQ(version.Version(), 3);
}

// Builds packaged content in a temporary folder. Files go below its Data folder, but the folder
// above is the one to open. The tests write their files first and call Open afterwards.
class PackagedFilesTest : public testing::Test {
  protected:
    void Package(const std::string& name, const Bytes& content) {
        host::files::Write((folder_.Path() / "Data" / name).string(), content);
    }
    void Open() { host::assets::Open(folder_.Path().string()); }

    support::TempFolder folder_;
};

TEST_F(PackagedFilesTest, UnscramblesArchivesOfTheTopFolder) {
    Bytes scrambled = Ascii("secret");
    // Encode changes the bytes in place, so from here on the variable holds the scrambled form.
    Encrypter::Encode(scrambled);
    for (const char* name : {"x.dat", "dir/x.dat", "x.bin"})
        Package(name, scrambled);
    Open();
    // With security on, only a .dat file directly in the top folder is unscrambled. The one in a
    // subfolder and the .bin file come back as stored.
    AssetReader::SetSecurity(true);
    EXPECT_EQ(AssetReader::GetData(u"x.dat"), Ascii("secret"));
    EXPECT_EQ(AssetReader::GetData(u"dir/x.dat"), scrambled);
    EXPECT_EQ(AssetReader::GetData(u"x.bin"), scrambled);
    AssetReader::SetSecurity(false);
    EXPECT_EQ(AssetReader::GetData(u"x.dat"), scrambled);
    EXPECT_EQ(AssetReader::GetData(u"y.dat"), std::nullopt);
    EXPECT_TRUE(AssetReader::Exist(u"x.png")) << "the extension doesn't count";
}

TEST_F(PackagedFilesTest, TakesTheVariantForTheScreen) {
    Package("map/a.txt", Ascii("any"));
    Package("map/drawable-ldpi/a.txt", Ascii("low"));
    Open();
    EXPECT_EQ(AssetReader::GetData(u"map/a.txt"), Ascii("low"));
    // The candidates run from the most specific, with screen and language, down to the plain path,
    // which is found only if no variant exists.
    const std::vector<Text> variants = AssetReader::GetAccessFilesList(u"map/a.txt");
    EXPECT_THAT(variants, SizeIs(10));
    EXPECT_EQ(variants.front(), Concat(u"map/drawable-xhdpi/", u"Japanese.lproj", u"/a.txt"));
    EXPECT_EQ(variants.back(), u"map/a.txt");
}

TEST_F(PackagedFilesTest, WinOverTheArchiveOfTheirFolder) {
    JarWriter writer;
    writer.Add(u"x.txt", Ascii("archive"));
    writer.Add(u"y.txt", Ascii("archive"));
    Package("snd.dat", writer.Build());
    Package("snd/x.txt", Ascii("file"));
    Package("snd/Japanese.lproj/z.txt", Ascii("words"));
    Open();
    // A folder name joins the archive snd.dat with the loose files in snd. A loose file wins, the
    // extension is ignored, and names missing from the folder come from the archive.
    const JarInflater folder(u"snd");
    EXPECT_EQ(folder.GetDirectory(), u"snd/");
    EXPECT_EQ(folder.GetData(u"x.ini"), Ascii("file"));
    EXPECT_EQ(folder.GetData(u"y.txt"), Ascii("archive"));
    EXPECT_EQ(folder.GetData(u"z.txt"), Ascii("words")) << "there only for a language";
    EXPECT_EQ(folder.GetSize(u"z.txt"), 5);
}

TEST_F(PackagedFilesTest, TranslateSavedTexts) {
    // Each line holds a text, a tab and its translation, with line ends and tabs escaped. A number
    // such as 12 stays as it is despite its entry, and a line without a tab translates nothing.
    Package("translate_table.txt", Ascii("shop\tstore\na\\nb\tc\\td\n12\tx\nalone\n"));
    Open();
    const std::pair<Text, Text> cases[] = {{u"shop", u"store"},  {u"a\r\nb", u"c\td"},
                                           {u"12", u"12"},       {u"other\n", u"other\n"},
                                           {u"alone", u"alone"}, {nullptr, nullptr}};
    OutputStream out;
    for (const auto& [text, translation] : cases)
        StreamUtil::WriteString(out, text);
    // Set only after the texts were written, so they are stored untranslated and the table is
    // applied on reading. The text with \r\n still finds the entry written with \n alone.
    const port::Temporarily on(Config::SAVEDATA_LOCALIZE, true);
    InputStream in(out.View());
    for (const auto& [text, translation] : cases)
        EXPECT_EQ(StreamUtil::ReadString(in), translation);

    // Turns translation off although the setting is still on. It is a static switch, so it has to
    // be turned on again below.
    StreamUtil::TranslateEnable = false;
    InputStream again(out.View());
    EXPECT_EQ(StreamUtil::ReadString(again), u"shop");
    StreamUtil::TranslateEnable = true;

    // The editor collects what the table knows neither as a text nor as a translation.
    host::files::OpenDataFolder("data");
    const port::Temporarily editor(Config::ENGINE_EDITOR, true);
    // Only the first is new: "store" is already a translation, 34 is a number, and the last
    // differs from the first only in its line end.
    for (const Text& text : {Text(u"new\n"), Text(u"store"), Text(u"34"), Text(u"new\r\n")})
        StreamUtil::WriteString(out, text);
    // The new text is entered as its own translation. The line without a tab isn't written again.
    EXPECT_EQ(host::files::Read("data/Resources/Data/translate_table.txt"),
              Ascii("shop\tstore\na\\nb\tc\\td\n12\tx\nnew\\n\tnew\\n"));
}

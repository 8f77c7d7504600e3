/*
 * Checks the stored form of values: each type is written through an OutputStream, compared with
 * bytes given in hex, and read back through an InputStream. A table holds one sample per row with
 * closures for both directions, so one loop covers all rows. The other tests feed in cut or
 * impossible data and try the special forms of StreamUtil, such as bare fields, version stamps and
 * deferred actions. The deferred actions are kept between calls, so the test for them starts by
 * clearing the list.
 */
#include "base/io/StreamUtil.h"
#include "base/port/strings/Encoding.h"
#include "base/types/Circle.h"
#include "base/types/FixedFloat.h"
#include "base/types/Location.h"
#include "base/types/Masked.h"
#include "base/types/Rect.h"
#include "base/types/Size.h"
#include "base/types/XString.h"

#include <gmock/gmock.h>

using namespace tarvex;
using testing::ElementsAreArray;

namespace {

/// "00 00 27 10"
Bytes Hex(std::string_view digits) {
    Bytes bytes;
    // Steps over two digits and a separator, so "00 00 27 10" is read at 0, 3, 6 and 9 and gives
    // four bytes. The last pair needs no space after it, and empty text gives no bytes.
    for (std::size_t i = 0; i + 1 < digits.size(); i += 3)
        bytes.push_back(static_cast<std::uint8_t>(std::stoi(std::string(digits.substr(i, 2)), nullptr, 16)));
    return bytes;
}

// Writes nothing but its name. The 01 or 00 in front of a stored object therefore comes from the
// code that handles the reference, not from here.
struct Shop : ISerializable {
    Text name;
    void Serialize(OutputStream& stream) const override { StreamUtil::WriteString(stream, name); }
    void Deserialize(InputStream& stream) override { name = StreamUtil::ReadString(stream); }
};
Ref<Shop> NewShop(const Text& name) {
    const Ref<Shop> shop = Make<Shop>();
    shop->name = name;
    return shop;
}

// The gap makes the value of Green, 3, differ from its position, 1, so the table shows which of
// them is stored.
enum class Colour { Red, Green = 3 };

template <class T>
bool Same(const T& a, const T& b) {
    return a == b;
}
// Reading creates another object, so two shops count as the same when their names match. If either
// is null the references themselves are compared, and null matches only null.
bool Same(const Ref<Shop>& a, const Ref<Shop>& b) {
    return a && b ? a->name == b->name : a == b;
}

/// A value of any type and its bytes.
struct Form {
    std::string name;
    Bytes bytes;
    std::function<Bytes()> write;
    std::function<bool()> reads;  // the value back, and no byte more
};

// The closures keep their own copies of the value and the bytes, because they run long after the
// arguments are gone. Coder comes from the caller and decides which of the two list forms is
// tested.
template <class T, class Coder>
Form FormOf(std::string name, T value, std::string_view hex) {
    const Bytes bytes = Hex(hex);
    return {name, bytes,
            [value] {
                OutputStream stream;
                Coder::Write(stream, value);
                return stream.ToByteArray();
            },
            [value, bytes] {
                InputStream stream{ByteView(bytes)};
                // An equal value isn't enough: bytes left over would shift whatever is read next
                // from the same stream.
                return Same(Coder::Read(stream), value) && stream.Available() == 0;
            }};
}
template <class T>
Form Stored(std::string name, T value, std::string_view hex) {
    return FormOf<T, Codec<T>>(std::move(name), std::move(value), hex);
}
// A list in a field has a byte for its presence before the count, while a list by itself marks
// absence with a count of -1. So {5} is 01, 1, 5 through Stored but 1, 5 through Listed.
template <class T>
Form Listed(std::string name, T list, std::string_view hex) {
    return FormOf<T, ArrayCodec<T>>(std::move(name), std::move(list), hex);
}

using Ints = std::vector<int>;
using OptionalInts = std::optional<Ints>;

// Numbers are stored with the highest byte first. The length of a text counts UTF-8 bytes, not
// characters: the single Japanese character takes three, so its length is 3. A length of -1 means
// null, which stays distinct from the empty text with length 0. FixedFloat(1, 50) is stored as 150
// hundredths, 0x96, in eight bytes.
const Form kForms[] = {
    Stored<int>("int", -1, "FF FF FF FF"),
    Stored<std::int64_t>("long", 1, "00 00 00 00 00 00 00 01"),
    Stored<std::int16_t>("short", -2, "FF FE"),
    Stored<std::uint16_t>("unsigned short", 0xFFFE, "FF FE"),
    Stored<std::int8_t>("signed byte", -1, "FF"),
    Stored<std::uint8_t>("byte", 200, "C8"),
    Stored<bool>("true", true, "01"),
    Stored<float>("float", 1.0f, "3F 80 00 00"),
    Stored<double>("double", 1.0, "3F F0 00 00 00 00 00 00"),
    Stored<Text>("text", u"abc", "00 00 00 03 61 62 63"),
    Stored<Text>("Japanese text", u"店", "00 00 00 03 E5 BA 97"),
    Stored<Text>("empty text", u"", "00 00 00 00"),
    Stored<Text>("null text", nullptr, "FF FF FF FF"),
    Stored<FixedFloat>("hundredths", FixedFloat(1, 50), "00 00 00 00 00 00 00 96"),
    Stored<Colour>("enumeration", Colour::Green, "00 00 00 03"),
    Stored<XInt>("masked number", XInt(7), "00 00 00 07"),
    Stored<XString>("masked text", XString(u"a"), "00 00 00 01 61"),
    Stored<XString>("null masked text", XString(), "FF FF FF FF"),
    Stored<Point>("point", {1, 2, 3}, "01 00 00 00 01 00 00 00 02 00 00 00 03"),
    Stored<Point>("empty point", Point::Null, "00"),
    Stored<Ref<Shop>>("object", NewShop(u"a"), "01 00 00 00 01 61"),
    Stored<Ref<Shop>>("null object", nullptr, "00"),
    Stored<Ints>("list in a field", {5}, "01 00 00 00 01 00 00 00 05"),
    Stored<OptionalInts>("absent list in a field", std::nullopt, "00"),
    Listed<Ints>("ints", {5, 6}, "00 00 00 02 00 00 00 05 00 00 00 06"),
    Listed<OptionalInts>("absent list", std::nullopt, "FF FF FF FF"),
    Listed<std::vector<Text>>("texts", {u"a", nullptr}, "00 00 00 02 00 00 00 01 61 FF FF FF FF"),
    Listed<std::vector<OptionalInts>>("lists", {Ints{1}, std::nullopt},
                                      "00 00 00 02 00 00 00 01 00 00 00 01 FF FF FF FF"),
    Listed<std::vector<Size>>("values", {Size(1, 2)}, "00 00 00 01 01 00 00 00 01 00 00 00 02"),
};

void Read(std::string_view hex, const std::function<void(InputStream&)>& reader) {
    const Bytes bytes = Hex(hex);
    InputStream stream{ByteView(bytes)};
    reader(stream);
}

}  // namespace

TEST(Codec, StoresEveryTypeInItsFormAndReadsItBack) {
    for (const Form& form : kForms) {
        // The reading closure uses the bytes of the table, not those just written, so a mistake
        // made alike in writing and reading still shows.
        EXPECT_THAT(form.write(), ElementsAreArray(form.bytes)) << form.name;
        EXPECT_TRUE(form.reads()) << form.name;
    }
}

TEST(Codec, EndsInAnErrorWhereverTheDataEnds) {
    // Must read in the same order as the writes below, since the reader has to know which type
    // comes next.
    const auto readAll = [](InputStream& stream) {
        StreamUtil::ReadString(stream);
        StreamUtil::ReadObject<std::vector<std::vector<Text>>>(stream);
        StreamUtil::ReadObject<Ref<Shop>>(stream);
        StreamUtil::ReadLong(stream);
    };
    OutputStream out;
    StreamUtil::WriteString(out, u"name");
    StreamUtil::WriteObject(out, std::vector<std::vector<Text>>{{u"a", u"b"}, {}});
    StreamUtil::WriteObject(out, NewShop(u"shop"));
    StreamUtil::WriteLong(out, 1);
    const Bytes whole = out.ToByteArray();

    InputStream complete{ByteView(whole)};
    EXPECT_NO_THROW(readAll(complete));
    // Tries every proper beginning, from no bytes to one byte short, so cuts fall inside counts,
    // inside texts and between values.
    for (std::size_t length = 0; length < whole.size(); ++length) {
        InputStream cut{ByteView(whole).first(length)};
        EXPECT_THROW(readAll(cut), EOFException) << length;
    }
}

TEST(Codec, RefusesLengthsThatTheDataCannotHold) {
    const auto text = [](InputStream& stream) { StreamUtil::ReadString(stream); };
    const auto ints = [](InputStream& stream) { StreamUtil::ReadArray<int>(stream); };
    const auto lists = [](InputStream& stream) { StreamUtil::ReadArray<Ints>(stream); };
    EXPECT_THROW(Read("7F FF FF FF 61", text), EOFException);
    // A negative length other than -1 is an overflow, not a null text. A huge positive one, as in
    // the line before, ends as missing data instead.
    EXPECT_THROW(Read("80 00 00 00 61", text), port::OverflowException);
    EXPECT_THROW(Read("7F FF FF FF 00 00 00 01", ints), EOFException);
    EXPECT_THROW(Read("FF FF FF FE", ints), port::OverflowException);
    // The bytes after the count hold one empty list, so even a readable first element doesn't make
    // up for a count of 2147483647.
    EXPECT_THROW(Read("7F FF FF FF 00 00 00 00", lists), EOFException);
    try {
        Read("00 01", [](InputStream& stream) { StreamUtil::ReadInt(stream); });
        ADD_FAILURE();
    } catch (const EOFException& error) {
        // ReadInt asks for four bytes and finds two. The message is compared too, which is why
        // this case uses try instead of EXPECT_THROW.
        EXPECT_EQ(error.Message(), u"request[4] read[2]");
    }
}

TEST(Codec, IsMissingForTypesWithoutAStoredForm) {
    // This is the lookup in StreamUtil, not the helper above. A type without a stored form
    // compiles and gives a null writer, so callers have to test the pointer before they use it.
    EXPECT_EQ(StreamUtil::FormOf<char16_t>().write, nullptr);
    EXPECT_EQ(StreamUtil::FormOf<XFloat>().write, nullptr);
    OutputStream out;
    const int seven = 7;
    StreamUtil::FormOf<int>().write(out, &seven);
    EXPECT_THAT(out.ToByteArray(), ElementsAreArray(Hex("00 00 00 07")));
}

TEST(StreamUtil, WritesValueTypesAsTheirBareFields) {
    OutputStream out;
    StreamUtil::WriteValue<Cylinder>(out, Cylinder(1, 2, 3, 4, 5));
    StreamUtil::WriteValue<Point>(out, Point::Null);
    // A bare value has no byte for its presence: five ints for the cylinder and three zeros for
    // the point, 32 bytes in all.
    EXPECT_THAT(out.ToByteArray(), ElementsAreArray(Hex("00 00 00 01 00 00 00 02 00 00 00 03 00 00 00 04 "
                                                        "00 00 00 05 00 00 00 00 00 00 00 00 00 00 00 00")));
    InputStream in(out.View());
    EXPECT_EQ(StreamUtil::ReadValue<Cylinder>(in), Cylinder(1, 2, 3, 4, 5));
    // The three zeros come back as a real point at the origin. Whether a point was empty is lost
    // in this form, unlike in the table, where the empty point is a single 00.
    EXPECT_FALSE(StreamUtil::ReadValue<Point>(in).IsEmpty());
}

TEST(StreamUtil, WritesAnEnumerationByName) {
    enum class Size { Small, Large = 5 };
    enum class Nothing {};
    // The length is the highest value plus one, 5 + 1, not the number of names. The local Size
    // hides the library's type of that name.
    EXPECT_EQ(EnumArray::GetLength<Size>(), 6);
    EXPECT_EQ(EnumArray::GetLength<Nothing>(), 0);
    OutputStream stream;
    // Only 5 has a name. The 3 in the gap and the 1000 beyond the last value are written as their
    // digits.
    for (const int value : {5, 3, 1000})
        StreamUtil::WriteEnum(stream, static_cast<Size>(value));
    InputStream written(stream.View());
    for (const char16_t* name : {u"Large", u"3", u"1000"})
        EXPECT_EQ(StreamUtil::ReadString(written), Text(std::u16string_view(name)));
}

TEST(StreamUtil, ReadsForeignForms) {
    // The first four bytes are 10000, which this old form counts in ten-thousandths, giving 1.0.
    // The next four have the lowest byte first, and the last byte is 2, which is not true.
    Read("00 00 27 10 01 00 00 00 02", [](InputStream& stream) {
        EXPECT_EQ(StreamUtil::ReadFloat_iOS_OLD(stream), 1.0f);
        EXPECT_EQ(StreamUtil::ReadIntLE(stream), 1);
        EXPECT_FALSE(StreamUtil::ReadBoolean(stream)) << "only 1 is true";
    });
}

TEST(StreamUtil, CountsOfOtherWidthsHaveLimits) {
    OutputStream out;
    // The last argument is the width of the count in bytes. With one byte 126 elements still fit,
    // and 127 are refused below.
    StreamUtil::WriteArray(out, std::vector<std::uint8_t>(126), 1);
    EXPECT_EQ(out.View()[0], 126);
    out.Reset();
    StreamUtil::WriteArray(out, std::vector<std::optional<Ints>>(1), 1);
    // The width also applies to the lists inside: 01 is the outer count and FF, -1 in one byte,
    // marks the absent inner list.
    EXPECT_EQ(out.ToByteArray(), Hex("01 FF"));
    out.Reset();
    EXPECT_THROW(StreamUtil::WriteArray(out, std::vector<std::uint8_t>(127), 1), port::ArgumentException);
    // The count is checked before anything is written, so a refused list leaves no partial data in
    // the stream.
    EXPECT_EQ(out.Size(), 0);
}

TEST(StreamUtil, FillsAListOfFixedLengthAsFarAsBothReach) {
    // Three numbers are stored. A target of five keeps its last two values, and a target of two
    // takes only the first two. In neither case does its length change.
    const std::pair<Ints, Ints> cases[] = {{{9, 9, 9, 9, 9}, {1, 2, 3, 9, 9}}, {{9, 9}, {1, 2}}};
    for (const auto& [target, expected] : cases) {
        Read("00 00 00 03 00 00 00 01 00 00 00 02 00 00 00 03",
             [&, filled = target, &expected = expected](InputStream& stream) mutable {
                 EXPECT_TRUE(StreamUtil::ReadArray<int>(stream, filled));
                 EXPECT_EQ(filled, expected);
                 // The third number is consumed even when the target has no room for it, so the
                 // stream stands at the end of the list.
                 EXPECT_EQ(stream.Available(), 0);
             });
    }
}

TEST(StreamUtil, TellsTheVersionOfTheRecordBeingRead) {
    Read("56 45 52 00 00 00 02 56 45 52 00 00 00 05", [](InputStream& stream) {
        {
            // The returned object has to be kept in a variable: its end sets the version of the
            // stream back to the one before, from 5 to 2 and then to 0.
            const auto outer = StreamUtil::ReadVersion(stream);
            {
                const auto inner = StreamUtil::ReadVersion(stream);
                EXPECT_EQ(stream.Version(), 5);
            }
            EXPECT_EQ(stream.Version(), 2);
        }
        EXPECT_EQ(stream.Version(), 0);
    });
    // Not taken as stamps: a version of 1001, a version of -1, a stamp one byte short, and data
    // without the three leading bytes. The stream must then stand where it was, so the bytes can
    // be read as ordinary data.
    for (const std::string_view unstamped :
         {"56 45 52 00 00 03 E9", "56 45 52 FF FF FF FF", "56 45 52 00 00 00", "00 00 00 01 00 00 00"}) {
        Read(unstamped, [&](InputStream& stream) {
            const int length = stream.Available();
            const auto version = StreamUtil::ReadVersion(stream);
            EXPECT_EQ(stream.Version(), 0) << unstamped;
            EXPECT_EQ(stream.Available(), length) << unstamped;
        });
    }
}

TEST(StreamUtil, RunsActionsAfterTheLoadInOrder) {
    std::string log;
    const auto add = [&](const char* name) {
        StreamUtil::AddFinalDeserialize([&log, name] { log += name; });
    };
    // The list is shared by the whole program, so actions left by other code would otherwise end
    // up in this log.
    StreamUtil::ClearFinalDeserialize();
    // C is added while A runs. It goes behind B and still runs in the same call, hence ABC.
    StreamUtil::AddFinalDeserialize([&] {
        log += "A";
        add("C");
    });
    add("B");
    // Starts a list of its own, which the pop runs at once while A and B keep waiting.
    StreamUtil::PushFinalDeserialize();
    add("X");
    StreamUtil::PopFinalDeserialize();
    EXPECT_EQ(log, "X");
    StreamUtil::ExecuteFinalDeserialize();
    EXPECT_EQ(log, "XABC");
    StreamUtil::ExecuteFinalDeserialize();
    EXPECT_EQ(log, "XABC");
}
TEST(StreamUtil, AFlagMeansALengthBeforeTheBytes) {
    OutputStream out;
    StreamUtil::Write(out, Bytes{7, 8}, true);
    StreamUtil::Write(out, std::optional<Bytes>(), true);
    StreamUtil::WriteObject(out, SecureString());
    StreamUtil::Write(out, Bytes{9, 10}, false);
    // Two bytes with their count, -1 for the absent array, a count of 0 for the empty
    // SecureString, and then 09 0A bare.
    EXPECT_EQ(out.ToByteArray(), Hex("00 00 00 02 07 08 FF FF FF FF 00 00 00 00 09 0A"));

    InputStream in(out.View());
    EXPECT_EQ(StreamUtil::Read(in, true), (Bytes{7, 8}));
    EXPECT_EQ(StreamUtil::Read(in, true), std::nullopt);
    EXPECT_EQ(StreamUtil::ReadObject<SecureString>(in), u"");
    // The 1 is a number of bytes here, not a flag. With false, the next line takes whatever
    // remains, so it has to come last.
    EXPECT_EQ(StreamUtil::Read(in, 1), Bytes{9});
    EXPECT_EQ(StreamUtil::Read(in, false), Bytes{10});

    EXPECT_EQ(Base64::Encode(u"店"), u"5bqX");
    EXPECT_EQ(Base64::Decode(Bytes{'5', 'b', 'q', 'X'}), Hex("E5 BA 97"));
}

TEST(StreamUtil, MarksRowsOfIntsTheOtherWayRound) {
    OutputStream out;
    // Here 01 means absent and 00 present, the reverse of the byte before other optional values.
    StreamUtil::WriteDoubleIntArray(out, std::nullopt);
    StreamUtil::WriteDoubleIntArray(out, std::vector<std::vector<int>>{{5}});
    EXPECT_THAT(out.View(), ElementsAreArray(Hex("01 00 00 00 00 01 00 00 00 01 00 00 00 05")));
    EXPECT_EQ(SecureChar(u'\xFFFF').ToString(), u"65535");
    static_assert(!Storable<SecureChar>);
}

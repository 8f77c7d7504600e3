/*
 * Pins down the text helpers with tables of inputs and wanted results: decoding of Shift_JIS and
 * UTF-8, splitting and filling of texts, number parsing, URL and Base64 coding, MD5, and bytes in
 * both orders. The tests share only BytesOf, which turns a literal into raw bytes. Much of what
 * they fix is how bad input ends: some functions throw, Base64 gives nullopt, and the decoders may
 * put a substitute character in its place.
 */
#include "base/port/Extensions.h"
#include "base/port/strings/EncodeUtil.h"
#include "base/port/strings/Encoding.h"
#include "base/port/strings/JCharacter.h"
#include "base/port/strings/JNumber.h"
#include "base/port/strings/JString.h"
#include "base/port/strings/Localisation.h"
#include "base/port/strings/StringUtil.h"

#include <gmock/gmock.h>

using namespace tarvex;
using testing::ElementsAre;

namespace {

using Texts = std::vector<Text>;

Bytes BytesOf(std::string_view chars) {
    return Bytes(chars.begin(), chars.end());
}

TEST(JString, DecodesShiftJisOneCharacterForEachCode) {
    const struct {
        std::string_view bytes;
        Text text;
    } cases[] = {
        {"\x82\xA0", u"あ"},
        {"A\x5C\x7E", u"A\\~"},
        {"\xB1\xDF", u"ｱﾟ"},
        {"\x81\x5F\x81\x60\x81\x7C\x81\xCA\x87\x40", u"＼～－￢①"},
        {"\x98\x72\x98\x9F\xEA\xA4", u"腕弌熙"},
        {"\x80", Text(std::u16string_view(u"\0", 1))},
        {"\x81\x7F!", Text(std::u16string_view(u"\0!", 2))},
        // Codes of the extension area exist, but their first bytes lead nothing.
        {"\xED\x40", Text(std::u16string_view(u"\0@", 2))},
    };
    // A code without a character becomes one U+0000 and decoding goes on: 81 7F is taken as a
    // pair, so the "!" after it survives, while ED counts alone and its 40 is read again as "@".
    // 5C and 7E stay backslash and tilde.
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(JString::New(BytesOf(bytes), u"shift_jis"), text) << text.ToUtf8();
    }
    // The text ends after a first byte that needs a second one, which is an error and not an
    // unknown character.
    EXPECT_THROW(JString::GetSJIS(BytesOf("a\x81")), port::ArgumentOutOfRangeException);
    // The table lookup knows the extension area that the decoder above passes over, and gives 0
    // for a code without a character.
    EXPECT_EQ(JString::GetUnicode(0xED40), u'纊');
    EXPECT_EQ(JString::GetUnicode(0xFC4B), u'黑');
    EXPECT_EQ(JString::GetUnicode(0xFC4C), 0);
    EXPECT_THROW(JString::New({}, u"EBCDIC"), port::ArgumentException);
}

TEST(StringUtil, FindsTheEncoding) {
    const struct {
        std::string_view bytes;
        Text text;
    } cases[] = {
        {"", u""},
        {"\xEF\xBB\xBF", u""},
        {"\xEF\xBB\xBF"
         "A",
         u"A"},
        {"あ", u"あ"},
        {"cut \xEF\xBF\xBD off", u"cut \uFFFD off"},
        {"\x82\xA0", u"あ"},
        {"\xE3\x81", u"縺"},
    };
    // Bytes that form valid UTF-8 are taken as such, even with a real U+FFFD in them, and a
    // leading byte order mark is dropped. E3 81 is a UTF-8 sequence cut short, so it is read as
    // Shift_JIS and gives one kanji.
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(StringUtil::GetString(BytesOf(bytes)), text) << bytes;
    }
    // 82 alone is neither valid UTF-8 nor a whole Shift_JIS code, so it ends as U+FFFD instead of
    // an exception.
    EXPECT_EQ(StringUtil::GetString(BytesOf("a\x82")), u"a\uFFFD");
}

TEST(StringUtil, FillsPlaceholdersWithTranslatedArguments) {
    const port::Temporarily translate(GetLocalisation().TranslateText,
                                      [](const Text& text) { return text == u"茶" ? Text(u"tea") : text; });
    // The arguments are parted by tabs and translated one by one. <2> has no argument and stays as
    // it is.
    EXPECT_EQ(StringUtil::Replace(u"<0> x<1> <2>", u"茶\t3"), u"tea x3 <2>");
    // A placeholder inside an argument is filled too: <0> becomes "a <1>", and then both <1>
    // become b.
    EXPECT_EQ(StringUtil::Replace(u"<0> <1>", u"a <1>\tb"), u"a b b");
    EXPECT_EQ(StringUtil::Replace(u"[<0>][<1>]", u"\tb"), u"[][b]");
    // さん is dropped after an argument that ends in 先生, but kept after a plain name.
    EXPECT_EQ(StringUtil::Replace(u"<0>さんと<1>さん", u"塾の先生\tひなた"), u"塾の先生とひなたさん");
    EXPECT_EQ(StringUtil::Replace(u"<0>", nullptr), u"<0>");
    EXPECT_EQ(StringUtil::Replace(nullptr, u"a"), nullptr);
}

TEST(StringUtil, Splits) {
    const StringUtil::SplitOptions escaped{.escape = true};
    // Pieces are trimmed first, so the blank between the commas counts as empty. It is kept here
    // and left out when the third argument is true.
    EXPECT_EQ(StringUtil::Split(u" a , ,b", u","), (Texts{u"a", u"", u"b"}));
    EXPECT_EQ(StringUtil::Split(u" a , ,b", u",", true), (Texts{u"a", u"b"}));
    EXPECT_EQ(StringUtil::Split(u"a,", u","), (Texts{u"a", u""}));
    // An empty text has no pieces at all, whereas a comma at the end still opens an empty last
    // piece.
    EXPECT_EQ(StringUtil::Split(u"", u","), (Texts{}));
    EXPECT_EQ(StringUtil::Split(u"a\\,b,c", u",", escaped), (Texts{u"a,b", u"c"}));
    // The text is a\\,b\,c\, once C++ has read it. The double backslash stands for one, so the
    // comma after it splits, and the other two commas belong to the second piece.
    EXPECT_EQ(StringUtil::Split(u"a\\\\,b\\,c\\,", u",", escaped), (Texts{u"a\\", u"b,c,"}));
    EXPECT_THAT(StringUtil::SplitIntegers(u"1, -2,,3", u","), ElementsAre(1, -2, 3));
    EXPECT_THROW(StringUtil::SplitIntegers(u"1,x", u","), port::FormatException);
    // Lines end at \n alone, so a \r stays in the text. Blank lines and leading blanks are kept,
    // unlike in Split.
    EXPECT_EQ(StringUtil::LoadStringArray(BytesOf("\xEF\xBB\xBF"
                                                  "a\r\n\n b")),
              (Texts{u"a\r", u"", u" b"}));
}

TEST(StringUtil, FormsTexts) {
    // An unknown escape such as \q vanishes with its letter, and so does a lone backslash at the
    // end.
    EXPECT_EQ(StringUtil::Escape(u"a\\tb\\n\\\\\\q\\"), u"a\tb\n\\");
    // A null at the front adds no comma, but one in the middle leaves an empty place.
    EXPECT_EQ(StringUtil::Join(u",", {nullptr, u"1", nullptr, u"x"}), u"1,,x");
    EXPECT_EQ(StringUtil::Format(7, 3, u'0'), u"007");
    EXPECT_EQ(StringUtil::Format(12, 5, u' ', true), u"12   ");
    // The width is no count of characters here: 8 gives two fill characters and 茶, three in all.
    EXPECT_EQ(StringUtil::FormatString(u"茶", 8, u'　'), u"　　茶");
    EXPECT_EQ(StringUtil::ToWideString(u"A ~茶"), u"Ａ ～茶");
}

TEST(Parse, TakesWholeNumbers) {
    const struct {
        Text text;
        int radix, value;
    } cases[] = {
        {u" 42 ", 10, 42},
        {u"+7", 8, 7},
        {u"-2147483648", 10, INT32_MIN},
        {u"0000000000000000000000012", 10, 12},
        {u"FFFFFFFF", 16, -1},
        {u"7fffffff", 16, INT32_MAX},
    };
    // Hexadecimal digits may fill the whole bit pattern, so FFFFFFFF is -1, while decimals must
    // lie in the signed range. Leading zeros do not count towards an overflow.
    for (const auto& [text, radix, value] : cases) {
        EXPECT_EQ(JInteger::ParseInt(text, radix), value) << text.ToUtf8();
    }
    // The last text is both too long and malformed. The wrong character decides, so it is a format
    // error and not an overflow.
    for (const Text& text : {Text(u""), Text(u"4 2"), Text(u"--1"), Text(u"1.0"), Text(u"99999999999x")}) {
        EXPECT_THROW(JInteger::ParseInt(text), port::FormatException) << text.ToUtf8();
    }
    EXPECT_THROW(JInteger::ParseInt(u"0x10", 16), port::FormatException);
    EXPECT_THROW(JInteger::ParseInt(u"2147483648"), port::OverflowException);
    // Nine hexadecimal digits with a leading 1 need 33 bits.
    EXPECT_THROW(JInteger::ParseInt(u"100000000", 16), port::OverflowException);
    EXPECT_THROW(JLong::ParseLong(u"9223372036854775808"), port::OverflowException);
    EXPECT_EQ(JLong::ParseLong(u"-9223372036854775808"), INT64_MIN);
    EXPECT_EQ(Parse<std::int8_t>(u"ff", 16), -1);
    EXPECT_THROW(Parse<std::int8_t>(u"128"), port::OverflowException);
    EXPECT_THROW(JInteger::ParseInt(nullptr), port::ArgumentException);
    EXPECT_EQ(JInteger::ToHexString(-255), u"ffffff01");
}

TEST(Parse, TakesFractions) {
    // Commas between the digits are skipped: -1234.5 times 100 is -123450.
    EXPECT_EQ(Parse<double>(u" -1,234.5e2 "), -123450);
    EXPECT_EQ(JFloat::ParseFloat(u"+.5"), 0.5f);
    // What is too small for the type becomes 0, but what is too large throws, as 1e39 does for a
    // float that ends near 3.4e38.
    EXPECT_EQ(Parse<double>(u"1e-999"), 0);
    EXPECT_EQ(JFloat::ParseFloat(Text(u"0." + std::u16string(60, u'0') + u"1")), 0);
    EXPECT_THROW(JFloat::ParseFloat(Text(std::u16string(60, u'9'))), port::OverflowException);
    for (const Text& text :
         {Text(u""), Text(u"."), Text(u"nan"), Text(u"+-1"), Text(u"1.2.3"), Text(u"0x1")}) {
        EXPECT_THROW(Parse<double>(text), port::FormatException) << text.ToUtf8();
    }
    EXPECT_THROW(JFloat::ParseFloat(u"1e39"), port::OverflowException);
}

TEST(Extensions, CutsDecimals) {
    EXPECT_EQ(Extensions::ToString(3.5, 3, 2), u"  3.50");
    // Further decimals are cut and not rounded. The second argument is the least width of the
    // whole part, filled with blanks, so 3.5 with width 3 gives two blanks before the 3.
    EXPECT_EQ(Extensions::ToString(12.345, 1, 2), u"12.34");
    EXPECT_EQ(Extensions::ToString(7.9, 2, 0), u" 7");
    EXPECT_EQ(Extensions::ToString(0.999, 1, 2), u"0.99");
    EXPECT_EQ(Extensions::ToString(-3.5, 1, 2), u"-3.50");
    // The whole part is 0 here, so the sign cannot come from it and must be kept separately.
    EXPECT_EQ(Extensions::ToString(-0.5, 1, 1), u"-0.5");
}

TEST(Url, CodesQueries) {
    // Letters and digits are coded too; of the characters tried here only * - . _ stay as they
    // are, and a blank becomes +.
    EXPECT_EQ(URLEncoder::Encode(u"a b*c~"), u"%61+%62*%63%7E");
    EXPECT_EQ(URLEncoder::Encode(u"-._1"), u"-._%31");
    EXPECT_EQ(URLDecoder::Decode(u"a+b%41%e3%81%82"), u"a bAあ");
    // A blank may stand for one of the two hexadecimal digits: "9 " and " 9" both give 9, the tab.
    EXPECT_EQ(URLDecoder::Decode(u"%9 a% 9"), u"\ta\t");
    for (const Text& text : {Text(u"茶&=%+\n"), Text(u"😀")}) {
        EXPECT_EQ(URLDecoder::Decode(URLEncoder::Encode(text)), text);
    }
    for (const Text& text : {Text(u"%4"), Text(u"a%"), Text(u"%4g")}) {
        EXPECT_THROW(URLDecoder::Decode(text), port::FormatException);
    }
}

TEST(Base64, CodesBytes) {
    const std::pair<std::string_view, Text> cases[] = {
        {"", u""}, {"p", u"cA=="}, {"pi", u"cGk="}, {"pid", u"cGlk"}, {"\xFB\xFF\xFE?", u"+//+Pw=="}};
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(Base64::Encode(BytesOf(bytes)), text);
        EXPECT_EQ(Base64::Decode(text), BytesOf(bytes));
    }
    EXPECT_EQ(Base64::Decode(u" cG\nlk "), BytesOf("pid"));
    // In turn: a group cut short, too much padding, a letter after the padding, a character
    // outside the alphabet, and padding after a complete group.
    for (const Text& text : {Text(u"cGl"), Text(u"c==="), Text(u"cA=a"), Text(u"c*lk"), Text(u"cGlk=")}) {
        EXPECT_EQ(Base64::Decode(text), std::nullopt) << text.ToUtf8();
    }
}

TEST(MD5, GivesTheKnownDigests) {
    // 56 bytes leave no room for the length in the first block of 64, so the padding needs a
    // second one. The 80 digits span two blocks by themselves.
    const std::pair<std::string, Text> cases[] = {
        {"", u"d41d8cd98f00b204e9800998ecf8427e"},
        {"abc", u"900150983cd24fb0d6963f7d28e17f72"},
        {std::string(56, 'a'), u"3b0c8ac703f828b04c6c197006d17218"},
        {"12345678901234567890123456789012345678901234567890123456789012345678901234567890",
         u"57edf4a22be3c955ac49da2e2107b67a"},
    };
    for (const auto& [bytes, digest] : cases) {
        EXPECT_EQ(MD5::GetValue(BytesOf(bytes)), digest);
    }
}

TEST(Text, IsCutPaddedAndSearchedForAnyUnit) {
    // The units are blank, -, a, b, -, blank at 0 to 5, so Insert at 6 appends.
    const Text text = u" -ab- ";
    const std::pair<Text, Text> cases[] = {
        {text.Insert(6, u"!"), u" -ab- !"},
        {text.Remove(1, 2), u" b- "},
        {text.PadLeft(8, u'0'), u"00 -ab- "},
        {text.PadRight(2), text},
        {text.TrimStart(), u"-ab- "},
        {text.TrimEnd(u"- "), u" -ab"},
        {text.Trim(u"ab- "), u""},
        {Text().Trim(), nullptr},
        {StringUtil::Replace(text, u"a", nullptr), text},
        {StringUtil::Join(u",", 1, std::vector<std::vector<int>>{{2}, {3}}, Text(), u"x"), u"1,2,3,,x"},
        {JInteger::ToString(-255, 16), u"-ff"},
        {JInteger::ToString(INT32_MIN, 16), u"-80000000"}};
    for (const auto& [got, wanted] : cases)
        EXPECT_EQ(got, wanted);
    EXPECT_THROW(text.Remove(2, -1), port::ArgumentOutOfRangeException);
    EXPECT_EQ(text.IndexOfAny(u"b-", 2), 3);
    // The search runs backwards from 3: b is no match, a at 2 is.
    EXPECT_EQ(text.LastIndexOfAny(u"a-", 3), 2);
    EXPECT_EQ(text.IndexOfAny(u"xy"), -1);
    EXPECT_TRUE(StringEx::RegionMatches(text, true, 2, u"xAB", 1, 2));
    EXPECT_FALSE(StringEx::RegionMatches(text, false, 2, u"xAB", 1, 2));
    // Three units from 1 would pass the end of xAB, which throws instead of counting as a
    // mismatch.
    EXPECT_THROW(StringEx::RegionMatches(text, true, 2, u"xAB", 1, 3), port::ArgumentOutOfRangeException);
}

TEST(JCharacter, KnowsDigitsAndCasesBeyondAscii) {
    EXPECT_TRUE(JCharacter::IsDigit(u'９') && JCharacter::IsDigit(u'५') && !JCharacter::IsDigit(u':'));
    EXPECT_TRUE(JCharacter::IsLowerCase(u'ß') && JCharacter::IsLowerCase(u'я') &&
                JCharacter::IsUpperCase(u'Ω'));
    // × lies among the capital letters of Latin-1 but is no letter, and あ has no case.
    EXPECT_FALSE(JCharacter::IsLowerCase(u'あ') || JCharacter::IsUpperCase(u'×') ||
                 JCharacter::IsUpperCase(u'a'));
}

TEST(EncodeUtil, TurnsNumbersInBothOrders) {
    using namespace EncodeUtil;
    EXPECT_THAT(ToByteAry<int>(0x01020304, kBigEndian), ElementsAre(1, 2, 3, 4));
    EXPECT_EQ(ByteAryTo<double>(ToByteAry<double>(-1.5, kHostOrder), kHostOrder), -1.5);
    // Only as many bytes as the type needs are read: 01 00 is 256 and the 9 is ignored. Too few
    // bytes throw.
    EXPECT_EQ(ByteAryTo<std::int16_t>(Bytes{1, 0, 9}, kBigEndian), 256);
    EXPECT_THROW(ByteAryTo<int>(Bytes{1, 0, 9}, kBigEndian), port::ArgumentException);
}

}  // namespace

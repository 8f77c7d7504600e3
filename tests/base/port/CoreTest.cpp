/*
 * Pins down the edge cases of the basic port types: text, references, class lookup by name, number
 * conversion and scope guards. Each test builds its own values, so the order of tests does not
 * matter. Tables of input and expected output cover the text formats, and the class tests share a
 * small family with two bases.
 */
#include "base/port/Core.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace port;

namespace {

TEST(Text, NullAndEmptyDiffer) {
    const Text null, empty(u"");
    EXPECT_TRUE(null == nullptr);
    EXPECT_FALSE(empty == nullptr);
    EXPECT_FALSE(null == empty);
    EXPECT_FALSE(null == u"");
    EXPECT_TRUE(empty == Text(std::u16string()));
    EXPECT_TRUE(null.IsEmpty() && empty.IsEmpty());
    // Null sorts before empty, which keeps the order consistent with the two being unequal.
    EXPECT_LT(null, empty);
    EXPECT_EQ(Concat(null, u"a", null), u"a");
    EXPECT_EQ(Text(u"a<b").Replace(u"<", null), u"a<b");
    EXPECT_EQ(Text(u"a<b").Replace(u"<", empty), u"ab");
}

TEST(Text, SharesItsBufferWithCopiesAndSubstrings) {
    Text word;
    {
        const Text sentence = Concat(u"新しい", u"商品", 3);
        // The second argument is an exclusive end, not a length: 3 to 5 covers the two units of
        // 商品. For the same reason Substring(1, 3) below reaches past a word of length 2.
        word = sentence.Substring(3, 5);
        // Equal pointers show that nothing was copied, so word itself must keep the buffer alive
        // once sentence is gone.
        EXPECT_EQ(word.begin(), sentence.begin() + 3);
    }
    EXPECT_EQ(word, u"商品");
    EXPECT_THROW(word.Substring(1, 3), ArgumentOutOfRangeException);
    EXPECT_THROW(word[2], IndexOutOfRangeException);
}

TEST(Text, CodesUtf8) {
    const struct {
        std::string_view bytes;
        std::u16string_view units;
    } cases[] = {
        {"a\xC3\xA9\xE3\x81\x82\xF0\x9F\x98\x80", u"aéあ😀"},
        {"\xC0\x80", u"\uFFFD\uFFFD"},
        {"\xE3\x81", u"\uFFFD"},
        {"\xED\xA0\x80z", u"\uFFFD\uFFFD\uFFFDz"},
    };
    // E3 81 is the valid beginning of a longer sequence and gives one U+FFFD. In C0 80 and ED A0
    // 80 no two bytes form such a beginning, so each byte gives its own, and decoding resumes at
    // z.
    for (const auto& each : cases)
        EXPECT_EQ(Text::FromUtf8(each.bytes).View(), each.units);
    EXPECT_EQ(Text(u"aéあ😀").ToUtf8(), cases[0].bytes);
    // The cut leaves half of a surrogate pair, which UTF-8 cannot hold, so U+FFFD is written
    // instead.
    EXPECT_EQ(Text(u"😀").Substring(0, 1).ToUtf8(), "\xEF\xBF\xBD");
}

TEST(Text, SearchesAndCuts) {
    const Text line = u" a\tb,,c　";
    EXPECT_EQ(line.Trim(), u"a\tb,,c");
    EXPECT_EQ(line.Trim().Split(u",").size(), 3u);
    // The start index is included: the commas stand at 4 and 5, and a search from 5 finds the
    // second.
    EXPECT_EQ(line.IndexOf(u',', 5), 5);
    EXPECT_EQ(line.LastIndexOf(u"x"), -1);
    EXPECT_EQ(line.Replace(u",", u"--"), u" a\tb----c　");
    EXPECT_EQ(Text(u"Äpfel Я").ToUpper(), u"ÄPFEL Я");
    EXPECT_EQ(Text(u"ÄPFEL Я").ToLower(), u"äpfel я");
}

TEST(Text, WritesNumbers) {
    const std::pair<Text, std::u16string_view> cases[] = {
        {ToText(0.1f), u"0.1"},
        {ToText(1234567.0f), u"1234567"},
        {ToText(12345678.0f), u"1.234568E+07"},
        {ToText(-2.50), u"-2.5"},
        {ToText(1e-4), u"0.0001"},
        {ToText(1e-5), u"1E-05"},
        {ToText(1.0 / 3), u"0.333333333333333"},
        {ToText(true), u"True"},
        {ToText(NAN), u"NaN"},
        {ToText(-0.0f), u"0"},
        {ToText(INT64_MIN), u"-9223372036854775808"},
    };
    // A float keeps 7 significant digits and a double 15, so 12345678 is rounded and gets an
    // exponent while 1234567 stays plain. Negative zero loses its sign.
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(text.View(), expected);
}

struct Animal {
    virtual ~Animal() = default;
    int legs_ = 4;
};
struct Tag {
    virtual ~Tag() = default;
    int tag = 7;
};
// With Tag as the first base, the Animal part usually lies at an offset inside Bird, so casts and
// field access must adjust the pointer.
struct Bird : Tag, Animal {
    void Construct() { legs_ = 2; }
    Text song_ = u"tweet";
};

TEST(Ref, ThrowsOnNullAndConstructs) {
    Ref<Animal> none;
    EXPECT_THROW(none->legs_ = 1, NullReferenceException);
    const Ref<Animal> bird = Make<Bird>();
    // Make has run Construct, which replaced the initial 4.
    EXPECT_EQ(bird->legs_, 2);
    EXPECT_EQ(As<Bird>(bird)->song_, u"tweet");
    EXPECT_TRUE(As<Bird>(Make<Animal>()) == nullptr);
}

TEST(ClassRegistry, MakesByNameAndReachesFields) {
    ClassRegistry<Animal> registry;
    registry.Add(ClassInfo<Animal>::Of<Bird>(
        u"zoo.Bird", {FieldOf<Animal, &Bird::song_>(u"song"), FieldOf<Animal, &Animal::legs_>(u"legs")}));
    const Ref<Animal> bird = registry.Create(u"zoo.Bird");
    const auto* info = registry.Find(KeyOf<Bird>());
    ASSERT_TRUE(info);
    // Of returns a reference into the object, so a field that only Bird has can be set through an
    // Animal.
    info->FindField(u"song")->Of<Text>(*bird) = u"caw";
    EXPECT_EQ(As<Bird>(bird)->song_, u"caw");
    EXPECT_EQ(info->FindField(u"legs")->Of<int>(*bird), 2);
    // The requested type must be that of the field; an int is not converted to float.
    EXPECT_THROW(info->FindField(u"legs")->Of<float>(*bird), InvalidCastException);
    EXPECT_THROW(registry.Create(u"zoo.Fish"), ArgumentException);
    // The name is new, but Bird is already registered, and one class may not have two entries.
    EXPECT_THROW(registry.Add(ClassInfo<Animal>::Of<Bird>(u"other")), ArgumentException);
}

TEST(Numbers, ConvertAndDivideSafely) {
    EXPECT_EQ(ToInt(-1.9f), -1);
    // Conversion cuts toward zero, clamps what is out of range and turns NaN into 0.
    EXPECT_EQ(ToInt(3e9f), INT32_MAX);
    EXPECT_EQ(ToInt(-3e9), INT32_MIN);
    EXPECT_EQ(ToInt(NAN), 0);
    EXPECT_EQ(ToLong(1e30), INT64_MAX);
    EXPECT_EQ(SaturatingAdd<std::int64_t>(INT64_MAX, 1), INT64_MAX);
    EXPECT_EQ(SaturatingAdd(INT32_MIN, -1), INT32_MIN);
    EXPECT_EQ(SaturatingMultiply<std::int64_t>(INT64_MAX, -2), INT64_MIN);
    // The true quotient, 2147483648, does not fit an int, and the plain C++ division would be
    // undefined; the result wraps to INT32_MIN.
    EXPECT_EQ(Divide(INT32_MIN, -1), INT32_MIN);
    EXPECT_EQ(Remainder(INT32_MIN, -1), 0);
    EXPECT_THROW(Divide(1, 0), DivideByZeroException);
    const std::vector<int> list{1, 2};
    EXPECT_EQ(At(list, 1), 2);
    EXPECT_THROW(At(list, -1), IndexOutOfRangeException);
}

TEST(Scope, RunsAndRestoresAtItsEnd) {
    int value = 1, runs = 0;
    try {
        // Both guards end while the exception leaves the block, in reverse order: value is
        // restored first, then runs is counted.
        Finally count([&] { ++runs; });
        Temporarily other(value, 2);
        EXPECT_EQ(value, 2);
        throw ArgumentException(u"x", std::make_exception_ptr(FormatException(u"y")));
    } catch (const Exception& error) {
        EXPECT_EQ(Describe(error), u"ArgumentException: x\nFormatException: y");
    }
    EXPECT_EQ(value, 1);
    EXPECT_EQ(runs, 1);
}

}  // namespace

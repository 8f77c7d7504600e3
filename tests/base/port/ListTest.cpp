/*
 * Checks the lists and the helpers that work on them, along with bit halves and the random numbers
 * used to fill test data. Most tests run an operation on a small list and compare the whole
 * content, so that a wrong order or a lost element shows. Others look at bounds, at changes made
 * while a list is being walked, and at the moment when elements are destroyed.
 */
#include "base/port/ArrayUtil.h"
#include "base/port/BitUtil.h"
#include "base/port/JSystem.h"
#include "base/port/Vector.h"

#include <gmock/gmock.h>

using namespace tarvex;
using testing::ElementsAre;

namespace {

using Texts = std::vector<Text>;

TEST(Vector, ChecksIndexes) {
    Vector<Text> list{u"a", u"b"};
    // An index equal to the size appends. The list then has 3 elements, so 4 is too far for an
    // insertion and 3 for a read.
    list.InsertElementAt(u"c", 2);
    EXPECT_THROW(list.InsertElementAt(u"d", 4), port::ArgumentOutOfRangeException);
    EXPECT_THROW(list.ElementAt(3), port::ArgumentOutOfRangeException);
    EXPECT_THROW(list.RemoveElementAt(-1), port::ArgumentOutOfRangeException);
    EXPECT_EQ(list.List(), (Texts{u"a", u"b", u"c"}));
    EXPECT_EQ(Vector<Text>().LastElement(), nullptr);

    list.SetSize(1);
    // Growing again fills up with null; the elements cut off before do not come back.
    list.SetSize(3);
    EXPECT_EQ(list.List(), (Texts{u"a", nullptr, nullptr}));
}

TEST(Vector, Searches) {
    Vector<int> list{5, 7, 5};
    EXPECT_EQ(list.IndexOf(5, 1), 2);
    EXPECT_EQ(list.IndexOf(5, 3), -1);
    EXPECT_EQ(list.LastIndexOf(7), 1);
    EXPECT_EQ(list.LastIndexOf(8), -1);
    EXPECT_TRUE(list.RemoveElement(5));
    EXPECT_FALSE(list.RemoveElement(8));
    // Only the first 5 was removed.
    EXPECT_THAT(list.List(), ElementsAre(7, 5));
}

TEST(Vector, NoticesAChangeDuringAWalkAndKeepsTheObject) {
    struct Object {
        int value = 1;
    };
    Vector<Ref<Object>> list{Make<Object>(), Make<Object>()};
    const auto walk = [&] {
        for (const auto& object : list) {
            list.Clear();
            // The list has already dropped the object, so the walk must hold a reference of its
            // own. The change is noticed when the walk moves on.
            EXPECT_EQ(object->value, 1);
        }
    };
    EXPECT_THROW(walk(), port::InvalidOperationException);
}

TEST(Vector, WhatGoesMeetsNothingThatHasGone) {
    struct Object {
        const Vector<Ref<Object>>& list;
        std::vector<int>& seen;
        // Records the size that the list shows while this object is being destroyed.
        ~Object() { seen.push_back(list.Size()); }
    };
    Vector<Ref<Object>> list;
    std::vector<int> seen;
    for (int i = 0; i < 4; ++i)
        list.Add(Ref<Object>(std::shared_ptr<Object>(new Object{list, seen})));
    list.SetSize(2);
    list.RemoveElementAt(0);
    // The list must be empty before the test ends: seen is destroyed before list, and a remaining
    // object would still write to it.
    list.Clear();
    // Elements leave the list before they are destroyed: the two cut by SetSize see 2, the next
    // sees 1 and the last sees 0.
    EXPECT_THAT(seen, ElementsAre(2, 2, 1, 0));
}

// The serial tells items with equal keys apart, which makes their order visible.
struct Item {
    int key, serial;
    friend bool operator==(const Item&, const Item&) = default;
};
std::int64_t ByKey(const Item& a, const Item& b) {
    return a.key - b.key;
}

TEST(ArrayUtil, SortKeepsTheOrderOfEquals) {
    std::vector<Item> list{{9, 0}, {3, 1}, {1, 2}, {3, 3}, {1, 4}};
    // Sorts from index 1 to the end, which is what a length of -1 means, so the 9 stays in front.
    ArrayUtil::Sort(list, 1, -1, ByKey);
    EXPECT_THAT(list, ElementsAre(Item{9, 0}, Item{1, 2}, Item{1, 4}, Item{3, 1}, Item{3, 3}));
    ArrayUtil::Sort(list, 2, 0, ByKey);
    ArrayUtil::Sort(list, 2, -2, ByKey);
    // The third argument is a length: 2 + 4 passes the 5 elements, though an end index of 4 would
    // fit. The lengths 0 and -2 above are accepted.
    EXPECT_THROW(ArrayUtil::Sort(list, 2, 4, ByKey), port::ArgumentOutOfRangeException);
}

TEST(ArrayUtil, TakesVectors) {
    Vector<int> list{3, 1, 2};
    ArrayUtil::Sort(list);
    ArrayUtil::Change(list, 0, 2);
    EXPECT_THAT(list.List(), ElementsAre(3, 2, 1));
    EXPECT_EQ(ArrayUtil::Search(list, 2), 1);
}

TEST(ArrayUtil, QuickSortSortsAnything) {
    // The fixed seed repeats the same lists in each run. With only ten possible values, the longer
    // lists are bound to contain duplicates.
    JRandom random(7);
    for (int size = 0; size < 40; ++size) {
        std::vector<int> list;
        for (int i = 0; i < size; ++i) {
            list.push_back(random.NextInt(10));
        }
        std::vector<int> expected = list;
        std::sort(expected.begin(), expected.end());
        ArrayUtil::QuickSort(list);
        EXPECT_EQ(list, expected);
    }
}

TEST(ArrayUtil, QuickSortEndsWithAnInconsistentCompare) {
    std::vector<int> list(50);
    int calls = 0;
    // The answers run 0, 1, -1 whatever the elements are, so no order can satisfy them. The sort
    // must still end and stay within the list.
    ArrayUtil::QuickSort(list, [&calls](int, int) { return ++calls % 3 - 1; });
    EXPECT_EQ(list.size(), 50u);
}

TEST(ArrayUtil, AChangeFunctionMovesTheElements) {
    std::vector<int> list{3, 1, 2};
    std::vector<char> beside{'c', 'a', 'b'};
    // The sort leaves every move to this function, so it has to swap the list itself as well as
    // the one beside it.
    const auto change = [&](int a, int b) {
        std::swap(list[a], list[b]);
        std::swap(beside[a], beside[b]);
    };
    ArrayUtil::Sort(list, ArrayUtil::NaturalOrder(), change);
    EXPECT_THAT(beside, ElementsAre('a', 'b', 'c'));
    ArrayUtil::QuickSort(
        list, [](int a, int b) { return b - a; }, change);
    EXPECT_THAT(beside, ElementsAre('c', 'b', 'a'));
}

TEST(ArrayUtil, MakesNestedLists) {
    const std::vector<std::vector<int>> rows = ArrayUtil::MakeArray<int>(2, 3);
    EXPECT_THAT(rows, ElementsAre(ElementsAre(0, 0, 0), ElementsAre(0, 0, 0)));
    EXPECT_THROW(ArrayUtil::MakeArray<int>(2, -1), port::ArgumentOutOfRangeException);
}

TEST(JSystem, ArraycopyWorksWithinOneListAndChecksTheRange) {
    std::vector<int> list{1, 2, 3, 4};
    JSystem::Arraycopy(list, 0, list, 1, 3);
    // Source and target overlap. Copying from the front would spread the first element and give 1,
    // 1, 1, 1.
    EXPECT_THAT(list, ElementsAre(1, 1, 2, 3));
    JSystem::Arraycopy(list, 1, list, 0, 3);
    EXPECT_THAT(list, ElementsAre(1, 2, 3, 3));
    std::int64_t wide[3] = {};
    JSystem::Arraycopy(list, 1, wide, 0, 3);
    EXPECT_THAT(wide, ElementsAre(2, 3, 3));
    EXPECT_THROW(JSystem::Arraycopy(list, 2, wide, 0, 3), port::IndexOutOfRangeException);
    // Start plus length would overflow here, so the range check must not rely on that sum.
    EXPECT_THROW(JSystem::Arraycopy(list, 0, wide, INT64_MAX, 1), port::IndexOutOfRangeException);
}

TEST(BitUtil, JoinsWhatItSplit) {
    EXPECT_EQ(BitUtil::Split(0x12345678), (BitUtil::Halves<std::int16_t>{0x1234, 0x5678}));
    // In the last value the low half, 9ABCDEF0, has its top bit set. Joined with its sign
    // extended, it would spoil the high half.
    for (const std::int64_t value : {std::int64_t{-1}, INT64_MIN, std::int64_t{0x12345678'9ABCDEF0}}) {
        const auto [high, low] = BitUtil::Split(value);
        EXPECT_EQ(BitUtil::Join(high, low), value);
        const auto [highest, lower] = BitUtil::Split(high);
        EXPECT_EQ(BitUtil::Join(highest, lower), high);
    }
    // The bytes 80 and 01 make 8001, which is -32767 in 16 bits. Signed and unsigned bytes must
    // agree.
    EXPECT_EQ(BitUtil::Join(std::int8_t{-128}, std::int8_t{1}), -32767);
    EXPECT_EQ(BitUtil::Join(std::uint8_t{0x80}, std::uint8_t{1}), -32767);
    EXPECT_EQ(BitUtil::Off(15, 5), 10);
    // One shared bit is enough: 6 and 3 have only 2 in common.
    EXPECT_TRUE(BitUtil::Check(6, 3));
    EXPECT_EQ(BitUtil::On(std::int64_t{0}, std::int64_t{1} << 40), std::int64_t{1} << 40);
}

TEST(JRandom, RepeatsTheSequenceOfASeed) {
    JRandom first(-5), second(-5), other(6);
    bool differs = false;
    for (int i = 0; i < 100; ++i) {
        const int value = first.NextInt();
        EXPECT_EQ(second.NextInt(), value);
        EXPECT_GE(value, 0);
        differs = differs || other.NextInt() != value;
    }
    EXPECT_TRUE(differs);
    EXPECT_THROW(first.NextInt(0), port::DivideByZeroException);

    // While fix_ is on, the seed is ignored, so a generator with seed 1 and one without a seed
    // agree.
    const port::Temporarily fix(JRandom::fix_, true);
    JRandom fixed(1), alsoFixed;
    EXPECT_EQ(fixed.NextInt(), alsoFixed.NextInt());
}

TEST(FastVector, MayGrowWhileSomebodyWalksOverIt) {
    FastVector<int> list{1, 2};
    std::vector<int> seen;
    for (const int value : list) {
        seen.push_back(value);
        // Unlike Vector, this list allows the change, and the walk goes on to the new element. The
        // loop variable is a copy, so growth cannot invalidate it.
        if (value == 1) list.Add(3);
    }
    EXPECT_THAT(seen, ElementsAre(1, 2, 3));
}

template <class List>
concept RemovesByNumber = requires(List list) {
    list.Remove(1);
};

TEST(Vector, RemovesByIndexOrElementUnlessBothAreNumbers) {
    // With int elements, Remove(1) could mean an index or an element, so the call must not
    // compile.
    static_assert(!RemovesByNumber<Vector<int>>);
    Vector<Text> list{u"a", u"b", u"a", u"c"};
    EXPECT_EQ(list.LastIndexOf(u"a", 1), 0);
    // The search runs backwards and includes its start index, which must lie inside the list: 4
    // equals the size and throws.
    EXPECT_EQ(list.LastIndexOf(u"a", 2), 2);
    EXPECT_EQ(list.LastIndexOf(u"c", 2), -1);
    EXPECT_THROW(list.LastIndexOf(u"a", 4), port::ArgumentOutOfRangeException);
    list.Remove(1);
    EXPECT_TRUE(list.Remove(u"a"));
    Texts three(3);
    list.CopyInto(three);
    // Remove(1) took b by index and Remove took the first a. The target may be longer than the
    // list, and its last place stays null.
    EXPECT_EQ(three, (Texts{u"a", u"c", nullptr}));
}

TEST(ArrayUtil, MakesChangedCopiesAndSearchesARange) {
    std::vector<int> list{3, 7, 7};
    EXPECT_THAT(ArrayUtil::Insert(list, 3, 1), ElementsAre(3, 7, 7, 1));
    // Remove and Insert return new lists, so list still holds 3, 7, 7 for the lines below, and
    // Expand fills up with 0.
    EXPECT_THAT(ArrayUtil::Expand(ArrayUtil::Remove(list, 0), 3), ElementsAre(7, 7, 0));
    EXPECT_THROW(ArrayUtil::Insert(list, 4, 1), port::ArgumentOutOfRangeException);
    EXPECT_THROW(ArrayUtil::Remove(list, 3), port::ArgumentOutOfRangeException);
    // The last two arguments are a start and a length, with -1 for the rest. From 0 with length 1
    // only the 3 is looked at.
    EXPECT_EQ(ArrayUtil::Search(list, 7, 2, -1), 2);
    EXPECT_EQ(ArrayUtil::Search(list, 7, 0, 1), -1);
    EXPECT_EQ(ArrayUtil::Search(list, 7, ArrayUtil::NaturalOrder()), 1);
    ArrayUtil::Change(list, 0, 2);
    EXPECT_THAT(list, ElementsAre(7, 7, 3));
}

}  // namespace

#include "base/port/BitUtil.h"
#include "base/port/JMath.h"
#include "base/types/Graph.h"
#include "base/types/Masked.h"
#include "base/types/XString.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>
#include <set>
#include <thread>

using namespace tarvex;

namespace {

template <class T>
class MaskedIntegers : public testing::Test {};
using Integers = testing::Types<XByte, XShort, XInt, XLong>;
TYPED_TEST_SUITE(MaskedIntegers, Integers);

TYPED_TEST(MaskedIntegers, KeepValuesAndWrap) {
    using T = typename TypeParam::Plain;
    constexpr T kMin = std::numeric_limits<T>::min(), kMax = std::numeric_limits<T>::max();
    TypeParam number;
    EXPECT_EQ(number.Value(), 0);
    for (const T value : {kMin, T(kMin / 65536), T(-1), T(0), T(1), T(kMax / 65536 + 1), kMax}) {
        number = value;
        EXPECT_EQ(number.Value(), value);
        EXPECT_EQ(TypeParam(value).Value(), value);
    }
    EXPECT_EQ((++number).Value(), kMin);
    EXPECT_EQ((--number).Value(), kMax);
    EXPECT_EQ(number++, kMax);
    EXPECT_EQ(number--, kMin);
    number = kMin;
    number /= -1;
    EXPECT_EQ(number.Value(), kMin);
    EXPECT_THROW(number /= 0, port::DivideByZeroException);
    EXPECT_EQ(number.Value(), kMin);
}

template <class Number>
std::size_t CountImages(typename Number::Plain value) {
    std::set<std::string> images;
    for (int i = 0; i < 100; i++) {
        const Number number = value;
        images.emplace(reinterpret_cast<const char*>(&number), sizeof number);
    }
    return images.size();
}

TEST(Masked, LooksDifferentAfterEachWrite) {
    EXPECT_GT(CountImages<XInt>(1234), 90u);
    EXPECT_GT(CountImages<XLong>(1234), 90u);
    EXPECT_GT(CountImages<XLong>(INT64_MAX - 1234), 90u);
    EXPECT_GT(CountImages<XDouble>(0.5), 90u);
}

TEST(Masked, Conversions) {
    EXPECT_EQ(XByte(300).Value(), 44);
    EXPECT_EQ(std::uint8_t(XByte(200)), 200);
    EXPECT_EQ(XInt(XFloat(3.0e9f)).Value(), 2147483647);
    EXPECT_EQ(XInt(XFloat(NAN)).Value(), 0);
    EXPECT_EQ(XShort(XFloat(40000.7f)).Value(), -25536);
    EXPECT_EQ(XInt(XDouble(-2.9)).Value(), -2);

    const XLong wide = XInt(-5);
    EXPECT_EQ(wide, -5);
    XInt count = 10;
    count *= 1.55f;
    EXPECT_EQ(count, 15);
    count += wide;
    EXPECT_EQ(Concat(count, u"円"), u"10円");

    const std::vector<std::vector<int>> plain{{1, -2}, {}};
    EXPECT_EQ(ToArray<int>(ToArray<XInt>(plain)), plain);
}

TEST(Masked, ThreadsReadOnlyWhatWasWritten) {
    constexpr std::int64_t kValues[] = {0, -1, 1LL << 46, -(1LL << 47), 1LL << 47, INT64_MAX, INT64_MIN};
    XLong shared;
    std::atomic<bool> torn = false;
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; i++) {
        threads.emplace_back([&, i] {
            for (int n = 0; n < 20000; n++) {
                shared = kValues[(n + i) % std::size(kValues)];
                if (std::ranges::find(kValues, XLong(shared).Value()) == std::end(kValues)) torn = true;
            }
        });
    }
    for (std::thread& thread : threads)
        thread.join();
    EXPECT_FALSE(torn);
}

TEST(XString, HidesItsTextAndTellsNullFromEmpty) {
    const XString name = u"いちば";
    EXPECT_EQ(name, u"いちば");
    EXPECT_EQ(name, XString(Text(u"いちば")));
    EXPECT_EQ(std::hash<XString>()(name), std::hash<XString>()(Text(u"いちば")));
    EXPECT_EQ(name.Length(), 3);
    EXPECT_EQ(name[1], u'ち');
    EXPECT_THROW(name[3], port::IndexOutOfRangeException);
    EXPECT_EQ(Concat(name, u"!"), u"いちば!");

    EXPECT_TRUE(XString() == nullptr);
    EXPECT_TRUE(XString(Text()) == XString());
    EXPECT_FALSE(XString(u"") == nullptr);
    EXPECT_EQ(XString(u"").Value(), u"");
}

TEST(SecureByteArray, HidesItsBytes) {
    const Bytes key{1, 0, 255};
    const SecureByteArray masked = key;
    EXPECT_EQ(masked.ToArray(), key);
    EXPECT_EQ(masked[2], 255);
    EXPECT_EQ(masked, SecureByteArray(key));
    EXPECT_EQ(SecureByteArray(), SecureByteArray(Bytes()));
    EXPECT_FALSE(SecureByteArray(nullptr) == SecureByteArray());
}

TEST(Masked, MixesWithNumbersOfAnyWidth) {
    enum { kFlag = 4 };
    const std::int64_t money = 5'000'000'000, highBit = std::int64_t{1} << 40;
    EXPECT_EQ(JMath::Max(0, money), money);
    EXPECT_EQ(JMath::Max(0, 0.75f), 0.75f);
    EXPECT_EQ(JMath::Min(-1, std::size_t{3}), -1);
    EXPECT_EQ(JMath::Clamp(XInt(7), 0, XLong(money)), 7);
    EXPECT_EQ(JMath::Abs(XInt(-7)), 7);
    EXPECT_EQ(BitUtil::On(0, highBit), highBit);
    EXPECT_EQ(BitUtil::Off(highBit | 5, kFlag), highBit | 1);
    EXPECT_EQ(Graph::Easing(XInt(0), 100, 10, XInt(5)), 50);

    XInt number;
    number = kFlag;
    EXPECT_TRUE(BitUtil::Check(number, kFlag));
    EXPECT_EQ(number %= 3, 1);
    EXPECT_THROW(number %= 0, port::DivideByZeroException);
    EXPECT_TRUE(SecureString() == SecureString(u""));
    EXPECT_EQ(number + u"円", u"1円");
    EXPECT_EQ(XString(u"a") + u"b" + SecureString(u"c"), u"abc");
}

}  // namespace

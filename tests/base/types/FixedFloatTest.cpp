#include "base/types/FixedFloat.h"

#include <gtest/gtest.h>

using namespace tarvex;

namespace {

FixedFloat Hundredths(std::int64_t value) {
    return FixedFloat::FromValue(value);
}

TEST(FixedFloat, IsMadeOfHundredths) {
    const struct {
        FixedFloat number;
        std::int64_t value;
        const char16_t* text;
    } cases[] = {
        {3, 300, u"3.00"},          {{1, 5}, 105, u"1.05"},  {{1, 150}, 150, u"1.50"},
        {{-1, 25}, -125, u"-1.25"}, {{0, -5}, -5, u"-0.05"}, {1.05f, 105, u"1.05"},
        {-1.05f, -105, u"-1.05"},   {1.9995f, 200, u"2.00"}, {{123, 45}, 12345, u"123.45"},
        {-0.25f, -25, u"-0.25"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(c.number.Value(), c.value) << &c - cases;
        EXPECT_EQ(c.number.ToString(), Text(std::u16string_view(c.text)));
        EXPECT_EQ(FixedFloat::Parse(c.number.ToString()).Value(), c.value) << &c - cases;
    }
}

TEST(FixedFloat, ParsesHundredthsAsANumber) {
    EXPECT_EQ(FixedFloat::Parse(u"1.5").Value(), 105);
    EXPECT_EQ(FixedFloat::Parse(u"1.123").Value(), 123);
    EXPECT_EQ(FixedFloat::Parse(u"-3").Value(), -300);
    EXPECT_EQ(FixedFloat::Parse(u"-0.50").Value(), -50);
    for (const Text& bad : {Text(u"abc"), Text(u"1."), Text(u".5"), Text(u"99999999999"), Text()})
        EXPECT_FALSE(FixedFloat::TryParse(bad));
}

TEST(FixedFloat, Arithmetic) {
    const FixedFloat one = 1;
    EXPECT_EQ(FixedFloat(2, 50) * FixedFloat(1, 50), Hundredths(375));
    EXPECT_EQ(FixedFloat(1, 5) * FixedFloat(1, 5), Hundredths(110));
    EXPECT_EQ(-one / FixedFloat(3), Hundredths(-33));
    EXPECT_EQ(10 + FixedFloat(2, 75), 12);
    EXPECT_EQ(10 * FixedFloat(2, 75), 27);
    EXPECT_EQ(10 / FixedFloat(4), 2);
    EXPECT_EQ(2.0f * FixedFloat(2, 75), 5.5f);
    EXPECT_EQ(one + 0.25f, Hundredths(125));
    EXPECT_EQ(one + -0.25f, Hundredths(75));
    EXPECT_EQ(one * 3, Hundredths(300));
    EXPECT_THROW(one / 0, port::DivideByZeroException);
    EXPECT_THROW(one / FixedFloat(), port::DivideByZeroException);
}

TEST(FixedFloat, PartsAndOrder) {
    FixedFloat number(-2, 50);
    EXPECT_EQ(number.Integer(), -2);
    EXPECT_EQ(number.Decimal(), -50);
    number.SetInteger(3);
    EXPECT_EQ(number, Hundredths(350));
    number.SetDecimal(-25);
    EXPECT_EQ(number, Hundredths(-325));
    EXPECT_TRUE(FixedFloat(1, 50) == 1.5f);
    EXPECT_TRUE(FixedFloat(2) == 2);
    EXPECT_TRUE(FixedFloat(1, 5) < 2 && FixedFloat(1, 5) > 1.0f && FixedFloat(1, 5) < FixedFloat(1, 6));
}

}  // namespace

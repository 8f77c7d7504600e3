/*
 * Binds pads of one family to a TypeWrapper in mixed order and reads from the letter of Name()
 * which class Create picks: the most derived one, MyPad.
 */
#include "framework/core/TypeWrapper.h"

#include <gtest/gtest.h>

namespace tarvex::framework {
namespace {

struct Pad {
    explicit Pad(int keys) : keys(keys) {}
    virtual ~Pad() = default;
    virtual char Name() const { return 'P'; }
    int keys;
};
struct GamePad : Pad {
    using Pad::Pad;
    char Name() const override { return 'G'; }
};
struct MyPad : GamePad {
    using GamePad::GamePad;
    char Name() const override { return 'M'; }
};
struct OtherPad : Pad {
    using Pad::Pad;
    char Name() const override { return 'O'; }
};

TEST(TypeWrapperTest, TheMostDerivedClassWinsInWhateverOrder) {
    TypeWrapper<Pad, int> type;
    EXPECT_THROW(type.Create(1), port::InvalidOperationException);
    type.SetDefault<Pad>();
    type.Bind<GamePad>();
    type.Bind<MyPad, GamePad>();
    // Binding GamePad again after its subclass, like setting the default again below, must not
    // displace MyPad.
    type.Bind<GamePad>();
    type.Bind<OtherPad>();  // stands beside it
    type.SetDefault<Pad>();
    EXPECT_EQ('M', type.Create(1)->Name());
    EXPECT_EQ(7, type.Create(7)->keys);
}

}  // namespace
}  // namespace tarvex::framework

/*
 * Checks how an Id is written, compared and serialized: its number alone decides equality, and one
 * without a class is Unknown.
 */
#include "base/io/StreamUtil.h"
#include "base/resources/Id.h"

#include <gtest/gtest.h>

namespace tarvex {
namespace {

TEST(Id, IsNamedAfterTheClassThatDeclaresIt) {
    constexpr Id id(5, u"X", u"a.b.C");
    EXPECT_EQ(id.Key(), u"a.b.C.5");
    EXPECT_EQ(id.ToString(), u"C.X(5)");
    EXPECT_EQ(id, Id(5));
    EXPECT_EQ(Id(7).Key(), u"7");
    EXPECT_EQ(Id(7).ToString(), u"Unknown(7)");
    EXPECT_EQ(Id::Empty.Key(), u"");

    OutputStream out;
    id.Serialize(out);
    InputStream in(out.View());
    EXPECT_EQ(StreamUtil::ReadString(in), u"X");
    // Nothing was marked, so this goes back to the start and Deserialize reads the name again.
    in.Reset();
    Id read;
    read.Deserialize(in);
    EXPECT_EQ(read.ToString(), u"C.X(5)");
    EXPECT_EQ(in.Available(), 0);
}

}  // namespace
}  // namespace tarvex

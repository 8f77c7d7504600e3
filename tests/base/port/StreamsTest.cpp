/*
 * Checks the byte streams: marking, skipping and reading to the end of an input stream, then
 * numbers and length-prefixed texts that the data streams write in big-endian order and read back.
 * At the end a plain read gives -1, while ReadInt throws.
 */
#include "base/io/DataStreams.h"

#include <gmock/gmock.h>

using namespace port;
using testing::ElementsAre;

TEST(InputStream, GoesBackToItsMark) {
    ByteArrayInputStream stream(Bytes{1, 2, 3, 4, 5});
    EXPECT_EQ(stream.Read(), 1);
    stream.Mark();
    EXPECT_EQ(stream.Skip(2), 2);
    EXPECT_EQ(stream.Available(), 2);
    stream.Reset();
    EXPECT_EQ(stream.Read(), 2);
    EXPECT_EQ(stream.Skip(-1), 0);
    EXPECT_EQ(stream.Skip(10), 3);
    EXPECT_EQ(stream.Read(), -1);
}

TEST(InputStream, GivesWhatIsLeftAndThenTheEnd) {
    ByteArrayInputStream stream(Bytes{1, 2, 3});
    std::uint8_t buffer[10] = {};
    EXPECT_EQ(stream.Read(buffer), 3);
    EXPECT_EQ(buffer[2], 3);
    EXPECT_EQ(stream.Read(buffer), -1);
}

TEST(DataStreams, ReadWhatTheyWrite) {
    OutputStream out;
    DataOutputStream data(out);
    // Only the low 16 bits are written: 0x1FFFE leaves 0xFFFE, which reads back as the signed -2.
    data.WriteShort(0x1FFFE);
    data.WriteUTF(u"ab");
    data.WriteFloat(1);
    EXPECT_THAT(out.ToByteArray(), ElementsAre(0xFF, 0xFE, 0, 2, 'a', 'b', 0x3F, 0x80, 0, 0));

    InputStream in(out.View());
    DataInputStream back(in);
    EXPECT_EQ(back.ReadShort(), -2);
    EXPECT_EQ(back.ReadUTF(), u"ab");
    EXPECT_EQ(back.ReadFloat(), 1);
    EXPECT_THROW(back.ReadInt(), EOFException);
}

TEST(DataStreams, RefuseTextsThatTheirLengthCannotTell) {
    OutputStream out;
    DataOutputStream data(out);
    EXPECT_THROW(data.WriteUTF(nullptr), ArgumentException);
    EXPECT_THROW(data.WriteUTF(Text(std::u16string(65536, u'a'))), ArgumentException);
    // Both texts are refused before their length is written, so no half record stays in the
    // stream.
    EXPECT_EQ(out.Size(), 0);
}

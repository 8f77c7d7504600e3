/*
 * Encodes small pictures in memory and decodes them again to check that PNG loses nothing, that
 * JPEG rows are turned over so row 0 is the bottom, and that damaged data gives no picture. The
 * JPEG is made directly with libjpeg, so its row order doesn't depend on the code being tested.
 */
#include "host/Images.h"

#include <gmock/gmock.h>

#include <cstdio>

#include <jpeglib.h>

namespace host::images {
namespace {

// Alpha is x * y, so the first row and column are fully transparent yet still have colour. A codec
// that multiplied colour by alpha would lose it.
Bitmap MakeBitmap(int width, int height) {
    Bitmap bitmap{width, height, std::vector<Pixel>(static_cast<std::size_t>(width) * height)};
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++)
            bitmap.At(x, y) = {static_cast<std::uint8_t>(x * 9), static_cast<std::uint8_t>(y * 7), 200,
                               static_cast<std::uint8_t>(x * y)};
    return bitmap;
}

// A JPEG whose upper half is red and whose lower half is blue.
std::vector<std::uint8_t> MakeJpeg(int side) {
    jpeg_compress_struct jpeg{};
    jpeg_error_mgr errors;
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    // libjpeg allocates this buffer and leaves it to the caller, so it is copied into the vector
    // and then freed.
    unsigned char* data = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&jpeg, &data, &size);
    jpeg.image_width = jpeg.image_height = static_cast<JDIMENSION>(side);
    jpeg.input_components = 3;
    jpeg.in_color_space = JCS_RGB;
    jpeg_set_defaults(&jpeg);
    jpeg_start_compress(&jpeg, TRUE);
    std::vector<std::uint8_t> row(static_cast<std::size_t>(side) * 3);
    while (jpeg.next_scanline < jpeg.image_height) {
        // Scanlines are written from the top, so the first half of them is the upper half.
        const bool isUpper = jpeg.next_scanline < jpeg.image_height / 2;
        for (std::size_t i = 0; i < row.size(); i++)
            row[i] = i % 3 == (isUpper ? 0 : 2) ? 255 : 0;
        JSAMPROW rows = row.data();
        jpeg_write_scanlines(&jpeg, &rows, 1);
    }
    jpeg_finish_compress(&jpeg);
    std::vector<std::uint8_t> file(data, data + size);
    std::free(data);
    jpeg_destroy_compress(&jpeg);
    return file;
}

TEST(Images, PngKeepsEveryPixel) {
    const Bitmap bitmap = MakeBitmap(13, 7);
    const auto decoded = Decode(EncodePng(bitmap));
    ASSERT_TRUE(decoded);
    EXPECT_EQ(decoded->width, 13);
    EXPECT_EQ(decoded->height, 7);
    EXPECT_EQ(decoded->pixels, bitmap.pixels);
}

TEST(Images, JpegRowsRunFromTheBottom) {
    const auto decoded = Decode(MakeJpeg(32));
    ASSERT_TRUE(decoded);
    // JPEG is lossy, hence limits instead of exact values; it has no alpha, so pixels come out
    // opaque.
    const Pixel top = decoded->At(16, 31), bottom = decoded->At(16, 0);
    EXPECT_GT(top.r, 240);
    EXPECT_LT(top.b, 15);
    EXPECT_GT(bottom.b, 240);
    EXPECT_EQ(bottom.a, 255);
}

TEST(Images, DamagedFilesGiveNone) {
    for (const auto& file : {EncodePng(MakeBitmap(40, 40)), MakeJpeg(64)}) {
        for (const std::size_t size : {std::size_t{0}, std::size_t{1}, std::size_t{9}, file.size() / 2})
            EXPECT_FALSE(Decode(std::span(file).first(size))) << size << " of " << file.size();
    }
    std::vector<std::uint8_t> huge = EncodePng(MakeBitmap(2, 2));
    // Eight bytes of signature, four of length and four of chunk type come before the width, so
    // this is its highest byte. The width becomes over two thousand million, which must be
    // refused, not allocated.
    huge[16] = 0x7F;  // the width
    EXPECT_FALSE(Decode(huge));
    EXPECT_FALSE(Decode(std::vector<std::uint8_t>(100, 'x')));
}

}  // namespace
}  // namespace host::images

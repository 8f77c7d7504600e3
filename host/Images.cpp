/*
 * Turns PNG and JPEG bytes into a Bitmap of four-byte pixels, and a Bitmap back into PNG. Decode
 * picks a decoder by the first bytes. Both decoders read the header first, let Create check the
 * size and allocate, and then unpack the rows so that the file's last row comes first in memory. A
 * damaged file gives an empty result, whereas a failed encoding throws.
 */
#include "host/Images.h"

#include <png.h>

#include <csetjmp>
#include <cstdio>
#include <new>

#include <jerror.h>
#include <jpeglib.h>

namespace host::images {
namespace {

static_assert(sizeof(Pixel) == 4);

// The file formats count rows from the top, a Bitmap from the bottom.
png_int_32 BottomUp(int width) {
    // A negative step makes libpng put the top row last in the buffer. It counts components, which
    // are bytes in 8-bit RGBA: a width of 100 gives -400.
    return -width * static_cast<int>(sizeof(Pixel));
}

std::optional<Bitmap> Create(std::uint64_t width, std::uint64_t height) {
    // Checked in 64 bits before the casts and the product, so neither can overflow: the largest
    // picture has 16384 * 16384 pixels, which is 1 GiB.
    if (width == 0 || height == 0 || width > kMaxSide || height > kMaxSide) return std::nullopt;
    Bitmap bitmap{static_cast<int>(width), static_cast<int>(height), {}};
    bitmap.pixels.resize(width * height);
    return bitmap;
}

std::optional<Bitmap> DecodePng(std::span<const std::uint8_t> file) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    struct Free {
        png_image* png;
        ~Free() { png_image_free(png); }
    } free{&png};

    if (!png_image_begin_read_from_memory(&png, file.data(), file.size())) return std::nullopt;
    // Set after the header is read, because that call fills in the format and the flags itself.
    png.format = PNG_FORMAT_RGBA;
    png.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
    std::optional<Bitmap> bitmap = Create(png.width, png.height);
    if (!bitmap ||
        !png_image_finish_read(&png, nullptr, bitmap->pixels.data(), BottomUp(bitmap->width), nullptr))
        return std::nullopt;
    return bitmap;
}

class JpegReader {
  public:
    explicit JpegReader(std::span<const std::uint8_t> file) {
        jpeg_.err = jpeg_std_error(&errors_.base);
        errors_.base.error_exit = [](j_common_ptr jpeg) {
            std::longjmp(reinterpret_cast<Errors*>(jpeg->err)->escape, 1);
        };
        errors_.base.emit_message = [](j_common_ptr jpeg, int) {
            Errors& errors = *reinterpret_cast<Errors*>(jpeg->err);
            errors.isCutShort = errors.isCutShort || errors.base.msg_code == JWRN_JPEG_EOF;
        };
        jpeg_create_decompress(&jpeg_);
        // The bytes are not copied, so the file has to outlive the reader.
        jpeg_mem_src(&jpeg_, file.data(), file.size());
    }
    ~JpegReader() { jpeg_destroy_decompress(&jpeg_); }
    JpegReader(const JpegReader&) = delete;
    JpegReader& operator=(const JpegReader&) = delete;

    // The library leaves these two by a jump when the file is damaged: no object with a destructor may live
    // in them.
    bool Start() {
        if (setjmp(errors_.escape)) return false;
        jpeg_read_header(&jpeg_, TRUE);
        if (jpeg_.image_width > kMaxSide || jpeg_.image_height > kMaxSide) return false;
        isCmyk_ = jpeg_.jpeg_color_space == JCS_CMYK || jpeg_.jpeg_color_space == JCS_YCCK;
        // Both layouts take four bytes a pixel, the size of Pixel, so ReadInto can unpack straight
        // into the bitmap.
        jpeg_.out_color_space = isCmyk_ ? JCS_CMYK : JCS_EXT_RGBA;
        return jpeg_start_decompress(&jpeg_);
    }
    bool ReadInto(Bitmap& bitmap) {
        // Set anew, because a jump into Start, which has returned by now, would be undefined.
        if (setjmp(errors_.escape)) return false;
        while (jpeg_.output_scanline < jpeg_.output_height) {
            // In a picture 10 rows high, scanline 0 goes to row 9 and scanline 9 to row 0.
            Pixel* pixels = &bitmap.At(0, bitmap.height - 1 - static_cast<int>(jpeg_.output_scanline));
            JSAMPROW row = reinterpret_cast<JSAMPROW>(pixels);
            if (jpeg_read_scanlines(&jpeg_, &row, 1) != 1) return false;
            if (isCmyk_) FromCmyk({pixels, static_cast<std::size_t>(bitmap.width)});
        }
        return !errors_.isCutShort;  // the library fills the rest with grey
    }

    std::uint32_t Width() const { return jpeg_.image_width; }
    std::uint32_t Height() const { return jpeg_.image_height; }

  private:
    struct Errors {
        // Has to stay first: the handlers cast a pointer to it back to Errors.
        jpeg_error_mgr base;
        std::jmp_buf escape;
        bool isCutShort;
    };

    // Programs that write such files store the inks inverted: 255 is none.
    static void FromCmyk(std::span<Pixel> pixels) {
        for (Pixel& pixel : pixels) {
            // The fourth byte holds the black ink here. With 200 in r and 128 in a, 200 * 128 /
            // 255 gives 100.
            const auto mix = [&](int ink) { return static_cast<std::uint8_t>(ink * pixel.a / 255); };
            pixel = {mix(pixel.r), mix(pixel.g), mix(pixel.b), 255};
        }
    }

    jpeg_decompress_struct jpeg_{};
    Errors errors_{};
    bool isCmyk_ = false;
};

std::optional<Bitmap> DecodeJpeg(std::span<const std::uint8_t> file) {
    JpegReader reader(file);
    if (!reader.Start()) return std::nullopt;
    std::optional<Bitmap> bitmap = Create(reader.Width(), reader.Height());
    if (!bitmap || !reader.ReadInto(*bitmap)) return std::nullopt;
    return bitmap;
}

}  // namespace

std::optional<Bitmap> Decode(std::span<const std::uint8_t> file) {
    if (file.size() >= 8 && png_sig_cmp(file.data(), 0, 8) == 0) return DecodePng(file);
    if (file.size() >= 2 && file[0] == 0xFF && file[1] == 0xD8) return DecodeJpeg(file);
    return std::nullopt;
}

std::vector<std::uint8_t> EncodePng(const Bitmap& bitmap) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = static_cast<png_uint_32>(bitmap.width);
    png.height = static_cast<png_uint_32>(bitmap.height);
    png.format = PNG_FORMAT_RGBA;
    png.flags = PNG_IMAGE_FLAG_FAST;  // a little larger, much sooner done

    std::vector<std::uint8_t> file(PNG_IMAGE_PNG_SIZE_MAX(png));
    // Going in, this is the room in the buffer, made for the worst case; coming out, it is the
    // number of bytes written.
    png_alloc_size_t size = file.size();
    if (!png_image_write_to_memory(&png, file.data(), &size, 0, bitmap.pixels.data(), BottomUp(bitmap.width),
                                   nullptr))
        throw std::invalid_argument(std::string("A picture can't be written as PNG: ") + png.message);
    file.resize(size);
    return file;
}

}  // namespace host::images

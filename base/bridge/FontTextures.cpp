// Texts that Android draws.

#include "base/bridge/TarvexPlugin.h"
#include "base/io/StreamUtil.h"
#include "base/port/InputStream.h"
#include "base/resources/Image.h"
#include "host/Bitmap.h"

namespace tarvex {
namespace {

// A missing answer becomes empty bytes, so the callers have one case to test.
Bytes AskForBytes(std::u16string_view method, PlatformValues arguments) {
    return TarvexPlugin::Utility<std::optional<Bytes>>(method, arguments).value_or(Bytes());
}

// The data holds width and height as integers, then four bytes a pixel in the order a, r, g, b.
host::Bitmap ReadPicture(ByteView data) {
    InputStream stream(data);
    const int width = StreamUtil::ReadInt(stream), height = StreamUtil::ReadInt(stream);
    const std::int64_t pixels = std::int64_t{width} * height;
    // Checked before the picture is allocated, and in 64 bits so that the product cannot overflow.
    // A text of 100 x 50 needs 20000 more bytes in the stream.
    if (width < 0 || height < 0 || pixels > stream.Available() / 4)
        throw port::EOFException(Concat(u"a text of ", width, u" x ", height, u" pixels"));
    if (pixels == 0) return {};
    host::Bitmap picture{width, height, std::vector<host::Pixel>(static_cast<std::size_t>(pixels))};
    // The first row of the data goes to the highest y: with a height of 3 the rows land at 2, 1
    // and 0.
    for (int y = height - 1; y >= 0; y--) {
        for (int x = 0; x < width; x++) {
            host::Pixel& pixel = picture.At(x, y);
            for (std::uint8_t* channel : {&pixel.a, &pixel.r, &pixel.g, &pixel.b})
                *channel = StreamUtil::ReadUnsignedByte(stream);
        }
    }
    return picture;
}

}  // namespace

Ref<Image> TarvexPlugin::MakeFontTexture(const Text& text, int color, int size) {
    return MakeFontTexture(AskForBytes(u"makeFontTexture", {text, color, size}));
}

Ref<Image> TarvexPlugin::MakeFontTextureBold(const Text& text, int color, int size, int outlineWidth,
                                             int outlineQuality) {
    return MakeFontTexture(
        AskForBytes(u"makeFontTextureBold", {text, color, size, outlineWidth, outlineQuality}));
}

Ref<Image> TarvexPlugin::MakeFontTexture(ByteView data) {
    if (data.empty()) return nullptr;
    const host::Bitmap picture = ReadPicture(data);
    if (picture.pixels.empty()) return nullptr;
    // The bytes are decoded on the calling thread; the image itself is made and filled on the UI
    // thread.
    return RunOnUiThread([&] {
        const Ref<Image> image = Image::CreateImage(picture.width, picture.height, Image::Format::ARGB32);
        image->SetNativePixels(0, 0, picture.width, picture.height, picture.pixels);
        image->Apply();
        return image;
    });
}

SizeF TarvexPlugin::GetFontTextureSize(const Text& text, int size) {
    const Bytes data = AskForBytes(u"getFontTextureSize", {text, size});
    // An answer holds two floats, the width first; without one the text measures 0 x 0.
    if (data.empty()) return {0, 0};
    InputStream stream{ByteView(data)};
    const auto width = StreamUtil::ReadFloat(stream), height = StreamUtil::ReadFloat(stream);
    return {width, height};
}

}  // namespace tarvex

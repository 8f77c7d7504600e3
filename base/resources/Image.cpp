#include "base/resources/Image.h"

#include "base/port/Config.h"

#include <algorithm>

namespace tarvex {

Image::Image() = default;

Image::Image(host::gpu::TextureId texture)
    : image_(texture), width_(host::gpu::Width(texture)), height_(host::gpu::Height(texture)) {}

Image::~Image() {
    Dispose();
}

void Image::Dispose() {
    if (image_ != host::gpu::TextureId::None) host::gpu::Destroy(image_);
    image_ = host::gpu::TextureId::None;
    width_ = height_ = 0;
    isDisposed_ = true;
}

Ref<Image> Image::CreateImage(int width, int height, Format format, Filter filter) {
    if (format == Format::Default) format = Format::RGB24;
    if (filter == Filter::Default) filter = DEFAULT_FILTER;
    auto image = Make<Image>(host::gpu::CreateTexture(width, height, static_cast<host::gpu::Format>(format),
                                                      static_cast<host::gpu::Filter>(filter)));
    image->checkCount_ = Config::checkCount_;
    return image;
}

void Image::UseOrLog() {}

int Image::GetAlphaType() {
    if (alphaType_ != -1) return alphaType_;
    alphaType_ = ALPHATYPE_OPAQUE;
    int clear = 0, partial = 0;
    const auto pixels = host::gpu::Pixels(image_);
    for (const host::Pixel& pixel : pixels) {
        clear += pixel.a < 3;
        partial += pixel.a >= 3 && pixel.a < 255;
    }
    if (partial > 0)
        alphaType_ =
            static_cast<int>(pixels.size()) - partial == clear ? ALPHATYPE_TRANSPARENT : ALPHATYPE_OPATRANS;
    else if (clear > 0)
        alphaType_ = ALPHATYPE_ALPHATEST;
    return alphaType_;
}

void Image::SetARGBPixels(int x, int y, int width, int height, std::span<const int> pixels) {
    const auto target = host::gpu::Pixels(image_);
    for (int row = 0; row < height; row++) {
        for (int column = 0; column < width; column++) {
            const int argb = port::At(pixels, row * width + column);
            port::At(target, (height_ - 1 - y - row) * width_ + x + column) = {
                static_cast<std::uint8_t>(argb >> 16), static_cast<std::uint8_t>(argb >> 8),
                static_cast<std::uint8_t>(argb), static_cast<std::uint8_t>(argb >> 24)};
        }
    }
    host::gpu::Apply(image_);
}

}  // namespace tarvex

/*
 * Reads, writes, rescales and classifies the pixels of an Image through its gpu texture. Callers
 * count rows from the top while textures count from the bottom, so AreaIn converts rectangles, and
 * ReadPixels and WritePixels reverse the rows unless the native order is wanted. Reads go through
 * MoveToPixels, which redirects an image inside an atlas to the atlas texture; writes address
 * image_ once GetTexture2D has reported a texture. alphaType_ caches the kind of transparency,
 * with -1 for not yet known, and SetAlpha and SetTransparentEnabled keep it in step with the
 * pixels.
 */
#include "base/port/UiThread.h"
#include "base/resources/Image.h"
#include "base/resources/ImageAtlas.h"

#include <algorithm>
#include <thread>

namespace tarvex {
namespace {

using host::Pixel;
using host::gpu::TextureId;

// Alpha ends up in the sign bit, so a pixel with alpha 128 or more is a negative int: opaque white
// is -1.
int ToArgb(Pixel pixel) {
    return pixel.a << 24 | pixel.r << 16 | pixel.g << 8 | pixel.b;
}

// The casts keep the low 8 bits, which drops the copies of the sign that shifting a negative value
// brings in.
Pixel ToPixel(int argb) {
    return {static_cast<std::uint8_t>(argb >> 16), static_cast<std::uint8_t>(argb >> 8),
            static_cast<std::uint8_t>(argb), static_cast<std::uint8_t>(argb >> 24)};
}

bool HasAlpha(TextureId texture) {
    return Image::IsAlphaFormat(static_cast<Image::Format>(host::gpu::GetFormat(texture)));
}

/// Textures count from the bottom-left corner, images from the top-left one.
host::gpu::Rect AreaIn(TextureId texture, int x, int y, int width, int height) {
    const int fullWidth = host::gpu::Width(texture), fullHeight = host::gpu::Height(texture);
    // Compares with what is left beyond x and y instead of adding, so large arguments can't
    // overflow. Empty areas pass.
    if (x < 0 || y < 0 || width < 0 || height < 0 || width > fullWidth - x || height > fullHeight - y)
        throw port::ArgumentOutOfRangeException(
            Concat(u"pixels ", x, u",", y, u",", width, u",", height, u" of ", fullWidth, u",", fullHeight));
    // In a texture 100 high, 20 rows from y = 10 cover 10 to 29 from the top, so they start at 100
    // - 10 - 20 = 70 from the bottom.
    return {x, fullHeight - y - height, width, height};
}

std::size_t PixelsOf(int width, int height) {
    return static_cast<std::size_t>(width) * static_cast<std::size_t>(height);
}

template <class T>
void CheckCount(std::span<const T> pixels, int width, int height) {
    // Surplus pixels are accepted; only too few would make the row subspans run out of bounds.
    if (pixels.size() < PixelsOf(width, height))
        throw port::IndexOutOfRangeException(Concat(pixels.size(), u" pixels for ", width, u" x ", height));
}

constexpr auto kSame = [](Pixel pixel) { return pixel; };

}  // namespace

// --- Reading -----------------------------------------------------------------------------------------------

TextureId Image::MoveToPixels(int& x, int& y) const {
    if (!IsInAtlas()) return GetTexture2D();
    x += atlasRegion_->X;
    y += atlasRegion_->Y;
    return atlasRegion_->Atlas->GetImage()->GetTexture2D();
}

template <class T, class Convert>
std::vector<T> Image::ReadPixels(int x, int y, int width, int height, bool fromTop, Convert convert) const {
    std::vector<T> result;
    // `result` is filled through a reference and returned right after, so the work has to be
    // finished when RunOnUiThread returns.
    RunOnUiThread([&] {
        // Moves this method's own copies of x and y. It must come before AreaIn, which measures
        // against the texture returned here.
        const TextureId texture = MoveToPixels(x, y);
        // Without a texture the caller gets an empty vector, not width * height blank pixels.
        if (texture == TextureId::None) return;
        const std::vector<Pixel> part = host::gpu::ReadPart(texture, AreaIn(texture, x, y, width, height));
        // ORed into each alpha below: 0 changes nothing, while 0xFF makes pixels from a format
        // without alpha opaque, whatever was read for them.
        const std::uint8_t opaque = HasAlpha(texture) ? 0 : 0xFF;
        result.reserve(part.size());
        for (int i = 0; i < height; ++i) {
            // `part` begins with the bottom row, so for a height of 3 the order from the top is 2,
            // 1, 0.
            const int row = fromTop ? height - 1 - i : i;
            for (Pixel pixel : std::span(part).subspan(PixelsOf(width, row), PixelsOf(width, 1))) {
                pixel.a |= opaque;
                result.push_back(convert(pixel));
            }
        }
    });
    return result;
}

ColorF Image::GetPixel(int x, int y) const {
    const TextureId texture = MoveToPixels(x, y);
    if (texture == TextureId::None) return {1, 1, 1, 1};
    // One row needs the extra 1: y = 0 in a texture 100 high is row 99. The height is that of the
    // atlas when there is one, matching the moved y.
    const host::gpu::Color color = host::gpu::GetPixel(texture, x, host::gpu::Height(texture) - 1 - y);
    return {color.r, color.g, color.b, color.a};
}

ColorF Image::GetPixelBilinear(float x, float y) const {
    // Starting from 0, the two collect just the atlas offset, because the real position is
    // fractional and MoveToPixels takes integers.
    int offsetX = 0, offsetY = 0;
    const TextureId texture = MoveToPixels(offsetX, offsetY);
    if (texture == TextureId::None) return {1, 1, 1, 1};
    const auto width = static_cast<float>(host::gpu::Width(texture));
    const auto height = static_cast<float>(host::gpu::Height(texture));
    // The sampler wants fractions of the whole texture. With 256 rows, an atlas offset of 64 and y
    // = 10 it gets (256 - 1 - 10 - 64) / 256 = 181 / 256.
    const host::gpu::Color color =
        host::gpu::SampleBilinear(texture, (x + static_cast<float>(offsetX)) / width,
                                  (height - 1 - y - static_cast<float>(offsetY)) / height);
    return {color.r, color.g, color.b, color.a};
}

std::vector<Pixel> Image::GetPixels(int x, int y, int width, int height) const {
    return ReadPixels<Pixel>(x, y, width, height, true, kSame);
}

// Only the order of the result is native, with the bottom row first; x and y still count from the
// top-left corner.
std::vector<Pixel> Image::GetNativePixels(int x, int y, int width, int height) const {
    return ReadPixels<Pixel>(x, y, width, height, false, kSame);
}

std::vector<int> Image::GetARGBPixels(int x, int y, int width, int height) const {
    return ReadPixels<int>(x, y, width, height, true, ToArgb);
}

std::vector<int> Image::GetRGBPixels(int x, int y, int width, int height) const {
    return ReadPixels<int>(x, y, width, height, true, [](Pixel pixel) { return ToArgb(pixel) | kOpaque; });
}

// --- Writing -----------------------------------------------------------------------------------------------

template <class T, class Convert>
void Image::WritePixels(int x, int y, int width, int height, std::span<const T> pixels, Convert convert) {
    RunOnUiThread([&] {
        if (GetTexture2D() == TextureId::None) return;
        // Area and count are both checked before a pixel is converted, so a bad call throws with
        // the texture unchanged.
        const host::gpu::Rect area = AreaIn(image_, x, y, width, height);
        CheckCount(pixels, width, height);
        std::vector<Pixel> part;
        part.reserve(PixelsOf(width, height));
        // Takes the caller's last row first, since the texture's area begins at its bottom.
        for (int row = height; row-- > 0;)
            std::ranges::transform(pixels.subspan(PixelsOf(width, row), PixelsOf(width, 1)),
                                   std::back_inserter(part), convert);
        host::gpu::WritePart(image_, area, part);
    });
}

void Image::SetPixel(int x, int y, const ColorF& color) {
    if (GetTexture2D() == TextureId::None) return;
    const int row = height_ - 1 - y;
    host::gpu::SetPixel(image_, x, row, {color.r, color.g, color.b, color.a});
    // Applies a single pixel. The clamps keep that rectangle inside the image even when x or y
    // lies outside: x = -1 becomes 0.
    host::gpu::Apply(image_, {std::clamp(x, 0, width_ - 1), std::clamp(row, 0, height_ - 1), 1, 1});
}

void Image::SetPixels(int x, int y, int width, int height, std::span<const Pixel> pixels) {
    WritePixels(x, y, width, height, pixels, kSame);
}

void Image::SetARGBPixels(int x, int y, int width, int height, std::span<const int> pixels) {
    WritePixels(x, y, width, height, pixels, ToPixel);
}

void Image::SetRGBPixels(int x, int y, int width, int height, std::span<const int> pixels) {
    WritePixels(x, y, width, height, pixels, [](int rgb) { return ToPixel(rgb | kOpaque); });
}

// Counterpart of GetNativePixels: the rows already start at the bottom and go out without a copy
// or conversion.
void Image::SetNativePixels(int x, int y, int width, int height, std::span<const Pixel> pixels) {
    RunOnUiThread([&] {
        if (GetTexture2D() == TextureId::None) return;
        const host::gpu::Rect area = AreaIn(image_, x, y, width, height);
        CheckCount(pixels, width, height);
        host::gpu::WritePart(image_, area, pixels);
    });
}

void Image::Apply() {
    RunOnUiThread([this] {
        if (GetTexture2D() != TextureId::None) host::gpu::Apply(image_);
    });
}

void Image::Clear(int x, int y, int width, int height, int argb) {
    RunOnUiThread([&] {
        if (GetTexture2D() == TextureId::None) return;
        const host::gpu::Rect area = AreaIn(image_, x, y, width, height);
        // One colour throughout, so the order of rows doesn't matter.
        host::gpu::WritePart(image_, area, std::vector(PixelsOf(width, height), ToPixel(argb)));
    });
}

void Image::SetFilterMode(Filter filter) {
    RunOnUiThread([&] {
        if (GetTexture2D() != TextureId::None)
            host::gpu::SetFilter(image_, static_cast<host::gpu::Filter>(filter));
    });
}

void Image::SetWrapMode(bool repeat) {
    RunOnUiThread([&] {
        if (GetTexture2D() != TextureId::None)
            host::gpu::SetWrap(image_, repeat ? host::gpu::Wrap::Repeat : host::gpu::Wrap::Clamp);
    });
}

// --- Transparency ------------------------------------------------------------------------------------------

int Image::GetAlphaType() {
    // An alpha set for the whole image decides before the cache is asked: 0 leaves every pixel
    // clear, and 1 to 254 leaves none opaque.
    if (alpha_ == 0) return ALPHATYPE_ALPHATEST;
    if (alpha_ < 255) return ALPHATYPE_TRANSPARENT;
    if (alphaType_ != -1) return alphaType_;
    alphaType_ = ALPHATYPE_OPAQUE;
    // Nothing to count without a texture, and render targets aren't read back; both are cached as
    // opaque. An image in an atlas skips the test because its pixels aren't in image_.
    if (!IsInAtlas() && (image_ == TextureId::None || host::gpu::IsTarget(image_))) return alphaType_;

    alphaType_ = GetAlphaType(GetNativePixels(0, 0, width_, height_));
    return alphaType_;
}

// Alpha 0 to 2 counts as clear and only 255 as opaque; anything between is partial. So {0, 2, 255}
// is ALPHATEST, {2, 128} TRANSPARENT and {128, 255} OPATRANS. No pixels at all count as opaque.
int Image::GetAlphaType(std::span<const Pixel> pixels) {
    const auto clear = std::ranges::count_if(pixels, [](Pixel pixel) { return pixel.a < 3; });
    const auto opaque = std::ranges::count_if(pixels, [](Pixel pixel) { return pixel.a == 255; });
    const bool hasPartial = clear + opaque < std::ssize(pixels);
    if (hasPartial) return opaque == 0 ? ALPHATYPE_TRANSPARENT : ALPHATYPE_OPATRANS;
    return clear > 0 ? ALPHATYPE_ALPHATEST : ALPHATYPE_OPAQUE;
}

void Image::SetAlpha(int alpha) {
    RunOnUiThread([&] {
        if (GetTexture2D() == TextureId::None || alpha == alpha_) return;
        alpha_ = alpha;
        // Replaces each pixel's alpha instead of scaling it, so the earlier differences are lost
        // and a later 255 doesn't bring them back.
        for (Pixel& pixel : host::gpu::Pixels(image_))
            pixel.a = static_cast<std::uint8_t>(std::clamp(alpha, 0, 255));
        host::gpu::Apply(image_);
        if (alpha >= 255)
            alphaType_ = -1;
        else if (alphaType_ == ALPHATYPE_OPAQUE || alphaType_ == ALPHATYPE_ALPHATEST)
            alphaType_ = ALPHATYPE_TRANSPARENT;
    });
}

void Image::SetTransparentEnabled(bool enabled) {
    RunOnUiThread([&] {
        if (GetTexture2D() == TextureId::None) return;
        const bool hadAlpha = IsAlphaFormat(GetFormat());
        // Has to be read before SetTexture below swaps the texture. Pixels of a format without
        // alpha arrive with alpha 255, so those that don't match the transparent colour stay
        // opaque.
        std::vector<int> pixels = GetARGBPixels(0, 0, width_, height_);
        // A new texture is needed only when the alpha channel has to appear or go; otherwise the
        // pixels are written back into the present one.
        if (hadAlpha != enabled) {
            const host::gpu::Format format = enabled ? host::gpu::Format::Argb32 : host::gpu::Format::Rgb24;
            SetTexture(host::gpu::CreateTexture(width_, height_, format,
                                                static_cast<host::gpu::Filter>(GetFilter())));
        }
        if (enabled) {
            for (int& pixel : pixels) {
                // Compares colours without their alpha. If transparentColor_ is 0xFF00FF, the
                // pixel 0xFFFF00FF matches and becomes 0x00FF00FF: clear, with its colour kept.
                if (((pixel ^ transparentColor_) & 0xFFFFFF) == 0) pixel &= 0xFFFFFF;
            }
            SetARGBPixels(0, 0, width_, height_, pixels);
            // Pixels may be clear now, so opaque no longer holds. Other values, -1 among them,
            // stay.
            if (alphaType_ == ALPHATYPE_OPAQUE) alphaType_ = ALPHATYPE_ALPHATEST;
        } else {
            SetRGBPixels(0, 0, width_, height_, pixels);
            alphaType_ = ALPHATYPE_OPAQUE;
        }
    });
}

// --- Other sizes -------------------------------------------------------------------------------------------

void Image::Resize(int width, int height, int srcX, int srcY, int srcWidth, int srcHeight) {
    // Thrown before anything is created: the method samples image_ and then replaces it, which
    // can't work for a mere region of an atlas.
    if (atlasRegion_) throw Exception(u"アトラス化されています");
    RunOnUiThread([&] {
        if (GetTexture2D() == TextureId::None) return;
        const auto texture = host::gpu::CreateTexture(width, height, host::gpu::GetFormat(image_),
                                                      host::gpu::GetFilter(image_));
        const std::span<Pixel> pixels = host::gpu::Pixels(texture);
        // Runs on over all rows, which are filled from the bottom up to match the texture's order.
        std::size_t next = 0;
        for (int row = 0; row < height; ++row) {
            // Scales the distance from the top, in 64 bits so that the product can't overflow.
            // Taking all 100 rows down to 50, row 0 gives 100 and thus v = 0, and row 49 gives 2
            // and thus v = 0.98.
            const auto fromTop = static_cast<int>(std::int64_t{srcHeight} * (height - row) / height) + srcY;
            const float v = static_cast<float>(height_ - fromTop) / static_cast<float>(height_);
            for (int column = 0; column < width; ++column) {
                const auto x = static_cast<int>(std::int64_t{column} * srcWidth / width) + srcX;
                const float u = static_cast<float>(x) / static_cast<float>(width_);
                pixels[next++] = host::gpu::ToPixel(host::gpu::SampleBilinear(image_, u, v));
            }
        }
        host::gpu::Apply(texture);
        // Last, since the loops sample the old image_ and divide by its width_ and height_.
        SetTexture(texture);
    });
}

void Image::Resize(float percent) {
    Resize(ToInt(static_cast<float>(width_) * percent / 100),
           ToInt(static_cast<float>(height_) * percent / 100));
}

namespace {

// One scaling job shared by several threads. It only refers to both vectors, so they must outlive
// it. Point and Bilinear write just the rows from `begin` up to `end`, so threads with separate
// ranges need no lock.
struct Scaling {
    const std::vector<Pixel>& from;
    int fromWidth, fromHeight;
    std::vector<Pixel>& to;
    int width, height;

    static float Ratio(int from, int to) { return static_cast<float>(from) / static_cast<float>(to); }
    // Limits only the upper side, for neighbours one past the last row or column; x and y must not
    // be negative.
    Pixel At(int x, int y) const {
        return from[static_cast<std::size_t>(std::min(y, fromHeight - 1)) *
                        static_cast<std::size_t>(fromWidth) +
                    static_cast<std::size_t>(std::min(x, fromWidth - 1))];
    }

    void Point(int begin, int end) const {
        const float ratioX = Ratio(fromWidth, width), ratioY = Ratio(fromHeight, height);
        auto next = to.begin() + std::ptrdiff_t{begin} * width;
        for (int y = begin; y < end; ++y) {
            for (int x = 0; x < width; ++x)
                *next++ = At(ToInt(static_cast<float>(x) * ratioX), ToInt(static_cast<float>(y) * ratioY));
        }
    }

    void Bilinear(int begin, int end) const {
        // Spreads the target over the gaps between source pixels: 4 pixels to 8 gives 3 / 8, so x
        // = 7 falls at 2.625, between columns 2 and 3. A source one pixel wide gives 0, and At
        // turns column 1 back into 0.
        const float ratioX = Ratio(fromWidth - 1, width), ratioY = Ratio(fromHeight - 1, height);
        auto next = to.begin() + std::ptrdiff_t{begin} * width;
        for (int y = begin; y < end; ++y) {
            const float fy = static_cast<float>(y) * ratioY;
            const int row = ToInt(fy);
            for (int x = 0; x < width; ++x) {
                const float fx = static_cast<float>(x) * ratioX;
                const int column = ToInt(fx);
                const float tx = fx - static_cast<float>(column), ty = fy - static_cast<float>(row);
                *next++ = Lerp(Lerp(At(column, row), At(column + 1, row), tx),
                               Lerp(At(column, row + 1), At(column + 1, row + 1), tx), ty);
            }
        }
    }

    // The 0.5 makes the cast round to the nearest value: from 10 to 20 at 0.25 is 12.5, stored as
    // 13.
    static Pixel Lerp(Pixel a, Pixel b, float t) {
        const auto mix = [t](int from, int to) {
            return static_cast<std::uint8_t>(static_cast<float>(from) + static_cast<float>(to - from) * t +
                                             0.5f);
        };
        return {mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a)};
    }
};

}  // namespace

void Image::Resize(TextureId texture, int width, int height, Filter filter) {
    if (width < 1 || height < 1)
        throw port::ArgumentOutOfRangeException(Concat(u"no size: ", width, u" x ", height));
    const std::span<Pixel> pixels = host::gpu::Pixels(texture);
    // Scaling works from this copy into `to`, so the texture keeps its old pixels until the
    // workers are done.
    const std::vector<Pixel> from(pixels.begin(), pixels.end());
    if (from.empty()) return;
    std::vector<Pixel> to(static_cast<std::size_t>(width) * static_cast<std::size_t>(height));
    const Scaling scaling{from, host::gpu::Width(texture), host::gpu::Height(texture), to, width, height};
    const auto work = [&](int begin, int end) {
        if (filter == Filter::Point)
            scaling.Point(begin, end);
        else
            scaling.Bilinear(begin, end);
    };
    {
        // hardware_concurrency may return 0, hence at least 1; at most one thread per row keeps
        // `slice` from becoming 0.
        const int threads = std::clamp(static_cast<int>(std::thread::hardware_concurrency()), 1, height);
        const int slice = height / threads;
        // A jthread joins when destroyed, so the end of this block waits for the workers and `to`
        // is complete before it is copied.
        std::vector<std::jthread> workers;
        for (int i = 0; i + 1 < threads; ++i)
            workers.emplace_back(work, i * slice, (i + 1) * slice);
        // The calling thread takes the last slice and the rows left over by the division: 10 rows
        // on 4 threads are 0-1, 2-3 and 4-5 for the workers and 6-9 here.
        work((threads - 1) * slice, height);
    }
    host::gpu::Resize(texture, width, height);
    // Asks for the pixels again, as the span taken at the top describes the texture at its old
    // size.
    std::ranges::copy(to, host::gpu::Pixels(texture).begin());
    host::gpu::Apply(texture);
}

}  // namespace tarvex

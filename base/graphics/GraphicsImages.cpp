/*
 * Draws images whole, in part, scaled, flipped, as arcs and as repeated tiles. The plain calls
 * build an ImagePart and pass it to _drawImage, which culls, crops, pushes the flip matrix and
 * picks a route: DrawArea or DrawBlock for images stored in pieces, both ending in DrawPieces, or
 * straight on for the rest. These routes meet in _drawBitmap, which works out texture coordinates,
 * and SendBitmap sends the quad once per render pass. Arcs and repeats build their own triangles
 * for DrawPolygons. CheckUse has to run before sizes, pieces or atlas places are read.
 */
#include "base/graphics/Graphics.h"

#include "base/graphics/DrawingWatch.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/port/Profiler.h"
#include "base/resources/Image.h"
#include "base/resources/ImageAtlasManager.h"
#include "base/resources/ResourceManager.h"
#include "host/Dialogs.h"

#include <algorithm>
#include <cmath>

namespace tarvex {

namespace {

// A null image is logged, reported to DrawingWatch::OnFault if a handler is set, and answered with
// false, on which the public draw calls return without drawing.
bool Exists(const Ref<Image>& image) {
    if (image) return true;
    Log::Info(u"[drawImage] image=null");
    if (DrawingWatch::OnFault) DrawingWatch::OnFault(u"missing image");
    return false;
}

}  // namespace

// --- Whole images and parts of them ------------------------------------------------------------------------

void Graphics::DrawImage(const Ref<Image>& image, float x, float y) {
    if (!Exists(image)) return;
    image->CheckUse();
    // DrawBlocks reads the sizes of the grid itself, so the standard size below plays no part in
    // this route.
    if (image->HasOptimize()) return DrawBlocks(image, x, y);
    // Callers think in the logical size, the source is all there is.
    const Image::AreaSize& standard = image->GetStandardResolution();
    // An axis whose standard size is below 1 uses the pixel size. A 512-pixel image with a
    // standard width of 256 is drawn 256 wide from a source 256 wide, which InPixels later
    // stretches to all 512 pixels.
    const auto width = static_cast<float>(standard.width < 1 ? image->GetWidth() : standard.width);
    const auto height = static_cast<float>(standard.height < 1 ? image->GetHeight() : standard.height);
    _drawImage(image, {x, y, width, height, 0, 0, width, height});
}

// Destination and source share one width and height, so nothing is scaled here. The source counts
// in the image's standard size where it has one, because the conversion to pixels comes later.
void Graphics::DrawImage(const Ref<Image>& image, float dx, float dy, int sx, int sy, int width, int height) {
    const auto w = static_cast<float>(width), h = static_cast<float>(height);
    if (Exists(image))
        _drawImage(image, {dx, dy, w, h, static_cast<float>(sx), static_cast<float>(sy), w, h});
}

void Graphics::DrawScaledImage(const Ref<Image>& image, float dx, float dy, float width, float height, int sx,
                               int sy, int swidth, int sheight) {
    if (!Exists(image)) return;
    _drawImage(image, {dx, dy, width, height, static_cast<float>(sx), static_cast<float>(sy),
                       static_cast<float>(swidth), static_cast<float>(sheight)});
}

// Null is ignored without a log entry, unlike in the draw calls.
void Graphics::ImageCheckUse(const Ref<Image>& image) {
    if (image) image->CheckUse();
}

// Cuts the part down to imageClip_, one axis after the other, and moves the source along with the
// destination. False means that nothing is left to draw. The part may then be cropped on one axis
// only, so a caller must drop it.
bool Graphics::CropImage(ImagePart& part) const noexcept {
    // One axis: the destination, its part of the source, the clip.
    const auto crop = [](float& d, float& size, float& s, float& ssize, float clip, float clipSize,
                         bool mirror) {
        // NaN marks an axis without a clip, and the part passes through unchanged.
        if (std::isnan(clip) || std::isnan(clipSize)) return true;
        // Take a destination of 100 from 10, a source of 50 from 0 and a clip of 40 from 30. The
        // overlap is 30 to 70, so the source runs from 20 / 100 * 50 = 10 to 60 / 100 * 50 = 30.
        const float begin = std::max(clip, d), end = std::min(clip + clipSize, d + size);
        const float from = (begin - d) / size * ssize + s, to = (end - d) / size * ssize + s;
        const float newSize = to - from;
        float newStart = static_cast<float>(ToInt(from));
        // Mirrored, the visible left side shows the right side of the source, so the start is
        // counted from the other end. In the example above it becomes 0 + 50 + 0 - (20 + 10) = 20,
        // and the source covers 20 to 40.
        if (mirror) newStart = static_cast<float>(ToInt(s + ssize + s - (newSize + newStart)));
        // Written as a negated test so that NaN, which fails every comparison, is rejected as
        // well. The part is changed only after this point.
        if (!(end - begin > 0 && newSize > 0)) return false;
        d = begin;
        size = end - begin;
        s = newStart;
        ssize = newSize;
        return true;
    };
    const bool mirrorX = flipmode_ == FLIP_HORIZONTAL || flipmode_ == FLIP_ROTATE;
    const bool mirrorY = flipmode_ == FLIP_VERTICAL || flipmode_ == FLIP_ROTATE;
    return crop(part.dx, part.width, part.sx, part.swidth, imageClip_.X, imageClip_.Width, mirrorX) &&
           crop(part.dy, part.height, part.sy, part.sheight, imageClip_.Y, imageClip_.Height, mirrorY);
}

void Graphics::_drawImage(const Ref<Image>& image, ImagePart part) {
    // Comparing plain rectangles is meaningful only while no local matrix moves the part, so under
    // a matrix nothing is culled. A part that just touches the edge is still drawn.
    if (culling_ && !CheckLocalMatrix() &&
        (culling_.X > part.dx + part.width || culling_.Y > part.dy + part.height ||
         culling_.Right() < part.dx || culling_.Bottom() < part.dy))
        return;

    const auto sample = Profiler::BeginSample(u"DrawImage");
    image->CheckUse();  // which may bring its pieces
    const auto* optimized = image->GetOptimize();
    // Entries in areas make the image a sheet, whose parts are looked up by exact rectangle.
    // Cropping would change that rectangle and DrawArea would no longer find it, so sheets skip
    // CropImage.
    const bool sheet = optimized && !optimized->areas.empty();
    if (!sheet) {
        if (!CropImage(part)) return;
    } else if (imageClip_.X == imageClip_.X || imageClip_.Y == imageClip_.Y) {
        // A coordinate equals itself unless it is NaN, so this branch means that a clip is set and
        // will be ignored. The flag limits the message to once per run, and it is set only when
        // Config::PRINT allows the message.
        static bool warned = false;
        if (Config::PRINT && !std::exchange(warned, true))
            host::dialogs::Toast("sebを使って最適化した画像に ImageClip は使えません。");
    }

    // The flip is a matrix around the middle of the source size as it stands after cropping, so
    // this has to follow CropImage. Quarter turns rotate by 90 degrees, the other modes scale by
    // -1 on the axes whose bits are set.
    if (flipmode_ != FLIP_NONE) {
        const float px = part.swidth * 0.5f, py = part.sheight * 0.5f;
        if (flipmode_ == FLIP_ROTATE_LEFT || flipmode_ == FLIP_ROTATE_RIGHT) {
            PushMatrix(Matrix::Rotate(flipmode_ == FLIP_ROTATE_LEFT ? -90.0f : 90.0f, px, py));
        } else {
            PushMatrix(Matrix::Scale((flipmode_ & FLIP_HORIZONTAL) != 0 ? -1.0f : 1.0f,
                                     (flipmode_ & FLIP_VERTICAL) != 0 ? -1.0f : 1.0f, px, py));
        }
    }
    // Pops on every way out of the function. It reads flipmode_ again, so push and pop stay paired
    // only as long as nothing called in between changes the mode.
    const Finally unflip([&] {
        if (flipmode_ != FLIP_NONE) PopMatrix();
    });
    // Only the last route converts the source here. DrawArea must compare the rectangle as the
    // caller gave it, and DrawBlock does its own conversion against the size of the whole grid.
    if (sheet)
        DrawArea(image, part);
    else if (optimized)
        DrawBlock(image, part);
    else
        _drawBitmap(image, InPixels(*image, part));
}

// --- Images that are stored in pieces ----------------------------------------------------------------------

/// All of a grid. Each block is flipped in its place, so the places change, too.
void Graphics::DrawBlocks(const Ref<Image>& image, float x, float y) {
    const ImagePieces& grid = *image->GetOptimize();
    const auto width = static_cast<float>(grid.blockWidth), height = static_cast<float>(grid.blockHeight);
    // Moves the middle of a block the way the flip moves the whole image. It must agree with the
    // matrices that _drawImage pushes, or the blocks would be turned correctly but stand in the
    // wrong places.
    const auto flip = [this](float dx, float dy) -> PointF {
        switch (flipmode_) {
            case FLIP_HORIZONTAL:
                return {-dx, dy};
            case FLIP_VERTICAL:
                return {dx, -dy};
            case FLIP_ROTATE:
                return {-dx, -dy};
            case FLIP_ROTATE_LEFT:
                return {dy, -dx};
            case FLIP_ROTATE_RIGHT:
                return {-dy, dx};
            default:
                return {dx, dy};
        }
    };
    const LocalCoordination together(*this, x, y);
    for (int row = 0; row < grid.heightNum; row++) {
        for (int column = 0; column < grid.widthNum; column++) {
            const auto u = static_cast<float>(column) * width, v = static_cast<float>(row) * height;
            // From the middle of the whole to that of the block.
            const float dx = u - width * static_cast<float>(grid.widthNum - 1) * 0.5f,
                        dy = v - height * static_cast<float>(grid.heightNum - 1) * 0.5f;
            // With two columns of 64 and FLIP_HORIZONTAL, the first block has dx = -32 and place.X
            // = 32, so it is drawn at x + 0 + 32 + 32 = x + 64. The second lands at x, and the two
            // have changed places.
            const PointF place = flip(dx, dy);
            _drawImage(image,
                       {x + u + place.X - dx, y + v + place.Y - dy, width, height, u, v, width, height});
        }
    }
}

// Finds the one block that holds the top left corner of the source and draws from that block
// alone. What reaches past its edge is cut off in DrawPieces, so a part should stay within one
// block.
void Graphics::DrawBlock(const Ref<Image>& image, ImagePart part) {
    const ImagePieces& grid = *image->GetOptimize();
    const auto toPixels = [](float& start, float& size, int blocks, int blockSize, int standard) {
        if (standard < 1) return;
        // With four blocks of 128 and a standard width of 256 the ratio is 512 / 256 = 2. A source
        // of 32 from 96 becomes 64 from 192, which is block 1, and the start inside that block is
        // 192 - 128 = 64.
        const float ratio = static_cast<float>(blocks * blockSize) / static_cast<float>(standard);
        size = static_cast<float>(ToInt(size * ratio));
        start = static_cast<float>(ToInt(start * ratio));
    };
    toPixels(part.sx, part.swidth, grid.widthNum, grid.blockWidth, image->GetStandardResolution().width);
    toPixels(part.sy, part.sheight, grid.heightNum, grid.blockHeight, image->GetStandardResolution().height);

    const int x = port::Divide(ToInt(part.sx), grid.blockWidth),
              y = port::Divide(ToInt(part.sy), grid.blockHeight);
    // A corner outside the grid draws nothing. The check also keeps the entry number passed to
    // DrawPieces within the grid.
    if (x < 0 || y < 0 || x >= grid.widthNum || y >= grid.heightNum) return;
    part.sx -= static_cast<float>(x * grid.blockWidth);
    part.sy -= static_cast<float>(y * grid.blockHeight);
    DrawPieces(image, y * grid.widthNum + x, part);
}

// The source has to equal a listed area in all four values. A rectangle that is only part of an
// area, or spans two, matches none and is dropped silently.
void Graphics::DrawArea(const Ref<Image>& image, ImagePart part) {
    const auto& areas = image->GetOptimize()->areas;
    const auto area = std::ranges::find_if(areas, [&](const ImagePieces::Area& a) {
        return static_cast<float>(a.u) == part.sx && static_cast<float>(a.v) == part.sy &&
               static_cast<float>(a.w) == part.swidth && static_cast<float>(a.h) == part.sheight;
    });
    if (area == areas.end()) return;
    // Pieces are placed relative to the corner of their area, and the match above means that the
    // part starts exactly there.
    part.sx = part.sy = 0;
    DrawPieces(image, static_cast<int>(area - areas.begin()), part);
}

namespace {

/// Its picture may have come into the package with a later archive.
const Ref<Image>& SourceOf(const Ref<Image>& image, const ImagePieces::Piece& piece) {
    // A piece lies either in the image itself or in another picture. For the latter the package's
    // list goes first, and the piece's own reference serves when there is no package or the index
    // is outside the list. The result is a reference, so it must not outlive its owner, and it may
    // be null.
    if (piece.own) return image;
    const ResourceManager* package = image->Resource;
    const bool listed = package && piece.index >= 0 && piece.index < std::ssize(package->img);
    return listed ? package->img[static_cast<std::size_t>(piece.index)] : piece.image;
}

}  // namespace

/// `part` counts its source from the corner of the block or area.
void Graphics::DrawPieces(const Ref<Image>& image, int entry, const ImagePart& part) {
    // What of a piece lies inside the part, along one axis.
    struct Span {
        float from, to, source, size;
    };
    // Cuts one axis to the piece and shrinks the destination by the same share. For a destination
    // of 100 from 10, a source of 50 from 20 and a piece of 30 from 30, the scale is 2. The
    // missing 10 in front move the start to 30, the 10 beyond the piece pull the end back to 90,
    // and 30 source pixels fill the remaining 60. A piece wholly outside ends with a size of zero
    // or less, which _drawBitmap drops.
    const auto fit = [](float d, float size, float s, float ssize, int start, int source, int length) {
        const float scale = size / ssize;
        float offset = s - static_cast<float>(start), extent = ssize;
        Span span{d, d + size, 0, 0};
        if (offset < 0) {
            span.from -= scale * offset;
            extent += offset;
            offset = 0;
        }
        const float beyond = extent + offset - static_cast<float>(length);
        if (beyond > 0) {
            span.to -= scale * beyond;
            extent -= beyond;
        }
        span.source = static_cast<float>(source) + offset;
        span.size = extent;
        return span;
    };

    const ImagePieces& optimized = *image->GetOptimize();
    for (int pass = 0; pass < optimized.pass; pass++) {
        // The pieces of one entry lie next to each other. With two passes, entry 3 owns pieces 6
        // and 7.
        const ImagePieces::Piece& piece = port::At(optimized.pieces, entry * optimized.pass + pass);
        const Ref<Image>& source = SourceOf(image, piece);
        if (!source) continue;
        const Span x = fit(part.dx, part.width, part.sx, part.swidth, piece.X, piece.SrcX, piece.SrcWidth);
        const Span y = fit(part.dy, part.height, part.sy, part.sheight, piece.Y, piece.SrcY, piece.SrcHeight);
        ImagePart placed{x.from, y.from, x.to - x.from, y.to - y.from, x.source, y.source, x.size, y.size};
        // DrawBlock has already turned the source into pixels for a grid's own pieces. Others
        // still count in the standard size of the picture they come from, so that picture does the
        // conversion.
        const bool isInPixels = piece.own && optimized.areas.empty();
        if (!isInPixels) placed = InPixels(*source, placed);
        // Under a matrix the piece's offset goes onto the matrix stack, and the bitmap keeps the
        // corner of the whole part. Otherwise each piece would turn around its own corner and the
        // picture would fall apart. The answer is stored before the push so that the pop matches
        // it.
        const bool turns = CheckLocalMatrix();
        if (turns) {
            // About the corner of the whole
            PushMatrix(Matrix::Translate(x.from - part.dx, y.from - part.dy));
            placed.dx = part.dx;
            placed.dy = part.dy;
        }
        const Finally pop([&] {
            if (turns) PopMatrix();
        });
        _drawBitmap(source, placed);
        CountImage(*source, piece.SrcWidth * piece.SrcHeight);
    }
}

// --- The bitmap path: one part of one texture --------------------------------------------------------------

Graphics::Bitmap Graphics::GetBitmap(const Ref<Image>& image) {
    if (!image) return {image, 0, 0, 0, 0};
    image->CheckUse();
    const AtlasRegion* region = image->IsInAtlas() ? image->GetAtlasRegion() : nullptr;
    const Ref<Image>& texture = region ? region->Atlas->GetImage() : image;
    if (texture->GetImage() == host::gpu::TextureId::None) return {texture, 0, 0, 0, 0};
    const PointF corner = region ? Point(region->X, region->Y) : Point();
    return {texture, corner.X, corner.Y, static_cast<float>(texture->GetWidth()),
            static_cast<float>(texture->GetHeight())};
}

void Graphics::CountImage(Image& image, int area) {
    if (Config::COUNT_ENABLE) {
        Config::drawImageCount_++;
        Config::drawImageArea_ += area;
        // The full size of an image is added only if its last use was not in the current count, so
        // drawing it repeatedly does not add it again. The last use therefore has to be read
        // before MarkUsed, which runs even with counting off.
        if (image.GetLastUse() != Config::checkCount_)
            Config::drawSourceImageArea_ += image.GetWidth() * image.GetHeight();
    }
    image.MarkUsed();
}

// Scales the source from the standard size to pixels and leaves the destination alone. At 512
// pixels and a standard width of 256, a source of 30 from 10 becomes 60 from 20. An axis without a
// standard size is taken as pixels already.
Graphics::ImagePart Graphics::InPixels(const Image& image, ImagePart part) noexcept {
    const auto convert = [](float& start, float& size, int pixels, int standard) {
        if (standard < 1) return;
        const float ratio = static_cast<float>(pixels) / static_cast<float>(standard);
        start *= ratio;
        size *= ratio;
    };
    convert(part.sx, part.swidth, image.GetWidth(), image.GetStandardResolution().width);
    convert(part.sy, part.sheight, image.GetHeight(), image.GetStandardResolution().height);
    return part;
}

// Expects the source in pixels of the image and shifts it by the image's corner in the texture.
// The matrix object stays in force until the function ends, so texts and balloons replayed at the
// end follow the image.
void Graphics::_drawBitmap(const Ref<Image>& image, ImagePart part) {
    const Bitmap bitmap = GetBitmap(image);
    if (bitmap.IsEmpty()) return;
    part.sx += bitmap.x;
    part.sy += bitmap.y;

    const RenderMatrix matrix(*this, part.dx, part.dy);
    // Touches are registered before the source is clamped, so they are passed on even if the part
    // turns out to lie outside the texture.
    if (isGUI_) {
        for (const auto& task : image->Tasks.touches)
            task->Register(part.dx - part.sx, part.dy - part.sy);
    }

    const auto clamp = [](float& start, float& size, float limit) {
        if (start < 0) {
            size += start;
            start = 0;
        }
        size = std::min(size, limit - start);
        return size > 0;
    };
    // Only this copy is clamped. It supplies the texture coordinates and the counted area, while
    // the destination and the replayed tasks keep using the part as it came.
    ImagePart source = part;
    if (!clamp(source.sx, source.swidth, bitmap.width) || !clamp(source.sy, source.sheight, bitmap.height))
        return;

    // A touch inside the pixels' edges, so that no neighbour shines through.
    const float left = (source.sx + 0.005f) / bitmap.width;
    // The start moves in by 0.005 and the width loses 0.015, so the end moves in by 0.01. A source
    // of 32 from 16 covers 16.005 to 47.99.
    const float right = left + (source.swidth - 0.015f) / bitmap.width;
    // Texture rows count from the bottom while the source counts from the top, hence the
    // subtraction from 1.
    const float top = 1 - (source.sy + 0.005f) / bitmap.height;
    const float bottom = top - (source.sheight - 0.015f) / bitmap.height;

    Quad quad;
    // Half of the expansion goes to each side of the destination. The texture coordinates stay as
    // they are, so the picture is stretched slightly.
    const float e = imageExpand_ * 0.5f;
    GetTransRectGL(part.dx - e, part.dy - e, part.width + 2 * e, part.height + 2 * e, quad);
    quad[0].u = quad[3].u = left;
    quad[1].u = quad[2].u = right;
    quad[0].v = quad[1].v = top;
    quad[2].v = quad[3].v = bottom;
    SendBitmap(bitmap.texture, image->GetAlphaType(), renderQueue_ + image->GetRenderQueue(), quad);
    // The count is the number of passes that SendBitmap has just left in the cache, so the log
    // entry has to follow it.
    if (Log::IsLoggingDrawCall && IsRenderGUIMode()) Log::AddLogDrawCall(image, renderCache_.count);

    if (isGUI_ && !(image->Tasks.texts.empty() && image->Tasks.balloons.empty())) ReplayTasks(*image, part);
    CountImage(*image, ToInt(source.swidth * source.sheight));
}

// Draws the texts and balloons recorded on an image again at the size at which the image now
// appears, clipped to its destination. The divisions are sound because _drawBitmap has already
// turned away sources without width or height.
void Graphics::ReplayTasks(Image& image, const ImagePart& part) {
    ClipRect(part.dx, part.dy, part.width, part.height, true);
    const Finally pop([this] { PopClip(); });
    Font::PushLocalizeSetting(false);
    const Finally localize([] { Font::PopLocalizeSetting(); });
    // One scale serves both axes so that letters keep their shape. A source of 100 by 60 shown at
    // 200 by 60 gives min(2, 1) = 1.
    const float scale = std::min(part.width / part.swidth, part.height / part.sheight);
    const auto place = [&](float x, float y) {
        return PointF(part.dx + scale * (x - part.sx), part.dy + scale * (y - part.sy));
    };

    if (!image.Tasks.texts.empty()) {
        PushFont();
        const Finally popFont([this] { PopFont(); });
        for (const ImageTasks::Label& task : image.Tasks.texts) {
            // A copy, so that the recorded font keeps its height and repeated drawing does not
            // scale it again and again. The added 0.01 lifts a product such as 11.995 over the
            // whole number.
            Font font = task.font;
            font.SetHeight(ToInt(scale * static_cast<float>(font.GetHeight()) + 0.01f));
            SetFont(font);
            const PointF p = place(task.X, task.Y);
            DrawPlainString(task.text, p.X, p.Y, task.Anchor, task.Color);
        }
    }
    for (const auto& task : image.Tasks.balloons) {
        const PointF p = place(task->X, task->Y);
        task->Draw(*this, p.X, p.Y, scale);
    }
}

// The rectangle is transformed first, because the balloons are recorded in coordinates of the
// target. Only balloons already recorded get the mask, and without a render target there is
// nothing to do.
void Graphics::MaskBalloon(int x, int y, int width, int height) {
    if (!render_) return;
    const RectangleF r = GetTransRect(static_cast<float>(x), static_cast<float>(y), static_cast<float>(width),
                                      static_cast<float>(height));
    for (const auto& task : render_->Tasks.balloons)
        task->AddMask(ToInt(r.left), ToInt(r.top), ToInt(r.Width()), ToInt(r.Height()));
}

// Keeps materials and colours from the last call and rebuilds them only when the state, texture,
// kind of picture, queue or use of a matrix has changed. UpdateGLClip goes first, since it may
// have to flush what was collected under the old clip.
void Graphics::SendBitmap(const Ref<Image>& texture, int alphaType, int renderQueue, Quad& quad) {
    UpdateGLClip();
    RenderCache& cache = renderCache_;
    if (std::exchange(isStateChanged_, false) || cache.texture != texture ||
        cache.pixels != texture->GetImage() || cache.alphaType != alphaType ||
        cache.renderQueue != renderQueue || cache.hasMatrix != CheckLocalMatrix()) {
        cache.texture = texture;
        cache.pixels = texture->GetImage();
        cache.alphaType = alphaType;
        cache.renderQueue = renderQueue;
        cache.hasMatrix = CheckLocalMatrix();
        cache.count = 0;
        for (const RenderPass& pass : GetRenderPass(alphaType)) {
            const host::gpu::Color color = PassColor(pass, {1, 1, 1, 1}, false);
            Material& material = cache.materials[cache.count];
            material = GetMaterial(pass, texture, alphaType, color.a);
            material.renderQueueOffset = renderQueue;
            // States are needed only for drawing at once. The other path hands the material itself
            // to the mesh manager.
            if (IsRenderGUIMode()) cache.states[cache.count] = material.GetState(height_);
            cache.colors[cache.count++] = color;
        }
    }
    // One quad serves all passes, so its colour is written anew before each. Send copies the
    // vertices, which makes the overwriting harmless.
    for (int i = 0; i < cache.count; i++) {
        for (Vertex& vertex : quad)
            vertex.color = cache.colors[i];
        if (IsRenderGUIMode())
            SendNow(cache.states[i], {&quad, 1});
        else
            Send(cache.materials[i], {&quad, 1});
    }
}

// --- Slices and repeats ------------------------------------------------------------------------------------

void Graphics::DrawImageArc(const Ref<Image>& image, float x, float y, float startAngle, float arcAngle) {
    if (!Exists(image)) return;
    image->CheckUse();
    DrawImageArc(image, x, y, 0, 0, image->GetWidth(), image->GetHeight(), startAngle, arcAngle);
}

// Draws a slice of the image as a fan of triangles around its middle. Angles are in degrees and
// run counterclockwise from the right, as the negated sine shows. Sweeps under 0.1 degrees, NaN
// and empty sizes draw nothing.
void Graphics::DrawImageArc(const Ref<Image>& image, float x, float y, int sx, int sy, int width, int height,
                            float startAngle, float arcAngle) {
    if (!Exists(image)) return;
    const float arc = std::min(std::abs(arcAngle), 360.0f);
    if (!(arc >= 0.1f) || width <= 0 || height <= 0) return;
    // A negative sweep is turned into a positive one from its other end. Start 30 with sweep -60
    // begins at -30, which becomes 330, and runs to 390.
    float start = std::fmod(arcAngle < 0 ? startAngle + arcAngle : startAngle, 360.0f);
    if (start < 0) start += 360;

    // Rays from the middle to the edge of the swollen rectangle: both ends, and the corners between them.
    const float w = static_cast<float>(width), h = static_cast<float>(height);
    const float halfWidth = w / 2 + imageExpand_ * 0.5f, halfHeight = h / 2 + imageExpand_ * 0.5f;
    // Room for seven points: the middle, two rays and at most four corners, as a sweep of up to
    // 360 passes each corner once. Seven points make five triangles, hence 15 indices below.
    std::array<float, 21> verticies;
    std::array<float, 14> texCoords;
    int count = 0;
    const auto add = [&](float dx, float dy) {
        verticies[count * 3] = x + w / 2 + dx;
        verticies[count * 3 + 1] = y + h / 2 + dy;
        verticies[count * 3 + 2] = 0;
        texCoords[count * 2] = static_cast<float>(sx) + w / 2 * (1 + dx / halfWidth);
        texCoords[count * 2 + 1] = static_cast<float>(sy) + h / 2 * (1 + dy / halfHeight);
        count++;
    };
    const auto addRay = [&](float angle) {
        const float dx = FastMath::Cos(angle), dy = -FastMath::Sin(angle);
        // Stretches the direction until it meets the nearer edge. With halves of 50, angle 0 gives
        // length 50 and the point (50, 0).
        const float length = 1 / std::max(std::abs(dx) / halfWidth, std::abs(dy) / halfHeight);
        add(dx * length, dy * length);
    };
    add(0, 0);
    addRay(start);
    const float corner = FastMath::Atan(halfHeight / halfWidth);
    // The end may lie beyond 360, so the corners are tried for a second turn, too. From 270 to 450
    // a square takes the corners at 315 and 405. They are added by rising angle, which the fan
    // needs.
    for (int turn = 0; turn < 2; turn++) {
        const struct {
            float angle, dx, dy;
        } corners[] = {{corner, halfWidth, -halfHeight},
                       {180 - corner, -halfWidth, -halfHeight},
                       {180 + corner, -halfWidth, halfHeight},
                       {360 - corner, halfWidth, halfHeight}};
        for (const auto& c : corners) {
            const float angle = c.angle + static_cast<float>(turn * 360);
            if (angle > start && angle < start + arc) add(c.dx, c.dy);
        }
    }
    addRay(start + arc);

    std::array<int, 15> indicies;
    for (int i = 0; i + 2 < count; i++)
        std::ranges::copy(std::array{0, i + 1, i + 2}, indicies.begin() + i * 3);
    const auto used = [count](auto& list, int each) { return std::span(list).first(count * each); };
    DrawPolygons(image, used(verticies, 3), used(texCoords, 2), {},
                 std::span(indicies).first((count - 2) * 3), PointF(x, y));
}

// The source is in pixels and may exceed the image, which then repeats: a width of 256 on a
// 64-pixel image shows four copies. Wrapping acts on a whole texture, so the image must have one
// of its own.
void Graphics::DrawImageRepeat(const Ref<Image>& image, float x, float y, int sx, int sy, int width,
                               int height) {
    if (!Exists(image)) return;
    image->CheckUse();
    if (image->IsInAtlas()) ImageAtlasManager::GetInstance().AtlasToImage(*image);  // whose rest repeats, too
    host::gpu::SetWrap(image->GetImage(), host::gpu::Wrap::Repeat);
    const auto w = static_cast<float>(width), h = static_cast<float>(height);
    const auto u = static_cast<float>(sx), v = static_cast<float>(sy);
    const float verticies[] = {x, y, 0, x + w, y, 0, x + w, y + h, 0, x, y + h, 0};
    const float texCoords[] = {u, v, u + w, v, u + w, v + h, u, v + h};
    const int indicies[] = {0, 1, 2, 0, 2, 3};
    DrawPolygons(image, verticies, texCoords, {}, indicies);
}

}  // namespace tarvex

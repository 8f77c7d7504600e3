/*
 * Turns rectangles, lines, arcs and triangle meshes into quads and sends them once per render
 * pass. A drawing method lets RenderMatrix adjust its origin first, then maps corners with
 * GetTransPointGL, collects them in shape_ and calls SendShape to colour and send them.
 * DrawPolygons runs its own pass loop, since its vertices have their own colours and texture
 * coordinates. The buffer shape_ is reused between calls, so it is resized or cleared before new
 * corners go in. A triangle is stored as a quad that repeats its third corner.
 */
#include "base/graphics/Graphics.h"

#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/port/Profiler.h"
#include "base/resources/Image.h"

#include <algorithm>
#include <cmath>

namespace tarvex {

namespace {

/// Calls segment(from, to) along an arc. Apart from its ends, all angles are multiples of the step, so that
/// neighbouring arcs meet in the same points.
template <class Segment>
void ForArc(float startAngle, float arcAngle, float step, Segment segment) {
    float start = std::fmod(startAngle, 360.0f);
    if (start < 0) start += 360;
    float arc = std::clamp(arcAngle, -360.0f, 360.0f);
    // A backward arc becomes a forward one over the same range: start 30 with arc -90 runs from
    // -60 to 30. The start can therefore be negative from here on.
    if (arc < 0) {
        start += arc;
        arc = -arc;
    }
    const float end = start + arc;
    float next = step + step * static_cast<float>(ToInt((start + step) / step));
    if (next < start) next += step;
    for (float from = start; from < end; from = next, next += step) {
        // Clipping shortens the last segment and also ends the loop, because the next from then
        // equals end. An arc of zero makes no call at all.
        next = std::min(next, end);
        segment(from, next);
    }
}

// At takes degrees around the centre (x, y). It subtracts the sine because y grows downwards, so 0
// is right, 90 is up and angles run counterclockwise.
struct Ellipse {
    float x, y, rx, ry;

    PointF At(float angle) const { return {x + rx * FastMath::Cos(angle), y - ry * FastMath::Sin(angle)}; }
};

}  // namespace

// Flips y to grow upwards: with dynamic_ and height_ 600 a mapped y of 100 becomes 500, otherwise
// -100. It also resets z, so a caller with a depth sets it afterwards.
void Graphics::GetTransPointGL(float x, float y, Vertex& vertex) const noexcept {
    screenMatrix_.MapPoints(x, y);
    vertex.x = x;
    vertex.y = (dynamic_ ? static_cast<float>(height_) : 0) - y;
    vertex.z = 0;
}

// Corners run top left, top right, bottom right, bottom left, an order that DrawRect and
// DrawTextImage rely on. Each is mapped by itself, so rotation is kept.
void Graphics::GetTransRectGL(float x, float y, float width, float height, Quad& quad) const noexcept {
    GetTransPointGL(x, y, quad[0]);
    GetTransPointGL(x + width, y, quad[1]);
    GetTransPointGL(x + width, y + height, quad[2]);
    GetTransPointGL(x, y + height, quad[3]);
}

// Expects mapped corners in shape_. Their colours are computed from the same base colour in each
// pass, and an empty shape is counted but not sent.
void Graphics::SendShape(const Text& name, OptionalColor color, host::gpu::Primitive primitive) {
    if (Config::COUNT_ENABLE) Config::drawShapeCount_++;
    if (shape_.empty()) return;
    UpdateGLClip();
    const ColorF own = ArgbToColor(color.value_or(color_));
    for (const RenderPass& pass : GetRenderPass(-1)) {
        const host::gpu::Color c = PassColor(pass, own, true);
        for (Quad& quad : shape_) {
            for (Vertex& vertex : quad)
                vertex.color = c;
        }
        const Material material = GetMaterial(pass, nullptr, -1, c.a);
        if (primitive == host::gpu::Primitive::Quads)
            Send(material, shape_);
        else
            host::gpu::Draw(material.GetState(height_), primitive,
                            {shape_.front().data(), shape_.size() * 4});
        if (Log::IsLoggingDrawCall && IsRenderGUIMode()) Log::AddLogDrawCall(name, 1);
    }
}

void Graphics::FillRect(float x, float y, float width, float height, OptionalColor color) {
    const RenderMatrix matrix(*this, x, y);
    shape_.resize(1);
    GetTransRectGL(x, y, width, height, shape_[0]);
    SendShape(u"* FillRect", color);
}

void Graphics::FillClipRect(float x, float y, float width, float height) {
    // This rectangle ignores the current screen matrix. The second guard restores the counter that
    // SendShape raises, so clipping does not count as a drawn shape.
    const Temporarily pixels(screenMatrix_, Matrix());
    const Temporarily count(Config::drawShapeCount_, Config::drawShapeCount_);
    shape_.resize(1);
    GetTransRectGL(x, y, width, height, shape_[0]);
    SendShape(u"* FillClipRect", {});
}

void Graphics::DrawRect(float x, float y, float width, float height, OptionalColor color) {
    const RenderMatrix matrix(*this, x, y);
    // The frame is one unit thick and reaches one unit past the size: width 10 at x 0 gives outer
    // edges 0 and 11, inner edges 1 and 10. The four sides meet along the diagonals without
    // overlap, so translucent colours blend once.
    Quad outer, inner;
    GetTransRectGL(x, y, width + 1, height + 1, outer);
    GetTransRectGL(x + 1, y + 1, width - 1, height - 1, inner);
    shape_.resize(4);
    for (int i = 0; i < 4; i++) {
        const int next = (i + 1) % 4;
        shape_[i] = {outer[i], outer[next], inner[next], inner[i]};
    }
    SendShape(u"* DrawRect", color);
}

void Graphics::DrawLine(float x1, float y1, float x2, float y2, float lineWidth, OptionalColor color) {
    // The direction is taken before RenderMatrix can move the first point. The second point is
    // then rebuilt from it, so both move together.
    const float dx = x2 - x1, dy = y2 - y1;
    const RenderMatrix matrix(*this, x1, y1);
    x2 = x1 + dx;
    y2 = y1 + dy;
    shape_.resize(1);
    // Straight thin lines include both end points: from (2, 5) to (6, 5) is a rectangle 5 wide and
    // 1 high.
    if (lineWidth == 1 && (dx == 0 || dy == 0)) {
        GetTransRectGL(std::min(x1, x2), std::min(y1, y2), std::abs(dx) + 1, std::abs(dy) + 1, shape_[0]);
        SendShape(u"* FillRect", color);
        return;
    }
    const float length = std::hypot(dx, dy);
    // The unit normal spreads the line to both sides, a whole number on one and the rest on the
    // other. A line of length zero gets a zero normal instead of a division by zero, and its quad
    // collapses to a point.
    const float nx = length > 0 ? dy / length : 0, ny = length > 0 ? -dx / length : 0;
    const float half = static_cast<float>(ToInt(lineWidth * 0.5f)), rest = lineWidth - half;
    GetTransPointGL(x1 - nx * half, y1 - ny * half, shape_[0][0]);
    GetTransPointGL(x2 - nx * half, y2 - ny * half, shape_[0][1]);
    GetTransPointGL(x2 + nx * rest, y2 + ny * rest, shape_[0][2]);
    GetTransPointGL(x1 + nx * rest, y1 + ny * rest, shape_[0][3]);
    SendShape(u"* DrawLine", color);
}

void Graphics::FillTriangle(float x1, float y1, float x2, float y2, float x3, float y3, OptionalColor color) {
    const float oldX = x1, oldY = y1;
    const RenderMatrix matrix(*this, x1, y1);
    // The other two points follow whatever shift the first one got.
    const float dx = x1 - oldX, dy = y1 - oldY;
    shape_.resize(1);
    Quad& quad = shape_[0];
    GetTransPointGL(x1, y1, quad[0]);
    GetTransPointGL(x2 + dx, y2 + dy, quad[1]);
    GetTransPointGL(x3 + dx, y3 + dy, quad[2]);
    quad[3] = quad[2];
    SendShape(u"* FillTriangle", color);
}

void Graphics::DrawArc(float x, float y, float width, float height, float startAngle, float arcAngle,
                       float lineWidth) {
    const RenderMatrix matrix(*this, x, y);
    const float rx = width * 0.5f, ry = height * 0.5f;
    const Ellipse outer{x + rx, y + ry, rx, ry};
    const Ellipse inner{x + rx, y + ry, rx - lineWidth, ry - lineWidth};
    const float size = std::abs(width) + std::abs(height);
    // Larger arcs get finer steps: a circle of 100 by 100 has size 200 and (8 + 1) * 8 + 8 = 80
    // segments of 4.5 degrees.
    const int segments = std::min(ToInt((size * 2 / 50 + 1) * 8 + 8), 4096);
    const bool hairline = lineWidth == 0 && IsRenderGUIMode();
    shape_.clear();
    ForArc(startAngle, arcAngle, 360.0f / static_cast<float>(segments), [&](float from, float to) {
        Quad& quad = shape_.emplace_back();
        int corner = 0;
        for (const PointF& p : {inner.At(from), outer.At(from), outer.At(to), inner.At(to)})
            GetTransPointGL(p.X, p.Y, quad[corner++]);
        // Lines takes the corners in pairs. With no width inner and outer points coincide, so
        // without the swap each pair would be a single point.
        if (hairline) std::swap(quad[1], quad[3]);  // lines along the segment
    });
    SendShape(u"* DrawArc", {}, hairline ? host::gpu::Primitive::Lines : host::gpu::Primitive::Quads);
}

void Graphics::FillArc(float x, float y, float width, float height, float startAngle, float arcAngle,
                       OptionalColor color) {
    const RenderMatrix matrix(*this, x, y);
    const float rx = width * 0.5f, ry = height * 0.5f;
    const Ellipse rim{x + rx, y + ry, rx, ry};
    shape_.clear();
    ForArc(startAngle, arcAngle, 8, [&](float from, float to) {
        Quad& quad = shape_.emplace_back();
        int corner = 0;
        for (const PointF& p : {PointF(rim.x, rim.y), rim.At(from), rim.At(to)})
            GetTransPointGL(p.X, p.Y, quad[corner++]);
        quad[3] = quad[2];
    });
    SendShape(u"* FillArc", color);
}

// Four quarter discs and three rectangles touch without overlapping, as long as r is at most half
// the shorter side. At 100 by 40 with r 10, the side strips are 10 by 20 and the middle is 80 by
// 40. Each piece is counted as its own shape.
void Graphics::FillRoundRect(float x, float y, float width, float height, float r, OptionalColor color) {
    const LocalCoordination together(*this, x, y);
    const float d = 2 * r;
    FillArc(x, y, d, d, 90, 90, color);
    FillArc(x + width - d, y, d, d, 0, 90, color);
    FillArc(x + width - d, y + height - d, d, d, 270, 90, color);
    FillArc(x, y + height - d, d, d, 180, 90, color);
    FillRect(x, y + r, r, height - d, color);
    FillRect(x + r, y, width - d, height, color);
    FillRect(x + width - r, y + r, r, height - d, color);
}

void Graphics::DrawPolygons(const Ref<Image>& image, std::span<const float> verticies,
                            std::span<const float> texCoords, std::span<const int> colors,
                            std::span<const int> indicies, std::optional<PointF> pivot) {
    const auto sample = Profiler::BeginSample(u"DrawPolygons");
    const std::size_t count = verticies.size() / 3;
    if (count == 0) return;
    if ((!texCoords.empty() && texCoords.size() < count * 2) || (!colors.empty() && colors.size() < count))
        throw port::ArgumentException();

    // Without a pivot the smallest x and y of the vertices serve, moved by half of imageExpand_.
    if (!pivot) {
        pivot.emplace(verticies[0], verticies[1]);
        for (std::size_t i = 0; i < count; i++)
            *pivot = {std::min(pivot->X, verticies[i * 3]), std::min(pivot->Y, verticies[i * 3 + 1])};
        *pivot = {pivot->X + imageExpand_ * 0.5f, pivot->Y + imageExpand_ * 0.5f};
    }
    float x = pivot->X, y = pivot->Y;
    const RenderMatrix matrix(*this, x, y);
    const float dx = x - pivot->X, dy = y - pivot->Y;

    const Bitmap bitmap = GetBitmap(image);
    if (image && bitmap.IsEmpty()) return;
    corners_.resize(count);
    float alpha = 0;
    for (std::size_t i = 0; i < count; i++) {
        Vertex& vertex = corners_[i];
        GetTransPointGL(verticies[i * 3] + dx, verticies[i * 3 + 1] + dy, vertex);
        vertex.z = verticies[i * 3 + 2];
        if (image && !texCoords.empty()) {
            // Texture coordinates are pixels relative to the bitmap's origin: x 32 plus 16 in a
            // width of 128 gives u 0.375. v is flipped to grow upwards.
            vertex.u = (bitmap.x + texCoords[i * 2]) / bitmap.width;
            vertex.v = 1 - (bitmap.y + texCoords[i * 2 + 1]) / bitmap.height;
        }
        const int color = !colors.empty() ? colors[i] : image ? WHITE : color_;
        alpha += ArgbToColor(color).a / static_cast<float>(count);
    }

    UpdateGLClip();
    // If there is no pass, the area count below must not find quads of an earlier shape.
    shape_.clear();
    const int alphaType = image ? image->GetAlphaType() : -1;
    const Temporarily queue(renderQueue_, renderQueue_ + (image ? image->GetRenderQueue() : 0));
    for (const RenderPass& pass : GetRenderPass(alphaType)) {
        for (std::size_t i = 0; i < count; i++) {
            const int color = !colors.empty() ? colors[i] : image ? WHITE : color_;
            corners_[i].color = PassColor(pass, ArgbToColor(color), !image);
        }
        shape_.clear();
        for (std::size_t i = 0; i + 2 < indicies.size(); i += 3) {
            const Vertex &a = port::At(corners_, indicies[i]), &b = port::At(corners_, indicies[i + 1]),
                         &c = port::At(corners_, indicies[i + 2]);
            shape_.push_back({a, b, c, c});
        }
        if (shape_.empty()) return;
        // The material takes one alpha, the average over all vertices. Adding up fractions can end
        // just below 1, so nearly opaque is taken as opaque.
        const float passAlpha = alpha * static_cast<float>(pass.alphaRatio) / 255;
        Send(GetMaterial(pass, bitmap.texture, alphaType, passAlpha >= 0.999f ? 1 : passAlpha), shape_);
        if (Log::IsLoggingDrawCall && IsRenderGUIMode()) Log::AddLogDrawCall(image, 1);
    }

    if (!image) {
        if (Config::COUNT_ENABLE) Config::drawShapeCount_++;
        return;
    }
    // Adds up the texture pixels used, from the quads of the last pass. A triangle with u and v
    // legs of 0.5 in a 128 by 128 texture covers 0.125 * 16384 = 2048.
    int area = 0;
    for (const Quad& quad : shape_) {
        const float part = std::abs((quad[1].u - quad[0].u) * (quad[2].v - quad[0].v) -
                                    (quad[2].u - quad[0].u) * (quad[1].v - quad[0].v)) /
                           2;
        area += ToInt(part * bitmap.width * bitmap.height);
    }
    CountImage(*image, area);
}

}  // namespace tarvex

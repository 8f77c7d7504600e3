/*
 * Splits a frame's lines into groups with depths of their own, draws sheets group by group and
 * steps their animation. GetDepthInfo builds the groups of a frame on first use and keeps them in
 * depthInfoList_; RenderGroups sets the depth for each one and draws its lines. Sheets drawn at
 * their current frame are registered by PushThisFrameRender. ThisFrameRenderAnimation then moves
 * the registered ones on, and has to run before ResetThisFrameRender, which empties the list.
 */
#include "base/graphics/Graphics.h"
#include "base/resources/Seb.h"
#include "base/resources/SebData.h"

#include <algorithm>
#include <cmath>

namespace tarvex {

namespace {

/// The lines on the ground that a mark tells: one or two from its place on.
std::vector<DepthInfo::Line> MakeDepthLines(const Sprite& mark, int scale) {
    // U, V and W, H are offsets to end points here, not a texture area and a size. A mark at (10,
    // 5) with U 20 and V 0 gives, at scale 4, a line from (10, 20) to (30, 20).
    const int x = mark.TransX, y = mark.TransY;
    std::vector<DepthInfo::Line> lines;
    if (mark.U != 0 || mark.V != 0) lines.push_back({x, y * scale, x + mark.U, (y + mark.V) * scale});
    if (mark.W != 0 || mark.H != 0) lines.push_back({x, y * scale, x + mark.W, (y + mark.H) * scale});
    // A mark without an end point still gives one line, so the minimum that MakeDepthInfo takes
    // over them has something to work on.
    if (lines.empty()) lines.push_back({});
    return lines;
}

}  // namespace

Rect DepthInfo::GetBoundingRect(int dx, int dy) const {
    // The bound is kept unmirrored, so the sheet mirrors it here, before the shift.
    Rect rect = port::Checked(seb_).Mirror(bound);
    rect.X += dx;
    rect.Y += dy;
    return rect;
}

// --- Depth groups ------------------------------------------------------------------------------------------

std::span<const DepthInfo> Seb::GetDepthInfo(int frame, int scale, int defaultDepth, int ignoreDepth) {
    // The cache has one entry per frame whatever the flip, so the flip comes off first. A frame
    // outside gives no groups, and RenderGroups then draws nothing.
    frame = GetRemoveFlipFrame(frame);
    if (frame < 0 || frame >= GetMaxFrame()) return {};
    depthInfoList_.resize(static_cast<std::size_t>(GetMaxFrame()));
    auto& groups = depthInfoList_[frame];
    // The default and ignored depths count only when groups are made; later calls get the kept
    // ones whatever they pass.
    if (groups.empty() || groups.front().scale == 0) {
        groups =
            MakeDepthInfo(frame, scale, defaultDepth == kNoDepth ? defaultDepth_ : defaultDepth, ignoreDepth);
    } else if (groups.front().scale != scale) {
        // A depth of 48 at scale 4 becomes 2 * (48 / 4) = 24 at scale 2. The kept groups
        // themselves change, so a span handed out earlier shows the new scale, too.
        for (DepthInfo& group : groups) {
            group.depth = scale * (group.depth / group.scale);
            group.scale = scale;
        }
    }
    return groups;
}

std::vector<DepthInfo> Seb::MakeDepthInfo(int frame, int scale, int defaultDepth, int ignoreDepth) const {
    std::vector<DepthInfo> groups;
    const auto begin = [&](int line) {
        DepthInfo group;
        group.seb_ = this;
        group.depth = defaultDepth * scale;
        group.scale = scale;
        group.start = line;
        group.isDefaultDepth = true;
        group.bound = Rect::Null;
        return group;
    };
    const auto finish = [&](DepthInfo& group) {
        // Marks next to each other, or one at the end, leave a group without lines, which is
        // dropped.
        if (group.length == 0) return;
        if (group.bound) {
            group.bound.Width++;
            group.bound.Height++;
        } else {
            group.bound = Rect();
        }
        groups.push_back(std::move(group));
    };

    DepthInfo group = begin(0);
    for (int line = 0; line < GetLayersNum(); line++) {
        const Sprite sprite = GetSprite(frame, line);
        if (sprite.IsMark()) {
            finish(group);
            // finish may have moved the old group away, so it is replaced whole before the mark's
            // values go in.
            group = begin(line + 1);
        }
        if (sprite.TexId == Sprite::TEXID_HIDELINE) {
            group.depthLines = MakeDepthLines(sprite, scale);
            group.depth = std::numeric_limits<int>::max();
            for (const DepthInfo::Line& ground : group.depthLines)
                group.depth = std::min({group.depth, ground.x1, ground.x2});
        } else if (sprite.TexId == Sprite::TEXID_HIDERECT) {
            const int depth = sprite.H == 1 ? sprite.TransY : sprite.H;
            // A depth equal to ignoreDepth leaves the default and its flag in force; the point
            // below is still taken from the mark.
            if (depth != ignoreDepth) {
                group.depth = depth * scale;
                group.isDefaultDepth = false;
            }
            // The middle of the mark's lowest row, where DepthMethod is asked: TransX -5, W 10,
            // TransY -7 and H 8 give (0, 0).
            group.x = sprite.TransX + sprite.W / 2;
            group.y = sprite.TransY + sprite.H - 1;
        } else if (sprite.IsImage() || sprite.IsShape()) {
            group.length = line + 1 - group.start;
            Unite(group.bound, data_->GetSprite(frame, line, false, false).GetRect());
        } else if (group.length == 0) {
            // Blank lines before the first picture move the start on; later ones are counted in,
            // so the group stays one unbroken run.
            group.start = line + 1;
        } else {
            group.length++;
        }
    }
    finish(group);
    return groups;
}

// --- Drawing by groups -------------------------------------------------------------------------------------

template <class DrawLine>
void Seb::RenderGroups(Graphics& g, const PointF& pos, float depth, int frame, DrawLine drawLine) {
    // With a depth given, the sheet's point on the ground has that one, and the groups keep their distance.
    const float shift = DepthMethod && !std::isnan(depth) ? depth - DepthMethod(pos.X, pos.Y) : 0;
    if (std::isnan(depth)) depth = pos.Y;
    for (const DepthInfo& group : GetDepthInfo(frame, 1)) {
        // With 50 given, and the method telling 30 at the sheet's point and 35 at the group's, the
        // group gets 20 + 35 = 55; with no depth given it gets 35.
        g.SetDepth(DepthMethod ? shift + DepthMethod(pos.X + static_cast<float>(group.x),
                                                     pos.Y + static_cast<float>(group.y))
                               : depth + static_cast<float>(group.depth));
        for (int line = group.start; line <= group.GetLast(); line++)
            drawLine(line);
    }
}

void Seb::Render(Graphics& g, const PointF& pos, float depth, int frame, const DepthInfo& group) {
    // With a DepthMethod the given depth isn't used. pos.H changes only where the lines are drawn,
    // not their depth.
    g.SetDepth(DepthMethod
                   ? DepthMethod(pos.X + static_cast<float>(group.x), pos.Y + static_cast<float>(group.y))
                   : depth + static_cast<float>(group.depth));
    for (int line = group.start; line <= group.GetLast(); line++)
        Draw(g, pos.X, pos.Y - pos.H, frame, line);
}

void Seb::RenderLayer(Graphics& g, const PointF& pos, int frame, int layer) {
    RenderLayer(g, pos, std::numeric_limits<float>::quiet_NaN(), frame, layer);
}

void Seb::RenderLayer(Graphics& g, const PointF& pos, float depth, int frame, int layer) {
    const auto draw = [&](int line) { Draw(g, pos.X, pos.Y - pos.H, frame, line); };
    // Layer -1 stands for the whole frame. A single layer gets one depth, and neither its group
    // nor DepthMethod counts.
    if (layer == -1) {
        RenderGroups(g, pos, depth, frame, draw);
    } else {
        g.SetDepth(std::isnan(depth) ? pos.Y : depth);
        draw(layer);
    }
}

void Seb::RenderAnchor(Graphics& g, const PointF& pos, float depth, int anchor) {
    // Has to come first, since it can set currentFrame_ back to 0.
    PushThisFrameRender();
    RenderAnchor(g, pos, depth, currentFrame_, -1, anchor);
}

void Seb::RenderAnchor(Graphics& g, const PointF& pos, float depth, int frame, int anchor) {
    RenderAnchor(g, pos, depth, frame, -1, anchor);
}

void Seb::RenderAnchor(Graphics& g, const PointF& pos, float depth, int frame, int layer, int anchor) {
    const auto draw = [&](int line) { DrawAnchor(g, pos.X, pos.Y - pos.H, frame, line, anchor); };
    if (layer == -1) {
        RenderGroups(g, pos, depth, frame, draw);
    } else {
        g.SetDepth(std::isnan(depth) ? pos.Y : depth);
        draw(layer);
    }
}

// --- Animation ---------------------------------------------------------------------------------------------

void Seb::Frame() {
    // The check for frames keeps the remainder from dividing by zero.
    if (!AutoAnimation && GetMaxFrame() > 0) currentFrame_ = (currentFrame_ + 1) % GetMaxFrame();
}

// Registers the sheet once per rendered frame, however often it is drawn, so that it moves on by
// one step. A sheet that was left out for a frame starts again: last drawn in 10 and now in 12, it
// goes back to frame 0; in 11 it would go on.
bool Seb::PushThisFrameRender() {
    if (!AutoAnimation || lastRenderFrame_ == renderFrame_) return false;
    if (renderFrame_ - lastRenderFrame_ > 1) currentFrame_ = 0;
    thisFrameRenderSebs_.push_back(this);
    lastRenderFrame_ = renderFrame_;
    return true;
}

void Seb::ThisFrameRenderAnimation() {
    if (!AutoAnimation) return;
    for (Seb* seb : thisFrameRenderSebs_) {
        if (seb->GetMaxFrame() > 0) seb->currentFrame_ = (seb->currentFrame_ + 1) % seb->GetMaxFrame();
    }
}

void Seb::ResetThisFrameRender() {
    thisFrameRenderSebs_.clear();
    renderFrame_++;
}

}  // namespace tarvex

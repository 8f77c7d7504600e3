// A model drawn by itself: its previews, and what stands on one cell of a map.

#include "base/graphics/Graphics.h"
#include "base/resources/Seb.h"
#include "framework/map/TfMap.h"

#include <tuple>

namespace tarvex::framework {
namespace {

/// From the position of the anchor cell to where the footprint lies by the anchor.
PointF GetAnchorShift(const TfMap& map, const Size& size, int anchor) {
    // The anchor cell is (0, 0) and the footprint reaches from it to 1 - Width and 1 - Height. For
    // 2 by 3 cells the left edge is that of cell (-1, 0), the right edge that of (0, -2) plus the
    // width of a cell.
    const auto left = static_cast<float>(map.GetCellPosition(1 - size.Width, 0).X);
    const auto right = static_cast<float>(map.GetCellPosition(0, 1 - size.Height).X + map.SIZE_W());
    // Previews are placed as if every footprint were square.
    const auto top = static_cast<float>(map.GetCellPosition(1 - size.Width, 1 - size.Width).Y);
    const auto bottom = static_cast<float>(map.SIZE_H());
    PointF shift;
    // Moves the middle of the two edges to 0: with left -40 and right 80 the shift is 40 - 60 =
    // -20. An axis without an anchor bit isn't shifted.
    if ((anchor & Graphics::ANCHOR_CENTER) != 0)
        shift.X = -left - (right - left) / 2;
    else if ((anchor & Graphics::ANCHOR_LEFT) != 0)
        shift.X = -left;
    else if ((anchor & Graphics::ANCHOR_RIGHT) != 0)
        shift.X = -right;
    if ((anchor & Graphics::ANCHOR_MIDDLE) != 0)
        shift.Y = -top - (bottom - top) / 2;
    else if ((anchor & Graphics::ANCHOR_TOP) != 0)
        shift.Y = -top;
    else if ((anchor & Graphics::ANCHOR_BOTTOM) != 0)
        shift.Y = -bottom;
    return shift;
}

/// A way under a transform.
PointF MapVector(const Matrix& matrix, float x, float y) {
    // Taking the difference of two mapped points removes the matrix's translation and keeps its
    // scale and turn. Under a scale of 2 and a move by 10, (3, 0) becomes 16 - 10 = 6.
    PointF from, to(x, y);
    matrix.MapPoints(from.X, from.Y);
    matrix.MapPoints(to.X, to.Y);
    return to - from;
}

}  // namespace

void ModelCore::Draw(Graphics& g, PointF pos, int frame, const TfMap& map, int anchor,
                     const ModelCore* ground, bool drawObjects, const Shading& shading) {
    Seb* seb = GetSeb();
    if (!seb) return;

    // Under a local matrix pictures turn about their own places, so what moves them has to be a matrix, too.
    int matrices = 0;
    // Pops as many matrices as were pushed on every way out, including the early return for
    // objects.
    const Finally pop([&] {
        while (matrices-- > 0)
            g.PopMatrix();
    });
    const auto move = [&](float x, float y) {
        if (g.CheckLocalMatrix()) {
            g.PushMatrix(Matrix::Translate(x, y));
            ++matrices;
        } else {
            pos.X += x;
            pos.Y += y;
        }
    };
    // Comes before the ground is drawn, so that ground and model are shifted together.
    if (anchor != 0) {
        const PointF shift = GetAnchorShift(map, GetSize(frame), anchor);
        move(shift.X, shift.Y);
    }
    if (ground) {
        // The ground is drawn with the old height; only then is the model lifted by the height of
        // the ground's cell. The lift goes through the local matrix so that it scales with the
        // picture. The ground needs a frame set for its frame.
        ground->DrawGround(g, pos, GetSize(frame), map);
        const FrameSet& set = port::Checked(ground->GetFrameSet(ground->frame_));
        pos.H += MapVector(g.GetLocalMatrix(), 0, static_cast<float>(set.Height.At(0, 0))).Y;
    }
    // A mirrored frame is drawn one cell width further right. Doing this after the ground leaves
    // the ground in its place.
    if (Seb::IsFlipFrame(frame)) move(static_cast<float>(map.SIZE_W()), 0);

    // The shading isn't passed on, so it only counts for pictures without objects.
    if (drawObjects) return DrawWithObjects(g, *seb, pos, frame, map);
    const float depth = g.GetDepth();
    for (const DepthInfo& group : seb->GetDepthInfo(frame, 1)) {
        constexpr int kNowhere = -1000;
        // A group's depth is an offset to the depth at the start: 3 on 50 gives 53, and kNowhere
        // counts as -100. It is set back after each group so that the offsets don't add up.
        if (!group.isDefaultDepth)
            g.SetDepth(depth + static_cast<float>(group.depth == kNowhere ? -100 : group.depth));
        DrawLines(g, *seb, pos.X, pos.Y - pos.H, frame, group.start, group.length, shading);
        if (!group.isDefaultDepth) g.SetDepth(depth);
    }
}

/// Under each cell of a model, from the back to the front.
void ModelCore::DrawGround(Graphics& g, const PointF& pos, const Size& size, const TfMap& map) const {
    Seb* seb = GetSeb();
    if (!seb) return;
    const Matrix local = g.GetLocalMatrix();
    ForCells(FootprintOf(0, 0, size), [&](int xi, int yi) {
        // Under a local matrix the pictures turn about their own places, so the way to each cell
        // has to be mapped here.
        const PointF cell(map.GetCellPosition(xi, yi));
        const PointF way = MapVector(local, cell.X, cell.Y);
        seb->Draw(g, pos.X + way.X, pos.Y + way.Y - pos.H, frame_);
    });
}

/// The lines of the model and its objects, mixed as the marks in their sheets say.
void ModelCore::DrawWithObjects(Graphics& g, Seb& seb, const PointF& pos, int frame, const TfMap& map) {
    struct Line {
        Seb* seb;
        int frame, line;
        int key, order;
        float x;
    };
    std::vector<Line> lines;
    const auto add = [&](Seb& sheet, int sheetFrame, int key, float x) {
        for (int line = 0; line < sheet.GetLayersNum(); ++line) {
            const Sprite sprite = sheet.GetSprite(sheetFrame, line);
            // Such a mark isn't drawn. Its TransY becomes the key of the lines after it in the
            // same sheet, until the next mark.
            if (sprite.TexId == Sprite::TEXID_HIDERECT)
                key = sprite.TransY;
            else if (sprite.IsImage())
                lines.push_back({&sheet, sheetFrame, line, key, static_cast<int>(lines.size()), x});
        }
    };

    // Key of the lines before a sheet's first mark. Objects behind the model start one lower,
    // those in front one higher. If the model's second image follows a mark of -20 and an object's
    // image a mark of -30, the order is -10000, -30, -20, and the object lies between the model's
    // two images.
    constexpr int kModel = -10000;
    add(seb, frame, kModel, 0);
    const ChipStructure* structure = Structure();
    const bool flip = structure && structure->IsFlip(frame);
    if (const FrameSet* set = GetFrameSet(frame)) {
        for (const ChipObject& object : set->Objects) {
            Seb* sheet = object.Show ? GetSeb(object.Seb) : nullptr;
            if (!sheet) continue;
            const int key = kModel + (object.Layer == ChipObject::Layers::Front  ? 1
                                      : object.Layer == ChipObject::Layers::Back ? -1
                                                                                 : 0);
            // Objects follow the structure when it is mirrored. They need the shift by a cell
            // width only if the model's frame isn't mirrored itself, because otherwise Draw has
            // already moved everything.
            add(*sheet, flip ? Seb::GetFlipFrame(object.Frame, true) : object.Frame, key,
                flip && !Seb::IsFlipFrame(frame) ? static_cast<float>(map.SIZE_W()) : 0);
        }
    }
    std::sort(lines.begin(), lines.end(), [](const Line& a, const Line& b) {
        return std::tie(a.key, a.order) < std::tie(b.key, b.order);
    });
    for (const Line& line : lines)
        line.seb->Draw(g, pos.X + line.x, pos.Y - pos.H, line.frame, line.line);
}

Point ModelCore::GetDrawPosition(const Graphics& g, int x, int y, int frame, const TfMap& map,
                                 int anchor) const {
    const Seb* seb = GetSeb();
    if (!seb) return {x, y};
    // The same shift that Draw gives a mirrored frame.
    if (anchor == 0) return {Seb::IsFlipFrame(frame) ? x + map.SIZE_W() : x, y};

    const RectF rect(seb->GetBRect(frame));
    PointF first(rect.X, rect.Y), last(rect.Right(), rect.Bottom());
    // Without a local one the matrix is the context's scale and origin, which drawing applies anyway.
    if (g.CheckLocalMatrix()) {
        const Matrix matrix = g.GetMatrix();
        matrix.MapPoints(first.X, first.Y);
        matrix.MapPoints(last.X, last.Y);
    }
    const Point from(first), to(last);
    // Takes away where the rectangle lies relative to the drawing position. For one from -20 to 60
    // and a centred x of 100, the result is 100 - (-20 + 40) = 80, which puts the picture at 60 to
    // 140. Without a bit for an axis its coordinate stays.
    if ((anchor & Graphics::ANCHOR_LEFT) != 0)
        x -= from.X;
    else if ((anchor & Graphics::ANCHOR_CENTER) != 0)
        x -= from.X + (to.X - from.X) / 2;
    else if ((anchor & Graphics::ANCHOR_RIGHT) != 0)
        x -= to.X;
    if ((anchor & Graphics::ANCHOR_TOP) != 0)
        y -= from.Y;
    else if ((anchor & Graphics::ANCHOR_MIDDLE) != 0)
        y -= from.Y + (to.Y - from.Y) / 2;
    else if ((anchor & Graphics::ANCHOR_BOTTOM) != 0)
        y -= to.Y;
    return {x, y};
}

}  // namespace tarvex::framework

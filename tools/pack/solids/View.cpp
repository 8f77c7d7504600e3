/*
 * Draws a model by casting one ray per pixel towards the viewer. Renderer first keeps the nearest
 * opaque and the nearest glass surface for each pixel, then gives the surfaces their coats, and
 * then turns them into pixels with shade, outline, glass and ground shadow. These passes can't be
 * merged, as a pixel's final look depends on its neighbours' finished samples. Solids stay in the
 * model's own space; rays, light and sun are turned instead. Render places the result on the sheet
 * and mirrors it if asked.
 */
#include "tools/pack/solids/View.h"

#include <numbers>

namespace pack::solids {
namespace {

constexpr Vec kLight{-.3, .53, .79};
constexpr Vec kSun{-.15, .19, .79};  // steeper than the light, for short shadows on the ground
constexpr double kFar = -1e9;
constexpr std::pair<int, int> kAround[] = {{0, 1}, {1, 0}, {-1, 0}, {0, -1}};

/// What the ray of one pixel has met.
struct Sample {
    double near = kFar, glassNear = kFar;  // the greater, the nearer
    int who = -1, glassWho = -1;
    Vec normal;
    Coat coat;
    double lit = 0;

    bool IsOn() const { return who >= 0; }
    bool IsUp() const { return IsOn() && normal.z > .9; }
    bool IsClear() const { return who < 0 && glassWho < 0; }
};

/// Of the slanting streaks on glass.
bool IsStreak(double along, double z, int period, int first) {
    // A broad streak and a thin one in each period: with period 15 and first 2, places 2 to 4 and
    // 6. Taking off half of z makes them slant.
    const int at = (static_cast<int>(std::floor(along - z / 2)) % period + period) % period - first;
    return (at >= 0 && at < 3) || at == 4;
}

void TakeInk(Coat& coat, Ink ink, const Coat& from) {
    // Unshaded coats are drawn at tone 3 plus the shift, so taking off 3 here gives back the ink's
    // own tone.
    coat = {{ink.ramp, ink.tone - 3}, Pattern::None, from.glow, false, from.lit};
}

class Renderer {
  public:
    Renderer(const Model& model, const View& view)
        : model_(model), view_(view), middle_{model.columns * kCell / 2., model.rows * kCell / 2., 0} {
        // Turns 1 and 2 show the model from behind, where parts marked frontOnly are left out.
        const bool isBack = view.turn == 1 || view.turn == 2;
        for (const Solid& solid : model.solids) {
            if (solid.row != 0 && view.onlyRow >= 0 && solid.row != view.onlyRow) continue;
            if (!(solid.frontOnly && isBack)) solids_.push_back(solid);
        }
        own_ = static_cast<int>(solids_.size());
        // The bounds are taken before the copies are added, so the picture is no larger than the
        // model itself needs. With no solids there is nothing to measure.
        if (own_ > 0) samples_ = Raster<Sample>(FindBounds());
        for (const int cells : model.joined) {
            for (int i = 0; i < own_; i++) {
                // Copies of the model beside it hide outlines and cast shadows where pieces join,
                // but are not drawn themselves. They come after own_, so the index alone tells
                // them apart.
                solids_.push_back(At(i));
                solids_.back().pos.x += cells * kCell;
            }
        }
    }

    /// From the upper corner of the first cell.
    Picture Draw() {
        for (int i = 0; i < std::ssize(solids_); i++) {
            if (At(i).kind == Solid::Kind::Stamp)
                Stamp(i);
            else
                Cast(i);
        }
        samples_.ForEach([&](int x, int y, Sample sample) {
            // Stamps got their coat from their picture already. Everything else is coated once the
            // nearest surface is known, so hidden ones cost nothing.
            if (sample.IsOn() && At(sample.who).kind != Solid::Kind::Stamp)
                Coated(sample, PointAt(x, y, sample.near));
            samples_.Set(x, y, sample);
        });
        Picture picture(samples_.Bounds());
        // Needs the coats of all samples, since an outline takes its colour from a neighbour.
        samples_.ForEach(
            [&](int x, int y, const Sample& sample) { picture.Set(x, y, PixelOf(x, y, sample)); });
        return picture.Trimmed();
    }

  private:
    const Solid& At(int index) const { return solids_[static_cast<std::size_t>(index)]; }
    // Odd turns swap width and depth: a model of 2 x 1 cells has its middle at 30,15 and then at
    // 15,30, so the turned footprint starts at zero again.
    Vec TurnedMiddle() const { return view_.turn % 2 ? Vec{middle_.y, middle_.x, 0} : middle_; }
    Vec ToMap(Vec point) const { return Turned(point - middle_, view_.turn) + TurnedMiddle(); }
    Vec ToModel(Vec way) const { return Turned(way, -view_.turn); }

    /// Through the middle of the pixel's lower edge: so a cell covers exactly 60 x 29 pixels.
    Vec PointAt(int x, int y, double t) const {
        const double sx = x + .5, sy = y + 1;
        // Finds the ground point for the pixel, goes t along the line of sight and undoes the
        // turn. As the way is 1,1,1, the point's height z equals t.
        return ToModel(Vec{sy + sx / 2, sy - sx / 2, 0} + All(t) - TurnedMiddle()) + middle_;
    }

    /// The pixels around a solid, and around its shadow.
    Area AreaOf(const Solid& solid, bool withShadow) const {
        Vec least = All(1e9), most = All(-1e9);
        // The eight corners twice; with a shadow, the second time slid down along the sun's way to
        // the ground. A corner at height 7.9 lands 1.5 further in x and 1.9 less in y.
        for (int corner = 0; corner < 16; corner++) {
            Vec p = ToMap(solid.pos +
                          solid.size * Vec{corner & 1 ? 1. : 0, corner & 2 ? 1. : 0, corner & 4 ? 1. : 0});
            if (corner & 8 && withShadow) p = p - kSun * (p.z / kSun.z);
            const Vec onScreen{p.x - p.y, (p.x + p.y) / 2 - p.z, 0};
            least = Min(least, onScreen), most = Max(most, onScreen);
        }
        // Room for the outline, the grown shadow and rounding, and for a stamp, which reaches up
        // and to both sides of its point.
        const int wide = solid.stamp.Width() / 2 + (withShadow ? 6 : 2), high = solid.stamp.Height() + 3;
        const int left = static_cast<int>(least.x) - wide, top = static_cast<int>(least.y) - high;
        return {left, top, static_cast<int>(most.x) + wide - left + 1, static_cast<int>(most.y) + 6 - top};
    }

    Area FindBounds() const {
        Area all = AreaOf(solids_.front(), true);
        for (const Solid& solid : solids_) {
            const Area area = AreaOf(solid, true);
            const int right = std::max(all.x + all.w, area.x + area.w),
                      bottom = std::max(all.y + all.h, area.y + area.h);
            all.x = std::min(all.x, area.x), all.y = std::min(all.y, area.y);
            all.w = right - all.x, all.h = bottom - all.y;
        }
        return all;
    }

    void Cast(int index) {
        const Solid& solid = At(index);
        const Area area = AreaOf(solid, false);
        const Vec way = ToModel(All(1));
        for (int y = area.y; y < area.y + area.h; y++) {
            for (int x = area.x; x < area.x + area.w; x++) {
                const Span span = solid.Hit(PointAt(x, y, 0), way);
                // Rays start on the ground at t = 0, so a surface with a lower `out` lies
                // underground.
                if (!span || span.out <= -.01) continue;
                Sample sample = samples_.Get(x, y);
                if (solid.glass && span.out > sample.glassNear)
                    sample.glassNear = span.out, sample.glassWho = index;
                else if (!solid.glass && span.out >= sample.near - 1e-6)
                    sample.near = span.out, sample.who = index, sample.normal = span.normal;
                samples_.Set(x, y, sample);
            }
        }
    }

    void Stamp(int index) {
        const Solid& solid = At(index);
        const Vec foot = ToMap(solid.pos);
        const int height = solid.stamp.Height();
        // Centred on the foot, with the lowest row just above it.
        const int left = static_cast<int>(std::floor(foot.x - foot.y - solid.stamp.Width() / 2. + .5));
        const int top = static_cast<int>(std::floor((foot.x + foot.y) / 2 - foot.z)) - height;
        solid.stamp.ForEach([&](int u, int v, Ink ink) {
            Sample sample = samples_.Get(left + u, top + v);
            // A row's depth is its height above the ground, as with rays. The .9 brings a stamp in
            // front of the surface it stands on: at height 10, the lowest row gets 11.9.
            const double near = foot.z + height - v + .9;
            if (!ink || near <= sample.near) return;
            sample.near = near, sample.who = index, sample.normal = {};
            TakeInk(sample.coat, ink, solid.coat);
            // Shows the picture's own tones, whatever the light's direction.
            sample.coat.glow = true;
            samples_.Set(left + u, top + v, sample);
        });
    }

    static bool Covers(const Paint& paint, const Solid& solid, Vec local, Vec normal) {
        for (int axis = 0; axis < 3; axis++) {
            // Half open, so paints side by side don't both cover their common edge.
            if (local[axis] < paint.pos[axis] || local[axis] >= paint.pos[axis] + paint.size[axis])
                return false;
        }
        if (paint.sidesOnly && normal.z >= .9) return false;
        const double angle = std::atan2(local.y - solid.size.y / 2, local.x - solid.size.x / 2);
        // Brings the angle to 0 up to `sectors` and covers the even ones: with 8, an angle of 0 is
        // in sector 4 and covered, and 45 degrees is in sector 5 and not.
        return paint.sectors == 0 ||
               static_cast<int>((angle / std::numbers::pi + 1) / 2 * paint.sectors) % 2 == 0;
    }

    static Ink InkOf(const Decal& decal, const Solid& solid, Vec local, Vec normal) {
        if (std::abs(normal[decal.face]) <= .7) return {};
        const bool outward = normal[decal.face] > 0;
        if (decal.frontOnly && !outward) return {};
        // Counts from the left as seen from outside, so the picture is not mirrored on the
        // opposite face. At depth 30 and decal u 10, a point at y 18.5 on the +x face reads column
        // 1.
        const double u = decal.face == 0   ? (outward ? solid.size.y - local.y : local.y)
                         : decal.face == 1 ? (outward ? local.x : solid.size.x - local.x)
                                           : local.x;
        const double v = decal.face == 2 ? local.y : solid.size.z - local.z;
        return decal.tones.Get(static_cast<int>(std::floor(u - decal.u)),
                               static_cast<int>(std::floor(v - decal.v)));
    }

    void Coated(Sample& sample, Vec point) const {
        const Solid& solid = At(sample.who);
        // A little below the surface, so that a point on the far face still lies within a paint
        // that ends there, and rounding can't flip a pattern.
        const Vec inside = point - sample.normal * .01, local = inside - solid.pos, light = ToModel(kLight);
        Coat& coat = sample.coat = solid.coat;
        for (const Paint& paint : solid.paints) {
            if (Covers(paint, solid, local, sample.normal)) coat = paint.coat;
        }
        // Later paints win, and the pattern is that of the winner. It uses the model's
        // coordinates, not the solid's, so it runs on from one solid to the next. Decals come
        // after it and stay unmarked.
        coat.colour.shift += ShiftOf(coat.pattern, inside, sample.normal);
        for (const Decal& decal : solid.decals) {
            if (const Ink ink = InkOf(decal, solid, local, sample.normal)) TakeInk(coat, ink, decal.coat);
        }
        sample.lit = Dot(sample.normal, light);
        double upward = sample.normal.z;
        if (solid.crown) {
            const Vec outward = (point - solid.crown->centre) / solid.crown->radii;
            // Clumps of foliage take about half of their light from their place in the whole
            // crown, so that they read as one round body.
            sample.lit = .55 * sample.lit + .6 * Dot(outward, light);
            upward = (upward + outward.z) / 2 - .1;
        }
        // A roof keeps its colour along its lower edge.
        const bool eaves = solid.kind == Solid::Kind::Box && upward < .9 && local.z < .4 * solid.size.z + 1;
        // Snow lies on what looks upward and is more than 6 above the ground. With a roof 10 high,
        // the lowest 5 stay free.
        if (view_.snow && upward > .5 && point.z > 6 && !eaves && !coat.glow && !coat.pane)
            coat = {{Ramp::White, solid.kind == Solid::Kind::Box && upward < .9 ? 1 : 0}};
    }

    bool IsBlocked(Vec point, Vec way, double reach) const {
        const Vec least = Min(point, point + way * reach), most = Max(point, point + way * reach);
        return std::ranges::any_of(solids_, [&](const Solid& solid) {
            // Foliage casts no short shadows, or its clumps would darken one another; the longer
            // reaches used for the ground do count it.
            if (solid.glass || solid.fine || (solid.crown && reach < 9)) return false;
            for (int axis = 0; axis < 3; axis++) {
                // A cheap test of the bounding boxes before the exact one.
                if (most[axis] < solid.pos[axis] || least[axis] > solid.pos[axis] + solid.size[axis])
                    return false;
            }
            const Span span = solid.Hit(point, way);
            // A solid that ends right at the start is the one the ray leaves, and doesn't count.
            return span && span.out > .05 && span.in < reach;
        });
    }

    /// A line runs behind whatever stands nearer.
    bool IsBehindAnother(int x, int y, const Sample& sample) const {
        return std::ranges::any_of(kAround, [&](const std::pair<int, int>& step) {
            const Sample other = samples_.Get(x + step.first, y + step.second);
            // The depth has to be tested first: where nothing was met, near is far below any
            // surface, so At is never asked for index -1.
            return other.near - sample.near > 2.6 && other.who != sample.who && !At(other.who).fine;
        });
    }

    int ShadeOf(int x, int y, const Sample& sample) const {
        const Solid& solid = At(sample.who);
        int tone = 1;
        // One tone more for each step reached. Unturned, a box's top has .79 and tone 4, its +y
        // side .53 and tone 3, its +x side -.3 and tone 2.
        for (const double cut : {-.45, .25, .68, .94})
            tone += sample.lit >= cut;
        if (solid.kind == Solid::Kind::Box) tone = std::clamp(tone, 2, 4);
        if (solid.fine) return tone;
        // A face turned from the light is dark already and is not darkened again. The start is
        // lifted off the surface, or it would block itself.
        const bool shadowed = sample.lit > .25 && !solid.crown &&
                              IsBlocked(PointAt(x, y, sample.near) + sample.normal * .1, ToModel(kLight), 7);
        const Sample below = samples_.Get(x, y + 1);
        // The last pixel of a top before its own side drops away is one tone lighter, as a worn
        // edge.
        const bool glint = sample.IsUp() && below.who == sample.who && !below.IsUp() && !shadowed;
        return tone + glint - (shadowed || IsBehindAnother(x, y, sample));
    }

    Ink InkAt(int x, int y, const Sample& sample) const {
        const Coat& coat = sample.coat;
        if (model_.flat) return coat.colour[3];
        // Keeps tone 0 of a picture, which TakeInk turned into a shift of -3. Shaded surfaces stop
        // at tone 1 below.
        if (coat.colour.shift < -2) return {coat.colour.ramp, 0};
        const Vec point = PointAt(x, y, sample.near);
        const bool streak =
            coat.pane && IsStreak(std::abs(sample.normal.x) > .7 ? -point.y : point.x, point.z, 15, 2);
        // Lamps override shade and night; a window turns yellow whatever its own colour.
        if (view_.light != Light::Day && coat.lit)
            return coat.pane ? Ink(Ramp::Yellow, 4 + streak) : coat.colour[3];
        const int tone = coat.glow || coat.pane ? 3 + streak : ShadeOf(x, y, sample);
        const Ink ink(coat.colour.ramp, std::max(1, tone + coat.colour.shift));
        return view_.light == Light::Night ? ink.Shaded(-1) : ink;
    }

    host::Pixel Glazed(host::Pixel pixel, int x, int y, const Sample& sample) const {
        const Vec point = PointAt(x, y, sample.glassNear);
        const bool streak = IsStreak(point.x, point.z, kCell, 3);
        host::Pixel tint =
            Ink(view_.light == Light::Day ? Ramp::Sky : Ramp::Yellow, streak ? 5 : 3).ToPixel();
        // Over a surface the glass is a faint tint, stronger in the streaks. Over nothing it stays
        // half transparent, so what lies behind the picture shows through.
        if (sample.IsOn()) return Mix(pixel, tint, streak ? .45f : .08f);
        tint.a = streak ? 140 : 100;
        return tint;
    }

    /// In the ramp that it touches: lighter above and to the left, but for the pale ones.
    Ink OutlineAt(int x, int y) const {
        Ink ink;
        for (const auto& [dx, dy] : kAround) {
            const Sample other = samples_.Get(x + dx, y + dy);
            // Copies give no outline, so pieces that join have no line between them.
            if (!other.IsOn() || other.who >= own_ || At(other.who).bare) continue;
            const Ramp ramp = other.coat.colour.ramp;
            // Tone 1 if the solid is below or to the right of this pixel, else 0. With several
            // neighbours, the last in kAround decides.
            ink = {ramp, dx + dy > 0 && ramp != Ramp::White && ramp != Ramp::Cream};
        }
        return ink;
    }

    /// The footprint a little grown, and outdoors what the sun casts.
    bool IsInShadow(Vec ground) const {
        // Testing shifted points grows the footprint: 3 beyond its +x side, 2 beyond +y, 1 on the
        // others. The shifts are turned with the view, so this looks the same from each side.
        constexpr Vec kGrown[] = {{1, 0, 0}, {0, 1, 0}, {-3, 0, 0}, {0, -2, 0}, {-3, -2, 0}};
        return (model_.sun && IsBlocked(ground, ToModel(kSun), 99)) ||
               std::ranges::any_of(kGrown, [&](Vec by) {
                   // Solids more than 9.5 above the ground leave no footprint. The reach must stay
                   // at 9 or more for foliage to count.
                   return IsBlocked(ground + ToModel(by), {0, 0, 1}, 9.5);
               });
    }

    host::Pixel PixelOf(int x, int y, const Sample& sample) const {
        // The frame of the lamps is a layer of its own, so whatever isn't lit stays clear, with no
        // outline or shadow.
        if (view_.light == Light::Lamps)
            return sample.IsOn() && sample.coat.lit ? InkAt(x, y, sample).ToPixel() : host::Pixel{};
        if (sample.IsClear()) {
            if (const Ink line = model_.flat ? Ink() : OutlineAt(x, y)) return line.ToPixel();
            return model_.shadow && IsInShadow(PointAt(x, y, 0)) ? kShadow : host::Pixel{};
        }
        // What a copy covers is left clear, even if the model itself lies behind it.
        if ((sample.IsOn() ? sample.who : sample.glassWho) >= own_) return {};
        const host::Pixel pixel = sample.IsOn() ? InkAt(x, y, sample).ToPixel() : host::Pixel{};
        return sample.glassNear > sample.near ? Glazed(pixel, x, y, sample) : pixel;
    }

    const Model& model_;
    const View& view_;
    const Vec middle_;
    std::vector<Solid> solids_;
    int own_ = 0;  // the others are the copies beside it
    Raster<Sample> samples_;
};

}  // namespace

Picture Render(const Model& model, const View& view) {
    Picture picture = Renderer(model, view).Draw();
    const int columns = view.turn % 2 ? model.rows : model.columns,
              rows = model.columns + model.rows - columns;
    // Puts the upper corner of the nearest cell at kCell,0. A model of 2 x 1 cells has that corner
    // at 30,15 and moves by 0,-15; a single cell moves by 30,0.
    picture.Move(kCell - (columns - rows) * kCell, -(columns + rows - 2) * kCell / 2);
    if (!view.mirrored) return picture;
    picture = picture.Mirrored();
    // Mirrors about x = kCell, the middle of a cell: a picture from 10 to 40 then lies from 20 to
    // 50.
    picture.MoveTo(2 * kCell - picture.Bounds().x - picture.Width(), picture.Bounds().y);
    return picture;
}

}  // namespace pack::solids

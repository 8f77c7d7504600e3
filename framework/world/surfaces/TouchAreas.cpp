// How touch areas get their place on the game view.

#include "base/app/IApplication.h"
#include "base/app/dialogs/Dialog.h"
#include "base/graphics/Graphics.h"
#include "base/port/Config.h"
#include "base/resources/Image.h"
#include "base/types/Dir.h"
#include "base/types/Graph.h"
#include "framework/core/R.h"
#include "framework/widgets/Window.h"
#include "framework/world/surfaces/TfGamePad.h"
#include "framework/world/surfaces/TfGameView.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace tarvex::framework {
namespace {

namespace Component = R::Framework::Component;
namespace System = R::Framework::System;

constexpr int kCentered = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
/// Areas of lists reach so much further under a scroll bar that asks for it.
constexpr int kScrollMargin = 120;

bool IsScrollBar(int id) noexcept {
    return id == TfGameView::ID_VSCROLLBAR || id == TfGameView::ID_VSCROLLBAR2 ||
           id == TfGameView::ID_VSCROLLBAR3;
}

bool IsArrow(int id) noexcept {
    // The range check relies on the constants from ID_ARROWPRESS to ID_PAGE_R being consecutive
    // and all meaning arrows.
    return id == TfGameView::ID_DLGPAGE || id == TfGameView::ID_ARROW ||
           (id >= TfGameView::ID_ARROWPRESS && id <= TfGameView::ID_PAGE_R);
}

}  // namespace

struct TfGameView::Area {
    // Null for an area without a picture; then nothing is drawn and no origin is added.
    Graphics* g;
    int id;
    float x, y, width, height;
    int value;
    Ref<TouchOption> option;

    TouchOption& Option() {
        // Made on first need, so that flags can be set on an area that came without an option. An
        // option that the caller passed is changed itself, not a copy.
        if (!option) option = TouchOption::Create();
        return *option;
    }
    bool Check(int flag) const noexcept { return option && option->Check(flag); }
};

// --- The ways to register one ---------------------------------------------------------------------------

Ref<TouchComponent> TfGameView::AddTouch(Graphics* g, int id, float x, float y, float width, float height,
                                         int value, Ref<TouchOption> opt) {
    return Checked(instance_).Register({g, id, x, y, width, height, value, std::move(opt)});
}

Ref<TouchComponent> TfGameView::AddTouch(int id, int value, Ref<TouchOption> opt) {
    const Size size = GameSize();
    return AddTouch(nullptr, id, Rect(0, 0, size.Width, size.Height), value, std::move(opt));
}

Ref<TouchComponent> TfGameView::AddTouch(Graphics& g, int id, const Ref<Image>& img, float x, float y, int u,
                                         int v, int width, int height, int value, Ref<TouchOption> opt) {
    // The picture is drawn even if registration then yields no area.
    g.DrawImage(img, x, y, u, v, width, height);
    const int left = ToInt(x), top = ToInt(y);
    Ref<TouchComponent> area = AddTouch(&g, id, Rect(left, top, width, height), value, std::move(opt));
    if (area) area->SetPaint(left + g.GetOriginX(), top + g.GetOriginY());
    return area;
}

Ref<TouchComponent> TfGameView::AddTouch(Graphics* g, int id, float x, float y, const Ref<Seb>& seb,
                                         int frame, int value, Ref<TouchOption> opt) {
    // The box is relative to the picture's origin, hence the sums below; without a Seb the area is
    // empty.
    const Rect picture = seb ? seb->GetBRect(frame) : Rect();
    Rect rect(ToInt(x) + picture.X, ToInt(y) + picture.Y, picture.Width, picture.Height);
    // Arrows are painted from the system's sheet. The picture passed in only tells where the
    // arrow's middle is and, through its frame, which way it points.
    if (g && IsArrow(id)) {
        const bool left =
            id == ID_ARROWPRESS_L || id == ID_PAGE_L ||
            (id != ID_ARROWPRESS_R && id != ID_PAGE_R && (frame == Dir::UP || frame == Dir::LEFT));
        const bool touched = Checked(instance_).CheckTouch(id, value);
        // Frames 0 and 1 are the left arrow at rest and touched, 2 and 3 the right one.
        // AddArrowEffect flashes the touched ones.
        const int arrow = (left ? 0 : 2) + (touched ? 1 : 0);
        // From here x and y are the picture's middle. They also become the paint position below,
        // which is where the arrow's flash starts.
        x += static_cast<float>(picture.X + picture.Width / 2);
        y += static_cast<float>(picture.Y + picture.Height / 2);
        const Ref<Seb>& sheet = System::Get(System::ARROW);
        const RectF box = TfGamePad::GetBRect(sheet, arrow);
        rect = Rect(RectF(x + box.X, y + box.Y, box.Width, box.Height));
        // A left arrow's box from 100 to 120 becomes 70 to 130, a right one's 90 to 150; both gain
        // 10 above and below. ID_DLGPAGE keeps the bare box.
        if (id != ID_DLGPAGE) {
            // Further out on the arrow's side
            rect = {rect.X - (left ? 30 : 10), rect.Y - 10, rect.Width + 40, rect.Height + 20};
        }
        TfGamePad::Draw(*g, x, y, sheet, arrow, 0);
    }
    Ref<TouchComponent> area = AddTouch(g, id, rect, value, std::move(opt));
    if (area) {
        // Replaces the position that Register stored and adds the frame, which the arrow handlers
        // read to tell the direction.
        area->SetPaint(ToInt(x) + (g ? g->GetOriginX() : 0), ToInt(y) + (g ? g->GetOriginY() : 0), frame);
    }
    return area;
}

// --- Registration ---------------------------------------------------------------------------------------

Ref<TouchComponent> TfGameView::Register(Area area) {
    Touches().Get(area.id);
    if (area.id == ID_BUTTON) area.Option().flag |= TouchOption::FLAG_SAME_ID;
    // The light flag makes DrawHighlights brighten a command while it is touched, without the
    // caller asking for it.
    if (area.id == ID_DLGCMD) area.Option().flag |= TouchOption::FLAG_SAME_ID | TouchOption::FLAG_TOUCH_LIGHT;
    // Must come before the bounds are taken: track and scroll bars change the area and its option
    // while they are drawn. It also comes before the cancel flag is checked, so a widget without a
    // touch area is still painted.
    if (area.g) DrawWidget(area);
    if (area.Check(TouchOption::FLAG_CANCEL_COMPONENT)) return nullptr;

    // Only with PRINT set does a negative value warn and end the application; otherwise it is
    // registered like any other.
    if (area.value < 0 && Config::PRINT) {
        Dialog::Ask(Dialog::DIALOG_WARNING, u"GameTouch._addTouch",
                    Concat(u"valueの値が不正です(value=", area.value, u")"));
        if (IApplication* app = IApplication::GetCurrentApp()) app->Terminate();
        return nullptr;
    }

    // From here on positions count from the view's corner, whatever the context's origin is.
    Point origin, paint(ToInt(area.x), ToInt(area.y));
    if (area.g) {
        Graphics& g = *area.g;
        // Read before the push below, which sets the context's origin to zero; the lines after the
        // highlights still need the old one.
        origin = {g.GetOriginX(), g.GetOriginY()};
        const PointF placed(area.x + static_cast<float>(origin.X), area.y + static_cast<float>(origin.Y));
        paint = Point(placed);
        // The placed rectangle already contains the origin, so drawing with the context's own
        // would shift the highlights twice.
        g.PushOrigin(0, 0, false);
        const Finally pop([&] { g.PopOrigin(); });
        DrawHighlights(area, {placed.X, placed.Y, area.width, area.height}, origin);

        const IApplication* app = IApplication::GetCurrentApp();
        // With the context at half the application's scale, an origin of 40 adds 20 to the area's
        // position. The paint position above took the full 40.
        const float scale = g.GetScale() / (app ? app->GetScaleRatio() : GetScaleRatio());
        area.x += scale * static_cast<float>(origin.X);
        area.y += scale * static_cast<float>(origin.Y);
    }
    // Stands after the drawing, so a paint that doesn't register touches still shows widgets and
    // highlights.
    if (!registTouch()) return nullptr;

    // Must run before the option is passed on, because it may create the option or add a priority
    // flag to it.
    const Rectangle bounds = GetBounds(area, origin);
    Ref<TouchComponent> component = AddSharing(area.id, bounds.left, bounds.top, bounds.Width(),
                                               bounds.Height(), area.value, area.option);
    if (component) component->SetPaint(paint.X, paint.Y);
    return component;
}

/// With the margins, cut at the edges of the screen, in units of the view.
Rectangle TfGameView::GetBounds(Area& area, const Point& origin) const {
    const TouchKind& kind = Touches().Get(area.id);
    // A margin in the option replaces the kind's margin as a whole; the two aren't added.
    const Padding margin = area.option && area.option->margin ? *area.option->margin : kind.Margin;
    Rectangle r(ToInt(area.x - static_cast<float>(margin.Left)),
                ToInt(area.y - static_cast<float>(margin.Top)),
                ToInt(area.x + area.width + static_cast<float>(margin.Right)),
                ToInt(area.y + area.height + static_cast<float>(margin.Bottom)));

    // DrawScrollBar sets this member, so a bar has to be registered before the rows that it should
    // widen.
    if (area.id == ID_SLIST && addScrollMargin_) r.right += kScrollMargin;
    if (IsScrollBar(area.id)) {
        // A bar that holds the first touch goes on top instead of growing; one at rest becomes
        // easier to hit by 20 units above and below.
        if (CheckFirstTouch(area.id, area.value)) {
            area.Option().flag |= TouchOption::FLAG_TOP_PRIORITY;
        } else {
            r.top -= 20;
            r.bottom += 20;
        }
    }
    if (area.id == ID_VSCROLLBTN) StayBetweenCommands(area.value, r);
    // While the thumb is held the whole game view belongs to it, so the drag goes on when the
    // finger strays from the track.
    if (area.id == ID_TRACKBAR && CheckFirstTouch(area.id, area.value)) {
        area.Option().flag |= TouchOption::FLAG_TOP_PRIORITY;
        r = {0, 0, GetGameWidth(), GetGameHeight()};
    }

    const float scale = area.g ? area.g->GetScale() : GetScaleRatio();
    if (kind.IsLimitedView && !area.Check(TouchOption::FLAG_CANCEL_SCREEN_LIMIT)) {
        // Scales are percentages: 480 pixels at a scale of 150 are 320 units.
        const auto units = [&](int pixels) {
            return ToInt(static_cast<float>(pixels) * 100 / scale + 0.01f);
        };
        r = {std::max(r.left, 0), std::max(r.top, 0), std::min(r.right, units(GetWidth())),
             std::min(r.bottom, units(GetHeight()))};
    }
    // Equal scales mean that the context adds no scaling of its own, and the bounds are already in
    // units of the view.
    if (scale == GetScaleRatio()) return r;
    const double ratio = static_cast<double>(scale) / static_cast<double>(GetScaleRatio());
    // Distances shrink or grow around the origin: with ratio 0.5 and origin 100, a left edge at
    // 140 goes to 120 and a width of 60 becomes 30.
    const int left = origin.X + ToInt(ratio * (r.left - origin.X));
    const int top = origin.Y + ToInt(ratio * (r.top - origin.Y));
    return {left, top, left + ToInt(ratio * r.Width()), top + ToInt(ratio * r.Height())};
}

/// The buttons above and below a list end where the commands of the window begin.
void TfGameView::StayBetweenCommands(int value, Rectangle& r) const {
    // The low 16 bits tell the direction, the same code that OnScrollButton reads: 0 scrolls up, 1
    // down.
    const bool lower = (value & 0xFFFF) == 1, upper = (value & 0xFFFF) == 0;
    for (const Ref<TouchComponent>& c : components_) {
        // Only areas registered so far are looked at, so the commands must be registered before
        // the scroll buttons.
        if (c->id != ID_DLGCMD && c->id != ID_DLGSEL) continue;
        if (!CheckHitRect(r.left, r.top, r.Width(), r.Height(), c->x, c->y, c->width, c->height)) continue;
        // With a command from 200 to 230, an upper button that overlaps it starts at 230 and a
        // lower one ends at 200. The next command is tested against the shortened rectangle.
        if (upper) r.top = c->y + c->height;
        if (lower) r.bottom = c->y;
    }
}

/// What shows that an area can be touched, is marked or is being touched.
void TfGameView::DrawHighlights(const Area& area, const RectF& placed, const Point& origin) {
    if (!area.option) return;
    Graphics& g = *area.g;
    const std::vector<int>& args = area.option->args;
    // Four or more arguments give the filled rectangle its own place, relative to the origin;
    // marker and frame stay on the area itself.
    const RectF rect =
        args.size() >= 4 ? RectF(Rect(args[0] + origin.X, args[1] + origin.Y, args[2], args[3])) : placed;
    const Rect outline(placed);
    const auto fill = [&](int color, int srcRatio, int dstRatio) {
        g.PushRenderMode(Graphics::OP_ADD, srcRatio, dstRatio);
        const Finally pop([&] { g.PopRenderMode(); });
        g.FillRect(rect, color);
    };

    // Only queued here, because later drawing would cover it; EndTouchRegist paints the queue when
    // everything else is done.
    if (area.Check(TouchOption::FLAG_MARKER) && CheckMarker(area.id, area.value) && !IsTouch())
        AddDelayPaintBuffer(g, Markers::Sprite, outline);
    // An entry whose number is the current value doesn't pulse. Value 0 can't be told apart in
    // this way, so it pulses regardless.
    if (area.Check(TouchOption::FLAG_TOUCH_F_RECT) &&
        (area.value == 0 || Get(area.value) != (area.value & 0xFFFF))) {
        // The angle climbs from 0 to 176 in steps of 4 and starts again after 45 paints; 96 is the
        // limit of the strength.
        const int alpha = ToInt(FastMath::Sin(static_cast<float>(loopFrame_ % 45 * 4)) * 96);
        fill(TOUCH_RECT_COLOR, alpha, 255 - alpha);
    }
    if (area.Check(TouchOption::FLAG_TOUCH_RECT)) {
        // The frame jumps by one unit every 12 paints and stays centred, since twice the inset
        // comes off each size.
        const int inset = loopFrame_ / 12 % 2;
        g.DrawRect(
            Rect(outline.X + inset, outline.Y + inset, outline.Width - 2 * inset, outline.Height - 2 * inset),
            TOUCH_RECT_COLOR);
    }
    if (area.Check(TouchOption::FLAG_TOUCH_LIGHT) && CheckTouch(area.id, area.value))
        fill(Graphics::WHITE, 64, 255);
}

// --- Widgets that are drawn with their areas ------------------------------------------------------------

void TfGameView::DrawWidget(Area& area) {
    if (area.id == ID_TRACKBAR) {
        DrawTrackThumb(area);
    } else if (area.id == ID_PLUS || area.id == ID_MINUS) {
        // Plus uses frames 0 and 1, minus 2 and 3; the odd ones show the touch.
        const int frame = (area.id == ID_PLUS ? 0 : 2) + (CheckTouch(area.id, area.value) ? 1 : 0);
        TfGamePad::Draw(*area.g, area.x + area.width / 2, area.y + area.height / 2,
                        System::Get(System::PLUS_MINUS), frame, kCentered);
    } else if (IsScrollBar(area.id)) {
        DrawScrollBar(area);
    }
}

void TfGameView::DrawTrackThumb(Area& area) {
    Graphics& g = *area.g;
    constexpr int kColor = Graphics::GetColorOfRGB(30, 30, 30);
    const float middle = area.y + (area.height - 4) / 2;
    g.FillRect(area.x + 1, middle, area.width - 2, 4, kColor);
    g.FillRect(area.x, middle + 1, area.width, 2, kColor);

    const Ref<Seb>& sheet = System::Get(System::TRACK);
    const RectF thumb = TfGamePad::GetBRect(sheet, 0);
    // The fifth entry of dragCell is the number of cells, so the caller must supply it. With 11
    // cells there are 10 steps and the values run from 0 to 10.
    const int steps = port::At(area.Option().dragCell, 4) - 1;
    const float x = Graph::Easing(area.x - 1, area.x + area.width - thumb.Width + 1, steps, Get(area.value));
    TfGamePad::Draw(g, x, middle + 2 - thumb.Height / 2, sheet, 0, 0);
    // The touch area shrinks from the whole track to the thumb's surroundings, so a press
    // elsewhere on the track does nothing until GetBounds widens the area for a held thumb.
    area.x = x - 15;
    area.width = 32;
}

void TfGameView::DrawScrollBar(Area& area) {
    TouchOption& option = area.Option();
    // The first two arguments are required: the number of items and how many are seen at once.
    // OnScrollBar reads them in the same order.
    const int items = port::At(option.args, 0), page = port::At(option.args, 1);
    const bool active = items > page && CheckFirstTouch(area.id, area.value);
    if (active) ClearMarker();
    // Stored ahead of the return below, so the bar that isn't drawn can ask for the wider rows as
    // well.
    addScrollMargin_ = option.Check(TouchOption::FLAG_SCROLL_BAR_ADD_MARGIN);
    if (area.id == ID_VSCROLLBAR3) return;

    const Rect bar(ToInt(area.x), ToInt(area.y), ToInt(area.width), ToInt(area.height));
    const Thumb thumb = DrawVerticalScroll(*area.g, bar.X, bar.Y, bar.Width, bar.Height, Get(area.value),
                                           items - 1, page, active, area.id == ID_VSCROLLBAR ? 0 : 1);
    if (!active) {
        // At rest only the thumb can be grabbed, not the empty part of the bar; GetBounds adds to
        // its height.
        area.y = static_cast<float>(thumb.top);
        area.height = static_cast<float>(thumb.height);
        area.width = 5;
        return;
    }
    // Without the cancelled limit GetBounds would cut the oversized area below back to the screen.
    option.flag |= TouchOption::FLAG_MAX_PRIORITY | TouchOption::FLAG_CANCEL_SCREEN_LIMIT;
    // With one item to a page the bar is divided into one cell per item and the finger's cell is
    // the position. These coordinates need the origin here, since Register moves only the area.
    if (page == 1) {
        option.dragCell = {
            bar.X + area.g->GetOriginX(), bar.Y + area.g->GetOriginY(), bar.Width, bar.Height, 0, items};
    } else {
        // The free height is shared among the possible positions: height 200, thumb 50, 20 items
        // and a page of 5 give 150 / 15 = 10 units a row. An active bar has more items than a page
        // holds, so the divisor isn't zero.
        const float step =
            (area.height - static_cast<float>(thumb.height)) / static_cast<float>(items - page);
        option.dragGridH = step > 0 ? step : 1;
    }
    // The drag goes on far beside the bar.
    area.x -= 30;
    // Runs from -1000 to 1000.
    area.y = -1000;
    area.width = 125;
    area.height = 2000;
}

TfGameView::Thumb TfGameView::DrawVerticalScroll(Graphics& g, int x, int y, int width, int height, int value,
                                                 int maximum, int largeChange, bool touch, int type) {
    if (type == 0) {
        width += 2;
        x -= 1;
    }
    const int left = x + (width - 6) / 2 + framework::Window::ScrollOffset;
    const Ref<Seb>& sheet = Component::Get(Component::SCROLL);
    // Frames: top, bottom, and what is repeated between them
    const auto draw = [&](int px, int top, int length, int frame) {
        // Both caps take 2 units and the repeated piece fills what is left between them, so a
        // length under 4 would leave it a negative height.
        sheet->Draw(g, Point(px, top), frame);
        sheet->Draw(g, Point(px, top + length - 2), frame + 1);
        sheet->DrawRepeat(g, Rect(px, top + 2, sheet->GetBRect(frame + 2).Width, length - 4), frame + 2);
    };
    draw(left + 1, y, height, 0);

    // With maximum 19, a page of 5, value 3 and height 200 there are 20 rows: the thumb starts 30
    // down and is 50 high. If the items don't fill a page, the page counts instead and the thumb
    // at value 0 fills the bar.
    const int last = std::max(maximum, largeChange - 1);
    const std::int64_t rows = last > 0 ? static_cast<std::int64_t>(last) + 1 : 1;
    // Multiplied in 64 bits, because height times value may not fit an int.
    Thumb thumb{y + static_cast<int>(std::int64_t{height} * value / rows),
                static_cast<int>(std::int64_t{height} * largeChange / rows)};
    // Cut at the lower end of the bar first, then raised to 4, the least that the two caps need.
    thumb.height = std::max(std::min(thumb.height, y + height - thumb.top), 4);
    draw(left, thumb.top, thumb.height, touch ? 6 : 3);
    return thumb;
}

// --- The end of a paint ---------------------------------------------------------------------------------

void TfGameView::EndTouchRegist(Graphics& g) {
    Ref<TouchComponent> bar;
    for (const Ref<TouchComponent>& c : components_) {
        // If several bars were registered, the last one is taken as the list's.
        if (IsScrollBar(c->id)) bar = c;
    }
    // These steps need the complete set of areas and change it, so they can't run while areas are
    // still being added.
    AdjustLists(bar);
    if (bar) HideUselessBar(*bar);
    const bool marks = std::ranges::any_of(
        components_, [](const Ref<TouchComponent>& c) { return c->Check(TouchOption::FLAG_MARKER); });
    if (marks) {
        // Covers the whole view so that a touch beside the marked entry is noticed; the flag lets
        // the areas beneath get it too.
        AddTouchComponent(ID_UNMARKER, 0, 0, GetGameWidth(), GetGameHeight(), 0,
                          TouchOption::Create(TouchOption::FLAG_THROUGH));
    }
    if (!delayPaintBuffer_.empty()) DrawDelayPaints(g);
    // Starts again at 0 before the counter could overflow.
    loopFrame_ = (loopFrame_ + 1) % std::numeric_limits<int>::max();
    TfSurfaceBase::EndTouchRegist(g);
}

/// The first and the last row of a list reach further, and next to them lie the areas that scroll it.
void TfGameView::AdjustLists(const Ref<TouchComponent>& bar) {
    // Rows are ordered by the signed low half of their value, so 0xFFFF counts as -1 and comes
    // before 0.
    const auto number = [](const TouchComponent& c) { return static_cast<std::int16_t>(c.value); };
    Ref<TouchComponent> first, last;
    for (const Ref<TouchComponent>& c : components_) {
        if (c->id != ID_SLIST) continue;
        if (!first || number(*c) < number(*first)) first = c;
        if (!last || number(*c) > number(*last)) last = c;
    }
    if (!first) return;

    // Saved before the loop, which moves the very rows that these edges come from.
    const int top = first->y, bottom = last->y + last->height;
    int left = std::numeric_limits<int>::max(), right = std::numeric_limits<int>::min();
    bool touchesTop = false, touchesBottom = false;
    for (const Ref<TouchComponent>& c : components_) {
        if (c->id != ID_SLIST) continue;
        // Tested before the row is changed. With several columns more than one row may share an
        // edge, and the only row of a list has both.
        const bool isTop = c->y == top, isBottom = c->y + c->height == bottom;
        if (!isTop && !isBottom) continue;
        left = std::min(left, c->x);
        right = std::max(right, c->x + c->width);
        const bool touched = CheckTouch(ID_SLIST, c->value);
        if (isTop) {
            c->y -= 10;
            c->height += 10;
            touchesTop = touchesTop || touched;
        }
        if (isBottom) {
            c->height += 10;
            touchesBottom = touchesBottom || touched;
        }
    }
    if (!bar) return;

    // Carries the bar's arguments on, since OnScrollButton takes items, page and selection from
    // them.
    const Ref<TouchOption> option = TouchOption::Create(bar->option ? bar->option->args : std::vector<int>(),
                                                        TouchOption::FLAG_MAX_PRIORITY);
    // The area appears once a finger is on the edge row and stays while the finger is on the area
    // itself, so pulling past the end keeps the list scrolling.
    if (touchesTop || CheckTouch(ID_VSCROLLBTN, bar->value))
        AddTouchComponent(ID_VSCROLLBTN, left, 0, right - left, first->y, bar->value, option);
    // Setting the lowest bit turns the bar's value into the code for down, which presumes that the
    // bar's own low half is 0.
    if (touchesBottom || CheckTouch(ID_VSCROLLBTN, bar->value | 1))
        AddTouchComponent(ID_VSCROLLBTN, left, last->y + last->height, right - left, 240, bar->value | 1,
                          option);
}

/// All items are seen: the rows take the place of the scroll bar.
void TfGameView::HideUselessBar(TouchComponent& bar) {
    // A bar without both numbers, or with more items than fit on a page, stays as it is.
    if (!bar.option || bar.option->args.size() < 2 || bar.option->args[1] < bar.option->args[0]) return;
    bar.option->flag |= TouchOption::FLAG_MIN_PRIORITY;
    bar.x += 20;
    for (const Ref<TouchComponent>& c : components_) {
        if (c->id == ID_SLIST) c->width += 20;
    }
}

}  // namespace tarvex::framework

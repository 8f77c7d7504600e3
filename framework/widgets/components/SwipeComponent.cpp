/*
 * Shows a row or column of items that a finger can scroll, select and decide. Each draw moves the
 * glide on, lays out the items, notes where they are and registers the touch area; a later press
 * is tested against the places noted. A press sets focusItem_, from which Select fills select_ and
 * Decide fills decide_, and OnUpdate hands the decision to OnDecided after a draw has run down
 * decideDelay_. These three hold positions in Items, which can differ from an item's own Index.
 */
#include "framework/widgets/components/SwipeComponent.h"

#include "base/app/forms/FormManagerBase.h"
#include "base/graphics/Graphics.h"
#include "base/input/TouchEvent.h"
#include "base/input/TouchOption.h"
#include "base/types/Graph.h"
#include "framework/world/surfaces/TfGameView.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <utility>

namespace tarvex::framework {
namespace {

constexpr int kSwipeTremble = 4;  // a finger that taps may move so far
constexpr int kMargin = 60;       // items that lie further outside aren't drawn
constexpr int kFocusFrames = 2;
// The speed is divided by this on each step of the glide: 35 becomes 20, then about 11.4.
constexpr float kSwipeFriction = 1.75f;

}  // namespace

SwipeComponent::SwipeComponent(Text name, int itemWidth, int itemHeight, int itemMargin,
                               ItemRenderDelegate itemRenderer, Directions direction)
    : ComponentBase(std::move(name)),
      ItemSize(itemWidth, itemHeight),
      ItemMargin(itemMargin),
      Direction(direction),
      ItemRenderer(std::move(itemRenderer)) {}

// --- Items -------------------------------------------------------------------------------------------------

Ref<SwipeComponent::Item> SwipeComponent::AddItem(std::any data, int width, int height) {
    const auto item = Make<Item>();
    // The position at the time of adding. It doesn't follow when the list is reordered, so
    // PositionOf and SetMarker search for it.
    item->Index = Count();
    item->Width = width;
    item->Height = height;
    item->Data = std::move(data);
    return Items.emplace_back(item);
}

template <class Test>
int SwipeComponent::FindPosition(Test test) const {
    const auto found = std::ranges::find_if(Items, [&](const Ref<Item>& item) { return test(*item); });
    return found == Items.end() ? kNone : static_cast<int>(found - Items.begin());
}

void SwipeComponent::AddItems(int count) {
    for (int i = 0; i < count; i++)
        AddItem();
}

void SwipeComponent::AddItems(std::vector<std::any> list) {
    for (std::any& data : list)
        AddItem(std::move(data));
}

// Old positions would point at other items of a new list. scrollValue_ stays, and Glide draws it
// back if it lies beyond the new end.
void SwipeComponent::Clear() {
    Items.clear();
    focusItem_ = select_ = decide_ = kNone;
}

tarvex::Size SwipeComponent::ItemArea() const noexcept {
    const bool horizontal = Direction == Directions::Horizontal;
    // Margins count only between items here; DrawItems adds one at either end. Three items of 20
    // with a margin of 5 give 70, and 80 there. The max keeps an empty list from getting a
    // negative length.
    int length = ItemMargin * std::max(Count() - 1, 0);
    int breadth = horizontal ? ItemSize.Height : ItemSize.Width;
    for (const Ref<Item>& item : Items) {
        length += horizontal ? item->Width : item->Height;
        breadth = std::max(breadth, horizontal ? item->Height : item->Width);
    }
    return horizontal ? tarvex::Size(length, breadth) : tarvex::Size(breadth, length);
}

Ref<SwipeComponent::Item> SwipeComponent::At(int index) const noexcept {
    return index >= 0 && index < Count() ? Items[static_cast<std::size_t>(index)] : nullptr;
}

// Before the first counted draw the choice goes to firstSelect_, which ShowFirst scrolls to. Later
// it changes select_ alone and scrolls nothing.
void SwipeComponent::SetSelectedIndex(int index) noexcept {
    (drawFrame_ > 0 ? select_ : firstSelect_) = PositionOf(index);
}

int SwipeComponent::IndexAt(int position) const noexcept {
    const Ref<Item> item = At(position);
    return item ? item->Index : position;
}

// When no item carries the index it is returned as it is, so a selection can be set before the
// items are added.
int SwipeComponent::PositionOf(int index) const noexcept {
    const int position = FindPosition([&](const Item& item) { return item.Index == index; });
    return index == kNone || position == kNone ? index : position;
}

// Clears the focus as well, or the next Decide could take the old item again. select_ keeps its
// value.
void SwipeComponent::CancelDecide() noexcept {
    focusItem_ = decide_ = kNone;
}

void SwipeComponent::SetMarker(int index) noexcept {
    MarkingItem =
        index == kNone ? nullptr : At(FindPosition([&](const Item& item) { return item.Index == index; }));
}

bool SwipeComponent::IsTouch() {
    const Temporarily current(UIComponent::Current, this);
    const TfGameView* view = TfGameView::GetInstance();
    return view && view->CheckTouch(TfGameView::TID_SWIPEBOX);
}

Ref<SwipeComponent> SwipeComponent::Draw(Graphics& g, const Text& name, const RectF& area, int itemWidth,
                                         int itemHeight, int itemMargin, std::vector<std::any> items,
                                         const ItemRenderDelegate& itemRenderer,
                                         const CreateDelegate& onCreate, const DecidedDelegate& onDecided,
                                         Directions direction) {
    // Items, sizes, direction and handlers are used only when the component is made. A later call
    // with the same name changes just the area, so new items passed then have no effect.
    const Ref<SwipeComponent> swipe = FindOrCreate<SwipeComponent>(name, [&] {
        const auto made =
            Make<SwipeComponent>(name, itemWidth, itemHeight, itemMargin, itemRenderer, direction);
        made->AddItems(std::move(items));
        made->OnDecided = onDecided;
        if (onCreate) onCreate(*made);
        return made;
    });
    swipe->SetPosition(area.X, area.Y, area.Width, area.Height);
    swipe->Draw(g);
    return swipe;
}

// --- Motion after the finger has gone ----------------------------------------------------------------------

void SwipeComponent::Glide() noexcept {
    const auto value = static_cast<float>(scrollValue_), end = static_cast<float>(scrollMaximum_);
    // The speed has the finger's direction and the scroll value runs against it: a speed of -30
    // raises the value by 30.
    const float next = value - scrollSpeed_;
    const bool isFlung = motion_ == Motion::Flung;
    if (isFlung && (next < 0 || next > end)) {
        // Up to the end at full speed, then on at a fifth.
        motion_ = Motion::Braking;
        // The share of this step that is left before the end, 0 if the value is beyond it already.
        // At 90 of 100 with speed -40 it is 0.25: 10 units at full speed, then 0.75 of 8, so the
        // value becomes 106 and the speed -8.
        const float part = std::max((next < 0 ? value : end - value) / std::abs(scrollSpeed_), 0.0f);
        const float slow = scrollSpeed_ / 5;
        scrollValue_ -= ToInt(part * scrollSpeed_) + ToInt((1 - part) * slow);
        scrollSpeed_ = slow;
        return;
    }
    scrollValue_ -= ToInt(scrollSpeed_);
    scrollSpeed_ /= kSwipeFriction;
    // A fling that gets here has stayed between the ends, so there is nothing to pull back.
    if (isFlung) return;
    const int divisor = motion_ == Motion::Braking ? 3 : 2;
    // Goes back by a third of the excess while braking, else by half, and by at least 1 because
    // the division would end in 0 just before the end. At rest -9 goes to -5, -3, -2, -1 and 0.
    if (scrollValue_ < 0) scrollValue_ += std::max(-scrollValue_ / divisor, 1);
    if (scrollValue_ > scrollMaximum_)
        scrollValue_ += std::min((scrollMaximum_ - scrollValue_) / divisor, -1);
}

// --- Touches -----------------------------------------------------------------------------------------------

bool SwipeComponent::OnTouchEvent(TouchEvent& e) {
    if (e.component->id != TfGameView::TID_SWIPEBOX) return true;
    // Brings the touch into the coordinates of the last draw, in which x_ and y_ of the items are
    // kept. With scale_ 2 and an offset of -10, an e.x of 30 becomes 50.
    const PointF point(static_cast<float>(offset_.X + ToInt(scale_ * static_cast<float>(e.x))),
                       static_cast<float>(offset_.Y + ToInt(scale_ * static_cast<float>(e.y))));
    const bool waits = decide_ != kNone;  // the finger does nothing else until the decision is taken
    switch (e.type) {
        case TouchEvent::TYPE_DOWN:
            if (!waits) Press(point);
            Select();
            if (SingleTouch) Decide();
            break;
        case TouchEvent::TYPE_ON:
            if (!waits) AddDragPoint(point);
            break;
        case TouchEvent::TYPE_DRAG:
            if (Scollable) {
                if (!waits) Drag(e);
                break;
            }
            [[fallthrough]];  // the finger chooses while it moves
        case TouchEvent::TYPE_MOVE:
            if (!waits) Press(point);
            if (!Scollable) Select();
            break;
        case TouchEvent::TYPE_UP:
            // The press has decided already; without a focus the two calls below do nothing, so
            // the item isn't decided twice.
            if (SingleTouch) focusItem_ = kNone;
            Select();
            Decide();
            // The motion is set to rest first because Fling may replace it with Flung. A finger
            // that only pressed leaves it at rest.
            if (std::exchange(motion_, Motion::Resting) == Motion::Dragged) Fling();
            break;
        case TouchEvent::TYPE_LOST:
        case TouchEvent::TYPE_CANCEL:
            focusItem_ = kNone;
            motion_ = Motion::Resting;
            break;
        default:
            break;
    }
    return false;
}

void SwipeComponent::Press(const PointF& point) {
    motion_ = Motion::Pressed;
    scrollSpeed_ = 0;
    // Drag counts from this value, so it must be taken before the finger moves the list.
    scrollBegin_ = scrollValue_;
    // Decide compares with the item that was marked before this press. With UserMarker the first
    // tap on an item therefore marks it, and a second one decides it.
    OnMarkingItem = std::exchange(MarkingItem, nullptr);
    dragCount_ = 0;
    AddDragPoint(point);
    const auto contains = [&](const Item& item) {
        const auto left = static_cast<float>(item.x_ - ItemSpace.Left);
        const auto top = static_cast<float>(item.y_ - ItemSpace.Top);
        const auto right = static_cast<float>(item.x_ + item.Width + ItemSpace.Right);
        const auto bottom = static_cast<float>(item.y_ + item.Height + ItemSpace.Bottom);
        return item.Enable && point.X >= left && point.X <= right && point.Y >= top && point.Y <= bottom;
    };
    // The edges count as inside and ItemSpace widens them, so neighbours can overlap; the first in
    // the list wins. Items that aren't enabled are passed over.
    focusItem_ = Selectable ? FindPosition(contains) : kNone;
    if (focusItem_ != kNone) focusFrame_ = 0;
}

void SwipeComponent::AddDragPoint(const PointF& point) noexcept {
    // A ring: the count runs on and the remainder picks the slot, so the newest point overwrites
    // the oldest. Fling finds the latest ones by counting back.
    dragPoints_[static_cast<std::size_t>(dragCount_++) % dragPoints_.size()] = point;
}

void SwipeComponent::Drag(const TouchEvent& e) noexcept {
    const int distance = Direction == Directions::Vertical ? e.dy : e.dx;
    // 4 units still count as a tap, 5 begin a drag. Once dragged, the limit no longer holds, so
    // the finger can bring the list back to where it began.
    if (!IsHeld() || (motion_ == Motion::Pressed && std::abs(distance) <= kSwipeTremble)) return;
    motion_ = Motion::Dragged;
    // A drag is no tap: without a focus, lifting the finger selects and decides nothing.
    focusItem_ = kNone;
    // Beyond the ends it follows at half the speed.
    const int value = scrollBegin_ - distance;
    // The distance is the whole way since the press, not a step. From 90 with an end of 100, a
    // distance of -40 asks for 130 and gets 115.
    scrollValue_ = value < 0                ? value / 2
                   : value > scrollMaximum_ ? scrollMaximum_ + (value - scrollMaximum_) / 2
                                            : value;
}

void SwipeComponent::Select() noexcept {
    if (Selectable && focusItem_ != kNone) select_ = focusItem_;
}

void SwipeComponent::Decide() noexcept {
    if (!Selectable || focusItem_ == kNone) return;
    if (const Ref<Item> item = At(focusItem_); UserMarker && item != OnMarkingItem) {
        MarkingItem = item;
    } else {
        decide_ = focusItem_;
        // OnUpdate waits until a draw has counted this down, so the item is drawn once without its
        // focus before the handler runs.
        decideDelay_ = 1;
    }
}

/// As fast as the faster of the last two steps.
void SwipeComponent::Fling() noexcept {
    if (dragCount_ < 2) return;
    const auto position = [&](int back) {
        const PointF& p = dragPoints_[static_cast<std::size_t>(dragCount_ - back) % dragPoints_.size()];
        return Direction == Directions::Vertical ? p.Y : p.X;
    };
    // The last step is often short as the finger lifts, so the one before may win. Points at 100,
    // 80 and 78 give -2 and -20, and the speed is -20.
    scrollSpeed_ = position(1) - position(2);
    if (const float before = dragCount_ > 2 ? position(2) - position(3) : 0;
        std::abs(before) > std::abs(scrollSpeed_))
        scrollSpeed_ = before;
    if (std::abs(scrollSpeed_) >= 1) motion_ = Motion::Flung;
}

void SwipeComponent::OnUpdate() {
    // Without a handler the decision stays in decide_, and the touches keep waiting until
    // CancelDecide is called.
    if (decideDelay_ > 0 || decide_ == kNone || !OnDecided) return;
    // Holding the reference keeps the item alive even if the handler clears the list.
    const Ref<Item> decided = At(decide_);
    if (!decided) return CancelDecide();  // the items have changed
    // A copy: the handler may set another one.
    const DecidedDelegate handler = OnDecided;
    if (handler(*this, *decided))
        Dispose();
    else
        CancelDecide();
}

// --- Drawing -----------------------------------------------------------------------------------------------

void SwipeComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    const TfGameView& view = Checked(TfGameView::GetInstance());
    const bool fills =
        x == 0 && y == 0 && ToInt(width) == view.GetGameWidth() && ToInt(height) == view.GetGameHeight();
    if (fills) g.PushOrigin(0, 0, false);
    const Finally pop([&] {
        if (fills) g.PopOrigin();
    });
    // Read after the origin has been pushed, since the items are placed relative to it.
    // OnTouchEvent turns the next touches round with these two.
    scale_ = view.GetScaleRatio() / g.GetScale();
    offset_ = {-g.GetOriginX(), -g.GetOriginY()};
    const bool isElsewhere = view.IsTouch() && !IsTouch();
    // One step for each draw while no finger holds the list. It still uses the scrollMaximum_ of
    // the draw before; DrawItems works out the new one afterwards.
    if (!IsHeld()) Glide();
    focusFrame_ = focusItem_ != kNone && decide_ == kNone ? std::min(focusFrame_ + 1, kFocusFrames)
                                                          : std::max(focusFrame_ - 1, 0);
    if (decideDelay_ > 0) decideDelay_--;

    const RectF space(x - static_cast<float>(SwipeSpace.Left), y - static_cast<float>(SwipeSpace.Top),
                      width + static_cast<float>(SwipeSpace.Left + SwipeSpace.Right),
                      height + static_cast<float>(SwipeSpace.Top + SwipeSpace.Bottom));
    if (Color(BackColor).A() > 0) g.FillRect(space, BackColor);
    DrawItems(g, {x, y, width, height});
    AddTouch(g, {x, y, width, height}, !isElsewhere || !Scollable);
}

void SwipeComponent::DrawItems(Graphics& g, const RectF& area) {
    const bool horizontal = Direction == Directions::Horizontal;
    const tarvex::Size content = ItemArea();
    const int seen = ToInt(horizontal ? area.Width : area.Height);
    const int total = (horizontal ? content.Width : content.Height) + 2 * ItemMargin;
    // Centres a list that is shorter than the area: 100 in 300 begins at 100 and can't scroll. A
    // longer one gets 0 here.
    const int lead = std::max(seen / 2 - total / 2, 0);
    scrollMaximum_ = std::max(total - seen, 0);
    // Needs the new scrollMaximum_ and must come before the places are worked out from
    // scrollValue_. It repeats until AddTouch counts a draw.
    if (drawFrame_ == 0) ShowFirst(seen, lead);

    const auto along = static_cast<float>(lead + ItemMargin - scrollValue_);
    int x = ToInt(horizontal ? area.X + along
                             : area.X + area.Width * 0.5f - static_cast<float>(ItemSize.Width / 2));
    int y = ToInt(horizontal ? area.Y + area.Height * 0.5f - static_cast<float>(ItemSize.Height / 2)
                             : area.Y + along);
    for (int i = 0; i < Count(); i++) {
        const auto left = static_cast<float>(x), top = static_cast<float>(y);
        const bool isNear =
            left + static_cast<float>(ItemSize.Width + kMargin) >= area.X && left - kMargin <= area.Right() &&
            top + static_cast<float>(ItemSize.Height + kMargin) >= area.Y && top - kMargin <= area.Bottom();
        if (isNear) {
            const Ref<Item> item = At(i);  // the renderers may change the list
            // Kept with the offset, so that a press finds the item where it is drawn.
            item->x_ = x + item->OffsetX;
            item->y_ = y + item->OffsetY;
            if (item->Visible) DrawItem(g, i, *item);
        }
        (horizontal ? x : y) += (horizontal ? ItemSize.Width : ItemSize.Height) + ItemMargin;
    }
}

/// Scrolls the item that was selected before the first draw to the middle.
void SwipeComponent::ShowFirst(int seen, int lead) noexcept {
    const auto length = [&](const Item& item) {
        return Direction == Directions::Horizontal ? item.Width : item.Height;
    };
    // Follows the layout up to the middle of the item. With 100 seen, items of 30, a margin of 10
    // and firstSelect_ 3 it is 10 + 3 * 40 + 15 = 145, so the value is 95 if the end allows it.
    int middle = lead + ItemMargin;
    for (int i = 0; i < std::min(firstSelect_, Count()); i++)
        middle += length(*At(i)) + ItemMargin;
    if (const Ref<Item> first = At(firstSelect_)) middle += length(*first) / 2;
    scrollValue_ = std::clamp(middle - seen / 2, 0, scrollMaximum_);
}

void SwipeComponent::DrawItem(Graphics& g, int index, Item& item) {
    const bool touched = index == focusItem_, scales = touched && FocusScale;
    const int width = item.Width, height = item.Height;
    int x = item.x_, y = item.y_;
    // Holds only while the renderers run and is cleared below. An item waiting for its decision is
    // drawn without it.
    item.Focus = touched && decide_ == kNone;
    {
        if (scales) {
            const float scale = Graph::Easing(1.0f, 0.95f, kFocusFrames, focusFrame_);
            g.PushMatrix(
                Matrix::Scale(scale, scale, static_cast<float>(width / 2), static_cast<float>(height / 2)));
            // Moves the origin to the item, so the renderer gets 0, 0 and the scaling keeps to the
            // item's own middle.
            g.BeginLocalCoordination(Point(x, y));
            x = y = 0;
        }
        // Undone in the reverse order on leaving the block, before the marker is placed in
        // unscaled coordinates.
        const Finally pop([&] {
            if (!scales) return;
            g.EndLocalCoordination();
            g.PopMatrix();
        });
        if (ItemRenderer) ItemRenderer(g, x, y, width, height, item);
        if (item.Focus && FocusLight) DrawLight(g, x, y, item);
    }
    const TfGameView& view = *TfGameView::GetInstance();
    if (UserMarker && MarkingItem == &item && !view.IsTouch())
        TfGameView::GetInstance()->AddDelayPaintBuffer(
            g, TfGameView::Markers::Assembled,
            Rect(item.x_ + g.GetOriginX() - 4, item.y_ + g.GetOriginY() - 2, width + 8, height + 4));
    item.Focus = false;
}

void SwipeComponent::DrawLight(Graphics& g, int x, int y, const Item& item) const {
    if (LightingRenderer) return LightingRenderer(g, x, y, item.Width, item.Height, item);
    if (!ItemRenderer) return;
    g.PushRenderMode(Graphics::OP_ADD, 128, 255);
    const Finally pop([&] { g.PopRenderMode(); });
    // The item is drawn a second time over itself, added to what is there. A renderer thus runs
    // twice in one draw for a focused item and mustn't count its calls.
    ItemRenderer(g, x, y, item.Width, item.Height, item);
}

void SwipeComponent::AddTouch(Graphics& g, const RectF& area, bool mayRegist) {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    TfGameView& view = *TfGameView::GetInstance();
    // A list on a covered form takes no touches. Its draw isn't counted either, so the first
    // selection still gets its scroll when the form comes to the top.
    if (!forms || forms->GetCurrentForm() != forms->GetTopForm() || !view.registTouch()) return;
    const int originX = g.GetOriginX(), originY = g.GetOriginY();
    const int x = ToInt(area.X + static_cast<float>(originX)),
              y = ToInt(area.Y + static_cast<float>(originY));
    const int right = ToInt(area.Right() + static_cast<float>(originX));
    const int bottom = ToInt(area.Bottom() + static_cast<float>(originY));
    // The inverse of scale_: the touch area goes from drawing units back to those of the view.
    // With a ratio of 0.5 and an origin of 20, an x of 60 becomes 40, less SwipeSpace.Left.
    const float ratio = g.GetScale() / view.GetScaleRatio();
    const auto scaled = [&](int length) { return ToInt(ratio * static_cast<float>(length)); };
    drawFrame_++;
    // Comes after the count: a scrolling list that is drawn while a finger is busy elsewhere has
    // been shown, but must not catch that finger.
    if (!mayRegist) return;
    const Ref<TouchComponent> touch =
        view.AddTouchComponent(TfGameView::TID_SWIPEBOX, originX + scaled(x - originX) - SwipeSpace.Left,
                               originY + scaled(y - originY) - SwipeSpace.Top,
                               SwipeSpace.Left + scaled(right - x) + SwipeSpace.Right,
                               SwipeSpace.Top + scaled(bottom - y) + SwipeSpace.Bottom, 0,
                               TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY));
    if (touch) touch->SetPaint(x, y);
}

}  // namespace tarvex::framework

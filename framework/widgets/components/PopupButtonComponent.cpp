/*
 * Shows a row of picture buttons that rise one after another and sink again on closing, and
 * reports the one that was decided. What a button shows comes from a list shared by all instances,
 * which Regist fills. Open and Close only set the direction: OnDraw moves openTime_ by the time
 * passed, and both State and the height of the buttons follow from it. A SwipeComponent, made when
 * first drawn, holds one item per button and calls back to draw and to decide, so its items have
 * to match Buttons.
 */
#include "framework/widgets/components/PopupButtonComponent.h"

#include "base/graphics/Graphics.h"
#include "base/input/TouchEvent.h"
#include "base/input/TouchOption.h"
#include "base/port/JSystem.h"
#include "base/types/Graph.h"
#include "framework/core/R.h"
#include "framework/world/surfaces/TfGameView.h"

#include <algorithm>
#include <deque>
#include <utility>

namespace tarvex::framework {
namespace {

constexpr int OPEN_TIME = 650, SHIFT_TIME = 50;  // ms: of all, and from button to button
constexpr int kItemSize = 50;                    // of the strip, whatever the buttons have
constexpr int kRiseMs = 325, kSettleMs = 100;    // it comes up, then sinks back a little

std::deque<PopupButtonComponent::ButtonModel> buttonModels;  // they stay where they are

const Ref<Seb>& Sheet() {
    return R::Framework::Component::Get(R::Framework::Component::POPUP_BTN);
}

/// How far below its place a button of that height is.
int SinkAt(std::int64_t time, int height) {
    // The offset falls from the full height to 0 in 325 ms, then heads back down. PlaceButtons
    // stops the time at 425, so just 100 ms of the way back are run and the button rests a little
    // low.
    return time < kRiseMs ? Graph::Easing(height, 0, kRiseMs, static_cast<int>(time), 80)
                          : Graph::Easing(0, height, kRiseMs, static_cast<int>(time) - kRiseMs, -80);
}

}  // namespace

// Null for an id that Regist hasn't given out, negative ones included.
const PopupButtonComponent::ButtonModel* PopupButtonComponent::Button::Model() const noexcept {
    const bool exists = Id >= 0 && Id < static_cast<int>(buttonModels.size());
    return exists ? &buttonModels[static_cast<std::size_t>(Id)] : nullptr;
}

// An id without a model is itself the number of the picture, so plain pictures need no Regist.
int PopupButtonComponent::Button::Image() const noexcept {
    const ButtonModel* model = Model();
    return model ? model->Image : Id;
}

int PopupButtonComponent::Regist(TextContents text, int image) {
    // The id is the place in the shared list, which works because entries are only ever appended.
    const int id = static_cast<int>(buttonModels.size());
    buttonModels.push_back({id, std::move(text), image});
    return id;
}

PopupButtonComponent::PopupButtonComponent(Text name, std::any option) : ComponentBase(std::move(name)) {
    Option = std::move(option);
}

// --- Buttons -----------------------------------------------------------------------------------------------

PopupButtonComponent::Button& PopupButtonComponent::Add(int id) {
    // Keeps the number of items equal to the buttons, or OnDraw would drop the strip and build
    // another.
    if (swipeBox_) swipeBox_->AddItem();
    return Buttons.emplace_back(Button{.Id = id});
}

void PopupButtonComponent::Clear() {
    Buttons.clear();
    DropSwipeBox();
    DecidedIndex = -1;
}

void PopupButtonComponent::DropSwipeBox() {
    // The member is null before Dispose runs, so nothing called from there finds a strip that is
    // going away.
    if (const Ref<SwipeComponent> swipe = std::exchange(swipeBox_, nullptr)) swipe->Dispose();
}

const PopupButtonComponent::Button* PopupButtonComponent::DecidedButton() const noexcept {
    return DecidedIndex >= 0 && DecidedIndex < Count() ? &Buttons[static_cast<std::size_t>(DecidedIndex)]
                                                       : nullptr;
}

// --- Opening and closing -----------------------------------------------------------------------------------

void PopupButtonComponent::Open(bool skip) {
    open_ = true;
    // Starts the clock anew; otherwise the first draw would count the time since the last one, and
    // the buttons would jump.
    lastTime_ = port::JSystem::CurrentTimeMillis();
    // Straight to the end of the animation: with three buttons 150 + 650 = 800 ms. Without skip
    // the time goes on from where it is, so a row that is just closing turns around.
    if (skip) openTime_ = SHIFT_TIME * Count() + OPEN_TIME;
    DecidedIndex = -1;
    if (swipeBox_) swipeBox_->Selectable = true;
}

void PopupButtonComponent::Close(bool skip) {
    open_ = false;
    lastTime_ = port::JSystem::CurrentTimeMillis();
    // The time goes on growing while the row is open, and closing would have to run all of that
    // back before anything moved. With three buttons it starts from at most 500 ms.
    openTime_ = skip ? 0 : std::min<std::int64_t>(openTime_, SHIFT_TIME * Count() + 350);
    DecidedIndex = -1;
    if (swipeBox_) swipeBox_->Selectable = false;
}

// With three buttons it is Open below 800 ms and Show from there on. Closing lasts until the time
// is back at 0.
PopupButtonComponent::States PopupButtonComponent::State() const noexcept {
    if (!open_) return openTime_ == 0 ? States::Hide : States::Close;
    return openTime_ < SHIFT_TIME * Count() + OPEN_TIME ? States::Open : States::Show;
}

// A touch on the background goes no further, and closes the row if AutoClose is set. Other touches
// are passed on.
bool PopupButtonComponent::OnTouchEvent(TouchEvent& e) {
    if (e.component->id != TfGameView::TOUCH_BACK) return true;
    if (e.type == TouchEvent::TYPE_DOWN && AutoClose) Close();
    return false;
}

// --- Drawing -----------------------------------------------------------------------------------------------

void PopupButtonComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    if (Buttons.empty()) return;
    const std::int64_t now = port::JSystem::CurrentTimeMillis();
    // A clock that was set back counts as no time passed.
    const std::int64_t step = std::max<std::int64_t>(now - std::exchange(lastTime_, now), 0);
    openTime_ = open_ ? openTime_ + step : std::max<std::int64_t>(openTime_ - step, 0);
    // A hidden row keeps no strip; the next opening makes a new one.
    if (State() == States::Hide) return DropSwipeBox();

    int total = 0;
    for (const Button& button : Buttons)
        total += Sheet()->GetBRect(button.Image()).Width;
    // Side by side, or overlapping where there isn't the room
    const int available = ToInt(width), gaps = Count() - 1;
    // Three pictures of 68 in a width of 200 need 206 with gaps of 1, so they overlap by 3 and
    // take 198. If even that is too wide, the strip gets the whole width.
    const int margin = available < total + gaps ? -3 : 1;
    total += margin * gaps;
    if (swipeBox_ && swipeBox_->Count() != Count()) DropSwipeBox();  // the owner has set others
    if (!swipeBox_) MakeSwipeBox(margin, total);
    PlaceButtons();

    const auto rowHeight = static_cast<float>(swipeBox_->ItemArea().Height);
    const bool fits = available >= total;
    // Centred on the component, but moved so that it stays between 0 and the available width.
    const int left =
        fits ? std::max(0, std::min(ToInt(x + width / 2 - static_cast<float>(total / 2)), available - total))
             : 0;
    swipeBox_->SetPosition(static_cast<float>(left), y + height - rowHeight,
                           fits ? static_cast<float>(total) : width, rowHeight);
    {
        g.PushOrigin(0, 0, false);
        const Finally pop([&] { g.PopOrigin(); });
        Ref(swipeBox_)->Draw(g);  // OnItemRender may drop it
    }
    TfGameView::AddTouch(TfGameView::TOUCH_BACK, TouchOption::Create(TouchOption::FLAG_THROUGH));
}

void PopupButtonComponent::MakeSwipeBox(int margin, int total) {
    swipeBox_ = Make<SwipeComponent>(
        Concat(Name, u"_swipe"), kItemSize, kItemSize, margin,
        [this](Graphics& g, int x, int y, int width, int height, const SwipeComponent::Item& item) {
            DrawButton(g, x, y, width, height, item);
        });
    swipeBox_->OnDecided = [this](SwipeComponent& /*swipe*/, const SwipeComponent::Item& item) {
        // Set before the handler runs, so that it can ask DecidedButton. It gets a copy, as it may
        // change Buttons. If it returns true the row closes, which sets DecidedIndex back to -1.
        DecidedIndex = item.Index;
        if (const Button* button = DecidedButton(); button && OnDecided(Button(*button))) Close();
        return false;
    };
    for (const Button& button : Buttons) {
        const Rect image = Sheet()->GetBRect(button.Image());
        swipeBox_->AddItem({}, image.Width, image.Height);
    }
    // Measured against the whole game width and fixed when the strip is made.
    swipeBox_->Scollable = TfGameView::GameSize().Width < total;
    // Manual, because OnDraw draws the strip itself once the buttons are placed.
    AddComponent(swipeBox_, DisplayModes::Manual);
}

void PopupButtonComponent::PlaceButtons() {
    int shift = 0;  // the strip has one pitch for all, and the buttons their own widths
    for (const Ref<SwipeComponent::Item>& each : swipeBox_->Items) {
        SwipeComponent::Item& item = *each;
        const Button& button = port::At(Buttons, item.Index);
        item.Enable = button.Enable;
        // The difference to the pitch adds up: after buttons 60 and 70 wide, with a pitch of 50,
        // the third is moved by 10 + 20 = 30.
        item.OffsetX = shift;
        shift += item.Width - swipeBox_->ItemSize.Width;
        // Each button starts 50 ms after the one before it. At 100 ms the third has a time of 0
        // and is still hidden.
        const std::int64_t time = openTime_ - SHIFT_TIME * item.Index;
        item.Visible = time > 0;
        item.OffsetY = SinkAt(std::clamp<std::int64_t>(time, 0, kRiseMs + kSettleMs),
                              Sheet()->GetBRect(button.Image()).Height);
    }
}

void PopupButtonComponent::DrawButton(Graphics& g, int x, int y, int width, int height,
                                      const SwipeComponent::Item& item) {
    if (item.Index >= Count()) return;  // cleared while the row was drawn
    // A copy, so the button stays valid when OnItemRender changes the list.
    const Button button = port::At(Buttons, item.Index);
    // Stays in force until the method ends, so what OnItemRender adds to a disabled button is grey
    // as well.
    if (!button.Enable) g.PushBlendMode(Graphics::BLEND_GRAYSCALE, 0);
    const Finally pop([&] {
        if (!button.Enable) g.PopBlendMode();
    });
    Sheet()->Draw(g, Point(x, y), button.Image());
    if (const ButtonModel* model = button.Model(); model && model->Text.Text) {
        // Filled in on a copy, so the shared model keeps its defaults and what was set on purpose
        // isn't replaced.
        TextContents label = model->Text;
        if (label.IsSizeDefault()) label.SetFontSize(14);
        if (label.IsColorDefault()) label.SetColor(Graphics::WHITE);
        if (label.IsStyleDefault()) label.SetStyle(TextContents::Styles::Shadow);
        // The label is centred in this width, not in the button: 73 wide leaves 60, so its middle
        // is 30 from the left, plus TextOffset.X.
        label.WidthMax = width - 13;
        label.Draw(g, static_cast<float>(x + TextOffset.X + label.WidthMax / 2),
                   static_cast<float>(y + TextOffset.Y), Graphics::ANCHOR_CENTER);
    }
    OnItemRender(g, x, y, width, height, button);
}

}  // namespace tarvex::framework

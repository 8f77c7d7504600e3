// What touches on the game view's areas do.

#include "base/input/Canvas.h"
#include "base/port/JSystem.h"
#include "base/types/Dir.h"
#include "framework/core/FormManager.h"
#include "framework/core/R.h"
#include "framework/core/TfAppData.h"
#include "framework/core/TfFormBase.h"
#include "framework/world/surfaces/TfGameView.h"
#include "framework/world/surfaces/TfTouchEffect.h"

#include <algorithm>
#include <array>

namespace tarvex::framework {
namespace {

// The upper 16 bits of a value name its kind, the lower 16 hold its number.
constexpr int kKindMask = ~0xFFFF;

/// The component that registered the area has been removed since.
bool IsOrphan(const TouchComponent& area) {
    // An empty reference counts as expired too. It orders equal to another empty one, while a
    // reference that once had an owner doesn't; that tells an area without a component from one
    // that lost it.
    const Weak<UIComponent> none;
    return area.component.expired() &&
           (area.component.owner_before(none) || none.owner_before(area.component));
}

}  // namespace

/// An event of an area whose id the view handles itself.
struct TfGameView::Handling {
    using Handler = void (Handling::*)();

    TfGameView& view;
    const TouchComponent& area;
    const TouchEvent& e;
    // Copied from the area, so it has to be declared after it: members are initialised in the
    // order of declaration.
    const int value = area.value;
    Canvas& canvas = Canvas::GetInstance();

    void Run();

  private:
    using Handlers = std::array<Handler, ID_BACK - ID_DLGPAGE + 1>;

    // Built at compile time, with the id's distance from ID_DLGPAGE as the index. An id outside
    // the range up to ID_BACK stops the compilation, and an id that isn't listed keeps a null
    // entry, which Run skips.
    static constexpr Handlers MakeHandlers() {
        Handlers handlers{};
        const auto set = [&](std::initializer_list<int> ids, Handler handler) {
            for (const int id : ids)
                handlers[static_cast<std::size_t>(id - ID_DLGPAGE)] = handler;
        };
        set({ID_DLGPAGE, ID_ARROW}, &Handling::OnArrow);
        set({ID_DLGCMD, ID_PLUS, ID_MINUS}, &Handling::OnCommand);
        set({ID_DLGSEL, ID_LIST, ID_SLIST, ID_BUTTON}, &Handling::OnSelection);
        set({ID_KEYCLICK, ID_KEYPRESS, ID_KEYDOWN, ID_KEYUP}, &Handling::OnKey);
        set({ID_VSCROLLBAR, ID_VSCROLLBAR2, ID_VSCROLLBAR3}, &Handling::OnScrollBar);
        set({ID_VSCROLLBTN}, &Handling::OnScrollButton);
        set({ID_UNMARKER}, &Handling::OnUnMarker);
        set({ID_TRACKBAR}, &Handling::OnTrackBar);
        set({ID_OVER}, &Handling::OnOver);
        set({ID_ARROWPRESS, ID_ARROWPRESS_L, ID_ARROWPRESS_R}, &Handling::OnArrowPress);
        set({ID_PAGE_L, ID_PAGE_R}, &Handling::OnPage);
        set({ID_CHAT}, &Handling::OnChat);
        set({ID_TAB}, &Handling::OnTab);
        set({ID_BACK}, &Handling::OnBack);
        return handlers;
    }

    // Turns a key's number into its bit: 3 becomes 8. The mask keeps the shift within 32 bits.
    static constexpr int MaskOf(int key) noexcept { return static_cast<int>(1U << (key & 31)); }
    int Key(int defaultKey) const { return GetKey(area, defaultKey); }
    void SetValue() const { Set(value, &area); }
    void ClickSelect() const { canvas.KeyClick(Key(Canvas::KEY_SELECT)); }
    bool IsReleased() const noexcept {
        return e.type == TouchEvent::TYPE_LOST || e.type == TouchEvent::TYPE_CANCEL;
    }
    /// Up, or the finger came from elsewhere.
    bool TakeValue() const {
        // Sliding over entries selects each one that the finger enters, but only lifting it
        // reports true, so callers click once at the end.
        if (e.type != TouchEvent::TYPE_UP && e.type != TouchEvent::TYPE_ENTER) return false;
        SetValue();
        return e.type == TouchEvent::TYPE_UP;
    }

    void OnArrow() {
        // Worked out anew for each event; press and release must arrive at the same key or it
        // would stay down.
        const int key = Key(MaskOf(value));
        if (e.type == TouchEvent::TYPE_DOWN) {
            canvas.KeyDown(key, true);
            view.AddArrowEffect(area, area.paintFrame != Dir::LEFT, value != KEYID_LEFT);
        } else if (IsReleased()) {
            canvas.KeyUp(key);
        }
    }

    void OnCommand() {
        if (TakeValue()) ClickSelect();
    }

    void OnSelection() {
        // The value is written before the marker is asked, so an entry is selected even when
        // DoMarker holds back the click.
        if (TakeValue() && DoMarker(area)) ClickSelect();
    }

    void OnTab() { TakeValue(); }

    /// The four ways in which an area stands for a key, or writes its value when that has a kind.
    void OnKey() {
        const bool isPress = area.id == ID_KEYPRESS;
        const int type = area.id == ID_KEYCLICK ? TouchEvent::TYPE_CLICK
                         : area.id == ID_KEYUP  ? TouchEvent::TYPE_UP
                                                : TouchEvent::TYPE_DOWN;
        const bool hasKind = (value & kKindMask) != 0;
        const int key = Key(MaskOf(value == 0 ? KEYID_SELECT : value));
        // Has to precede the comparison of types, since a release never equals the TYPE_DOWN that
        // a key press waits for. A value with a kind held no key, so there is none to let go.
        if (isPress && IsReleased() && !hasKind) canvas.KeyUp(key);
        if (e.type != type) return;
        // 0x00010002 has a kind and is written as a value; plain 2 stands for key number 2.
        if (hasKind) {
            SetValue();
        } else if (area.id == ID_KEYCLICK) {
            canvas.KeyClick(key);
        } else {
            canvas.KeyDown(key, !isPress);
        }
    }

    void OnArrowPress() {
        const bool isLeft = area.id == ID_ARROWPRESS_L, isRight = area.id == ID_ARROWPRESS_R;
        if (e.type == TouchEvent::TYPE_CLICK) {
            // The id decides if it names a side; otherwise the painted frame does, with up counted
            // as left.
            const bool right =
                isRight || (!isLeft && area.paintFrame != Dir::UP && area.paintFrame != Dir::LEFT);
            view.AddArrowEffect(area, right, right && value != KEYID_LEFT);
            return;
        }
        const bool isDown = e.type == TouchEvent::TYPE_DOWN;
        if (!isDown && !IsReleased()) return;
        int key = MaskOf(value == 0 ? KEYID_SELECT : value);
        // A value with a kind is written on the press. Only the areas with a fixed side hold a key
        // as well, and then it is left or right instead of one made from the value.
        if ((value & kKindMask) != 0) {
            if (isDown) SetValue();
            if (!isLeft && !isRight) return;
            key = isLeft ? Canvas::KEY_LEFT : Canvas::KEY_RIGHT;
        }
        if (isDown) {
            canvas.KeyDown(Key(key), true);
        } else {
            canvas.KeyUp(Key(key));
        }
    }

    void OnPage() {
        constexpr std::int64_t kRepeatDelay = 500;
        const bool right = area.id == ID_PAGE_R;
        const int key = Key(right ? Canvas::KEY_RIGHT : Canvas::KEY_LEFT);
        switch (e.type) {
            case TouchEvent::TYPE_DOWN:
                // Kept in the view because a Handling lasts for a single event, while the delay
                // spans many.
                view.pagePressTime_ = JSystem::CurrentTimeMillis();
                SetValue();
                canvas.KeyDown(key, true);
                break;
            case TouchEvent::TYPE_LEAVE:
            case TouchEvent::TYPE_CANCEL:
                canvas.KeyUp(key);
                break;
            case TouchEvent::TYPE_CLICK:
                view.AddArrowEffect(area, right);
                break;
            case TouchEvent::TYPE_ON:
                // A press writes the value once; after half a second each further event of a
                // resting finger writes it again, which turns the pages on.
                if (JSystem::CurrentTimeMillis() - view.pagePressTime_ > kRepeatDelay) SetValue();
                break;
            default:
                break;
        }
    }

    void OnTrackBar() {
        // The column under the finger is written as the number, so value's own low half plays no
        // part.
        if (e.type == TouchEvent::TYPE_CELL_DRAG) Set(value, e.dx, &area);
    }

    void OnOver() {
        if (e.type == TouchEvent::TYPE_ON) SetValue();
    }

    void OnChat() {
        if (e.type != TouchEvent::TYPE_UP || !ChatUrl) return;
        Canvas::OpenBrowser(ChatUrl);
        TfAppData::SaveGame();
    }

    void OnBack() {
        if (e.type != TouchEvent::TYPE_CLICK) return;
        // -1 means that there is no key to click.
        if (const int key = canvas.GetShowBackSoftKey(); key != -1) canvas.KeyClick(key);
    }

    // --- Lists: how many items there are and are seen at once, perhaps the kind of the selected row -------

    int Argument(std::size_t index, int missing) const noexcept {
        // Lets callers leave out trailing arguments; a selection of -1 means that no row goes with
        // the list.
        return area.option && area.option->args.size() > index ? area.option->args[index] : missing;
    }

    /// The selected row goes with the list.
    void OnScrollBar() {
        const int items = Argument(0, 0), page = Argument(1, 0), selection = Argument(2, -1);
        const int before = Get(value);
        int position;
        // A cell drag gives the row itself, a grid drag the number of rows passed since the last
        // event.
        if (e.type == TouchEvent::TYPE_CELL_DRAG) {
            position = e.dy;
        } else if (e.type == TouchEvent::TYPE_GRID_DRAG) {
            position = before + e.dy;
        } else {
            return;
        }
        // The outer max wins when there are fewer items than a page holds, which makes the
        // position 0 instead of negative.
        position = std::max(std::min(position, items - page), 0);
        if (position == before) return;
        Set(value, position, &area);
        if (selection == -1) return;
        // Going from position 3 to 5 moves a selected row 4 to 6, or to 8 with two columns. Only
        // the single column is held at the last item here.
        const int row = Get(selection), step = position - before;
        // Two columns of items
        const int moved = area.id == ID_VSCROLLBAR2 ? std::max(row + 2 * step, 0)
                                                    : std::min(std::max(row + step, 0), items - 1);
        Set(selection, moved, &area);
    }

    void OnScrollButton() {
        const int items = Argument(0, 0), page = Argument(1, 0), selection = Argument(2, -1);
        // At least 1, as it divides the selection below.
        const int columns = std::max(Argument(3, 1), 1);
        if (e.type != TouchEvent::TYPE_ON || selection == -1) return;
        const int direction = value & 0xFFFF, row = Get(selection) / columns;
        // Items counts rows here, so the selection moves by a whole row of columns: with 3
        // columns, 4 goes to 7. No area is passed, which leaves its further values unwritten.
        if (direction == 1 && row < items - 1) Set(selection, Get(selection) + columns, nullptr);
        if (direction == 0 && row > 0) Set(selection, Get(selection) - columns, nullptr);
        ShowRow(Get(selection) / columns, items, page);
    }

    void ShowRow(int row, int items, int page) const {
        int first = Get(value);
        // Scrolls just far enough: with a page of 5 from row 0, selecting row 5 makes row 1 the
        // first; selecting row 2 while 4 is the first makes it 2.
        if (row >= page + first) first = row - page + 1;
        if (row < first) first = row;
        if (first >= 1) first = std::max(std::min(first, items - page), 0);
        if (first != Get(value)) Set(value, first, nullptr);
    }

    /// Lies over the whole view and lets touches through: one that isn't on the marked entry clears the mark.
    void OnUnMarker() {
        const bool onBar =
            std::ranges::any_of(std::array{ID_VSCROLLBAR, ID_VSCROLLBAR2, ID_VSCROLLBAR3},
                                [&](int id) { return view.GetTouchEventId(id, e.type) != nullptr; });
        const bool onMarked =
            view.markComponentKey_ != -1 && view.GetTouchEventKey(view.markComponentKey_, e.type) != nullptr;
        switch (e.type) {
            case TouchEvent::TYPE_DOWN:
                // The count starts again with each press, even one on the marked entry.
                view.markComponentFrame_ = 0;
                [[fallthrough]];
            case TouchEvent::TYPE_UP:
                // Touching a scroll bar keeps the mark at first; a drag that isn't on the marked
                // entry clears it even there.
                if (!onBar && !onMarked) ClearMarker();
                break;
            case TouchEvent::TYPE_DRAG:
                if (!onMarked) ClearMarker();
                break;
            default:
                break;
        }
    }
};

void TfGameView::Handling::Run() {
    static constexpr Handlers kHandlers = MakeHandlers();
    const int index = area.id - ID_DLGPAGE;
    // Ids outside the table have no built-in action.
    if (index < 0 || index >= static_cast<int>(kHandlers.size())) return;
    if (const Handler handler = kHandlers[static_cast<std::size_t>(index)]) (this->*handler)();
}

// --- Dispatch -------------------------------------------------------------------------------------------

void TfGameView::OnTouchEvent(TouchEvent& e) {
    // Own references to area and owner keep both alive should a handler remove them.
    const Ref<TouchComponent> area = e.component;
    if (!area) return;
    const Ref<UIComponent> owner = Lock(area->component);
    if (IsOrphan(*area)) {
        // Only the keys that it held are released; the rest isn't meant for the form.
        const bool ends = e.type == TouchEvent::TYPE_LEAVE || e.type == TouchEvent::TYPE_LOST ||
                          e.type == TouchEvent::TYPE_CANCEL;
        // Runs before the current component is set, and neither component nor form is asked.
        if (ends) Handling{*this, *area, e}.Run();
        return;
    }
    // Get and Set turn to this component first, so it must be in place before any handler runs; it
    // is put back on every way out.
    const Temporarily current(UIComponent::Current, owner.Get());
    Canvas& canvas = Canvas::GetInstance();
    const Temporarily keypad(canvas.CurrentKeypadSlot(), owner ? owner->Keypad() : nullptr);

    const FormManagerBase* forms = FormManagerBase::GetInstance();
    // The top form gets the event only when no component owns the area, so the two are never both
    // asked.
    const Ref<TfFormBase> form = owner || !forms ? nullptr : As<TfFormBase>(forms->GetTopForm());
    // A false answer means that the event is used up and the built-in action is skipped.
    if (owner && !owner->DoTouchEvent(e)) return;
    if (form && !form->DoTouchEvent(e)) return;

    const TouchKind* kind = Touches().Find(area->id);
    if (!kind) return;
    // A kind's own method replaces the built-in handling; it isn't an addition to it.
    if (kind->Method) {
        kind->Method({owner.Get(), form.Get()}, e);
    } else {
        Handling{*this, *area, e}.Run();
    }
}

int TfGameView::GetKey(const TouchComponent& area, int defaultKey) {
    // The first key in the option takes precedence over the one derived from the area's value.
    return area.option && !area.option->keys.empty() ? area.option->keys.front() : defaultKey;
}

TfTouchEffect& TfGameView::AddEffect(int id, float x, float y, const Ref<Seb>& seb, int frame,
                                     const TouchComponent& area) {
    std::optional<TfTouchEffect::Picture> picture;
    // Without a Seb the effect still runs its time, but TfTouchEffect draws nothing for it.
    if (seb) picture = {seb, frame, 0.75f, 0.75f};
    return TouchEffectManager::GetInstance().AddEffect(*this, id, x, y, &area, std::move(picture));
}

void TfGameView::AddArrowEffect(const TouchComponent& area, bool right, bool movesRight) {
    const Ref<Seb>& arrow = R::Framework::System::Get(R::Framework::System::ARROW);
    TfTouchEffect& effect = AddEffect(TfTouchEffect::ID_BUTTON, static_cast<float>(area.paintX),
                                      static_cast<float>(area.paintY), arrow, right ? 3 : 1, area);
    // Set after AddEffect, because Init clears the speeds. At 10 units a second the arrow drifts
    // about 4 units in its 400 ms.
    effect.vx_ = movesRight ? 10 : -10;
}

// --- Values ---------------------------------------------------------------------------------------------

Ref<TouchValueAccessor> TfGameView::GetTouchValueAccessor() {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    if (!forms) return nullptr;
    // Searched from the top, so values go to the uppermost form that is alive; one that is closing
    // is passed over.
    for (int i = forms->GetFormsNum() - 1; i >= 0; i--) {
        if (const Ref<FormBase> form = forms->GetForm(i); form && form->IsAlive()) return form;
    }
    return nullptr;
}

void TfGameView::Set(int type, int number, const TouchComponent* area) {
    SetOn(GetTouchValueAccessor().Get(), type, number, area);
}

int TfGameView::Get(int type) {
    return GetFrom(GetTouchValueAccessor().Get(), type);
}

void TfGameView::SetOn(TouchValueAccessor* va, int type, int number, const TouchComponent* area) {
    const int kind = type & kKindMask;
    // If the component takes the value, the form sees neither it nor the area's further values.
    if (UIComponent::Current && UIComponent::Current->DoSetTouchValue(kind, number)) return;
    if (!va) return;
    auto* const form = dynamic_cast<TfFormBase*>(va);
    const auto write = [&](int valueKind, int value) {
        if (form) {
            form->DoSetTouchValue(valueKind, value);
        } else {
            va->SetTouchValue(valueKind, value);
        }
    };
    // VALUE_KEY itself isn't written, but the further values below still are.
    if (kind != VALUE_KEY) write(kind, number);
    if (!area || !area->option) return;
    // Copied, as a write can run a form's code, which may change the option while the loop goes
    // through it.
    const std::vector<int> further = area->option->extendValues;
    for (const int value : further) {
        // Each entry packs kind and signed number: 0x0003FFFF writes -1 to kind 0x00030000.
        write(value & kKindMask, static_cast<std::int16_t>(value));
    }
}

int TfGameView::GetFrom(TouchValueAccessor* va, int type) {
    const int kind = type & kKindMask;
    if (UIComponent::Current) {
        // An empty answer means that the component doesn't know the kind, and the form is asked
        // next. With neither, the value reads as 0.
        if (const TouchValue value = UIComponent::Current->DoGetTouchValue(kind, 0)) return value.Value;
    }
    if (!va) return 0;
    auto* const form = dynamic_cast<TfFormBase*>(va);
    return form ? form->DoGetTouchValue(kind, 0) : va->GetTouchValue(kind, 0);
}

}  // namespace tarvex::framework

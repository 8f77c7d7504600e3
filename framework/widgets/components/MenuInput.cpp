/*
 * Turns keys and touches into a selection, an open second menu or a decision. OnUpdate clears the
 * last click, advances the counters that the drawing reads and takes keys only while focused. A
 * touch selects its entry at once but decides nothing: on release it posts the select key, so that
 * TakeKeys handles both in one place. Moving by keys considers the main entries marked visible by
 * the drawing.
 */
#include "base/input/Canvas.h"
#include "base/input/TouchEvent.h"
#include "framework/core/TfSoftLabel.h"
#include "framework/widgets/components/TfMenuComponent.h"
#include "framework/world/surfaces/TfGameView.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace tarvex::framework {
namespace {

using MenuItem = TfMenuComponent::MenuItem;
using MenuItems = TfMenuComponent::MenuItems;

// An entry that isn't in the list counts as the first, so a step from it still lands in the list.
int IndexOf(const MenuItems& items, const Ref<MenuItem>& item) {
    const auto place = std::ranges::find(items, item);
    return place == items.end() ? 0 : static_cast<int>(place - items.begin());
}

/// `steps` further, around the ends.
const Ref<MenuItem>& StepFrom(const MenuItems& items, const Ref<MenuItem>& item, int steps) {
    // Adding count keeps a step of -1 from going negative: from entry 0 of 3 it gives (0 - 1 + 3)
    // % 3 = 2. The list mustn't be empty.
    const int count = static_cast<int>(items.size());
    return port::At(items, (IndexOf(items, item) + steps + count) % count);
}

}  // namespace

void TfMenuComponent::OnUpdate() {
    // A click lasts for one update; the owner has to look at it before the next.
    ClickedItem = nullptr;
    const Ref<MenuItem> expanded = ExpandedItem();
    if (!expanded) expand_ = -1;
    // The exchange stores the new mode and yields the old one, so the block runs only in the
    // update where the mode changes.
    if (const bool keyMode = IsKeyMode(); std::exchange(hasKeyPad_, keyMode) != keyMode) {
        // Who begins to use keys goes on in the open menu.
        if (keyMode && expanded && SelectedItem() == expanded) select_ = expanded->Childs.front()->Id;
    }
    if (Style == Styles::Icon && GetItemCellNum().columns <= 1) Scale = {0.9f, 0.9f};
    // Once, before the first keys are taken, so that these already act on the restored selection.
    if (frame_ == 0) RestoreSelection();
    frame_++;
    openMainFrame_++;
    if (IsExpand()) openSubFrame_++;
    if (Focused) TakeKeys();
}

// Does nothing unless an entry of a second menu was remembered and its main entry still exists. If
// only the child is gone, the main entry is expanded and the selection stays.
void TfMenuComponent::RestoreSelection() {
    if (subMenuSelect_ == -1 || !GetMenuItem(mainMenuSelect_)) return;
    Expand(mainMenuSelect_);
    if (GetMenuItem(subMenuSelect_)) select_ = subMenuSelect_;
    if (lastExpandOfTouch_) expandOfTouch_ = true;
}

void TfMenuComponent::TakeKeys() {
    Canvas& canvas = Canvas::GetInstance();
    const bool classic = Style == Styles::Classic, icon = Style == Styles::Icon;
    int dx = 0, dy = 0;
    if (canvas.CheckKeyRepeat(Canvas::KEY_UP)) {
        dy = -1;
    } else if (canvas.CheckKeyRepeat(Canvas::KEY_DOWN)) {
        dy = 1;
    } else if (canvas.CheckKeyRepeat(Canvas::KEY_LEFT)) {
        dx = -1;
    } else if (canvas.CheckKeyRepeat(Canvas::KEY_RIGHT)) {
        dx = 1;
    }
    // The second menu opens on that side; a step of -1 leads there.
    const int openKey = classic ? Canvas::KEY_RIGHT : Canvas::KEY_LEFT;
    const int closeKey = classic ? Canvas::KEY_LEFT : Canvas::KEY_RIGHT;
    const bool opens = canvas.CheckKeyPulse(openKey);
    // Classic opens to the right, the others to the left. After the flip, -1 means toward the
    // second menu in every style.
    if (classic) dx = -dx;
    if (dx != 0 || dy != 0) {
        MoveSelection(dx, dy, opens);
        return;
    }

    const Ref<MenuItem> selected = SelectedItem();
    if (selected && canvas.CheckKeyPulse(Canvas::KEY_SELECT)) {
        // Set for disabled entries too, so the owner can answer a click on one; nothing else
        // happens then.
        ClickedItem = selected;
        if (!selected->Enable) return;
        if (selected->Childs.empty()) {
            DecideMenu(selected);
        } else if (expandOfTouch_) {
            Expand(selected->Id);
        } else {
            Enter(*selected);
        }
    } else if ((classic || icon) && opens) {
        if (selected && !selected->Childs.empty()) Enter(*selected);
    } else if ((classic || icon) && canvas.CheckKeyPulse(closeKey)) {
        if (selected && selected->Parent) Collapse();
    } else if (IsExpand() && !expandOfTouch_ && TfSoftLabel::MODORU.IsPush()) {
        Collapse();
    }
}

// The entry must have children, as the first one is taken unchecked; the callers test for that.
void TfMenuComponent::Enter(const MenuItem& item) {
    Expand(item.Id);
    select_ = item.Childs.front()->Id;
}

void TfMenuComponent::MoveSelection(int dx, int dy, bool openKey) {
    const int columnCount = GetItemCellNum().columns;
    // At least one column, so that columns[0] exists even in an empty menu.
    std::vector<MenuItems> columns(static_cast<std::size_t>(std::max(columnCount, 1)));
    for (const auto& item : menuItems_) {
        if (item->Visible) columns[static_cast<std::size_t>(item->Column)].push_back(item);
    }
    const Ref<MenuItem> selected = SelectedItem();
    if (!selected) {
        if (!columns[0].empty()) select_ = columns[0].front()->Id;
        return;
    }
    // Inside the second menu, up and down go around its entries and 1 leads back out. In Classic,
    // a fresh press in the opening direction decides the entry.
    if (selected->Parent) {
        if (dy != 0) {
            select_ = StepFrom(selected->Parent->Childs, selected, dy)->Id;
        } else if (dx == 1) {
            Collapse();
        } else if (Style == Styles::Classic && openKey) {
            DecideMenu(selected);
        }
        return;
    }

    const MenuItems& column = columns[static_cast<std::size_t>(selected->Column)];
    if (dy != 0) {
        if (column.empty()) return;
        select_ = StepFrom(column, selected, dy)->Id;
        // A second menu opened by touch stays open beside the main one, so it has to follow the
        // selection.
        if (expandOfTouch_) Expand(select_);
    } else if (columnCount > 1) {
        // Toward the arrow: the columns go on where the second menu opens.
        const int next = (selected->Column - dx + columnCount) % columnCount;
        const MenuItems& other = columns[static_cast<std::size_t>(next)];
        if (other.empty()) return;
        // The row is kept, or the last one taken in a shorter column: from row 3 into a column of
        // two it becomes row 1.
        const int row = std::min(IndexOf(column, selected), static_cast<int>(other.size()) - 1);
        select_ = other[static_cast<std::size_t>(row)]->Id;
    } else if (dx == -1 && !selected->Childs.empty()) {
        Enter(*selected);
    } else if (dx == -1 && Style == Styles::Classic && openKey) {
        DecideMenu(selected);
    }
}

bool TfMenuComponent::OnTouchEvent(TouchEvent& e) {
    const int id = e.component->id;
    if (id != TfGameView::TID_MAINMENU && id != TfGameView::TID_SUBMENU) return true;
    // Other touches on the menu are consumed without effect. Entering an entry selects it, and
    // releasing also clicks it.
    if (e.type != TouchEvent::TYPE_UP && e.type != TouchEvent::TYPE_ENTER) return false;
    const Ref<MenuItem> item = GetMenuItem(e.component->value);
    if (!item) return false;
    select_ = item->Id;
    if (id == TfGameView::TID_MAINMENU) {
        Expand(item->Id);
        expandOfTouch_ = true;
    }
    // The next update takes it like the key.
    if (e.type == TouchEvent::TYPE_UP) Canvas::GetInstance().KeyClick(Canvas::KEY_SELECT);
    return false;
}

}  // namespace tarvex::framework

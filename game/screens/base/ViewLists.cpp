// Lists: they count their rows, take their share of the input and draw their children in each cell.
#include "game/screens/base/View.h"

#include "base/graphics/Graphics.h"

namespace game::layout {

using MyFormEditor::RESULT_ONCLICK;

// Turns the style of a list element into a ScrollList. A columns or rows of -1 takes the count
// from the style. The result has no item count yet: ListOf sets that, so a list made here has to
// go through ListOf before its rows are asked for.
ScrollList View::MakeList(const Element& e, int columns, int rows) const {
    const ListStyle& style = *e.list;
    ScrollList list({.dispXNum = columns == -1 ? style.columns : columns,
                     .dispYNum = rows == -1 ? style.rows : rows,
                     .elementWidth = style.cellW,
                     .elementHeight = style.cellH,
                     .orientation = style.horizontal ? ScrollList::Horizontal : ScrollList::Vertical,
                     .keyFocus = &screen_.keyFocus_,
                     .uid = e.uid,
                     .maxSizeEffectSelect = style.effectSize});
    list.SelectType = ScrollList::DOWN;
    list.LoopKind = style.wrapAll ? ScrollList::SCROLL_ALL_NUM : ScrollList::SCROLL_DISP_NUM;
    list.isOneTouchSelect = style.oneTouch;
    list.isAutoSelectKeyFocus = style.autoSelect;
    list.IsEnableInputBySelectButton = style.selectKey;
    list.SetStartTouchId(style.firstTouchId);
    list.SetPadding(style.padding.left, style.padding.right, style.padding.top, style.padding.bottom);
    return list;
}

ScrollList& View::ListOf(Node& node) {
    const ListStyle& style = *node.element->list;
    if (!node.list) node.list = std::make_unique<ScrollList>(MakeList(*node.element, -1, -1));
    // A size callback outranks the fixed count of the style.
    const int count = style.items.size ? style.items.size(screen_) : style.count;
    if (count != node.list->GetItemCount()) node.list->SetItemCount(count);
    node.list->SetMaxPageNum(screen_.maxPage_);
    return *node.list;
}

// Rebuilds one list, or with uid -1 all of them, and then tells the screen. The steps depend on
// their order: the old focus is read, the list replaced, its rows counted, the focus put back, and
// only then do the screen's handlers run.
void View::InitLists(int uid, int columns, int rows) {
    if (uid != -1) Find(uid, Kind::List);
    for (Node* node : lists_) {
        const Element& e = *node->element;
        if (uid != -1 && uid != e.uid) continue;
        ScrollList& list = ListOf(*node);
        // Has to be read before the assignment below, which overwrites the old state.
        const int focusedRow = list.IsKeyFocus() ? list.KeyFocusId() : -1;
        // Assigned in place, so the ScrollList keeps its address. The reference above and the
        // pointer that DrawList hands to keyFocus_ stay valid.
        list = MakeList(e, columns, rows);
        // Called for its effect: the fresh list gets its item count and page limit, which the
        // lines below need.
        ListOf(*node);
        if (e.list->keysFrom > 0) list.SetKeyFocusId(e.list->keysFrom);
        // The rows may have become fewer, so the focused row is cut to the last one: row 9 in a
        // list that now has 5 items becomes row 4. An empty list doesn't get its focus back.
        if (focusedRow != -1 && list.GetItemCount() > 0) {
            list.SetIsKeyFocus(true);
            list.SetSelectId(std::min(focusedRow, list.GetItemCount() - 1));
        }
        screen_.OnCreateScrollList(list, e.list->id);
        // A first row of -1 means none. One past the end is skipped too: with 3 items the rows are
        // 0 to 2, so 3 selects nothing and no change is reported. A valid one replaces the row
        // restored above.
        if (e.list->firstRow == -1 || e.list->firstRow >= list.GetItemCount()) continue;
        list.SetSelectId(e.list->firstRow);
        screen_.OnChangeSelectScrollList(list.GetSelectId(true), e.list->id);
    }
}

void View::DropListFocus() {
    for (Node* node : lists_)
        ListOf(*node).SetIsKeyFocus(false);
}

// --- Input. Only a list that is seen takes any. ------------------------------------------------------------

bool View::UpdateList(Node& node) {
    const ListStyle& style = *node.element->list;
    ScrollList& list = ListOf(node);
    // Update runs in every case; the first argument tells the list whether it may take input. The
    // style, the node and having been drawn must all allow it.
    const bool atRest = list.Update(style.input && node.takesTouch && WasDrawn(node), screen_.IsTop());
    // Moves on the row offsets and alphas that DrawRows reads from EffectData.
    if (style.opening) SubFormEx::ScrollListEffectOpen(list.EffectData);
    return atRest;
}

// Modules get the event first, and also when isTouchEnableByLayoutText_ keeps it from this view's
// own lists.
void View::OnTouchEvent(TouchEvent& e) {
    ForModules([&](SubFormEx& part) { part.OnTouchEvent(e); });
    if (!screen_.isTouchEnableByLayoutText_) return;
    for (Node* node : lists_) {
        ScrollList& list = ListOf(*node);
        // WasDrawn is asked first, so a list that isn't seen doesn't get the event at all. The
        // screen hears of it only if the selection changed and there is a selected row.
        if (WasDrawn(*node) && list.OnTouchEvent(e) == RESULT_ONCLICK::CHANGE_SELECT &&
            list.GetSelectId() != -1)
            screen_.OnChangeSelectScrollList(list.GetSelectId(true), node->element->list->id);
    }
}

// Asks the lists in turn and stops at the first that gives a result and has a selected row; those
// after it don't get the key. A result without a selected row is passed over. If none answers, the
// Click is a default one.
View::Click View::ClickLists(Key::ID keyId) {
    for (Node* node : lists_) {
        ScrollList& list = ListOf(*node);
        const RESULT_ONCLICK result = list.OnClickNew(keyId);
        if (result != RESULT_ONCLICK::NONE && list.GetSelectId() != -1)
            return {result, list.GetSelectId(true), node->element->list->id};
    }
    return {};
}

// Picks one list to scroll. The first that is drawn and can scroll is the fallback, and one under
// the pointer takes its place. With A and B side by side, pointing at B turns B, and pointing at
// neither turns A. False means that there was nothing to turn.
bool View::TurnWheel(const Point& at, int lines) {
    ScrollList* turned = nullptr;
    for (const Node* node : lists_) {
        // WasDrawn has to come first: node->list is null until ListOf has made it.
        if (!WasDrawn(*node) || node->list->GetMaxScrollNum() == 0) continue;
        if (!turned || node->list->GetTouchId(at.X, at.Y) != -1) turned = node->list.get();
    }
    if (turned) turned->SetScroll(turned->GetScrollNum() + lines);
    return turned != nullptr;
}

// Goes by the selected row alone, so if two drawn lists have the same row selected, the earlier
// one in lists_ is given. 0 stands for no match.
int View::GetListIdOf(int row) const {
    for (const Node* node : lists_) {
        if (WasDrawn(*node) && node->list->GetSelectId(true) == row) return node->element->list->id;
    }
    return 0;
}

// --- Drawing -----------------------------------------------------------------------------------------------

void View::DrawList(Graphics& g, Node& node, const Look& look) {
    const ListStyle& style = *node.element->list;
    // Taken directly and not through ListOf, so the list must have been made before it is drawn.
    ScrollList& list = *node.list;
    const Area& a = look.area;
    const bool takesInput = style.input && look.touch;
    list.SetTouchRect(node.onScreen);
    // The bar of a horizontal list lies below it, that of a vertical one to its right. A vertical
    // list at x 10 with width 200 and barGap 4 has it at x 214.
    list.DrawScrollBar(g, a.x + (style.horizontal ? 0 : a.width + style.barGap),
                       a.y + (style.horizontal ? a.height + style.barGap : 0), style.bar);
    if (style.back != kNone) g.FillRect(a.x, a.y, a.width, a.height, style.back);
    if (style.frame != kNone) g.DrawRect2(a.x, a.y, a.width, a.height, style.frame);
    if (takesInput && screen_.IsTop()) list.AddTouch(g);
    // An empty list gets no key focus, as there would be no row to stand on. The area has the size
    // of a single cell, not of the whole list.
    if (takesInput && look.focus && !node.element->noFocus && list.GetItemCount() > 0) {
        screen_.keyFocus_.AddRect(
            {.area = {node.onScreen.x, node.onScreen.y, list.elementWidth, list.elementHeight},
             .uId = list.UId,
             .scrollList = &list});
    } else {
        // A list that can't take keys in this frame must not hold on to a focus it had before.
        list.SetIsKeyFocus(false);
    }

    // Cells are cut only where they scroll out of view.
    g.PushClip();
    // Only the direction of scrolling is cut. The other one is opened to the whole screen by
    // taking off the origin: with an origin Y of 40 the clip starts at -40, which is the screen's
    // top. PushClip stands outside the conditions, so that PopClip has its partner when style.clip
    // is off.
    if (style.clip && style.horizontal) g.ClipRect(a.x, -g.GetOriginY(), a.width, size_.Height + 1, false);
    if (style.clip && !style.horizontal) g.ClipRect(-g.GetOriginX(), a.y, size_.Width + 1, a.height, false);
    DrawRows(g, node, a);
    g.PopClip();
    // Comes after PopClip, so the clip of the cells doesn't cut this effect.
    if (takesInput && style.drawEffect && screen_.waitSelectCounter_ == 0 && screen_.IsTop()) list.Draw(g);
}

// Draws the child nodes once for each row in view. The same nodes serve all rows; what differs
// between rows travels in the Parent given to DrawChildren.
void View::DrawRows(Graphics& g, Node& node, const Area& area) {
    const ListStyle& style = *node.element->list;
    const ScrollList& list = *node.list;
    // One line more than is shown, because a list between two lines shows a part of both. With 4
    // lines of 3 cells that is (4 + 1) * 3 = 15 slots. The number also goes to SlotOf, which needs
    // it to be no smaller than the number of rows drawn, or two rows would share one slot.
    const int slots = (list.ShownLines() + 1) * list.Across(), first = std::max(list.GetTopContentsNum(), 0);
    for (int id = first; id < std::min(first + slots, list.GetItemCount()); ++id) {
        Parent cell{list.GetCell(id).Moved(area.x, area.y),
                    style.items.at ? style.items.at(screen_, id) : nullptr, id, slots};
        // A list with a row callback skips the ids for which it gives null. A list without one has
        // no row data, and its cells are still drawn.
        if (!MyFormEditor::MyMath::IsHit(area, cell.area) || (style.items.at && !cell.row)) continue;
        // The effect goes by lines of the grid, counted from the start of the list. With 3 across,
        // id 7 is in row 7 / 3 = 2 of a vertical list and in row 7 % 3 = 1 of a horizontal one.
        // Rows beyond EffectData stay where they are.
        if (const int row = list.IsHorizontal() ? id % list.Across() : id / list.Across();
            style.opening && row < std::ssize(list.EffectData)) {
            cell.area.y += list.EffectData[row].addY_;
            cell.rowAlpha = list.EffectData[row].alpha_;
        }
        const bool selected = id == list.GetSelectId();
        // DrawText marks a focused button only in a row that has the focus. A list that takes no
        // input has no meaningful selection, so all its rows count.
        cell.rowHasFocus = selected || !style.input;
        const Area& a = cell.area;
        const Color fill = selected && style.selected != kNone ? style.selected : style.cell;
        if (fill != kNone) g.FillRect(a.x, a.y, a.width, a.height, fill);
        if (style.cellLine != kNone) g.DrawRect2(a.x, a.y, a.width, a.height, style.cellLine);
        // The children follow their list in nodes_ up to node.end. The index comes from pointer
        // arithmetic, so the node must be an element of nodes_ itself and not a copy.
        DrawChildren(g, static_cast<int>(&node - nodes_.data()) + 1, node.end, cell);
        // Comes after the children, as it darkens what is already drawn. A style with its own
        // colour for the selected cell does without it.
        if (selected && style.input && style.drawEffect && !style.oneTouch && style.selected == kNone)
            Highlight(g, style, a);
    }
}

/// As if by a felt pen, so that it shows over any picture and leaves the texts black.
void View::Highlight(Graphics& g, const ListStyle& style, const Area& cell) const {
    // Subtracted in full, it would turn white into 255, 232, 120, while black has nothing to lose.
    constexpr Color kAbsorbed{0, 23, 135};  // yellow is left
    constexpr int kPeriod = 60, kPalest = 96, kStrongest = 160;
    const Edges& p = style.padding;
    // Negative growth shrinks: with a padding of 4 on the left and the right, a cell 100 wide is
    // marked over 92.
    const Area a = cell.Grown(-p.left, -p.top, -p.right, -p.bottom);
    SetBlend(g, Subtract,
             MyFormEditor::MyMath::GetAutoAlpha(screen_.loopCounterEx_, kPeriod, 0, kPalest, kStrongest));
    g.FillRect(a.x, a.y, a.width, a.height, kAbsorbed);
    // The blend stays in force until it is reset, and the next cell must not be drawn with it.
    g.SetRenderMode();
}

}  // namespace game::layout

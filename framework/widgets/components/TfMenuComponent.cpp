/*
 * Keeps the entries of a two-level menu, which of them is selected or open, and where the boxes
 * lie. Regist fills a table that all menus share, and its ids are positions in that table; AddMenu
 * builds a menu's own entries from it, parents before children. Selection and expansion are held
 * as ids and looked up when asked for. DecideMenu runs an entry's callback, then either switches
 * to the form it returns or keeps the entry as decided. A disposed menu leaves its selection in
 * static fields, where AddMenu finds the start for the next one.
 */
#include "framework/widgets/components/TfMenuComponent.h"

#include "base/app/forms/FormManagerBase.h"
#include "base/text/Language.h"
#include "base/types/Graph.h"
#include "framework/core/EngineTypes.h"
#include "framework/core/R.h"
#include "framework/widgets/TfUtil.h"
#include "framework/world/surfaces/TfGamePad.h"
#include "framework/world/surfaces/TfGameView.h"

#include <algorithm>
#include <array>
#include <utility>

namespace tarvex::framework {

// Parent is a plain pointer, and a child may be held elsewhere by its own Ref and live longer.
// Clearing it here keeps such a child from pointing at freed memory.
TfMenuComponent::MenuItem::~MenuItem() {
    for (const Ref<MenuItem>& child : Childs)
        child->Parent = nullptr;
}

Text TfMenuComponent::MenuItem::Name() const {
    return Language::LT(name_).Trim();
}

Text TfMenuComponent::MenuItem::ToString() const {
    return Concat(u"MenuItem [", Id.Value, u":", Name(), u"]");
}

TfMenuComponent::TfMenuComponent(Text name, Styles style)
    : ComponentBase(std::move(name)),
      Style(style),
      BorderShadowColor(MenuColor(0)),
      BorderColor(MenuColor(1)),
      BorderUpperColor(MenuColor(2)),
      hasKeyPad_(IsKeyMode()) {
    KeyInputMode = KeyInputModes::Modeless;
}

TfMenuComponent::~TfMenuComponent() = default;

int TfMenuComponent::MenuColor(int line) {
    return R::Framework::Component::GetColor(R::Framework::Component::MENU, 4, line);
}

bool TfMenuComponent::IsKeyMode() {
    const TfGamePad* pad = TfGamePad::GetInstance();
    return pad && pad->IsKeyMode();
}

/// The next menu begins where this one ended.
void TfMenuComponent::OnDispose() {
    const Ref<MenuItem> selected = SelectedItem();
    if (!selected || (Style != Styles::Classic && Style != Styles::Icon)) return;
    // With child 7 selected under entry 3, the next menu starts from 3, and from 7 within it if
    // RestoreSubMenu is set; else the second value is -1.
    const bool restores = selected->Parent && RestoreSubMenu;
    mainMenuSelect_ = selected->Parent ? selected->Parent->Id : selected->Id;
    subMenuSelect_ = restores ? selected->Id.Value : -1;
    lastExpandOfTouch_ = restores && expandOfTouch_;
}

// --- Entries -----------------------------------------------------------------------------------------------

Id TfMenuComponent::Regist(Text name, int icon, OnDecideDelegate onDecide) {
    // The id is the place in the table: the first entry gets 0, the next 1. Removing or reordering
    // elements would turn ids already handed out into other entries.
    menuData_.push_back({std::move(name), icon, std::move(onDecide)});
    return Id(static_cast<int>(menuData_.size()) - 1);
}

TfMenuComponent& TfMenuComponent::GetSample() {
    // Made at the first call and kept from then on. The constructor of the created class must not
    // ask IsVisible, IsNew or IsGuide, as that would enter this initialization again.
    static const Ref<TfMenuComponent> sample = EngineTypes::MenuComponent.Create();
    return *sample;
}

bool TfMenuComponent::IsVisible(const Id& menuId) {
    return GetSample().CheckParam(menuId, u"visible");
}
bool TfMenuComponent::IsNew(const Id& menuId) {
    return GetSample().CheckParam(menuId, u"new");
}
bool TfMenuComponent::IsGuide(const Id& menuId) {
    return GetSample().CheckParam(menuId, u"guide");
}

bool TfMenuComponent::OnCheckParam(const Id& /*menuId*/, std::u16string_view key) {
    return key == u"visible";
}

bool TfMenuComponent::CheckParam(const Id& menuId, std::u16string_view key) {
    // A menu without entries, as the sample normally is, passes the question straight on, so
    // IsVisible works before anything has been added.
    if (menuItems_.empty()) return OnCheckParam(menuId, key);
    const Ref<MenuItem> item = GetMenuItem(menuId);
    // An open entry answers false because its children are on view and can answer for themselves.
    // An id that isn't in the menu is false too.
    if (!item || item->Id.Value == expand_) return false;
    return OnCheckParam(item->Id, key) ||
           std::ranges::any_of(item->Childs, [&](const auto& child) { return OnCheckParam(child->Id, key); });
}

Ref<TfMenuComponent::MenuItem> TfMenuComponent::MakeItem(const Id& menuId, bool enable) {
    const MenuData& data = port::At(menuData_, menuId);
    return Make<MenuItem>(menuId, data.Name, data.Icon, enable);
}

void TfMenuComponent::AddMenu(int column, const Id& menuId, bool enable) {
    // Checked before visibility, so a wrong column throws even for an entry that would have been
    // left out.
    if (column < 0 || column >= kColumns)
        throw port::IndexOutOfRangeException(Concat(column, u" of ", kColumns));
    if (!IsVisible(menuId)) return;
    menuItems_.push_back(MakeItem(menuId, enable));
    menuItems_.back()->Column = column;
    // The first entry is selected until the one where the last menu ended turns up. If that was 5,
    // adding 2, 5 and 8 selects 2, then 5, and 8 changes nothing. Adding entries again after Clear
    // runs through this once more.
    if (menuItems_.size() == 1 || menuId == mainMenuSelect_) select_ = menuId;
}

void TfMenuComponent::AddMenu(const Id& parentMenuId, const Id& menuId, bool enable) {
    if (!IsVisible(parentMenuId) || !IsVisible(menuId)) return;
    const auto parent = std::ranges::find_if(
        menuItems_, [&](const auto& item) { return item->Id.Value == parentMenuId.Value; });
    // The parent has to be in the menu already; otherwise the child is dropped without an error.
    if (parent == menuItems_.end()) return;
    (*parent)->Childs.push_back(MakeItem(menuId, enable));
    (*parent)->Childs.back()->Parent = parent->Get();
}

// --- State -------------------------------------------------------------------------------------------------

Ref<TfMenuComponent::MenuItem> TfMenuComponent::GetMenuItem(int id) const {
    // Searches both levels, an entry before its children. Ids from Regist start at 0, so -1 serves
    // as "none" and finds nothing.
    for (const auto& item : menuItems_) {
        if (item->Id.Value == id) return item;
        for (const auto& child : item->Childs) {
            if (child->Id.Value == id) return child;
        }
    }
    return nullptr;
}

Id TfMenuComponent::SelectedItemId() const {
    const Ref<MenuItem> item = SelectedItem();
    return item ? item->Id : Id::Empty;
}

Ref<TfMenuComponent::MenuItem> TfMenuComponent::ExpandedItem() const {
    const Ref<MenuItem> item = GetMenuItem(expand_);
    // An id in expand_ isn't enough: the entry must be in the menu and have children at this
    // moment.
    return item && !item->Childs.empty() ? item : nullptr;
}

void TfMenuComponent::Expand(int id) {
    // The new id has to be stored first, since IsExpand reads expand_. An entry without children
    // then falls back to -1.
    const bool wasOpen = std::exchange(expand_, id) == id;
    if (!IsExpand()) {
        expand_ = -1;
    } else if (!wasOpen) {
        // Far past OPEN_LENGTH, so the first menu counts as having finished its slide while the
        // second starts from 0. Expanding what is already open leaves both counters alone.
        openMainFrame_ = 100;
        openSubFrame_ = 0;
    }
}

void TfMenuComponent::Collapse() {
    expand_ = -1;
    expandOfTouch_ = false;
    // A selected child would no longer be on view, so the selection returns to its parent; one in
    // the first menu stays.
    if (const Ref<MenuItem> item = SelectedItem(); item && item->Parent) select_ = item->Parent->Id;
}

bool TfMenuComponent::DecideMenu(Ref<MenuItem> item) {
    // The item must not be null. Its parent is taken as a Ref before the callback runs, because
    // the callback may clear the menu, and the decided item's Parent pointer stays valid just as
    // long as the parent lives.
    const Ref<MenuItem> parent = item->Parent ? GetMenuItem(item->Parent->Id) : nullptr;
    // A copy, since a callback that registers entries can make the table move its elements while
    // it is running.
    const OnDecideDelegate onDecide = port::At(menuData_, item->Id).OnDecide;
    const Ref<FormBase> form = onDecide ? onDecide() : nullptr;
    if (!form) {
        // Set before Decide is called, so an override already finds the item there.
        DecidedItem = item;
        decidedParent_ = parent;
        Decide(item->Id);
        return false;
    }
    Checked(FormManagerBase::GetInstance()).Push(form);
    if (Form) Form->Pop();
    return true;
}

// --- Layout ------------------------------------------------------------------------------------------------

TfMenuComponent::Cells TfMenuComponent::GetItemCellNum(const MenuItems& menus) {
    // Columns reach up to the highest one used, empty ones included; rows are those of the fullest
    // column. Entries in columns 0, 0 and 2 give 3 columns and 2 rows; no entries give 0 and 0.
    std::array<int, kColumns> counts{};
    Cells cells{0, 0};
    for (const auto& item : menus) {
        cells.columns = std::max(cells.columns, item->Column + 1);
        cells.rows = std::max(cells.rows, ++port::At(counts, item->Column));
    }
    return cells;
}

TfMenuComponent::Cell TfMenuComponent::GetCell(const Id& menuId) const {
    Cell cell{-1, -1};
    for (const auto& item : menuItems_) {
        if (item->Id.Value == menuId.Value) cell.column = item->Column;
    }
    if (cell.column == -1) return cell;
    cell.row = 0;
    // Counts the visible entries ahead of this one in its column, so hidden ones take no row:
    // behind one visible and one hidden entry the row is 1. Children of an entry are not looked
    // for.
    for (const auto& item : menuItems_) {
        if (item->Id.Value == menuId.Value) break;
        if (item->Visible && item->Column == cell.column) cell.row++;
    }
    return cell;
}

Id TfMenuComponent::GetItemId(int column, int row) const {
    for (const auto& item : menuItems_) {
        // The row counts down just at visible entries of this column, because the tests before it
        // cut the expression short. For row 1 the first match lowers it to 0 and the second is
        // returned.
        if (item->Visible && item->Column == column && row-- == 0) return item->Id;
    }
    return Id::Empty;
}

Size TfMenuComponent::GetMenuSize(Styles style) const {
    const int width = style == Styles::Classic   ? 71
                      : style == Styles::Icon    ? 40
                      : style == Styles::Sub     ? 78
                      : style == Styles::Command ? 43
                                                 : 0;
    // The width follows the style asked for, the height the style of this menu. The other styles
    // borrow the Classic height through the virtual call, so an override of that one height
    // reaches them too.
    if (Style == Styles::Icon) return {width, 29};
    return {width, style == Styles::Classic ? 26 : GetMenuSize(Styles::Classic).Height};
}

Size TfMenuComponent::GetMenuMargin() const {
    // Negative margins let neighbouring tiles overlap, here by 2 pixels sideways.
    if (Style != Styles::Icon) return {-2, 0};
    return {2, GetItemCellNum().columns > 1 ? 4 : -1};
}

namespace {

int Scaled(float scale, int size) noexcept {
    return ToInt(scale * static_cast<float>(size));
}

}  // namespace

Rect TfMenuComponent::GetMenuRect(int openFrame) const {
    const Cells cells = GetItemCellNum();
    const tarvex::Size size = GetMenuSize(Style), margin = GetMenuMargin();
    const int left = ToInt(Position().X), right = ToInt(Position().X + Size().Width);
    const int top = ToInt(Position().Y), bottom = ToInt(Position().Y + Size().Height);
    const bool icon = Style == Styles::Icon;
    // The last tile is added apart from the steps between tiles because it carries the border and,
    // for icons, the scale. Three Classic rows in one column give 71 + 1 = 72 wide and 2 * 26 + 26
    // + 3 = 81 high.
    const int width = (cells.columns - 1) * (margin.Width + size.Width) +
                      (icon ? Scaled(Scale.X, size.Width) : size.Width + 1);
    const int height = (cells.rows - 1) * (margin.Height + size.Height) +
                       (icon ? Scaled(Scale.Y, size.Height) + 1 : size.Height + 3);
    const int x = icon ? right - width : 0;
    const int y = icon || Style == Styles::Command ? bottom - height : 0;

    // The box is held inside the component before the slide is added, so the slide may still start
    // outside it.
    Rect rect(TfUtil::Clamp(x + Offset.X, left, right - width),
              TfUtil::Clamp(y + Offset.Y, top, bottom - height), width, height);
    // Slides in from the right
    if (icon) rect.X += Graph::Easing(TfGameView::GameSize().Width - rect.X, 0, OPEN_LENGTH, openFrame, 80);
    return rect;
}

Rect TfMenuComponent::GetSubRect() const {
    const Ref<MenuItem> expanded = ExpandedItem();
    if (!expanded) return Rect::Null;
    const auto open = std::ranges::find(menuItems_, expanded);
    // The place in the whole list, whatever the column. For the third entry of a Classic menu it
    // is 2, which puts the second box 1 + 2 * 26 = 53 pixels below the top of the first, before
    // clamping.
    const int row = open == menuItems_.end() ? 0 : static_cast<int>(open - menuItems_.begin());
    const int count = static_cast<int>(expanded->Childs.size());
    const Rect main = GetMenuRect();
    const tarvex::Size size = GetMenuSize(Styles::Sub);
    const int step = GetMenuMargin().Height + size.Height;
    const bool icon = Style == Styles::Icon;
    const int width = icon ? Scaled(Scale.X, size.Width) : size.Width + 2;
    const int height = (count - 1) * step + (icon ? Scaled(Scale.Y, size.Height) + 1 : size.Height + 3);
    // Icon menus open to the left with a gap of 6; the others open to the right and overlap the
    // first box by 1 pixel, so that the borders meet.
    const int x = icon ? main.Left() - 6 - width : main.Right() - 1;
    const int y = (icon ? main.Y : main.Y + 1) + row * step;
    return {TfUtil::Clamp(x, ToInt(Position().X), ToInt(Position().X + Size().Width) - width),
            TfUtil::Clamp(y, ToInt(Position().Y), ToInt(Position().Y + Size().Height) - height), width,
            height};
}

}  // namespace tarvex::framework

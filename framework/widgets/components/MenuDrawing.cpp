/*
 * Draws the menu and its open second menu, and records on the way what input and the finger need:
 * whether an entry is visible, where it is and which area takes touches. OnDraw hides the entries
 * first, then draws the second menu, the main menu over it and at last the finger, which reads the
 * rectangle recorded just before. An entry passes from DrawMenus, which places and clips it,
 * through DrawTile, which scales it, to DrawMenuItem, which draws the sheet and calls
 * OnDrawMenuItem.
 */
#include "base/app/forms/FormManagerBase.h"
#include "base/graphics/Graphics.h"
#include "base/types/Dir.h"
#include "base/types/Graph.h"
#include "framework/core/R.h"
#include "framework/widgets/components/TfMenuComponent.h"
#include "framework/world/surfaces/TfGameView.h"

#include <algorithm>
#include <array>
#include <utility>

namespace tarvex::framework {

// What DrawTile hands on for one entry. It refers to the entry without owning it, so it mustn't be
// kept beyond the call. In a scaled menu both rectangles count from the tile's own corner.
struct TfMenuComponent::Tile {
    Rect rect;
    const MenuItem& menu;
    RectF textRect;
    Styles style;
    MenuStates state;
};

void TfMenuComponent::OnDraw(Graphics& g, float /*x*/, float /*y*/, float /*width*/, float /*height*/) {
    for (const auto& item : menuItems_) {
        item->Visible = false;
        for (const auto& child : item->Childs)
            child->Visible = false;
    }
    {
        g.PushOrigin(0, 0, false);
        const bool dark = !Focused;
        if (dark) g.PushRenderMode(Graphics::OP_REPL, 128, 0);
        const Finally pop([&] {
            if (dark) g.PopRenderMode();
            g.PopOrigin();
        });
        // Turns a frame counter into an opening ratio from 0 to 100. The counters go on growing
        // after OPEN_LENGTH.
        const auto ratio = [](int frame) { return Graph::Easing(0, 100, OPEN_LENGTH, frame); };
        if (const Ref<MenuItem> expanded = ExpandedItem())
            DrawMenus(g, GetSubRect(), expanded->Childs, Styles::Sub, ratio(openSubFrame_));
        DrawMenus(g, GetMenuRect(), menuItems_, Style, ratio(openMainFrame_));
    }
    DrawFinger(g);
}

/// At the selected tile, for those who use keys.
void TfMenuComponent::DrawFinger(Graphics& g) const {
    const Ref<MenuItem> selected = SelectedItem();
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    if (!hasKeyPad_ || !Focused || !selected || !Form || !forms || forms->GetTopForm() != Form) return;
    const Rect& tile = selected->DisplayRect;
    const auto y = static_cast<float>(tile.Y + tile.Height / 2);
    // The finger goes to the right edge, pointing left, when more than 20 are free there. In a
    // game 240 wide, a tile ending at 200 gets it at 197, while one ending at 225 gets it on its
    // left side, pointing right. Icon menus have it inside the left edge.
    const bool onRight = Style != Styles::Icon && tile.Right() < TfGameView::GameSize().Width - 20;
    const int x = onRight ? tile.Right() - 3 : Style == Styles::Icon ? tile.Left() + 3 : tile.Left() - 3;
    R::Framework::Component::DrawFinger(g, static_cast<float>(x), y, onRight ? Dir::LEFT : Dir::RIGHT);
}

// The order decides: the selected entry is Active, and with nothing expanded the others are
// Normal. Beside an open second menu the main entries go Dark, except the one that holds the
// selected child. That one is Active, or Normal for icons opened by touch.
TfMenuComponent::MenuStates TfMenuComponent::GetState(const MenuItem& item, Styles style) const {
    if (item.Id.Value == select_) return MenuStates::Active;
    if (!IsExpand()) return MenuStates::Normal;
    const bool holdsSelected =
        std::ranges::any_of(item.Childs, [this](const auto& child) { return child->Id.Value == select_; });
    if (holdsSelected)
        return style == Styles::Icon && expandOfTouch_ ? MenuStates::Normal : MenuStates::Active;
    return style == Styles::Sub ? MenuStates::Normal : MenuStates::Dark;
}

void TfMenuComponent::DrawMenus(Graphics& g, const Rect& rect, const MenuItems& menus, Styles style,
                                int openRatio) {
    const tarvex::Size size = GetMenuSize(style), margin = GetMenuMargin();
    const int openWidth = Graph::Easing(0, rect.Width, 100, openRatio);
    const int openHeight = Graph::Easing(0, rect.Height, 100, openRatio);
    // Style belongs to the component and style to the menu being drawn. The second menu of an icon
    // menu therefore has neither frame nor clip, but its tiles aren't icon tiles.
    const bool iconMenu = Style == Styles::Icon, iconTiles = style == Styles::Icon;
    if (!iconMenu) {
        g.DrawRect2(Rect(rect.X, rect.Y, openWidth, openHeight), BorderShadowColor);
        g.FillRect(Rect(rect.X, rect.Y, openWidth - 1, openHeight - 1), BorderColor);
        g.FillRect(Rect(rect.X, rect.Y, openWidth - 1, 1), BorderUpperColor);
    }

    const int columns = GetItemCellNum(menus).columns;
    std::array<int, kColumns> rows{};
    const SizeF scaled(Scale.X * static_cast<float>(size.Width), Scale.Y * static_cast<float>(size.Height));
    const float pad = iconMenu ? 2 : 0;
    // By index: OnDrawMenuItem may change the entries.
    for (std::size_t i = 0; i < menus.size(); i++) {
        // The copied Ref keeps the entry alive for the rest of this round, even if the list loses
        // it.
        const Ref<MenuItem> item = menus[i];
        // Columns count from the right except in Classic: of three columns, column 0 is drawn in
        // place 2.
        const int column = Style == Styles::Classic ? item->Column : columns - 1 - item->Column;
        const int left = rect.X + column * (margin.Width + size.Width);
        // Each column fills from the top in list order, so entries with the columns 0, 1, 0 get
        // the rows 0, 0, 1.
        const int top = rect.Y + 1 + port::At(rows, item->Column)++ * (margin.Height + size.Height);
        const MenuStates state = GetState(*item, style);

        // Uncovered from the top left while the box opens
        const bool clips = !iconMenu;
        // At ratio 0 the clip ends at (left + 1, top), the corner of the tile, so nothing of the
        // tile shows yet.
        if (clips) {
            g.PushClip(Rect(left - 19, top - 20, Graph::Easing(0, openWidth - 2, 100, openRatio) + 20,
                            Graph::Easing(0, size.Height, 100, openRatio) + 20));
        }
        if (iconTiles) g.PushFont(6);
        const Finally pop([&] {
            if (iconTiles) g.PopFont();
            if (clips) g.PopClip();
        });
        const Rect cell(left + 1, top, size.Width, size.Height);
        DrawTile(g, *item, cell, style, state);

        item->Visible = true;
        // The finger uses this rectangle, so it has the scaled size, less the 2 that DrawTile
        // takes from the width.
        item->DisplayRect = {cell.X, cell.Y, ToInt(scaled.Width) - 2, ToInt(scaled.Height)};
        item->DisplayStyle = style;
        // The touch area is larger than the tile: a 40 by 20 icon at (10, 10) takes touches from
        // (8, 8) over 54 by 24. The entry's Id goes along, and OnTouchEvent finds the entry by it.
        const RectF at = cell,
                    area(at.X - pad, at.Y - pad, scaled.Width + 2 * pad + 10, scaled.Height + 2 * pad);
        TfGameView::AddTouch(&g, style == Styles::Sub ? TfGameView::TID_SUBMENU : TfGameView::TID_MAINMENU,
                             area, item->Id);
    }
}

void TfMenuComponent::DrawTile(Graphics& g, const MenuItem& item, const Rect& cell, Styles style,
                               MenuStates state) {
    Rect tile = cell;
    const bool scales = Scale.X != 1 || Scale.Y != 1;
    if (scales) {
        g.PushMatrix(Matrix::Scale(Scale.X, Scale.Y));
        // The old corner becomes the local origin and the tile moves to (0, 0), so the steps below
        // are the same with and without a scale.
        g.BeginLocalCoordination(Point(std::exchange(tile.X, 0), std::exchange(tile.Y, 0)));
    }
    const Finally pop([&] {
        if (!scales) return;
        g.EndLocalCoordination();
        g.PopMatrix();
    });
    const RectF r = tile;
    // How far the label stays away from the left and the right
    const float before = style == Styles::Classic ? 24 : style == Styles::Sub ? 8 : 5;
    const float after = style == Styles::Classic ? 3 : before;
    // Taken from the full width, before the tile loses 2. A Sub tile 60 wide leaves 44 for the
    // label, a Classic one 33, as it keeps 24 free on the left.
    const RectF textRect = style == Styles::Icon
                               ? RectF(r.X + 1, r.Bottom() - 10, r.Width - 4, 6)
                               : RectF(r.X + before - 1, r.Center().Y - 6, r.Width - before - after, 12);
    g.SetColor(Graphics::BLACK);
    tile.Width -= 2;
    DrawMenuItem(g, {tile, item, textRect, style, state});
}

void TfMenuComponent::DrawMenuItem(Graphics& g, const Tile& tile) {
    const Ref<Seb>& sheet = R::Framework::Component::Get(R::Framework::Component::MENU);
    // Icon menus use the frames 2 and 3, the others 0 and 1; the odd one is for Active. Dark looks
    // like Normal here, and its state is passed on to OnDrawMenuItem.
    const int frame = (Style == Styles::Icon ? 2 : 0) + (tile.state == MenuStates::Active ? 1 : 0);
    sheet->DrawHorizontalRectLayer(g, tile.rect, frame, 0);
    Font::PushLocalizeSetting(false);
    const Finally pop([] { Font::PopLocalizeSetting(); });
    const PointF corner = Point(tile.rect.X, tile.rect.Y);
    OnDrawMenuItem(g, corner.X, corner.Y, tile.rect.Width, tile.rect.Height, tile.menu, tile.textRect,
                   tile.style, tile.state);
}

}  // namespace tarvex::framework

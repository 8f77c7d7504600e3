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

struct TfMenuComponent::Tile {
    float x, y;
    int width, height;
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
        const auto ratio = [](int frame) { return Graph::Easing(0, 100, OPEN_LENGTH, frame); };
        if (expand_) DrawMenus(g, GetSubRect(), expand_->Childs, Styles::Sub, ratio(openSubFrame_));
        DrawMenus(g, GetMenuRect(), menuItems_, Style, ratio(openMainFrame_));
    }
    DrawFinger(g);
}

/// At the selected tile, for those who use keys.
void TfMenuComponent::DrawFinger(Graphics& g) const {
    const MenuItem* selected = SelectedItem();
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    if (!hasKeyPad_ || !Focused || !selected || !Form || !forms || forms->GetTopForm() != Form) return;
    const Rect& tile = selected->DisplayRect;
    const auto y = static_cast<float>(tile.Y + tile.Height / 2);
    const bool onRight = Style != Styles::Icon && tile.Right() < TfGameView::GameSize().Width - 20;
    const int x = onRight ? tile.Right() - 3 : Style == Styles::Icon ? tile.Left() + 3 : tile.Left() - 3;
    R::Framework::Component::DrawFinger(g, static_cast<float>(x), y, onRight ? Dir::LEFT : Dir::RIGHT);
}

TfMenuComponent::MenuStates TfMenuComponent::GetState(const MenuItem& item, Styles style) const {
    if (item.Id.Value == select_) return MenuStates::Active;
    if (!expand_) return MenuStates::Normal;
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
    const bool iconMenu = Style == Styles::Icon, iconTiles = style == Styles::Icon;
    if (!iconMenu) {
        const auto x = static_cast<float>(rect.X), y = static_cast<float>(rect.Y);
        const auto width = static_cast<float>(openWidth), height = static_cast<float>(openHeight);
        g.DrawRect2(x, y, width, height, BorderShadowColor);
        g.FillRect(x, y, width - 1, height - 1, BorderColor);
        g.FillRect(x, y, width - 1, 1, BorderUpperColor);
    }

    const int columns = GetItemCellNum(menus).columns;
    std::array<int, kColumns> rows{};
    for (const auto& item : menus) {
        const int column = Style == Styles::Classic ? item->Column : columns - 1 - item->Column;
        const int left = rect.X + column * (margin.Width + size.Width);
        const int top = rect.Y + 1 + port::At(rows, item->Column)++ * (margin.Height + size.Height);
        const MenuStates state = GetState(*item, style);

        // Uncovered from the top left while the box opens
        const bool clips = !iconMenu;
        if (clips) {
            g.PushClip(static_cast<float>(left - 19), static_cast<float>(top - 20),
                       static_cast<float>(Graph::Easing(0, openWidth - 2, 100, openRatio) + 20),
                       static_cast<float>(Graph::Easing(0, size.Height, 100, openRatio) + 20));
        }
        if (iconTiles) g.PushFont(6);
        const Finally pop([&] {
            if (iconTiles) g.PopFont();
            if (clips) g.PopClip();
        });
        DrawTile(g, *item, left, top, size, style, state);

        item->Visible = true;
        item->DisplayRect = {left + 1, top, ToInt(Scale.X * static_cast<float>(size.Width)) - 2,
                             ToInt(Scale.Y * static_cast<float>(size.Height))};
        item->DisplayStyle = style;
        const float pad = iconMenu ? 2 : 0;
        TfGameView::AddTouch(&g, style == Styles::Sub ? TfGameView::TID_SUBMENU : TfGameView::TID_MAINMENU,
                             static_cast<float>(left + 1) - pad, static_cast<float>(top) - pad,
                             Scale.X * static_cast<float>(size.Width) + 2 * pad + 10,
                             Scale.Y * static_cast<float>(size.Height) + 2 * pad, item->Id);
    }
}

void TfMenuComponent::DrawTile(Graphics& g, const MenuItem& item, int left, int top, const tarvex::Size& size,
                               Styles style, MenuStates state) {
    auto x = static_cast<float>(left + 1), y = static_cast<float>(top);
    const bool scales = Scale.X != 1 || Scale.Y != 1;
    if (scales) {
        g.PushMatrix(Matrix::Scale(Scale.X, Scale.Y));
        g.BeginLocalCoordination(std::exchange(x, 0), std::exchange(y, 0));
    }
    const Finally pop([&] {
        if (!scales) return;
        g.EndLocalCoordination();
        g.PopMatrix();
    });
    const auto width = static_cast<float>(size.Width), height = static_cast<float>(size.Height);
    // How far the label stays away from the left and the right
    const float before = style == Styles::Classic ? 24 : style == Styles::Sub ? 8 : 5;
    const float after = style == Styles::Classic ? 3 : before;
    const RectF textRect = style == Styles::Icon
                               ? RectF(x + 1, y + height - 10, width - 4, 6)
                               : RectF(x + before - 1, y + height * 0.5f - 6, width - before - after, 12);
    g.SetColor(Graphics::BLACK);
    DrawMenuItem(g, {x, y, size.Width - 2, size.Height, item, textRect, style, state});
}

void TfMenuComponent::DrawMenuItem(Graphics& g, const Tile& tile) {
    const Ref<Seb>& sheet = R::Framework::Component::Get(R::Framework::Component::MENU);
    const int frame = (Style == Styles::Icon ? 2 : 0) + (tile.state == MenuStates::Active ? 1 : 0);
    sheet->DrawHorizontalRectLayer(g, tile.x, tile.y, static_cast<float>(tile.width),
                                   static_cast<float>(tile.height), frame, 0);
    Font::PushLocalizeSetting(false);
    const Finally pop([] { Font::PopLocalizeSetting(); });
    OnDrawMenuItem(g, tile.x, tile.y, tile.width, tile.height, tile.menu, tile.textRect, tile.style,
                   tile.state);
}

}  // namespace tarvex::framework

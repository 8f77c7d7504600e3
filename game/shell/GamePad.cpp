#include "game/shell/GamePad.h"

#include "base/graphics/Graphics.h"
#include "framework/world/surfaces/TfGameView.h"
#include "game/resid/Res.h"
#include "resid/game.h"

namespace game {

void GamePad::ChooseDefaultStyle() {
    const Size view = TfGameView::GameSize();
    DefaultStyle = view.Width > view.Height && view.Width >= 300 ? Styles::Overlap : Styles::Plain;
}

void GamePad::Draw(Graphics& g, const Rect& rect) {
    TfGamePad::Draw(g, rect);
    const Ref<Seb>& mark = Res::GetSeb(Res::RESGAME_SEB::NEWMARK00);
    if (!menuNew_ || !mark || RightSoftRect.IsEmpty() || !TfSoftLabel::MENU.IsShow()) return;
    mark->DrawAnchor(g, RightSoftRect.X - g.GetOriginFX() - 3, RightSoftRect.Y - g.GetOriginFY() - 3,
                     newFrame_++ / 2 % mark->GetMaxFrame(), Graphics::kDefaultAnchor);
}

}  // namespace game

/*
 * Draws the framework's soft keys, then an animated mark at the corner of the right one while the
 * menu caption shows and UpdateMenuNew last found something new.
 */
#include "game/shell/GamePad.h"

#include "base/graphics/Graphics.h"
#include "game/resid/Res.h"
#include "resid/game.h"

namespace game {

void GamePad::Draw(Graphics& g, const Rect& rect) {
    TfGamePad::Draw(g, rect);
    const Ref<Seb>& mark = Res::GetSeb(Res::RESGAME_SEB::NEWMARK00);
    if (!menuNew_ || !mark || RightSoftRect.IsEmpty() || !TfSoftLabel::MENU.IsShow()) return;
    // Each frame of the mark lasts two draws.
    mark->DrawAnchor(g, RightSoftRect.X - g.GetOriginFX() - 3, RightSoftRect.Y - g.GetOriginFY() - 3,
                     newFrame_++ / 2 % mark->GetMaxFrame(), Graphics::kDefaultAnchor);
}

}  // namespace game

/*
 * Dims the screen and draws a centred window of 200 by 110 that asks the player to restart the
 * game, with both soft labels left empty.
 */
#include "base/app/dialogs/GameoverForm.h"

#include "base/graphics/Graphics.h"
#include "base/resources/Tarvexlib.h"
#include "base/text/Language.h"

namespace tarvex {

bool GameoverForm::Init() {
    LibraryFormBase::Init();
    SetSoftLabel(u"", u"");
    return true;
}

void GameoverForm::Draw(Graphics& g) {
    LibraryFormBase::Draw(g);
    g.PushOrigin(0, 0, false);
    const Finally pop([&] { g.PopOrigin(); });
    FillScreen(g, 192);
    const Size screen = ScreenSize();
    const int x = screen.Width / 2 - 100, y = screen.Height / 2 - 55;
    Tarvexlib::DrawWindow(g, static_cast<float>(x), static_cast<float>(y), 200, 110);
    DrawTitle(g, Language::TranslateText(u"メッセージ"), screen.Width / 2, y);
    // The caption fills the window below the title: 21 + 89 = 110.
    DrawCaption(g, Language::TranslateText(u"ゲームを再起動して下さい。"), x, y + 21, 200, 89, false);
}

}  // namespace tarvex

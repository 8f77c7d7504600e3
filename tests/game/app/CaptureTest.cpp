/*
 * Hands the game pad a click on its capture button, then waits for the capture to begin and to
 * end. Adverts must be off during it and on again afterwards.
 */
#include "base/port/Config.h"
#include "framework/world/surfaces/TfGamePad.h"
#include "tests/support/game/GameFixture.h"

namespace game {
namespace {

TEST(CaptureTest, ThePadTakesPicturesWithoutAdvertsAndBringsThemBack) {
    support::Game game({.width = 240, .height = 400});
    const Temporarily adverts(Config::ADMOB_ENABLE, true);
    TouchEvent click;
    click.type = TouchEvent::TYPE_CLICK;
    click.component = Make<TouchComponent>();
    click.component->id = TfGamePad::ID_CAPTCHA;
    TfGamePad::GetInstance()->OnTouchEvent(click);

    const FormManager& forms = FormManager::GetInstance();
    ASSERT_TRUE(game.Until([&] { return forms.IsCapturing(); }));
    ASSERT_TRUE(game.Until([&] {
        // Asked at each look, since a check after the end would miss adverts shown in between.
        EXPECT_FALSE(forms.IsCapturing() && Config::ADMOB_ENABLE);
        return !forms.IsCapturing();
    }));
    game.Frames();
    EXPECT_TRUE(Config::ADMOB_ENABLE);
}

}  // namespace
}  // namespace game

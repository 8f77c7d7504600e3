/*
 * Draws a title caption and a language button over a title screen, and acts when the player
 * changes the language. The button belongs to ServiceHub: drawing hands it a place and a callback,
 * and touches are passed on to it. Once a language is chosen, the callback leads back here, and
 * the engine either boots the game again or announces the end and shuts the app down.
 */
#include "framework/engine/TfTitleFormEngine.h"

#include "base/app/IApplication.h"
#include "base/app/dialogs/Dialog.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/input/SurfaceBase.h"
#include "base/port/Config.h"
#include "base/text/Language.h"
#include "framework/core/FormManager.h"
#include "framework/core/GameScreen.h"
#include "framework/core/ServiceHub.h"
#include "framework/core/TfFormBase.h"
#include "framework/engine/TarvexEngine.h"

#include <algorithm>

namespace tarvex::framework {

void TfTitleFormEngine::DrawSubtitlesIfNeeded(Graphics& g, float x, float y) const {
    if (Language::Japanese() || Language::GetLanguageCode().StartsWith(u"en")) return;
    g.PushFont(9);
    const Finally pop([&] { g.PopFont(); });
    // The box is never narrower than 80. With that width it runs from x - 41 to x + 41, one unit
    // more than the text on each side.
    const int width = std::max(g.StringWidth(Config::APPLI_TITLE), 80);
    g.FillRect(x - static_cast<float>(width / 2) - 1, y - 0.5f, static_cast<float>(width + 2), 10,
               Color(0, 0, 0, 96));
    g.SetColor(255, 255, 255);
    g.DrawString(Config::APPLI_TITLE, x, y, Graphics::ANCHOR_CENTER);
}

Point TfTitleFormEngine::GetLanguageButtonPlace(int viewWidth, int viewHeight, int anchor) {
    constexpr int kMargin = 20;
    // The middle flag wins over the end flag, and with neither the place is at the near edge. A
    // width of 480 gives 240 for the centre, 460 for the right and 20 otherwise.
    const auto place = [anchor](int middle, int end, int size) {
        return (anchor & middle) != 0 ? size / 2 : (anchor & end) != 0 ? size - kMargin : kMargin;
    };
    return {place(Graphics::ANCHOR_CENTER, Graphics::ANCHOR_RIGHT, viewWidth),
            place(Graphics::ANCHOR_MIDDLE, Graphics::ANCHOR_BOTTOM, viewHeight)};
}

void TfTitleFormEngine::DrawLanguageButtonIfNeeded(Graphics& g, float offsetX, float offsetY, int anchor) {
    const SurfaceBase* view = GameScreen::GetInstance().GetView();
    if (!Language::IsLanguageSwitch() || !view) return;
    const Point place = GetLanguageButtonPlace(view->GetGameWidth(), view->GetGameHeight(), anchor);
    // The place was worked out from the size of the view, so the origin is set to 0, 0 for the
    // drawing and taken back by the guard.
    g.PushOrigin(0, 0, false);
    const Finally pop([&] { g.PopOrigin(); });
    // The choice may outlive the title screen.
    ServiceHub::GetInstance().DrawLanguageButton(
        g, offsetX + static_cast<float>(place.X), offsetY + static_cast<float>(place.Y),
        [engine = weak_from_this()] {
            // Only a weak reference is captured. If the engine is gone by then, the choice does
            // nothing here.
            if (const Ref<FormEngine> title = Lock(engine))
                static_cast<TfTitleFormEngine&>(*title).OnLanguageChanged();
        });
}

bool TfTitleFormEngine::OnTouchEvent(TouchEvent& e) {
    // The answer is turned round: false means that the button took the touch.
    return !ServiceHub::GetInstance().TouchLanguageButton(e);
}

/// Everything on the screen was made for the language before.
void TfTitleFormEngine::OnLanguageChanged() {
    // A reboot replaces the whole way out below: no message, and the forms are not removed here.
    if (AllowReboot) {
        TarvexEngine::GetInstance().Reboot();
        return;
    }
    Dialog::Ask(Dialog::DIALOG_INFO, u"ﾒｯｾｰｼﾞ", u"ゲームを終了します");
    FormManager::GetInstance().RemoveAllForms();
    TfFormBase::app_().Terminate();
}

void TfTitleFormEngine::PostFinish() {
    // Without a keyboard the default key mode stays as it is.
    if (Canvas::GetInstance().HasKeyboard())
        GameScreen::GetInstance().SetDefaultKeyMode(GameScreen::KeyModes::Keyboard);
}

}  // namespace tarvex::framework

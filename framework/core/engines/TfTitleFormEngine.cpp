/*
 * Gives a title screen a translated-title caption and a language button, and carries out a change
 * of language. The button is drawn and touched through the service hub, which gets a callback that
 * leads back to OnLanguageChanged. From there the engine either reboots or, where that isn't
 * allowed, tells the player, removes the forms and terminates the application.
 */
#include "framework/core/engines/TfTitleFormEngine.h"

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
#include "framework/core/TarvexEngine.h"
#include "framework/core/TfFormBase.h"

#include <algorithm>

namespace tarvex::framework {

void TfTitleFormEngine::DrawSubtitlesIfNeeded(Graphics& g, float x, float y) const {
    // Japanese and every language code that begins with "en" go without the caption.
    if (Language::Japanese() || Language::GetLanguageCode().StartsWith(u"en")) return;
    g.PushFont(9);
    const Finally pop([&] { g.PopFont(); });
    // The box is at least 80 wide, with one more unit on either side: a title of 60 gives a width
    // of 80 and a box from x - 41 to x + 41.
    const int width = std::max(g.StringWidth(Config::APPLI_TITLE), 80);
    g.FillRect(x - static_cast<float>(width / 2) - 1, y - 0.5f, static_cast<float>(width + 2), 10,
               Color(0, 0, 0, 96));
    g.SetColor(255, 255, 255);
    g.DrawString(Config::APPLI_TITLE, x, y, Graphics::ANCHOR_CENTER);
}

void TfTitleFormEngine::DrawLanguageButtonIfNeeded(Graphics& g, float offsetX, float offsetY, int anchor) {
    constexpr int kMargin = 20;
    const SurfaceBase* view = GameScreen::GetInstance().GetView();
    if (!Language::IsLanguageSwitch() || !view) return;
    const auto place = [anchor](int middle, int end, int size) {
        // The middle flag is tested before the end flag, and with neither the margin at the start
        // is used. A width of 240 gives 120, 220 or 20.
        return static_cast<float>((anchor & middle) != 0 ? size / 2
                                  : (anchor & end) != 0  ? size - kMargin
                                                         : kMargin);
    };
    const float x = place(Graphics::ANCHOR_CENTER, Graphics::ANCHOR_RIGHT, view->GetGameWidth());
    const float y = place(Graphics::ANCHOR_MIDDLE, Graphics::ANCHOR_BOTTOM, view->GetGameHeight());
    g.PushOrigin(0, 0, false);
    const Finally pop([&] { g.PopOrigin(); });
    // The choice may outlive the title screen.
    ServiceHub::GetInstance().DrawLanguageButton(g, offsetX + x, offsetY + y, [engine = weak_from_this()] {
        // Once the engine is gone, a choice does nothing here. The cast holds because the pointer
        // was taken from this very object.
        if (const Ref<FormEngine> title = Lock(engine))
            static_cast<TfTitleFormEngine&>(*title).OnLanguageChanged();
    });
}

bool TfTitleFormEngine::OnTouchEvent(TouchEvent& e) {
    // The answer is inverted: false means that the language button took the touch.
    return !ServiceHub::GetInstance().TouchLanguageButton(e);
}

/// Everything on the screen was made for the language before.
void TfTitleFormEngine::OnLanguageChanged() {
    if (AllowReboot) {
        TarvexEngine::GetInstance().Reboot();
        return;
    }
    Dialog::Ask(Dialog::DIALOG_INFO, u"ﾒｯｾｰｼﾞ", u"ゲームを終了します");
    FormManager::GetInstance().RemoveAllForms();
    TfFormBase::app_().Terminate();
}

void TfTitleFormEngine::PostFinish() {
    // Without a keyboard the default key mode stays as it was.
    if (Canvas::GetInstance().HasKeyboard())
        GameScreen::GetInstance().SetDefaultKeyMode(GameScreen::KeyModes::Keyboard);
}

}  // namespace tarvex::framework

/*
 * Fades a logo in and out over a plain ground, under frame settings that the constructor puts in
 * place and Draw takes back after three seconds.
 */
#include "base/app/SplashScreen.h"

#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/resources/Image.h"
#include "base/resources/Seb.h"
#include "base/resources/Tarvexlib.h"
#include "base/types/Graph.h"
#include "host/Clock.h"
#include "host/Display.h"

#include <utility>

namespace tarvex {

SplashScreen::SplashScreen()
    : bkVSyncCount_(host::display::VSyncCount()), bkTargetFrameRate_(host::display::TargetFrameRate()) {
    // The initialiser list has read the old settings by now; Draw needs them to bring them back.
    host::display::SetVSyncCount(0);
    host::display::SetTargetFrameRate(60);
}

void SplashScreen::Draw() {
    const std::int64_t now = host::clock::MonotonicMs();
    if (beginTime_ < 0) beginTime_ = now;
    const auto time = static_cast<int>(now - beginTime_);
    DrawLogo(time < 2000 ? Graph::Easing(0, 255, 500, time - 300) : Graph::Easing(255, 0, 500, time - 2000));
    // Before 3000 ms the exchange is not reached. The first draw after that sets the flag and goes
    // on to restore the settings; later draws return here, so they are not restored twice.
    if (time < 3000 || std::exchange(isDisposed_, true)) return;
    host::display::SetVSyncCount(bkVSyncCount_);
    host::display::SetTargetFrameRate(bkTargetFrameRate_);
}

void SplashScreen::DrawLogo(int alpha) const {
    Canvas& canvas = Canvas::GetInstance();
    Graphics* g = canvas.BeginPaint();
    if (!g) return;
    const Finally end([&] { canvas.EndPaint(); });
    const int width = canvas.GetWidth(), height = canvas.GetHeight();
    g->FillRect(0, 0, static_cast<float>(width), static_cast<float>(height),
                Graphics::GetColorOfRGB(41, 49, 57));

    const Ref<Seb> splash = Tarvexlib::GetSeb(Tarvexlib::SPLASH);
    if (!splash) return;
    const Sprite logo = splash->GetSprite(0, 0);
    const Ref<Image> image = splash->GetImage(logo.TexId);
    if (!image || logo.W <= 0) return;
    // Multiplying before dividing keeps the proportions in whole numbers: a logo of 200 by 100 on
    // a canvas 480 wide becomes 240 by 120, with its left edge at 120.
    const int logoWidth = width / 2, logoHeight = logo.H * logoWidth / logo.W;
    g->PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
    g->DrawScaledImage(image, static_cast<float>(width / 2 - width / 4),
                       static_cast<float>(height / 2 - logoHeight / 2), static_cast<float>(logoWidth),
                       static_cast<float>(logoHeight), logo.U, logo.V, logo.W, logo.H);
    g->PopRenderMode();
}

}  // namespace tarvex

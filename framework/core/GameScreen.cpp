/*
 * Keeps a pointer to the registered screen and falls back on a plain GameScreen, so GetInstance
 * gives a usable object before registration and after SetInstance(nullptr).
 */
#include "framework/core/GameScreen.h"

#include "base/input/Canvas.h"
#include "base/input/SurfaceManagerBase.h"

namespace tarvex::framework {
namespace {

GameScreen* instance = nullptr;

}  // namespace

GameScreen& GameScreen::GetInstance() noexcept {
    static GameScreen none;
    return instance ? *instance : none;
}

void GameScreen::SetInstance(GameScreen* screen) noexcept {
    instance = screen;
}

// The first surface that is a game view counts; without a surface manager or such a surface the
// result is null.
SurfaceBase* GameScreen::GetView() const {
    SurfaceManagerBase* surfaces = Canvas::GetInstance().GetSurfaceManager();
    if (!surfaces) return nullptr;
    for (const Ref<SurfaceBase>& surface : surfaces->GetSurfaceList().List()) {
        if (surface->IsGameView()) return surface.Get();
    }
    return nullptr;
}

}  // namespace tarvex::framework

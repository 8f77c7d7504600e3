/*
 * Keeps an unowned pointer to each registered service. While it is null, GetInstance returns a
 * static base object with idle defaults, so callers need no null check.
 */
#include "base/app/OnlineServices.h"

namespace tarvex {
namespace {

OnlineServices* online = nullptr;
GameServices* game = nullptr;

}  // namespace

OnlineServices& OnlineServices::GetInstance() {
    static OnlineServices idle;
    return online ? *online : idle;
}

void OnlineServices::SetInstance(OnlineServices* services) noexcept {
    online = services;
}

GameServices& GameServices::GetInstance() {
    static GameServices idle;
    return game ? *game : idle;
}

void GameServices::SetInstance(GameServices* services) noexcept {
    game = services;
}

}  // namespace tarvex

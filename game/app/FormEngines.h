// What the framework's engines ask of the game.
#pragma once

#include "framework/engine/TfGameFormEngine.h"
#include "framework/engine/TfSpFormEngine.h"
#include "framework/engine/TfTalkFormEngine.h"
#include "game/Prelude.h"

namespace game {

class GameFormEngine : public TfGameFormEngine {
  public:
    /// Gifts wait while the player builds or is being taught.
    bool IsEventExecutable() const override;
};

class TalkFormEngine : public TfTalkFormEngine {
  protected:
    void DrawChara(Graphics& g, float x, float y, const TfDataPack& chara) override;
};

class SpFormEngine : public TfSpFormEngine {
  protected:
    /// The names of the stores in both slots.
    Text GetName() override;
    Text GetInfomation() override;
    /// The game ends, to start anew with them.
    void OnReceived() override;
};

}  // namespace game

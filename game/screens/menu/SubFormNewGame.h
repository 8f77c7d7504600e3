#pragma once

#include "game/screens/base/SubFormEx.h"

#include <vector>

namespace game {

class ClerkUniformData;
class LayoutData;

class SubFormNewGame : public SubFormEx {
  public:
    SubFormNewGame();

    virtual void OnDrawFrontClerkChara(const OnDrawData& /*d*/) {}

    Text userName_ = u"", wallType_ = u"";
    int storeSebFrame_ = 0;
    int outfitNum_ = 0, maxOutfitNum_ = 0, storeLayoutNum_ = 0, maxStoreLayoutNum_ = 0;
};

/// The name, the look and the uniform of the stores of a game that has just been set up. It stays under the
/// screens that follow, until the game begins.
class SubFormNewGameSub : public SubFormNewGame {
  public:
    bool Init() override;
    bool OnClick(Key::ID keyId) override;
    bool OnTouch(Key::ID keyId) override;
    void OnFinish() override;
    void OnDrawFrontClerkChara(const OnDrawData& d) override;

  private:
    void TurnWall(int step);
    void TurnUniform(int step);
    void AskName();
    void Decide();

    std::vector<const LayoutData*> wall_l;
    std::vector<const ClerkUniformData*> uniform_l;
    int selectWallType_ = 0, selectUniformType_ = 0;  // in these
};

}  // namespace game

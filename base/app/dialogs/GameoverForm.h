#pragma once

#include "base/app/dialogs/LibraryFormBase.h"

namespace tarvex {

/// Tells that the game has to be started again. There is no way out of it.
/// Nothing in this game uses it.
class GameoverForm : public LibraryFormBase {
  public:
    GameoverForm() : LibraryFormBase(FORMID_GAMEOVER) {}

    Text ClassName() const override { return u"GameoverForm"; }
    bool Init() override;
    void Draw(Graphics& g) override;
};

}  // namespace tarvex

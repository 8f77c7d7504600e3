#pragma once

#include "game/data/SoundDefine.h"
#include "game/player/AppData.h"
#include "game/screens/base/SubFormEx.h"
#include "game/state/Helpers.h"

namespace game {

/// The logic of a notice from the workshop: a fanfare, and a tap or the select key closes it.
template <class Layout>
class Fanfare : public Layout {
  public:
    bool Update() override {
        Layout::Update();
        Tick(this->frame_);
        if (this->frame_ == 10) AppData::GetInstance().PlayJingle(SoundDefine::Jajan);
        return true;
    }

    bool OnClick(Key::ID keyId) override {
        if (keyId == Key::USER1 || keyId == Key::SELECT) this->Pop(false);
        return Layout::OnClick(keyId);
    }
};

}  // namespace game

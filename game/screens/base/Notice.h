// The logic that screens which only tell something share.
#pragma once

#include "game/data/SoundDefine.h"
#include "game/player/AppData.h"
#include "game/screens/base/Layout.h"

namespace game {

struct NoticeRules {
    int fixedAt = 1;  // from this update on it may be closed, and shows its right soft label
    Key::ID closeKey = Key::_0;
};

/// For a screen that waits for a tap: that, or the right soft key while it has a label. Then the select key
/// presses that one.
inline bool IsTapOrSoftKey(const SubFormEx& screen, Key::ID keyId) {
    return keyId == Key::_0 || keyId == (screen.softId2_ == SoftLabel::NONE ? Key::SELECT : Key::SOFT2);
}

/// Waits to be closed by its key.
template <class Layout>
class Notice : public Layout {
  public:
    explicit Notice(const NoticeRules& rules = {}) : rules_(rules) {}

    bool Update() override {
        isFixed_ = isFixed_ || this->frame_ >= rules_.fixedAt;
        this->defaultSoftId2_ = isFixed_ ? closeLabel_ : SoftLabel::NONE;
        return Layout::Update();
    }

    bool OnTouch(Key::ID keyId) override {
        if (keyId != rules_.closeKey || !isFixed_) return false;
        AppData::PlaySe(SoundDefine::CloseSubForm);
        return true;
    }

    bool isFixed_ = false;

  protected:
    SoftLabel::SOFT closeLabel_ = this->GetLayout().right;

  private:
    NoticeRules rules_;
};

/// Closes at a tap or the select key, silently.
template <class Layout>
class BriefNotice : public Layout {
  public:
    bool OnClick(Key::ID keyId) override {
        if (this->IsTapOrSelect(keyId)) this->Pop(false);
        Layout::OnClick(keyId);
        return false;
    }
};

}  // namespace game

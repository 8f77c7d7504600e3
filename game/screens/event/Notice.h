#pragma once

#include "game/data/SoundDefine.h"
#include "game/player/AppData.h"
#include "game/screens/base/Layout.h"

#include <cstdint>

namespace game {

/// For a tap on a screen with a time line: the first skips to the event, and there the next one says true.
inline bool SkipOrClose(SubFormEx& screen, int endEventId) {
    const bool closes = screen.IsOnTimeLineFrame(endEventId);
    if (closes)
        AppData::PlaySe(SoundDefine::CloseSubForm);
    else
        screen.GotoTimeLineFrame(endEventId);
    return closes;
}

/// Updates count from 1.
struct NoticeRules {
    int jingle = -1, jingleAt = 1;
    int fixedAt = 1;  // from this update on it may be closed, and shows its right soft label
    Key::ID closeKey = Key::_0;
};

/// The logic of a screen that only tells something: it plays a jingle and waits to be closed.
template <class Layout>
class Notice : public Layout {
  public:
    explicit Notice(const NoticeRules& rules) : rules_(rules) {}

    bool Update() override {
        this->frame_ = (this->frame_ + 1) % INT32_MAX;
        if (this->frame_ == rules_.jingleAt && rules_.jingle != -1)
            AppData::GetInstance().PlayJingle(rules_.jingle);
        isFixed_ = isFixed_ || this->frame_ >= rules_.fixedAt;
        this->defaultSoftId2_ = isFixed_ ? this->GetLayout().right : SoftLabel::NONE;
        return Layout::Update();
    }

    bool OnTouch(Key::ID keyId) override {
        if (keyId != rules_.closeKey || !isFixed_) return false;
        AppData::PlaySe(SoundDefine::CloseSubForm);
        return true;
    }

    bool isFixed_ = false;

  private:
    NoticeRules rules_;
};

}  // namespace game

#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormRankUp : public SubFormEx {
  public:
    enum TimeLineEventId { END };

    SubFormRankUp();

    int level_ = 0;
    Text storeName_ = u"0";
};

/// Is made just before the rank rises. What the new rank brings comes when it closes.
class SubFormRankUpSub final : public SubFormRankUp {
  public:
    SubFormRankUpSub();

    bool Update() override;
    bool OnClick(Key::ID keyId) override;
};

}  // namespace game

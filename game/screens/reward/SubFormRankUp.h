#pragma once

#include "game/data/BaseData.h"
#include "game/screens/base/SubFormEx.h"

#include <vector>

namespace game {

class SubFormRankUp : public SubFormEx {
  public:
    enum TimeLineEventId { END };

    SubFormRankUp();

    struct Gift {
        int productImg = 0, modelImg = 0;
        bool isProduct = false, isModel = false;
        Text name = u"", sums = u"";
    };

    int level_ = 0, giftsX_ = 0;
    Text storeName_ = u"0";
    std::vector<Gift> gifts_;
};

/// Is made just before the rank rises. It shows what the new rank brings, which comes when it closes.
class SubFormRankUpSub final : public SubFormRankUp {
  public:
    SubFormRankUpSub();

    bool Update() override;
    bool OnClick(Key::ID keyId) override;

  private:
    void ListGifts(const Script& script);
};

}  // namespace game

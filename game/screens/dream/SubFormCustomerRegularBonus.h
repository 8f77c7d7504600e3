#pragma once

#include "game/screens/base/SubFormEx.h"

#include <vector>

namespace game {

class SubFormCustomerRegularBonus : public SubFormEx {
  public:
    struct Row {
        int rewardId = 0;
        Text rewardText_;
        int rewardSubFrame_ = 0;
    };

    SubFormCustomerRegularBonus();

    std::vector<Row> rows_;
    Text explain_ = u"0";
};

/// The choice of a reward for three satisfied customers. It can be left without one only when there is none.
class SubFormCustomerRegularBonusSub final : public SubFormCustomerRegularBonus {
  public:
    static constexpr int RESULT_OFFSET = 2000;

    /// -1: before any is selected.
    static Text GetExplainText(int rewardId);

    bool Init() override;
    void OnChangeSelectScrollList(int id) override;
    bool OnSelectedScrollList(int id) override;
    void OnFinish() override { result_ = RESULT_OFFSET; }
};

}  // namespace game

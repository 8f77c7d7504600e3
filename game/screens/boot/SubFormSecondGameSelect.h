#pragma once

#include "game/screens/base/SubFormEx.h"

#include <vector>

namespace game {

class SecondGameBonusData;

class SubFormSecondGameSelect : public SubFormEx {
  public:
    static constexpr int kResultList = 21;
    enum TimeLineEventId { page1, page2 };
    /// One for each time that a bonus can be picked.
    struct Offer {
        SecondGameBonusData* bonus = nullptr;
        bool showSelect_ = false;
        Text bonusText_, requirePointText_;
        Color costColor_;
    };
    struct Result {
        Text resultText_, resultValueText_, resultExplainText_;
    };

    SubFormSecondGameSelect();

    Text dataPointText_ = u"", explain_ = u"";
    std::vector<Offer> offers_;
    std::vector<Result> results_;
};

/// The player spends the last playthrough's points on what the new one takes over, and then sees the sum.
class SubFormSecondGameSelectSub : public SubFormSecondGameSelect {
  public:
    bool Init() override;
    bool OnSelectedScrollList(int id) override;
    bool OnTouch(Key::ID keyId) override;
    bool Update() override;

  private:
    void ShowPoints();
    void ShowResults();

    int dataPoint_ = 0;  // left to spend
};

}  // namespace game

/*
 * Splits the score screen into a base class with the fields that the layout reads and a final
 * class that fills and moves them. At first the texts lie outside their clipped groups and the
 * total has no height, so they stay hidden until Update changes that.
 */
#pragma once

#include "game/screens/base/SubFormEx.h"

#include <array>

namespace game {

class PlayerData;

class SubFormAnnualPoints : public SubFormEx {
  public:
    // At -115 a text box 80 wide ends at -35, left of its group and clipped away.
    static constexpr int CATEGORYNUM = 5, kOutside = -115;
    struct Row {
        Text label_;
        int barFrame_ = 0, iconSheet_ = 0, iconFrame_ = 0;
        Text rawPointText_ = nullptr, scoreText_ = nullptr;
        int rawPointPosX_ = kOutside, scorePosX_ = kOutside;
    };

    SubFormAnnualPoints();

    std::array<Row, CATEGORYNUM> rows_;
    Text totalScoreText_;
    int totalTextAlpha_ = 0, totalTextHeight_ = 0;
    bool showNewRecord_ = false, showNewRecordSC_ = false;
};

/// The year's score, part by part. Making it records the high score.
class SubFormAnnualPointsSub final : public SubFormAnnualPoints {
  public:
    /// The frames in which the phases end
    enum ANIM_TIME { IDLE = 30, RESULT = 90, TOTAL = 120, CONFIRM = 200 };

    explicit SubFormAnnualPointsSub(PlayerData& player);

    bool Update() override;
    bool OnClick(Key::ID keyId) override;
    void OnFinish() override;

    std::int64_t totalScore_ = 0;
    bool isNewRecord_ = false;

  private:
    void SlideRows();
    void Celebrate();
};

}  // namespace game

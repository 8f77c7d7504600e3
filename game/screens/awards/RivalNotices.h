#pragma once

#include "game/screens/base/Notice.h"

namespace game {

class RivalData;

class SubFormRivalEvent : public SubFormEx {
  public:
    SubFormRivalEvent();
    virtual void OnDrawClerk(const OnDrawData&) {}

    Text explain_;
    int rivalFrame_ = 0, balloonFrame_ = 0;
};

/// A rival store has opened.
class SubFormRivalEventSub : public BriefNotice<SubFormRivalEvent> {
  public:
    /// In the area of the store that is shown.
    SubFormRivalEventSub();
    /// In that area, which also costs fever points.
    explicit SubFormRivalEventSub(int areaId);

    bool Update() override;
    void OnDrawClerk(const OnDrawData& data) override;
    void OnFinish() override;

  private:
    void ShowRivalOf(int areaId);
    /// Of a sheet that runs once as the screen opens.
    int FrameOf(int sheet) const;

    const RivalData* rival_ = nullptr;
};

class SubFormRivalWithdraw : public SubFormEx {
  public:
    SubFormRivalWithdraw();
    virtual void OnDrawClerk(const OnDrawData&) {}
};

/// The beaten rival leaves. Made while its clerks are still on the map.
class SubFormRivalWithdrawSub : public Notice<SubFormRivalWithdraw> {
  public:
    static constexpr int TOTAL_SPAN = 90;

    SubFormRivalWithdrawSub();
    void OnDrawClerk(const OnDrawData& data) override;
    void OnFinish() override;

  private:
    std::vector<int> rivalClerkId_;
};

}  // namespace game

#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormStatusBar : public SubFormEx {
  public:
    /// A currency, and the gain beside it that is flowing in.
    struct Counter {
        std::int64_t shown = 0, offset = 0;
        bool showOffset = false;
        Text text = u"0", offsetText = u"0";
    };

    static constexpr int CLOCK_HEIGHT = 40;

    SubFormStatusBar();

    virtual void OnDrawRankGauge(const OnDrawData& /*d*/) {}
    virtual void OnDrawCustomer(const OnDrawData& /*d*/) {}

    template <Counter SubFormStatusBar::*C, auto Field>
    auto Of() const {
        return this->*C.*Field;
    }
    Color GetMoneyColor() const { return money_.shown < 0 ? Color(234, 52, 52) : Color(30, 30, 30); }
    bool HasRestockKey() const;
    bool IsDayEffectShown() const { return ShowDayEffect_ || !IsScreenTate(); }

    /// The points stand below the money, or beside it where a window in the middle of the view would cover
    /// them and begins below that row. The view may change its shape while the bar isn't updated.
    static bool IsInOneRow();
    int GetPointX() const { return IsInOneRow() ? -127 : 2; }
    int GetIdeaX() const { return GetPointX() - 39; }
    int GetCountersY() const { return IsInOneRow() ? 1 : 19; }

    Counter money_, ideaPoint_, kagoPoint_;
    int year_ = 0, hour_ = 0, weatherSebFrame_ = 0, timeZoneFrame_ = 0;
    Text season_ = u"0", timeZoneText_ = u"0", customerNum_ = u"0";
    int leftBarPosX_ = 0, rightBarPosX_ = 0;
    bool showNightEffect_ = false, ShowDayEffect_ = false, showRestockButton_ = false;

    bool showDreamPopup_ = false;
    Text dreamText_ = u"";
    int dreamProductImg_ = 0, dreamOffsetY_ = 0;

    bool showGarbagePopup_ = false, showGarbageItem_ = false;
    Text garbageText_ = u"";
    int garbageOffsetY_ = 0, garbageItemSebFrame_ = 0, pictoSebFrame_ = 0;
};

/// Date, weather, rank and currencies above the store. The main screen has one, and other screens may have
/// theirs: `Module(31, kScreen, MakeScreen<SubFormStatusBarSub>)`
class SubFormStatusBarSub : public SubFormStatusBar {
  public:
    /// For a screen that has changed a currency: the next bar that is drawn, but for the main screen's,
    /// refreshes once.
    static void RequestUpdate() noexcept { updateRequest_ = true; }

    /// What there is now, and over the store one step of the popups.
    void UpdateInfo();
    bool Update() override;
    void Draw(Graphics& g) override;
    void OnDrawRankGauge(const OnDrawData& d) override;
    void OnDrawCustomer(const OnDrawData& d) override;

  private:
    void UpdateClock();
    void UpdatePanelShifts();
    void StepDreamPopup();
    void StepGarbagePopup();

    static inline bool updateRequest_ = false;
    int dreamCustomerId_ = 0, customers_ = -1;
};

}  // namespace game

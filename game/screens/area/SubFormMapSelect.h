#pragma once

#include "game/screens/base/SubFormEx.h"

#include <array>
#include <vector>

namespace game {

class AreaData;

class SubFormMapSelect : public SubFormEx {
  public:
    enum TimeLineEventId { Page1, Page2 };  // the area, and its goal
    struct Row {
        int customerId = 0;
        bool showHearts_ = false;  // the customer is known
        int heartFrames_ = 0;
        bool showCustomerBg_ = false;  // and lives elsewhere
    };

    SubFormMapSelect();

    virtual void OnDrawCustomer(const OnDrawData& /*d*/) {}

    Text areaName_ = u"", explain_ = u"", explain2_ = u"", annualSales_ = u"", allianceText_ = u"",
         buttonText_ = u"";
    int iconSebFrame_ = 0;
    std::array<bool, 2> showCondition_{};  // by AreaData::GOAL
    bool showButton_ = false, showCleared_ = false, showCanChangeArea_ = false;
    std::vector<Row> rows_;
};

/// An area on each page, to open the first store in or to move to. Its result is 0 when the player stays
/// where the store is.
class SubFormMapSelectSub : public SubFormMapSelect {
  public:
    /// For a new game.
    SubFormMapSelectSub();
    /// Those of the areas that are known, beginning at areaList[areaIndex]. Without canChangeArea it only
    /// informs.
    SubFormMapSelectSub(int areaIndex, const std::vector<AreaData*>& areaList, bool canChangeArea);

    bool Init() override;
    bool Update() override;
    void OnChangedPage(int pageNum) override;
    void UpdatePage() override;
    void OnTimeLineEvent(int eventId) override;
    bool OnClick(Key::ID keyId) override;
    bool OnTouch(Key::ID keyId) override;
    bool OnSelectedScrollList(int /*id*/) override { return false; }
    void OnChangeSelectScrollList(int id) override;
    void OnFinish() override;
    void Leave() override;
    void OnDrawCustomer(const OnDrawData& d) override;

  private:
    /// From the payment on, nothing can be touched.
    enum class Phase { NORMAL, EVENT, CHANGEMAP, NEWGAME };

    AreaData& SelectArea() const { return *port::At(area_l_, pageNum_); }
    bool IsCurrentArea() const;
    void UpdateSelectAreaInfo();
    void ShowStatus();
    void CreateCustomerList();
    void Choose();
    /// True when that closes the screen.
    bool Confirm();
    void MoveStore();
    void StartGame();

    std::vector<AreaData*> area_l_;
    bool isNewGame_ = false, canChangeArea_ = false;
    Phase phase_ = Phase::NORMAL;
};

}  // namespace game

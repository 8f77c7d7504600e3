#pragma once

#include "game/screens/base/SubFormEx.h"

#include <vector>

namespace game {

class Building;

class SubFormPurchaseList : public SubFormEx {
  public:
    enum TimeLineEventId { Page1, Page2 };
    /// From a row's custom key for less to the one for more.
    static constexpr int START_PLUS_OFFSET = 500;
    struct Row {
        Text chipName_;
        int tempIconSebFrame_ = 0;
        int purchaseNum_ = 0;
        Text purchaseText_, purchasePrice_;
        Text stock_, totalDisplay_;
        Text thisMonthSoldText_, lastMonthSoldText_;
        bool enableArrow_ = true;
    };

    SubFormPurchaseList();

    std::vector<Row> rows_;
    Text totalPurchase_;
};

/// How far the truck fills up each shelf of the store. Every change counts at once.
class SubFormPurchaseListSub final : public SubFormPurchaseList {
  public:
    bool Init() override;
    void Draw(Graphics& g) override;
    bool OnClick(Key::ID keyId) override;
    bool OnClick(CUSTOM_KEY_ID keyId) override;
    bool OnTouch(Key::ID keyId) override;
    bool OnTouch(CUSTOM_KEY_ID keyId) override;
    void OnChangeSelectScrollList(int row) override;
    bool OnSelectedScrollList(int /*row*/) override { return false; }
    void UpdatePage() override;
    void OnChangedPage(int page) override { SetCurrentTimeLineFrame(page, false); }

  private:
    void CreatePurchaseList();
    static Row RowOf(const Building& shelf);
    /// Does nothing for a row that isn't there.
    void ChangePurchaseNum(int row, bool more);
    void UpdateTotal();

    std::vector<Building*> building_l_;
};

}  // namespace game

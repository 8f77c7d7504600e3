#pragma once

#include "game/screens/base/SubFormEx.h"

#include <vector>

namespace game {

class PromoteData;

class SubFormProductList : public SubFormEx {
  public:
    enum TimeLineEventId { Page1, Page2 };
    struct Row {
        bool showOn_ = false;  // it has a product
        int productImgId_ = -1, productSebFrame_ = 0;
        Text productName_, lv_;
        Color prLvColor_{0, 0, 0};
        int demandRate_ = 0;
        bool showNoSetting_ = false;  // the store doesn't sell it

        int GetDemandY() const { return showNoSetting_ ? 14 : 18; }
    };

    SubFormProductList();

    std::array<Row, 4> rows_{};
    Text pageName_, prName_, prExplain_, prTotalCost_, rank_;
    int prSebFrame_ = 0, totalproductPR_ = 0;
    bool showNewMark_ = false;
};

/// The kinds of promotion, a page each, and the products that are advertised. The kind that is shown is the
/// chosen one; it is paid for at midnight.
class SubFormProductListSub final : public SubFormProductList {
  public:
    bool Init() override;
    bool OnClick(Key::ID keyId) override;
    bool OnTouch(Key::ID keyId) override;
    bool ProcessBackKey() override;
    bool OnSelectedScrollList(int id) override;
    void UpdatePage() override;
    void OnFinish() override;

  private:
    void InitPrList();
    void UpdatePrInfo();
    void UpdateProductList();
    Row RowOf(int slot) const;
    void GoOn();
    /// Null while the player knows none.
    PromoteData* ShownPr() const { return pr_l_.empty() ? nullptr : pr_l_[pageNum_]; }

    std::vector<PromoteData*> pr_l_;
};

}  // namespace game

#pragma once

#include "game/screens/base/SubFormEx.h"

#include <vector>

namespace game {

class ProductData;

class SubFormProductList2 : public SubFormEx {
  public:
    struct Row {
        int productId_ = -1, productImgId_ = -1, productSebFrame_ = 0;
        Text productName_;
        int lv_ = 0;
        bool showNoSetting_ = false;  // the store doesn't sell it

        bool HasProduct() const { return productId_ != -1; }
        int ImgAlpha() const { return showNoSetting_ ? 128 : 255; }
        int CellAlpha() const { return showNoSetting_ ? 200 : 255; }
    };

    SubFormProductList2();

    std::vector<Row> rows_;
    Text sortText_, prName_, prExplain_, prCost_;
};

/// The product for one slot of the promotion. The first cell empties the slot.
class SubFormProductList2Sub final : public SubFormProductList2 {
  public:
    static constexpr int REMOVE_INDEX = 0;

    explicit SubFormProductList2Sub(int index) : selectPrIndex_(index) {}

    bool Init() override;
    bool Update() override;
    bool OnSelectedScrollList(int id) override;

  private:
    void UpdatePrInfo();
    void InitProductList();

    int selectPrIndex_;  // the slot
};

}  // namespace game

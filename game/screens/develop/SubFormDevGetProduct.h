#pragma once

#include "game/screens/base/Notice.h"

#include <vector>

namespace game {

class ProductData;
class TypeData;

class SubFormDevGetProduct : public SubFormEx {
  public:
    struct Row {
        int productImgId_ = 0;
        Text productName_;
    };

    SubFormDevGetProduct();

    std::vector<Row> rows_;
    Text typeName_, typeLv_;
    int typeSebFrame_ = 0;
    bool canOperate_ = false;  // there is something to scroll to
};

/// The products that a type's new level brings. To be made before they count as found.
class SubFormDevGetProductSub final : public Notice<SubFormDevGetProduct> {
  public:
    /// Until then the first tap doesn't close it.
    static constexpr int FIXED_SPAN = 60;

    explicit SubFormDevGetProductSub(int typeId);
    /// Of any type.
    SubFormDevGetProductSub();

    /// Those of its present level that the player hasn't found.
    static std::vector<ProductData*> GetProductList(const TypeData& typeData);

    bool OnTouch(Key::ID keyId) override;
    bool OnSelectedScrollList(int /*id*/) override { return false; }
    void OnFinish() override;

  private:
    std::vector<ProductData*> product_l_;
};

}  // namespace game

#pragma once

#include "game/screens/base/SubFormEx.h"

#include <vector>

namespace game {

class Clerk;
class ProductData;
class TypeData;

class SubFormDevelopment : public SubFormEx {
  public:
    /// START shows a type's products, DEVELOP introduces one that has none yet.
    enum TimeLineEventId { START, DEVELOP, DIALOG };
    struct Row {
        int availableProductImgId_ = 0, availableProductSebFrame_ = 0;
        bool showLock_ = false;
        Text listText_;
    };

    SubFormDevelopment();

    virtual void OnDrawFrontClerk(const OnDrawData& /*desk*/) {}

    std::vector<Row> rows_;
    Text typeName_, typeLv_, levelUpValue_, description_;
    int typeSebFrame_ = 0, productFoundNum_ = 0;
    Color levelUpValueColor_{0, 0, 0};
    bool showNowDevelop_ = false, showNoProduct_ = false;
};

/// A page for each type that was found, with its products and the button that develops its next level.
class SubFormDevelopmentSub final : public SubFormDevelopment {
  public:
    /// Null: any clerk.
    explicit SubFormDevelopmentSub(Ref<Clerk> clerk);

    bool Init() override;
    bool OnClick(Key::ID keyId) override;
    void OnChangeSelectScrollList(int id) override;
    bool OnSelectedScrollList(int id) override;
    void UpdatePage() override;
    void OnFinish() override;
    void OnDrawFrontClerk(const OnDrawData& desk) override;

  private:
    void UpdateCurrentType();
    void CreateProductList();
    Row RowOf(const ProductData& product) const;
    void AskToDevelop();

    Ref<Clerk> clerk_;
    std::vector<TypeData*> type_l_;
    TypeData* currentType_ = nullptr;
    std::vector<ProductData*> sellingProduct_l;  // in any store
};

}  // namespace game

#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/screens/shelf/ShelfFront.h"
#include "game/store/map/ShelfEdit.h"

#include <deque>

namespace game {

class SubFormChipSelectProduct : public SubFormEx {
  public:
    enum TimeLineEventId { Page1, Page2 };
    static constexpr int kProductList = 10, kSlotList = 311, kConfirmButton = 384;
    static constexpr int CUSTOMKEY_SELLPRODUCT = 2000, SMOKE_EFFECT_FRAME = 30;
    static constexpr int TOP_SPRACK_ICON_NUM = 3, TOP_SPRACK_HEIGHT = 46;

    struct Row {
        bool HasProduct() const { return productImg_ != -1; }
        bool IsOnSale() const { return HasProduct() && !productIncome_; }

        int productImg_ = -1, productSebFrame_ = 0, productAlpha_ = 255;
        Text productName_, productIncome_;
        bool showNew_ = false, showNoMoney_ = false;
    };

    SubFormChipSelectProduct();

    bool IsChosenSlot(int slot) const { return slot == sellProductIndex_; }
    bool IsChosenRow(int row) const { return showSelectProduct_ && row == selectProductIndex_; }
    template <int Tab>
    int GetTabFrame() const {
        return Tab == selectProductTypeIndex_ ? 1 : 0;
    }
    template <int Line>
    bool HasSpRack() const {
        return activateSpNum_[Line] > 0;
    }

    // The shelf
    std::vector<ShelfSlot> slots_;
    int sellProductIndex_ = 0;
    int shelfImgId_ = -1, shelfOffsetX_ = 0, shelfOffsetY_ = 0;
    std::array<int, 3> activateSpNum_{};
    Text shelfCharm_, shelfQuality_, averageProductPurchase_;
    int charmGradeSebFrame_ = 0, qualityGradeSebFrame_ = 0;
    bool showShelfChangeEffect_ = false;

    // The products. Row 0 takes a product off.
    std::vector<Row> rows_;
    int selectProductTypeIndex_ = 0, selectProductIndex_ = -1;
    bool showSelectProduct_ = false;  // until the selected row has been used
    std::array<bool, 2> showProductTab_{};
    std::array<Text, 2> productTabName_;
    std::array<int, 2> productTabAvailableNum_{};

    // The choice
    Text selectProductName_, selectProductPayment_, totalPaymentText_, completeButtonText_;
    bool showSubTypeIcon_ = false, nothingAdded_ = true;
    int subTypeSebFrame_ = 0;
    std::array<bool, 2> treasureVisibles_{};

    // The banner of a special rack
    bool showTopSpRackInfo_ = false;
    int topSpRackPosX_ = 0, topSpRacKPosY_ = -TOP_SPRACK_HEIGHT;
    Text topSpRackName_, topSpRackQuality_, topSpRackIncome_;
    std::array<bool, TOP_SPRACK_ICON_NUM> showTopSpRackIconFrame_{};
    std::array<int, TOP_SPRACK_ICON_NUM> topSpRackPicture_{};  // an image of a product, or a type's frame
    std::array<Text, TOP_SPRACK_ICON_NUM> topSpRackText_;
    bool showTopSpRackProduct_ = false;
};

/// Puts products on a shelf that has a shelf type. Its result is the slot that was worked on last.
class SubFormChipSelectProductSub : public SubFormChipSelectProduct {
  public:
    explicit SubFormChipSelectProductSub(MapChip& mapChip, int sellProductIndex = 0, int tutorialId = -1);

    bool Init() override;
    bool Update() override;
    bool OnClick(Key::ID keyId) override;
    void PlaySe(Key::ID /*keyId*/) override {}
    bool OnSelectBack() override;
    /// The keys lead sideways from one list into the other.
    void OnCreateScrollList(ScrollList& list, int /*id*/) override { list.IsGotoOutFocusWhenLoop = true; }
    void OnChangeSelectScrollList(int id) override;
    bool OnSelectedScrollList(int id) override;
    int GetNextFocusUid(const KeyFocusRect* current, Key::ID keyId) override;
    void OnFinish() override;

  private:
    using Products = std::vector<ProductData*>;  // null in row 0

    void CreateProductList();
    /// Null for no row and for the one that takes off.
    ProductData* ProductOfRow(int row) const;
    /// Shows its tab and selects its row. False when it isn't listed.
    bool SelectProduct(int productId);
    void UpdateProductTab(int tab);
    void UpdateProductList();
    void UpdateSellProduct();
    /// Of the selected row, or of the slot's product.
    void UpdateSelectInfo(bool fromSellingShelf);
    void UpdateTreasureMarks(const ProductData* product);

    void ChooseSlot(int slot);
    void ChooseProduct(int row);
    void UpdateTemplateProduct();
    void Apply(ShelfEdit::Slots slots, bool showSpRackEffect = true);
    void Decide();
    void Commit();
    void Ask(const Ref<TfFormBase>& question, std::function<void()> onYes);
    void ShowNewProduct() const;

    void UpdateSmoke();
    /// Announces those that have formed in that row since its last check, or with -1 all new ones.
    void QueueSpRacks(int row);
    void UpdateBanner();
    void CreateTopSprackInfo(int spRackId);

    Ref<Building> building_;
    ShelfEdit edit_;
    bool showTutorial_;
    std::vector<Products> productList_;  // by tab
    int lastSelectedSell_ = -1, smokeEffectFrame_ = 0;
    std::array<std::vector<int>, 3> oldSpRackIds_;  // by row, as of its last check
    std::deque<int> topSpRackList_;
    int topSpRackFrame_ = 0;
};

}  // namespace game

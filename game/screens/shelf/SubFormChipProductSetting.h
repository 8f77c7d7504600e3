/*
 * Keeps the state of a shelf settings screen and declares the form that works on it. The base
 * class holds plain fields plus small tests derived from them, while the derived class takes keys,
 * list choices and child forms and refreshes the page. showNowSetting_ is shared by several tests:
 * it dims the edit button and suppresses the rack counts together.
 */
#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/screens/shelf/ShelfFront.h"
#include "game/shell/Screens.h"

namespace game {

class SubFormChipProductSetting : public SubFormEx {
  public:
    static constexpr int kSlotList = 379, PURCHASE_RESULT_OFFSET = 1000;

    SubFormChipProductSetting();

    bool IsChosenSlot(int slot) const { return slot == sellProductIndex_; }
    // A negative frame stands for no temperature. The initial 0 already counts as one, so a shelf
    // without it needs the field set explicitly.
    bool HasTemperature() const { return tempIconSebFrame_ >= 0; }
    int GetEditButtonAlpha() const { return showNowSetting_ ? 128 : 255; }
    template <int Line>
    bool HasSpRack() const {
        // Line indexes an array of three, so it must be 0, 1 or 2. A count of 0 gives false even
        // when showNowSetting_ is off.
        return !showNowSetting_ && activateSpNum_[Line] > 0;
    }

    std::vector<ShelfSlot> slots_;
    int sellProductIndex_ = 0;
    int shelfImgId_ = -1, shelfOffsetX_ = 0, shelfOffsetY_ = 0;
    std::array<int, 3> activateSpNum_{};
    bool showVacant_ = false, showNowSetting_ = false;
    int nowSettingBoxWidth_ = 0, nowSettingBoxHeight_ = 0;

    Text chipTittle_, stockMax_, monthlySales_;
    int tempIconSebFrame_ = 0;
    Text charm_, charmBonus_, quality_, qualityBonus_, purchaseLeft_;
    int charmGradeSebFrame_ = 0, qualityGradeSebFrame_ = 0;
    Text onDisplaySum_, lastMonthDisposalNum_, lastMonthDeliveredNum_;

    int itemNum_ = 0, availableProduct_ = 0;
    bool showPurchaseNumButton_ = false;
    Text purchaseNum_;
};

/// A shelf with its products and figures. Its pages are the store's shelves. The building must have a shelf
/// type.
class SubFormChipProductSettingSub : public SubFormChipProductSetting {
  public:
    explicit SubFormChipProductSettingSub(screens::ChipProductSetting arguments);

    bool Init() override;
    bool OnClick(Key::ID keyId) override;
    void OnTouchTextInput(Key::ID keyId) override;
    void OnChangeSelectScrollList(int id) override;
    bool OnSelectedScrollList(int id) override;
    void UpdatePage() override;

  private:
    Building& Shelf() const;
    void ShowShelf();
    void UpdateSellProductList();
    void UpdateShelfData();
    void ChooseSlot(int slot);
    void Open(const Ref<TfFormBase>& child);
    void ReadResult(const TfFormBase& closed);

    void OpenSelection();
    void OpenUseItem();
    void OpenPurchase();
    void Rename(Building& shelf, const Text& typed);

    screens::ChipProductSetting shown_;
};

}  // namespace game

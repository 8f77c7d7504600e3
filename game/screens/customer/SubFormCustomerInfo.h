/*
 * Declares the customer list in two layers: the base holds the values that the layout binds to,
 * with an empty draw hook, and the derived class fills them from areas and customers and handles
 * input. rows_ and customer_l must stay in the same order, since row numbers index both.
 */
#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/screens/customer/CustomerLooks.h"

namespace game {

class AreaData;

class SubFormCustomerInfo : public SubFormEx {
  public:
    // Also the element id of the list in the layout, where the row's elements name their parent as
    // a plain 5.
    static constexpr int kList = 5;
    struct Row {
        int customerId_ = -1;
        Text customerName_;
        int roomsebFrame_ = 0, heartFrameNum_ = 0;
        bool showstar_ = false, showNewMark_ = false, showMinigame_ = false;
        std::array<bool, 4> showItem_{};
        std::array<int, 4> itemImgId_{};
        std::array<bool, 4> isItemMaxLv_{};
    };

    SubFormCustomerInfo();

    bool HasCustomers() const { return !rows_.empty(); }
    virtual void OnDrawCustomer(const OnDrawData&) {}

    std::vector<Row> rows_;
    Text areaName_, sortText_;
    int unfinishDreamNum_ = 0;
    bool showDreamButton_ = false, showItemButton_ = false;
};

/// The customers who have come, an area a page.
class SubFormCustomerInfoSub : public SubFormCustomerInfo {
  public:
    enum SortType { SortById, SortByRegular, SortByOffer, SortNum };

    /// Any sort but -1 takes the place of the player's while the screen is open.
    explicit SubFormCustomerInfoSub(int sortType = -1);

    bool Update() override;
    bool OnClick(Key::ID keyId) override;
    bool OnSelectedScrollList(int id) override;
    void OnChangedPage(int pageNum) override;
    void OnFinish() override;
    void OnDrawCustomer(const OnDrawData& d) override;

  private:
    Text GetAreaName() const;
    void CrateCustomerList();
    void Sort();
    void UpdateCustomerList();
    void DeleteNew();
    void FollowChild(int row);

    std::vector<AreaData*> area_l;
    CustomerList customer_l;
    // -1: no sort was passed in, so OnFinish restores nothing.
    int sortTypeBackup_ = -1;
};

}  // namespace game

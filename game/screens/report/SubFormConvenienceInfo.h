/*
 * Carries the state of a sheet about a store, split over two classes. The base class holds what is
 * shown, that is texts, rank and item lists, beside draw hooks with empty bodies. The final class
 * overrides those hooks and keeps its working data private, such as bars, clerks, period and
 * music. IsPage compares the current page number with a page of the enum.
 */
#pragma once

#include "game/screens/base/OwnMusic.h"
#include "game/screens/base/SubFormEx.h"
#include "game/screens/report/Figures.h"
#include "game/screens/report/StoreRecords.h"

namespace game {

class SubFormConvenienceInfo : public SubFormEx {
  public:
    // PAGE_MAX is the number of pages, 4, as long as it stays last and the count starts at 0.
    enum { PAGE_TOP, PAGE_BALANCE, PAGE_GRAPH, PAGE_OTHER, PAGE_MAX };
    /// One figure with an icon, or two side by side.
    struct TopItem {
        // A negative frame stands for no icon. Frame 0 is a picture already, so HasIcon has to
        // accept it.
        int topIconFrame_ = -1;
        Text topItemName_, topValue_;
        Text topItemName2_ = nullptr, topValue2_ = nullptr;
        bool showTopBalloon_ = false;

        bool HasIcon() const { return topIconFrame_ >= 0; }
    };
    struct BalanceItem {
        int balanceIconFrame_ = -1;
        Text balanceItemName_, balanceValueText_;

        bool HasIcon() const { return balanceIconFrame_ >= 0; }
    };

    SubFormConvenienceInfo();

    // The page is a template argument, so that each page yields a member function without
    // parameters.
    template <int Page>
    bool IsPage() const {
        return pageNum_ == Page;
    }
    virtual void OnDrawClerk(const OnDrawData&) {}
    virtual void OnDrawGraph(const OnDrawData&) {}
    virtual void OnDrawOtherIcon(const OnDrawData&) {}

    Text areaName_, storeName_, typeName_, balanceProfitText_;
    int rank_ = 0;
    std::vector<TopItem> topItems_;
    std::vector<BalanceItem> balanceItems_;
    std::vector<report::Record> otherItems_;
};

/// The store that is shown and the company, on four pages: key figures, balance, sales by month, records.
class SubFormConvenienceInfoSub final : public SubFormConvenienceInfo {
  public:
    enum Period { TYPE_MONTHLY, TYPE_ANNUAL };

    SubFormConvenienceInfoSub();

    bool Update() override;
    void UpdatePage() override;
    bool OnSelectedScrollList(int /*id*/) override { return false; }
    void OnFinish() override;
    void OnDrawClerk(const OnDrawData& data) override;
    void OnDrawGraph(const OnDrawData& data) override;
    void OnDrawOtherIcon(const OnDrawData& data) override;

  private:
    void UpdateTop();
    void UpdateBalance();
    void CalculateSales();
    std::int64_t GetReportValue(int reportType, int signType) const;
    std::int64_t GetClerkUpkeep() const;
    static Text GetReportValueText(std::int64_t value);
    void StepClerks();
    int GetClerkSeb() const;

    int selectMapId_;
    Period selectType_ = TYPE_MONTHLY;
    std::vector<report::Bar> bars_;
    std::vector<Ref<Clerk>> clerk_l;
    int clerkFrame_ = 0, clerkBowCount_ = 0;  // rounds of standing before the next bow
    bool isClerkBow_ = false;
    OwnMusic music_;
};

}  // namespace game

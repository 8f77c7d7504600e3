#pragma once

#include "game/screens/base/SubFormEx.h"

#include <optional>
#include <vector>

namespace game {

class Building;
class CompeData;
class ItemData;

class SubFormShelfList : public SubFormEx {
  public:
    enum TimeLineEventId { Purchase, Param, Item, MAX_ID };  // the pages
    static constexpr int SHELF_INDEX_OFFSET = 10000, ITEM_LIST_WIDTH = 140;
    static constexpr short kList = 5;

    struct Row {
        Text shelfName_, purchase_, stock_, charm_, quality_;
        int charmFrame_ = 0, qualityFrame_ = 0, tempIconSebFrame_ = 0;
        bool showOutOfStockShelf_ = false;
        std::vector<const ItemData*> items = {};  // that can be used on it

        bool HasItems() const { return !items.empty(); }
        /// The mark of an empty shelf stands behind it.
        int GetNameWidth() const { return showOutOfStockShelf_ ? 72 : 78; }
    };

    SubFormShelfList();

    virtual void OnDrawSellingProduct(const OnDrawData& /*data*/) {}
    virtual void OnDrawItem(const OnDrawData& /*data*/) {}

    std::vector<Row> rows_;
    Text titleName_ = u"", explain_ = u"";
};

/// The shelves of the store, to edit one; or those that may enter a contest, to choose one.
class SubFormShelfListSub : public SubFormShelfList {
  public:
    SubFormShelfListSub() = default;
    /// With an index of 0 or more it is the contest's: its result is SHELF_INDEX_OFFSET plus the chosen row.
    SubFormShelfListSub(std::optional<std::vector<Building*>> shelfList, int competitionFormCurrentIndex);

    bool Init() override;
    void UpdatePage() override;
    bool OnSelectedScrollList(int id) override;
    void OnDrawSellingProduct(const OnDrawData& data) override;
    void OnDrawItem(const OnDrawData& data) override;

  private:
    void UpdateShelfData();
    static std::vector<const ItemData*> GetUsableItems(const Building& shelf);
    void DrawContestMark(Graphics& g, int productId, float x, float y) const;

    std::optional<std::vector<Building*>> shelf_l_;
    int currentIndex_ = -1;
    const CompeData* contest_ = nullptr;
};

}  // namespace game

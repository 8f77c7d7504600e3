#pragma once

#include <cstdint>
#include <vector>

namespace game {

class Building;
class ItemData;
class ProductData;

/// Raises the levels of a shelf's products: all of them with money, or those of one type with an item. The
/// level is the product's own, so one that fills two slots is raised, and paid for, twice.
class ProductUpgrade {
  public:
    struct Change {
        const ProductData* product;
        int fromLv, toLv;
        bool isAffected;
    };

    /// The items in stock that fit the shelf, then money. None for a shelf without products.
    static std::vector<ItemData*> GetChoices(const Building& shelf);
    /// What depends on the quality of products.
    static void RefreshStores();

    ProductUpgrade(const Building& shelf, const ItemData& item);

    bool IsMoney() const;
    int GetHeld() const;
    bool Affects(const ProductData& product) const;
    bool CanRaise(const ProductData& product) const;
    int GetTargetLv(const ProductData& product, int count) const;
    /// In money.
    std::int64_t CalcLevelUpMoney(int count) const;
    /// What the lowest product of the shelf would need to reach the top, whatever its type.
    int GetMaxItemUseNum() const;
    bool IsAllProductMaxLv() const;
    bool IsAnyProductCanLvUp() const { return !IsUseNumOver(0); }
    /// One more than `count` would raise nothing.
    bool IsUseNumOver(int count) const;

    /// Before Apply, when it is done with money.
    void Pay(int count) const;
    /// Uses the items up. A change for each filled slot.
    std::vector<Change> Apply(int count) const;

  private:
    std::vector<ProductData*> products_;
    const ItemData& item_;
    int gain_;  // levels a use
};

}  // namespace game

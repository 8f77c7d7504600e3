#pragma once

#include "game/store/map/Building.h"

#include <span>

namespace game {

/// A rearrangement of one shelf. Changes show on the shelf at once, and are paid or undone together. What
/// they cost follows from the slots alone, so that no order of changes gives anything away.
class ShelfEdit {
  public:
    using Kind = Building::SETTING_TYPE;
    struct SellProduct {
        int productId_ = -1, stock_ = 0, stockMax_ = 0, productSettingCount_ = 0;
        bool isNowProductSetting_ = false;
        int originId_ = -1;  // what the slot held at the start; it travels along with a swap
    };
    using Slots = std::vector<SellProduct>;

    explicit ShelfEdit(Building& shelf);

    Building& Shelf() const { return *shelf_; }
    const Slots& Now() const { return slots_; }
    /// -1 for an empty slot.
    int ProductAt(int slot) const { return port::At(slots_, slot).productId_; }
    bool Holds(int productId) const { return Find(slots_, productId) != -1; }
    bool IsOriginProduct(int productId) const { return Find(origin_, productId) != -1; }
    /// It stood only on other shelves of the store at the start.
    bool IsOnOtherShelf(int productId) const;
    /// Found, and of a type and a temperature that the shelf takes.
    bool CanSell(const ProductData& product) const;

    // Trials, which change nothing. The product -1 empties the slot.
    Kind KindOf(int slot, int productId) const { return KindOf(slots_, slot, productId); }
    Slots With(int slot, int productId) const;
    /// Products that the shelf can't sell are skipped, and those not found leave their slots empty.
    Slots WithTemplate(std::span<const int> productIds) const;
    /// Of setting it with a full stock.
    int GetFullCost(int productId) const;
    /// Each product that wasn't there at the start counts once.
    std::int64_t CostOf(const Slots& slots) const;

    /// The effect of a special rack plays at the end.
    void Apply(Slots slots, bool showEffect = true);
    std::int64_t GetTotalPayment() const { return CostOf(slots_); }
    bool IsChanged() const;
    bool IsSwapped() const;
    bool TakesFromOtherShelf() const;
    /// Emptying the slot throws away stock that has been paid for.
    bool LosesStock(int slot) const;

    /// Pays, and takes the products that have moved here off their old shelves.
    void Commit();
    void Cancel();
    /// However it ends: what isn't paid is undone, and the map follows the shelf.
    void Finish();

    /// The special racks that weren't there at the start.
    std::vector<int> GetNewSpRacks() const;

  private:
    static int Find(const Slots& slots, int productId);
    static Kind KindOf(const Slots& slots, int slot, int productId);
    void Put(Slots& slots, int slot, int productId) const;
    void Write(bool showEffect);
    void ShowSpRackEffect();

    Ref<Building> shelf_;
    Slots origin_, slots_;
    std::array<std::vector<int>, Building::kRows> originSpRacks_;
    bool isPaid_ = false;
    std::vector<int> otherShelfIds_;
};

}  // namespace game

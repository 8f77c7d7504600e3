#pragma once

#include "game/data/Data.h"

#include <map>

namespace game {
class Building;
}

namespace game::playthrough {

/// Those of the store that is shown, and its registers.
std::vector<Building*> Shelves();

/// What the products are worth to the store just now, and where they should stand.
class Assortment {
  public:
    /// By slot: what is to be put there.
    using Plan = std::map<int, const ProductData*>;

    /// Who heeds the customers puts first what would make regulars, then what they dream of.
    explicit Assortment(bool heedsCustomers);

    /// A product gives way only to one that is clearly better.
    Plan PlanSlots(const Building& shelf) const;
    /// 0 when too few products wait for one.
    int WorthOfNewShelf(const ChipModel& model) const;
    static bool Fits(const ProductData& product, const ChipModel& model);

  private:
    void Heed(const CustomerData& customer);
    std::vector<const ProductData*> WaitingFor(const ChipModel& model) const;

    std::vector<int> worth_;                   // by product
    std::vector<const ProductData*> waiting_;  // found, and on no shelf; the best first
};

}  // namespace game::playthrough

#pragma once

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "game/Prelude.h"

#include <utility>
#include <vector>

namespace game {

class Building;
class ProductData;

/// Special racks: products that go well together on one row of a shelf.
class SpRackManager {
  public:
    struct CombinationNode {
        static constexpr int COMBI_DATA_KEY_PRODUCT_ID = 0, COMBI_DATA_KEY_X = 1, COMBI_DATA_KEY_Y = 2;
        int dataId = 0;
        std::vector<std::vector<int>> buildings;
    };

    static SpRackManager& GetInstance();
    void Reset() { combination_.clear(); }

    /// After the products of a row have changed; -1: of any row.
    void Ch_spRackMain(Building& building, int row, bool showEffect);
    int CheckCombinationHappen(Building& building, int row, bool showEffect);
    /// The racks that the products form, each as often as it has ways to.
    std::vector<int> Ch_spRack(int p1, int p2, int p3, int p4) const;
    /// The rack of just these, or -1.
    int Ch_spRack(const ProductData& p1, const ProductData& p2, const ProductData& p3) const;
    void AddCombinationData(int spCornerId, Building* building, int row);
    void SetSpRackInfo();
    void Ch_SpRackBuildable();
    int GetTotalActiveSpRack() const;
    int GetTotalUnlockSpRack() const;

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

    std::vector<std::pair<Text, CombinationNode>> combination_;  // only kept

  private:
    SpRackManager() = default;
};

}  // namespace game

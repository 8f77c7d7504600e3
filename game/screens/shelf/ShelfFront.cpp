/*
 * Reads from a building what its front view shows: slots, image and rack counts. The results are
 * copies, so callers must fetch them again after a change.
 */
#include "game/screens/shelf/ShelfFront.h"

#include "game/data/Data.h"
#include "game/screens/base/MyFormBase.h"
#include "game/store/map/Building.h"

namespace game {

std::vector<ShelfSlot> GetShelfSlots(const Building& shelf) {
    std::vector<ShelfSlot> slots(shelf.GetTotalSellProduct());
    // A slot without a known product keeps its defaults, so IsFilled() is false there.
    for (int i = 0; i < std::ssize(slots); ++i) {
        if (const ProductData* product = Data::productData.Find(shelf.sellProductId[i]))
            slots[i] = {product->id_, product->img_, product->isMaxLv(), shelf.stock[i],
                        MyFormBase::YEN(shelf.GetIncome(i))};
    }
    return slots;
}

int GetShelfImgId(const Building& shelf) {
    return shelf.altImgId_ != -1 ? shelf.altImgId_ : Checked(shelf.GetShelfType()).shelfImg_;
}

// Rows the shelf does not have stay 0.
std::array<int, 3> CountSpRacks(const Building& shelf) {
    std::array<int, 3> counts{};
    for (int row = 0; row < shelf.GetSellProductRow(); ++row)
        port::At(counts, row) = static_cast<int>(shelf.spRackIdList_[row].size());
    return counts;
}

}  // namespace game

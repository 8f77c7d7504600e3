/*
 * Decides for the automatic player which products deserve a place on the shelves. The constructor
 * rates each product and gathers those that are found but not on sale here, the best first;
 * PlanSlots and WorthOfNewShelf then pick from that list through WaitingFor. Nothing is updated
 * later, so a new Assortment is needed once shelves or finds have changed.
 */
#include "tests/game/playthrough/Assortment.h"

#include "game/player/PlayerData.h"
#include "game/state/S.h"
#include "game/store/map/MapManager.h"
#include "tests/game/playthrough/Purse.h"

namespace game::playthrough {

std::vector<Building*> Shelves() {
    return MapManager::GetInstance().GetShelfList(S::CurrentMapId, true);
}

Assortment::Assortment(bool heedsCustomers) {
    const PlayerData& player = PlayerData::GetInstance();
    for (const ProductData& product : Data::productData) {
        // Worth is read by product id later, so the table has to be in the order of its ids. An
        // income of 300 and a difficulty of 2 give 380.
        worth_.push_back(product.GetIncome() + 40 * product.challenge_difficult_);
        if (player.product_find[product.id_]) waiting_.push_back(&product);
    }
    for (const CustomerData& customer : Data::customerData) {
        const bool comes =
            customer.area_ == -1 || customer.area_ == player.CurrentArea().id_ || customer.IsRegular();
        // Wishes have to be added before the sort below, or they would not affect the order.
        if (heedsCustomers && comes && player.customer_find[customer.id_]) Heed(customer);
    }
    for (const ProductData* product : MapManager::GetInstance().GetSellingProductList(-1, S::CurrentMapId))
        std::erase(waiting_, product);
    std::ranges::stable_sort(waiting_, std::greater(), [&](const ProductData* p) { return worth_[p->id_]; });
}

void Assortment::Heed(const CustomerData& customer) {
    // One open condition weighs as much as ten dreams. Several customers with the same wish add
    // up.
    constexpr int kCondition = 2000, kDream = 200;
    for (int i = 0; i < CustomerData::TOTAL_CONDITION; ++i) {
        const CustomerData::Condition condition = customer.GetCondition(i);
        if (condition.kind == CustomerData::CONDITION_PRODUCT && !customer.condition_complete_.at(i))
            worth_.at(condition.productId) += kCondition;
    }
    for (int i = 0; i < std::ssize(customer.dream_); ++i) {
        const DreamData* dream = Data::dreamData.Find(customer.dream_[i]);
        // Skips empty or unknown dreams, and those for which a product has already been bought.
        if (!dream || customer.dreamProductIdBought_.at(i) != -1) continue;
        for (const int product : dream->dreamProduct_) {
            if (product != -1) worth_.at(product) += kDream;
        }
    }
}

bool Assortment::Fits(const ProductData& product, const ChipModel& model) {
    // The shift binds tighter than the &, so temperature 2 tests the bit of value 4.
    return model.flag_temperature_ & 1 << product.temperature_ &&
           std::ranges::count(model.sellProductType_, product.type_) > 0;
}

std::vector<const ProductData*> Assortment::WaitingFor(const ChipModel& model) const {
    // A copy, thinned out without changing its order, so the best still comes first.
    std::vector<const ProductData*> fitting = waiting_;
    std::erase_if(fitting, [&](const ProductData* product) { return !Fits(*product, model); });
    return fitting;
}

Assortment::Plan Assortment::PlanSlots(const Building& shelf) const {
    std::vector<int> standing;
    for (const int id : shelf.sellProductId)
        standing.push_back(id == -1 ? 0 : worth_[id] * 5 / 4);
    Plan plan;
    std::int64_t money = purse::FreeMoney();
    for (const ProductData* product : WaitingFor(*shelf.Model())) {
        const auto worst = std::ranges::min_element(standing);
        // The cost of the challenge and of a full slot is taken off before the test, so the plan
        // as a whole stays within the free money.
        money -= product->moneyChallenge_ + product->GetPurchase() * shelf.GetMaxStock();
        // The end is tested before worst is read, for a shelf without slots. Later products are
        // worth no more, so the first that can't beat the weakest slot ends the search. A slot
        // just filled is raised to the maximum and can't be chosen twice.
        if (worst == standing.end() || *worst >= worth_[product->id_] || money < 0) break;
        *worst = std::numeric_limits<int>::max();
        plan[static_cast<int>(worst - standing.begin())] = product;
    }
    return plan;
}

int Assortment::WorthOfNewShelf(const ChipModel& model) const {
    const ShelfTypeData& type = Data::shelfTypeData[model.shelfType_];
    const std::vector<const ProductData*> products = WaitingFor(model);
    const int slots = type.column_ * type.row_;
    if (products.size() < 2) return 0;
    // Starting from the number of slots lets the larger of two shelves win when the products are
    // worth the same. Four slots with products of 300 and 200 give 504.
    int worth = slots;
    for (int i = 0; i < slots && i < std::ssize(products); ++i)
        worth += worth_[products[i]->id_];
    return worth;
}

}  // namespace game::playthrough

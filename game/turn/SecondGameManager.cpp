/*
 * Takes parts of a finished playthrough over into a new one. CreateSecondGameParam stores the
 * record through CarryOver, and the functions that list or sum up the old game read it back from
 * there. RegistSelectBonus turns the player's choice into flags and summed percentages, which
 * ApplySecondGameParam hands to Inheritance to rewrite the tables and the player's data. The
 * choice must therefore be registered before it is applied, and the new game must already have
 * been started.
 */
#include "game/turn/SecondGameManager.h"

#include "base/port/Log.h"
#include "base/text/Language.h"
#include "game/data/Data.h"
#include "game/data/Nicknames.h"
#include "game/player/AppData.h"
#include "game/state/Helpers.h"
#include "game/store/Finds.h"
#include "game/store/Shorthand.h"
#include "game/store/people/HumanManager.h"
#include "game/turn/CarryOver.h"
#include "game/turn/PlayerStart.h"
#include "game/turn/SaveManager.h"

namespace game {
namespace {

using Bonus = SecondGameBonusData;

// With 8 percent, a high score of 10,000 gives 800 points. One of 1,000 would give 80 and is
// raised to 225, and from 16,250 on the result stays at 1,300.
constexpr int kLeastDataPoints = 225, kMostDataPoints = 1300, kDataPointPercent = 8;
// The base to which the shares are added. 10 percent of an old 2,000,000 makes a start with
// 700,000.
constexpr std::int64_t kStartMoney = 500'000, kStartIdeas = 20;

struct BonusKind {
    Text name;
    bool addsUp;  // choosing it twice doubles its amount
};
// Indexed by SecondGameBonusData::ID, so the rows must keep the order of that enumeration. Where
// addsUp is false, only the selected flag counts and carryOverBonus_ stays 0.
constexpr BonusKind kBonusKinds[Bonus::MAX_ID] = {
    {u"PRODUCT_FIND", false},
    {u"PRODUCT_LV", true},
    {u"SPRACK_FIND", false},
    {u"CLERK_EXP", true},
    {u"CLERK_CONTRACT_DONE", false},
    {u"MONEY", true},
    {u"IDEA", true},
    {u"POINT", true},
    {u"ALLIANCE_INIT_GAUGE", false},
    {u"ITEM_PROCESSION", false},
    {u"CUSTOMER_REGULAR_NUM", true},
    {u"FACILITY_LV", true},
    {u"CUSTOMER_DREAM", false},
    {u"PRODUCT_REWARD_PROCESSION", false},
};

/// Turns a game that has just begun into a second playthrough.
class Inheritance {
  public:
    explicit Inheritance(const SecondGameManager& choice) : choice_(choice) {}

    // Products must come before Types, which reads product_find to see what is still unknown.
    // UpdateNicknames follows Clerks and Customers, because both set nicknames.
    void Apply() {
        Products();
        Types();
        RacksAndLayouts();
        Clerks();
        S::Money = port::SaturatingAdd(kStartMoney, Share(Bonus::MONEY, old_.money[0]));
        S::Idea = port::SaturatingAdd(kStartIdeas, Share(Bonus::IDEA, old_.ideas[0]));
        // Points have no base amount, so without the bonus the game starts with 0.
        S::Kpoint = Share(Bonus::POINT, old_.points[0]);
        Alliances();
        Items();
        // A reward stays taken only if it can be had just once; the others can be earned again.
        for (RegularRewardData& reward : Data::regularRewardData)
            reward.isCompleted_ =
                old_.rewardTaken[reward.id_] && reward.Check(RegularRewardData::FLAG_ONE_TIME_ONLY);
        Customers();
        UpdateNicknames();
        Models();
    }

  private:
    bool Has(Bonus::ID bonus) const { return choice_.carryOverSelected_[bonus]; }
    /// 0 unless it was chosen.
    std::int64_t Share(Bonus::ID bonus, std::int64_t value) const {
        return SecondGameManager::PercentOf(value, choice_.carryOverBonus_[bonus]);
    }
    // The clamp is done in 64 bits before the cast, so a large share ends at most and doesn't wrap
    // around.
    int Share(Bonus::ID bonus, int value, int most) const {
        return static_cast<int>(std::clamp<std::int64_t>(Share(bonus, value), 0, most));
    }
    static const Text& Nickname(const Text& kept, const Text& name) { return kept.IsEmpty() ? name : kept; }

    void Products() {
        // Without the bonus the product list is set up by PlayerStart. With it, the old finds are
        // added to what the new game already has.
        if (!Has(Bonus::PRODUCT_FIND)) PlayerStart::InitProduct();
        for (ProductData& product : Data::productData) {
            const int id = product.id_;
            if (Has(Bonus::PRODUCT_FIND) && old_.productFound[id] && !player_.product_find[id])
                Finds::DiscoverProduct(id, -1, false);
            // Runs for every product, found or not. At 50 percent an old level 7 becomes 3, and
            // without the bonus each level becomes 0.
            product.lv_ = Share(Bonus::PRODUCT_LV, old_.productLv[id], ProductData::MAX_LV);
        }
    }

    /// As far as a development would find nothing new.
    void Types() const {
        for (TypeData& type : Data::typeData) {
            // Tells whether the type's next level holds a product the player hasn't found. The
            // loop below stops in front of such a level: a type at level 2 rises to 3 only if no
            // product of level 3 is unknown. A level without products is passed as well, and the
            // number of costs sets the upper end.
            const auto hasNews = [&](const ProductData& product) {
                return product.type_ == type.id_ && product.type_level_ == type.lv_ + 1 &&
                       !player_.product_find[product.id_];
            };
            while (type.lv_ < std::ssize(type.levelUp_cost_) &&
                   std::ranges::none_of(Data::productData, hasNews))
                ++type.lv_;
        }
    }

    void RacksAndLayouts() {
        if (!Has(Bonus::SPRACK_FIND)) PlayerStart::InitSpRack();
        for (const SpRackData& rack : Data::spRackData) {
            if (Has(Bonus::SPRACK_FIND) && old_.rackFound[rack.id_]) player_.spRack_find[rack.id_] = true;
        }
        // Layouts depend on no bonus; every one in the record comes along.
        for (const LayoutData& layout : Data::layoutData) {
            if (old_.layoutFound[layout.id_]) Finds::DiscoverLayout(layout.id_);
        }
    }

    void Clerks() {
        if (!Has(Bonus::CLERK_CONTRACT_DONE)) PlayerStart::InitClerk();
        for (ClerkData& clerk : Data::clerkData) {
            const int id = clerk.id_;
            clerk.cl_exp_ = Share(Bonus::CLERK_EXP, old_.clerkExp[id], INT32_MAX);
            // Without the bonus cl_totalExp_ keeps the value it had, while cl_exp_ has just become
            // 0.
            if (Has(Bonus::CLERK_EXP)) clerk.cl_totalExp_ = clerk.cl_exp_;
            // The flag is written both ways, so a clerk who wasn't under contract in the old game
            // loses it here.
            if (Has(Bonus::CLERK_CONTRACT_DONE))
                clerk.SetFlag2(ClerkData::FLAG2_INCONTRACT, old_.clerkInContract[id]);
            // Found clerks come along whichever bonuses were chosen. Those the new game already
            // knows aren't discovered twice.
            if (old_.clerkFound[id] && !player_.clerk_find[id]) Finds::DiscoverClerk(id);
            clerk.nickName_ = Nickname(old_.clerkNickname[id], clerk.name_);

            // The old plan is kept as far as the points reach, in the order of the parameters: 5
            // points against a plan of 3, 4, 1 give 3, 2, 0. The points are held at 0 or above
            // because std::clamp needs an upper bound that isn't below the lower one.
            int left = std::max(clerk.GetLevelUpPoint(), 0);
            for (int param = 0; param < ClerkData::PARAM_NUM; param++) {
                clerk.preLvUpAddParam_[param] = std::clamp(old_.clerkPlan[param][id], 0, left);
                left -= clerk.preLvUpAddParam_[param];
            }
        }
    }

    // The percentage is taken from the bonus table, since this kind doesn't add up and its
    // carryOverBonus_ is 0. It limits the gauge from above: 30 percent of a maximum of 1,000 lets
    // at most 300 through. Without the bonus the limit is 0 and may lie below gaugeInit_;
    // std::clamp doesn't allow such bounds, so it can't simply replace AppData::Clamp.
    void Alliances() const {
        const int percent = Has(Bonus::ALLIANCE_INIT_GAUGE)
                                ? Data::secondGameBonusData[Bonus::ALLIANCE_INIT_GAUGE].bonus_
                                : 0;
        for (AllianceData& alliance : Data::allianceData)
            alliance.currentValue_ =
                AppData::Clamp(old_.allianceGauge[alliance.id_], alliance.gaugeInit_,
                               static_cast<int>(SecondGameManager::PercentOf(alliance.gaugeMax_, percent)));
    }

    void Items() {
        for (ItemData& item : Data::itemData) {
            const int id = item.id_;
            int& held = player_.item_procession[id];
            // Items for customers depend on PRODUCT_REWARD_PROCESSION and items for products on
            // ITEM_PROCESSION, so the names alone mislead.
            if (item.itemType_ == ItemData::ITEMTYPE::FOR_CUSTOMER) {
                // Init comes before the subtraction, so what the player holds is taken off
                // rewardLeft_ as Init leaves it.
                item.Init();
                held = Has(Bonus::PRODUCT_REWARD_PROCESSION)
                           ? std::clamp(old_.itemCount[id], 0, item.maxProcession_)
                           : 0;
                item.rewardLeft_ -= held;
            } else if (item.itemType_ == ItemData::ITEMTYPE::FOR_PRODUCT) {
                held = Has(Bonus::ITEM_PROCESSION)
                           ? std::clamp(old_.itemCount[id], 0, ItemData::MAX_PROCESSION)
                           : 0;
                // Clearing has to come before the discovery below, which brings back the items of
                // the record and those with FLAG_INIT.
                if (!Has(Bonus::ITEM_PROCESSION)) player_.item_find[id] = player_.item_store[id] = false;
            }
            if (old_.itemFound[id] || item.Check(ItemData::FLAG_INIT)) Finds::DiscoverItem(id);
        }
    }

    void Customers() const {
        for (CustomerData& customer : Data::customerData) {
            // Without the bonus every slot becomes -1, which clears whatever the new game held
            // there.
            auto& bought = customer.dreamProductIdBought_;
            for (std::size_t dream = 0; dream < bought.size(); dream++)
                bought[dream] = Has(Bonus::CUSTOMER_DREAM)
                                    ? Data::productData.IdOrNone(old_.dreamProduct[dream][customer.id_])
                                    : -1;
            // Asked only after all slots are filled. With every dream product bought, the dream
            // event is marked as finished straight away.
            if (customer.GetDreamProductBoughtNum() == std::ssize(bought)) customer.SetFinishDreamEvent(true);
            customer.nickName_ = Nickname(old_.customerNickname[customer.id_], customer.name_);
        }
    }

    void Models() const {
        for (ChipModel& model : Data::chipModel) {
            // Without the bonus all models fall to level 0, facilities or not. With it only
            // facilities get a level from the record, and the others keep theirs.
            if (!Has(Bonus::FACILITY_LV)) {
                model.lv_ = model.exp_ = 0;
            } else if (model.type_ == ChipModel::TYPE_FACILITY) {
                model.lv_ = Share(Bonus::FACILITY_LV, old_.modelLv[model.id_], ChipModel::MAX_LV);
                // The level is set first, because GetRequireExp is asked of the model at its new
                // level.
                if (model.lv_ == ChipModel::MAX_LV) model.exp_ = model.GetRequireExp();
            }
            for (int index = 0; index < ChipModel::TEMPLATE_NUM; index++) {
                // The record keeps all templates in one flat row. If TEMPLATE_NUM were 4, template
                // 1 of model 2 would be number 9, its slots starting at 9 * TEMPLATE_SLOTS and its
                // racks at 9 * TEMPLATE_ROWS. Templates are taken over whichever bonuses were
                // chosen.
                const int stored = model.id_ * ChipModel::TEMPLATE_NUM + index;
                std::ranges::transform(
                    std::span(old_.templates)
                        .subspan(stored * ChipModel::TEMPLATE_SLOTS, ChipModel::TEMPLATE_SLOTS),
                    model.template_[index].begin(), [](int id) { return Data::productData.IdOrNone(id); });
                std::copy_n(old_.templateRacks.begin() + stored * ChipModel::TEMPLATE_ROWS,
                            ChipModel::TEMPLATE_ROWS, model.template_spRackNum_[index].begin());
            }
        }
    }

    const SecondGameManager& choice_;
    // Read once when the object is made, so all steps of Apply work from the same record.
    const CarryOver old_ = CarryOver::Read();
    PlayerData& player_ = Player();
};

}  // namespace

// Hundreds and remainder are multiplied separately, so the product can't overflow on the way and
// the result is still exact. 8 percent of 12,345 is 123 * 8 = 984 plus 45 * 8 / 100 = 3, together
// 987. A result beyond the range stops at its end.
std::int64_t SecondGameManager::PercentOf(std::int64_t value, int percent) {
    return port::SaturatingAdd(port::SaturatingMultiply<std::int64_t>(value / 100, percent),
                               value % 100 * percent / 100);
}

SecondGameManager& SecondGameManager::GetInstance() {
    static SecondGameManager instance;
    return instance;
}

void SecondGameManager::CreateSecondGameParam() {
    // The order matters: if collecting or writing throws an Exception, ClearCount keeps its value
    // and the system data isn't saved. The error is logged and the game goes on.
    try {
        CarryOver::Collect().Write();
        S::System::ClearCount = S::Lap();
        TfAppData::SaveSystem();
        Trace(u"Saving SecondGameParam completed.");
    } catch (const Exception& error) {
        Log::Error(error);
    }
}

int SecondGameManager::GetAvailableDataPoint() const {
    // Without a record there is nothing to spend; the minimum of 225 applies only when one exists.
    if (!SaveManager::IsSecondDataExist()) return 0;
    return static_cast<int>(std::clamp<std::int64_t>(PercentOf(S::System::Highscore, kDataPointPercent),
                                                     kLeastDataPoints, kMostDataPoints));
}

// Fills what the GetPrevious getters return, which is 0 until this has run. The item sum starts at
// 0 again, so a second call doesn't double it.
void SecondGameManager::CreatePreviousData() {
    const CarryOver old = CarryOver::Read();
    prev_money_ = old.money[0];
    prev_idea_ = old.ideas[0];
    prev_point_ = old.points[0];
    prev_itemForCustomerProcession_ = 0;
    for (const ItemData& item : Data::itemData) {
        if (item.itemType_ == ItemData::ITEMTYPE::FOR_CUSTOMER)
            prev_itemForCustomerProcession_ += old.itemCount[item.id_];
    }
}

// The pointers lead into Data::customerData, which keeps owning the rows. CarryOverRegulars relies
// on this when it compares addresses.
std::vector<CustomerData*> SecondGameManager::GetPreviousRegulars() {
    const std::vector<bool> regular = CarryOver::Read().regular;
    std::vector<CustomerData*> customers;
    for (CustomerData& customer : Data::customerData) {
        if (regular[customer.id_] && customer.Check(CustomerData::FLAG_ENABLE))
            customers.push_back(&customer);
    }
    return customers;
}

void SecondGameManager::CarryOverRegulars(const std::vector<CustomerData*>& customers) {
    // Finds are reset first, so customers from an earlier choice don't remain. The loop then
    // writes every customer, and those not chosen lose their completed conditions too.
    HumanManager::ResetCustomerFinds();
    for (CustomerData& customer : Data::customerData) {
        const bool comes = std::ranges::count(customers, &customer) > 0;
        if (comes && !Player().customer_find[customer.id_]) Finds::DiscoverCustomer(customer.id_);
        customer.condition_complete_.fill(comes);
        customer.regular_info_ = comes ? CustomerData::CUSTOMER_ID_REGULAR : CustomerData::CUSTOMER_ID_ITIGEN;
    }
    Player().carryOverRegularCustomer_l = customers;
}

// Asks for another flag than GetPreviousRegulars, so the two lists can differ. Each call reads the
// record anew, also when only the number is wanted.
std::vector<int> SecondGameManager::GetCarryOverRegularCustomers() const {
    const std::vector<bool> regular = CarryOver::Read().regular;
    std::vector<int> ids;
    for (const CustomerData& customer : Data::customerData) {
        if (regular[customer.id_] && customer.Check(CustomerData::FLAG_CAN_TRANSFER_SECOND_GAME))
            ids.push_back(customer.id_);
    }
    return ids;
}

void SecondGameManager::RegistSelectBonus(const std::vector<bool>& isSelect,
                                          const std::vector<SecondGameBonusData*>& secondGameBonusList) {
    // Cleared first, so that a new choice replaces the former one and isn't added to it.
    carryOverSelected_ = {};
    carryOverBonus_ = {};
    for (std::size_t i = 0; i < isSelect.size(); i++) {
        // The two lists run in parallel, and a row is fetched even where it isn't selected, so the
        // bonus list must be at least as long as isSelect. Ids from MAX_ID on are skipped because
        // they would index past the arrays.
        const Bonus& bonus = *port::At(secondGameBonusList, i);
        if (!isSelect[i] || bonus.id_ >= Bonus::MAX_ID) continue;
        carryOverSelected_[bonus.id_] = true;
        // Two chosen rows of 30 for the same id make 60. For the other kinds a second choice
        // changes nothing.
        if (kBonusKinds[bonus.id_].addsUp) carryOverBonus_[bonus.id_] += bonus.bonus_;
    }
    Trace(u"Total bonus type  = ", std::ranges::count(carryOverSelected_, true));
    for (int id = 0; id < Bonus::MAX_ID; id++) {
        if (carryOverSelected_[id]) Trace(kBonusKinds[id].name, u"  Bonus ", carryOverBonus_[id]);
    }
}

void SecondGameManager::ApplySecondGameParam() {
    Inheritance(*this).Apply();
}

}  // namespace game

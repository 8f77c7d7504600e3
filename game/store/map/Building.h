#pragma once

#include "base/types/FlagSet.h"
#include "framework/map/TfBuilding.h"
#include "game/Prelude.h"
#include "game/data/ChipModel.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

namespace game {

class Entrance;
class GameMap;
class Customer;
class Human;
class ItemData;
class MapChip;
class ProductData;
class ShelfGradeData;
class ShelfTypeData;

/// All that a building carries beside its place and its model.
struct BuildingState {
    static constexpr int TOTAL_MAX_SELL_PRODUCT = 12, kRows = 3;
    static constexpr int ID_NONE = -1, USER_NONE = -1;
    enum Flag : int {
        FLAG_REGIEQUIP_INIT_CHANGE = 1,
        FLAG_INIT_PRODUCT_SETTING_EFFECT = 2,
        FLAG_SLOT_COMPLETED = 4,
        FLAG_SLOT_AVAILABLE = 8,
        FLAG_MONTHLY_EMERGENCY_PURCHASE = 16,
        FLAG_HAS_DEMAND_PRODUCT = 32
    };

    std::int64_t uId_ = -1;   // among all buildings of the game
    Ref<Entrance> entrance_;  // the door, of entrances only
    int entrance_frame_ = 0;  // left while somebody passes
    FlagSet<Flag> flag_;
    int building_number = -1;  // among those of its model, from 0
    Text altName_ = u"";
    int Lxi_ = 0, Tyi_ = 0;  // the left column and the top row that it covers

    // People
    int sale_duration_cnt = 0;
    int inChargeClerkId_ = -1;
    std::array<int, 4> userSpace{USER_NONE, USER_NONE, USER_NONE, USER_NONE};
    int chip_numCustomer = 0;  // since the last reward
    int chip_TotalCustomer = 0;
    std::vector<int> movingCustomerIds_;  // on their way to it
    int noClerkAttendFrame_ = 0;          // that somebody has waited for a cashier

    // Slots, row by row: each vector has totalSellProduct_ entries
    int totalSellProduct_ = 0;
    std::vector<int> sellProductId;  // -1: empty
    std::vector<int> charm, quality, income, purchase;
    std::vector<int> stock_max, stock;
    std::vector<bool> isNowProductSetting_;
    std::vector<int> product_setting_cnt_;  // frames left
    int effect_cnt_ = 0;                    // left of the effect after a setting

    // The back room
    int monthly_restockLeft_ = 0;  // delivered, and waiting for the slots
    int monthly_purchase_ = 0;     // ordered each month by hand
    int monthly_stockBeforeRestock_ = 0, monthly_deliveredPurchase_ = 0;
    int lastMonthDisposalNum_ = 0;
    int monthlyRestockCnt_ = 0;  // not saved

    // Bonuses
    int bonusBuildCharm_ = 0, bonusPatternCharm_ = 0, bonusAltShelfCharm_ = 0, bonusAltShelfQuality_ = 0;
    int bonus_num = 0;
    /// The special racks of each row; how many there are is the size of its list.
    std::array<std::vector<int>, kRows> spRackIdList_;
    /// Each entry is the total of all racks.
    std::array<int, kRows> spCharmSum_{}, spQualitySum_{}, spIncomeSum_{};
    bool showSpRackEffect_ = false;
    /// The look of a shelf whose products are all of one special type; -1: none.
    int altImgId_ = -1, altSebId_ = -1, altFrame_ = -1, altTypeId_ = -1;

    /// [0 this year, 1 the last][month]
    using Report = std::array<std::array<int, 4>, 2>;
    Report report_month_plus{}, report_month_minus{}, report_month_heart{}, report_month_customer{},
        report_month_sellCount{};

    // Registers
    int equipmentId_ = -1;  // -1 nothing, 0 the register proper, else a row of the equipment
    int equipment_number_ = -1;
    std::vector<class Building*> tmp_nearbyRegiEquip_l;  // the map takes demolished ones out
    std::array<bool, 4> isClose_{};                      // by shift
};

/// A shelf, a register, a facility, a door or anything else that stands on a store's map. Who remembers one
/// for longer than a step keeps its uId_, or a Ref (`Self(building)`) and asks IsDisposed.
///
/// Where a slot or a row may be -1, that means the whole building.
class Building : public TfBuilding, public BuildingState {
  public:
    enum class SETTING_TYPE { NONE, ADDNEW, CHANGE, REMOVE, SWAP, TEMPLATE };
    enum class DIR { UP, RIGHT, DOWN, LEFT, MAX };
    /// By width, from 1.
    static constexpr std::array<int, 4> NUM_USEPOINT{1, 1, 1, 2};
    static constexpr int GOALPOS_TENANTUSE_BUYITEM = 0, GOALPOS_TENANTUSE_PRIREGI = 1,
                         GOALPOS_TENANTUSE_REGI = 2;

    // --- What it is (Building.cpp) -----------------------------------------------------------------------

    /// Never null for one that stands on a map.
    ChipModel* Model() const noexcept {
        return Core() ? static_cast<ChipModel*>(Core()->chipModel_) : nullptr;
    }
    ChipModel* GetModel() const noexcept { return Model(); }
    /// ChipModel::TYPE_*, or -1.
    int Type() const noexcept { return Core() ? Core()->type_ : -1; }
    GameMap* map_() const noexcept;
    int MapId() const noexcept;
    /// The anchor.
    MapChip* GetMapChip() const;
    static ResourceManager* GetResource();

    bool IsRival() const noexcept { return Check(ChipModel::FLAG_RIVAL); }
    bool IsShelf() const noexcept { return Type() == ChipModel::TYPE_SHELF; }
    bool IsRegister() const noexcept { return Type() == ChipModel::TYPE_REGISTER; }
    bool IsEntrance() const noexcept {
        return Type() == ChipModel::TYPE_ENTRANCE_FRONT || Type() == ChipModel::TYPE_ENTRANCE_SIDE;
    }
    // The two-cell register is both.
    bool IsCashRegister() const noexcept {
        return IsRegister() && (equipmentId_ == 0 || IsTwoCellRegister());
    }
    bool IsRegiEquipment() const noexcept {
        return IsRegister() && (equipmentId_ > 0 || IsTwoCellRegister());
    }
    bool IsTwoCellRegister() const noexcept { return ModelId() == ChipModel::ID_2MASK_REGISTER; }
    /// In the present shift.
    bool IsClosedNow() const;

    void Init(TfMap* map, int xi, int yi) override;
    using TfBuilding::SetModelId;
    bool SetModelId(int id, int frame) override;
    /// Unless it has one.
    void TakeUid();
    /// Once it has been placed: an id, its name and empty slots.
    void Init();
    void InitParameter();
    void UpdateTotalSellProduct();
    /// Empties the slot.
    void InitSellProduct(int slot);
    void SetInitPurchase();
    /// Works the slots' values and the bonuses out anew; with mapUpdate also the store's lists.
    void SetParamData(bool mapUpdate);

    int GetTotalSellProduct() const noexcept { return totalSellProduct_; }
    int GetSellProductColumn() const;
    int GetSellProductRow() const;
    /// Null for none.
    ShelfTypeData* GetShelfType() const;
    /// Of one slot.
    int GetMaxStock() const;
    // Translated
    Text GetBuildingName() const;
    /// The name that the player gave it, or its model's in the language of the moment.
    Text GetAltName() const;
    Text GetRegiEquimentName() const;
    Text GetRewardText() const;
    Text GetUseTypeText() const;

    int GetUpkeep() const override;
    PointF GetFukidashiPosition() const override;

    // --- Its place and look (BuildingLife.cpp) -----------------------------------------------------------

    bool IsNowProductSetting() const noexcept;
    int GetTotalProductSettingFrame() const;
    void SetPlacementCharmBonus();
    int GetChipLeftXi() const;
    int GetChipTopYi() const;
    void SetBuildingLeftTopLocation();
    /// One entry for each chip of the lot that has a building, its own included.
    std::vector<Building*> GetSurroundBuildingList(int range) const;
    /// True when altImgId_ has changed.
    bool UpdateShelfAppearance();
    /// How many slots hold each type and each sub-type.
    std::vector<int> GetSummaryProductType() const;
    std::vector<int> GetSummaryProductSubType() const;

    // --- Goods (BuildingStock.cpp) -----------------------------------------------------------------------

    std::vector<ProductData*> GetSellingProductList() const;
    int CountEmptySellProduct() const noexcept;
    /// Never for the rival's.
    bool isNoProductSetShelf(int row = -1) const;
    /// Also without any product.
    bool isOutOfStockShelf(int row = -1) const;
    bool IsFullShelf(bool ignoreStock) const;
    /// The customer has bought all that it sells.
    bool IsDuplicateSellProduct(const Customer& human) const;
    bool CanApplyItem(const ItemData& item) const;
    bool HasItemReward() const;
    /// How far a sign that calls the player stands above the chip: clear of the one that says what is out.
    int GetSignLift() const;
    /// It has a product and is at most 95 % full.
    bool NeedsRestock(int slot) const;

    void RemoveSellingProduct(int productId);
    void Proc_lost(int /*slot*/) {}
    /// From the back room onto the slots.
    void RestockProduct();
    /// A delivery, which is paid.
    void Proc_productUpkeep();
    int GetMonthlyPurchaseNum() const;
    Text GetMonthlyPurchaseText(bool withUnit) const;
    /// Returns the units thrown away.
    int DisposeStock();
    static int CalcStockDisposalNum(int stock);
    static int GetStockDisposalRate();

    // --- Money (BuildingMoney.cpp) -----------------------------------------------------------------------

    int GetIncome(int slot) const;
    int GetPurchase(int slot) const;
    /// As it would be with one product more and one less.
    int GetPurchaseAverage(const ProductData* add = nullptr, const ProductData* remove = nullptr) const;
    int GetProductSettingPayment(SETTING_TYPE setType, int slot, int productId, bool fullPurchase) const;
    void Proc_payment(int payment) const;
    void Proc_purchase(int slot, bool fullPurchase) const;
    /// Books a sale.
    void Proc_report(int sale);
    void AddMonthlySellCount(int buyNum);
    void Proc_upkeep();
    void Update_month();
    void Update_year();
    /// The income of a month of this year; -1: the present one.
    int GetReportMonth(int month) const;
    int GetReportYear(int year) const;

    // --- Charm and quality (BuildingCharm.cpp) -----------------------------------------------------------

    int GetCharm(int slot = -1) const;
    int GetCharmBonus() const;
    int BonusDemandCharm() const;
    /// As that customer feels it.
    int GetCharmCustomerBase(int customerId, int slot) const;
    int GetQuality(int slot = -1) const;
    // Of the products alone
    int GetBaseTotalCharm() const;
    int GetBaseTotalQuality() const;
    ShelfGradeData& GetCharmGrade() const;
    ShelfGradeData& GetBaseCharmGrade() const;
    ShelfGradeData& GetQualityGrade() const;
    ShelfGradeData& GetBaseQualityGrade() const;

    // --- People (BuildingUse.cpp) ------------------------------------------------------------------------

    bool isFreeSpace() const;
    int GetTotalQueue() const;
    int GetTotalCustomerInChip() const;
    void CntCustomer();
    void AddMovingCustomer(const Human* human);
    void RemoveMovingCustomer(const Human* human);
    int GetMovingCustomersNum() const noexcept { return static_cast<int>(movingCustomerIds_.size()); }
    void ClearCustomers() noexcept { movingCustomerIds_.clear(); }
    /// Frees the use points and the queue, and forgets who is on the way.
    void ReleasePlaces();
    /// The same, and those people look for something else to do.
    void ClearHuman();
    /// The equipment beside a register that can sell now.
    std::vector<Building*> GetBuyableRegiList() const;

    bool isGetReward() const;
    bool isGetMoney() const;
    /// The caller adds it to the money.
    int GetRewardMoney(bool anim) const;
    /// Pays what so many users have earned, or sends the customer to further shelves; counts anew.
    void GetReward(Customer* customer);
    // Level and experience are the model's.
    int GetRequireExp(int level = -1) const;
    bool Ch_levelUp() const;
    void LevelUp(bool popup) const;
    void AddExp() const;

    /// Carries on for one that it replaces.
    void Clone(const Building& b);

  protected:
    void OnUpdate() override;
    void OnBuildEnd() override;
    void OnDestructEnd() override;
    void OnSerialize(OutputStream& stream) const override;
    void OnDeserialize(InputStream& stream) override;

  private:
    const ShelfTypeData* SlotLayout() const;
    /// And books it under a PlayerData::REPORTTYPE_*.
    void Pay(std::int64_t price, int category) const;
    void UpdateProductSetting();
    void WatchCashier();
    Point RewardPosition() const;
    void CheckLoaded() const;
};

}  // namespace game

// What the player does on the shop floor.
#include "game/save/S.h"
#include "game/business/ProductUpgrade.h"
#include "game/map/GameMap.h"
#include "game/map/MapManager.h"
#include "game/map/Purchasing.h"
#include "game/player/CElapsedTime.h"
#include "game/player/PlayerData.h"
#include "game/screens/main/GameForm.h"
#include "game/screens/reward/SubFormUseItemConfirm.h"
#include "game/screens/shelf/SubFormChipProductSetting.h"
#include "game/screens/shelf/SubFormChipSelectProduct.h"
#include "game/screens/stock/SubFormPurchaseSelect.h"
#include "game/shell/GameView.h"
#include "tests/game/playthrough/AutoPlayer.h"

namespace game::playthrough {
namespace {

std::vector<Building*> Shelves() {
    return MapManager::GetInstance().GetShelfList(S::CurrentMapId, true);
}

bool IsAskedFor(const ProductData& product) {
    const PlayerData& player = PlayerData::GetInstance();
    return std::ranges::any_of(Data::customerData, [&](const CustomerData& customer) {
        return (customer.regularProductId1_ == product.id_ || customer.regularProductId2_ == product.id_) &&
               player.customer_find[customer.id_] && !customer.IsRegular() &&
               (customer.area_ == -1 || customer.area_ == player.CurrentArea().id_);
    });
}

int WorthOf(const ProductData& product) {
    return product.GetIncome() + 20 * product.type_level_ + (IsAskedFor(product) ? 1000 : 0);
}

/// Those that would fit such a shelf and stand on none, the best first.
std::vector<const ProductData*> WaitingProducts(const ChipModel& model) {
    std::set<int> onSale;
    for (const Building* shelf : Shelves())
        onSale.insert(shelf->sellProductId.begin(), shelf->sellProductId.end());
    std::vector<const ProductData*> waiting;
    for (const ProductData& product : Data::productData) {
        if (PlayerData::GetInstance().product_find[product.id_] && !onSale.contains(product.id_) &&
            model.flag_temperature_ & 1 << product.temperature_ &&
            std::ranges::count(model.sellProductType_, product.type_) > 0)
            waiting.push_back(&product);
    }
    std::ranges::stable_sort(waiting, std::greater(), [](const ProductData* p) { return WorthOf(*p); });
    return waiting;
}

/// By slot. A product gives way only to one that is clearly better.
std::map<int, const ProductData*> PlanSlots(const Building& shelf) {
    std::vector<int> worth;
    for (const int id : shelf.sellProductId)
        worth.push_back(id == -1 ? 0 : WorthOf(Data::productData[id]) * 5 / 4);
    std::map<int, const ProductData*> plan;
    std::int64_t money = S::Money() - 30'000;
    for (const ProductData* product : WaitingProducts(*shelf.Model())) {
        const auto worst = std::ranges::min_element(worth);
        money -= product->moneyChallenge_ + product->GetPurchase() * shelf.GetMaxStock();
        if (worst == worth.end() || *worst >= WorthOf(*product) || money < 0) break;
        *worst = std::numeric_limits<int>::max();
        plan[static_cast<int>(worst - worth.begin())] = product;
    }
    return plan;
}

/// Found, in stock and affordable.
std::vector<const ChipModel*> ModelsAtHand(int type, std::int64_t ideas) {
    std::vector<const ChipModel*> models;
    for (const ChipModel& model : Data::chipModel) {
        if (model.type_ == type && PlayerData::GetInstance().chipModel_find[model.id_] &&
            model.category_ <= ChipModel::CATEGORY_OTHER && model.build_price_ <= ideas &&
            MapManager::GetInstance().GetBuildingStock(model.id_, S::CurrentMapId) != 0)
            models.push_back(&model);
    }
    return models;
}

}  // namespace

void AutoPlayer::TidyUp() {
    hands.ZoomOut();
    if (GameForm::Map().hasRestockableShelf()) hands.game.TapValue(TfGameView::KEYID_USER3);
    for (const int sign : {GameView::VALUE_SLOT_BUTTON, GameView::VALUE_TREASURE_BUTTON}) {
        if (Hands::IsPlaying() && hands.TapSign(sign)) hands.ReturnToStore();
    }
    for (const MapChip* chip : std::vector(GameForm::Map().floorList_)) {
        if (!chip->HasGarbage() || chip->flag_ & MapChip::FLAG_CLEAN_ON_PROCESS) continue;
        if (!hands.TapSign(GameView::VALUE_GARBAGE_BUTTON) && !chip->GetBuilding())
            hands.TapWorld(chip->GetCenter());
        if (!Hands::IsPlaying()) return;
    }
}

void AutoPlayer::RestockDryShelves() {
    if (CElapsedTime::GetHour() >= 20) return;
    for (const Building* shelf : Shelves()) {
        if (shelf->isNoProductSetShelf() || !shelf->isOutOfStockShelf() || shelf->monthly_restockLeft_ > 0 ||
            shelf->flag_ & Building::FLAG_MONTHLY_EMERGENCY_PURCHASE ||
            EmergencyPurchase::GetPrice(*shelf) > S::Money())
            continue;
        hands.TapWorld(shelf->GetMapChip()->GetCenter());
        hands.Reach("Instock");
        hands.Button(Key::_0);
        hands.ReturnToStore();
    }
}

void AutoPlayer::SetPurchaseAddition() {
    if (CElapsedTime::GetHour() != 22) return;
    const int units = PlayerData::GetInstance().GetSellProductNum(S::Month(), S::CurrentMapId);
    const int wanted = std::max<int>(units * 3 / 100 / std::ssize(Shelves()) * 10, 40);
    if (std::abs(wanted - S::AutoPurchaseAdditionNum()) < 20) return;
    hands.OpenMenu(MenuData::PURCHASE);
    const auto purchase = hands.Reach<SubFormPurchaseSelect>("PurchaseSelect");
    for (int taps = 0; taps < 100 && purchase->autoAdditionNum_ != wanted; ++taps)
        hands.Button(purchase->autoAdditionNum_ < wanted ? Key::_3 : Key::_2);
    hands.Button(Key::_0);
}

// --- Building ----------------------------------------------------------------------------------------------

bool AutoPlayer::Build(const ChipModel& model) {
    const std::optional<Location> cell = plan_.FindCell(model);
    if (!cell) return false;
    hands.OpenMenu(MenuData::BUILD);
    if (!hands.Place(model, *cell)) {
        plan_.Avoid(*cell);
        throw Interrupted{"the cell couldn't be chosen"};
    }
    if (model.type_ == ChipModel::TYPE_SHELF)
        PutProducts(*GameForm::Map().GetBuildingFromLocation(cell->Xi, cell->Yi));
    return true;
}

void AutoPlayer::BuildShelf() {
    const auto fill = [](const ChipModel* model) {
        const ShelfTypeData& type = Data::shelfTypeData[model->shelfType_];
        const int slots = type.column_ * type.row_,
                  waiting = static_cast<int>(WaitingProducts(*model).size());
        return waiting < 2 ? 0 : 100 * std::min(waiting, slots) + slots;
    };
    for (int built = 0; built < 4 && S::Money() > 50'000; ++built) {
        const auto models = ModelsAtHand(ChipModel::TYPE_SHELF, S::Idea());
        const auto best = std::ranges::max_element(models, {}, fill);
        if (best == models.end() || fill(*best) == 0 || !Build(**best)) return;
        hands.ReturnToStore();
    }
}

/// Registers first, then what makes customers stay, then what brings ideas, then what is talked about.
void AutoPlayer::BuildFacility() {
    const MapManager& maps = MapManager::GetInstance();
    const int shelves = maps.GetTotalShelf(S::CurrentMapId);
    if (std::ssize(maps.GetCashRegisterList(S::CurrentMapId)) <= shelves / 5) {
        for (const ChipModel* model : ModelsAtHand(ChipModel::TYPE_REGISTER, SpareIdeas())) {
            if (Build(*model)) return;
        }
    }
    const auto indoors = maps.FindBuildings(S::CurrentMapId, [](const Building& b) {
        return b.Type() == ChipModel::TYPE_FACILITY && b.Check(ChipModel::FLAG_INDOOR);
    });
    auto models = ModelsAtHand(ChipModel::TYPE_FACILITY, SpareIdeas() - 5);
    std::ranges::stable_sort(models, std::greater(), [](const ChipModel* model) {
        return std::pair(model->rewardType_, model->topic_up_);
    });
    for (const ChipModel* model : models) {
        const bool isWanted = model->Check(ChipModel::FLAG_INDOOR)
                                  ? (model->rewardType_ == ChipModel::REWARD_HASHIGO ||
                                     (std::ssize(indoors) < shelves * 2 / 3 && model->HasUseReward())) &&
                                        maps.GetTotalBuilding(model->id_, S::CurrentMapId) == 0
                                  : model->topic_up_ > 2;
        if (isWanted && Build(*model)) return;
    }
}

// --- Products ----------------------------------------------------------------------------------------------

void AutoPlayer::OpenShelf(const Building& shelf) {
    hands.ReturnToStore();
    hands.TapWorld(shelf.GetMapChip()->GetCenter());
    if (Hands::TopName() == "Instock") {
        hands.Reach("Instock");
        hands.Button(Key::_1);
    } else if (Hands::TopName() == "BuildRegi2") {
        hands.Reach("BuildRegi2");
        hands.Button(Key::USER1);
    }
    // The tap may have hit its neighbour: the pages lead to all.
    const auto page = hands.Reach<SubFormChipProductSetting>("ChipProductSetting");
    const auto order = MapManager::GetInstance().GetShelfListSorted(S::CurrentMapId, true);
    for (int turns = 0; turns < page->maxPage_ && order.at(page->pageNum_) != &shelf; ++turns)
        hands.Button(page->keyIdPageRight_);
}

void AutoPlayer::PutProducts(const Building& shelf) {
    using Choice = SubFormChipSelectProduct;
    const auto choice = hands.Reach<Choice>("ChipSelectProduct");
    for (const auto& [slot, product] : PlanSlots(shelf)) {
        hands.Reach("ChipSelectProduct");
        const int tab = choice->productTabName_[1] == ProductData::TAB_NAME[product->tab_] ? 1 : 0;
        if (tab != choice->selectProductTypeIndex_) hands.screen.TapButton(tab == 0 ? Key::_0 : Key::_1);
        if (slot != choice->sellProductIndex_) hands.screen.TapRow(Choice::kSlotList, slot);
        hands.screen.TapRow(Choice::kProductList,
                            RowWith(choice->rows_, product->img_, &Choice::Row::productImg_));
    }
    hands.Reach("ChipSelectProduct");
    if (choice->nothingAdded_) return;
    hands.Button(Key::USER1);
    hands.Reach("ChipSelectProduct");
    hands.Button(Key::USER2);
}

void AutoPlayer::FillShelves() {
    for (const Building* shelf : Shelves()) {
        if (shelf->IsNowProductSetting() || PlanSlots(*shelf).empty()) continue;
        OpenShelf(*shelf);
        hands.Button(Key::USER2);
        PutProducts(*shelf);
        hands.ReturnToStore();
    }
}

void AutoPlayer::RaiseLevels() {
    const auto cost = [](const Building* shelf, int levels) {
        const std::vector<ItemData*> choices = ProductUpgrade::GetChoices(*shelf);
        if (choices.empty() || ProductUpgrade(*shelf, *choices.back()).IsUseNumOver(levels - 1))
            return std::numeric_limits<std::int64_t>::max();
        return ProductUpgrade(*shelf, *choices.back()).CalcLevelUpMoney(levels);
    };
    const auto meanLevel = [&](const Building* shelf) {
        const std::vector<ProductData*> products = shelf->GetSellingProductList();
        if (cost(shelf, 1) == std::numeric_limits<std::int64_t>::max()) return ProductData::MAX_LV;
        int sum = 0;
        for (const ProductData* product : products)
            sum += product->lv_;
        return sum / static_cast<int>(products.size());
    };
    const Building* lowest = std::ranges::min(Shelves(), {}, meanLevel);
    int levels = 0;
    while (levels < 30 && cost(lowest, levels + 1) <= SpareMoney() * 8 / 10)
        ++levels;
    if (levels == 0 || (levels < 5 && CElapsedTime::GetHour() % 6 != 2)) return;

    OpenShelf(*lowest);
    hands.Button(Key::USER1);
    const auto upgrade = hands.Reach<SubFormUseItemConfirmSub>("UseItemConfirm");
    // Items come before money, and one is used now and then.
    for (int taps = 0; taps < 20 && !upgrade->showMoneyBox_ && CElapsedTime::GetHour() % 6 != 5; ++taps)
        hands.Button(Key::_3);
    for (int taps = 1; taps < levels && upgrade->showMoneyBox_; ++taps)
        hands.Button(Key::_1);
    hands.Button(Key::USER1);
}

}  // namespace game::playthrough

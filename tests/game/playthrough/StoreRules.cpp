// What the player does on the shop floor.
#include "game/state/S.h"
#include "game/player/PlayerData.h"
#include "game/screens/main/GameForm.h"
#include "game/screens/reward/SubFormUseItemConfirm.h"
#include "game/screens/shelf/SubFormChipProductSetting.h"
#include "game/screens/shelf/SubFormChipSelectProduct.h"
#include "game/screens/stock/SubFormPurchaseSelect.h"
#include "game/shell/GameView.h"
#include "game/state/CElapsedTime.h"
#include "game/store/business/ProductUpgrade.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"
#include "game/store/map/Purchasing.h"
#include "tests/game/playthrough/AutoPlayer.h"
#include "tests/game/playthrough/Purse.h"

namespace game::playthrough {
namespace {

/// Found, in stock and affordable.
std::vector<const ChipModel*> ModelsAtHand(int type, std::int64_t ideas) {
    std::vector<const ChipModel*> models;
    // The price limit counts as affordable: with 10 ideas a model of build price 10 is kept and
    // one of 11 isn't. The pointers lead into Data::chipModel itself.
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
    // Play is checked again before each sign, because the restocking key or the sign before may
    // have opened a screen.
    for (const int sign : {GameView::VALUE_SLOT_BUTTON, GameView::VALUE_TREASURE_BUTTON}) {
        if (Hands::IsPlaying() && hands.TapSign(sign)) hands.ReturnToStore();
    }
    // The loop walks a copy, so whatever a tap does to the floor's own list can't upset it.
    for (const MapChip* chip : std::vector(GameForm::Map().floorList_)) {
        if (!chip->HasGarbage() || chip->flag_.Has(MapChip::FLAG_CLEAN_ON_PROCESS)) continue;
        // The garbage sign is tried first. Only when there is none to tap, and no building covers
        // the chip, is the floor itself tapped.
        if (!hands.TapSign(GameView::VALUE_GARBAGE_BUTTON) && !chip->GetBuilding())
            hands.TapWorld(chip->GetCenter());
        // A tap that has led out of the store ends the round, and the garbage left over waits for
        // the next call.
        if (!Hands::IsPlaying()) return;
    }
}

void AutoPlayer::RestockDryShelves() {
    if (CElapsedTime::GetHour() >= 20 || purse::IsTruckDue()) return;
    for (const Building* shelf : Shelves()) {
        // Passed over are shelves without products, with goods or restocks left, with an emergency
        // purchase already made this month, or too dear. FreeMoney is asked anew for each shelf,
        // so what an earlier one has cost can count.
        if (shelf->isNoProductSetShelf() || !shelf->isOutOfStockShelf() || shelf->monthly_restockLeft_ > 0 ||
            shelf->flag_.Has(Building::FLAG_MONTHLY_EMERGENCY_PURCHASE) ||
            EmergencyPurchase::GetPrice(*shelf) > purse::FreeMoney())
            continue;
        hands.TapWorld(shelf->GetMapChip()->GetCenter());
        if (Hands::TopName() != "Instock") {  // something stands before it
            hands.ReturnToStore();
            continue;
        }
        hands.Reach("Instock");
        hands.Button(Key::_0);
        hands.ReturnToStore();
    }
}

void AutoPlayer::SetPurchaseAddition() {
    if (CElapsedTime::GetHour() != 23) return;
    const int units = PlayerData::GetInstance().GetSellProductNum(S::Month(), S::CurrentMapId);
    // Dividing before multiplying by 10 gives steps of ten, and 40 is the least. With 1000 units
    // and 6 shelves: 30, then 5, then 50. With 900 units: 27, then 4, then 40.
    const int wanted = std::max<int>(units * 3 / 100 / std::ssize(Shelves()) * 10, 40);
    if (wanted == S::AutoPurchaseAdditionNum) return;
    hands.OpenMenu(MenuData::PURCHASE);
    const auto purchase = hands.Reach<SubFormPurchaseSelect>("PurchaseSelect");
    // The taps are limited to 100, so a number that can't be met exactly doesn't keep the player
    // here. What has been reached by then is confirmed.
    for (int taps = 0; taps < 100 && purchase->autoAdditionNum_ != wanted; ++taps)
        hands.Button(purchase->autoAdditionNum_ < wanted ? Key::_3 : Key::_2);
    hands.Button(Key::_0);
}

// --- Building ----------------------------------------------------------------------------------------------

bool AutoPlayer::Build(const ChipModel& model) {
    // False means only that there is no room. A cell that was found but couldn't be chosen is
    // noted in the plan, so that it is avoided later, and the whole undertaking is broken off by
    // the exception.
    const std::optional<Location> cell = plan_.FindCell(model);
    if (!cell) return false;
    hands.OpenMenu(MenuData::BUILD);
    if (!hands.Place(model, *cell)) {
        plan_.Avoid(*cell);
        throw Interrupted{"the cell couldn't be chosen"};
    }
    // A new shelf is filled without OpenShelf: FillChosenShelf expects the placement to have led
    // to the choice of products.
    if (model.type_ == ChipModel::TYPE_SHELF)
        FillChosenShelf(*GameForm::Map().GetBuildingFromLocation(cell->Xi, cell->Yi));
    return true;
}

void AutoPlayer::BuildShelf() {
    // Money, models and assortment are looked up anew in each round, since the shelf just built
    // and filled changes all three. Only the best model is tried; if it is worth nothing or has no
    // room, the building ends.
    for (int built = 0; built < 4 && purse::FreeMoney() > 20'000; ++built) {
        const auto models = ModelsAtHand(ChipModel::TYPE_SHELF, S::Idea());
        if (models.empty()) return;
        const Assortment goods(Cares());
        const auto worth = [&](const ChipModel* model) { return goods.WorthOfNewShelf(*model); };
        const ChipModel* best = std::ranges::max(models, {}, worth);
        if (worth(best) == 0 || !Build(*best)) return;
        hands.ReturnToStore();
    }
}

/// Registers first, then what makes customers stay, then what brings ideas, then what is talked about.
void AutoPlayer::BuildFacility() {
    const MapManager& maps = MapManager::GetInstance();
    const int shelves = maps.GetTotalShelf(S::CurrentMapId);
    // The division rounds down, so up to 4 shelves need one register, 5 to 9 need two and 10 need
    // three. If no register can be built, the facilities below still get their turn.
    if (std::ssize(maps.GetCashRegisterList(S::CurrentMapId)) <= shelves / 5) {
        for (const ChipModel* model : ModelsAtHand(ChipModel::TYPE_REGISTER, purse::SpareIdeas())) {
            if (Build(*model)) return;
        }
    }
    const auto indoors = maps.FindBuildings(S::CurrentMapId, [](const Building& b) {
        return b.Type() == ChipModel::TYPE_FACILITY && b.Check(ChipModel::FLAG_INDOOR);
    });
    // Five ideas more are held back here than for a register.
    auto models = ModelsAtHand(ChipModel::TYPE_FACILITY, purse::SpareIdeas() - 5);
    // The highest reward type comes first, and topic_up_ decides between equals. Being stable, the
    // sort leaves full ties in the order of the model table.
    std::ranges::stable_sort(models, std::greater(), [](const ChipModel* model) {
        return std::pair(model->rewardType_, model->topic_up_);
    });
    for (const ChipModel* model : models) {
        // Indoors a model is wanted once at most, and those with a use reward only while
        // facilities are fewer than two thirds of the shelves: with 10 shelves the limit is 6.
        // REWARD_HASHIGO is exempt from that limit. Outdoors the same model may be built again.
        const bool isWanted = model->Check(ChipModel::FLAG_INDOOR)
                                  ? (model->rewardType_ == ChipModel::REWARD_HASHIGO ||
                                     (std::ssize(indoors) < shelves * 2 / 3 && model->HasUseReward())) &&
                                        maps.GetTotalBuilding(model->id_, S::CurrentMapId) == 0
                                  : model->topic_up_ > 2;
        // One facility a call. A wanted model without room gives way to the next in order.
        if (isWanted && Build(*model)) return;
    }
}

// --- Products ----------------------------------------------------------------------------------------------

void AutoPlayer::OpenShelf(const Building& shelf) {
    // What stands before it may take the tap. Then another shelf will do, since the pages lead to all.
    std::vector<const Building*> doors{&shelf};
    std::ranges::copy(Shelves(), std::back_inserter(doors));
    for (const Building* door : doors) {
        hands.ReturnToStore();
        hands.TapWorld(door->GetMapChip()->GetCenter());
        const std::set<std::string> pages{"Instock", "BuildRegi2", "ChipProductSetting"};
        if (pages.contains(Hands::TopName())) break;
    }
    if (Hands::TopName() == "Instock") {
        hands.Reach("Instock");
        hands.Button(Key::_1);
    } else if (Hands::TopName() == "BuildRegi2") {
        hands.Reach("BuildRegi2");
        hands.Button(Key::USER1);
    }
    const auto page = hands.Reach<SubFormChipProductSetting>("ChipProductSetting");
    const auto order = MapManager::GetInstance().GetShelfListSorted(S::CurrentMapId, true);
    // The page number serves as an index into the sorted list, so both must have the same order.
    // No more than maxPage_ turns are made.
    for (int turns = 0; turns < page->maxPage_ && order.at(page->pageNum_) != &shelf; ++turns)
        hands.Button(page->keyIdPageRight_);
}

void AutoPlayer::PutProducts(const Assortment::Plan& plan) {
    using Choice = SubFormChipSelectProduct;
    const auto choice = hands.Reach<Choice>("ChipSelectProduct");
    for (const auto& [slot, product] : plan) {
        hands.Reach("ChipSelectProduct");
        const int tab = choice->productTabName_[1] == ProductData::TAB_NAME[product->tab_] ? 1 : 0;
        // Tab and slot are tapped only if they aren't chosen yet. The tab must come before the
        // row, because the product is looked up by its picture among the rows on show.
        if (tab != choice->selectProductTypeIndex_) hands.screen.TapButton(tab == 0 ? Key::_0 : Key::_1);
        if (slot != choice->sellProductIndex_) hands.TapRow(Choice::kSlotList, slot);
        hands.TapRow(Choice::kProductList, RowWith(choice->rows_, product->img_, &Choice::Row::productImg_));
    }
    hands.Reach("ChipSelectProduct");
    // With nothing added there is nothing to confirm. The screen stays open, and leaving it is up
    // to the caller, as Rearrange does.
    if (choice->nothingAdded_) return;
    hands.Button(Key::USER1);
    hands.Reach("ChipSelectProduct");
    hands.Button(Key::USER2);
}

void AutoPlayer::FillChosenShelf(const Building& shelf) {
    PutProducts(Assortment(Cares()).PlanSlots(shelf));
}

void AutoPlayer::Rearrange(const Building& shelf, const Assortment::Plan& plan) {
    OpenShelf(shelf);
    hands.Button(Key::USER2);
    PutProducts(plan);
    hands.ReturnToStore();
}

void AutoPlayer::FillShelves() {
    Assortment goods(Cares());
    for (const Building* shelf : Shelves()) {
        const Assortment::Plan plan = goods.PlanSlots(*shelf);
        if (shelf->IsNowProductSetting() || plan.empty()) continue;
        Rearrange(*shelf, plan);
        // The shelf just changed alters what the store sells, so the next plans start from a fresh
        // assortment.
        goods = Assortment(Cares());
    }
}

void AutoPlayer::RaiseLevels() {
    // The highest number stands for a shelf that can't be raised so far. It exceeds any budget, so
    // the count of levels below stops there.
    const auto cost = [](const Building* shelf, int levels) {
        const std::vector<ItemData*> choices = ProductUpgrade::GetChoices(*shelf);
        if (choices.empty() || ProductUpgrade(*shelf, *choices.back()).IsUseNumOver(levels - 1))
            return std::numeric_limits<std::int64_t>::max();
        return ProductUpgrade(*shelf, *choices.back()).CalcLevelUpMoney(levels);
    };
    // The mean is rounded down: levels 3 and 4 give 3. Shelves that can't be raised count as
    // MAX_LV, so that the search for the lowest prefers others.
    const auto meanLevel = [&](const Building* shelf) {
        const std::vector<ProductData*> products = shelf->GetSellingProductList();
        if (cost(shelf, 1) == std::numeric_limits<std::int64_t>::max()) return ProductData::MAX_LV;
        int sum = 0;
        for (const ProductData* product : products)
            sum += product->lv_;
        return sum / static_cast<int>(products.size());
    };
    const Building* lowest = std::ranges::min(Shelves(), {}, meanLevel);
    const std::int64_t budget = purse::SpareMoney() * 8 / 10;
    int levels = 0;
    while (levels < 30 && cost(lowest, levels + 1) <= budget)
        ++levels;
    // Fewer than five levels are bought only in the hours 2, 8, 14 and 20; five or more at once
    // are worth a visit at any hour.
    if (levels == 0 || (levels < 5 && CElapsedTime::GetHour() % 6 != 2)) return;

    OpenShelf(*lowest);
    hands.Button(Key::USER1);
    const auto upgrade = hands.Reach<SubFormUseItemConfirmSub>("UseItemConfirm");
    // Items come before money.
    for (int uses = 0; !upgrade->showMoneyBox_ && uses < 20; ++uses) {
        const bool helps = std::ranges::any_of(upgrade->rows_, &SubFormUseItemConfirm::Row::showToLv_);
        hands.Button(helps ? Key::USER1 : Key::_3);
        hands.Reach("UseItemConfirm");
    }
    // Counting starts at 1 because one level is chosen already: four levels take three taps.
    for (int taps = 1; taps < levels && upgrade->showMoneyBox_; ++taps)
        hands.Button(Key::_1);
    hands.Button(Key::USER1);
}

}  // namespace game::playthrough

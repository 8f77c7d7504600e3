/*
 * Works on the current map directly, through construction, shelf data and the manager of people,
 * so a store has to be open. Building and selling keep the order of steps that the game data
 * needs, and FindGhost then compares the places buildings hold with what their people are doing.
 */
#include "tests/support/game/StoreKit.h"

#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/map/Construction.h"

#include <stdexcept>

namespace support::store {

using namespace game;  // NOLINT

GameMap& Map() {
    return MapManager::GetInstance().currentMap_();
}

Building* Place(int modelId, const Location& cell, int rotation) {
    const ChipModel& model = Data::chipModel[modelId];
    const int frame = rotation == -1 ? model.frame_ : port::At(model.rotation_->Frames, rotation);
    if (!Construction::IsBuildPossible(model, cell, frame)) return nullptr;
    // Paid only after the rules have agreed, so a refused place changes nothing and PlaceAnywhere
    // can try cell after cell.
    AppData::AddIdea(model.build_price_);
    return Construction::Build(model, cell, frame);
}

Building& PlaceAnywhere(int modelId) {
    for (int yi = 0; yi < Map().Height(); ++yi) {
        for (int xi = 0; xi < Map().Width(); ++xi) {
            if (Building* building = Place(modelId, {xi, yi})) return *building;
        }
    }
    throw std::runtime_error("there is no room");
}

bool Move(Building& building, const Location& to) {
    // Keeps the way the building faces. When it doesn't fit, it stays where it is.
    const int frame = building.GetMapChip()->Frame();
    const bool fits = Construction::CanMoveTo(building, to, frame);
    if (fits) Construction::Move(building, to, frame);
    return fits;
}

void Demolish(Building& building) {
    // People are let go while the building still stands, and the equipment list is set last, on a
    // map without it.
    building.ClearHuman();
    Map().Destruct(*building.GetMapChip(), false);
    Map().SetNearbyRegiEquipList();
}

void Sell(Building& shelf, const std::vector<int>& products) {
    // Slots without a product hold -1. With 5 products for 3 slots the first 3 are sold.
    std::ranges::fill(shelf.sellProductId, -1);
    std::copy_n(products.begin(), std::min(products.size(), shelf.sellProductId.size()),
                shelf.sellProductId.begin());
    // Comes before the stock is copied from its maximum, which is read for the new products.
    shelf.SetParamData(true);
    shelf.stock = shelf.stock_max;
    shelf.monthly_restockLeft_ = shelf.Model()->init_purchase_;
}

void SellAnything(Building& shelf) {
    std::vector<int> products;
    for (const ProductData& product : Data::productData) {
        if (PlayerData::GetInstance().product_find[product.id_] &&
            Contains(shelf.Model()->sellProductType_, product.type_))
            products.push_back(product.id_);
    }
    // May hand over more products than there are slots; Sell cuts the list.
    Sell(shelf, products);
}

int StepsUntilHour(int hour) {
    const int now = static_cast<int>(S::ElapsedTime() % CElapsedTime::MONTH_FRAME);
    // If an hour had 10 frames and a month 240, hour 5 seen from frame 35 gives 50 - 35 - 1 = 14
    // steps, up to frame 49. Adding a month keeps the sum from being negative, so at frame 50 the
    // result is 239.
    return (hour * CElapsedTime::HOUR_FRAME - now - 1 + CElapsedTime::MONTH_FRAME) %
           CElapsedTime::MONTH_FRAME;
}

Ref<Customer> Invite(int customerId) {
    return HumanManager::GetInstance().CreateCustomer(S::CurrentMapId, Data::customerData[customerId], true,
                                                      nullptr, true);
}

std::string Describe(const Human& h) {
    const Location at = h.GetLocation();
    const auto* clerk = dynamic_cast<const Clerk*>(&h);
    return Concat(u"person ", h.id_, u" of kind ", h.type_, u" at ", at.Xi, u",", at.Yi, u" task ",
                  h.task_->Current(), u" work ", clerk ? clerk->cl_task_ : 0, u" flags ", int{h.flag_}, u"/",
                  int{h.flag_move_}, u"/", clerk ? int{clerk->flag_cl_} : 0)
        .ToUtf8();
}

std::string FindGhost() {
    const HumanManager& people = HumanManager::GetInstance();
    for (const Building* building : Map().Buildings()) {
        const auto ghost = [&](const char* place, int id) {
            // Nobody may have that id any more; the text then ends with the number.
            const Ref<Human> holder = people.GetHumanFromId(S::CurrentMapId, id);
            return place + (" of " + building->ToString().ToUtf8()) + " is held for " + std::to_string(id) +
                   (holder ? ": " + Describe(*holder) : "");
        };
        const auto isAfterIt = [&](int id) {
            // A place with -1 is free. Any other must belong to a person who exists, has this
            // building as target and still has a task.
            const Ref<Human> human = id == -1 ? nullptr : people.GetHumanFromId(S::CurrentMapId, id);
            return id == -1 || (human && human->Target() == building && !human->task_->Empty());
        };
        for (const int id : building->GetMapChip()->procession_) {
            if (!isAfterIt(id)) return ghost("a place in the queue", id);
        }
        for (const int id : building->userSpace) {
            if (!isAfterIt(id)) return ghost("a use point", id);
        }
        for (const int id : building->movingCustomerIds_) {
            if (!isAfterIt(id)) return ghost("a place on the way", id);
        }
        if (building->inChargeClerkId_ == -1 || building->IsRival()) continue;
        const Ref<Clerk> clerk = people.GetClerk(building->inChargeClerkId_);
        // A clerk may be in charge without heading there, so either the noted building or the
        // target is enough.
        if (!clerk || clerk->isInvisible() ||
            (clerk->inChargedBuildingUid_ != building->uId_ && clerk->Target() != building))
            return ghost("the work", building->inChargeClerkId_);
    }
    return "";
}

}  // namespace support::store

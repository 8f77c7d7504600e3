/*
 * Takes a product type from the payment to its next level. StartDevelop pays and sets
 * lvUpTimeLeft_, Update lowers it by one per call, and TypeLevelUp runs when it reaches 0. A value
 * of 0 also means that nothing is being developed. StartDevelop checks nothing itself, so CanLvUp
 * should be asked first.
 */
#include "game/store/business/TypeDevelopManager.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/store/Finds.h"

namespace game {
namespace {

// There is one price for each step, so three prices lead from level 0 to level 3.
int TopLevelOf(const TypeData& type) {
    return static_cast<int>(type.levelUp_cost_.size());
}

}  // namespace

TypeDevelopManager& TypeDevelopManager::GetInstance() {
    static TypeDevelopManager instance;
    return instance;
}

bool TypeDevelopManager::IsOffered(int typeId) {
    return typeId != TypeData::OUTDOOR_FACILITY && typeId != TypeData::INDOOR_FACILITY;
}

bool TypeDevelopManager::IsMaxLv(int typeId) const {
    const TypeData& type = Data::typeData[typeId];
    return type.lv_ >= TopLevelOf(type);
}

bool TypeDevelopManager::CanLvUp(int typeId) const {
    return !IsMaxLv(typeId) && PlayerData::GetInstance().type_find_[typeId] &&
           Data::typeData[typeId].lvUpTimeLeft_ == 0;
}

int TypeDevelopManager::GetDevelopingNum() const {
    return static_cast<int>(
        std::ranges::count_if(Data::typeData, [](const TypeData& type) { return type.lvUpTimeLeft_ > 0; }));
}

int TypeDevelopManager::GetDevelopFrame(int typeId) const {
    const TypeData& type = Data::typeData[typeId];
    // The hours go from devTime_[0] at level 0 to devTime_[1] at the last level that can still
    // rise, which is level 4 when the top is 5.
    return CElapsedTime::HOUR_FRAME * Util::RateConvert(type.lv_, 0, TopLevelOf(type) - 1,
                                                        port::At(type.devTime_, 0),
                                                        port::At(type.devTime_, 1), true);
}

int TypeDevelopManager::GetDevelopPercent(int typeId) const {
    // The scale is reversed: the full time left gives 0 and no time left gives 100. The level
    // stays the same during development, so the full time does too.
    return Util::RateConvert(Data::typeData[typeId].lvUpTimeLeft_, 0, GetDevelopFrame(typeId), 100, 0, true);
}

void TypeDevelopManager::StartDevelop(int typeId) {
    TypeData& type = Data::typeData[typeId];
    // The current level is the index of the next step's price; at the top level there is none.
    AppData::SubIdea(port::At(type.levelUp_cost_, type.lv_));
    type.lvUpTimeLeft_ = GetDevelopFrame(typeId);
}

void TypeDevelopManager::Update() {
    for (TypeData& type : Data::typeData) {
        // The countdown comes last in the condition, so idle types aren't lowered below 0 and the
        // level rises once, on the step from 1 to 0.
        if (type.lvUpTimeLeft_ > 0 && !IsMaxLv(type.id_) && --type.lvUpTimeLeft_ == 0) TypeLevelUp(type.id_);
    }
}

void TypeDevelopManager::TypeLevelUp(int typeId) {
    TypeData& type = Data::typeData[typeId];
    type.lv_ = std::min(type.lv_ + 1, TopLevelOf(type));
    type.lvUpTimeLeft_ = 0;
    // The new level must be set before this, or the last type to reach its top would be missed.
    if (std::ranges::all_of(Data::typeData, [&](const TypeData& each) { return IsMaxLv(each.id_); }))
        PlayerData::GetInstance().flg_game.Set(PlayerData::GAME_ALL_TYPEDATA_LV_MAX);

    ScriptEvent::ExecEvent(EventData::TYPE_DEV_FINSH);
    screens::Open(screens::Dev{typeId});
    if (type.ideaCategory_ != TypeData::IDEA_CATEGORY_PRODUCT) return;
    screens::Open(screens::DevGetProduct{typeId});
    for (const ProductData& product : Data::productData) {
        // Products of lower levels are included, so ones that were found earlier are passed on
        // again.
        if (product.type_ == typeId && product.type_level_ <= type.lv_) Finds::DiscoverProduct(product.id_);
    }
}

}  // namespace game

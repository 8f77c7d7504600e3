/*
 * Holds the short methods of several tables that do more than store values. Some bring loaded
 * state back into its valid range, some derive a value from other tables, and some set things up
 * for a new game or at the start. Those that read Data need the tables concerned to be filled
 * first.
 */
#include "framework/world/TfFukidashi.h"
#include "game/data/Data.h"
#include "game/shell/Util.h"

namespace game {

std::array<ShelfTypeData::Look, 9> ShelfTypeData::Looks() const {
    // The last value is the frame, -1 for the four types that have no frame field. The array size
    // must match the number of rows: with a larger size the rest would be filled with zeros
    // without an error.
    return {{
        {TypeData::DRINK, drinkShelfImg_, drinkSehlfSeb_, -1},
        {TypeData::GIFTCARD, cardShelfImg_, cardShelfSeb_, -1},
        {TypeData::FANTASY, fantasyShelfImg_, fantasyShelfSeb_, -1},
        {TypeData::UMBREALLA, umbrellaShelfImg_, umbrellaShelfSeb_, -1},
        {TypeData::BUN, steamShelfImg_, steamShelfSeb_, steamShelfFrame_},
        {TypeData::FRIED, friedShelfImg_, friedShelfSeb_, friedShelfFrame_},
        {TypeData::ROASTED, roastedShelfImg_, roastedShelfSeb_, roastedShelfFrame_},
        {TypeData::TAKEOUT, takeoutShelfImg_, takeoutShelfSeb_, takeoutShelfFrame_},
        {TypeData::ODEN, odenShelfImg_, odenShelfSeb_, odenShelfFrame_},
    }};
}

void TypeData::OnDeserialized() {
    // The upper bound is the number of costs itself, as each cost leads to one more level: three
    // costs allow levels 0 to 3.
    lv_ = std::clamp(lv_, 0, static_cast<int>(levelUp_cost_.size()));
}

void UmbrellaData::OnInitAllData() {
    const auto found = std::find_if(Data::umbrellaData.begin(), Data::umbrellaData.end(),
                                    [](const UmbrellaData& row) { return row.Check(FLAG_DEFAULT); });
    // The first row with the flag wins. Without one, DefaultUmbrellaId keeps the value it had.
    if (found != Data::umbrellaData.end()) DefaultUmbrellaId = found->id_;
}

int CustomerGroupData::GetGroupAppearRate() const {
    // The sum is clamped, not the parts: 80 with a bonus of 30 gives 100.
    return std::clamp(
        appearRate_ + Data::customerData[customer_].itemBonus_[ItemData::CUSTOMER_GROUP_APPEAR_RATE], 0, 100);
}

void CompeData::Serialize(OutputStream& stream) const {
    StreamUtil::WriteVersion(stream, 1);
    BaseData::Serialize(stream);
}

void CompeData::Deserialize(InputStream& stream) {
    // Must be read before the base part, as Serialize writes it first; otherwise the base would
    // take the version for its own data.
    const auto version = StreamUtil::ReadVersion(stream);
    BaseData::Deserialize(stream);
}

void CompeData::OnDeserialized() {
    // Ranks run from 1 to RIVAL::MAX + 1, and anything else, 0 included, becomes -1.
    if (LastRank < 1 || LastRank > RIVAL::MAX + 1) LastRank = -1;
}

void FukidashiData::SetFukidashiData() {
    for (const FukidashiData& row : Data::fukidashiData)
        TfFukidashi::Regist(row.text, row.color, static_cast<BalloonStyles>(row.style), 0);
}

int FukidashiSetData::GetRandomFukidashiId() const {
    int roll = Util::Random(100);
    for (std::size_t i = 0; i < rate_.size(); i++) {
        // Takes each rate off in turn until the roll falls below zero. With rates 50 and 30, a
        // roll of 60 goes to 10, then -20, and picks the second id. A roll of 85 ends at 5 and
        // gives -1, so rates that sum to less than 100 leave a chance of no id.
        roll -= rate_[i];
        if (roll < 0) return port::At(fukidashiId_, i);
    }
    return -1;
}

void TutorialData::OnDeserialized() {
    tutorialState_ = std::clamp(tutorialState_, NOT_EXECUTE, COMPLETE);
}

void RegularRewardData::NewGame() {
    BaseData::NewGame();
    // An unlimited reward starts with UNLIMIT here too, so the counter isn't always a number of
    // pieces.
    availableNumLeft_ = availableNum_;
}

}  // namespace game

/*
 * Keeps the litter and presents lying in one store and the cleanliness that follows from them.
 * Customers counted by UpdateCustomerNum trigger CreateGarbage, which takes a piece from a limited
 * stock of each size and puts it on a tile; RemoveGarbage returns the piece to the stock.
 * Cleanliness is the maximum less the value of the litter, and is adjusted with each piece and
 * recounted every hour. Presents use the same tiles but leave stock and cleanliness alone. Init
 * must run for a store before litter can fall, unless a saved record is read.
 */
#include "game/store/business/GarbageManager.h"

#include "base/graphics/Graphics.h"
#include "base/resources/Seb.h"
#include "base/text/Language.h"
#include "game/data/Data.h"
#include "game/data/SaveStream.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/resid/Res.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "game/store/map/MapManager.h"
#include "game/store/map/MyEffect.h"
#include "game/store/people/Customer.h"
#include "game/store/people/HumanManager.h"
#include "resid/chip.h"

#include <numeric>

namespace game {
namespace {

// Turns GARBAGE_BONUS_MINUTES into frames for the freshness test in GetIdea.
constexpr int kFramesAMinute = CElapsedTime::HOUR_FRAME / 60;

int Dirtiness(int garbageType) {
    // Litter types start at 1 and the table at 0, so type 1 reads entry 0. Callers must pass
    // litter only, not a present or an empty tile.
    return port::At(Define::GARBAGE_VALUE, garbageType - 1);
}

bool MayLitter(const Customer& customer) {
    const int home = customer.c_data_->area_;
    // A customer without a home area is never held back by the area bonus.
    return !customer.flag_.Has(Human::FLAG_IN_TOILET) &&
           (home == -1 || !port::At(MapManager::GetInstance().customerAreaStopDropGarbageBonus, home));
}

/// -1 when there is none for the job.
int DrawPresentFor(int job) {
    // Presents for other jobs keep a place with weight 0, so that the drawn index still points at
    // the right record and can be used as its id. Rates are clamped: -5 counts as 0 and 150 as
    // 100.
    std::vector<int> weights;
    for (const PresentData& present : Data::presentData)
        weights.push_back(present.job_ == job || present.job_ == -1 ? std::clamp(present.appearRate_, 0, 100)
                                                                    : 0);
    return Util::RandomChoice(weights);
}

void ShowTap(const MapChip& chip, int rewardType, int itemId, int amount, bool byTapClean) {
    const Point center = chip.GetCenter();
    MyEffect::AddStoreTap(center.X - GameMap::SIZE_W / 2, center.Y - GameMap::SIZE_H / 2,
                          chip.GetGroundHeight(), 0, rewardType, itemId, amount, byTapClean);
}

/// The bar that tells of a present: its row of the popup table, and what it names.
struct PresentBar {
    int popup = -1;
    Text what = u"";
};

PresentBar HandOver(const PresentData& present, const Point& at, int mapId) {
    PlayerData& player = PlayerData::GetInstance();
    const int amount = present.rewardValue_;
    // Ideas and points are also recorded for the store and add to the fever; items and money are
    // not. An unknown type gives nothing and leaves popup at -1, which keeps GetPresent from
    // showing a bar.
    switch (present.type_) {
        case PresentData::ITEM:
            MyEffect::AddItem(at.X - 14, at.Y, 0, 0, present.item_, amount, mapId);
            Finds::ReceiveItem(present.item_, amount);
            return {PopupData::PRESENT_ITEM, Language::LT(Data::itemData[present.item_].name_)};
        case PresentData::MONEY:
            MyEffect::AddSurplus(at.X - 3, at.Y, 0, amount, mapId, true);
            AppData::AddMoney(amount, true);
            return {PopupData::PRESENT_MONEY, u"<pic=money>"};
        case PresentData::IDEA:
            MyEffect::AddIdea(at.X - 3, at.Y, 0, 0, amount, mapId);
            AppData::AddIdea(amount, true);
            player.RegistIdeaGet(mapId, amount);
            player.AddFeverPoint(PlayerData::FEVERID_IDEAGET, 0);
            return {PopupData::PRESENT_IDEA, u"<pic=idea>"};
        case PresentData::POINT:
            MyEffect::AddKpoint(at.X - 3, at.Y, 0, 0, amount, mapId);
            AppData::AddKPoint(amount, true);
            player.RegistKPointGet(mapId, amount);
            player.AddFeverPoint(PlayerData::FEVERID_KPOINTGET, 0);
            return {PopupData::PRESENT_ITEM, u"<pic=kPoint>"};
        default:
            return {};
    }
}

}  // namespace

int GarbageManager::AreaSize() const {
    const AreaData* area = Data::areaData.Find(PlayerData::GetInstance().GetAreaId(parent_->MapId()));
    // Without an area record the size is 0, which selects the small budget.
    return area ? area->areasize_ : 0;
}

void GarbageManager::Init() {
    // Maps that are not stores keep their values untouched.
    if (parent_->MapId() < 0 || parent_->MapId() >= CountStores()) return;
    constexpr std::array kBudgets{Define::AREA_GARBAGE_SMALL, Define::AREA_GARBAGE_MEDIUM,
                                  Define::AREA_GARBAGE_LARGE};
    availableGarbageTypeNum_ = port::At(kBudgets, AreaSize());
    maxGarbage_ = Util::Sum(availableGarbageTypeNum_);
    // The maximum is the value of the whole stock: counts 10, 5 and 2 with values 1, 3 and 5 would
    // give 10 + 15 + 10 = 35. Cleanliness thus reaches 0 when every piece lies on the floor.
    cleanliness_ = maxCleanliness_ = std::inner_product(
        availableGarbageTypeNum_.begin(), availableGarbageTypeNum_.end(), Define::GARBAGE_VALUE.begin(), 0);
    nextCustomerCnt_ = GetNextCustomerCnt();
}

// --- Cleanliness -----------------------------------------------------------------------------------------

void GarbageManager::UpdateHour() {
    // The recount comes first, so that the average records the fresh percentage.
    RecalculateCleanliness();
    RecordAverageCleanliness();
}

void GarbageManager::UpdateYear() {
    // Sum and count are reset together, since the average is their quotient.
    S::TotalCleanliness = 0;
    S::CleanlinessRecordCount = 0;
}

// Rebuilds the count and the cleanliness from the tiles themselves. The stock of each size is not
// rebuilt, so it depends on CreateGarbage and RemoveGarbage staying in balance.
void GarbageManager::RecalculateCleanliness() {
    garbageNum_ = 0;
    cleanliness_ = maxCleanliness_;
    const Rect& store = parent_->storeRect;
    parent_->ForMapChips({store.X + 1, store.Y + 1, store.Width - 1, store.Height - 1},
                         [&](const MapChip& chip) {
                             // Presents lie on tiles too, but are not dirt.
                             if (!IsGarbage(chip.garbageType_)) return;
                             garbageNum_++;
                             cleanliness_ -= Dirtiness(chip.garbageType_);
                         });
}

void GarbageManager::RecordAverageCleanliness() {
    S::TotalCleanliness += getMapCleanPercent();
    ++S::CleanlinessRecordCount;
    if (Config::DEBUG)
        Trace(u"[清潔度記録] 累計清潔度 ", S::TotalCleanliness(), u" %, 記録回数 ",
              S::CleanlinessRecordCount(), u", 平均清潔度 ", GetAverageCleanliness(), u" %");
}

int GarbageManager::getMapCleanPercent() const {
    return Util::RateConvert(cleanliness_, 0, maxCleanliness_, 0, 100, true);
}

int GarbageManager::GetAverageCleanliness() const {
    // With no records yet the result is 0, which avoids a division by zero.
    return S::CleanlinessRecordCount < 1 ? 0 : S::TotalCleanliness / S::CleanlinessRecordCount;
}

// --- What falls ------------------------------------------------------------------------------------------

int GarbageManager::GetNextCustomerCnt() const {
    // The 1 makes the full offset reachable: a base of 10 with an offset of 5 gives 10 to 15
    // customers.
    return port::At(Define::NEXT_GARBAGE_COUNT, AreaSize()) +
           Util::Random(port::At(Define::NEXT_GARBAGE_COUNT_OFFSET, AreaSize()) + 1);
}

void GarbageManager::UpdateCustomerNum() {
    // From 3, two calls only count down and the third goes on and draws a new interval. A counter
    // already below 1 stays there and nothing falls.
    if (nextCustomerCnt_ < 1 || --nextCustomerCnt_ > 0) return;
    nextCustomerCnt_ = GetNextCustomerCnt();
    const int cans = int{parent_->hasIndoorTrashcan()} + int{parent_->hasOutdoorTrashcan()};
    // Without a trashcan the drop is always tried. Otherwise the chance is entry 0 for one kind of
    // can and entry 1 for both.
    if (cans == 0 || Util::Hits(Define::NEXT_GARBAGE_HAS_TRASHCAN_DROP_RATE[cans - 1])) CreateGarbage();
}

int GarbageManager::GetGarbageType(ADD_TYPE addType) const {
    if (addType == ADD_TYPE::PRESENT) return GARBAGE_TYPE::PRESENT;
    if (addType == ADD_TYPE::RARE_PRESENT) return GARBAGE_TYPE::RARE_PRESENT;
    const int fever = PlayerData::GetInstance().flg_fever ? 2 : 1;
    // A stock below zero counts as empty, so no weight is negative.
    const auto left = [&](int size) { return std::max(availableGarbageTypeNum_[size], 0); };
    // Each size is weighted by what is left of it, so a used-up size cannot be drawn. Fever
    // doubles medium and large: 6, 3 and 1 left become weights 6, 6 and 2. Adding SMALL turns the
    // index into a type.
    return Util::RandomChoice(
               std::array{left(SMALL_INDEX), left(MEDIUM_INDEX) * fever, left(LARGE_INDEX) * fever}) +
           GARBAGE_TYPE::SMALL;
}

/// Only where clerks clean, so that nothing lies for good.
MapChip* GarbageManager::ChipToDropOn(const Customer& human) const {
    auto* chip = static_cast<MapChip*>(human.GetMapchip());
    // The customer's own tile is used if it is empty and belongs to the floor list; otherwise a
    // tile near it is asked for. Off the map the result is null, so callers must check it.
    if (!chip || (!chip->HasGarbage() && Contains(parent_->floorList_, chip))) return chip;
    return parent_->GetNextNearMapchip(*chip);
}

bool GarbageManager::CreateGarbage() {
    auto customers =
        HumanManager::GetInstance().GetCustomerList(parent_->MapId(), Human::STORE_TYPE::PLAYERONLY, true);
    // Those who may not litter leave the list before the draw and do not affect it.
    std::erase_if(customers, [](const Ref<Customer>& customer) { return !MayLitter(*customer); });
    if (customers.empty()) return false;
    const Ref<Customer> culprit = IListExtension::Random(customers);
    // Tested after the draw: a chosen customer with this bonus cancels the drop, and nobody else
    // is picked instead.
    if (culprit->c_data_->itemBonus_[ItemData::STOP_DROP_GARBAGE] > 0) return false;
    MapChip* chip = ChipToDropOn(*culprit);
    const int type = GetGarbageType(ADD_TYPE::GABAGE);
    if (!chip || type == GARBAGE_TYPE::NONE) return false;

    // Nothing is changed until all the checks have passed. These three tallies are the ones that
    // RemoveGarbage reverses and must stay in step with it.
    availableGarbageTypeNum_[type - 1]--;
    cleanliness_ -= Dirtiness(type);
    garbageNum_++;
    chip->AddGarbage(type, -1);
    constexpr Text kSizes[] = {u"SMALL", u"MEDIUM", u"LARGE"};
    Trace(u"Add gabage ", kSizes[type - 1], u"at x ", chip->Xi(), u" : y ", chip->Yi());
    return true;
}

bool GarbageManager::CreatePresent(const Customer& human, int forcePresentId) {
    // A forced id skips the draw by job, but the customer must still be in the store and out of
    // the toilet.
    const int present =
        forcePresentId != -1 ? forcePresentId : DrawPresentFor(Checked(human.c_data_).baseJob_);
    if (present == -1 || human.flag_.Has(Human::FLAG_IN_TOILET) || !human.IsInStore()) return false;
    MapChip* chip = ChipToDropOn(human);
    if (!chip) return false;
    chip->AddGarbage(GARBAGE_TYPE::PRESENT, present);
    Trace(u"Add Present ID ", present, u" at x ", chip->Xi(), u" : y ", chip->Yi());
    return true;
}

// --- Picking it up ---------------------------------------------------------------------------------------

int GarbageManager::GetGarbageFrames(const MapChip& chip) {
    // A date later than the present frame counts as age 0.
    return std::max(CElapsedTime::GetTotalFrame() - chip.garbageDate_, 0);
}

void GarbageManager::GetIdea(const MapChip& chip, bool addEffect, bool byTapClean) {
    const int age = GetGarbageFrames(chip);
    // At exactly the limit the bonus is already gone.
    const bool isFresh = age < Define::GARBAGE_BONUS_MINUTES * kFramesAMinute;
    const int ideas = Define::GABAGE_IDEA_GET[isFresh ? GARBAGE_IDEA_TYPE::BONUS : GARBAGE_IDEA_TYPE::NORMAL];
    Trace(u"GetIdea ideaNum = ", ideas, u", elapsed Frames = ", age);
    // The tap is shown before the test below, so it appears even when there is no idea to gain.
    if (addEffect) ShowTap(chip, PresentData::IDEA, -1, ideas, byTapClean);
    if (ideas < 1) return;
    const Point at = PointOn(chip, {{-3, 0}, {17, -20}, {27, -25}, {-3, 0}});
    MyEffect::AddIdea(at.X, at.Y, 0, 0, ideas, parent_->MapId());
    AppData::AddIdea(ideas, true);
    PlayerData::GetInstance().RegistIdeaGet(parent_->MapId(), ideas);
}

void GarbageManager::GetPresent(const MapChip& chip, const Clerk* finder, bool addEffect) {
    const PresentData* present = Data::presentData.Find(chip.presentId_);
    // A tile without a known present pays nothing. Neither this nor GetIdea clears the tile; that
    // is left to RemoveGarbage.
    if (!present) return;
    if (addEffect) ShowTap(chip, present->type_, present->item_, present->rewardValue_, false);
    const PresentBar bar =
        HandOver(*present, PointOn(chip, {{0, 0}, {20, -20}, {30, -25}, {0, 0}}), parent_->MapId());
    MainScreen* screen = MainScreen::Current();
    // The bar appears only for a present found by a clerk while the main screen exists.
    if (finder && screen && bar.popup != -1)
        screen->AddInfoBar(bar.popup, Concat(bar.what, u"\t", Util::Comma(present->rewardValue_)));
}

void GarbageManager::RemoveGarbage(MapChip* chip) {
    if (!chip || !chip->HasGarbage()) return;
    // The type is read before the tile is cleared, as it tells which stock gets the piece back. A
    // present skips this and is only taken off the tile.
    if (const int type = chip->garbageType_; IsGarbage(type)) {
        availableGarbageTypeNum_[type - 1]++;
        cleanliness_ += Dirtiness(type);
        garbageNum_--;
    }
    chip->RemoveGarbage();
}

void GarbageManager::DrawGarbage(Graphics& g, const MapChip& chip) const {
    const float depth = chip.GetDepth(DepthLayer::Normal) + 0.1f;
    if (const PresentData* present = Data::presentData.Find(chip.presentId_)) {
        // The box opens as the clerk bends over it.
        Seb& box = *Res::GetSeb(Res::Package::chip, present->boxSeb_);
        g.SetDepth(depth + Human::DEPTH_OFFSET_PRESENT);
        // The animation counter from 0 to 45 is spread over the box's frames: with 10 frames, 0
        // shows frame 0 and 45 shows frame 9.
        box.Draw(g, chip.X(), chip.Y(),
                 Util::RateConvert(chip.anim_frame_, 0, 45, 0, box.GetMaxFrame() - 1, true));
    } else {
        g.SetDepth(depth);
        Res::GetSeb(Res::RESCHIP_SEB::FLOOR_GARBAGE)
            ->Draw(g, chip.X(), chip.Y(), IsGarbage(chip.garbageType_) ? chip.garbageType_ - 1 : 0);
    }
}

// --- Its record ------------------------------------------------------------------------------------------

void GarbageManager::Serialize(OutputStream& stream) const {
    // Deserialize reads the same values in the same order, so both must change together.
    WriteValues(stream, maxGarbage_, garbageNum_, maxCleanliness_, cleanliness_, nextCustomerCnt_);
    WriteEach(stream, availableGarbageTypeNum_);
}

void GarbageManager::Deserialize(InputStream& stream) {
    Trace(u"[Garbage] deserialize");
    ReadValues(stream, maxGarbage_, garbageNum_, maxCleanliness_, cleanliness_, nextCustomerCnt_);
    ReadEach(stream, availableGarbageTypeNum_);
}

}  // namespace game

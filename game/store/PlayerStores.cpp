// How much each store is talked about, what is kept at hand about it, and the income log.

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/resid/Res.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/HumanManager.h"
#include "resid/uisozai.h"

namespace game {
namespace {

constexpr int kIncomeLogLength = 30;

/// fn(i) for one index, or for -1 for all below `count`.
template <class Fn>
void ForOneOrAll(int index, int count, Fn fn) {
    // An index outside the range, other than -1, calls nothing.
    for (int i = 0; i < count; i++) {
        if (index == -1 || index == i) fn(i);
    }
}

int DrawRemark(const ProductData& product) {
    std::vector<int> fitting;
    for (const LogData& remark : Data::logData) {
        // A remark with subtype -1 suits any product. If none fits, the result is -1, which
        // RegistCustomerLog takes as no remark.
        if (remark.subType_ == -1 || remark.subType_ == product.subType_) fitting.push_back(remark.id_);
    }
    return fitting.empty() ? -1 : IListExtension::Random(fitting);
}

}  // namespace

// --- Topics ------------------------------------------------------------------------------------------------

int PlayerData::GetMapTopic(int mapId, int topicType) const {
    return SaturatedInt(SumOver(mapId, CountStores(), [&](int store) {
        // A closed store counts as 0 even if topic values are still stored for it.
        return IsOpen(store) ? SumOf(map_topic_[store], topicType) : 0;
    }));
}

void PlayerData::SetMapTopic(int mapId, int type, int value) {
    port::At(port::At(map_topic_, mapId), type) = value;
}

void PlayerData::ResetMapTopic(int mapId) {
    port::At(map_topic_, mapId) = {};
    // Rises still waiting for their animation are dropped as well, otherwise they would be added
    // on top of the cleared values later.
    std::erase_if(offset_topic_l_, [&](const MapTopic& rise) { return rise.mapId == mapId; });
}

void PlayerData::AddMapTopic(int mapId, int type, int offset, bool flg_animate) {
    int& part = port::At(port::At(map_topic_, mapId), type);
    if (offset != 0) Trace(u"Map ", mapId, u" Add topic type ", type, u" = ", offset);
    // An animated rise only joins the queue, and the stored topic stays as it was until
    // UpdateMapTopicAnimation adds it. Falls and silent changes apply at once.
    if (offset > 0 && flg_animate)
        offset_topic_l_.push_back({mapId, type, offset});
    else
        Accumulate(part, offset);
}

void PlayerData::UpdateMapTopic(int mapId, int type, bool flg_animate) {
    ForOneOrAll(mapId, CountStores(), [&](int store) {
        const float charm = static_cast<float>(shelfTotalCharm_[store]);
        // Uses the charm last stored by UpdateMapShelfTotalCharm, so that has to run first. If the
        // multiplier were 20, a charm of 250 would give a topic of 50.
        const int byCharm = ToInt(charm * Define::MAP_SHELF_TOPIC_PERCENT_MULTIPLIER / 100);
        ForOneOrAll(type, TOPICTYPE::MAX, [&](int part) {
            // Only the charm part is worked out anew. For the others the target is the current
            // value, so an open store sees no change; a closed store reads as 0 and its parts fall
            // to 0.
            const int target = part == TOPICTYPE::BUILDING_CHARM ? byCharm : GetMapTopic(store, part);
            // A rise of the charm that still waits is contained in this one.
            if (part == TOPICTYPE::BUILDING_CHARM)
                std::erase_if(offset_topic_l_,
                              [&](const MapTopic& rise) { return rise.mapId == store && rise.type == part; });
            // Passes on the difference, not the target: from 30 to a target of 50 is a rise of 20.
            AddMapTopic(store, part, target - map_topic_[store][part], flg_animate);
        });
    });
}

void PlayerData::UpdateMapTopicAnimation() {
    if (offset_topic_l_.empty()) return;
    // The first call only loads the length of the animation, and later calls count it down. With a
    // length of 3 the rise lands on the fourth call. The counter then rests at 0, so the next
    // waiting rise loads it again.
    if (offset_topic_anim_frame_ <= 0) {
        offset_topic_anim_frame_ = Res::GetSeb(Res::RESUISOZAI_SEB::UNDER_POPULARITY_FLASH)->GetMaxFrame();
    } else if (--offset_topic_anim_frame_ == 0) {
        // Copied, because pop_back destroys the entry. The newest rise goes first.
        const MapTopic rise = offset_topic_l_.back();
        offset_topic_l_.pop_back();
        // Must not be animated, or the rise would go straight back into the queue and never be
        // added.
        AddMapTopic(rise.mapId, rise.type, rise.offset, false);
    }
}

void PlayerData::InitMapTopic(int mapId) {
    // Comes first, since it would wipe the parts set below.
    ResetMapTopic(mapId);
    SetMapTopic(mapId, TOPICTYPE::START, 1);
    Trace(u"Add 1 to topic type ", TOPICTYPE::START);
    SetMapTopic(mapId, TOPICTYPE::BUILDING_TOPIC,
                MapManager::GetInstance().SumBuildings(mapId, [](const Building& b) {
                    const int topic = b.Model()->topic_up_;
                    // Alliance buildings, those under construction and those with a topic below 1
                    // add nothing.
                    if (b.Type() == ChipModel::TYPE_ALLIANCE || b.IsConstructing() || topic < 1) return 0;
                    Trace(u"Add ", topic, u" to topic type ", TOPICTYPE::BUILDING_TOPIC, u" from ",
                          b.GetBuildingName());
                    return topic;
                }));
    UpdateMapTopic(mapId, TOPICTYPE::BUILDING_CHARM, false);
}

// --- What is kept at hand ----------------------------------------------------------------------------------

void PlayerData::UpdateMapSellingProduct(int mapId) {
    // Emptying the lists first leaves closed stores with none, because the loop below skips them.
    if (mapId == -1) sellProduct_ = {};
    ForOneOrAll(mapId, CountStores(), [&](int store) {
        if (!IsOpen(store)) return;
        sellProduct_[store] = MapManager::GetInstance().GetSellingProductList(-1, store);
        // Reads the list assigned just above, so the two lines can't be swapped.
        sellProductMaxQuality_[store] = GetMaxSellingProductQuality(store);
    });
}

void PlayerData::UpdateMapShelfTotalCharm(int mapId) {
    ForOneOrAll(mapId, CountStores(), [&](int store) {
        shelfTotalCharm_[store] =
            IsOpen(store) ? MapManager::GetInstance().GetTotalShelfCharm(store, true) : 0;
    });
}

void PlayerData::UpdateClerkTotalWill() {
    // Only the current store gets a value, and only if it is open; the rest stay at zero.
    clerkTotalWill_ = {};
    if (const int mapId = S::CurrentMapId; IsOpen(mapId))
        clerkTotalWill_[mapId] = HumanManager::GetInstance().GetClerkTotalWill(mapId);
}

void PlayerData::UpdateMapParameter() {
    Trace(u"---- UPDATE MAP PARAMETER ----");
    UpdateMapSellingProduct(-1);
    UpdateMapShelfTotalCharm(-1);
    UpdateClerkTotalWill();
    // Must follow the charm update, whose totals it turns into topic. All parts of the current
    // store are brought up to date, without animation.
    UpdateMapTopic(S::CurrentMapId, -1, false);
}

void PlayerData::InitPurchase(int mapId) {
    for (Building* shelf : MapManager::GetInstance().GetShelfList(mapId, true))
        shelf->SetInitPurchase();
}

// --- The income log and the popups -------------------------------------------------------------------------

void PlayerData::RegistCustomerLog(const Human& human, int income, int productId, int chipModelId) {
    RegistCustomerLog(human.mapId_, human.c_data_id, income, productId, chipModelId);
}

void PlayerData::RegistCustomerLog(int mapId, int customerId, int income, int productId, int chipModelId) {
    // An entry without a product gets no remark, and so never reaches the bottom bar.
    const int logId = productId == -1 ? -1 : DrawRemark(Data::productData[productId]);
    customer_logInfo_.push_back({GetAreaId(mapId), customerId, income, productId, chipModelId, logId});
    if (std::ssize(customer_logInfo_) > kIncomeLogLength) {
        customer_logInfo_.erase(customer_logInfo_.begin());
        // Removing the oldest entry moves the rest down by one, so the bar's index moves along to
        // stay on the same entry. If its own entry was the one removed, the index becomes -1 and
        // TryGetLog reports nothing.
        if (CurrentBottomBarCustomerLog) CurrentBottomBarCustomerLog->IndexInCustomerLogInfo--;
    }
    // The newest entry is the last one, and its index is taken after the trimming: 31 entries are
    // cut to 30, giving 29. An entry without a remark leaves the bar as it is.
    if (logId != -1)
        CurrentBottomBarCustomerLog = BottomBarCustomerLog{static_cast<int>(customer_logInfo_.size()) - 1};
}

void PlayerData::UpdateBottomBarCustomerLog() {
    if (!CurrentBottomBarCustomerLog) return;
    CurrentBottomBarCustomerLog->Update();
    // Checked right after the update, so a finished log is gone within the same call.
    if (CurrentBottomBarCustomerLog->IsFinished()) CurrentBottomBarCustomerLog.reset();
}

bool PlayerState::BottomBarCustomerLog::TryGetLog(IncomeLogInfo& log) const {
    const auto& entries = PlayerData::GetInstance().customer_logInfo_;
    const bool there = Lib::CheckLength(entries, IndexInCustomerLogInfo);
    // If the index no longer fits the log, the caller gets an empty entry rather than its old
    // contents.
    log = there ? entries[IndexInCustomerLogInfo] : IncomeLogInfo();
    return there;
}

void PlayerData::AddCustomerDreamPopup(int customerId, int dreamIndex, int productId) {
    dream_popup_l_.push_back({customerId, dreamIndex, productId});
}

void PlayerData::AddPlayerGarbagePopup(int rewardType, int itemId, int rewardValue) {
    garbage_popup_l_.push_back({rewardType, itemId, rewardValue});
}

void PlayerData::InitBuildingParameter(int mapId) {
    MapManager::GetInstance().ForBuildings(mapId, [](Building& building) { building.Init(); });
}

void PlayerData::Update_priMiddleWindow() {
    ChangeWeather();
    SetBusinessValue_middleWindow();
    HumanManager::GetInstance().ClerkSalaryPayment();
}

}  // namespace game

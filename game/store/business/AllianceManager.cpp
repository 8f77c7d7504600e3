/*
 * Leads partners from discovery to the end of a negotiation. Update tests the terms of those not
 * found yet and announces new ones, and GetAllianceList offers those that can be challenged. The
 * price is an opening cost plus the methods in the player's slots, and a partner's favourite
 * method has its own judgement and gain. Conclude marks a win and runs the reward scripts, while
 * ExecuteFailScript handles a loss. Gauge and flags are in the records of Data::allianceData, so
 * NewGame has to set them up there.
 */
#include "game/store/business/AllianceManager.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Screens.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"

#include <cmath>

namespace game {
namespace {

bool IsFavouriteMove(int allianceId, int negotiationId) {
    return Data::allianceData[allianceId].favoriteNegotiation_ == negotiationId;
}

}  // namespace

AllianceManager& AllianceManager::GetInstance() {
    static AllianceManager instance;
    return instance;
}

void AllianceManager::NewGame() {
    for (AllianceData& alliance : Data::allianceData) {
        alliance.currentValue_ = alliance.gaugeInit_;
        alliance.SetFlag2(alliance.Check(AllianceData::FLAG_INIT) ? AllianceData::FLAG2_FOUND
                                                                  : AllianceData::FLAG2_NEW);
    }
}

void AllianceManager::Update() {
    // The first hour belongs to the month's reports.
    const bool mayFind = CElapsedTime::GetHour() != 0;
    for (AllianceData& alliance : Data::allianceData) {
        if (mayFind && !alliance.isFound() && ScriptEvent::CheckTerm(alliance.termsScript_)) {
            // Set before the announcement; from now on isFound keeps the terms from being tested
            // again.
            alliance.SetFound(true);
            screens::PushOnTop(CreateAllianceTalkForm(alliance, AllianceData::TalkType::Find));
            screens::OpenOnTop(screens::NewAlliance{alliance.id_});
        }
        // Runs in the first hour too, and for partners that are not found yet.
        alliance.Update();
    }
}

std::vector<AllianceData*> AllianceManager::GetAllianceList() const {
    const int area = PlayerData::GetInstance().GetAreaId(S::CurrentMapId);
    std::vector<AllianceData*> list = RecordsOf(Data::allianceData, [&](const AllianceData& alliance) {
        return alliance.CanChallenge() && (alliance.appearArea_ == -1 || alliance.appearArea_ == area);
    });
    // Stable, so that both halves keep the order of the records.
    std::stable_partition(list.begin(), list.end(), std::mem_fn(&AllianceData::isFound));
    return list;
}

// --- Their buildings -------------------------------------------------------------------------------------

MapChip* AllianceManager::GetMapChip(int allianceId, int mapId) const {
    const int sheet = Data::allianceData[allianceId].chip_;
    MapChip* found = nullptr;
    MapManager::GetInstance().ForMaps(mapId, [&](const GameMap& map) {
        for (const Building* building : map.GetTypeMapChips(ChipModel::TYPE_ALLIANCE)) {
            if (!found && building->Model()->seb_ == sheet) found = building->GetMapChip();
        }
    });
    return found;
}

int AllianceManager::GetMapId(int allianceId) const {
    if (allianceId == -1) return -1;
    // Some partners have a building in every area.
    if (GetMapChip(allianceId, S::CurrentMapId)) return S::CurrentMapId;
    for (int mapId = 0; mapId < CountStores(); ++mapId) {
        if (PlayerData::GetInstance().map_find_[mapId] && GetMapChip(allianceId, mapId)) return mapId;
    }
    return -1;
}

int AllianceManager::GetAreaId(int allianceId) const {
    return PlayerData::GetInstance().GetAreaId(GetMapId(allianceId));
}

Ref<Clerk> AllianceManager::GetSupportClerk(int allianceId) const {
    const int mapId = GetMapId(allianceId);
    if (mapId == -1) return nullptr;
    // Takes the first clerk there on the BUSINESS task; the store and the task decide.
    for (const Ref<Clerk>& clerk : HumanManager::GetInstance().GetClerkList(mapId)) {
        if (clerk->cl_task_ == ClerkTaskData::BUSINESS) return clerk;
    }
    return nullptr;
}

int AllianceManager::GetAllianceId(const ChipModel& chip) const {
    // Matches by the building's sheet, the reverse of GetMapChip; if two partners share a sheet,
    // the first is named.
    for (const AllianceData& alliance : Data::allianceData) {
        if (alliance.chip_ == chip.seb_) return alliance.id_;
    }
    return -1;
}

// --- Negotiating -----------------------------------------------------------------------------------------

int AllianceManager::SastisfyJudge(int allianceId, int negotiationId) const {
    // JUDGE_DISLIKE is not given here: a method is either the favourite or normal.
    return IsFavouriteMove(allianceId, negotiationId) ? JUDGE_LIKE : JUDGE_NORMAL;
}

int AllianceManager::GetNegotiationOffsetValue(int allianceId, int negotiationId) const {
    const AllianceNegotiationData& move = Data::allianceNegotiationData[negotiationId];
    // The favourite's value replaces the plain one and is not added to it.
    return IsFavouriteMove(allianceId, negotiationId) ? move.favoritePlusValue_ : move.plusValue_;
}

// Gives one value per panel in the order of the ids, the favourite at one and a half times: 10
// becomes 15.
std::vector<int> AllianceManager::GetOffsetSastisfyValue(int allianceId,
                                                         std::span<const int> panelIds) const {
    std::vector<int> offsets;
    for (const int id : panelIds)
        offsets.push_back(
            ToInt(Data::allianceNegotiationData[id].addValue_ * (IsFavouriteMove(allianceId, id) ? 1.5 : 1)));
    // The log reads three entries, so a shorter list must not get there.
    if (std::ssize(offsets) >= MAX_COLLUMN)
        Trace(u"Offset value ", offsets[0], u" : ", offsets[1], u" : ", offsets[2]);
    return offsets;
}

// The table holds percents: 150 for the business grade gives a factor of 1.5.
float AllianceManager::GetBusniessMultipler() const {
    return static_cast<float>(port::At(Define::ECONOMY_ALLIANCE_COST_MULTIPLIER,
                                       PlayerData::GetInstance().GetBusinessGrade())) /
           100;
}

int AllianceManager::GetInitAllianceCost(int allianceId) const {
    // Halves go to the even neighbour: 1.5 times 3 is 4.5 and gives 4.
    return ToInt(std::nearbyint(GetBusniessMultipler() *
                                static_cast<float>(Data::allianceData[allianceId].negotiateCost_)));
}

int AllianceManager::CalcRequireCost(int allianceId, int panelNum) const {
    int cost = GetInitAllianceCost(allianceId);
    // Goes through the first slots, at most three; an id without a record costs nothing. An
    // opening cost of 1000 with slots of 200, none and 300 makes 1200 for a panelNum of 2 and 1500
    // for 3.
    for (int slot = 0; slot < std::min(panelNum, MAX_COLLUMN); ++slot) {
        const int id = PlayerData::GetInstance().negotiation_id_[slot];
        if (const AllianceNegotiationData* move = Data::allianceNegotiationData.Find(id))
            cost += move->requireMoney_;
    }
    return cost;
}

int AllianceManager::CalcSuccessRate(int allianceId) const {
    const AllianceData& alliance = Data::allianceData[allianceId];
    // The result is not limited to 100, and a gauge without a maximum gives 0.
    return alliance.gaugeMax_ > 0 ? alliance.currentValue_ * 100 / alliance.gaugeMax_ : 0;
}

float AllianceManager::GetGauge(const AllianceData& alliance, int value) {
    if (alliance.gaugeMax_ <= 0) return 0;
    return std::clamp(static_cast<float>(value) / static_cast<float>(alliance.gaugeMax_), 0.0f, 1.0f);
}

int AllianceManager::GetShownRate(const AllianceData& alliance, int value) {
    // Rounds where CalcSuccessRate cuts off: 997 of 1000 shows as 100 though the rate is 99, so
    // this number must not decide the full-gauge reward.
    return ToInt(std::nearbyint(GetGauge(alliance, value) * 100));
}

void AllianceManager::Pay(int allianceId, int presented) const {
    // The price is worked out from the slots, so they must still hold the presented methods.
    const int price = CalcRequireCost(allianceId, presented);
    AppData::SubMoney(price);
    Trace(u"SubMoney(", price, u"), nowPanel_ = ", presented);
}

void AllianceManager::Conclude(int allianceId) {
    AllianceData& alliance = Data::allianceData[allianceId];
    // Marked first, so that the scripts run with the partner already completed.
    alliance.SetCompleted(true);
    alliance.StartRevivalTimer();
    // The reward for a full gauge comes before the ordinary one and does not replace it.
    if (CalcSuccessRate(allianceId) >= 100) ExecuteSuccesRate100Script(allianceId);
    ExecuteSuccesScript(allianceId);
}

void AllianceManager::ExecuteSuccesScript(int allianceId) {
    const AllianceData& alliance = Data::allianceData[allianceId];
    ScriptEvent::ExecuteScript(alliance.execScriptSuccess_);
    screens::PushAboveAll(CreateAllianceTalkForm(alliance, AllianceData::TalkType::Success));
}

void AllianceManager::ExecuteSuccesRate100Script(int allianceId) {
    ScriptEvent::ExecuteScript(Data::allianceData[allianceId].execScriptSuccessRate100_);
}

void AllianceManager::ExecuteFailScript(int allianceId) {
    const AllianceData& alliance = Data::allianceData[allianceId];
    ScriptEvent::ExecuteScript(alliance.execScriptFail_);
    screens::PushAboveAll(CreateAllianceTalkForm(alliance, AllianceData::TalkType::Fail));
}

Ref<TfFormBase> AllianceManager::CreateAllianceTalkForm(const AllianceData& alliance,
                                                        AllianceData::TalkType type) const {
    return screens::Create(
        screens::Talk{.charaType = TalkData::TYPE_EVENTCUSTOMER,
                      .charaId = alliance.eventCustomerId_,
                      .texts = {alliance.GetTalkText(type)},
                      .jingleId = type == AllianceData::TalkType::Find ? SoundDefine::TalkJingle0 : -1});
}

}  // namespace game

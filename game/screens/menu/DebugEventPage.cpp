// The developer's commands that start events, move customers and clerks on, and unlock things.
// Nothing below is translated: only developers see it.
#include "game/screens/menu/DebugForm.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "game/store/Shorthand.h"
#include "game/store/business/AllianceManager.h"
#include "game/store/business/GarbageManager.h"
#include "game/store/goals/RegularRewardManager.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/Customer.h"

#include <set>

namespace game {
namespace debug {
namespace {

// --- Customers ---------------------------------------------------------------------------------------------

bool IsKnown(const CustomerData& customer) {
    return Player().customer_find[customer.id_];
}

void MarkFound(const CustomerData& customer) {
    if (!IsKnown(customer)) Finds::DiscoverCustomer(customer.id_);
}

void UnlockCustomer(CustomerData& customer) {
    if (IsKnown(customer)) return Say(customer.name_ + u"はもう解放しました。");
    Show(screens::Create(screens::CustomerVisit{customer.id_}));
    for (int i = 0; i < 7; ++i)
        People().CreateCustomer(S::CurrentMapId, customer, false);
}

void MeetDiscoverCondition(CustomerData& customer) {
    if (IsKnown(customer)) return Say(customer.name_ + u"はもう発見しました。");
    if (customer.Check2(CustomerData::FLAG2_DISCOVER_CONDITION_COMPLETED))
        return Say(customer.name_ + u"の発見条件フラグはもうONしました。次のCh_newComerまでお待ちください");
    customer.SetFlag2(CustomerData::FLAG2_DISCOVER_CONDITION_COMPLETED);
    Say(customer.name_ + u"の発見条件を達成しました。次のCh_newComerまでお待ちください。");
}

void MeetRegularConditions(CustomerData& customer) {
    MarkFound(customer);
    for (int i = 0; i < CustomerData::TOTAL_CONDITION; ++i) {
        const CustomerData::Condition condition = customer.GetCondition(i);
        if (customer.condition_complete_[i] || condition.kind < 0) continue;
        if (condition.kind == CustomerData::CONDITION_PRODUCT) {
            customer.num_buyConditionProduct_[i] = condition.value;
        } else if (condition.kind == CustomerData::CONDITION_COMESTORE) {
            customer.num_comeStore_ = condition.value;
        } else if (condition.kind == CustomerData::CONDITION_TYPE_SOLD) {
            port::At(customer.buyTypeNum_, condition.buyType) = condition.value;
        } else {
            customer.condition_complete_[i] = true;
        }
    }
}

void MakeRegular(CustomerData& customer) {
    MarkFound(customer);
    if (customer.IsRegular()) return Say(customer.name_ + u"の常連度はもうMAXでした。");
    customer.condition_complete_.fill(true);
    customer.Set_RegularUp();
    customer.SetFlag2(CustomerData::FLAG2_ALREADY_REGULAR_BONUS_QUEUE);
    RegularRewardManager::GetInstance().RegistRegularBonusQueue(customer.id_);
    RegularRewardManager::GetInstance().Ch_RegularBonus();
}

void FulfilDream(CustomerData& customer) {
    MarkFound(customer);
    if (customer.isFinishDreamEvent()) return Say(customer.name_ + u"の夢はもう達成しました。");
    for (int i = 0; i < std::min(std::ssize(customer.dream_), std::ssize(customer.dreamProductIdBought_));
         ++i) {
        const DreamData* dream = Data::dreamData.Find(customer.dream_[i]);
        int& bought = customer.dreamProductIdBought_[i];
        if (bought != -1 || !dream) continue;
        bought = port::At(dream->dreamProduct_, 0);
        if (customer.GetDreamProductBoughtNum() <= 3) Player().AddCustomerDreamPopup(customer.id_, i, bought);
    }
    Show(screens::Create(screens::CustomerDream{customer.id_}));
}

void LetPass(CustomerData& customer) {
    People().CreateCustomer(S::CurrentMapId, customer, Util::Hits(50));
}

void LetVisit(CustomerData& customer) {
    MarkFound(customer);
    People().CreateCustomer(S::CurrentMapId, customer, Util::Hits(50), nullptr, true);
}

void FillPresentGauges(int) {
    std::set<int> filled;
    for (const Ref<Customer>& human :
         People().GetCustomerList(S::CurrentMapId, Human::STORE_TYPE::PLAYERONLY, true)) {
        if (!filled.insert(human->c_data_id).second) continue;
        const int missing = human->c_data_->GetPresentGaugeMax() - human->c_data_->presentGauge_;
        Trace(human->c_data_->name_, u" + ", missing, u" to present gauge");
        human->Regist_getPresentGuage(missing);
    }
}

// --- Whole tables ------------------------------------------------------------------------------------------

void UnlockAllClerks(int) {
    for (const ClerkData& clerk : Data::clerkData) {
        if (clerk.id_ > ClerkData::TRUCK_DRIVER && !Player().clerk_find[clerk.id_])
            Finds::DiscoverClerk(clerk.id_);
    }
}

void UnlockAllProducts(int) {
    for (const ProductData& product : Data::productData) {
        if (!Player().product_find[product.id_]) Finds::DiscoverProduct(product.id_, -1);
    }
}

void UnlockAllModels(int) {
    PlayerData& player = Player();
    for (const ChipModel& model : Data::chipModel) {
        if (player.chipModel_find[model.id_] || model.category_ == ChipModel::CATEGORY_CATEGORY_OTHER ||
            model.type_ == ChipModel::TYPE_FLOOR || model.Check(ChipModel::FLAG_RIVAL))
            continue;
        player.chipModel_find[model.id_] = true;
        player.chipModel_stock[model.id_] = model.init_buildable_num_;
    }
    player.shelfType_find.assign(player.shelfType_find.size(), true);
}

void UnlockAllItems(int) {
    for (ItemData& item : Data::itemData) {
        int& held = Player().item_procession[item.id_];
        if (!Player().item_find[item.id_] && item.itemType_ == ItemData::ITEMTYPE::FOR_CUSTOMER)
            held = item.maxProcession_, item.rewardLeft_ = 0;
        if (item.itemType_ == ItemData::ITEMTYPE::FOR_PRODUCT)
            held = std::min(held + 30, ItemData::MAX_PROCESSION);
        Player().item_find[item.id_] = true;
    }
}

void UnlockAllAreas(int) {
    const auto isDone = [](const AreaData& area) {
        return Player().area_find[area.id_] && !Contains(area.goal_passed_, false);
    };
    if (std::ranges::all_of(Data::areaData, isDone)) return Say(u"既に全地域が解放+目標達成しました。");
    for (AreaData& area : Data::areaData) {
        if (!Player().area_find[area.id_]) Finds::DiscoverArea(area.id_);
        area.goal_passed_.fill(true);
        area.SetGoalCleared(true);
        if (area.isOpenHereBefore()) continue;
        const int mapId = MapManager::GetMapId(area);
        if (mapId != -1) People().InitClerkNewMap(mapId);
        Trace(u"Init New Clerk to mapId", mapId);
    }
}

void UnlockAllAlliances(int) {
    for (AllianceData& alliance : Data::allianceData)
        alliance.SetFound(true);
}

void RaiseAllFacilities(int) {
    for (ChipModel& model : Data::chipModel) {
        if (model.type_ != ChipModel::TYPE_FACILITY) continue;
        model.lv_ = ChipModel::MAX_LV;
        model.exp_ = model.GetRequireExp();
    }
    Maps().UpdateMapMaxHashigo(S::CurrentMapId);
}

// --- Products and clerks -----------------------------------------------------------------------------------

void ReadyItemReward(ProductData& product) {
    ItemData* item = Data::itemData.Find(product.soldReward_);
    if (!item) return;
    if (item->isRewardReady()) return Say(u"アイテム報酬条件はもう達成しました。");
    const int next = item->maxProcession_ - item->rewardLeft_;
    if (item->rewardLeft_ <= 0 || !Lib::CheckLength(product.rewardSoldRequire_, next))
        return Say(u"残るアイテム報酬はもうありません。");
    product.overall_sell_count_ = product.rewardSoldRequire_[next];
    item->SetRewardReady(true);
    Trace(u"[", product.name_, u"] Sold count requirement reach ! Ready to get reward");
}

/// -1: all that are found.
void RaiseProducts(int productId) {
    for (ProductData& product : Data::productData) {
        if (productId == -1 ? Player().product_find[product.id_] : product.id_ == productId)
            product.lv_ = std::max(product.lv_, ProductData::MAX_LV);
    }
    Maps().UpdateMapBuildingParameter();
    Maps().UpdateAreaGarbageCanDrop();
    Maps().UpdateAreaNotCareRegiQueue();
    for (int mapId = 0; mapId < CountStores(); ++mapId)
        Player().sellProductMaxQuality_[mapId] = Player().GetMaxSellingProductQuality(mapId);
}

void FillClerkExp(int) {
    for (const Ref<Clerk>& clerk : People().GetClerkList(-1))
        clerk->AddExp(clerk->cl_data_->GetRequireExp() - clerk->cl_data_->cl_exp_);
}

void RaiseClerk(ClerkData& clerk) {
    const int own[] = {port::At(clerk.stamina_, 0), port::At(clerk.will_, 0), port::At(clerk.develop_, 0)};
    for (int param = 0; param < ClerkData::PARAM_NUM; ++param)
        clerk.bonusParam_[param] = ClerkData::PARAM_MAX[param] - own[param];
    clerk.SetParamData(false);
}

// --- Progress ----------------------------------------------------------------------------------------------

void EnterCompetition(CompeData& contest) {
    if (!contest.isEnable()) return Say(u"このコンペ発生できません。");
    if (contest.isFinish() && !contest.isLoop()) return Say(u"すでにこのコンペが達成しました。");
    Player().competition_current_id_ = contest.id_;
    Show(screens::Create(screens::CompetitionList{contest.id_}));
}

void CompleteSpecialReward(SpecialRewardData& reward) {
    if (reward.isCompleted() || reward.isFinish()) return Say(u"既にこの賞はもう達成しました。");
    reward.SetCompleted(true);
    Say(reward.name_ + u"を達成しました。年末特別賞発表時に見られます。");
}

void DropGarbage(int) {
    if (!Maps().currentMap_().garbageManager_->CreateGarbage()) Say(u"ゴミ出現ができません。");
}

void UnlockResidence(ResidenceData& residence) {
    if (Player().residence_find[residence.id_]) return Say(u"そのレジデンスはもう解放しました。");
    Finds::DiscoverResidence(residence.id_);
    Say(residence.name_ + u"が解放しました。");
}

void FindAlliance(AllianceData& alliance) {
    if (alliance.isFound()) return Say(u"既にこの提携が発見しました。");
    alliance.SetFound(true);
    Show(AllianceManager::GetInstance().CreateAllianceTalkForm(alliance, AllianceData::TalkType::Find));
    Show(screens::Create(screens::NewAlliance{alliance.id_}));
}

void RunEconomy(int) {
    const auto& names = Define::BUSINESS_GRADE_TEXT;
    std::array<int, 4> counts{};
    Text log = u"[景気 100 回更新] ここをクリックで詳細\n", sums = u">> [景気更新]　合計　";
    for (int round = 0; round < 100; ++round) {
        Player().Update_business();
        const int grade = Player().GetBusinessGrade();
        ++port::At(counts, grade);
        log = Concat(log, round, u": ", port::At(names, grade), u"\n");
    }
    for (std::size_t grade = 0; grade < counts.size(); ++grade)
        sums = Concat(sums, grade > 0 ? u"," : u"", names[grade], u" : ", counts[grade]);
    Trace(log);
    Trace(sums);
}

// --- Rows --------------------------------------------------------------------------------------------------

enum class Shows { Position, NameAndPosition, Name };

/// Picks one of the records, and runs the command on it.
template <class Record>
DebugItemData Picker(const Text& title, Shows shows, std::vector<Record*> records,
                     std::type_identity_t<std::function<void(Record&)>> command, int rules = 0) {
    if (records.empty()) return {.title = title, .value = [](int) { return Text(u"なし"); }};
    const int count = static_cast<int>(records.size());
    const std::function<Text(int)> name = [records](int i) { return records[i]->name_; };
    return {.title = title,
            .subject = shows == Shows::NameAndPosition ? name : nullptr,
            .value = shows == Shows::Name ? name : Position(count),
            .count = count,
            .select = [records, command](int i) { command(*records[i]); },
            .rules = rules};
}

template <class Record>
std::vector<Record*> All(const TableView<Record>& table) {
    return RecordsOf(table, [](const Record&) { return true; });
}

DebugItemData CustomerRow(const Text& title, void (*command)(CustomerData&), int rules = 0) {
    return Picker(title, Shows::NameAndPosition, All(Data::customerData), command, rules);
}

DebugItemData EventRow() {
    const std::vector<EventData*> events = All(Data::eventData);
    DebugItemData row = Picker(
        u"ｲﾍﾞﾝﾄ: ", Shows::NameAndPosition, events,
        [](EventData& event) { ScriptEvent::ExecEvent(event.id_); }, DebugItemData::Jumps);
    row.value = [events](int i) { return Position(Data::eventData.Size())(events[i]->id_); };
    row.refusal = [events](int i) {
        return events[i]->Check(EventData::FLAG_ENABLE) ? Text() : u"イベント有効しません。";
    };
    return row;
}

DebugItemData TypeRow() {
    const std::vector<TypeData*> types = All(Data::typeData);
    DebugItemData row =
        Picker(u"種類解放", Shows::Name, types, [](TypeData& type) { Finds::DiscoverType(type.id_, true); });
    row.refusal = [types](int i) {
        return Player().type_find_[types[i]->id_] ? u"その種類はもう解放しました。" : Text();
    };
    return row;
}

DebugItemData AllianceRow() {
    DebugItemData row =
        Picker(u"新提携発見: ", Shows::Name, All(Data::allianceData), FindAlliance, DebugItemData::KeepsPick);
    row.subject = Position(row.count);
    return row;
}

}  // namespace
}  // namespace debug

DebugPage DebugForm::GetEventText() {
    using namespace debug;
    constexpr int kKeeps = DebugItemData::KeepsPick, kPulse = DebugItemData::Pulse;
    const auto talk = [](TalkData& row) { Show(screens::Create(screens::Talk{row.id_, S::strName()})); };
    const auto news = [](NewsData& row) { Show(screens::Create(screens::News{row.id_, u"ダミー"})); };
    const auto isSpecial = [](const SpecialRewardData& reward) {
        return !reward.Check(SpecialRewardData::FLG_MAIN);
    };
    // clang-format off
    return {
        Picker(u"会話ダイアログ表示", Shows::Position, All(Data::talkData), talk, DebugItemData::Jumps),
        EventRow(),
        Picker(u"ニュース表示", Shows::Position, All(Data::newsData), news),
        CustomerRow(u"客解放: ", UnlockCustomer),
        CustomerRow(u"客発見条件達成: ", MeetDiscoverCondition, kKeeps),
        CustomerRow(u"客常連条件達成: ", MeetRegularConditions),
        CustomerRow(u"客常連ｱｯﾌﾟ: ", MakeRegular),
        CustomerRow(u"客夢達成: ", FulfilDream),
        CustomerRow(u"客出現させ: ", LetPass),
        CustomerRow(u"客出現+来店させ: ", LetVisit),
        {.title = u"全客解放", .select = [](int) { std::ranges::for_each(Data::customerData, MarkFound); }},
        {.title = u"全店員解放", .select = UnlockAllClerks},
        {.title = u"全商品解放", .select = UnlockAllProducts},
        {.title = u"全チップモデル解放", .select = UnlockAllModels},
        Picker(u"ｱｲﾃﾑ報酬条件達成 ", Shows::Name, All(Data::productData), ReadyItemReward, kKeeps),
        {.title = u"全ｱｲﾃﾑ解放 + 在庫追加", .select = UnlockAllItems},
        Picker(u"商品LV MAX", Shows::Name, All(Data::productData), [](ProductData& product) { RaiseProducts(product.id_); }),
        {.title = u"全発見商品LV MAX", .select = [](int) { RaiseProducts(-1); }},
        Picker(u"コンペ選択 + 結果発表", Shows::Name, All(Data::compeData), EnterCompetition),
        Picker(u"特別賞達成： ", Shows::NameAndPosition, RecordsOf(Data::specialRewardData, isSpecial), CompleteSpecialReward),
        {.title = u"ゴミ出現", .select = DropGarbage},
        {.title = u"現在店内客のﾌﾟﾚｾﾞﾝﾄゲージ満タン+ﾌﾟﾚｾﾞﾝﾄ出現", .select = FillPresentGauges},
        Picker(u"レジデンス解放", Shows::Name, All(Data::residenceData), UnlockResidence),
        TypeRow(),
        {.title = u"契約している店員EXPゲージMAXさせる", .select = FillClerkExp},
        Picker(u"店員パラメータ最大する", Shows::Name, People().GetClerkDataList(-1), RaiseClerk, kKeeps),
        {.title = u"現在地域の目標を達成させる。", .select = [](int) { Player().CurrentArea().goal_passed_.fill(true); }},
        {.title = u"全地域発見+目標達成", .select = UnlockAllAreas},
        {.title = u"全提携発見", .select = UnlockAllAlliances},
        {.title = u"全施設LV MAX", .select = RaiseAllFacilities},
        {.title = u"景気100回更新", .select = RunEconomy, .rules = kPulse},
        {.title = u"掃除訓練", .select = [](int) { Show(screens::Create(screens::ClerkMission{})); }, .rules = kPulse},
        AllianceRow(),
    };
    // clang-format on
}

}  // namespace game

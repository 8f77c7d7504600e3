// Who comes onto the maps and through the doors, and who is there.
#include "game/store/people/HumanManager.h"

#include "base/text/Language.h"
#include "base/types/Dir.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/Finds.h"
#include "game/store/business/RivalManager.h"
#include "game/store/map/MapManager.h"

namespace game {
namespace {

constexpr Text kNoEntrance = u"NO ENTRANCE FOUND, GO TO EXIT SPAWN POINT";

Point BehindDoor(const Building& entrance) {
    return entrance.Map->GetCellCenter(
        entrance.xi_ - (entrance.Type() == ChipModel::TYPE_ENTRANCE_SIDE ? 1 : 0),
        entrance.yi_ - (entrance.Type() == ChipModel::TYPE_ENTRANCE_FRONT ? 1 : 0));
}

void Spawn(Human& human, Building* spawnPoint) {
    Building& point = spawnPoint ? *spawnPoint : Checked(human.map_().GetSpawnPointIn());
    human.spawnPoint_ = Self(&point);
    human.PlaceAt(point.Mapchip()->GetCenter());
}

void StandAtRegister(Human& clerk, Building& cashRegister) {
    clerk.flag_.Set(Human::FLAG_IN_CONVENIENCE);
    cashRegister.inChargeClerkId_ = clerk.GetCharaId();
    clerk.spawnPoint_ = Self(&cashRegister);
    clerk.PlaceAt(Clerk::RegisterSpot(cashRegister));
    clerk.dir_ = std::max(cashRegister.GetRotation(), 0);
    Trace(cashRegister.xi_, u" : ", cashRegister.yi_, u" , ", cashRegister.GetRotation());
}

/// A different one for each shift, as far as there are any.
std::vector<ClerkData*> ChooseFirstClerks() {
    std::vector<ClerkData*> chosen;
    for (int shift = 0; shift < CElapsedTime::SHIFT::MAX; ++shift) {
        std::vector<ClerkData*> candidates = RecordsOf(Data::clerkData, [&](ClerkData& clerk) {
            return clerk.Check(ClerkData::FLAG_INIT_IN_CONTRACT) &&
                   clerk.Check(ClerkData::FLAG_SHIFT_NIGHT << shift) && !Contains(chosen, &clerk);
        });
        if (candidates.empty()) continue;
        chosen.push_back(IListExtension::Random(candidates));
        Trace(u"/////////////////// Add clerk id ", chosen.back()->id_, u" to shift ", chosen.size() - 1);
    }
    return chosen;
}

void CloseUmbrellaAt(Human& customer, const Building& entrance) {
    if (!customer.flag_move_.Has(Human::FLAG_MOVE_UMBRELLA)) return;
    customer.task_->AddRoute(entrance.Mapchip()->GetCenter(), true);
    customer.task_->AddCloseUmbrella();
}

bool IsContracted(const Clerk& clerk) {
    return clerk.cl_data_ && clerk.cl_data_->IsInContract();
}

bool IsOn(const Human& human, int mapId) {
    return mapId == -1 || human.mapId_ == mapId;
}

template <class Kind, class Test>
std::vector<Ref<Kind>> FindPeople(int mapId, Test test) {
    std::vector<Ref<Kind>> found;
    for (const Ref<Kind>& human : HumanManager::Everybody<Kind>()) {
        if (IsOn(*human, mapId) && test(*human)) found.push_back(human);
    }
    return found;
}

template <class Kind, class Test>
Ref<Kind> FindPerson(int mapId, Test test) {
    for (const Ref<Kind>& human : HumanManager::Everybody<Kind>()) {
        if (test(*human) && IsOn(*human, mapId)) return human;
    }
    return nullptr;
}

template <class Test>
int CountFoundCustomers(Test test) {
    const PlayerData& player = PlayerData::GetInstance();
    return static_cast<int>(std::ranges::count_if(Data::customerData, [&](const CustomerData& customer) {
        return player.customer_find[customer.id_] && test(customer);
    }));
}

using ClerkValue = int (ClerkData::*)() const;

int BestOfHired(ClerkValue value) {
    int best = 0;
    for (const ClerkData& clerk : Data::clerkData) {
        if (PlayerData::GetInstance().clerk_find[clerk.id_] && clerk.IsInContract())
            best = std::max(best, (clerk.*value)());
    }
    return best;
}

int SumOfStaff(int mapId, ClerkValue value) {
    int sum = 0;
    for (const Ref<Clerk>& clerk : FindPeople<Clerk>(mapId, IsContracted))
        sum += (clerk->cl_data_->*value)();
    return sum;
}

}  // namespace

HumanManager& HumanManager::GetInstance() {
    static HumanManager instance;
    return instance;
}

void HumanManager::ResetCustomerFinds() {
    PlayerData& player = PlayerData::GetInstance();
    player.customer_find.assign(static_cast<std::size_t>(Data::customerData.Size()), false);
    for (CustomerData& customer : Data::customerData) {
        if (customer.Check(CustomerData::FLAG_ENABLE) && customer.Check(CustomerData::FLAG_INIT))
            Finds::DiscoverCustomer(customer.id_);
    }
}

void HumanManager::NewGame() {
    ResetCustomerFinds();
    for (CustomerData& customer : Data::customerData) {
        customer.dreamProductIdBought_.fill(-1);
        customer.SetFinishDreamEvent(false);
        customer.InitEquipItemId();
    }
}

// --- Clerks ----------------------------------------------------------------------------------------------

template <class Kind>
Ref<Kind> HumanManager::AddPerson(int mapId, int dataId) {
    const MapManager& maps = MapManager::GetInstance();
    return maps.world_->Add(Make<Kind>(maps.GetMap(mapId), dataId));
}

void HumanManager::InitClerkNewMap(int mapId) {
    const GameMap& map = MapManager::GetInstance().GetMap(mapId);
    PlayerData& player = PlayerData::GetInstance();
    int shift = 0;
    for (const ClerkData* record : ChooseFirstClerks()) {
        if (!player.clerk_find[record->id_]) Finds::DiscoverClerk(record->id_, false);
        const std::vector<Building*> registers = map.GetAvailableRegister(), rooms = map.GetBreakRoomList();
        const bool onDuty = shift == CElapsedTime::GetShift();
        if (onDuty && !registers.empty()) {
            const Ref<Clerk> clerk = AddPerson<Clerk>(mapId, record->id_);
            Building& post = *IListExtension::Random(registers);
            clerk->SetInitShift(shift);
            clerk->cl_task_ = ClerkTaskData::REGISTER;
            clerk->inChargedBuildingUid_ = post.uId_;
            clerk->SetTarget(&post);
            StandAtRegister(*clerk, post);
            ClockIn(*clerk, shift);
        } else if (const Ref<Clerk> clerk = CreateClerk(mapId, *record, shift); !onDuty && !rooms.empty()) {
            clerk->PlaceAt(rooms.front()->Mapchip()->GetCenter());
            clerk->breakXi_ = rooms.front()->xi_;
            clerk->breakYi_ = rooms.front()->yi_;
            clerk->flag_.Set(Human::FLAG_IN_CONVENIENCE);
            clerk->flag_cl_.Set(Clerk::FLAG_CL_IN_BREAK, Clerk::FLAG_CL_SHIFT_IN_BREAK);
        }
        shift++;
    }
}

void HumanManager::InitRivalClerkNewMap(int mapId) {
    const RivalData* rival = Data::rivalData.Find(RivalManager::GetInstance().GetMapRivalId(mapId));
    if (!rival) return;
    std::vector<RivalClerkData*> staff = RecordsOf(Data::rivalClerkData, [&](const RivalClerkData& clerk) {
        return Contains(rival->clerk_, clerk.id_);
    });
    MyExtensions::Shuffle(staff);
    for (Building* post : MapManager::GetInstance().GetMap(mapId).GetAvailableRivalRegister()) {
        if (staff.empty()) break;
        StandAtRegister(*AddPerson<RivalClerk>(mapId, staff.back()->id_), *post);
        staff.back()->inChargedBuildingUid_ = post->uId_;
        staff.pop_back();
    }
}

Ref<Clerk> HumanManager::CreateClerk(int mapId, const ClerkData& clerkData, int shift) {
    Trace(u">> Create CLERK ");
    const Ref<Clerk> clerk = AddPerson<Clerk>(mapId, clerkData.id_);
    clerk->SetShift(shift);
    Spawn(*clerk, nullptr);
    clerk->SetInvisible(true);
    if (clerk->IsInShift()) StartShiftOutside(*clerk);
    return clerk;
}

void HumanManager::StartShiftOutside(Clerk& clerk) {
    clerk.cl_task_ = port::At(Checked(clerk.cl_data_).task_priority_ary_, 0);
    clerk.ClearTask();
    Building* entrance = PickEntrance(clerk, false);
    if (!entrance) {
        Trace(kNoEntrance);
        return clerk.task_->AddReturn();
    }
    clerk.SetInvisible(false);
    clerk.flag_move_.Set(Human::FLAG_MOVE_TO_ENTRANCE);
    clerk.flag_move_.Clear(Human::FLAG_MOVE_RETURN);
    clerk.SetFukidashi2(clerk.HasAura() ? FukidashiData::AURA_0 : FukidashiData::SHIFT_START);
    clerk.SetTarget(entrance);
    clerk.task_->AddRoute(BehindDoor(*entrance), true);
    clerk.task_->AddMoveEntranceIn(entrance->xi_, entrance->yi_);
}

// --- Customers -------------------------------------------------------------------------------------------

Building* HumanManager::PickEntrance(Human& human, bool rival) {
    const GameMap& map = human.map_();
    const auto ways = human.GetPassableBuildings(rival ? map.rival_entrances_ : map.entrances_, kAll);
    return ways.empty() ? nullptr : static_cast<Building*>(IListExtension::Random(ways).Building);
}

Ref<Customer> HumanManager::CreateCustomer(int mapId, CustomerData& customerData, bool hasMoney,
                                           Building* spawnPoint, bool forceVisit) {
    const Ref<Customer> customer = AddPerson<Customer>(mapId, customerData.id_);
    Customer& h = *customer;
    Spawn(h, spawnPoint);
    if (hasMoney) h.flag_.Set(Human::FLAG_HAS_MONEY);
    if (customerData.Ch_useUmbrella()) {
        h.flag_move_.Set(Human::FLAG_MOVE_UMBRELLA);
        h.umbrellaId_ = UmbrellaData::DefaultUmbrellaId;
    }
    if (const int remark = GetSeasonFukidashiId(); Util::Hits(30)) h.task_->AddFukidashi(remark, 15, 60);

    int reason = 0;
    const int ownRate = GetEnterStoreRate(mapId, customerData.id_, reason);
    const int rate = forceVisit ? 100 : ownRate;
    if (Util::Hits(rate)) {
        HeadForStore(h, rate);
    } else if (RivalManager::GetInstance().IsOpenOnMap(mapId) &&
               Util::Hits(50 - customerData.itemBonus_[ItemData::RIVAL_ENTER_MINUS_RATE])) {
        HeadForRival(h, rate, reason);
    } else {
        HesitateOutside(h, rate, reason);
        if (DecideToUseOutdoorBuilding(h))
            h.task_->AddBuildingLinePri(h.targetBuild_->xi_, h.targetBuild_->yi_);
        else
            h.task_->AddWalkPass();
    }
    h.Update();
    customerData.SetFlag2(CustomerData::FLAG2_MONTHLY_APPEARED);
    return customer;
}

void HumanManager::HeadForStore(Customer& customer, int rate) {
    Building* entrance = PickEntrance(customer, false);
    if (!entrance) {
        Trace(kNoEntrance);
        return customer.task_->AddReturn();
    }
    customer.flag_.Set(Human::FLAG_ENTER_PLAYER_STORE);
    customer.SetTarget(entrance);
    const Point inside = BehindDoor(*entrance);
    if (DecideToWorryOrNot(*customer.c_data_, rate)) {
        AddWorryBehavior(customer, *entrance);
        if (customer.flag_move_.Has(Human::FLAG_MOVE_UMBRELLA)) customer.task_->AddCloseUmbrella();
        customer.task_->AddFlagMoveOn(Human::FLAG_MOVE_TO_ENTRANCE);
        customer.task_->AddMove(static_cast<float>(inside.X), static_cast<float>(inside.Y), 50);
    } else {
        customer.flag_move_.Set(Human::FLAG_MOVE_TO_ENTRANCE);
        CloseUmbrellaAt(customer, *entrance);
        customer.task_->AddRoute(inside, true);
    }
    customer.task_->AddMoveEntranceIn(entrance->xi_, entrance->yi_);
}

void HumanManager::HeadForRival(Customer& customer, int rate, int reason) {
    Building* entrance = PickEntrance(customer, true);
    if (!entrance) {
        Trace(kNoEntrance);
        return customer.task_->AddWalkPass();
    }
    customer.flag_move_.Set(Human::FLAG_MOVE_TO_ENTRANCE);
    customer.SetRival(true);
    customer.SetTarget(entrance);
    HesitateOutside(customer, rate, reason);
    CloseUmbrellaAt(customer, *entrance);
    customer.task_->AddRoute(BehindDoor(*entrance), true);
    customer.task_->AddRivalMoveEntranceIn(entrance->xi_, entrance->yi_);
}

/// One who stays out may first stop at the player's door and say why.
void HumanManager::HesitateOutside(Customer& customer, int rate, int reason) {
    const Building* entrance =
        DecideToWorryOrNot(*customer.c_data_, rate) ? PickEntrance(customer, false) : nullptr;
    if (!entrance) return;
    AddWorryBehavior(customer, *entrance);
    AddFukidashiReasonsForNotEnterStore(customer, reason);
}

void HumanManager::AddWorryBehavior(Customer& customer, const Building& entrance) {
    constexpr int kWorries = FukidashiData::WORRY_6 - FukidashiData::WORRY + 1;
    customer.task_->AddRoute(entrance.Mapchip()->GetCenter(), true);
    if (entrance.IsEntrance())
        customer.task_->AddDir(entrance.Type() == ChipModel::TYPE_ENTRANCE_FRONT ? Dir::UP : Dir::LEFT);
    if (Util::Hits(30)) customer.task_->AddFukidashi(FukidashiData::WORRY + Util::Random(kWorries), 15, 10);
    customer.task_->AddWait(40);
}

void HumanManager::AddFukidashiReasonsForNotEnterStore(Customer& customer, int reason) {
    int remark = FukidashiData::MAX_ID;
    if (reason & ReasonsForNotEnterStore::Dirty && Util::Hits(30)) remark = FukidashiData::DIRTY_1;
    if (reason & ReasonsForNotEnterStore::NoProduct && Util::Hits(30)) remark = FukidashiData::NO_PRODUCT;
    if (reason & ReasonsForNotEnterStore::Crowded) remark = FukidashiData::CROWDED;
    if (remark != FukidashiData::MAX_ID) customer.task_->AddFukidashi(remark, 15, 0);
}

bool HumanManager::DecideToUseOutdoorBuilding(Customer& customer) {
    if (customer.outDoorUseNumleft_ < 1) return false;
    BuildingList buildings = MapManager::GetInstance().GetUseableOutDoorBuildingList(customer.mapId_, false);
    const int draw = Util::Random(100);
    std::erase_if(buildings,
                  [&](const Building* building) { return building->Model()->outdoorUseRate_ <= draw; });
    if (buildings.empty()) return false;
    customer.SetTarget(IListExtension::Random(buildings));
    customer.outDoorUseNumleft_--;
    return true;
}

// --- Through the door ------------------------------------------------------------------------------------

void HumanManager::Clerk_comeConvenience(Clerk& h) {
    Trace(u"Clerk_comeConvenience");
    h.flag_.Set(Human::FLAG_IN_CONVENIENCE);
    h.SetTarget(nullptr);
    ClockIn(h, h.shift_);
}

void HumanManager::ClockIn(Clerk& clerk, int shift) {
    clerk.flag_cl_.Set(Clerk::FLAG_CL_WORK_THIS_MONTH);
    if (shift == CElapsedTime::SHIFT::NIGHT) clerk.flag_cl_.Set(Clerk::FLAG_CL_WORK_ON_NIGHT_SHIFT);
}

void HumanManager::Clerk_comeRivalConvenience(RivalClerk& h) {
    Trace(u"Clerk_comeConvenience");
    h.flag_.Set(Human::FLAG_IN_CONVENIENCE, Human::FLAG_RIVAL);
    h.SetTarget(nullptr);
}

// --- Who is there ----------------------------------------------------------------------------------------

template <class Kind>
WorldList<Kind> HumanManager::Everybody() {
    const Ref<WorldComponent>& world = MapManager::GetInstance().world_;
    return world ? world->GetObjects<Kind>() : WorldList<Kind>(std::make_shared<std::vector<Ref<Kind>>>());
}
template WorldList<Human> HumanManager::Everybody();
template WorldList<Clerk> HumanManager::Everybody();
template WorldList<Customer> HumanManager::Everybody();
template WorldList<RivalClerk> HumanManager::Everybody();
template WorldList<Vehicle> HumanManager::Everybody();

HumanManager::ClerkList HumanManager::GetClerkList(int mapId, bool onlyNotBreak, bool onlyVisible,
                                                   bool onlyUniqueClerkId, bool onlyShiftIn) const {
    std::vector<int> listed;
    return FindPeople<Clerk>(mapId, [&](const Clerk& h) {
        if (!IsContracted(h) || (onlyNotBreak && h.cl_task_ == ClerkTaskData::TASK_BREAK) ||
            (onlyVisible && h.isInvisible()) || (onlyShiftIn && h.shift_ == -1) ||
            Contains(listed, h.cl_data_id))
            return false;
        if (onlyUniqueClerkId) listed.push_back(h.cl_data_id);
        return true;
    });
}

std::vector<ClerkData*> HumanManager::GetClerkDataList(int mapId, bool onlyNotBreak) const {
    std::vector<ClerkData*> records;
    for (const Ref<Clerk>& clerk : GetClerkList(mapId, onlyNotBreak))
        records.push_back(clerk->cl_data_);
    return records;
}

bool HumanManager::IsAnyoneOnDuty(int mapId) const {
    return std::ranges::any_of(GetClerkList(mapId, false, true), [](const Ref<Clerk>& clerk) {
        return clerk->IsInShift() && !clerk->flag_cl_.Has(Clerk::FLAG_CL_SHIFT_TO_BREAK);
    });
}

Ref<Clerk> HumanManager::GetClerk(int clerkId) const {
    return FindPerson<Clerk>(S::CurrentMapId, [&](const Clerk& h) { return h.cl_data_id == clerkId; });
}

Ref<RivalClerk> HumanManager::GetRivalClerk(int rivalClerkId) const {
    return FindPerson<RivalClerk>(S::CurrentMapId,
                                  [&](const RivalClerk& h) { return h.rv_data_id == rivalClerkId; });
}

std::vector<Ref<RivalClerk>> HumanManager::GetRivalClerkList(int mapId) const {
    return FindPeople<RivalClerk>(mapId, [](const RivalClerk&) { return true; });
}

HumanManager::ClerkList HumanManager::GetClerkInBreakList(int mapId, int xi, int yi) const {
    return FindPeople<Clerk>(mapId, [&](const Clerk& h) {
        return IsContracted(h) && h.breakXi_ != -1 && h.breakYi_ != -1 &&
               ((xi == -1 && yi == -1) || (h.breakXi_ == xi && h.breakYi_ == yi));
    });
}

HumanManager::CustomerList HumanManager::GetCustomerList(int mapId, Human::STORE_TYPE storeType,
                                                         bool indoorOnly) const {
    return FindPeople<Customer>(mapId, [&](const Customer& h) {
        return (!indoorOnly || h.IsInStore()) && (storeType == Human::STORE_TYPE::BOTH ||
                                                  h.isRival() == (storeType == Human::STORE_TYPE::RIVALONLY));
    });
}

int HumanManager::GetCustomerInMap(int mapId, int customerId) const {
    return static_cast<int>(std::ranges::count_if(Everybody<Customer>(), [&](const Ref<Customer>& h) {
        return IsOn(*h, mapId) && h->c_data_id == customerId && !h->flag_move_.Has(Human::FLAG_MOVE_RETURN);
    }));
}

HumanManager::HumanList HumanManager::GetHumanInMap(int mapId) const {
    return FindPeople<Human>(mapId, [](const Human& h) { return h.type_ != Human::TYPE_VEHICLE; });
}

HumanManager::HumanList HumanManager::GetAllHumanInMap(int mapId) const {
    return FindPeople<Human>(-1, [&](const Human& h) { return h.mapId_ == mapId; });
}

Ref<Human> HumanManager::GetHumanFromId(int mapId, int id) const {
    return FindPerson<Human>(mapId,
                             [&](const Human& h) { return h.id_ == id && h.type_ != Human::TYPE_VEHICLE; });
}

// --- Totals ----------------------------------------------------------------------------------------------

int HumanManager::GetClerkInContractNum() const {
    return static_cast<int>(std::ranges::count_if(Data::clerkData, &ClerkData::IsInContract));
}

int HumanManager::GetTotalRegularCustomer() const {
    return CountFoundCustomers([](const CustomerData& customer) { return customer.IsRegular(); });
}

std::int64_t HumanManager::GetTotalCustomerCome() const {
    std::int64_t visits = 0;
    for (const CustomerData& customer : Data::customerData) {
        if (PlayerData::GetInstance().customer_find[customer.id_])
            Accumulate(visits, customer.num_comeStore_);
    }
    return visits;
}

int HumanManager::GetTotalCustomerTypeVisited() const {
    return CountFoundCustomers(
        [](const CustomerData& customer) { return customer.Check2(CustomerData::FLAG2_FIRST_VISIT); });
}

int HumanManager::GetHiredClerkMaxStamina() const {
    return BestOfHired(&ClerkData::GetMaxStamina);
}

int HumanManager::GetHiredClerkMaxWill() const {
    return BestOfHired(&ClerkData::GetWill);
}

int HumanManager::GetHiredClerkMaxDevelop() const {
    return BestOfHired(&ClerkData::GetDevelop);
}

int HumanManager::GetClerkTotalStamina(int mapId) const {
    return SumOfStaff(mapId, &ClerkData::GetMaxStamina);
}

int HumanManager::GetClerkTotalWill(int mapId) const {
    return SumOfStaff(mapId, &ClerkData::GetWill);
}

int HumanManager::GetClerkTotalDevelop(int mapId) const {
    return SumOfStaff(mapId, &ClerkData::GetDevelop);
}

int HumanManager::GetClerkTotalLv() const {
    int sum = 0;
    for (const Ref<Clerk>& clerk : GetClerkList(-1, false, false, true))
        sum += clerk->cl_data_->lv_ + 1;
    Trace(u"Total clerk lv : ", sum);
    return sum;
}

int HumanManager::GetClerkMaxLevel() const {
    int best = 0;
    for (const Ref<Clerk>& clerk : GetClerkList(-1))
        best = std::max(best, clerk->cl_data_->lv_ + 1);
    return best;
}

Text HumanManager::GetClerkTaskBonusText(int clerkId) const {
    const std::vector<int>& tasks = Data::clerkTypeData[Data::clerkData[clerkId].type_].bonus_task_;
    const auto name = [&](int index) {
        return Language::LT(Data::clerkTaskData[port::At(tasks, index)].name_);
    };
    return Language::LT(u"<0>/<1>", Concat(name(0), u"\t", name(1)));
}

bool HumanManager::Ch_canChangeTask(const Clerk& clerk) const {
    return clerk.cl_data_ && clerk.cl_task_ > ClerkTaskData::TASK_BREAK;
}

void HumanManager::RemoveHuman(Human& human) {
    human.Destroy();
}

}  // namespace game

// Who comes onto the maps, who is there, and what changes by the hour, month and year.
#include "game/store/people/HumanManager.h"

#include "base/text/Language.h"
#include "game/data/Data.h"
#include "game/data/Define.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/Finds.h"
#include "game/store/StoreFigures.h"
#include "game/store/business/RivalManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/Customer.h"
#include "game/store/people/RivalClerk.h"
#include "game/store/people/Vehicle.h"

namespace game {
namespace {

// The world must already exist here. The new person has no place yet: Spawn or StandAtRegister has
// to follow, or the caller places it itself.
template <class Kind>
Ref<Kind> AddPerson(int mapId, int dataId) {
    const MapManager& maps = MapManager::GetInstance();
    return maps.world_->Add(Make<Kind>(maps.GetMap(mapId), dataId));
}

// A null spawn point lets the person's own map choose one, and Checked guards against the map
// having none to give. The building is remembered in spawnPoint_, and the person starts at the
// centre of its chip.
void Spawn(Human& human, Building* spawnPoint) {
    Building& point = spawnPoint ? *spawnPoint : Checked(human.map_().GetSpawnPointIn());
    human.spawnPoint_ = Self(&point);
    human.PlaceAt(point.Mapchip()->GetCenter());
}

// FirstTime is asked last, so the event is looked up only for a rare customer on the current map.
// A rare one elsewhere or an ordinary one returns before that.
void PointOutFirstCelebrity(const Ref<Customer>& customer) {
    if (customer->mapId_ != S::CurrentMapId || !customer->c_data_->Check(CustomerData::FLAG_RARE) ||
        !PlayerData::GetInstance().FirstTime(PlayerData::EVENT_ACT_INIT_RARE_CUSTOMER))
        return;
    ScriptEvent::Tell(EventData::INIT_RARE_CUSTOMER);
    customer->World->Camera.SetFollowTarget(customer, 1, 6, 0);
}

// Shared by the player's clerks and the rival's. Register and person are tied both ways: the
// register gets the clerk's id, the clerk gets the register as spawn point. Works only on a person
// already added to a map.
void StandAtRegister(Human& clerk, int clerkId, Building& cashRegister) {
    clerk.flag_.Set(Human::FLAG_IN_CONVENIENCE);
    cashRegister.inChargeClerkId_ = clerkId;
    clerk.spawnPoint_ = Self(&cashRegister);
    clerk.PlaceAt(Clerk::RegisterSpot(cashRegister));
    // A rotation of -1 becomes direction 0. A negative dir_ must not stay on a person, since
    // Human::OnDeserialize disposes of anyone loaded with one.
    clerk.dir_ = std::max(cashRegister.GetRotation(), 0);
    Trace(cashRegister.xi_, u" : ", cashRegister.yi_, u" , ", cashRegister.GetRotation());
}

/// A different one for each shift, as far as there are any.
std::vector<ClerkData*> ChooseFirstClerks() {
    std::vector<ClerkData*> chosen;
    for (int shift = 0; shift < CElapsedTime::SHIFT::MAX; ++shift) {
        // The flag of a shift is FLAG_SHIFT_NIGHT moved left by the shift's index, so the shift
        // flags must stay neighbouring bits in the order of the shifts. Shift 2, for example,
        // tests FLAG_SHIFT_NIGHT << 2. Clerks already chosen drop out, so nobody is taken twice.
        std::vector<ClerkData*> candidates = RecordsOf(Data::clerkData, [&](ClerkData& clerk) {
            return clerk.Check(ClerkData::FLAG_INIT_IN_CONTRACT) &&
                   clerk.Check(ClerkData::FLAG_SHIFT_NIGHT << shift) && !Contains(chosen, &clerk);
        });
        // A shift without candidates adds nothing, so the result can be shorter than SHIFT::MAX,
        // or empty. Random is thus never given an empty list.
        if (candidates.empty()) continue;
        chosen.push_back(IListExtension::Random(candidates));
        Trace(u"/////////////////// Add clerk id ", chosen.back()->id_, u" to shift ", chosen.size() - 1);
    }
    return chosen;
}

// The record is tested before it is asked, so whoever passes this filter has a cl_data_ that can
// be followed. SumOfStaff and the users of GetClerkList rely on that.
bool IsContracted(const Clerk& clerk) {
    return clerk.cl_data_ && clerk.cl_data_->IsInContract();
}

bool IsVehicle(const Human& human) {
    return dynamic_cast<const Vehicle*>(&human) != nullptr;
}

// -1 stands for every map, and the searches below get that meaning from here.
bool IsOn(const Human& human, int mapId) {
    return mapId == -1 || human.mapId_ == mapId;
}

// Collects references into a list of its own, in the world's order. The test runs only on people
// of the right map, once for each, so it may keep notes between calls as GetClerkList does.
template <class Kind, class Test>
std::vector<Ref<Kind>> FindPeople(int mapId, Test test) {
    std::vector<Ref<Kind>> found;
    for (const Ref<Kind>& human : HumanManager::Everybody<Kind>()) {
        if (IsOn(*human, mapId) && test(*human)) found.push_back(human);
    }
    return found;
}

// The first match in the world's order wins, and null means nobody matched.
template <class Kind, class Test>
Ref<Kind> FindPerson(int mapId, Test test) {
    for (const Ref<Kind>& human : HumanManager::Everybody<Kind>()) {
        if (test(*human) && IsOn(*human, mapId)) return human;
    }
    return nullptr;
}

// Counts records, not people on the maps. customer_find is indexed by record id, so it must
// already have an entry for every customer, as ResetCustomerFinds gives it.
template <class Test>
int CountFoundCustomers(Test test) {
    const PlayerData& player = PlayerData::GetInstance();
    return static_cast<int>(std::ranges::count_if(Data::customerData, [&](const CustomerData& customer) {
        return player.customer_find[customer.id_] && test(customer);
    }));
}

using ClerkValue = int (ClerkData::*)() const;

// Goes through the records, so a clerk counts without standing on any map. Without a hired clerk
// the result is 0.
int BestOfHired(ClerkValue value) {
    int best = 0;
    for (const ClerkData& clerk : Data::clerkData) {
        if (PlayerData::GetInstance().clerk_find[clerk.id_] && clerk.IsInContract())
            best = std::max(best, (clerk.*value)());
    }
    return best;
}

// Unlike BestOfHired this goes through the people on the map, so a record counts once for each
// person that carries it.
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
    // Sizes the list to the records and forgets every find in one step. This has to come before
    // the loop, which marks the first customers as found again.
    player.customer_find.assign(static_cast<std::size_t>(Data::customerData.Size()), false);
    for (CustomerData& customer : Data::customerData) {
        if (customer.Check(CustomerData::FLAG_ENABLE) && customer.Check(CustomerData::FLAG_INIT))
            Finds::DiscoverCustomer(customer.id_);
    }
}

void HumanManager::NewGame() {
    ResetCustomerFinds();
    // These values live in the customer records, not in PlayerData, so they would outlast the
    // previous game if they were not set back here. -1 means that no dream product was bought.
    for (CustomerData& customer : Data::customerData) {
        customer.dreamProductIdBought_.fill(-1);
        customer.SetFinishDreamEvent(false);
        customer.InitEquipItemId();
    }
}

// --- Clerks ----------------------------------------------------------------------------------------------

void HumanManager::InitClerkNewMap(int mapId) {
    const GameMap& map = MapManager::GetInstance().GetMap(mapId);
    PlayerData& player = PlayerData::GetInstance();
    // Counts the chosen clerks; the position in the list becomes the clerk's shift. If shift 1 is
    // running, the second clerk goes to a register and the others to the break room.
    int shift = 0;
    for (const ClerkData* record : ChooseFirstClerks()) {
        if (!player.clerk_find[record->id_]) Finds::DiscoverClerk(record->id_, false);
        const std::vector<Building*> registers = map.GetAvailableRegister(), rooms = map.GetBreakRoomList();
        const bool onDuty = shift == CElapsedTime::GetShift();
        if (onDuty && !registers.empty()) {
            // This clerk does not go through CreateClerk, which would place it at a spawn point
            // and start its shift from outside. It begins at a random register, with shift, task
            // and building set before ClockIn.
            const Ref<Clerk> clerk = AddPerson<Clerk>(mapId, record->id_);
            Building& post = *IListExtension::Random(registers);
            clerk->SetInitShift(shift);
            clerk->cl_task_ = ClerkTaskData::REGISTER;
            clerk->inChargedBuildingUid_ = post.uId_;
            clerk->SetTarget(&post);
            StandAtRegister(*clerk, record->id_, post);
            clerk->ClockIn();
        } else if (const Ref<Clerk> clerk = CreateClerk(mapId, *record, shift); !onDuty && !rooms.empty()) {
            // Replaces the place that CreateClerk chose. A clerk on duty without a free register,
            // or off duty without a break room, stays as CreateClerk left it.
            clerk->PlaceAt(rooms.front()->Mapchip()->GetCenter());
            clerk->breakXi_ = rooms.front()->xi_;
            clerk->breakYi_ = rooms.front()->yi_;
            clerk->flag_.Set(Human::FLAG_IN_CONVENIENCE);
            clerk->flag_cl_.Set(Clerk::FLAG_CL_IN_BREAK, Clerk::FLAG_CL_SHIFT_IN_BREAK);
        }
        shift++;
    }
    // CreateClerk has updated this for its own clerks, but the one put straight at a register has
    // not been counted by it.
    StoreFigures::UpdateClerkTotalWill();
}

void HumanManager::InitRivalClerkNewMap(int mapId) {
    const RivalData* rival = Data::rivalData.Find(RivalManager::GetInstance().GetMapRivalId(mapId));
    // A map without a rival gets no rival clerks.
    if (!rival) return;
    std::vector<RivalClerkData*> staff = RecordsOf(Data::rivalClerkData, [&](const RivalClerkData& clerk) {
        return Contains(rival->clerk_, clerk.id_);
    });
    MyExtensions::Shuffle(staff);
    // Taking from the end of the shuffled list gives each register a random clerk and uses nobody
    // twice. With three registers and two clerks, the third register stays without one.
    for (Building* post : MapManager::GetInstance().GetMap(mapId).GetAvailableRivalRegister()) {
        if (staff.empty()) break;
        const int id = staff.back()->id_;
        StandAtRegister(*AddPerson<RivalClerk>(mapId, id), id, *post);
        staff.back()->inChargedBuildingUid_ = post->uId_;
        staff.pop_back();
    }
}

Ref<Clerk> HumanManager::CreateClerk(int mapId, const ClerkData& clerkData, int shift) {
    Trace(u">> Create CLERK ");
    const Ref<Clerk> clerk = AddPerson<Clerk>(mapId, clerkData.id_);
    StoreFigures::UpdateClerkTotalWill();
    // The shift must be set before IsInShift is asked below. A clerk outside its shift is present
    // but invisible; one within it starts from outside at once.
    clerk->SetShift(shift);
    Spawn(*clerk, nullptr);
    clerk->SetInvisible(!clerk->IsInShift());
    if (clerk->IsInShift()) clerk->StartShiftOutside();
    return clerk;
}

// --- Customers -------------------------------------------------------------------------------------------

Ref<Customer> HumanManager::CreateCustomer(int mapId, CustomerData& customerData, bool hasMoney,
                                           Building* spawnPoint, bool forceVisit) {
    const Ref<Customer> customer = AddPerson<Customer>(mapId, customerData.id_);
    Spawn(*customer, spawnPoint);
    PointOutFirstCelebrity(customer);
    // Money is settled before SetOut and the first Update, so both already see the flag.
    if (hasMoney) customer->flag_.Set(Human::FLAG_HAS_MONEY);
    customer->SetOut(forceVisit);
    customer->Update();
    // Stays set until UpdateMonth clears it for all customers.
    customerData.SetFlag2(CustomerData::FLAG2_MONTHLY_APPEARED);
    return customer;
}

// --- Who is there ----------------------------------------------------------------------------------------

template <class Kind>
WorldList<Kind> HumanManager::Everybody() {
    const Ref<WorldComponent>& world = MapManager::GetInstance().world_;
    // Without a world the list is empty rather than null, so callers can walk it without asking
    // first.
    return world ? world->GetObjects<Kind>() : WorldList<Kind>(std::make_shared<std::vector<Ref<Kind>>>());
}
// The template's body is in this source file, so other files can link only against the kinds named
// here. A new kind needs its own line.
template WorldList<Human> HumanManager::Everybody();
template WorldList<Clerk> HumanManager::Everybody();
template WorldList<Customer> HumanManager::Everybody();
template WorldList<RivalClerk> HumanManager::Everybody();
template WorldList<Vehicle> HumanManager::Everybody();

HumanManager::ClerkList HumanManager::GetClerkList(int mapId, bool onlyNotBreak, bool onlyVisible,
                                                   bool onlyUniqueClerkId, bool onlyShiftIn) const {
    // Filled only when onlyUniqueClerkId is asked; otherwise it stays empty and rejects nobody. An
    // id is noted only after the clerk has passed the other filters, so one on break does not hide
    // a second person with the same id who is working.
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

// A clerk with -1 in either coordinate has no break room and is never listed. Only (-1, -1)
// together means any room: (-1, 5) is compared as it stands and finds nobody.
HumanManager::ClerkList HumanManager::GetClerkInBreakList(int mapId, int xi, int yi) const {
    return FindPeople<Clerk>(mapId, [&](const Clerk& h) {
        return IsContracted(h) && h.breakXi_ != -1 && h.breakYi_ != -1 &&
               ((xi == -1 && yi == -1) || (h.breakXi_ == xi && h.breakYi_ == yi));
    });
}

HumanManager::CustomerList HumanManager::GetCustomerList(int mapId, Human::STORE_TYPE storeType,
                                                         bool indoorOnly) const {
    return FindPeople<Customer>(mapId, [&](const Customer& h) {
        // For a single kind of store, isRival must equal whether RIVALONLY was asked, so the
        // remaining value gives those who are not the rival's.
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
    return FindPeople<Human>(mapId, [](const Human& h) { return !IsVehicle(h); });
}

HumanManager::HumanList HumanManager::GetAllHumanInMap(int mapId) const {
    // The -1 lets everybody through IsOn, and the test then compares the map exactly. So here a
    // mapId of -1 does not mean every map, and vehicles are included.
    return FindPeople<Human>(-1, [&](const Human& h) { return h.mapId_ == mapId; });
}

Ref<Human> HumanManager::GetHumanFromId(int mapId, int id) const {
    return FindPerson<Human>(mapId, [&](const Human& h) { return h.id_ == id && !IsVehicle(h); });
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
    // Each clerk id counts once over all maps. lv_ starts at 0, so one is added: clerks with lv_ 0
    // and 3 give 1 + 4 = 5.
    for (const Ref<Clerk>& clerk : GetClerkList(-1, false, false, true))
        sum += clerk->cl_data_->lv_ + 1;
    Trace(u"Total clerk lv : ", sum);
    return sum;
}

int HumanManager::GetClerkMaxLevel() const {
    int best = 0;
    // Needs no unique ids, as a repeated clerk can't change the maximum. Without clerks the result
    // is 0.
    for (const Ref<Clerk>& clerk : GetClerkList(-1))
        best = std::max(best, clerk->cl_data_->lv_ + 1);
    return best;
}

Text HumanManager::GetClerkTaskBonusText(int clerkId) const {
    // The clerk's type must have at least two bonus tasks, since both are named. The tab keeps the
    // two names apart for the two places in the pattern.
    const std::vector<int>& tasks = Data::clerkTypeData[Data::clerkData[clerkId].type_].bonus_task_;
    const auto name = [&](int index) {
        return Language::LT(Data::clerkTaskData[port::At(tasks, index)].name_);
    };
    return Language::LT(u"<0>/<1>", Concat(name(0), u"\t", name(1)));
}

void HumanManager::RemoveHuman(Human& human) {
    human.Destroy();
}

// --- The clock -------------------------------------------------------------------------------------------

void HumanManager::UpdateHour() {
    // Newcomers are looked for five times a day, at these hours exactly.
    if (Contains(std::array{8, 11, 14, 17, 20}, CElapsedTime::GetHour())) Ch_newComer();
}

void HumanManager::Ch_newComer() {
    PlayerData& player = PlayerData::GetInstance();
    const int area = player.GetAreaId(S::CurrentMapId);
    std::vector<int> newcomers;
    for (const CustomerData& customer : Data::customerData) {
        // Known customers are passed over, so nobody is announced twice.
        if (!customer.Check(CustomerData::FLAG_ENABLE) || player.customer_find[customer.id_]) continue;
        // Area -1 fits any area; otherwise it must be that of the current map.
        if (customer.area_ != -1 && customer.area_ != area) continue;
        // Either is enough: the script's terms hold now, or the condition was marked as completed
        // earlier.
        if (!ScriptEvent::CheckTerm(customer.discoverTermsScript_) &&
            !customer.Check2(CustomerData::FLAG2_DISCOVER_CONDITION_COMPLETED))
            continue;
        Trace(u"新客発見 [", customer.id_, u"]：", customer.name_);
        Finds::DiscoverCustomer(customer.id_);
        newcomers.push_back(customer.id_);
    }
    // One screen shows all newcomers of this round, and none opens when there are none.
    if (!newcomers.empty()) screens::Open(screens::TownNewCustomer{std::move(newcomers)});
}

void HumanManager::UpdateMonth() {
    PlayerData& player = PlayerData::GetInstance();
    for (CustomerData& customer : Data::customerData) {
        if (customer.Check2(CustomerData::FLAG2_MONTHLY_DROP_PRESENT))
            Trace(u"Customer ID ", customer.id_, u" : SET MONTHLY DROP PRESENT FLAG OFF ");
        customer.SetFlag2(CustomerData::FLAG2_MONTHLY_DROP_PRESENT | CustomerData::FLAG2_MONTHLY_APPEARED,
                          false);
    }
    // Only clerks on the current map are looked at. The flag is set once the months worked reach
    // the limit, and it is not taken back here.
    for (const Ref<Clerk>& clerk : GetClerkList(S::CurrentMapId)) {
        if (clerk->workMonth_ < Define::CLERK_REDUCE_TASK_DELAY_REQUIRE_MONTH ||
            clerk->flag_cl_.Has(Clerk::FLAG_CL_REDUCE_TASK_DELAY))
            continue;
        clerk->flag_cl_.Set(Clerk::FLAG_CL_REDUCE_TASK_DELAY);
        Trace(u" Clerk id : ", clerk->cl_data_id, u" reduce task delay flag ON");
    }
    // Counted before the test, so with a limit of 3 the third month after a reset brings the level
    // check. The count then starts again from 0.
    Tick(player.clerk_lvup_month_count_);
    if (player.clerk_lvup_month_count_ >= Define::CLERK_ROUTINE_CHECK_LEVELUP_MONTH) {
        UpdateClerkLv(true);
        player.clerk_lvup_month_count_ = 0;
    }
    // The new month's salary counts as not yet paid.
    player.flg_game.Clear(PlayerData::GAME_MONTHLY_CLERK_SALARY_PAID);
}

void HumanManager::UpdateYear() {
    for (CustomerData& customer : Data::customerData)
        customer.monthly_buy_ = customer.monthly_enterStore_ = {};
}

}  // namespace game

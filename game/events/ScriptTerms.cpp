/*
 * Tests the terms of scripts, lines of integers that begin with their type, against the present
 * state of the game. CheckTerm for a line first asks MeasureTerm for a number and compares that
 * with the line's second and third elements; when there is none, HoldsTerm judges the line by the
 * operands of its own type. CheckTerm for a script needs its lines to hold together, and the one
 * for an event id looks at the event's own state before its script. The values are read from the
 * player, the stores, the managers and the tables during the call, so a result is good for that
 * moment.
 */
#include "game/save/S.h"
#include "game/business/PRManager.h"
#include "game/business/RivalManager.h"
#include "game/business/SpRackManager.h"
#include "game/data/Data.h"
#include "game/events/AchievementManager.h"
#include "game/events/MiddleWindowManager.h"
#include "game/events/ScriptEvent.h"
#include "game/events/Shorthand.h"
#include "game/player/CElapsedTime.h"

namespace game {
namespace {

using TermLine = ScriptEvent::Line;

/// Element `index` is what the value is compared with, and the next one says how.
bool Compares(std::int64_t value, const TermLine& line, int index) {
    // For a line [type, 500, c] and index 1, the value is tested against 500 with comparer c.
    // Forms with more operands in front pass a higher index, and element index + 1 has to exist as
    // well.
    return ScriptEvent::Compare(value, port::At(line, index), port::At(line, index + 1));
}

/// For whatever is no term.
bool HoldsByDefault(const TermLine& line) {
    // The second operand decides, then the third if there is one: [type, 5] and [type, 5, 0] hold,
    // while [type, 5, 1] and [type, 5, 0, -1] don't.
    return line.size() < 3 || (line[2] <= 0 && (line.size() < 4 || line[3] >= 0));
}

int CompletableAchievements() {
    // The count is only as fresh as the last check, so the check has to come before the count is
    // read.
    AchievementManager& achievements = AchievementManager::GetInstance();
    // Until the player has their menu nobody else measures them.
    if (!port::At(Player().menu_find, MenuData::ACHIEVEMENT)) achievements.CheckCompleteAchievement(false);
    return achievements.GetCompletableNum();
}

int BestShelfCharm() {
    // Starting from 0 gives a map without shelves a charm of 0, which is still compared like any
    // other value.
    int best = 0;
    for (const Building* shelf : Maps().GetBuildingListByType(ChipModel::TYPE_SHELF, S::CurrentMapId))
        best = std::max(best, shelf->GetCharm(-1));
    return best;
}

int FinishedAchievements(int difficulty) {
    return AchievementManager::GetInstance().GetTotalFinishAchievement(difficulty);
}

/// The game's value for the terms of the form [type, value, comparison, …]; none for any other.
std::optional<std::int64_t> MeasureTerm(const TermLine& line) {
    // This is a lambda so that element 3 is read only in the cases for one product. Lines of the
    // other types may end at element 2, and reading further would throw.
    const auto product = [&]() -> ProductData& { return Data::productData[port::At(line, 3)]; };
    using enum ScriptType;
    // The bound and the comparer sit at 1 and 2 for these types, which is why a row id comes after
    // them, at 3. A type added here must keep that order, or else belongs in HoldsTerm.
    switch (ScriptEvent::GetScriptType(line)) {
        case Money:
            return S::Money();
        case Idea:
            return S::Idea();
        case KPoint:
            return S::Kpoint();
        case Knowledge:
            return S::Knowledge();
        case GameYear:
            return CElapsedTime::GetYear();
        case GameMonth:
            // One is added because scripts count months from 1: a GetMonth of 0 is compared as 1.
            // The week below is shifted in the same way, the year and the hour are not.
            return CElapsedTime::GetMonth() + 1;
        case GameWeek:
            return CElapsedTime::GetWeek() + 1;
        case GameHour:
            return CElapsedTime::GetHour();
        case Economy:
            return Player().GetBusinessGrade();
        case Weather:
            return Player().nowWeather_;
        case Fever:
            return Player().total_fever_;
        case ConveniRank:
            return S::Rank();
        case Lap:
            return S::Lap();
        case HighScore:
            return S::System::Highscore();

        case MonthlySale:
            return Player().GetMonthlyReportInfo(PlayerData::REPORTTYPE_BENEFIT, PlayerData::REPORT_PLUS,
                                                 S::Month, -1);
        case SoldOutNum:
            return PlayerData::GetTotalSoldOut();
        case SpRackNum:
            return SpRackManager::GetInstance().GetTotalActiveSpRack();
        case CurrentTopic:
            return Player().GetMapTopic(S::CurrentMapId, -1);
        case DemandUpCount:
            return S::DemandUpCount();
        case Item:
            return Player().item_use_cnt_;

        case ProductDevelop:
            return S::ProductDevelop();
        case ProductDevelopSuccess:
            return S::ProductDevelopSuccess();
        case ProductSet:
            return Maps().GetSellingProductNum(-1, S::CurrentMapId);
        case SpecificProductSet:
            // Going through the row instead of passing the operand on makes an id without a row
            // throw, where it might otherwise be counted as a product that nobody sells.
            return Maps().GetSellingProductNum(product().id_, S::CurrentMapId);
        case ProductSubTypeSet:
            return MapManager::GetSellingProductNumBySubType(Data::subTypeData[port::At(line, 3)].id_);
        case ProductQuality:
            // Taking the maximum needs at least one element in the list.
            return std::ranges::max(Player().sellProductMaxQuality_);
        case SpecificProductQuality:
            return product().GetQuality();
        case ProductCharm:
            return BestShelfCharm();
        case SpecificProductCharm:
            return product().GetCharm();

        case TotalCustomer:
            return People().GetTotalCustomerCome();
        case TotalRegular:
            return People().GetTotalRegularCustomer();
        case ClerkLv:
            return People().GetClerkMaxLevel();
        case ClerkParamUp:
            return Player().clerk_paramUp_num_;

        case RivalWin:
            return RivalWins();
        case RivalAppearNum:
            return RivalManager::GetInstance().rival_appear_num_;
        case AllianceNegotiation:
            return Player().alliance_nego_num;
        case AllianceCompletedCount:
            return CountRows(Data::allianceData, &AllianceData::isCompleted);
        case CompetitionWinCount:
            return CountRows(Data::compeData, &CompeData::isFinish);
        case CompetitionLoseCount:
            return Player().competition_lose_num_;

        case Achievement:
            return FinishedAchievements(-1);
        case AchievementBronze:
            return FinishedAchievements(AchievementData::DIFFICULTY_BRONZE);
        case AchievementSilver:
            return FinishedAchievements(AchievementData::DIFFICULTY_SILVER);
        case AchievementGold:
            return FinishedAchievements(AchievementData::DIFFICULTY_GOLD);
        case AchievementPlatinum:
            return FinishedAchievements(AchievementData::DIFFICULTY_PLATINUM);
        case CompletableAchievement:
            return CompletableAchievements();
        default:
            // No value is different from a value of 0: it passes the line on to HoldsTerm.
            return std::nullopt;
    }
}

bool AnyRegisterQueue(const TermLine& line) {
    // One register whose own count passes is enough; the queues aren't added up. Without registers
    // the term fails, even for a comparer that 0 would satisfy.
    return std::ranges::any_of(Maps().GetCashRegisterList(-1), [&](const Building* cashRegister) {
        return Compares(cashRegister->GetTotalCustomerInChip(), line, 1);
    });
}

bool AnyStoreEquipped(int equipId, const TermLine& line) {
    // Each open store is compared by itself. With 2 in one store and 3 in another, a term that
    // asks for at least 4 fails.
    for (int mapId = 0; mapId < Define::MAX_MAP; mapId++) {
        if (Player().IsOpen(mapId) && Compares(Maps().GetTotalRegiEquipped(equipId, mapId), line, 2))
            return true;
    }
    return false;
}

bool HasVisited(const CustomerData& customer) {
    return customer.Check2(CustomerData::FLAG2_FIRST_VISIT);
}

template <class Test>
bool AllLivingIn(const AreaData& area, Test test) {
    // Counts the area's customers that fail the test and wants none, so an area without customers
    // holds. The test goes through std::invoke because callers pass a function as well as a
    // pointer to a member function.
    return CountRows(Data::customerData, [&](const CustomerData& customer) {
               return customer.area_ == area.id_ && !std::invoke(test, customer);
           }) == 0;
}

/// The month's battle is judged after the report: until then its count isn't told.
bool ComparesBattles(int battles, const TermLine& line) {
    // While the window is still due, a line such as [type, 3, 2] fails even with 3 battles
    // counted, because its third element is above 0.
    return MiddleWindowManager::Ch_DrawMiddleWindow() ? HoldsByDefault(line) : Compares(battles, line, 1);
}

bool IsPromoting(const PromoteData& promotion) {
    const PRManager& pr = PRManager::GetInstance();
    // Being selected for the current month isn't enough: the paid flag must be set too.
    return pr.GetSelectedPR(PRManager::MONTH::CURRENT) == promotion.id_ &&
           (pr.flag_ & PRManager::FLAG_PR_MONTLY_PAID) != 0;
}

template <class Row>
bool IsCompletedRow(const Row* row) {
    // Rows come from Find here, so an id without a row makes the term false. The tables read with
    // [] throw instead.
    return row && row->isCompleted_;
}

/// The terms of the other forms. Most have an id as their first operand.
bool HoldsTerm(const TermLine& line) {
    const auto at = [&](int index) { return port::At(line, index); };
    // Looked up only when a case calls it, as element 1 is an equipment id for just a few of the
    // types.
    const auto equipment = [&] { return Data::regiEquipmentData[at(1)].id_; };
    const RivalManager& rivals = RivalManager::GetInstance();
    using enum ScriptType;
    switch (ScriptEvent::GetScriptType(line)) {
        case EventExeced:
            return ScriptEvent::CheckAlreadyEvent(at(1));
        case CompletedAnnualSales:
            return IsCompletedRow(Data::annualSalesData.Find(at(1)));
        case RewardReceived:
            return IsCompletedRow(Data::regularRewardData.Find(at(1)));
        case SpecialReward:
            return Data::specialRewardData[at(1)].isFinish();
        case AllianceNegotiationCompleted:
            return Data::allianceData[at(1)].isCompleted();
        case CurrentPR:
            return IsPromoting(Data::promoteData[at(1)]);
        case SeasonRank:
            // A rank of -1 fails before the comparison; otherwise it would satisfy a term such as
            // "less than 3".
            return S::BestSeasonRank != -1 && Compares(S::BestSeasonRank, line, 1);
        case GameEveryYears:
            // [type, 2, x, 3] holds in the years 2, 5, 8 and so on. The interval is tested first,
            // which keeps a 0 from reaching the remainder.
            return at(3) >= 1 && (CElapsedTime::GetYear() - at(1)) % at(3) == 0;

        case ChipModel:
            // The bound is element 3 and the comparer element 4; element 2 isn't read for this
            // type.
            return Compares(Maps().GetTotalBuilding(Data::chipModel[at(1)].id_, S::CurrentMapId), line, 3);
        case RegiQueue:
            return AnyRegisterQueue(line);
        case RegiEquipment:
            return Compares(MapManager::GetTotalRegiEquipment(equipment(), -1), line, 2);
        case RegiEquipped:
            return Compares(Maps().GetTotalRegiEquipped(equipment(), -1), line, 2);
        case SingleMapRegiEquiped:
            return AnyStoreEquipped(equipment(), line);

        case ProductPopularity:
            // Two operands go into the count, which moves the bound and the comparer to 3 and 4.
            return Compares(PlayerData::GetTotalQualifyProductByPopularity(at(1), at(2)), line, 3);
        case ProductSubject:
            return Compares(PlayerData::GetTotalQualifyProductBySubject(at(1), at(2)), line, 3);
        case SpecificProductPopularity:
        case SpecificProductSubject:
            return false;

        case CustomerVisitStore:
            return HasVisited(Data::customerData[at(1)]);
        case CustomerDreamCompleted:
            return Data::customerData[at(1)].isFinishDreamEvent();
        case CustomerRegularCompleted:
            return Data::customerData[at(1)].IsRegular();

        case OpenStoreInArea:
            return Player().GetAreaId(S::CurrentMapId) == Data::areaData[at(1)].id_;
        case AreaGoalCompleted:
            return Data::areaData[at(1)].isGoalCleared();
        case AreaAllCustomerVisitStore:
            return AllLivingIn(Data::areaData[at(1)], HasVisited);
        case AreaAllCustomerRegularCompleted:
            return AllLivingIn(Data::areaData[at(1)], &CustomerData::IsRegular);

        case RivalBattle:
            return rivals.IsOpenOnMap(S::CurrentMapId);
        case RivalAnnualWin:
            return ComparesBattles(rivals.GetAnnualWinCount(), line);
        case RivalAnnualLose:
            return ComparesBattles(rivals.GetAnnualLoseCount(), line);
        default:
            return HoldsByDefault(line);
    }
}

}  // namespace

bool ScriptEvent::Compare(std::int64_t val1, std::int64_t val2, int comparer) noexcept {
    switch (comparer) {
        // The game's value is on the left. With 5 against 5, COMPARA_OVER, COMPARA_UNDER and
        // COMPARA_EQUAL hold, while COMPARA_OVER_UP, COMPARA_LESS and COMPARA_NOT_EQUAL don't.
        case COMPARA_OVER_UP:
            return val1 > val2;
        case COMPARA_OVER:
            return val1 >= val2;
        case COMPARA_UNDER:
            return val1 <= val2;
        case COMPARA_LESS:
            return val1 < val2;
        case COMPARA_EQUAL:
            return val1 == val2;
        case COMPARA_NOT_EQUAL:
            return val1 != val2;
        default:
            return false;
    }
}

bool ScriptEvent::CheckTerm(const Line& terms) {
    const std::optional<std::int64_t> value = MeasureTerm(terms);
    // Asks whether there is a number, not whether it is nonzero: a measured 0 is compared too.
    return value ? Compares(*value, terms, 1) : HoldsTerm(terms);
}

bool ScriptEvent::CheckTerm(const Script& script) {
    // The test for an empty script is needed because all_of is true for an empty range. Testing
    // stops at the first line that fails, so later lines aren't read then.
    return !script.empty() && std::ranges::all_of(script, [](const Line& line) { return CheckTerm(line); });
}

bool ScriptEvent::CheckTerm(int id) {
    const EventData* event = Data::eventData.Find(id);
    // The order matters: an unknown id is refused before the row is used, and a spent event before
    // its terms are measured.
    return event && !event->IsSpent() && CheckTerm(event->termsScript_);
}

}  // namespace game

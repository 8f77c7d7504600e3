/*
 * Runs the contests from discovery to result, with the current entry kept in PlayerData.
 * SetCurrentCompetition chooses the contest, StartCompetition stores clerk and shelf,
 * Ch_winCompetition scores them against the rivals, GetReward opens the prize screens, and
 * EndCompetition records the result and clears the entry. That order matters, since scoring and
 * rewards read the ids that EndCompetition sets to -1. Contests that do not loop are offered
 * first, and the looping ones take over when the others are won.
 */
#include "game/store/business/CompetitionManager.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "game/store/map/Building.h"
#include "game/store/people/Clerk.h"

#include <cmath>

namespace game {
namespace {

using ClerkInfo = PlayerData::COMPE_CLERK;
using ShelfInfo = PlayerData::COMPE_SHELF;

// Needs a chosen contest: the id is -1 after EndCompetition.
CompeData& CurrentContest() {
    return Data::compeData[PlayerData::GetInstance().competition_current_id_];
}

/// Halves go to the even neighbour.
std::int64_t RoundedPercent(std::int64_t value, int percent) {
    // 50 at 25 percent is 12.5 and gives 12; 54 is 13.5 and gives 14.
    return ToLong(std::nearbyint(static_cast<float>(value * percent) / 100));
}

// The contest's index picks maximum stamina (0), will (1) or develop (2); an index outside the
// list gives 0.
int JudgedParameter(const ClerkData& clerk, const CompeData& contest) {
    const int values[] = {clerk.GetMaxStamina(), clerk.GetWill(), clerk.GetDevelop()};
    return Lib::CheckLength(values, contest.clerkParameter_compe) ? values[contest.clerkParameter_compe] : 0;
}

/// Its quality, less for each slot that misses the theme. Nothing when no slot comes near it.
std::optional<std::int64_t> JudgedQuality(const Building& shelf, const CompeData& contest) {
    // Without a theme the quality counts in full and the slots are not looked at.
    if (contest.subType_ == -1) return shelf.GetQuality();
    int rate = 100;
    bool qualifies = false;
    for (const int id : shelf.sellProductId) {
        const ProductData* product = Data::productData.Find(id);
        const bool onTheme = product && product->subType_ == contest.subType_,
                   ofType = product && product->type_ == contest.type_;
        // On the theme costs nothing, the same type 8, another type 16, no product 25. One slot of
        // each leaves 100 - 8 - 16 - 25 = 51, so a quality of 200 counts as 102.
        rate -= !product ? 25 : onTheme ? 0 : ofType ? 8 : 16;
        qualifies = qualifies || onTheme || ofType;
    }
    if (!qualifies) return std::nullopt;
    // One slot on the theme and four without a product bring the rate to 0, yet a shelf that
    // qualifies still gets 1.
    return rate < 1 ? 1 : RoundedPercent(shelf.GetQuality(), rate);
}

}  // namespace

CompetitionManager& CompetitionManager::GetInstance() {
    static CompetitionManager instance;
    return instance;
}

void CompetitionManager::NewGame() {
    for (CompeData& contest : Data::compeData)
        contest.SetNew(true);
}

void CompetitionManager::Init() {
    PlayerData& player = PlayerData::GetInstance();
    player.flg_game.Set(PlayerData::GAME_CAN_COMPETITION);
    ScriptEvent::ExecEvent(player.FirstTime(PlayerData::EVENT_ACT_INIT_COMPETITION) ? EventData::COMPE_00
                                                                                    : EventData::COMPE_RE);
}

void CompetitionManager::UpdateMonth() {
    // Lets GetReward offer the participation prize again.
    PlayerData::GetInstance().flg_game.Clear(PlayerData::GAME_MONTHLY_COMPETITION_PATICIPATE_REWARD_GET);
}

// --- Which there are -------------------------------------------------------------------------------------

void CompetitionManager::CheckNewCompetition() {
    if (!port::At(PlayerData::GetInstance().menu_find, MenuData::CONPE)) return;
    for (CompeData& contest : Data::compeData) {
        // Contests already found are passed over, so that a later rise in rank does not announce
        // them again.
        if (!contest.isEnable() || contest.isFound() || contest.require_lv_ > S::Rank) continue;
        contest.SetFound(true);
        contest.SetNew(true);
        screens::OpenOnTop(screens::NewCompetition{contest.id_});
    }
}

bool CompetitionManager::Ch_completeMainCompetition() {
    auto& flags = PlayerData::GetInstance().flg_game;
    if (flags.Has(PlayerData::GAME_COMPLETE_MAIN_COMPETITION)) return true;
    // Looping contests pass this test without being won.
    if (!std::ranges::all_of(Data::compeData,
                             [](const CompeData& each) { return each.isLoop() || each.isFinish(); }))
        return false;
    Trace(u"All main competition completed !");
    flags.Set(PlayerData::GAME_COMPLETE_MAIN_COMPETITION);
    return true;
}

std::vector<CompeData*> CompetitionManager::CreateAvailableCompetitionList() {
    // May set the completion flag, so even asking for the list or its size can change the player's
    // state.
    const bool allWon = Ch_completeMainCompetition();
    return RecordsOf(Data::compeData, [&](const CompeData& contest) {
        // Once the others are won, enabled looping contests are listed even if they were not
        // found.
        return contest.isEnable() &&
               (allWon ? contest.isLoop() : contest.isFound() && !contest.isLoop() && !contest.isFinish());
    });
}

int CompetitionManager::GetAvailableCompetitionNum() {
    return static_cast<int>(CreateAvailableCompetitionList().size());
}

// --- An entry --------------------------------------------------------------------------------------------

void CompetitionManager::SetCurrentCompetition(const CompeData& competition) {
    PlayerData& player = PlayerData::GetInstance();
    player.competition_current_id_ = competition.id_;
    player.competition_current_reward_id_ = competition.rewardId_;
}

int CompetitionManager::GetClerkCompatibility(int clerkId) const {
    const CompeData& contest = CurrentContest();
    const auto total = [&](int rival) {
        return port::At(contest.clerkParameter_rival_, rival) +
               port::At(contest.shelfParameter_rival_, rival);
    };
    // The mark is the rival with the highest sum of clerk and shelf: 60 + 40 and 30 + 80 set it at
    // 110.
    const int value = JudgedParameter(Data::clerkData[clerkId], contest),
              mark = std::max(total(CompeData::ONE), total(CompeData::TWO));
    Trace(u"Clerk Param ", value, u" vs Rival Param ", mark);
    // A mark of 0 gives 0 percent and so a weak match. Against 200, a value of 250 is 125 percent
    // and strong, 230 is 115 and normal, 229 is cut to 114 and weak.
    const int percent = mark == 0 ? 0 : value * 100 / mark;
    return percent >= 125 ? COMPATIBILITY_STRONG : percent >= 115 ? COMPATIBILITY_NORMAL : COMPATIBILITY_WEAK;
}

// Expects the contest to be chosen already. Clerk and shelf are kept by their ids, so the caller
// has to bring the shelf again for the scoring.
void CompetitionManager::StartCompetition(const Building& shelf, const Clerk& clerk) {
    PlayerData& player = PlayerData::GetInstance();
    player.flg_game.Clear(PlayerData::GAME_CAN_COMPETITION);
    player.flg_game.Set(PlayerData::GAME_IS_COMPETING);
    player.competition_month_count_ = 6;
    player.competition_clerkInfo_[ClerkInfo::ID] = clerk.cl_data_id;
    player.competition_clerkInfo_[ClerkInfo::MAPID] = clerk.mapId_;
    player.competition_shelfInfo_[ShelfInfo::CHIPID] = shelf.ModelId();
    player.competition_shelfInfo_[ShelfInfo::UID] = shelf.uId_;
    AppData::GetInstance().isUpdateBGM_ = false;
    ScriptEvent::ExecEvent(EventData::COMPET_TIME);
}

void CompetitionManager::CalculatePlayerScore(Building& shelf) {
    PlayerData& player = PlayerData::GetInstance();
    const CompeData& contest = CurrentContest();
    const int clerk = JudgedParameter(Data::clerkData[player.competition_clerkInfo_[ClerkInfo::ID]], contest);
    // Only the quality can come back empty; the charm is a number whatever the shelf sells.
    const std::optional<std::int64_t> goods = contest.shelfParameter_compe_ == CompeData::SHELF_PARAM_QUALITY
                                                  ? JudgedQuality(shelf, contest)
                                                  : shelf.GetCharm();

    int& clerkScore = player.competition_clerkInfo_[ClerkInfo::SCORE];
    std::int64_t& shelfScore = player.competition_shelfInfo_[ShelfInfo::SCORE];
    // A shelf that misses the theme costs the clerk's points too: the scores are then 0 and 1.
    clerkScore = goods ? static_cast<int>(RoundedPercent(clerk, Define::COMPETITION_WIN_RATE[0])) : 0;
    shelfScore = goods ? RoundedPercent(*goods, Define::COMPETITION_WIN_RATE[1]) : 1;
    Trace(u"[CalculatePlayerScore] Player clerk score : ", clerkScore, u" Shelf score : ", shelfScore);
}

bool CompetitionManager::Ch_winCompetition(Building& shelf) {
    // Writes the two scores that the sum below reads, so it has to run first.
    CalculatePlayerScore(shelf);
    const PlayerData& player = PlayerData::GetInstance();
    const CompeData& contest = CurrentContest();
    // A tie wins. The rivals' best clerk and best shelf are added even if they belong to different
    // rivals: 60 + 40 and 30 + 80 demand 140.
    return player.competition_clerkInfo_[ClerkInfo::SCORE] +
               player.competition_shelfInfo_[ShelfInfo::SCORE] >=
           std::ranges::max(contest.clerkParameter_rival_) + std::ranges::max(contest.shelfParameter_rival_);
}

void CompetitionManager::GetReward(bool playerWon) {
    PlayerData& player = PlayerData::GetInstance();
    // Without a reward id nothing happens, neither a prize nor the event for a loss.
    if (player.competition_current_reward_id_ == -1) return;
    // Each of these screens hands its prize over.
    const auto award = [&](bool isWinner, int kind) {
        screens::Open(screens::CompetitionGetReward{isWinner, player.competition_current_id_,
                                                    player.competition_current_reward_id_, kind});
    };
    if (playerWon) {
        for (const int kind : {CompeRewardData::REWARD_TYPE_CHIP, CompeRewardData::REWARD_TYPE_MONEY,
                               CompeRewardData::REWARD_TYPE_KPOINT})
            award(true, kind);
        if (ProductData* prize = Data::productData.Find(CurrentContest().specialIdeaRewardId_)) {
            Finds::DiscoverProduct(prize->id_);
            prize->SetFlag2(ProductData::FLAG2_IS_COMPE_SPECIAL_REWARD);
            screens::Open(screens::SpReward{prize->id_});
        }
    } else {
        ScriptEvent::ExecEvent(EventData::COMPET_LOSE);
    }
    // Offered to winners and losers alike, as long as this month's flag is not set.
    if (!player.flg_game.Has(PlayerData::GAME_MONTHLY_COMPETITION_PATICIPATE_REWARD_GET))
        award(false, CompeRewardData::REWARD_TYPE_IDEA);
}

void CompetitionManager::EndCompetition(bool playerWon) {
    PlayerData& player = PlayerData::GetInstance();
    Tick(playerWon ? player.competition_win_num_ : player.competition_lose_num_);
    // Both lookups need the ids that are wiped further down. A loss is counted but leaves contest
    // and clerk unmarked.
    if (CompeData* contest = Data::compeData.Find(player.competition_current_id_); contest && playerWon)
        contest->SetFinish(true);
    if (ClerkData* clerk = Data::clerkData.Find(player.competition_clerkInfo_[ClerkInfo::ID]);
        clerk && playerWon)
        clerk->SetFlag2(ClerkData::FLAG2_WIN_COMPETITION);

    player.flg_game.Clear(PlayerData::GAME_IS_COMPETING);
    player.flg_game.Set(PlayerData::GAME_CAN_COMPETITION);
    // Clears the clerk's score along with the ids.
    player.competition_clerkInfo_.fill(-1);
    player.competition_shelfInfo_.fill(-1);
    player.competition_month_count_ = 0;
    player.competition_current_id_ = player.competition_current_reward_id_ = -1;
    player.competition_player_score_offset_ = Util::Random(50);
    AppData::GetInstance().isUpdateBGM_ = true;
}

}  // namespace game

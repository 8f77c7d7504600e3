/*
 * Keeps the game's tables of achievements, leaderboards and trophies, and passes unlocks and
 * scores on to TarvexPlugin. SetData has to fill a table first; until then it is absent, and a
 * lookup logs that and finds nothing. Unlocks and scores go through such a lookup, so an unknown
 * id stops before it reaches the plugin. The tables are static, and the unlock times in them come
 * from the Unlock calls made here, not from the platform.
 */
#include "online/platform/Achievements.h"

#include "base/app/OnlineServices.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/port/JSystem.h"
#include "base/port/Log.h"
#include "base/port/strings/JNumber.h"
#include "base/port/strings/StringUtil.h"

namespace tarvex {
namespace {

// Lets a line leave out its last cells: with two cells, index 3 gives `otherwise`. A cell that is
// there but empty stays empty and does not get the default.
Text CellOf(const std::vector<Text>& cells, std::size_t index, const Text& otherwise = u"") {
    return index < cells.size() ? cells[index] : otherwise;
}

// `id` is the position in the table, not the id_ read from the line. The pointer leads into the
// vector, so it must not be kept across a SetData, which replaces that vector.
template <class Data>
const Data* FindForKey(const Text& owner, const std::optional<std::vector<Data>>& table, int id) {
    if (table && id >= 0 && id < std::ssize(*table)) return &(*table)[id];
    Log::Info(Concat(owner, u".GetKey( ", id, u" )    [ERROR]",
                     table ? Concat(u"Array Over(", id, u"/", table->size(), u")") : Text(u"Not Set Data")));
    return nullptr;
}

template <class Data>
int CountOf(const std::optional<std::vector<Data>>& table) {
    return table ? static_cast<int>(table->size()) : 0;
}

class PlatformGameServices : public GameServices {
    bool IsLogin() override { return Achievement::IsLogin(); }

    // Boards that are switched off count too, because ids are positions; for those
    // GetLeaderboardKey gives "".
    int GetLeaderboardsNum() override { return CountOf(Leaderboard::GetData()); }
    Text GetLeaderboardKey(int id) override { return Leaderboard::GetKey(id); }
    void ShowLeaderboards() override { Leaderboard::Show(); }
    bool StartRankingLoad() override { return Leaderboard::StartRankingLoad(); }
    int IsEndRankingLoad() override { return Leaderboard::IsEndRankingLoad(); }
    Text GetResultRankingLoad() override { return Leaderboard::GetResultRankingLoad(); }
    void SendScore(int id, std::int64_t score) override { Leaderboard::Send(id, score); }

    int GetAchievementsNum() override { return CountOf(Achievement::GetData()); }
    Text GetAchievementKey(int id) override { return Achievement::GetKey(id); }
    void ShowAchievements() override { Achievement::Show(); }
    void LoadAchievements() override { Achievement::LoadAll(); }
    void UnlockAchievement(int id, int progress, bool once) override {
        Achievement::Unlock(id, progress, once);
    }
    void ResetAchievements() override { Achievement::ResetAll(); }

    void SetTrophies(int trophyMax) override { Trophy::SetData(trophyMax); }
    void InitialiseTrophies() override { Trophy::Initialise(); }
};

}  // namespace

void InstallGameServices() {
    // Static, because SetInstance gets a bare pointer that has to outlive this call. Calling again
    // hands over the same object.
    static PlatformGameServices services;
    GameServices::SetInstance(&services);
}

// --- Achievement -------------------------------------------------------------------------------------------

void Achievement::SetData(const std::vector<Text>& achievements) {
    // Filled aside and moved in at the end, so an exception on some line leaves the earlier table
    // whole. A new table starts with everything locked.
    std::vector<AchievementData> table;
    for (const Text& line : achievements) {
        const std::vector<Text> cells = line.Split(u"\t");
        table.push_back({Parse<int>(cells[0]), CellOf(cells, 1)});
    }
    achievementDatas_ = std::move(table);
}

bool Achievement::IsLogin() {
    return TarvexPlugin::IsAuthenticateNativeUser();
}

void Achievement::Show() {
    TarvexPlugin::AchievementShow();
}

void Achievement::LoadAll() {
    TarvexPlugin::AchievementLoad();
}

void Achievement::ResetAll() {
    // Without a table the count is 0, so the optional is not dereferenced; the platform is still
    // told to reset.
    for (int id = 0; id < CountOf(achievementDatas_); id++)
        (*achievementDatas_)[id].getDate_ = -1;
    TarvexPlugin::AchievementResetAll();
}

void Achievement::Unlock(int achievementId, int progress, bool checkOnetime) {
    const Text key = GetKey(achievementId);
    if (key.IsEmpty()) return;
    // A key that isn't empty proves that the table exists and the id is in range, which this
    // access relies on. It is a reference, so the assignment below writes to the table.
    std::int64_t& unlocked = (*achievementDatas_)[achievementId].getDate_;
    // Stops only what has already reached 100 here. A progress of 50 can be sent again and again,
    // even with checkOnetime.
    if (checkOnetime && unlocked != -1) {
        Log::Info(Concat(u"Achievement.Unlock( ", key, u" )    ALREADY"));
        return;
    }
    // Clamped before the comparison, so 130 becomes 100 and unlocks. The time of the first unlock
    // is kept when 100 is sent again.
    progress = std::clamp(progress, 0, 100);
    if (progress == 100 && unlocked == -1) unlocked = JSystem::CurrentTimeMillis();
    Log::Info(Concat(u"Achievement.Unlock( ", key, u" / ", progress, u" )"));
    TarvexPlugin::AchievementSend(key, progress);
}

Text Achievement::GetKey(int achievementId) {
    const AchievementData* data = FindForKey(u"Achievement", achievementDatas_, achievementId);
    return data ? data->key_ : Text(u"");
}

int Achievement::GetUnlockPoint(int achievementId) {
    if (!achievementDatas_)
        Log::Info(Concat(u"Achievement._getUnlockPoint(", achievementId, u")    [ERROR]Not Set Data"));
    return 0;
}

// --- Leaderboard -------------------------------------------------------------------------------------------

void Leaderboard::SetData(const std::vector<Text>& leaderboards) {
    std::vector<LeaderboardData> table;
    for (const Text& line : leaderboards) {
        const std::vector<Text> cells = line.Split(u"\t");
        // The switch is cell 2 and the title cell 3, so a title needs the switch before it. A line
        // of id and key alone gets "1" and is enabled; any number but 0 enables.
        table.push_back({.id_ = Parse<int>(cells[0]),
                         .key_ = CellOf(cells, 1),
                         .title_ = CellOf(cells, 3),
                         .enable_ = Parse<int>(CellOf(cells, 2, u"1")) != 0});
    }
    leaderboardDatas_ = std::move(table);
}

void Leaderboard::Show() {
    TarvexPlugin::ShowScores();
}

Text Leaderboard::GetKey(int leaderboardId) {
    const LeaderboardData* data = FindForKey(u"Leaderboard", leaderboardDatas_, leaderboardId);
    // A board that is switched off looks unknown to callers, which is what keeps Send from sending
    // its score. FindForKey has already logged the other failures.
    if (data && data->enable_) return data->key_;
    if (data) Log::Info(Concat(u"Leaderboard.GetKey( ", leaderboardId, u" )    [ERROR]Flag Disable"));
    return u"";
}

Text Leaderboard::GetAllKey() {
    TextBuilder keys;
    for (int id = 0; id < CountOf(leaderboardDatas_); id++) {
        const LeaderboardData& data = (*leaderboardDatas_)[id];
        // Tested here instead of through GetKey, which would log an error for each board that is
        // switched off. With keys a, b and c and b off, the result is "a|c".
        if (!data.enable_ || data.key_.IsEmpty()) continue;
        if (keys.Length() > 0) keys.Add(u'|');
        keys.Add(data.key_);
    }
    Log::Info(Concat(u"GetAllKey(", keys.Build(), u")"));
    return keys.Build();
}

bool Leaderboard::StartRankingLoad() {
    const Text keys = GetAllKey();
    Log::Info(Concat(u"StartRankingLoad(", keys, u")"));
    // With no usable key the plugin isn't asked, and false tells the caller that there is no load
    // to wait for.
    if (!keys.IsEmpty()) TarvexPlugin::StartRankingLoad(keys);
    return !keys.IsEmpty();
}

int Leaderboard::IsEndRankingLoad() {
    return TarvexPlugin::IsEndRankingLoad();
}

Text Leaderboard::GetResultRankingLoad() {
    return TarvexPlugin::GetResultRankingLoad();
}

void Leaderboard::Send(int leaderboardId, std::int64_t score) {
    const Text key = GetKey(leaderboardId);
    if (key.IsEmpty()) return;
    Log::Info(Concat(u"Leaderboard.SendS( ", key, u" / ", score, u" )"));
    TarvexPlugin::SendScore(key, score);
}

// --- Trophy ------------------------------------------------------------------------------------------------

Trophy::TrophyData::TrophyData(const Text& line) {
    const std::vector<Text> cells = line.Split(u"\t");
    // The line "3" gives id 3, grade 0, not hidden and no texts. Only 1 hides; another number
    // leaves the trophy visible.
    id_ = Parse<int>(cells[0]);
    grade_ = Parse<int>(CellOf(cells, 1, u"0"));
    hide_ = Parse<int>(CellOf(cells, 2, u"0")) == 1;
    title_ = CellOf(cells, 3);
    explain_ = CellOf(cells, 4);
}

void Trophy::Initialise() {
    TarvexPlugin::TrophyInitialise();
}

void Trophy::Terminate() {
    TarvexPlugin::TrophyTerminate();
}

void Trophy::SetData(int trophyMax) {
    if (trophyMax <= 0) return;
    // Drops the earlier table together with its unlock times. For trophyMax 5 the ids are 0 to 4,
    // each equal to its position. A count of 0 or less has returned above and leaves the table
    // alone.
    trophyDatas_.emplace();
    for (int id = 0; id < trophyMax; id++)
        trophyDatas_->emplace_back(ToText(id));
}

void Trophy::SetPoints(std::span<const int> points) {
    // Either all the grades get new points or none does: a span of another length is logged and
    // the old points stay.
    if (points.size() == trophyPoints_.size())
        std::ranges::copy(points, trophyPoints_.begin());
    else
        Log::Info(Concat(u"Trophy.SetPoints[ERROR]    points.Length = ", points.size(), u"(MISMATCH)"));
}

Trophy::TrophyData* Trophy::Find(const Text& caller, int trophyId) {
    if (!trophyDatas_) Log::Info(Concat(u"Trophy.", caller, u"(", trophyId, u")    [ERROR]Not Set Data"));
    // Without a table CountOf is 0, so no id passes the range check and the optional is not
    // dereferenced. An id out of range gives null without a log entry.
    return trophyId >= 0 && trophyId < CountOf(trophyDatas_) ? &(*trophyDatas_)[trophyId] : nullptr;
}

void Trophy::Unlock(int trophyId, bool checkOnetime) {
    TrophyData* trophy = Find(u"Unlock", trophyId);
    if (!trophy) return;
    if (checkOnetime && trophy->getDate_ != -1) {
        Log::Info(Concat(u"Trophy.Unlock(", trophyId, u")    ALREADY"));
        return;
    }
    // Without checkOnetime the unlock is sent again, but the first time stays.
    if (trophy->getDate_ == -1) trophy->getDate_ = JSystem::CurrentTimeMillis();
    Log::Info(Concat(u"Trophy.Unlock(", trophyId, u")"));
    TarvexPlugin::TrophyUnlock(trophyId);
}

bool Trophy::IsUnlock(int trophyId) {
    const TrophyData* trophy = Find(u"IsUnlock", trophyId);
    return trophy && trophy->getDate_ != -1;
}

int Trophy::GetGradePoint(int grade) {
    // The remainder keeps the index inside the array: grade 5 counts as grade 1, which has 6
    // points unless SetPoints has changed them.
    return grade < 0 ? 0 : trophyPoints_[grade % TROPHY_GRADE_MAX];
}

int Trophy::GetUnlockPoint(int trophyId) {
    if (const TrophyData* trophy = Find(u"_getUnlockPoint", trophyId))
        return trophy->getDate_ == -1 ? 0 : GetGradePoint(trophy->grade_);
    int sum = 0;
    // Runs only for -1, which Find has turned down as a position; another unknown id falls through
    // with 0. Each round calls this method for one trophy, and locked ones add 0. With the initial
    // points, unlocked trophies of grades 0 and 2 give 3 + 18 = 21.
    for (int id = 0; trophyId == -1 && id < CountOf(trophyDatas_); id++)
        sum += GetUnlockPoint(id);
    return sum;
}

}  // namespace tarvex

#pragma once

#include "base/port/Core.h"

#include <array>
#include <optional>
#include <span>
#include <vector>

namespace tarvex {

// What the platform's game service keeps for its players. The game supplies the tables, as lines of cells
// between TABs; an "id" is a position in its table. A time is milliseconds since 1970, or -1 while locked.

class Achievement {
  public:
    static constexpr int ACHIEVEMENT_GRADE_BRONZE = 0, ACHIEVEMENT_GRADE_SILVER = 1;
    static constexpr int ACHIEVEMENT_GRADE_GOLD = 2, ACHIEVEMENT_GRADE_MAX = 3;
    struct AchievementData {
        int id_ = 0;
        Text key_ = u"";
        std::int64_t getDate_ = -1;
    };

    /// Id and key.
    static void SetData(const std::vector<Text>& achievements);
    static const std::optional<std::vector<AchievementData>>& GetData() { return achievementDatas_; }
    static bool IsLogin();
    static void Show();
    static void LoadAll();
    static void ResetAll();
    /// It is unlocked by a progress of 100.
    static void Unlock(int achievementId, int progress, bool checkOnetime);
    /// "" for an unknown one.
    static Text GetKey(int achievementId);
    /// Achievements have no points: 0.
    static int GetUnlockPoint(int achievementId = -1);

  private:
    static inline std::optional<std::vector<AchievementData>> achievementDatas_;
};

class Leaderboard {
  public:
    static constexpr int RESULT_CONNECTING = -1, RESULT_ERROR = -2, RESULT_ERROR_OS = -3;
    static constexpr int RESULT_ERROR_NODATA = -4, RESULT_ERROR_CLOSE = -5;
    struct LeaderboardData {
        int id_ = 0;
        Text key_ = u"", title_ = u"";
        int score_ = 0, ranking_ = 0;
        std::int64_t date_ = -1;
        bool enable_ = true;
    };

    /// Id and key, and perhaps 0 for one that is switched off, and a title.
    static void SetData(const std::vector<Text>& leaderboards);
    static const std::optional<std::vector<LeaderboardData>>& GetData() { return leaderboardDatas_; }
    static bool IsLogin() { return Achievement::IsLogin(); }
    static void Show();
    /// "" for one that is unknown or switched off.
    static Text GetKey(int leaderboardId);
    /// Joined by "|".
    static Text GetAllKey();
    /// False when there is nothing to load.
    static bool StartRankingLoad();
    /// One of RESULT_*, or above 0 when the rankings are there.
    static int IsEndRankingLoad();
    static Text GetResultRankingLoad();
    static void Send(int leaderboardId, std::int64_t score);

  private:
    static inline std::optional<std::vector<LeaderboardData>> leaderboardDatas_;
};

class Trophy {
  public:
    static constexpr int TROPHY_GRADE_BRONZE = 0, TROPHY_GRADE_SILVER = 1, TROPHY_GRADE_GOLD = 2;
    static constexpr int TROPHY_GRADE_PLATINUM = 3, TROPHY_GRADE_MAX = 4;
    struct TrophyData {
        /// The id alone, or with grade, 1 for a hidden one, title and explanation.
        explicit TrophyData(const Text& line);
        int id_ = 0, grade_ = 0;
        bool hide_ = false;
        Text title_ = u"", explain_ = u"";
        std::int64_t getDate_ = -1;
    };

    static void Initialise();
    static void Terminate();
    /// So many bronze ones.
    static void SetData(int trophyMax);
    static const std::optional<std::vector<TrophyData>>& GetData() { return trophyDatas_; }
    /// One for each grade.
    static void SetPoints(std::span<const int> points);
    static void Unlock(int trophyId, bool checkOnetime);
    static bool IsUnlock(int trophyId);
    static int GetGradePoint(int grade);
    /// Of one that is unlocked, or of all those.
    static int GetUnlockPoint(int trophyId = -1);

  private:
    /// Null for an unknown one; without a table that is logged for the caller.
    static TrophyData* Find(const Text& caller, int trophyId);

    static inline std::array<int, TROPHY_GRADE_MAX> trophyPoints_{3, 6, 18, 36};
    static inline std::optional<std::vector<TrophyData>> trophyDatas_;
};

/// Lets the library's own screens reach the three.
void InstallGameServices();

}  // namespace tarvex

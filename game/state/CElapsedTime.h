#pragma once

#include "base/port/Core.h"
#include "game/Prelude.h"

namespace game {

/// The game's clock. It keeps no time of its own: the time is that of the current save slot.
///
/// A month is one season and has 24 hours, which is why the screens call it a day.
class CElapsedTime {
  public:
    static constexpr int HOUR_FRAME = 540, WEEK_FRAME = 3240, MONTH_FRAME = 12960, YEAR_FRAME = 51840;
    static constexpr int GAME_WEEK_SECOND = 108, GAME_MONTH_SECOND = 432;

    // Plain numbers, since tables are indexed by them.
    struct SEASON_ID {
        static constexpr int SPRING = 0, SUMMER = 1, AUTUMN = 2, WINTER = 3;
    };
    struct TIMEZONE {
        static constexpr int MIDNIGHT = 0, MORNING = 1, NOON = 2, EVENING = 3, NIGHT = 4;
    };
    struct SHIFT {
        static constexpr int NONE = -1, NIGHT = 0, MORNING = 1, NOON = 2, EVENING = 3, MAX = 4;
    };

    /// Everything is static; this is for those who like to hold the clock.
    static CElapsedTime& GetInstance();

    /// One frame on. True when a month begins.
    static bool Update();
    /// While the simulation moves the store's people and doors. Else only effects go on.
    static inline bool IsPassing = false;

    // Whether one begins on this frame
    static bool isUpdateYear();
    static bool isUpdateMonth();
    static bool isUpdateWeek();
    /// -1: any hour.
    static bool isUpdateHour(int hour = -1);

    static int GetHour();
    static int GetWeek();
    static int GetMonth();
    static int GetYear();
    /// The quarter of the week.
    static int GetWeekLamp();
    /// Frames since the start of year 0, for stamps.
    static int GetTotalFrame();

    /// So many months from now.
    static int GetSeasonId(int offset = 0);
    /// Translated; -1: the present season.
    static Text GetSeasonText(int seasonId = -1);
    static constexpr bool IsSeasonChange() { return true; }

    // Of an hour, -1 for the present one. The texts are untranslated.
    static int GetTimeZone(int time = -1);
    static Text GetTimeZoneText(int time = -1);
    static int GetShift(int time = -1);
    static Text GetShiftText(int time = -1);
    /// Of a SHIFT.
    static Text GetShiftText2(int shift);
};

}  // namespace game

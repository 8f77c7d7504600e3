/*
 * Describes an event as table data, namely its terms, its scripts and whether it may run just
 * once, and keeps a saved record of its runs. Whoever runs an event is expected to call
 * AddExeCount, since IsSpent judges by the flag that this sets.
 */
#pragma once

#include "game/data/BaseData.h"

namespace game {

struct EventState {
    bool isExecuted_ = false;
    int execNum_ = 0;

    // onceLimit_ isn't listed, as it belongs to the record and not to its state.
    static auto Saved(auto& s) { return std::tie(s.isExecuted_, s.execNum_); }
};

/// A script that runs when its terms hold, or when code or another script asks for it.
class EventData : public BaseData<EventData, EventState> {
  public:
    static constexpr int FLAG_ENABLE = 1;       // its terms are tested now and then
    static constexpr int FLAG_EVERY_CHECK = 2;  // in every step
    // The values are ids of rows. A name without a number is one more than the name before, so
    // ENDING0 is 21, and a name put in between shifts those after it up to the next explicit
    // number.
    enum ID : int {
        GAME_START = 20,
        ENDING0,
        ENDING1,
        INIT_NONROUTE,
        COMPE_00,
        COMPE_RE,
        COMPET_TIME,
        COMPET_WIN,
        COMPET_LOSE,
        NOT_ENOUGH_IDEA,
        NOT_ENOUGH_MONEY,
        NOT_ENOUGH_POINT,
        NOT_ENOUGH_KNOWLEDGE,
        INIT_RARE_CUSTOMER = 35,
        RIVAL_APPEAR,
        INIT_RIVAL_LOSE = 40,
        BEFORE_ANNUAL_REPORT,
        BEFORE_ANNUAL_REPORT1,
        BEFORE_ANNUAL_REPORT2,
        INIT_SPCORNER,
        INIT_CAN_NOT_PAY,
        ANNUAL_REWARD_1,
        ANNUAL_REWARD_2,
        ANNUAL_REWARD_3,
        ANNUAL_REWARD_NONE,
        ANNUAL_REWARD_SPECIAL,
        TYPE_DEV_FINSH,
        ITEM_MAX_PROCESSION,
        STORE_MAX_CLERK,
        CHIP_OUT_OF_STOCK,
        SEASON_NO_RANKING,
        PEDDLER_00,
        PEDDLER_01,
        PEDDLER_02,
        PEDDLER_03,
        INIT_DELIVERY = 60,
        INIT_SLOT,
        INIT_PURCHASE_OUT,
        MACHISETTEI0,
        MACHISETTEI1,
        MOKUHYOUTASSEI0,
        MOKUHYOUTASSEI1,
        INIT_SHELF,
        INIT_INDOOR,
        INIT_OUTDOOR,
        INIT_GET_TREASURE,
        CLERK_TRAINED = 76,
        HAJIMETESHIFT0 = 89,
        CLAIM_1 = 248,
        INIT_ALLIANCE_NEGOTIATION_FAIL,
        REVIEW,
        REVIEW_REWARD,
        HIRE_CLERK_CANCEL = 344,
        COMPETTITION_CANCEL,
        HIT_NAMING_10,
        HIT_NAMING_1 = 355,
        INIT_HIT_NAMING_NEWS,
        INIT_HIT_NAMING,
        SEASON_RANKING,
        INIT_RIVAL_APPEAR,
        STORE_JUST_CLOSED,
        CANNOT_BATTLE_RIVAL,
        START_HIRE_CLERK,
        CLERK_HIRED,
        CLERK_NOT_HIRED,
        FIRST_NEW_ITEM,
        THIRD_STORE,
        SECOND_STORE,
        ALLIANCE_START_CONSTRUCT,
        ALLIANCE_END_CONSTRUCT,
        INIT_FEVER,
        HAVE_HIREABLE_CLERK,
        DEVELOPMENT_00,
        // Set by hand and not the next in line: DEVELOPMENT_00 is 372.
        MAX_ID = 378
    };

    static DataClass Describe();

    Script termsScript_, execsScript_;
    bool onceLimit_ = false;

    // Without onceLimit_ an event is never spent, however often it has run.
    bool IsSpent() const { return onceLimit_ && isExecuted_; }
    void AddExeCount() {
        // Stops at the largest int instead of overflowing.
        execNum_ = port::SaturatingAdd(execNum_, 1);
        isExecuted_ = true;
    }
};

}  // namespace game

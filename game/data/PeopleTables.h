/*
 * Declares the record types of the tables on clerks, customers, their remarks and their motions.
 * Each type passes itself to BaseData and offers a Describe() for its columns. No type here adds a
 * state struct as ProductData does, so the fields hold table values and not a player's progress.
 * Nearly all is plain data; CustomerGroupData also computes a rate from its customer's bonuses.
 */
#pragma once

#include "game/data/BaseData.h"

namespace game {

class ClerkTaskData : public BaseData<ClerkTaskData> {
  public:
    // Counts up from 0 to BUSINESS at 11, which makes MAX_ID 12. Inserting a name in the middle
    // would shift the later ids away from their rows.
    enum ID : int {
        REGISTER,
        PRESENT,
        STOCK_EMPTY,
        STOCK,
        CLEAN,
        SERVICE,
        HATAKI,
        CHECK,
        ORGANIZE,
        SHELF_SEE,
        DEVELOP,
        BUSINESS,
        MAX_ID
    };
    /// These have no rows.
    static constexpr int TASK_NONE = -1, TASK_BREAK = -2, TASK_SLACKING = -3, TASK_COMPETITION = -4;

    static DataClass Describe();

    int staminaReduce_rate_ = 0;
};

class ClerkTypeData : public BaseData<ClerkTypeData> {
  public:
    // Positions in exp_, in another order than ClerkTaskData::ID: REGISTER is 0 there, but
    // EXP_TYPE_REGISTER is 4. A task id must therefore be translated before it can serve as an
    // index here.
    static constexpr int EXP_TYPE_COMPETITION = 0, EXP_TYPE_BREAK = 1, EXP_TYPE_CLEAN = 2,
                         EXP_TYPE_SERVICE = 3, EXP_TYPE_REGISTER = 4, EXP_TYPE_STOCK = 5, EXP_TYPE_HATAKI = 6,
                         EXP_TYPE_CHECK = 7, EXP_TYPE_ORGANIZE = 8, EXP_TYPE_SHELF_SEE = 9;

    static DataClass Describe();

    std::vector<int> exp_;  // by EXP_TYPE
    std::vector<int> bonus_task_;
};

class ClerkUniformData : public BaseData<ClerkUniformData> {
  public:
    static constexpr int FLAG_INIT = 1;

    static DataClass Describe();

    int img_ = 0;
};

class RecruitCompanyData : public BaseData<RecruitCompanyData> {
  public:
    static DataClass Describe();

    int talkId_ = 0;
};

class JobData : public BaseData<JobData> {
  public:
    static DataClass Describe();

    Text jobName_;
    std::vector<int> appearRate_;  // by time zone
    std::vector<int> roomFrame_;   // by the conditions that the customer has met
};

// Ties an appearance rate to one customer, whose sample bonuses can raise it.
class CustomerGroupData : public BaseData<CustomerGroupData> {
  public:
    static constexpr int FLG_ENABLE = 1, FLAG_INIT = 2;
    static constexpr int AREA_ANY = -1;

    static DataClass Describe();

    // customer_ is used as an index into Data::customerData, so it has to name an existing row.
    int customer_ = 0, area_ = AREA_ANY;
    // appearRate_ is the rate before bonuses; GetGroupAppearRate() gives the one that includes
    // them, held between 0 and 100.
    int appearNum_ = 0, appearHour_ = 0, appearRate_ = 0;
    int requireTopic_ = 0;

    /// With what the customer's samples add.
    int GetGroupAppearRate() const;
};

class DreamData : public BaseData<DreamData> {
  public:
    static DataClass Describe();

    Text explain_;
    Text popup_;  // <0> the nickname
    std::vector<int> dreamProduct_;
};

class CommentData : public BaseData<CommentData> {
  public:
    static DataClass Describe();

    int group_ = 0;
    Text text_;
};

class LogData : public BaseData<LogData> {
  public:
    static DataClass Describe();

    int subType_ = -1;  // -1 fits all
    Text comment_;
};

/// Somebody who appears in talks only.
class EventCustomerData : public BaseData<EventCustomerData> {
  public:
    static DataClass Describe();

    int imgHead_ = 0, imgBody_ = 0;
};

class MotionData : public BaseData<MotionData> {
  public:
    static constexpr int FLAG_LOOP = 1;
    // The numbers are written out because they have gaps, for instance from WALK at 1 to SERVE at
    // 5. A new name needs its own explicit number, or it takes the one after the name before it.
    enum ID : int {
        STAND = 0,
        WALK = 1,
        SERVE = 5,
        DUST = 7,
        CHECK = 8,
        TIDY = 9,
        LOOK_OVER = 10,
        BUY = 11,
        BOW = 12,
        SCAN = 13,
        SWEEP = 14,
        MOP = 15,
        POLISH = 16,
        HAPPY = 17,
        BICYCLE = 18,
        MOTORBIKE = 19,
        OPEN_UMBRELLA = 20,
        CLOSE_UMBRELLA = 21,
        EAT = 23,
        DRINK = 25,
        STOCK = 26,
        TRUCK = 27,
        RED_CAR = 28,
        BUS = 29,
        BLUE_CAR = 30,
        YELLOW_CAR = 31,
        GREEN_CAR = 32,
        TOILET = 33
    };

    static DataClass Describe();

    // Each is the first of four body sheets: up, right, down, left
    int baseSeb_ = 0;
    int small_basket_seb_ = -1, mediuml_basket_seb_ = -1, large_basket_seb_ = -1;
    std::vector<int> animFrame_;  // its length for the ablest clerk, and normally
};

}  // namespace game

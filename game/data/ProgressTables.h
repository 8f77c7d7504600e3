#pragma once

#include "game/data/BaseData.h"

namespace tarvex {
class FormBase;
}

namespace game {

class MenuData : public BaseData<MenuData> {
  public:
    static constexpr int FLAG_INIT = 1;
    static constexpr int CATEGORY_MAIN = 0, CATEGORY_SYSTEM = 1, CATEGORY_INFO = 2, CATEGORY_ACTION = 3,
                         CATEGORY_PRODUCT = 4, CATEGORY_OTHER = 5, CATEGORY_CLERK = 6;
    enum ID : int {
        BUILD,
        PRODUCT,
        ACTION,
        INFO,
        SYSTEM,
        DEVELOP,
        ALLIANCE,
        PR,
        PURCHASE,
        ACHIEVEMENT,
        MARZEL,
        INCOME,
        ARRANGEMENT,
        CUSTOMERLIST,
        SHELFLIST,
        SPRACK,
        SAVE,
        MANUAL,
        SETTING,
        HIGHSCORE,
        END,
        SHIFT,
        AREA,
        CONPE,
        ITEM_LIST,
        MAX_ID
    };

    static DataClass Describe();

    Text titleName_;
    int category_ = 0;
    int seb_ = 0, iconFrame_ = 0;
};

/// A screen that scripts may open.
class SubFormData : public BaseData<SubFormData> {
  public:
    static DataClass Describe();

    Text formName_;

    /// Makes the screen without pushing it. Null when there is none of that name.
    Ref<FormBase> GetSubForm() const;
};

struct TutorialState {
    int tutorialState_ = 0;

    static auto Saved(auto& s) { return std::tie(s.tutorialState_); }
};

class TutorialData : public BaseData<TutorialData, TutorialState> {
  public:
    static constexpr int FLAG_ENABLE = 1;
    static constexpr int NOT_EXECUTE = 0, EXCUTING = 1, COMPLETE = 2;
    enum ID : int {
        TUTORIAL_BUILD_SHELF,
        TUTORIAL_SET_PRODUCT,
        TUTORIAL_NEGOTIATION,
        TUTORIAL_USE_ITEM,
        TUTORIAL_CLERK_PARAM_UP,
        TUTORIAL_HIRE_CLERK,
        TUTORIAL_REGI,
        MAX_ID
    };

    static DataClass Describe();

    Script startScript_, endScript_;  // terms
    Script execScript_;               // when it ends
    int chipId_ = -1;
    int talkId_ = -1;  // what explains it, told again to whom the end of the program has interrupted in it

    void OnDeserialized();
};

struct RegularRewardState {
    int availableNumLeft_ = 0;
    bool isCompleted_ = false;

    static auto Saved(auto& s) { return std::tie(s.availableNumLeft_, s.isCompleted_); }
};

/// A reward to choose for every three new regulars.
class RegularRewardData : public BaseData<RegularRewardData, RegularRewardState> {
  public:
    static constexpr int FLAG_ENABLE = 1, FLAG_INIT = 2;
    static constexpr int FLAG_ONE_TIME_ONLY = 4;  // stays taken in later games
    static constexpr int UNLIMIT = -1;

    static DataClass Describe();

    Text resIcon_;
    int seb_ = 0, iconFrame_ = 0;
    Text number_;
    Script termsScript_, execScript_;
    Text explain_;
    Text altWord_;  // fills "<r>"
    int availableNum_ = UNLIMIT;

    void CompleteEvent() { isCompleted_ = true; }
    bool IsAvailable() const;

    void NewGame();
};

/// Happens in every hour in which its terms hold.
class SeasonEventData : public BaseData<SeasonEventData> {
  public:
    static constexpr int FLAG_ENABLE = 1;
    enum RATE : int { BIGSUCCESS, SUCCESS, FAIL };

    static DataClass Describe();

    Script termsScript_;
    std::vector<int> successRate_;  // of the first two outcomes; the rest fails
    Script execsScriptBigSuccess_, execsScriptSuccess_, execsScriptFail_;

    const Script& GetScript(int outcome) const {
        return outcome == BIGSUCCESS ? execsScriptBigSuccess_
               : outcome == SUCCESS  ? execsScriptSuccess_
                                     : execsScriptFail_;
    }
};

struct SlotState {
    bool HitToday = false;

    static auto Saved(auto& s) { return std::tie(s.HitToday); }
};

/// A prize of the slot machine.
class SlotData : public BaseData<SlotData, SlotState> {
  public:
    static constexpr int FLAG_ENABLE = 1, FLAG_BIG_WIN = 2;

    static DataClass Describe();

    Script execsScriptReward_;
    int rewardValue_ = 0;  // only shown; the script pays
    Text explain_;
};

/// What the points of a finished game buy for the next.
class SecondGameBonusData : public BaseData<SecondGameBonusData> {
  public:
    static constexpr int FLAG_ENABLE = 1;
    enum ID : int {
        PRODUCT_FIND,
        PRODUCT_LV,
        SPRACK_FIND,
        CLERK_EXP,
        CLERK_CONTRACT_DONE,
        MONEY,
        IDEA,
        POINT,
        ALLIANCE_INIT_GAUGE,
        ITEM_PROCESSION,
        CUSTOMER_REGULAR_NUM,
        FACILITY_LV,
        CUSTOMER_DREAM,
        PRODUCT_REWARD_PROCESSION,
        MAX_ID
    };

    static DataClass Describe();

    int requirePoint_ = 0, bonus_ = 0, availableNum_ = 0;
    Text explain_, result_;  // <0> bonus_
};

}  // namespace game

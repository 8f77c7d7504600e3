#pragma once

#include "game/data/BaseData.h"

namespace game {

class TalkData : public BaseData<TalkData> {
  public:
    static constexpr int TYPE_CLERK = 0, TYPE_CUSTOMER = 1, TYPE_RIVAL = 2, TYPE_ALLIANCE = 3,
                         TYPE_EVENTCUSTOMER = 4;
    enum ID : int {
        INIT_REGULAR = 1,
        CLERK_TALK_001 = 34,
        CLERK_TALK_016 = 49,
        TALK_004 = 67,
        INIT_ALLIANCE_FAIL = 78
    };

    static DataClass Describe();

    int charaType_ = -1;  // -1: the caller gives the speaker
    int charaIndex_ = -1;
    int jingle_ = -1;
    int chipId_ = -1;  // its name fills "<r>"
    Text text;         // "<np>" between pages
};

class EventMsgData : public BaseData<EventMsgData> {
  public:
    /// The kind decides what is paid.
    static constexpr int TYPE_JOY = 0, TYPE_SAD = 1, TYPE_MONEY = 2, TYPE_IDEA = 3, TYPE_KPOINT = 4,
                         TYPE_KNOWLEDGE = 5, TYPE_COMPET_WIN = 6, TYPE_OLYMPIC = 7, TYPE_TV = 8,
                         TYPE_STOCK = 9, TYPE_LIGHTNING = 10, TYPE_RISK_HEDGE = 11, TYPE_BACKUP_POWER = 12,
                         TYPE_ADDEVENT0 = 13, TYPE_ADDEVENT16 = 29;
    enum ID : int {
        SORROW,
        FEVER,
        PLUS_MONEY,
        MINUS_MONEY,
        GET_IDEA,
        GET_POINT,
        GET_KNOWLEDGE,
        ALL_REGULAR,
        COMPE_LOSE,
        COMPE_WIN,
        RIVAL_WIN,
        RIVAL_LOSE,
        ALLIANCE_UNLOCK,
        MAX_ID = 44
    };

    static DataClass Describe();

    int type_ = 0;
    Text text_;
};

/// A bar of the main screen.
class PopupData : public BaseData<PopupData> {
  public:
    static constexpr int TYPE_NORMAL = 0, TYPE_COMPLETE = 1;
    static constexpr int TYPE_TUTORIAL = 2, TYPE_SPSHELF = 3, TYPE_NOTICE = 4;  // these make no bar
    enum ID : int {
        MAINTE_COST = 7,
        NEW_MENU = 8,
        SP_RACK = 9,
        NEW_ACHIEVEMENT = 12,
        CHIP_LVUP = 18,
        NEW_TYPE = 22,
        NEW_GROUP = 23,
        NEW_CLERK = 24,
        NEW_SAMPLE = 25,
        PR_LEVEL_UP = 26,
        AREA_SALES = 27,
        STOCK_DISPOSAL = 28,
        PEDDLER_SOON = 29,
        NEW_PRODUCTS = 30,
        PRESENT_ITEM = 31,
        PRESENT_IDEA = 32,
        PRESENT_MONEY = 33
    };
    /// The kinds of notices, which have no rows.
    static constexpr int NOTICE_ACHIEVEMENT = 0, NOTICE_REGULAR = 1, NOTICE_CLERK_LEVEL = 2, NOTICE_RIVAL = 4,
                         NOTICE_COMPETITION = 5, NOTICE_DELIVERY = 6;

    static DataClass Describe();

    Text text_;
    int emojiId_ = -1;  // a frame of the pictographs
    int type_ = 0, rewardType_ = -1;
};

/// A remark in a speech balloon.
class FukidashiData : public BaseData<FukidashiData> {
  public:
    static constexpr int FLAG_ALWAYS = 1;  // shown in the performance setting too
    enum ID : int {
        THANKS = 9,
        CANT_MOVE = 12,
        WELCOME = 13,
        CANT_PAY = 15,
        NO_PRODUCT = 27,
        TIRED = 28,
        CANT_REACH_BREAK_ROOM = 29,
        DIRTY_1 = 31,
        DIRTY_2 = 32,
        SLACKING = 33,
        FOUND_PRESENT = 35,
        SERVICE = 36,
        TOPIC_UP = 37,
        OFF_TO_CONTEST = 38,
        TOILET = 44,
        EATING_1 = 45,
        EATING_2 = 46,
        FAVOURITE_FOOD = 47,
        SHIFT_END = 238,
        SHIFT_START = 239,
        WORRY = 240,
        WORRY_6 = 246,
        CROWDED = 247,
        SPRING_0 = 248,
        SUMMER_0 = 256,
        AUTUMN_0 = 264,
        WINTER_0 = 272,
        AURA_0 = 285,
        CANT_GET_IN_REGI = 313,
        MAX_ID = 314  // no remark
    };

    static DataClass Describe();
    /// Once, and before any other balloon is registered: the framework numbers them as they come.
    static void SetFukidashiData();

    Text text;
    int color = 0, style = 0;
};

class FukidashiSetData : public BaseData<FukidashiSetData> {
  public:
    static DataClass Describe();

    std::vector<int> fukidashiId_, rate_;

    /// -1 for what the rates leave of 100.
    int GetRandomFukidashiId() const;
};

class NewsData : public BaseData<NewsData> {
  public:
    static DataClass Describe();

    Text subject_;
    Text text_;     // "|" between pages
    Text altWord_;  // fills "<r>"
};

/// A page of the manual.
class ManualData : public BaseData<ManualData> {
  public:
    static DataClass Describe();

    Text text_;
};

}  // namespace game

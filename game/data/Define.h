/*
 * Holds the constants that the rules use directly, from the clock and the economy to the lines of
 * the awards ceremony. Many are short arrays in which the position carries the meaning, such as
 * the grade of the economy, so their order and length matter as much as their numbers. Being
 * inline, each is one object however many sources include it.
 */
#pragma once

#include "base/port/Core.h"

#include <array>

/// The numbers and texts of the rules that stand in no table.
namespace game::Define {

// The clock and the stores
inline constexpr int MAX_MAP = 7;  // the first towns, which every save has
inline constexpr int DAY_START_TIME = 8;
// A day of 24 hours thus lasts 24 × 540 = 12960 frames.
inline constexpr int HOUR_FRAMES = 540;
// Five periods, where SHIFT_TEXT has four shifts, so an index into one list doesn't fit the other.
inline constexpr std::array<Text, 5> TIMEZONE_TEXT{u"深夜時間", u"通勤時間", u"お昼時間", u"下校時間",
                                                   u"帰宅時間"};
// Each shift spans six hours, so the hour divided by 6 gives its index: 13 / 6 = 2, the shift from
// 12 to 17.
inline constexpr std::array<Text, 4> SHIFT_TEXT{u"0～5時", u"6～11時", u"12～17時", u"18～23時"};

// Fever and the economy. Lists are by its grade.
inline constexpr int FEVER_DURATION_SEC = 144;
inline constexpr std::array BUSINESS_RATE_BEFORE_5TH_YEAR{0, 70, 100, 0};
// The numbers climb to 100 instead of adding up to it. The steps between them are 15, 40, 30 and
// 15, so raising one entry widens its own step and narrows the next.
inline constexpr std::array BUSINESS_RATE_AFTER_5TH_YEAR{15, 55, 85, 100};
// Shows what a grade means: 0 is a recession, 1 normal, 2 a boom and 3 a bubble.
inline constexpr std::array<Text, 4> BUSINESS_GRADE_TEXT{u"不景気", u"通常", u"好景気", u"バブル"};
inline constexpr int MAP_SHELF_TOPIC_PERCENT_MULTIPLIER = 10;

// Percent of the item shop's trades, by the economy
inline constexpr std::array ECONOMY_MARZEL_TRADE_MONEY_MULTIPLIER{50, 100, 200, 300};
// Runs against the money list: from recession to bubble a base of 100 goes from 150 down to 50 in
// ideas, but from 50 up to 300 in money.
inline constexpr std::array ECONOMY_MARZEL_TRADE_IDEA_MULTIPLIER{150, 100, 70, 50};

// The final score
inline constexpr double SCORE_SALES_MULTIPLIER = 0.0001;
inline constexpr double SCORE_SHARES_SALES_MULTIPLIER = 0.0001;
// A rank or a regular weighs 50, while sales need 10,000 for a single point: 10,000 × 0.0001 = 1.
inline constexpr double SCORE_RANK_MULTIPLIER = 50;
inline constexpr double SCORE_ACHIEVEMENT_MULTIPLIER = 10;
inline constexpr double SCORE_REGULAR_MULTIPLIER = 50;

// Daylight as red, green and blue
inline constexpr std::array AMBIENT_COLOR_DAWN{205, 205, 210};
inline constexpr std::array AMBIENT_COLOR_MORNING{220, 240, 245};
// The brightest of the six, with each channel at the top of its range.
inline constexpr std::array AMBIENT_COLOR_AFTERNOON{255, 255, 255};
inline constexpr std::array AMBIENT_COLOR_EVENING{200, 180, 150};
inline constexpr std::array AMBIENT_COLOR_NIGHT{90, 110, 150};
inline constexpr std::array AMBIENT_COLOR_MIDNIGHT{45, 75, 120};
// A list although it has one id; its length is deduced, so another can simply be added.
inline constexpr std::array MIDNIGHT_LIGHTING_CHIP_MODELS{582};

// Stock
struct DisposalDecrease {
    int model, points;
};
// The element type is deduced from the entries, so DisposalDecrease has to be spelled out; bare
// braces wouldn't compile.
inline constexpr std::array DISPOSAL_NUM_DECREASE_RATE_BY_CHIP_MODELS{DisposalDecrease{428, 2}};
inline constexpr int STOCK_DISPOSAL_RATE = 90;
inline constexpr int SHELF_MAX_PURCHASE = 10000;
inline constexpr std::array BUSINESS_MONEY_BONUS{1, 1, 1, 1};

// Customers
inline constexpr std::array<Text, 1> CUSTOMER_MINOR_HAS_MONEY_TEXT{u"未使用"};
inline constexpr std::array<Text, 1> CUSTOMER_ADULT_HAS_MONEY_TEXT{u"未使用"};
inline constexpr std::array<Text, 1> CUSTOMER_ELDER_HAS_MONEY_TEXT{u"未使用"};
inline constexpr std::array<Text, 1> CUSTOMER_MINOR_NO_MONEY_TEXT{u"未使用"};
inline constexpr std::array<Text, 1> CUSTOMER_ADULT_NO_MONEY_TEXT{u"未使用"};
inline constexpr std::array<Text, 1> CUSTOMER_ELDER_NO_MONEY_TEXT{u"未使用"};
inline constexpr std::array HASHIGO_RATE{100, 80};
inline constexpr std::array BUSINESS_HASHIGO_BONUS{1, 10, 10, 20};
inline constexpr std::array BUSINESS_BUYNUM_BONUS{1, 2, 4, 6};
inline constexpr std::array BUSINESS_CUSTOMER_COME_LEFT_BONUS{-1, 0, 1, 2};
// Together with the economy's list above, the sum runs from -2, in a recession with weather 2 or
// 3, to 2, in a bubble with weather 0 or 1.
inline constexpr std::array WEATHER_CUSTOMER_COME_LEFT_BONUS{0, 0, -1, -1};

// Clerks
inline constexpr int CLERK_NEXT_TASK_DELAY = 3;
inline constexpr int CLERK_SLACK_TASK_DELAY = 15;
inline constexpr int CLERK_NEXT_TASK_DELAY_MAX_OFFSET = 15;
inline constexpr int CLERK_REDUCE_TASK_DELAY_PERCENT = 30;
inline constexpr int CLERK_MAX_NO_TASK_NUM = 2;
inline constexpr int CLERK_FAIL_TASK_RANDOM_MOVE_RATE = 0;
inline constexpr int STOCK_FUKIDASHISET_RATE = 80;
inline constexpr int REQUIRED_FRAMES_TO_RECOVERY_WITH_AURA = 30;
inline constexpr int MAX_CLERK_BREAK_ROOM = 2;
inline constexpr int CLERK_MAX_LV = 99;
// Twice the 30 frames of the aura for the first two weathers, three times for the last two.
inline constexpr std::array REQUIRED_FRAMES_TO_RECOVERY_FOR_EACH_WEATHER{60, 60, 90, 90};
// These add up to 100, so a change to one has to be made good in another to keep the sum. The same
// holds for NEXT_SHELF_BASIS_RATES.
inline constexpr std::array CLERK_RANDOM_MOVE_PERCENT{15, 25, 35, 25};
inline constexpr int TOILET_USE_RATE = 10;

// Who comes and who enters, in percent
inline constexpr std::array APPEAR_RATE{15, 55};
inline constexpr std::array LIKE_PRODUCT_RATE{20, 10};
inline constexpr std::array BUSINESS_APPEAR_CHANCE_BONUS{-5, 0, 3, 5};
// Weather 3 in a recession comes to -5 and -5, or -10 points, which is a third of what a fever
// adds.
inline constexpr std::array WEATHER_APPEAR_CHANCE_BONUS{0, -3, -5, -5};
inline constexpr int FEVER_APPEAR_CHANCE_BONUS = 30;
inline constexpr int CUSTOMER_REGULAR_BONUS_ENTER_STORE_RATE = 5;
inline constexpr int STORE_ENTER_RATE_MINUS_NO_PRODUCT = 80;
inline constexpr int STORE_ENTER_RATE_MINUS_REGI_CROWED = 40;
inline constexpr int REGISTER_QUEUE_OVER = 5;
// A floor is needed because the two minuses, 80 and 40, make 120 together and would push even a
// rate of 100 below zero.
inline constexpr int MIN_ENTER_STORE_RATE = 3;
inline constexpr int MIN_RATE_TO_ENTER_STORE_WITHOUT_WORRY = 70;
inline constexpr int MIN_WORRY_RATE = 15;

// Wages and growth
inline constexpr int CLERK_NIGHT_SHIFT_BONUS = 5000;
inline constexpr int CLERK_REDUCE_TASK_DELAY_REQUIRE_MONTH = 6;
inline constexpr int CLERK_ROUTINE_CHECK_LEVELUP_MONTH = 1;
inline constexpr std::array NEXT_SHELF_BASIS_RATES{40, 40, 20};

// Contests and alliances
inline constexpr std::array COMPETITION_WIN_RATE{15, 85};
// A cost of 1000 becomes 700 in a recession and 1500 in a bubble.
inline constexpr std::array ECONOMY_ALLIANCE_COST_MULTIPLIER{70, 100, 120, 150};

// The peddler; months count from 1
inline constexpr std::array PEDDLER_COME_MONTH{3};
inline constexpr int PEDDLER_COME_HOUR = 9;
inline constexpr int PEDDLER_COME_RANK = 0;

// Pixels a step
inline constexpr float MOVE_SPEED_DEFAULT = 2;
inline constexpr float MOVE_SPEED_BICYCLE = 4.5f;
inline constexpr float MOVE_SPEED_BIKE = 5.5f;
inline constexpr float MOVE_SPEED_BUS = 5.5f;
inline constexpr float MOVE_SPEED_CAR = 6;
inline constexpr float MOVE_SPEED_DELIVERY_TRUCK = 7;

// Litter
inline constexpr std::array AREA_GARBAGE_SMALL{3, 2, 2};
inline constexpr std::array AREA_GARBAGE_MEDIUM{4, 3, 2};
inline constexpr std::array AREA_GARBAGE_LARGE{5, 4, 3};
inline constexpr std::array GARBAGE_VALUE{30, 30, 30};
inline constexpr std::array NEXT_GARBAGE_COUNT{4, 3, 2};
inline constexpr std::array NEXT_GARBAGE_COUNT_OFFSET{4, 3, 2};
inline constexpr std::array NEXT_GARBAGE_HAS_TRASHCAN_DROP_RATE{75, 50};
inline constexpr std::array GABAGE_IDEA_GET{0, 1};
inline constexpr int GARBAGE_BUTTON_MINUTES = 60;
inline constexpr int GARBAGE_BONUS_MINUTES = 180;

// Screens
inline constexpr std::array<Text, 4> BUILDING_CATEGORY{u"店内", u"設備", u"店外", u"その他"};
inline constexpr std::array<Text, 2> MINIGAME_NAMES{u"特別ｷﾞﾌﾄ", u"掃除訓練"};
inline constexpr int FEVER_ADD_REGULAR = 0;
// Index i holds 10 - i, so the eleventh entry, at index 10, is 0.
inline constexpr std::array SEASON_RANKING_REWARD_NUMS{10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0};
inline constexpr std::array MINIGAME_IDEA_MAX{10, 20, 30};
inline constexpr std::array MINIGAME_IDEA_PERFECT{10, 20, 30};

// The awards ceremony, which relies on the number of lines in each
inline constexpr std::array<Text, 3> SALES_RANKING_PRE_GOOD_TEXT{
    u"みなさま今年もおつかれさまでした<br>さっそく、賞の発表をしていきましょう",
    u"全国コンビニ大賞 1つ目の賞は<br>グッド賞の発表となります", u"グッド賞に輝いたのは･･･"};
inline constexpr std::array<Text, 2> SALES_RANKING_PRE_EXCELLENCE_TEXT{
    u"続きましては優秀賞の発表です。", u"今回、優秀賞に輝いたのは<br>すばらしい実績を上げた･･･"};
inline constexpr std::array<Text, 2> SALES_RANKING_PRE_GRANDPRIX_TEXT{
    u"さて、残すところ<br>最後の賞となりました", u" それでは、栄えある<br>　グランプリに輝いたのは･･･"};
inline constexpr std::array<Text, 3> SALES_RANKING_PRE_SPECIAL_TEXT{
    u"おっと！", u"なんと今回は<br>審査員特別賞があるようです。", u"受賞したのは･･･"};
// <0> takes the winner and <1> the prize money, so a new wording has to keep both marks.
inline constexpr std::array<Text, 2> SALES_RANKING_POST_GOOD_TEXT{
    u"<0>が受賞しました！<br>おめでとうございます！", u"賞金として<1>円が<br>送られます。"};
// A reference and not a copy: the good, excellence and special awards share these two lines, and
// an edit to them shows in all three.
inline constexpr auto& SALES_RANKING_POST_EXCELLENCE_TEXT = SALES_RANKING_POST_GOOD_TEXT;
inline constexpr auto& SALES_RANKING_POST_SPECIAL_TEXT = SALES_RANKING_POST_GOOD_TEXT;
// Opens with the same two lines as the shared text, but as its own copy, then says goodbye.
inline constexpr std::array<Text, 4> SALES_RANKING_POST_GRANDPRIX_TEXT{
    u"<0>が受賞しました！<br>おめでとうございます！", u"賞金として<1>円が<br>送られます。",
    u"受賞できたお店も<br>そうでなかったお店も", u"また来年がんばってください<br>それではさようなら"};
inline constexpr std::array<Text, 4> SALES_RANKING_CM_COMMENT{
    u"本日のスケジュールはこちらになります", u"次の項目へまいりましょう", u"次の項目へまいりましょう",
    u"またお会いしましょう"};
// The special award has no name here, so its index must not be used on this list.
inline constexpr std::array<Text, 3> SALES_RANKING_AWARD_NAME{u"グッド賞", u"優秀賞", u"グランプリ"};
// The first line alone has a <0>, for what sold well; the others are complete as they stand.
inline constexpr std::array<Text, 6> SALES_RANKING_FLAVOUR_TEXT{
    u"<0>を多く販売した",          u"最もバックヤードが美しい", u"接客がすばらしかった",
    u"たくさんのお客さんが訪れた", u"店長の人柄がよかった",     u"近所の評判がよかった"};
inline constexpr std::array<Text, 5> SALES_RANKING_SPECIAL_TEXT{
    u"足の踏み場がなかった", u"圧倒される棚の美しさ", u"全世界も驚愕", u"店内がいつもピカピカ",
    u"年間売上が高かった"};

}  // namespace game::Define

namespace game {

struct Parameter {
    enum Types : int { HEALTH, FULNESS, GORGEOUS, FOLOWWER };
    // Counted by hand: a fifth type needs this raised to 5.
    static constexpr int MAX_PARAM_TYPE_NUM = 4;
};

}  // namespace game

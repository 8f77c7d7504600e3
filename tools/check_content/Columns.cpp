/*
 * Holds the rules for the cells of the game's tables and applies them to the loaded rows.
 * TableRules lists, for each table, how many rows it needs and what its columns may contain; a
 * column's rule is put together by chained calls on Column. CheckColumns takes one table after
 * another, checks the number of rows, then the texts and numbers of each row, and hands what fails
 * to the Checker. The tables must have been loaded before, because the checks read their rows and
 * look up other tables by id.
 */
#include "tools/check_content/Checker.h"

#include "resid/bg.h"
#include "resid/chip.h"
#include "resid/com.h"
#include "resid/ev.h"
#include "resid/icon.h"
#include "resid/moji.h"

namespace game::check {
namespace {

// As an upper end it means that there is none. Between then writes "at least" and leaves the
// number out.
constexpr int kAny = INT32_MAX;

/// What each number in some columns must be. Column(u"a b").List(2).Row(u"Product").OrNone()
struct Column {
    // One rule can serve several columns. The names are split at single spaces, so a list that
    // goes on in a second literal needs a space at the end of the first.
    explicit Column(const Text& between) : names(between.Split(u" ")) {}

    // How many numbers a list has, not what they are: List(2) wants exactly two, List(1, kAny) one
    // or more. It matters only for fields that hold a list.
    Column& List(int length) { return List(length, length); }
    // This and the calls below set something and return the same object, so they can be chained in
    // whatever order reads best. Calling one of them again replaces the earlier value, except for
    // Frame.
    Column& List(int least, int most) { return lengths = {least, most}, *this; }
    // Both ends are allowed. In a list it applies to each number: List(2).Range(0) wants two
    // numbers, neither below 0.
    Column& Range(int least, int most = kAny) { return values = {least, most}, *this; }
    Column& Percent() { return Range(0, 100); }
    // The number must be the id of a row in that table. A range given beside it still applies and
    // is checked first.
    Column& Row(const Text& of) { return table = of, *this; }
    /// Of those whose products are sold, not the facilities.
    Column& ProductType() { return ofProducts = true, Row(u"Type"); }
    /// -1 is allowed beside.
    Column& OrNone() { return mayBeNone = true, *this; }
    // The number must be that of an image in the package's manifest.
    Column& Image(const Text& in) { return imagePackage = in, *this; }
    /// With those that follow it.
    Column& Sheet(const Text& in, int count = 1) { return sheetPackage = in, sheetCount = count, *this; }
    // The number is a frame of this sheet. Calls add up, and the number must then exist in each
    // sheet named: the iconFrame of Type needs its frame in two sheets of icons.
    Column& Frame(const Text& in, int sheet) { return frames.emplace_back(in, sheet), *this; }
    /// A text with "<0>" and so on. Other texts may have no placeholder.
    Column& Fills(int count) { return arguments = count, *this; }

    std::vector<Text> names;
    // Without a call these let everything pass: a list may be empty and a number may have any
    // value.
    std::pair<int, int> lengths{0, kAny}, values{INT32_MIN, kAny};
    bool mayBeNone = false, ofProducts = false;
    // Left unset, each of these turns its check off.
    Text table, imagePackage, sheetPackage;
    // With a count of 0 the loop over the sheets does nothing.
    int sheetCount = 0, arguments = 0;
    std::vector<std::pair<Text, int>> frames;
};

// Bits, to be joined with |. kHoles allows ids without a row between others; without it a gap is a
// problem.
enum TableTraits {
    kPlain = 0,
    kNamed = 1,
    kHoles = 2,
    kFilled = 4
};  // kNamed: the player sees @name; kFilled: with <0>

/// The most rows, and why no more.
struct Limit {
    int rows = kAny;
    // Added to the message only when there are too many rows, since it says nothing about too few.
    Text reason = {};
};
/// For a table that has these and no others.
Limit Only(int rows) {
    // Given the same number as the least rows, this asks for exactly that many, as with Peddler or
    // Menu.
    return {rows, u"the code knows what each of them means"};
}

struct TableRule {
    // As in the file, but without ".txt".
    Text name;
    int leastRows;  // with the holes
    Limit most;
    int traits;
    // Columns that aren't listed have no rule for their numbers. Their texts are checked all the
    // same, and may then have no placeholder.
    std::vector<Column> columns = {};
};

// The rules are made from the constants of the game and its resources, so a changed constant
// changes the rule with it. A new table needs an entry here before CheckColumns looks at it. A
// name that matches no table throws in Checker::Table.
std::vector<TableRule> TableRules() {
    using C = Column;
    using Icon = Res::RESICON_SEB;
    // Shared by the tables of people who are drawn from a head and a body: Customer, Clerk,
    // EventCustomer and RivalClerk.
    const C head = C(u"imgHead").Image(u"head"), body = C(u"imgBody").Image(u"body");
    // Used as it stands for RegiEquipment. For chips a copy is made with C(productTypes), which
    // can be given its own List without changing this one.
    const C productTypes = C(u"sellProductType").ProductType().OrNone();
    // For scripts, a row of 1000 would run into the next thousand: row 42 of the table with 3 is
    // 3042, but row 1000 would be 4000, the same as row 0 of the table with 4. So ids end at 999.
    // For shorts, 1 << 15 rows end at id 32767, the largest that a signed number of 16 bits holds.
    const Limit any, scripts{1000, u"a script that waits is saved as its table's thousand and its row"},
        shorts{1 << 15, u"maps keep its number in 16 bits"};
    // An entry gives the name, the least rows, the most rows, the traits and the columns. Rows
    // count from id 0, so where a constant is the id of a row that must exist, the least number is
    // that constant + 1; Motion, for example, must reach the row TOILET. Constants named MAX_ID
    // are used as the number of rows themselves. A least number of 0 allows an empty table. Tables
    // without columns still have their texts and their number of rows checked.
    return {
        {u"chips",
         ChipModel::ID_RIVAL_EXPAND_FLOOR_LV4 + 1,
         shorts,
         kNamed | kHoles,
         {C(u"type").Range(0, ChipModel::TYPE_TOILET).OrNone(),
          C(u"seb").Sheet(u"chip").OrNone(),
          C(u"img").Image(u"chip").OrNone(),
          C(u"sizeWidth sizeHeight").Range(1),
          C(u"thumbnail").Image(u"thumbnail").OrNone(),
          C(u"category").Range(0, 4),
          C(u"build_price break_price maintenanceCost sellMaxStock init_purchase sellTypeNum").Range(0),
          C(u"buildTime").Range(0, 0),  // what would take longer is never taken into use
          C(u"init_buildable_num").Range(ChipModel::BULID_UNLIMIT),
          C(u"charm_up").List(3),
          C(u"patternId").Row(u"Pattern").OrNone(),
          C(u"shelfType").Row(u"ShelfType").OrNone(),
          C(productTypes).List(3, kAny),
          C(u"flag_temperature").Range(0, 31),
          C(u"proc_id").Range(-1, 4),
          C(u"useType").Range(-1, 3),
          C(u"motion_id").Row(u"Motion").OrNone(),
          C(u"fukidashiSet").Row(u"FukidashiSet").OrNone(),
          C(u"line_procession").List(2).Range(0, 9),
          C(u"outdoorUseRate").Percent(),
          C(u"rewardType").Range(-1, 2),
          C(u"requireUseNum rewardNum rewardMoney").List(2).Range(0),
          C(u"buyable_rank").Row(u"Ranking").OrNone()}},
        {u"Area",
         Define::MAX_MAP,
         any,
         kNamed,
         {C(u"areasize").Range(0, 2), C(u"iconSebFrame").Frame(u"bg", Res::RESBG_SEB::MAPCHIP),
          C(u"@id").Frame(u"ev", Res::RESEV_SEB::AREA_VIEW), C(u"price").Range(0),
          C(u"rival").Row(u"Rival").OrNone(), C(u"rival_sales").List(2).Range(0),
          C(u"base_appearRate").List(4).Range(1), C(u"topicMax charmMax").Range(1),
          C(u"appearNumMin appearNumMax").List(5).Range(1), C(u"monthlyComeNum").Range(3),
          C(u"cameraOffset").List(4)}},
        {u"Layout",
         1,
         any,
         kNamed,
         {C(u"wallImg wallImgNight waitWallImg roofImg waitDoorImg waitFloorImg toiletDoorImg")
              .Image(u"chip"),
          C(u"sebFrontFrame").Frame(u"com", Res::RESCOM_SEB::MAP_123), C(u"default_floorId").Row(u"chips")}},
        {u"ShelfType",
         ShelfTypeData::TWO_CELL_REGISTER + 1,
         any,
         kPlain,
         {C(u"column").Range(1, 4), C(u"row").Range(1, ChipModel::TEMPLATE_ROWS),
          C(u"temperature").Range(0, 4).OrNone(), C(u"shelfImg").Image(u"window"),
          C(u"drinkShelfImg cardShelfImg fantasyShelfImg umbrellaShelfImg steamShelfImg friedShelfImg "
            u"roastedShelfImg takeoutShelfImg odenShelfImg")
              .Image(u"window")
              .OrNone(),
          C(u"drinkSehlfSeb cardShelfSeb fantasyShelfSeb umbrellaShelfSeb steamShelfSeb friedShelfSeb "
            u"roastedShelfSeb takeoutShelfSeb odenShelfSeb")
              .Sheet(u"chip")
              .OrNone()}},
        {u"ShelfGrade", 1, any, kPlain, {C(u"sebFrame").Frame(u"moji", Res::RESMOJI_SEB::RANK_2X)}},
        {u"RegiEquipment",
         RegiEquipmentData::MAX_ID,
         any,
         kNamed,
         {C(u"seb").Sheet(u"chip"), C(u"equipFrame").Frame(u"chip", Res::RESCHIP_SEB::REGISTER_EQUIP),
          C(u"img").Image(u"chip").OrNone(), C(u"thumbnailImg").Image(u"thumbnail"),
          C(u"shelfTypeId").Row(u"ShelfType").OrNone(), productTypes}},
        {u"Pattern",
         0,
         any,
         kPlain,
         {C(u"effectType").Range(0, 1), C(u"pattern").Range(0, 2), C(u"patternSize").Range(1)}},
        {u"SpRack",
         0,
         any,
         kNamed,
         {C(u"productId").List(3).Row(u"Product").OrNone(), C(u"typeId").List(3).Row(u"Type").OrNone(),
          C(u"subTypeId").List(3).Row(u"SubType").OrNone()}},
        {u"Residence", 12, any, kNamed},

        {u"Product",
         32,
         shorts,
         kNamed,
         {// the mini game's largest board
          C(u"img").Image(u"product").Range(1), C(u"type").ProductType(), C(u"subType").Row(u"SubType"),
          C(u"tab").Range(0, 1), C(u"temperature").Range(0, 4),
          C(u"charm quality income purchase").List(2).Range(0, ProductData::MAX_PARAM),
          C(u"setting_frame moneyChallenge").Range(0), C(u"soldReward").Row(u"Item").OrNone(),
          C(u"umbrellaId").Row(u"Umbrella").OrNone(), C(u"fukidashiSet").Row(u"FukidashiSet").OrNone()}},
        {u"Type",
         TypeData::MAX_ID,
         any,
         kNamed,
         {C(u"iconFrame").Frame(u"icon", Icon::BUILD_ICON02).Frame(u"icon", Icon::BUILD_ICON02_14X14),
          C(u"start_lv").Range(0, 0), C(u"levelUp_cost").Range(0), C(u"devTime").List(2).Range(1),
          C(u"productLevelUP_cost").List(2).Range(0)}},
        {u"SubType",
         1,
         any,
         kNamed,
         {C(u"iconFrame").Frame(u"icon", Icon::BUILD_ICON02), C(u"genderEffect").List(2),
          C(u"timeZoneEffect").List(5),
          C(u"ageEffect weatherEffect seasonEffect demandOccureRateTiimeZone demandOccureRateSeason")
              .List(4)}},
        {u"Item",
         2,
         any,
         kNamed,
         {C(u"itemType").Range(0, 4), C(u"seb").Range(Icon::ITEM_ICON, Icon::ITEM_ICON),
          C(u"iconFrame").Frame(u"icon", Icon::ITEM_ICON), C(u"explain explain2").Fills(1),
          C(u"requireRank").Range(ItemData::STORE_UNLOCK_FIRST), C(u"store_price_type").Range(0, 2),
          C(u"productType").Row(u"Type").OrNone(), C(u"product").Row(u"Product").OrNone(),
          C(u"stopDropGarbage notCareGarbage notCareQueue").Range(0, 1)}},
        {u"Demand", 0, any, kPlain, {C(u"subType").Row(u"SubType").OrNone(), C(u"effect").Range(0, 0)}},
        {u"Promote",
         1,
         any,
         kNamed | kHoles,
         {C(u"explain").Fills(2), C(u"sebFrame").Frame(u"icon", Icon::PR_ICON_0),
          C(u"demandOccure_rate").List(4)}},
        {u"Peddler",
         PeddlerData::MAX_ID,
         Only(PeddlerData::MAX_ID),
         kNamed,
         {C(u"iconFrame").Frame(u"icon", Icon::ICON_PEDDLER), C(u"requireRank").Row(u"Ranking").OrNone()}},
        {u"Present",
         1,
         any,
         kPlain,
         {C(u"job").Row(u"Job").OrNone(), C(u"appearRate").Percent(), C(u"type").Range(0, 3),
          C(u"item").Row(u"Item").OrNone(), C(u"boxSeb").Sheet(u"chip")}},
        {u"Umbrella", 1, any, kPlain, {C(u"img").Image(u"body")}},

        {u"Customer",
         CustomerData::TRUCK_RIDER + 1,
         scripts,
         kNamed,
         {head, body, C(u"gender").Range(0, 1), C(u"age minigameLevel").Range(0, 3),
          C(u"baseJob").Row(u"Job"), C(u"area").Row(u"Area").OrNone(),
          C(u"enterCondition_likeProduct").Range(-1, 1), C(u"satisfy_param").List(2).Range(1),
          C(u"presentGaugeMax regularValue1 regularValue2").Range(1),
          C(u"likeProductId").List(2).Row(u"Product").OrNone(), C(u"likeTalkId regularTalkId").Row(u"Talk"),
          C(u"regularProductId1 regularProductId2").Row(u"Product").OrNone(),
          C(u"regularBuyType1 regularBuyType2").Row(u"Type").OrNone(),
          C(u"regularShelfTemp1 regularShelfTemp2").Range(0, 4).OrNone(),
          C(u"dream").List(4).Row(u"Dream").OrNone(), C(u"dreamTalkId").Row(u"Talk").OrNone()}},
        {u"Clerk",
         6,
         any,
         kNamed,
         {head, body, C(u"type").Row(u"ClerkType"), C(u"stamina will develop").List(1, kAny).Range(1),
          C(u"initLevelUpParameter").List(3).Range(0), C(u"salary lvUpCost").List(2).Range(0),
          C(u"require_exp_base").Range(1), C(u"require_exp_add").Range(0), C(u"goodWeather").Range(0, 4),
          C(u"task_priority_ary").List(10).Range(0, ClerkTaskData::SHELF_SEE),  // the two after it would idle
                                                                                // the clerk for good
          C(u"hire_task").Row(u"ClerkTask").OrNone(), C(u"company").Row(u"RecruitCompany").OrNone()}},
        {u"ClerkTask", ClerkTaskData::MAX_ID, Only(ClerkTaskData::MAX_ID), kNamed},
        {u"ClerkType",
         1,
         any,
         kPlain,
         {C(u"exp").List(10), C(u"bonus_task").List(2, kAny).Row(u"ClerkTask")}},
        {u"ClerkUniform", 1, any, kNamed, {C(u"img").Image(u"body")}},
        {u"RecruitCompany", 0, any, kPlain, {C(u"talkId").Row(u"Talk")}},
        {u"Job",
         1,
         any,
         kPlain,
         {C(u"appearRate").List(5).Range(0), C(u"roomFrame").List(3).Frame(u"ev", Res::RESEV_SEB::ROOM_00)}},
        {u"CustomerGroup",
         0,
         any,
         kPlain,
         {C(u"customer").Row(u"Customer"), C(u"area").Row(u"Area").OrNone(), C(u"appearNum").Range(1),
          C(u"appearHour").Range(0, 23), C(u"appearRate").Percent()}},
        {u"Dream",
         4,
         any,
         kPlain,
         {C(u"popup").Fills(1), C(u"dreamProduct").List(1, 5).Row(u"Product").OrNone()}},
        {u"Comment", 0, any, kPlain},
        {u"Log", 1, any, kPlain, {C(u"subType").Row(u"SubType").OrNone()}},
        {u"EventCustomer", 1, any, kNamed | kHoles, {head, body}},
        {u"Motion",
         MotionData::TOILET + 1,
         any,
         kPlain,
         {C(u"baseSeb").Sheet(u"body", 4),
          C(u"small_basket_seb mediuml_basket_seb large_basket_seb").Sheet(u"body", 4).OrNone(),
          C(u"animFrame").List(2).Range(1)}},

        {u"Alliance",
         1,
         scripts,
         kNamed,
         {C(u"eventCustomerId").Row(u"EventCustomer").OrNone(),
          C(u"alliFrame").Range(1).Frame(u"com", Res::RESCOM_SEB::ALLIANCE_MAP_ALL2),
          C(u"appearArea").Row(u"Area").OrNone(), C(u"gaugeInit").Range(0),
          C(u"favoriteNegotiation").Row(u"AllianceNegotiation"), C(u"revivalTime").Range(-1)}},
        {u"AllianceNegotiation",
         1,
         any,
         kNamed,
         {C(u"iconFrame")
              .Range(0, 6)
              .Frame(u"com", Res::RESCOM_SEB::ALLIANCE_ICON_001)
              .Frame(u"icon", Icon::ALLIANCE_ICON_004)}},
        {u"Compe",
         1,
         any,
         kNamed,
         {C(u"require_lv").Row(u"Ranking"), C(u"difficulty").Frame(u"moji", Res::RESMOJI_SEB::RANK_2X),
          C(u"type").Row(u"Type").OrNone(), C(u"subType").Row(u"SubType"),
          C(u"clerkParameter_compe").Range(0, 2), C(u"shelfParameter_compe").Range(0, 1),
          C(u"clerkParameter_rival shelfParameter_rival").List(2), C(u"rivalShelf").List(2).Row(u"chips"),
          C(u"rewardId").Row(u"CompeReward"), C(u"specialIdeaRewardId").Row(u"Product").OrNone()}},
        {u"CompeReward",
         1,
         any,
         kPlain,
         {// no other kinds are handed out
          C(u"winReward_type").Range(CompeRewardData::REWARD_TYPE_CHIP, CompeRewardData::REWARD_TYPE_CHIP),
          C(u"paticipateReward_type")
              .Range(CompeRewardData::REWARD_TYPE_IDEA, CompeRewardData::REWARD_TYPE_IDEA),
          C(u"winReward_ChipId").Row(u"chips").OrNone(),
          C(u"winReward_RegiId").Row(u"RegiEquipment").OrNone()}},
        {u"SpecialReward",
         SpecialRewardData::MAX_ID,
         Only(SpecialRewardData::MAX_ID),
         kNamed,
         {C(u"sebFrame").Frame(u"icon", Icon::ACHIEVEMENT_ICON).OrNone(), C(u"eva_customer").Range(0, 1)}},
        {u"Rival",
         3,
         any,
         kNamed,
         {C(u"layout").Row(u"Layout"), C(u"clerk").List(1, kAny).Row(u"RivalClerk"),
          C(u"clerkSeb").Sheet(u"ev"), C(u"sebFrame").Frame(u"ev", Res::RESEV_SEB::RIVAL_BACK)}},
        {u"RivalClerk", 1, any, kNamed, {head, body}},
        {u"Opponent", 3, any, kNamed},
        {u"SeasonRanking",
         100,
         any,
         kNamed,
         {C(u"img").Image(u"product").Range(1), C(u"saleNum").List(2).Range(0), C(u"season_id").Range(0, 3)}},
        {u"Ranking", 2, any, kPlain, {C(u"requireSales").Range(0)}},
        {u"AnnualSales", 1, scripts, kPlain, {C(u"requireSales").Range(1), C(u"startText endText").Fills(1)}},

        {u"Event", EventData::INIT_FEVER + 1, scripts, kHoles},
        {u"Talk",
         TalkData::INIT_ALLIANCE_FAIL + 1,
         any,
         kHoles,
         {C(u"charaType").Range(-1, 4), C(u"jingle").Range(-1, 1), C(u"chipId").Row(u"chips").OrNone(),
          C(u"text").Fills(2)}},
        {u"EventMsg",
         EventMsgData::MAX_ID,
         Only(EventMsgData::MAX_ID),
         kPlain,
         {C(u"type").Range(0, EventMsgData::TYPE_ADDEVENT16), C(u"text").Fills(2)}},
        {u"Popup",
         PopupData::PRESENT_MONEY + 1,
         any,
         kPlain,
         {C(u"text").Fills(2), C(u"emojiId").Frame(u"icon", Icon::ICON_PITOGRAPH).OrNone(),
          C(u"type").Range(0, 4), C(u"rewardType").Frame(u"icon", Icon::ICON_PITOGRAPH).OrNone()}},
        {u"Fukidashi",
         FukidashiData::MAX_ID,
         Only(FukidashiData::MAX_ID),
         kPlain,
         {C(u"text").Fills(1), C(u"style").Range(0, 3)}},
        {u"FukidashiSet", 0, any, kPlain, {C(u"fukidashiId").Row(u"Fukidashi"), C(u"rate").Percent()}},
        {u"Menu", MenuData::MAX_ID, Only(MenuData::MAX_ID), kPlain, {C(u"category").Range(0, 6)}},
        {u"SubForm", 16, any, kHoles},
        {u"Tutorial",
         TutorialData::MAX_ID,
         Only(TutorialData::MAX_ID),
         kPlain,
         {C(u"chipId").Row(u"chips").OrNone(), C(u"talkId").Row(u"Talk")}},
        {u"Achievement",
         4,
         any,
         kPlain,
         {C(u"quest_text explain").Fills(3), C(u"difficulty").Range(0, 3),
          C(u"appear_rank").Row(u"Ranking").OrNone(), C(u"appear_month appear_week").Range(1, 4).OrNone(),
          C(u"appear_FinishAchievement").Row(u"Achievement").OrNone(), C(u"complete_type").Range(-1, 17),
          C(u"period").Range(0, 2), C(u"complete_productid").Row(u"Product").OrNone(),
          C(u"complete_productParam").Range(-1, 4), C(u"complete_value").Range(1),
          C(u"reward_type").Range(0, 4), C(u"rewardId").Row(u"Customer").OrNone(),
          C(u"reward_chipId").Row(u"chips").OrNone()}},
        {u"RegularReward",
         1,
         scripts,
         kNamed,
         {C(u"iconFrame").Frame(u"icon", Icon::BONUS_ICON_2), C(u"availableNum").Range(1).OrNone()}},
        {u"SeasonEvent", 0, scripts, kPlain, {C(u"successRate").List(2).Percent()}},
        {u"Slot", 1, scripts, kPlain, {C(u"explain").Fills(1)}},
        {u"SecondGameBonus",
         SecondGameBonusData::MAX_ID,
         Only(SecondGameBonusData::MAX_ID),
         kNamed | kFilled,
         {C(u"requirePoint bonus availableNum").Range(0), C(u"explain result").Fills(1)}},
        {u"News", 0, any, kPlain, {C(u"subject text").Fills(2)}},
        {u"Manual", 1, any, kPlain},
    };
}

// Words a range for a message: {3, 3} gives "3", {1, kAny} gives "at least 1", and {0, 3} gives "0
// to 3".
Text Between(std::pair<int, int> range) {
    if (range.first == range.second) return ToText(range.first);
    return range.second == kAny ? Concat(u"at least ", range.first)
                                : Concat(range.first, u" to ", range.second);
}

// Takes 64 bits because sizes of lists and tables are passed as well as cells, and must not be cut
// short before the comparison. Both ends belong to the range.
bool IsWithin(std::int64_t value, std::pair<int, int> range) {
    return value >= range.first && value <= range.second;
}

// The way back from a column's name to its field: for "seb" it tries "seb_" and then "seb". An @
// becomes an underscore before that. ColumnsOf in the Checker goes the other way.
const DataField& FieldNamed(const DataTable& table, const Text& column) {
    const Text name = column.Replace(u"@", u"_");
    const DataField* field = table.FindField(name + u"_");
    return field ? *field : Checked(table.FindField(name));
}

// Checks one number, from the cheapest rule to those that rely on it. A number outside its range
// or without its row gets one message and no more, while the checks of images, sheets and frames
// each add their own.
void CheckNumber(Checker& checker, const AnyRow& row, const Text& name, const Column& rule, int value) {
    // Comes first, because -1 would fail the checks below.
    if (value == -1 && rule.mayBeNone) return;
    if (!checker.Expect(IsWithin(value, rule.values), row, name,
                        Concat(Between(rule.values), u", not ", value)))
        return;
    // Also returns without a message when the other table couldn't be loaded. The look-up of the
    // type below must not run in either case, as there would be no row for the value.
    if (rule.table && !checker.ExpectRow(row, name, rule.table, value)) return;
    if (rule.ofProducts)
        checker.Expect(Data::typeData[value].ideaCategory_ == TypeData::IDEA_CATEGORY_PRODUCT, row, name,
                       Concat(u"a type of products, not ", value));
    if (rule.imagePackage) checker.ExpectImage(row, name, rule.imagePackage, value);
    // Wants the frame 0 of each sheet, thus that it isn't empty.
    for (int i = 0; i < rule.sheetCount; i++)
        checker.ExpectFrame(row, name, rule.sheetPackage, value + i);
    // The cell has to be a valid frame in every sheet of the list, not just in one.
    for (const auto& [package, sheet] : rule.frames)
        checker.ExpectFrame(row, name, package, sheet, value);
}

// Picks the check by the type of the field: a single number or a list of them. Another type passes
// untouched, so the rule for a text, which has only Fills, does nothing here and is used by
// CheckTexts.
void CheckNumbers(Checker& checker, AnyRow& row, const DataField& field, const Text& name,
                  const Column& rule) {
    if (field.type == port::KeyOf<int>()) CheckNumber(checker, row, name, rule, field.Of<int>(row));
    if (field.type != port::KeyOf<std::vector<int>>()) return;
    const auto& list = field.Of<std::vector<int>>(row);
    // A wrong length doesn't end the check; the numbers that are there are still looked at one by
    // one.
    checker.Expect(IsWithin(std::ssize(list), rule.lengths), row, name,
                   Concat(Between(rule.lengths), u" numbers, not ", list.size()));
    for (const int value : list)
        CheckNumber(checker, row, name, rule, value);
}

// A text serves as its own key in the English translations. It needs an entry there only if it
// contains Japanese, and neither version may have a placeholder numbered from arguments upwards.
void CheckText(Checker& checker, const AnyRow& row, const Text& name, const Text& text, int arguments) {
    const auto english = checker.content.english.find(text);
    const bool isTranslated = english != checker.content.english.end();
    const auto isJapanese = [](char16_t unit) {
        // The first range takes in hiragana, katakana and the common ideographs, the second
        // half-width katakana. The upper ends are outside. Digits, Latin letters and the
        // punctuation just below 0x3040 don't count, so a text of those alone needs no
        // translation.
        return (unit >= 0x3040 && unit < 0xA000) || (unit >= 0xFF66 && unit < 0xFFA0);
    };
    checker.Expect(isTranslated || std::ranges::none_of(text, isJapanese), row, name,
                   u"its line in text/english");
    // With 1 argument, <0> is allowed and <1> to <9> are looked for. Each one found is a problem
    // of its own, so a text can be reported several times.
    for (int index = arguments; index < 10; index++) {
        const Text placeholder = Concat(u"<", index, u">");
        // The translation is searched as well, because a placeholder may stand in it alone.
        checker.Expect(
            !text.Contains(placeholder) && !(isTranslated && english->second.Contains(placeholder)), row,
            name, Concat(u"no ", placeholder, u", which nothing fills"));
    }
}

// The name is treated apart from the other texts, since it depends on the traits of the table and
// not on a Column.
void CheckTexts(Checker& checker, const TableRule& rule, AnyRow& row) {
    // A name that isn't set has nothing to translate and is left to the next check, which reports
    // it. With kFilled it may contain <0>.
    if ((rule.traits & kNamed) != 0 && row.name_)
        CheckText(checker, row, u"@name", row.name_, (rule.traits & kFilled) != 0 ? 1 : 0);
    if ((rule.traits & kNamed) != 0) checker.Expect(!row.name_.IsEmpty(), row, u"@name", u"a name");
    // Goes through the fields of the row and not through the rules, so that a text without a rule
    // is checked too.
    for (const DataField& field : row.Class().fields) {
        if (field.type != port::KeyOf<Text>()) continue;
        // The rules use the names of columns, so the underscore at the end has to go before the
        // comparison.
        const Text name =
            field.name.EndsWith(u"_") ? field.name.Substring(0, field.name.Length() - 1) : field.name;
        // Finds the first rule that names the column. If two did, only the placeholders of the
        // first would count.
        const auto column = std::ranges::find_if(
            rule.columns, [&](const Column& c) { return std::ranges::count(c.names, name) > 0; });
        CheckText(checker, row, name, field.Of<Text>(row),
                  column == rule.columns.end() ? 0 : column->arguments);
    }
}

// Starts with the table as a whole and then takes its rows. A table that couldn't be loaded is
// empty, and the Checker keeps silent about its number of rows, so nothing is added to the problem
// already reported.
void CheckTable(Checker& checker, const TableRule& rule) {
    const DataTable& table = Checker::Table(rule.name);
    // The index is the id, and an id without a row has an empty entry. The size therefore counts
    // the holes too.
    const auto& rows = table.Records();
    const std::pair counts(rule.leastRows, rule.most.rows);
    const bool isTooLong = std::ssize(rows) > rule.most.rows;
    // A table of scripts with 1001 rows that needs at least 1 reads "expected 1 to 1000 rows, not
    // 1001: " followed by the reason.
    checker.Expect(IsWithin(std::ssize(rows), counts), rule.name,
                   Concat(Between(counts), u" rows, not ", rows.size(), isTooLong ? u": " : u"",
                          isTooLong ? rule.most.reason : Text(u"")));
    for (std::size_t id = 0; id < rows.size(); id++) {
        if (!rows[id]) {
            // Passes without a word if the table may have holes. Either way the id is skipped, as
            // there is no row to read.
            checker.Expect((rule.traits & kHoles) != 0, rule.name,
                           Concat(u"a row ", id, u": this table may have no holes"));
            continue;
        }
        CheckTexts(checker, rule, *rows[id]);
        for (const Column& column : rule.columns) {
            // The numbers of a row are checked in the order of the rules, and a rule with several
            // names is applied to each of them.
            for (const Text& name : column.names)
                CheckNumbers(checker, *rows[id], FieldNamed(table, name), name, column);
        }
    }
}

}  // namespace

// Goes on after a problem, so one run gathers those of all the tables listed.
void CheckColumns(Checker& checker) {
    for (const TableRule& rule : TableRules())
        CheckTable(checker, rule);
}

}  // namespace game::check

// Which fields of each record its table fills.

#include "game/data/Data.h"

namespace game {
namespace {

// Derives both names of a table from one word: u"Clerk" gives the class name data.ClerkData and
// the file Clerk.txt. The argument must therefore leave out the suffix, since u"ClerkData" would
// give data.ClerkDataData and ClerkData.txt. The load settings are the same for each caller:
// FieldName mode, -1 where ChipModel passes SAVE_BLOCK, and an empty list where ChipModel names
// the fields a game changes. The columns arrive by value and are moved on, which spares a second
// copy of the vector.
DataClass TableNamed(const Text& name, std::vector<DataField> columns) {
    return {Concat(u"data.", name, u"Data"),
            {Concat(name, u".txt"), DataLoad::FieldName, -1, {}},
            std::move(columns)};
}

}  // namespace

// Ties a member to its column through one spelling: COLUMN(price_) passes &Row::price_ as a
// template argument and the string u"price_", underscore included. The empty u"" turns the
// stringised name into a UTF-16 literal. A member that does not exist stops the build, but
// renaming a member also renames its column without a word from the compiler, so the data has to
// follow. Row must be the class being described: ChipModel declares it locally, the other methods
// find it in the scope of their class.
#define COLUMN(field) DataFieldOf<&Row::field>(u"" #field)

/// In the order of the file; what a game changes comes last.
DataClass ChipModel::Describe() {
    using Row = ChipModel;
    // Bypasses TableNamed because neither name follows its pattern and because the columns are
    // taken by position. In FieldOrder mode a swap of seb_ and frame_, the second and third
    // entries, would put each value into the other member, so a new column must go exactly where
    // the file has it. The five names in the load settings repeat the last five of the 50 columns.
    // Those are bare strings that the compiler does not check, so renaming lv_, for example, means
    // editing both places.
    return {u"data.ChipModel",
            {u"chips.txt",
             DataLoad::FieldOrder,
             SAVE_BLOCK,
             {u"flag2_", u"lv_", u"exp_", u"template_", u"template_spRackNum_"},
             true},
            {COLUMN(type_),
             COLUMN(seb_),
             COLUMN(frame_),
             COLUMN(img_),
             COLUMN(sizeWidth_),
             COLUMN(sizeHeight_),
             COLUMN(rotation_),
             COLUMN(space_),
             COLUMN(coreFlags_),
             COLUMN(thumbnail_),
             COLUMN(explain_),
             COLUMN(category_),
             COLUMN(build_price_),
             COLUMN(break_price_),
             COLUMN(buildTime_),
             COLUMN(maintenanceCost_),
             COLUMN(init_buildable_num_),
             COLUMN(max_buildable_num_),
             COLUMN(topic_up_),
             COLUMN(charm_up_),
             COLUMN(patternId_),
             COLUMN(shelfType_),
             COLUMN(sellMaxStock_),
             COLUMN(init_purchase_),
             COLUMN(sellTypeNum_),
             COLUMN(sellProductType_),
             COLUMN(flag_temperature_),
             COLUMN(slot_require_charm_),
             COLUMN(proc_id_),
             COLUMN(useType_),
             COLUMN(motion_id_),
             COLUMN(fukidashiSet_),
             COLUMN(line_procession_),
             COLUMN(outdoorUseRate_),
             COLUMN(rewardType_),
             COLUMN(requireUseNum_),
             COLUMN(rewardNum_),
             COLUMN(rewardMoney_),
             COLUMN(exp_get_),
             COLUMN(require_exp_base_),
             COLUMN(require_exp_add_),
             COLUMN(buyable_rank_),
             COLUMN(buy_price_),
             COLUMN(buy_reappear_hour_),
             COLUMN(max_purchase_),
             COLUMN(flag2_),
             COLUMN(lv_),
             COLUMN(exp_),
             COLUMN(template_),
             COLUMN(template_spRackNum_)}};
}

DataClass AchievementData::Describe() {
    // With matching by name, the order here serves the reader: the appear_, complete_ and reward
    // columns stand together. A new condition can join its group without moving anything in the
    // file. Note that rewardId_ has no underscore in the middle, unlike reward_type_ and
    // reward_value_ beside it.
    return TableNamed(u"Achievement", {COLUMN(quest_text_),
                                       COLUMN(explain_),
                                       COLUMN(difficulty_),
                                       COLUMN(appear_rank_),
                                       COLUMN(appear_year_),
                                       COLUMN(appear_month_),
                                       COLUMN(appear_week_),
                                       COLUMN(appear_money_),
                                       COLUMN(appear_idea_),
                                       COLUMN(appear_FinishQuestNum_),
                                       COLUMN(appear_FinishAchievement_),
                                       COLUMN(complete_type_),
                                       COLUMN(period_),
                                       COLUMN(complete_productid_),
                                       COLUMN(complete_productParam_),
                                       COLUMN(complete_value_),
                                       COLUMN(reward_type_),
                                       COLUMN(rewardId_),
                                       COLUMN(reward_value_),
                                       COLUMN(reward_chipId_)});
}

DataClass AllianceData::Describe() {
    // One class describes one file, so what belongs to a single kind of negotiation goes into
    // AllianceNegotiationData and its own table. A column added to this list is expected in
    // Alliance.txt alone.
    return TableNamed(
        u"Alliance",
        {COLUMN(message_), COLUMN(altWord_), COLUMN(hint_), COLUMN(findTalk_), COLUMN(successTalk_),
         COLUMN(failTalk_), COLUMN(eventCustomerId_), COLUMN(alliFrame_), COLUMN(chip_), COLUMN(appearArea_),
         COLUMN(gaugeInit_), COLUMN(gaugeMax_), COLUMN(favoriteNegotiation_), COLUMN(negotiateCost_),
         COLUMN(revivalTime_), COLUMN(termsScript_), COLUMN(execScriptSuccess_),
         COLUMN(execScriptSuccessRate100_), COLUMN(execScriptFail_)});
}

DataClass AllianceNegotiationData::Describe() {
    // The two words are joined without a separator, which gives AllianceNegotiation.txt and
    // data.AllianceNegotiationData.
    return TableNamed(
        u"AllianceNegotiation",
        {COLUMN(iconFrame_), COLUMN(requireTopic_), COLUMN(requireMoney_), COLUMN(plusValue_),
         COLUMN(favoritePlusValue_), COLUMN(addValue_), COLUMN(inProgressComment_), COLUMN(resultComment_)});
}

DataClass AnnualSalesData::Describe() {
    // RankingData has a requireSales_ and an execScript_ too. Each COLUMN resolves against its own
    // Row, so equal names in two tables are separate members and can differ in type.
    return TableNamed(u"AnnualSales", {COLUMN(requireSales_), COLUMN(startText_), COLUMN(endText_),
                                       COLUMN(termsScript_), COLUMN(execScript_)});
}

DataClass AreaData::Describe() {
    // Upper and lower case are part of a column's name: areasize_ is written small throughout,
    // while mapName_ and topicMax_ are not.
    return TableNamed(u"Area", {COLUMN(explain_), COLUMN(mapName_), COLUMN(areasize_), COLUMN(iconSebFrame_),
                                COLUMN(price_), COLUMN(annualSales_), COLUMN(rival_), COLUMN(rival_sales_),
                                COLUMN(annualSalesPercent_), COLUMN(base_appearRate_), COLUMN(topicMax_),
                                COLUMN(charmMax_), COLUMN(appearNumMin_), COLUMN(appearNumMax_),
                                COLUMN(monthlyComeNum_), COLUMN(cameraOffset_)});
}

DataClass ClerkData::Describe() {
    // Lists every field ClerkData itself declares and none of ClerkState, whose members change in
    // play and go through Saved instead. Moving a field from one side to the other means changing
    // this list and that tie together. Several columns hold lists with a fixed meaning by
    // position: the code reads the first entry of stamina_, will_ and develop_, and the first two
    // of salary_ as the pay at the lowest and the highest level. The experience needed is linear:
    // a base of 10 and an add of 5 ask for 10 + 3 * 5 = 25 at lv_ 3.
    return TableNamed(
        u"Clerk",
        {COLUMN(imgHead_), COLUMN(imgBody_), COLUMN(type_), COLUMN(stamina_), COLUMN(will_), COLUMN(develop_),
         COLUMN(initLevelUpParameter_), COLUMN(salary_), COLUMN(contract_), COLUMN(lvUpCost_),
         COLUMN(require_exp_base_), COLUMN(require_exp_add_), COLUMN(goodWeather_),
         COLUMN(task_priority_ary_), COLUMN(appear_lv_), COLUMN(hire_task_), COLUMN(company_)});
}

DataClass ClerkTaskData::Describe() {
    // The inner braces are needed even for a single column, because TableNamed takes a vector.
    return TableNamed(u"ClerkTask", {COLUMN(staminaReduce_rate_)});
}

DataClass ClerkTypeData::Describe() {
    // In ChipModel exp_ is among the fields a game changes; here it is an ordinary table column,
    // as TableNamed passes no such names.
    return TableNamed(u"ClerkType", {COLUMN(exp_), COLUMN(bonus_task_)});
}

DataClass ClerkUniformData::Describe() {
    // Looks the same as the list of UmbrellaData, but the two cannot share one vector: &Row::img_
    // points into a different class in each.
    return TableNamed(u"ClerkUniform", {COLUMN(img_)});
}

DataClass CommentData::Describe() {
    return TableNamed(u"Comment", {COLUMN(group_), COLUMN(text_)});
}

DataClass CompeData::Describe() {
    // clerkParameter_compe has no underscore at its end, whereas shelfParameter_compe_ and both
    // rival columns do. The macro copies the name as it stands, so adding one to the member would
    // also change the column that is asked for.
    return TableNamed(u"Compe", {COLUMN(require_lv_), COLUMN(difficulty_), COLUMN(type_), COLUMN(subType_),
                                 COLUMN(clerkParameter_compe), COLUMN(shelfParameter_compe_),
                                 COLUMN(clerkParameter_rival_), COLUMN(shelfParameter_rival_),
                                 COLUMN(rivalShelf_), COLUMN(rewardId_), COLUMN(specialIdeaRewardId_)});
}

DataClass CompeRewardData::Describe() {
    // The last two names begin with paticipateReward_, and the strings carry that spelling.
    // Respelling the members means respelling the headings in CompeReward.txt in the same step.
    return TableNamed(u"CompeReward",
                      {COLUMN(winReward_type_), COLUMN(winReward_ChipId_), COLUMN(winReward_RegiId_),
                       COLUMN(winReward_value_), COLUMN(winRewardMoney_), COLUMN(winRewardPoint_),
                       COLUMN(paticipateReward_type_), COLUMN(paticipateReward_value_)});
}

DataClass CustomerData::Describe() {
    // Holds two parallel sets of five columns, from regularCondition1_ to regularShelfTemp1_ and
    // the same with a 2. CustomerData::GetCondition picks a set by index, 0 for the first and
    // anything else for the second, so a third set would need a branch there as well as five more
    // entries here. The values that change in play, such as nickName_, equipItemId_ and
    // itemBonus_, are left out on purpose: the table must supply only what is the same in each new
    // game.
    return TableNamed(u"Customer", {COLUMN(imgHead_),
                                    COLUMN(imgBody_),
                                    COLUMN(gender_),
                                    COLUMN(age_),
                                    COLUMN(baseJob_),
                                    COLUMN(area_),
                                    COLUMN(discoverTermsScript_),
                                    COLUMN(commentGroup_),
                                    COLUMN(firstVisitComment_),
                                    COLUMN(minigameLevel_),
                                    COLUMN(baseAppearRate_),
                                    COLUMN(baseEnterRate_),
                                    COLUMN(enterCondition_offset_),
                                    COLUMN(enterCondition_likeProduct_),
                                    COLUMN(enterCondition_topic_),
                                    COLUMN(enterCondition_charm_),
                                    COLUMN(enterCondition_clerkWill_),
                                    COLUMN(enterCondition_dirtiness_),
                                    COLUMN(satisfy_param_),
                                    COLUMN(outsideChipUseNum_),
                                    COLUMN(presentGaugeMax_),
                                    COLUMN(likeProductId_),
                                    COLUMN(likeTalkId_),
                                    COLUMN(likeExecScript_),
                                    COLUMN(regularCondition1_),
                                    COLUMN(regularValue1_),
                                    COLUMN(regularProductId1_),
                                    COLUMN(regularBuyType1_),
                                    COLUMN(regularShelfTemp1_),
                                    COLUMN(regularCondition2_),
                                    COLUMN(regularValue2_),
                                    COLUMN(regularProductId2_),
                                    COLUMN(regularBuyType2_),
                                    COLUMN(regularShelfTemp2_),
                                    COLUMN(regularTalkId_),
                                    COLUMN(rewardExecScript_),
                                    COLUMN(dream_),
                                    COLUMN(dreamTalkId_),
                                    COLUMN(execScript_)});
}

DataClass CustomerGroupData::Describe() {
    return TableNamed(u"CustomerGroup", {COLUMN(customer_), COLUMN(area_), COLUMN(appearNum_),
                                         COLUMN(appearHour_), COLUMN(appearRate_), COLUMN(requireTopic_)});
}

DataClass DemandData::Describe() {
    return TableNamed(u"Demand", {COLUMN(subType_), COLUMN(effect_)});
}

DataClass DreamData::Describe() {
    return TableNamed(u"Dream", {COLUMN(explain_), COLUMN(popup_), COLUMN(dreamProduct_)});
}

DataClass EventCustomerData::Describe() {
    // Shares its two names with the start of the Customer, Clerk and RivalClerk lists, but the
    // members are this class's own. A change to the pictures in one table does not reach the
    // others.
    return TableNamed(u"EventCustomer", {COLUMN(imgHead_), COLUMN(imgBody_)});
}

DataClass EventData::Describe() {
    // The script to run is execsScript_ here, with an s that execScript_ in RankingData and
    // AnnualSalesData lacks. An entry copied from those lists does not compile until its name is
    // adapted.
    return TableNamed(u"Event", {COLUMN(termsScript_), COLUMN(execsScript_), COLUMN(onceLimit_)});
}

DataClass EventMsgData::Describe() {
    return TableNamed(u"EventMsg", {COLUMN(type_), COLUMN(text_)});
}

DataClass FukidashiData::Describe() {
    // These three members have no closing underscore, so the columns are plainly text, color and
    // style. CommentData, by contrast, asks for text_.
    return TableNamed(u"Fukidashi", {COLUMN(text), COLUMN(color), COLUMN(style)});
}

DataClass FukidashiSetData::Describe() {
    return TableNamed(u"FukidashiSet", {COLUMN(fukidashiId_), COLUMN(rate_)});
}

DataClass ItemData::Describe() {
    // Customers keep ids of this table in equipItemId_, and those ids are looked up again after a
    // game is loaded. Giving an existing id to another item therefore changes what customers in
    // older saves are wearing, even though the save itself is untouched. Numbers that only shift a
    // bonus can be edited more freely, as GetUnlimitedItemBonus reads the record anew on each
    // call.
    return TableNamed(u"Item", {COLUMN(itemType_),
                                COLUMN(seb_),
                                COLUMN(iconFrame_),
                                COLUMN(explain_),
                                COLUMN(requireRank_),
                                COLUMN(store_price_type_),
                                COLUMN(store_price_),
                                COLUMN(reward_num_),
                                COLUMN(productType_),
                                COLUMN(addLevel_),
                                COLUMN(bubbleMultiplier_),
                                COLUMN(product_),
                                COLUMN(explain2_),
                                COLUMN(parameterText_),
                                COLUMN(maxLvAdd_),
                                COLUMN(appearRateAdd_),
                                COLUMN(enterRateAdd_),
                                COLUMN(assetLv_),
                                COLUMN(speedLv_),
                                COLUMN(buyNumAdd_),
                                COLUMN(stopDropGarbage_),
                                COLUMN(notCareGarbage_),
                                COLUMN(notCareQueue_),
                                COLUMN(rivalEnterMinusRate_),
                                COLUMN(customerGroupAppearRateAdd_),
                                COLUMN(allTimeCanAppearRate_),
                                COLUMN(midnightCanAppearRate_),
                                COLUMN(morningCanAppearRate_),
                                COLUMN(noonCanAppearRate_),
                                COLUMN(eveningCanAppearRate_),
                                COLUMN(nightCanAppearRate_)});
}

DataClass JobData::Describe() {
    return TableNamed(u"Job", {COLUMN(jobName_), COLUMN(appearRate_), COLUMN(roomFrame_)});
}

DataClass LayoutData::Describe() {
    return TableNamed(
        u"Layout",
        {COLUMN(wallImg_), COLUMN(wallImgNight_), COLUMN(waitWallImg_), COLUMN(roofImg_),
         COLUMN(waitDoorImg_), COLUMN(waitFloorImg_), COLUMN(toiletDoorImg_), COLUMN(streetlightSebFrame_),
         COLUMN(signBoardSebFrame_), COLUMN(sebFrontFrame_), COLUMN(default_floorId_)});
}

DataClass LogData::Describe() {
    return TableNamed(u"Log", {COLUMN(subType_), COLUMN(comment_)});
}

DataClass ManualData::Describe() {
    return TableNamed(u"Manual", {COLUMN(text_)});
}

DataClass MenuData::Describe() {
    return TableNamed(u"Menu", {COLUMN(titleName_), COLUMN(category_), COLUMN(seb_), COLUMN(iconFrame_)});
}

DataClass MotionData::Describe() {
    // The middle one of the three basket columns is mediuml_basket_seb_, with an l before the
    // underscore; the heading in Motion.txt has to match it letter for letter.
    return TableNamed(u"Motion", {COLUMN(baseSeb_), COLUMN(small_basket_seb_), COLUMN(mediuml_basket_seb_),
                                  COLUMN(large_basket_seb_), COLUMN(animFrame_)});
}

DataClass NewsData::Describe() {
    return TableNamed(u"News", {COLUMN(subject_), COLUMN(text_), COLUMN(altWord_)});
}

DataClass OpponentData::Describe() {
    // Names no columns, so this list fills no member of the class. The class name
    // data.OpponentData and the file Opponent.txt are still set up, and a first column can be
    // added between the braces without touching anything else here.
    return TableNamed(u"Opponent", {});
}

DataClass PatternData::Describe() {
    return TableNamed(u"Pattern",
                      {COLUMN(effectType_), COLUMN(pattern_), COLUMN(patternSize_), COLUMN(bonusCharm_)});
}

DataClass PeddlerData::Describe() {
    return TableNamed(u"Peddler", {COLUMN(explain_), COLUMN(iconFrame_), COLUMN(store_price_),
                                   COLUMN(requireRank_), COLUMN(maxPurchase_), COLUMN(reappear_delay_hour_)});
}

DataClass PopupData::Describe() {
    return TableNamed(u"Popup", {COLUMN(text_), COLUMN(emojiId_), COLUMN(type_), COLUMN(rewardType_)});
}

DataClass PresentData::Describe() {
    return TableNamed(u"Present", {COLUMN(job_), COLUMN(appearRate_), COLUMN(type_), COLUMN(item_),
                                   COLUMN(rewardValue_), COLUMN(boxSeb_)});
}

DataClass ProductData::Describe() {
    // The ids of this table are stored with each customer in dreamProductIdBought_. On loading
    // they pass through IdOrNone, and an entry that comes back as -1 no longer counts in
    // GetDreamProductBoughtNum. Dropping a product can thus also reduce the item slots a customer
    // has.
    return TableNamed(u"Product", {COLUMN(img_),
                                   COLUMN(type_),
                                   COLUMN(subType_),
                                   COLUMN(tab_),
                                   COLUMN(temperature_),
                                   COLUMN(type_level_),
                                   COLUMN(charm_),
                                   COLUMN(quality_),
                                   COLUMN(income_),
                                   COLUMN(purchase_),
                                   COLUMN(setting_frame_),
                                   COLUMN(moneyChallenge_),
                                   COLUMN(challenge_difficult_),
                                   COLUMN(popularity_),
                                   COLUMN(subject_),
                                   COLUMN(soldReward_),
                                   COLUMN(rewardSoldRequire_),
                                   COLUMN(umbrellaId_),
                                   COLUMN(fukidashiSet_),
                                   COLUMN(minigameGroup_)});
}

DataClass PromoteData::Describe() {
    // The last column is demandOccure_rate_, with an underscore before rate; the related names in
    // SubTypeData run on as demandOccureRate.
    return TableNamed(u"Promote",
                      {COLUMN(explain_), COLUMN(sebFrame_), COLUMN(monthlyCost_), COLUMN(levelAdd_),
                       COLUMN(eventRatio_), COLUMN(charmBonus_), COLUMN(demandOccure_rate_)});
}

DataClass RankingData::Describe() {
    return TableNamed(u"Ranking", {COLUMN(requireSales_), COLUMN(execScript_)});
}

DataClass RecruitCompanyData::Describe() {
    return TableNamed(u"RecruitCompany", {COLUMN(talkId_)});
}

DataClass RegiEquipmentData::Describe() {
    // Several entries resemble columns of ChipModel under other names: shelfTypeId_ beside
    // shelfType_, maxStock_ beside sellMaxStock_, sellProductTypeNum_ beside sellTypeNum_. Only
    // init_purchase_ and a few short ones agree, so lists cannot be carried over from one class to
    // the other unread.
    return TableNamed(u"RegiEquipment",
                      {COLUMN(seb_), COLUMN(equipFrame_), COLUMN(img_), COLUMN(thumbnailImg_),
                       COLUMN(shelfTypeId_), COLUMN(maxStock_), COLUMN(init_purchase_), COLUMN(initProcess_),
                       COLUMN(maxProcess_), COLUMN(sellProductTypeNum_), COLUMN(sellProductType_)});
}

DataClass RegularRewardData::Describe() {
    return TableNamed(u"RegularReward", {COLUMN(resIcon_), COLUMN(seb_), COLUMN(iconFrame_), COLUMN(number_),
                                         COLUMN(termsScript_), COLUMN(execScript_), COLUMN(explain_),
                                         COLUMN(altWord_), COLUMN(availableNum_)});
}

DataClass ResidenceData::Describe() {
    // An empty list as for OpponentData; it becomes an empty vector, not a missing argument.
    return TableNamed(u"Residence", {});
}

DataClass RivalClerkData::Describe() {
    return TableNamed(u"RivalClerk", {COLUMN(imgHead_), COLUMN(imgBody_)});
}

DataClass RivalData::Describe() {
    return TableNamed(u"Rival", {COLUMN(min_appearRank_), COLUMN(layout_), COLUMN(clerk_), COLUMN(clerkSeb_),
                                 COLUMN(sebFrame_)});
}

DataClass SeasonEventData::Describe() {
    // Each outcome has a script column of its own, in the plural form execsScript. AllianceData
    // uses execScriptSuccess_ and execScriptFail_ for its pair, so the two sets of names are not
    // interchangeable.
    return TableNamed(u"SeasonEvent",
                      {COLUMN(termsScript_), COLUMN(successRate_), COLUMN(execsScriptBigSuccess_),
                       COLUMN(execsScriptSuccess_), COLUMN(execsScriptFail_)});
}

DataClass SeasonRankingData::Describe() {
    // storeNo is the one name in this list without a closing underscore.
    return TableNamed(u"SeasonRanking",
                      {COLUMN(storeNo), COLUMN(res_), COLUMN(img_), COLUMN(resIcon_), COLUMN(seb_),
                       COLUMN(iconFrame_), COLUMN(saleNum_), COLUMN(season_id_), COLUMN(salesbonus_)});
}

DataClass SecondGameBonusData::Describe() {
    return TableNamed(u"SecondGameBonus", {COLUMN(requirePoint_), COLUMN(bonus_), COLUMN(availableNum_),
                                           COLUMN(explain_), COLUMN(result_)});
}

DataClass ShelfGradeData::Describe() {
    return TableNamed(u"ShelfGrade", {COLUMN(charmRequire_), COLUMN(qualityRequire_), COLUMN(sebFrame_)});
}

DataClass ShelfTypeData::Describe() {
    // After eight general columns the shelves follow in groups. Drink, card, fantasy and umbrella
    // have a picture and a Seb column each; steam, fried, roasted, takeout and oden have a Frame
    // column as well. That makes 8 + 4 * 2 + 5 * 3 = 31 entries, a quick check after an edit. Two
    // names break the pattern and must be kept as they are: offSetY_ has a capital S, unlike
    // offsetY2_, and the drink column is drinkSehlfSeb_. A group added to the class but not here
    // gets nothing from the table.
    return TableNamed(u"ShelfType", {COLUMN(column_),
                                     COLUMN(row_),
                                     COLUMN(temperature_),
                                     COLUMN(shelfImg_),
                                     COLUMN(offsetX_),
                                     COLUMN(offSetY_),
                                     COLUMN(offsetX2_),
                                     COLUMN(offsetY2_),
                                     COLUMN(drinkShelfImg_),
                                     COLUMN(drinkSehlfSeb_),
                                     COLUMN(cardShelfImg_),
                                     COLUMN(cardShelfSeb_),
                                     COLUMN(fantasyShelfImg_),
                                     COLUMN(fantasyShelfSeb_),
                                     COLUMN(umbrellaShelfImg_),
                                     COLUMN(umbrellaShelfSeb_),
                                     COLUMN(steamShelfImg_),
                                     COLUMN(steamShelfSeb_),
                                     COLUMN(steamShelfFrame_),
                                     COLUMN(friedShelfImg_),
                                     COLUMN(friedShelfSeb_),
                                     COLUMN(friedShelfFrame_),
                                     COLUMN(roastedShelfImg_),
                                     COLUMN(roastedShelfSeb_),
                                     COLUMN(roastedShelfFrame_),
                                     COLUMN(takeoutShelfImg_),
                                     COLUMN(takeoutShelfSeb_),
                                     COLUMN(takeoutShelfFrame_),
                                     COLUMN(odenShelfImg_),
                                     COLUMN(odenShelfSeb_),
                                     COLUMN(odenShelfFrame_)});
}

DataClass SlotData::Describe() {
    return TableNamed(u"Slot", {COLUMN(execsScriptReward_), COLUMN(rewardValue_), COLUMN(explain_)});
}

DataClass SpRackData::Describe() {
    return TableNamed(u"SpRack", {COLUMN(productId_), COLUMN(typeId_), COLUMN(subTypeId_), COLUMN(quality_),
                                  COLUMN(charm_), COLUMN(income_)});
}

DataClass SpecialRewardData::Describe() {
    return TableNamed(u"SpecialReward",
                      {COLUMN(sebFrame_), COLUMN(condition_), COLUMN(percent_), COLUMN(eva_customer_),
                       COLUMN(mainCondition_), COLUMN(conditionAdditionValue_), COLUMN(rivalMin_),
                       COLUMN(rivalMax_), COLUMN(reward_), COLUMN(execScript_)});
}

DataClass SubFormData::Describe() {
    return TableNamed(u"SubForm", {COLUMN(formName_)});
}

DataClass SubTypeData::Describe() {
    // The time zone rate is spelled demandOccureRateTiimeZone_, with a double i, unlike
    // timeZoneEffect_ in the same list. Searching the data for the usual spelling would miss it.
    return TableNamed(u"SubType", {COLUMN(iconFrame_), COLUMN(genderEffect_), COLUMN(ageEffect_),
                                   COLUMN(weatherEffect_), COLUMN(seasonEffect_), COLUMN(timeZoneEffect_),
                                   COLUMN(demandOccureRateTiimeZone_), COLUMN(demandOccureRateSeason_)});
}

DataClass TalkData::Describe() {
    // Asks for text without an underscore, as FukidashiData does, while the columns before it keep
    // theirs.
    return TableNamed(
        u"Talk", {COLUMN(charaType_), COLUMN(charaIndex_), COLUMN(jingle_), COLUMN(chipId_), COLUMN(text)});
}

DataClass TutorialData::Describe() {
    return TableNamed(u"Tutorial", {COLUMN(startScript_), COLUMN(endScript_), COLUMN(execScript_),
                                    COLUMN(chipId_), COLUMN(talkId_)});
}

DataClass TypeData::Describe() {
    // Two cost columns differ in more than their prefix: levelUp_cost_ has a small p and
    // productLevelUP_cost_ a capital one.
    return TableNamed(u"Type", {COLUMN(description_), COLUMN(seb_), COLUMN(iconFrame_), COLUMN(ideaCategory_),
                                COLUMN(start_lv_), COLUMN(levelUp_cost_), COLUMN(devTime_),
                                COLUMN(productLevelUP_cost_), COLUMN(bonusCharm_), COLUMN(bonusQuality_)});
}

DataClass UmbrellaData::Describe() {
    // A customer's saved mainUmbrellaId_ refers to this table and is checked against it on
    // loading, so an id taken out of Umbrella.txt affects games already under way.
    return TableNamed(u"Umbrella", {COLUMN(img_)});
}

#undef COLUMN

}  // namespace game

/*
 * Loads the real tables and checks how records behave on their own and after a trip through a
 * save. Reload is the common path: it writes a table, resets the data as for a new game and reads
 * the bytes back into the same records. The tables are static and shared, so the fixture loads
 * them again before each test, which lets a test overwrite fields freely.
 */
#include "base/io/Encrypter.h"
#include "base/io/JarInflater.h"
#include "game/data/Data.h"
#include "game/turn/SaveManager.h"
#include "host/Files.h"
#include "tests/support/PackedContent.h"
#include "tests/support/PrintText.h"

#include <gmock/gmock.h>

namespace game {
namespace {

using testing::ElementsAre;

JarInflater Packed(const std::string& name) {
    Bytes bytes = host::files::Read(support::PackedContent() + "/Data/" + name).value();
    Encrypter::Decode(bytes);
    return JarInflater(std::move(bytes));
}

class Records : public testing::Test {
  protected:
    Records() { Data::LoadAll(Packed("xls.dat")); }

    static ItemData& FirstSample() {
        return *std::ranges::find_if(Data::itemData,
                                     [](const ItemData& item) { return item.product_ != -1; });
    }
    /// Through a save into a new game.
    template <class Table>
    static void Reload(const Table& table) {
        ByteArrayOutputStream saved;
        SaveManager::SerializeData(saved, table);
        // Tests keep references to records across this call, so it must reset them where they
        // stand. What is read afterwards can then come from the save alone.
        Data::InitAllData();
        InputStream stream(saved.View());
        SaveManager::DeserializeData(stream, table);
        EXPECT_EQ(stream.Available(), 0);
    }
};

TEST_F(Records, AViewPassesOverHolesAndRefusesThem) {
    int met = 0;
    // Find has to lead back to the very same record. The sum then equals the number of filled
    // rows, so holes are passed over.
    for (const ChipModel& model : Data::chipModel)
        met += Data::chipModel.Find(model.id_) == &model;
    EXPECT_EQ(met,
              std::ranges::count_if(ChipModel::Table().Records(), [](const auto& row) { return bool(row); }));
    for (const int id : {-1, 999, Data::chipModel.Size()}) {
        EXPECT_EQ(Data::chipModel.Find(id), nullptr);
        EXPECT_THROW(Data::chipModel[id], port::IndexOutOfRangeException);
    }
}

TEST_F(Records, AMissingTableIsAnError) {
    int count = 0;
    EXPECT_THROW(Data::Load(Packed("map.dat"), count), port::IOException);
}

TEST_F(Records, StateComesBackFromASaveButWildIdsDoNot) {
    CustomerData& customer = Data::customerData[1];
    customer.nickName_ = u"Kim";
    customer.buyTypeNum_[18] = 1LL << 40;
    // Ids without a row come back as -1 in their own places, so the list stays four long and 2 and
    // 3 don't move.
    customer.dreamProductIdBought_ = {2, 99999, -7, 3};
    customer.equipItemId_[0] = 99999;
    Reload(Data::customerData);
    EXPECT_EQ(customer.nickName_, u"Kim");
    EXPECT_EQ(customer.buyTypeNum_[18], 1LL << 40);
    EXPECT_THAT(customer.dreamProductIdBought_, ElementsAre(2, -1, -1, 3));
    EXPECT_EQ(customer.equipItemId_[0], -1);
    EXPECT_EQ(Data::customerData[0].nickName_, Data::customerData[0].name_);

    Data::achievementData[0].currentValue_ = 1LL << 40;
    Reload(Data::achievementData);
    // Unlike the customer's counter above, this value is clamped to 32 bits. Merely cutting off
    // the upper bits would leave 0.
    EXPECT_EQ(Data::achievementData[0].currentValue_, INT32_MAX);

    Data::compeData[0].LastRank = 2;
    Reload(Data::compeData);
    EXPECT_EQ(Data::compeData[0].LastRank, 2);
}

TEST_F(Records, ATableStateMayNameRowsThatAreGone) {
    ByteArrayOutputStream saved;
    // Three entries, written as id, length and that many flags. The first names a row past the
    // table and must be skipped by its length; if it weren't, rows 0 and 1 would be read out of
    // step.
    WriteValues(saved, 3, Data::slotData.Size(), 1, true, 0, 2, true, false, 1, 1, true);
    InputStream stream(saved.View());
    SaveManager::DeserializeData(stream, Data::slotData);
    EXPECT_TRUE(Data::slotData[0].HitToday);
    EXPECT_TRUE(Data::slotData[1].HitToday);

    // A negative id, a negative length and a length far beyond the single flag that follows are
    // damage, not rows that are gone.
    for (const auto& [id, length] : {std::pair(-1, 1), {0, -1}, {0, 1 << 30}}) {
        ByteArrayOutputStream damaged;
        WriteValues(damaged, 1, id, length, true);
        InputStream in(damaged.View());
        EXPECT_THROW(SaveManager::DeserializeData(in, Data::slotData), Exception) << id << " " << length;
    }
}

TEST_F(Records, ASaveAddsNoChipModelsAndKeepsTemplates) {
    DataTable& table = ChipModel::Table();
    ChipModel& model = Data::chipModel[ChipModel::ID_2MASK_REGISTER];
    model.template_[3][0] = 5;
    model.template_[3][1] = 99999;
    Data::chipModel[ChipModel::ID_SIGNBOARD].id_ = 999;  // as if the table had had that row
    // The bytes now carry id 999, which the loaded table has no row for; reading them back must
    // not add one.
    const Bytes saved = table.SerializeAll();
    model.OnNewGame();
    EXPECT_TRUE(model.IsEmptyTemplateIndex(3));

    table.DeserializeAll(saved);
    EXPECT_EQ(model.template_[3][0], 5);
    EXPECT_EQ(model.template_[3][1], -1);
    EXPECT_EQ(Data::chipModel.Find(999), nullptr);
}

TEST_F(Records, AClerksPlanStaysUnderTheCapsWhateverTheWeather) {
    ClerkData& clerk = Data::clerkData[0];
    clerk.will_ = {598};
    clerk.initLevelUpParameter_ = {1, 3, 2};
    clerk.InitPreLevelUpParameter(true, true);
    // Of the 1, 3 and 2 asked for, the 3 is cut to 2 and the others stay.
    EXPECT_THAT(clerk.preLvUpAddParam_, ElementsAre(1, 2, 2, 0));
    EXPECT_EQ(clerk.GetWill(), 698);
    Reload(Data::clerkData);
    EXPECT_EQ(clerk.GetWill(), 698);
}

TEST_F(Records, ASampleIsEarnedThresholdByThreshold) {
    ItemData& sample = FirstSample();
    ProductData& product = Data::productData[sample.product_];
    product.rewardSoldRequire_ = {10, 30, -1};
    sample.Init();
    EXPECT_THAT(sample.inUseCustomerId_, ElementsAre(-1, -1));
    // What is left picks the threshold: with 2 left it is 10, with 1 left it is 30, and with 0
    // left even 999 sales earn nothing.
    for (const auto& [left, sold, ready] :
         {std::tuple(2, 9, false), {2, 10, true}, {1, 29, false}, {1, 30, true}, {0, 999, false}}) {
        // Cleared for each row, or a true from the row before could pass for this one's.
        sample.SetRewardReady(false);
        sample.rewardLeft_ = left;
        product.overall_sell_count_ = sold;
        sample.Ch_ItemReward();
        EXPECT_EQ(sample.isRewardReady(), ready) << left << " " << sold;
    }
    // There are two places, so 9 finds none and isn't queued; once 4 leaves, 7 alone remains.
    for (const int customer : {4, 7, 9})
        sample.RegistCustomerId(customer);
    sample.UnRegistCustomerId(4);
    EXPECT_THAT(sample.GetRegisteredCustomerIds(), ElementsAre(7));
}

TEST_F(Records, ASampleGainsAtItsProductsTopLevel) {
    ItemData& sample = FirstSample();
    sample.maxLvAdd_ = 5;
    sample.appearRateAdd_ = 10;
    EXPECT_EQ(sample.GetCustomerBonusParamText(sample.GetCustomerBonusType()), u"+10%");
    // At the top level maxLvAdd_ comes on top: 10 + 5 = 15.
    Data::productData[sample.product_].lv_ = ProductData::MAX_LV;
    EXPECT_EQ(sample.GetCustomerBonusInfo().value_, 15);
}

/// By which their cards show it.
TEST_F(Records, ASampleNamesTheGradeToWhichItRaisesACustomer) {
    ItemData& sample = FirstSample();
    sample.explain_ = u"<0>";
    sample.speedLv_ = 2;
    for (const auto& [previous, grade] : {std::pair(0, Text(u"C")), {2, u"A"}, {4, u"S"}})
        EXPECT_EQ(sample.GetItemExplainForCustomer(ItemData::SPEEDLV, previous), grade);
}

TEST_F(Records, AnAreaKeepsTheLongerOfLikeEffectsAndTheNewerOfOthers) {
    AreaData& area = Data::areaData[3];
    area.DecreaseAppearRate(500);
    // The increase replaces the decrease although that had 500 to run. The 1 after it doesn't
    // shorten the 2, so the effect outlives one Update and ends with the second.
    area.IncreaseAppearRate(2);
    area.IncreaseAppearRate(1);
    area.Update();
    EXPECT_EQ(area.script_effect_type_, AreaData::EFFECT_INCREASE);
    area.Update();
    EXPECT_EQ(area.script_effect_type_, AreaData::EFFECT_NONE);
}

TEST_F(Records, ARenewablePartnerComesBackAfterItsTime) {
    AllianceData& partner = Data::allianceData[0];
    partner.SetCompleted(true);
    for (const int hours : {0, 1}) {
        partner.revivalTime_ = hours;
        partner.currentValue_ = partner.gaugeMax_;
        partner.StartRevivalTimer();
        int steps = 0;
        for (; !partner.CanChallenge(); steps++)
            partner.Update();
        // The gauge started full, so a value of 1 after this extra Update shows that it was
        // emptied on the way.
        partner.Update();
        EXPECT_EQ(steps, hours * Define::HOUR_FRAMES);
        EXPECT_EQ(partner.currentValue_, 1);
    }
    partner.revivalTime_ = -1;
    EXPECT_FALSE(partner.CanChallenge());
}

}  // namespace
}  // namespace game

/*
 * Moves what a finished game leaves behind between the running game, a CarryOver and the byte
 * blocks of the system record. Collect fills the lists from the player and the tables, Write
 * encodes them into the blocks, and Read decodes them again. Writing and reading both go through
 * ForCarriedBlocks, so the two sides agree on which lists a block has and in what order. Collect
 * and Read start from a blank record sized by the present tables, because entries are set by id.
 */
#include "game/turn/CarryOver.h"

#include "base/port/Log.h"
#include "game/data/Data.h"
#include "game/player/Gains.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/Shorthand.h"

namespace game {
namespace {

// The share of one model in the flat list of templates: the values of model 2 begin at 2 *
// kTemplateValues.
constexpr int kTemplateValues = ChipModel::TEMPLATE_NUM * ChipModel::TEMPLATE_SLOTS;
constexpr int kTemplateRackValues = ChipModel::TEMPLATE_NUM * ChipModel::TEMPLATE_ROWS;

/// A block is its lists one after the other, without any count: visit(block, name, rows, lists…).
template <class Record, class Visit>
void ForCarriedBlocks(Record& c, Visit visit) {
    using System = S::System;
    // Record is const when writing and not const when reading, so one list of blocks serves both.
    const int clerks = Data::clerkData.Size(), customers = Data::customerData.Size(),
              models = Data::chipModel.Size();
    // All found marks come first, then all levels. The order and types of the lists are the stored
    // format: a change here makes blocks already written read wrongly.
    visit(System::binProduct(), u"ProductData", Data::productData.Size(), c.productFound, c.productLv);
    visit(System::binDiscoverSprack(), u"SpRackData", Data::spRackData.Size(), c.rackFound);
    visit(System::binDiscoverLayout(), u"LayoutData", Data::layoutData.Size(), c.layoutFound);
    visit(System::binClerk(), u"ClerkData", clerks, c.clerkExp, c.clerkInContract, c.clerkFound,
          c.clerkPlan[0], c.clerkPlan[1], c.clerkPlan[2]);
    // A single amount is kept as a list of one row, so that it needs no code of its own.
    visit(System::binMoneyProcession(), u"Money", 1, c.money);
    visit(System::binIdeaProcession(), u"Idea", 1, c.ideas);
    visit(System::binPointProcession(), u"Point", 1, c.points);
    visit(System::binAlliianceValue(), u"AllianceData", Data::allianceData.Size(), c.allianceGauge);
    visit(System::binCustomerSave(), u"CustomerData", customers, c.regular);
    visit(System::binItemSave(), u"ItemData", Data::itemData.Size(), c.itemFound, c.itemCount);
    visit(System::binRegularRewardSave(), u"RegularRewardData", Data::regularRewardData.Size(),
          c.rewardTaken);
    visit(System::binCustomerDream(), u"Customer Dream", customers, c.dreamProduct[0], c.dreamProduct[1],
          c.dreamProduct[2], c.dreamProduct[3]);
    visit(System::binCustomerNickname(), u"Customer Nickname", customers, c.customerNickname);
    visit(System::binFacilityLv(), u"ChipModel data", models, c.modelLv);
    visit(System::binClerkNickname(), u"Clerk Nickname", clerks, c.clerkNickname);
    // Here a row is a single value, not a model, because the templates of all models form one flat
    // list.
    visit(System::binShelfTemplate(), u"Shelf Template", models * kTemplateValues, c.templates);
    visit(System::binShelfTemplateSprackNum(), u"Shelf Template SpRack", models * kTemplateRackValues,
          c.templateRacks);
}

// Gives every list its full length, filled with false, 0 or empty text. The code that fills the
// lists sets entries by id and never appends.
CarryOver BlankCarryOver() {
    CarryOver c;
    ForCarriedBlocks(c, [](Bytes&, const Text&, int rows, auto&... lists) { (lists.resize(rows), ...); });
    return c;
}

/// The block may have been written for a table of another length.
template <class... Values>
void ReadCarriedBlock(const Bytes& block, const Text& name, int rows, std::vector<Values>&... lists) {
    // As no count is stored, it is worked out from the size of the block. If a row takes 1 byte in
    // one list and 4 in another, 200 bytes hold 200 / 5 = 40 rows. An empty block holds none, and
    // the lists keep their defaults.
    constexpr int kRowBytes = (Codec<Values>::kLeast + ...);
    const int stored = static_cast<int>(block.size()) / kRowBytes;
    Trace(name, u" : unitLength = ", kRowBytes, u" * ", stored, u", Length = ", rows, u", ", stored == rows);
    InputStream stream{ByteView(block)};
    const auto read = [&]<class T>(std::vector<T>& list) {
        // Rows beyond the present table are still read, because the next list starts after them.
        // With 40 stored and 30 wanted, the last 10 are read and dropped. With fewer stored than
        // wanted, the remaining entries keep their defaults.
        for (int row = 0; row < stored; row++) {
            const T value = Codec<T>::Read(stream);
            if (row < rows) list[row] = value;
        }
    };
    (read(lists), ...);
}

// Chosen over the template for a single list of texts. Texts differ in length, so the number of
// rows can't be told from the size; reading goes on until the table or the block ends.
void ReadCarriedBlock(const Bytes& block, const Text& name, int rows, std::vector<Text>& texts) {
    InputStream stream{ByteView(block)};
    try {
        for (int row = 0; row < rows && stream.Available() > 0; row++)
            texts[row] = StreamUtil::ReadString(stream);
    } catch (const Exception& error) {
        // The texts read before the error stay, and the others remain empty.
        Log::Error(name, error);
    }
}

void CollectPeople(CarryOver& c) {
    for (const ClerkData& clerk : Data::clerkData) {
        c.clerkExp[clerk.id_] = clerk.cl_totalExp_;
        c.clerkInContract[clerk.id_] = clerk.IsInContract();
        c.clerkNickname[clerk.id_] = clerk.nickName_;
        // clerkPlan has three lists, so PARAM_NUM must not be greater than 3.
        for (int param = 0; param < ClerkData::PARAM_NUM; param++)
            c.clerkPlan[param][clerk.id_] = clerk.preLvUpAddParam_[param];
    }
    for (const CustomerData& customer : Data::customerData) {
        c.regular[customer.id_] = customer.IsRegular();
        c.customerNickname[customer.id_] = customer.nickName_;
        for (std::size_t dream = 0; dream < c.dreamProduct.size(); dream++)
            c.dreamProduct[dream][customer.id_] = customer.dreamProductIdBought_[dream];
    }
}

void CollectGoods(CarryOver& c) {
    // Needs productFound, which Collect has copied before. A product that wasn't found is carried
    // with level 0, whatever its row says.
    for (const ProductData& product : Data::productData)
        c.productLv[product.id_] = c.productFound[product.id_] ? product.lv_ : 0;
    for (const ItemData& item : Data::itemData) {
        const bool isSample = item.itemType_ == ItemData::ITEMTYPE::FOR_CUSTOMER;
        // Items of other types aren't carried: they stay not found, with a count of 0.
        if (!isSample && item.itemType_ != ItemData::ITEMTYPE::FOR_PRODUCT) continue;
        c.itemFound[item.id_] = Player().item_find[item.id_];
        // For a sample the number earned is the maximum less what is left: with 5 at most and 2
        // left, 3 are carried.
        c.itemCount[item.id_] =
            isSample ? item.maxProcession_ - item.rewardLeft_ : Player().item_procession[item.id_];
    }
}

void CollectModels(CarryOver& c) {
    // The copy returns the place after its last value, where the next row goes on. Each row must
    // therefore have its full length, or those after it would move forward.
    const auto flatten = [](const std::vector<std::vector<int>>& rows, auto target) {
        for (const std::vector<int>& row : rows)
            target = std::ranges::copy(row, target).out;
    };
    for (const ChipModel& model : Data::chipModel) {
        c.modelLv[model.id_] = model.lv_;
        flatten(model.template_, c.templates.begin() + model.id_ * kTemplateValues);
        flatten(model.template_spRackNum_, c.templateRacks.begin() + model.id_ * kTemplateRackValues);
    }
}

}  // namespace

CarryOver CarryOver::Collect() {
    CarryOver c = BlankCarryOver();
    const PlayerData& player = Player();
    // The found marks have to be in place before CollectGoods looks at them.
    c.productFound = player.product_find;
    c.rackFound = player.spRack_find;
    c.layoutFound = player.layout_find_;
    c.clerkFound = player.clerk_find;
    c.money = {Gains::Money().total};
    c.ideas = {Gains::Idea().total};
    c.points = {Gains::KPoint().total};
    for (const AllianceData& alliance : Data::allianceData)
        c.allianceGauge[alliance.id_] = alliance.currentValue_;
    for (const RegularRewardData& reward : Data::regularRewardData)
        c.rewardTaken[reward.id_] = reward.isCompleted_;
    CollectPeople(c);
    CollectGoods(c);
    CollectModels(c);
    return c;
}

CarryOver CarryOver::Read() {
    CarryOver c = BlankCarryOver();
    // Set before decoding, which replaces only the rows that are stored. A default of 0 wouldn't
    // do, since 0 is itself an id.
    for (std::vector<int>& products : c.dreamProduct)
        std::ranges::fill(products, -1);
    std::ranges::fill(c.templates, -1);
    ForCarriedBlocks(c, [](const Bytes& block, const Text& name, int rows, auto&... lists) {
        ReadCarriedBlock(block, name, rows, lists...);
    });
    return c;
}

void CarryOver::Write() const {
    // No block changes before all are made.
    std::vector<std::pair<Bytes*, Bytes>> made;
    ForCarriedBlocks(*this, [&](Bytes& block, const Text&, int, const auto&... lists) {
        ByteArrayOutputStream stream;
        // Nothing marks the end of a list, so all lists of a block must have the same length for
        // ReadCarriedBlock to find where each begins.
        const auto write = [&]<class T>(const std::vector<T>& list) {
            for (const auto& value : list)
                Codec<T>::Write(stream, value);
        };
        (write(lists), ...);
        made.emplace_back(&block, std::move(stream).ToByteArray());
    });
    // If encoding throws in the loop above, this point isn't reached and the record stays as it
    // was.
    for (auto& [block, bytes] : made)
        *block = std::move(bytes);
}

}  // namespace game

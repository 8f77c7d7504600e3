/*
 * Shows the recent payments in the current store as a scrolling list, newest first, and opens the
 * card of the customer whose entry is chosen. Init goes through the player's log once and turns
 * each entry of this store into a Row with its texts and flags worked out, and the layout draws
 * straight from those rows. The row index ties the parts together: both the selection and the
 * figure hook use it to get back to customerId_. Places that no entry fills keep the defaults of
 * Row.
 */
#include "game/screens/customer/SubFormCustomerLog.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/customer/SubFormCustomerCard.h"
#include "game/screens/dream/Figure.h"
#include "resid/thumbnail.h"

namespace game::layout::customer_log {

using S = SubFormCustomerLog;
using R = S::Row;
constexpr Color kGrey{128, 128, 128}, kRowLine{223, 237, 238};
// Six rows of 32 pixels take 192 of the 196 that the panel has in height, so a change to either
// needs the other checked.
constexpr ListStyle kEntries{.rows = 6,
                             .cellW = 214,
                             .cellH = 32,
                             .items = Rows<&S::rows_>,
                             .frame = kRowLine,
                             .cell = kWhite,
                             .cellLine = kRowLine};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 238, 232}, Win::WINDOW_NINE_SLICE_01, u"お客さん履歴 最近30件").Title(12, 0, 12),
    Panel(5, {3, CT, 0, 21, 220, 196}, Win::NINE_SLICE_00),
      List(4, {5, CM}, kEntries),
        Hook(15, {4, LT, 4, 11, 23, 21}, Call<&S::OnDrawCustomer>).Clip(),
        TextBox(6, {4, RM, -3, 10, 76, 10}, u"<0>使った", {8, kGrey, RM}).Args(Var<&R::income_>),
        TextBox(10, {4, LT, 53, 21, 81, 10}, u"<0>", {8, kGrey, LM}).Args(Var<&R::customerName_>),
        Image(19, {4, LT, 32, 2, 180, 18}, Win::INFO_BAR_SPSHELF).Flip(2).Mode(Fade).Alpha(160),
          TextBox(18, {19, LM, 4, 0, 156, 15}, u"<0>", {9, kBlack, LM}).Args(Var<&R::logText_>),
          Sprite(20, {19, RM, -1, 0, 24, 15}, ProductSeb::SMALL).Frame(Var<&R::productImgId_>).If(Var<&R::showProductId_>),
          Sprite(21, {19, RM, 0, 0, 30, 21}, Res::RESTHUMBNAIL_SEB::SMALL).Frame(Var<&R::chipModelImgId_>).If(Var<&R::showChipModel_>),
        Sprite(16, {4, LT, 34, 18, 15, 15}, IconSeb::JOB_ICON).Frame(6).If(Var<&R::showFinishRegularBonus_>),
        Sprite(13, {4, LT, 30, 19}, IconSeb::HEARTS_SMALL).Frame(Var<&R::regularSebFrame_>).If(Var<&R::showRegularLv_>),
    TextBox(12, {3, CM, 0, 107, 210, 12}, u"それぞれの詳細が確認できます", {10}),
};
// clang-format on
constexpr Layout kLayout =
    For<S>({.name = u"SubFormCustomerLog", .elements = kElements, .hidesWhenCovered = true});

}  // namespace game::layout::customer_log

namespace game {
namespace {

/// An entry that names what the tables no longer have is left blank.
SubFormCustomerLog::Row MakeLogRow(const PlayerData::IncomeLogInfo& entry) {
    const CustomerData* customer = Data::customerData.Find(entry.customerId_);
    const ProductData* product = Data::productData.Find(entry.productId_);
    const ChipModel* model = Data::chipModel.Find(entry.chipModelId_);
    const LogData* remark = Data::logData.Find(entry.logId_);
    // A null record counts as lost only if its id isn't -1, which marks an entry without one. So
    // productId_ 12 with no record blanks the whole row, while productId_ -1 passes. The customer
    // has no such exception. The empty braces give a default Row, with dashes for texts and
    // customerId_ -1.
    if (!customer || (!product && entry.productId_ != -1) || (!model && entry.chipModelId_ != -1) ||
        (!remark && entry.logId_ != -1))
        return {};
    // The bonus mark and the hearts take nearly the same spot in the row, so their flags are
    // opposites and just one of them shows.
    const bool rewarded = customer->Check2(CustomerData::FLAG2_FINISH_REGULAR_BONUS);
    // A remark goes before the sentence made from the model's name, and an entry with neither has
    // an empty text. Where an image id is -1, its show flag is false, which keeps the sprite
    // hidden.
    return {.customerId_ = customer->id_,
            .customerName_ = customer->nickName_,
            .income_ = MyFormBase::YEN(entry.income_),
            .logText_ = remark  ? remark->comment_
                        : model ? MyFormBase::LT(u"<0>を使いました。", model->name_)
                                : Text(u""),
            .regularSebFrame_ = customer->GetConditionCompletedNum(),
            .productImgId_ = product ? product->img_ : -1,
            .chipModelImgId_ = model ? model->thumbnail_ : -1,
            .showFinishRegularBonus_ = rewarded,
            .showRegularLv_ = !rewarded,
            .showProductId_ = product != nullptr,
            .showChipModel_ = model != nullptr};
}

}  // namespace

SubFormCustomerLog::SubFormCustomerLog() : SubFormEx(layout::customer_log::kLayout) {}

bool SubFormCustomerLogSub::Init() {
    const PlayerData& player = PlayerData::GetInstance();
    // Log entries carry an area and not a map, so the map has to be turned into its area before
    // they can be compared.
    const int areaId = port::At(player.map_owed_areaId_, S::CurrentMapId());
    auto row = rows_.begin();
    for (auto entry = player.customer_logInfo_.rbegin(); entry != player.customer_logInfo_.rend(); ++entry) {
        // The area is tested before a place is used up, so entries of other stores take none of
        // the thirty, though one that MakeLogRow blanks still does. With 35 entries from here, the
        // 30 newest are kept and the rest are passed over.
        if (entry->areaId_ == areaId && row != rows_.end()) *row++ = MakeLogRow(*entry);
    }
    return SubFormCustomerLog::Init();
}

bool SubFormCustomerLogSub::OnSelectedScrollList(int id) {
    // While something lies on top of this form a selection does nothing, so a second card can't be
    // stacked over the first.
    if (!IsTop()) return false;
    AppData::PlaySe(SoundDefine::ClickAndOpen);
    // Blank and unfilled rows have customerId_ -1: they make the sound but open nothing.
    if (const int customerId = port::At(rows_, id).customerId_; customerId != -1)
        Push(Make<SubFormCustomerCardSub>(customerId));
    return false;
}

void SubFormCustomerLogSub::OnDrawCustomer(const OnDrawData& d) {
    // The figure is placed 25 below the hook's origin, which is past the hook's height of 21, and
    // the hook clips what hangs over.
    DrawCustomerFigure(d.g_, d.x_ + 9, d.y_ + 25, rows_[d.id_].customerId_, Res::RESBODY_SEB::STAND_D_U,
                       frame_);
}

}  // namespace game

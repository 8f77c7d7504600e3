/*
 * Shows what an item does to the products of a building: icons fall onto a picture of the shelves,
 * then a table counts up the gains and ends on the new figures. The constructor gets the changes
 * from ProductUpgrade before anything is drawn, and the later steps only display them.
 * mpoint_index_ names the current step and anim_frame_ its age. Update begins the next step when
 * its time is up, except that ADD_PARAM waits for a key and MAX for the click that closes the
 * screen.
 */
#include "game/screens/reward/SubFormUseItem.h"

#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Util.h"
#include "game/store/map/Building.h"

namespace game::layout::use_item {

using S = SubFormUseItem;
using R = S::Row;
constexpr int kGrid = 78, kTable = 80;
constexpr Pen kHead{9, kHeadline};
// The 4 by 3 grid is only a start; Init sets the columns and rows of the building's own shelves.
constexpr ListStyle kSlots{.columns = 4,
                           .rows = 3,
                           .cellW = 42,
                           .cellH = 40,
                           .items = Rows<&S::slots_>,
                           .input = false,
                           .clip = false};
// Twelve plain stripes that lie behind the products and stay when there are fewer of them. The
// cell size must equal that of kProducts, or the two no longer line up.
constexpr ListStyle kStripes{.rows = 12,
                             .cellW = 227,
                             .cellH = 18,
                             .count = 12,
                             .input = false,
                             .clip = false,
                             .cell = {197, 197, 197},
                             .cellLine = {180, 180, 180}};
constexpr ListStyle kProducts{.rows = 12,
                              .cellW = 227,
                              .cellH = 18,
                              .items = Rows<&S::rows_>,
                              .input = false,
                              .clip = false,
                              .frame = kWhite,
                              .cell = {255, 248, 203},
                              .cellLine = kWhite,
                              .barGap = 14};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 1, 240, 236}, Kit::WINDOW_BASE03),
    Panel(6, {3, CM, 0, 36, 226, 154}, Win::NINE_SLICE_00),
      Panel(107, {6, CT, 0, -74, 228, 72}, Win::NINE_SLICE_03),
      Group(23, {6, CM, 0, -1, 220, 149}).Clip(),
        Image(104, {23, CM, 0, 0, 240, 146}, Ev::FACILITY_EV),
          List(kGrid, {104, CB, 0, -11}, kSlots),
            Box(109, {kGrid, LT, 0, 0, 42, 40}, {144, 144, 144}).Lines({197, 197, 197}, {137, 137, 137}).Alpha(213),
            Sprite(79, {kGrid, CM, 0, 0, 38, 24}, ProductSeb::PRODUCTIMG).Pic(Var<&R::productImg_>, 0).Frame(Var<&R::productSebFrame_>).If(Var<&R::IsFilled>),
        Sprite(43, {23, CM, 30, 11, 100, 50}, FxSeb::USE_ITEM_SUCCESS).Every(2, 1),
      TextBox(105, {6, CT, -2, -59, 202, 37}, u"<0>", {12, kWhite}).Args(Var<&S::used_>),
      Hook(106, {6, CM, 0, 0, 1, 1}, Call<&S::OnDrawItem>),
    Box(108, {3, LT, 6, 15, 226, 215}, {187, 187, 187}).Hidden(),
      List(132, {108}, kStripes),
    Group(87, {3, CT, 0, 29, 230, 172}).Hidden(),
      TextBox(83, {87, LT, 94, -26, 32, 12}, u"魅力", kHead),
      TextBox(86, {87, LT, 135, -26, 32, 12}, u"品質", kHead),
      TextBox(90, {87, LT, 187, -26, 32, 12}, u"売値", kHead),
      TextBox(94, {87, LT, 64, -26, 32, 12}, u"<0>", kHead).Args(Var<&S::topLvText_>),
      List(kTable, {87, LT, 1, -14}, kProducts),
        Sprite(81, {kTable, LM, -1, 0, 24, 15}, ProductSeb::SMALL).Frame(Var<&R::productImg_>),
        Image(281, {kTable, LM, -1, 0, 24, 15}, Product::SMALL_UP).If(Var<&R::IsMaxLv>),
        TextBox(82, {kTable, LM, 21, 0, 52, 20}, u"<0>", {10, kBlack, LM}).Args(Var<&R::productName_>),
        TextBox(95, {kTable, LM, 74, 0, 14, 12}, u"<0>", {10}).Args(Var<&R::lvText_>),
        TextBox(97, {kTable, LM, 90, 0, 37, 12}, u"<0>", {10}).Args(Var<&R::charmText_>),
        TextBox(99, {kTable, LM, 130, 0, 41, 12}, u"<0>", {10}).Args(Var<&R::qualityText_>),
        TextBox(101, {kTable, LM, 171, 0, 50, 12}, u"<0>円", {10, kBlack, RM}).Args(Var<&R::incomeText_>),
};
// clang-format on
constexpr KeyFrame kKeys[] = {Hide(6, 1), Hold(108, 1), Hold(87, 1)};
// The timeline has just two frames, used as pages: 0 has the shelves, and 1 hides them and brings
// out the table. Time within a page is counted by anim_frame_ instead.
constexpr MyFrameEvent kEvents[] = {{0, S::Anim}, {1, S::Result}};
constexpr Layout kLayout = For<S>({.name = u"SubFormUseItem",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 2,
                                   .rootKey = Key::_0});

}  // namespace game::layout::use_item

namespace game {
namespace {

struct UseItemStep {
    int updates, sound;  // the sound as it begins
};
// Indexed by ANIM, so the entries must keep its order. MAX needs one as well, because Begin and
// Update look it up like the others.
constexpr UseItemStep kUseItemSteps[] = {{30, 22}, {20, 8}, {50, -1}, {10, 36}, {0, -1}};

}  // namespace

SubFormUseItem::SubFormUseItem() : SubFormEx(layout::use_item::kLayout) {}

SubFormUseItemSub::SubFormUseItemSub(const Building& building, const ItemData& item, int useNum,
                                     std::int64_t money)
    : item_(item),
      useNum_(useNum),
      columns_(std::max(building.GetSellProductColumn(), 1)),
      shelfRows_(std::max(building.GetSellProductRow(), 1)) {
    isSelectSoftKey_ = false;  // it does what a tap does
    const ProductUpgrade upgrade(building, item);
    productInfo_l_ = upgrade.Apply(useNum);
    // A money upgrade names the sum that was spent, any other the number of items used.
    const Text spent = upgrade.IsMoney() ? YEN(money) : LT(u"<0>個", YEN(u"", useNum));
    used_ = LT(u"<0>を<1>使った", Concat(item.name_, u"\t", spent));
    topLvText_ = Zh_CN() ? Text(u"等级") : Text(u"Lv");  // Not translated: it is Chinese
    // An id without a product still adds an empty row, so that the products after it keep their
    // places on the shelves.
    for (const int productId : building.sellProductId) {
        const ProductData* product = Data::productData.Find(productId);
        slots_.push_back(product ? Row{product->img_, product->GetSebFrame()} : Row{});
    }
    // Init sizes the table by rows_, so they must exist before it runs.
    UpdateProductInfoList();
}

bool SubFormUseItemSub::Init() {
    SubFormUseItem::Init();
    InitScrollList(layout::use_item::kGrid, columns_, shelfRows_);
    // The table keeps one row even if no product is listed.
    InitScrollList(layout::use_item::kTable, 1, std::max(static_cast<int>(rows_.size()), 1));
    GotoTimeLineFrame(Anim);
    Begin(ADD_ITEM);
    return true;
}

void SubFormUseItemSub::Begin(ANIM step) {
    mpoint_index_ = step;
    anim_frame_ = 0;
    AppData::PlaySe(kUseItemSteps[step].sound);
    // Turns from the shelves to the table as the gains begin to count.
    if (step == ADD_PARAM) GotoTimeLineFrame(Result);
    // Comes after mpoint_index_ is set, because Figure looks at it: the rows change from gains
    // such as +6 to the new values.
    if (step == RESULT) UpdateProductInfoList();
}

bool SubFormUseItemSub::Update() {
    const int length = kUseItemSteps[mpoint_index_].updates;
    const bool endsByItself = mpoint_index_ != ADD_PARAM && mpoint_index_ != MAX;
    // A timed step hands over to its successor in the enum. During ADD_PARAM the table is rebuilt
    // in each update instead, up to and including the frame where the full gain is reached.
    if (endsByItself && anim_frame_ >= length)
        Begin(static_cast<ANIM>(mpoint_index_ + 1));
    else if (mpoint_index_ == ADD_PARAM && anim_frame_ <= length)
        UpdateProductInfoList();
    // Stops one past the length. With a length of 20 it rests at 21, so the table is no longer
    // rebuilt while the screen waits.
    if (anim_frame_ <= length) ++anim_frame_;
    if (canvas_().CheckKeyPulse(Canvas::KEY_SELECT) || canvas_().CheckKeyPulse(Canvas::KEY_0)) Hurry();
    return SubFormUseItem::Update();
}

/// The gains stand until the player has seen them.
void SubFormUseItemSub::Hurry() {
    const int length = kUseItemSteps[mpoint_index_].updates;
    // The first key press completes the count if it is still running; only a press after that
    // moves on to the results.
    if (mpoint_index_ == ADD_PARAM && anim_frame_ >= length) return Begin(RESULT);
    // A timed step then ends at the next update. The maximum keeps a counter that is already past
    // the length from going back and starting the rebuilding again.
    anim_frame_ = std::max(anim_frame_, length);
}

bool SubFormUseItemSub::OnClick(Key::ID keyId) {
    // Before MAX a click does nothing here; hurrying is left to Update, which reads the keys from
    // the canvas.
    if (IsTapOrSelect(keyId) && mpoint_index_ == MAX) {
        AppData::PlaySe(SoundDefine::CloseSubForm);
        Pop(false);
    }
    return false;
}

// While the gains count, this gives the part of the difference reached so far: from 40 to 52 it
// shows +6 halfway and +12 at the end. In any other step it gives just 52.
Text SubFormUseItemSub::Figure(int from, int to) const {
    if (mpoint_index_ != ADD_PARAM) return ToText(to);
    return Concat(u"+",
                  Util::RateConvert(anim_frame_, 0, kUseItemSteps[ADD_PARAM].updates, 0, to - from, true));
}

void SubFormUseItemSub::UpdateProductInfoList() {
    rows_.clear();
    for (const ProductUpgrade::Change& change : productInfo_l_) {
        const ProductData& product = *change.product;
        // Takes the by-level getter as a member pointer, so that charm, quality and income share
        // one rule: a product that the item doesn't affect shows dashes. The level column bypasses
        // it and is always a figure.
        const auto column = [&](int (ProductData::*byLv)(int) const) {
            return change.isAffected ? Figure((product.*byLv)(change.fromLv), (product.*byLv)(change.toLv))
                                     : Text(u"--");
        };
        // The values are given by position, so they must follow the order of the members of Row.
        rows_.push_back({product.img_, product.GetSebFrame(), product.name_,
                         Figure(change.fromLv, change.toLv), column(&ProductData::GetCharmByLv),
                         column(&ProductData::GetQualityByLv), column(&ProductData::GetIncomeByLv)});
    }
}

void SubFormUseItemSub::OnDrawItem(const OnDrawData& data) {
    constexpr int kHeight = 100, kFastestFall = 5, kIconWidth = 14;
    // The hook is called by the layout, whatever the step, but icons fall only in the first act.
    if (mpoint_index_ != ADD_ITEM) return;
    for (int i = 0; i < useNum_; ++i) {
        // Each icon falls faster than the one before, from the whole step for the first towards 5
        // updates. If the step lasts 30 and five items are used, the last one takes 30 - 25 * 4 /
        // 5 = 10 updates. With useNum_ at 0 the loop never gets here, so the range isn't empty.
        const int fall =
            Util::RateConvert(i, 0, useNum_, kUseItemSteps[ADD_ITEM].updates, kFastestFall, true);
        // All icons start together, 100 above the hook's point, and end on it.
        const int y = Util::RateConvert(anim_frame_, 0, fall, data.y_ - kHeight, data.y_, true);
        // Half the width is taken off to centre the icon on the hook's point.
        SebImage::Draw(*Res::GetPackage(Res::Package::icon), data.g_, data.x_ - kIconWidth / 2, y, item_.seb_,
                       item_.iconFrame_);
    }
}

}  // namespace game

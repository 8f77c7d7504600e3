/*
 * Lists shelves on three pages of figures and lets the player pick one, either to edit its
 * products or to enter it in a contest. Init settles the shelves, the mode and the first page;
 * UpdateShelfData then turns the shelves into rows_, which the layout reads through its bindings.
 * Row i stands for shelf i, and the draw hooks rely on that when they use one id for both vectors.
 * A change of page, or the return from the product screen, rebuilds the rows. contest_ switches
 * between the two modes: null means editing.
 */
#include "game/screens/layout/SubFormShelfList.h"

#include "base/resources/Seb.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/layout/ProductStrip.h"
#include "game/shell/Screens.h"
#include "game/state/Helpers.h"
#include "game/store/map/MapManager.h"
#include "resid/moji.h"

namespace game::layout::shelf_list {

using S = SubFormShelfList;
using R = S::Row;
constexpr Seb kGrade = Res::RESMOJI_SEB::RANK_SMALL;
// Blue is for the boxes of the purchase page, pink for the charm box. The quality box carries its
// own, nearly equal numbers, so a change of kPink does not reach it.
constexpr Color kFrame{214, 214, 214}, kSky{73, 162, 238}, kSkyLine{35, 117, 175}, kPink{242, 118, 183},
    kPinkLine{223, 49, 152};
constexpr Pen kCaption{8, kWhite}, kValue{10};
// Binds the list to rows_, so rebuilding that vector is what changes the list. The cell height of
// 41 is used to the last pixel: the product strip starts at 17 and is 24 high.
constexpr ListStyle kShelves{.rows = 4,
                             .cellW = 216,
                             .cellH = 41,
                             .items = Rows<&S::rows_>,
                             .wrapAll = true,
                             .drawEffect = false,
                             .frame = kFrame,
                             .cell = kWhite,
                             .selected = {224, 255, 164},
                             .cellLine = kFrame,
                             .bar = kGreenBar};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 224}, Kit::WINDOW_BASE03, u"<0>").Args(Var<&S::titleName_>).Title(12, 0, 13).Fill(kTeal).Paged(),
    Arrows(3, 80, 11),
    Panel(88, {3, CT, 0, 188, 229, 32}, Win::NINE_SLICE_00),
      TextBox(90, {88, CM, 0, -1, 199, 25}, u"<0>", {10}).Args(Var<&S::explain_>).Space(2),
    Group(92, {3, LT, 206, 200, 39, 22}).Clip(),
      Sprite(91, {92, LT, 5, 1}, ComSeb::CHARA_SECRETARY2).Frame(6),
    List(S::kList, {3, CT, -5, 23}, kShelves),
      Sprite(96, {5, LT, 2, 2, 14, 14}, IconSeb::SHELF_ICON_00).Frame(Var<&R::tempIconSebFrame_>),
      TextBox(49, {5, LT, 17, 3, 78, 13}, u"<0>", {10, kBlack, LT}).Args(Var<&R::shelfName_>).W(Var<&R::GetNameWidth>),
      Hook(82, {5, LT, 1, 17, 215, 24}, Call<&S::OnDrawSellingProduct>).Clip(),
      Group(98, {5, RT, -1, 2, 106, 14}).Hidden(),
        Box(102, {98, LT, 0, 0, 53, 14}, kWhite).Lines(kSkyLine),
          Box(103, {102, LM, 1, 0, 21, 12}, kSky),
            TextBox(106, {103, CM, -1, 0, 22, 12}, u"入荷", kCaption),
          TextBox(107, {102, RM, -1, 0, 30, 12}, u"<0>", kValue).Args(Var<&R::purchase_>),
        Box(117, {98, RT, -1, 0, 53, 14}, kWhite).Lines(kSkyLine),
          Box(119, {117, LM, 1, 0, 21, 12}, kSky),
            TextBox(121, {119, CM, -1, 0, 22, 12}, u"在庫", kCaption),
          TextBox(123, {117, RM, -1, 0, 30, 12}, u"<0>", kValue).Args(Var<&R::stock_>),
      Group(125, {5, RT, -1, 2, 106, 14}).Hidden(),
        Box(127, {125, LT, 0, 0, 53, 14}, kWhite).Lines(kPinkLine),
          Box(129, {127, LM, 1, 0, 21, 12}, kPink),
            TextBox(131, {129, CM, -1, 0, 22, 12}, u"魅力", kCaption),
          TextBox(133, {127, LM, 22, 0, 20, 12}, u"<0>", kValue).Args(Var<&R::charm_>),
          Sprite(104, {127, LM, 41, 0, 12, 12}, kGrade).Frame(Var<&R::charmFrame_>),
        Box(135, {125, RT, -1, 0, 53, 14}, kWhite).Lines({224, 50, 153}),
          Box(137, {135, LM, 1, 0, 21, 12}, {243, 118, 183}),
            TextBox(139, {137, CM, -1, 0, 22, 12}, u"品質", kCaption),
          TextBox(141, {135, LM, 22, 0, 20, 12}, u"<0>", kValue).Args(Var<&R::quality_>),
          Sprite(143, {135, LM, 41, 0, 12, 12}, kGrade).Frame(Var<&R::qualityFrame_>),
      Hook(97, {5, RT, -1, 2, S::ITEM_LIST_WIDTH, 14}, Call<&S::OnDrawItem>).Clip().Hidden(),
        TextBox(101, {97, RM, -2, 0, 90, 12}, u"使えるｱｲﾃﾑはありません", {9, {144, 136, 136}, RM}).If(!Var<&R::HasItems>),
      Image(85, {5, LT, 89, 2, 40, 23}, Com::OUT_PROCESS).Scale(50).If(Var<&R::showOutOfStockShelf_>),
};
// clang-format on
constexpr KeyFrame kKeys[] = {Hold(98, S::Purchase), Hold(125, S::Param), Hold(97, S::Item)};
// Frame numbers equal the page values, which lets UpdateShelfData pass pageNum_ straight to
// GotoTimeLineFrame. A new page needs an entry here, in kKeys and in PAGE_TEXT.
constexpr MyFrameEvent kEvents[] = {{0, S::Purchase}, {1, S::Param}, {2, S::Item}};
constexpr Layout kLayout = For<S>({.name = u"SubFormShelfList",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = S::MAX_ID,
                                   .pageLeft = Key::_8,
                                   .pageRight = Key::_9,
                                   .hidesWhenCovered = true});

// Indexed by pageNum_, so the order must stay that of Purchase, Param, Item.
constexpr Source PAGE_TEXT[] = {u"入荷数", u"パラメータ", u"使えるアイテム"};

}  // namespace game::layout::shelf_list

namespace game {

SubFormShelfList::SubFormShelfList() : SubFormEx(layout::shelf_list::kLayout) {
    maxPage_ = MAX_ID;
}

// The arguments act separately: a list replaces the lookup in Init, an index of 0 or more turns on
// the contest. The vector is moved in, but its Building pointers are borrowed and must stay valid
// while the screen is open.
SubFormShelfListSub::SubFormShelfListSub(std::optional<std::vector<Building*>> shelfList,
                                         int competitionFormCurrentIndex)
    : shelf_l_(std::move(shelfList)), currentIndex_(competitionFormCurrentIndex) {}

bool SubFormShelfListSub::Init() {
    SubFormShelfList::Init();
    // A list that was given but is empty is kept, and leads to the text for no shelves; the lookup
    // is for a missing list.
    if (!shelf_l_) shelf_l_ = MapManager::GetInstance().GetShelfListSorted(S::CurrentMapId);
    if (currentIndex_ >= 0) contest_ = &Data::compeData[PlayerData::GetInstance().competition_current_id_];
    // Must be set before UpdateShelfData, which takes the title, the frame and the out-of-stock
    // mark from it. A contest opens on the page with charm and quality.
    pageNum_ = contest_ ? Param : Purchase;
    // The empty list is tested first, so it wins over the contest's theme as well.
    explain_ = shelf_l_->empty() ? Text(u"棚がありません")
               : contest_        ? LT(u"お題[<0>]です。どの棚で出場しますか", contest_->name_)
                                 : Text(u"編集する棚を選んでください");
    UpdateShelfData();
    // An index of -1 becomes row 0. With no rows, or an index past the end, the selection is left
    // alone.
    if (const int row = std::max(currentIndex_, 0); row < std::ssize(rows_)) GetList(kList).SetSelectId(row);
    return true;
}

void SubFormShelfListSub::UpdateShelfData() {
    // Keeps the order of *shelf_l_ and skips no shelf; leaving one out would shift the ids that
    // the hooks and the selection use.
    rows_.clear();
    for (const Building* shelf : *shelf_l_) {
        // A negative temperature frame, such as -1, is raised to 0 to remain a valid frame number.
        // The out-of-stock mark is left off the item page, and a shelf with no product set does
        // not count as out of stock. Where the mark shows, GetNameWidth shortens the name from 78
        // to 72.
        rows_.push_back({.shelfName_ = shelf->GetBuildingName(),
                         .purchase_ = shelf->GetMonthlyPurchaseText(false),
                         .stock_ = Comma(shelf->monthly_restockLeft_),
                         .charm_ = Comma(shelf->GetCharm()),
                         .quality_ = Comma(shelf->GetQuality()),
                         .charmFrame_ = shelf->GetCharmGrade().sebFrame_,
                         .qualityFrame_ = shelf->GetQualityGrade().sebFrame_,
                         .tempIconSebFrame_ = std::max(shelf->Model()->GetShelfTempSebFrame(), 0),
                         .showOutOfStockShelf_ =
                             pageNum_ != Item && !shelf->isNoProductSetShelf() && shelf->isOutOfStockShelf(),
                         .items = GetUsableItems(*shelf)});
    }
    titleName_ = Text(std::u16string_view(layout::shelf_list::PAGE_TEXT[pageNum_]));
    GotoTimeLineFrame(pageNum_);
}

// Collects the items that have been found, are held at least once, are meant for products and fit
// this shelf. The pointers lead into Data::itemData and are not owned; the rows keep them until
// the next rebuild.
std::vector<const ItemData*> SubFormShelfListSub::GetUsableItems(const Building& shelf) {
    const PlayerData& player = PlayerData::GetInstance();
    std::vector<const ItemData*> items;
    for (const ItemData& item : Data::itemData) {
        if (port::At(player.item_find, item.id_) && port::At(player.item_procession, item.id_) > 0 &&
            item.itemType_ == ItemData::ITEMTYPE::FOR_PRODUCT && shelf.CanApplyItem(item))
            items.push_back(&item);
    }
    return items;
}

void SubFormShelfListSub::UpdatePage() {
    AppData::PlaySe(SoundDefine::ChangePage);
    // Rebuilds the rows and not just the title, because the out-of-stock flag, and with it the
    // width of the name, depends on the page.
    UpdateShelfData();
    SubFormShelfList::UpdatePage();
}

// In a contest the choice ends here with a result and true. Otherwise the product screen opens on
// top and false is returned.
bool SubFormShelfListSub::OnSelectedScrollList(int id) {
    Trace(u"ID ", id);
    const Building& shelf = *port::At(*shelf_l_, id);
    if (contest_) {
        AppData::PlaySe(SoundDefine::Decide);
        // Row 3 gives 10003; subtracting the offset gives the row back.
        result_ = SHELF_INDEX_OFFSET + id;
        return true;
    }
    AppData::PlaySe(SoundDefine::ClickAndOpen);
    // The products may have been changed in the pushed screen, so its callback reads the shelves
    // again. It captures this form, which therefore has to exist until then.
    Push(screens::Create(screens::ChipProductSetting{shelf.GetMapChip()}),
         [this](TfFormBase&) { UpdateShelfData(); });
    return false;
}

// --- The strips of a row -----------------------------------------------------------------------------------

void SubFormShelfListSub::OnDrawSellingProduct(const OnDrawData& data) {
    const Building& shelf = *port::At(*shelf_l_, data.id_);
    // The slot number indexes both sellProductId and stock, so both must hold at least
    // GetTotalSellProduct entries.
    for (int slot = 0; slot < shelf.GetTotalSellProduct(); ++slot) {
        const int productId = shelf.sellProductId[slot];
        const float x = ProductStrip::SlotX(data.x_, slot), middle = x + ProductStrip::kPitch / 2;
        ProductStrip::DrawProduct(data.g_, productId, x, data.y_);
        // The contest's mark takes the place of the stock number. Empty slots, with the id -1, are
        // passed on too, while outside a contest they get no number.
        if (contest_) {
            DrawContestMark(data.g_, productId, x, data.y_);
        } else if (productId != -1) {
            AppData::DrawNumImage(data.g_, Res::RESNUM_SEB::NUM_4X7, Res::RESNUM_IMG::NUM_4X7_B,
                                  Comma(shelf.stock[slot]), middle, data.y_ + 16, Graphics::ANCHOR_CENTER);
        }
    }
}

/// A tick for what the contest asks for, nothing for what is of its type, else a cross.
void SubFormShelfListSub::DrawContestMark(Graphics& g, int productId, float x, float y) const {
    // Needs contest_ to be set. The sub-type is compared first, so a full match gets its tick
    // before the wider type is looked at; an id without a product ends at the cross.
    const ProductData* product = Data::productData.Find(productId);
    if (product && product->subType_ == contest_->subType_) {
        g.DrawImage(Res::GetImage(Res::RESICON_IMG::TICK_SMALL), x + 6, y + 13);
    } else if (!product || product->type_ != contest_->type_) {
        g.DrawImage(Res::GetImage(Res::RESICON_IMG::CROSS_SMALL), x + 8, y + 14);
    }
}

void SubFormShelfListSub::OnDrawItem(const OnDrawData& data) {
    const std::vector<const ItemData*>& items = port::At(rows_, data.id_).items;
    Seb& icons = *Res::GetSeb(Res::RESICON_SEB::ITEM_ICON);
    const int width = 14, right = data.x_ + data.width_;
    // Aligns the icons to the right: three items start 42 pixels before the edge. In the declared
    // width of 140 there is room for ten; twelve would need 168, so x is held at the left edge and
    // the loop stops after ten.
    int x = std::max(data.x_, right - width * static_cast<int>(items.size()));
    for (const ItemData* item : items) {
        if (x >= right) break;
        icons.Draw(data.g_, x, data.y_, item->iconFrame_);
        x += width;
        // x has already moved on by one icon, so it is now the right edge of the icon just drawn,
        // and the count is set against it. The count is read from PlayerData at each draw, not
        // from the row.
        AppData::DrawNumImage(data.g_, Res::RESNUM_SEB::NUM_6X8, Res::RESNUM_IMG::NUM_6X8_Y,
                              Comma(PlayerData::GetInstance().item_procession[item->id_]), x,
                              data.y_ + width - 8, Graphics::ANCHOR_RIGHT);
    }
}

}  // namespace game

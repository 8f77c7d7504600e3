/*
 * Lets the player pick a promotion and the products it advertises, on two timeline frames: first
 * the slots, then a summary to confirm. The choice itself lives in PRManager. UpdateProductList
 * copies it into rows_ and the bound texts at the start, after a change of page and after the
 * product picker, so the form never edits rows_ by hand. GoOn is the single way forward, and the
 * back key is led into it as well.
 */
#include "game/screens/stock/SubFormProductList.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/stock/SubFormHowToPurchase.h"
#include "game/screens/stock/SubFormProductList2.h"
#include "game/state/Helpers.h"
#include "game/store/business/DemandManager.h"
#include "game/store/business/PRManager.h"
#include "game/store/map/MapManager.h"

namespace game::layout::product_list {

using S = SubFormProductList;
using R = S::Row;
constexpr Key::ID kReserve = Key::USER1, kConfirm = Key::USER2;
constexpr int kConfirmButton = 88;
// Bound to the row being drawn. Parts of a filled slot use it and parts of an empty one use its
// negation, so a slot shows one look or the other.
constexpr Flag kIsSet = Var<&R::showOn_>;
constexpr Pen kOn{8, {244, 244, 244}, CT}, kOff{8, {244, 244, 244}};
constexpr Source kHints[] = {u"宣伝した商品のレベルが高まります", u"宣伝が成功すると来客数があがるかも"};
constexpr ListStyle kSlots{.rows = 4,
                           .cellW = 202,
                           .cellH = 33,
                           .items = Rows<&S::rows_>,
                           .oneTouch = true,
                           .effectSize = 1,
                           .padding = {144},
                           .frame = {186, 187, 187},
                           .cell = {226, 226, 226},
                           .selected = {255, 218, 135},
                           .cellLine = {186, 187, 187},
                           .bar = kGreenBar};
// The same rows_ as in the first list, laid side by side for the summary: 4 cells of 50 make 200,
// which fits the panel's width of 225.
constexpr ListStyle kPictures{.id = 1, .columns = 4, .cellW = 50, .cellH = 53, .items = Rows<&S::rows_>};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 236}, Kit::WINDOW_BASE03),
    Panel(79, {3, CT, 0, 28, 240, 37}, Win::NINE_SLICE_25),
      Sprite(82, {79, LT, 20, 3, 36, 32}, IconSeb::PR_ICON_0).Frame(Var<&S::prSebFrame_>),
        Label(96, {82, LT, -17, 2}, u"<0>", {10, kWhite, LT}).Outline(kBlack).Args(Var<&S::pageName_>),
      Panel(52, {79, CT, 0, -31, 243, 32}, Win::NINE_SLICE_00),
        TextBox(53, {52, LM, 11, 0, 215, 24}, u"<0>", {10, kDark, LM}).Space(2).Typed(2000).Args(Var<&S::prExplain_>),
      Sprite(109, {79, RT, -4, 3, 24, 12}, GameSeb::NEWMARK00).Every(1).If(Var<&S::showNewMark_>),
    TextBox(57, {3, LM, 62, -78, 153, 18}, u"<0>で宣伝する", {12, kWhite, LM}).Args(Var<&S::prName_>),
    List(6, {3, CT, -1, 67}, kSlots),
      Box(77, {6, LT, 0, 0, 202, 33}, kNone).Lines(kWhite, kWhite),
      Panel(76, {6, RT, 0, 0, 61, 33}, Win::NINE_SLICE_18),
        Sprite(8, {76, CT, -1, 3, 38, 24}, ProductSeb::PRODUCTIMG).Pic(Var<&R::productImgId_>, 0).Frame(Var<&R::productSebFrame_>).If(kIsSet),
      Panel(7, {6, LT, 0, 0, 141, 33}, Win::NINE_SLICE_02),
        TextBox(9, {7, CB, -27, -17, 72, 12}, u"<0>", {10, kInk, LM}).Args(Var<&R::productName_>),
        TextBox(75, {7, RT, -12, 18, 122, 11}, u"<co=0070c0>需要UPの発生率</co> <0>%", {8, kBlack, RM}).Args(Var<&R::demandRate_>).Y(Var<&R::GetDemandY>).If(kIsSet),
        TextBox(106, {7, RT, -12, 6, 37, 11}, u"<0>/<1>", {8, kBlack, RM}).Tint(Var<&R::prLvColor_>).Args(Var<&R::lv_>, Var<&S::rank_>).If(kIsSet),
        TextBox(19, {7, CB, -2, -1, 91, 8}, u"店頭に並んでいません", {8}).Fill({255, 202, 128}).If(Var<&R::showNoSetting_>),
      Sprite(70, {6, RT, 1, 1, 24, 10}, UiSeb::TAB04).If(kIsSet),
        TextBox(72, {70, LT, 1, 0, 21, 8}, u"ON", kOn),
      Sprite(71, {6, RT, 1, 1, 24, 10}, UiSeb::TAB04).Frame(1).If(!kIsSet),
        TextBox(73, {71, CM, 0, 0, 21, 8}, u"OFF", kOff),
      TextBox(74, {6, RM, -2, 10, 57, 9}, u"設定する", {8, {122, 122, 122}}).Fill({255, 228, 138}).If(!kIsSet),
      Label(102, {6, LM, 67, 0}, u"商品を設定する", {10}).If(!kIsSet),
    TextBox(81, {3, LM, 62, -63, 153, 16}, u"合計費用 <0>/季節", {10, {237, 237, 94}, LM}).Args(Var<&S::prTotalCost_>),
    Panel(98, {3, CB, 69, -6, 89, 25}, Win::NINE_SLICE_10).Button(kReserve, {20, 0, 20, 60}).HideFocus(),
      Label(100, {98, CM}, u"予約する", {10}),
      Image(107, {98, LT, 79, 3, 18, 18}, Com::POINTER).Blink(60),
    Group(55, {3, RB, -200, -2, 35, 30}).Clip(),
      Sprite(56, {55, LT, 32, 6, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(20).Flip(),
    Balloon(101, {3, LT, 12, 222}, u"現在宣伝ではLv <0>が上限です。", {9, kBlue, LB}).Args(Var<&S::rank_>),
    Arrows(3, 94, 133, {0, 30, 10, 30}),
  Panel(83, {2, CM, 0, 0, 225, 169}, Win::NINE_SLICE_11),
    TextBox(84, {83, CT, 0, 3, 219, 29}, u"<0>で\n<1>件の商品を宣伝します。").Fill({100, 216, 50}).Space(2).Args(Var<&S::prName_>, Var<&S::totalproductPR_>),
    List(87, {83, CT, 0, 35}, kPictures),
      Box(91, {87, LT, 0, 0, 50, 53}, {117, 173, 89}).Lines({230, 228, 190}, {117, 173, 89}),
      Sprite(86, {87, LT, 6, 16, 38, 24}, ProductSeb::PRODUCTIMG).Pic(Var<&R::productImgId_>, 0).Frame(Var<&R::productSebFrame_>),
    Panel(kConfirmButton, {83, CB, 0, -4, 139, 27}, Win::NINE_SLICE_08).Button(kConfirm, {60, 60, 60, 60}).Opening(),
      Label(89, {kConfirmButton, CM}, u"予約する"),
    Balloon(90, {83, CB, 81, -67}, kHints[0], {9, kBlue, RM}).Pick(kHints),
    Sprite(92, {83, LT, 189, 85, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(23),
    TextBox(104, {83, CB, 0, -34, 212, 18}, u"0時毎に<0>かかります").Args(Var<&S::prTotalCost_>),
};
// clang-format on
constexpr KeyFrame kKeys[] = {Hide(3, S::Page2), Hide(83, S::Page1)};
// The keys above hide window 3 on Page2 and panel 83 on Page1, so the two are never seen together.
// GoOn makes the switch.
constexpr MyFrameEvent kEvents[] = {{0, S::Page1}, {1, S::Page2}};
constexpr Layout kLayout = For<S>({.name = u"SubFormProductList",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 2,
                                   .left = SoftLabel::HELP,
                                   .right = SoftLabel::NEXT,
                                   .pageLeft = Key::_8,
                                   .pageRight = Key::_9});

}  // namespace game::layout::product_list

namespace game {

SubFormProductList::SubFormProductList() : SubFormEx(layout::product_list::kLayout) {}

bool SubFormProductListSub::Init() {
    // Capped by the number of ranking records: a rank of 12 with 10 records is shown as 10.
    rank_ = Comma(std::min<int>(S::Rank, Data::rankingData.Size()));
    if (Zh()) defaultSoftId2_ = SoftLabel::NEXT_TC;
    // Has to run before UpdateProductList, which works out the cost from the promotion on the
    // current page.
    InitPrList();
    UpdateProductList();
    return SubFormProductList::Init();
}

// Lists the promotions marked in pr_find_ and opens the page of the one chosen in PRManager. With
// ids 2, 5 and 7 found and 5 chosen, pageNum_ becomes 1 and the page reads 2/3.
void SubFormProductListSub::InitPrList() {
    const auto& found = PlayerData::GetInstance().pr_find_;
    pr_l_ = RecordsOf(Data::promoteData, [&](const PromoteData& pr) { return found.at(pr.id_); });
    maxPage_ = std::ssize(pr_l_);
    const int chosen = PRManager::GetInstance().GetSelectedPR(PRManager::MONTH::CURRENT);
    const auto page = std::ranges::find(pr_l_, chosen, &PromoteData::id_);
    pageNum_ = page == pr_l_.end() ? 0 : page - pr_l_.begin();
    // Written back because the chosen promotion may be missing from the list. Page 0 is shown
    // then, and PRManager must hold the same promotion as the screen.
    if (ShownPr()) PRManager::GetInstance().SetCurrentPR(ShownPr()->id_);
}

void SubFormProductListSub::UpdateProductList() {
    for (int slot = 0; slot < PRManager::kSlots; ++slot)
        rows_[slot] = RowOf(slot);
    // Counted before UpdatePrInfo, which multiplies the cost by it.
    totalproductPR_ = std::ranges::count(rows_, true, &Row::showOn_);
    UpdatePrInfo();
}

// Turns one slot of PRManager into what the list draws. The level is green once it reaches
// S::Rank(), and the note about missing shelves appears when the product is sold nowhere on the
// current map. The demand rate is asked for by slot, not by product, so the order of the slots
// matters.
SubFormProductList::Row SubFormProductListSub::RowOf(int slot) const {
    const int id = PRManager::GetInstance().productIds[PRManager::MONTH::CURRENT][slot];
    const ProductData* product = Data::productData.Find(id);
    // A default Row stands for an empty slot. Only a product that was found sets showOn_, which
    // both the count and the layout go by.
    if (!product) return {};
    return {.showOn_ = true,
            .productImgId_ = product->img_,
            .productSebFrame_ = product->GetSebFrame(),
            .productName_ = product->name_,
            .lv_ = LT(u"Lv.<0>", Comma(product->lv_)),
            .prLvColor_ = product->lv_ >= S::Rank() ? Color(0, 176, 80) : layout::kBlack,
            .demandRate_ = DemandManager::GetInstance().GetNextMonthDemandOccureRate(slot),
            .showNoSetting_ = MapManager::GetInstance().GetSellingProductNum(id, S::CurrentMapId) < 1};
}

void SubFormProductListSub::UpdatePrInfo() {
    const PromoteData* pr = ShownPr();
    // The cost is per product: 500 with three filled slots gives 1500. It is widened to 64 bits
    // before the multiplication, so the result can't overflow an int. Without a promotion it is 0,
    // and the other texts stay as they are.
    prTotalCost_ = YEN(pr ? std::int64_t{pr->monthlyCost_} * totalproductPR_ : 0);
    if (!pr) return;
    pageName_ = Concat(pageNum_ + 1, u"/", maxPage_);
    prSebFrame_ = pr->sebFrame_;
    prName_ = pr->name_;
    showNewMark_ = pr->isNew();
    prExplain_ = PRManager::GetInstance().GetPRExpalin(pr->id_);
}

bool SubFormProductListSub::OnClick(Key::ID keyId) {
    namespace keys = layout::product_list;
    // Both buttons and the right soft key do the same thing. GoOn tells by the timeline frame
    // which step is due.
    if (keyId == keys::kReserve || keyId == keys::kConfirm || keyId == Key::SOFT2) GoOn();
    SubFormProductList::OnClick(keyId);
    return false;
}

/// To the summary, if there is something to sum up, and from there out.
void SubFormProductListSub::GoOn() {
    // isEmpty can hold on the first page only. With two products chosen there, the summary opens;
    // with none, the form closes with the closing sound; from the summary it closes with the sound
    // of a decision.
    const bool isSummary = IsOnTimeLineFrame(Page2), isEmpty = !isSummary && totalproductPR_ < 1;
    AppData::PlaySe(isEmpty ? SoundDefine::CloseSubForm : SoundDefine::Decide);
    if (isSummary || isEmpty) {
        Pop(false);
    } else {
        GotoTimeLineFrame(Page2);
        // The focus would otherwise stay in window 3, which Page2 hides.
        keyFocus_.ResetFocus(layout::product_list::kConfirmButton);
    }
}

/// The way on is the way out, so the back key takes it, too.
bool SubFormProductListSub::ProcessBackKey() {
    // While another form lies on top, the key is left to the base class.
    if (!IsTop()) return SubFormProductList::ProcessBackKey();
    // Sends a press of the right soft key, which reaches GoOn through OnClick. Back on the first
    // page therefore opens the summary if a product is chosen, instead of leaving.
    canvas_().KeyClick(Canvas::KEY_SOFT2);
    return true;
}

bool SubFormProductListSub::OnTouch(Key::ID keyId) {
    // Only the left soft key, labelled HELP by the layout, does something here. Other keys are
    // dropped without going to the base class.
    if (keyId != Key::SOFT1) return false;
    AppData::PlaySe(SoundDefine::ClickAndOpen);
    Push(Make<SubFormHowToPurchaseSub>(SubFormHowToPurchaseSub::Type::PR));
    return false;
}

bool SubFormProductListSub::OnSelectedScrollList(int id) {
    AppData::PlaySe(ShownPr() ? SoundDefine::ClickAndOpen : SoundDefine::Warn);
    // The callback reads PRManager again once the picker is done, so the slot, the count and the
    // cost follow what was chosen there. Without a promotion there is only the warning sound.
    if (ShownPr()) Push(Make<SubFormProductList2Sub>(id), [this](TfFormBase&) { UpdateProductList(); });
    return false;
}

// Expects pageNum_ to hold the new page already, since ShownPr() is read right away. If there is
// no promotion, PRManager is left alone and only the sound and the base class's part remain.
void SubFormProductListSub::UpdatePage() {
    AppData::PlaySe(SoundDefine::ChangePage);
    if (const PromoteData* pr = ShownPr()) {
        Trace(u"Update page ", pageNum_);
        PRManager& manager = PRManager::GetInstance();
        // Must come before the loop: SetPRProduct is given a slot and a product but no promotion,
        // so it depends on the current one.
        manager.SetCurrentPR(pr->id_);
        // Each product is charged for the promotion that it is marked with.
        for (int slot = 0; slot < PRManager::kSlots; ++slot) {
            const int product = manager.productIds[PRManager::MONTH::CURRENT][slot];
            // Setting a product again in its own slot renews its mark. An empty slot has nothing
            // to mark and stays empty.
            if (product != PRManager::ID_NONE) manager.SetPRProduct(slot, product);
        }
        // Comes after the loop so that the rows and the total reflect the new promotion.
        UpdateProductList();
    }
    SubFormProductList::UpdatePage();
}

void SubFormProductListSub::OnFinish() {
    // The count starts over however the form was left, even with no product chosen.
    PRManager::GetInstance().elapsedMonth_ = 0;
    // Only the promotion on screen at the end loses its new mark here. Those that were merely
    // paged past keep theirs.
    if (ShownPr()) ShownPr()->SetNew(false);
}

}  // namespace game

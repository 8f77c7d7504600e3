/*
 * Lets the player choose the product for one slot of the current month's promotion, from a grid
 * whose first cell empties the slot. Init fills the heading and then rows_, which the grid draws
 * from. The index of a chosen cell is its index in rows_, so the remove cell has to stay first
 * through filtering and sorting. The switch key changes a filter kept in PlayerData and rebuilds
 * the rows; a choice goes straight to PRManager.
 */
#include "game/screens/stock/SubFormProductList2.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/state/Helpers.h"
#include "game/store/business/PRManager.h"
#include "game/store/map/MapManager.h"

#include <set>

namespace game::layout::product_list2 {

using S = SubFormProductList2;
using R = S::Row;
constexpr ListStyle kProducts{.columns = 4,
                              .rows = 4,
                              .cellW = 52,
                              .cellH = 38,
                              .items = Rows<&S::rows_>,
                              .keysFrom = 1,
                              .oneTouch = true,
                              .effectSize = 1,
                              .frame = {186, 187, 187},
                              .cell = {226, 226, 226},
                              .selected = {255, 218, 135},
                              .cellLine = {186, 187, 187},
                              .bar = kGreenBar};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, -1, 0, 240, 236}, Kit::WINDOW_BASE, u"<0> 費用+ <1>/季節").Title(12, 1).Args(Var<&S::prName_>, Var<&S::prCost_>),
    Panel(52, {3, CT, 0, 195, 226, 38}, Win::NINE_SLICE_00),
      TextBox(53, {52, LM, 5, 0, 200, 32}, u"<0>", {10, kDark, LM}).Space(2).Args(Var<&S::prExplain_>),
      Group(55, {52, RB, 9, 1, 35, 30}).Clip(),
        Sprite(56, {55, LT, 5, 6, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(20),
    List(6, {3, CT, -1, 42}, kProducts),
      Box(77, {6, LT, 0, 0, 53, 39}, kNone).Lines(kWhite, kWhite),
      Image(7, {6, LT, 1, 0, 51, 38}, Win::PRODUCTLIST_OPT_00).Alpha(Var<&R::CellAlpha>),
        Sprite(8, {7, CT, 0, 2, 38, 24}, ProductSeb::PRODUCTIMG).Pic(Var<&R::productImgId_>, 0).Frame(Var<&R::productSebFrame_>).Mode(Replace).Alpha(Var<&R::ImgAlpha>).If(Var<&R::HasProduct>),
        TextBox(9, {7, CB, 0, -1, 50, 9}, u"<0>", {8, kInk}).Args(Var<&R::productName_>),
        TextBox(19, {7, CM, 0, -2, 45, 12}, u"販売なし", {8, kWhite}).Outline(kDark).If(Var<&R::showNoSetting_>),
        TextBox(75, {7, LT, 2, 2, 21, 9}, u"Lv.<0>", {8, kBlack, LM}).Fill({232, 252, 251}).Args(Var<&R::lv_>).If(Var<&R::HasProduct>),
    TextBox(78, {3, LT, 13, 28, 130, 12}, u"どの商品を宣伝しますか", {11}),
    TextBox(79, {3, LT, 186, 29, 42, 12}, u"<0>", {10, kBlack, LM}).Args(Var<&S::sortText_>),
    TextBox(80, {3, LT, 153, 29, 30, 12}, u"種類:", {10, {39, 115, 240}, RM}),
};
// clang-format on
constexpr Layout kLayout =
    For<S>({.name = u"SubFormProductList2", .elements = kElements, .left = SoftLabel::KIRIKAE});

}  // namespace game::layout::product_list2

namespace game {

SubFormProductList2::SubFormProductList2() : SubFormEx(layout::product_list2::kLayout) {}

bool SubFormProductList2Sub::Init() {
    UpdatePrInfo();
    InitProductList();
    return SubFormProductList2::Init();
}

void SubFormProductList2Sub::UpdatePrInfo() {
    const PRManager& manager = PRManager::GetInstance();
    const PromoteData* pr = Data::promoteData.Find(manager.GetSelectedPR(PRManager::MONTH::CURRENT));
    // With no promotion selected the heading stays empty and the form asks to end, though Init
    // still builds the list and calls the base.
    if (!pr) return RequestEnd();
    prName_ = pr->name_;
    prCost_ = YEN(pr->monthlyCost_);
    prExplain_ = manager.GetPRExpalin(pr->id_);
}

void SubFormProductList2Sub::InitProductList() {
    const PlayerData& player = PlayerData::GetInstance();
    // A filter of 0 means all types, so a type is stored one higher than the number looked up
    // here. A null result lets every type through.
    const TypeData* filter = Data::typeData.Find(player.sort_productList - 1);
    sortText_ = filter ? filter->name_ : Text(u"全て");

    const std::vector<ProductData*> selling =
        MapManager::GetInstance().GetSellingProductList(-1, S::CurrentMapId);
    // Assigning drops the old rows, so a rebuild starts from the remove cell alone. Its productId_
    // stays -1, which hides the picture and the level.
    rows_ = {{.productName_ = Zh() ? Text(u"移除")  // Not translated: it is Chinese
                                   : Text(u"外す")}};
    for (const ProductData* p : player.GetProductList()) {
        if (p->current_pr_ != PRManager::ID_NONE || (filter && p->type_ != filter->id_)) continue;
        rows_.push_back({p->id_, p->img_, p->GetSebFrame(), p->name_, p->lv_, !Contains(selling, p)});
    }
    // The sort starts after the remove cell. False sorts before true, so products on sale come
    // first, then lower levels: (sold, 3), (not sold, 1), (sold, 1) becomes (sold, 1), (sold, 3),
    // (not sold, 1). Equal rows keep the player's order.
    std::ranges::stable_sort(rows_.begin() + 1, rows_.end(), {},
                             [](const Row& row) { return std::pair(row.showNoSetting_, row.lv_); });
    Trace(u"List Size ", rows_.size() - 1, u" Unique product size ",
          std::set(selling.begin(), selling.end()).size());
}

bool SubFormProductList2Sub::Update() {
    if (IsPushSoftLabel(SoftLabel::KIRIKAE)) {
        AppData::PlaySe(SoundDefine::Switch);
        int& filter = PlayerData::GetInstance().sort_productList;
        // Steps past types that aren't products and wraps to 0, where the loop always stops. With
        // three types, the second not a product, the filter goes 0, 1, 3, 0. Testing for 0 first
        // keeps the index from becoming -1.
        do {
            filter = (filter + 1) % (Data::typeData.Size() + 1);
        } while (filter != 0 && Data::typeData[filter - 1].ideaCategory_ != TypeData::IDEA_CATEGORY_PRODUCT);
        Trace(u"Sort ", filter);
        InitProductList();
        InitScrollList();
    }
    return SubFormProductList2::Update();
}

bool SubFormProductList2Sub::OnSelectedScrollList(int id) {
    PRManager& manager = PRManager::GetInstance();
    const int product = port::At(rows_, id).productId_;
    // The slot is emptied for either choice, so a new product replaces the old one and the remove
    // cell needs nothing more.
    manager.RemovePRProduct(selectPrIndex_);
    if (id != REMOVE_INDEX) manager.SetPRProduct(selectPrIndex_, product);
    AppData::PlaySe(id == REMOVE_INDEX ? SoundDefine::RemoveItem : SoundDefine::PutItem);
    return true;
}

}  // namespace game

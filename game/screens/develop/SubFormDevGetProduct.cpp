/*
 * Shows the new products of a type in a grid and afterwards reports how many there are of each
 * temperature. The constructor takes the list of unfound products once and keeps it: the grid's
 * rows are copied from it and OnFinish counts it, so both speak of the same products even if
 * product_find changes while the notice is open. isFixed_ decides what a tap does, as the first
 * one may only set it.
 */
#include "game/screens/develop/SubFormDevGetProduct.h"

#include "framework/widgets/TfUtil.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/develop/Workshop.h"
#include "game/shell/MainScreen.h"
#include "game/state/Helpers.h"

namespace game::layout::dev_get_product {

using S = SubFormDevGetProduct;
using R = S::Row;
// OnTouch finds the list by this number, and the panel in the layout names it as its parent with a
// plain 55, so the two must change together.
constexpr int kList = 55;
constexpr ListStyle kProducts{.columns = 3,
                              .rows = 3,
                              .cellW = 47,
                              .cellH = 42,
                              .items = Rows<&S::rows_>,
                              .opening = true,
                              .barGap = 2,
                              .bar = kGreenBar};

// clang-format off
constexpr Element kElements[] = {
  Pattern(68, kScreen, Win::FORM_CUTIN),
  Window(3, {2, LT, 0, 0, 248, 190}, Win::NINE_SLICE_WIDE).Button(Key::USER1, {200, 200, 200, 200}),
    Group(60, {3, LT, 14, 41, 220, 125}).Clip(),
      Image(59, {60, CT, 0, -4, 240, 132}, Bg::INDOORS).Mode(Fade).Alpha(128),
    Image(65, {3, LT, 13, 38, 221, 40}, Com::GRADATION2).Flip(2),
    Image(66, {3, LT, 13, 126, 221, 40}, Com::GRADATION2),
    Sprite(67, {3, LT, 27, 41, 48, 48}, IconSeb::TYPE_HUGE).Frame(Var<&S::typeSebFrame_>),
    TextBox(44, {3, CT, 0, 15, 206, 16}, u"新商品を開発成功", {12, kHeadline}),
    Box(45, {3, CT, -1, 34, 216, 1}, {222, 222, 222}),
    List(kList, {3, LT, 84, 41}, kProducts).TouchIf(Var<&S::canOperate_>),
      Panel(56, {55, LM, 0, 0, 46, 40}, Win::NINE_SLICE_02B).Mode(Fade),
        Sprite(57, {56, LT, 4, 4, 38, 24}, ProductSeb::PRODUCTIMG).Pic(Var<&R::productImgId_>),
        TextBox(58, {56, CB, 0, -3, 42, 8}, u"<0>", {8, kBlack, CM}).Args(Var<&R::productName_>),
    Sprite(62, {3, LT, 15, 12, 24, 12}, GameSeb::NEWMARK00).Every(1),
    TextBox(63, {3, CT, -73, 91, 57, 26}, u"<0> <1>", {12, kWhite, CT}).Outline(kDark).Args(Var<&S::typeName_>, Var<&S::typeLv_>),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormDevGetProduct",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::Jajan, 10},
                                   .right = SoftLabel::NEXT,
                                   .firstFocus = 3});

}  // namespace game::layout::dev_get_product

namespace game {

SubFormDevGetProduct::SubFormDevGetProduct() : SubFormEx(layout::dev_get_product::kLayout) {}

// Picks a type by a random number and leaves the rest to the other constructor, so that both fill
// the rows in the same way.
SubFormDevGetProductSub::SubFormDevGetProductSub()
    : SubFormDevGetProductSub(TfUtil::Random(Data::typeData.Size())) {}

// product_l_ is filled before the body runs, which copies the rows from it. If the products
// already count as found by then, the grid is empty and OnFinish has nothing to report.
SubFormDevGetProductSub::SubFormDevGetProductSub(int typeId)
    : Notice({.fixedAt = FIXED_SPAN + 1}), product_l_(GetProductList(Data::typeData[typeId])) {
    const TypeData& type = Data::typeData[typeId];
    isIncludeKeyInputOnTouch_ = true;
    typeName_ = type.name_;
    typeLv_ = workshop::LevelText(type.lv_);
    typeSebFrame_ = type.iconFrame_;
    for (const ProductData* product : product_l_)
        rows_.push_back({product->img_, product->name_});
    const layout::ListStyle& grid = layout::dev_get_product::kProducts;
    // Three columns by three rows show nine products, so touch is let through to the list from the
    // tenth on. Reading the sizes from the layout's own style keeps this right if the grid
    // changes.
    canOperate_ = std::ssize(rows_) > grid.columns * grid.rows;
}

std::vector<ProductData*> SubFormDevGetProductSub::GetProductList(const TypeData& typeData) {
    const auto& found = PlayerData::GetInstance().product_find;
    return RecordsOf(Data::productData, [&](const ProductData& p) {
        // Every product is looked up in product_find, so that needs an entry for each id. The
        // level has to match exactly: a product of level 3 that was missed isn't listed at level
        // 4.
        return !found.at(p.id_) && p.type_ == typeData.id_ && p.type_level_ == typeData.lv_;
    });
}

// Returns true only for a tap that is to close the notice. Keys other than these three have no
// effect on isFixed_.
bool SubFormDevGetProductSub::OnTouch(Key::ID keyId) {
    if (keyId != Key::SELECT && keyId != Key::SOFT2 && keyId != Key::USER1) return false;
    // What has the focus hears the select key already.
    const bool hasFocus = keyFocus_.IsVisible || GetList(layout::dev_get_product::kList).IsKeyFocus();
    if (keyId == Key::SELECT && hasFocus) return false;
    // The exchange sets the flag and gives back its old value in one step. A tap that finds it
    // false only sets it, and one that finds it true goes on to the sound and closes.
    if (!std::exchange(isFixed_, true)) return false;
    AppData::PlaySe(SoundDefine::CloseSubForm);
    return true;
}

void SubFormDevGetProductSub::OnFinish() {
    for (int temperature = 0; temperature < ProductData::MAX; ++temperature) {
        // Each temperature that occurs gets a message of its own. Five products, three of one
        // temperature and two of another, make two messages with the counts 3 and 2, and
        // temperatures without a product are left out.
        const int count = std::ranges::count(product_l_, temperature, &ProductData::temperature_);
        if (count == 0) continue;
        MainScreen::ShowInfo(PopupData::NEW_PRODUCTS,
                             Concat(LT(ProductData::TEMPERATURE_NAME[temperature]), u"\t", count));
    }
}

}  // namespace game

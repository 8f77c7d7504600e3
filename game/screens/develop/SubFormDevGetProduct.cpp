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
constexpr int kList = 55;
constexpr ListStyle kProducts{.columns = 3,
                              .rows = 3,
                              .cellW = 47,
                              .cellH = 42,
                              .items = Rows<&S::rows_>,
                              .opening = true,
                              .barGap = 2,
                              .bar = kGreenBar};
constexpr int kLines = 70;
constexpr ListStyle kByType{.columns = 4,
                            .rows = 3,
                            .cellW = 51,
                            .cellH = 42,
                            .items = Rows<&S::lines_>,
                            .opening = true,
                            .barGap = 2,
                            .bar = kGreenBar};

// clang-format off
constexpr Element kElements[] = {
  Pattern(68, kScreen, Win::FORM_CUTIN),
  Window(3, {2, LT, 0, 0, 240, 190}, Win::NINE_SLICE_20).Button(Key::USER1, {200, 200, 200, 200}),
    Group(60, {3, CT, 0, 38, 220, 132}).Clip(),
      Image(59, {60, CT, 0, 0, 240, 132}, Bg::INDOORS).Mode(Fade).Alpha(128),
      Image(65, {60, CT, 0, 0, 221, 40}, Com::GRADATION2).Flip(2),
      Image(66, {60, CB, 0, 0, 221, 40}, Com::GRADATION2),
    Sprite(67, {3, LT, 21, 50, 48, 48}, IconSeb::TYPE_HUGE).Frame(Var<&S::typeSebFrame_>).If(Var<&S::isOneType_>),
    TextBox(44, {3, CT, 0, 15, 170, 16}, u"新商品の開発に成功！", {12, kHeadline}),
    Box(45, {3, CT, -1, 34, 216, 1}, kLine),
    List(kList, {3, LT, 80, 41}, kProducts).TouchIf(Var<&S::canOperate_>).If(Var<&S::isOneType_>),
      Panel(56, {55, LM, 0, 0, 46, 40}, Win::NINE_SLICE_02B).Mode(Fade),
        Sprite(57, {56, LT, 4, 3, 38, 24}, ProductSeb::PRODUCTIMG).Pic(Var<&R::productImgId_>),
        TextBox(58, {56, CB, 0, -3, 42, 9}, u"<0>", {7}).Args(Var<&R::productName_>),
    List(kLines, {3, LT, 15, 41}, kByType).TouchIf(Var<&S::canOperate_>).If(!Var<&S::isOneType_>),
      Sprite(71, {70, CT, 0, 0, 36, 36}, IconSeb::TYPE_LARGE).Frame(Var<&R::typeSebFrame_>).If(Var<&R::isType_>),
      TextBox(72, {70, CB, 0, -1, 50, 18}, u"<0>\n<1>", {8, kWhite, CB}).Outline(kDark).Args(Var<&R::productName_>, Var<&R::typeLv_>).If(Var<&R::isType_>),
      Panel(73, {70, LM, 2, 0, 46, 40}, Win::NINE_SLICE_02B).Mode(Fade).If(Var<&R::isProduct_>),
        Sprite(74, {73, LT, 4, 3, 38, 24}, ProductSeb::PRODUCTIMG).Pic(Var<&R::productImgId_>),
        TextBox(75, {73, CB, 0, -3, 42, 9}, u"<0>", {7}).Args(Var<&R::productName_>),
    Sprite(62, {3, LT, 11, 16, 24, 12}, GameSeb::NEWMARK00).Every(1),
    TextBox(63, {3, LT, 12, 101, 66, 28}, u"<0>\n<1>", {12, kWhite, CT}).Space(2).Outline(kDark).Args(Var<&S::typeName_>, Var<&S::typeLv_>).If(Var<&S::isOneType_>),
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

SubFormDevGetProductSub::SubFormDevGetProductSub()
    : SubFormDevGetProductSub(TfUtil::Random(Data::typeData.Size())) {}

SubFormDevGetProductSub::SubFormDevGetProductSub(std::vector<int> typeIds)
    : Notice({.fixedAt = FIXED_SPAN + 1}) {
    isIncludeKeyInputOnTouch_ = true;
    isOneType_ = typeIds.size() == 1;
    for (const int id : typeIds) {
        const TypeData& type = Data::typeData[id];
        const auto own = GetProductList(type);
        AddLines(type, own);
        product_l_.insert(product_l_.end(), own.begin(), own.end());
    }
    const TypeData& first = Data::typeData[typeIds.front()];
    typeName_ = first.name_;
    typeLv_ = workshop::LevelText(first.lv_);
    typeSebFrame_ = first.iconFrame_;
    for (const ProductData* product : product_l_)
        rows_.push_back({product->img_, product->name_});

    const layout::ListStyle& grid =
        isOneType_ ? layout::dev_get_product::kProducts : layout::dev_get_product::kByType;
    canOperate_ = std::ssize(isOneType_ ? rows_ : lines_) > grid.columns * grid.rows;
}

void SubFormDevGetProductSub::AddLines(const TypeData& type, const std::vector<ProductData*>& products) {
    const Row kEmpty{.isProduct_ = false};
    const auto column = [this] { return lines_.size() % layout::dev_get_product::kByType.columns; };
    lines_.push_back({.productName_ = type.name_,
                      .isProduct_ = false,
                      .isType_ = true,
                      .typeSebFrame_ = type.iconFrame_,
                      .typeLv_ = workshop::LevelText(type.lv_)});
    for (const ProductData* product : products) {
        if (column() == 0) lines_.push_back(kEmpty);
        lines_.push_back({product->img_, product->name_});
    }
    while (column() != 0)
        lines_.push_back(kEmpty);
}

std::vector<ProductData*> SubFormDevGetProductSub::GetProductList(const TypeData& typeData) {
    const auto& found = PlayerData::GetInstance().product_find;
    return RecordsOf(Data::productData, [&](const ProductData& p) {
        return !found.at(p.id_) && p.type_ == typeData.id_ && p.type_level_ == typeData.lv_;
    });
}

bool SubFormDevGetProductSub::OnTouch(Key::ID keyId) {
    if (keyId != Key::SELECT && keyId != Key::SOFT2 && keyId != Key::USER1) return false;
    namespace keys = layout::dev_get_product;
    if (keyId == Key::SELECT && GetList(isOneType_ ? keys::kList : keys::kLines).IsKeyFocus()) return false;
    if (!std::exchange(isFixed_, true)) return false;
    AppData::PlaySe(SoundDefine::CloseSubForm);
    return true;
}

void SubFormDevGetProductSub::OnFinish() {
    for (int temperature = 0; temperature < ProductData::MAX; ++temperature) {
        const int count = std::ranges::count(product_l_, temperature, &ProductData::temperature_);
        if (count == 0) continue;
        MainScreen::ShowInfo(PopupData::NEW_PRODUCTS,
                             Concat(LT(ProductData::TEMPERATURE_NAME[temperature]), u"\t", count));
    }
}

}  // namespace game

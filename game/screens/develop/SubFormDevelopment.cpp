/*
 * Pages through the product types the player has found and lets each be developed to its next
 * level. Init gathers the types and picks the page; every page then goes through
 * UpdateCurrentType, which copies the type into the fields the layout shows and has
 * CreateProductList rebuild the rows. The develop button leads from OnClick to AskToDevelop, which
 * starts the work only after a confirmation screen has answered. PlayerData keeps the last type
 * shown, so the next opening can return to it.
 */
#include "game/screens/develop/SubFormDevelopment.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/develop/Workshop.h"
#include "game/screens/stock/SubFormTypeLevelup.h"
#include "game/state/Helpers.h"
#include "game/store/business/TypeDevelopManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Clerk.h"

namespace game::layout::development {

using S = SubFormDevelopment;
using R = S::Row;
// Ties the button of panel 146 to the test in OnClick, so both have to use this constant.
constexpr Key::ID kDevelop = Key::USER3;
constexpr Flag kIsLocked = Var<&R::showLock_>;
constexpr Source kComments[] = {u"商品を見つけます", u"新商品楽しみ"};
constexpr Color kCellLine{228, 228, 228};
// Four columns of 53 make 212, which fits the surrounding group of 216. The grey box over a locked
// product repeats the cell size of 53 by 27, so the two must change together.
constexpr ListStyle kProducts{.id = 1,
                              .columns = 4,
                              .rows = 4,
                              .cellW = 53,
                              .cellH = 27,
                              .items = Rows<&S::rows_>,
                              .wrapAll = true,
                              .effectSize = 0,
                              .frame = kCellLine,
                              .back = {255, 255, 255, 106},
                              .selected = {201, 244, 180},
                              .cellLine = kCellLine,
                              .bar = kGreenBar};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 217}, Kit::WINDOW_BASE03),
    Group(86, {3, CT, 0, 7, 208, 59}).Clip(),
      Image(88, {86, LT, -25, -17, 238, 82}, Bg::PRODUCT_DEV).Alpha(242),
        Image(90, {88, LT, 51, 27, 36, 45}, Com::DEV_02),
        Box(156, {88, LT, 0, 0, 238, 82}, kWhite).Alpha(100),
        Group(92, {88, LT, 95, 20, 65, 40}),
          Sprite(147, {92, CM, 1, 0, 36, 36}, IconSeb::TYPE_LARGE).Frame(Var<&S::typeSebFrame_>),
          TextBox(148, {92, CM, 1, 27, 103, 12}, u"<0> <1>", {12, kWhite}).Outline(kBlack).Args(Var<&S::typeName_>, Var<&S::typeLv_>),
        Image(96, {88, LT, 180, 34, 36, 45}, Com::DEV_01).Draw(Call<&S::OnDrawFrontClerk>),
        Image(112, {88, LT, 27, 18, 66, 13}, Com::GRADATION),
      TextBox(220, {86, LT, 6, 4, 70, 8}, u"発見商品数 : <0>", {8, kBlack, LM}).Args(Var<&S::productFoundNum_>),
    Group(157, {3, CT, 0, 69, 229, 146}),
      Panel(204, {157, CM, 0, -20, 228, 102}, Win::NINE_SLICE_04).Hidden(),
        Image(201, {204, CT, 0, 2, 218, 96}, Ev::RESEARCH_BG).Clip(),
          Sprite(216, {201, LT, 143, 45, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(7).Scale(200),
            Balloon(217, {216, LT, 26, 10}, u"<0>", {9, kBlue, RB}).Typed(1000, false).Args(Var<&S::description_>),
      Group(57, {157, CB, 0, -2, 216, 87}),
        List(12, {57, CM, -1, -49}, kProducts).If(!Var<&S::showNoProduct_>),
          Sprite(17, {12, CT, 1, 1, 38, 24}, ProductSeb::PRODUCTIMG).Pic(Var<&R::availableProductImgId_>, 0).Frame(Var<&R::availableProductSebFrame_>).If(!kIsLocked),
          Box(219, {12, LT, 0, 0, 53, 27}, {199, 199, 199}).Alpha(216).If(kIsLocked),
          Image(218, {12, RB, 2, 1, 30, 10}, Win::GOODS_INFO_0).If(!kIsLocked),
          Image(150, {12, LT, 22, 15, 10, 10}, Com::LOCK_SMALL).If(kIsLocked),
          TextBox(116, {12, RB, -1, -1, 24, 8}, u"<0>", {8, kBlack, RB}).Args(Var<&R::listText_>),
      Panel(146, {157, CT, 0, 108, 173, 36}, Win::NINE_SLICE_06).Button(kDevelop, {20, 0, 20, 40}).Opening(),
        Group(207, {146, CM, 0, -1, 148, 29}).If(!Var<&S::showNowDevelop_>),
          TextBox(151, {207, LM, 0, 0, 98, 12}, u"新商品を開発", {10, kWhite}).Outline(kDark),
          Sprite(152, {207, CM, 27, 0, 14, 14}, IconSeb::ICON_PITOGRAPH).Frame(1),
          TextBox(153, {207, RM, -5, 0, 32, 12}, u"<0>", {12, kBlack, RM}).Tint(Var<&S::levelUpValueColor_>).Outline(kWhite).Args(Var<&S::levelUpValue_>),
          TextBox(161, {207, LM, 7, 1, 69, 18}, u"開発する", {12, kWhite}).Outline(kDark),
        TextBox(211, {146, CM, 0, -1, 98, 12}, u"開発中", {10, kWhite}).Outline(kDark).If(Var<&S::showNowDevelop_>),
    Balloon(47, {3, CM, 64, -71}, kComments[0]).Pick(kComments),
    Arrows(3, 90, 41),
};
// clang-format on
constexpr KeyFrame kKeys[] = {Hold(204, 2), Hide(57, 2), Hide(151, 2), Hide(161, 0, 2)};
// Ids and frames differ here: DEVELOP is 1 in the enum but sits on frame 2, and DIALOG is 2 but
// sits on frame 1. GotoTimeLineFrame takes the id, while the keys above count in frames.
constexpr MyFrameEvent kEvents[] = {{0, S::START}, {1, S::DIALOG}, {2, S::DEVELOP}};
constexpr Layout kLayout = For<S>({.name = u"SubFormDevelopment",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 3,
                                   .pageLeft = Key::_8,
                                   .pageRight = Key::_9,
                                   .firstFocus = 146});

}  // namespace game::layout::development

namespace game {

SubFormDevelopment::SubFormDevelopment() : SubFormEx(layout::development::kLayout) {}

// The random choice is made once, so the same clerk stays at the desk while the screen is open. It
// can still end up null when there are no clerks.
SubFormDevelopmentSub::SubFormDevelopmentSub(Ref<Clerk> clerk)
    : clerk_(clerk ? std::move(clerk) : workshop::AnyOf(workshop::AllClerks())) {}

bool SubFormDevelopmentSub::Init() {
    const PlayerData& player = PlayerData::GetInstance();
    type_l_ = RecordsOf(Data::typeData, [](const TypeData& type) {
        return workshop::IsFound(type) && TypeDevelopManager::IsOffered(type.id_);
    });
    // Fetched once for the whole screen, as RowOf looks into it for each product that was found.
    sellingProduct_l = MapManager::GetInstance().GetSellingProductList();
    productFoundNum_ = player.GetTotalProductFind();
    maxPage_ = std::ssize(type_l_);
    // Falls back to the first page when the remembered type is not in the list, for example
    // because none was ever stored.
    const auto last = std::ranges::find(type_l_, player.sort_developList, &TypeData::id_);
    pageNum_ = last == type_l_.end() ? 0 : last - type_l_.begin();
    // Without types there is no page 0 to read, so the screen asks to be closed and currentType_
    // stays null.
    if (type_l_.empty()) {
        RequestEnd();
    } else {
        UpdateCurrentType();
    }
    return SubFormDevelopment::Init();
}

// Needs pageNum_ to be a valid index into type_l_. currentType_ is set first because
// CreateProductList reads it.
void SubFormDevelopmentSub::UpdateCurrentType() {
    const TypeData& type = *(currentType_ = port::At(type_l_, pageNum_));
    typeName_ = type.name_;
    typeLv_ = workshop::LevelText(type.lv_);
    typeSebFrame_ = type.iconFrame_;
    levelUpValue_ = workshop::CostText(type);
    levelUpValueColor_ = workshop::CostColor(type);
    description_ = type.description_;
    showNowDevelop_ = type.lvUpTimeLeft_ > 0;
    CreateProductList();
    // A type still at level 0 goes to the frame where the product list is hidden and the clerk's
    // introduction takes its place.
    GotoTimeLineFrame(type.lv_ == 0 ? DEVELOP : START);
}

// Lists the products of the current type, if its category is the one for products; other
// categories give an empty list. A product of level 6 or more appears only once it was found,
// while lower ones show up locked before that.
void SubFormDevelopmentSub::CreateProductList() {
    constexpr int kLastAnnouncedLevel = 5;  // what comes later is a secret until it is found
    const auto& found = PlayerData::GetInstance().product_find;
    auto products = RecordsOf(Data::productData, [&](const ProductData& p) {
        return currentType_->ideaCategory_ == TypeData::IDEA_CATEGORY_PRODUCT &&
               p.type_ == currentType_->id_ && (p.type_level_ <= kLastAnnouncedLevel || found.at(p.id_));
    });
    // False sorts before true, so products flagged as new from a level-up lead, then lower levels
    // come first. A flagged one of level 4 goes ahead of plain ones of levels 1 and 2. Equal keys
    // keep the order of the data.
    std::ranges::stable_sort(products, {}, [](const ProductData* p) {
        return std::pair(!p->Check2(ProductData::FLAG2_NEW_TYPE_LVUP), p->type_level_);
    });
    rows_.clear();
    for (const ProductData* product : products)
        rows_.push_back(RowOf(*product));
    showNoProduct_ = rows_.empty();
}

// A product not yet found gives away just its level: the lock flag makes the layout leave out the
// picture, even though its id is filled in.
SubFormDevelopment::Row SubFormDevelopmentSub::RowOf(const ProductData& product) const {
    if (!PlayerData::GetInstance().product_find.at(product.id_))
        return {product.img_, 0, true, workshop::LevelText(product.type_level_, u"Lv <0>")};
    // The caption tells whether the product is on sale in a store, by looking for this very record
    // in the list from Init.
    return {product.img_, product.GetSebFrame(), false,
            Contains(sellingProduct_l, &product) ? Text(u"設置済み") : Text(u"")};
}

// Expects pageNum_ to be the new page already. The type is looked up before its id is remembered,
// and the list is reset last because its rows were replaced.
void SubFormDevelopmentSub::UpdatePage() {
    Trace(u"Update page ", pageNum_);
    AppData::PlaySe(SoundDefine::ChangePage);
    UpdateCurrentType();
    PlayerData::GetInstance().sort_developList = currentType_->id_;
    SubFormDevelopment::UpdatePage();
    InitScrollList();
}

bool SubFormDevelopmentSub::OnClick(Key::ID keyId) {
    Trace(u"Click ", keyId);
    // The button counts only while this screen is on top, so a dialog over it cannot be answered
    // by a second request.
    if (keyId == layout::development::kDevelop && IsTop()) AskToDevelop();
    SubFormDevelopment::OnClick(keyId);
    return false;
}

// The checks go from the general to the particular: a free place for development, whether this
// type can rise at all, then whether the player has the ideas. Each failure ends the request
// before the confirmation opens.
void SubFormDevelopmentSub::AskToDevelop() {
    const TypeDevelopManager& manager = TypeDevelopManager::GetInstance();
    if (manager.GetDevelopingNum() >= TypeDevelopManager::MAX_DEVELOPING) {
        AppData::PlaySe(SoundDefine::Warn);
        Push(SubFormDialogOKSub::MakeOKDialog(u"これ以上同時に開発できません。"));
        return;
    }
    if (!manager.CanLvUp(currentType_->id_)) return Trace(u"can not dev");
    // The cost is indexed by the present level: at level 3, entry 3 is the price of reaching level
    // 4.
    if (!AppData::DemandIdea(port::At(currentType_->levelUp_cost_, currentType_->lv_))) return;
    AppData::PlaySe(SoundDefine::Decide);
    // The answer may come much later and uses currentType_ as it is then, so the page must not
    // change in the meantime.
    Push(Make<SubFormTypeLevelupSub>(*currentType_), [this](TfFormBase& answer) {
        // Only a result of 0 confirms. Any other leaves this screen open with nothing started.
        if (answer.result_ != 0) return Trace(u"BACK TO THIS FORM");
        TypeDevelopManager::GetInstance().StartDevelop(currentType_->id_);
        // Read again after the start, so that the fields show the type's state from now on while
        // the screen closes.
        UpdateCurrentType();
        Pop(false);
    });
}

// Clears the mark on all products, not just those of the pages visited. The new ones therefore
// lead their lists only until this screen has been closed once.
void SubFormDevelopmentSub::OnFinish() {
    for (ProductData& product : Data::productData)
        product.SetFlag2(ProductData::FLAG2_NEW_TYPE_LVUP, false);
}

void SubFormDevelopmentSub::OnChangeSelectScrollList(int id) {
    Trace(u"On change select scroll list ", id);
}

bool SubFormDevelopmentSub::OnSelectedScrollList(int id) {
    Trace(u"Scroll id : ", id);
    return false;
}

// The shift of 24 and 39 places the clerk within the 36 by 45 picture that this callback stands in
// for.
void SubFormDevelopmentSub::OnDrawFrontClerk(const OnDrawData& desk) {
    if (clerk_) workshop::DrawClerk(desk.g_, desk.x_ + 24, desk.y_ + 39, *clerk_, R::Body::DEVELOP_D, frame_);
}

}  // namespace game

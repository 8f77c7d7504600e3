/*
 * Lists a customer's purchases by product type, with a last row for the use of facilities. The
 * constructors set up the list of customers and the page range, and OnChangedPage rebuilds the
 * title and rows from the record at the given index. The layout reads customerName_ and rows_
 * directly, so nothing else has to be told about a change.
 */
#include "game/screens/customer/SubFormCustomerCard2.h"

#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/store/people/Customer.h"

namespace game::layout::customer_purchases {

using S = SubFormCustomerCard2;
using R = S::Row;
constexpr Color kChalk{244, 244, 244};
// Nine rows of 18 take 162 of the panel's 170 in height, and two columns of 108 take 216 of its
// 226. That shows 18 entries at once, one of which is the facility row.
constexpr ListStyle kTypes{
    .columns = 2, .rows = 9, .cellW = 108, .cellH = 18, .items = Rows<&S::rows_>, .drawEffect = false};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 232}, Kit::WINDOW_BASE, u"<0>").Title(10).Args(Var<&S::customerName_>).Cancel(),
    Arrows(3, 72, 14),
    Panel(54, {3, CT, 0, 41, 226, 170}, Win::NINE_SLICE_13),
      List(195, {54, CM}, kTypes),
        TextBox(196, {195, LM, 15, 0, 56, 12}, u"<0>", {8, kChalk, LM}).Args(Var<&R::typeName_>),
        TextBox(197, {195, RM, -2, 0, 33, 12}, u"<0>", {8, kChalk, RM}).Args(Var<&R::buyNum_>),
        Box(145, {195, CB, 0, 0, 104, 1}, kSky).Alpha(110),
        Sprite(199, {195, LT, 1, 2, 14, 14}, IconSeb::BUILD_ICON02_14X14).Frame(Var<&R::iconFrameId_>),
    TextBox(193, {3, CT, 0, 29, 210, 12}, u"種類別の購入数", {10, kBlack, CT}),
    TextBox(205, {3, CB, 0, -6, 210, 12}, u"たくさんの商品を販売しましょう", {10}),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormCustomerCard2", .elements = kElements});

}  // namespace game::layout::customer_purchases

namespace game {

SubFormCustomerCard2::SubFormCustomerCard2() : SubFormEx(layout::customer_purchases::kLayout) {}

// A single person becomes a list of one, so the same paging code serves both cases.
SubFormCustomerCard2Sub::SubFormCustomerCard2Sub(const Customer& human)
    : SubFormCustomerCard2Sub(0, {human.c_data_}) {}

SubFormCustomerCard2Sub::SubFormCustomerCard2Sub(int selectIndex, CustomerList customer_l)
    : customer_l_(std::move(customer_l)) {
    pageNum_ = selectIndex;
    maxPage_ = static_cast<int>(customer_l_.size());
}

void SubFormCustomerCard2Sub::UpdatePage() {
    AppData::PlaySe(SoundDefine::ChangePage);
    SubFormCustomerCard2::UpdatePage();
}

void SubFormCustomerCard2Sub::OnChangedPage(int pageNum) {
    // The default constructor leaves no customers, and then there is no record to look up.
    if (customer_l_.empty()) return;
    const CustomerData& customer = *port::At(customer_l_, pageNum);
    const auto& bought = customer.buyTypeNum_;
    customerName_ = customer.nickName_;
    // The rows are appended below, so without this the types of the previous customer would stay
    // in the list.
    rows_.clear();
    for (const TypeData& type : Data::typeData) {
        // Other kinds of type are left out, and the order of the table is the order on screen. The
        // count is found by the type's id and not by the row, because skipped types make the two
        // differ.
        if (type.ideaCategory_ == TypeData::IDEA_CATEGORY_PRODUCT)
            rows_.push_back({type.iconFrame_, type.name_, LT(u"<0>個", Comma(bought[type.id_]))});
    }
    // Outdoor and indoor facilities share one row under the outdoor icon. With 3 uses of one and 4
    // of the other it shows 7, counted in times and not in pieces.
    rows_.push_back(
        {Data::typeData[TypeData::OUTDOOR_FACILITY].iconFrame_, u"設備",
         LT(u"<0>回", Comma(bought[TypeData::OUTDOOR_FACILITY] + bought[TypeData::INDOOR_FACILITY]))});
}

}  // namespace game

/*
 * Shows the dreams of a customer, the products that belong to each and whether the dream has come
 * true. Init takes the list of products on sale, which MakeRow needs for the rows that
 * OnChangedPage builds on each change of page. UpdatePage also stores the page in result_, which
 * lets the customer card follow to the same customer after this screen closes.
 */
#include "game/screens/customer/SubFormCustomerDreamList.h"

#include "framework/widgets/TfUtil.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/dream/Figure.h"
#include "game/state/Helpers.h"
#include "game/store/map/MapManager.h"

namespace game::layout::customer_dreams {

using S = SubFormCustomerDreamList;
using R = S::Row;
// Four rows of 44 take 176 of the panel's 184. The fields of a row are bound by the layout below,
// so MakeRow is the place to change what a dream shows.
constexpr ListStyle kDreams{
    .rows = 4, .cellW = 216, .cellH = 44, .items = Rows<&S::rows_>, .padding = {26, 0, 2, 2}};

// The left edges of the five product pictures, by their index in the dream. The number of entries
// must match the Repeat below.
constexpr short kProductX[] = {87, 112, 136, 160, 183};

// clang-format off
constexpr auto kElements = Join(
  Window(3, {2, LT, 0, 0, 240, 232}, Kit::WINDOW_BASE, u"<0>さんの夢").Args(Var<&S::customerName_>).Paged().Cancel(),
    Arrows(3, 72, 14),
    Panel(8, {3, CT, 0, 27, 223, 184}, Win::ARCHITECTURE_WINDOW),
      List(4, {8, CM}, kDreams),
        Panel(22, {4, LT, 26, 0, 188, 42}, Win::NINE_SLICE_00),
        TextBox(20, {4, LT, 32, 3, 178, 21}, u"<0>", {10, kBlack, LM}).Args(Var<&R::explain_>),
        Repeat<5>([]<int I>() {
          // Picture, alpha and visibility share the index I, so a product that is not shown leaves
          // its place empty and the others do not move up.
          return Sprite(32 + I, {4, LT, kProductX[I], 25, 24, 15}, ProductSeb::SMALL)
              .Frame(Var<&R::productImgId_, I>).Alpha(Var<&R::productAlpha_, I>).If(Var<&R::showProduct_, I>);
        }),
        Hook(11, {4, LB, 0, 0, 26, 16}, Call<&S::OnDrawClipCustomer>).Clip(),
        Box(43, {4, LT, 0, 0, 216, 44}, Color(98, 98, 98)).Alpha(144).If(Var<&R::showStar_>),
          Sprite(9, {43, LT, 30, 25, 15, 15}, IconSeb::JOB_ICON).Frame(11),
            TextBox(44, {9, LM, 16, 0, 40, 12}, u"達成", {10, kGold, LM}).Outline(kBlack),
    TextBox(5, {3, CB, 0, -5, 188, 14}, u"<0>", {10}).Args(Var<&S::footer_>)
);
// clang-format on
constexpr Layout kLayout = For<S>(
    {.name = u"SubFormCustomerDreamList", .elements = kElements, .pageLeft = Key::_8, .pageRight = Key::_9});

}  // namespace game::layout::customer_dreams

namespace game {

SubFormCustomerDreamList::SubFormCustomerDreamList() : SubFormEx(layout::customer_dreams::kLayout) {}

SubFormCustomerDreamListSub::SubFormCustomerDreamListSub(int selectIndex, CustomerList customer_l)
    : customer_l_(std::move(customer_l)) {
    // A negative index, such as the -1 of a form without a chosen page, starts at the first
    // customer.
    pageNum_ = std::max(selectIndex, 0);
    maxPage_ = static_cast<int>(customer_l_.size());
    // A page number would say nothing with a single customer.
    isDispPageNumber_ = maxPage_ > 1;
}

// Without a given customer one is drawn from the whole table.
SubFormCustomerDreamListSub::SubFormCustomerDreamListSub()
    : SubFormCustomerDreamListSub(Data::customerData[TfUtil::Random(Data::customerData.Size())]) {}

bool SubFormCustomerDreamListSub::Init() {
    // Fetched before the base class is initialised, so the list is ready for the first rows. It is
    // taken once, and paging does not renew it.
    sellingProduct_l_ = MapManager::GetInstance().GetSellingProductList();
    return SubFormCustomerDreamList::Init();
}

void SubFormCustomerDreamListSub::UpdatePage() {
    result_ = pageNum_;
    AppData::PlaySe(SoundDefine::ChangePage);
    SubFormCustomerDreamList::UpdatePage();
}

void SubFormCustomerDreamListSub::OnChangedPage(int pageNum) {
    Trace(u"OnChangedPage ", pageNum);
    const CustomerData& customer = *port::At(customer_l_, pageNum);
    customerName_ = customer.nickName_;
    footer_ = customer.isFinishDreamEvent() ? Text(u"夢がぜんぶ、実現しました")
                                            : Text(u"すべての夢を叶えていきましょう");
    rows_.clear();
    // The two lists belong together by index, and the shorter one sets the limit so that neither
    // is read past its end.
    for (std::size_t i = 0; i < std::min(customer.dream_.size(), customer.dreamProductIdBought_.size());
         ++i) {
        // A dream id that is not in the table gives no row, so the index of a row can differ from
        // that of its dream. A bought product of -1 means the dream is still open; another value
        // gives the row its dark cover and star.
        if (const DreamData* dream = Data::dreamData.Find(customer.dream_[i]))
            rows_.push_back(MakeRow(*dream, customer.dreamProductIdBought_[i] != -1));
    }
    // Comes after the rows are rebuilt, since their number can change from one customer to the
    // next.
    InitScrollList();
}

/// A product is hidden until it is found, and pale until it is on sale.
auto SubFormCustomerDreamListSub::MakeRow(const DreamData& dream, bool fulfilled) const -> Row {
    Row row{dream.explain_, fulfilled};
    for (int i = 0; i < kProducts && i < std::ssize(dream.dreamProduct_); ++i) {
        const ProductData* product = Data::productData.Find(dream.dreamProduct_[i]);
        // An unknown or unfound product is skipped but keeps its index. If the second of three is
        // unfound, the pictures stand at 87 and 136 with a gap at 112.
        if (!product || !PlayerData::GetInstance().product_find.at(product->id_)) continue;
        row.showProduct_[i] = true;
        row.productImgId_[i] = product->img_;
        // Full strength for a product on sale, about half for one that is found but not sold at
        // the moment.
        row.productAlpha_[i] = Contains(sellingProduct_l_, product) ? 255 : 128;
    }
    return row;
}

void SubFormCustomerDreamListSub::OnDrawClipCustomer(const OnDrawData& d) {
    // The figure is placed 25 below the corner of a clip that is only 16 high, so just the part
    // inside the clip shows. The customer comes from pageNum_, so each row shows the same one.
    DrawCustomerFigure(d.g_, d.x_ + 15, d.y_ + 25, customer_l_[pageNum_]->id_, Res::RESBODY_SEB::STAND_D_U,
                       frame_);
}

}  // namespace game

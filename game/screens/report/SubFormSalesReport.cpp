/*
 * Announces the sum of the shares that stores have earned, with some of their clerks cheering
 * below. The constructor adds up the shares, Init picks the clerks, and OnDrawClerk spreads them
 * evenly about the middle. The money is handed over in OnFinish, so the amount shown is the amount
 * booked.
 */
#include "game/screens/report/SubFormSalesReport.h"

#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/screens/report/Figures.h"
#include "game/state/Sums.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/BodySet.h"
#include "game/store/people/Clerk.h"

namespace game::layout::sales_report {

using S = SubFormSalesReport;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 223, 131}, Win::NINE_SLICE_26, u"報告").Fill(kTeal).Button(Key::_0, {200, 200, 200, 200}).HideFocus(),
    Panel(5, {3, CT, -1, 24, 208, 100}, Win::NINE_SLICE_00).Clip(),
      Group(21, {5, CM, 0, 0, 200, 92}).Clip(),
        Image(20, {21, CM, 0, 31, 218, 96}, Ev::BACKGROUND00),
        Hook(8, {21, CB, 0, 0, 140, 2}, Call<&S::OnDrawClerk>),
      Panel(22, {5, CT, 0, 2, 203, 52}, Win::NINE_SLICE_25),
      TextBox(17, {5, CT, 0, 28, 185, 18}, u"<0>を獲得!", {12, kWhite}).Args(Var<&S::GetAmount>),
      TextBox(19, {5, CT, 0, 10, 190, 18}, u"おまかせ営業中の店舗売上の一部", {12, {244, 244, 244}}),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormSalesReport",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::JingleSalesReport, 10},
                                   .firstFocus = 3});

}  // namespace game::layout::sales_report

namespace game {

SubFormSalesReport::SubFormSalesReport() : SubFormEx(layout::sales_report::kLayout) {}

SubFormSalesReportSub::SubFormSalesReportSub(std::vector<int> areaIds, const std::vector<int>& shares)
    : Notice({.fixedAt = FIXED_SPAN}), areaIds_(std::move(areaIds)) {
    // Set in the body because it belongs to a base class, which an initializer list can't reach.
    shareSales_ = SumOf(shares);
}

bool SubFormSalesReportSub::Init() {
    InitClerkList();
    return SubFormSalesReport::Init();
}

/// The best five of one store, or the best one of each of several. As the same people work in many of them,
/// whoever stands there already comes last.
void SubFormSalesReportSub::InitClerkList() {
    clerk_l.clear();
    const std::size_t most = areaIds_.size() == 1 ? 5 : 1;
    for (const int areaId : areaIds_) {
        const int mapId = MapManager::GetMapId(Data::areaData[areaId]);
        if (mapId == -1) continue;
        // Asks for as many clerks as there are and not just for the number needed, so that there
        // is someone to fall back on. If two stores both have A as their best, the first shows A,
        // and the list A, B of the second becomes B, A and gives B. A store with A alone shows A
        // again.
        std::vector<Ref<Clerk>> clerks = report::BestClerks(mapId, Data::clerkData.Size(), false);
        std::stable_partition(clerks.begin(), clerks.end(), [this](const Ref<Clerk>& clerk) {
            return std::ranges::none_of(
                clerk_l, [&](const Ref<Clerk>& shown) { return shown->cl_data_id == clerk->cl_data_id; });
        });
        std::copy_n(clerks.begin(), std::min(clerks.size(), most), std::back_inserter(clerk_l));
    }
}

void SubFormSalesReportSub::OnFinish() {
    MapManager::ReceiveShares(shareSales_);
    canvas_().ClearKeyBuffer();
}

void SubFormSalesReportSub::OnDrawClerk(const OnDrawData& data) {
    // Converted before the subtraction, so that an empty list gives -1 and a step of 0. In the
    // width of 140, five clerks have 4 gaps of 35, cut to 28, and the first stands 56 left of the
    // middle. Eight would stand 20 apart.
    const int gaps = static_cast<int>(clerk_l.size()) - 1;
    const int step = gaps > 0 ? std::min(data.width_ / gaps, 28) : 0;
    report::DrawClerks(data.g_, clerk_l, data.x_ + data.width_ / 2 - gaps * step / 2, data.y_, step,
                       R::Body::HAPPY_D_U, BodySet::GetFrame(R::Body::HAPPY_D_U, frame_, true));
}

}  // namespace game

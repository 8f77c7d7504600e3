/*
 * Congratulates the player on a sales target in a text of several pages, with some of the best
 * clerks cheering above it. Init picks the clerks and splits the text into pages before the base
 * class starts, and OnClick then turns the pages and closes the screen after the last one.
 */
#include "game/screens/report/SubFormAnnualSales.h"

#include "base/port/strings/StringUtil.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/report/Figures.h"
#include "game/store/people/BodySet.h"

namespace game::layout::annual_sales {

using S = SubFormAnnualSales;

// clang-format off
constexpr Element Confetti(short uid, short x, short y) {
  return Sprite(uid, {6, LT, x, y, 60, 60}, FxSeb::EFF_CONFETTI).Every(6);
}

constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 217}, Kit::WINDOW_BASE, u"イベント").OwnSize().Button(Key::USER1, {200, 200, 200, 200}).ScreenTouch(),
    Panel(5, {3, CT, 0, 39, 220, 170}, Win::NINE_SLICE_00).Clip(),
      Sprite(6, {5, CM, 109, 12, 218, 96}, EvSeb::EV05).Every(1),
        Confetti(13, -129, -68), Confetti(14, -66, -86), Confetti(15, -7, -84), Confetti(16, 59, -62),
      Panel(7, {5, LT, 0, -4, 220, 109}, Win::NINE_SLICE_00COVER),
        Hook(8, {7, LT, 50, 77, 110, 2}, Call<&S::OnDrawClerk>),
        Balloon(9, {7, LT, 174, 48}, u"おめでとう！"),
    TextBox(4, {3, CM, 0, 63, 200, 65}, u"<0>").Args(Var<&S::message_>).Space(1).Typed(),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormAnnualSales",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::JingleAnnualSales, 10},
                                   .right = SoftLabel::NEXT});

}  // namespace game::layout::annual_sales

namespace game {

SubFormAnnualSales::SubFormAnnualSales() : SubFormEx(layout::annual_sales::kLayout) {}

bool SubFormAnnualSalesSub::Init() {
    // At most five clerks, from all stores. Drawn 25 apart, the fifth stands 100 from the first,
    // within the hook's 110.
    clerk_l = report::BestClerks(-1, 5, true);
    InitEventText();
    return SubFormAnnualSales::Init();
}

void SubFormAnnualSalesSub::InitEventText() {
    const AnnualSalesData& reached = Data::annualSalesData[annualSalesId_];
    // Find can come back empty, for instance when no further target exists; the closing text then
    // names the target just reached.
    const AnnualSalesData* next =
        Data::annualSalesData.Find(PlayerData::GetInstance().current_annualSalesId_);
    const Text start = LT(reached.startText_, YEN(reached.requireSales_));
    const Text end = LT(reached.endText_, YEN((next ? *next : reached).requireSales_));
    // The texts may hold tabs of their own, so the number of pages depends on the data. The added
    // tab puts the closing text on a new page.
    textAry_ = StringUtil::Split(start + u"\t" + end, u"\t");
    message_ = textAry_.at(page_);
}

// No key arrives while a page is being typed.
bool SubFormAnnualSalesSub::OnClick(Key::ID keyId) {
    if (keyId != Key::USER1 && keyId != Key::SOFT2) return false;
    // With three pages, the first two presses show pages 1 and 2, and the third makes page_ 3 and
    // closes the screen.
    if (++page_ < std::ssize(textAry_)) {
        AppData::PlaySe(SoundDefine::ChangePage);
        message_ = textAry_[page_];
    } else {
        // The jingle may still be playing if the pages were turned quickly.
        apdat_->StopSe(SoundDefine::JingleAnnualSales);
        AppData::PlaySe(SoundDefine::CloseSubForm);
        Pop(false);
    }
    return false;
}

void SubFormAnnualSalesSub::OnDrawClerk(const OnDrawData& data) {
    report::DrawClerks(data.g_, clerk_l, data.x_, data.y_, 25, R::Body::HAPPY_D_U,
                       BodySet::GetFrame(R::Body::HAPPY_D_U, frame_, true));
}

}  // namespace game

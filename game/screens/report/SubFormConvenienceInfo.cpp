/*
 * Shows the state of the current store on four pages: main figures, balance, sales graph and
 * records. The constructor reads what the pages need and stores it in fields that the layout and
 * the drawing hooks use. Later, Update runs the music and the clerks' animation and lets the
 * player switch the balance between season and year, which is the one figure page that is worked
 * out again. Two clerks at most, picked at random, stand in front of the store.
 */
#include "game/screens/report/SubFormConvenienceInfo.h"

#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/resources/Seb.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/store/Topics.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"
#include "game/turn/SaveManager.h"

namespace game::layout::convenience_info {

using S = SubFormConvenienceInfo;
using T = S::TopItem;
using B = S::BalanceItem;
using R = report::Record;
constexpr Color kFrame{160, 160, 224};
constexpr Pen kName{10, kBlack, LM}, kValue{12, kBlack, RM}, kHeading{12, {0, 155, 255}};
// The number of updates for which a picture of the clerks' animation stays. StepClerks and
// OnDrawClerk must divide by the same value.
constexpr int kClerkFrameLength = 12;

// clang-format off
constexpr ListStyle kTop{.id = 1, .rows = 4, .cellW = 180, .cellH = 18, .items = Rows<&S::topItems_>, .input = false,
                         .clip = false, .drawEffect = false, .frame = kFrame, .cell = kWhite, .cellLine = kFrame};
// Takes no input and so can't scroll: its seven rows must match the seven entries made in
// UpdateBalance.
constexpr ListStyle kBalance{.rows = 7, .cellW = 180, .cellH = 15, .items = Rows<&S::balanceItems_>, .input = false,
                             .clip = false, .drawEffect = false};
// Unlike the other two lists, this one keeps its input, because there are more records than its
// seven rows can show.
constexpr ListStyle kRecords{.id = 2, .rows = 7, .cellW = 180, .cellH = 18, .items = Rows<&S::otherItems_>,
                             .selectKey = false, .drawEffect = false};

// The pages lie at the same place in the window, and the condition on the page number decides
// which one is visible.
template <int Number>
constexpr Element Page(short uid) {
  return Panel(uid, {3, CT, 0, 30, 220, 167}, Win::NINE_SLICE_03).If(Var<&S::IsPage<Number>>);
}

constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 228}, Kit::WINDOW_BASE, u"全体情報").Paged(),
    Arrows(3, 70, 16, {40, 40, 40, 0}, Com::ARW_BASE),
    Page<S::PAGE_TOP>(110),
      Panel(117, {110, CT, 0, 9, 196, 150}, Win::NINE_SLICE_00),
        List(385, {117, CB, 0, -7}, kTop),
          Image(119, {385, CM, 0, 0, 180, 18}, Win::INFO_BAR_SPSHELF),
          Group(402, {385, CM, 0, 0, 180, 18}).If(Var<&T::HasIcon>),
            Sprite(384, {402, LM, 2, 0, 16, 16}, IconSeb::ICON_COMPANY).Frame(Var<&T::topIconFrame_>),
            TextBox(138, {402, LM, 21, 0, 65, 12}, u"<0>", kName).Args(Var<&T::topItemName_>),
            TextBox(290, {402, RM, -4, 0, 90, 12}, u"<0>", kValue).Args(Var<&T::topValue_>),
          Group(404, {385, CM, 0, 0, 180, 18}).If(!Var<&T::HasIcon>),
            Line(418, {404, LT, 90, 0, 0, 17}, kFrame),
            Group(411, {404, LM, 0, 0, 90, 18}),
              TextBox(408, {411, LM, 4, 0, 43, 12}, u"<0>", kName).Args(Var<&T::topItemName_>),
              TextBox(410, {411, RM, -4, 0, 36, 12}, u"<0>", kValue).Args(Var<&T::topValue_>),
            Group(413, {404, RM, 0, 0, 90, 18}),
              TextBox(415, {413, LM, 4, 0, 43, 12}, u"<0>", kName).Args(Var<&T::topItemName2_>),
              TextBox(417, {413, RM, -4, 0, 36, 12}, u"<0>", kValue).Args(Var<&T::topValue2_>),
          TextBox(389, {385, LT, 53, 2, 46, 10}, u"入店率 UP中", {8, kWhite}).Fill({240, 96, 62}).Blink(40).If(Var<&T::showTopBalloon_>),
        Group(397, {117, CT, 0, 20, 182, 47}).Clip(),
          Image(400, {397, LT, -3, -17, 196, 85}, Ev::CHIP_BG01),
          Box(430, {397, RB, 0, 0, 112, 12}, kTeal),
          Hook(398, {397, LB}, Call<&S::OnDrawClerk>),
          TextBox(388, {397, RB, -4, 0, 122, 12}, u"<0>の店舗", {8, kWhite, RM}).Args(Var<&S::areaName_>).Outline(kBlack),
        TextBox(128, {117, CT, 0, 3, 141, 14}, u"<0>", kHeading).Args(Var<&S::storeName_>),
        Sprite(386, {117, RT, 0, -1, 22, 22}, IconSeb::COMPANY_SCORE_LARGE).Frame(1),
          Number(396, {386, CM, 0, 1}, NumSeb::NUM_8X10, CM, Var<&S::rank_>).Pic(Num::NUM_8X10_Y),
    Page<S::PAGE_BALANCE>(197),
      Panel(199, {197, CT, 0, 6, 196, 18}, Win::NINE_SLICE_00),
        TextBox(203, {199, CM, 0, 0, 96, 17}, u"<0> の収支情報", kHeading).Args(Var<&S::typeName_>),
        Image(379, {199, LM, 36, 0, 13, 12}, Icon::CONVENIENCE),
      Panel(205, {197, CT, 0, 26, 196, 136}, Win::NINE_SLICE_00),
        Panel(209, {205, CB, 0, -4, 188, 20}, Win::INFO_BAR_01),
          Sprite(211, {209, LM, 7, 0, 14, 14}, IconSeb::REGI_ICON).Frame(17),
          TextBox(213, {209, LM, 23, 0, 60, 12}, u"利益", kName),
          TextBox(382, {209, RM, -7, 0, 78, 12}, u"<0>", kValue).Args(Var<&S::balanceProfitText_>),
        List(375, {205, CT, 0, 5}, kBalance),
          TextBox(229, {375, LM, 18, 0, 70, 10}, u"<0>", kName).Args(Var<&B::balanceItemName_>),
          Line(377, {375, CB, 8, -1, 164, 0}, {218, 218, 218}),
          Sprite(380, {375, LM, 1, 0, 16, 16}, IconSeb::ICON_COMPANY).Frame(Var<&B::balanceIconFrame_>).If(Var<&B::HasIcon>),
          TextBox(381, {375, RM, -4, 0, 78, 12}, u"<0>", {12, kBlack, RT}).Args(Var<&B::balanceValueText_>),
    Page<S::PAGE_GRAPH>(150),
      Panel(152, {150, CT, 0, 6, 196, 22}, Win::NINE_SLICE_00),
        Image(154, {152, LM, 10, 0, 13, 12}, Icon::CONVENIENCE),
        TextBox(156, {152, CM, 0, 0, 113, 17}, u"売上推移", kHeading),
      Panel(158, {150, CT, 0, 32, 196, 128}, Win::NINE_SLICE_00),
        Image(195, {158, CM, 0, -1, 140, 100}, Com::MONTHLY_GRAPH).Draw(Call<&S::OnDrawGraph>),
    Page<S::PAGE_OTHER>(237),
      Panel(245, {237, CT, 0, 26, 196, 136}, Win::NINE_SLICE_00),
        List(390, {245, CM}, kRecords),
          Image(247, {390, CM, 0, 0, 180, 18}, Win::INFO_BAR_SPSHELF),
            Box(391, {247, LM, 0, 0, 80, 16}, {38, 136, 230}),
              TextBox(251, {391, CM, 0, 0, 78, 12}, u"<0>", {10, kWhite}).Args(Var<&R::name_>),
            TextBox(392, {247, RM, -4, 0, 89, 12}, u"<0>", {12, {80, 80, 80}, RM}).Args(Var<&R::value_>),
          Hook(401, {390, LT, 81, 0, 10, 10}, Call<&S::OnDrawOtherIcon>).If(Var<&R::hasAwards_>),
      Panel(393, {237, CT, 0, 6, 196, 18}, Win::NINE_SLICE_00),
        TextBox(394, {393, CM, 0, 0, 146, 17}, u"<0>の記録", {11, {0, 156, 255}}).Args(Var<&S::storeName_>),
        Image(395, {393, LM, 12, 0, 13, 12}, Icon::CONVENIENCE),
    Panel(355, {3, LT, 11, 200, 220, 22}, Win::NINE_SLICE_00),
      TextBox(356, {355, LM, 32, 0, 158, 11}, u"でほかの情報を確認できます。", {11, kBlack, LM}),
      Group(362, {355, LT, 194, 2, 34, 24}).Clip(),
        Sprite(361, {362, LT, 2, 3, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(18),
      Sprite(363, {355, LT, 189, 19, 14, 14}, WinSeb::WINDOW_TALK_01).Frame(1),
      Sprite(368, {355, LT, 12, 4, 15, 15}, IconSeb::JOB_ICON).Frame(13),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormConvenienceInfo", .elements = kElements});

}  // namespace game::layout::convenience_info

namespace game {

SubFormConvenienceInfo::SubFormConvenienceInfo() : SubFormEx(layout::convenience_info::kLayout) {
    maxPage_ = PAGE_MAX;
}

// The game stands still while this is open, so all pages are read at once.
SubFormConvenienceInfoSub::SubFormConvenienceInfoSub() : selectMapId_(S::CurrentMapId) {
    storeName_ = S::strName();
    rank_ = S::Rank;
    // If the area isn't found, areaName_ keeps its initial value.
    if (const AreaData* area = Data::areaData.Find(PlayerData::GetInstance().GetAreaId(selectMapId_)))
        areaName_ = area->name_;
    if (Config::DEBUG && !Config::PTW)
        Log::Info(SaveManager::IsSecondDataExist()
                      ? Concat(S::Lap(), u"周目(", S::System::ClearCount(), u"周目の引き継ぎﾃﾞｰﾀがあります)")
                      : Concat(S::Lap(), u"周目(引き継ぎﾃﾞｰﾀはありません)"));
    UpdateTop();
    UpdateBalance();
    CalculateSales();
    otherItems_ = report::StoreRecords();

    clerk_l = HumanManager::GetInstance().GetClerkList(selectMapId_, false, false, true);
    // Shuffling before the cut makes the choice random; the other way round, the same first two
    // would merely swap places.
    MyExtensions::Shuffle(clerk_l);
    // The minimum matters for a store with fewer than two clerks: a plain resize to 2 would add
    // empty entries.
    clerk_l.resize(std::min<std::size_t>(clerk_l.size(), 2));
}

// Fills the four rows of the first page. A row with an icon has one name and value over its full
// width, while -1 as the icon goes with two pairs side by side; the layout chooses between the two
// forms by HasIcon.
void SubFormConvenienceInfoSub::UpdateTop() {
    const PlayerData& p = PlayerData::GetInstance();
    // As a month, -1 asks for the whole year, here and in GetReportValue.
    const std::int64_t sales = p.GetMonthlyReportInfo(p.REPORTTYPE_BENEFIT, p.REPORT_PLUS, -1, selectMapId_);
    // The count for -1 comes first and the current month's follows in brackets: 240 and 15 give
    // "240人(15)".
    const Text visits = LT(u"<0>人", Comma(p.GetCustomerComeNum(-1, selectMapId_))) + u"(" +
                        Comma(p.GetCustomerComeNum(S::Month, selectMapId_)) + u")";
    const Text clerks = LT(u"<0>人", Comma(HumanManager::GetInstance().GetClerkInContractNum()));
    topItems_ = {
        {8, u"年間売上", YEN(sales)},
        {3, u"来店者(本日)", visits, nullptr, nullptr, p.customerEnterStoreRateOffset_ > 0},
        {-1, u"店員数", clerks, u"棚の魅力", Comma(p.shelfTotalCharm_.at(selectMapId_))},
        {-1, u"評判", Comma(Topics::GetMapTopic(selectMapId_)), u"接客",
         Comma(p.clerkTotalWill_.at(selectMapId_))},
    };
}

// Builds the balance for the period in selectType_. It is called once from the constructor and
// again after a switch, and it replaces the rows, the profit and the heading together so that they
// belong to the same period.
void SubFormConvenienceInfoSub::UpdateBalance() {
    using P = PlayerData;
    std::int64_t profit = 0;
    // Adds the amount to the profit while making the row, so a row can't be shown without being
    // counted. Costs are passed in negated: sales of 500 and salaries of 200 give 500 - 200 = 300.
    const auto row = [&](int icon, const Text& name, std::int64_t amount) {
        profit += amount;
        return BalanceItem{icon, name, GetReportValueText(amount)};
    };
    balanceItems_ = {
        row(1, u"売上（商品）", GetReportValue(P::REPORTTYPE_PRODUCT, P::REPORT_PLUS)),
        row(0, u"売上（施設）", GetReportValue(P::REPORTTYPE_BUILDING, P::REPORT_PLUS)),
        row(13, u"入荷（設置時）", -GetReportValue(P::REPORTTYPE_PRODUCT_INIT, P::REPORT_MINUS)),
        row(-1, u"入荷（その他）", -GetReportValue(P::REPORTTYPE_PRODUCT, P::REPORT_MINUS)),
        row(4, u"給与", -GetClerkUpkeep()),
        row(5, u"設備維持費", -GetReportValue(P::REPORTTYPE_BUILDING, P::REPORT_MINUS)),
        row(7, u"宣伝", -GetReportValue(P::REPORTTYPE_PR, P::REPORT_MINUS)),
    };
    // Must come after the rows, since the profit is complete only when the last of them has been
    // made.
    balanceProfitText_ = GetReportValueText(profit);
    typeName_ = selectType_ == TYPE_MONTHLY ? CElapsedTime::GetSeasonText() : LT(u"年間");
}

std::int64_t SubFormConvenienceInfoSub::GetReportValue(int reportType, int signType) const {
    const int month = selectType_ == TYPE_MONTHLY ? S::Month() : -1;
    return PlayerData::GetInstance().GetMonthlyReportInfo(reportType, signType, month, selectMapId_);
}

/// This month's salaries count before they are paid.
std::int64_t SubFormConvenienceInfoSub::GetClerkUpkeep() const {
    // The sum starts with the current salaries, which is the whole answer for the season.
    std::int64_t sum = HumanManager::GetInstance().GetClerkMonthlySalary();
    // For the year, the months already past are added from the books. In month 2 these are 0 and
    // 1; the current month is left out, as its salaries are in the sum already.
    for (int month = 0; selectType_ == TYPE_ANNUAL && month < S::Month; ++month) {
        sum += PlayerData::GetInstance().GetMonthlyReportInfo(PlayerData::REPORTTYPE_CLERK,
                                                              PlayerData::REPORT_MINUS, month, selectMapId_);
    }
    return sum;
}

Text SubFormConvenienceInfoSub::GetReportValueText(std::int64_t value) {
    // Blue for a gain, red for a loss and dark grey for zero. The tags are part of the text, so
    // the result is for a text box that understands them.
    const Text tag = value > 0   ? Text(u"<co=4040ff>")
                     : value < 0 ? Text(u"<co=ff4040>")
                                 : Text(u"<co=202020>");
    return tag + YEN(value) + u"</co>";
}

// Prepares the bars of the graph from the monthly sales. It appends to bars_, so a second call
// would double the graph unless the list were cleared first.
void SubFormConvenienceInfoSub::CalculateSales() {
    const std::vector<MonthFigures> months = ThreeYearFigures();
    // The maximum needs at least one month, as it is undefined for an empty list. The floor of 0
    // keeps a negative best away from BarHeight.
    const std::int64_t best =
        std::max<std::int64_t>(std::ranges::max(months, {}, &MonthFigures::sales).sales, 0);
    for (const MonthFigures& month : months) {
        const int height = report::BarHeight(month.sales, best);
        // The link to a bar is red unless the bar is higher than the one before: for heights of
        // 40, 40 and 50, the second link is red and the third isn't. Heights are compared, not
        // sales, so a rise too small to change the height counts as none.
        bars_.push_back({.height = height, .isLinkRed = !bars_.empty() && bars_.back().height >= height});
    }
}

bool SubFormConvenienceInfoSub::Update() {
    SubFormConvenienceInfo::Update();
    // The base class may have finished the screen just now, and then neither music nor animation
    // should go on.
    if (IsFinished()) return true;
    if (frame_ == 1) music_.Play(SoundDefine::BgmConvenienceInfo);
    StepClerks();
    // The switch is offered on the balance page alone, since the other pages don't depend on
    // selectType_.
    defaultSoftId1_ = pageNum_ == PAGE_BALANCE ? SoftLabel::KIRIKAE : SoftLabel::NONE;
    if (IsPushSoftLabel(SoftLabel::KIRIKAE)) {
        AppData::PlaySe(SoundDefine::Switch);
        selectType_ = selectType_ == TYPE_MONTHLY ? TYPE_ANNUAL : TYPE_MONTHLY;
        // The texts were made for the old period and have to be built anew.
        UpdateBalance();
    }
    return true;
}

void SubFormConvenienceInfoSub::UpdatePage() {
    Trace(u"Update page ", pageNum_);
    AppData::PlaySe(SoundDefine::ChangePage);
    SubFormConvenienceInfo::UpdatePage();
}

void SubFormConvenienceInfoSub::OnFinish() {
    // Ends the music that Update started on the first frame.
    music_.End();
}

// Used for both timing and drawing, so the length of a round fits the animation that is shown.
int SubFormConvenienceInfoSub::GetClerkSeb() const {
    return isClerkBow_ ? R::Body::BOW_D_U : R::Body::STAND_D_U;
}

/// They stand for some rounds, bow once, and so on.
void SubFormConvenienceInfoSub::StepClerks() {
    const Ref<Seb>& seb = Res::GetSeb(static_cast<layout::BodySeb::Id>(GetClerkSeb()));
    // clerkFrame_ counts updates, and the division gives the picture: with 4 pictures a round
    // takes 48 updates. Without the animation's data one picture is assumed, so a round takes 12
    // and the code goes on.
    if (++clerkFrame_ / layout::convenience_info::kClerkFrameLength < (seb ? seb->GetMaxFrame() : 1)) return;
    clerkFrame_ = 0;
    // A standing round has ended and some are left. From a count of 5, the fifth such end brings
    // it to 0 and starts the bow.
    if (!isClerkBow_ && clerkBowCount_ != 0) {
        isClerkBow_ = --clerkBowCount_ == 0;
    } else {
        // Reached after a bow, or while standing with a count of 0, which would otherwise fall
        // below zero. Drawing a new number keeps the bows from coming at a regular beat.
        clerkBowCount_ = 5 + Util::Random(10);
        isClerkBow_ = false;
    }
}

void SubFormConvenienceInfoSub::OnDrawClerk(const OnDrawData& data) {
    // The two clerks stand 21 apart. StepClerks sets the counter back to 0 whenever it may change
    // the animation, so a new one begins with its first picture.
    report::DrawClerks(data.g_, clerk_l, data.x_ + 30, data.y_ + 3, 21, GetClerkSeb(),
                       clerkFrame_ / layout::convenience_info::kClerkFrameLength);
}

void SubFormConvenienceInfoSub::OnDrawGraph(const OnDrawData& data) {
    report::DrawGraph(data, bars_);
}

/// Those that haven't been won are faint.
void SubFormConvenienceInfoSub::OnDrawOtherIcon(const OnDrawData& data) {
    const ResourceManager& icons = *Res::GetPackage(SheetPackage(layout::IconSeb::ACHIEVEMENT_SMALL));
    int x = data.x_ + 2;
    for (const SpecialRewardData& award : Data::specialRewardData) {
        // An award without a picture is passed over before x moves, so it leaves no gap in the
        // row.
        if (award.sebFrame_ < 0) continue;
        // The strength of the additive drawing tells the two states apart: 255 for a won award, 30
        // for one still open.
        data.g_.SetRenderMode(Graphics::OP_ADD, award.isFinish() ? 255 : 30);
        SebImage::Draw(icons, data.g_, x, data.y_ + 3, layout::IconSeb::ACHIEVEMENT_SMALL, award.sebFrame_);
        // The icons start 13 pixels apart, at 2, 15 and 28 from the hook's left edge.
        x += 13;
    }
    // Back to the default mode, or whatever is drawn next would take on the strength of the last
    // award.
    data.g_.SetRenderMode();
}

}  // namespace game

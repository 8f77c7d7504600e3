// The table of the game menu, and what it shows around its rows.
#include "game/screens/menu/SubFormGameMenu.h"

#include "base/types/Graph.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/boot/SubFormStatusBar.h"
#include "game/shell/Easing.h"
#include "game/shell/GameView.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/store/AppDraw.h"
#include "game/store/business/PRManager.h"
#include "game/store/goals/RegularRewardManager.h"
#include "game/store/people/BodySet.h"
#include "resid/compe.h"

namespace game::layout::game_menu {

using S = SubFormGameMenu;
using R = S::Row;
// Describes the game menu as a table of elements and works out each frame where its columns and
// the card at the bottom go. The table reads members of the form and of its rows through Var, so
// the code below it mostly fills those members and leaves the drawing to the base class. Draw
// first settles the positions, then moves the cards, then draws the table and last the tutorial's
// arrow. The init methods fill the goals, the campaign and the bonus card from the player's data.
// Column positions are relative to the menu's group, not to the screen.
constexpr int kMenuGroup = 112, kMenuHeight = 200, kMenuLift = 21;
// kCampaignHeight covers the campaign panel and the note above it: 55 for the panel, 2 for its
// distance from the edge and 18 for the note make 75. Change it along with those elements.
constexpr int kCardWidth = 200, kCardHeight = 64, kCampaignHeight = 75;
constexpr int kGap = 2, kColumnTop = SubFormStatusBar::CLOCK_HEIGHT + kGap;  // of the columns
constexpr Pen kTitle{12, kWhite, LM}, kCount{8, kWhite}, kLevel{8};
constexpr auto kAlpha = Var<&R::alpha_>;
// The cell height must be the MAINMENU_HEIGHT that UpdateMenuPosition and DrawTutorial multiply
// by, or the second column and the arrow would miss their rows.
constexpr ListStyle kMain{.rows = 5,
                          .cellW = 86,
                          .cellH = S::MAINMENU_HEIGHT,
                          .items = Rows<&S::mainRows_>,
                          .oneTouch = true,
                          .effectSize = 0};
// Touch ids start at SUBMENU_STARTID here, while the main list keeps the default start, as both
// lists can be on the screen at once.
constexpr ListStyle kSub{.id = 1,
                         .rows = 6,
                         .cellW = S::SUBMENU_WIDTH,
                         .cellH = S::SUBMENU_HEIGHT,
                         .items = Rows<&S::subRows_>,
                         .firstTouchId = S::SUBMENU_STARTID,
                         .oneTouch = true,
                         .effectSize = 0};
// There are three cells however many customers wait, so OnDrawCustomer has to leave the surplus
// ones empty. Without clipping, figures may reach beyond their cell.
constexpr ListStyle kCards{
    .id = 2, .columns = 3, .cellW = 59, .cellH = 63, .count = 3, .input = false, .clip = false};

// The slot is a template argument because Var needs its index at compile time. Slots lie 40 pixels
// apart, so their left edges are at 17, 57, 97 and 137.
template <int I>
constexpr Element PrProduct(short uid) {
    return Sprite(uid, {169, LT, 17 + 40 * I, 18, 38, 24}, ProductSeb::PRODUCTIMG)
        .Pic(Var<&S::prImgId_, I>, 0)
        .Frame(Var<&S::prSebFrame_, I>);
}
template <int I>
constexpr Element PrLevel(short uid) {
    // Shows the level against the store's rank, such as "Lv.3/5". The first part comes ready-made
    // from UpdatePrInfo, which also turns the text on for a filled slot.
    return TextBox(uid, {169, LT, 17 + 40 * I, 41, 32, 11}, u"<0>/<1>", kLevel)
        .Args(Var<&S::prLevel_, I>, Var<&S::prRank_>)
        .Tint(Var<&S::prLvColor_, I>)
        .Outline(kWhite)
        .Fill(kWhite)
        .If(Var<&S::showPrLv_, I>);
}

// clang-format off
constexpr Element kElements[] = {
  Box(111, kScreen, kDark).Alpha(48).Early(),
  Group(164, {2, RT, 0, 81, 69, 30}),
    Panel(167, {164, RM, 4, 1, 73, 34}, Win::NINE_SLICE_03B),
    Sprite(165, {164, RT, 4, 0, 37, 30}, IconSeb::WEATHER_MEDIUM).Frame(Var<&S::weatherFrame_>),
    TextBox(166, {164, RB, -31, -14, 32, 12}, u"景気：", {9, kWhite, LM}).Outline(kDark),
    TextBox(168, {164, RB, -35, -1, 31, 12}, u"<0>", {9, kWhite, RM}).Args(Var<&S::businessText_>).Outline(kDark),
  Group(30, {2, RT, 0, 41, 119, 38}).Clip(),
    Image(36, {30, LT, 0, 0, 156, 38}, Ui::COMPE_BG).Button(Key::USER2),
      Sprite(38, {36, LT, 64, -7, 36, 45}, Res::RESCOMPE_SEB::PAPER_01).Every(8),
      Image(37, {36, LT, 66, -9, 36, 45}, Ui::DESK_001).Draw(Call<&S::OnDrawClerk>),
      Sprite(155, {36, LT, 33, 11, 26, 25}, IconSeb::ICON_RIVALBATTLE).Frame(Var<&S::areaGoalFrame_, 0>).If(Var<&S::showGoalStar_, 0>),
      Sprite(157, {36, LT, 63, 11, 26, 25}, IconSeb::ICON_RIVALBATTLE).Frame(Var<&S::areaGoalFrame_, 1>).If(Var<&S::showGoalStar_, 1>),
      Sprite(158, {36, LT, 16, 38, 36, 45}, ComSeb::FIGURE_CLERK).Flip().Every(8),
      TextBox(31, {36, LT, 18, 2, 71, 10}, u"地域の目標", {10, kBlack, LT}).Outline({254, 254, 254}),
      Sprite(159, {36, LT, 96, 10, 21, 27}, ComSeb::CHARA_SECRETARY3),
      Sprite(198, {36, LT, 2, 0, 14, 14}, IconSeb::ICON_PITOGRAPH).Frame(15).Blink(30),
      Box(199, {36, LT, 0, 0, 119, 38}, kDark).Alpha(96).If(Var<&S::arePanelsShut_>),
  Image(113, {2, CB, 0, 8, 200, kCardHeight}, Win::CARD_FRME_00).Y(Var<&S::cardFrameY_>).If(!Var<&S::showPR_>).Early(),
    TextBox(123, {113, CT, 0, 3, 149, 10}, u"<0>", {10, kWhite}).Args(Var<&S::nextBonusNum_>),
    List(149, {113, CM}, kCards).If(Var<&S::ShowsWaiting>),
      Sprite(151, {149, CM, 0, 4, 34, 42}, IconSeb::CARD_00).Draw(Call<&S::OnDrawCustomer>),
    Panel(147, {113, LT, -13, -10, 42, 17}, Win::NINE_SLICE_05).Lying(158, -17).Button(CUSTOM_KEY_ID::LOG, {5, 5, 5, 5}),
      Label(148, {147, CM}, u"ログ", {10}),
      Box(202, {147, LT, 0, 0, 42, 17}, kDark).Alpha(96).If(Var<&S::arePanelsShut_>),
  Panel(169, {2, CB, 0, -2, 227, 55}, Win::NINE_SLICE_13).If(Var<&S::showPR_>),
    TextBox(178, {169, LT, 13, 4, 120, 16}, u"<0>", {10, kWhite, LM}).Args(Var<&S::prName_>).Outline(kBlack),
    TextBox(176, {169, RT, -6, 4, 73, 16}, u"<0>", {10, kWhite, RM}).Args(Var<&S::prCost_>),
    PrProduct<0>(174), PrProduct<1>(182), PrProduct<2>(184), PrProduct<3>(186),
    PrLevel<0>(175), PrLevel<1>(188), PrLevel<2>(190), PrLevel<3>(192),
    TextBox(197, {169, RT, -6, 21, 45, 12}, u"<0>", {10, kWhite, RT}).Args(Var<&S::prMonthText_>),
    Box(200, {169, LT, 23, -18, 200, 18}, kDark).Y(Var<&S::prUpdateY_>).Alpha(Var<&S::prUpdateAlpha_>).If(Var<&S::showPrUpdate_>),
      Image(196, {200, LM, 15, -1, 12, 12}, Icon::ICON_CALLOUT_01).Mode(Fade).AlphaOf(200),
      TextBox(201, {200, LM, 31, 0, 155, 12}, u"宣伝活動を見直してみませんか？", {9, kWhite, LM}).AlphaOf(200),
  Group(kMenuGroup, {2, LM, 0, -kMenuLift, 256, kMenuHeight}).Early(),
    List(4, {112, LT}, kMain).X(Var<&S::mainDispX_>).Y(Var<&S::mainDispY_>),
      Sprite(26, {4, CT, 0, 0, 86, 30}, UiSeb::BUTTON09).Frame(Var<&R::buttonFrame_>).Mode(Replace).Alpha(kAlpha),
        TextBox(6, {26, LT, 31, 8, 60, 14}, u"<0>", kTitle).Args(Var<&R::name_>).Shadow(kBlack).Alpha(kAlpha),
        Sprite(25, {26, LT, 4, 5, 24, 24}, UiSeb::MENU_ICON01).Sheet(Var<&R::iconSeb_>).Frame(Var<&R::iconFrame_>).Alpha(kAlpha),
        Sprite(18, {25, LT, -1, -2, 24, 12}, GameSeb::NEWMARK00).Every(1).Alpha(kAlpha).If(Var<&R::showNew_>),
        Panel(161, {26, LT, 22, 0, 12, 12}, Win::NINE_SLICE_05).Alpha(kAlpha).If(Var<&R::ShowsNum>),
          TextBox(163, {161, LT, -1, 0, 14, 12}, u"<0>", kCount).Args(Var<&R::num_>).Outline(kInk),
        Image(62, {26, LT, 74, -1, 12, 12}, Icon::ICON_CALLOUT_01).Alpha(kAlpha).If(Var<&R::showCallout_>),
    List(10, {112, LT}, kSub).X(Var<&S::subDispX_>).Y(Var<&S::subDispY_>).If(Var<&S::showSubMenu_>),
      Sprite(27, {10, LT, 0, 0, 125, 26}, UiSeb::BUTTON09_01).Frame(Var<&R::buttonFrame_>).Mode(Replace).Alpha(kAlpha),
        TextBox(12, {27, LT, 10, 5, 107, 16}, u"<0>", {12, kWhite}).Args(Var<&R::name_>).Outline(kBlack).Alpha(kAlpha),
        Panel(67, {27, LT, 0, 0, 12, 12}, Win::NINE_SLICE_05).Alpha(kAlpha).If(Var<&R::ShowsNum>),
          TextBox(65, {67, LT, -1, 0, 14, 12}, u"<0>", kCount).Args(Var<&R::num_>).Outline(kInk),
        Sprite(107, {27, LT, 9, 0, 24, 12}, GameSeb::NEWMARK00).Every(1).Alpha(kAlpha).If(Var<&R::showNew_>),
};
// The groups slide in from the sides: the weather starts 70 pixels to the right, just past its own
// width of 69. The last key of each repeats the group's place in kElements, so both must change
// together; the -21 of group 112 is also -kMenuLift.
constexpr KeyFrame kKeys[] = {
  Hold(164, 0).At(70, 81),    Ease(164, 1, 12).At(0, 81),
  Hold(30, 0).At(30, 41),     Glide(30, 1, 9).At(0, 41),
  Hold(112, 0).At(-23, -21),  Glide(112, 1, 7).At(0, -21),
};
// clang-format on
constexpr MyFrameEvent kEvents[] = {{.frame = 29, .id = S::Fixed}};
// With 30 frames the event at frame 29 falls on the last one, so the two numbers belong together.
// The first focus, 4, is the id of the main list in kElements.
constexpr Layout kLayout = For<S>({.name = u"SubFormGameMenu",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 30,
                                   .left = SoftLabel::SITE,
                                   .firstFocus = 4});

}  // namespace game::layout::game_menu

namespace game {

SubFormGameMenu::SubFormGameMenu() : SubFormEx(layout::game_menu::kLayout) {}

// --- As it opens -------------------------------------------------------------------------------------------

void SubFormGameMenuSub::InitAreaGoal() {
    // Without an area for the current map the goals stay as they were.
    const AreaData* area = Data::areaData.Find(PlayerData::GetInstance().GetAreaId(S::CurrentMapId));
    if (!area) return;
    // Slot 0 is the sales goal and slot 1 the win over the rival, the order in which the two star
    // sprites read them. An area with no sales target, or with -1 for its rival, hides that star.
    showGoalStar_ = {area->annualSales_ >= 1, area->rival_ != -1};
    areaGoalFrame_ = {area->goal_passed_[AreaData::SALES], area->goal_passed_[AreaData::RIVAL_WIN]};
}

void SubFormGameMenuSub::UpdatePrInfo() {
    constexpr Color kCanRise{0, 0, 0}, kAtRank{0, 176, 80};
    const PRManager& pr = PRManager::GetInstance();
    // Without a promotion selected for the current month nothing on the panel is changed.
    const PromoteData* promotion = Data::promoteData.Find(pr.GetSelectedPR(PRManager::MONTH::CURRENT));
    if (!promotion) return;
    prRank_ = S::Rank;
    prName_ = LT(u"<0>で宣伝する", promotion->name_);
    std::int64_t cost = 0;
    for (std::size_t i = 0; i < PRManager::kSlots; ++i) {
        const ProductData* product = Data::productData.Find(pr.productIds[PRManager::MONTH::CURRENT][i]);
        if (!product) continue;
        // The cost is counted per filled slot: a promotion at 500 a month with three products
        // comes to 1500. Empty slots are skipped above and add nothing.
        cost += promotion->monthlyCost_;
        prImgId_[i] = product->img_;
        prSebFrame_[i] = product->GetSebFrame();
        showPrLv_[i] = true;
        prLevel_[i] = LT(u"Lv.<0>", product->lv_);
        // At rank 5 a product of level 4 is written in black, as it can still rise, and one of
        // level 5 or more in green.
        prLvColor_[i] = product->lv_ < prRank_ ? kCanRise : kAtRank;
    }
    prCost_ = YEN(cost);
    // The stored number of months starts at 0, so the first month reads as 1.
    prMonthText_ = LT(u"<0>度実施", pr.elapsedMonth_ + 1);
    // The hint to rethink the campaign needs both a full year of running and spring, so a campaign
    // that completes its year in summer gets it the next spring.
    showPrUpdate_ =
        pr.elapsedMonth_ >= kMonths && CElapsedTime::GetSeasonId() == CElapsedTime::SEASON_ID::SPRING;
}

void SubFormGameMenuSub::InitBonusCard() {
    const auto waiting = std::ssize(PlayerData::GetInstance().customer_regularBonus_queue_l_);
    const auto missing = RegularRewardManager::CUSTOMERS_PER_BONUS - waiting;
    showRegularBonus_ = waiting > 0;
    // The test for a reached bonus comes first, so a queue longer than needed doesn't show a
    // negative number. If a bonus took 10 customers, 7 waiting would give 3 to go.
    nextBonusNum_ = missing <= 0   ? LT(u"ボーナス条件を達成しました！")
                    : waiting == 0 ? LT(u"お客さんのこだわりを実現していこう")
                                   : LT(u"ボーナスまであと<0>人", missing);
}

// --- Each frame --------------------------------------------------------------------------------------------

void SubFormGameMenuSub::Draw(Graphics& g) {
    if (IsUnderAnother()) return;
    // Both updates must come before the base class draws, because the table reads the members they
    // write. They are skipped while the menu is hidden, so the card's movement pauses too.
    UpdateMenuPosition();
    AnimateCards();
    SubFormGameMenu::Draw(g);
    if (InTutorial()) DrawTutorial(g);
}

/// It has no window to hide: all of it goes once the next screen stands.
bool SubFormGameMenuSub::IsUnderAnother() const {
    // A form without a manager counts as hidden, which also guards the calls on the manager below.
    if (!formManager_) return true;
    if (IsTop()) return false;
    const Ref<SubFormEx> top = As<SubFormEx>(formMan_->GetTopForm());
    // Under another screen the menu is still drawn just while it lies directly below the top one,
    // that screen has opening and closing effects, and speed has no priority. With three forms
    // open index 3 - 2 = 1 is looked at, so a menu at index 0 is hidden. The cast may give null,
    // hence the test of top.
    return IsSpeedPriority || (top && top->isNotEffectStartOrEnd_) ||
           formMan_->GetForm(formMan_->GetFormsNum() - 2) != this;
}

/// Below the edge of the screen, which the customers on the card stand on. Without any only its headline
/// shows, and where there is room for more neither beside the columns nor below them.
int SubFormGameMenuSub::GetCardRest() const {
    using namespace layout::game_menu;
    constexpr int kCustomers = 9, kHeadline = 47;
    const int width = MAINMENU_WIDTH + (showSubMenu_ ? SUBMENU_WIDTH : 0);
    const auto entries = showSubMenu_ ? std::ssize(subRows_) : 0;
    // The columns stand side by side, so the taller one decides. A closed second column counts as
    // no entries.
    const int height = std::max(MAINMENU_HEIGHT * static_cast<int>(mainRows_.size()),
                                SUBMENU_HEIGHT * static_cast<int>(entries));
    // Either kind of room is enough. At a game width of 480 the card leaves (480 - 200) / 2 = 140
    // pixels on each side, which columns up to 140 wide fit into. Otherwise the taller column must
    // end above the card's visible part, 64 - 9 = 55 pixels.
    const bool hasRoom = width <= (GetGameWidth() - kCardWidth) / 2 ||
                         height <= GetGameHeight() - kColumnTop - kGap - (kCardHeight - kCustomers);
    return showRegularBonus_ && hasRoom ? kCustomers : kHeadline;
}

/// The menu stands between the clock and the card at the bottom. In an upright window the column of entries
/// begins beside its row, if it has room there, else beside the first row.
void SubFormGameMenuSub::UpdateMenuPosition() {
    using namespace layout::game_menu;
    const bool lying = IsLandscape_();
    // Repeats by hand where the table puts group 112: centred, then lifted. At a height of 320
    // that is (320 - 200) / 2 - 21 = 39. Everything below subtracts it to get from the screen to
    // the group, so top may well be negative.
    const int groupTop = (GetGameHeight() - kMenuHeight) / 2 - kMenuLift;
    const int top = kColumnTop - groupTop;
    // The furthest down a column may start and still end above a card of that height. For a height
    // of 320, a card of 75 and five rows of 30 it gives 320 - 75 - 39 - 150 = 56.
    const auto lowest = [groupTop](int card, int height, const std::vector<Row>& rows) {
        return GetGameHeight() - card - groupTop - height * static_cast<int>(rows.size());
    };
    mainDispX_ = lying ? GameView::GetInstance()->GetBezellessSafeArea().Left : 0;
    // The outer max wins over the fit, so a column too tall for the space runs into the card and
    // not into the clock. The campaign's height is reserved whichever card is shown, so this
    // column doesn't move between the two.
    mainDispY_ =
        std::max(std::min(lying ? 20 : 50, lowest(kCampaignHeight, MAINMENU_HEIGHT, mainRows_)), top);
    subDispX_ = mainDispX_ + MAINMENU_WIDTH;
    // What the card really covers: 75 for a campaign, otherwise 55 or 17 of its 64 pixels,
    // depending on GetCardRest.
    const int card = showPR_ ? kCampaignHeight : kCardHeight - GetCardRest();
    const int beside = mainDispY_ + MAINMENU_HEIGHT * nowMainIndex_;
    const int last = lowest(card + kGap, SUBMENU_HEIGHT, subRows_);
    // With the main column at 50 and rows of 30, the fourth row gives 140. If last is 100 the
    // entries don't fit there, and they begin at 50 beside the first row.
    subDispY_ = !lying && beside <= last ? beside : std::max(std::min(mainDispY_, last), top);
}

void SubFormGameMenuSub::AnimateCards() {
    // After the opening the card follows its target by at most kPace a frame. A move from a rest
    // of 9 to one of 47 is 38 pixels, taken as 12, 12, 12 and 2.
    constexpr int kOpening = 12, kPace = 12;
    // The min holds the time at its end once the opening is over, so from then on y changes just
    // with GetCardRest.
    const int y = Easing::Linear(std::min(frame_, kOpening), kOpening, GetCardRest(), GetCardRest() + 11);
    // A column that needs the card's room pushes it down.
    cardFrameY_ = frame_ <= kOpening ? y : cardFrameY_ + std::clamp(y - cardFrameY_, -kPace, kPace);
    if (!showPR_ && prUpdateFrame_ < 0) return;
    Tick(prUpdateFrame_);
    // The note bobs in steps of one pixel, each held for four frames: -18, -19, -20, -21 and back
    // to -18 at frame 16.
    prUpdateY_ = -18 - prUpdateFrame_ / 4 % 4;
    prUpdateAlpha_ = Graph::Easing(255, 0, 10, prUpdateFrame_ - 150, 0);
}

void SubFormGameMenuSub::DrawTutorial(Graphics& g) const {
    const std::vector<Row>& rows = showSubMenu_ ? subRows_ : mainRows_;
    // Points at the first row the tutorial allows in the column now in use, the entries if they
    // are open. If none is allowed there is no arrow.
    const auto row = std::ranges::find_if(rows, [this](const Row& r) { return IsAllowed(r.id_); });
    if (row == rows.end()) return;
    const int pitch = showSubMenu_ ? SUBMENU_HEIGHT : MAINMENU_HEIGHT;
    // The arrow is drawn on the screen itself, outside the table, so the group's corner has to be
    // added to the column's relative position.
    const Rect group = GetRect(layout::game_menu::kMenuGroup);
    const int x = showSubMenu_ ? subDispX_ + SUBMENU_WIDTH - 35 : mainDispX_ + MAINMENU_WIDTH;
    // Half a pitch brings the arrow to the middle of the row: for the third row at a pitch of 30
    // that is 60 + 15 = 75 below the column's top.
    const int y =
        (showSubMenu_ ? subDispY_ : mainDispY_) + pitch * static_cast<int>(row - rows.begin()) + pitch / 2;
    SebImage::Draw(*Resource::icon, g, group.X + x, group.Y + y, Res::RESICON_SEB::INDUCTION_ANIME_LEFT,
                   frame_);
}

/// Not their heads alone.
bool SubFormGameMenu::ShowsWaiting() const {
    // Half of 64 is 32, so the customers show at a rest of 9 and not at 47. While the card slides
    // between the two they appear or vanish as it passes 32.
    return showRegularBonus_ && cardFrameY_ < layout::game_menu::kCardHeight / 2;
}

void SubFormGameMenuSub::OnDrawClerk(const OnDrawData& data) {
    constexpr int kAtDesk = 77;
    const PlayerData& player = PlayerData::GetInstance();
    const int clerk = player.competition_clerkInfo_[PlayerData::COMPE_CLERK::ID];
    // No clerk is assigned while the id is -1, and the desk is then left without a figure.
    if (clerk == -1) return;
    // The same pose number goes to the drawing and to BodySet::GetFrame, so that the frame belongs
    // to the pose. The 18 is the middle of the 36 pixel wide element.
    AppDraw::DrawCharacter(data.g_, AppDraw::CLERK, data.x_ + 18, data.y_ + 38, clerk, kAtDesk,
                           BodySet::GetFrame(kAtDesk, frame_, true),
                           AppDraw::UniformOf(player.competition_clerkInfo_[PlayerData::COMPE_CLERK::MAPID]));
}

void SubFormGameMenuSub::OnDrawCustomer(const OnDrawData& data) {
    constexpr int kStand = Res::RESBODY_SEB::STAND_D, kFullHeart = 2;
    const std::vector<int>& queue = PlayerData::GetInstance().customer_regularBonus_queue_l_;
    // The cell's number is the place in the queue. With two waiting the third cell stays empty,
    // heart included, and customers after the third are not shown.
    if (data.id_ >= std::ssize(queue)) return;
    AppDraw::DrawCharacter(data.g_, AppDraw::CUSTOMER, data.x_ + data.width_ / 2, data.y_ + data.height_ - 5,
                           port::At(queue, data.id_), kStand, BodySet::GetFrame(kStand, frame_, true));
    // Drawn after the customer so that the heart lies on top of the figure.
    SebImage::Draw(*Resource::icon, data.g_, data.x_ - 8, data.y_ + 3, Res::RESICON_SEB::HEARTS_SMALL,
                   kFullHeart);
}

}  // namespace game

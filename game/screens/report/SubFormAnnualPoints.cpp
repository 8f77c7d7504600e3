/*
 * Shows the year's score in five parts and then the total, as an animation steered by frame_. The
 * constructor works out the texts, the total and the high score before the first frame. Update
 * then slides the rows in, unfolds the total and celebrates, while the layout reads the changing
 * fields through Var. A tap before RESULT jumps there, and one after CONFIRM closes the screen.
 * The background music is faded out on frame 1 and back in by OnFinish.
 */
#include "game/screens/report/SubFormAnnualPoints.h"

#include "base/port/Log.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/state/Sums.h"
#include "game/store/StoreRank.h"
#include "game/store/goals/AchievementManager.h"
#include "game/store/map/MapManager.h"

#include <numeric>

namespace game::layout::annual_points {

using S = SubFormAnnualPoints;
using R = S::Row;
constexpr Color kSeparator{222, 222, 222};
// CATEGORYNUM sizes both this list and rows_. Five rows of 29 take 145 of the window's 177 pixels,
// so more parts would also need more room.
constexpr ListStyle kParts{.rows = S::CATEGORYNUM,
                           .cellW = 222,
                           .cellH = 29,
                           .items = Rows<&S::rows_>,
                           .input = false,
                           .clip = false,
                           .drawEffect = false};

// clang-format off
constexpr Element kElements[] = {
  Pattern(4, kScreen, Win::TILE_BG00).Drift(0.1f, 0),
  Window(3, {2, LT, 0, 6, 230, 177}, Win::NINE_SLICE_00),
    List(70, {3, LT, 3, 4}, kParts),
      Sprite(96, {70, LT, 22, 2, 70, 20}, UiSeb::POINT_BAR).Frame(Var<&R::barFrame_>),
      Box(69, {70, LB, 2, 0, 220, 1}, kSeparator),
      Group(24, {70, LT, 24, 0, 80, 29}).Clip(),
        TextBox(34, {24, LT, 0, 15, 80, 12}, u"<0>", {10, kHeadline, LM}).Args(Var<&R::rawPointText_>).X(Var<&R::rawPointPosX_>),
      Group(25, {70, RT, -5, 0, 103, 29}).Clip(),
        TextBox(35, {25, RT, 0, 15, 70, 12}, u"<0>", {12, kBlack, RM}).Args(Var<&R::scoreText_>).X(Var<&R::scorePosX_>).Shadow(kSeparator),
      Sprite(77, {70, LT, 4, 0, 16, 16}, IconSeb::JOB_ICON).Sheet(Var<&R::iconSheet_>).Frame(Var<&R::iconFrame_>),
      TextBox(22, {70, LT, 24, 3, 115, 12}, u"<0>", {10, kDark, LM}).Args(Var<&R::label_>),
    Group(90, {3, CT, -1, 140, 234, 45}),
      Group(53, {90, RM, -6, -1, 221, 0}).H(Var<&S::totalTextHeight_>).Clip(),
        Box(95, {53, CM, 0, 0, 222, 22}, {255, 227, 115}).Alpha(Var<&S::totalTextAlpha_>),
          Box(104, {95, CM, 0, 0, 220, 14}, kTeal).Alpha(Var<&S::totalTextAlpha_>),
        TextBox(21, {53, CM, 34, 0, 145, 21}, u"<0>", {14, kWhite, RM}).Args(Var<&S::totalScoreText_>).Outline(kDark).Alpha(Var<&S::totalTextAlpha_>),
        TextBox(75, {53, LM, 8, 0, 55, 19}, u"Total", {12, kWhite, LM}).Outline(kDark).Alpha(Var<&S::totalTextAlpha_>),
      Sprite(52, {90, LT, 201, 27, 36, 14}, ComSeb::NEW_RECORD).Every(15).If(Var<&S::showNewRecord_>),
      Label(103, {90, LT, 207, 30}, u"最佳", {12, {254, 189, 121}, LT}).Outline({120, 42, 18}).If(Var<&S::showNewRecordSC_>),
    Panel(15, {3, CT, 1, -31, 229, 36}, Ui::POINT_BAR_FRAME),
      TextBox(91, {15, CM, 0, -2, 137, 19}, u"年間総合評価", {12, kWhite}).Outline(kDark),
    Group(5, {3, CB, 0, 25, 234, 18}),
      Panel(71, {5, LT, 9, -6, 196, 22}, Win::NINE_SLICE_00),
        TextBox(6, {71, CM, -1, 0, 158, 11}, u"来年も頑張りましょう。", {11}),
        Sprite(72, {71, RT, 16, 10, 14, 14}, WinSeb::WINDOW_TALK_01).Frame(7),
      Group(67, {5, CM, 98, -1, 44, 21}).Clip(),
        Sprite(73, {67, LT, 14, 1, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(15),
};
// clang-format on
constexpr Layout kLayout = For<S>(
    {.name = u"SubFormAnnualPoints", .elements = kElements, .right = SoftLabel::NONE, .rootKey = Key::_0});

}  // namespace game::layout::annual_points

namespace game {

// The order here must be that of the figures and the score's parts in the Sub's constructor, which
// are matched by index. The numbers are the frame in POINT_BAR, then the icon's sheet and frame.
SubFormAnnualPoints::SubFormAnnualPoints()
    : SubFormEx(layout::annual_points::kLayout),
      rows_{{{u"年間売上", 0, layout::IconSeb::PARAMETER_ICON, 1},
             {u"お任せ店舗 年間売上", 1, layout::IconSeb::JOB_ICON, 4},
             {u"ランク", 2, layout::IconSeb::JOB_ICON, 11},
             {u"経営評価の達成", 3, layout::IconSeb::JOB_ICON, 3},
             {u"お客のこだわり達成", 4, layout::IconSeb::JOB_ICON, 12}}} {}

SubFormAnnualPointsSub::SubFormAnnualPointsSub(PlayerData& player) {
    const std::int64_t sales = player.GetAnnualSales(S::CurrentMapId);
    const Text figures[CATEGORYNUM] = {YEN(sales), YEN(MapManager::GetAnnualSharesSales(-1)), Comma(S::Rank),
                                       Comma(AchievementManager::GetInstance().GetTotalFinishAchievement()),
                                       Comma(player.GetTotalRegularCustomer())};
    // Read by index up to CATEGORYNUM, so it must hold at least that many parts.
    const auto score = StoreRank::GetAnnualScore();
    for (int i = 0; i < CATEGORYNUM; ++i) {
        rows_[i].rawPointText_ = figures[i];
        rows_[i].scoreText_ = Points(ToLong(score[i]));
        // The parts are converted before they are added, so the total shown is the sum of the
        // parts shown.
        totalScore_ += ToLong(score[i]);
    }
    // Converted after adding, for the log alone. Fractions can make it differ: if ToLong cuts them
    // off, 1.6 and 1.6 give 2 above but 3 here.
    const std::int64_t total = ToLong(std::accumulate(score.begin(), score.end(), 0.0));
    Trace(u"totalScore = ", totalScore_, u", total = ", total, u", ",
          totalScore_ == total ? u"True" : u"False");
    totalScoreText_ = Points(totalScore_);

    // Must be decided before SetHighScore, since afterwards the total would no longer be greater.
    // Equalling the old score is no record, and StopRecordHiscore other than 0 keeps the score
    // from being saved at all.
    isNewRecord_ = totalScore_ > AppData::GetHighScore() && S::StopRecordHiscore == 0;
    if (isNewRecord_) AppData::SetHighScore(totalScore_);
}

bool SubFormAnnualPointsSub::Update() {
    if (frame_ == 1) {
        apdat_->StopJingle();
        AppData::PlaySe(SoundDefine::Drumroll);
        apdat_->ChangeBgmState(AppData::VOLUMN_STATE::FADE_OUT);
    }
    SlideRows();
    // The group around the total is clipped and grows from 0 to 16 in height between frames 90 and
    // 120, while its contents fade in.
    totalTextAlpha_ = Util::RateConvert(frame_, RESULT, TOTAL, 0, 255, true);
    totalTextHeight_ = Util::RateConvert(frame_, RESULT, TOTAL, 0, 16, true);
    if (frame_ == TOTAL) AppData::PlaySe(SoundDefine::AnnualPointTotal);
    // Frame 140, when the total has been standing for 20 frames.
    if (frame_ == TOTAL + 20) Celebrate();
    if (frame_ > CONFIRM) defaultSoftId2_ = SoftLabel::MODORU;
    return SubFormAnnualPoints::Update();
}

void SubFormAnnualPointsSub::SlideRows() {
    // (90 - 30) / 5 = 12 frames for a row, so the last row arrives exactly at RESULT.
    constexpr int kStep = (RESULT - IDLE) / CATEGORYNUM;
    // The age counts from the start of the row in hand and drops by one step for the next. At
    // frame 45 the first row is 15 old and in place, the second is 3 old and moving, and the
    // third, at -9, hasn't begun.
    int age = frame_ - IDLE;
    for (Row& row : rows_) {
        row.rawPointPosX_ = Util::RateConvert(age, 0, kStep / 2, kOutside, 0, true);
        row.scorePosX_ = Util::RateConvert(age, 0, kStep, kOutside, 0, true);
        // Tested for equality, so the sound comes once as a row lands, at frames 42, 54, 66, 78
        // and 90. A jump past such a frame leaves its sound out.
        if (age == kStep) AppData::PlaySe(SoundDefine::AnnualPointCategory);
        age -= kStep;
    }
}

void SubFormAnnualPointsSub::Celebrate() {
    apdat_->PlayJingle(SoundDefine::AnnualPointJingle);
    if (!isNewRecord_) return;
    // Simplified Chinese has a text label in place of the picture, so exactly one of the two flags
    // is set.
    showNewRecordSC_ = Zh_CN();
    showNewRecord_ = !showNewRecordSC_;
    AppData::PlaySe(SoundDefine::NewRecord);
}

bool SubFormAnnualPointsSub::OnClick(Key::ID keyId) {
    if (IsTapOrSelect(keyId)) {
        // Between RESULT and CONFIRM a tap neither skips nor closes, which leaves time for the
        // total and the celebration.
        if (frame_ < RESULT) {
            apdat_->StopSe(SoundDefine::Drumroll);
            frame_ = RESULT;
        } else if (frame_ > CONFIRM) {
            AppData::PlaySe(SoundDefine::CloseSubForm);
            Pop(false);
        }
    }
    return SubFormAnnualPoints::OnClick(keyId);
}

void SubFormAnnualPointsSub::OnFinish() {
    apdat_->StopJingle();
    apdat_->ChangeBgmState(AppData::VOLUMN_STATE::FADE_IN);
}

}  // namespace game

/*
 * Plays one round of the sales battle as a timed scene. Init fetches both sales figures, the
 * verdict and the marks of earlier rounds, and Update then moves everything by one counter,
 * anim_cnt_, through the stages of the ANIM enum. From RIVAL_SALES on, ShowResult fades in the
 * verdict and the new mark. Clicks push the same counter forward to the next stage, and a click
 * after the last stage records the round and closes the screen.
 */
#include "game/screens/awards/SubFormRivalbattle.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/awards/Stage.h"
#include "game/screens/base/Notice.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Util.h"
#include "game/store/AppDraw.h"
#include "game/store/business/RivalManager.h"
#include "game/store/people/BodySet.h"

namespace game::layout::rival_battle {

using S = SubFormRivalbattle;

/// A slot for a round that was won, or the mark in it.
constexpr Element Mark(short uid, short in, short dx, short frame) {
    // The layout puts two of these at each place: frame 0 as the standing slot, and frame 1 over
    // it with an alpha taken from Marks, so a mark at alpha 0 leaves the slot looking empty.
    return Sprite(uid, {in, LT, dx, 0, 26, 25}, IconSeb::ICON_RIVALBATTLE).Scale(50).Frame(frame);
}

// clang-format off
constexpr Element kElements[] = {
  Pattern(53, kScreen, Win::TILE_BG00).Early(),
  Window(3, {2, LT, 0, 48, 218, 54}, Win::NINE_SLICE_00),
    Group(4, {3, CT, 0, -116, 184, 92}),
      Group(22, {4, CM, -59, -13, 90, 90}).Clip(),
        Image(23, {22, CB, 0, 0, 218, 96}, Ev::BACKGROUND00).Scale(50),
        Hook(32, {22, CB, 0, -4}, Call<&S::OnDrawBiniko>).X(Var<&S::binikoPosX_>),
      Group(25, {4, LT, 107, -12, 90, 90}).Clip(),
        Sprite(28, {25, CB, 0, 0, 218, 96}, EvSeb::RIVAL_BACK).Scale(50).Frame(Var<&S::rivalFrame_>),
        Hook(33, {25, CB, 0, -4}, Call<&S::OnDrawRivalClerk>).X(Var<&S::rivalPosX_>),
    Group(45, {3, LT, 10, -100, 60, 25}),
      Mark(43, 45, 10, 0), Mark(49, 45, 10, 1).Alpha(Var<&S::storeResultAlpha_, 0>),
      Mark(44, 45, 26, 0), Mark(50, 45, 26, 1).Alpha(Var<&S::storeResultAlpha_, 1>),
      Mark(70, 45, 42, 0), Mark(71, 45, 42, 1).Alpha(Var<&S::storeResultAlpha_, 2>),
    Group(46, {3, CT, 75, -100, 60, 25}),
      Mark(47, 46, 2, 0), Mark(51, 46, 2, 1).Alpha(Var<&S::rivalResultAlpha_, 0>),
      Mark(48, 46, 17, 0), Mark(52, 46, 17, 1).Alpha(Var<&S::rivalResultAlpha_, 1>),
      Mark(72, 46, 33, 0), Mark(73, 46, 33, 1).Alpha(Var<&S::rivalResultAlpha_, 2>),
    Sprite(57, {3, CM, 120, 58, 240, 30}, FxSeb::EFF_THUNDER).Every(1),
    Sprite(61, {3, CM, 120, -152, 240, 30}, FxSeb::EFF_THUNDER).Every(1).Lying(120, -132),
    TextBox(62, {3, CT, 0, 10, 210, 12}, u"コンビニ売上バトル", {12, kBlack, CT}),
    Panel(64, {3, CT, -59, -38, 100, 32}, Win::NINE_SLICE_03),
      TextBox(67, {64, CT, 0, 4, 90, 10}, u"<0>", {10, kWhite}).Args(Var<&S::playerName_>),
      TextBox(15, {64, LB, 5, -5, 90, 10}, u"<0>", {9, kWhite}).Args(Var<&S::storeSalesText_>).If(Var<&S::showStoreSales_>),
    Panel(65, {3, CT, 60, -38, 100, 32}, Win::NINE_SLICE_13),
      TextBox(68, {65, CT, 0, 4, 90, 10}, u"ライバル店舗", {10, kWhite}),
      TextBox(17, {65, CB, 0, -5, 90, 10}, u"<0>", {9, kWhite}).Args(Var<&S::rivalSalesText_>).If(Var<&S::showRivalSales_>),
    Image(13, {3, LT, 5, -99, 13, 12}, Icon::CONVENIENCE),
    Image(14, {3, LT, 201, -99, 12, 12}, Icon::ICON_RIVAL02),
    TextBox(69, {3, CB, 0, -10, 210, 12}, u"本日の結果…!", {12, kBlack, CT}),
  Group(54, {2, CM, 0, -61, 100, 100}),
    Group(42, {54, CM, 0, 0, 100, 50}).Clip().Y(Var<&S::winLosePosY_>),
      Panel(74, {42, CM, 0, -1, 86, 32}, Win::NINE_SLICE_25).Mode(Fade).Alpha(Var<&S::winLoseAlpha_>),
      TextBox(21, {42, CM, 0, 0, 80, 30}, u"勝利", {30, {255, 56, 26}}).Outline({255, 245, 129})
        .Alpha(Var<&S::winLoseAlpha_>).If(Var<&S::showWin_>),
      TextBox(19, {42, CM, 0, 0, 80, 30}, u"敗北", {30, {97, 199, 255}}).Outline({196, 255, 249})
        .Alpha(Var<&S::winLoseAlpha_>).If(!Var<&S::showWin_>),
};
// clang-format on
constexpr Layout kLayout = For<S>(
    {.name = u"SubFormRivalbattle", .elements = kElements, .right = SoftLabel::NONE, .rootKey = Key::_0});

}  // namespace game::layout::rival_battle

namespace game {
namespace {

// There are three slots, so an index of 3 or more is dropped and not written past the array.
void SetBattleMark(SubFormRivalbattle::Marks& marks, int index, int alpha) {
    if (index < std::ssize(marks)) marks[index] = alpha;
}

}  // namespace

SubFormRivalbattle::SubFormRivalbattle() : SubFormEx(layout::rival_battle::kLayout) {}

bool SubFormRivalbattleSub::Init() {
    RivalManager& rivals = RivalManager::GetInstance();
    playerName_ = S::strName;
    storeSalesText_ = YEN(PlayerData::GetInstance().GetMonthlyReportInfo(
        PlayerData::REPORTTYPE_BENEFIT, PlayerData::REPORT_PLUS, S::Month, -1));
    rivalSalesText_ = YEN(rivals.GetRivalSales(S::Month, S::CurrentMapId));
    // The verdict is settled here, long before it is seen: winLoseAlpha_ stays 0 until ShowResult
    // raises it.
    isWin_ = showWin_ = rivals.JudgeMonth();
    // Marks of earlier rounds stand at full alpha from the start. Each index ends on the side's
    // next free slot, which ShowResult uses for this round: after win, lose, win the store has
    // slots 0 and 1, the rival has slot 0, and a new win fades in at slot 2.
    for (int month = 0; month < rivals.battleMonth_; ++month) {
        if (rivals.winLose_[month] == RivalManager::WIN)
            SetBattleMark(storeResultAlpha_, storeResultIndex++, 255);
        if (rivals.winLose_[month] == RivalManager::LOSE)
            SetBattleMark(rivalResultAlpha_, rivalResultIndex++, 255);
    }
    if (const RivalData* chain = Data::rivalData.Find(rivals.GetMapRivalId(S::CurrentMapId)))
        rivalFrame_ = chain->sebFrame_;
    rivalClerkId_ = stage::GetRivalClerkIds();
    return SubFormRivalbattle::Init();
}

bool SubFormRivalbattleSub::Update() {
    // The counter moves on further down, so the roll is started on a count of 0 and not again.
    if (anim_cnt_ == 0) apdat_->PlayJingle(SoundDefine::Drumroll);
    // The rival goes from 60 to 0 between frames 20 and 40, and the player's clerk mirrors it from
    // -60 to 0.
    rivalPosX_ = Util::RateConvert(anim_cnt_, MOVE_IN, PLAYER_SALES, 60, 0, true);
    binikoPosX_ = -rivalPosX_;
    // Each figure appears a little ahead of the stage named after it: the store's from count 31,
    // the rival's from 41.
    showStoreSales_ = anim_cnt_ > PLAYER_SALES - 10;
    showRivalSales_ = anim_cnt_ > RIVAL_SALES - 20;
    if (anim_cnt_ >= RIVAL_SALES) ShowResult();
    ++anim_cnt_;
    // The label appears once the count is past 120, which is also when OnClick agrees to close.
    defaultSoftId2_ = anim_cnt_ > RESULT ? SoftLabel::NEXT : SoftLabel::NONE;
    return SubFormRivalbattle::Update();
}

void SubFormRivalbattleSub::ShowResult() {
    // ShowResult runs on every frame from RIVAL_SALES on, but the sound and the reset belong to
    // the first run alone. Setting frame_ to 0 starts the winning and losing poses from their
    // beginning.
    if (!std::exchange(isResultShown_, true)) {
        frame_ = 0;
        apdat_->PlayJingle(isWin_ ? SoundDefine::JingleRoundWin : SoundDefine::JingleRoundLose);
    }
    constexpr int kFadeEnd = RIVAL_SALES + 30;
    winLoseAlpha_ = Util::RateConvert(anim_cnt_, RIVAL_SALES, kFadeEnd, 0, 255, true);
    winLosePosY_ = Util::RateConvert(anim_cnt_, RIVAL_SALES, kFadeEnd, 0, 30, true);
    // The index is not advanced, so each frame writes a stronger alpha into the same slot, in step
    // with the verdict text.
    SetBattleMark(isWin_ ? storeResultAlpha_ : rivalResultAlpha_,
                  isWin_ ? storeResultIndex : rivalResultIndex, winLoseAlpha_);
}

bool SubFormRivalbattleSub::OnClick(Key::ID keyId) {
    SubFormRivalbattle::OnClick(keyId);
    if (!IsTapOrSoftKey(*this, keyId)) return false;
    // The stages must stay in rising order, since the first one still ahead is taken. A click at
    // count 47 jumps to 60, and the next one to 120.
    for (const int next : {MOVE_IN, PLAYER_SALES, RIVAL_SALES, RESULT}) {
        if (anim_cnt_ >= next) continue;
        anim_cnt_ = next;
        return false;
    }
    // At exactly 120 the click is ignored until Update has moved the count on. That Update also
    // runs ShowResult, so quick clicks cannot close the round before its result has been shown.
    if (anim_cnt_ == RESULT) return false;
    // The round is recorded here and not in Init, so it counts only when the screen is closed by a
    // click.
    RivalManager::GetInstance().UpdateBattleResult();
    apdat_->StopSe(SoundDefine::JingleRoundWin);
    apdat_->StopSe(SoundDefine::JingleRoundLose);
    Pop(false);
    return false;
}

void SubFormRivalbattleSub::OnDrawBiniko(const OnDrawData& data) {
    using Body = Res::RESBODY_SEB;
    const int sheet = !isResultShown_ ? Body::STAND_D_U : isWin_ ? Body::HAPPY_D_U : Body::BOW_D_U;
    AppDraw::DrawCharacter(data.g_, AppDraw::CLERK, data.x_ + binikoPosX_, data.y_, 0, sheet,
                           BodySet::GetFrame(sheet, frame_, true));
}

void SubFormRivalbattleSub::OnDrawRivalClerk(const OnDrawData& data) {
    using Body = Res::RESBODY_SEB;
    // The poses are the reverse of the player's: the rival's clerks bow when the player wins and
    // cheer when the player loses.
    const int sheet = !isResultShown_ ? Body::STAND_D : isWin_ ? Body::BOW_D : Body::HAPPY_D;
    OnDrawData at = data;
    at.x_ += rivalPosX_;
    // The band of 90 is as wide as the clipped group that holds the hook.
    stage::DrawRivalClerks(at, rivalClerkId_, 90, sheet, BodySet::GetFrame(sheet, frame_, true));
}

}  // namespace game

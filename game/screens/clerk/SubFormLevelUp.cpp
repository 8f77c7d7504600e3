/*
 * Reports what the clerks have gained: first they file past store by store while lines of text
 * scroll in, then a list shows them all. Init fills rows_ and growths_, which share one index and
 * are grouped by store. Each Update moves the walk on by one or more steps; when a store is
 * through, StartNextWalk takes the next block of rows, and after the last it switches the timeline
 * from ANIME to LIST. Only then can the form be closed with its button. OnFinish resets the gains
 * and brings back the earlier music.
 */
#include "game/screens/clerk/SubFormLevelUp.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Easing.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"

namespace game::layout::level_up {

using S = SubFormLevelUp;
using R = ClerkRow;
constexpr Pen kCaption{8, kHeadline, LM};
// The list itself never scrolls: it always has kLines lines, and RowOfLine decides which clerk
// each of them shows.
constexpr ListStyle kLines{.id = 2,
                           .rows = GrowthWalk::kLines,
                           .cellW = 218,
                           .cellH = 15,
                           .count = GrowthWalk::kLines,
                           .input = false,
                           .back = kWhite};
constexpr ListStyle kClerks{.id = 1,
                            .rows = 6,
                            .cellW = 219,
                            .cellH = 25,
                            .items = Rows<&S::rows_>,
                            .selectKey = false,
                            .drawEffect = false,
                            .barGap = 2,
                            .bar = kGreenBar};

// clang-format off
constexpr auto Column(int frame, short uid, short x, short nameUid, short dx, Source name) {
  // The caption hangs on its icon, so x moves the two together and dx only shifts the caption.
  return Join(
  Sprite(uid, {80, LT, x, 0, 14, 14}, IconSeb::ST_ABOVE).Frame(frame),
    TextBox(nameUid, {uid, CB, dx, 6, 33, 11}, name, {8}).Outline(kWhite));
}
// Pic asks GetNumImgId row by row, so the digits of a clerk who has gained a level use another
// image.
constexpr Element Digits(short uid, short x, short y, const Int& value) {
  return Number(uid, {26, CM, x, y}, NumSeb::NUM_8X10_W, RM, value).Pic(Var<&S::GetNumImgId>);
}

constexpr auto kElements = Join(
  Window(16, {2, LT, 0, 0, 248, 232}, Win::NINE_SLICE_WIDE).Button(Key::USER1, {120, 120, 120, 120}).NoPress().NoFocus().TouchIf(Var<&S::IsWalking>),
    Group(64, {16, LT, 15, 12, 218, 207}),
      Image(32, {64, LT, 0, 21, 218, 96}, Ev::YOUBOU_BG).Clip().Draw(Call<&S::OnDrawClerk>),
      Image(20, {64, LT, -1, 17, 221, 40}, Com::GRADATION2).Flip(2),
      Image(21, {64, LT, -1, 91, 221, 40}, Com::GRADATION2),
      List(50, {64, LT, 0, 119}, kLines),
        TextBox(33, {50, CT, 0, 0, 204, 10}, u"<0>", {10, kBlack, CT}).Args(Var<&S::GetLine>).Tint(Var<&S::GetLineColor>),
      Label(65, {64, CT, 0, 14}, u"店員がEXPを獲得"),
    Group(80, {16, CM, 0, -1, 218, 207}),
      Column(0, 71, 120, 81, 4, u"体力"), Column(1, 73, 153, 83, 5, u"接客"), Column(2, 69, 188, 85, 5, u"早さ"),
      TextBox(52, {80, CT, -48, 2, 106, 15}, u"成長報告", {12, kHeadline}),
      List(S::kList, {80, LT, -1, 20}, kClerks),
        Panel(26, {25, LT, 0, 0, 219, 25}, Win::NINE_SLICE_02).Mode(Fade),
          TextBox(44, {26, LM, 20, 6, 51, 10}, u"<0>", {8, kDark, LM}).Args(Var<&R::name_>),
          Gauge(55, {26, LM, 85, 5, 32, 9}, Bar::GAUGE_13B, Var<&R::expGauge_>),
          TextBox(31, {26, LT, 85, 12, 30, 10}, u"<0>", {8, kBlack, RM}).Outline(kWhite).Args(Var<&S::GetAddExp>),
          Digits(57, -3, -5, Var<&R::shownLv_>).Gap(-1),
          Box(60, {26, LM, 19, -6, 46, 8}, kHeadline),
            TextBox(58, {60, LT, 2, 0, 42, 8}, u"<0>", {7, kWhite}).Args(Var<&S::GetShift>),
          Hook(63, {26, LT, 3, 4, 16, 16}, Call<&S::OnDrawClerkAvatar>).Clip(),
          TextBox(66, {26, LT, 70, 13, 15, 8}, u"EXP", kCaption),
          TextBox(68, {26, LT, 70, 3, 15, 8}, u"<0>", kCaption).Args(Var<&S::levelText_>),
          Digits(75, 100, 0, Var<&R::develop_>), Digits(77, 32, 0, Var<&R::stamina_>), Digits(79, 65, 0, Var<&R::will_>),
      Box(86, {80, CB, 0, -21, 217, 15}, kWhite).If(Var<&S::showSeasonSalaryText_>),
      TextBox(87, {80, CB, 0, -21, 196, 15}, u"<0>の給与支払いは<1>円でした", {10, {128, 128, 128}}).Args(Var<&S::season_>, Var<&S::salary_>).If(Var<&S::showSeasonSalaryText_>),
      Panel(88, {80, CB, 0, 1, 217, 22}, Win::NINE_SLICE_10).Button(Key::_0, {20, 20, 20, 20}).HideFocus(),
        TextBox(89, {88, CM, 0, 0, 114, 14}, u"OK")
);
// The walk (64) and the list (80) lie in the same window, and each is hidden during the other's
// frame.
constexpr KeyFrame kKeys[] = {Hide(80, S::ANIME), Hide(64, S::LIST)};
constexpr MyFrameEvent kEvents[] = {{0, S::ANIME}, {1, S::LIST}};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormLevelUp",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 2,
                                   .right = SoftLabel::NONE,
                                   .firstFocus = 88});

}  // namespace game::layout::level_up

namespace game {

bool GrowthWalk::Step() {
    // A walk without clerks is over at once. The default walk_ is one, so the first call leads
    // straight to StartNextWalk, which sets up the first store.
    if (clerks == 0 || step >= GetSteps(clerks)) return false;
    ++step;
    // No line comes before the first clerk reaches kTellX, (218 + 50) / 2 = 134. GetX(0) is 135 at
    // step 33 and 131 at step 34, so the first line comes at step 34.
    if (GetX(0) > kTellX || scrolled >= std::max(clerks, kLines)) return true;
    if (wait > 0) {
        --wait;
    } else {
        ++scrolled;
        // kStepsBetween is 80 * 36 / 254 = 11 in whole numbers. The wait takes 11 steps and the
        // next line comes on the one after, so lines are 12 steps apart.
        wait = kStepsBetween;
    }
    return true;
}

SubFormLevelUp::SubFormLevelUp() : SubFormEx(layout::level_up::kLayout) {}

int SubFormLevelUp::RowOfLine(int line) const {
    const int clerk = line + walk_.scrolled - GrowthWalk::kLines;
    return clerk >= 0 && clerk < walk_.clerks ? firstWalker_ + clerk : -1;
}

int SubFormLevelUp::GetNumImgId(int row) const {
    return growths_[row].addLv_ > 0 ? int{Res::RESNUM_IMG::NUM_8X10_Y} : -1;
}

void SubFormLevelUp::OnDrawClerk(const OnDrawData& d) {
    using W = GrowthWalk;
    using Pose = Res::RESBODY_SEB;
    for (int k = 0; k < walk_.clerks; ++k) {
        const ClerkRow& row = rows_[firstWalker_ + k];
        const Growth& growth = growths_[firstWalker_ + k];
        const int x = walk_.GetX(k), fromMiddle = std::abs(x - W::BG_WIDTH / 2);
        // The middle is 109, so clerks more than 109 + 36 = 145 away from it, left of -36 or right
        // of 254, are not drawn.
        if (fromMiddle > W::BG_WIDTH / 2 + W::CLERK_GAP) continue;
        const bool gained = growth.addLv_ > 0, isTold = gained || row.IsTopLevel();
        // Someone who gained a level jumps while less than 25 from the middle, at x from 85 to
        // 133.
        const bool jumps = gained && fromMiddle < W::JUMP_WIDTH / 2;
        // Someone with neither a gain nor the top level rolls from x 120 on and keeps rolling to
        // the left edge.
        const bool rolls = !isTold && x < W::JUMP_WIDTH / 4 + W::BG_WIDTH / 2;
        const int y = d.y_ + W::BG_HEIGHT +
                      (jumps ? Easing::InOutCubic(fromMiddle, W::JUMP_WIDTH / 2, 0, -W::JUMP_HEIGHT) : 0);
        DrawClerk(d.g_, row.id_, growth.mapId_,
                  jumps   ? Pose::LVUP_JUMP
                  : rolls ? Pose::LVUP_ROWLING
                          : Pose::WALK_D,
                  frame_, d.x_ + x, y - 2);
        // The balloon appears from the same kTellX that lets the first line scroll in. A gain goes
        // before MAX, so a clerk who has just reached the top still shows the levels gained.
        if (isTold && x <= W::kTellX)
            AppData::DrawFukidashi(d.g_, d.x_ + x, y - 32, gained ? Concat(u"+", growth.addLv_) : LT(u"MAX"));
    }
}

void SubFormLevelUp::OnDrawClerkAvatar(const OnDrawData& d) {
    // The figure is placed 25 below the top of a clipped hook only 16 high, so its lower part is
    // cut off.
    DrawClerk(d.g_, rows_[d.id_].id_, growths_[d.id_].mapId_, Res::RESBODY_SEB::STAND_D_U, 0, d.x_ + 8,
              d.y_ + 25);
}

bool SubFormLevelUpSub::Init() {
    for (int mapId = 0; mapId < CountStores(); ++mapId) {
        // Stores are added one after another, which keeps the rows of a store together.
        // StartNextWalk depends on that.
        if (isAllMap_ || mapId == S::CurrentMapId) InitClerkList(mapId);
    }
    Trace(u"Clerk List count = ", rows_.size());
    levelText_ = Zh_CN() ? Text(u"等级") : Text(u"Lv.");  // Not translated: Chinese
    InitSalary();
    return SubFormLevelUp::Init();
}

void SubFormLevelUpSub::InitClerkList(int mapId) {
    const auto clerks = HumanManager::GetInstance().GetClerkList(mapId, false, false, false, isOnlyShiftIn_);
    if (const int count = std::ssize(clerks); count > 0)
        Trace(u"Total clerk in map ", mapId, u" = ", count, u" totalMapFrame = ",
              GrowthWalk::GetSteps(count));
    for (const Ref<Clerk>& person : clerks) {
        const ClerkData& clerk = *person->cl_data_;
        // Both vectors grow by one in each pass, so that an index means the same clerk in both.
        // The two references hold only until the next pass, when growing may move the elements.
        const ClerkRow& row = rows_.emplace_back(clerk);
        Growth& growth = growths_.emplace_back(
            Growth{mapId, clerk.routineAddlv_, Concat(u"+", clerk.routineAddExp_),
                   CElapsedTime::GetShiftText2(person->shift_), nullptr, layout::kBlack});
        // The tab parts the name from the level, for the two slots of the texts below.
        const Text nameAndLevel = Concat(row.name_, u"\t", row.shownLv_);
        // Asked before MAX_LV, so a clerk who has just reached it is told of the new level and not
        // of being at the top.
        if (clerk.routineAddlv_ > 0) {
            growth.line_ = LT(u"<0>さんが、Lv<1>になった！", nameAndLevel);
        } else if (clerk.lv_ >= ClerkData::MAX_LV) {
            growth.line_ = LT(u"<0>さんは成長MAXです", row.name_);
            growth.color_ = layout::kHeadline;
        } else {
            growth.line_ = LT(u"<0>さん、Lv<1>のままでした", nameAndLevel);
            growth.color_ = {128, 128, 128};
        }
    }
}

/// Of the month that has just ended.
void SubFormLevelUpSub::InitSalary() {
    using P = PlayerData;
    // Goes back one of the 4 periods of a year. From 2 it is 5 % 4 = 1 of the current year; from 0
    // it is 3, which belongs to the previous year.
    const int month = (S::Month + 3) % 4,
              year = S::Month == 0 ? P::REPORTYEAR_PREVIOUS : P::REPORTYEAR_CURRENT;
    season_ = CElapsedTime::GetSeasonText(month);
    salary_ = Comma(
        P::GetInstance().player_income_[S::CurrentMapId][year][P::REPORTTYPE_CLERK][month][P::REPORT_MINUS]);
    showSeasonSalaryText_ = !isOnlyShiftIn_;
}

bool SubFormLevelUpSub::Update() {
    // Runs in the first Update only. The playing music has to be read before PlayBgm replaces it,
    // since OnFinish plays it again.
    if (!std::exchange(isFirstUpdated_, true)) {
        prevBgmId_ = AppData::GetPlayingBgm();
        apdat_->StopJingle();
        apdat_->ResetBgmState();
        AppData::PlayBgm(SoundDefine::BgmLevelUp);
    }
    defaultSoftId2_ = IsWalking() ? SoftLabel::NONE : SoftLabel::MODORU;
    SubFormLevelUp::Update();
    if (IsWalking()) Walk();
    return true;
}

/// The longer the player holds it, the faster.
void SubFormLevelUpSub::Walk() {
    constexpr int kFramesAGear = 15, kTopSpeed = 5;
    // The key flag is used up here, so OnHold has to set it anew for each frame. isTouch_ stays
    // until the touch is lost or cancelled.
    const bool held = std::exchange(isKeyHeld_, false) || isTouch_;
    touchCount_ = held ? touchCount_ + 1 : 0;
    // Without holding it is 1 step a frame. Held, it is 2 for the first 14 frames, 3 from the
    // 15th, 4 from the 30th and 5 from the 45th on.
    for (int steps = held ? std::min(touchCount_ / kFramesAGear + 2, kTopSpeed) : 1; steps > 0; --steps) {
        // Steps left over in this frame are dropped when a store ends, so the next one starts from
        // its beginning.
        if (!walk_.Step()) return StartNextWalk();
    }
}

void SubFormLevelUpSub::StartNextWalk() {
    // Has to come before the reset, which sets the number of clerks to 0.
    firstWalker_ += walk_.clerks;
    walk_ = {};
    // Also the way out when there are no clerks at all. It has to be tested before growths_ is
    // read at firstWalker_.
    if (firstWalker_ >= std::ssize(rows_)) return GotoTimeLineFrame(LIST, false);
    // Counts the whole vector, which gives the length of this block because a store's rows are
    // never split. A store without clerks has no rows and is passed over.
    walk_.clerks =
        static_cast<int>(std::ranges::count(growths_, growths_[firstWalker_].mapId_, &Growth::mapId_));
}

void SubFormLevelUpSub::UpdateTouchState(const TouchEvent& e, Key::ID keyId,
                                         const std::function<void(bool)>& SetState) {
    // A touch outside any component, or on one with another key, leaves the state alone.
    if (!e.component || e.component->value != keyId) return;
    if (e.type == TouchEvent::TYPE_DOWN) SetState(true);
    if (e.type == TouchEvent::TYPE_LOST || e.type == TouchEvent::TYPE_CANCEL) SetState(false);
}

bool SubFormLevelUpSub::OnTouchEvent(TouchEvent& e) {
    UpdateTouchState(e, Key::USER1, [&](bool held) { isTouch_ = held; });
    return SubFormLevelUp::OnTouchEvent(e);
}

bool SubFormLevelUpSub::OnClick(Key::ID keyId) {
    // The button does nothing during the walk, so the report can't be closed by it before the list
    // has come.
    if (keyId == Key::_0 && !IsWalking()) {
        AppData::PlaySe(SoundDefine::CloseSubForm);
        Pop(false);
    }
    SubFormLevelUp::OnClick(keyId);
    return false;
}

void SubFormLevelUpSub::OnFinish() {
    HumanManager::GetInstance().InitClerkLvUp();
    AppData::PlayBgm(prevBgmId_);
}

}  // namespace game

/*
 * Runs a ceremony of four timed phases that announces the high score. Update counts the frames of
 * a phase, StepPhase acts on chosen frames, and EndPhase moves on once the span is used up. The
 * pictures move on a timeline of their own, which the phases start, slow down and send to named
 * events, so spans and keys have to be changed together. The first Update reads the figures and
 * begins the music, which OnFinish ends.
 */
#include "game/screens/report/SubFormEnding.h"

#include "game/screens/base/Screen.h"
#include "game/shell/Util.h"
#include "game/turn/SecondGameManager.h"
#include "resid/boot.h"

namespace game::layout::ending {

using S = SubFormEnding;
using BootSeb = Res::RESBOOT_SEB;

// clang-format off
constexpr Element Confetti(short uid, short x) {
  return Sprite(uid, {53, LT, x, 0, 60, 60}, FxSeb::EFF_CONFETTI_LOOP).Every(2);
}
constexpr Element Star(short uid, short x, short y, short scale) {
  return Sprite(uid, {11, LT, x, y, 12, 12}, IconSeb::COMPANY_SCORE).Frame(1).Scale(scale);
}

// The first number in the braces is the uid of the parent. It places an element in the tree, while
// the indent only shows it, and kKeys uses the same uids.
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 208}, Kit::WINDOW_BASE03),
    Group(4, {3, CT, 0, 8, 220, 172}).Clip(),
      Group(8, {4, LT, -176, -226, 540, 400}),
        Image(9, {8, LT, -25, 0, 600, 400}, Res::RESBOOT_IMG::BG0),  // not squeezed
        Sprite(60, {8, LT, 260, 274, 50, 55}, BootSeb::DOOR_00),
        Sprite(13, {8, LT, 288, 309, 36, 45}, ComSeb::END_ACOUSTIC).Every(6),
        Sprite(14, {8, LT, 306, 318, 36, 45}, ComSeb::END_CAMERA).Every(6),
        Sprite(17, {8, LT, 222, 299, 36, 45}, ComSeb::END_CRACKER_001).Every(5).Flip().Hidden(),
        Sprite(18, {8, LT, 345, 292, 36, 45}, ComSeb::END_CRACKER_002).Every(5).Hidden(),
        Sprite(19, {8, LT, 213, 336, 36, 45}, ComSeb::END_CRACKER_003).Every(5).Flip().Hidden(),
        Sprite(20, {8, LT, 357, 337, 36, 45}, ComSeb::END_CRACKER_004).Every(5).Hidden(),
        Sprite(21, {8, LT, 247, 333, 21, 27}, ComSeb::CHARA_SECRETARY3).Every(6).Flip(),
          Balloon(44, {21, CM, -19, -15}, u"ありがとう"),
        Sprite(52, {8, CM, -3, 144, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(Var<&S::secretaryFrame_>).Flip().Hidden(),
        Group(53, {8, LT, 176, 272, 240, 240}).Clip().Hidden(),
          Confetti(56, 160), Confetti(57, -5), Confetti(58, 49), Confetti(59, 103),
        Panel(11, {8, LT, 192, 230, 186, 39}, Win::NINE_SLICE_03).Mode(Fade),
          TextBox(23, {11, LT, 18, 6, 150, 12}, u"最終スコア", {12, kWhite, CT}).Outline(kInk),
          Star(36, 160, -5, 100), Star(38, 149, 3, 50), Star(41, 16, 21, 50), Star(43, 24, 14, 100),
          TextBox(63, {11, LT, 25, 22, 144, 12}, u"<0>", {12, kBlack, CT}).Args(Var<&S::score_>).Outline(kWhite).Fill({255, 216, 96}),
            Image(65, {63, LT, -1, -1, 48, 12}, Fx::KIRAKIRA2).Mode(Fade).Alpha(150),
            Image(69, {63, LT, 102, -1, 48, 12}, Fx::KIRAKIRA2).Mode(Fade).Alpha(150),
          Sprite(51, {11, LT, 28, 17, 36, 14}, ComSeb::NEW_RECORD).Every(15).If(Var<&S::showNewRecord_>),
        Panel(31, {8, LT, 225, 271, 126, 28}, Win::NINE_SLICE_01).Mode(Fade).Hidden(),
          TextBox(28, {31, CM, 0, 0, 59, 15}, u"<0>").Args(Var<&S::point_>).Outline(kWhite).AlphaOf(31),
          Image(61, {31, LM, 20, 0, 16, 16}, Icon::TARVEXPOINT_00).Mode(Fade).AlphaOf(31),
          Sprite(70, {31, CM, 0, 0, 32, 32}, FxSeb::KIRAKIRA_BIG).AlphaOf(31).Hidden(),
        Sprite(46, {8, LT, 199, 324, 30, 30}, BootSeb::CAT_001).Every(8),
    Image(12, {3, LT, 14, 4, 38, 52}, Com::TROPHIES_003),
      Image(49, {12, LT, 180, 0, 38, 52}, Com::TROPHIES_003),
    TextBox(50, {3, CB, 0, -8, 208, 12}, u"<0>", {11}).Args(Var<&S::message_>),
};
// The start and length of a move add up to the start of the hold after it, and the last hold
// reaches the 88 frames of the layout: for 17, 25 + 9 = 34 and 34 + 54 = 88. Up to frame 10
// picture 52 stands in for 21, so secretaryFrame_ shows only until then.
constexpr KeyFrame kKeys[] = {
  Hold(11, 0).At(192, 170).Alpha(0), Ease(11, 1, 9),
  Hold(52, 0, 10), Hide(21, 0, 10),
  Hold(17, 24).At(116, 299), Ease(17, 25, 9), Hold(17, 34, 54),
  Hold(20, 26).At(426, 337), Ease(20, 27, 22), Hold(20, 49, 39),
  Hold(19, 28).At(156, 336), Ease(19, 29, 11), Hold(19, 40, 48),
  Hold(18, 36).At(436, 292), Ease(18, 37, 10), Hold(18, 47, 41),
  Hide(31, 46).At(431, 271).Alpha(0), Ease(31, 47, 32), Hold(31, 79, 9),
  Hold(70, 78, 2).Frame(0), Hold(70, 80, 2).Frame(1), Hold(70, 82, 2).Frame(2), Hold(70, 84, 2).Frame(3),
  Hold(53, 87),
};
constexpr MyFrameEvent kEvents[] = {
  {0, S::Idle}, {9, S::IdleEnd}, {10, S::Ceremony, false}, {78, S::PointSe, false}, {87, S::Fixed},
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormEnding",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 88,
                                   .right = SoftLabel::NONE,
                                   .rootKey = Key::_0});

}  // namespace game::layout::ending

namespace game {

SubFormEnding::SubFormEnding() : SubFormEx(layout::ending::kLayout) {}

void SubFormEndingSub::FirstUpdate() {
    music_.Begin();
    apdat_->ChangeBgmState(AppData::VOLUMN_STATE::FADE_OUT);
    highScore_ = AppData::GetHighScore();
    point_ = Points(SecondGameManager::GetInstance().GetAvailableDataPoint(), u"Pt");
    isFirstUpdated_ = true;
}

bool SubFormEndingSub::Update() {
    // A phase takes one update more than its span: IDLE is stepped with phaseFrame_ from 1 to 120,
    // and the next update ends it. In all, 120 + 140 + 120 + 60 + 4 = 444 updates pass until
    // isFixed_ is set.
    constexpr int kSpans[] = {120, 140, 120, 60};  // by phase
    if (!isFirstUpdated_) FirstUpdate();
    if (phaseFrame_ < kSpans[static_cast<int>(phase_)]) {
        ++phaseFrame_;
        StepPhase();
    } else {
        EndPhase();
    }
    defaultSoftId2_ = isFixed_ ? SoftLabel::NEXT : SoftLabel::NONE;
    return SubFormEnding::Update();
}

void SubFormEndingSub::StepPhase() {
    switch (phase_) {
        case Phase::IDLE:
            secretaryFrame_ = 6 + phaseFrame_ / 9 % 2;
            if (phaseFrame_ != 15) return;
            // A tenth of the speed that EndPhase sets after SCORE, so that the score panel, which
            // enters on frames 1 to 9, comes in slowly.
            TimeLineFramePlusValue = 0.1f;
            PlayTimeLine();
            message_ = u"いよいよスコアが発表されます！";
            return AppData::PlaySe(SoundDefine::JingleEndingStart);
        case Phase::SCORE:
            return StepScore();
        case Phase::CEREMONY:
            if (phaseFrame_ != 10) return;
            apdat_->PlayJingle(SoundDefine::JingleEndingHappy);
            return music_.Play(SoundDefine::BgmEnding);
        case Phase::FIXED:
            if (phaseFrame_ == 10) AppData::PlaySe(SoundDefine::EndingCheer);
    }
}

void SubFormEndingSub::EndPhase() {
    switch (phase_) {
        case Phase::IDLE:
            break;
        case Phase::SCORE:
            message_ = u"予想どおり、素晴らしいスコアです！";
            // The ceremony runs at full speed. From event Ceremony at frame 10 to Fixed at 87 are
            // 77 frames, which fit into the 120 of the next phase.
            TimeLineFramePlusValue = 1;
            GotoTimeLineFrame(Ceremony, true);
            break;
        case Phase::CEREMONY:
            GotoTimeLineFrame(Fixed, false);
            break;
        case Phase::FIXED:
            // Returns before phase_ is raised, as there is no fifth span to look up. Later updates
            // end up here again and set the same values.
            message_ = u"これからも、このお店をよろしくお願いします";
            isFixed_ = true;
            return;
    }
    phase_ = static_cast<Phase>(static_cast<int>(phase_) + 1);
    phaseFrame_ = 0;
}

/// The figure jumps about a rising line until it stands.
void SubFormEndingSub::StepScore() {
    constexpr int kStandsAt = 80;
    if (phaseFrame_ == 1) return AppData::PlaySe(SoundDefine::DrumrollEnding);
    secretaryFrame_ = 14;
    if (phaseFrame_ < kStandsAt) {
        // Multiplies before it divides, since the fraction alone would be cut to 0. With a high
        // score of 7900, frame 41 gives 7900 * 40 / 79 = 4000, and a draw of 75 turns that into
        // 5000. From frame 80 on the exact score stands.
        const std::int64_t line = highScore_ * (phaseFrame_ - 1) / (kStandsAt - 1);
        UpdateScore(line * (50 + Util::Random(100)) / 100);
    } else if (phaseFrame_ == kStandsAt) {
        UpdateScore(highScore_);
        AppData::PlaySe(SoundDefine::Jajan);
    }
}

void SubFormEndingSub::UpdateScore(std::int64_t score) {
    score_ = Points(score);
    // The jumping figure can exceed the high score, so the smaller of the two is compared: with
    // both S::Score and highScore_ at 1000, a swing to 1200 still counts as 1000 and is no record.
    // Once set, the flag stays, and the sound plays a single time.
    if (showNewRecord_ || S::Score >= std::min(score, highScore_)) return;
    showNewRecord_ = true;
    AppData::PlaySe(SoundDefine::NewRecord);
}

void SubFormEndingSub::Draw(Graphics& g) {
    // Before the first Update the score and points have not been read yet.
    if (isFirstUpdated_) SubFormEnding::Draw(g);
}

bool SubFormEndingSub::OnTouch(Key::ID keyId) {
    if (!isFixed_ || (keyId != Key::SOFT2 && keyId != Key::_0)) return false;
    AppData::PlaySe(SoundDefine::CloseSubForm);
    return true;
}

void SubFormEndingSub::OnTimeLineEvent(int eventId) {
    if (eventId == PointSe) AppData::PlaySe(SoundDefine::EndingPointFix);
    if (eventId == IdleEnd) AppData::PlaySe(SoundDefine::EndingScoreStart);
}

void SubFormEndingSub::OnFinish() {
    apdat_->ChangeBgmState(AppData::VOLUMN_STATE::FADE_IN);
    music_.End();
}

}  // namespace game

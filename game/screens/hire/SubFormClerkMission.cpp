/*
 * Runs a small game in three phases on the form's timeline: START shows the rules with the start
 * and skip buttons, GAME is the run, and END shows the result. Update calls the method of the
 * current phase, and Enter moves on to the next. The rules of the run live in world_, and
 * ShowWorld copies its state into the fields that the layout reads. TakeExp pays the experience at
 * most once, whether the player skips, confirms the result or closes the window on it.
 */
#include "game/screens/hire/SubFormClerkMission.h"

#include "base/port/Config.h"
#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/store/AppDraw.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/ClerkTraining.h"
#include "game/store/people/HumanManager.h"

namespace game::layout::clerk_mission {

using S = SubFormClerkMission;
// Used by the layout's buttons as well as by UpdateGame and OnTouch, so both sides have to go
// through these names.
constexpr Key::ID kLeft = Key::_0, kRight = Key::_1, kStart = Key::USER1, kFinish = Key::USER2,
                  kSkip = Key::USER3;
constexpr Seb kRoad = BgSeb::MISSION_BG00, kTrainer = BgSeb::BICYCLE_PEMKO0;
constexpr Pen kCaption{12, kWhite, LM}, kRecord{10, kBlack, RM};

// clang-format off
constexpr Element kElements[] = {
  Pattern(16, kScreen, Win::FORM_CUTIN).Early(),
  Window(3, {2, LT, 0, 0, 236, 220}, Win::NINE_SLICE_19),
    Group(30, {3, CM, 0, 0, 232, 216}),
      Sprite(10, {30, CT, 0, 2, 228, 172}, kRoad).Layer(0).Frame(Var<&S::bgFrame_>),
      Hook(4, {30, CT, 0, 2, 228, 172}, Call<&S::OnDrawBox>).Clip(),
      Group(43, {30, CT, 0, 2, 228, 172}).Clip(),
        Sprite(46, {43}, kRoad).Layer(1).Frame(Var<&S::bgFrame_>),
        Image(49, {43, CT, 0, 0, 240, 400}, Fx::SCREEN_EFF_00).Mode(Light),
        Image(50, {43, CT, 0, -1, 240, 400}, Fx::SCREEN_EFF_01).Flip(2).Mode(Fade),
        Box(25, {43, RT, 0, 0, 100, 18}, kBlack).Alpha(133),
          TextBox(27, {25, LM, 3, 0, 64, 14}, u"獲得EXP", kCaption),
          Number(19, {25, RT, -4, 4}, NumSeb::NUM_8X10, RT, Var<&S::collectedGarbageNum_>),
          Number(48, {25, RT, -4, 20}, NumSeb::NUM_8X10_W, RT, Var<&S::additionExp_>).Prefix(u"m").Pic(Num::NUM_8X10_Y2).If(Var<&S::additionExpVisible_>),
        Box(18, {43, CB, 0, 0, 228, 20}, kBlack).Alpha(130),
          Label(44, {18, CM}, u"<0>m 突破", {12, kWhite}).Args(Var<&S::distance_>).Outline(kBlack).Bob(2, 10),
          Sprite(63, {18, RB, -30, -6}, kTrainer).Scale(150).Every(2).If(Var<&S::callingPemkoVisible_>),
            Balloon(64, {63, LT, -8, -46}, u"<0>の出番だ！", {9, kBlue, RB}).Args(Var<&S::clerkName_>),
        Box(20, {43, LT, 0, 0, 100, 18}, kBlack).Alpha(133),
          TextBox(21, {20, LM, 3, 0, 74, 14}, u"残りｽﾀｯﾌ", kCaption),
          Number(29, {20, RT, -4, 4}, NumSeb::NUM_8X10, RT, Var<&S::remainingClerksNum_>),
        TextBox(65, {43, LT, 8, 28, 110, 16}, u"スピードアップ!", {12, kBlack, LT}).Outline(kWhite).Bob(2, 6).If(Var<&S::speedUpVisible_>),
        Gauge(17, {43, LT, 4, 19, 144, 8}, Bar::LOCATION_GAUGE0X2, Var<&S::remainingTimeGauge_>),
          Number(23, {17, RT, 26, -1}, NumSeb::NUM_8X10, RT, Var<&S::distance_>),
      Panel(5, {30, LB, 12, -7, 96, 28}, Win::NINE_SLICE_06).Button(kLeft, {10, 10, 3, 20}, Key::KEYENTER).NoPress().NoFocus(),
        Box(13, {5, CM, 0, 0, 90, 22}, {255, 233, 145}).Mode(Light).Pulse(30, 0, 0, 172),
        Label(11, {5, CM, 0, -1}, u"←"),
      Panel(7, {30, RB, -12, -7, 96, 28}, Win::NINE_SLICE_06).Button(kRight, {3, 10, 15, 20}, Key::KEYENTER).NoPress().NoFocus(),
        Box(15, {7, CM, 0, 0, 90, 22}, {255, 234, 146}).Mode(Light).Pulse(30, 0, 0, 172),
        Label(12, {7, CM, 0, -1}, u"→"),

    Group(32, {3, CM, 0, 0, 232, 216}),
      Panel(36, {32, CT, 0, 28, 219, 146}, Win::NINE_SLICE_02),
        Group(62, {36, CT, 0, 5, 207, 53}).Clip(),
          Sprite(61, {62, LT, -10, -64}, kRoad).Mode(Replace).Alpha(209).Every(10),
          Box(70, {62, RB, -1, -1, 80, 28}, kWhite).Lines(kDark),
          Sprite(51, {62, LT, 26, 43}, kTrainer).Every(2),
            Balloon(58, {51, LT, 16, -12}, u"ﾗﾝｸｱｯﾌﾟで\n1回挑戦!", {9, kBlue, LB}),
          Sprite(53, {62, LT, 116, 50}, BodySeb::CLEAN_D).Every(3),
            Balloon(42, {53, LT, 12, -19}, u"シフト登録\n<0>人が参加", {9, kBlue, LB}).Args(Var<&S::remainingClerksNum_>),
          TextBox(59, {62, RM, -3, 6, 76, 12}, u"記録 <0>m", kRecord).Args(Var<&S::bestDistance_>),
          TextBox(60, {62, RB, -3, -2, 76, 12}, u"最高 <0>獲得", kRecord).Args(Var<&S::bestExp_>),
        Panel(54, {36, CB, 0, -4, 207, 83}, Win::NINE_SLICE_00),
          TextBox(37, {54, CM, 0, 0, 199, 60}, u"指導員が落とすゴミを的確に拾って\n店員の経験値をためていこう！\n全員が邪魔者にぶつかると終了です").Space(5).Typed(2000),
      Panel(40, {32, CB, -55, -2, 105, 39}, Win::NINE_SLICE_08).Mode(Fade).Alpha(Var<&S::startButtonAlpha_>).Button(kStart).TouchIf(Var<&S::startButtonTouchable_>).HideFocus(),
        TextBox(41, {40, CM, 0, -1, 95, 16}, u"スタート").AlphaOf(40),
      Panel(52, {32, CT, 0, -3, 226, 36}, Ui::POINT_BAR_FRAME),
        TextBox(39, {52, CM, 0, -3, 160, 16}, u"そうじ訓練", {12, kWhite}).Outline(kBlack),
      Panel(67, {32, CB, 55, -2, 105, 39}, Win::NINE_SLICE_08).Mode(Fade).Alpha(Var<&S::startButtonAlpha_>).Button(kSkip).TouchIf(Var<&S::startButtonTouchable_>),
        TextBox(69, {67, CM, 0, -1, 97, 30}, u"遊ばずに<0>pt\nもらって終了").Args(Var<&S::skipExp_>).Space(2).AlphaOf(67),

    Box(34, {3, CM, 0, 0, 232, 216}, kBlack).Alpha(196).Button(kFinish),
      Label(35, {34, CM, 0, -32}, u"終了！", {20, Color(244, 244, 77)}),
      Label(55, {34, CT, 0, 112}, u"経験値 <0>獲得", {12, kGold}).Args(Var<&S::collectedGarbageNum_>),
      Sprite(56, {34, CT, 0, 190}, kTrainer).Every(2),
      Balloon(57, {34, CT, 0, 152}, u"<0>m 走破!").Args(Var<&S::distance_>),
};
// clang-format on
constexpr KeyFrame kKeys[] = {Hide(30, S::START), Hide(32, S::GAME, 2), Hide(34, S::START, 2),
                              Hold(5, S::END).Touch(false), Hold(7, S::END).Touch(false)};
// A phase takes one frame of the timeline, with the same number as its enum value. MAX_ID, here 3,
// is the length of the timeline, so a new phase goes before it and needs an entry here.
constexpr MyFrameEvent kEvents[] = {{0, S::START}, {1, S::GAME}, {2, S::END}};
constexpr Layout kLayout = For<S>({.name = u"SubFormClerkMission",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = S::MAX_ID,
                                   .firstFocus = 40});

// The fanfare starts in UpdateStart and is stopped by OnTouch when the game begins, so both need
// the same number.
constexpr int kFanfare = 76, kTestClerks = 5;

}  // namespace game::layout::clerk_mission

namespace game {

SubFormClerkMission::SubFormClerkMission() : SubFormEx(layout::clerk_mission::kLayout) {}

// Gathers the runners, builds the world from their ids, and only then lets ShowWorld read it. In a
// test srcClerks_ stays empty, so the skip reward is 0.
bool SubFormClerkMissionSub::Init() {
    std::vector<int> clerkIds;
    if (test_) {
        // The picks are independent, so the same clerk can run more than once.
        while (std::ssize(clerkIds) < layout::clerk_mission::kTestClerks)
            clerkIds.push_back(Util::Random(Data::clerkData.Size()));
    } else {
        for (const auto& clerk :
             HumanManager::GetInstance().GetClerkList(S::CurrentMapId, false, false, false, true)) {
            // The world works with ids only. These references are kept beside them in the same
            // order, because the payout at the end needs the clerks themselves.
            srcClerks_.emplace_back(clerk);
            clerkIds.push_back(clerk->cl_data_id);
        }
    }
    world_ = CleaningWorld(clerkIds, test_ ? -1 : AppDraw::UniformOf(S::CurrentMapId));
    ShowWorld();
    bestDistance_ = S::System::CleanMiniGameBestDistance;
    bestExp_ = S::System::CleanMiniGameBestExp;
    // With nobody on shift neither start nor skip reacts. Both buttons share this flag and the
    // alpha, which drops to 128 to show it.
    startButtonTouchable_ = !clerkIds.empty();
    startButtonAlpha_ = startButtonTouchable_ ? 255 : 128;
    // Two points for each clerk on shift: three clerks make 6, and that sum is handed to
    // FinishDrill just like the haul of a played run.
    skipExp_ = 2 * static_cast<int>(srcClerks_.size());
    return SubFormClerkMission::Init();
}

// Has to follow each change of world_, or the layout keeps showing the state before it.
void SubFormClerkMissionSub::ShowWorld() {
    remainingClerksNum_ = static_cast<int>(world_.srcClerkIdQueue_.size());
    // The clerk whose turn it is stands at the front of the queue. Calling front() needs a queue
    // that isn't empty, so the name is read only while the run goes on, and the last one stays
    // afterwards.
    if (!world_.IsOver()) clerkName_ = Data::clerkData[world_.srcClerkIdQueue_.front()].nickName_;
    collectedGarbageNum_ = world_.collectedGarbageNum_;
    distance_ = world_.distance_;
    bgFrame_ = world_.bgFrame_;
    // These counters hold the frames left. At 0 the element is still shown, and only a negative
    // value hides it.
    callingPemkoVisible_ = world_.remainingClerkChangeFrames_ >= 0;
    additionExpVisible_ = world_.remainingAdditionExpVisibleFrames_ >= 0;
    speedUpVisible_ = world_.remainingSpeedUpVisibleFrames_ >= 0;
}

// --- The phases --------------------------------------------------------------------------------------------

bool SubFormClerkMissionSub::Update() {
    // The report of the clerks' growth has closed.
    if (expGotten_) {
        // In a test TakeExp sets the flag too but no report opens, so the form closes on the next
        // update.
        Pop(false);
        return true;
    }
    // One phase runs per update. When UpdateGame enters END, UpdateEnd has its first turn on the
    // following update.
    if (IsOnTimeLineFrame(START)) {
        UpdateStart();
    } else if (IsOnTimeLineFrame(GAME)) {
        UpdateGame();
    } else if (IsOnTimeLineFrame(END)) {
        UpdateEnd();
    }
    return SubFormClerkMission::Update();
}

// The counter has to restart, because the phases compare it with fixed values to time their
// sounds. The second soft key is cleared from GAME on, and nothing here brings it back.
void SubFormClerkMissionSub::Enter(TimeLineEventId phase) {
    soundFrame_ = 0;
    defaultSoftId2_ = SoftLabel::NONE;
    GotoTimeLineFrame(phase);
}

void SubFormClerkMissionSub::UpdateStart() {
    // The counter is 1 on the first update only, so the music is stopped and the fanfare started
    // just once.
    if (++soundFrame_ != 1) return;
    AppData::StopBgm();
    AppData::PlaySe(layout::clerk_mission::kFanfare);
}

void SubFormClerkMissionSub::UpdateGame() {
    namespace keys = layout::clerk_mission;
    // The music waits for the 20th update, which leaves the start sound from OnTouch some time of
    // its own.
    if (++soundFrame_ == 20) AppData::PlayBgm(SoundDefine::BgmMission);
    // Steering needs the state of a key, not a single press, so it's read here and not in OnTouch.
    // The button on the screen and the arrow key count alike, and both directions can be held
    // together.
    const auto isHeld = [](Key::ID button, Key::ID arrow) {
        return canvas_().CheckKeyState(Key::MaskOf(button)) || canvas_().CheckKeyState(Key::MaskOf(arrow));
    };
    world_.Update({isHeld(keys::kLeft, Key::LEFT), isHeld(keys::kRight, Key::RIGHT)}, loopCounterEx_);
    ShowWorld();
    if (!world_.IsOver()) return;
    // UpdateEnd takes this fade back before it starts the result music. If the form closes
    // earlier, OnFinish does so.
    apdat_->ChangeBgmState(AppData::VOLUMN_STATE::FADE_OUT);
    Enter(END);
}

void SubFormClerkMissionSub::UpdateEnd() {
    // On the 50th update of the phase the result may be confirmed with one press.
    if (++soundFrame_ != 50) return;
    canExit_ = true;
    apdat_->ResetBgmState();
    AppData::PlayBgm(SoundDefine::BgmMissionResult);
}

bool SubFormClerkMissionSub::OnTouch(Key::ID keyId) {
    namespace keys = layout::clerk_mission;
    // Start and skip count in the first phase only, so a second press after Enter(GAME) has no
    // effect.
    const bool mayStart = IsOnTimeLineFrame(START) && startButtonTouchable_;
    if (keyId == keys::kStart && mayStart) {
        apdat_->StopSe(layout::clerk_mission::kFanfare);
        AppData::PlaySe(SoundDefine::MiniGameStart);
        Enter(GAME);
    } else if (keyId == keys::kSkip && mayStart) {
        OnMissionFinish(true);
    } else if (keyId == keys::kFinish && IsOnTimeLineFrame(END)) {
        // A finger that was still steering doesn't take the result away at once.
        if (std::exchange(canExit_, true)) {
            OnMissionFinish(false);
        } else {
            // The exchange has already set canExit_, so the next press leaves, even before the
            // 50th update.
            AppData::PlaySe(SoundDefine::MiniGameCursor);
        }
    }
    return false;
}

// The report opens on top while this form stays below. Update closes it when its turn comes again.
void SubFormClerkMissionSub::OnMissionFinish(bool skip) {
    if (!TakeExp(skip)) return;
    AppData::PlaySe(SoundDefine::CloseSubForm);
    screens::OpenOnTop(screens::LevelUp{.isAllMap = false, .fromMiniGame = true});
}

bool SubFormClerkMissionSub::TakeExp(bool skip) {
    // The flag is set before the test is considered, so a test counts as finished as well and
    // Update can close it. The first call finds false and goes on, and a later one finds true and
    // pays nothing.
    if (std::exchange(expGotten_, true) || test_) return false;
    const int exp = skip ? skipExp_ : collectedGarbageNum_;
    if (!skip) {
        // Only a played run can set a record. The two values are from the last step, since
        // UpdateGame calls ShowWorld before it enters END.
        S::System::CleanMiniGameBestDistance = std::max(distance_, S::System::CleanMiniGameBestDistance());
        S::System::CleanMiniGameBestExp = std::max(exp, S::System::CleanMiniGameBestExp());
    }
    // Takes the clerks gathered in Init, including those who dropped out during the run.
    ClerkTraining::FinishDrill(srcClerks_, exp);
    return true;
}

// Closing during START or GAME pays nothing. After a confirmed result TakeExp finds its flag set
// and does nothing more.
void SubFormClerkMissionSub::OnFinish() {
    if (IsOnTimeLineFrame(END)) TakeExp(false);  // the window may close on the result
    // The phases stopped the music and played their own, so it's handed back to the main game
    // here.
    apdat_->ResetBgmState();
    apdat_->UpdateMainBGM();
}

void SubFormClerkMissionSub::OnDrawBox(const OnDrawData& data) {
    world_.Draw(data.g_, loopCounterEx_, Config::DEBUG && test_);
}

}  // namespace game

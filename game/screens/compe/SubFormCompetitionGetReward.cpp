/*
 * Shows one prize of a contest, which jumps up out of smoke between cheering clerks. The
 * constructor picks the prize, decides which picture is visible and writes the sentence. The
 * timeline then runs to its END event: from there Update offers the next label and a press closes
 * the window, while an earlier press merely jumps ahead. The prize is granted in OnFinish, not
 * when it is shown.
 */
#include "game/screens/compe/SubFormCompetitionGetReward.h"

#include "game/data/Data.h"
#include "game/screens/base/Notice.h"
#include "game/screens/base/Screen.h"
#include "game/screens/compe/Exhibits.h"
#include "game/shell/Util.h"
#include "game/store/AppDraw.h"
#include "game/store/people/BodySet.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/Human.h"
#include "game/store/people/HumanManager.h"
#include "resid/chip.h"
#include "resid/thumbnail.h"

namespace game::layout::competition_get_reward {

using S = SubFormCompetitionGetReward;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 217}, Kit::WINDOW_BASE, u"報酬"),
    Panel(4, {3, CT, 0, 29, 227, 179}, Win::NINE_SLICE_00),
      Group(19, {4, CT, 0, 3, 220, 96}).Clip(),
        Image(20, {19, LT, -11, -34, 240, 146}, Ev::FACILITY_EV),
          Sprite(25, {20, LT, 121, 71}, FxSeb::HALO_SHINING2).Every(2).Hidden(),
          Sprite(27, {20, LT, 104, 109, 32, 32}, IconSeb::ICO32X32_A).Frame(1),
      Group(5, {4, CT, 0, 6, 201, 85}).Draw(Call<&S::OnDrawClerks>),
        Group(22, {5, LB, 50, -19, 100, 65}),
          Sprite(8, {22, CT, 0, 13, 21, 19}, Res::RESCHIP_SEB::REGISTER_EQUIP).Scale(200).Frame(Var<&S::equipmentFrame_>).If(Var<&S::showEquipment_>),
          Sprite(18, {22, CT, 0, 13, 28, 28}, IconSeb::ITEM_LARGE).Frame(Var<&S::pictoFrame_>).If(Var<&S::showPito_>),
          Sprite(26, {22, CM, 0, 0, 120, 85}, Res::RESTHUMBNAIL_SEB::THUMB).Pic(Var<&S::thumbImgId_>).If(Var<&S::showChipThumb_>),
        Sprite(24, {5, CM, 0, 18, 100, 100}, FxSeb::SMOKE_2).Hidden(),
      TextBox(6, {4, CM, 0, 47, 203, 61}, u"<0>").Args(Var<&S::rewardText_>).Space(2).Typed(),
};
/// The prize jumps up, hangs in the air, falls and settles.
constexpr std::array<KeyFrame, 4> Jump(short uid, short top, short falls, short bottom, short end) { return {
  Ease(uid, 2, 7).At(0, top), Ease(uid, 9, 6).At(0, falls), Ease(uid, 15, 11).At(0, bottom), Ease(uid, 26, 10).At(0, end),
}; }
// The numbers after the id are start and length, and each step starts where the last one ends: the
// smoke goes 1 + 2 = 3, 3 + 2 = 5 and so on up to 13. The shine fades in from 21 for 6 frames and
// holds from 27 for 9, which ends at 36, the length of the timeline.
constexpr KeyFrame kEffects[] = {
  Hold(24, 1, 2).Frame(0), Hold(24, 3, 2).Frame(1), Hold(24, 5, 2).Frame(3),
  Hold(24, 7, 2).Frame(5), Hold(24, 9, 2).Frame(6), Hold(24, 11, 2).Frame(7),
  Hold(25, 20).Alpha(0), Ease(25, 21, 6).Alpha(255), Hold(25, 27, 9),
};
// Elements 8, 18 and 26 are equipment, pictograph and thumbnail. They share one timing, 2 + 7 = 9,
// 9 + 6 = 15, 15 + 11 = 26 and 26 + 10 = 36, so the jump looks alike whichever is visible. The
// thumbnail has its own heights because it is placed from the middle of the group, not from its
// top.
constexpr auto kKeys = Join(Jump(8, -10, -8, 13, 5), Jump(18, -10, -8, 13, 5), Jump(26, -26, -24, -4, -12), kEffects);
// clang-format on
constexpr MyFrameEvent kEvents[] = {{35, S::END}, {.frame = 0, .id = S::START, .stop = false, .sound = 16}};
// Frames count from 0, so the END event on frame 35 is the last of the 36.
constexpr Layout kLayout = For<S>({.name = u"SubFormCompetitionGetReward",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 36,
                                   .right = SoftLabel::NONE,
                                   .rootKey = Key::_0});

}  // namespace game::layout::competition_get_reward

namespace game {

SubFormCompetitionGetReward::SubFormCompetitionGetReward()
    : SubFormEx(layout::competition_get_reward::kLayout) {}

SubFormCompetitionGetRewardSub::SubFormCompetitionGetRewardSub(bool isWinner, int compeRewardId,
                                                               int rewardType) {
    const CompeRewardData& reward = Data::compeRewardData[compeRewardId];
    // The same reward holds prizes for winning and for taking part; isWinner chooses the side and
    // rewardType the prize within it.
    prize_ = isWinner ? CompetitionPrize::ForWinning(reward, rewardType)
                      : CompetitionPrize::ForTakingPart(reward, rewardType);
    showChipThumb_ = prize_.model;
    showEquipment_ = prize_.equipment;
    // The amounts are taken as one unbroken run of numbers from money to KPOINT. A kind placed in
    // between would get a pictograph as well.
    showPito_ =
        rewardType >= CompeRewardData::REWARD_TYPE_MONEY && rewardType <= CompeRewardData::REWARD_TYPE_KPOINT;
    if (prize_.model) thumbImgId_ = prize_.model->thumbnail_;
    if (prize_.equipment) equipmentFrame_ = prize_.equipment->equipFrame_;
    // Set for things too, where it does no harm: showPito_ hides the picture.
    pictoFrame_ = exhibits::Pictograph(prize_);
    // Must come after prize_ and showPito_, since GetSentence reads both.
    rewardText_ = GetRewardText();

    clerk_l = HumanManager::GetInstance().GetClerkList(-1, false, false, true);
    // Shuffled once here and not while drawing, or the clerks would change places from frame to
    // frame.
    MyExtensions::Shuffle(clerk_l);
}

Text SubFormCompetitionGetRewardSub::GetRewardText() const {
    return (prize_.isForTakingPart ? LT(u"参加賞<br>") : LT(u"優勝賞品<br>")) + GetSentence();
}

// Things are named and amounts are worded by kind. A prize that is neither gives an empty
// sentence, which leaves the heading alone in the box.
Text SubFormCompetitionGetRewardSub::GetSentence() const {
    if (prize_.model || prize_.equipment)
        return LT(u"<co=00B0F0><0></co>を設置できるようになりました！", exhibits::Describe(prize_));
    if (!showPito_) return u"";
    // Starts as the bare number. Money is replaced by a text in yen below, and points for winning
    // get their unit; points for taking part stay a number.
    Text amount = Comma(prize_.amount);
    if (prize_.kind == CompeRewardData::REWARD_TYPE_IDEA) {
        // Ideas have a sentence of their own with a counter, and the one for taking part also
        // carries the picture of an idea.
        return prize_.isForTakingPart ? LT(u"<pic=idea> <co=00B0F0><0>個</co>を貰いました！", amount)
                                      : LT(u"<co=00B0F0><0>個</co>を貰いました！", amount);
    }
    if (prize_.kind == CompeRewardData::REWARD_TYPE_MONEY) {
        amount = YEN(prize_.amount);
    } else if (!prize_.isForTakingPart) {
        amount = Points(prize_.amount);
    }
    return LT(u"<co=00B0F0><0></co>を貰いました！", amount);
}

bool SubFormCompetitionGetRewardSub::Update() {
    // Set before the base updates, on each pass, so the label appears as soon as the timeline
    // stands on END, whether it ran there or was sent there.
    defaultSoftId2_ = IsOnTimeLineFrame(END) ? SoftLabel::NEXT : SoftLabel::NONE;
    return SubFormCompetitionGetReward::Update();
}

bool SubFormCompetitionGetRewardSub::OnClick(Key::ID keyId) {
    SubFormCompetitionGetReward::OnClick(keyId);
    if (!IsTapOrSoftKey(*this, keyId)) return false;
    // During the animation a press can't close the window, so it takes two presses to leave early:
    // one to skip and one to close.
    if (IsOnTimeLineFrame(END)) {
        AppData::PlaySe(SoundDefine::CloseSubForm);
        Pop(false);
    } else {
        AppData::PlaySe(SoundDefine::ClickButton);
        GotoTimeLineFrame(END);
    }
    return false;
}

/// Two on either side, facing the prize.
void SubFormCompetitionGetRewardSub::OnDrawClerks(const OnDrawData& data) {
    // Offsets from the lower left corner of the box: the inner pair at 54 and 147 comes first,
    // then the outer pair at 24 and 177. Two clerks thus stand next to the prize, one on either
    // side.
    constexpr Point kPlaces[] = {{54, -1}, {147, -1}, {24, 1}, {177, 1}};
    // Fewer than four clerks fill the first places, and those beyond four are left out.
    for (std::size_t i = 0; i < std::min(clerk_l.size(), std::size(kPlaces)); ++i) {
        // Even places are on the left and odd ones on the right, so reordering kPlaces would turn
        // clerks away from the prize.
        const int sheet = i % 2 == 0 ? Res::RESBODY_SEB::HAPPY_D_U : Res::RESBODY_SEB::HAPPY_D;
        AppDraw::DrawCharacter(data.g_, AppDraw::CLERK, data.x_ + kPlaces[i].X,
                               data.y_ + data.height_ + kPlaces[i].Y, clerk_l[i]->cl_data_id, sheet,
                               BodySet::GetFrame(sheet, frame_, true),
                               AppDraw::UniformOf(clerk_l[i]->mapId_));
    }
}

}  // namespace game

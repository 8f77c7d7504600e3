/*
 * Runs a one-reel slot machine in which the prize is the row where the reel comes to rest.
 * slotPosY_ drives it: Update moves it on, it wraps at the height of the list, and both the drawn
 * texts and the prize are read from it. A click takes reel_ from MOVE to BREAK, the end of braking
 * takes it to REWARD, and it never goes back. Nothing is handed over until OnFinish, so closing
 * the form settles the outcome.
 */
#include "game/screens/minigame/SubFormSlot.h"

#include "base/graphics/text/TextLayout.h"
#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Easing.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/goals/SlotManager.h"
#include "game/store/map/Building.h"
#include "game/store/map/MapChip.h"

namespace game::layout::slot {

using S = SubFormSlot;
// While the reel brakes neither button shows, as the stop button asks for IsTurning and OK asks
// for this.
constexpr auto kStopped = Var<&S::IsStopped>;

// clang-format off
constexpr Element kElements[] = {
  Pattern(91, kScreen, Win::FORM_CUTIN),
  Window(3, {2, LT, 0, -2, 240, 209}, Win::NINE_SLICE_25),
    Panel(15, {3, CT, 0, 30, 206, 90}, Win::NINE_SLICE_26),
    Panel(23, {3, CT, 0, 123, 224, 49}, Win::NINE_SLICE_03),
      Group(59, {23, CM, 0, 0, S::SLOT_WIDTH, S::SLOT_HEIGHT - 1}).Clip(),
        Panel(54, {59, CM, 0, 0, S::SLOT_WIDTH, S::SLOT_HEIGHT}, Win::NINE_SLICE_07),
          Panel(75, {54, CM, 0, 0, S::SLOT_WIDTH, S::SLOT_HEIGHT}, Win::NINE_SLICE_11).Mode(Fade).Alpha(128).If(!kStopped),
          Hook(68, {54, LT, 0, 0, S::SLOT_WIDTH, S::SLOT_HEIGHT}, Call<&S::OnDrawSlot1Text>),
    Panel(6, {3, CT, 0, 175, 167, 29}, Win::NINE_SLICE_14).Button(Key::USER1, {20, 20, 20, 40}).HideFocus().If(Var<&S::IsTurning>),
      TextBox(7, {6, CM, 0, 0, 93, 16}, u"ストップ"),
    Sprite(34, {3, LT, 180, 90, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(15),
      Balloon(93, {34, LT, 14, 6}, u"何がもらえるかな", {9, kBlack, CB}).If(!kStopped),
      Balloon(99, {34, LT, 14, 4}, u"やったね", {9, kBlack, CB}).If(kStopped),
    Hook(44, {3, CM, -24, 1}, Call<&S::OnDrawShelf>),
    Panel(29, {3, CT, 0, 2, 230, 24}, Win::NINE_SLICE_25),
      TextBox(33, {29, CM, 0, 0, 166, 14}, u"<0> 魅力ボーナス", {10, kWhite}).Args(Var<&S::chipName_>),
    Balloon(32, {3, LT, 116, 45}, u"魅力 <0>", {9, kBlack, CB}).Args(Var<&S::charm_>).NoCommas().If(!kStopped),
    Panel(101, {3, CT, 0, 175, 82, 29}, Win::NINE_SLICE_08).Button(Key::USER2, {40, 20, 40, 40}).If(kStopped),
      TextBox(103, {101, CM, 0, 0, 62, 16}, u"OK"),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormSlot", .elements = kElements, .right = SoftLabel::NONE});

}  // namespace game::layout::slot

namespace game {

SubFormSlot::SubFormSlot() : SubFormEx(layout::slot::kLayout) {}

// The Ref holds the building because OnFinish still writes to it. slot1Text_ is filled in the
// order of slot_l, so one row index serves for both the prize and its text.
SubFormSlotSub::SubFormSlotSub(const MapChip& mapChip)
    : building_(Self(&Checked(mapChip.GetBuilding()))), slot_l(SlotManager::GetInstance().GetSlotIdList()) {
    chipName_ = building_->GetBuildingName();
    charm_ = building_->GetCharm();
    for (const int id : slot_l)
        slot1Text_.push_back(LT(Data::slotData[id].explain_, Data::slotData[id].rewardValue_));
}

// Position 50 gives 50 / 24 = row 2. Wrapping keeps slotPosY_ below the list's height, so the
// index stays within slot_l.
int SubFormSlotSub::GetShownPrize() const {
    return slot_l.empty() ? -1 : port::At(slot_l, slotPosY_ / SLOT_HEIGHT);
}

bool SubFormSlotSub::Update() {
    constexpr int kMusicFrame = 15;
    // Without prizes the list's height is 0, and the remainder taken below would divide by zero.
    if (slot_l.empty()) {
        Pop(false);
        return true;
    }
    if (frame_ == kMusicFrame) music_.Play(SoundDefine::BgmSlot);
    // At 6 a frame, a row passes in four frames. With five prizes the height is 120, so 114 is
    // followed by 0.
    if (reel_ == STATE::MOVE) slotPosY_ = (slotPosY_ + SLOT_SPEED) % GetListHeight();
    if (reel_ == STATE::BREAK) Brake();
    return SubFormSlot::Update();
}

/// It will rest one to three rows further on, but never turns more than once.
void SubFormSlotSub::InitStopSlot() {
    AppData::PlaySe(SoundDefine::SlotButton);
    reel_ = STATE::BREAK;
    initBreakPosY_ = slotPosY_;
    // The division drops the part of a row already passed, so the stop lies on a row's edge. With
    // five rows, position 30 is in row 1: a draw of 0 stops at 48, a draw of 2 at 96.
    const int stopPosY = (slotPosY_ / SLOT_HEIGHT + Util::Random(3) + 1) * SLOT_HEIGHT % GetListHeight();
    // A stop that isn't ahead lies beyond the wrap, so one list height is added: from 102 to 0
    // with five rows it is 0 - 102 + 120 = 18. Equal positions give a full turn instead of no
    // movement.
    totalBreakDistance_ = stopPosY - slotPosY_ + (stopPosY > slotPosY_ ? 0 : GetListHeight());
    Trace(u"SLOT[0] Break index ", slotPosY_ / SLOT_HEIGHT, u", stop index ", stopPosY / SLOT_HEIGHT,
          u" : Break at Y = ", slotPosY_, u", Stop at Y ", stopPosY, u" break distance ", totalBreakDistance_,
          u" rewardSlotId ", port::At(slot_l, stopPosY / SLOT_HEIGHT));
}

// The position is worked out from initBreakPosY_ each time, not from the previous frame, so
// rounding can't add up and the reel ends on the row's edge. Counts 0 to 45 move it; the call
// after them switches to REWARD.
void SubFormSlotSub::Brake() {
    constexpr int kBrakeFrames = 45;
    if (anim_cnt_ <= kBrakeFrames) {
        const int travelled = Easing::OutQuad(anim_cnt_++, kBrakeFrames, totalBreakDistance_, 0);
        slotPosY_ = (initBreakPosY_ + travelled) % GetListHeight();
        return;
    }
    reel_ = STATE::REWARD;
    AppData::GetInstance().StopSe(SoundDefine::SlotButton);
    AppData::GetInstance().PlayJingle(SoundDefine::SlotStop);
}

// USER1 stops a turning reel and closes the form once it rests. During BREAK neither key acts
// here, so a second press can't draw another stop.
bool SubFormSlotSub::OnClick(Key::ID keyId) {
    if (keyId == Key::USER1 && IsTurning()) {
        InitStopSlot();
    } else if ((keyId == Key::USER1 || keyId == Key::USER2) && IsStopped()) {
        AppData::PlaySe(SoundDefine::CloseSubForm);
        Pop(false);
    }
    SubFormSlot::OnClick(keyId);
    return false;
}

void SubFormSlotSub::OnFinish() {
    // A completed shelf gets nothing more. Leaving before the reel rests, even while it brakes,
    // gives no prize.
    if (!building_->flag_.Has(Building::FLAG_SLOT_COMPLETED)) {
        if (IsStopped())
            SlotManager::GetInstance().HandOver(GetShownPrize(), *building_);
        else
            building_->flag_.Set(Building::FLAG_SLOT_AVAILABLE);  // the offer stands
    }
    music_.End();
    canvas_().ClearKeyBuffer();
}

void SubFormSlotSub::OnDrawSlot1Text(const OnDrawData& data) {
    if (slot1Text_.empty()) return;
    data.g_.PushFont(12);
    const Finally popFont([&] { data.g_.PopFont(); });
    // The window is one row high, so at most two rows show. At position 30, row 1 is drawn 6 below
    // the top and row 2 is 18 above it; the remainder puts row 0 above the last row.
    for (const int above : {0, 1}) {
        const Text& text = port::At(slot1Text_, (slotPosY_ / SLOT_HEIGHT + above) % std::ssize(slot1Text_));
        TextLayout::Draw(data.g_, text, data.x_, data.y_ + slotPosY_ % SLOT_HEIGHT - above * SLOT_HEIGHT,
                         SLOT_WIDTH, SLOT_HEIGHT, Color(40, 40, 40), 0, layout::CM);
    }
}

/// It stands below the balloon that tells its charm.
void SubFormSlotSub::OnDrawShelf(const OnDrawData& data) {
    const Point foot(data.x_ + 20, data.y_ + 8);
    const ChipModel& model = Checked(building_->Model());
    const Seb& sheet = Checked(model.GetSeb());
    // The box of frame 0 places the whole shelf: its bottom middle lands on foot. The stock frames
    // use the same offset, so they stay aligned with it.
    const Rect bounds = sheet.GetBoundingRect(0);
    const auto draw = [&](int frame) {
        SebImage::Draw(*Resource::chip, data.g_, foot.X - (bounds.X + bounds.Width / 2),
                       foot.Y - (bounds.Y + bounds.Height), model.seb_, frame, {.img = model.img_});
    };
    draw(0);
    // Frame 0 is the shelf and frame row + 1 its stock in that row. A sheet with two frames can
    // therefore show stock for row 0 only.
    for (int row = 0; row < Building::kRows && row + 1 < sheet.GetMaxFrame(); ++row) {
        if (model.Check(ChipModel::FLAG_DRAW_STOCK) && !building_->isOutOfStockShelf(row)) draw(row + 1);
    }
}

}  // namespace game

/*
 * Lays out and fills the detail window of a facility, in an indoor and an outdoor form built from
 * one element template. ShowModel settles which model is shown and fills in name, picture and
 * upkeep; ShowUse then adds level, experience and reward. Indoors both run for any model, while
 * outdoors ShowUse is kept for models that can be used. The layout reads the results from the
 * fields through Var, so a window without a model simply shows their defaults.
 */
#include "game/screens/layout/SubFormChipInfo.h"

#include "base/resources/Seb.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Util.h"
#include "game/store/map/Building.h"
#include "game/store/map/MapChip.h"
#include "resid/thumbnail.h"

namespace game::layout::chip_info {

using S = SubFormChipInfo;

// clang-format off
template <bool Outdoors>
constexpr auto kElements = Join(
  Window(3, {2, LT, 0, 0, 240, 217}, Kit::WINDOW_BASE, u"詳細情報"),
    Panel(10, {3, CT, 0, 83, 220, 125}, Win::NINE_SLICE_00),
      TextBox(12, Outdoors ? Place{10, LT, 30, 33, 78, 15} : Place{10, LT, 23, 36, 93, 12}, u"<0>", {12, kBlack, LM}).Args(Var<&S::chipName_>),
      Sprite(11, {10, LT, Outdoors ? 7 : 3, 31, 20, 20}, IconSeb::BUILD_ICON01).Frame(1),
      Group(16, {10, LT, 1, Outdoors ? 50 : 49, 218, 75}),
        TextBox(50, Outdoors ? Place{16, CT, 0, 7, 210, 16} : Place{16, CT, 0, 9, 210, 20}, u"<0>").Args(Var<&S::explain1_>),
        TextBox(51, Outdoors ? Place{16, CT, 0, 25, 210, 16} : Place{16, CT, 0, 30, 210, 19}, u"<0>").Args(Var<&S::explain2_>),
        Outdoors
          ? TextBox(27, {16, CM, 0, 0, 210, 29}, u"店前にあると評判が<0>上がりそう\n維持費 <1>").Args(Var<&S::topic_>, Var<&S::upkeep_>).Space(1).Y(Var<&S::topicPosY_>)
          : TextBox(25, {16, CT, 0, 50, 210, 19}, u"維持費 <0>").Args(Var<&S::upkeep_>),
      Gauge(38, {10, LT, 141, 38, 72, 8}, Bar::LOCATION_GAUGE0, Var<&S::expGauge_>).Margin(1).If(Var<&S::isUseableChip_>),
        TextBox(53, {38, LT, Outdoors ? -25 : -24, -2, 22, 12}, u"EXP", {10, kWhite, RM}).Outline(kBlack),
    Group(42, {3, CT, 0, 33, 220, 81}).Clip(),
      Image(24, {42, CB, 0, 0, 240, 146}, Ev::FACILITY_EV),
      Sprite(49, {42, CM, 0, 0, 120, 85}, Res::RESTHUMBNAIL_SEB::THUMB).Pic(Var<&S::chipImgId_>),
      Panel(47, {42, LT, 0, 0, 220, 89}, Win::NINE_SLICE_00COVER),
      Hook(31, {42, LT, 80, 48}, Call<&S::OnDrawChip>),
      TextBox(52, {42, CB, 0, -4, 110, 12}, u"単価 <0>").Args(Var<&S::moneyGet_>).If(Var<&S::showMoneyGet_>),
    Box(45, {3, LT, 13, 134, 214, 1}, {212, 215, 229}),
    Sprite(54, {3, LT, 17, 41, 14, 10}, ComSeb::LV).If(Var<&S::isUseableChip_>),
      Number(40, {54, RM, 2, 0}, NumSeb::NUM_8X10, LM, Var<&S::level_>)
);
// clang-format on
constexpr Layout kIndoorLayout = For<S>({.name = u"SubFormChipInfo2", .elements = kElements<false>});
constexpr Layout kOutdoorLayout = For<S>({.name = u"SubFormChipInfoOutside", .elements = kElements<true>});

// How far the outdoor text on reputation and upkeep moves down when reward lines stand above it.
// Centred in a group 75 high, that box of 29 covers about 23 to 52 and would run into explain2_ at
// 25 to 41. Moved by 22 it starts at about 45, just below.
constexpr int kBelowReward = 22;

}  // namespace game::layout::chip_info

namespace game {

SubFormChipInfo2::SubFormChipInfo2() : SubFormChipInfo(layout::chip_info::kIndoorLayout) {}

SubFormChipInfoOutside::SubFormChipInfoOutside() : SubFormChipInfo(layout::chip_info::kOutdoorLayout) {
    // The field starts as true for the indoor form. Outdoors, level and gauge stay hidden until
    // Init has found a model that can be used.
    isUseableChip_ = false;
}

// A chip takes precedence over the model passed in, whose value is then replaced. If both are
// null, no field is touched and the caller gets null.
const ChipModel* SubFormChipInfo::ShowModel(MapChip* chip, const ChipModel* model) {
    if (chip) {
        // The count stops at its maximum instead of overflowing. A model shown without a chip
        // counts nothing.
        chip->touchCount_ = port::SaturatingAdd(chip->touchCount_, 1);
        model = chip->Model();
    }
    if (!model) return nullptr;
    // A building's own name goes before the general name of its model.
    chipName_ = chip && chip->GetBuilding() ? chip->GetBuilding()->GetBuildingName() : model->name_;
    chipImgId_ = model->thumbnail_;
    upkeep_ = YEN(model->GetUpKeep());
    return model;
}

void SubFormChipInfo::ShowUse(const ChipModel& model) {
    // Levels are stored from zero, so a stored 0 is shown as 1.
    level_ = model.lv_ + 1;
    // Experience is mapped from the range 0 to GetRequireExp onto 0 to 1 for the gauge: 30 of 120
    // gives 0.25.
    expGauge_ = Util::RateConvert(static_cast<float>(model.exp_), 0.0f,
                                  static_cast<float>(model.GetRequireExp()), 0.0f, 1.0f, true);
    explain1_ = GetExplain1(model);
    explain2_ = model.GetRewardText();
    showMoneyGet_ = model.isGetMoney();
    // The price text is only needed when showMoneyGet_ is set, since its element is hidden
    // otherwise.
    if (showMoneyGet_) moneyGet_ = YEN(model.GetRewardMoney());
}

// Builds the first line according to the reward type. The two types that share a case name the
// number of uses needed, while REWARD_HASHIGO names the size of the reward itself. Other types
// leave the line empty, though ShowUse still fills the second one.
Text SubFormChipInfo::GetExplain1(const ChipModel& model) {
    switch (model.rewardType_) {
        case ChipModel::REWARD_K_POINT:
        case ChipModel::REWARD_IDEA:
            // Both placeholders are filled from a single argument, whose two parts are joined by a
            // tab.
            return LT(u"お客さんが<0>回<1>と ",
                      Concat(Comma(model.GetRequireUseNum()), u"\t", model.GetUseTypeText()));
        case ChipModel::REWARD_HASHIGO:
            return LT(u" お客さんが+<0>回はしごしやすくなる ", Comma(model.GetRewardNum()));
        default:
            return u"";
    }
}

bool SubFormChipInfo2Sub::Init() {
    // cm_ is overwritten with the model really shown, so from here on it may differ from the
    // constructor's argument.
    cm_ = ShowModel(mapchip_, cm_);
    if (cm_) ShowUse(*cm_);
    return SubFormChipInfo2::Init();
}

bool SubFormChipInfoOutsideSub::Init() {
    SubFormChipInfoOutside::Init();
    cm_ = ShowModel(mapchip_, cm_);
    // Without a model the window still opens, with its defaults.
    if (!cm_) return true;
    topic_ = Comma(cm_->topic_up_);
    // Must follow ShowModel, which has just set chipImgId_ to the model's thumbnail. Models with
    // this flag get a fixed picture instead.
    if (cm_->Check(ChipModel::FLAG_LAYOUTCHANGE)) chipImgId_ = Res::RESTHUMBNAIL_IMG::ICON_CHIP_001;
    isUseableChip_ = cm_->IsUseableOutdoorChip();
    if (isUseableChip_) ShowUse(*cm_);
    // The text moves down only if ShowUse has run and the model also has a reward for use.
    // Otherwise it stays centred.
    topicPosY_ = isUseableChip_ && cm_->HasUseReward() ? layout::chip_info::kBelowReward : 0;
    return true;
}

// Called by the hook, which comes after the picture in the layout table. Only the signboard is
// drawn here; other models with the flag keep the fixed picture alone.
void SubFormChipInfoOutsideSub::OnDrawChip(const OnDrawData& data) {
    if (!cm_ || cm_->id_ != ChipModel::ID_SIGNBOARD || !cm_->Check(ChipModel::FLAG_LAYOUTCHANGE)) return;
    // The design is read from the player's layout of the current map at each draw, not stored in
    // the window.
    const int frame = PlayerData::GetInstance().GetLayout(S::CurrentMapId).signBoardSebFrame_;
    Checked(cm_->GetSeb()).Draw(data.g_, data.x_, data.y_, frame);
}

}  // namespace game

/*
 * Lets the player share out points over a clerk's three parameters ahead of the level-ups. The
 * plan lives in the clerk's own data and not in the screen: a press goes from OnClick to Plan,
 * which changes the count there, and on to ShowPlan, which works out the texts and the points left
 * again. The parameter number, 0 to 2, is the common index of keys, explanations, values and plan,
 * so these tables must keep one order.
 */
#include "game/screens/clerk/SubFormPreLvUp.h"

#include "game/data/ClerkData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/clerk/ClerkRow.h"
#include "game/shell/Util.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/ClerkTraining.h"

namespace game::layout::pre_lv_up {

using S = SubFormPreLvUp;
constexpr Pen kWhiteText{12, kWhite};

// The keys of the two buttons in a row, and the text shown once a point has been added there.
struct Parameter {
    Key::ID minus, plus;
    Text explanation;
};
// Both the layout and OnClick look the keys up here. They skip _4, so a key can't be worked out
// from the parameter number.
constexpr Parameter kParameters[] = {{Key::_0, Key::_1, u"休憩しにくくなります"},
                                     {Key::_2, Key::_3, u"ﾌﾟﾚｾﾞﾝﾄをもらいやすい"},
                                     {Key::_5, Key::_6, u"店内の移動速度アップ"}};

// clang-format off
template <int I, short Uid = 20 + 10 * I>
constexpr auto Plan(Source name) {
  // A row takes the ids from Uid to Uid + 5, and Uid grows by 10: row 0 has 20 to 25, row 1 has 30
  // to 35. The layout's firstFocus of 24 is therefore the plus button of row 0. Rows lie 28 apart,
  // at 78, 106 and 134.
  return Join(
  Sprite(Uid, {3, LT, 96, 78 + 28 * I, 23, 12}, IconSeb::ST_BESIDE).Frame(I),
    TextBox(Uid + 1, {Uid, LT, 17, 1, 31, 12}, name, {12, kWhite}).Outline(kBlack),
    Panel(Uid + 2, {Uid, LT, 49, -4, 85, 22}, Win::NINE_SLICE_03),
      Sprite(Uid + 4, {Uid + 2, RM, -2, 0, 20, 20}, UiSeb::BUTTON12).Frame(1).Button(kParameters[I].plus, {24, 5, 5, 5}, Key::KEYENTER),
      Sprite(Uid + 3, {Uid + 2, LM, 1, 0, 20, 20}, UiSeb::BUTTON12).Button(kParameters[I].minus, {5, 5, 24, 5}, Key::KEYENTER),
      TextBox(Uid + 5, {Uid + 2, CM, 0, 0, 50, 12}, u"<0>", {11, kWhite}).Outline(kInk).Args(Var<&S::plusPointText_, I>));
}

constexpr auto kElements = Join(
  Window(3, {2, LT, 0, 0, 240, 217}, Kit::WINDOW_BASE, u"ポイントの割振り"),
    Panel(96, {3, RT, -6, 28, 139, 152}, Win::NINE_SLICE_03),
      TextBox(112, {96, CB, 0, -5, 128, 20}, u"<0>", kWhiteText).Args(Var<&S::explainText_>),
      TextBox(8, {96, CM, 1, -43, 106, 19}, u"残り <0> pt", {12, kGold}).Args(Var<&S::pointLeft_>),
      TextBox(152, {96, CT, 0, 7, 75, 12}, u"割振り", kWhiteText),
    Plan<0>(u"体力"), Plan<1>(u"接客"), Plan<2>(u"早さ"),
    Group(95, {3, LT, 10, 49, 84, 130}).Clip(),
      Image(4, {95, LT, -184, 2, 232, 70}, Ev::STATUS_UP).Scale(200),
      Box(57, {95, CT, 0, 2, 84, 43}, {24, 96, 106}),
      Hook(113, {95, CT, 0, 101, 1, 1}, Call<&S::OnDrawClerk>),
      Repeat<3>([]<int I>() { return Join(
        TextBox(51 + 2 * I, {95, RT, -8, 3 + 14 * I + I / 2, 45, 12}, u"<0>", {12, kWhite, RM}).Outline(kBlack).Args(Var<&S::currentPoint_, I>),
        Sprite(50 + 2 * I, {95, LT, 10, 3 + 14 * I, 23, 12}, IconSeb::ST_ICON4).Frame(I));
      }),
    Group(102, {3, CM, 0, 89, 212, 34}),
      Panel(105, {102, CM, 0, 0, 220, 33}, Win::NINE_SLICE_00),
        Group(108, {105, LT, 182, 4, 42, 27}).Clip(),
          Sprite(107, {108, RT, 0, 7, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(7),
      TextBox(104, {102, CM, -1, -1, 202, 27}, u"割り振ったポイントが\nレベルアップの時に入手できます", {10}).Space(3),
    TextBox(150, {3, LT, 14, 34, 75, 12}, u"現在の能力", {12, kHeadline})
);
// clang-format on
constexpr Layout kLayout =
    For<S>({.name = u"SubFormPreLvUp", .elements = kElements, .firstFocus = 24, .hidesWhenCovered = true});

}  // namespace game::layout::pre_lv_up

namespace game {

SubFormPreLvUp::SubFormPreLvUp() : SubFormEx(layout::pre_lv_up::kLayout) {}

// clerk_ is a reference, so the clerk's data must outlive this screen.
SubFormPreLvUpSub::SubFormPreLvUpSub(const Clerk& human)
    : clerk_(Checked(human.cl_data_)), mapId_(human.mapId_) {}

bool SubFormPreLvUpSub::Init() {
    const Text capMark = Zh_CN() ? Text(u"(最大)") : LT(u"(MAX)");  // Not translated: Chinese
    // The order must be that of the parameter numbers, since the loop below picks the value by
    // param.
    const std::array values{clerk_.GetMaxStamina(), clerk_.GetWill(), clerk_.GetDevelop()};
    for (int param = 0; param < ClerkData::PARAM_NUM; ++param) {
        // The cap is judged by the plain parameter, while the text shows the value from the
        // getters above.
        const bool capped = clerk_.GetPlainParam(param) >= ClerkData::PARAM_MAX[param];
        currentPoint_[param] = capped ? Concat(Comma(values[param]), u" ", capMark) : Comma(values[param]);
    }
    // Also sets pointLeft_, without which OnClick would refuse the first plus.
    ShowPlan();
    return SubFormPreLvUp::Init();
}

void SubFormPreLvUpSub::ShowPlan() {
    // The sign stands before zero too: a parameter without planned points shows +0.
    for (int param = 0; param < ClerkData::PARAM_NUM; ++param)
        plusPointText_[param] = u"+" + Comma(clerk_.preLvUpAddParam_[param]);
    // Asked for anew after each change instead of being counted up and down here, so it can't
    // drift from the plan.
    pointLeft_ = ClerkTraining::GetPointLeft(clerk_);
}

Text SubFormPreLvUpSub::GetExplainText(int bonusType) {
    const auto& parameters = layout::pre_lv_up::kParameters;
    if (bonusType == -2) return LT(u"これ以上は割り振れません");
    // A number that is no index, such as -1, gives an empty text.
    return Lib::CheckLength(parameters, bonusType) ? LT(parameters[bonusType].explanation) : Text(u"");
}

void SubFormPreLvUpSub::Plan(int param, int step) {
    AppData::PlaySe(SoundDefine::Plus);
    clerk_.preLvUpAddParam_[param] += step;
    // Taking a point back passes -1, which clears the explanation left by an earlier press.
    explainText_ = GetExplainText(step > 0 ? param : -1);
    ShowPlan();
}

bool SubFormPreLvUpSub::OnClick(Key::ID keyId) {
    for (int param = 0; param < ClerkData::PARAM_NUM; ++param) {
        const auto& keys = layout::pre_lv_up::kParameters[param];
        // A plan can't go below zero: at 0 the minus button does nothing.
        if (keyId == keys.minus && clerk_.preLvUpAddParam_[param] > 0) Plan(param, -1);
        // With no points left a plus is dropped without a word; the text about missing room is for
        // a clerk who still has points.
        if (keyId != keys.plus || pointLeft_ < 1) continue;
        // HasRoom is asked before Plan, because Plan itself checks no limit.
        if (ClerkTraining::HasRoom(clerk_, param)) {
            Plan(param, 1);
        } else {
            explainText_ = GetExplainText(-2);
        }
    }
    return false;
}

/// The reminder doesn't hold it open.
bool SubFormPreLvUpSub::OnSelectBack() {
    // A clerk for whom IsMaxParameter holds gets no reminder, even with points left.
    if (pointLeft_ > 0 && !clerk_.IsMaxParameter()) {
        AppData::PlaySe(SoundDefine::Warn);
        Push(SubFormDialogOKSub::MakeOKDialog(u"ポイントが残っています<br>全ポイント割り振ってください。"));
    }
    return true;
}

void SubFormPreLvUpSub::OnDrawClerk(const OnDrawData& d) {
    // The clerk is drawn at double size. The pop must follow, or what is drawn afterwards would be
    // doubled too.
    d.g_.PushMatrix(Matrix::Scale(2, 2, 0, 0));
    DrawClerk(d.g_, clerk_.id_, mapId_, Res::RESBODY_SEB::STAND_D_U, frame_, d.x_, d.y_);
    d.g_.PopMatrix();
}

}  // namespace game

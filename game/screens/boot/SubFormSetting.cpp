/*
 * Lays out and runs the settings screen for draw priority, game speed, the two volumes and screen
 * orientation. One table, kSettingControls, ties each key to a kind of setting and a value. The
 * highlights search it to find the present choice and OnTouch searches it to apply a new one, so
 * both follow the same rows. The values live in the settings record and not in the form, which
 * holds just the line of explanation. A touch goes through Settings::Set at once, and OnFinish
 * then saves the record.
 */
#include "game/screens/boot/SubFormSetting.h"

#include "base/app/IApplication.h"
#include "base/port/Config.h"
#include "game/player/Settings.h"
#include "game/screens/base/Screen.h"
#include "game/shell/GameView.h"
#include "online/http/Servers.h"

namespace game::layout::setting {

using S = SubFormSetting;
using enum CUSTOM_KEY_ID;
constexpr Pen kLabel{10, kHeadline, LM};
// These go to Button along with the key. The two choices of a pair get their margin on opposite
// sides, an arrow gets it on both.
constexpr Edges kLeftward{10, 0, 0, 0}, kRightward{0, 0, 10, 0}, kSideways{20, 0, 20, 0};

// A choice is a grey plate, a highlight that covers it while it is the chosen one, and a frame over both.
constexpr Element Plate(short uid, Place p) {
    return Box(uid, p, {123, 123, 123});
}
template <CUSTOM_KEY_ID KeyId>
constexpr Element Highlight(short uid, Place p, Edges more = {}) {
    // The alpha is 255 for the present choice and 0 for the others. The same element carries the
    // button, so a choice that can't be seen as chosen is still in the layout to be pressed.
    return Box(uid, p, {117, 182, 245}).Alpha(Var<&S::GetHighlight<KeyId>>).Button(KeyId, more);
}
constexpr Element Caption(short uid, Place p, Source text, Color outline = kBlack) {
    return TextBox(uid, p, text, {10, kWhite}).Outline(outline);
}
constexpr Element Frame(short uid, Place p) {
    return Panel(uid, p, Win::CHOICE_FRAME);
}
constexpr Element Arrow(short uid, short row, bool right, CUSTOM_KEY_ID key) {
    return Sprite(uid, {row, LT, static_cast<short>(right ? 153 : 78), 5, 20, 20}, UiSeb::BUTTON12)
        .Frame(right)
        .Button(key, kSideways)
        .NoPress();
}

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 5, 240, 217}, Kit::WINDOW_BASE, u"設定"),
    Panel(4, {3, LT, 10, 33, 220, 140}, Win::NINE_SLICE_00),
    Group(10, {3, LT, 19, 34, 202, 30}),
      Plate(105, {10, LT, 59, 8, 63, 18}), Plate(103, {10, LT, 134, 8, 63, 18}),
      Highlight<CONFIG1_L>(23, {10, LT, 61, 7, 60, 20}, kLeftward), Caption(25, {23, CM, 0, 0, 60, 10}, u"描画優先"),
      Highlight<CONFIG1_R>(14, {10, LT, 135, 7, 60, 20}, kRightward), Caption(21, {14, CM, 0, 0, 60, 10}, u"速度優先"),
      TextBox(12, {10, LT, 8, 9, 44, 12}, u"モード", kLabel),
      Frame(100, {10, LT, 58, 6, 66, 22}), Frame(102, {10, LT, 132, 6, 66, 22}),
    Group(64, {3, LT, 19, 60, 202, 30}),
      Plate(113, {64, LT, 58, 7, 40, 18}), Plate(127, {64, LT, 108, 7, 40, 18}), Plate(115, {64, LT, 158, 7, 40, 18}),
      Highlight<CONFIG2_L>(70, {64, LT, 58, 6, 40, 20}), Caption(72, {70, CM, 0, 0, 40, 10}, u"高速", kInk),
      Box(92, {64, LT, 58, 7, 40, 20}, {127, 127, 127}).Alpha(153).If(!Var<&S::IsOpenHighSpeed>),
      Highlight<CONFIG2_M>(124, {64, LT, 108, 6, 40, 20}), Caption(125, {124, CM, 0, 0, 40, 10}, u"中速", kInk),
      Highlight<CONFIG2_R>(66, {64, LT, 158, 5, 40, 20}), Caption(68, {66, CM, 0, 0, 40, 10}, u"普通", kInk),
      TextBox(76, {64, LT, 7, 10, 40, 10}, u"スピード", kLabel),
      Frame(107, {64, LT, 58, 5, 40, 22}), Frame(109, {64, LT, 108, 5, 40, 22}), Frame(123, {64, LT, 158, 5, 40, 22}),
    Group(16, {3, LT, 19, 86, 202, 30}),
      Label(26, {16, LT, 126, 14}, u"<0>").Args(Var<&S::GetBgmVol>),
      TextBox(18, {16, LT, 7, 9, 44, 12}, u"BGM", kLabel),
      Arrow(93, 16, false, CONFIG3_L), Arrow(94, 16, true, CONFIG3_R),
    Group(44, {3, LT, 19, 112, 202, 30}),
      Label(48, {44, LT, 126, 14}, u"<0>").Args(Var<&S::GetSeVol>),
      TextBox(46, {44, LT, 7, 9, 44, 12}, u"効果音", kLabel),
      Arrow(98, 44, false, CONFIG4_L), Arrow(96, 44, true, CONFIG4_R),
    Group(78, {3, LT, 19, 138, 202, 30}),
      Plate(120, {78, LT, 60, 7, 63, 18}), Plate(111, {78, LT, 134, 7, 63, 18}),
      Highlight<CONFIG5_L>(84, {78, LT, 61, 6, 60, 20}, kLeftward), Caption(86, {84, CM, 0, 0, 60, 10}, u"自動"),
      Highlight<CONFIG5_R>(80, {78, LT, 135, 5, 60, 20}, kRightward), Caption(82, {80, CM, 0, 0, 60, 10}, u"固定"),
      TextBox(90, {78, LT, 8, 9, 44, 12}, u"回転", kLabel),
      Frame(116, {78, LT, 58, 5, 66, 22}), Frame(118, {78, LT, 132, 5, 66, 22}),
    Panel(6, {3, LT, 10, 179, 220, 30}, Win::NINE_SLICE_00),
      TextBox(91, {6, CM, 0, 0, 211, 26}, u"<0>", {9}).Args(Var<&S::explain>).Space(4),
};
// clang-format on
constexpr Layout kLayout =
    For<S>({.name = u"SubFormSetting", .elements = kElements, .left = SoftLabel::SITE});

}  // namespace game::layout::setting

namespace game {
namespace {

/// A control sets a value, or steps a volume by it.
struct SettingControl {
    CUSTOM_KEY_ID key;
    // The kind is what Settings::Get and Settings::Set take. The value is absolute for a choice,
    // but a step of -1 or 1 for a volume.
    int kind, value;
};
// Each key has one row, and a new button on this screen needs a row too, since both highlights and
// touches look it up here. For orientation, -1 means automatic, while the 0 of the other row only
// stands for "not -1": OnTouch puts the real orientation in its place.
constexpr SettingControl kSettingControls[] = {
    {CUSTOM_KEY_ID::CONFIG1_L, TfGameView::VALUE_QUALITY, AppData::PRIORITY_DRAW},
    {CUSTOM_KEY_ID::CONFIG1_R, TfGameView::VALUE_QUALITY, AppData::PRIORITY_PERFORMANCE},
    {CUSTOM_KEY_ID::CONFIG2_L, TfGameView::VALUE_GAMESPEED, AppData::GAME_SPEED_HIGH},
    {CUSTOM_KEY_ID::CONFIG2_M, TfGameView::VALUE_GAMESPEED, AppData::GAME_SPEED_MID},
    {CUSTOM_KEY_ID::CONFIG2_R, TfGameView::VALUE_GAMESPEED, AppData::GAME_SPEED_NORMAL},
    {CUSTOM_KEY_ID::CONFIG3_L, TfGameView::VALUE_BGM_VOLUME, -1},
    {CUSTOM_KEY_ID::CONFIG3_R, TfGameView::VALUE_BGM_VOLUME, 1},
    {CUSTOM_KEY_ID::CONFIG4_L, TfGameView::VALUE_SE_VOLUME, -1},
    {CUSTOM_KEY_ID::CONFIG4_R, TfGameView::VALUE_SE_VOLUME, 1},
    {CUSTOM_KEY_ID::CONFIG5_L, TfGameView::VALUE_ORIENTATION, -1},
    {CUSTOM_KEY_ID::CONFIG5_R, TfGameView::VALUE_ORIENTATION, 0},
};
// Volumes run from 0 to this level, both ends included.
constexpr int kLoudestLevel = 5;

// The search result becomes an index into the table. For a key without a row that index would be
// the table's size, one past the last row, so callers have to pass a listed key.
const SettingControl& FindSettingControl(CUSTOM_KEY_ID key) {
    return port::At(kSettingControls,
                    std::ranges::find(kSettingControls, key, &SettingControl::key) - kSettingControls);
}

}  // namespace

SubFormSetting::SubFormSetting() : SubFormEx(layout::setting::kLayout) {}

// Orientation compares only whether both sides are -1, because a fixed setting can hold any other
// number. With 2 stored, CONFIG5_R gives false == false and is chosen, while CONFIG5_L gives false
// == true and is not. The other kinds have to match exactly.
bool SubFormSetting::IsChosen(CUSTOM_KEY_ID keyId) {
    const SettingControl& control = FindSettingControl(keyId);
    const int value = Settings::Get(control.kind);
    return control.kind == TfGameView::VALUE_ORIENTATION ? (value == -1) == (control.value == -1)
                                                         : value == control.value;
}

bool SubFormSetting::IsOpenHighSpeed() const {
    return S::System::OpenHighspeed == 1;
}

int SubFormSetting::GetBgmVol() const {
    return S::System::BgmLevel;
}

int SubFormSetting::GetSeVol() const {
    return S::System::SeLevel;
}

bool SubFormSettingSub::Init() {
    // The form opens with the text for the first group, before anything has been touched.
    SetExplainText(TfGameView::VALUE_QUALITY);
    return SubFormSetting::Init();
}

bool SubFormSettingSub::OnClick(Key::ID keyId) {
    // The soft key opens the site only while it bears that label. The base class gets the click in
    // either case.
    if (keyId == Key::SOFT1 && softId1_ == SoftLabel::SITE) Servers::OpenPage(Config::URL_SITE);
    return SubFormSetting::OnClick(keyId);
}

bool SubFormSettingSub::OnTouch(CUSTOM_KEY_ID keyId) {
    const auto [key, kind, given] = FindSettingControl(keyId);
    // The text changes before the early return below, so touching the locked high speed still
    // tells the player how to unlock it.
    SetExplainText(kind);
    const bool isVolume = kind == TfGameView::VALUE_BGM_VOLUME || kind == TfGameView::VALUE_SE_VOLUME;
    const int before = Settings::Get(kind);
    // Clamping makes a step past either end equal to the old level: 5 + 1 gives 5 again, and the
    // check below then returns without a sound or a change.
    int value = isVolume ? std::clamp(before + given, 0, kLoudestLevel) : given;
    if (key == CUSTOM_KEY_ID::CONFIG5_R) value = app_().GetOrientation();  // as the window is now
    if (value == before || (key == CUSTOM_KEY_ID::CONFIG2_L && !IsOpenHighSpeed())) return false;

    AppData::PlaySe(SoundDefine::SettingChange);
    Settings::Set(kind, value);
    return false;
}

// The order of the branches matters: quality and orientation are taken out first, so that "not
// game speed" leaves the two volumes, which share one text.
void SubFormSettingSub::SetExplainText(int kind) {
    if (kind == TfGameView::VALUE_QUALITY) {
        explain = u"速度優先にすると一部の演出や表示が削除されます";
    } else if (kind == TfGameView::VALUE_ORIENTATION) {
        explain = u"固定にすると、次も今の向きで始まります";
    } else if (kind != TfGameView::VALUE_GAMESPEED) {
        explain = u"ゲーム中のボリュームを設定します";
    } else {
        explain = LT(u"ゲームの動作速度を変更します");
        // The red hint about unlocking is added only while high speed is still closed.
        if (IsOpenHighSpeed()) return;
        explain = Concat(explain, u"<co=255,0,0>",
                         LT(u"<po=m><br><co=ff0000>「高速」は、ｹﾞｰﾑをｸﾘｱすると選択できます"), u"</co>");
    }
}

void SubFormSettingSub::OnFinish() {
    try {
        // Saving may throw. The failure is shown in a dialog, and the values already set are not
        // rolled back here.
        AppData::SaveSystem();
    } catch (const std::exception& error) {
        Push(SubFormDialogOKSub::MakeOKDialog(SubFormDialogOKSub::Explain(u"セーブに失敗しました", error)));
    }
}

}  // namespace game

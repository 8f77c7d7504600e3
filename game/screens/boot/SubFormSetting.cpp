#include "game/screens/boot/SubFormSetting.h"

#include "base/port/Config.h"
#include "game/player/Settings.h"
#include "game/screens/base/Screen.h"
#include "game/shell/GameView.h"
#include "online/http/Servers.h"

namespace game::layout::setting {

using S = SubFormSetting;
using enum CUSTOM_KEY_ID;
constexpr Pen kLabel{10, kHeadline, LM};
constexpr Edges kLeftward{10, 0, 0, 0}, kRightward{0, 0, 10, 0}, kSideways{20, 0, 20, 0};

// A choice is a frame around a grey plate, which a highlight covers while it is the chosen one.
constexpr Element Choice(short uid, Place p, CUSTOM_KEY_ID key, Edges more = {}) {
    return Panel(uid, p, Win::NINE_SLICE_18).Button(key, more).NoPress();
}
constexpr Element Plate(short uid, short in, short width) {
    return Box(uid, {in, CM, 0, 0, static_cast<short>(width - 4), 18}, kLine);
}
template <CUSTOM_KEY_ID KeyId>
constexpr Element Highlight(short uid, short in, short width) {
    return Box(uid, {in, CM, 0, 0, static_cast<short>(width - 4), 18}, Tone("teal"))
        .Alpha(Var<&S::GetHighlight<KeyId>>);
}
constexpr Element Caption(short uid, short in, short width, Source text) {
    return TextBox(uid, {in, CM, 0, 0, static_cast<short>(width - 6), 12}, text, {10, kWhite})
        .Outline(Tone("teal-3"));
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
      TextBox(12, {10, LT, 7, 9, 48, 12}, u"モード", kLabel),
      Choice(23, {10, LT, 58, 5, 66, 22}, CONFIG1_L, kLeftward), Plate(105, 23, 66), Highlight<CONFIG1_L>(100, 23, 66), Caption(25, 23, 66, u"描画優先"),
      Choice(14, {10, LT, 132, 5, 66, 22}, CONFIG1_R, kRightward), Plate(103, 14, 66), Highlight<CONFIG1_R>(102, 14, 66), Caption(21, 14, 66, u"速度優先"),
    Group(64, {3, LT, 19, 60, 202, 30}),
      TextBox(76, {64, LT, 7, 9, 48, 12}, u"スピード", kLabel),
      Choice(70, {64, LT, 58, 5, 44, 22}, CONFIG2_L), Plate(113, 70, 44), Highlight<CONFIG2_L>(107, 70, 44), Caption(72, 70, 44, u"高速"),
        Box(92, {70, CM, 0, 0, 40, 18}, Tone("cream+1")).Alpha(170).If(!Var<&S::IsOpenHighSpeed>),
      Choice(124, {64, LT, 106, 5, 44, 22}, CONFIG2_M), Plate(127, 124, 44), Highlight<CONFIG2_M>(109, 124, 44), Caption(125, 124, 44, u"中速"),
      Choice(66, {64, LT, 154, 5, 44, 22}, CONFIG2_R), Plate(115, 66, 44), Highlight<CONFIG2_R>(123, 66, 44), Caption(68, 66, 44, u"普通"),
    Group(16, {3, LT, 19, 86, 202, 30}),
      TextBox(18, {16, LT, 7, 9, 48, 12}, u"BGM", kLabel),
      Label(26, {16, LT, 126, 14}, u"<0>").Args(Var<&S::GetBgmVol>),
      Arrow(93, 16, false, CONFIG3_L), Arrow(94, 16, true, CONFIG3_R),
    Group(44, {3, LT, 19, 112, 202, 30}),
      TextBox(46, {44, LT, 7, 9, 48, 12}, u"効果音", kLabel),
      Label(48, {44, LT, 126, 14}, u"<0>").Args(Var<&S::GetSeVol>),
      Arrow(98, 44, false, CONFIG4_L), Arrow(96, 44, true, CONFIG4_R),
    Group(78, {3, LT, 19, 138, 202, 30}),
      TextBox(90, {78, LT, 7, 9, 48, 12}, u"回転", kLabel),
      Choice(84, {78, LT, 58, 5, 66, 22}, CONFIG5_L, kLeftward), Plate(120, 84, 66), Highlight<CONFIG5_L>(116, 84, 66), Caption(86, 84, 66, u"自動"),
      Choice(80, {78, LT, 132, 5, 66, 22}, CONFIG5_R, kRightward), Plate(111, 80, 66), Highlight<CONFIG5_R>(118, 80, 66), Caption(82, 80, 66, u"固定"),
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
    int kind, value;
};
constexpr int kAsItIsNow = -2;  // never the present value: the window may have changed its shape since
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
    {CUSTOM_KEY_ID::CONFIG5_R, TfGameView::VALUE_ORIENTATION, kAsItIsNow},
};
constexpr int kLoudestLevel = 5;

const SettingControl& FindSettingControl(CUSTOM_KEY_ID key) {
    return port::At(kSettingControls,
                    std::ranges::find(kSettingControls, key, &SettingControl::key) - kSettingControls);
}

}  // namespace

SubFormSetting::SubFormSetting() : SubFormEx(layout::setting::kLayout) {}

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
    SetExplainText(TfGameView::VALUE_QUALITY);
    return SubFormSetting::Init();
}

bool SubFormSettingSub::OnClick(Key::ID keyId) {
    if (keyId == Key::SOFT1 && softId1_ == SoftLabel::SITE) Servers::OpenPage(Config::URL_SITE);
    return SubFormSetting::OnClick(keyId);
}

bool SubFormSettingSub::OnTouch(CUSTOM_KEY_ID keyId) {
    const auto [key, kind, given] = FindSettingControl(keyId);
    SetExplainText(kind);
    const bool isVolume = kind == TfGameView::VALUE_BGM_VOLUME || kind == TfGameView::VALUE_SE_VOLUME;
    const int before = Settings::Get(kind);
    const int value = isVolume ? std::clamp(before + given, 0, kLoudestLevel) : given;
    if (value == before || (key == CUSTOM_KEY_ID::CONFIG2_L && !IsOpenHighSpeed())) return false;

    AppData::PlaySe(SoundDefine::SettingChange);
    Settings::Set(kind, value);
    return false;
}

void SubFormSettingSub::SetExplainText(int kind) {
    if (kind == TfGameView::VALUE_QUALITY) {
        explain = u"速度優先にすると一部の演出や表示が削除されます";
    } else if (kind == TfGameView::VALUE_ORIENTATION) {
        explain = u"固定にすると、次も今の向きで始まります";
    } else if (kind != TfGameView::VALUE_GAMESPEED) {
        explain = u"ゲーム中のボリュームを設定します";
    } else {
        explain = LT(u"ゲームの動作速度を変更します");
        if (IsOpenHighSpeed()) return;
        explain = Concat(explain, u"<co=255,0,0>",
                         LT(u"<po=m><br><co=ff0000>「高速」は、ゲームをクリアすると選択できます"), u"</co>");
    }
}

void SubFormSettingSub::OnFinish() {
    try {
        AppData::SaveSystem();
    } catch (const std::exception& error) {
        Push(SubFormDialogOKSub::MakeOKDialog(SubFormDialogOKSub::Explain(u"セーブに失敗しました", error)));
    }
}

}  // namespace game

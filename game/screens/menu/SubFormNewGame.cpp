#include "game/screens/menu/SubFormNewGame.h"

#include "base/app/dialogs/MainPanel.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/area/SubFormMapSelect.h"
#include "game/screens/base/Screen.h"
#include "game/screens/boot/SubFormSaveSlot.h"
#include "game/shell/Screens.h"
#include "game/shell/TypedName.h"
#include "game/store/AppDraw.h"
#include "game/store/people/BodySet.h"
#include "game/turn/SecondGameManager.h"

namespace game::layout::new_game {

using S = SubFormNewGame;
constexpr Key::ID kDecide = Key::_0, kName = Key::_1, kPreviousWall = Key::_2, kNextWall = Key::_3,
                  kPreviousUniform = Key::_8, kNextUniform = Key::_9;
constexpr Pen kCaption{12, kDark, LM}, kCounter{12, kDark, RM};

// clang-format off
constexpr Element kElements[] = {
  Pattern(4, kScreen, Win::TILE_BG00).Early(),
  Sprite(47, {2, RB, -8, 0, 36, 32}, WinSeb::TARVEXKEN_TAIKI2).Early().Scale(200).Lying(0, -46),
  Window(3, {2, LT, 0, 0, 240, 212}, Kit::WINDOW_BASE03),
    Group(11, {3, LT, 10, 44, 220, 96}).OnTop(),
      Panel(21, {11, LT, 0, 4, 108, 92}, Win::NINE_SLICE_00),
        Image(20, {21, CT, 0, 7, 60, 60}, Ev::STAFF_BG).Part({79, 20, 60, 60}).Draw(Call<&S::OnDrawFrontClerkChara>),
          Panel(32, {20, CM, 0, 0, 66, 66}, Win::NINE_SLICE_00COVER),
        Sprite(18, {21, LT, 4, 21, 14, 27}, ComSeb::ARW_BASE_L).Every(1).Button(kPreviousUniform, {4, 20, 32, 35}),
        Sprite(19, {21, RT, -4, 21, 14, 27}, ComSeb::ARW_BASE_R).Every(1).Button(kNextUniform, {32, 20, 4, 35}),
        TextBox(48, {21, RB, -4, -5, 30, 14}, u"<0>/<1>", kCounter).Args(Var<&S::outfitNum_>, Var<&S::maxOutfitNum_>),
        TextBox(22, {21, LB, 5, -5, 66, 14}, u"制服", kCaption),
      Panel(26, {11, RT, 0, 4, 108, 92}, Win::NINE_SLICE_00),
        Sprite(31, {26, CT, 0, 7, 60, 60}, ComSeb::MAP_123).Frame(Var<&S::storeSebFrame_>),
          Panel(33, {31, CM, 0, 0, 66, 66}, Win::NINE_SLICE_00COVER),
        Sprite(25, {26, LT, 4, 21, 14, 27}, ComSeb::ARW_BASE_L).Every(1).Button(kPreviousWall, {4, 20, 32, 35}),
        Sprite(23, {26, RT, -4, 21, 14, 27}, ComSeb::ARW_BASE_R).Every(1).Button(kNextWall, {32, 20, 4, 35}),
        TextBox(49, {26, RB, -4, -5, 30, 14}, u"<0>/<1>", kCounter).Args(Var<&S::storeLayoutNum_>, Var<&S::maxStoreLayoutNum_>),
        TextBox(15, {26, LB, 5, -5, 66, 14}, u"<0>", kCaption).Args(Var<&S::wallType_>),
    Panel(7, {3, CB, 0, -6, 135, 28}, Win::NINE_SLICE_08).Button(kDecide, {8, 0, 8, 8}).Opening(),
      TextBox(8, {7, CM, 0, 0, 56, 20}, u"決定"),
    Panel(9, {3, CB, 0, -37, 220, 30}, Win::NINE_SLICE_00).Button(kName, {8, 0, 8, 0}).Opening(),
      TextBox(10, {9, CM, -1, 0, 176, 20}, u"<0>").Args(Var<&S::userName_>),
      Image(27, {9, LM, 7, 0, 13, 12}, Icon::CONVENIENCE),
      Image(30, {9, RM, -3, -1, 20, 20}, Icon::PENCIL_ICON).Blink(30),
    Panel(5, {3, CT, 0, 9, 220, 36}, Win::NINE_SLICE_03),
      TextBox(6, {5, CM, 0, -1, 194, 30}, u"まずは制服とコンビニの\n色・名前を決めましょう！", {12, kWhite}),
};
constexpr Layout kLayout = For<S>({.name = u"SubFormNewGame", .elements = kElements, .firstFocus = 7, .hidesWhenCovered = true, .finishStep = false});
// clang-format on

}  // namespace game::layout::new_game

namespace game {

SubFormNewGame::SubFormNewGame() : SubFormEx(layout::new_game::kLayout) {}

bool SubFormNewGameSub::Init() {
    const PlayerData& player = PlayerData::GetInstance();
    userName_ = S::strName;
    for (const LayoutData& wall : Data::layoutData) {
        if (player.layout_find_[wall.id_]) wall_l.push_back(&wall);
    }
    for (const ClerkUniformData& uniform : Data::clerkUniformData) {
        if (player.uniform_find_[uniform.id_]) uniform_l.push_back(&uniform);
    }
    maxStoreLayoutNum_ = static_cast<int>(wall_l.size());
    maxOutfitNum_ = static_cast<int>(uniform_l.size());
    TurnWall(0);
    TurnUniform(0);
    return SubFormNewGame::Init();
}

void SubFormNewGameSub::TurnWall(int step) {
    if (wall_l.empty()) return;
    selectWallType_ = (selectWallType_ + step + maxStoreLayoutNum_) % maxStoreLayoutNum_;
    wallType_ = wall_l[selectWallType_]->name_;
    storeSebFrame_ = wall_l[selectWallType_]->sebFrontFrame_;
    storeLayoutNum_ = selectWallType_ + 1;
}

void SubFormNewGameSub::TurnUniform(int step) {
    if (uniform_l.empty()) return;
    selectUniformType_ = (selectUniformType_ + step + maxOutfitNum_) % maxOutfitNum_;
    PlayerData::GetInstance().map_uniformType_.fill(uniform_l[selectUniformType_]->id_);
    outfitNum_ = selectUniformType_ + 1;
}

/// No key waits for its button to swell.
bool SubFormNewGameSub::OnClick(Key::ID keyId) {
    SubFormNewGame::OnClick(keyId);
    return false;
}

bool SubFormNewGameSub::OnTouch(Key::ID keyId) {
    namespace keys = layout::new_game;
    if (keyId == keys::kDecide) {
        Decide();
    } else if (keyId == keys::kName) {
        AskName();
    } else if (keyId == keys::kPreviousWall || keyId == keys::kNextWall) {
        AppData::PlaySe(SoundDefine::ChangePage);
        TurnWall(keyId == keys::kPreviousWall ? -1 : 1);
    } else if (keyId == keys::kPreviousUniform || keyId == keys::kNextUniform) {
        AppData::PlaySe(SoundDefine::ChangePage);
        TurnUniform(keyId == keys::kPreviousUniform ? -1 : 1);
    }
    return false;
}

void SubFormNewGameSub::AskName() {
    constexpr int kLongestName = 20, kInputMode = 2;
    AppData::PlaySe(SoundDefine::NameInput);
    const Text shown = LT(userName_);
    Make<MainPanel>(LT(u"名前"), shown, kLongestName, kInputMode, nullptr)
        ->Show(canvas_(), [screen = Self(this)](const Text& name) {
            Text& kept = screen->userName_;
            if (const Text changed = GetChangedName(name)) {
                kept = changed;
            } else if (name && AsTyped(kept) != kept) {
                kept = name;  // as it was shown, in the language of that moment
            }
        });
    waitSelectCounter_ = 5;
}

void SubFormNewGameSub::Decide() {
    AppData::PlaySe(SoundDefine::ClickButton);
    S::strName = userName_;
    if (!wall_l.empty()) PlayerData::GetInstance().map_layout_.fill(wall_l[selectWallType_]->id_);
    const SecondGameManager& last = SecondGameManager::GetInstance();
    if (S::Lap > 1 && last.carryOverSelected_[SecondGameBonusData::CUSTOMER_REGULAR_NUM] &&
        last.GetCarryOverRegularCustomerNum() > 0) {
        screens::OpenOnTop(screens::CustomerSetRegular{});
    } else {
        Push(Make<SubFormMapSelectSub>());
    }
}

void SubFormNewGameSub::OnFinish() {
    if (isSelectBack_) Push(Make<SubFormSaveSlotSub>());
}

void SubFormNewGameSub::OnDrawFrontClerkChara(const OnDrawData& d) {
    constexpr int kModel = 5, kStanding = Res::RESBODY_SEB::STAND_D;
    AppDraw::DrawLargeCharacter(d.g_, AppDraw::CLERK, d.x_ + 30, d.y_ + 58, kModel, kStanding,
                                BodySet::GetFrame(kStanding, frame_, true),
                                uniform_l.empty() ? -1 : uniform_l[selectUniformType_]->img_);
}

}  // namespace game

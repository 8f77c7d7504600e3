/*
 * Lets the player choose the stores' look, uniform and name before a game begins. Init collects
 * the walls and uniforms that have been found, the arrow keys turn through them in a circle, and
 * Decide stores the choice and goes on to the next screen. The choices are kept differently: a
 * uniform is written to PlayerData as soon as it is selected, whereas the wall and the name stay
 * in this screen until Decide.
 */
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
// The buttons in kElements and the branches of OnTouch both use these names, so a key is changed
// here alone.
constexpr Key::ID kDecide = Key::_0, kName = Key::_1, kPreviousWall = Key::_2, kNextWall = Key::_3,
                  kPreviousUniform = Key::_8, kNextUniform = Key::_9;
constexpr Pen kCounter{12, kWhite, RM};

// clang-format off
constexpr Element kElements[] = {
  Pattern(4, kScreen, Win::TILE_BG00).Early(),
  Sprite(47, {2, RB, -8, 64, 36, 32}, WinSeb::TARVEXKEN_TAIKI2).Early().Scale(200).Lying(-8, 18),
  Window(3, {2, LT, 0, 0, 240, 196}, Kit::WINDOW_BASE03),
    Image(11, {3, LT, 11, 36, 218, 96}, Ev::STAFF_BG).Mode(Fade).Alpha(180).OnTop(),
      Group(26, {11, CT, 5, 85, 80, 22}),
        Sprite(23, {26, CM, 72, -11, 14, 27}, ComSeb::ARW_BASE_R).Every(1).Button(kNextWall, {20, 10, 20, 5}),
        Sprite(25, {26, CM, -49, -11, 14, 27}, ComSeb::ARW_BASE_L).Every(1).Button(kPreviousWall, {20, 10, 20, 5}),
        Box(34, {26, LT, 8, -30, 60, 33}, {9, 110, 173}),
          Group(35, {34, LT, 1, 1, 58, 31}).Clip(),
            Sprite(31, {35, LT, -1, -11, 60, 60}, ComSeb::MAP_123).Frame(Var<&S::storeSebFrame_>),
        TextBox(15, {26, CM, -1, -15, 73, 14}, u"<0>", {12, kWhite}).Outline(kDark).Args(Var<&S::wallType_>),
      Group(20, {11, CM, 3, -23, 28, 34}).Draw(Call<&S::OnDrawFrontClerkChara>),
        Sprite(19, {20, CM, 74, 15, 14, 27}, ComSeb::ARW_BASE_R).Every(1).Button(kNextUniform, {20, 10, 20, 10}),
        Sprite(18, {20, CM, -47, 15, 14, 27}, ComSeb::ARW_BASE_L).Every(1).Button(kPreviousUniform, {20, 10, 20, 10}),
    Panel(7, {3, CB, 0, -6, 135, 28}, Win::NINE_SLICE_08).Button(kDecide, {8, 0, 8, 8}).Opening(),
      TextBox(8, {7, CM, 0, 0, 56, 26}, u"決定", {12, kWhite}).Outline(kDark),
    Panel(9, {3, CB, 0, -37, 220, 30}, Win::NINE_SLICE_00).Button(kName, {8, 0, 8, 0}).Opening(),
      TextBox(10, {9, CM, 1, 0, 184, 24}, u"<0>").Args(Var<&S::userName_>),
      Image(27, {9, LM, 7, 0, 13, 12}, Icon::CONVENIENCE),
      Image(30, {9, RM, -3, -1, 20, 20}, Icon::PENCIL_ICON).Blink(30),
    Panel(5, {3, CT, 0, 4, 229, 38}, Win::NINE_SLICE_00),
      TextBox(6, {5, CM, 0, -1, 194, 30}, u"まずは制服とコンビニの\n色・名前を決めましょう！", {10}),
    Label(48, {3, LT, 172, 79}, u"<0>/<1>", kCounter).Outline(kBlack).Args(Var<&S::outfitNum_>, Var<&S::maxOutfitNum_>),
    Label(49, {3, LT, 172, 121}, u"<0>/<1>", kCounter).Outline(kBlack).Args(Var<&S::storeLayoutNum_>, Var<&S::maxStoreLayoutNum_>),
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
    // The counts must be set before the Turn calls, which divide by them. A step of 0 moves
    // nothing and just fills in what is shown for the first choice.
    maxStoreLayoutNum_ = static_cast<int>(wall_l.size());
    maxOutfitNum_ = static_cast<int>(uniform_l.size());
    TurnWall(0);
    TurnUniform(0);
    return SubFormNewGame::Init();
}

void SubFormNewGameSub::TurnWall(int step) {
    if (wall_l.empty()) return;
    // Adding the count keeps the left side from going negative, as % would keep the sign. With 5
    // walls, a step of -1 from 0 gives (0 - 1 + 5) % 5 = 4, shown as 5/5. An empty list has
    // returned above, since a division by 0 is undefined.
    selectWallType_ = (selectWallType_ + step + maxStoreLayoutNum_) % maxStoreLayoutNum_;
    wallType_ = wall_l[selectWallType_]->name_;
    storeSebFrame_ = wall_l[selectWallType_]->sebFrontFrame_;
    storeLayoutNum_ = selectWallType_ + 1;
}

void SubFormNewGameSub::TurnUniform(int step) {
    if (uniform_l.empty()) return;
    selectUniformType_ = (selectUniformType_ + step + maxOutfitNum_) % maxOutfitNum_;
    // Init comes here too, with step 0, so the first uniform fills map_uniformType_ even if the
    // player doesn't touch the arrows.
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
            // A changed name wins. Failing that, the name is taken as it was typed, provided
            // AsTyped gives something other than the kept text. In other cases userName_ stays.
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
    // With no wall found there is nothing to store, and map_layout_ keeps what it had.
    if (!wall_l.empty()) PlayerData::GetInstance().map_layout_.fill(wall_l[selectWallType_]->id_);
    const SecondGameManager& last = SecondGameManager::GetInstance();
    // All three must hold: a later lap, the bonus chosen, and at least one regular to carry over.
    // Lap 2 with the bonus but 0 regulars goes straight to the choice of the map.
    if (S::Lap > 1 && last.carryOverSelected_[SecondGameBonusData::CUSTOMER_REGULAR_NUM] &&
        last.GetCarryOverRegularCustomerNum() > 0) {
        screens::OpenOnTop(screens::CustomerSetRegular{});
    } else {
        Push(Make<SubFormMapSelectSub>());
    }
}

void SubFormNewGameSub::OnFinish() {
    // Going back leads to the save slots; another end of this screen opens nothing here.
    if (isSelectBack_) Push(Make<SubFormSaveSlotSub>());
}

void SubFormNewGameSub::OnDrawFrontClerkChara(const OnDrawData& d) {
    constexpr int kModel = 5, kStanding = Res::RESBODY_SEB::STAND_D;
    // The layout's group is 28 wide and 34 high, so 14 and 30 put the figure at its middle, near
    // the lower edge. Without a uniform, -1 is passed in place of its picture.
    AppDraw::DrawCharacter(d.g_, AppDraw::CLERK, d.x_ + 14, d.y_ + 30, kModel, kStanding,
                           BodySet::GetFrame(kStanding, frame_, true),
                           uniform_l.empty() ? -1 : uniform_l[selectUniformType_]->img_);
}

}  // namespace game

/*
 * Lists the product types on offer, with their level, the cost of the next one and whether work on
 * them is under way. Init fixes the order of the types once, and UpdateTypeList turns them into
 * rows, again each time the development screen returns. A chosen row passes its type to that
 * screen through sort_developList in PlayerData. Rows in development also show a clerk at work,
 * drawn by OnDrawClerk.
 */
#include "game/screens/develop/SubFormDevlist.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/develop/SubFormDevelopment.h"
#include "game/screens/develop/Workshop.h"
#include "game/state/Helpers.h"
#include "game/store/AppDraw.h"
#include "game/store/business/TypeDevelopManager.h"
#include "game/store/people/BodySet.h"

namespace game::layout::devlist {

using S = SubFormDevlist;
using R = S::Row;
// Both are read from the data while drawing: the first belongs to a single row, the second to the
// whole screen.
constexpr Flag kIsBusy = Var<&R::isNowDev_>, kNoRoom = Var<&S::showNoDevNumLeft_>;
constexpr Color kRowLine{252, 246, 239};
constexpr Pen kStatus{10, kBlack, LM}, kRight{12, kBlack, RM};
// Six rows of 28 take 168, so a list that starts at 28 ends at 196, just above the bar at 198. The
// boxes that cover a busy or unfound row repeat the cell size of 214 by 28.
constexpr ListStyle kTypes{.id = 2,
                           .rows = 6,
                           .cellW = 214,
                           .cellH = 28,
                           .items = Rows<&S::rows_>,
                           .frame = kRowLine,
                           .back = kWhite,
                           .selected = {239, 255, 135},
                           .cellLine = kRowLine,
                           .barGap = 5};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 232}, Kit::WINDOW_BASE, u"商品の開発"),
    Image(43, {3, LT, 5, 198, 230, 32}, Ev::RESEARCH_BAR),
      Group(23, {43, LT, 199, 10, 39, 22}).Clip(),
        Sprite(24, {23, LT, 5, 1, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(6),
    Panel(20, {3, CT, -12, 198, 204, 31}, Win::NINE_SLICE_00).Mode(Fade).Alpha(168),
      TextBox(35, {20, LT, 8, 15, 193, 14}, u"開発室が<0>つ空いています", kStatus).Args(Var<&S::devNumLeft_>).If(!kNoRoom),
      TextBox(39, {20, LT, 8, 2, 193, 14}, u"新商品をつくりましょう！", kStatus).If(!kNoRoom),
      Label(40, {20, CM, -3, -1}, u"開発室はすべて稼働中です。").If(kNoRoom),
    List(11, {3, LT, 9, 28}, kTypes),
      Sprite(25, {11, LM, 1, 0, 24, 24}, IconSeb::BUILD_ICON02).Frame(Var<&R::iconSebFrame_>),
      TextBox(26, {11, LM, 26, 0, 75, 16}, u"<0>", {12, kBlack, LM}).Args(Var<&R::typeName_>),
      TextBox(29, {11, RM, -4, 0, 37, 12}, u"<0>", kRight).Tint(Var<&R::requirePointColor_>).Args(Var<&R::requirePoint_>).If(!kIsBusy),
      Sprite(36, {11, LT, 108, 6, 56, 14}, BarSeb::TYPE_LEVEL).Frame(Var<&R::lvSebFrame_>).If(!kIsBusy),
      TextBox(30, {11, CM, 29, 0, 33, 12}, u"<0>", {8, kWhite}).Outline(kBlack).Args(Var<&R::typeLv_>).If(!kIsBusy),
      Sprite(32, {11, LM, 166, 0, 14, 14}, IconSeb::ICON_PITOGRAPH).Frame(1).If(!kIsBusy),
      Box(33, {11, LT, 0, 0, 214, 28}, kDark).Alpha(32).If(kIsBusy),
      TextBox(37, {11, RM, -4, 0, 36, 12}, u"開発中", kRight).If(kIsBusy),
      Hook(41, {11, LT, 153, 32, 36, 45}, Call<&S::OnDrawClerk>).If(kIsBusy),
      Sprite(42, {11, LT, -4, 1, 24, 12}, GameSeb::NEWMARK00).Every(1).Blink(30).If(Var<&R::showNew_>),
      Box(45, {11, LT, 0, 0, 214, 28}, {140, 174, 185}).Lines({218, 218, 218}).If(Var<&R::unfoundBoxVisibles_>),
        Box(48, {45, CM, 0, 0, 72, 16}, {84, 118, 132}),
        Label(46, {45, CM}, u"未発見", {10, {230, 230, 230}}),
        Image(47, {45, LT, 1, -2, 32, 32}, Icon::NOT_FOUND),
};
// clang-format on
constexpr Layout kLayout =
    For<S>({.name = u"SubFormDevlist", .elements = kElements, .hidesWhenCovered = true});

}  // namespace game::layout::devlist

namespace game {

SubFormDevlist::SubFormDevlist() : SubFormEx(layout::devlist::kLayout) {}

// The types must be gathered before the rows are made from them. The clerks are fetched once and
// kept for drawing.
bool SubFormDevlistSub::Init() {
    CreateTypeList();
    UpdateTypeList();
    clerk_l = workshop::AllClerks();
    return SubFormDevlist::Init();
}

void SubFormDevlistSub::CreateTypeList() {
    type_l_ = RecordsOf(Data::typeData,
                        [](const TypeData& type) { return TypeDevelopManager::IsOffered(type.id_); });
    // Being stable, the partition keeps the order of the data within both groups: A unfound, B
    // found, C found becomes B, C, A.
    std::stable_partition(type_l_.begin(), type_l_.end(),
                          [](const TypeData* type) { return workshop::IsFound(*type); });
}

// Safe to repeat at any time, since it replaces all rows and leaves the order of type_l_ alone.
// Row n must stay the type at index n, because OnSelectedScrollList uses the row number to find
// the type.
void SubFormDevlistSub::UpdateTypeList() {
    devNumLeft_ = TypeDevelopManager::MAX_DEVELOPING - TypeDevelopManager::GetInstance().GetDevelopingNum();
    // Exactly full gives 0 and counts as no room, which swaps the two lines about free rooms for
    // the notice that all are in use.
    showNoDevNumLeft_ = devNumLeft_ < 1;
    rows_.clear();
    for (const TypeData* type : type_l_)
        rows_.push_back(RowOf(*type));
}

SubFormDevlist::Row SubFormDevlistSub::RowOf(const TypeData& type) {
    // The other fields keep their defaults, as the layout lays an opaque box over the whole row
    // and shows none of them.
    if (!workshop::IsFound(type)) return {.unfoundBoxVisibles_ = true};
    // The level serves directly as the frame of the level bar, so that sprite needs a frame for
    // every level a type can reach.
    return {.iconSebFrame_ = type.iconFrame_,
            .lvSebFrame_ = type.lv_,
            .typeName_ = type.name_,
            .typeLv_ = workshop::LevelText(type.lv_),
            .requirePoint_ = workshop::CostText(type),
            .requirePointColor_ = workshop::CostColor(type),
            .isNowDev_ = type.lvUpTimeLeft_ > 0,
            .showNew_ = type.isNew()};
}

// Does nothing for a type that was not found. The type's id has to be stored before the next
// screen is made, because that screen's Init opens the page it names; both screens filter by the
// same offer, so the page exists there.
bool SubFormDevlistSub::OnSelectedScrollList(int row) {
    TypeData& type = *port::At(type_l_, row);
    if (!workshop::IsFound(type)) return false;
    PlayerData::GetInstance().sort_developList = type.id_;
    type.SetNew(false);
    AppData::PlaySe(SoundDefine::ClickAndOpen);
    // Back from that screen, the new mark is gone and work may have begun, so the rows and the
    // number of free rooms are made again.
    Push(Make<SubFormDevelopmentSub>(nullptr), [this](TfFormBase&) { UpdateTypeList(); });
    return false;
}

// Spreads the clerks over the busy rows by the id of the drawing: with three clerks, id 5 gets
// index 2. The list must not be empty for the remainder to be defined, hence the test.
void SubFormDevlistSub::OnDrawClerk(const OnDrawData& feet) {
    constexpr int kWriting = R::Body::DEVELOP2_D;
    if (!clerk_l.empty())
        return workshop::DrawClerk(feet.g_, feet.x_, feet.y_, *clerk_l[feet.id_ % clerk_l.size()], kWriting,
                                   frame_);
    // With no clerks to show, a figure from clerk record 0 in uniform 0 does the same motion.
    AppDraw::DrawCharacter(feet.g_, AppDraw::CLERK, feet.x_, feet.y_, 0, kWriting,
                           BodySet::GetFrame(kWriting, frame_, true), AppDraw::UniformOf(0));
}

}  // namespace game

/*
 * Lists the areas with their size, sales, goals and the player's standing, above a line with a
 * hint. Init makes one row per area and then selects the current one. A touch on a discovered area
 * opens the map selection for it. With canChangeArea_ set, the screen also asks where to go on:
 * buttons are worded as actions, going back needs a confirmation, and OnFinish checks whether the
 * map is still the one from the start.
 */
#include "game/screens/awards/SubFormStoreLocation.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/screens/area/SubFormMapSelect.h"
#include "game/screens/base/Screen.h"
#include "game/screens/boot/SubFormStatusBar.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"

namespace game::layout::store_location {

using S = SubFormStoreLocation;
using R = S::Row;
constexpr Color kRim{194, 194, 194};
// Four cells of 45 pixels make 180, which with the list's offset of 3 still fits into the panel's
// height of 188.
constexpr ListStyle kAreas{.rows = 4,
                           .cellW = 212,
                           .cellH = 45,
                           .items = Rows<&S::rows_>,
                           .frame = kRim,
                           .cell = kWhite,
                           .selected = {255, 245, 169},
                           .cellLine = kRim,
                           .barGap = 6};

// clang-format off
constexpr Element kElements[] = {
  Box(20, kScreen, {104, 229, 255}).Early(),
  Image(19, {2, CM, 0, 0, 480, 400}, Bg::MAP_00).Scale(200).Early(),
  Module(31, kScreen, MakeScreen<SubFormStatusBarSub>),
  Window(3, {2, LT, 0, 0, 240, 236}, Kit::WINDOW_BASE, u"地域情報"),
    Panel(5, {3, CT, -3, 28, 218, 188}, Win::NINE_SLICE_00),
      List(S::kList, {5, CT, -1, 3}, kAreas),
        Group(22, {4, LT, 1, 1, 210, 43}).Clip(),
          Image(30, {22, LT, -7, -74, 224, 120}, Bg::MAP_BG).Mode(Fade).Alpha(83),
          Group(36, {22, LT, 0, 0, 53, 43}).Clip(),
            Sprite(13, {36, LT, -15, -16, 158, 154}, BgSeb::MAPCHIP).Scale(50).Frame(Var<&R::iconSebFrame_>).If(!Var<&R::showLock_>),
        Panel(24, {4, LT, 132, 2, 78, 26}, Win::BUTTON_05).If(Var<&R::showButton_>),
          TextBox(10, {24, CM, 1, 0, 69, 17}, u"<0>", {10}).Args(Var<&R::statusText_>),
          Sprite(39, {24, LT, -5, 1, 24, 12}, GameSeb::NEWMARK00).Every(1).If(Var<&R::showNewMark_>),
          Sprite(41, {24, LT, -4, 16, 16, 10}, ComSeb::FINGER_R).Every(2).If(Var<&R::showFinger_>),
          Sprite(42, {24, LT, -5, 5, 16, 16}, IconSeb::JOB_ICON).Frame(3).If(Var<&R::showCleared_>),
        TextBox(8, {4, LM, 58, -7, 69, 17}, u"<0>", {10, kBlack, LM}).Args(Var<&R::areaName_>),
        TextBox(15, {4, LT, 72, 30, 22, 14}, u"<0>", {10, kBlack, LM}).Args(Var<&R::areasize_>),
        Image(16, {4, LT, 58, 31, 13, 12}, Icon::RIVAL_CONVENIENCE),
        TextBox(18, {4, RB, -3, -1, 114, 15}, u"年間売上 <0>", {10, kBlack, RM}).Args(Var<&R::annualSales_>).If(Var<&R::showButton_>),
        Group(34, {4, LT, 1, 1, 35, 17}).If(Var<&R::showButton_>),
          Sprite(27, {34, LT, 0, 0, 17, 16}, IconSeb::GOAL_SMALL).Frame(Var<&R::goal1SebFrame_>).If(Var<&R::showGoal1_>),
          Sprite(29, {34, LT, 17, 0, 17, 16}, IconSeb::GOAL_SMALL).Frame(Var<&R::goal2SebFrame_>).If(Var<&R::showGoal2_>),
        Image(32, {4, LT, 97, 30, 12, 12}, Icon::ICON_RIVAL02).If(!Var<&R::showButton_>),
          TextBox(35, {32, LT, 14, 2, 90, 10}, u"まだ出店できません", {10, kBlack, LT}),
        Box(21, {4, LT, 0, 0, 212, 45}, {168, 168, 168}).Lines({153, 153, 153}).If(Var<&R::showLock_>),
          Image(17, {21, LM, 21, 2, 14, 14}, Com::LOCK),
            TextBox(25, {17, LM, 22, 0, 120, 18}, u"未発見", {12, kBlack, LM}),
    TextBox(6, {3, CB, 0, -4, 206, 15}, u"<0>", {11}).Args(Var<&S::explain_>),
};
// clang-format on
constexpr Layout kLayout =
    For<S>({.name = u"SubFormStoreLocation", .elements = kElements, .hidesWhenCovered = true});

}  // namespace game::layout::store_location

namespace game {

SubFormStoreLocation::SubFormStoreLocation() : SubFormEx(layout::store_location::kLayout) {}

// The area may not be found, so currentArea_ is tested before it is used. The map's id is kept
// because S::CurrentMapId can be another one by the time the screen closes.
SubFormStoreLocationSub::SubFormStoreLocationSub(bool canChangeArea)
    : currentArea_(Data::areaData.Find(PlayerData::GetInstance().GetAreaId(S::CurrentMapId))),
      canChangeArea_(canChangeArea),
      prevMapId_(S::CurrentMapId) {}

bool SubFormStoreLocationSub::Init() {
    // Both vectors grow together: the index of a row is also that of its area, which the selection
    // below and OnSelectedScrollList depend on.
    for (AreaData& area : Data::areaData) {
        area_l_.push_back(&area);
        rows_.push_back(MakeRow(area));
    }
    // Has to follow the loop, since the hint looks for new areas in the finished rows.
    explain_ = LT(ChooseHint());
    SubFormStoreLocation::Init();
    const int current = IListExtension::IndexOf(area_l_, currentArea_);
    Trace(u"initialSelectedId = ", current);
    // Without a current area the index is -1 and the list keeps its own selection.
    if (current != -1) GetList(kList).SetSelectId(current);
    return true;
}

// The order of the tests matters. After the first two, canChangeArea_ is true and the status isn't
// DISABLE, so what follows speaks of moving now. A new area goes before the chance to retry one
// that was left, and the return to an earlier store is what remains.
Text SubFormStoreLocationSub::ChooseHint() const {
    using Status = MapManager::PlayerStatus;
    const bool cleared = currentArea_ && currentArea_->isGoalCleared();
    const Status status = MapManager::GetPlayerStatus();
    if (!canChangeArea_ && cleared) return u"他の地域へは年末に移動できます";
    if (!canChangeArea_ || status == Status::DISABLE) return u"地域の目標を達成しましょう";
    if (std::ranges::any_of(rows_, &Row::showNewMark_)) return u"新しい地域に店舗をつくることができます";
    return cleared && status == Status::LIMITED ? Text(u"いちど退いた地域で、再挑戦できます")
                                                : Text(u"いったん以前の店舗に戻る事もできます");
}

SubFormStoreLocation::Row SubFormStoreLocationSub::MakeRow(const AreaData& area) const {
    using Status = MapManager::Status;
    // An undiscovered area gets four texts, and the other fields keep their defaults. So showLock_
    // stays true, which covers the row and makes it deaf to touches.
    if (!PlayerData::GetInstance().area_find[area.id_]) return {LT(u"未発見"), u"----", u"----", u"--"};
    const Status status = currentArea_ ? MapManager::GetStatus(area, *currentArea_) : Status::DISABLE;
    const Text statusText = GetStatusText(canChangeArea_, status);
    // The status text decides about more than its button: if it is empty, the sales and the goals
    // vanish too, and a note says that no store can be opened yet. A goal's mark appears if the
    // area has that goal, a sales target above 0 or a rival other than -1, and its frame tells
    // whether it is passed. The three marks on the button exclude each other, as each needs a
    // different status.
    return {.areaName_ = LT(area.name_),
            .statusText_ = statusText,
            .annualSales_ = GetAnnualSalesText(area),
            .areasize_ = LT(port::At(AreaData::sizeText, area.areasize_)),
            .iconSebFrame_ = area.iconSebFrame_,
            .goal1SebFrame_ = area.goal_passed_[AreaData::SALES],
            .goal2SebFrame_ = area.goal_passed_[AreaData::RIVAL_WIN],
            .showLock_ = false,
            .showButton_ = !statusText.IsEmpty(),
            .showGoal1_ = area.annualSales_ > 0,
            .showGoal2_ = area.rival_ != -1,
            .showNewMark_ = canChangeArea_ && status == Status::ENABLE,
            .showFinger_ = canChangeArea_ && status == Status::CURRENT,
            .showCleared_ = canChangeArea_ && status == Status::CLEARED};
}

// When the player may move, the current area and an open one are worded as choices, to carry on or
// to open a store; otherwise they merely state how things are.
Text SubFormStoreLocationSub::GetStatusText(bool canChange, MapManager::Status status) {
    // clang-format off
    switch (status) {
        case MapManager::Status::CURRENT: return canChange ? LT(u"引き続き営業する") : LT(u"営業中");
        case MapManager::Status::CLEARED: return LT(u"おまかせ営業中");
        case MapManager::Status::ENABLE: return canChange ? LT(u"出店する") : LT(u"出店可");
        case MapManager::Status::NOTCLEARED: return LT(u"挑戦中");
        default: return u"";
    }
    // clang-format on
}

Text SubFormStoreLocationSub::GetAnnualSalesText(const AreaData& area) const {
    const PlayerData& player = PlayerData::GetInstance();
    // The current area shows the running figure until the year's sales are registered. From then
    // on it is read from the stored figures, like the other areas.
    const bool isRunning =
        &area == currentArea_ && !player.flg_game.Has(PlayerData::GAME_ANNUAL_SALES_REGISTERED);
    return YEN(isRunning ? player.GetAnnualSales(MapManager::GetMapId(area))
                         : port::At(player.annual_sales_, area.id_));
}

/// A yes to either screen that it opens means that the store stays.
void SubFormStoreLocationSub::Ask(const Ref<TfFormBase>& form) {
    Push(form, [this](TfFormBase& answer) {
        // Any other answer leaves this screen open, so the player can choose again.
        if (answer.result_ == AppData::Yes) Pop(false);
    });
}

bool SubFormStoreLocationSub::OnSelectedScrollList(int id) {
    // Touches are ignored while a dialog is open, outside the rows and on locked areas.
    if (dialog_ || id < 0 || id >= std::ssize(rows_) || rows_[id].showLock_) return false;
    AppData::PlaySe(SoundDefine::ClickAndOpen);
    Ask(Make<SubFormMapSelectSub>(id, area_l_, canChangeArea_));
    return false;
}

// While the area can be changed, this returns false even if a dialog is already open, so leaving
// is up to the answer that Ask receives. Otherwise it returns true at once.
bool SubFormStoreLocationSub::OnSelectBack() {
    if (canChangeArea_ && !dialog_) {
        AppData::PlaySe(SoundDefine::Warn);
        Ask(SubFormDialogSub::MakeDialog(u"来年も引き続き<br>この町で営業します"));
    }
    return !canChangeArea_;
}

void SubFormStoreLocationSub::OnFinish() {
    // An unchanged map means that the player stays for another year. If a different one was chosen
    // meanwhile, or the screen was just for looking, the event isn't run.
    if (canChangeArea_ && S::CurrentMapId == prevMapId_) ScriptEvent::ExecEvent(EventData::MACHISETTEI0);
}

}  // namespace game

/*
 * Lets the player choose in which shifts each register is closed, in a grid with a row per shift
 * and a column per register. Init collects and orders the registers of the current map, and
 * UpdateRegiEquipList copies their state into the cells that the list draws. A touch on a cell
 * changes the building itself, after which the cells are filled again. In every shift, the last
 * open register of the grid can't be closed.
 */
#include "game/screens/layout/SubFormRegiEqiupSetting.h"

#include "game/data/Define.h"
#include "game/screens/base/Screen.h"
#include "game/shell/MainScreen.h"
#include "game/store/map/MapManager.h"
#include "resid/chip.h"

namespace game::layout::regi_setting {

using S = SubFormRegiEqiupSetting;
using C = S::Cell;
constexpr Seb kRegister = Res::RESCHIP_SEB::REJI;
constexpr Pen kHours{10, kWhite, LM};
// One list lies over four separate bands. The cell height of 46 equals the distance between the
// bands, which start at 29, 75, 121 and 167, so each row stays on its own band.
constexpr ListStyle kGrid{.columns = S::MAX_REGI,
                          .rows = S::MAX_SHIFT,
                          .cellW = 35,
                          .cellH = 46,
                          .items = Rows<&S::cells_>,
                          .oneTouch = true,
                          .padding = {0, 5, 0, 6}};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 232}, Kit::WINDOW_BASE, u"レジ設定").Cancel(),
    Group(4, {3, LT, 7, 29, 225, 44}).Clip(),
      Image(5, {4, LT, 0, 0, 225, 44}, Bg::REGISTER_BAND),
      TextBox(6, {4, LT, 2, 0, 70, 13}, u"<0>", kHours).Outline(kBlack).Args(Var<&S::shiftText_, 0>),
    Group(14, {3, LT, 7, 75, 225, 44}).Clip(),
      Image(16, {14, LT, 0, 0, 225, 44}, Bg::REGISTER_BAND),
      TextBox(30, {14, LT, 2, 0, 70, 12}, u"<0>", kHours).Outline(kBlack).Args(Var<&S::shiftText_, 1>),
    Group(32, {3, LT, 7, 121, 225, 44}).Clip(),
      Image(34, {32, LT, 0, 0, 225, 44}, Bg::REGISTER_BAND),
      TextBox(48, {32, LT, 2, 0, 70, 11}, u"<0>", kHours).Outline(kBlack).Args(Var<&S::shiftText_, 2>),
    Group(50, {3, LT, 7, 167, 225, 44}).Clip(),
      Image(52, {50, LT, 0, 0, 225, 44}, Bg::REGISTER_BAND),
      TextBox(66, {50, LT, 2, 0, 70, 12}, u"<0>", kHours).Outline(kBlack).Args(Var<&S::shiftText_, 3>),
    List(7, {3, LT, 15, 33}, kGrid),
      Group(70, {7, LT, 0, 5, 35, 35}).Clip().If(Var<&C::showShift_>),
        Sprite(71, {70, CT, 0, 27}, kRegister).Scale(50).Layer(1).Frame(Var<&C::shift1SebFrame_>),
        Sprite(72, {70, CT, 0, 27}, kRegister).Scale(50).Layer(2).Frame(Var<&C::shift1SebFrame_>).If(Var<&C::shift1IsClose_>),
        TextBox(11, {70, LT, 0, 2, 35, 8}, u"<0>", {8, kBlack, LT}).Args(Var<&C::equipNum_>),
        Box(8, {70, CB, 0, 0, 33, 13}, kWhite).Tint(Var<&C::GetStatusColor>),
          TextBox(10, {8, CM, 0, 0, 33, 10}, u"<0>", {10, kWhite}).Args(Var<&C::GetStatusText>),
    TextBox(67, {3, CB, 0, -3, 217, 17}, u"レジを停止する時間を設定できます"),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormRegiEqiupSetting", .elements = kElements});

}  // namespace game::layout::regi_setting

namespace game {

SubFormRegiEqiupSetting::SubFormRegiEqiupSetting()
    : SubFormEx(layout::regi_setting::kLayout), shiftText_(Define::SHIFT_TEXT) {}

bool SubFormRegiEqiupSettingSub::Init() {
    building_l_ = MapManager::GetInstance().GetCashRegisterList(S::CurrentMapId);
    // The column of a register must not depend on the manager's order. Registers with equal
    // numbers keep the order in which they came.
    std::ranges::stable_sort(building_l_, {}, &Building::equipment_number_);
    // Cut only after sorting, so the registers with the lowest numbers keep their place. Without
    // the limit a column could run over into the next shift's cells.
    if (std::ssize(building_l_) > MAX_REGI) building_l_.resize(MAX_REGI);
    UpdateRegiEquipList();
    return SubFormRegiEqiupSetting::Init();
}

// Cells lie row by row, so the second shift begins at index MAX_REGI. Only cells that have a
// register are written; OnSelectedScrollList ignores the rest.
void SubFormRegiEqiupSettingSub::UpdateRegiEquipList() {
    for (int shift = 0; shift < MAX_SHIFT; ++shift) {
        for (int column = 0; column < std::ssize(building_l_); ++column) {
            const Building& regi = *building_l_[column];
            // The number shown is building_number counted from one, so 0 becomes 1台目. The columns
            // are ordered by equipment_number_, a different field. A negative altFrame_ is drawn
            // as frame 0.
            cells_[shift * MAX_REGI + column] = {true, LT(u"<0>台目", regi.building_number + 1),
                                                 std::max(regi.altFrame_, 0), regi.isClose_[shift]};
        }
    }
}

bool SubFormRegiEqiupSettingSub::OnSelectedScrollList(int id) {
    // Reverses the index made in UpdateRegiEquipList: id MAX_REGI + 2 is the third register in the
    // second shift.
    const int shift = id / MAX_REGI, column = id % MAX_REGI;
    if (id < 0 || shift >= MAX_SHIFT || column >= std::ssize(building_l_)) return false;
    // A reference into the building, so the change below takes effect at once and there is nothing
    // to confirm on leaving.
    bool& isClose = building_l_[column]->isClose_[shift];
    const auto isOpen = [&](const Building* regi) { return !regi->isClose_[shift]; };
    // Only closing can be refused. If this register is open and just one is open in the shift, it
    // must be that one. With two open, the first can be closed and the second is then refused.
    // Other shifts don't matter.
    if (!isClose && std::ranges::count_if(building_l_, isOpen) == 1) {
        AppData::PlaySe(SoundDefine::Warn);
        Push(SubFormDialogOKSub::MakeOKDialog(u"時間帯ごとに稼働する<br>レジが1つは必要です。"));
        return false;
    }
    isClose = !isClose;
    AppData::PlaySe(isClose ? SoundDefine::RemoveItem : SoundDefine::PutItem);
    // The cells hold copies, so they would go on showing the old state without this.
    UpdateRegiEquipList();
    MainScreen::RedrawMap();
    return false;
}

}  // namespace game

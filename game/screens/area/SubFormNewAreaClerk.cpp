/*
 * Presents the staff of one store as four cells, one for each shift, under the name of the area.
 * Init turns the map id into an area name and fills the rows from the clerk list before it runs
 * the base Init. The list then draws its child elements for each row, and the clerk hook comes
 * back to OnDrawClerk with the row's index.
 */
#include "game/screens/area/SubFormNewAreaClerk.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/state/CElapsedTime.h"
#include "game/store/AppDraw.h"
#include "game/store/people/BodySet.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/Human.h"
#include "game/store/people/HumanManager.h"

namespace game::layout::new_area_clerk {

using S = SubFormNewAreaClerk;
using R = S::Row;
constexpr Color kGrey{199, 199, 199};
// Four columns of 56 take 224 of the window's 235 width, so the four rows fit on a single line.
// Input is off because the cells only inform.
constexpr ListStyle kShifts{.columns = 4,
                            .cellW = 56,
                            .cellH = 56,
                            .items = Rows<&S::rows_>,
                            .input = false,
                            .drawEffect = false,
                            .frame = kGrey,
                            .cell = kWhite,
                            .cellLine = kGrey};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 235, 150}, Win::NINE_SLICE_05).Button(Key::_0, {200, 200, 200, 200}),
    Panel(13, {3, CB, 0, -4, 220, 54}, Win::NINE_SLICE_00),
      Sprite(14, {13, LT, 203, 27, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(22),
      Image(15, {13, LT, 198, 41, 12, 12}, Kit::LABEL_ARROW).Blink(40),
    Panel(12, {3, CT, 0, 4, 229, 24}, Win::NINE_SLICE_10),
      TextBox(5, {12, CM, 0, -1, 147, 18}, u"<0>").Args(Var<&S::areaName_>),
    List(4, {3, CM, 0, -14}, kShifts),
      Image(7, {4, LT, 30, 25, 16, 16}, Icon::CHAIR_00),
      Hook(11, {4, CB, 0, -15}, Call<&S::OnDrawClerk>),
      Box(16, {4, LT, 1, 1, 54, 13}, kTeal),
      TextBox(6, {4, LT, 3, 2, 50, 12}, u"<0>", {10, kWhite, LT}).Outline(kBlack).Args(Var<&R::shiftText_>),
      TextBox(9, {4, CB, 0, -3, 49, 10}, u"Lv<0>", {10}).Args(Var<&R::lv_>).Fill({254, 232, 148}),
    TextBox(10, {3, CM, 0, 43, 211, 43}, u"このメンバーで営業していきます。"),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormNewAreaClerk",
                                   .elements = kElements,
                                   .firstFocus = 3,
                                   .fadeIn = true,
                                   .fadeOut = true});

}  // namespace game::layout::new_area_clerk

namespace game {

SubFormNewAreaClerk::SubFormNewAreaClerk() : SubFormEx(layout::new_area_clerk::kLayout) {}

bool SubFormNewAreaClerkSub::Init() {
    // mapId_ is the index here, and the area id is the value found there. If no area has that id,
    // the name stays empty.
    const int areaId = port::At(PlayerData::GetInstance().map_owed_areaId_, mapId_);
    if (const AreaData* area = Data::areaData.Find(areaId)) areaName_ = area->name_;
    auto clerks = HumanManager::GetInstance().GetClerkList(mapId_);
    // The loop below compares a clerk's place in the list with the shift, so the order by shift
    // has to be there first.
    std::ranges::stable_sort(clerks, {}, [](const auto& clerk) { return clerk->shift_; });
    for (int shift = 0; shift < std::ssize(rows_); ++shift) {
        Row& row = rows_[shift];
        // The shift's label is set before the check, so a shift without a clerk still has its
        // text.
        row.shiftText_ = CElapsedTime::GetShiftText2(shift);
        // With clerks for shifts 0 and 1 only, rows 2 and 3 keep clerkId_ -1 and lv_ 0.
        if (shift >= std::ssize(clerks) || clerks[shift]->shift_ != shift) continue;
        row.clerkId_ = clerks[shift]->cl_data_id;
        // Levels are stored from zero, so a stored 0 is displayed as Lv1.
        row.lv_ = Data::clerkData[row.clerkId_].lv_ + 1;
    }
    return SubFormNewAreaClerk::Init();
}

void SubFormNewAreaClerkSub::OnDrawClerk(const OnDrawData& data) {
    const int clerkId = port::At(rows_, data.id_).clerkId_;
    // An unfilled row has no character to draw, and -1 must not reach DrawCharacter as an id.
    if (clerkId == -1) return;
    AppDraw::DrawCharacter(data.g_, AppDraw::CLERK, data.x_, data.y_, clerkId, R::Body::STAND_D,
                           BodySet::GetFrame(R::Body::STAND_D, frame_, true), AppDraw::UniformOf(mapId_));
}

}  // namespace game

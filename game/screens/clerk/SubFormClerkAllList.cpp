/*
 * Shows the shifts of the current store as rows of seats, with the salaries of each shift and the
 * total. UpdateClerkList works out seats_, the texts and the total from the people in the store,
 * once in Init and again whenever the form for filling a seat closes. A seat's index holds both
 * its shift and its column, and OnSelectedScrollList takes it apart again to open that form.
 */
#include "game/screens/clerk/SubFormClerkAllList.h"

#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/screens/clerk/SubFormAvailableClerkList.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"

namespace game::layout::clerk_all_list {

using S = SubFormClerkAllList;
using R = S::Seat;
// The cell height of 46 equals the distance between the shift panels (28 + 46 * Row), so a row of
// seats stays on its own panel; change both together.
constexpr ListStyle kSeats{.id = 1,
                           .columns = S::SHIFT_COLUMN,
                           .rows = S::MAX_SHIFT,
                           .cellW = 36,
                           .cellH = 46,
                           .items = Rows<&S::seats_>,
                           .clip = false,
                           .effectSize = 2,
                           .padding = {.top = 14, .bottom = 5}};

// clang-format off
constexpr auto kElements = Join(
  Window(3, {2, LT, 0, 0, 236, 232}, Win::WINDOW_NINE_SLICE_00),
    Repeat<S::MAX_SHIFT>([]<int Row, short Uid = 4 + 6 * Row>() { return Join(
      Box(Uid, {3, CT, -1, 28 + 46 * Row, 220, 45}, kWhite).Clip(),
        Image(Uid + 1, {Uid, CM, 0, -9, 230, 70}, Bg::BACKGROUND_M01).Mode(Fade).Alpha(128),
        TextBox(Uid + 2, {Uid, LT, 4, 1, 80, 14}, u"<0>", {9, kWhite, LM}).Outline(kBlack).Args(Var<&S::shiftText_, Row>),
        Box(Uid + 50, {Uid, RT, -2, 2, 115, 14}, kWhite).Alpha(150),
          TextBox(Uid + 51, {Uid + 50, LM, 3, 0, 31, 12}, u"合計", {10, {0, 141, 192}, LM}),
          TextBox(Uid + 52, {Uid + 50, RM, 0, 0, 88, 12}, u"<0>", {10, kBlack, RM}).Args(Var<&S::salaryText_, Row>));
    }),
    List(S::kSeatList, {3, CT, 0, 29}, kSeats),
      Image(78, {77, CB, 3, -9, 16, 16}, Icon::CHAIR_00),
      Hook(80, {77, CB, 0, -6}, Call<&S::OnDrawClerk>),
      TextBox(79, {77, LB, 1, -3, 34, 10}, u"<0>", {8}).Fill({255, 232, 148}).Args(Var<&R::clerkName_>).If(Var<&R::IsTaken>),
      Image(81, {77, LT, 1, 26, 10, 10}, Icon::STAFF_TOROFY_00).If(Var<&R::showTrophy_>),
    TextBox(75, {3, CB, 0, -4, 221, 15}, u"時間ごとに店員を割振りましょう"),
    TextBox(76, {3, CT, 0, 8, 213, 14}, u"店員シフト <0>円/季節", {12, kWhite}).Outline(kBlack).Args(Var<&S::totalSalary_>)
);
// clang-format on
constexpr Layout kLayout =
    For<S>({.name = u"SubFormClerkAllList", .elements = kElements, .hidesWhenCovered = true});

}  // namespace game::layout::clerk_all_list

namespace game {

SubFormClerkAllList::SubFormClerkAllList() : SubFormEx(layout::clerk_all_list::kLayout) {}

void SubFormClerkAllList::OnDrawClerk(const OnDrawData& d) {
    // frame_ runs the standing figure.
    DrawClerk(d.g_, port::At(seats_, d.id_).clerkId_, S::CurrentMapId, Res::RESBODY_SEB::STAND_D, frame_,
              d.x_, d.y_);
}

bool SubFormClerkAllListSub::Init() {
    // Comes first, because UpdateClerkList reads these names for its trace.
    shiftText_ = Define::SHIFT_TEXT;
    UpdateClerkList();
    return SubFormClerkAllList::Init();
}

void SubFormClerkAllListSub::UpdateClerkList() {
    const auto clerks = HumanManager::GetInstance().GetClerkList(S::CurrentMapId);
    // Cleared first, so that a clerk who has left a seat doesn't stay in it.
    seats_ = {};
    salaryText_ = {};
    std::int64_t total = 0;
    // A store without clerks skips the loop: the salary texts stay empty and the total is 0.
    for (int shift = 0; shift < MAX_SHIFT && !clerks.empty(); ++shift) {
        std::int64_t salaries = 0;
        int count = 0;
        for (const Ref<Clerk>& clerk : clerks) {
            if (clerk->shift_ != shift) continue;
            const ClerkRow row(*clerk->cl_data_);
            const Text pattern = Zh_CN() ? Text(u"等级<0>") : Text(u"Lv<0>");  // Not translated: Chinese
            const Text level = LT(pattern, row.shownLv_);
            // Seats lie shift after shift: shift 1 with count 2 is SHIFT_COLUMN + 2. A clerk
            // beyond the last column gets no seat, as the index would run into the next shift, but
            // still counts for the salaries below.
            if (count < SHIFT_COLUMN)
                seats_[shift * SHIFT_COLUMN + count] = {row.id_, level, row.showTrophy_};
            ++count;
            salaries += clerk->cl_data_->GetSalary();
            // What will be paid: who has worked a night gets the bonus, even from another shift.
            if (clerk->flag_cl_.Has(Clerk::FLAG_CL_WORK_ON_NIGHT_SHIFT))
                total += Define::CLERK_NIGHT_SHIFT_BONUS;
        }
        Trace(u"Shift ", shiftText_[shift], u" ", count);
        total += salaries;
        salaryText_[shift] = YEN(salaries);
        // The bonus in brackets is for those on the night shift now, so 3 clerks give three times
        // the bonus. It stands beside the salaries and isn't added to them.
        if (shift == CElapsedTime::SHIFT::NIGHT)
            salaryText_[shift] =
                Concat(YEN(salaries), u" (+", YEN(count * Define::CLERK_NIGHT_SHIFT_BONUS), u")");
    }
    totalSalary_ = Comma(total);
}

bool SubFormClerkAllListSub::OnSelectedScrollList(int id) {
    // Undoes the index from UpdateClerkList: SHIFT_COLUMN + 2 divides to shift 1, with column 2 as
    // the remainder.
    const int clerkId = port::At(seats_, id).clerkId_, shift = id / SHIFT_COLUMN;
    Trace(u"Select Scroll ", id, u" shift ", shift, u" index ", id % SHIFT_COLUMN, u" clerkID ", clerkId);
    AppData::PlaySe(SoundDefine::ClickAndOpen);
    // The answer isn't looked at: a clerk may have been hired even if the seat was left as it was,
    // so the seats are built anew in any case.
    Push(Make<SubFormAvailableClerkListSub>(clerkId, shift), [this](TfFormBase&) { UpdateClerkList(); });
    return false;
}

}  // namespace game

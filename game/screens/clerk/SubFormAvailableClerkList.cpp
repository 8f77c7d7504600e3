/*
 * Offers the clerks who can take one seat of a shift. Init builds rows_ from the clerk data, and a
 * choice leads to one of three questions: take the seated clerk off, seat a clerk under contract,
 * or hire first and then seat. A yes to the first two changes the people in the store and closes
 * the form. The rows are copies, so UpdateClerkList has to run after a hire or a visit to the
 * card. selectIndex_ ties the list, the questions and the card to the same row.
 */
#include "game/screens/clerk/SubFormAvailableClerkList.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/clerk/SubFormClerkCard.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"

namespace game::layout::available_clerk_list {

using S = SubFormAvailableClerkList;
using R = ClerkRow;
constexpr Color kRowLine{185, 182, 182};
constexpr Pen kCaption{10, kHeadline, LM}, kMoney{10, kBlack, RM};
constexpr ListStyle kClerks{.rows = 5,
                            .cellW = 222,
                            .cellH = 36,
                            .items = Rows<&S::rows_>,
                            .firstRow = 0,
                            .wrapAll = true,
                            .drawEffect = false,
                            .frame = kRowLine,
                            .back = kWhite,
                            .selected = {225, 255, 162},
                            .cellLine = kRowLine,
                            .barGap = 3,
                            .bar = kGreenBar};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 217}, Kit::WINDOW_BASE, u"<0>に働けるスタッフ").Args(Var<&S::shiftText_>),
    List(S::kList, {3, LT, 5, 33}, kClerks).If(Var<&S::HasClerks>),
      Box(66, {5, LT, 2, 2, 28, 30}, {249, 255, 131}).Lines({255, 226, 159}).Clip(1),
        Hook(34, {66, LM, 13, 22, 15, 11}, Call<&S::OnDrawClerk>),
        Image(84, {66, LB, 0, 0, 10, 10}, Icon::STAFF_TOROFY_00).If(Var<&R::showTrophy_>),
      TextBox(25, {5, LM, 47, -8, 80, 10}, u"Lv.<1>　<0> ", {10, kBlack, LM}).Args(Var<&R::name_>, Var<&R::shownLv_>),
      Box(60, {5, LT, 0, 0, 31, 11}, kWhite).Lines({211, 233, 150}).If(Var<&S::IsSeated>),
        TextBox(59, {60, CM, 0, 0, 26, 12}, u"<0>", {8}).Args(Var<&S::removeText_>),
      Number(70, {5, LT, 217, 14}, NumSeb::NUM_8X10_W, RT, Var<&R::develop_>),
      Number(72, {5, LT, 156, 14}, NumSeb::NUM_8X10_W, RT, Var<&R::stamina_>),
      Number(74, {5, LT, 186, 14}, NumSeb::NUM_8X10_W, RT, Var<&R::will_>),
      Gauge(40, {5, LT, 1, 31, 29, 6}, Bar::GAUGE_13, Var<&R::expGauge_>).Margin(1),
      TextBox(61, {5, LT, 33, 21, 35, 10}, u"<0>", kCaption).Args(Var<&R::GetPayName>),
      TextBox(62, {5, RT, -96, 21, 50, 10}, u"<0>", kMoney).Args(Var<&R::GetPay>),
      TextBox(82, {5, LB, 1, 0, 30, 8}, u"未契約", {8, kWhite}).Fill(kRed).If(!Var<&R::isInContract_>),
      Sprite(83, {5, LT, 32, 3, 16, 16}, IconSeb::WEATHER_BESIDE).Frame(Var<&R::goodWeather_>).If(Var<&R::HasGoodWeather>),
    TextBox(57, {3, CM, 0, 1, 174, 37}, u"このシフトに入れる店員がいません", {10}).Fill({255, 229, 135}).If(!Var<&S::HasClerks>),
    Sprite(75, {3, LT, 139, 21, 14, 14}, IconSeb::ST_OVER).If(Var<&S::HasClerks>),
    Sprite(77, {3, LT, 169, 21, 14, 14}, IconSeb::ST_OVER).Frame(1).If(Var<&S::HasClerks>),
    Sprite(79, {3, LT, 200, 21, 14, 14}, IconSeb::ST_OVER).Frame(2).If(Var<&S::HasClerks>),
  Panel(14, {2, LB, 0, 0, 60, 21}, Win::BUTTON_02).Lying(34, -4).OnTop().Button(Key::USER1),
    Image(24, {14, CT, -21, 2, 12, 12}, Icon::COMMENT_ICON),
    TextBox(17, {14, CM, 2, 0, 49, 14}, u"詳細", {9}).Outline(kWhite),
};
// clang-format on
constexpr Layout kLayout =
    For<S>({.name = u"SubFormAvailableClerkList", .elements = kElements, .hidesWhenCovered = true});

}  // namespace game::layout::available_clerk_list

namespace game {
namespace {

void AddClerkToShift(const ClerkData& clerk, int shift) {
    HumanManager& people = HumanManager::GetInstance();
    // Somebody who is already in the store just changes shift; creating the clerk again would make
    // a second person with the same id.
    if (const Ref<Clerk> person = people.GetClerk(clerk.id_)) return person->SetShift(shift);
    people.CreateClerk(S::CurrentMapId, clerk, shift);
}

void RemoveClerkFromShift(int clerkId) {
    // An empty seat, or a clerk who isn't in the store, leaves nothing to do, so callers needn't
    // check first.
    const Ref<Clerk> person = clerkId == -1 ? nullptr : HumanManager::GetInstance().GetClerk(clerkId);
    if (!person) return;
    person->EndClekShift();
    // -1 is no shift, which CreateClerkList reads as free for a seat.
    person->SetShift(-1);
}

}  // namespace

SubFormAvailableClerkList::SubFormAvailableClerkList() : SubFormEx(layout::available_clerk_list::kLayout) {}

void SubFormAvailableClerkList::OnDrawClerk(const OnDrawData& d) {
    // A tick of 0 keeps the figure still.
    DrawClerk(d.g_, rows_[d.id_].id_, S::CurrentMapId, Res::RESBODY_SEB::STAND_D, 0, d.x_, d.y_);
}

SubFormAvailableClerkListSub::SubFormAvailableClerkListSub(int clerkId, int shift) : shift_(shift) {
    clerkId_ = clerkId;
}

bool SubFormAvailableClerkListSub::Init() {
    shiftText_ = CElapsedTime::GetShiftText2(shift_);
    removeText_ = Zh() ? Text(u"移出") : Text(u"外す");  // Not translated: the first is Chinese
    CreateClerkList();
    return SubFormAvailableClerkList::Init();
}

// Appends to rows_ without clearing it, so it may run once per form; UpdateClerkList is the one to
// repeat.
void SubFormAvailableClerkListSub::CreateClerkList() {
    for (const ClerkData& clerk : Data::clerkData) {
        if (!PlayerData::GetInstance().clerk_find[clerk.id_]) continue;
        const Ref<Clerk> person = HumanManager::GetInstance().GetClerk(clerk.id_);
        // Free is who isn't in the store or has no shift there. The shift flags must lie next to
        // each other in the order of the shifts: shift 0 tests FLAG_SHIFT_NIGHT itself, shift 2
        // the bit two places above it.
        const bool isFree = !person || person->shift_ == -1;
        // The seat's own clerk is always there, or nobody could take it off.
        if (clerk.id_ == clerkId_ || (isFree && clerk.Check(ClerkData::FLAG_SHIFT_NIGHT << shift_)))
            rows_.emplace_back(clerk);
    }
    // false sorts before true, so the seated clerk comes first, and the negated level puts the
    // highest next. A seated clerk of level 1 among levels 3 and 5 gives 1, 5, 3; equal levels
    // keep the order of the data.
    std::ranges::stable_sort(
        rows_, {}, [&](const ClerkRow& row) { return std::pair(row.id_ != clerkId_, -row.shownLv_); });
    Trace(u"=== clerk num : ", rows_.size());
    const auto colleagues = HumanManager::GetInstance().GetClerkList(S::CurrentMapId);
    Trace(u" MapId ", S::CurrentMapId(), u" Total working clerk = ",
          std::ranges::count_if(colleagues, [&](const Ref<Clerk>& person) {
              return person->shift_ != -1 && person->cl_data_id != clerkId_;
          }));
}

void SubFormAvailableClerkListSub::UpdateClerkList() {
    // Refreshes in place and doesn't sort again, even if a level has changed, so that selectIndex_
    // and the ids given to the card still mean the same rows. A clerk's id is also the index into
    // clerkData.
    for (ClerkRow& row : rows_)
        row = ClerkRow(Data::clerkData[row.id_]);
}

ClerkData& SubFormAvailableClerkListSub::Selected() const {
    return Data::clerkData[port::At(rows_, selectIndex_).id_];
}

bool SubFormAvailableClerkListSub::Update() {
    ScriptEvent::ExecEvent(EventData::HAJIMETESHIFT0);
    // While another form lies above, the base isn't updated and the result is true.
    return !IsTop() || SubFormAvailableClerkList::Update();
}

void SubFormAvailableClerkListSub::Ask(const Ref<TfFormBase>& question, std::function<void()> onYes) {
    // Any answer but YES leaves things as they are. The action is moved into the callback because
    // the answer comes after this call has returned.
    Push(question, [onYes = std::move(onYes)](TfFormBase& answer) {
        if (answer.result_ == AppData::YES) onYes();
    });
}

bool SubFormAvailableClerkListSub::OnSelectedScrollList(int id) {
    // While a question is open a choice is ignored, since the callbacks read selectIndex_ when
    // they are answered.
    if (id < 0 || id >= std::ssize(rows_) || !IsTop()) return false;
    selectIndex_ = id;
    AppData::PlaySe(IsSeated(id) ? SoundDefine::Warn : SoundDefine::ClickAndOpen);
    if (IsSeated(id)) {
        const Text notice = LT(u"<0>さんを<br>シフトから外します。", rows_[id].name_);
        Ask(Make<SubFormDialogOKSub>(notice, SubFormDialogSub::Yes), [this] {
            RemoveClerkFromShift(clerkId_);
            Pop(false);
        });
    } else if (rows_[id].isInContract_) {
        ConfirmShift();
    } else {
        // Looked up before the hire screen opens, so it tells how things stood at the choice,
        // whatever the hiring changes.
        const bool isHere = HumanManager::GetInstance().GetClerk(rows_[id].id_) != nullptr;
        Ask(screens::Create(screens::ClerkHire{rows_[id].id_}), [this, isHere] {
            // Brings isInContract_ up to date; otherwise choosing the row again would offer the
            // hiring a second time.
            UpdateClerkList();
            if (!isHere) ConfirmShift(true);  // else somebody who was on the way out
        });
    }
    return false;
}

void SubFormAvailableClerkListSub::ConfirmShift(bool isHiredForIt) {
    // The tab parts the two arguments: <0> is the name and <1> the shift, though the sentence has
    // the shift first.
    const Text text = LT(u"<1> のシフトを<br><0>さんにお願いします。",
                         Concat(rows_[selectIndex_].name_, u"\t", shiftText_));
    const auto question = Make<SubFormDialogOKSub>(text, SubFormDialogSub::Yes);
    question->isYesAtEnd_ = isHiredForIt;
    Ask(question, [this] {
        // The old clerk leaves the seat before the new one gets it. With an empty seat the first
        // step does nothing.
        RemoveClerkFromShift(clerkId_);
        AddClerkToShift(Selected(), shift_);
        Pop(false);
    });
}

bool SubFormAvailableClerkListSub::OnTouch(Key::ID keyId) {
    if (keyId != Key::USER1 || selectIndex_ == -1 || !IsTop()) return false;
    std::vector<int> ids;
    // The ids go out in the order of the rows, so the index that the card gives back fits rows_
    // directly.
    for (const ClerkRow& row : rows_)
        ids.push_back(row.id_);
    AppData::PlaySe(SoundDefine::ClickAndOpen);
    Push(Make<SubFormClerkCardSub>(ids, selectIndex_), [this](TfFormBase& card) {
        UpdateClerkList();
        // A result that is no index into the rows keeps the old selection.
        if (!Lib::CheckLength(rows_, card.result_)) return;
        Trace(u"Change index to ", card.result_);
        GetList(kList).GotoScrollStart();
        GetList(kList).SetSelectId(selectIndex_ = card.result_);
    });
    return false;
}

}  // namespace game

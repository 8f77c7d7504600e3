/*
 * Offers the methods that a slot can take, behind a first cell that empties the slot. Init reads
 * the topic of the partner's map once, then builds one row per method, and the layout draws its
 * cells from those rows. Price, veil and the right to choose all follow from that one topic, so
 * they can't disagree while the screen is open. A choice is handed back through result_, with the
 * row number turned into a method id.
 */
#include "game/screens/alliance/SubFormAllianceNegotiationList.h"

#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/state/Helpers.h"
#include "game/store/Topics.h"
#include "game/store/business/AllianceManager.h"

namespace game::layout::negotiation_list {

using S = SubFormAllianceNegotiationList;
using R = S::Row;
constexpr Color kRim{219, 237, 238};
constexpr ListStyle kMethods{.columns = 4,
                             .rows = 2,
                             .cellW = 57,
                             .cellH = 74,
                             .items = Rows<&S::rows_>,
                             .horizontal = true,
                             .oneTouch = true,
                             .drawEffect = false,
                             .frame = kRim,
                             .cell = kWhite,
                             .selected = {201, 244, 180},
                             .cellLine = kRim,
                             .bar = kGreenBar};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 224}, Kit::WINDOW_BASE, u"アピール方法の選択"),
    List(S::kList, {3, CM, 0, -8}, kMethods),
      Sprite(8, {4, CT, 0, 3, 51, 51}, ComSeb::ALLIANCE_ICON_SMALL).Frame(Var<&R::allianceSebFrame_>),
        TextBox(7, {8, CM, 0, 35, 51, 16}, u"<0>", {8}).Args(Var<&R::requireCost_>),
        Sprite(26, {8, LT, 0, 0, 51, 51}, ComSeb::ALLIANCE_ICON_GRAY).Alpha(Var<&R::alpha_>),
        Sprite(29, {8, LT, 0, 0, 51, 51}, ComSeb::ALLIANCE_ICON_GRAY).Alpha(Var<&R::alpha_>),
      TextBox(27, {4, CT, 0, 8, 46, 10}, u"<0>", {10, kWhite}).Outline(kBlack).Args(Var<&R::negotiationName_>),
      Sprite(33, {4, LT, 32, 35, 21, 18}, IconSeb::HEART_LARGE).Bob(2, 12).If(Var<&R::favoriteStarVisibles_>),
    Panel(14, {3, LT, 10, 182, 221, 38}, Win::NINE_SLICE_00),
      TextBox(15, {14, LT, 7, 3, 206, 31}, u"交渉方法を選びましょう", {10}).Space(2),
    Group(22, {3, LT, 195, 204, 41, 18}).Clip(),
      Sprite(25, {22, LT, 11, -1, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(20),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormAllianceNegotiationList", .elements = kElements});

}  // namespace game::layout::negotiation_list

namespace game {

SubFormAllianceNegotiationList::SubFormAllianceNegotiationList()
    : SubFormEx(layout::negotiation_list::kLayout) {}

bool SubFormAllianceNegotiationListSub::Init() {
    // Alpha of both grey icons laid over a method that can't be chosen. An alpha of 0 leaves the
    // cell bare, and the focus search below takes it as the sign of an available method.
    constexpr int kVeil = 128;
    currentMapTopic_ = Topics::GetMapTopic(AllianceManager::GetInstance().GetMapId(allianceId_));
    const AllianceData* partner = Data::allianceData.Find(allianceId_);
    // Not translated: it is Chinese.
    rows_ = {{AllianceNegotiationData::REMOVE_SEBFRAME, Zh() ? Text(u"移除") : Text(u"外す")}};
    // Row and id differ by one because of the removing cell: id 2 sits in row 3.
    // OnSelectedScrollList counts on this, so the ids must run from 0 in table order, without
    // gaps.
    for (const AllianceNegotiationData& method : Data::allianceNegotiationData) {
        rows_.push_back({method.iconFrame_, method.name_, GetCostText(method.id_),
                         IsAvailableNegotiation(method.id_) ? 0 : kVeil,
                         partner && partner->favoriteNegotiation_ == method.id_});
    }
    SubFormAllianceNegotiationList::Init();
    // Starts behind row 0, whose alpha is 0 too. A slot that already has method 3 puts the focus
    // on row 4 instead.
    const auto offered = std::ranges::find(rows_.begin() + 1, rows_.end(), 0, &Row::alpha_);
    GetList(kList).SetKeyFocusId(chosen_ >= 0 ? chosen_ + 1 : static_cast<int>(offered - rows_.begin()));
    return true;
}

bool SubFormAllianceNegotiationListSub::IsAvailableNegotiation(int negotiationId) const {
    // Strictly above: where 10 is required, a topic of 10 is too low and 11 will do.
    return currentMapTopic_ > Data::allianceNegotiationData[negotiationId].requireTopic_;
}

Text SubFormAllianceNegotiationListSub::GetCostText(int negotiationId) const {
    // The test for no method comes first, as the other one would index the table with it.
    if (negotiationId == AllianceManager::NEGOTIATION_ID_NONE || !IsAvailableNegotiation(negotiationId))
        return u"";
    return LT(u" +<0>", YEN(Data::allianceNegotiationData[negotiationId].requireMoney_));
}

bool SubFormAllianceNegotiationListSub::OnSelectedScrollList(int id) {
    const bool removes = id == REMOVE_INDEX;
    if (!removes && !IsAvailableNegotiation(id - 1)) return false;
    // Method ids must stay below REMOVE_RESULT, or the caller would take a choice for a removal.
    result_ = removes ? REMOVE_RESULT : id - 1;
    AppData::PlaySe(removes ? SoundDefine::RemoveItem : SoundDefine::PutItem);
    return true;
}

void SubFormAllianceNegotiationListSub::OnFinish() {
    Trace(u"Finish");
}

}  // namespace game

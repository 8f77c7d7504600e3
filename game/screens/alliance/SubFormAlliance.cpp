/*
 * Lists the partners that have been found and leads to a negotiation with the one selected. Init
 * gathers and orders the partners once, then turns them into the rows that the layout shows, so a
 * row's index is also the index into alliance_l. Moving through the list changes the partner in
 * the header, and selecting a row pushes the negotiation on top. When that closes with a win this
 * screen closes as well; otherwise the rows are built again from the same partners, because prices
 * and marks may have changed.
 */
#include "game/screens/alliance/SubFormAlliance.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/alliance/SubFormAllianceChallenge.h"
#include "game/screens/base/Screen.h"
#include "game/state/Helpers.h"
#include "game/store/AppDraw.h"
#include "game/store/business/AllianceManager.h"
#include "game/store/business/MenuState.h"
#include "game/store/people/BodySet.h"

namespace game::layout::alliance_list {

using S = SubFormAlliance;
using R = S::Row;
// kAffordable is also the colour that UpdateAllianceList gives to a price the player can pay.
constexpr Color kAffordable{0, 90, 154}, kRim{230, 230, 230};
// Five rows of 26 pixels make 130. The list starts at 87, so it ends at 217, just above the line
// with the costs and the economy at 219.
constexpr ListStyle kPartners{.id = 1,
                              .rows = 5,
                              .cellW = 211,
                              .cellH = 26,
                              .items = Rows<&S::rows_>,
                              .firstRow = 0,
                              .effectSize = 0,
                              .frame = kRim,
                              .cell = kWhite,
                              .selected = {255, 230, 157},
                              .cellLine = kRim,
                              .barGap = 2,
                              .bar = {kGreenBar.bar, kWhite, Color(209, 209, 209)}};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 236}, Kit::WINDOW_BASE, u"交渉相手を選択"),
    Group(128, {3, CT, 0, 27, 208, 60}).Clip(),
      Image(24, {128, CT, 0, -1, 210, 60}, Ev::BACKGROUND_M03),
        Hook(33, {24, CB, 56, -4}, Call<&S::OnDrawAlliance>),
        Hook(38, {24, CB, -56, -4}, Call<&S::OnDrawClerk>),
          Balloon(39, {38, LT, 3, -25}, u"成功率 : <0>%").Args(Var<&S::successRate_>).If(Var<&S::showSuccessRate_>),
      TextBox(23, {128, CT, 54, 4, 93, 13}, u"<0>").Fill({255, 226, 159}).Shadow(kWhite).Args(Var<&S::selectAlliance_>),
    TextBox(136, {3, CM, 0, 34, 200, 30}, u"現在は交渉相手がいません").Fill({255, 231, 158}).Space(3).If(!Var<&S::HasPartners>),
    List(90, {3, CT, 0, 87}, kPartners).If(Var<&S::HasPartners>),
      Sprite(97, {90, LT, 2, 2, 38, 23}, ComSeb::ALLIANCE_MAP_ALL2).Frame(Var<&R::allianceSebFrame_>),
        Sprite(103, {97, LT, -2, -1, 24, 12}, GameSeb::NEWMARK00).Every(1).If(Var<&R::showNew_>),
      TextBox(98, {90, LM, 42, -5, 114, 12}, u"<0>", {10, kBlack, LM}).Args(Var<&R::allianceName_>),
      Sprite(134, {90, LT, 137, 2, 20, 30}, IconSeb::INDUCTION_ANIME_UP).Every(1).If(Var<&R::showPointer_>),
      TextBox(101, {90, RB, -7, -1, 124, 11}, u"<0>～", {10, kAffordable, RM}).Args(Var<&R::negotiationText_>).Tint(Var<&R::negotiationTextColor_>),
      TextBox(140, {90, LT, 158, 1, 53, 12}, u"地域限定", {9, kWhite}).Fill({255, 155, 0}).If(Var<&R::showLocal_>),
      TextBox(141, {90, LT, 42, 15, 36, 10}, u"重要", {8, kWhite}).Fill(kRed).Blink(40).If(Var<&R::showImportant_>),
    Sprite(137, {3, RT, -193, 219, 18, 17}, IconSeb::ICON_BUSINESS03).Frame(Var<&S::buissnessBonusSebFrame_>).If(Var<&S::HasPartners>),
      TextBox(138, {137, LM, 20, -1, 166, 13}, u"現在費用：<0>  景気：<1>", {10, kBlack, LM}).Args(Var<&S::businessBonusMultiplier_>, Var<&S::businessText_>),
    TextBox(139, {3, CT, 1, 219, 211, 14}, u"提携を結び経営を有利にしましょう", {10}).If(!Var<&S::HasPartners>),
};
// clang-format on
constexpr Layout kLayout =
    For<S>({.name = u"SubFormAlliance", .elements = kElements, .hidesWhenCovered = true});

}  // namespace game::layout::alliance_list

namespace game {

SubFormAlliance::SubFormAlliance() : SubFormEx(layout::alliance_list::kLayout) {}

SubFormAllianceSub::SubFormAllianceSub(int allianceId, int tutorialId)
    : allianceId_(allianceId), tutorialId_(tutorialId) {
    // Opening the screen counts as having seen the news: the one bit for this menu entry is
    // cleared and the others keep their state.
    PlayerData::GetInstance().flg_newMark &= ~(1 << MenuData::ALLIANCE);
}

bool SubFormAllianceSub::GetMenuState() {
    return MenuState::HasUnseen(MenuData::ALLIANCE);
}

// The order matters. CreateAllianceList finds the tutorial row that UpdateAllianceList marks, and
// the fields are filled before the base class sets up the layout that reads them.
bool SubFormAllianceSub::Init() {
    CreateAllianceList();
    UpdateAllianceList();
    ShowPartner(allianceId_);
    return SubFormAlliance::Init();
}

void SubFormAllianceSub::CreateAllianceList() {
    alliance_l = AllianceManager::GetInstance().GetAllianceList();
    std::erase_if(alliance_l, [](const AllianceData* partner) { return !partner->isFound(); });
    // Important partners come first. The partition is stable, so both groups keep the order in
    // which the manager gave them.
    std::stable_partition(alliance_l.begin(), alliance_l.end(), [](const AllianceData* partner) {
        return partner->Check(AllianceData::FLAG_IMPORTANT);
    });
    // The search has to follow the filtering and the partition, because it is the final position
    // that counts. Outside a tutorial, or if the partner is not in the list, tutorialIndex_ stays
    // -1 and no row is pointed at.
    const auto touched = std::ranges::find(alliance_l, allianceId_, &AllianceData::id_);
    if (tutorialId_ != -1 && touched != alliance_l.end())
        tutorialIndex_ = static_cast<int>(touched - alliance_l.begin());
}

void SubFormAllianceSub::UpdateAllianceList() {
    using namespace layout::alliance_list;
    // The grade serves three times: as the frame of the icon, and as the index of both the cost
    // multiplier and the text.
    buissnessBonusSebFrame_ = PlayerData::GetInstance().GetBusinessGrade();
    const int percent = port::At(Define::ECONOMY_ALLIANCE_COST_MULTIPLIER, buissnessBonusSebFrame_);
    // The multiplier is a percentage shown with one decimal, and further digits are cut off, not
    // rounded: 125 becomes 1.2x and 80 becomes 0.8x.
    businessBonusMultiplier_ = LT(u"<0>x", Concat(percent / 100, u".", percent / 10 % 10));
    businessText_ = port::At(Define::BUSINESS_GRADE_TEXT, buissnessBonusSebFrame_);

    rows_.clear();
    for (const AllianceData* partner : alliance_l) {
        const int cost = AllianceManager::GetInstance().GetInitAllianceCost(partner->id_);
        // Before the row is added, the size of rows_ is the index that it will get, which is how
        // it is compared with the tutorial row.
        const bool canPay = AppData::CheckMoney(cost), isTarget = std::ssize(rows_) == tutorialIndex_;
        // The values are matched to the fields of Row by position. Several neighbours are bool, so
        // a swapped pair would compile and show the wrong mark.
        rows_.push_back({partner->GetName(), partner->alliFrame_, YEN(cost),
                         canPay ? kAffordable : layout::kRed, partner->isNew(), partner->isApparentlyLocal(),
                         partner->Check(AllianceData::FLAG_IMPORTANT), isTarget});
    }
}

// Fills the header for one partner. An id without a partner, such as the default -1, is still
// stored, but the name and rate stay as they were.
void SubFormAllianceSub::ShowPartner(int allianceId) {
    Trace(u"Alliance : ", allianceId);
    allianceId_ = allianceId;
    const AllianceData* partner = Data::allianceData.Find(allianceId);
    if (!partner) return;
    const PlayerData& player = PlayerData::GetInstance();
    const int mapId = AllianceManager::GetInstance().GetMapId(allianceId);
    selectAlliance_ = partner->isFound() ? partner->GetName() : Text(u"???");
    // The rate is shown once the partner's map belongs to a known area and has been found. The
    // area is tested first, so map_find_ is not read for a map without one.
    showSuccessRate_ = player.GetAreaId(mapId) != -1 && player.map_find_[mapId];
    successRate_ = AllianceManager::GetShownRate(*partner, partner->currentValue_);
}

void SubFormAllianceSub::OnChangeSelectScrollList(int id) {
    Trace(u"On change ", id);
    // An index outside the list leaves the last partner in the header.
    if (id >= 0 && id < std::ssize(alliance_l)) ShowPartner(alliance_l[id]->id_);
}

bool SubFormAllianceSub::OnSelectedScrollList(int id) {
    const AllianceData& partner = *port::At(alliance_l, id);
    const bool isBuilding =
        partner.isPreConstructing() || partner.isConstructing() || partner.isPostConstructing();
    const bool inTutorial = tutorialId_ != -1;
    // Nothing opens over another dialog, for a partner who cannot be challenged now, or while
    // something is being built for him. In a tutorial just the row with the pointer answers.
    if (dialog_ || !partner.CanChallenge() || isBuilding || (inTutorial && id != tutorialIndex_))
        return false;
    // A tutorial skips the demand for money, so it can go on even if the player could not afford
    // the first price.
    if (!inTutorial && !AppData::DemandMoney(AllianceManager::GetInstance().GetInitAllianceCost(partner.id_)))
        return false;
    AppData::PlaySe(SoundDefine::ClickAndOpen);
    // AppData::Yes comes back after a win, and closing here returns the player to where the list
    // was opened. After anything else the player may have paid and the partner is no longer new,
    // so the rows are rebuilt before the scroll list is set up again. alliance_l is left alone,
    // and the indices stay valid.
    Push(Make<SubFormAllianceChallengeSub>(partner.id_, tutorialId_), [this](TfFormBase& negotiation) {
        if (negotiation.result_ == AppData::Yes) {
            Pop(false);
            return;
        }
        UpdateAllianceList();
        InitScrollList();
    });
    return false;
}

void SubFormAllianceSub::OnDrawAlliance(const OnDrawData& data) {
    const AllianceData* partner = Data::allianceData.Find(allianceId_);
    if (!partner || !partner->isFound()) return;
    AppDraw::DrawCharacter(data.g_, AppDraw::ALLIANCE, data.x_, data.y_ + 3, allianceId_, R::Body::STAND_D,
                           BodySet::GetFrame(R::Body::STAND_D, frame_, true));
}

void SubFormAllianceSub::OnDrawClerk(const OnDrawData& data) {
    AppDraw::DrawCharacter(data.g_, AppDraw::CLERK, data.x_ + 3, data.y_ + 3, 0, R::Body::STAND_D_U,
                           BodySet::GetFrame(R::Body::STAND_D_U, frame_, true));
}

}  // namespace game

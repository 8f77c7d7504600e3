/*
 * Lists the contests open to the player and leads to the entry screen of the chosen one. The
 * constructor fills compeList_ and rows_ in step, so the index of a row is also that of its
 * contest. A choice makes the contest current, pushes the entry screen and waits for its result:
 * yes clears the new mark and closes this list too, while other results leave it open.
 */
#include "game/screens/compe/SubFormCompeSelect.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/compe/Exhibits.h"
#include "game/screens/compe/SubFormCompetitionList.h"
#include "game/store/business/CompetitionManager.h"
#include "resid/moji.h"

namespace game::layout::compe_select {

using S = SubFormCompeSelect;
using R = S::Row;
constexpr Color kEdge{221, 221, 221};
// Four rows are in view at a time; the items come from rows_, whose fields the elements below read
// through R.
constexpr ListStyle kContests{.rows = 4,
                              .cellW = 210,
                              .cellH = 45,
                              .items = Rows<&S::rows_>,
                              .firstRow = 0,
                              .frame = kEdge,
                              .cell = kWhite,
                              .selected = {255, 241, 176},
                              .cellLine = kEdge,
                              .barGap = 1};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 232, 236}, Kit::WINDOW_BASE, u"大会への出場"),
    List(4, {3, CT, -1, 30}, kContests),
      TextBox(5, {4, LT, 27, 9, 114, 18}, u"<0>の大会", {12, kBlack, LM}).Args(Var<&R::compeNames_>),
      TextBox(7, {4, RB, -5, -1, 156, 16}, u"賞品 <0> 他", {10, {128, 128, 128}, LM}).Args(Var<&R::rewardNames_>).Fill({255, 248, 215}),
      Box(8, {4, LT, 159, 9, 31, 10}, kNavy),
      TextBox(9, {4, LT, 161, 6, 29, 16}, u"難易度", {8, kSky, LM}),
      Sprite(10, {4, LT, 190, 3, 16, 16}, Res::RESMOJI_SEB::RANK_2X).Frame(Var<&R::difficultySebFrames_>),
      Sprite(12, {4, LT, 2, 2, 24, 24}, IconSeb::BUILD_ICON02).Frame(Var<&R::iconSebFrames_>).If(Var<&R::HasIcon>),
      Sprite(15, {4, LT, 18, 0, 24, 12}, GameSeb::NEWMARK00).Every(1).If(Var<&R::showNewMark_>),
      Sprite(16, {4, LT, 27, 28, 15, 15}, IconSeb::JOB_ICON).Frame(3),
      Label(19, {4, LT, 204, 21}, u"前回 <0>位", {8, kBlack, RT}).Args(Var<&R::lastRanks_>).If(Var<&R::HasLastRank>),
    TextBox(11, {3, CB, 0, -5, 187, 17}, u"商品の陳列の美しさを競います"),
    TextBox(13, {3, CM, 0, 0, 152, 12}, u"参加できる大会がありません").If(Var<&S::IsEmpty>),
    Sprite(14, {3, LT, 202, 206, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(6),
};
// clang-format on
constexpr Layout kLayout =
    For<S>({.name = u"SubFormCompeSelect", .elements = kElements, .hidesWhenCovered = true});

}  // namespace game::layout::compe_select

namespace game {

SubFormCompeSelect::SubFormCompeSelect() : SubFormEx(layout::compe_select::kLayout) {}

SubFormCompeSelectSub::SubFormCompeSelectSub()
    : compeList_(CompetitionManager::GetInstance().CreateAvailableCompetitionList()) {
    // One row for each contest, in the same order. Sorting or filtering rows_ alone would make
    // OnSelectedScrollList open the wrong contest.
    for (const CompeData* compe : compeList_) {
        // Without a theme the frame becomes -1, and HasIcon then hides the icon.
        const SubTypeData* theme = Data::subTypeData.Find(compe->subType_);
        rows_.push_back({compe->name_,
                         exhibits::Describe(CompetitionPrize::Main(Data::compeRewardData[compe->rewardId_])),
                         theme ? theme->iconFrame_ : -1, compe->difficulty_, compe->LastRank,
                         compe->isNew()});
    }
}

bool SubFormCompeSelectSub::Update() {
    // Tied to a single frame, so that the music isn't started again by each update.
    if (frame_ == 1) AppData::PlayBgm(SoundDefine::BgmCompeResult);
    return SubFormCompeSelect::Update();
}

bool SubFormCompeSelectSub::OnSelectedScrollList(int id) {
    // With three contests just the ids 0 to 2 pass. A choice is also dropped while another screen
    // lies on top, so that two entry screens can't be pushed.
    if (id < 0 || id >= std::ssize(compeList_) || !IsTop()) return false;
    // Choosing would take the place of the entry that is running.
    if (PlayerData::GetInstance().flg_game.Has(PlayerData::GAME_IS_COMPETING)) {
        AppData::PlaySe(SoundDefine::Warn);
        return false;
    }
    CompeData* compe = compeList_[id];
    // The contest is made current before its entry screen is pushed.
    CompetitionManager::GetInstance().SetCurrentCompetition(*compe);
    AppData::PlaySe(SoundDefine::ClickAndOpen);
    // The callback keeps the bare pointer and this, so both must live until the entry screen has
    // closed.
    Push(Make<SubFormCompetitionListSub>(compe->id_), [this, compe](TfFormBase& entry) {
        // The entry screen sets yes just before it closes after starting the contest. Backing out
        // keeps the new mark and returns to the list.
        if (entry.result_ != AppData::Yes) return;
        compe->SetNew(false);
        Pop(false);
    });
    return false;
}

}  // namespace game

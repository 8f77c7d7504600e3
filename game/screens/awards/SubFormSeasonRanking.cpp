/*
 * Shows the player's best product of the day among the sales of other stores, drawn from a
 * constant table whose elements read the members of the layout class. Init builds the rows and
 * settles the player's place before the base class's Init runs. Update then scrolls the list up to
 * that place and, once there, runs the reward effect. showPlayerRank_ parts the two phases and
 * lets a tap close the screen. OnFinish hands product and rank to the manager.
 */
#include "game/screens/awards/SubFormSeasonRanking.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Easing.h"

namespace game::layout::season_ranking {

using S = SubFormSeasonRanking;
using R = S::Row;
constexpr Color kRowLine{210, 225, 228};
constexpr ListStyle kStores{.rows = 8,
                            .cellW = 222,
                            .cellH = 17,
                            .items = Rows<&S::rows_>,
                            .oneTouch = true,
                            .wrapAll = true,
                            .drawEffect = false,
                            .frame = kRowLine,
                            .back = kWhite,
                            .cellLine = kRowLine,
                            .barGap = 2,
                            .bar = kGreenBar};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 217}, Kit::WINDOW_BASE03),
    List(S::kList, {3, CT, -3, 34}, kStores),
      Gradient(53, {4, CM, 0, 0, 222, 17}, {250, 207, 31}, {216, 90, 21}).If(Var<&R::isPlayer_>),
        TextBox(35, {53, RM, -84, 0, 100, 11}, u"<0>", {9, {214, 31, 0}, LM}).Args(Var<&R::productName_>).Outline(kWhite),
        TextBox(56, {53, RM, -3, 0, 80, 12}, u"販売 <0> ", {8, kWhite, RM}).Args(Var<&R::sellCount_>),
      Group(54, {4, CM, 0, 0, 222, 17}).If(!Var<&R::isPlayer_>),
        Box(59, {54, LT, 1, 1, 19, 15}, kNavy),
        Box(60, {54, LT, 160, 1, 61, 15}, kNavy),
        TextBox(44, {54, RM, -3, 0, 80, 12}, u"販売 <0> ", {8, kSky, RM}).Args(Var<&R::sellCount_>),
        TextBox(58, {54, RM, -84, 0, 100, 13}, u"<0>", {8, kBlack, LM}).Args(Var<&R::productName_>),
      Sprite(46, {4, LM, 15, 0, 24, 15}, ProductSeb::SMALL).Frame(Var<&R::productImgId_>),
      TextBox(34, {4, LM, 2, 0, 20, 12}, u"<0>", {9, kWhite, LM}).Args(Var<&R::rankText_>).Outline({50, 50, 50}),
    Panel(9, {3, CT, 0, 2, 220, 31}, Win::NINE_SLICE_25),
      TextBox(10, {9, CT, 0, 4, 130, 12}, u"全国コンビニ格付け", {12, kWhite, CT}).Outline(kBlack),
      TextBox(7, {9, CT, 0, 19, 122, 8}, u"1日の全販売数ランキング", {8, kWhite}),
      Sprite(42, {9, LT, 0, -4, 40, 40}, IconSeb::DECORATION_ICON).Every(6),
      Sprite(43, {9, LT, 213, 30}, ComSeb::CHARA_CARRY_WALK).Every(6),
    Box(48, {3, CB, 0, -22, 227, 27}, {255, 234, 162}).Lines({255, 196, 107}).If(Var<&S::showPlayerRank_>),
      TextBox(45, {48, RM, -8, 0, 64, 20}, u"本日の全体販売\n <0>", {8, {101, 98, 98}, RM}).Args(Var<&S::playerSellCount_>).Space(2),
      Box(61, {48, CM, 0, 0, 76, 23}, kNavy),
      TextBox(37, {48, CM, 0, 0, 68, 25}, u"<0>", {20, kGold}).Args(Var<&S::playerRankText_>).Outline(kBlack),
    Panel(14, {3, LT, 10, 196, 221, 20}, Win::NINE_SLICE_00).If(Var<&S::showPlayerRank_>),
      TextBox(51, {14, CT, 0, 2, 195, 15}, u"<pic=kPoint><0>個もらった!", {10}).Args(Var<&S::rewardNum_>).If(Var<&S::rewardTextVisible_>),
      TextBox(15, {14, CT, -11, 2, 186, 15}, u"次回こそ、ランクインをめざしましょう", {10}).If(!Var<&S::rewardTextVisible_>),
      Sprite(52, {14, CM, 30, 11, 100, 50}, FxSeb::USE_ITEM_SUCCESS).Frame(Var<&S::effectFrame_>).If(Var<&S::rewardTextVisible_>),
      Group(22, {14, LT, 181, 0, 41, 18}).Clip(),
        Sprite(25, {22, LT, 11, -3, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(6),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormSeasonRanking",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::JingleSeasonRanking},
                                   .rootKey = Key::_0});

}  // namespace game::layout::season_ranking

namespace game {
namespace {

Text UnitsSold(int count) {
    return MyFormBase::LT(u"<0>個", MyFormBase::Comma(count));
}

}  // namespace

SubFormSeasonRanking::SubFormSeasonRanking() : SubFormEx(layout::season_ranking::kLayout) {}

bool SubFormSeasonRankingSub::Init() {
    SeasonRankingManager::GetInstance().ClearHitNamingBonus();
    InitSeasonRankingList();
    return SubFormSeasonRanking::Init();
}

// Puts the player's product and the stores' entries into one ranking and derives the texts and the
// reward from the place found. It relies on playerRank still being -1: a second run could keep an
// old rank.
void SubFormSeasonRankingSub::InitSeasonRankingList() {
    SeasonRankingManager& manager = SeasonRankingManager::GetInstance();
    std::vector<SeasonProduct> ranking = manager.CreateSeasonRankingList();
    playerSeasonProduct_ = manager.GetPlayerBestSeasonProduct();
    playerRankText_ = LT(playerSeasonProduct_ ? Text(u"ランク外") : Text(u"エントリーなし"));
    if (playerSeasonProduct_) {
        playerSellCount_ = UnitsSold(playerSeasonProduct_->sell_cnt_);
        ranking.insert(ranking.begin(), *playerSeasonProduct_);  // so that a tie is the player's
    }
    // Highest count first. It has to be stable, or the player's entry, put in front, could fall
    // behind an equal one: with 500 against stores of 700, 500 and 300, the player is second.
    std::ranges::stable_sort(ranking, std::greater(), &SeasonProduct::sell_cnt_);

    rows_.clear();
    // An entry of the player's beyond LIST_SIZE gets no row, so playerRank stays -1, just as
    // without an entry.
    for (int place = 1; place <= std::min<int>(ranking.size(), SeasonRankingManager::LIST_SIZE); ++place) {
        rows_.push_back(MakeRow(ranking[place - 1], place));
        if (rows_.back().isPlayer_) playerRank = place;
    }
    // Chooses between the line with the reward and the one that encourages another try. The reward
    // is fetched for -1 too, but isn't shown then.
    rewardTextVisible_ = playerRank != -1;
    if (rewardTextVisible_) playerRankText_ = LT(u"<0>位", playerRank);
    rewardNum_ = SeasonRankingManager::GetRewardNum(playerRank);
}

SubFormSeasonRanking::Row SubFormSeasonRankingSub::MakeRow(const SeasonProduct& entry, int place) const {
    const Text rank = Concat(place, u".");
    // -1 marks the player's entry. Its productId_ is an index into the products, that of the
    // others an index into the ranking's stores. Its count is a text that must be ready before the
    // rows are made.
    if (entry.convenienceId_ == -1)
        return {rank, S::strName, playerSellCount_, Data::productData[entry.productId_].img_, true};
    const SeasonRankingData& store = Data::seasonRankingData[entry.productId_];
    return {rank, Concat(LT(store.name_), u" ", LT(u"<0>号店", store.storeNo)), UnitsSold(entry.sell_cnt_),
            store.img_};
}

bool SubFormSeasonRankingSub::Update() {
    if (playerRank == -1) showPlayerRank_ = true;
    if (!showPlayerRank_) ClimbToPlayer();
    // Not an else: the update that ends the climb also starts the effect.
    if (showPlayerRank_) {
        constexpr int kBuildUp = 14;  // which isn't shown here
        const int frames = Res::GetSeb(Res::RESEFFECT_SEB::USE_ITEM_SUCCESS)->GetMaxFrame();
        // Each frame lasts two updates: the first update gives 1 / 2 + 14 = 14, the second and
        // third 15, the fourth 16. The limit then holds the last frame.
        effectFrame_ = std::min(++effectCount_ / 2 + kBuildUp, frames - 1);
    }
    return SubFormSeasonRanking::Update();
}

/// From the bottom of the list, until the player's is the fourth row in view.
void SubFormSeasonRankingSub::ClimbToPlayer() {
    // After a rest of 30 frames the climb is spread over 100. For rank 10 the goal is row 6, which
    // puts the player's row, index 9, fourth in view; ranks 1 to 4 stop at row 0. At frame 120
    // only 90 of the 100 have passed, but a quintic ease-out has all but arrived by then.
    constexpr int kRest = 30, kClimb = LIST_ANIM - 20;
    GetList(kList).SetScroll(Easing::OutQuint(std::clamp(frame_ - kRest, 0, kClimb), kClimb,
                                              std::max(playerRank - 4, 0), std::ssize(rows_) - 1));
    // Beyond this line showPlayerRank_ gets set, which keeps Update from calling this again, so
    // the jingle plays once.
    if (frame_ < LIST_ANIM) return;
    apdat_->PlayJingle(SoundDefine::SeasonRankingFixed);
    showPlayerRank_ = true;
}

bool SubFormSeasonRankingSub::OnClick(Key::ID keyId) {
    if (showPlayerRank_ && IsTapOrSelect(keyId)) {
        AppData::PlaySe(SoundDefine::CloseSubForm);
        Pop(false);
    } else {
        SubFormSeasonRanking::OnClick(keyId);
    }
    return false;
}

void SubFormSeasonRankingSub::OnFinish() {
    // Reached without an entry or a rank too, so Conclude has to cope with an empty product and
    // with -1.
    SeasonRankingManager::GetInstance().Conclude(playerSeasonProduct_, playerRank);
    apdat_->StopJingle();
    canvas_().ClearKeyBuffer();
}

}  // namespace game

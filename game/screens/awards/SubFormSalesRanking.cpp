/*
 * Runs the awards ceremony on one timeline that alternates between a programme of three awards and
 * a stage where each is announced. Init chooses every winner beforehand, and from then on
 * currentAnnounce_ says which award is next and nextLine_ how far the host has got in the current
 * set of lines. Update only animates; the story advances in Step, which picks an action by the
 * current timeline event when the player clicks. A special prize, if one is due, is slipped in
 * just before the last award is announced. OnFinish hands over the prizes and brings the earlier
 * music back.
 */
#include "game/screens/awards/SubFormSalesRanking.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Notice.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Util.h"
#include "game/store/business/SaleRankingManager.h"

namespace game::layout::sales_ranking {

using S = SubFormSalesRanking;
using R = S::Row;
// The list takes no input, as a click anywhere moves the ceremony on. It is not clipped because
// the finger of each row starts 5 to the left of its cell.
constexpr ListStyle kProgramme{.rows = 3,
                               .cellW = 185,
                               .cellH = 19,
                               .items = Rows<&S::rows_>,
                               .input = false,
                               .clip = false,
                               .drawEffect = false};
// clang-format off
constexpr Element kElements[] = {
  Image(93, kScreen, Win::WINDOW_CURTAIN_02).Early(),
  Group(23, {2, CM, 0, 0, 220, 104}),
    Image(25, {23, LT, 0, 0, 220, 104}, Ev::COMPETITION_EV).Part({0, 0, 220, 104}),
    Sprite(43, {23, LT, 0, 0, 220, 100}, EvSeb::RANKING_EV).Every(6).Hidden(),
    Sprite(45, {23, LT, 0, 0, 220, 100}, EvSeb::RANKING_EV).Every(1).Hidden(),
    Sprite(49, {23, LT, 46, 1, 128, 64}, EvSeb::RANKING_EV2).Hidden(),
    Circle(24, {23, LT, 191, 60, 34, 34}, kWhite).Mode(Fade).Alpha(66),
    Box(94, {23, CM, 0, 73, 220, 36}, kDark).Mode(Fade).Alpha(150),
    TextBox(S::kHostsLine, {23, CM, 0, 73, 220, 28}, u"<0>", {12, kWhite, CT}).Args(Var<&S::explain_>).Space(2).Typed(),
    Group(38, {23, CT, 0, 0, 211, 64}).Clip().Hidden(),
      Group(33, {38, CT, 0, 4, 108, 20}),
        TextBox(27, {33, CT, 4, 4, 65, 13}, u"<0>", {13, kWhite}).Args(Var<&S::rewardName_>),
        Sprite(29, {33, LT, 8, 0, 20, 20}, IconSeb::ACHIEVEMENT_ICON).Frame(Var<&S::iconSebFrame_>),
      TextBox(32, {38, CM, 0, 13, 105, 13}, u"<0>").Args(Var<&S::storeName_>).Outline(kWhite),
      TextBox(88, {38, CT, 0, 24, 121, 12}, u"<0>", {9, {254, 254, 254}}).Args(Var<&S::flavourText_>).Outline(kBlack),
      TextBox(35, {38, CM, 0, 23, 105, 12}, u"<0>", {8, kWhite, RM}).Args(Var<&S::point_>).Outline(kDark),
      Box(84, {38, CM, 0, 0, 135, 65}, kWhite).Mode(Fade).Alpha(Var<&S::flashAlpha_>),
    Sprite(39, {23, LT, 190, 78}, ComSeb::MC).Sheet(Var<&S::mcSebId_>).Frame(Var<&S::mcFrame_>),
      Image(41, {39, LT, -6, -56, 24, 24}, Icon::ICON_CALLOUT_01).Hidden(),
    Group(44, {23, LT, 0, 0, 220, 104}).Clip(),
      Hook(42, {44, RM, 0, 24}, Call<&S::OnDrawSecretary>).X(Var<&S::secretaryPosX_>),
  Panel(50, {2, CM, 0, 0, 220, 110}, Win::NINE_SLICE_03B),
    TextBox(52, {50, CT, 0, 4, 140, 12}, u"本日の授賞式", {12, kWhite}),
    List(51, {50, CT, 0, 21}, kProgramme),
      Box(53, {51, CT, 0, 0, 185, 19}, kWhite),
        Line(54, {53, LB, 1, -1, 183, 0}, {127, 127, 127}),
        Sprite(55, {53, LM, 6, -1, 14, 14}, IconSeb::ACHIEVEMENT_SMALL).Frame(Var<&R::icon_>),
        Group(56, {53, LM, 24, 0, 160, 12}).Clip(),
          TextBox(57, {56, LT, 0, 0, 160, 12}, u"<0>").Args(Var<&R::awardName_>).Y(Var<&R::interimPosY_>),
            TextBox(58, {57, LT, 0, 13, 160, 12}, u"<0>", {12, {71, 190, 255}}).Args(Var<&R::interimText_>).Fill(kNavy),
        Sprite(85, {53, LT, -5, 9, 16, 10}, ComSeb::FINGER_R).Every(2).If(Var<&R::showFinger_>),
    Panel(59, {50, CB, 0, -8, 200, 18}, Win::NINE_SLICE_00),
      Sprite(60, {59, LT, 171, 15, 14, 14}, WinSeb::WINDOW_TALK_01).Frame(1),
      Group(62, {59, LT, 177, 6, 25, 18}).Clip(),
        Sprite(61, {62, CM, 6, 13, 40, 40}, ComSeb::MC_000),
      TextBox(63, {59, CM, 0, 0, 150, 12}, u"<0>").Args(Var<&S::cmText_>),
  Panel(89, {2, CB, 0, 0, 237, 30}, Win::NINE_SLICE_25),
    TextBox(90, {89, RM, -6, 0, 130, 20}, u"<0>pt", {12, kWhite, RM}).Args(Var<&S::playerPoint_>),
    TextBox(92, {89, LM, 9, 0, 92, 20}, u"<0>", {12, kWhite, LM}).Args(Var<&S::playerName_>),
  Box(48, kScreen, kDark).Mode(Fade).Hidden().Early(),
};
// Each key names an element by its number and then a frame of the timeline. Panel 50, the
// programme, is hidden for the first 16 frames and group 23, the stage, for the 20 from frame 16,
// so one replaces the other exactly where preInterim lies. Box 48 is the dark cover that fades at
// each change.
constexpr KeyFrame kKeys[] = {
  Hold(43, 0, 9), Hold(43, 10), Hold(43, 12), Hold(43, 14, 2),
  Hold(45, 9), Hold(45, 11), Hold(45, 13),
  Hold(49, 0, 10).Frame(0), Hold(49, 10, 2).Frame(1), Hold(49, 12, 2).Frame(2), Hold(49, 15).Frame(3),
  Hold(38, 11).Size(220, 64), Hold(38, 0, 14), Hold(38, 15), Hide(35, 15), Hold(41, 14),
  Hide(50, 0, 16), Hide(23, 16, 20),
  Hold(48, 0), Ease(48, 1, 7).Alpha(0), Hold(48, 16), Ease(48, 17, 7).Alpha(0),
  Hide(48, 24).Alpha(0), Ease(48, 25, 11).Alpha(255),
};
// The frames have to agree with the keys above. The stretches after opening, preInterim and
// closing are 8, 7 and 11 frames long and cover the fades of box 48, so moving an event means
// moving its fade as well.
constexpr MyFrameEvent kEvents[] = {
  {0, S::opening, false}, {8, S::preReward1}, {9, S::reward1}, {10, S::preReward2}, {11, S::reward2},
  {12, S::preReward3}, {13, S::reward3}, {14, S::preSpecial}, {15, S::special},
  {16, S::preInterim, false}, {23, S::interim}, {24, S::closing, false}, {35, S::end, false, true},
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormSalesRanking",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 36,
                                   .right = SoftLabel::NEXT,
                                   .rootKey = Key::_0});

}  // namespace game::layout::sales_ranking

namespace game {
namespace {

using Ceremony = SubFormSalesRanking;

// What sets one award apart: the host's lines before and after the name is read, the two timeline
// events for those halves, the icon, and the jingle for a win by the player.
struct CeremonyAward {
    std::span<const Text> before, after;
    Ceremony::TimeLineEventId leadIn, announcement;
    int icon, winJingle;
};
// Shares its index with winners_, rows_, playerWinType_ and the table of award names, so the order
// must be the same in all of them.
const CeremonyAward kCeremonyAwards[] = {
    {Define::SALES_RANKING_PRE_GOOD_TEXT, Define::SALES_RANKING_POST_GOOD_TEXT, Ceremony::preReward1,
     Ceremony::reward1, 0, SoundDefine::GrandprixSp},
    {Define::SALES_RANKING_PRE_EXCELLENCE_TEXT, Define::SALES_RANKING_POST_EXCELLENCE_TEXT,
     Ceremony::preReward2, Ceremony::reward2, 2, SoundDefine::GrandprixSp},
    {Define::SALES_RANKING_PRE_GRANDPRIX_TEXT, Define::SALES_RANKING_POST_GRANDPRIX_TEXT,
     Ceremony::preReward3, Ceremony::reward3, 3, SoundDefine::GrandprixWin},
};
// The 13 is how far the winner's text lies below the award name in a programme row. The flash
// takes 5 frames to rise and 15 to fade.
constexpr int kProgrammeLine = 13, FLASH_LIGHT_ON = 5, FLASH_LIGHT_OFF = 15;

Text OpponentName(int id) {
    const OpponentData* opponent = Data::opponentData.Find(id);
    return opponent ? MyFormBase::LT(opponent->name_) : Text(u"");
}

// The player is praised for the product with the highest overall sales, the first one on a tie,
// and an opponent for one drawn at random. Both ways dereference the result, so the product data
// must not be empty.
const ProductData& PraisedProduct(bool isPlayers) {
    if (isPlayers) return *std::ranges::max_element(Data::productData, {}, &ProductData::overall_sell_count_);
    const auto count = static_cast<int>(std::ranges::distance(Data::productData));
    return *std::next(Data::productData.begin(), Util::Random(count));
}

}  // namespace

SubFormSalesRanking::SubFormSalesRanking()
    : SubFormEx(layout::sales_ranking::kLayout), mcSebId_(Res::RESCOM_SEB::MC) {}

// --- Who wins --------------------------------------------------------------------------------------------

bool SubFormSalesRankingSub::Init() {
    SubFormSalesRanking::Init();
    SaleRankingManager& awards = SaleRankingManager::GetInstance();
    playerName_ = S::strName;
    playerPoint_ = Comma(PlayerData::GetInstance().annualHighScore_);
    // Compared with the award index from here on. A value that matches no index means that the
    // player wins none of the three.
    playerWinType_ = awards.GetWinnerResult2();
    ChooseWinners();
    // One special prize at most is given per ceremony, the first that is due. With none due
    // spReward_ stays null, which LeadToAward and OnFinish check.
    if (const std::vector<int> due = awards.GetSpecialRewardList(); !due.empty())
        spReward_ = &Data::specialRewardData[due.front()];
    // The ceremony opens on the programme. Its rows are filled by ChooseWinners and its finger and
    // comment by UpdateProgramme, so all are ready before the first Update.
    GotoTimeLineFrame(preInterim, true);
    UpdateProgramme();
    return true;
}

void SubFormSalesRankingSub::ChooseWinners() {
    const PlayerData& player = PlayerData::GetInstance();
    auto reasons = Define::SALES_RANKING_FLAVOUR_TEXT;
    // Shuffled once for the whole ceremony, and each award takes its own entry, so no entry is
    // used twice.
    MyExtensions::Shuffle(reasons);
    for (int k = 0; k < kAwards; ++k) {
        const bool won = k == playerWinType_;
        winners_[k] = {won ? LT(playerName_) : OpponentName(player.saleRanking_opponentId_[k]),
                       LT(reasons[k], PraisedProduct(won).name_),
                       won ? player.annualHighScore_ : player.saleRanking_oppenent_score_[k]};
        const Text name = LT(Define::SALES_RANKING_AWARD_NAME[k]);
        // The row carries its winner from the start, but that text sits a line lower in a clipped
        // group and stays out of sight until the row turns.
        rows_[k] = {.awardName_ = name,
                    .interimText_ = Concat(name, u" ", winners_[k].storeName),
                    .icon_ = kCeremonyAwards[k].icon};
    }
}

// --- Each frame ------------------------------------------------------------------------------------------

bool SubFormSalesRankingSub::Update() {
    if (frame_ == 10) {
        // Remembered before the ceremony's music replaces it, since OnFinish plays it again.
        prevBgmId_ = AppData::GetPlayingBgm();
        AppData::PlayBgm(SoundDefine::BgmGrandprix);
    }
    SubFormSalesRanking::Update();
    // Everything from preInterim on belongs to the programme, and everything before it to the
    // stage.
    if (currentTimeLineFrameId_ >= GetTimeLineFrame(preInterim))
        UpdateProgramme();
    else
        UpdateStage();
    return true;
}

void SubFormSalesRankingSub::UpdateProgramme() {
    for (int k = 0; k < kAwards; ++k)
        rows_[k].showFinger_ = k == currentAnnounce_;
    // After the last award currentAnnounce_ equals kAwards, so the comment table needs one entry
    // more than there are awards.
    cmText_ = LT(Define::SALES_RANKING_CM_COMMENT[currentAnnounce_]);
    // The row that is over turns to its winner once the curtain has risen.
    if (currentAnnounce_ == 0 || currentTimeLineFrameId_ < GetTimeLineFrame(interim)) return;
    // The finger already points at the next award while the row before it turns. Over 5 frames the
    // text moves from 0 to -13, which pushes the name out and brings the winner in.
    rows_[currentAnnounce_ - 1].interimPosY_ =
        Util::RateConvert(turnFrame_++, 0, FLASH_LIGHT_ON, 0, -kProgrammeLine, true);
}

void SubFormSalesRankingSub::UpdateStage() {
    const int event = GetCurrentFrameEvent();
    // The index is valid here: Congratulate leaves for the programme in the same step that
    // advances it, and LeaveProgramme returns to the stage only while it is below kAwards.
    if (event == special || event == kCeremonyAwards[currentAnnounce_].announcement) return Flash();
    // Once the last line before an award has been said, the drum rolls until the next click. In
    // preSpecial nextLine_ counts another set of lines, so it must not be held against this one.
    const bool drumRolls = event != preSpecial && HasSaid(kCeremonyAwards[currentAnnounce_].before);
    mcSebId_ = drumRolls || event == preSpecial ? Res::RESCOM_SEB::MC_004 : Res::RESCOM_SEB::MC;
    // Cleared on each frame without a flash, so that the next flash starts from its beginning.
    mcFrame_ = flashAlpha_ = flashFrame_ = 0;
    flavourText_ = u"";
    // A new random name on every frame makes the names spin during the roll. An id with no
    // opponent shows as empty for that frame.
    storeName_ = drumRolls ? OpponentName(Util::Random(Data::opponentData.Size())) : Text(u"");
    if (event == preSpecial)
        secretaryPosX_ = Util::RateConvert(secretaryFrame_++, 0, 15, kBehindTheWings, -12, true);
}

void SubFormSalesRankingSub::Flash() {
    mcSebId_ = Res::RESCOM_SEB::MC;
    // Switches between frames 1 and 2 every three frames: frame_ 0 to 2 gives 1, and 3 to 5 gives
    // 2.
    mcFrame_ = 1 + frame_ / 3 % 2;
    // The white box is brightest when flashFrame_ is 5 and gone when it reaches 20.
    flashAlpha_ =
        ++flashFrame_ < FLASH_LIGHT_ON
            ? Util::RateConvert(flashFrame_, 0, FLASH_LIGHT_ON, 0, 255, true)
            : Util::RateConvert(flashFrame_, FLASH_LIGHT_ON, FLASH_LIGHT_ON + FLASH_LIGHT_OFF, 255, 0, true);
}

/// She brings the special prize, and leaves when its winner is about to be named.
void SubFormSalesRankingSub::OnDrawSecretary(const OnDrawData& data) {
    if (GetCurrentFrameEvent() != preSpecial || HasSaid(Define::SALES_RANKING_PRE_SPECIAL_TEXT)) return;
    constexpr auto kSheet = Res::RESCOM_SEB::CHARA_RANKING;
    // SayNext has already counted the line on show, so 1 means the first. Her entrance plays
    // during that line, one sheet frame for every three of the screen, and afterwards she stands
    // on frame 0.
    const bool isFirstLine = nextLine_ == 1;
    const int frame = secretaryFrame_ / 3;  // of her entrance
    Res::GetPackage(SheetPackage(kSheet))
        ->DrawSeb(data.g_, data.x_, data.y_, kSheet,
                  isFirstLine && frame < Res::GetSeb(kSheet)->GetMaxFrame() ? frame : 0);
}

// --- A click ---------------------------------------------------------------------------------------------

bool SubFormSalesRankingSub::OnClick(Key::ID keyId) {
    // Step both performs the action and returns the sound to go with it, or -1 where the step has
    // started a jingle instead.
    if (IsTapOrSoftKey(*this, keyId)) AppData::PlaySe(Step());
    SubFormSalesRanking::OnClick(keyId);
    return false;
}

int SubFormSalesRankingSub::Step() {
    // clang-format off
    switch (GetCurrentFrameEvent()) {
        case interim: return LeaveProgramme();
        case preReward1: case preReward2: case preReward3: return LeadToAward();
        case reward1: case reward2: case reward3: return Congratulate();
        case preSpecial: return LeadToSpecial();
        case special: return CongratulateSpecial();
        // During a fade or a run between events the story does not move; the click just gets its
        // sound.
        default: return SoundDefine::GrandprixNext;
    }
    // clang-format on
}

// A line counts as said as soon as it is put up, not when its typing ends.
bool SubFormSalesRankingSub::HasSaid(std::span<const Text> lines) const {
    return nextLine_ >= std::ssize(lines);
}

// Puts up the next line, or returns false and leaves the text alone when none is left. The caller
// then sets nextLine_ back to 0 before another set begins. A winner and the prize are passed as
// one argument with a tab between them, and no winner means no argument.
bool SubFormSalesRankingSub::SayNext(std::span<const Text> lines, const Text& winner, int prize) {
    if (HasSaid(lines)) return false;
    explain_ = LT(lines[nextLine_++], winner ? Concat(winner, u"\t", Comma(prize)) : nullptr);
    return true;
}

void SubFormSalesRankingSub::ShowAward() {
    nextLine_ = 0;
    explain_ = point_ = u"";
    iconSebFrame_ = kCeremonyAwards[currentAnnounce_].icon;
    rewardName_ = rows_[currentAnnounce_].awardName_;
    // Only the first award comes in through the opening fade; the others go straight to their
    // lead-in. This is also the way back from the special prize, where the grand prize starts its
    // lines afresh.
    GotoTimeLineFrame(currentAnnounce_ == 0 ? opening : kCeremonyAwards[currentAnnounce_].leadIn,
                      currentAnnounce_ == 0);
}

int SubFormSalesRankingSub::LeaveProgramme() {
    // Puts the row in its final place in case the click came before its five frames were over.
    if (currentAnnounce_ > 0) rows_[currentAnnounce_ - 1].interimPosY_ = -kProgrammeLine;
    if (currentAnnounce_ < kAwards)
        ShowAward();
    else
        GotoTimeLineFrame(closing, true);
    return SoundDefine::Decide;
}

int SubFormSalesRankingSub::LeadToAward() {
    const std::span<const Text> lines = kCeremonyAwards[currentAnnounce_].before;
    // One line per click. The click that brings the last line also fades the music and starts the
    // drum roll, and the click after that ends the roll. With two lines, the third click makes the
    // announcement.
    if (SayNext(lines)) {
        if (!HasSaid(lines)) return SoundDefine::GrandprixNext;
        apdat_->ChangeBgmState(AppData::VOLUMN_STATE::FADE_OUT);
        return SoundDefine::GrandprixDrumroll;
    }
    nextLine_ = 0;
    apdat_->StopSe(SoundDefine::GrandprixDrumroll);
    const bool isLast = currentAnnounce_ == SaleRankingManager::WINNER_GRANDPRIX;
    // The special prize goes ahead of the grand prize. isSpecialOver_ keeps it from starting again
    // when the lead-in has been repeated.
    return isLast && spReward_ && !isSpecialOver_ ? BeginSpecial() : Announce();
}

int SubFormSalesRankingSub::Announce() {
    const CeremonyAward& award = kCeremonyAwards[currentAnnounce_];
    const Winner& winner = winners_[currentAnnounce_];
    storeName_ = winner.storeName;
    flavourText_ = winner.flavour;
    point_ = Points(winner.point);
    // Says the first line of thanks together with the name. It relies on nextLine_ being 0 and on
    // the award having at least one line after it, or it would move on to the next award at once.
    Congratulate();
    GotoTimeLineFrame(award.announcement);
    // The music comes back after the first two awards but is left faded after the grand prize.
    if (currentAnnounce_ != SaleRankingManager::WINNER_GRANDPRIX)
        apdat_->ChangeBgmState(AppData::VOLUMN_STATE::FADE_IN);
    apdat_->PlayJingle(currentAnnounce_ == playerWinType_ ? award.winJingle : SoundDefine::GrandprixCheer);
    return currentAnnounce_ == SaleRankingManager::WINNER_GOOD ? SoundDefine::GrandprixNext : -1;
}

int SubFormSalesRankingSub::Congratulate() {
    if (!SayNext(kCeremonyAwards[currentAnnounce_].after, winners_[currentAnnounce_].storeName,
                 SaleRankingManager::GetInstance().GetRewardMoney(currentAnnounce_))) {
        // With no lines left the award is over. Resetting turnFrame_ and advancing the index lets
        // UpdateProgramme turn the row of the award just given.
        turnFrame_ = nextLine_ = 0;
        explain_ = u"";
        ++currentAnnounce_;
        apdat_->StopJingle();
        GotoTimeLineFrame(preInterim, true);
    }
    return SoundDefine::GrandprixNext;
}

int SubFormSalesRankingSub::BeginSpecial() {
    // Set before the scene starts, because ShowAward later leads back through LeadToAward, which
    // would otherwise begin the special prize again.
    isSpecialOver_ = true;
    spReward_->SetFinish(true);
    iconSebFrame_ = spReward_->sebFrame_;
    rewardName_ = LT(spReward_->name_);
    // LeadToAward has set nextLine_ to 0, so this is the first line, the one during which the
    // secretary walks on.
    SayNext(Define::SALES_RANKING_PRE_SPECIAL_TEXT);
    apdat_->PlayJingle(SoundDefine::GrandprixWarn);
    GotoTimeLineFrame(preSpecial);
    return -1;
}

int SubFormSalesRankingSub::LeadToSpecial() {
    if (SayNext(Define::SALES_RANKING_PRE_SPECIAL_TEXT)) return SoundDefine::GrandprixNext;
    nextLine_ = 0;
    storeName_ = playerName_;
    // An id beyond the table leaves the flavour empty, as UpdateStage has kept it during
    // preSpecial.
    if (const auto& reasons = Define::SALES_RANKING_SPECIAL_TEXT; spReward_->id_ < std::ssize(reasons))
        flavourText_ = LT(reasons[spReward_->id_]);
    CongratulateSpecial();
    GotoTimeLineFrame(special);
    apdat_->PlayJingle(SoundDefine::GrandprixSp);
    return -1;
}

int SubFormSalesRankingSub::CongratulateSpecial() {
    // After the last line the ceremony returns to the award that was held back, as
    // currentAnnounce_ has not moved meanwhile.
    if (!SayNext(Define::SALES_RANKING_POST_SPECIAL_TEXT, playerName_, spReward_->reward_)) ShowAward();
    return SoundDefine::GrandprixNext;
}

void SubFormSalesRankingSub::OnFinish() {
    // All prizes are handed over together at the end, with -1 for no special prize. The key buffer
    // is then emptied so that presses left from the ceremony are not carried further.
    SaleRankingManager::GetInstance().HandOver(playerWinType_, spReward_ ? spReward_->id_ : -1, playerName_);
    AppData::PlayBgm(prevBgmId_);
    canvas_().ClearKeyBuffer();
}

}  // namespace game

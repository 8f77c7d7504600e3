/*
 * Lets the player spend points on bonuses to carry over into a second game, then lists what they
 * come to. The screen has two pages on one timeline: offers on page1, results on page2. Init
 * builds offers_ from the bonus table, and OnSelectedScrollList moves points between dataPoint_
 * and the offers. ShowResults registers the choice with SecondGameManager and reads the totals
 * back from it. The same button leads from the first page to the second and from there into the
 * new game.
 */
#include "game/screens/boot/SubFormSecondGameSelect.h"

#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/screens/menu/SubFormNewGame.h"
#include "game/state/Helpers.h"
#include "game/turn/SecondGameManager.h"

namespace game::layout::second_game {

using S = SubFormSecondGameSelect;
using O = S::Offer;
using R = S::Result;
constexpr Pen kLeft{10, kBlack, LM}, kRight{10, kBlack, RM};
constexpr Color kFrame{216, 216, 216}, kResultFrame{228, 228, 228};

// clang-format off
constexpr ListStyle kOffers{.rows = 6, .cellW = 214, .cellH = 25, .items = Rows<&S::offers_>, .oneTouch = true,
                            .frame = kFrame, .cell = kWhite, .selected = {255, 234, 196}, .cellLine = kFrame};
// This second list has an id of its own, 1, to keep it apart from the offers.
constexpr ListStyle kResults{.id = 1, .rows = 5, .cellW = 209, .cellH = 34, .items = Rows<&S::results_>,
                             .frame = kResultFrame, .cell = kWhite, .cellLine = kResultFrame, .barGap = 7};
constexpr Element kElements[] = {
  Pattern(17, kScreen, Win::TILE_BG00).Early(),
  Window(3, {2, LT, 0, 0, 240, 236}, Kit::WINDOW_BASE),
    Panel(5, {3, LT, 60, 209, 120, 24}, Win::NINE_SLICE_08).Button(Key::USER1, {40, 0, 40, 20}),
      TextBox(6, {5, LT, 5, 4, 110, 16}, u"次へ", {12, kWhite}).Outline(kBlack),
    Panel(7, {3, LT, 137, 1, 100, 26}, Win::NINE_SLICE_25),
      Box(34, {7, LT, 2, 2, 96, 22}, {122, 122, 122}).Mode(Light).Pulse(60, 0, 0, 150),
      TextBox(8, {7, LT, 21, 5, 71, 16}, u"残り <0>", {12, kWhite}).Args(Var<&S::dataPointText_>),
      Image(25, {7, LT, 4, 5, 16, 16}, Icon::TARVEXPOINT_00),
    Group(19, {3, LT, 5, 54, 230, 155}),
      List(4, {19, LT, 3, -22}, kOffers),
        Box(32, {4, LT, 0, 0, 214, 25}, {176, 255, 92}).If(Var<&O::showSelect_>),
        Image(11, {4, LT, 3, 3, 18, 18}, Win::NINE_SLICE_07).Mode(Fade).Alpha(100),
        Image(9, {4, LT, 4, 2, 16, 16}, Icon::CHECK_01).If(Var<&O::showSelect_>),
        TextBox(12, {4, LT, 181, 7, 31, 13}, u"<0>", kRight).Args(Var<&O::requirePointText_>).Tint(Var<&O::costColor_>),
        TextBox(14, {4, LT, 24, 6, 141, 14}, u"<0>", kLeft).Args(Var<&O::bonusText_>),
        Image(33, {4, LT, 165, 5, 16, 16}, Icon::TARVEXPOINT_00),
      Panel(18, {19, LT, 3, 131, 224, 21}, Win::NINE_SLICE_00),
        TextBox(15, {18, LT, 9, 2, 206, 16}, u"<0>", {10, kHeadline}).Args(Var<&S::explain_>),
    Panel(26, {3, LT, 6, 29, 218, 177}, Win::NINE_SLICE_00),
      List(S::kResultList, {26, LT, 3, 2}, kResults),
        TextBox(22, {21, LT, 18, 5, 111, 12}, u"<0>", kLeft).Args(Var<&R::resultText_>),
        TextBox(23, {21, LT, 132, 5, 74, 12}, u"<0>", kRight).Args(Var<&R::resultValueText_>),
        TextBox(24, {21, LT, 12, 19, 189, 14}, u"<0>", {9, {71, 128, 58}, LM}).Args(Var<&R::resultExplainText_>),
        Image(31, {21, LT, 2, 1, 16, 16}, Icon::CHECK_01),
    Sprite(28, {3, LT, 190, 204}, ComSeb::CHARA_SECRETARY2).Frame(22),
    TextBox(30, {3, LT, 14, 5, 114, 19}, u"データを引き継ぐ", {12, kWhite, LM}).Outline(kBlack),
};
// The timeline has two frames, one for each page. Frame 0 hides the results panel; frame 1 hides
// the offers and changes the button's text to that for starting the game.
constexpr KeyFrame kKeys[] = {Hold(6, 1).Say(u"ゲームスタート"), Hide(19, 1), Hide(26, 0)};
constexpr MyFrameEvent kEvents[] = {{0, S::page1}, {1, S::page2}};
constexpr Layout kLayout = For<S>({.name = u"SubFormSecondGameSelect", .elements = kElements, .keys = kKeys, .events = kEvents, .frames = 2});
// clang-format on

}  // namespace game::layout::second_game

namespace game {
namespace {

using Bonus = SecondGameBonusData;

// The first group shows a percentage, so 50 becomes "50%" in the phrase, while regular customers
// are a head count. The rest have no amount to show and get an empty text.
Text CarriedAmount(int id, int amount) {
    switch (id) {
        case Bonus::PRODUCT_LV:
        case Bonus::CLERK_EXP:
        case Bonus::MONEY:
        case Bonus::IDEA:
        case Bonus::POINT:
        case Bonus::FACILITY_LV:
            return MyFormBase::LT(u"<0> 引き継ぐ", Concat(amount, u"%"));
        case Bonus::CUSTOMER_REGULAR_NUM:
            return MyFormBase::LT(u"<0>人 引き継ぐ", amount);
        default:
            return u"";
    }
}

/// What the bonus comes to.
Text CarriedSum(int id, int percent) {
    const SecondGameManager& last = SecondGameManager::GetInstance();
    // Must stay without captures: only then does it convert to the plain function pointer that
    // share takes.
    const auto pieces = [](std::int64_t count) { return MyFormBase::LT(u"<0>個", MyFormBase::Comma(count)); };
    // Writes whole x percent = result, each amount in the given format. PercentOf works out the
    // result, so its rounding is the manager's and not done again here.
    const auto share = [&](std::int64_t whole, Text (*format)(std::int64_t)) {
        return Concat(format(whole), u" x ", percent, u"% = ",
                      format(SecondGameManager::PercentOf(whole, percent)));
    };
    switch (id) {
        case Bonus::MONEY:
            return share(last.GetPreviousMoney(), &MyFormBase::YEN);
        case Bonus::IDEA:
            return share(last.GetPreviousIdea(), pieces);
        case Bonus::POINT:
            return share(last.GetPreviousPoint(), pieces);
        // This case and the next don't use the percentage; they show counts that the manager
        // already has.
        case Bonus::CUSTOMER_REGULAR_NUM:
            return MyFormBase::LT(u"満足したお客さん : <0>人", last.GetCarryOverRegularCustomerNum());
        case Bonus::PRODUCT_REWARD_PROCESSION:
            return MyFormBase::LT(u"所持合計 : <0>個",
                                  MyFormBase::Comma(last.GetPreviousItemForCustomerProcessionSum()));
        // Levels and clerk experience end here too: CarriedAmount gives their percentage, but
        // there is no single sum to show.
        default:
            return u"";
    }
}

}  // namespace

SubFormSecondGameSelect::SubFormSecondGameSelect() : SubFormEx(layout::second_game::kLayout) {}

bool SubFormSecondGameSelectSub::Init() {
    SecondGameManager& last = SecondGameManager::GetInstance();
    dataPoint_ = last.GetAvailableDataPoint();
    // Has to run before the loop, which asks for figures of the previous game.
    last.CreatePreviousData();
    offers_.clear();
    // Taken by reference, because each offer keeps a pointer to its table entry. The table must
    // not be moved while offers_ is in use.
    for (Bonus& bonus : Data::secondGameBonusData) {
        // Left out are disabled bonuses and the procession reward when the last game has none of
        // those items to carry over.
        if (!bonus.Check(Bonus::FLAG_ENABLE) || (bonus.id_ == Bonus::PRODUCT_REWARD_PROCESSION &&
                                                 last.GetPreviousItemForCustomerProcessionSum() == 0))
            continue;
        const Offer offer{&bonus, false, LT(bonus.name_, bonus.bonus_), Points(bonus.requirePoint_), {}};
        // One row for each time the bonus can be taken: an availableNum_ of 3 gives three rows
        // that are chosen separately, and 0 gives none.
        offers_.insert(offers_.end(), bonus.availableNum_, offer);
    }
    explain_ = u"ボーナスを選んでください。";
    // Needs the finished offers_, as it colours their costs too.
    ShowPoints();
    return SubFormSecondGameSelect::Init();
}

void SubFormSecondGameSelectSub::ShowPoints() {
    dataPointText_ = Points(dataPoint_);
    // A chosen offer stays black whatever is left, since touching it again gives its points back.
    // With 30 points left, an unchosen one for 40 turns red and one for 30 stays black.
    for (Offer& offer : offers_)
        offer.costColor_ =
            offer.showSelect_ || offer.bonus->requirePoint_ <= dataPoint_ ? layout::kBlack : layout::kRed;
}

bool SubFormSecondGameSelectSub::OnSelectedScrollList(int id) {
    Trace(u"On select ", id);
    if (id < 0 || !IsOnTimeLineFrame(page1)) return false;
    Offer& offer = port::At(offers_, id);
    const int cost = offer.bonus->requirePoint_;
    // A refused offer changes neither the points nor the choice, but its explanation below is
    // still shown.
    if (!offer.showSelect_ && cost > dataPoint_) {
        AppData::PlaySe(SoundDefine::Warn);
    } else {
        AppData::PlaySe(offer.showSelect_ ? SoundDefine::RemoveItem : SoundDefine::PutItem);
        // Uses the old state, so the flag may be flipped only afterwards. From 100 points,
        // choosing an offer for 40 leaves 60, and touching it again brings back 100.
        dataPoint_ += offer.showSelect_ ? cost : -cost;
        offer.showSelect_ = !offer.showSelect_;
    }
    explain_ = LT(offer.bonus->explain_, offer.bonus->bonus_);
    // The points are shared by all offers, so one change can alter the colour of any other row.
    ShowPoints();
    canvas_().ClearKeyBuffer();
    return false;
}

void SubFormSecondGameSelectSub::ShowResults() {
    std::vector<bool> chosen;
    std::vector<Bonus*> bonuses;
    for (const Offer& offer : offers_) {
        // Both vectors grow together, so the same index means the same offer. Repeated bonuses are
        // passed as separate entries.
        chosen.push_back(offer.showSelect_);
        bonuses.push_back(offer.bonus);
    }
    SecondGameManager& choice = SecondGameManager::GetInstance();
    // Must come before the loop, which reads the chosen ids and their amounts from the manager.
    choice.RegistSelectBonus(chosen, bonuses);
    // The player can go back and press the button again, so the lines of the earlier visit have to
    // go.
    results_.clear();
    // The id is the index into the manager's arrays and into the bonus table alike, so the table's
    // rows must stand in the order of their ids. A bonus chosen several times gives one line.
    for (int id = 0; id < Bonus::MAX_ID; ++id) {
        if (!choice.carryOverSelected_[id]) continue;
        const Bonus& bonus = Data::secondGameBonusData[id];
        const int amount = choice.carryOverBonus_[id];
        results_.push_back(
            {LT(bonus.result_, bonus.bonus_), CarriedAmount(id, amount), CarriedSum(id, amount)});
    }
    // The list is set up again once results_ is filled, and before the page that shows it.
    InitScrollList(kResultList);
    GotoTimeLineFrame(page2);
}

bool SubFormSecondGameSelectSub::OnTouch(Key::ID keyId) {
    // After the screen has finished, a further press must not apply the bonuses or open the new
    // game again.
    if (keyId != Key::USER1 || IsFinished()) return false;
    if (IsOnTimeLineFrame(page1)) {
        AppData::PlaySe(SoundDefine::ClickButton);
        ShowResults();
        return false;
    }
    AppData::PlaySe(SoundDefine::Start);
    // Applied only at this second press; until then the player can still go back and choose
    // differently.
    SecondGameManager::GetInstance().ApplySecondGameParam();
    Pop(true);
    Push(Make<SubFormNewGameSub>());
    return false;
}

bool SubFormSecondGameSelectSub::Update() {
    // On the results page the back key returns to the offers instead of reaching the base class.
    // The choices remain, as offers_ isn't touched.
    if (!IsOnTimeLineFrame(page2) || !SoftLabelControll::IsPushSoftLabel(SoftLabel::MODORU))
        return SubFormSecondGameSelect::Update();
    AppData::PlaySe(SoundDefine::CloseSubForm);
    GotoTimeLineFrame(page1);
    return true;
}

}  // namespace game

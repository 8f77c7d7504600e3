/*
 * Lays out and runs a card that shows one clerk a page and sells levels for that clerk.
 * UpdateClerk copies the record into the fields that the layout reads, so it has to run after a
 * change to the clerk or the page. A purchase is paid at once but given in batches: BuyLevels sets
 * batchesLeft_, Update plays the animation of a batch, and FixLevelUp gives its levels and starts
 * the next. While batches are left, the buttons and soft keys stay hidden, and turning the page or
 * closing the form first gives the rest.
 */
#include "game/screens/clerk/SubFormClerkCard.h"

#include "base/app/dialogs/MainPanel.h"
#include "game/data/Data.h"
#include "game/data/Nicknames.h"
#include "game/screens/base/Screen.h"
#include "game/screens/clerk/ClerkRow.h"
#include "game/screens/clerk/SubFormPreLvUp.h"
#include "game/shell/MainScreen.h"
#include "game/shell/TypedName.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/ClerkTraining.h"
#include "game/store/people/HumanManager.h"

namespace game::layout::clerk_card {

using S = SubFormClerkCard;
// The layout binds these keys to its buttons and OnClick tests for them, so both have to use the
// same names.
constexpr Key::ID kPolicy = Key::_1, kMoreLevels = Key::_2, kFewerLevels = Key::_3, kBuyLevels = Key::USER1;
constexpr Pen kName{11, kDark, LM}, kValue{11, kBlack, RM};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 1, 240, 217}, Kit::WINDOW_BASE, u"<0>").Args(Var<&S::title_>).Paged(),
    Arrows(3, 80, 12),
    Gauge(21, {3, LT, 121, 33, 106, 12}, Bar::GAUGE_13B, Var<&S::expGauge_>),
      Label(256, {21, RM, -45, 0}, u"<0>", {7, kWhite, RM}).Args(Var<&S::debugText_>).If(Var<&S::showDebug_>),
      TextBox(331, {21, CM, 1, 0, 30, 12}, u"MAX", {12, {245, 234, 52}}).Outline(kBlack).If(Var<&S::showMaxLevel_>),
    Sprite(338, {3, LT, 51, 34, 22, 20}, ComSeb::LV),
    Number(217, {3, LT, 84, 38}, NumSeb::NUM_10X12, CM, Var<&S::clerkLv_>),
    Box(341, {3, LT, 95, 33, 26, 12}, kTeal),
    TextBox(329, {3, LT, 95, 29, 24, 19}, u"EXP", {10, kWhite, RM}).Outline(kBlack),
    Panel(306, {3, LT, 10, 48, 220, 113}, Win::NINE_SLICE_00),
      Box(307, {306, CT, 0, 90, 214, 1}, {222, 222, 222}),
      Group(298, {306, CT, 0, 95, 170, 14}),
        TextBox(82, {298, RT, 0, 0, 110, 12}, u"<0>", {12, kDark, RM}).Args(Var<&S::salary_>),
        Sprite(274, {298, LT, -3, 0, 23, 12}, IconSeb::ST_ICON4).Frame(4),
        TextBox(276, {298, LT, 19, 0, 40, 12}, u"給与", {12, kDark, LM}),
    Group(311, {3, LT, 14, 55, 100, 82}).Clip(),
      Image(310, {311, LT, -22, -26, 240, 132}, Bg::INDOORS).Mode(Fade).Alpha(200),
      Box(312, {311, CM, 0, 0, 100, 82}, kNone).Lines({180, 198, 215}, {222, 222, 222}),
        Image(328, {312, LT, 21, 61, 20, 20}, Icon::STAFF_TOROFY_00).If(Var<&S::showTrophy_>),
          TextBox(330, {328, LT, 18, 7, 37, 11}, u"優勝済み", {8, kBlack, LM}).Fill({248, 234, 200}),
    Hook(20, {3, LT, 42, 55, 44, 70}, Call<&S::OnDrawClerk>).Clip(),
    Group(293, {3, LT, 120, 53, 101, 61}),
      TextBox(47, {293, LT, 17, 2, 35, 10}, u"体力", kName),
      TextBox(49, {293, RT, 0, 2, 50, 10}, u"<0>", kValue).Args(Var<&S::parameters_, 0>),
      TextBox(44, {293, LM, 17, 2, 35, 10}, u"接客", kName),
      TextBox(76, {293, RM, 0, 2, 50, 10}, u"<0>", kValue).Args(Var<&S::parameters_, 1>).Tint(Var<&S::auraColor_>),
      TextBox(7, {293, LB, 17, 1, 35, 10}, u"早さ", kName),
      TextBox(78, {293, RB, 0, 1, 50, 10}, u"<0>", kValue).Args(Var<&S::parameters_, 2>).Tint(Var<&S::auraColor_>),
      Sprite(247, {293, LT, -4, 0, 23, 12}, IconSeb::ST_ICON4),
      Sprite(248, {293, LM, -4, 0, 23, 12}, IconSeb::ST_ICON4).Frame(1),
      Sprite(249, {293, LB, -4, 0, 23, 12}, IconSeb::ST_ICON4).Frame(2),
    TextBox(12, {3, LT, 119, 124, 103, 12}, u"シフト <0>", {12, kDark, CB}).Args(Var<&S::shift_>),
    Group(313, {3, LT, 16, 56, 32, 32}).If(Var<&S::showWeather_>),
      Sprite(327, {313, CM, 0, 0, 32, 30}, IconSeb::WEATHER_LIKED).Frame(Var<&S::weatherFrame_>),
      TextBox(272, {313, CB, 0, -3, 31, 10}, u"得意", {9, kWhite, CB}).Outline(kDark),
    Panel(26, {3, RT, -9, 184, 106, 28}, Win::NINE_SLICE_08).Button(kPolicy, {.bottom = 40}).If(Var<&S::showButton_>),
      TextBox(286, {26, CM, 0, 0, 73, 10}, u"育成方針を決める", {10}),
    Panel(332, {3, CB, -57, -35, 65, 18}, Win::NINE_SLICE_03).If(Var<&S::showButton_>),
      Sprite(323, {332, LT, 31, 2, 14, 14}, IconSeb::ICON_PITOGRAPH).Frame(2),
      TextBox(322, {332, LM, 47, 2, 16, 12}, u"<0>", {9, kWhite, LM}).Outline(kInk).Args(Var<&S::levelUpCostText_>),
      Number(337, {332, LM, 4, 0}, NumSeb::NUM_8X10, LM, Var<&S::lvMultiple_>).Prefix(u"p"),
      Sprite(336, {332, CB, -33, 10, 10, 20}, ComSeb::ARW_SMALL_L).Every(1).Button(kFewerLevels, {10, 10, 30, 0}, Key::KEYENTER),
      Sprite(335, {332, CB, 53, 10, 10, 20}, ComSeb::ARW_SMALL_R).Every(1).Button(kMoreLevels, {30, 10, 10, 0}, Key::KEYENTER),
    Panel(316, {3, CT, -59, 184, 106, 28}, Win::NINE_SLICE_08).Button(kBuyLevels, {.bottom = 40}).HideFocus().If(Var<&S::showButton_>),
      TextBox(318, {316, CM, -1, 0, 73, 10}, u"レベルをあげる", {10}),
      Group(325, {316, RB, -50, 9}),
        Balloon(324, {325}, u"本日２倍効果", {8, kBlue, CT}).Y(Var<&S::GetLevelX2Y>).If(Var<&S::showLevelX2_>),
    TextBox(326, {3, CB, 0, -21, 202, 18}, u"<0>").Args(Var<&S::explain_>).If(Var<&S::showLevelUp_>),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormClerkCard",
                                   .elements = kElements,
                                   .left = SoftLabel::RENAME,
                                   .pageLeft = Key::_8,
                                   .pageRight = Key::_9,
                                   .firstFocus = 316,
                                   .hidesWhenCovered = true});

}  // namespace game::layout::clerk_card

namespace game {

SubFormClerkCard::SubFormClerkCard() : SubFormEx(layout::clerk_card::kLayout) {}

SubFormClerkCardSub::SubFormClerkCardSub(std::vector<int> clerkIds, int index)
    : clerkIds_(std::move(clerkIds)) {
    // clerkIds_ and human_l_ run in parallel: the same index means the same clerk in both. An
    // entry of human_l_ may be null here, which is why currentHuman_ is tested before use.
    for (const int id : clerkIds_)
        human_l_.push_back(HumanManager::GetInstance().GetClerk(id));
    pageNum_ = index;
}

SubFormClerkCardSub::SubFormClerkCardSub(std::vector<Ref<Clerk>> human_l, int index)
    : human_l_(std::move(human_l)) {
    // The loop reads the member, since the parameter of nearly the same name has been moved from.
    // Each entry is dereferenced, so this constructor takes no null clerks.
    for (const Ref<Clerk>& human : human_l_)
        clerkIds_.push_back(human->cl_data_id);
    pageNum_ = index;
}

// A reference into the shared table, not a copy: what is changed through it changes the clerk's
// own record. currentClerkId_ is -1 until Init has picked a page.
ClerkData& SubFormClerkCardSub::Record() const {
    return Data::clerkData[currentClerkId_];
}

bool SubFormClerkCardSub::Init() {
    maxPage_ = static_cast<int>(clerkIds_.size());
    isDispPageNumber_ = maxPage_ > 1;
    // An empty list or an index outside it leaves no clerk to show, so the form asks to end
    // instead of reading past the vectors. The base Init runs in both cases.
    if (Lib::CheckLength(clerkIds_, pageNum_)) {
        currentClerkId_ = clerkIds_[pageNum_];
        currentHuman_ = human_l_[pageNum_];
        UpdateClerk();
    } else {
        RequestEnd();
    }
    return SubFormClerkCard::Init();
}

bool SubFormClerkCardSub::Update() {
    if (IsLevelingUp()) {
        // FixLevelUp either ends the last batch or starts another with a full anim_frame_. That is
        // why the next line asks again: animating after the last batch would overwrite the values
        // that UpdateClerk has just restored.
        if (--anim_frame_ < 1) FixLevelUp();
        if (IsLevelingUp()) AnimateLevelUp();
    } else if (IsPushSoftLabel(SoftLabel::RENAME)) {
        AskName();
    }
    // With both soft keys gone, the player can neither rename nor go back by them during the
    // animation.
    defaultSoftId1_ = IsLevelingUp() ? SoftLabel::NONE : SoftLabel::RENAME;
    defaultSoftId2_ = IsLevelingUp() ? SoftLabel::NONE : SoftLabel::MODORU;
    return SubFormClerkCard::Update();
}

void SubFormClerkCardSub::UpdatePage() {
    // Has to come before the clerk is switched: FixLevelUp raises currentHuman_, so batches still
    // left would otherwise go to the clerk of the new page.
    CompleteLevelUps();
    AppData::PlaySe(SoundDefine::ChangePage);
    result_ = pageNum_;
    currentClerkId_ = port::At(clerkIds_, pageNum_);
    currentHuman_ = human_l_[pageNum_];
    UpdateClerk();
    SubFormClerkCard::UpdatePage();
}

// Rebuilds the shown fields from the record. It overwrites whatever AnimateLevelUp has put into
// the parameters, salary, gauge and level.
void SubFormClerkCardSub::UpdateClerk() {
    constexpr Color kInspired{42, 124, 76};
    const ClerkData& clerk = Record();
    const ClerkRow row(clerk);
    title_ = row.name_;
    clerkLv_ = row.shownLv_;
    expGauge_ = row.expGauge_;
    parameters_ = {Comma(row.stamina_), Comma(row.will_), Comma(row.develop_)};
    auraColor_ = currentHuman_ && currentHuman_->HasAura() ? kInspired : layout::kBlack;
    salary_ = row.salary_;
    // Both a clerk who isn't in this store and one with shift_ -1 show dashes.
    shift_ = currentHuman_ && currentHuman_->shift_ != -1 ? CElapsedTime::GetShiftText2(currentHuman_->shift_)
                                                          : Text(u"--");
    showWeather_ = row.HasGoodWeather();
    weatherFrame_ = row.goodWeather_;
    showTrophy_ = row.showTrophy_;
    showMaxLevel_ = clerk.lv_ >= ClerkData::MAX_LV;
    // The one condition for training: the clerk is here, is below MAX_LV and has no batch running.
    // OnClick relies on it too.
    showButton_ = currentHuman_ && !showMaxLevel_ && !IsLevelingUp();
    showLevelX2_ = ClerkTraining::IsDoubled(clerk);
    showDebug_ = MainScreen::IsDrawDebug();
    debugText_ = Concat(clerk.cl_exp_, u"/", clerk.GetRequireExp());
    // Skipped between batches, because lvMultiple_ is still the size of the batches already paid
    // for. Clamping it again to the raised clerk could change what the remaining ones give.
    if (!IsLevelingUp()) SetMultiple(lvCommonMultiple_);
}

bool SubFormClerkCardSub::OnClick(Key::ID keyId) {
    namespace keys = layout::clerk_card;
    // showButton_ implies that currentHuman_ isn't null, which the dereference for kPolicy needs.
    if (showButton_ && IsTop()) {
        if (keyId == keys::kMoreLevels) StepMultiple(1);
        if (keyId == keys::kFewerLevels) StepMultiple(-1);
        if (keyId == keys::kBuyLevels) BuyLevels();
        if (keyId == keys::kPolicy) {
            AppData::PlaySe(SoundDefine::ClickButton);
            // The callback rebuilds the card, since the pushed form works on the same clerk.
            Push(Make<SubFormPreLvUpSub>(*currentHuman_), [this](TfFormBase&) { UpdateClerk(); });
        }
    }
    SubFormClerkCard::OnClick(keyId);
    return false;
}

// --- Buying levels -----------------------------------------------------------------------------------------

void SubFormClerkCardSub::SetMultiple(int levels) {
    // std::clamp needs an upper bound of at least 1, so GetLimit must not return less, not even at
    // MAX_LV, as UpdateClerk comes here for such a clerk as well.
    lvMultiple_ = std::clamp(levels, 1, ClerkTraining::GetLimit(Record()));
    const int cost = ClerkTraining::GetCost(Record(), lvMultiple_);
    // The colour tag makes the cost red when CheckKpoint refuses it and white otherwise.
    levelUpCostText_ =
        Concat(AppData::CheckKpoint(cost) ? Text(u"<co=ffffff>") : Text(u"<co=ff2020>"), cost, u"</co>");
}

void SubFormClerkCardSub::StepMultiple(int step) {
    const int before = lvMultiple_;
    SetMultiple(before + step);
    // At either end the clamp gives back the old number, so there is no sound and no new choice to
    // keep.
    if (lvMultiple_ == before) return;
    AppData::PlaySe(SoundDefine::Plus);
    // Only a step by the player is remembered, not a clamp. After a choice of 5, a clerk with a
    // limit of 2 shows 2, and the next with a limit of 8 shows 5 again.
    lvCommonMultiple_ = lvMultiple_;
}

void SubFormClerkCardSub::BuyLevels() {
    // When the points are refused, nothing has been changed yet and the card stays as it was.
    if (!AppData::DemandKpoint(ClerkTraining::GetCost(Record(), lvMultiple_))) return;
    batchesLeft_ = ClerkTraining::Buy(Record(), lvMultiple_);
    StartLevelUp();
}

int SubFormClerkCardSub::GetLvPotential(int currentLevel) {
    return ClerkData::MAX_LV - currentLevel;
}

void SubFormClerkCardSub::StartLevelUp() {
    AppData::PlaySe(SoundDefine::ClerkLevelUp);
    // The animation writes expGauge_ on every frame, so its starting point is kept apart.
    orgGauge_ = expGauge_;
    anim_frame_ = kLevelUpFrames;
    frame_ = 0;
    showButton_ = false;
    // Near the top fewer levels are left than the batch holds: 2 below MAX_LV with a batch of 5,
    // the message says 2.
    const int levels = std::min(GetLvPotential(Record().lv_), lvMultiple_);
    explain_ = levels > 1 ? LT(u"レベルが、<0>上がりました！", levels) : LT(u"レベルアップしました！");
}

/// Each gain counts down while its value counts up.
void SubFormClerkCardSub::AnimateLevelUp() {
    constexpr int kCounted = 15, kGaugeFull = 32, kTold = 50;
    const ClerkData& clerk = Record();
    const auto count = [&](int gain, int from, int to) {
        // Maps anim_frame_, which falls from 64, onto a at 64 and b at 15. A gain of 10 on a value
        // of 100 thus opens as 10 > 100 and ends as 0 > 110.
        const auto now = [&](int a, int b) {
            return Util::RateConvert(anim_frame_, kLevelUpFrames, kCounted, a, b, true);
        };
        return Concat(Comma(now(gain, 0)), u" > ", Comma(now(from, to)));
    };
    const std::array values{clerk.GetMaxStamina(), clerk.GetWill(), clerk.GetDevelop()};
    for (int param = 0; param < ClerkData::PARAM_NUM; ++param) {
        const int gain = clerk.preLvUpAddParam_[param] * lvMultiple_;
        // The cap applies to the plain value, while the value shown comes from the getters above.
        // With a plain 95 of at most 100 and a gain of 10, the total counts up by 5 only.
        const int room = ClerkData::PARAM_MAX[param] - clerk.GetPlainParam(param);
        parameters_[param] = count(gain, values[param], values[param] + std::min(gain, room));
    }
    const int salary = clerk.GetSalary(), raised = clerk.GetSalary(clerk.lv_ + lvMultiple_);
    salary_ = count(raised - salary, salary, raised);
    // Goes from 0 at frame 64 to 1 at frame 32 and stays there. At frame 48 it is 16 / 32 = 0.5,
    // so a gauge that began at 0.4 stands at 0.4 + 0.6 * 0.5 = 0.7.
    const float done =
        std::min(static_cast<float>(kLevelUpFrames - anim_frame_) / (kLevelUpFrames - kGaugeFull), 1.0f);
    expGauge_ = orgGauge_ + (1 - orgGauge_) * done;
    clerkLv_ = clerk.lv_ + (anim_frame_ <= kGaugeFull ? 2 : 1);
    // The message first shows at frame 49, 15 frames into the batch.
    showLevelUp_ = anim_frame_ < kTold;
}

void SubFormClerkCardSub::FixLevelUp() {
    ClerkTraining::Raise(*currentHuman_, lvMultiple_);
    // Counted down before UpdateClerk, which asks IsLevelingUp: after the last batch it has to
    // bring back the buttons and work out a new cost.
    --batchesLeft_;
    showLevelUp_ = false;
    frame_ = 0;
    UpdateClerk();
    if (IsLevelingUp()) StartLevelUp();
}

void SubFormClerkCardSub::CompleteLevelUps() {
    // Ends because each FixLevelUp takes one batch off. The levels are given without waiting for
    // their animation.
    while (IsLevelingUp())
        FixLevelUp();
}

// --- Its name and its figure -------------------------------------------------------------------------------

void SubFormClerkCardSub::AskName() {
    constexpr int kLongestName = 14, kInputMode = 2;
    Make<MainPanel>(LT(u"あだ名"), GetClerkName(Record()), kLongestName, kInputMode, nullptr)
        ->Show(canvas_(), [card = Self(this), &clerk = Record()](const Text& typed) {
            Trace(u"Update Change Name");
            const Text name = GetChangedName(typed);
            if (!name || !SetNickname(clerk, name)) return;
            Trace(u"Clerk nickname changed ");
            card->UpdateClerk();
        });
    waitSelectCounter_ = 5;
}

void SubFormClerkCardSub::OnDrawClerk(const OnDrawData& d) {
    constexpr int kRainbowLine = 3;
    // The hook is 44 by 70, so the figure stands near its middle, on its lower edge.
    const int x = d.x_ + 21, y = d.y_ + 70;
    // Doubles the size of the aura and the clerk, and has to be undone by the PopMatrix below, or
    // later drawing would be scaled too.
    d.g_.PushMatrix(Matrix::Scale(2, 2, 0, 0));
    if (currentHuman_ && currentHuman_->HasAura()) {
        Seb& aura = *Res::GetSeb(Res::RESEFFECT_SEB::AURA);
        // The aura moves on one picture every 4 frames and starts over after its last.
        aura.Draw(d.g_, x, y, frame_ / 4 % aura.GetMaxFrame(), kRainbowLine);
    }
    // A clerk who isn't here has no store of their own to ask, so the current one is used.
    DrawClerk(d.g_, currentClerkId_, currentHuman_ ? currentHuman_->mapId_ : S::CurrentMapId(),
              IsLevelingUp() ? Res::RESBODY_SEB::HAPPY_D_U : Res::RESBODY_SEB::STAND_D_U, frame_, x, y);
    d.g_.PopMatrix();
}

}  // namespace game

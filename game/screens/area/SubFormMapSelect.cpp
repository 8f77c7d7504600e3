/*
 * Lets the player leaf through areas, one to a page, and choose where to open or resume a store,
 * for a new game or a running one. Turning a page refills the fields and customer rows that the
 * layout reads. Within an area the timeline has a page of facts and one of goals, and the button
 * leads from the first to the second, where it confirms. Choosing only sets phase_; Update then
 * carries the phases out, ending in MoveStore or StartGame. Most methods need area_l_ to hold an
 * area, so the callbacks that can run without one check for it.
 */
#include "game/screens/area/SubFormMapSelect.h"

#include "base/port/Config.h"
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Screens.h"
#include "game/shell/TransitionSystem.h"
#include "game/state/Helpers.h"
#include "game/store/AppDraw.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/BodySet.h"
#include "game/store/people/HumanManager.h"

namespace game::layout::map_select {

using S = SubFormMapSelect;
using R = S::Row;

// clang-format off
constexpr ListStyle kCustomers{.columns = 5, .rows = 3, .cellW = 25, .cellH = 22, .items = Rows<&S::rows_>, .selectKey = false, .autoSelect = false,
                               .drawEffect = false, .frame = kWhite, .back = {116, 134, 165}, .cellLine = kWhite, .barGap = 2};
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 232}, Kit::WINDOW_BASE, u"出店場所").Paged(),
    Arrows(3, 70, 14),
    Group(7, {3, CT, 1, 29, 227, 200}).Clip(),
      Image(4, {7, CT, -1, 0, 240, 200}, Bg::MAP_00),
      Image(5, {7, LT, -12, -91, 265, 140}, Bg::MAP_CLOUD).Flip(Graphics::FLIP_VERTICAL).Mode(Fade).Alpha(232),
      Image(38, {7, LT, -18, 150, 265, 140}, Bg::MAP_CLOUD).Alpha(232),
    Label(33, {3, RT, -78, 67}, u"出現するお客さん"),
    List(31, {3, LT, 99, 75}, kCustomers),
      Group(51, {31, LT, 1, 1, 24, 21}).Clip(),
        Box(50, {51, CM, 0, 0, 25, 22}, {85, 120, 240}).If(Var<&R::showCustomerBg_>),
        Hook(39, {51, CM, 0, 0, 25, 22}, Call<&S::OnDrawCustomer>),
      Sprite(42, {31, LT, 8, 10, 30, 20}, IconSeb::ICON_HEART_FRAME).Pic(Icon::ICON_HEART_FRAME2).Scale(60).Frame(Var<&R::heartFrames_>).If(Var<&R::showHearts_>),
    Image(26, {3, CT, 0, 50, 218, 96}, Ev::YOUBOU_BG),
      Sprite(34, {26, LT, 159, 70, 21, 27}, ComSeb::CHARA_SECRETARY3),
      Sprite(35, {26, LT, 56, 69, 30, 30}, ComSeb::CHARA_CARRY_WALK).Flip(),
      Sprite(36, {26, LT, 192, 99, 34, 26}, ComSeb::URSOLO_SPACE_ANIME_D),
    Panel(10, {3, LT, 10, 60, 85, 83}, Win::NINE_SLICE_03),
      Group(12, {10, LT, 3, 3, 79, 77}).Clip(),
        Image(13, {12, LT, -67, -36, 224, 120}, Bg::MAP_BG),
          Image(52, {13, LT, 67, 30, 32, 32}, Icon::ALLIANCE_ICON).Scale(70),
        Sprite(9, {12, CB, 0, 16, 158, 154}, BgSeb::MAPCHIP).Scale(50).Frame(Var<&S::iconSebFrame_>),
        TextBox(46, {12, LT, 24, 0, 52, 16}, u"<0>", {10, kBlack, LM}).Args(Var<&S::allianceText_>),
    Panel(11, {3, CB, 1, -29, 222, 58}, Win::NINE_SLICE_02).Mode(Fade).Alpha(216),
      TextBox(16, {11, CM, 0, -14, 190, 26}, u"<0>").Args(Var<&S::explain_>),
      TextBox(18, {11, CT, 0, 18, 190, 17}, u"<0>").Args(Var<&S::annualSales_>).If(Var<&S::showCondition_, AreaData::SALES>),
      TextBox(20, {11, CT, 0, 36, 190, 18}, u"ライバルを撃破").If(Var<&S::showCondition_, AreaData::RIVAL_WIN>),
      Panel(44, {11, CT, 0, 1, 217, 17}, Win::NINE_SLICE_25),
      Label(30, {11, CT, 0, 9}, u"目標", {12, kWhite}).Outline(kBlack),
      TextBox(40, {11, CM, 0, 14, 190, 26}, u"<0>").Args(Var<&S::explain2_>),
    Panel(21, {3, CT, 0, 32, 220, 25}, Win::NINE_SLICE_03),
      TextBox(22, {21, CM, 0, 0, 161, 14}, u"<0>", {12, kWhite}).Args(Var<&S::areaName_>),
      TextBox(49, {21, LM, 14, -5, 38, 12}, u"達成", {12, kWhite, LM}).Outline(kBlack).If(Var<&S::showCleared_>),
        Sprite(53, {49, LT, -19, -12, 20, 20}, IconSeb::ACHIEVEMENT_ICON).Frame(2),
    Group(47, {3, CB, 0, -3, 230, 26}).If(Var<&S::showButton_>),
      Panel(23, {47, CM, 0, 0, 99, 24}, Win::NINE_SLICE_08).Button(Key::USER1, {40, 10, 40, 40}),
        TextBox(25, {23, CM, 0, 0, 82, 12}, u"<0>").Args(Var<&S::buttonText_>),
    TextBox(54, {3, CB, 0, -10, 220, 12}, u"他の地域へは年末に移動できます").If(Var<&S::showCanChangeArea_>),
};
// Both frames share one window, and each hides what belongs to the other. On the second the button
// reads 決定 in place of buttonText_.
constexpr KeyFrame kKeys[] = {
  Hide(26, 0), Hide(44, 0), Hide(30, 0),
  Hide(33, 1), Hide(31, 1), Hide(10, 1), Hide(16, 1), Hide(40, 1), Hold(25, 1).Say(u"決定"),
};
constexpr MyFrameEvent kEvents[] = {{0, S::Page1}, {1, S::Page2}};
constexpr Layout kLayout = For<S>({.name = u"SubFormMapSelect", .elements = kElements, .keys = kKeys, .events = kEvents, .frames = 2,
                                   .pageLeft = Key::_8, .pageRight = Key::_9, .firstFocus = 23});
// clang-format on

}  // namespace game::layout::map_select

namespace game {
namespace {

using AreaStatus = MapManager::Status;

struct AreaWords {
    AreaStatus status;
    Text explain, button;
};
// Each status that GetStatus can return needs a row, as ShowStatus uses the search result
// directly. <0> takes the price, and an empty button text means that a running game shows no
// button.
constexpr AreaWords kAreaWords[] = {{AreaStatus::NOTFOUND, u"", u""},
                                    {AreaStatus::CURRENT, u"現在営業しています", u"引き続き営業"},
                                    {AreaStatus::CLEARED, u"おまかせ営業中", u"営業再開"},
                                    {AreaStatus::ENABLE, u"費用 <0> ", u"新規出店"},
                                    {AreaStatus::DISABLE, u"まだ出店できません", u""},
                                    {AreaStatus::NOTCLEARED, u"挑戦中", u"営業再開"}};

}  // namespace

SubFormMapSelect::SubFormMapSelect() : SubFormEx(layout::map_select::kLayout) {}

// For a new game the areas come from FLAG_INIT, not from what the player has found.
SubFormMapSelectSub::SubFormMapSelectSub() : isNewGame_(true) {
    for (AreaData& area : Data::areaData) {
        if (area.Check(AreaData::FLAG_INIT)) area_l_.push_back(&area);
    }
}

SubFormMapSelectSub::SubFormMapSelectSub(int areaIndex, const std::vector<AreaData*>& areaList,
                                         bool canChangeArea)
    : canChangeArea_(canChangeArea) {
    showCanChangeArea_ = !canChangeArea;
    for (int i = 0; i < std::ssize(areaList); ++i) {
        if (!PlayerData::GetInstance().area_find[areaList[i]->id_]) continue;
        // areaIndex counts in areaList, but pages count only the areas found. If entry 0 isn't
        // found and entry 1 is, areaIndex 2 becomes page 1. The size is the right page number only
        // before the push below.
        if (i == areaIndex) pageNum_ = static_cast<int>(area_l_.size());
        area_l_.push_back(areaList[i]);
    }
}

bool SubFormMapSelectSub::Init() {
    maxPage_ = static_cast<int>(area_l_.size());
    // The end is only requested and the base Init still runs, hence the checks for an empty list
    // in OnChangedPage and OnTimeLineEvent.
    if (area_l_.empty()) RequestEnd();
    if (canChangeArea_ && PlayerData::GetInstance().menu_find[MenuData::MARZEL])
        defaultSoftId1_ = SoftLabel::SHOP;
    return SubFormMapSelect::Init();
}

bool SubFormMapSelectSub::IsCurrentArea() const {
    // Compares addresses, so SelectArea must give the table's own record and not a copy. In a new
    // game no area is the current one, and the player's data isn't asked.
    return !isNewGame_ && &SelectArea() == &PlayerData::GetInstance().CurrentArea();
}

// --- The page ----------------------------------------------------------------------------------------------

void SubFormMapSelectSub::UpdatePage() {
    AppData::PlaySe(SoundDefine::ChangePage);
    SubFormMapSelect::UpdatePage();
}

void SubFormMapSelectSub::OnChangedPage(int /*pageNum*/) {
    if (area_l_.empty()) return;
    UpdateSelectAreaInfo();
    CreateCustomerList();
    // Another area starts again with its facts. Otherwise the next press would confirm it straight
    // from the goals page.
    if (IsOnTimeLineFrame(Page2)) GotoTimeLineFrame(Page1);
}

void SubFormMapSelectSub::OnTimeLineEvent(int eventId) {
    // Cleared at each event, so the conditions can't linger on the first page.
    showCondition_ = {};
    if (eventId != Page2 || area_l_.empty()) return;
    const AreaData& area = SelectArea();
    // For a cleared area the first line stays, since annualSales_ then holds the words for an
    // achieved goal, and the rival's line goes. An open area with sales of 0 and a rival gives
    // {false, true}.
    showCondition_ = {area.isGoalCleared() || area.annualSales_ > 0,
                      !area.isGoalCleared() && area.rival_ != -1};
}

void SubFormMapSelectSub::UpdateSelectAreaInfo() {
    const AreaData& area = SelectArea();
    explain2_ = area.explain_;
    iconSebFrame_ = area.iconSebFrame_;
    showCleared_ = area.isGoalCleared();
    annualSales_ = showCleared_ ? Text(u"達成済みです") : LT(u"年間売上　<0>以上", YEN(area.annualSales_));
    int local = 0, concluded = 0;
    for (const AllianceData& alliance : Data::allianceData) {
        if (alliance.appearArea_ != area.id_ || !alliance.isApparentlyLocal()) continue;
        ++local;
        concluded += alliance.isCompleted();
    }
    // The tab parts one string into two arguments: 2 concluded out of 5 reads 提携 2/5.
    allianceText_ = LT(u"提携 <0>/<1>", Concat(concluded, u"\t", local));
    ShowStatus();
}

// Also runs by itself when the shop closes, because the money, and with it the colour of the
// price, may have changed there.
void SubFormMapSelectSub::ShowStatus() {
    const AreaData& area = SelectArea();
    // A new game has no current area to compare with, so each area offered counts as open to buy.
    const AreaStatus status = isNewGame_
                                  ? AreaStatus::ENABLE
                                  : MapManager::GetStatus(area, PlayerData::GetInstance().CurrentArea());
    const AreaWords& words = *std::ranges::find(kAreaWords, status, &AreaWords::status);
    areaName_ = status == AreaStatus::NOTFOUND ? Text(u"未発見") : area.name_;
    explain_ = LT(words.explain, YEN(area.GetPrice()));
    // Red is only a warning. Choose still lets the player go on after a question.
    if (status == AreaStatus::ENABLE && !AppData::CheckMoney(area.GetPrice()))
        explain_ = Concat(u"<co=ff4040>", explain_, u"</co>");
    buttonText_ = words.button;
    if (isNewGame_) buttonText_ = u"次へ";
    if (isNewGame_ && Zh()) buttonText_ = u"下一步";  // Not translated: Chinese
    // Comes after the button text is settled, because an empty text hides the button. An area
    // without a map, marked by -1, can't be entered even if it has a text.
    showButton_ =
        (isNewGame_ || canChangeArea_) && !buttonText_.IsEmpty() && MapManager::GetMapId(area) != -1;
}

void SubFormMapSelectSub::CreateCustomerList() {
    const int areaId = SelectArea().id_;
    rows_.clear();
    for (const CustomerData& customer : Data::customerData) {
        // An area_ of -1 ties a customer to no single area, and regulars are listed wherever the
        // store is.
        const bool comes = customer.area_ == -1 || customer.area_ == areaId || customer.IsRegular();
        if (!customer.Check(CustomerData::FLAG_ENABLE) || !comes) continue;
        const bool known = PlayerData::GetInstance().customer_find[customer.id_];
        rows_.push_back(
            {customer.id_, known, customer.GetConditionCompletedNum(), known && customer.area_ != areaId});
    }
    // Brings the known customers to the front, while both groups keep the table's order: known 1,
    // unknown 2, known 3 become 1, 3, 2. The list is set up only after this, when the rows have
    // their final places.
    std::stable_partition(rows_.begin(), rows_.end(), std::mem_fn(&Row::showHearts_));
    InitScrollList();
}

/// Those who aren't known yet are black.
void SubFormMapSelectSub::OnDrawCustomer(const OnDrawData& d) {
    constexpr int kStanding = Res::RESBODY_SEB::STAND_D_U;
    const Row& row = port::At(rows_, d.id_);
    d.g_.PushRenderMode(Graphics::OP_REPL, row.showHearts_ ? 255 : 0, row.showHearts_ ? 0 : 255);
    AppDraw::DrawCharacter(d.g_, AppDraw::CUSTOMER, d.x_ + 12, d.y_ + 28, row.customerId, kStanding,
                           BodySet::GetFrame(kStanding, frame_, true));
    // Must match the push above, or the colouring would carry over to whatever is drawn next.
    d.g_.PopRenderMode();
}

void SubFormMapSelectSub::OnChangeSelectScrollList(int id) {
    // From here on there is only trace output, so a build without PRINT loses nothing. A negative
    // id has no row to look up.
    if (!Config::PRINT || id < 0) return;
    const Row& row = port::At(rows_, id);
    const CustomerData& customer = Data::customerData[row.customerId];
    const Text& name = customer.name_;
    if (!row.showHearts_) {
        Trace(name, u" はまだ発見してない。");
        return;
    }
    Trace(u"[Id ", row.customerId, u" ", name, u"] 地域 : ", SelectArea().name_, u"　出現確率 : ",
          HumanManager::GetInstance().GetAppearRate(row.customerId), u" 残り来店回数 : ",
          port::At(customer.monthly_canComeLeft_, SelectArea().id_), u" 入店回数 : ",
          port::At(customer.monthly_enterStore_, S::Month()));
}

// --- Choosing ----------------------------------------------------------------------------------------------

/// The button doesn't wait for its swelling.
bool SubFormMapSelectSub::OnClick(Key::ID keyId) {
    SubFormMapSelect::OnClick(keyId);
    return false;
}

bool SubFormMapSelectSub::OnTouch(Key::ID keyId) {
    if (keyId == Key::SOFT1 && softId1_ == SoftLabel::SHOP) {
        AppData::PlaySe(SoundDefine::ClickAndOpen);
        if (const Ref<TfFormBase> shop = screens::Create(screens::MarzelItem{}))
            Push(shop, [this](TfFormBase&) { ShowStatus(); });
    }
    // IsTop keeps a press from acting while a dialog or the shop lies above, and showButton_
    // guards against a press after the choice is made.
    if (keyId != Key::USER1 || !showButton_ || !IsTop()) return false;
    if (IsOnTimeLineFrame(Page2)) return Confirm();
    Choose();
    return false;
}

void SubFormMapSelectSub::Choose() {
    const AreaData& area = SelectArea();
    // A store that was open here before is resumed without a charge: Yes goes straight to the
    // event, past the second page and the payment in Confirm.
    if (!isNewGame_ && !IsCurrentArea() && area.isOpenHereBefore()) {
        AppData::PlaySe(SoundDefine::ClickButton);
        const Text question =
            LT(u"<0> のお店は<br>前回の状態を維持しています<br>営業を再開しますか？", area.name_);
        Push(SubFormDialogSub::MakeDialog(question), [this](TfFormBase& answer) {
            if (answer.result_ == AppData::Yes) phase_ = Phase::EVENT;
        });
    } else if (IsCurrentArea() || AppData::CheckMoney(area.GetPrice())) {
        AppData::PlaySe(SoundDefine::ClickButton);
        GotoTimeLineFrame(Page2);
    } else {
        // Too little money doesn't stop the player. Yes leads to the same second page as enough
        // money would, and nothing is charged before Confirm.
        AppData::PlaySe(SoundDefine::NoMoney);
        Push(SubFormDialogSub::MakeDialog(u"所持金がマイナスになって<br>しまいますが、移転しますか？"),
             [this](TfFormBase& answer) {
                 if (answer.result_ == AppData::Yes) GotoTimeLineFrame(Page2);
             });
    }
}

bool SubFormMapSelectSub::Confirm() {
    AppData::PlaySe(SoundDefine::Decide);
    // Staying put costs nothing and moves nothing, so phase_ remains NORMAL and the screen hands
    // back 0.
    if (IsCurrentArea()) {
        result_ = 0;
        return true;
    }
    // The money goes here, before any move has been made. In a running game the move must follow
    // even if the screen is left early, which Leave sees to.
    MapManager::PayForStore(SelectArea());
    // Goes at once, so that a second press can't pay twice.
    showButton_ = false;
    phase_ = isNewGame_ ? Phase::NEWGAME : Phase::EVENT;
    return false;
}

bool SubFormMapSelectSub::Update() {
    // Once phase_ has left NORMAL the base Update no longer runs. A running game takes one step
    // per call, first the event and then the move.
    switch (phase_) {
        case Phase::NORMAL:
            return SubFormMapSelect::Update();
        case Phase::EVENT:
            showButton_ = false;
            // Set before the event is started, so the next call can't start it again.
            phase_ = Phase::CHANGEMAP;  // after what the event shows
            ScriptEvent::ExecEvent(EventData::MACHISETTEI1);
            break;
        case Phase::CHANGEMAP:
            MoveStore();
            break;
        case Phase::NEWGAME:
            StartGame();
            break;
    }
    return true;
}

void SubFormMapSelectSub::MoveStore() {
    AreaData& area = SelectArea();
    // Has to be asked before the move, after which the area may count as opened.
    const bool isNewMap = !area.isOpenHereBefore();
    MapManager::GetInstance().MoveStore(area);
    // The game form must be in place first, as the screen for new clerks is laid on top of it.
    // That screen comes only with an area opened for the first time.
    formMan_->ChangeCurrentForm(apdat_->gameForm_);
    if (!isNewMap) return;
    if (const Ref<TfFormBase> clerks = screens::Create(screens::NewAreaClerk{MapManager::GetMapId(area)}))
        formMan_->Push(clerks);
}

/// A move that has been paid is made.
void SubFormMapSelectSub::Leave() {
    // A resumed store ends up here too, though nothing was paid for it. The base Leave is skipped
    // because MoveStore changes the current form itself.
    if (phase_ == Phase::EVENT || phase_ == Phase::CHANGEMAP) return MoveStore();
    SubFormMapSelect::Leave();
}

void SubFormMapSelectSub::StartGame() {
    // The store is set up before the transition starts, since the callback only switches to the
    // game form. It captures nothing, so it doesn't depend on this screen still being alive.
    MapManager::GetInstance().StartFirstStore(SelectArea());
    TransitionSystem::MakeTransition(
        TransitionSystem::DIAGONAL,
        [] { FormManager::GetInstance().ChangeCurrentForm(AppData::GetInstance().gameForm_); }, true,
        Graphics::BLACK);
}

/// The regulars that were to come along are chosen anew.
void SubFormMapSelectSub::OnFinish() {
    // Applies only when the player backs out of a new game. After a choice, the finds and the
    // regulars belong to the game that has begun.
    if (!isNewGame_ || !isSelectBack_) return;
    HumanManager::ResetCustomerFinds();
    PlayerData::GetInstance().carryOverRegularCustomer_l.clear();
}

}  // namespace game

/*
 * Carries out a single line of a script. References to the caller's arguments are replaced first;
 * then a talk returns its screen, an event's id goes on to ExecEvent, and the other types go to
 * CarryOut, which changes data or pushes a screen and gives nothing back. Sums of money, ideas,
 * points and knowledge aren't booked here: their message is shown and pays when it closes. The
 * helpers for gifts check that the row exists, and those for unlocks that it hasn't been found
 * yet.
 */
#include "game/save/S.h"
#include "base/app/dialogs/Dialog.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/events/Shorthand.h"
#include "game/events/TutorialManager.h"
#include "game/player/AppData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"

namespace game {
namespace {

/// A line whose references to the caller's arguments have been replaced by them.
class ScriptAction {
  public:
    // Element 0 is the type and stays as it is. The line is copied, so the script's table keeps
    // its references and the next run can fill them with other arguments. It must not be empty,
    // since subspan(1) needs a first element; ExecuteScript returns before that.
    ScriptAction(const ScriptEvent::Line& line, const ScriptEvent::Numbers& argi) : line_(line) {
        for (int& element : std::span(line_).subspan(1)) {
            if (const int index = ArgumentIndex(element); index >= 0) element = Argument(argi, index);
        }
    }

    ScriptType Type() const { return ScriptEvent::GetScriptType(line_); }
    int operator[](int index) const { return port::At(line_, index); }

  private:
    static int Argument(const ScriptEvent::Numbers& argi, int index) {
        // The dialog only tells of the bad reference, and the lookup below runs either way. Index
        // 5 with two arguments shows as 5/2.
        if (Config::DEBUG && !Lib::CheckLength(argi, index)) {
            // Not translated: for developers
            Dialog::Ask(Dialog::DIALOG_ERROR, u"ｴﾗｰ",
                        argi.empty()
                            ? Text(u"スクリプトの実行に失敗しました。整数引数への参照が null です。")
                            : Concat(u"スクリプトの実行に失敗しました。整数引数への参照番号が範囲外です。",
                                     index, u"/", argi.size()));
        }
        return port::At(argi, index);
    }

    ScriptEvent::Line line_;
};

/// Above the screen whose step is running.
template <class Screen>
Ref<TfFormBase> ShowScreen(const Screen& screen) {
    return screens::PushOnTop(screens::Create(screen));
}

/// The message pays when it closes.
void ShowPayment(int message, std::int64_t amount) {
    ShowScreen(screens::Event{message, amount});
}

/// A gift that isn't in its table is passed over.
bool IsGift(const auto& table, int id) {
    const bool exists = table.Find(id) != nullptr;
    if (!exists) Log::Info(Concat(u"A script gives ", id, u", which doesn't exist."));
    return exists;
}

// The stock is checked before the screen opens, so a full stock only leaves a line in the log.
// Nothing is added here: the amount travels with the screen.
void GiveChipModel(int id, int amount) {
    if (!IsGift(Data::chipModel, id)) return;
    if (Player().IsCanAddChipMaxStock(id))
        ShowScreen(screens::NewChipModel{id, amount});
    else
        Log::Info(Concat(u"ID", id, u" can not add anymore stock"));
}

void GiveProduct(int id) {
    if (!IsGift(Data::productData, id)) return;
    // The product counts as discovered before its screen is pushed, not when that closes.
    Player().DiscoverProduct(id, -1, false);
    ShowScreen(screens::GetProduct{id});
}

// One helper for several tables, with the matching discover method passed in as a member pointer.
// A row that is found already is left alone, so a repeated line gives no second notice.
void UnlockRow(const std::vector<bool>& found, void (PlayerData::*discover)(int, bool), int id, bool notice) {
    if (!port::At(found, id)) (Player().*discover)(id, notice);
}

void BringCustomer(int id) {
    // A known customer brings no screen either.
    if (port::At(Player().customer_find, id)) return;
    Player().DiscoverCustomer(id);
    ShowScreen(screens::TownNewCustomer{{id}});
}

void BringRival(int id) {
    RivalManager& rivals = RivalManager::GetInstance();
    // While a rival is open on the current map, a further one is dropped, not queued.
    if (rivals.IsOpenOnMap(S::CurrentMapId)) {
        Log::Info(u"ライバル出現中です。");
        return;
    }
    Log::Info(Concat(u"Rival Id ", id, u" appear"));
    rivals.Appear(S::CurrentMapId, id, true);
}

void GrowStore(int times) {
    // What is left to expand is looked up again before each step, so a line that asks for 3 ends
    // early once nothing remains. A count of 0 or less does nothing.
    for (; times > 0 && !Maps().currentMap_().expandFloor_.empty(); times--) {
        MapManager::AreaExpandLvUp(S::CurrentMapId);
        if (MainScreen* main = MainScreen::Current())
            main->Form().ChangeState(MainScreen::STATE_PLAYER_STORE_EXPAND);
    }
}

void LetClerksCompeteAgain() {
    for (ClerkData& clerk : Data::clerkData) {
        // Clerks who haven't been found keep their flag.
        if (port::At(Player().clerk_find, clerk.id_)) clerk.SetFlag2(ClerkData::FLAG2_WIN_COMPETITION, false);
    }
}

// The smallest uId_ counts as the oldest: of 12, 7 and 30 the camera goes to 7. The check for an
// empty list must stay, because std::ranges::min needs at least one element.
void LookAtOldest(int chipModelId) {
    const auto buildings =
        Maps().currentMap_().FindBuildings([&](const Building& b) { return b.ModelId() == chipModelId; });
    MainScreen* main = MainScreen::Current();
    if (main && !buildings.empty())
        main->StartMoveCamera(*std::ranges::min(buildings, {}, &Building::uId_)->GetMapChip());
}

void EnableMiniGame() {
    // Only this bit is added, and the other flags stay.
    Player().flg_game |= PlayerData::GAME_MINIGAME_ENABLE;
    AppData::PlaySe(SoundDefine::ClickAndOpen);
    ShowScreen(screens::CustomerInfo{-1});
}

/// Those that give no screen back.
void CarryOut(const ScriptAction& a, const Text& args) {
    PlayerData& player = Player();
    using enum ScriptType;
    switch (a.Type()) {
        case Money:
            // The message tells the direction, so the sum is passed as a positive one. It is
            // widened before it is negated, since the negative of -2147483648 doesn't fit into an
            // int.
            return a[1] >= 0 ? ShowPayment(EventMsgData::PLUS_MONEY, a[1])
                             : ShowPayment(EventMsgData::MINUS_MONEY, -std::int64_t{a[1]});
        case Idea:
            return ShowPayment(EventMsgData::GET_IDEA, a[1]);
        case KPoint:
            return ShowPayment(EventMsgData::GET_POINT, a[1]);
        case Knowledge:
            return ShowPayment(EventMsgData::GET_KNOWLEDGE, a[1]);
        case EventMsg:
            ShowScreen(screens::EventText{a[1], args});
            return;
        case News:
            Log::Info(Concat(u"EXECUTE NEWS ID : ", a[1]));
            ShowScreen(screens::News{a[1], args});
            return;
        case SubForm:
            screens::Push(As<TfFormBase>(Data::subFormData[a[1]].GetSubForm()));
            return;
        case MoveCamera:
            return LookAtOldest(a[1]);
        case Tutorial:
            // A tutorial that isn't enabled is skipped without a word.
            if (Data::tutorialData[a[1]].Check(TutorialData::FLAG_ENABLE))
                TutorialManager::GetInstance().StartTutorial(a[1]);
            return;

        case ChipModel:
            return GiveChipModel(a[1], a[2]);
        case Product:
            return GiveProduct(a[1]);
        case RegiEquipment:
            if (IsGift(Data::regiEquipmentData, a[1])) screens::Open(screens::GetReward{a[1]});
            return;
        case Item:
            // The item's id is the second argument here and the first one follows it into the
            // screen, the reverse of ChipModel above.
            if (IsGift(Data::itemData, a[2])) ShowScreen(screens::GetItem{a[2], a[1]});
            return;
        case ItemStartSell:
            if (IsGift(Data::itemData, a[1]) && !port::At(player.item_store, a[1]))
                player.SetFlgItemStore(a[1]);
            return;

        case Menu:
            return player.DiscoverMenu(a[1], true, false);
        case UnlockArea:
            // The last argument asks for a notice: types, customer groups and clerks pass true,
            // while areas, promotions and layouts pass false.
            return UnlockRow(player.area_find, &PlayerData::DiscoverArea, a[1], false);
        case UnlockType:
            return UnlockRow(player.type_find_, &PlayerData::DiscoverType, a[1], true);
        case UnlockCustomerGroup:
            return UnlockRow(player.customerGroup_find_, &PlayerData::DiscoverCustomerGroup, a[1], true);
        case UnlockClerk:
            return UnlockRow(player.clerk_find, &PlayerData::DiscoverClerk, a[1], true);
        case UnlockPR:
            return UnlockRow(player.pr_find_, &PlayerData::DiscoverPromote, a[1], false);
        case UnlockLayout:
            return UnlockRow(player.layout_find_, &PlayerData::DiscoverLayout, a[1], false);
        case UnlockCustomer:
            return BringCustomer(a[1]);
        case AllianceFound:
            return Data::allianceData[a[1]].SetFound(true);
        case MiniGameEnable:
            return EnableMiniGame();
        case MiniGame2Enable:
            return PlayerData::ReleaseCleanMiniGame();

        case Fever:
            player.AddFeverPoint(PlayerData::FEVERID_EVENT, a[1]);
            return;
        case Economy:
            return player.ChangeBusiness(a[1]);
        case RivalAppear:
            return BringRival(a[1]);
        case ExpandStore:
            return GrowStore(a[1]);
        case ChangeStoreLayout:
            return player.ChangeMapAltLayout(a[1], a[2]);
        case AllClerkCanCompetAgain:
            return LetClerksCompeteAgain();
        case StockDisposalRateDown:
            // Adds to the earlier reductions, so several such lines sum up.
            S::StockDisposalDownRate += a[1];
            return;
        case EnterStoreRateOffset:
            return player.IncreaseEnterStoreRate(a[1], a[2]);
        case AreaIncreaseAppearRate:
            // This pair acts on the player's current area. The pair below names its area in the
            // first argument, so the rate moves to the second.
            return player.CurrentArea().IncreaseAppearRate(a[1]);
        case AreaDecreaseAppearRate:
            return player.CurrentArea().DecreaseAppearRate(a[1]);
        case SpecificAreaIncreaseAppearRate:
            return Data::areaData[a[1]].IncreaseAppearRate(a[2]);
        case SpecificAreaDecreaseAppearRate:
            return Data::areaData[a[1]].DecreaseAppearRate(a[2]);
        // A type without a case does nothing and isn't logged. Delay never needs one, as the loop
        // over the script stops at it before the line is run.
        default:
            return;
    }
}

}  // namespace

// Only a talk or another event can give a form back. A payment or news pushes its screen and still
// returns null, so null doesn't mean that nothing has opened.
Ref<TfFormBase> ScriptEvent::ExecuteScript(const Line& scr, bool /*popup*/, const Text& args,
                                           const Numbers& argi) {
    if (scr.empty()) return nullptr;
    const ScriptAction action(scr, argi);
    if (action.Type() == ScriptType::Talk)
        return ShowScreen(screens::Talk{.talkId = action[1], .args = args});
    // The caller's numbers go along unchanged, so the lines of the other event can refer to them
    // too.
    if (action.Type() == ScriptType::Event) return ExecEvent(action[1], args, argi);
    CarryOut(action, args);
    return nullptr;
}

}  // namespace game

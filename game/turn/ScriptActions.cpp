/*
 * Carries out a single line of an event script. RunLine wraps the line in a ScriptAction, which
 * puts the caller's numbers in place of the references to them, and then switches on the line's
 * type. The cases come from Actions.def, and their bodies can use the helpers defined here, which
 * open a screen, change the player's or the map's state, or do both. Helpers that give something
 * first ask whether the row exists, so a bad id in a script is traced or skipped and doesn't stop
 * the game.
 */
#include "game/state/S.h"
#include "base/app/dialogs/Dialog.h"
#include "base/port/Config.h"
#include "game/data/Data.h"
#include "game/events/Payment.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/Finds.h"
#include "game/store/Shorthand.h"
#include "game/turn/ScriptLines.h"
#include "game/turn/TutorialManager.h"

namespace game {
namespace {

/// A line whose references to the caller's arguments have been replaced by them.
class ScriptAction {
  public:
    // The first element is left as it is, and an element for which ArgumentIndex gives a negative
    // number is kept as a plain value. The line must have at least one element, because subspan(1)
    // of an empty span is undefined; RunLine turns empty lines away before it gets here.
    ScriptAction(const ScriptEvent::Line& line, const ScriptEvent::Numbers& argi) : line_(line) {
        for (int& element : std::span(line_).subspan(1)) {
            if (const int index = ArgumentIndex(element); index >= 0) element = Argument(argi, index);
        }
    }

    ScriptType Type() const { return ScriptEvent::GetScriptType(line_); }
    int operator[](int index) const { return port::At(line_, index); }
    const ScriptEvent::Line& Line() const noexcept { return line_; }

  private:
    // The length is checked in debug builds only. The dialog reports the bad reference but doesn't
    // end the call: port::At is still reached with the same index.
    static int Argument(const ScriptEvent::Numbers& argi, int index) {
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

/// A message pays when it closes.
void Pay(const ScriptAction& a) {
    // The payment is read from the line after substitution, so an amount written as a reference is
    // already a number here.
    const Payment payment = Payment::Of(a.Line());
    ShowScreen(screens::Event{payment.message, payment.amount});
}

void ShowNews(int id, const Text& args) {
    Trace(u"EXECUTE NEWS ID : ", id);
    ShowScreen(screens::News{id, args});
}

void BeginTutorial(int id) {
    if (Data::tutorialData[id].Check(TutorialData::FLAG_ENABLE))
        TutorialManager::GetInstance().StartTutorial(id);
}

/// A gift that isn't in its table is passed over.
bool IsGift(const auto& table, int id) {
    const bool exists = table.Find(id) != nullptr;
    if (!exists) Trace(u"A script gives ", id, u", which doesn't exist.");
    return exists;
}

// The table is asked first, so the stock limit is only looked up for a model that exists. With a
// full stock nothing is given and no screen opens.
void GiveChipModel(int id, int amount) {
    if (!IsGift(Data::chipModel, id)) return;
    if (Player().IsCanAddChipMaxStock(id))
        ShowScreen(screens::NewChipModel{id, amount});
    else
        Trace(u"ID", id, u" can not add anymore stock");
}

void GiveProduct(int id) {
    if (!IsGift(Data::productData, id)) return;
    Finds::DiscoverProduct(id, -1, false);
    ShowScreen(screens::GetProduct{id});
}

// Opened through screens::Open, while the other gifts are pushed on top by ShowScreen.
void GiveEquipment(int id) {
    if (IsGift(Data::regiEquipmentData, id)) screens::Open(screens::GetReward{id});
}

void GiveItem(int id, int amount) {
    if (IsGift(Data::itemData, id)) ShowScreen(screens::GetItem{id, amount});
}

// The existence check stands first, so item_store isn't indexed with an id that has no row. An
// item already in the store is left alone.
void OfferItem(int id) {
    if (IsGift(Data::itemData, id) && !port::At(Player().item_store, id)) Finds::SetFlgItemStore(id);
}

// The list and the function must belong to the same table, since one id serves both. Running the
// line again for a row already found brings no second notice.
void UnlockRow(const std::vector<bool>& found, void (*discover)(int, bool), int id, bool notice) {
    if (!port::At(found, id)) discover(id, notice);
}

void BringCustomer(int id) {
    if (port::At(Player().customer_find, id)) return;
    Finds::DiscoverCustomer(id);
    ShowScreen(screens::TownNewCustomer{{id}});
}

// While a rival is open on the current map, a further one is dropped, not kept for later.
void BringRival(int id) {
    RivalManager& rivals = RivalManager::GetInstance();
    if (rivals.IsOpenOnMap(S::CurrentMapId)) {
        Trace(u"ライバル出現中です。");
        return;
    }
    Trace(u"Rival Id ", id, u" appear");
    rivals.Appear(S::CurrentMapId, id, true);
}

/// The main screen opens the new strip once its camera is there.
void GrowStore(int times) {
    // The floor is looked at again in each round, so the loop ends early when nothing is left to
    // expand. Zero or negative times do nothing.
    for (; times > 0 && !Maps().currentMap_().expandFloor_.empty(); times--) {
        MapManager::AreaExpandLvUp(S::CurrentMapId);
        // Without a main screen no camera will move and no state will open the strip, so it is
        // unlocked at once.
        if (MainScreen* main = MainScreen::Current())
            main->Form().ChangeState(MainScreen::STATE_PLAYER_STORE_EXPAND);
        else
            Maps().UnlockExpandChip(S::CurrentMapId);
    }
}

void LetClerksCompeteAgain() {
    for (ClerkData& clerk : Data::clerkData) {
        if (port::At(Player().clerk_find, clerk.id_)) clerk.SetFlag2(ClerkData::FLAG2_WIN_COMPETITION, false);
    }
}

void LookAtOldest(int chipModelId) {
    const auto buildings =
        Maps().currentMap_().FindBuildings([&](const Building& b) { return b.ModelId() == chipModelId; });
    // The building with the smallest uId_ is taken for the oldest. The check for an empty list is
    // needed because std::ranges::min is undefined on an empty range.
    MainScreen* main = MainScreen::Current();
    if (main && !buildings.empty())
        main->StartMoveCamera(*std::ranges::min(buildings, {}, &Building::uId_)->GetMapChip());
}

void EnableMiniGame() {
    Player().flg_game.Set(PlayerData::GAME_MINIGAME_ENABLE);
    AppData::PlaySe(SoundDefine::ClickAndOpen);
    ShowScreen(screens::CustomerInfo{-1});
}

}  // namespace

Ref<TfFormBase> RunLine(const ScriptEvent::Line& scr, const Text& args, const ScriptEvent::Numbers& argi) {
    if (scr.empty()) return nullptr;
    const ScriptAction a(scr, argi);
    switch (a.Type()) {
// Only the opcode and the body are used here; the operands and the table are dropped. A body can
// use a, args and argi, and its result is lost unless it returns by itself, because the case then
// breaks to the nullptr at the end.
#define ACTION(opcode, operands, table, ...) \
    case ScriptType::opcode: {               \
        __VA_ARGS__;                         \
        break;                               \
    }
#include "game/turn/Actions.def"
        default:
            break;
    }
    return nullptr;
}

}  // namespace game

// The developer's commands on the clock, the purse, the store and its rival.
// Nothing below is translated: only developers see it.
#include "game/screens/menu/DebugForm.h"

#include "game/data/Data.h"
#include "game/data/ScriptType.h"
#include "game/events/ScriptEvent.h"
#include "game/events/SeasonEventManager.h"
#include "game/player/AppData.h"
#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/main/GameForm.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "game/store/Shorthand.h"
#include "game/store/StoreRank.h"
#include "game/store/business/CompetitionManager.h"
#include "game/store/business/RivalManager.h"

namespace game {
namespace debug {
namespace {

// Builds a page of the developer menu as a list of rows, each pairing a title with small functions
// that read the running game for display and change it when the row is stepped or picked. The
// helpers act directly on the shared state behind S, Player(), GameForm and the manager
// singletons, so a change takes effect at once. GetMainText gathers them, and a few builders make
// the rows that differ just by a resource, an index or an outcome. Commands that don't apply at
// the moment return early, several of them with a message through Say.
Text TrueOrFalse(bool value) {
    return value ? Text(u"True") : Text(u"False");
}

// --- The clock and the rank --------------------------------------------------------------------------------

void StepMonth(int step) {
    // A step that would leave the year is refused, so the clock is not carried into another year
    // from here; with twelve months, stepping on from index 11 does nothing. The year has a row of
    // its own.
    if (const int month = CElapsedTime::GetMonth() + step; month < 0 || month >= kMonths) return;
    S::ElapsedTime = std::max<std::int64_t>(S::ElapsedTime() + step * CElapsedTime::MONTH_FRAME, 0);
    Trace(step < 0 ? Text(u"MINUS MONTH") : Concat(u"PLUS MONTH\n", S::ElapsedTime()));
}

void StepHour(int step) {
    if (const int hour = CElapsedTime::GetHour() + step; hour < 0 || hour > 23) return;
    S::ElapsedTime += step * CElapsedTime::HOUR_FRAME;
    // S::Hour is stored apart from the elapsed time, so it has to be read again after the clock
    // has moved. Before the line above it would still get the old hour.
    S::Hour = CElapsedTime::GetHour();
    Trace(S::ElapsedTime(), u" : ", CElapsedTime::HOUR_FRAME, u" : ", S::Hour());
}

void StepRank(int step) {
    // Going down just lowers the number and stops at 0, while going up runs through
    // StoreRank::Ch_RankUp. Both ways then look for new items, but events are run for a rise
    // alone. The row in GetMainText also closes the menu after a rise.
    if (step < 0) S::Rank = std::clamp(S::Rank() - 1, 0, Data::rankingData.Size() - 1);
    if (step > 0) StoreRank::Ch_RankUp(S::CurrentMapId, true);
    Finds::Ch_NewMarzelItem();
    if (step > 0) ScriptEvent::ExecEvent();
}

void GoToTopRank(int) {
    if (S::Rank() >= Data::rankingData.Size() - 1) return Trace(u"already max rank");
    // Ranks index rankingData, so with ten entries the top is 9. The number is written in one go
    // instead of climbing through Ch_RankUp, and the screen and the checks below are each called
    // once, with the final rank already in place.
    S::Rank = Data::rankingData.Size() - 1;
    Show(screens::Create(screens::RankUp{}));
    CompetitionManager::GetInstance().CheckNewCompetition();
    Finds::Ch_NewMarzelItem();
    ScriptEvent::ExecEvent();
}

void UnlockAllMenus(int) {
    for (const MenuData& entry : Data::menuData) {
        // Menus already found are passed over, so DiscoverMenu runs just for those still missing
        // and the command can be repeated.
        if (!Player().menu_find[entry.id_]) Finds::DiscoverMenu(entry.id_);
    }
}

void SetWeather(int weather) {
    // SetNowWeather takes no argument: the choice reaches it through nextWeather_, which must
    // therefore be written first. The value is the picked entry, 0 to 3, as the row has a count of
    // 4.
    Player().nextWeather_ = weather;
    Player().SetNowWeather();
}

// --- The stores --------------------------------------------------------------------------------------------

bool HasOpenRival() {
    return RivalManager::GetInstance().IsOpenOnMap(S::CurrentMapId);
}

void ExpandStore(int) {
    if (GameForm::Map().expandFloor_.empty()) return Say(u"これ以上拡張することができません。");
    // The level is raised before the state changes, and after the test for a floor left to expand
    // to. A refused command thus leaves the level alone.
    MapManager::AreaExpandLvUp(S::CurrentMapId);
    GameForm::GetInstance().ChangeState(GameForm::STATE_PLAYER_STORE_EXPAND);
}

void ExpandRival(int) {
    if (!HasOpenRival() || GameForm::Map().rival_expandFloor_.empty())
        return Say(u"これ以上ライバル拡張することができません。");
    GameForm::GetInstance().ChangeState(GameForm::STATE_RIVAL_EXPAND);
}

void CloseRival(int) {
    if (!HasOpenRival()) return Say(u"ライバル閉店できません");
    RivalManager::GetInstance().CancelBattle();
}

void OpenRival(int) {
    if (HasOpenRival()) return Say(u"ライバル再開店できません");
    const int own = Player().CurrentArea().rival_;
    // An area without a rival of its own holds -1, in which case one is drawn at random from
    // rivalData. The rival has to appear on the map before the battle is started.
    RivalManager::GetInstance().Appear(S::CurrentMapId,
                                       own != -1 ? own : Util::Random(Data::rivalData.Size()), true);
    RivalManager::GetInstance().StartBattle();
}

void LogObjects(int) {
    const auto& objects = GameForm::World().Objects();
    Text log = Concat(u"[全オブジェクト] ", std::ssize(objects), u" 個 (ここをクリック)");
    for (int i = 0; const auto& object : objects)
        log = Concat(log, u"[", i++, u"] ", object->ToString(), u"\n");
    Trace(log);
}

// --- Rows --------------------------------------------------------------------------------------------------

DebugItemData PurseRow(const Text& title, Text (*amount)(int), int step,
                       std::int64_t (*add)(std::int64_t, bool), std::int64_t (*take)(std::int64_t)) {
    // Both functions get the same positive amount and the direction picks between them: with a
    // step of 500, left calls take(500) and right calls add(500, false). The lambda copies what it
    // needs, since it outlives this call.
    return {
        .title = title, .value = amount, .step = [=](int way) { way < 0 ? take(step) : add(step, false); }};
}

DebugItemData InfoRow(const Text& title, std::size_t index) {
    // The flag is flipped whichever way the row is stepped, so left and right do the same. The
    // index is copied into both functions.
    return {.title = title,
            .value = [index](int) { return TrueOrFalse(Player().showDebugInfo[index]); },
            .step = [index](int) { Player().showDebugInfo[index] ^= true; }};
}

DebugItemData SeasonEventRow(const Text& title, SeasonEventData::RATE outcome) {
    const auto run = [outcome](int id) {
        const SeasonEventData* event = Data::seasonEventData.Find(id);
        // The count covers all events, so the picked one may be unknown, disabled or without a
        // script for this outcome. Such a pick does nothing.
        if (!event || !event->Check(SeasonEventData::FLAG_ENABLE) || event->GetScript(outcome).empty())
            return;
        // The manager keeps a pointer to the script and not a copy, so the event table has to stay
        // in place while the script is in use. It is set before the script starts.
        SeasonEventManager::GetInstance().execScript_ = &event->GetScript(outcome);
        ScriptEvent::ExecuteScript(event->GetScript(outcome));
    };
    const int count = Data::seasonEventData.Size();
    return {.title = title, .value = Position(count), .count = count, .select = run};
}

DebugItemData PreviewRow() {
    const std::span<const Text> names = ScreenRegistry::FormEditorNames();
    const int count = static_cast<int>(names.size());
    // The choice lives in a static of DebugForm, so it outlasts the menu and the lambdas use it
    // without capturing it. Adding count before the remainder keeps a step left from going
    // negative: with 5 names, 0 becomes (0 + 5 - 1) % 5 = 4.
    static int& id = DebugForm::formEditorId_;
    return {.title = u"ﾌｫｰﾑｴﾃﾞｨﾀ表示",
            .value = [names](int) { return Concat(id, u" ", names[id]); },
            .step = [count](int step) { id = (id + count + step) % count; },
            .select = [](int) { DebugForm::StartFormEditor(); },
            .rules = DebugItemData::Stays};
}

}  // namespace
}  // namespace debug

DebugPage DebugForm::GetMainText() {
    using namespace debug;
    constexpr int kStays = DebugItemData::Stays, kPulse = DebugItemData::Pulse;
    GameForm& main = GameForm::GetInstance();
    // Serves as both step and select of its row, so left, right and the command key all flip the
    // test. That row needs kPulse, or a held key would flip it again and again.
    const auto flipFpsTest = [&main](int) { main.SetFpsTestEnabled(!main.FpsTestEnabled()); };
    const int balloons = Data::fukidashiData.Size();
    // clang-format off
    return {
        {.title = u"年", .value = [](int) { return ToText(S::Year()); }, .step = [](int step) { S::Year = std::max(S::Year() + step, 1); }},
        {.title = u"月", .value = [](int) { return ToText(CElapsedTime::GetMonth() + 1); }, .step = StepMonth},
        {.title = u"時", .value = [](int) { return ToText(CElapsedTime::GetHour()); }, .step = StepHour},
        {.title = u"ランク", .value = [](int) { return ToText(S::Rank()); }, .step = [this](int step) { StepRank(step); if (step > 0) Pop(); }},
        PurseRow(u"お金", [](int) { return YEN(S::Money()); }, 100000, AppData::AddMoney, AppData::SubMoney),
        PurseRow(u"アイデア", [](int) { return Comma(S::Idea()); }, 500, AppData::AddIdea, AppData::SubIdea),
        PurseRow(u"Kポイント", [](int) { return Comma(S::Kpoint()); }, 500, AppData::AddKPoint, AppData::SubKPoint),
        PreviewRow(),
        {.title = u"全メニュー解放。", .select = UnlockAllMenus},
        {.title = u"吹き出し : ", .subject = [balloons](int id) { return Concat(id + 1, u"/", balloons); }, .value = [](int) { return Text(u" "); }, .count = balloons},
        {.title = u"天気変更", .value = [](int id) { return port::At(PlayerData::WEATHER, id); }, .count = 4, .select = SetWeather},
        {.title = u"店舗拡張", .select = ExpandStore},
        {.title = u"ライバル店舗拡張", .select = ExpandRival},
        {.title = u"ライバル店舗閉店させる", .select = CloseRival},
        {.title = u"ライバル店舗再開店させる", .select = OpenRival},
        InfoRow(u"左ｽｸﾘｰﾝデバグ情報", 0),
        InfoRow(u"客デバグ情報", 1),
        InfoRow(u"店員デバグ情報", 2),
        InfoRow(u"建物デバグ情報", 3),
        {.title = u"ランクMAXにする (スクリプト実行なし)", .select = GoToTopRank},
        {.title = u"[ﾐﾆｹﾞｰﾑ]スクリプト実行", .select = [](int) { ScriptEvent::ExecuteScript(ScriptEvent::Line{static_cast<int>(ScriptType::MiniGameEnable)}); }, .rules = kStays},
        {.title = u"以前のハイスコア", .value = [](int) { return ToText(S::Score()); }, .select = [](int) { S::Score = 0; }, .rules = kStays},
        SeasonEventRow(u"季節ｲﾍﾞﾝﾄ大成功発生", SeasonEventData::BIGSUCCESS),
        SeasonEventRow(u"季節ｲﾍﾞﾝﾄ成功発生", SeasonEventData::SUCCESS),
        SeasonEventRow(u"季節ｲﾍﾞﾝﾄ失敗発生", SeasonEventData::FAIL),
        {.title = u"FPS ﾃｽﾄ 有効", .value = [&main](int) { return Concat(u"← ", TrueOrFalse(main.FpsTestEnabled()), u" →"); },
         .step = flipFpsTest, .select = flipFpsTest, .rules = kStays | kPulse},
        {.title = u"FPS", .value = [&main](int) { return Concat(u"← ", main.MiddleSpeedModeFps(), u" →"); },
         .step = [&main](int step) { main.SetMiddleSpeedModeFps(std::clamp(main.MiddleSpeedModeFps() + step, 1, 120)); }},
        {.title = u"全ｵﾌﾞｼﾞｪ ログ出力", .value = [](int) { return Text(u"実行"); }, .select = LogObjects, .rules = kPulse},
    };
    // clang-format on
}

}  // namespace game

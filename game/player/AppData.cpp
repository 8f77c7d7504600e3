/*
 * Keeps the player's currencies and parameters in the saved state S and turns amounts into texts.
 * Additions go through Credit, which either books them at once or queues them in PlayerData for
 * the status bar, and payments go through Debit. Paying doesn't test what is held: a caller asks a
 * Check method first, or a Demand method that also tells the player through Refuse, and then calls
 * the matching Sub method.
 */
#include "game/player/AppData.h"

#include "base/text/Language.h"
#include "framework/core/TfFormBase.h"
#include "framework/engine/TarvexEngine.h"
#include "framework/widgets/Window.h"
#include "game/data/Define.h"
#include "game/data/EventData.h"
#include "game/data/SoundDefine.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/MyConfig.h"
#include "game/shell/Util.h"
#include "game/state/S.h"

namespace game {
namespace {

// The currency is a handle to the saved value: calling it reads and assigning writes, which is why
// a const reference is enough. The sum stops at the limits of the type instead of wrapping.
std::int64_t Credit(const auto& currency, std::int64_t amount) {
    currency = port::SaturatingAdd(currency(), amount);
    return currency;
}

/// At once, or when the status bar has counted it up.
template <class Amount>
std::int64_t Credit(const auto& currency, std::int64_t amount, std::vector<Amount>& queue, bool showAnim) {
    if (!showAnim) return Credit(currency, amount);
    // The amount returned doesn't hold the queued one yet, so a Check right after this still sees
    // the old sum.
    queue.push_back(static_cast<Amount>(amount));
    return currency;
}

// Nothing stops at 0 here: paying 50 out of 30 leaves -20.
std::int64_t Debit(const auto& currency, std::int64_t amount) {
    // A negative price gives nothing.
    return Credit(currency, -std::max<std::int64_t>(amount, 0));
}

// What costs nothing can be had even with a debt, so a price of 0 passes at -20.
bool Covers(std::int64_t held, std::int64_t price) {
    return price <= 0 || held >= price;
}

}  // namespace

const int AppData::APPLI_VERSION = MyConfig::APPLI_VERSION;
// A reference to the pointer that MainScreen holds, so setting either one sets both.
MainScreen*& AppData::frmGame_ = MainScreen::Current();

void AppData::Construct() {
    // This comes first because it fills in frmBoot_, which Start is given below.
    if (MakeForms) MakeForms(*this);
    Window::DefaultFooter = 22;
    Window::ScrollExpand = 2;
    Window::ScrollOffset = -1;
    TarvexEngine::GetInstance().Start(frmBoot_);
}

int AppData::CurrentSaveSlot() {
    return S::System::CurrentSave;
}

// --- Currencies --------------------------------------------------------------------------------------------

std::int64_t AppData::AddMoney(std::int64_t add, bool showAnim) {
    return Credit(S::Money, add, PlayerData::GetInstance().offset_money_l_, showAnim);
}

std::int64_t AppData::AddIdea(std::int64_t add, bool showAnim) {
    return Credit(S::Idea, add, PlayerData::GetInstance().offset_idea_l_, showAnim);
}

std::int64_t AppData::AddKPoint(std::int64_t add, bool showAnim) {
    return Credit(S::Kpoint, add, PlayerData::GetInstance().offset_kPoint_l_, showAnim);
}

std::int64_t AppData::AddKnowledge(std::int64_t add) {
    return Credit(S::Knowledge, add);
}

std::int64_t AppData::SubMoney(std::int64_t sub) {
    // Set at every payment, whatever the price and the money left.
    PlayerData::GetInstance().flg_eventAct.Set(PlayerData::EVENT_ACT_INIT_MONEY_MINUS);
    return Debit(S::Money, sub);
}

std::int64_t AppData::SubIdea(std::int64_t sub) {
    return Debit(S::Idea, sub);
}

std::int64_t AppData::SubKPoint(std::int64_t sub) {
    return Debit(S::Kpoint, sub);
}

std::int64_t AppData::SubKnowledge(std::int64_t sub) {
    return Debit(S::Knowledge, sub);
}

std::int64_t AppData::SubExpenses() {
    return SubMoney(S::Expenses);
}

bool AppData::CheckMoney(std::int64_t price) {
    return Covers(S::Money, price);
}

bool AppData::CheckIdea(std::int64_t price) {
    return Covers(S::Idea, price);
}

bool AppData::CheckKpoint(std::int64_t price) {
    return Covers(S::Kpoint, price);
}

bool AppData::CheckKnowledge(std::int64_t price) {
    return Covers(S::Knowledge, price);
}

// Takes nothing: after true the caller still has to pay with SubMoney.
bool AppData::DemandMoney(std::int64_t price) {
    if (CheckMoney(price)) return true;
    Refuse(EventData::NOT_ENOUGH_MONEY);
    return false;
}

bool AppData::DemandIdea(std::int64_t price) {
    if (CheckIdea(price)) return true;
    Refuse(EventData::NOT_ENOUGH_IDEA);
    return false;
}

bool AppData::DemandKpoint(std::int64_t price) {
    if (CheckKpoint(price)) return true;
    Refuse(EventData::NOT_ENOUGH_POINT);
    return false;
}

void AppData::Refuse(int eventId) {
    PlaySe(SoundDefine::Warn);
    ScriptEvent::ExecEvent(eventId);
}

std::int64_t AppData::GetHighScore() {
    return S::System::Highscore;
}

void AppData::SetHighScore(std::int64_t score) {
    S::System::Highscore = score;
}

// The parameters lie next to each other in the save from SAVEI_PARAM_HEALTH on, in the order of
// the amounts. Each sum is kept within 0 to 9999: 9990 and 25 give 9999, 5 and -20 give 0.
void AppData::AddParam(std::span<const int> amounts) {
    for (int type = 0; type < Parameter::MAX_PARAM_TYPE_NUM; type++) {
        XInt& value = S::ints()[SaveData::SAVEI_PARAM_HEALTH + type];
        value = std::clamp(port::SaturatingAdd(value.Value(), port::At(amounts, type)), 0, 9999);
    }
}

// --- Amounts as texts --------------------------------------------------------------------------------------

Text AppData::CommaSeparate(std::int64_t value) {
    return Util::Comma(value);
}

Text AppData::GetYenText(std::int64_t amount) {
    return Concat(CommaSeparate(amount), Language::Japanese() ? Text(u"円") : Text(u"G"));
}

Text AppData::GetMoneyStr(std::int64_t value) {
    // 25000 gives 2 億 and 5,000 万, as ten thousand 万 make one 億. 20000 gives just 2 億, while 0
    // still gives 0 万, so the text is never empty for it.
    const std::int64_t high = value / 10000, rest = value % 10000;
    const Text upper = high > 0 ? Language::LT(u"<0>億", CommaSeparate(high)) : Text(u"");
    return high == 0 || rest != 0 ? Concat(upper, Language::LT(u"<0>万", CommaSeparate(rest))) : upper;
}

}  // namespace game

#include "base/app/ActionReplay.h"
#include "base/app/IApplication.h"
#include "base/app/dialogs/Dialog.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/io/SettingsStore.h"
#include "base/port/Config.h"
#include "base/port/UiThread.h"
#include "base/port/time/ClockTime.h"
#include "host/Web.h"
#include "online/http/AnalyticsTracker.h"
#include "online/hub/NotifyManager.h"
#include "online/hub/TarvexAccount.h"
#include "online/hub/TarvexBase.h"
#include "online/platform/Adverts.h"
#include "online/platform/Tapjoy.h"

namespace tarvex {
namespace {

class TarvexDummy : public TarvexBase {
  public:
    TarvexDummy() { LoadAppList(); }
    void Save() override {}
    void SaveAll() override {}
};

void CloseGame() {
    // Not waited for: the end of the application waits for its workers.
    RunOnUiThread(Job([] { Checked(IApplication::GetCurrentApp()).Terminate(); }), false);
}

/// False when the player gives up.
bool AwaitNetwork() {
    for (int round = 0; !TarvexBase::CheckNetwork(); round++) {
        if (round > 0) JThread::Sleep(500);
        if (!AskRetry(u"ネットワークが検出されませんでした。\n電波が無いか、通信が許可されていない可能性があ"
                      u"ります。",
                      u"Network was not detected. \nOr radio waves do not, there is a possibility that the "
                      u"communication is not permitted."))
            return false;
    }
    return true;
}

void WarnOfNumericHost(const Text& host) {
    const Text name = host.Split(u"//").back().Split(u"/").front();
    if (name.IsEmpty() || name.View().find_first_not_of(u"0123456789.:") != std::u16string_view::npos) return;
    TarvexPlugin::ShowToast(Concat(
        u"『", host, u"』は海外でブロックされる可能性があります。\n別の名前でドメインを登録しましょう。"));
}

}  // namespace

TarvexBase::~TarvexBase() {
    if (instance_ != this) return;
    instance_ = nullptr;
    OnlineServices::SetInstance(nullptr);
    ClockTime::SetServer(nullptr);
}

TarvexBase& TarvexBase::GetInstance() {
    if (instance_) return *instance_;
    static auto& dummy = *new TarvexDummy;
    return dummy;
}

void TarvexBase::BecomeInstance() {
    instance_ = this;
    OnlineServices::SetInstance(this);
    ClockTime::SetServer([] {
        const ConnectObject quietly;
        GetInstance().ConnectTime();
    });
}

// --- Init --------------------------------------------------------------------------------------------------

void TarvexBase::Init(int ver, const Text& devHost, const Text& pubHost, const std::optional<Bytes>& data,
                      int networkLevel) {
    if (init_) return;
    const bool reset = SettingsStore::GetInt(PREF_RESET) == 1;
    Finish();
    accountType_ = Undecided;
    appliVersion_ = ver;
    networkLevel_ = networkLevel;
    publicHost_ = pubHost;
    developHost_ = devHost;
    ListStartSteps();
    LoadAppList();
    // What could be read of a damaged state is kept: it must not keep the game from starting.
    if (!reset) Wire::Try(u"service state", [&] { Load(data); });

    if (!offlineMode_ && !SettleAccountType()) {
        init_ = true;
        return CloseGame();
    }
    const bool develops =
        (accountType_ == Undecided ? BuildAccountType() : accountType_.load()) == Development;
    const Text host = develops ? developHost_ : publicHost_;
    host_ = GetHttpsUrl(
        Concat(host.StartsWith(u"http") ? u"" : u"http://", host, host.EndsWith(u"/") ? u"" : u"/"));

    if (startCount_ == 0) AccessCounter(ACCESSCOUNT_COMMON, u"first_boot", 1, false);
    AccessCounter(ACCESSCOUNT_COMMON, u"boot", 1, false);
    if (startCount_ < INT32_MAX) startCount_++;
    init_ = true;
    Wire::Try(u"service state", [this] { Save(); });
    if (!reset) return;
    SettingsStore::DeleteKey(PREF_RESET);
    SettingsStore::Save();
}

void TarvexBase::ListStartSteps() {
    constexpr std::size_t kOwnSteps = 4;
    counters_.Clear();
    {
        const std::lock_guard lock(lock_);
        prgStart_ = {};
        processNow_ = 0;
        processList_.clear();
    }
    AddStartProcess(u"login", 2);
    AddStartProcess(u"applist");
    AddStartProcess(u"start");
    OnInit();
    AddStartProcess(u"end");
    const std::lock_guard lock(lock_);
    processProgressOn_ = processList_.size() != kOwnSteps;
}

TarvexBase::AccountType TarvexBase::BuildAccountType() {
    return Config::DEBUG || ActionReplay::Mode() != ActionReplay::Modes::None ? Development : Production;
}

bool TarvexBase::SettleAccountType() {
    if (accountType_ == Undecided || accountType_ == BuildAccountType()) return true;
    const auto ask = [](int type, const Text& text) { return Dialog::Ask(type, u"ﾒｯｾｰｼﾞ", text); };
    if (accountType_ == Development) {
        ask(Dialog::DIALOG_INFO, u"開発サーバーのユーザーIDです。\n開発サーバーへ接続します。");
        return true;
    }
    while (!Config::GUI_DIALOG) {  // such dialogs can't be waited for
        const int answer =
            ask(Dialog::DIALOG_YESNOCANCEL, u"本番サーバーのユーザーIDです。\n本番サーバーへ接続しますか？");
        if (answer == Dialog::BUTTON_CANCEL) return false;
        if (answer != Dialog::BUTTON_YES && answer != Dialog::BUTTON_NO) continue;
        const bool stays = answer == Dialog::BUTTON_YES;
        const Text plan = stays ? Text(u"本番サーバーへ接続します。") : Text(u"開発サーバーへ接続します。");
        if (ask(Dialog::DIALOG_YESNO, plan) != Dialog::BUTTON_YES) continue;
        if (!stays) accountType_ = Development;
        break;
    }
    return true;
}

// --- Start -------------------------------------------------------------------------------------------------

void TarvexBase::Start() {
    if (!init_) throw Exception(u"TarvexServiceが初期化されていません");
    if (start_) return;
    if (!offlineMode_) {
        bool goesOn = true;  // also when the player can't be asked
        if (networkLevel_ > NETLEVEL_LOW) Wire::Try(u"network", [&] { goesOn = AwaitNetwork(); });
        if (!goesOn) return CloseGame();
        if (Config::DEBUG) WarnOfNumericHost(publicHost_);
    }
    std::unique_lock lock(lock_);
    for (prgStart_ = {}; processNow_ < processList_.size(); processNow_++) {
        const Text name = processList_[processNow_].Name;
        lock.unlock();
        TarvexPlugin::LogAndroidOnly(u"[TarvexBase.Start] " + name);
        RunStartStep(name);
        lock.lock();
    }
}

void TarvexBase::RunStartStep(const Text& name) {
    if (name == u"login") {
        ConnectLogin(false,
                     networkLevel_ >= NETLEVEL_HIGH || (networkLevel_ == NETLEVEL_MIDDLE && !CheckNetwork()));
        SetSystemStartProgress(50);
    } else if (name == u"applist") {
        Wire::Try(u"app list", [this] { RefreshAppList(); });
        SetSystemStartProgress(100);
    } else if (name == u"start") {
        OnStart();
    } else if (name == u"end") {
        SetOnStartProgress(100);
        start_ = true;
        AnalyticsTracker::DispatchPageView();
    } else {
        OnStart(name);
    }
}

void TarvexBase::AddStartProcess(const Text& name, int taskCount, int weight) {
    const std::lock_guard lock(lock_);
    processList_.push_back({name, weight < 0 ? taskCount : weight, std::max(taskCount, 1)});
}

void TarvexBase::RaiseProgress(int which, int progress) {
    const std::lock_guard lock(lock_);
    prgStart_[which] = std::max(prgStart_[which], std::min(progress, 100));
}

int TarvexBase::GetStartProgress() const {
    const std::lock_guard lock(lock_);
    if (!processProgressOn_) return (prgStart_[0] + prgStart_[1]) / 2;
    int done = 0, total = 0;
    for (std::size_t i = 0; i < processList_.size(); i++) {
        const StartProcess& step = processList_[i];
        total += step.Weight;
        if (i <= processNow_)
            done += i < processNow_ ? step.Weight : step.TaskIndex * step.Weight / step.TaskCount;
    }
    return done * 100 / total;
}

void TarvexBase::Restart(const Text& userId) {
    const bool wasInit = init_;
    ExecuteAsyncConnects();
    Reset();
    if (!wasInit) return;
    RunOnUiThread([&] {
        start_ = init_ = login_ = false;
        {
            const std::lock_guard lock(lock_);
            userId_ = userId;
            friendId_ = u"";
        }
        flag_ = 0;
        Init(appliVersion_, developHost_, publicHost_, std::nullopt, networkLevel_);
    });
    if (Checked(IApplication::GetCurrentApp()).IsTermination()) return;
    Start();
    Save();
}

void TarvexBase::Reset() {
    RunOnUiThread([] {
        SettingsStore::SetInt(PREF_RESET, 1);
        SettingsStore::Save();
    });
}

bool TarvexBase::CheckNetwork() {
    return host::web::IsReachable();
}

void TarvexBase::SetOfflineMode(bool offline) noexcept {
    offlineMode_ = offline;
    IsUpdateAppList = IsUpdateLineup = !offline;
}

// --- What the application tells and asks -------------------------------------------------------------------

void TarvexBase::SetGameState(bool playing) {
    NotifyManager* notify = NotifyManager::GetInstance();
    if (isPlaying_.exchange(playing) == playing || !notify) return;
    if (playing)
        notify->DoCancel();
    else
        notify->DoNotify();
}

void TarvexBase::OnPause() {
    if (NotifyManager* notify = NotifyManager::GetInstance()) notify->DoNotify();
}

void TarvexBase::OnResume() {
    if (NotifyManager* notify = NotifyManager::GetInstance()) notify->DoCancel();
    if (TarvexAccount::IsOpendLoginPage) TarvexAccount::Resume();
    AnalyticsTracker::DispatchPageView();
}

void TarvexBase::UpdateNotifications() {
    if (NotifyManager* notify = NotifyManager::GetInstance()) notify->UpdateValues();
}

int TarvexBase::GetAdHeight() {
    return AdMobView::GetAdHeight();
}

void TarvexBase::DrawAdLoading(Graphics& g) {
    InterstitialAd::DrawLoading(g);
}

ITapjoy* TarvexBase::GetTapjoy() {
    return Tapjoy::GetInstance();
}

}  // namespace tarvex

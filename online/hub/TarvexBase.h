#pragma once

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "base/types/Masked.h"
#include "base/types/XString.h"
#include "framework/core/ServiceHub.h"
#include "online/http/Http.h"
#include "online/hub/AccessCounters.h"
#include "online/hub/BackupSchedule.h"
#include "online/hub/ConnectBatching.h"
#include "online/hub/ConnectQueue.h"
#include "online/hub/GameAppli.h"
#include "online/hub/GameDataRecord.h"

#include <map>
#include <mutex>

namespace tarvex {

class ITapjoy;

/// The hub of the maker's services: who the player is there, how the game starts with them, and every request
/// to their scripts. What begins with Connect or Cgi waits for the server and throws when that fails, so it
/// belongs on a worker. The files beside this one hold a section each.
class TarvexBase : public framework::ServiceHub, public std::enable_shared_from_this<TarvexBase> {
  public:
    using Body = Wire::Body;
    using Parts = Wire::Parts;

    ~TarvexBase() override;
    /// One that saves nothing stands in until there is a real one.
    static TarvexBase& GetInstance();

    // --- Life (Lifecycle.cpp) ------------------------------------------------------------------------------

    /// Without a network: the game goes on; it ends; it also ends when the server doesn't answer.
    static constexpr int NETLEVEL_LOW = 0, NETLEVEL_MIDDLE = 1, NETLEVEL_HIGH = 2;
    static constexpr Text PREF_RESET = u"_trvx_reset";

    using ServiceHub::Init;
    /// Once. `data` is what Write gave.
    void Init(int ver, const Text& devHost, const Text& pubHost, const std::optional<Bytes>& data,
              int networkLevel);
    /// Runs the steps of the start. On a worker.
    void Start() override;
    /// As another player, or a new one. On a worker.
    void Restart(const Text& userId = u"");
    /// The next Init ignores the saved state.
    static void Reset();
    void Reboot() noexcept { init_ = false; }
    void Finish() override { start_ = false; }
    void Update() override { UpdateBackupReserve(); }
    void Save() override = 0;
    void SaveAll() override = 0;

    bool IsInit() const override { return init_; }
    bool IsStart() const noexcept { return start_; }
    bool IsLogin() override { return login_; }
    static bool CheckNetwork();
    int GetStartCount() const noexcept { return startCount_; }
    int GetAppliVersion() const noexcept { return appliVersion_; }
    int GetLatestVersion() const noexcept {
        return latestVersion_ != 0 ? latestVersion_.load() : appliVersion_;
    }

    /// No request is made; each gives what it gives without a server.
    bool OfflineMode() const override { return offlineMode_; }
    /// Also the two switches below.
    static void SetOfflineMode(bool offline) noexcept;
    static inline std::atomic<bool> offlineMode_ = false, IsUpdateAppList = true, IsUpdateLineup = true;

    /// The weight is its share of the progress; -1: its number of tasks.
    void AddStartProcess(const Text& name, int taskCount = 1, int weight = -1);
    void SetSystemStartProgress(int progress) { RaiseProgress(0, progress); }
    void SetOnStartProgress(int progress) { RaiseProgress(1, progress); }
    int GetStartProgress() const override;

    void SetGameState(bool playing) override;
    bool IsGamePlaying() override { return isPlaying_; }
    void OnPause() override;
    void OnResume() override;
    void UpdateNotifications() override;
    int GetAdHeight() override;
    void DrawAdLoading(Graphics& g) override;
    Text GetHttpsUrl(const Text& url) override { return Http::GetHttpsUrl(url); }
    /// May be null.
    static ITapjoy* GetTapjoy();
    virtual bool HandleActivityResult(int /*requestCode*/, int /*resultCode*/, const Text& /*data*/) {
        return false;
    }

    // --- What is saved (State.cpp) -------------------------------------------------------------------------

    // Bits 0 to 15 go with the system record, the others with each game. UI thread.
    bool Check(int bit) const { return (flag_ & bit) != 0; }
    void On(int bit) { flag_ = flag_ | bit; }
    void Off(int bit) { flag_ = flag_ & ~bit; }

    void Load(const std::optional<Bytes>& data);
    Bytes Write() override;
    void NewGame() override { NewGame(0); }
    void NewGame(int take);
    void LoadGame(const std::optional<Bytes>& data) override;
    Bytes WriteGame() override;

    // --- The form of requests (Requests.cpp) ---------------------------------------------------------------

    /// "&name=value"; "" for an empty value.
    static Text MakeQuery(const Text& name, const Text& value);
    static Text MakeQuery(const Text& name, int value) { return MakeQuery(name, ToText(value)); }
    /// The script with all these pairs.
    static Text MakeScript(const Text& script, std::initializer_list<std::pair<Text, Text>> pairs);
    Text MakeUrl(const Text& script, const Body& body = {});
    static Text MakeUrl(TarvexBase* service, int version, const Text& userId, const Text& host,
                        const Text& script, const Body& body);
    /// With its query readable again.
    static Text DecodeUrl(const Text& url);
    /// What the server logs of a script; -1 is the usual level.
    void SetLogLevel(const Text& script, int send, int recv, int query);

    /// Sends what MakeUrl has made.
    Parts HttpConnect(const Text& url, const Body& send, const Http::Options& options);
    /// With autoLogin it logs in first if need be, and sends what waits afterwards. A null script does only
    /// that.
    static Parts Connect(const Text& script, const Body& send, bool split, bool autoLogin);
    static Bytes Connect(const Text& script, const Body& send = {});
    static Parts Connect(const Text& script, std::same_as<bool> auto split) {
        return Connect(script, {}, split, true);
    }
    /// To another host, as nobody. None without a script.
    static std::optional<Bytes> SConnect(const Text& host, const Text& script, const Body& send);
    std::vector<Text> ConnectGift(const Text& code);

    /// Hides a text in the sources: numbers between commas, in debug builds only.
    static Text Encode(const Text& text);
    static Text Decode(std::span<const int> numbers);

    // --- Login and counters (Login.cpp) --------------------------------------------------------------------

    static constexpr int ACCESSCOUNT_COMMON = AccessCounters::Common, ACCESSCOUNT_USER = AccessCounters::User;

    /// False for a failure that the network level lets pass, unless it is enforced.
    virtual bool ConnectLogin(bool enforce, bool retry);
    /// The lines of the reply.
    std::vector<Text> CgiLogin(const Text& userid, const Text& c, const Text& pkg, const Text& r,
                               bool retry = false);
    void AccessCounter(int type, const Text& name, std::int64_t up = 1, bool save = true);
    virtual void ConnectAccessCounter();
    void ConnectTime();
    Text CgiTime();
    void ConnectVersion();
    Text CgiVersion();

    Text GetUserId() const;
    Text GetFriendId() const;
    /// -1 without one.
    int GetUserIdInt() const;
    int GetFriendIdInt() const;
    bool CheckUserId() const { return !GetUserId().IsEmpty(); }
    bool CheckFriendId() const { return !GetFriendId().IsEmpty(); }
    int GetPackageId() const noexcept { return pkgId_; }
    // What the server has added to its reply; "" and 0 beyond that.
    int GetArgumentsNum() const;
    Text GetArgument(int index) const;
    int GetArgumentInt(int index) const;

    // --- Requests that can wait (Queue.cpp) ----------------------------------------------------------------

    /// Tried so many times within so many days, also in later runs; -1: without that limit.
    static void ConnectAsync(const Text& cgi, const Body& send, int count = 2, int day = 1);
    /// Sends them up to the first failure, unless another thread is at it.
    void ExecuteConnectTask();
    void ExecuteAsyncConnects() override;
    int GetAsyncConnectNum() override;

    /// While it lives, the requests of its thread go through it, and never ask the player to try again.
    class [[nodiscard]] ConnectObject : public HttpObject {
      public:
        ConnectObject() : HttpObject(false), outer_(std::exchange(current_, this)) {}
        ~ConnectObject() { current_ = outer_; }

      private:
        friend class TarvexBase;
        static inline thread_local ConnectObject* current_ = nullptr;
        ConnectObject* outer_;
    };
    static ConnectObject ReadyConnection() { return {}; }

    // --- Shared rows of the players (GameData.cpp). A null table is the usual one. -------------------------

    using Records = std::vector<GameDataRecord>;
    /// Writes and reads; the result is in the same order.
    Records ConnectGameData(const Text& tbname, const Records& dataList);
    GameDataRecord ConnectGameData(const Text& tbname, const GameDataRecord& gameData) {
        return ConnectGameData(tbname, Records{gameData}).front();
    }
    std::vector<int> ConnectGameDataNumbers(const Text& tbname);

    static constexpr std::int64_t kNoValue = INT64_MIN;
    struct Search {
        Text tbname{}, get{}, where{}, order{};
        Text column{};  // with it, rows around a value between low and high
        std::int64_t value = kNoValue, low = 0, high = 0;
        Text count{};
        int logic = 0;
    };
    Records ConnectGameDataSearch(const Search& search);
    struct Ranking {
        Text tbname{}, friendId{}, get{}, where{}, column{}, top{};
        bool self = false;
        Text order{};
    };
    /// The best rows, and those around the player; each has its "_rank".
    std::array<Records, 2> ConnectGameDataRanking(const Ranking& ranking);
    static Text CorrectGetGameData(const Text& get);
    static Text CorrectWhereGameData(const Text& where);

    /// -1 unknown, 0 plain, 1 text, 2 binary.
    static int GetColumnType(const Text& table, const Text& column);
    static std::optional<Bytes> ToDBValue(const Text& table, const Text& name,
                                          const std::optional<Bytes>& value);
    static std::optional<Bytes> FromDBValue(const Text& table, const Text& name,
                                            const std::optional<Bytes>& value);

    // --- The routine requests of a run, fetched at once (Requests.cpp) -------------------------------------

    /// Asks for all that was recorded last time. An entry is a regular expression, perhaps after a key and a
    /// TAB; bit 0 of the key keeps a request also through a run that doesn't make it.
    void StartConnectBatching(const std::vector<Text>& extCgiList = {});
    void EndConnectBatching() { batching_.End(); }
    /// Records it, and gives the reply that is held for it, once.
    std::optional<Parts> RegistConnectBatching(const Text& url, const Body& send, bool check,
                                               bool split = false);
    Parts CgiBatch(ByteView post);

    // --- Scores, moves, messages and language packs (Scripts.cpp) ------------------------------------------

    std::optional<Bytes> ConnectRegistScore(const Text& m, const Text& s, const Text& r, const Text& all);
    std::optional<Bytes> ConnectGetScore(const Text& m);
    std::optional<Bytes> ConnectRanking(const Text& m, const Text& r, const Text& p);

    static constexpr int MIGRATION_NONE = -1, MIGRATION_START = 0, MIGRATION_COMPLETE = 1;
    /// Leaves the data for another device, which needs the reply as its password.
    Text ConnectMigrationStart(ByteView data);
    std::optional<Bytes> ConnectMigrationRead(const Text& pw);
    int ConnectMigrationComplete(const Text& pw) { return AskMigration(u"complete", pw); }
    int ConnectMigrationCancel(const Text& pw) { return AskMigration(u"cancel", pw); }
    int ConnectMigrationState(const Text& pw) { return AskMigration(u"state", pw); }
    std::int64_t ConnectMigrationCheck(const Text& pw, int backUserid);

    void ConnectNotificationRegist(const Text& gcmId);
    void ConnectNotificationSend(const Text& friendId, const Text& text, const Text& key);

    /// True when the service wants that file.
    bool ConnectLangPackCheck(const Text& file, int ver, int hash);
    void ConnectLangPackSet(const Text& file, int ver, int hash, const Text& data);
    /// A null toLang is the device's.
    Parts ConnectLangPackLib(const Text& fromLang = nullptr, const Text& toLang = nullptr);
    /// Opens their page in the browser.
    void ConnectLangPackWeb(const Text& file, const Text& copyFile);

    // --- Copies of the save (Backup.cpp) -------------------------------------------------------------------

    using BackupDelegate = BackupSchedule::Delegate;
    /// Every three to seven days, or every so many milliseconds.
    void SetBackupMethod(BackupDelegate method);
    void SetBackupMethod(BackupDelegate method, std::int64_t autoBackupInterval) {
        backup_.SetMethod(std::move(method), autoBackupInterval);
    }
    static bool IsAutoBackup() { return BackupSchedule::IsAuto(); }
    static void SetAutoBackup(bool on) { BackupSchedule::SetAuto(on); }
    /// False when there was nothing to upload.
    bool BackupUpload();
    static void BackupUploadReserve() { BackupSchedule::ReserveNow(); }
    void UpdateBackupReserve();
    /// 0: never.
    static std::int64_t GetLastBackupTime() { return BackupSchedule::GetLastTime(); }
    Text ConnectSaveServer();
    void ConnectSaveSet(ByteView data);
    /// "ZIP" and the compressed data, where that is shorter.
    static Bytes Compress(ByteView data, int verify);
    static Bytes Expand(ByteView data);

    // --- Support (Support.cpp) -----------------------------------------------------------------------------

    struct SpTask {
        Text File;
        Bytes Data;
        int Position = 0;
    };
    static Text URL_SP();
    void SpOut(Progress& progress, ByteView data, const Text& name, const Text& infomation,
               const std::exception_ptr& error) override;
    Bytes SpIn(Progress& progress, const Text& code) override;
    // Without telling how far they are
    void SpOut(ByteView data, const Text& name, const Text& infomation, const std::exception_ptr& error) {
        Progress progress;
        SpOut(progress, data, name, infomation, error);
    }
    Bytes SpIn(const Text& code) {
        Progress progress;
        return SpIn(progress, code);
    }
    std::vector<SpTask> MakeSendDataTask(ByteView data, const Text& infomation,
                                         const std::exception_ptr& error);

    // --- The maker's other games (AppList.cpp) -------------------------------------------------------------

    static constexpr Text APPLIST_RESOURCE = u"applist.txt", APPLIST_FILE = u"app/list.bin";
    /// The newer of the packaged and the stored list.
    void LoadAppList();
    std::optional<Bytes> ConnectAppList(int localFileDate);
    std::vector<GameAppli> GetAppList(bool languageOnly, bool releaseOnly);
    Text GetCommonServer() const;
    /// The list and its time; no parts when there is no newer one.
    Parts ConnectLineupList(const Text& time);
    Parts ConnectLineupImage(const Text& files);

  protected:
    TarvexBase() = default;
    /// From now on it is the hub of this run.
    void BecomeInstance();
    static inline TarvexBase* instance_ = nullptr;

    /// May add steps to the start.
    virtual void OnInit() {}
    virtual void OnStart() {}
    virtual void OnStart(const Text& /*processName*/) {}
    // A derived class appends its own to the state and to each game.
    virtual void OnLoad(InputStream& /*stream*/) {}
    virtual void OnWrite(OutputStream& /*stream*/) {}
    virtual void OnNewGame(int /*take*/) {}
    virtual void OnLoadGame(InputStream& /*stream*/) {}
    virtual void OnWriteGame(OutputStream& /*stream*/) {}

    virtual Text Proc_changeUrl(const Text& url, const Text& /*cgi*/) { return url; }
    // Around the request of the login
    virtual void OnPreConnection(Text& /*url*/, std::optional<Bytes>& /*send*/) {}
    virtual void OnPostConnection(const Text& /*url*/, const Body& /*send*/, ByteView /*recv*/) {}
    /// After each request with autoLogin: sends what has waited for one.
    virtual void Connected(const Text& cgi, const Body& send, bool split);

  private:
    enum AccountType { Undecided = -1, Development, Production };
    struct StartProcess {
        Text Name;
        int Weight, TaskCount, TaskIndex = 0;
    };

    static AccountType BuildAccountType();
    /// False when the developer has cancelled.
    bool SettleAccountType();
    void ListStartSteps();
    void RunStartStep(const Text& name);
    void RaiseProgress(int which, int progress);
    void AdvanceLogin(int task);
    void TakeLoginReply(const std::vector<Text>& lines);
    Text AskPlainly(const Text& script);
    std::optional<Bytes> ConnectUnlessOffline(const Text& script, const Body& send = {});
    int AskMigration(const Text& mode, const Text& pw);
    void RefreshAppList();

    // Set by Init
    Text host_, publicHost_, developHost_;
    int appliVersion_ = 0, networkLevel_ = NETLEVEL_LOW, startCount_ = 0;

    std::atomic<bool> init_ = false, start_ = false, login_ = false, isPlaying_ = false;
    std::atomic<int> latestVersion_ = 0, pkgId_ = -1, accountType_ = Undecided;
    XInt flag_ = 0;

    /// For the fields down to the next empty line. Never held during a request or a wait for the UI thread.
    mutable std::mutex lock_;
    XString userId_ = u"", friendId_ = u"";
    std::vector<Text> arguments_;
    std::map<Text, int> cgiLogLevel_;
    std::vector<StartProcess> processList_;
    std::size_t processNow_ = 0;
    bool processProgressOn_ = false;
    std::array<int, 2> prgStart_{};
    Text gcmId_;
    GameAppliList appList_{0};

    AccessCounters counters_;
    ConnectQueue connectTaskList_;
    ConnectBatching batching_;
    BackupSchedule backup_;
    Gate loggingIn_, counting_;
};

}  // namespace tarvex

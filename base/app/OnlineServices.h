#pragma once

#include "base/port/Core.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace tarvex {

class Graphics;

/// What the application frame asks of the online services, which register themselves. Without them all of it
/// is idle.
class OnlineServices {
  public:
    OnlineServices() = default;
    OnlineServices(const OnlineServices&) = delete;
    OnlineServices& operator=(const OnlineServices&) = delete;
    virtual ~OnlineServices() = default;

    static OnlineServices& GetInstance();
    /// Null for none. The owner takes it away before it goes.
    static void SetInstance(OnlineServices* services) noexcept;

    // The service hub

    virtual void Setup() {}
    /// Once a frame.
    virtual void Update() {}
    virtual void Finish() {}
    virtual void Save() {}
    virtual void SaveAll() {}
    enum Reserve { None, SaveState, SaveEverything };
    /// A save that the form manager runs at the end of its update, while that is enabled.
    int reserveSave = None;
    bool reserveSaveEnable = false;
    virtual void OnSaveGameBegin() {}
    virtual void OnSaveGameEnd() {}

    virtual void SetGameState(bool /*playing*/) {}
    virtual bool IsGamePlaying() { return false; }

    virtual bool IsLogin() { return false; }
    virtual int GetAsyncConnectNum() { return 0; }
    /// Sends the queued requests. On a worker.
    virtual void ExecuteAsyncConnects() {}
    /// The address as the settings want it: secure, unless a local server is configured.
    virtual Text GetHttpsUrl(const Text& url) { return url; }

    // The application goes to the background, comes back, and takes what was received meanwhile

    virtual void OnPause() {}
    virtual void OnResume() {}
    virtual void UpdateNotifications() {}

    /// Of the banner, in the pixels that are drawn.
    virtual int GetAdHeight() { return 0; }
    /// The countdown or the loading notice of a full-screen advert.
    virtual void DrawAdLoading(Graphics& /*g*/) {}
};

/// Leaderboards and achievements of the platform.
class GameServices {
  public:
    virtual ~GameServices() = default;

    static GameServices& GetInstance();
    static void SetInstance(GameServices* services) noexcept;

    virtual bool IsLogin() { return false; }

    virtual int GetLeaderboardsNum() { return 0; }
    /// Empty when it is unknown or switched off.
    virtual Text GetLeaderboardKey(int /*leaderboard*/) { return u""; }
    virtual void ShowLeaderboards() {}
    virtual bool StartRankingLoad() { return false; }
    /// -1 while it loads; positive when it is loaded; -3 the platform is too old, -4 not registered, -5 not
    /// running.
    virtual int IsEndRankingLoad() { return 0; }
    virtual Text GetResultRankingLoad() { return u""; }
    virtual void SendScore(int /*leaderboard*/, std::int64_t /*score*/) {}

    virtual int GetAchievementsNum() { return 0; }
    virtual Text GetAchievementKey(int /*achievement*/) { return u""; }
    virtual void ShowAchievements() {}
    virtual void LoadAchievements() {}
    virtual void UnlockAchievement(int /*achievement*/, int /*progress*/, bool /*checkOnetime*/) {}
    virtual void ResetAchievements() {}

    virtual void SetTrophies(int /*trophyMax*/) {}
    virtual void InitialiseTrophies() {}
};

}  // namespace tarvex

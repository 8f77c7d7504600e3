#pragma once

#include "game/Prelude.h"
#include "online/client/TfNotify.h"
#include "online/client/TfTarvexService.h"
#include "online/hub/FriendData.h"
#include "online/hub/LineupManager.h"

namespace game {

class MyFriend : public FriendData {
  public:
    static MyFriend& GetInstance();
    /// The game pays none.
    void PlayBonus(int /*bonus*/) override {}
};

/// The game schedules no notifications.
class MyNotify : public TfNotify {
  public:
    static MyNotify& GetInstance() { return dynamic_cast<MyNotify&>(Checked(NotifyManager::GetInstance())); }
};

class MyLineup : public LineupManager {
  public:
    static MyLineup& GetInstance();
    using LineupManager::Start;
    void Start() { Start(1); }
};

/// The game's client of the services. It saves the friends and the line-up in place of the framework's
/// records, so gifts that haven't been shown aren't saved with a game.
class TarvexService : public TfTarvexService {
  public:
    static TarvexService& GetInstance() {
        return dynamic_cast<TarvexService&>(TfTarvexService::GetInstance());
    }

    void Save() override;
    void SaveAll() override;
    void ShowLanguageForm() override;

    MyFriend friend_;
    MyLineup lineup;

  protected:
    void OnInit() override;
    void OnLoad(InputStream& stream) override;
    void OnWrite(OutputStream& stream) override;
    void OnNewGame(int take) override { friend_.NewGame(take); }
    void OnLoadGame(InputStream& stream) override;
    void OnWriteGame(OutputStream& stream) override;
    void OnPreConnection(Text& url, std::optional<Bytes>& send) override;
};

}  // namespace game

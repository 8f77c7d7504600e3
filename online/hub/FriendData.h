#pragma once

#include "base/io/Property.h"
#include "base/port/Core.h"

#include <optional>
#include <vector>

namespace tarvex {

class Graphics;

/// Another player, as the server tells of them.
struct Friend {
    static constexpr int STATE_APPLY = 1, STATE_APPLY_WAIT = 2, STATE_FRIEND = 3;

    Friend() = default;
    /// "id|name|state|minute|updated", which may end after any of these.
    explicit Friend(const Text& record);
    explicit Friend(ByteView record);
    Friend(const Text& friendId, const Text& name, int state, int minute, int updated);

    XString friendId_;
    XString name_ = u"";  // ends with the mark of a text that isn't translated
    XInt state_ = STATE_APPLY;
    XInt minute_ = 0;  // played
    XInt updated_ = 0;
};

/// What was last seen of a friend.
struct FriendPlayTimeData {
    XString friendId_;
    XInt minute_, state_;  // -1: no friend any more
};

/// The player's friends, and the bonus that grows with their time of play. Requests block: one worker at a
/// time.
class FriendData {
  public:
    enum { FRISAVEP_END };
    enum {
        FRISAVEI_FLAG,
        FRISAVEI_MINUTE_MY,
        FRISAVEI_MINUTE_PREVIOUS,
        FRISAVEI_MINUTE_DIFF,  // not paid out yet
        FRISAVEI_MINUTE_TOTAL,
        FRISAVEI_SAVE_VERSION,
        FRISAVEI_END
    };
    enum { FRISAVEL_END };
    enum { FRISAVES_FRIEND_NAME, FRISAVES_END };
    enum { FRISAVEB_FRIEND_HISTORY, FRISAVEB_NEW_FRIEND, FRISAVEB_END };
    static constexpr int FRISAVE_FLAG_ABOUT_FRIEND = 1;

    FriendData(const FriendData&) = delete;
    FriendData& operator=(const FriendData&) = delete;
    virtual ~FriendData();
    /// Null until the game has made its own.
    static FriendData* GetInstance() noexcept { return instance_; }

    /// These two have no effect.
    static void Init() {}
    static void UpdatePlayTime() {}

    void Load(ByteView data);
    Bytes Write();
    // A game has nothing of it but the two flags.
    void InitializeData() noexcept { alreadyCheckPlayTimeBonus_ = alreadyCheckNewFriendBonus_ = false; }
    void NewGame(int /*take*/) noexcept { InitializeData(); }
    void LoadGame(ByteView /*data*/) noexcept { InitializeData(); }
    static Bytes WriteGame() { return {}; }

    bool CheckRegistFriend() const { return !GetFriendName().IsEmpty(); }
    Text GetFriendName() const { return friSave_.strs[FRISAVES_FRIEND_NAME]; }
    void SetFriendName(const Text& name) { friSave_.strs[FRISAVES_FRIEND_NAME] = name; }
    static Text GetFriendID();
    /// -1: of any length.
    static bool IsEffectiveRegistName(const Text& name, int max = -1);

    /// -1: without the time played.
    static void CgiRegistFriend(const Text& name, int minute);
    /// Also fills applyList_.
    virtual const std::vector<Friend>& CgiGetFriendList();
    // These throw until the player has a name.
    std::optional<Friend> CgiSearchFriend(const Text& friendId);
    void CgiApplyFriend(const Text& friendId);
    void CgiApproveFriend(const Text& friendId);
    void CgiRefuseFriend(const Text& friendId);
    std::optional<Friend> CgiRandomFriend();

    /// Fetches the lists, counts the minutes that friends have played since, and saves.
    void RefreshFriendList();
    /// That has met somebody new.
    bool IsFriendDataUpdated() const noexcept { return friendDataUpdated_; }
    bool UpdateRandomFriend();
    bool ExistRandomFriend() const noexcept { return randomFriend_.has_value(); }
    const std::optional<Friend>& GetRandomFriend() const noexcept { return randomFriend_; }

    int GetPlayBonus() const;
    virtual void PlayBonus(int bonus) = 0;

    /// The texts for mails, in the player's language.
    void ChooseInvitations();
    static void ActionSendMail(const Text& subject, const Text& text);
    /// From the first colour down to the second in bands of four rows; sy: the row of a taller one to go on
    /// with.
    static void DrawGradation(Graphics& g, int dx, int dy, int sx, int sy, int w, int h, int sr, int sg,
                              int sb, int dr, int dg, int db);

    int FRIEND_MAX = 5, PLAY_BONUS_INTERVAL_MINUTE = 40, PLAY_BONUS_MAX = 20, PLAY_NEW_FRIEND_BONUS = 7;
    // For mails; <0> is the player's id.
    Text INTRODUCTION_APPLY_SUBJECT, INTRODUCTION_APPLY_TEXT, INTRODUCTION_SUBJECT, INTRODUCTION_TEXT;
    SecureProperty friSave_;
    std::vector<Friend> friendList_, applyList_;
    std::vector<Friend> newFriendList_;  // in the order they were first met
    std::vector<FriendPlayTimeData> friendHistory_;
    bool alreadyCheckPlayTimeBonus_ = false, alreadyCheckNewFriendBonus_ = false;

  protected:
    FriendData();

  private:
    Bytes AskAbout(const Text& script, const Text& friendId, const Text& max = nullptr) const;
    /// The minutes that are new.
    int NoteInHistory(const Friend& other);
    void UpdateHistory();

    static inline FriendData* instance_ = nullptr;
    std::optional<Friend> randomFriend_;
    bool friendDataUpdated_ = false;
};

}  // namespace tarvex

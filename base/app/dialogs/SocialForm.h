#pragma once

#include "base/app/dialogs/DialogForm.h"
#include "base/app/dialogs/LibraryFormBase.h"

namespace tarvex {

class Image;

/// The menu of the platform's leaderboards and achievements.
/// Nothing in this game uses it.
class SocialForm : public LibraryFormBase {
  public:
    static constexpr int STATE_MAINSELECT = 0, STATE_LEADERBOARD = 1, STATE_ACHIEVEMENT = 2;
    static constexpr int STATE_LEADERBOARD_RECV = 3;

    enum Menu {
        MENU_SHOW_SCORES,
        MENU_LOAD_SCORES,
        MENU_SEND_SCORE,
        MENU_SHOW_ACHIEVEMENTS,
        MENU_LOAD_ACHIEVEMENT,
        MENU_UNLOCK_ACHIEVEMENT,
        MENU_RESET_ACHIEVEMENT,
        MENU_MAX
    };

    SocialForm() : LibraryFormBase(FORMID_SOCIAL) {}

    void SetState(int state);
    /// A player is signed in to the service.
    static bool IsLogin();
    static bool IsEnabledMenu(int menuIndex);
    /// The service's key of the leaderboard or the achievement that an entry is for, or null.
    Text GetMenuStringID(int menuIndex) const;
    /// Tells the player to sign in.
    static Ref<DialogForm> MakeInductionDialog();

    Text ClassName() const override { return u"SocialForm"; }
    Text ToString() const override { return Concat(u"SocialForm:", state_); }
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;
    bool Finish() override;

    /// The image centred on the place, larger and brighter with the focus.
    static void DrawButtonImage(Graphics& g, const Ref<Image>& img, int buttonX, int buttonY, int buttonW,
                                int buttonH, bool focus);

  private:
    void UpdateMenu();
    void Choose();
    void ShowRanking(int code);
    void DrawMenu(Graphics& g);
    void DrawMenuEntry(Graphics& g, int i, int x, int y);
    void DrawList(Graphics& g);

    int state_ = -1;
    int selectLDB_ = 0, selectACV_ = 0;
    Ref<DialogForm> dialogForm_;
};

}  // namespace tarvex

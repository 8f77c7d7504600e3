#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

/// A message above its buttons.
class SubFormDialog : public SubFormEx {
  public:
    static constexpr int kYesButton = 4, kNoButton = 6;

    explicit SubFormDialog(Text msg = u"");

    bool HasLeftButton() const { return buttons_ > 0; }
    bool HasRightButton() const { return buttons_ > 1; }
    int GetLeftButtonX() const { return HasRightButton() ? 18 : 71; }

    Text msg_, leftBtn_ = u"はい", rightBtn_ = u"いいえ";
    int buttons_ = 2;
};

/// A question. Its result is 0 for yes, 1 for no, and -1 when the player went back:
/// `Push(SubFormDialogSub::MakeDialog(u"…"), [this](TfFormBase& answer) { if (answer.result_ == 0) … });`
class SubFormDialogSub : public SubFormDialog {
  public:
    enum Buttons { None, YesNo, OK, Yes };

    explicit SubFormDialogSub(const Text& msg, Buttons button = YesNo);
    /// The text is translated when it is drawn.
    static Ref<SubFormDialogSub> MakeDialog(const Text& text, Buttons button = YesNo);
    /// Whether to quit.
    static Ref<SubFormDialogSub> MakeEndDialog();
    void InitDialog(const Text& text, Buttons button);

    bool Update() override;
    bool OnTouch(Key::ID keyId) override;
    void Leave() override;

    /// It only asks how something goes on that the player has done: unless he answers before the program
    /// ends, it goes on.
    bool isYesAtEnd_ = false;
};

/// A notice with one button.
class SubFormDialogOKSub : public SubFormDialogSub {
  public:
    explicit SubFormDialogOKSub(const Text& msg, Buttons button = OK);
    static Ref<SubFormDialogOKSub> MakeOKDialog(const Text& text);
    /// The message of a failure: what, and why. Logs it, too.
    static Text Explain(const Text& failure, const std::exception& error);

    bool OnTouch(Key::ID keyId) override;
};

/// Saves the game into its slot, tells how that went, and closes.
class SubFormDialogSaveSub : public SubFormDialogSub {
  public:
    explicit SubFormDialogSaveSub(const Text& msg = u"ゲームセーブ中");
    static Ref<SubFormDialogSaveSub> MakeSaveDialog();

    bool Update() override;

  private:
    void Save();

    bool isSaved_ = false;
};

}  // namespace game

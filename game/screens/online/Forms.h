#pragma once

#include "game/screens/base/MyFormBase.h"
#include "online/client/LanguageForm.h"

namespace game {

/// Tells of a failure in one of the game's own dialogs.
class HttpForm : public tarvex::framework::HttpForm {
  public:
    using tarvex::framework::HttpForm::HttpForm;
    void ShowError(const Text& error) override;
};

class LanguageForm : public tarvex::framework::LanguageForm {
  public:
    using tarvex::framework::LanguageForm::LanguageForm;

  protected:
    Ref<tarvex::framework::HttpForm> MakeHttpForm() const override {
        return Make<game::HttpForm>(nullptr, nullptr);
    }
    Ref<tarvex::framework::LanguageForm> MakeAnother(Mode mode) const override {
        return Make<LanguageForm>(mode);
    }
};

/// Lets the player type one text, which its opener reads when it has closed.
/// Nothing in this game uses it.
class KeyboardForm : public MyFormBase {
  public:
    static constexpr int FORMID_KEYBOARD = 910;

    KeyboardForm() : MyFormBase(FormStyles::Dialog) {}
    static Ref<KeyboardForm> MakeKeyboardForm(int inputID, const Text& title, const Text& text,
                                              int maxLength);

    Text ClassName() const override { return u"KeyboardForm"; }
    bool Init() override;
    bool Update() override;

    int inputID_ = -1;  // the opener's tag
    Text resultText_;   // the default text when the player went back
    bool isChange_ = false;

  private:
    Text title_, text_;
    int maxLength_ = 0;
    bool started_ = false;
};

}  // namespace game

#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

/// It shows the settings as the system's record has them.
class SubFormSetting : public SubFormEx {
  public:
    SubFormSetting();

    /// Whether the choice of that key is the present one.
    static bool IsChosen(CUSTOM_KEY_ID keyId);
    template <CUSTOM_KEY_ID KeyId>
    int GetHighlight() const {
        return IsChosen(KeyId) ? 255 : 0;
    }
    bool IsOpenHighSpeed() const;
    int GetBgmVol() const;
    int GetSeVol() const;

    Text explain = u"";
};

/// A change takes effect at once, and is written when the screen closes.
class SubFormSettingSub : public SubFormSetting {
  public:
    bool Init() override;
    bool OnClick(Key::ID keyId) override;
    bool OnTouch(CUSTOM_KEY_ID keyId) override;
    void OnFinish() override;

  private:
    /// For a kind of touch value.
    void SetExplainText(int kind);
};

}  // namespace game

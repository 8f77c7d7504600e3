#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormSlotSelect : public SubFormEx {
  public:
    SubFormSlotSelect();

    int GetSlotNumber() const { return slotNum_ + 1; }

    int slotNum_ = 0;
    bool showWindow_ = true;
};

/// Continue, begin anew or delete. For an empty slot it shows nothing, and goes on to the new game.
class SubFormSlotSelectSub : public SubFormSlotSelect {
  public:
    explicit SubFormSlotSelectSub(int slotNum);

    bool Update() override;
    bool OnTouch(Key::ID keyId) override;
    void OnFinish() override;

  private:
    Text GetOverwriteQuestion() const;
    /// `onYes` runs in this screen's next update.
    void Confirm(const Text& question, void (SubFormSlotSelectSub::*onYes)());
    void Delete();
    void AskForCarryOver();
    void StartNewGame(bool useSecondData);
    void BackToSlots(const Text& failure = nullptr);

    bool isDataExist_, isStarted_ = false;
};

}  // namespace game

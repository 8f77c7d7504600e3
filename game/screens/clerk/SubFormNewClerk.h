#pragma once

#include "game/screens/base/Notice.h"

namespace game {

class SubFormNewClerk : public SubFormEx {
  public:
    SubFormNewClerk();

    int GetStoreFront() const;
    void OnDrawClerks(const OnDrawData& d);

    Text clerkName_, storeName_;
    int mapId_ = 0, clerkId_ = -1;
    std::vector<int> decoClerkId_;  // who applaud: the first on the left, the second on the right
};

/// Welcomes a clerk who has been hired.
class SubFormNewClerkSub : public Notice<SubFormNewClerk> {
  public:
    SubFormNewClerkSub() = default;
    SubFormNewClerkSub(int mapId, int clerkId);

    bool OnClick(Key::ID keyId) override;

  private:
    static constexpr int FIXED_SPAN = 60;
};

}  // namespace game

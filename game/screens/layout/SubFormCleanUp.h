#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormCleanUp : public SubFormEx {
  public:
    SubFormCleanUp();

    virtual void OnDrawClerk(const OnDrawData& /*data*/) {}

    Text itemName_ = u"";
};

/// After a cleaning tool was bought from the peddler: one of the clerks shows it. Any touch closes it.
class SubFormCleanUpSub : public SubFormCleanUp {
  public:
    explicit SubFormCleanUpSub(int itemId);

    bool OnClick(Key::ID keyId) override;
    void OnDrawClerk(const OnDrawData& data) override;

  private:
    int clerkId_ = -1, uniform_ = -1;
};

}  // namespace game

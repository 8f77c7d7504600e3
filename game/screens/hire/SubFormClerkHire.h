#pragma once

#include "game/screens/base/SubFormEx.h"

#include <array>

namespace game {

class ClerkData;

class SubFormClerkHire : public SubFormEx {
  public:
    SubFormClerkHire();

    virtual void OnDrawClerk(const OnDrawData& /*data*/) {}

    Text clerkName_ = u"0", contractText_ = u"0", salaryText_ = u"0";
    Color contractColor_{0, 0, 0};
    std::array<int, 3> params_{};  // stamina, will, development
};

/// Offers a clerk. With the result 0 the fee has been paid, and the opener puts the clerk into the store.
class SubFormClerkHireSub : public SubFormClerkHire {
  public:
    explicit SubFormClerkHireSub(ClerkData& clerk) : clerk_(clerk) {}

    bool Init() override;
    bool OnTouch(Key::ID keyId) override;
    void OnDrawClerk(const OnDrawData& data) override;

  private:
    void Hire();

    ClerkData& clerk_;
};

}  // namespace game

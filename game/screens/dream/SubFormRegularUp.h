#pragma once

#include "game/screens/base/SubFormEx.h"

#include <array>

namespace game {

class SubFormRegularUp : public SubFormEx {
  public:
    enum TimeLineEventId { END, START };

    SubFormRegularUp();

    virtual void OnDrawCustomer(const OnDrawData&) {}

    Text charaName_ = u"0";
    std::array<Text, 2> conditionText_;
};

/// A customer has become a regular. The second tap closes it.
class SubFormRegularUpSub final : public SubFormRegularUp {
  public:
    /// It names nobody for a customer who hasn't been found.
    explicit SubFormRegularUpSub(int customerId = -1);

    bool OnClick(Key::ID keyId) override;
    void OnDrawCustomer(const OnDrawData& data) override;

  private:
    int customerId_ = 0;
};

}  // namespace game

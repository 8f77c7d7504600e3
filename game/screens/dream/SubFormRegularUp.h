#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/screens/dream/Thanks.h"

#include <array>

namespace game {

class SubFormRegularUp : public SubFormEx {
  public:
    enum TimeLineEventId { END, START };

    SubFormRegularUp();

    virtual void OnDrawCustomer(const OnDrawData&) {}

    Text charaName_ = u"0";
    Text words_ = u"", gift_ = u"";
    bool speaks_ = false, hasGift_ = false;
    std::array<Text, 2> conditionText_;
};

/// A customer has become a regular. After a tap it says why and gives its present, and the next one closes.
class SubFormRegularUpSub final : public SubFormRegularUp {
  public:
    /// It names nobody for a customer who hasn't been found.
    explicit SubFormRegularUpSub(int customerId = -1, int talkId = -1);

    bool OnClick(Key::ID keyId) override;
    void OnFinish() override { thanks_.Receive(); }
    void OnDrawCustomer(const OnDrawData& data) override;

  private:
    void Speak();

    int customerId_ = 0;
    Thanks thanks_;
};

}  // namespace game

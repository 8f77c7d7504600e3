#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/screens/dream/Thanks.h"

#include <array>

namespace game {

class ProductData;

class SubFormRegularUp : public SubFormEx {
  public:
    enum TimeLineEventId { END, START };

    SubFormRegularUp();

    virtual void OnDrawCustomer(const OnDrawData&) {}

    Text charaName_ = u"0";
    Text words_ = u"", gift_ = u"";
    bool speaks_ = false, hasGift_ = false;
    std::array<Text, 2> conditionText_;
    bool hasIdea_ = false;  // in place of the conditions
    std::array<int, 3> ideaImgs_{};
    std::array<Text, 3> ideaNames_;
};

/// A customer has become a regular. After a tap it says why, gives its present and has an idea for a special
/// rack, and the next one closes.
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
    std::vector<const ProductData*> idea_;
    Thanks thanks_;
};

}  // namespace game

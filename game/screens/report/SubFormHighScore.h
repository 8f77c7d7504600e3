/*
 * Splits the score screen into a base class, with the values and empty draw hooks, and a final
 * class that fills and draws them.
 */
#pragma once

#include "game/screens/base/SubFormEx.h"

#include <array>

namespace game {

class SubFormHighScore : public SubFormEx {
  public:
    SubFormHighScore();

    virtual void OnDrawCustomerLeft(const OnDrawData&) {}
    virtual void OnDrawCustomerRight(const OnDrawData&) {}

    Text highScore_;
    bool showNewRecord_ = false;  // this game has raised it
    int ballFrame_ = 0;
};

/// The best annual score of all games.
class SubFormHighScoreSub final : public SubFormHighScore {
  public:
    SubFormHighScoreSub();

    bool Update() override;
    bool OnClick(Key::ID keyId) override;
    void OnDrawCustomerLeft(const OnDrawData& data) override;
    void OnDrawCustomerRight(const OnDrawData& data) override;

  private:
    void DrawCustomer(const OnDrawData& data, int customerId, int sebId) const;

    // An id of -1 leaves that place empty, as when fewer than two customers have been found.
    std::array<int, 2> customerIds_{-1, -1};
};

}  // namespace game

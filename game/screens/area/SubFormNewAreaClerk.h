/*
 * Declares the staff screen in two layers: the base holds the fields that the layout reads, and
 * the Sub class fills them for one map and draws the clerks.
 */
#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormNewAreaClerk : public SubFormEx {
  public:
    struct Row {
        Text shiftText_;
        int lv_ = 0;
        // Stays -1 when Init finds no clerk for the shift.
        int clerkId_ = -1;
    };

    SubFormNewAreaClerk();

    virtual void OnDrawClerk(const OnDrawData&) {}

    Text areaName_;
    std::array<Row, 4> rows_;  // by shift
};

/// The staff of a store in a new area.
class SubFormNewAreaClerkSub final : public SubFormNewAreaClerk {
  public:
    explicit SubFormNewAreaClerkSub(int mapId) : mapId_(mapId) {}

    bool Init() override;
    bool OnTouch(Key::ID keyId) override { return IsTapOrSelect(keyId); }
    void OnDrawClerk(const OnDrawData& data) override;

  private:
    int mapId_;
};

}  // namespace game

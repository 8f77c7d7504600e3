#pragma once

#include "game/screens/base/OwnMusic.h"
#include "game/screens/base/SubFormEx.h"

#include <vector>

namespace game {

class Building;
class MapChip;

class SubFormSlot : public SubFormEx {
  public:
    static constexpr int SLOT_SPEED = 6, SLOT_HEIGHT = 24, SLOT_WIDTH = 179;
    enum class STATE { MOVE, BREAK, REWARD };

    SubFormSlot();

    bool IsTurning() const { return reel_ == STATE::MOVE; }
    bool IsStopped() const { return reel_ == STATE::REWARD; }

    virtual void OnDrawSlot1Text(const OnDrawData& /*data*/) {}
    virtual void OnDrawShelf(const OnDrawData& /*data*/) {}

    Text chipName_;
    int charm_ = 0;
    STATE reel_ = STATE::MOVE;
};

/// The slot machine that a charming shelf offers once. The prize is given as it closes.
class SubFormSlotSub : public SubFormSlot {
  public:
    /// A shelf must stand there.
    explicit SubFormSlotSub(const MapChip& mapChip);

    /// The prize at the bottom of the reel's window; -1 when the reel is empty.
    int GetShownPrize() const;

    bool Update() override;
    bool OnClick(Key::ID keyId) override;
    void OnFinish() override;
    void OnDrawSlot1Text(const OnDrawData& data) override;
    void OnDrawShelf(const OnDrawData& data) override;

  private:
    int GetListHeight() const { return static_cast<int>(slot_l.size()) * SLOT_HEIGHT; }
    void InitStopSlot();
    void Brake();

    Ref<Building> building_;
    std::vector<int> slot_l;  // the prizes; each comes in above the one before
    std::vector<Text> slot1Text_;
    int slotPosY_ = 0;
    int initBreakPosY_ = 0, totalBreakDistance_ = 0, anim_cnt_ = 0;
    OwnMusic music_;
};

}  // namespace game

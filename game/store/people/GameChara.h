#pragma once

#include "base/types/Point.h"
#include "game/Prelude.h"

namespace tarvex {
class Graphics;
}

namespace game {

/// Somebody who strolls to and fro along the bottom of the view and now and then says something.
/// Nothing in this game uses it.
class GameChara {
  public:
    enum class Motion { Stand, Walk };
    struct States {
        static constexpr int RightAngle = 1;  // it faces toward smaller x
        static constexpr int ShowFukidashi = 2;
    };
    static constexpr int maxShowFukidashiFrame_ = 80;

    GameChara(float x, float y, int imgId);

    bool Update();
    void Draw(Graphics& g);
    void MoveCheck();
    void UpdateMotion();
    void UpdateFukidashi();
    void ChangeMotion();
    bool IsHeadOnWall() const noexcept;
    bool IsHitFromBehind() const noexcept;

    float x_, y_;  // of its feet
    PointF vec_;
    float ofsY_;  // from the bottom of the view
    float minPosX_, maxPosX_;
    int frame_ = 0, motionFrame_ = 0, changeMotionInt_ = 0;
    int fukidashiID_ = 0, fukidashiFrame_ = 0;
    int imgId_;
    Motion motion_ = Motion::Stand;
    int flag_ = 0;
};

}  // namespace game

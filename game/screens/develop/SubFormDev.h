#pragma once

#include "game/screens/base/SubFormEx.h"

#include <vector>

namespace game {

class Clerk;
class ProductData;

class SubFormDev : public SubFormEx {
  public:
    /// Each is the frame of that number.
    enum TimeLineEventId {
        DEVELOP,
        PRERESULT,
        SUCCESS,
        END_SUCCESS,
        FAIL,
        END_FAIL,
        NOT_ENOUGH,
        END_NOT_ENOUGH,
        GET_ITEM,
        MAX_ID
    };

    SubFormDev();

    virtual void OnDrawClerk(const OnDrawData& /*feet*/) {}
    virtual void OnDrawProduct(const OnDrawData& /*start*/) {}

    int clerkPosX_ = 0;
    Text typeName_, itemName_;
    int lightSebId_, lightSebFrame_ = 0;
    float gauge_ = 0;
    int percent_ = 0, successAlpha_ = 0;
    int itemSebFrame_ = 0, itemPosY_ = 0, smokeFrame_ = 0;
    bool showSmokeEffect_ = false;
};

/// The last moments of a development: the bulb lights up and the new products fly out. It runs faster under a
/// finger and closes by itself.
class SubFormDevSub final : public SubFormDev {
  public:
    static constexpr int SPAN_PRERESULT = 20, SPAN_SUCCESS = 90;
    static constexpr int SPAN_MOVE = 30, SPAN_STAY = 40, ICON_DURATION = SPAN_MOVE + SPAN_STAY;
    struct Icon {
        int img_;
        int delay_;
        int dstX_, dstY_;
    };

    /// To be made before the new products count as found. Null: any clerk of the store.
    SubFormDevSub(int typeId, Ref<Clerk> clerk);

    bool Update() override;
    bool OnClick(Key::ID keyId) override;
    bool OnTouchEvent(TouchEvent& e) override;
    void OnDrawClerk(const OnDrawData& feet) override;
    void OnDrawProduct(const OnDrawData& start) override;

    std::vector<Icon> icons_;

  private:
    void ScatterIcons(const std::vector<ProductData*>& products);
    void Advance(int step);
    void UpdateDevelop(int step);
    void BeginPhase(TimeLineEventId phase);

    Ref<Clerk> clerk_;
    int animFrame_ = 0;  // of this phase
    int iconFrame_ = 0;  // of all phases
    int maxAnimFrame_ = 1;
    bool isTouch_ = false;
};

}  // namespace game

#pragma once

#include "game/formkit/MyMath.h"
#include "game/formkit/Random.h"

namespace MyFormEditor {

/// One of the things that an emitter throws out. Its looks follow from its age.
struct Particle {
    int maxFrame_ = 1;
    // At the end of its life
    int maxScale_ = 100, maxRotate_ = 0;
    float maxAlpha_ = 1;

    int ChildId = 0;  // which of the emitter's pictures it shows
    int Id = 0;
    Pos Start{}, End{};
    float Radian = 0;
    int RandomForImageId = Random::Get();
    int PassageFrame = 0;

    void Update() { ++PassageFrame; }
    bool IsOver() const { return PassageFrame >= maxFrame_; }

    /// In percent.
    int Scale() const { return MyMath::GetPosConstant(maxFrame_, PassageFrame, 100, maxScale_); }
    /// From 0 to 1.
    float GetAlpha(float startAlpha = 1) const {
        return MyMath::GetPosConstant(maxFrame_, PassageFrame, startAlpha, maxAlpha_);
    }
    int Rotate() const { return MyMath::GetPosByCos(maxFrame_, PassageFrame, 0, maxRotate_); }
};

}  // namespace MyFormEditor

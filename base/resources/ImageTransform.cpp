/*
 * Combines position, rotation in degrees, scales and offsets into a 2x3 matrix of whole numbers,
 * where 4096 stands for 1.
 */
#include "base/resources/ImageTransform.h"

#include "base/types/FastMath.h"

namespace tarvex {

constexpr int kOne = 4096;

std::array<int, 6> ImageTransform::GetTransform() const {
    const float sin = FastMath::Sin(rotate), cos = FastMath::Cos(rotate);
    // The offsets are multiplied by scaleX and scaleY, but not by imageScaleX and imageScaleY.
    const auto x1 = static_cast<float>(imageTransX) + static_cast<float>(localX);
    const auto y1 = static_cast<float>(imageTransY) + static_cast<float>(localY);
    const auto fixed = [](float value) { return ToInt(value * kOne); };
    return {fixed(cos * scaleX * imageScaleX),
            fixed(-sin * scaleY * imageScaleY),
            fixed(cos * scaleX * x1 - sin * scaleY * y1 + static_cast<float>(x)),
            fixed(sin * scaleX * imageScaleX),
            fixed(cos * scaleY * imageScaleY),
            fixed(sin * scaleX * x1 + cos * scaleY * y1 + static_cast<float>(y))};
}

Point ImageTransform::GetPoint() const {
    const auto transform = GetTransform();
    // Integer division drops the fraction towards zero: 6144 gives 1, -6144 gives -1.
    return {transform[2] / kOne, transform[5] / kOne};
}

}  // namespace tarvex

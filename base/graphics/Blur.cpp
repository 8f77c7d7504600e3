/*
 * Shrinks a picture to a quarter each way, softens the small copy in passes of growing reach, then
 * stretches it over the destination. Render runs the steps on borrowed targets and holds one of
 * them between passes. The source is read by the first step alone, which is why the destination
 * may be the same texture.
 */
#include "base/graphics/Blur.h"

#include "base/port/Core.h"

#include <algorithm>

namespace tarvex {

using host::gpu::TextureId;

void Blur::DownSample4x(TextureId source, TextureId destination) {
    // Between four pixels each tap takes their mean, so that all sixteen count.
    const host::gpu::Filter filter = host::gpu::GetFilter(source);
    host::gpu::SetFilter(source, host::gpu::Filter::Bilinear);
    const Finally restore([&] { host::gpu::SetFilter(source, filter); });
    constexpr host::gpu::Tap kTaps[] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
    host::gpu::Blit(source, destination, kTaps);
}

void Blur::FourTapCone(TextureId source, TextureId destination, int iteration) const {
    // With a spread of 0.6 the three default passes tap at 0.1, 0.7 and 1.3 pixels.
    const float off = 0.1f + static_cast<float>(iteration) * blurSpread;
    const host::gpu::Tap taps[] = {{-off, -off}, {-off, off}, {off, off}, {off, -off}};
    host::gpu::Blit(source, destination, taps);
}

void Blur::Render(TextureId source, TextureId destination) const {
    const int width = std::max(host::gpu::Width(source) / 4, 1);
    const int height = std::max(host::gpu::Height(source) / 4, 1);
    TextureId picture = host::gpu::BorrowTarget(width, height);
    const Finally giveBack([&] { host::gpu::ReturnTarget(picture); });
    DownSample4x(source, picture);
    for (int i = 0; i < iterations; i++) {
        const TextureId next = host::gpu::BorrowTarget(width, height);
        FourTapCone(picture, next, i);
        // The target just read goes back. giveBack captures by reference, so it returns whichever
        // is held last.
        host::gpu::ReturnTarget(std::exchange(picture, next));
    }
    host::gpu::Blit(picture, destination);
}

}  // namespace tarvex

#pragma once

#include "host/Gpu.h"

namespace tarvex {

/// Blurs a picture: a quarter of its size, spread by some passes and stretched back.
struct Blur {
    int iterations = 3;
    float blurSpread = 0.6f;  // by how many pixels each pass reaches farther than the one before

    /// The destination may be the source.
    void Render(host::gpu::TextureId source, host::gpu::TextureId destination) const;

    // Its steps: the smaller picture, and one pass.
    static void DownSample4x(host::gpu::TextureId source, host::gpu::TextureId destination);
    void FourTapCone(host::gpu::TextureId source, host::gpu::TextureId destination, int iteration) const;
};

}  // namespace tarvex

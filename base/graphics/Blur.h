#pragma once

#include "host/Gpu.h"

namespace tarvex {

/// Blurs a picture: a quarter of its size, spread by some passes and stretched back.
struct Blur {
    int iterations = 3;
    float blurSpread = 0.6f;  // by how many pixels each pass reaches farther than the one before

    /// The destination may be the source.
    void Render(host::gpu::TextureId source, host::gpu::TextureId destination) const;
};

}  // namespace tarvex

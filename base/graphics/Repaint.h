#pragma once

#include "base/graphics/MeshManager.h"
#include "base/graphics/Region.h"
#include "base/types/Size.h"

#include <optional>

namespace tarvex {

/// Finds out what of a picture has changed since it was drawn last, so that the rest can stay.
class Repaint {
  public:
    struct Canvas {
        Size target;
        std::optional<Size> shown;
        int ground;  // ARGB

        friend bool operator==(const Canvas&, const Canvas&) = default;
    };
    /// The picture is about to be drawn: what differs from the last one, or null if all of it may. Of the
    /// layers, only the first is expected to change often.
    Region* Next(std::span<const MeshManager::Layer> layers, const Canvas& canvas);
    /// The picture that is there isn't the last one that was drawn.
    void Forget() noexcept {
        isKnown_ = false;
        steady_ = 0;
    }
    /// How many pictures in a row have kept what didn't change.
    int Steady() const noexcept { return steady_; }

  private:
    /// What the whole picture depends on.
    struct Scene {
        Canvas canvas{};
        std::vector<host::gpu::Matrix> places;
        std::vector<std::uint64_t> contents;  // of the layers but the first, then of their pictures

        friend bool operator==(const Scene&, const Scene&) = default;
    };
    struct Part {
        std::uint64_t key;  // of all that decides how it looks
        RectangleF area;
    };
    void LookAt(std::span<const MeshManager::Layer> layers);
    bool TakeParts(const MeshManager::Layer& layer);

    bool isKnown_ = false;
    int steady_ = 0;
    Scene scene_, next_;
    // In the layers but the first
    std::vector<std::uint64_t> meshes_;    // versions of those that were looked at
    std::vector<std::uint64_t> contents_;  // the same for layers that were drawn anew and look as before
    std::vector<const Image*> images_;
    bool isPlain_ = false;
    std::vector<Part> parts_, before_;  // of the first layer, by key
    Region changed_;
};

}  // namespace tarvex

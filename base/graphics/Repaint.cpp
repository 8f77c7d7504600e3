/*
 * Finds out which part of a picture differs from the one before, so that only this needs drawing.
 * Next compares the canvas, the places and the contents of all layers but the first as a whole;
 * any difference there gives null. The first layer may change and is compared quad by quad through
 * hashed keys. Scene, parts and versions are kept from call to call, so each picture has to pass
 * through Next in turn.
 */
#include "base/graphics/Repaint.h"

#include "base/resources/Image.h"

#include <algorithm>
#include <string_view>

namespace tarvex {
namespace {

std::uint64_t ContentOf(const Image* image) {
    return image ? host::gpu::ContentOf(image->GetImage()) : 0;
}

// Hashes the bytes of the value, so its type must have no gaps, whose bytes could differ between
// equal values. Multiplying the key before makes the order count; a plain xor would be the same
// for A, B and B, A.
template <class T>
std::uint64_t KeyOf(const T& value, std::uint64_t before = 0) {
    const std::string_view bytes(reinterpret_cast<const char*>(&value), sizeof value);
    return std::hash<std::string_view>()(bytes) ^ before * 0x9E3779B97F4A7C15;
}

/// Of all that decides how a batch looks, but for its quads.
std::uint64_t KeyOf(const Material& material, int depthLayer) {
    const struct {
        std::uint64_t content;
        int nameId, queue, depthLayer, isClipped;
        ColorF blend;
        Rectangle clip;
    } look{ContentOf(material.image.Get()),
           material.nameId,
           material.RenderQueue(),
           depthLayer,
           material.clip.has_value(),
           material.blendColor,
           material.clip.value_or(Rectangle())};
    static_assert(sizeof look == 56, "without gaps");
    return KeyOf(look);
}

/// Figures need the stencil, which holds the part that is drawn.
bool IsPlain(const Material& material) noexcept {
    constexpr int kFigures = Material::NAMEBIT_SETCLIP | Material::NAMEBIT_CLEAR;
    // A clip given as a rectangle needs no stencil, so it doesn't count here.
    const bool inside = (material.nameId & Material::NAMEBIT_USECLIP) != 0 && !material.clip;
    return !inside && (material.nameId & kFigures) == 0 && !material.shading;
}

bool IsMove(const host::gpu::Matrix& matrix) {
    // Rebuilt from its own last column, a matrix stays equal only if it neither scales nor turns.
    return matrix == host::gpu::Matrix::Translation(matrix.At(0, 3), matrix.At(1, 3), matrix.At(2, 3));
}

}  // namespace

void Repaint::LookAt(std::span<const MeshManager::Layer> layers) {
    images_.clear();
    contents_.clear();
    isPlain_ = true;
    for (const MeshManager::Layer& layer : layers) {
        std::uint64_t& content = contents_.emplace_back();
        layer.meshes->ForEachBatch(
            [&](const Material& material, int depthLayer, std::span<const Quad> quads) {
                isPlain_ = isPlain_ && IsPlain(material);
                images_.push_back(material.image.Get());
                // Chained through the batches, so a layer's key also changes when the same batches
                // come in another order.
                content = KeyOf(KeyOf(material, depthLayer), content);
                for (const Quad& quad : quads)
                    content = KeyOf(quad, content);
            });
    }
    // Each image is kept once, however many batches use it, as Next asks for the content of all of
    // them every time.
    std::ranges::sort(images_);
    images_.erase(std::unique(images_.begin(), images_.end()), images_.end());
}

/// False if it can't be drawn in part.
bool Repaint::TakeParts(const MeshManager::Layer& layer) {
    // The parts of the last call become those before, and the older list lends its memory to the
    // new one.
    std::swap(parts_, before_);
    parts_.clear();
    bool isPlain = true;
    const float dx = layer.matrix.At(0, 3), dy = layer.matrix.At(1, 3);
    layer.meshes->ForEachBatch([&](const Material& material, int depthLayer, std::span<const Quad> quads) {
        isPlain = isPlain && IsPlain(material);
        const std::uint64_t key = KeyOf(material, depthLayer);
        for (const Quad& quad : quads)
            parts_.push_back({KeyOf(quad, key), Region::Moved(Region::Around(quad), dx, dy)});
    });
    std::ranges::sort(parts_, {}, &Part::key);
    return isPlain;
}

Region* Repaint::Next(std::span<const MeshManager::Layer> layers, const Canvas& canvas) {
    // There must be at least one layer: the first is the one compared in parts.
    const auto others = layers.subspan(1);
    next_.canvas = canvas;
    next_.places.clear();
    next_.contents.clear();
    for (const MeshManager::Layer& layer : layers)
        next_.places.push_back(layer.matrix);
    for (const MeshManager::Layer& layer : others)
        next_.contents.push_back(layer.meshes->Version());
    // The versions are only borrowed in next_.contents for this test. Quads are hashed anew only
    // if one of them has changed; the keys then take their place.
    if (meshes_ != next_.contents) {
        meshes_ = next_.contents;
        LookAt(others);
    }
    next_.contents = contents_;
    // Asked even with unchanged meshes, since an image can get other pixels while the quads stay
    // the same.
    for (const Image* image : images_)
        next_.contents.push_back(ContentOf(image));

    const bool isSame = scene_ == next_;
    std::swap(scene_, next_);
    // TakeParts stands first so that it runs whatever the other conditions say; otherwise the next
    // call would compare with parts of an older picture.
    const bool isPlain = TakeParts(layers.front()) && isPlain_ && std::ranges::all_of(scene_.places, IsMove);
    // The picture before must have been plain as well, so null is returned once more after one
    // that wasn't.
    if (!std::exchange(isKnown_, isPlain) || !isPlain || !isSame) {
        steady_ = 0;
        return nullptr;
    }
    steady_++;

    changed_.Reset(canvas.target.Width, canvas.target.Height);
    // Walks two lists sorted by key and pairs equal keys one to one, so duplicates count: 5, 5
    // against a single 5 leaves one area changed. It runs both ways, as new quads have to appear
    // and the places of vanished ones have to be drawn over.
    const auto add = [&](const std::vector<Part>& parts, const std::vector<Part>& others) {
        auto other = others.begin();
        for (const Part& part : parts) {
            while (other != others.end() && other->key < part.key)
                ++other;
            if (other != others.end() && other->key == part.key)
                ++other;
            else
                changed_.Add(part.area);
        }
    };
    add(parts_, before_);
    add(before_, parts_);
    return &changed_;
}

}  // namespace tarvex

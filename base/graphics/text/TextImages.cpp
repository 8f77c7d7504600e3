/*
 * Keeps rendered texts as textures, in a list ordered by when they were last drawn. Get moves a
 * hit to the front or adds a new picture there, and RemoveExpired clears out the old ones by age.
 * Both count in frames of Config::checkCount_.
 */
#include "base/graphics/text/TextImages.h"

#include "base/port/Config.h"
#include "base/resources/Image.h"

#include <algorithm>
#include <vector>

namespace tarvex {

namespace {

constexpr int kFramesToKeep = 40, kFramesOnScreen = 5;
constexpr std::size_t kMany = 100;

struct TextImage {
    Text text;
    host::fonts::Style style;
    Ref<Image> image;
    int lastFrame;

    int Age() const noexcept { return Config::checkCount_ - lastFrame; }
};

/// The one that was drawn last comes first.
std::vector<TextImage>& All() {
    static auto& all = *new std::vector<TextImage>;
    return all;
}

}  // namespace

Ref<Image> TextImages::Get(const host::fonts::Style& style, const Text& text) {
    host::fonts::Style opaque = style;
    // Alpha is no part of the key, so a text that fades needs one picture only.
    opaque.color.a = 1;
    auto& all = All();
    const auto found = std::ranges::find_if(all, [&](const TextImage& each) {
        return each.text == text && each.style == opaque && !each.image->IsDisposed();
    });
    if (found != all.end()) {
        found->lastFrame = Config::checkCount_;
        // Moves this one to the front and the ones before it back by one, which keeps the order
        // that the removal below relies on.
        std::rotate(all.begin(), found, found + 1);
        return all.front().image;
    }

    // The last is the oldest. If even that was drawn within 5 frames, the list grows beyond its
    // limit.
    if (all.size() > kMany && all.back().Age() > kFramesOnScreen) all.pop_back();
    const host::Bitmap bitmap = host::fonts::Render(opaque, text);
    if (bitmap.width < 1 || bitmap.height < 1) return nullptr;
    const auto image = Make<Image>(host::gpu::CreateTexture(bitmap));
    all.insert(all.begin(), {text, opaque, image, Config::checkCount_});
    return image;
}

void TextImages::RemoveExpired() {
    std::erase_if(All(), [](const TextImage& each) { return each.Age() > kFramesToKeep; });
}

}  // namespace tarvex

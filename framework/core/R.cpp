/*
 * Keeps two packages of picture sheets, component and system, and hands out their sheets by
 * number. Where a package, a number or an entry is missing, Sheet gives one shared empty sheet, so
 * the drawing functions call it without a null check. GetColor remembers the pixels it has read
 * from component, and both Load and Dispose empty that memory together with the packages.
 */
#include "framework/core/R.h"

#include "base/app/IApplication.h"
#include "base/graphics/Graphics.h"
#include "base/port/Log.h"
#include "base/resources/Image.h"
#include "base/resources/ResourceManager.h"
#include "base/types/Dir.h"

#include <cstdint>
#include <map>
#include <memory>
#include <tuple>

namespace R::Framework {
namespace {

using tarvex::Concat;
using tarvex::Graphics;
using tarvex::Ref;
using tarvex::ResourceManager;
using tarvex::Seb;
using tarvex::Sprite;
using tarvex::Text;

/// A package that may be missing.
class Package {
  public:
    explicit constexpr Package(Text name) noexcept : name_(std::move(name)) {}

    // The package counts as loaded only after LoadLibrary has returned: a failure is logged and
    // leaves it empty, not half filled.
    void Load() {
        resource_ = nullptr;
        try {
            auto resource = std::make_unique<ResourceManager>();
            resource->LoadLibrary(name_);
            resource_ = std::move(resource);
        } catch (const std::exception& error) {
            tarvex::Log::Info(name_, error);
        }
    }
    void Dispose() noexcept { resource_ = nullptr; }

    ResourceManager* Resource() const noexcept { return resource_.get(); }
    // The reference leads into the package's own list or to the shared empty sheet. Copy the Ref
    // to keep a sheet beyond the next Load or Dispose.
    const Ref<Seb>& Sheet(int index) const {
        static constexpr std::uint8_t kNoFrames[4] = {};
        static const Ref<Seb> none = tarvex::Make<Seb>(tarvex::ByteView(kNoFrames));
        // A negative index turns into a huge one here, so the comparison with the size rejects it
        // as well.
        const auto slot = static_cast<std::size_t>(index);
        return resource_ && slot < resource_->seb.size() && resource_->seb[slot] ? resource_->seb[slot]
                                                                                 : none;
    }

  private:
    Text name_;
    std::unique_ptr<ResourceManager> resource_;
};

Package component(u"component"), system(u"system");
/// Reading a pixel is slow, and every row of a window asks for one.
std::map<std::tuple<int, int, int, bool>, int> skinColors;

int GetTotalFrames() noexcept {
    return tarvex::IApplication::TotalFrames();
}

}  // namespace

void Load() {
    // The same keys would otherwise still find the colours of the old pictures.
    skinColors.clear();
    component.Load();
    system.Load();
}

void Dispose() {
    skinColors.clear();
    component.Dispose();
    system.Dispose();
}

ResourceManager* Component::GetResource() noexcept {
    return component.Resource();
}

const Ref<Seb>& Component::Get(int sheet) {
    return component.Sheet(sheet);
}

int Component::GetColor(int sheet, int frame, int line, bool edge) {
    const std::tuple key(sheet, frame, line, edge);
    if (const auto known = skinColors.find(key); known != skinColors.end()) return known->second;
    const Ref<Seb>& seb = Get(sheet);
    const Sprite sprite = seb->GetSprite(frame, line);
    const Ref<tarvex::Image> image = sprite.IsImage() ? seb->GetImage(sprite.TexId) : nullptr;
    // Black isn't remembered, so a later call looks for the image again.
    if (!image) return Graphics::BLACK;
    // A sprite at U 10, V 20 that is 8 wide and 6 high is read at 14, 23, or at 10, 23 for the
    // edge.
    return skinColors[key] =
               image->GetRGBPixel(sprite.U + (edge ? 0 : sprite.W / 2), sprite.V + sprite.H / 2);
}

void Component::DrawFinger(Graphics& g, float x, float y, int dir) {
    const int(&step)[2] = port::At(tarvex::Dir::VECTOR, dir);
    // 0 for three frames, then 2 for three: frame 4 gives 4 / 3 % 2 * 2 = 2.
    const int distance = GetTotalFrames() / 3 % 2 * 2;
    Get(FINGER)->Draw(g, x + static_cast<float>(step[0] * distance),
                      y + static_cast<float>(step[1] * distance), dir);
}

ResourceManager* System::GetResource() noexcept {
    return system.Resource();
}

const Ref<Seb>& System::Get(int sheet) {
    return system.Sheet(sheet);
}

void System::DrawArrow(Graphics& g, float cx, float cy, int dir, bool animation) {
    // Indexed by the direction, which must lie below Dir::END; direction 2 shows frame 5.
    static constexpr int kFrames[tarvex::Dir::END] = {4, 2, 5, 0};
    const int(&step)[2] = port::At(tarvex::Dir::VECTOR, dir);
    // Grows by one every five frames and falls back to 0 after 3: frame 17 gives 3, frame 20 gives
    // 0.
    const int distance = animation ? GetTotalFrames() / 5 % 4 : 0;
    Get(ARROW)->DrawAnchor(g, cx + static_cast<float>(step[0] * distance),
                           cy + static_cast<float>(step[1] * distance), kFrames[dir],
                           Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
}

}  // namespace R::Framework

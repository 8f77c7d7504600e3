/*
 * Writes the places of an atlas's images as text and reads them back, so that images can take the
 * same places again. GetHint puts out the skyline and then the images, each block led by its
 * count, and ReadHint relies on that order. What it reads goes into hintHeightMap_ and
 * hintRegions_. Load sets a finished picture first and then its layout, because places are checked
 * against the picture's size; LoadImageFromAtlas then hands out images that lie in it.
 */
#include "base/port/Log.h"
#include "base/port/strings/JNumber.h"
#include "base/port/strings/StringUtil.h"
#include "base/resources/ImageAtlas.h"

#include <algorithm>

namespace tarvex {
namespace {

/// The lines of a layout, one after the other.
class Lines {
  public:
    explicit Lines(const Text& data) : lines_(data.Split(u"\n")) {}

    const Text& Next() { return port::At(lines_, next_++); }
    /// How many lines follow.
    int NextCount() {
        // Next() has already passed the count's own line, so the difference is what really
        // follows. With four lines and next_ at 1, a count of 3 stands and 4 throws.
        const int count = Parse<int>(Next());
        if (count < 0 || count > std::ssize(lines_) - next_)
            throw port::FormatException(Concat(u"layout with ", count, u" more lines"));
        return count;
    }

  private:
    std::vector<Text> lines_;
    std::int64_t next_ = 0;
};

}  // namespace

Text ImageAtlas::GetHint() const {
    TextBuilder hint;
    hint.Add(heightMap_.size());
    for (const HeightPoint& point : heightMap_)
        hint.Add(Concat(u"\n", point.X, u",", point.Y));

    // Unnamed images are skipped, so the count is known only after the loop and the lines wait in
    // their own builder.
    int count = 0;
    TextBuilder lines;
    for (const auto& region : regions_) {
        Image& image = *region->Image;
        if (image.GetName().IsEmpty()) {
            Log::Info(u"GetHint : 名前が設定されてないイメージがあります");
            continue;
        }
        lines.Add(Concat(u"\n", image.GetFullName(), u",", region->Valid ? region->X : -1, u",",
                         region->Valid ? region->Y : -1, u",", region->Width, u",", region->Height, u",",
                         image.GetAlphaType()));
        ++count;
    }
    return hint.Add(u"\n").Add(count).Add(lines.Build()).Build();
}

void ImageAtlas::SetHint(const Text& data, std::span<const Text> excludeFiles) {
    AtlasToImages();
    hintRegions_.clear();
    Reset();
    try {
        ReadHint(data, excludeFiles);
    } catch (const std::exception& error) {
        Log::Info(u"SetHint", error);
        // Entries read before the bad line go as well, so no image is placed by half a layout.
        hintRegions_.clear();
    }
    Reset();
}

void ImageAtlas::ReadHint(const Text& data, std::span<const Text> excludeFiles) {
    const auto isExcluded = [&](const Text& name) {
        return std::ranges::any_of(excludeFiles, [&](const Text& file) {
            // "hero" excludes "hero" and "hero.png"; "hero.gif" excludes just itself.
            return name == file || (!file.Contains(u".") && name == Concat(file, u".png"));
        });
    };
    const int width = std::min(imgAtlas_->GetWidth(), static_cast<int>(heightMap_.size()));
    const int height = std::min(imgAtlas_->GetHeight(), rows_ * BSP_HEIGHT);

    Lines lines(data);
    hintHeightMap_.clear();
    for (int count = lines.NextCount(); count > 0; --count) {
        const std::vector<Text> fields = lines.Next().Split(u",");
        // A column's first free row may lie below the picture by the margin: with a height of 512,
        // Y goes up to 513.
        hintHeightMap_.push_back({std::clamp(Parse<int>(port::At(fields, 0)), 0, width),
                                  std::clamp(Parse<int>(port::At(fields, 1)), 0, height + MARGIN)});
    }
    for (int count = lines.NextCount(); count > 0; --count) {
        const std::vector<Text> fields = lines.Next().Split(u",");
        if (isExcluded(fields[0])) continue;
        auto hint = std::make_unique<AtlasRegion>();
        hint->Atlas = this;
        hint->X = Parse<int>(port::At(fields, 1));
        hint->Y = Parse<int>(port::At(fields, 2));
        hint->Width = Parse<int>(port::At(fields, 3));
        hint->Height = Parse<int>(port::At(fields, 4));
        if (fields.size() > 5) hint->AlphaType = Parse<int>(fields[5]);
        hint->Hint = true;
        // X = -1 marks an image that found no place and passes unchecked. Subtracting keeps huge
        // numbers from overflowing: in a width of 512, X = 500 allows a Width of 12, not 13.
        if (hint->X != -1 && (hint->X < 0 || hint->Y < 0 || hint->Width < 1 || hint->Height < 1 ||
                              hint->Width > width - hint->X || hint->Height > height - hint->Y))
            throw port::FormatException(Concat(fields[0], u" lies outside the atlas"));
        Text key = HintKey(fields[0], hint->Width, hint->Height);
        // Of two lines with the same name and size, the later one wins.
        hintRegions_.insert_or_assign(std::move(key), std::move(hint));
    }
}

void ImageAtlas::Load(Ref<Image> image, const Text& hint, std::span<const Text> excludeFiles) {
    // Must come before Dispose, since the images take their pixels from the old picture.
    AtlasToImages();
    if (imgAtlas_) imgAtlas_->Dispose();
    imgAtlas_ = std::move(image);
    imgAtlas_->SetName(Concat(u"ImageAtlas", id_));
    imgAtlas_->Use();
    imgAtlas_->SetExpiration(false);
    type_ = Types::Load;
    SetHint(hint, excludeFiles);
}

Ref<Image> ImageAtlas::LoadImageFromAtlas(const Text& file, ByteView data) {
    if (type_ != Types::Load) return nullptr;
    const Image::AreaSize size = Image::GetAreaSize(data);
    // The size is part of the key, so a file that has another size than in the layout isn't found.
    const auto found = hintRegions_.find(HintKey(file, size.width, size.height));
    if (found == hintRegions_.end() || found->second->X == -1) return nullptr;
    const AtlasRegion& hint = *found->second;

    const Ref<Image> image = Make<Image>();
    image->SetAlphaType(hint.AlphaType);
    image->SetName(file);
    AtlasRegion& region = *regions_.emplace_back(std::make_unique<AtlasRegion>());
    // Copies the whole entry, so Image and Valid have to be set afterwards. The entry stays in
    // hintRegions_, and a second request gets its own region at the same place.
    region = hint;
    region.Image = image.Get();
    region.Valid = true;
    image->SetAtlasRegion(&region);
    RegistBSP(region);
    return image;
}

}  // namespace tarvex

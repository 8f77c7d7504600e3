/*
 * Packs many images into one large texture and keeps a region for each that says where its pixels
 * lie. ImageToAtlas makes the region and Pack looks for a place: first in a prepared layout, then
 * in a space left by a removed image, then along the skyline in heightMap_. Write copies the
 * pixels and releases the image's own texture; AtlasToImage goes the other way. The grid bspMap_
 * lists the regions near each cell for hit tests and holds bare pointers, so it has to change
 * together with regions_ and spaces_. Compaction packs everything anew once something has changed.
 */
#include "base/resources/ImageAtlas.h"

#include "base/port/Log.h"
#include "host/Images.h"

#include <algorithm>

namespace tarvex {
namespace {

/// Highest first, equals as they were.
constexpr int SizeKey(int width, int height) {
    // A key and not a strict order by height: 12 high and 10 wide gives 1210, but 10 high and 250
    // wide gives 1250 and comes first.
    return height * 100 + width;
}

/// With their memory, which an assignment of `{}` would keep.
void DropPixels(AtlasRegion& region) {
    region.Pixels = std::vector<host::Pixel>();
}

}  // namespace

// Rounds both sides up before anything else, so 1000 by 600 becomes 1024 by 1024 for texture,
// skyline and grid alike. Without withImage, imgAtlas_ stays null.
std::unique_ptr<ImageAtlas> ImageAtlas::CreateImageAtlas(int id, int width, int height, Image::Format format,
                                                         Image::Filter filter, bool withImage) {
    width = Image::GetPowerOf2Value(width);
    height = Image::GetPowerOf2Value(height);
    std::unique_ptr<ImageAtlas> atlas(new ImageAtlas(id));
    if (withImage) {
        if (format == Image::Format::Default) format = Image::DEFAULT_FORMAT;
        if (filter == Image::Filter::Default) filter = Image::DEFAULT_FILTER;
        atlas->imgAtlas_ = Make<Image>(host::gpu::CreateTexture(
            width, height, static_cast<host::gpu::Format>(format), static_cast<host::gpu::Filter>(filter)));
        atlas->imgAtlas_->SetName(Concat(u"ImageAtlas", id));
        host::gpu::Prepare(atlas->imgAtlas_->GetImage());
    }
    // One point for each pixel column, all at the top, so the first image goes to the left corner.
    for (int x = 0; x < width; ++x)
        atlas->heightMap_.push_back({x, 0});
    // Whole cells only. A side shorter than one cell gives no cells, and IsFree then refuses every
    // place.
    atlas->columns_ = width / BSP_WIDTH;
    atlas->rows_ = height / BSP_HEIGHT;
    atlas->bspMap_.resize(static_cast<std::size_t>(atlas->columns_) * static_cast<std::size_t>(atlas->rows_));
    return atlas;
}

// --- Images come and go ------------------------------------------------------------------------------------

AtlasRegion& ImageAtlas::ImageToAtlas(Image& image) {
    const auto known = std::ranges::find(regions_, &image, [](const auto& region) { return region->Image; });
    if (known != regions_.end()) return **known;

    image.GetAlphaType();  // while it has its own pixels
    // Allocated singly, so its address holds while regions_ grows: the image and the cells keep
    // pointers to it.
    AtlasRegion& region = *regions_.emplace_back(std::make_unique<AtlasRegion>());
    region.Atlas = this;
    region.Image = &image;
    region.Width = image.GetWidth();
    region.Height = image.GetHeight();
    image.SetAtlasRegion(&region);
    Pack(region);
    return region;
}

void ImageAtlas::RemoveAtlas(Image& image) {
    const auto found = std::ranges::find(regions_, &image, [](const auto& region) { return region->Image; });
    if (found == regions_.end()) return;
    // Taken out of the list but kept alive to the end of the method, as its place and its address
    // are still needed below.
    const std::unique_ptr<AtlasRegion> region = std::move(*found);
    regions_.erase(found);
    image.SetAtlasRegion(nullptr);
    if (region->Hint) UnregistBSP(*region);  // the layout keeps the place for it
    // Only a place found by searching becomes a space for other images; one without a valid place
    // leaves nothing behind.
    if (!region->Valid || region->Hint) return;

    AtlasRegion& space = *spaces_.emplace_back(std::make_unique<AtlasRegion>());
    space.X = region->X;
    space.Y = region->Y;
    space.Width = region->Width;
    space.Height = region->Height;
    space.Valid = true;
    // The space takes over the entries of the region in the cells. The skyline search therefore
    // still sees the place as taken, and no cell keeps a pointer to the region that ends with this
    // method.
    ForCells(space, [&](auto& cell) { std::ranges::replace(cell, region.get(), &space); });
    imgAtlas_->Clear(region->X, region->Y, region->Width, region->Height, 0);
    change_ = true;
}

void ImageAtlas::GiveTexture(Image& image, std::span<const host::Pixel> pixels) {
    const int width = image.GetWidth(), height = image.GetHeight();
    image.SetTexture(
        host::gpu::CreateTexture(width, height, host::gpu::Format::Argb32, host::gpu::Filter::Point));
    image.SetPixels(0, 0, width, height, pixels);
}

// The pixels are read while the region is still valid, since RemoveAtlas clears them in the atlas.
// A disposed image gets no new texture.
void ImageAtlas::AtlasToImage(Image& image) {
    const AtlasRegion* region = image.GetAtlasRegion();
    if (region && region->Valid && !image.IsDisposed())
        GiveTexture(image, image.GetPixels(0, 0, region->Width, region->Height));
    RemoveAtlas(image);
}

// Each round removes the front region, so the loop ends when the last image has its own texture
// back.
void ImageAtlas::AtlasToImages() {
    while (!regions_.empty())
        AtlasToImage(*regions_.front()->Image);
}

// Forgets the images without giving them textures; Dispose calls AtlasToImages beforehand for
// that. The images let go of their regions before these are deleted.
void ImageAtlas::Reset() {
    for (const auto& region : regions_)
        region->Image->SetAtlasRegion(nullptr);
    regions_.clear();
    ClearPlaces();
    change_ = false;
}

void ImageAtlas::ClearPlaces() {
    spaces_.clear();
    for (auto& cell : bspMap_)
        cell.clear();
    for (std::size_t i = 0; i < heightMap_.size(); ++i)
        heightMap_[i] = {static_cast<int>(i), 0};
    if (hintRegions_.empty()) return;
    for (const auto& [key, hint] : hintRegions_) {
        // An X of -1 marks an image that the layout knows but has no place for.
        if (hint->X != -1) RegistBSP(*hint);
    }
    // The search starts below the prepared layout instead of at the top. The shorter of the two
    // maps sets the length, as their sizes may differ.
    std::copy_n(hintHeightMap_.begin(), std::min(hintHeightMap_.size(), heightMap_.size()),
                heightMap_.begin());
}

void ImageAtlas::Dispose() {
    // Needs imgAtlas_ to read the pixels, so it has to run before the texture is disposed.
    AtlasToImages();
    hintRegions_.clear();
    Reset();
    if (imgAtlas_) imgAtlas_->Dispose();
    imgAtlas_ = nullptr;
    type_ = Types::Create;
}

// --- The cells under a region ------------------------------------------------------------------------------

template <class Action>
void ImageAtlas::ForCells(const AtlasRegion& region, Action action) {
    // Both ends of the range are included. Without any cells the last index is -1 and nothing is
    // visited.
    const Cells cells = GetBspRect(region);
    for (int y = cells.top; y <= cells.bottom; ++y) {
        for (int x = cells.left; x <= cells.right; ++x)
            action(bspMap_[static_cast<std::size_t>(y * columns_ + x)]);
    }
}

/// With the margins.
ImageAtlas::Cells ImageAtlas::GetBspRect(const AtlasRegion& r) const noexcept {
    // Generous on purpose of the margins: were a cell 64 wide, X 64 and Width 64 would give
    // columns 0 to 3, though the pixels lie in column 1. The limits keep the range inside the
    // grid.
    return {std::max((r.X - 1) / BSP_WIDTH, 0), std::max((r.Y - 1) / BSP_HEIGHT, 0),
            std::min((r.X + r.Width + BSP_WIDTH) / BSP_WIDTH, columns_ - 1),
            std::min((r.Y + r.Height + BSP_HEIGHT) / BSP_HEIGHT, rows_ - 1)};
}

void ImageAtlas::RegistBSP(AtlasRegion& region) {
    ForCells(region, [&](auto& cell) { cell.push_back(&region); });
}

// Finds the cells from the present place and size, so neither may have changed since RegistBSP.
void ImageAtlas::UnregistBSP(const AtlasRegion& region) {
    ForCells(region, [&](auto& cell) { std::erase(cell, &region); });
}

// --- Finding a place ---------------------------------------------------------------------------------------

void ImageAtlas::Pack(AtlasRegion& region) {
    // An image in the layout is settled here, even if it gets no place, and isn't searched for
    // further.
    if (PackByHint(region)) return;
    region.Valid = false;
    change_ = true;

    // The space that an image fills best. Only a very good one is taken before the search below the skyline.
    constexpr std::int64_t kGoodSpace = 5000;
    std::int64_t bestScore = 0;
    int best = -1;
    for (std::size_t i = 0; i < spaces_.size(); ++i) {
        const int spareWidth = spaces_[i]->Width - region.Width,
                  spareHeight = spaces_[i]->Height - region.Height;
        if (spareWidth < 0 || spareHeight < 0) continue;
        // The product of the spare sides decides. At most 4 passes as very good, as 4 * 1001 is
        // 4004 and 5 * 1001 is 5005; an exact fit in one direction scores 0 whatever is spare in
        // the other.
        const std::int64_t score = std::int64_t{spareWidth} * spareHeight * 1001;
        if (best != -1 && score >= bestScore) continue;
        best = static_cast<int>(i);
        bestScore = score;
    }
    if (best != -1 && bestScore < kGoodSpace)
        PackInSpace(region, best);
    else if (!PackBySkyline(region) && best != -1)
        PackInSpace(region, best);

    if (region.Valid)
        RegistBSP(region);
    else if (region.Image->GetImage() == host::gpu::TextureId::None)
        GiveTexture(*region.Image, std::exchange(region.Pixels, {}));
}

bool ImageAtlas::PackByHint(AtlasRegion& region) {
    if (hintRegions_.empty()) return false;
    const auto hint = hintRegions_.find(HintKey(region.Image->GetFullName(), region.Width, region.Height));
    if (hint == hintRegions_.end()) return false;
    // Pack doesn't register such a region in the cells; ClearPlaces enters the layout's own region
    // for that place.
    region.Hint = true;
    region.X = hint->second->X;
    region.Y = hint->second->Y;
    if (region.X != -1) Write(region);
    DropPixels(region);
    return true;
}

void ImageAtlas::PackInSpace(AtlasRegion& region, int index) {
    const auto space = spaces_.begin() + index;
    region.X = (*space)->X;
    region.Y = (*space)->Y;
    // The cells point to the space, so it has to leave them before it is erased. What the image
    // doesn't fill isn't listed as a space again: 30 by 30 in 40 by 40 leaves 700 pixels over.
    UnregistBSP(**space);
    spaces_.erase(space);
    Write(region);
}

bool ImageAtlas::IsFree(const AtlasRegion& candidate) const {
    const Cells cells = GetBspRect(candidate);
    for (int y = cells.top; y <= cells.bottom; ++y) {
        for (int x = cells.left; x <= cells.right; ++x) {
            for (const AtlasRegion* other : bspMap_[static_cast<std::size_t>(y * columns_ + x)]) {
                // The candidate is grown by MARGIN on every side, which keeps the gap to its
                // neighbours. Spaces are valid too and block it like images.
                if ((other->Valid || other->Hint) &&
                    CheckHitRect(candidate.X - MARGIN, candidate.Y - MARGIN, candidate.Width + 2 * MARGIN,
                                 candidate.Height + 2 * MARGIN, other->X, other->Y, other->Width,
                                 other->Height))
                    return false;
            }
        }
    }
    return !bspMap_.empty();
}

bool ImageAtlas::PackBySkyline(AtlasRegion& region) {
    const int width = imgAtlas_->GetWidth(), height = imgAtlas_->GetHeight();
    // Points come in the order of the last sort, and the first one with room wins. Changing and
    // sorting the map inside this loop works only because the method returns right afterwards.
    for (const HeightPoint point : heightMap_) {
        if (point.X + region.Width > width || point.Y + region.Height > height) continue;
        region.X = point.X;
        region.Y = point.Y;
        if (!IsFree(region)) continue;
        Write(region);
        // With X 10, Width 20, Y 0 and Height 30, the points 10 to 29 move down to 30 + MARGIN.
        for (HeightPoint& covered : heightMap_) {
            if (covered.X >= region.X && covered.X < region.X + region.Width)
                covered.Y = region.Y + region.Height + MARGIN;
        }
        // One row weighs as much as 100 columns.
        std::ranges::sort(heightMap_, {}, [](const HeightPoint& p) { return p.Y * 100 + p.X; });
        return true;
    }
    return false;
}

void ImageAtlas::Write(AtlasRegion& region) {
    Image& image = *region.Image;
    // Compaction has the pixels ready; otherwise they come from the image's own texture. That must
    // happen before Valid is set, since reading then goes to the atlas.
    if (region.Pixels.empty()) region.Pixels = image.GetPixels(0, 0, region.Width, region.Height);
    imgAtlas_->SetPixels(region.X, region.Y, region.Width, region.Height, region.Pixels);
    DropPixels(region);
    region.Valid = true;
    // Last, when the atlas has the pixels.
    image.Release();
}

// Levels the skyline at its lowest edge, so heights of 40, 0 and 72 all become 72. An image as
// wide as the atlas can start only at X 0, where a deeper neighbour may have blocked it.
void ImageAtlas::RaiseHeightMap() {
    int highest = 0;
    for (const HeightPoint& point : heightMap_)
        highest = std::max(highest, point.Y);
    for (HeightPoint& point : heightMap_)
        point.Y = highest;
    std::ranges::sort(heightMap_, {}, &HeightPoint::X);
}

void ImageAtlas::Compaction() {
    // Set by images that come or go, so an unchanged atlas costs nothing.
    if (!change_) return;
    try {
        // Nothing is moved before all pixels are held.
        for (const auto& region : regions_)
            region->Pixels = region->Image->GetPixels(0, 0, region->Width, region->Height);
    } catch (const std::bad_alloc&) {
        for (const auto& region : regions_)
            DropPixels(*region);
        Log::Info(u"ImageAtlas.Compaction : OutOfMemory");
        // The layout is still as it was and change_ stays set, so the next call tries again.
        return;
    }

    ClearPlaces();
    imgAtlas_->Clear(0);
    std::vector<AtlasRegion*> sorted;
    for (const auto& region : regions_) {
        // Only after all pixels are held, because reading from the atlas depends on it.
        region->Valid = false;
        sorted.push_back(region.get());
    }
    std::ranges::stable_sort(sorted, std::greater(), [](const AtlasRegion* region) {
        return SizeKey(region->Width, region->Height);
    });
    for (AtlasRegion* region : sorted)
        Pack(*region);
    // Images of the layout have no other place to try, so only the searched ones get a second
    // round below the levelled skyline.
    std::erase_if(sorted, [](const AtlasRegion* region) { return region->Valid || region->Hint; });
    if (!sorted.empty()) {
        RaiseHeightMap();
        for (AtlasRegion* region : sorted)
            Pack(*region);
    }
    // Has to come last, as Pack sets it again.
    change_ = false;
}

void ImageAtlas::SortForAtlas(std::vector<Ref<Image>>& images) {
    std::ranges::stable_sort(images, std::greater(), [](const Ref<Image>& image) {
        // The same order as in Compaction, largest key first. Null entries and images without an
        // atlas get 0 and gather at the end.
        return image && image->ImageAtlasId() != -1 ? SizeKey(image->GetWidth(), image->GetHeight()) : 0;
    });
}

// --- Looking at it -----------------------------------------------------------------------------------------

ImageAtlas::Info ImageAtlas::GetAtlasInfo() const {
    Info info;
    if (imgAtlas_) info.totalPixels = imgAtlas_->GetWidth() * imgAtlas_->GetHeight();
    // Includes images that still wait for a place; atlasImages counts just the placed ones.
    info.totalImages = static_cast<int>(regions_.size());
    for (const auto& space : spaces_)
        info.fragmentPixels += space->Width * space->Height;
    for (const auto& region : regions_) {
        if (!region->Valid) continue;
        info.usedPixels += region->Width * region->Height;
        ++info.atlasImages;
    }
    return info;
}

Bytes ImageAtlas::GetPng(bool trim) const {
    int width = imgAtlas_->GetWidth(), height = imgAtlas_->GetHeight();
    if (trim) {
        int right = 0, bottom = 0;
        for (const auto& region : regions_) {
            if (!region->Valid) continue;
            right = std::max(right, region->X + region->Width);
            bottom = std::max(bottom, region->Y + region->Height);
        }
        // With no image placed there is nothing to trim to, and the whole atlas is written.
        if (right > 0 && bottom > 0) {
            width = right;
            height = bottom;
        }
    }
    // Native pixels have the row order of a texture, which is also that of a bitmap.
    return host::images::EncodePng({width, height, imgAtlas_->GetNativePixels(0, 0, width, height)});
}

}  // namespace tarvex

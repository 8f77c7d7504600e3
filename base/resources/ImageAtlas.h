#pragma once

#include "base/resources/Image.h"

#include <span>
#include <unordered_map>
#include <vector>

namespace tarvex {

/// A large image into which small ones are copied, so that they are drawn together. Finds a place below the
/// skyline of the images that are there, or in a space that another one left. UI thread.
class ImageAtlas {
  public:
    enum class Types { Create, Load };
    static constexpr int BSP_WIDTH = 32, BSP_HEIGHT = 32;  // cells that list the regions touching them
    static constexpr int MARGIN = 1;

    /// The size becomes a power of two. Without an own image one has to be loaded.
    static std::unique_ptr<ImageAtlas> CreateImageAtlas(int id, int width, int height, Image::Format format,
                                                        Image::Filter filter, bool withImage = true);
    ImageAtlas(const ImageAtlas&) = delete;
    ImageAtlas& operator=(const ImageAtlas&) = delete;
    ~ImageAtlas() { Dispose(); }

    /// Its region isn't valid when there is no room. An image that was offered before keeps its answer.
    AtlasRegion& ImageToAtlas(Image& image);
    /// The image's place becomes a space.
    void RemoveAtlas(Image& image);
    /// The image gets its pixels back.
    void AtlasToImage(Image& image);
    void AtlasToImages();
    /// Packs everything anew when something has changed.
    void Compaction();
    /// The next image goes below all others.
    void RaiseHeightMap();
    /// Drops all regions; their images must have their pixels back.
    void Reset();
    void Dispose();

    int GetId() const noexcept { return id_; }
    Types GetType() const noexcept { return type_; }
    const Ref<Image>& GetImage() const noexcept { return imgAtlas_; }
    std::span<const std::unique_ptr<AtlasRegion>> GetRegions() const noexcept { return regions_; }

    struct Info {
        int totalPixels = 0, usedPixels = 0, fragmentPixels = 0, totalImages = 0, atlasImages = 0;
    };
    Info GetAtlasInfo() const;
    /// Trimmed: only as large as the images need.
    Bytes GetPng(bool trim = false) const;

    // The layout as a text: the skyline and the place of every image.
    Text GetHint() const;
    /// From now on listed images go to their places in the layout. A layout that can't be read counts as
    /// none.
    void SetHint(const Text& data, std::span<const Text> excludeFiles = {});
    /// Takes a finished atlas with its layout.
    void Load(Ref<Image> image, const Text& hint, std::span<const Text> excludeFiles);
    /// An image that the finished atlas holds, or null. The file is only asked for its size.
    Ref<Image> LoadImageFromAtlas(const Text& file, ByteView data);

    /// The highest first, then the widest; images that belong in no atlas last.
    static void SortForAtlas(std::vector<Ref<Image>>& images);
    /// Whether two rectangles share a pixel.
    static constexpr bool CheckHitRect(int x1, int y1, int w1, int h1, int x2, int y2, int w2,
                                       int h2) noexcept {
        return x2 + w2 > x1 && y2 + h2 > y1 && x1 + w1 > x2 && y1 + h1 > y2;
    }

  private:
    struct HeightPoint {
        int X, Y;  // the first free row of a column
    };
    struct Cells {
        int left, top, right, bottom;
    };

    explicit ImageAtlas(int id) : id_(id) {}

    Cells GetBspRect(const AtlasRegion& region) const noexcept;
    template <class Action>
    void ForCells(const AtlasRegion& region, Action action);
    void RegistBSP(AtlasRegion& region);
    void UnregistBSP(const AtlasRegion& region);

    void Pack(AtlasRegion& region);
    bool PackByHint(AtlasRegion& region);
    void PackInSpace(AtlasRegion& region, int space);
    bool PackBySkyline(AtlasRegion& region);
    bool IsFree(const AtlasRegion& candidate) const;
    void Write(AtlasRegion& region);
    static void GiveTexture(Image& image, std::span<const host::Pixel> pixels);
    void ClearPlaces();

    static Text HintKey(const Text& name, int width, int height) {
        return Concat(name, u",", width, u",", height);
    }
    void ReadHint(const Text& data, std::span<const Text> excludeFiles);

    int id_;
    Types type_ = Types::Create;
    Ref<Image> imgAtlas_;
    std::vector<std::unique_ptr<AtlasRegion>> regions_;  // in the order they were offered
    std::vector<std::unique_ptr<AtlasRegion>> spaces_;
    std::vector<HeightPoint> heightMap_, hintHeightMap_;
    std::unordered_map<Text, std::unique_ptr<AtlasRegion>> hintRegions_;  // by name and size
    int columns_ = 0, rows_ = 0;
    std::vector<std::vector<AtlasRegion*>> bspMap_;
    bool change_ = false;
};

}  // namespace tarvex

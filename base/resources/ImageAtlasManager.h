#pragma once

#include "base/resources/ImageAtlas.h"

namespace tarvex {

/// Owns the atlases. From any thread; the work is done on the UI thread.
class ImageAtlasManager {
  public:
    static ImageAtlasManager& GetInstance();

    /// While it is off, no image enters an atlas.
    void SetEnable(bool enable) noexcept { enable_ = enable; }
    bool IsEnabled() const noexcept { return enable_; }

    /// Images of an atlas that is there already get their pixels back.
    void CreateImageAtlas(int id, int width, int height, Image::Format format = Image::Format::Default,
                          Image::Filter filter = Image::Filter::Default);
    /// Makes the atlas unless it is there in that size. A size below 1 means any.
    void CheckAtlas(int id, int size);
    /// Null for an empty slot. Throws for an id beyond the list.
    ImageAtlas* GetAtlas(int id) const { return port::At(imageAtlas_, id).get(); }
    int GetAtlasCount() const noexcept { return static_cast<int>(imageAtlas_.size()); }

    Image::Result ImageToAtlas(int id, Image& image);
    /// A batch, in slices of the frames, into up to `max` atlases from `id` on. What doesn't fit keeps its
    /// own texture. With a layout, the images that it lists go to their places.
    void ImageToAtlas(int id, int max, int size, std::vector<Ref<Image>> images, const Text& hint = nullptr);
    /// Into one atlas.
    void ImageToAtlas(int id, int size, std::vector<Ref<Image>> images, const Text& hint = nullptr) {
        ImageToAtlas(id, 1, size, std::move(images), hint);
    }
    void AtlasToImage(Image& image);
    void RemoveAtlas(Image& image);
    /// -1: all of them.
    void Compaction(int id = -1);

    /// Takes a finished atlas, from which packages then get their images.
    void LoadImageAtlas(int id, Ref<Image> image, const Text& hint, std::span<const Text> excludeFiles = {});
    bool HasLoadedAtlas() const noexcept { return loadAtlas_; }
    Ref<Image> LoadImageFromAtlas(const Text& file, ByteView data);

    /// For developers: pictures and layouts of all atlases, or of one, into "atlas/" of the data folder.
    void SavePng(int id = -1);
    /// -1: all of them.
    void Dispose(int id = -1);

  private:
    std::unique_ptr<ImageAtlas>& Slot(int id);

    std::vector<std::unique_ptr<ImageAtlas>> imageAtlas_;
    bool enable_ = true;
    bool loadAtlas_ = false;
};

}  // namespace tarvex

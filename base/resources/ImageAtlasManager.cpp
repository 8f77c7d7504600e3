/*
 * Keeps the atlases in a list whose index is the id, and passes requests on to them. Most of the
 * work runs through RunOnUiThread, which has to finish before it returns, because the lambdas use
 * the caller's locals and results are read right after. Calls nest: ImageToAtlas may call
 * CreateImageAtlas from within its own lambda. An atlas is made on demand, and a batch moves on to
 * the next id with what is left over. An empty slot is null and keeps the other ids in place.
 */
#include "base/resources/ImageAtlasManager.h"

#include "base/io/Storage.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/port/UiThread.h"
#include "base/resources/ResourceManager.h"

#include <algorithm>
#include <map>

namespace tarvex {
namespace {

// The side of an atlas for which no size was asked.
constexpr int kUsualSize = 512;

ByteView AsBytes(const std::string& text) {
    // Only a view: a temporary string lives until the end of the full expression, which is enough
    // for the write calls below, but a stored view would dangle.
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

/// Pictures, layout and what is wrong with it.
void Save(const ImageAtlas& atlas) {
    const auto write = [&](std::u16string_view end, ByteView data) {
        Storage::Write(Storage::MEDIA_DATAFOLDER, Concat(u"atlas/", atlas.GetImage()->GetName(), end), data);
    };
    write(u".png", atlas.GetPng(true));
    write(u"_check.png", atlas.GetPng());
    write(u".txt", AsBytes(atlas.GetHint().ToUtf8()));

    TextBuilder left, twice;
    std::map<Text, int> counts;
    for (const auto& region : atlas.GetRegions()) {
        const Text name = region->Image->GetFullName();
        // Separates the names instead of ending each one, so the list has no empty last line.
        if (!region->Valid) left.Add(left.Length() == 0 ? u"" : u"\n").Add(name);
        const Text sized = Concat(name, u" (", region->Width, u"x", region->Height, u")\n");
        // Equal to 2 rather than above 1, so a name that occurs five times is listed once. Name
        // and size are also the key of a layout, where such images would share one entry.
        if (!name.IsEmpty() && ++counts[sized] == 2) twice.Add(sized);
    }
    if (left.Length() > 0) write(u"_over.txt", AsBytes(left.Build().ToUtf8()));
    if (twice.Length() > 0) write(u"_重複.txt", AsBytes(twice.Build().ToUtf8()));
}

}  // namespace

ImageAtlasManager& ImageAtlasManager::GetInstance() {
    // Never destroyed: images that live as long as the program ask for it when they go.
    static auto& instance = *new ImageAtlasManager;
    return instance;
}

std::unique_ptr<ImageAtlas>& ImageAtlasManager::Slot(int id) {
    if (id < 0 || id >= Image::kMaxAtlases) throw port::ArgumentOutOfRangeException(Concat(u"atlas ", id));
    // Slots in between stay null: id 3 in a list of one makes four slots. Growing may move the
    // list, so a reference from an earlier call must not be used after a call with a higher id.
    if (id >= GetAtlasCount()) imageAtlas_.resize(static_cast<std::size_t>(id) + 1);
    return imageAtlas_[static_cast<std::size_t>(id)];
}

void ImageAtlasManager::CreateImageAtlas(int id, int width, int height, Image::Format format,
                                         Image::Filter filter) {
    if (!enable_) return;
    RunOnUiThread([&] {
        std::unique_ptr<ImageAtlas>& atlas = Slot(id);
        // Default has to be resolved before the comparison below, or an atlas in ARGB32 would not
        // be recognised as fitting.
        if (format == Image::Format::Default) format = Image::Format::ARGB32;
        if (filter == Image::Filter::Default) filter = Image::DEFAULT_FILTER;
        if (atlas && atlas->GetType() == ImageAtlas::Types::Create &&
            atlas->GetImage()->GetWidth() == width && atlas->GetImage()->GetHeight() == height &&
            atlas->GetImage()->GetFormat() == format) {
            // The atlas is used again. Its images get their pixels back first, because Reset drops
            // the regions through which they are drawn.
            atlas->AtlasToImages();
            atlas->Reset();
            atlas->GetImage()->SetFilterMode(filter);
            return;
        }
        // The old atlas goes before the new one is made, so the two don't exist side by side. If
        // making it throws, the slot stays empty.
        atlas = nullptr;
        atlas = ImageAtlas::CreateImageAtlas(id, width, height, format, filter);
    });
}

void ImageAtlasManager::CheckAtlas(int id, int size) {
    // GetAtlas throws beyond the list, hence the look at the count first.
    if (const ImageAtlas* atlas = id < GetAtlasCount() ? GetAtlas(id) : nullptr) {
        const Ref<Image>& image = atlas->GetImage();
        // Below 1, an atlas of any size will do; otherwise both sides must match or it is made
        // anew.
        if (size < 1 || (image->GetWidth() == size && image->GetHeight() == size)) return;
    }
    if (size < 1) size = kUsualSize;
    CreateImageAtlas(id, size, size, Image::Format::ARGB32);
}

Image::Result ImageAtlasManager::ImageToAtlas(int id, Image& image) {
    auto result = Image::Result::Failure;
    RunOnUiThread([&] {
        try {
            if (!Slot(id)) CreateImageAtlas(id, kUsualSize, kUsualSize, Image::Format::ARGB32);
            if (!Slot(id)) return;  // atlases are switched off
            const AtlasRegion& region = Slot(id)->ImageToAtlas(image);
            // An image that the layout lists counts as a success even without a valid place, so a
            // batch doesn't carry it on to the next atlas.
            result = region.Valid || region.Hint ? Image::Result::Success : Image::Result::Over;
        } catch (const std::exception& error) {
            // The result stays Failure, which a batch doesn't try again; it does so for Over
            // alone.
            if (Config::PRINT) Log::Info(u"ImageToAtlas", error);
        }
    });
    return result;
}

void ImageAtlasManager::ImageToAtlas(int id, int max, int size, std::vector<Ref<Image>> images,
                                     const Text& hint) {
    if (!enable_) return;
    RunOnUiThread([&] {
        CheckAtlas(id, size);
        // The layout applies to the first atlas only; the ones after it are packed freely.
        if (hint) GetAtlas(id)->SetHint(hint);
    });
    ImageAtlas::SortForAtlas(images);
    const auto offer = [&] {
        std::vector<Ref<Image>> over;
        // Index by index until the task returns false. It must be through when the call returns,
        // since images is replaced right after.
        ResourceManager::StartAsyncTask(ResourceManager::YieldTime, [&](int index) {
            if (index >= std::ssize(images)) return false;
            const Ref<Image>& image = images[static_cast<std::size_t>(index)];
            if (image && image->SetImageAtlasId(id) == Image::Result::Over) over.push_back(image);
            return true;
        });
        images = std::move(over);
    };
    // What is left over is tried once more below all the others, then in the next atlas.
    const int last = id + max - 1;
    for (offer(); !images.empty(); offer()) {
        RunOnUiThread([&] { GetAtlas(id)->RaiseHeightMap(); });
        offer();
        if (images.empty() || ++id > last) return;
        CheckAtlas(id, size);
    }
}

void ImageAtlasManager::AtlasToImage(Image& image) {
    RunOnUiThread([&] {
        // The region is looked up on the UI thread, where it may change, and names its atlas, so
        // no id is needed. An image without a region is left alone.
        if (const AtlasRegion* region = image.GetAtlasRegion()) region->Atlas->AtlasToImage(image);
    });
}

void ImageAtlasManager::RemoveAtlas(Image& image) {
    RunOnUiThread([&] {
        if (const AtlasRegion* region = image.GetAtlasRegion()) region->Atlas->RemoveAtlas(image);
    });
}

void ImageAtlasManager::Compaction(int id) {
    if (!enable_) return;
    RunOnUiThread([&] {
        for (const auto& atlas : imageAtlas_) {
            if (atlas && (id == -1 || atlas->GetId() == id)) atlas->Compaction();
        }
    });
}

void ImageAtlasManager::LoadImageAtlas(int id, Ref<Image> image, const Text& hint,
                                       std::span<const Text> excludeFiles) {
    if (!enable_) return;
    RunOnUiThread([&] {
        const int size = Image::GetPowerOf2Value(std::max(image->GetWidth(), image->GetHeight()));
        std::unique_ptr<ImageAtlas>& atlas = Slot(id);
        atlas = nullptr;
        // Made without a picture, so Load has to follow at once: until then GetImage() is null.
        atlas = ImageAtlas::CreateImageAtlas(id, size, size, Image::Format::Default, Image::Filter::Default,
                                             false);
        atlas->Load(std::move(image), hint, excludeFiles);
        // Comes last, so a Load that throws doesn't set it.
        loadAtlas_ = true;
    });
}

Ref<Image> ImageAtlasManager::LoadImageFromAtlas(const Text& file, ByteView data) {
    for (const auto& atlas : imageAtlas_) {
        if (!atlas) continue;
        // The atlas with the lowest id that holds the file wins.
        if (Ref<Image> image = atlas->LoadImageFromAtlas(file, data)) return image;
    }
    return nullptr;
}

void ImageAtlasManager::SavePng(int id) {
    // Files of an earlier run, such as an "_over.txt" that is no longer needed, would otherwise
    // stay. This also happens when just one atlas is saved.
    Storage::Delete(Storage::MEDIA_DATAFOLDER, u"atlas/");
    Storage::Write(Storage::MEDIA_DATAFOLDER, u"atlas/", {});
    for (const auto& atlas : imageAtlas_) {
        if (atlas && (id == -1 || atlas->GetId() == id) && !atlas->GetRegions().empty()) Save(*atlas);
    }
}

void ImageAtlasManager::Dispose(int id) {
    RunOnUiThread([&] {
        for (auto& atlas : imageAtlas_) {
            // The slot is emptied but not erased, since erasing would shift the ids behind it.
            if (atlas && (id == -1 || atlas->GetId() == id)) atlas = nullptr;
        }
    });
}

}  // namespace tarvex

/*
 * Pictures that hold a texture, give it up when it goes unused and make it again from their
 * source. Constructors only record where the encoded file lies; Use reads and decodes it and hands
 * the new texture to SetTexture. Textures that may go stand in one shared list with a sum of
 * pixels: KeepBudget drops entries once a limit is passed, UnuseExpirationImages those idle for
 * too long. That list and the textures belong to the UI thread, which Use, Unuse and Dispose reach
 * through RunOnUiThread. The list of all images is separate and has its own mutex, since images
 * are constructed on other threads too.
 */
#include "base/resources/Image.h"

#include "base/graphics/Graphics.h"
#include "base/io/Storage.h"
#include "base/port/Config.h"
#include "base/port/InputStream.h"
#include "base/port/JSystem.h"
#include "base/port/JThread.h"
#include "base/port/Log.h"
#include "base/port/TarvexException.h"
#include "base/port/UiThread.h"
#include "base/resources/ImageAtlasManager.h"
#include "base/resources/ResourceManager.h"
#include "host/Images.h"

#include <algorithm>
#include <bit>
#include <mutex>

namespace tarvex {
namespace {

using host::gpu::TextureId;

/// Packages construct their images on loading threads.
struct AllImages {
    std::mutex mutex;
    // These pointers own nothing. An image enters itself when it is constructed and Dispose takes
    // it out, so an entry must not outlive its object.
    std::vector<Image*> list;

    static AllImages& Get() {
        // Allocated once and not deleted, so that an image destroyed late, by the destructor of
        // some static object, still finds the mutex and the list.
        static AllImages& all = *new AllImages;
        return all;
    }
};

/// A second attempt: between the two, memory may have been freed.
template <class Action>
auto RetryWithoutMemory(Action action) {
    // The action starts over from its beginning, so it must be repeatable. A second bad_alloc goes
    // on to the caller.
    try {
        return action();
    } catch (const std::bad_alloc&) {
        return action();
    }
}

TextureId CreateTexture(int width, int height, Image::Format format, Image::Filter filter) {
    // The casts check nothing: both pairs of enums have to use the same numbers.
    return host::gpu::CreateTexture(width, height, static_cast<host::gpu::Format>(format),
                                    static_cast<host::gpu::Filter>(filter));
}

TextureId MakeTexture(const host::Bitmap& bitmap, Image::Format format, Image::Filter filter) {
    return RetryWithoutMemory([&] {
        if (format == Image::Format::Default) format = Image::DEFAULT_FORMAT;
        if (filter == Image::Filter::Default) filter = Image::DEFAULT_FILTER;
        const TextureId texture = CreateTexture(bitmap.width, bitmap.height, format, filter);
        // The pixels go over unchanged, so a bitmap has its rows in the order of a texture.
        std::ranges::copy(bitmap.pixels, host::gpu::Pixels(texture).begin());
        host::gpu::Apply(texture);
        return texture;
    });
}

}  // namespace

// --- Making and disposing ----------------------------------------------------------------------------------

Image::Image() {
    // The other constructors delegate to this one. Once it has finished, an exception in their own
    // bodies runs ~Image, which takes the entry out of the list again.
    AllImages& all = AllImages::Get();
    const std::scoped_lock lock(all.mutex);
    all.list.push_back(this);
}

Image::Image(TextureId texture) : Image() {
    SetTexture(texture);
}

Image::Image(Bytes src) : Image() {
    // The size is read before the bytes are moved away. Callers thus get the width and height
    // without any decoding.
    const AreaSize size = GetAreaSize(src);
    width_ = size.width;
    height_ = size.height;
    source_.data = std::move(src);
}

Image::Image(Text file, Text paletteFile) : Image(-1, -1, std::move(file), std::move(paletteFile)) {}

Image::Image(int rsId, int rcId, Text file, Text paletteFile) : Image() {
    width_ = height_ = 240;  // until it is read
    source_.file = std::move(file);
    source_.paletteFile = std::move(paletteFile);
    source_.rsId = rsId;
    source_.rcId = rcId;
}

// An exception that left the destructor would end the program, so both kinds stop here.
Image::~Image() {
    if (isDisposed_) return;
    try {
        Dispose();
    } catch (const std::exception& error) {
        Log::Info(u"~Image", error);
    } catch (const port::ThreadAbort&) {
        // On a worker while the program ends, which gives everything back.
    }
}

Ref<Image> Image::CreateImage(int width, int height, Format format, Filter filter) {
    Ref<Image> image;
    RunOnUiThread([&] {
        // Default means RGB24 here, without alpha, whereas MakeTexture turns it into
        // DEFAULT_FORMAT.
        if (format == Format::Default) format = Format::RGB24;
        if (filter == Filter::Default) filter = DEFAULT_FILTER;
        image = Make<Image>();
        // Both flags have to be set before SetTexture, which enters an image without a source into
        // the shared list only if isCreateImage_ is set.
        image->isCreateImage_ = image->lockExpiration_ = true;
        image->SetTexture(CreateTexture(width, height, format, filter));
    });
    return image;
}

Ref<Image> Image::CreateImage(std::span<const int> rgb, int width, int height, Format format, Filter filter) {
    Ref<Image> image = CreateImage(width, height, format, filter);
    image->SetRGBPixels(0, 0, width, height, rgb);
    return image;
}

Ref<Image> Image::Load(ByteView data, Format format, Filter filter) {
    return Load(Decode(data), format, filter);
}

Ref<Image> Image::Load(InputStream& stream, Format format, Filter filter) {
    return Load(stream.TakeRest(), format, filter);
}

Ref<Image> Image::Load(const Text& path, Format format, Filter filter) {
    const std::optional<Bytes> data = Storage::Read(Storage::MEDIA_RESOURCE, path);
    if (!data) throw IOException(Concat(u"no file: ", path));
    return Load(*data, format, filter);
}

// Touches no texture, so a loading thread can do this slow part and leave only the Load of the
// result to the UI thread.
Image::Decoded Image::Decode(ByteView data) {
    return RetryWithoutMemory([&]() -> Decoded {
        std::optional<host::Bitmap> bitmap = host::images::Decode(data);
        if (!bitmap) throw IllegalFileException(u"neither a PNG nor a JPEG picture");
        int alphaType = GetAlphaType(data);
        // Looking through the pixels is the fallback for when the encoded data gives no answer,
        // and has to happen before the bitmap is moved into the result.
        if (alphaType == -1) alphaType = GetAlphaType(bitmap->pixels);
        return {std::move(*bitmap), alphaType};
    });
}

Ref<Image> Image::Load(const Decoded& picture, Format format, Filter filter) {
    return RunOnUiThread([&] {
        Ref<Image> image = Make<Image>(MakeTexture(picture.bitmap, format, filter));
        // Default counts as a format with alpha, which fits, as MakeTexture makes ARGB32 of it.
        image->alphaType_ = IsAlphaFormat(format) ? picture.alphaType : ALPHATYPE_OPAQUE;
        return image;
    });
}

TextureId Image::DecodeByteArray(ByteView data, Format format, Filter filter) {
    return MakeTexture(Decode(data).bitmap, format, filter);
}

// Returns an empty image at once. A thread then waits for an update with time left, runs the
// method on the UI thread and moves the result into that image. The thread holds only a weak
// reference, so an image nobody wants any more can go before its turn.
Ref<Image> Image::CreateAsyncImage(std::function<Ref<Image>()> method) {
    constexpr std::int64_t kMillisPerUpdate = 10;
    const Ref<Image> image = Make<Image>();
    const auto fill = [method = std::move(method), weak = Weak<Image>(image.Shared())] {
        JThread::Sleep(50);
        for (bool done = false; !done; JThread::Sleep(done ? 0 : 10)) {
            RunOnUiThread([&] {
                // The time is checked before the work and not during it. If a method takes 30 ms,
                // the sum stands at 30 and the next ones wait until ResetAsyncImageTime sets it to
                // 0.
                if (asyncImageTime_ >= kMillisPerUpdate) return;
                // Set before the target is looked up, so that the thread also ends when the image
                // is gone or disposed.
                done = true;
                const Ref<Image> target = Lock(weak);
                if (!target || target->isDisposed_) return;
                const std::int64_t start = JSystem::CurrentTimeMillis();
                const Ref<Image> made = method();
                // The method is foreign code and may have disposed the target meanwhile; a null
                // result leaves the image empty.
                if (made && !target->isDisposed_) target->TakeOver(*made);
                asyncImageTime_ += JSystem::CurrentTimeMillis() - start;
            });
        }
    };
    JThread(fill).Start();
    return image;
}

// Moves texture, source and settings over, then disposes the other image. The target stays the
// same object, so references handed out earlier show the new picture.
void Image::TakeOver(Image& from) {
    // Taken out first, so that the Dispose at the end finds no texture to destroy.
    const TextureId texture = std::exchange(from.image_, TextureId::None);
    from.RemoveFromSourceImages();
    Resource = from.Resource;
    name_ = from.name_;
    width_ = from.width_;
    height_ = from.height_;
    source_ = std::move(from.source_);
    useBin_ = from.useBin_;
    lockExpiration_ = from.lockExpiration_;
    isCreateImage_ = from.isCreateImage_;
    isForceExpiration_ = from.isForceExpiration_;
    transparentColor_ = from.transparentColor_;
    alpha_ = from.alpha_;
    alphaType_ = from.alphaType_;
    optimized_ = from.optimized_;
    standard_ = from.standard_;
    renderQueue_ = from.renderQueue_;
    imageAtlasId_ = from.imageAtlasId_;
    // Comes after the source and the expiration flags, because SetTexture decides by them whether
    // the image enters the shared list.
    if (texture != TextureId::None) SetTexture(texture);
    from.Dispose();
}

// Can be called repeatedly; later calls return at once. The size is cleared only after Release,
// which still needs the area for the sums it corrects.
void Image::Dispose() {
    if (isDisposed_) return;
    isDisposed_ = true;
    if (image_ != TextureId::None || atlasRegion_) {
        RunOnUiThread([this] {
            Release();
            if (atlasRegion_) ImageAtlasManager::GetInstance().RemoveAtlas(*this);
        });
    }
    source_ = {};
    optimized_ = nullptr;
    Tasks.Clear();
    width_ = height_ = 0;

    AllImages& all = AllImages::Get();
    // Locked only after the work on the UI thread is done. Holding the mutex while waiting could
    // block for good, as the UI thread needs it to construct an image.
    const std::scoped_lock lock(all.mutex);
    std::erase(all.list, this);
}

std::vector<Image*> Image::All() {
    AllImages& all = AllImages::Get();
    const std::scoped_lock lock(all.mutex);
    // A copy, so the caller can dispose images while going through it. The pointers keep no image
    // alive.
    return all.list;
}

// --- What it is --------------------------------------------------------------------------------------------

TextureId Image::GetTexture2D() const {
    if (image_ != TextureId::None && host::gpu::IsTarget(image_))
        throw port::InvalidOperationException(Concat(u"[", name_, u"] is no Texture2D"));
    return image_;
}

Ref<Graphics> Image::GetGraphics() {
    if (image_ == TextureId::None) return nullptr;
    return RunOnUiThread([this] { return Make<Graphics>(Self(this)); });
}

Image::Format Image::GetFormat() const {
    return image_ == TextureId::None ? DEFAULT_FORMAT : static_cast<Format>(host::gpu::GetFormat(image_));
}

Image::Filter Image::GetFilter() const {
    return image_ == TextureId::None ? DEFAULT_FILTER : static_cast<Filter>(host::gpu::GetFilter(image_));
}

// Atlas layouts look images up by this name and their size, so a changed folder or name loses the
// prepared place.
Text Image::GetFullName() const {
    const Text folder = Resource ? Resource->GetFolderName() : nullptr;
    return folder.IsEmpty() ? name_ : Concat(folder, u"/", name_);
}

int Image::GetPowerOf2Value(int value) noexcept {
    // 240 gives 256 and 256 stays 256; 1, 0 and negative values come back unchanged. The value
    // must not exceed 2^30, the largest power of two in an int.
    return value <= 1 ? value : static_cast<int>(std::bit_ceil(static_cast<unsigned>(value)));
}

void Image::SetListOptions(const ListOptions& options) noexcept {
    useBin_ = options.bin;
    imageAtlasId_ = options.atlasId;
    renderQueue_ = options.renderQueue;
}

void Image::LoadOptimize(ByteView data, std::span<const Ref<Image>> images) {
    if (GetFileFormat(data)) return;  // packaged files answer to other extensions as well
    if (auto pieces = ImagePieces::Read(data, images)) SetOptimize(std::move(pieces));
}

// --- Having a texture and losing it ------------------------------------------------------------------------

void Image::SetTexture(TextureId texture) {
    // Has to come before the new size is stored: Release subtracts the area of the old texture,
    // computed from width_ and height_.
    Release();
    image_ = texture;
    width_ = host::gpu::Width(texture);
    height_ = host::gpu::Height(texture);
    // Counts as a use, so that a new texture isn't taken for one long idle.
    checkCount_ = Config::checkCount_;
    if (Config::COUNT_ENABLE) Config::createImageArea_ += Area();
    // Images that have a source or were created empty count towards the pixel limit. One that may
    // merely expire is listed without its pixels, and others aren't listed at all.
    if (!source_.IsEmpty() || isCreateImage_)
        AddToSourceImages(true);
    else if (isForceExpiration_ && !lockExpiration_)
        AddToSourceImages(false);
}

void Image::Release() {
    // Before the early return, and while width_ and height_ still describe the texture.
    RemoveFromSourceImages();
    if (image_ == TextureId::None) return;
    if (Config::COUNT_ENABLE) Config::createImageArea_ -= Area();
    host::gpu::Destroy(std::exchange(image_, TextureId::None));
}

void Image::AddToSourceImages(bool countPixels) {
    if (std::ranges::find(sourceImageList_, this) != sourceImageList_.end()) return;
    sourceImageList_.push_back(this);
    isCounted_ = countPixels;
    // The same area is subtracted on removal, so the size must not change while the image is
    // listed.
    if (isCounted_) sourceImagePixels_ += Area();
}

void Image::RemoveFromSourceImages() {
    if (std::erase(sourceImageList_, this) == 0) return;
    if (std::exchange(isCounted_, false)) sourceImagePixels_ -= Area();
}

Image::Files Image::ReadSource() const {
    // Bytes held in memory win over the file. After KeepLoaded they already contain the colours of
    // the palette file.
    if (source_.data) return {source_.data, source_.optimized};
    Files files;

    const auto read = [this, &files](const auto& exists, const auto& get) {
        files.image = get(source_.file);
        if (files.image && source_.paletteFile) {
            if (const std::optional<Bytes> palette = get(source_.paletteFile))
                OverwritePaletteData(*files.image, *palette);
        }
        const Text optionFile = GetOptionFile(source_.file);
        // The option file is skipped when the pieces are already known, as they survive the loss
        // of the texture.
        if (!optimized_ && optionFile && exists(optionFile)) files.optimized = get(optionFile);
    };
    if (source_.rsId == -1) {
        constexpr int kMedia = Storage::MEDIA_RESOURCE;
        read([](const Text& name) { return Storage::Exists(kMedia, name); },
             [](const Text& name) { return Storage::Read(kMedia, name); });
    } else {
        const JarInflater& jar = ResourceManager::OpenJarCache(source_.rsId, source_.rcId);
        read([&jar](const Text& name) { return jar.Exist(name); },
             [&jar](const Text& name) { return jar.GetData(name); });
    }
    return files;
}

// Does nothing for an image that has its texture, lies in an atlas or has no source. A missing
// file is only logged, while data that can't be decoded throws.
void Image::Use() {
    if (image_ != TextureId::None || source_.IsEmpty() || IsInAtlas()) return;
    RunOnUiThread([this] {
        const Files files = ReadSource();
        if (!files.image) {
            if (Config::PRINT)
                Log::Info(
                    Concat(u"Image.use() 失敗 [", name_, u"]", source_.file ? u" file=" : u"", source_.file));
            return;
        }
        const Decoded picture = Decode(*files.image);
        SetTexture(MakeTexture(picture.bitmap, Format::Default, Filter::Default));
        // A type that is already known stays, including one set through SetAlphaType.
        if (alphaType_ == -1) alphaType_ = picture.alphaType;
        // Right after SetTexture, while this image is the last in the list and therefore spared.
        KeepBudget();
        if (files.optimized && !optimized_) LoadOptimize(*files.optimized, {});
        ImageAtlasManager& atlases = ImageAtlasManager::GetInstance();
        // Comes last, because a successful move copies the pixels into the atlas and releases the
        // texture made above.
        if (imageAtlasId_ != -1 && atlases.IsEnabled()) atlases.ImageToAtlas(imageAtlasId_, *this);
    });
}

void Image::MarkUsed() noexcept {
    checkCount_ = Config::checkCount_;
}

void Image::KeepLoaded() {
    if (useBin_ && source_.rsId != -1) {
        // Read first and stored afterwards. If the bytes are already held, ReadSource returns
        // those and a repeated call changes nothing.
        Files files = ReadSource();
        source_.data = std::move(files.image);
        source_.optimized = std::move(files.optimized);
    } else {
        Use();
        lockExpiration_ = true;
    }
}

void Image::DropLoaded() {
    Unuse();
    // Only bytes from an archive can be read again. With an rsId of -1 they may be the sole
    // source, so they stay.
    if (source_.rsId != -1) {
        source_.data.reset();
        source_.optimized.reset();
    }
    lockExpiration_ = true;
}

// For drawing, where a broken picture must not stop the frame. The image stays without a texture,
// so the next CheckUse tries again.
void Image::UseOrLog() {
    try {
        Use();
    } catch (const std::exception& error) {
        if (Config::PRINT) Log::Info(u"imageCheckUse", error);
    }
}

// Drops one image per round until both limits hold or no candidate is left. Each Expire takes its
// image off the list, which brings the loop to an end.
void Image::KeepBudget() {
    const auto isOver = [] {
        return (sourceImageMaxCount_ > 0 &&
                std::ssize(sourceImageList_) > static_cast<std::ptrdiff_t>(sourceImageMaxCount_)) ||
               (sourceImageMaxPixels_ > 0 && sourceImagePixels_ > sourceImageMaxPixels_);
    };
    while (sourceImageList_.size() >= 2 && isOver()) {
        // Long unused ones first, large ones before small ones; never the one that was just added.
        Image* victim = nullptr;
        std::int64_t greatest = 0;
        for (std::size_t i = 0; i + 1 < sourceImageList_.size(); ++i) {
            Image* image = sourceImageList_[i];
            if (image->lockExpiration_ && image->isCreateImage_) continue;  // what was painted would be lost
            const std::int64_t unused = std::int64_t{Config::checkCount_} - image->checkCount_;
            // One idle frame weighs as much as 100,000 pixels: 1000 against 100,000 / 100.
            const std::int64_t score = unused * 1000 - image->Area() / 100;
            // The first candidate is taken whatever its score, as scores can be negative: no idle
            // frame and 240 by 240 pixels give -576.
            if (!victim || score > greatest) {
                victim = image;
                greatest = score;
            }
        }
        if (!victim) return;
        if (Config::USE_UNUSE_CHECK && victim->checkCount_ + 1 == Config::checkCount_)
            Log::Info(Concat(u"[", victim->name_, u"] use-unuse"));
        victim->Expire();
    }
}

// An image without a source could not come back, so it is disposed; others only lose their texture
// until the next Use.
void Image::Expire() {
    if (isCreateImage_ || isForceExpiration_)
        Dispose();
    else
        Unuse();
}

void Image::Unuse() {
    if (image_ == TextureId::None || (source_.IsEmpty() && !isCreateImage_)) return;
    RunOnUiThread([this] {
        Release();
        if (atlasRegion_) ImageAtlasManager::GetInstance().RemoveAtlas(*this);
    });
}

void Image::SetExpiration(bool yes, int validateFrames) {
    // Such an image is normally not listed. The flag makes Expire dispose it, and SetTexture list
    // it again when it gets another texture.
    if (source_.IsEmpty() && !isCreateImage_) {
        isForceExpiration_ = true;
        RunOnUiThread([this, yes] {
            if (!yes)
                RemoveFromSourceImages();
            else if (image_ != TextureId::None)
                AddToSourceImages(false);
            checkCount_ = Config::checkCount_;
        });
    }
    localSourceImageValidateFrames_ = validateFrames;
    lockExpiration_ = !yes;
}

void Image::UnuseExpirationImages() {
    // Runs backwards, because Expire removes the entry at i and moves later ones down.
    for (std::size_t i = sourceImageList_.size(); i-- > 0;) {
        // Disposing one image may remove further entries, so the index is checked again.
        if (i >= sourceImageList_.size()) continue;
        Image* image = sourceImageList_[i];
        const int limit = image->localSourceImageValidateFrames_ == -1
                              ? sourceImageValidateFrames_
                              : image->localSourceImageValidateFrames_;
        if (limit <= 0 || image->lockExpiration_) continue;
        // With a limit of 100 and a last use in frame 50, the image stays through frame 150 and
        // goes in frame 151.
        if (Config::checkCount_ - image->checkCount_ > limit) image->Expire();
    }
}

void Image::SetAtlasRegion(const AtlasRegion* region) noexcept {
    atlasRegion_ = region;
    // Follows the region, so letting go also forgets the atlas. A caller that wants to keep an id
    // has to set it afterwards.
    imageAtlasId_ = region ? region->Atlas->GetId() : -1;
    if (!region) return;
    width_ = region->Width;  // one from a finished atlas has no size yet
    height_ = region->Height;
}

// Brings the image back to a texture of its own first, as packing reads the pixels from there, and
// only then passes it to the new atlas.
Image::Result Image::SetImageAtlasId(int id) {
    ImageAtlasManager& atlases = ImageAtlasManager::GetInstance();
    if (!atlases.IsEnabled()) return Result::Failure;
    if (!atlasRegion_) imageAtlasId_ = -1;  // an image goes to its atlas as soon as it has a texture
    CheckUse();
    atlases.AtlasToImage(*this);
    // Set after AtlasToImage, since SetAtlasRegion resets it to -1 when the old region goes.
    imageAtlasId_ = id;
    if (id == -1) return Result::Success;
    // Failure for want of a texture isn't final: the id stays, and a later Use that makes one
    // tries the atlas.
    return image_ == TextureId::None ? Result::Failure : atlases.ImageToAtlas(id, *this);
}

}  // namespace tarvex

/*
 * Answers what a sheet shows in a frame: its sprites, pictures and rectangles. The frame data is
 * constant and shared between a sheet and its copies, while the current frame, mirrors and offset
 * belong to each sheet. The data is held unmirrored, so lookups strip the 10000 from the frame
 * number and apply the mirrors to the result. Pictures come from the package that Resource points
 * to, which must be reset when the package goes.
 */
#include "base/resources/Seb.h"

#include "base/port/Log.h"
#include "base/resources/Image.h"
#include "base/resources/ResourceManager.h"
#include "base/resources/SebData.h"

#include <algorithm>

namespace tarvex {

Seb::Seb(ByteView data) {
    InputStream stream(data);
    data_ = std::make_shared<SebData>(stream);
}

Seb::Seb(InputStream& stream) : data_(std::make_shared<SebData>(stream)) {}

Seb::Seb(const Ref<Seb>& seb) : Resource(seb->Resource), name_(seb->name_), data_(seb->data_), isCopy_(true) {
    Copies().push_back(this);
}

std::vector<Seb*>& Seb::Copies() {
    static auto& copies = *new std::vector<Seb*>;  // sheets may go as late as the statics
    return copies;
}

// Reaches copies only, as other sheets aren't in the list. The package is just compared by
// address, so nothing in it is read.
void Seb::ForgetResource(const ResourceManager& package) noexcept {
    for (Seb* copy : Copies()) {
        if (copy->Resource == &package) copy->Resource = nullptr;
    }
}

Seb::~Seb() {
    if (isCopy_) std::erase(Copies(), this);
    // The list holds plain pointers, so the sheet must leave it before it goes. The two numbers
    // start at -2 and 0, so a new sheet doesn't match and skips the search.
    if (lastRenderFrame_ == renderFrame_) std::erase(thisFrameRenderSebs_, this);
}

void Seb::Dispose() {
    // An empty SebData rather than null, since the other methods use data_ without a check. Copies
    // keep the old frames.
    data_ = std::make_shared<SebData>();
    depthInfoList_.clear();
    currentFrame_ = 0;
}

int Seb::GetMaxFrame() const noexcept {
    return data_->frames;
}

int Seb::GetLayersNum() const noexcept {
    return data_->GetLayersNum();
}

Sprite Seb::GetSprite(int frame, int line) const {
    // A mirrored frame in a sheet mirrored horizontally comes out unmirrored, hence the !=. Frame
    // numbers have no vertical mirror.
    return data_->GetSprite(GetRemoveFlipFrame(frame), line, IsFlipFrame(frame) != flipU_, flipV_);
}

int Seb::WrapFrame(int frame) const noexcept {
    const int count = GetMaxFrame();
    // Wraps the frame but keeps its mirror: with 8 frames, 10012 becomes 10004. For a sheet
    // without frames, -1 leads GetSprite to an empty sprite.
    return count > 0 ? frame / 10000 * 10000 + frame % 10000 % count : -1;
}

bool Seb::CheckEmpty(int frame) const {
    for (const Sprite sprite : GetSprites(frame)) {
        if ((sprite.IsImage() || sprite.IsShape()) && (sprite.W != 0 || sprite.H != 0)) return false;
    }
    return true;
}

// --- Pictures ----------------------------------------------------------------------------------------------

std::span<const Ref<Image>> Seb::Images() const noexcept {
    if (!Resource) return {};
    // The span looks into the package's own list, so it mustn't be kept while that list changes.
    return Resource->img;
}

Ref<Image> Seb::GetImage(int texId) const {
    return Resource ? GetImage(Resource->img, texId, &Resource->CustomImages) : nullptr;
}

// The result refers to an element of the map or the span, or to the static null, so it lasts no
// longer than they do. Replacements come before the range check and so work for numbers outside
// the list too; a null or disposed one gives way to the package's picture.
const Ref<Image>& Seb::GetImage(std::span<const Ref<Image>> images, int texId,
                                const ImageMap* customImages) const {
    static const Ref<Image> none;
    if (customImages && !customImages->empty()) {
        const auto custom = customImages->find(texId);
        if (custom != customImages->end() && custom->second && !custom->second->IsDisposed())
            return custom->second;
    }
    // Negative numbers and an empty list are ordinary cases and don't reach the log.
    if (texId < 0 || images.empty()) return none;
    if (texId < static_cast<int>(images.size())) return images[texId];
    Log::Info(
        Concat(name_, u" のテクスチャIDが画像配列の範囲外を指しています。", texId, u"/", images.size()));
    return none;
}

int Seb::GetPixel(int frame, int layer, int x, int y) const {
    const Sprite sprite = GetSprite(frame, layer);
    const Ref<Image>& image = GetImage(Images(), sprite.TexId);
    // x and y count from the line's corner in the picture, whatever the mirrors: with U 64, x 3
    // reads column 67.
    return image ? image->GetARGBPixel(x + sprite.U, y + sprite.V) : 0;
}

// --- Rectangles --------------------------------------------------------------------------------------------

namespace {

Rect Find(const std::vector<Rect>& rects, int frame) noexcept {
    return frame >= 0 && frame < static_cast<int>(rects.size()) ? rects[frame] : Rect();
}

}  // namespace

Rect Seb::Mirror(Rect rect, bool flip) const noexcept {
    if (flip != flipU_) rect.X = MirroredStart(rect.X, rect.Width);
    if (flipV_) rect.Y = MirroredStart(rect.Y, rect.Height);
    return rect;
}

Rect Seb::GetBRect(int frame) const {
    return Mirror(Find(data_->rects, GetRemoveFlipFrame(frame)), IsFlipFrame(frame));
}

Rect Seb::GetBRect() const {
    return Mirror(data_->rect);
}

Rect Seb::GetBRect(int frame, int layer) const {
    // GetSprite has applied the mirrors already; a call of Mirror here would undo them.
    return GetSprite(frame, layer).GetRect();
}

Rect Seb::GetPixelRect(int frame) const {
    // Sheets without pixel rectangles fall back on the bounding ones.
    if (data_->pixelRects.empty()) return GetBRect(frame);
    return Mirror(Find(data_->pixelRects, GetRemoveFlipFrame(frame)), IsFlipFrame(frame));
}

Rect Seb::GetPixelRect() const {
    return Mirror(data_->pixelRects.empty() ? data_->rect : data_->pixelRect);
}

}  // namespace tarvex

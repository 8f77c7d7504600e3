/*
 * Collects the quads of one paint in batches, sorts the batches into drawing order and draws
 * several such collections as one picture. Add joins a primitive to the last batch while the
 * material stays the same; a change of depth, layer, subject or record clears joinable_ and so
 * starts a new batch. A paint runs BeginMesh, Add, EndMesh and then Render, which reads the order
 * that EndMesh has made. Look walks the same batches to find the subject at a point. Records share
 * their marks with the manager: deleting only sets flags, and EndAlterRender takes the quads out.
 */
#include "base/graphics/MeshManager.h"

#include "base/graphics/Region.h"
#include "base/port/Log.h"
#include "base/port/Profiler.h"
#include "base/resources/Image.h"

#include <algorithm>
#include <tuple>

namespace tarvex {

namespace {

// Where the first primitive of a paint lies, near the back.
constexpr float kStartDepth = 1498976;

}  // namespace

// Sets flags that the manager sees through the shared marks. A mark that BeginMesh has made dead
// is passed over, so an old record can't touch a newer picture. After Combine one hit among the
// marks is enough for true.
bool MeshRecord::Delete() {
    bool deleted = false;
    for (const auto& mark : marks_) {
        if (!mark->live || mark->deleted) continue;
        mark->deleted = deleted = true;
    }
    return deleted;
}

void MeshRecord::Combine(const MeshRecord& record) {
    const auto others = record.marks_;  // it may be this one
    marks_.insert(marks_.end(), others.begin(), others.end());
}

// The steps are 1.5 * 0.105 = 0.1575 off screen and 1024 * 0.105 = 107.52 otherwise. Near the
// start depth a float holds steps of 0.125, so the finer step comes out as 0.125 there; one below
// half of that would be rounded away.
MeshManager::MeshManager(Graphics& g, bool offscreen, bool dynamic) noexcept
    : graphics_(g),
      dynamic_(dynamic),
      depthScale_(offscreen ? 1.5f : 1024),
      depthStep_(depthScale_ * 0.105f) {
    BeginMesh();
}

// Cuts off the records of the previous picture before it forgets the batches. The quads keep their
// storage. With keepDepth the depth, layer and subject stay, so a paint whose first part has been
// drawn goes on in front of it.
void MeshManager::BeginMesh(bool keepDepth) {
    for (const auto& mark : marks_)
        mark->live = false;
    marks_.clear();
    record_ = nullptr;
    batches_.clear();
    order_.clear();
    count_ = 0;
    joinable_ = false;
    if (keepDepth) return;
    subject_ = nullptr;
    currentDepth_ = frontDepth_ = kStartDepth;
    currentLayer_ = 0;
}

void MeshManager::EndMesh() {
    static std::uint64_t versions = 0;
    version_ = ++versions;
    order_.clear();
    for (Batch& batch : batches_) {
        batch.bounds = Region::Around({quads_[batch.first].data(), batch.count * 4});
        // 100000 per layer outweighs the queues within one: without offsets, a transparent batch
        // of layer 0 has 3000 and a solid one of layer 1 has 102000, so it comes later.
        const int queue = batch.material.RenderQueue() + batch.layer * 100000;
        order_.push_back({queue, batch.z, static_cast<std::uint32_t>(order_.size())});
    }
    // Depths fall with each primitive, so most paints are in order already.
    const auto before = [](const Entry& a, const Entry& b) {
        return std::tie(a.queue, b.z, a.batch) < std::tie(b.queue, a.z, b.batch);
    };
    if (!std::ranges::is_sorted(order_, before)) std::ranges::sort(order_, before);
}

void MeshManager::EndAlterRender() {
    if (HasPendingDeletions()) {
        std::size_t kept = 0;
        std::erase_if(marks_, [](const auto& mark) { return mark->deleted; });
        count_ = 0;
        for (Batch& batch : batches_) {
            if (batch.record && batch.record->deleted) continue;
            const auto first = quads_.begin() + static_cast<std::ptrdiff_t>(batch.first);
            // The kept quads close the gaps. With batches of 3, 2 and 4 quads and the middle one
            // deleted, the last moves from 5 to 3 and count_ ends at 7. count_ never passes
            // batch.first, so only quads already moved or dropped are overwritten.
            std::copy_n(first, batch.count, quads_.begin() + static_cast<std::ptrdiff_t>(count_));
            batch.first = count_;
            count_ += batch.count;
            if (&batches_[kept] != &batch) batches_[kept] = std::move(batch);
            kept++;
        }
        batches_.erase(batches_.begin() + static_cast<std::ptrdiff_t>(kept), batches_.end());
    }
    // The last batch may be gone, and Add must not look at the back of an empty list.
    joinable_ = false;
    EndMesh();
}

bool MeshManager::HasPendingDeletions() const noexcept {
    return std::ranges::any_of(marks_, [](const auto& mark) { return mark->deleted; });
}

bool MeshManager::CheckBrokenMesh() const {
    return std::ranges::any_of(batches_, [](const Batch& batch) {
        // One that has moved into an atlas has given up the texture that the batch is made for.
        const Image* image = batch.material.image.Get();
        return image && (image->IsDisposed() || image->IsInAtlas());
    });
}

void MeshManager::Clear() {
    BeginMesh();
    quads_.clear();
    quads_.shrink_to_fit();
    batches_.shrink_to_fit();
    order_.shrink_to_fit();
}

namespace {

Text DrawCallName(const Material& material) {
    const Text name = Concat(material.RenderQueue(), u" ", Material::GetName(material.nameId));
    if (!material.image) return name;
    const Text& image = material.image->GetName();
    return Concat(name, u" : ", image.IsEmpty() ? Text(u"unknown") : image);
}

void LogMesh(const Material& material, std::span<const Vertex> vertices) {
    for (const Vertex& vertex : vertices)
        Log::AddLogMesh(material.image, vertex.x, vertex.y, vertex.z);
}

}  // namespace

void MeshManager::Render(std::span<const Layer> layers, const host::gpu::DepthRange& depth,
                         const Region* part) {
    const int width = host::gpu::Width(host::gpu::GetTarget()),
              height = host::gpu::Height(host::gpu::GetTarget());
    const auto isSeen = [&](const RectangleF& area) {
        return part ? part->Touches(area)
                    : area.right >= 0 && area.left <= static_cast<float>(width) && area.top >= 0 &&
                          area.bottom <= static_cast<float>(height);
    };
    static std::vector<std::size_t> next;
    next.assign(layers.size(), 0);
    const Material* material = nullptr;
    host::gpu::State state;
    bool visible = true;
    std::optional<int> drawnLayer;

    // A merge of the lists that EndMesh has sorted: each round takes, from the next entries of all
    // layers, the farthest one of the lowest queue.
    for (;;) {
        std::size_t nearest = layers.size();
        Entry best{};
        for (std::size_t i = 0; i < layers.size(); i++) {
            const auto& order = layers[i].meshes->order_;
            if (next[i] == order.size()) continue;
            Entry entry = order[next[i]];
            // Depths are compared as they lie in the target. Within a layer the sorted order holds
            // only as long as its matrix doesn't reverse z.
            entry.z = layers[i].matrix.At(2, 2) * entry.z + layers[i].matrix.At(2, 3);
            if (nearest == layers.size() || entry.queue < best.queue ||
                (entry.queue == best.queue && entry.z > best.z)) {
                nearest = i;
                best = entry;
            }
        }
        if (nearest == layers.size()) return;
        next[nearest]++;

        const MeshManager& meshes = *layers[nearest].meshes;
        const Batch& batch = meshes.batches_[best.batch];
        const host::gpu::Matrix& matrix = layers[nearest].matrix;
        const float dx = matrix.At(0, 3), dy = matrix.At(1, 3);
        const bool isMoved = matrix == host::gpu::Matrix::Translation(dx, dy, matrix.At(2, 3));
        // The bounds are only shifted, so a scaled layer is drawn without this test. The skip
        // comes before the layer check, so an unseen batch causes no depth clear.
        if (isMoved && !isSeen(Region::Moved(batch.bounds, dx, dy))) {
            if (batch.material.image) batch.material.image->MarkUsed();
            continue;
        }
        // With fresh depth, a higher layer covers the lower one even where its z is greater.
        if (drawnLayer && drawnLayer != batch.layer) host::gpu::Clear({.depth = true});
        drawnLayer = batch.layer;
        if (!material || *material != batch.material) {
            material = &batch.material;
            if (material->image) {
                material->image->CheckUse();
                material->image->MarkUsed();
            }
            state = material->GetState(height);
            state.depth = depth;
            visible = !material->image || state.texture != host::gpu::TextureId::None;
        }
        if (!visible) continue;
        const std::span<const Vertex> vertices(meshes.quads_[batch.first].data(), batch.count * 4);
        if (part)
            part->Draw(state, vertices, dx, dy, matrix.At(2, 3));
        else
            host::gpu::Draw(state, host::gpu::Primitive::Quads, vertices, {}, matrix);
        if (Log::IsLoggingMesh) LogMesh(*material, vertices);
        if (Log::IsLoggingDrawCall) Log::AddLogDrawCall(DrawCallName(*material), 1);
    }
}

void MeshManager::RenderMesh(const host::gpu::Matrix& matrix, const host::gpu::DepthRange& depth) const {
    const auto sample = Profiler::BeginSample(u"RenderMeshGL");
    const Layer layer{this, matrix};
    Render({&layer, 1}, depth);
}

// --- What is seen ------------------------------------------------------------------------------------------

namespace {

/// Where a point lies in a triangle: the vertex there, if it does.
std::optional<Vertex> At(const Vertex& a, const Vertex& b, const Vertex& c, float x, float y) noexcept {
    // Twice the signed area; dividing by it makes the test work for both windings. For corners
    // (0,0), (4,0), (0,4) and the point (1,1) it is 16, and toB and toC are 4 / 16 = 0.25, so the
    // point is inside. The second half of a quad made from a triangle has no area and is dropped
    // here.
    const float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    if (area == 0) return std::nullopt;
    const float toB = ((x - a.x) * (c.y - a.y) - (c.x - a.x) * (y - a.y)) / area;
    const float toC = ((b.x - a.x) * (y - a.y) - (x - a.x) * (b.y - a.y)) / area;
    if (toB < 0 || toC < 0 || toB + toC > 1) return std::nullopt;
    const auto mix = [&](float Vertex::*part) {
        return a.*part + toB * (b.*part - a.*part) + toC * (c.*part - a.*part);
    };
    return Vertex{x, y, mix(&Vertex::z), mix(&Vertex::u), mix(&Vertex::v), a.color};
}

/// Half a shine isn't a body.
bool IsSolid(const Material& material, const Vertex& at) {
    constexpr float kLeast = 0.5f;
    if (at.color.a < kLeast || !material.image) return at.color.a >= kLeast;
    const auto pixel = [](float part, int size) { return std::clamp(ToInt(part * size), 0, size - 1); };
    const Image& image = *material.image;
    const int width = image.GetWidth(), height = image.GetHeight();
    // v and the rows of GetPixel run in opposite directions: with a height of 64, v = 0.25 gives
    // 16 and so row 47. The clamp puts u = 1 into the last column.
    return image.GetPixel(pixel(at.u, width), height - 1 - pixel(at.v, height)).a >= kLeast;
}

}  // namespace

void MeshManager::SetSubject(const void* subject) noexcept {
    if (std::exchange(subject_, subject) != subject) joinable_ = false;
}

MeshManager::Sight MeshManager::Look(std::span<const Layer> layers, float x, float y) {
    Sight seen;
    for (const auto& [meshes, matrix] : layers) {
        // Layers are moved and scaled, never turned.
        const float inX = (x - matrix.At(0, 3)) / matrix.At(0, 0),
                    inY = (y - matrix.At(1, 3)) / matrix.At(1, 1);
        for (const Batch& batch : meshes->batches_) {
            if (!batch.subject) continue;
            for (const Quad& quad : std::span(meshes->quads_).subspan(batch.first, batch.count)) {
                std::optional<Vertex> at = At(quad[0], quad[1], quad[2], inX, inY);
                if (!at) at = At(quad[0], quad[2], quad[3], inX, inY);
                if (!at) continue;
                const Sight sight{batch.subject, batch.layer, matrix.At(2, 2) * at->z + matrix.At(2, 3)};
                // IsBefore comes first, so that a pixel is read only for a quad that would win. Of
                // two at the same layer and depth the first one found stays.
                if (sight.IsBefore(seen) && IsSolid(batch.material, *at)) seen = sight;
            }
        }
    }
    return seen;
}

// --- Depth and records -------------------------------------------------------------------------------------

void MeshManager::SetDepth(int depth, bool back) noexcept {
    if (back) depth += GetDepthBack();
    frontDepth_ = std::min(frontDepth_, currentDepth_);
    // Depth 10 gives z = 749990; with back it gives 750000 - (10 - 750000) = 1499990, far behind.
    currentDepth_ = static_cast<float>(GetDepthMax() - depth);
    joinable_ = false;
}

void MeshManager::SetDepthFront() noexcept {
    currentDepth_ = std::min(currentDepth_, frontDepth_);
    joinable_ = false;
}

void MeshManager::SetDepthLayer(int layer) noexcept {
    currentLayer_ = layer;
    joinable_ = false;
}

void MeshManager::BeginMeshRecord() {
    record_ = marks_.emplace_back(std::make_shared<MeshRecord::Mark>());
    joinable_ = false;
}

MeshRecord MeshManager::EndMeshRecord() {
    joinable_ = false;
    MeshRecord record;
    if (record_) record.marks_.push_back(std::exchange(record_, nullptr));
    return record;
}

// The returned span points into quads_, so it must be filled before the next Add, which may move
// the storage. z falls by a step even for a primitive that joins a batch; the batch keeps the z of
// its first, farthest one.
MeshManager::Primitive MeshManager::Add(const Material& material, std::size_t quads) {
    if (count_ + quads > quads_.size()) quads_.resize(std::max(count_ + quads, quads_.size() * 2));
    currentDepth_ -= depthStep_;
    if (!joinable_ || batches_.back().material != material) {
        batches_.push_back({material, currentLayer_, currentDepth_, count_, 0, record_, subject_});
        joinable_ = true;
    }
    batches_.back().count += quads;
    count_ += quads;
    return {{quads_.data() + (count_ - quads), quads}, currentDepth_, depthScale_};
}

}  // namespace tarvex

#pragma once

#include "base/graphics/Material.h"

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace tarvex {

using Vertex = host::gpu::Vertex;
/// Corners around a quad. A triangle repeats its last corner.
using Quad = std::array<Vertex, 4>;

class Graphics;
class Region;

/// Remembers what was drawn into a static layer while it was open, to take it out again later.
/// Nothing in this game uses it.
class MeshRecord {
  public:
    /// False when the layer has been drawn anew since, or when it was deleted before. The picture changes at
    /// the end of the layer's next alternative render.
    bool Delete();
    /// Takes over the other's content as well.
    void Combine(const MeshRecord& record);

  private:
    friend class MeshManager;
    struct Mark {
        bool live = true;
        bool deleted = false;
    };
    std::vector<std::shared_ptr<Mark>> marks_;
};

/// What a drawing context has collected for its target. Each primitive lies one step in front of the one
/// before, unless a depth is set; what is drawn in the end is ordered by layer, render queue and depth.
class MeshManager {
  public:
    static constexpr float DEPTH_MAX = 1500000;
    static constexpr int GetDepthMin() { return -749999; }
    static constexpr int GetDepthMax() { return 750000; }

    /// Off-screen targets hold whole worlds and so take much finer steps.
    MeshManager(Graphics& g, bool offscreen, bool dynamic) noexcept;

    Graphics& GetGraphics() const noexcept { return graphics_; }
    /// False for the static layer of an off-screen target.
    bool IsDynamic() const noexcept { return dynamic_; }

    // One paint: begin, add, end, render.
    void BeginMesh(bool keepDepth = false);
    void EndMesh();
    /// Applies deletions of records and takes in what was added since EndMesh.
    void EndAlterRender();
    bool HasPendingDeletions() const noexcept;
    /// An image that was collected has been disposed: the picture has to be drawn anew.
    bool CheckBrokenMesh() const;
    void Clear();
    bool IsEmpty() const noexcept { return count_ == 0; }

    struct Layer {
        const MeshManager* meshes;
        host::gpu::Matrix matrix;
    };
    /// Draws finished managers into the current target as one picture. Of equals, the earlier layer goes
    /// first. With a part, which has to be the clip figure, the rest stays as it is.
    static void Render(std::span<const Layer> layers,
                       const host::gpu::DepthRange& depth = host::gpu::kLayerDepth,
                       const Region* part = nullptr);
    void RenderMesh(const host::gpu::Matrix& matrix = {},
                    const host::gpu::DepthRange& depth = host::gpu::kLayerDepth) const;

    template <class Action>
    void ForEachImage(Action action) const {
        for (const Batch& batch : batches_) {
            if (batch.material.image) action(batch.material.image);
        }
    }

    /// Each run of neighbours with one material, in the order in which they were added.
    template <class Action>
    void ForEachBatch(Action action) const {
        for (const Batch& batch : batches_)
            action(batch.material, batch.layer, std::span(quads_).subspan(batch.first, batch.count));
    }
    /// Another number after each change of what was collected.
    std::uint64_t Version() const noexcept { return version_; }

    /// What the next primitives show, until another paint begins. Only compared; null for nothing.
    void SetSubject(const void* subject) noexcept;
    /// What is seen at a point of the target. Clear pixels show what lies behind them.
    struct Sight {
        const void* subject = nullptr;  // null: no subject is there
        int layer = 0;
        float z = 0;

        /// Whether it covers the other.
        bool IsBefore(const Sight& other) const noexcept {
            return subject &&
                   (!other.subject || layer > other.layer || (layer == other.layer && z < other.z));
        }
    };
    static Sight Look(std::span<const Layer> layers, float x, float y);

    // Depth: a greater one lies in front.
    void SetDepth(int depth, bool back = false) noexcept;
    static constexpr int GetDepthBack() { return -750000; }
    /// In front of all that was drawn so far.
    void SetDepthFront() noexcept;
    /// Higher layers cover lower ones, whatever their depths and queues.
    void SetDepthLayer(int layer) noexcept;
    int GetDepthLayer() const noexcept { return currentLayer_; }

    void BeginMeshRecord();
    /// Empty when none was begun.
    MeshRecord EndMeshRecord();

    /// Room for one primitive, to be filled by the caller. z + own depth * depthScale is each vertex's z.
    struct Primitive {
        std::span<Quad> quads;
        float z, depthScale;
    };
    Primitive Add(const Material& material, std::size_t quads);

  private:
    /// Neighbouring primitives with one material.
    struct Batch {
        Material material;
        int layer;
        float z;  // of its first primitive
        std::size_t first, count;
        std::shared_ptr<MeshRecord::Mark> record;
        const void* subject;
        RectangleF bounds{};  // y upwards; since the end of the paint
    };
    /// A batch in its place in the picture: by queue, then from far to near.
    struct Entry {
        int queue;
        float z;
        std::uint32_t batch;
    };

    Graphics& graphics_;
    const bool dynamic_;
    const float depthScale_, depthStep_;
    std::vector<Quad> quads_;  // only grows; count_ are in use
    std::size_t count_ = 0;
    std::vector<Batch> batches_;
    std::vector<Entry> order_;
    std::uint64_t version_ = 0;
    bool joinable_ = false;  // the next primitive may go on with the last batch
    float currentDepth_ = 0, frontDepth_ = 0;
    int currentLayer_ = 0;
    const void* subject_ = nullptr;
    std::vector<std::shared_ptr<MeshRecord::Mark>> marks_;
    std::shared_ptr<MeshRecord::Mark> record_;  // the open one
};

}  // namespace tarvex

// How primitives reach the target: render passes, materials, sections and clearing.

#include "base/graphics/Graphics.h"

#include "base/graphics/Offscreen.h"
#include "base/port/Log.h"
#include "base/port/Profiler.h"
#include "base/resources/Image.h"

#include <algorithm>

namespace tarvex {

namespace {

constexpr host::gpu::Color ToGpu(const ColorF& c) {
    return {c.r, c.g, c.b, c.a};
}

}  // namespace

// --- Passes ------------------------------------------------------------------------------------------------

Graphics::RenderPasses Graphics::GetRenderPass(int alphaType) const noexcept {
    // Splits the render mode into passes, at most four. Sources of 100 and targets of 200 do not
    // add up to 255, so one pass fades the target to 200 and a second adds the source at 100. The
    // arrays in the render cache must hold as many.
    const auto [op, src, dst, isReplace] = renderMode_;
    RenderPasses passes;
    const auto add = [&](const RenderPass& pass) { passes.list[passes.count++] = pass; };

    if (renderForceMaterial_) {
        add({OP_REPL, 255, 0, 255, 255});
        return passes;
    }
    if (setFigureClip_ || isReplace || (op != OP_ADD && op != OP_SUB)) {
        add({OP_REPL, src, dst, src, 255});
    } else if (src + dst == 255) {
        // Ratios that add up to 255 fit into a single pass. A source of 0 would leave the target
        // as it is, so no pass is added at all.
        if (src > 0) add({op, src, dst, 255, src});
    } else {
        // The fade goes first, as it would otherwise dim the source just added. With both ratios
        // at 255 only the second pass remains.
        if (dst <= 254) add({op, 0, dst, 255, 255 - dst});
        if (src >= 1) add({op, src, 255, 255, src});
    }

    if (alphaType == Image::ALPHATYPE_OPATRANS && !IsRenderGUIMode()) {
        // Every pass is doubled, with all first halves ahead of all second ones: A and B become
        // A1, B1, A2, B2. The count is stored beforehand because the list grows inside the loop.
        const int count = passes.count;
        for (int i = 0; i < count; i++) {
            passes.list[i].opaqueTransOrder = 1;
            add(passes.list[i]);
            passes.list[count + i].opaqueTransOrder = 2;
        }
    }
    return passes;
}

// Gives the vertex colour for one pass. The tint is mixed in here for shapes alone: with blend
// alpha 0.25, a value of 0.2 tinted towards 1 becomes 0.25 + 0.15 = 0.4. BLEND_LIGHT scales images
// and shapes alike.
host::gpu::Color Graphics::PassColor(const RenderPass& pass, ColorF color, bool shape) const noexcept {
    const ColorF blend = ArgbToColor(blend_.color);
    // The shader tints images. Fading the target takes no tint.
    if (shape && blend_.mode == BLEND_COLOR && !pass.IsFade()) {
        const auto mix = [&](float from, float to) { return to * blend.a + from * (1 - blend.a); };
        color = {mix(color.r, blend.r), mix(color.g, blend.g), mix(color.b, blend.b), color.a};
    }
    const float ratio = static_cast<float>(pass.colorRatio) / 255;
    ColorF light{ratio, ratio, ratio, static_cast<float>(pass.alphaRatio) / 255};
    if (blend_.mode == BLEND_LIGHT) {
        light.r *= blend.r * blend.a;
        light.g *= blend.g * blend.a;
        light.b *= blend.b * blend.a;
    }
    return {color.r * light.r, color.g * light.g, color.b * light.b, color.a * light.a};
}

Material Graphics::GetMaterial(const RenderPass& pass, const Ref<Image>& image, int alphaType,
                               float alpha) const {
    // A forced material is copied and receives only the image. Clip, blending and queue stay as
    // they were set in it.
    if (renderForceMaterial_) {
        Material m = *renderForceMaterial_;
        m.image = image;
        return m;
    }
    Material m;
    m.image = image;
    m.renderQueueOffset = renderQueue_;
    if (image) m.nameId |= Material::NAMEBIT_TEXTURE;
    if (IsRenderGUIMode()) m.nameId |= Material::NAMEBIT_GUI;
    // While the clip figure itself is being set, colours, blending and the clip rectangle do not
    // matter, so the material is finished here.
    if (setFigureClip_) {
        m.nameId |= Material::NAMEBIT_SETCLIP | (isFigureClipMask_ ? Material::NAMEBIT_MASKMODE : 0);
        return m;
    }

    // Plain images on the screen keep to the clip even while it is switched off, as texts do.
    const bool plain = image && IsRenderGUIMode() && renderMode_.isReplace && !useFigureClip_ &&
                       !CheckLocalMatrix() && (blend_.mode == BLEND_NONE || blend_.mode == BLEND_GRAYSCALE);
    if (clipEnable_ || plain) {
        m.nameId |= Material::NAMEBIT_USECLIP;
        // With a figure clip the bit stays set but the rectangle is left at its default.
        if (!useFigureClip_) m.clip = clipRegion_;
    }
    if (image && blend_.mode == BLEND_COLOR && !pass.IsFade()) {
        m.nameId |= Material::NAMEBIT_BLEND;
        m.blendColor = ArgbToColor(blend_.color);
    }
    if (image && blend_.mode == BLEND_GRAYSCALE && !host::gpu::IsTarget(image->GetImage()))
        m.nameId |= Material::NAMEBIT_GRAYSCALE;

    // The kind of picture, as this pass sees it.
    int type = image ? alphaType : -1;
    if (pass.opaqueTransOrder == 1) type = Image::ALPHATYPE_ALPHATEST;
    if (pass.opaqueTransOrder == 2 || pass.op != OP_REPL) type = Image::ALPHATYPE_TRANSPARENT;
    if (alpha < 0.01f)
        type = std::max(type, Image::ALPHATYPE_ALPHATEST);
    else if (alpha <= 0.99f)
        type = Image::ALPHATYPE_TRANSPARENT;

    if (pass.op == OP_REPL) {
        if (type == Image::ALPHATYPE_OPAQUE) m.nameId |= Material::NAMEBIT_OPAQUE;
    } else {
        m.nameId |= pass.op == OP_ADD ? Material::NAMEBIT_ADD : Material::NAMEBIT_SUB;
        // The three cases mirror the split in GetRenderPass: a single pass adds up to 255, a fade
        // stays below it, and a pass that adds to the full target exceeds it.
        m.nameId |= pass.src + pass.dst == 255 ? Material::NAMEBIT_INDEX0
                    : pass.IsFade()            ? Material::NAMEBIT_INDEX2
                                               : Material::NAMEBIT_INDEX1;
    }
    // The bits below concern collected meshes only, so drawing in GUI mode ends here.
    if (IsRenderGUIMode()) return m;
    if (type == Image::ALPHATYPE_TRANSPARENT) m.nameId |= Material::NAMEBIT_TRANSPARENT;
    if (type == Image::ALPHATYPE_ALPHATEST) m.nameId |= Material::NAMEBIT_ALPHATEST;
    if (pass.opaqueTransOrder == 1) m.nameId |= Material::NAMEBIT_OPATRANS1;
    if (pass.opaqueTransOrder == 2) m.nameId |= Material::NAMEBIT_OPATRANS2;
    return m;
}

// Passes the quads on as one run of vertices, four for each. The span must not be empty, since its
// first element is read.
void Graphics::SendNow(const host::gpu::State& state, std::span<const Quad> quads) {
    host::gpu::Draw(state, host::gpu::Primitive::Quads, {quads.front().data(), quads.size() * 4});
}

void Graphics::Send(const Material& material, std::span<const Quad> quads) {
    if (IsRenderGUIMode()) {
        SendNow(material.GetState(height_), quads);
        return;
    }
    // The vertices are copied into the mesh, so the caller may reuse its quads. Their depth is
    // then scaled and shifted to the place the manager assigned: 0.5 with scale 0.01 and base 3
    // becomes 3.005.
    const MeshManager::Primitive room = GetMeshManager().Add(material, quads.size());
    std::ranges::copy(quads, room.quads.begin());
    for (Quad& quad : room.quads) {
        for (Vertex& vertex : quad)
            vertex.z = vertex.z * room.depthScale + room.z;
    }
}

// --- Sections ----------------------------------------------------------------------------------------------

void Graphics::UpdateGLClip() {
    const bool layer = offscreen_ && dynamic_;
    if (!(glRender_ || layer) || setFigureClip_ || useFigureClip_ || clipRegionGL_ == clipRegion_) return;
    clipRegionGL_ = clipRegion_;
    if (!clipEnable_) return;
    FlushMeshes();
    if (layer) GLClear(true, false, false, -1);
}

// Draws the collected meshes of each manager and lets it collect again. Slots may be null, as
// SetCurrentMeshManager can leave gaps.
void Graphics::FlushMeshes() {
    if (offscreen_ && dynamic_) offscreen_->Flush();
    if (!glRender_) return;
    for (const auto& meshes : meshManList_) {
        if (!meshes || meshes->IsEmpty()) continue;
        meshes->EndMesh();
        // Each flush covers the ones before it. Clearing the depth every time would be slow, so on the screen
        // each has its own slice of the depths, the first one the farthest.
        const float front = MeshManager::DEPTH_MAX * static_cast<float>(1 - kDepthSlices + depthSlice_);
        meshes->RenderMesh(glMatrix_, {front, front + MeshManager::DEPTH_MAX * kDepthSlices});
        meshes->BeginMesh(true);
        if (++depthSlice_ >= kDepthSlices) GLClear(true, false, false, -1);
    }
}

// Sections nest. An inner one first flushes what the outer one has collected, which must happen
// before glMatrix_ is reset, as the meshes are drawn with it. EndGLRender takes back the pushed
// clip setting.
void Graphics::BeginGLRender(bool clipEnable) {
    if (!isGUI_) return;
    if (glRender_) {
        FlushGLRender(false);
    } else {
        glRender_ = true;
        glTextList_.clear();
        BeginMesh();
    }
    glRenderCount_++;
    glMatrix_ = {};
    PushClipEnable(clipEnable);
}

void Graphics::EndGLRender(bool force) {
    if (!glRender_) return;
    PopClipEnable();
    glRenderCount_--;
    // Inner ends leave the meshes and labels waiting. The outermost end, or force, flushes them
    // while glRender_ is still set, because the flush does nothing without it.
    if (glRenderCount_ < 1 || force) {
        FlushGLRender(false);
        glRender_ = false;
        glRenderCount_ = 0;
    }
    StateChanged();
}

void Graphics::FlushGLRender(bool meshOnly) {
    if (!glRender_) return;
    const auto sample = Profiler::BeginSample(u"FlushGLRender");
    // Meshes go first so that the labels lie on top. With meshOnly the labels stay in the list for
    // a later flush.
    FlushMeshes();
    if (meshOnly) return;
    for (const GLText& label : glTextList_)
        DrawLabelNow(label);
    glTextList_.clear();
}

void Graphics::DrawLabel(const host::fonts::Style& style, const Text& text, float x, float y) {
    // The clip is stored with the label, as it may have changed by the time a waiting label is
    // drawn.
    const GLText label{style, text, x, y, clipRegion_};
    if (glRender_)
        glTextList_.push_back(label);
    else
        DrawLabelNow(label);
}

void Graphics::DrawLabelNow(const GLText& label) const {
    Material material;
    material.nameId = Material::NAMEBIT_GUI | Material::NAMEBIT_USECLIP;
    material.clip = label.clip;
    // Text is placed from the bottom: at a height of 480, y = 20 becomes 460.
    host::fonts::Draw(label.style, label.text, label.x, static_cast<float>(height_) - label.y,
                      material.GetState(height_));
    if (Log::IsLoggingDrawCall) Log::AddLogDrawCall(u"* DrawString", 1);
}

void Graphics::GLClear(bool clearDepth, bool clearColor, bool clearStencil, int color) {
    // A cleared depth buffer makes all slices free again, so counting restarts with the farthest.
    if (clearDepth) depthSlice_ = 0;
    host::gpu::Clear({.depth = clearDepth, .color = clearColor, .stencil = clearStencil},
                     ToGpu(ArgbToColor(color == -1 ? BLACK : color)));
    if (Log::IsLoggingDrawCall && isGUI_) Log::AddLogDrawCall(u"* GLClear", 1);
}

// --- Mesh managers -----------------------------------------------------------------------------------------

template <class Action>
void Graphics::ForMeshes(int meshId, Action action) {
    // Mesh managers are left alone in GUI mode. Otherwise -1 means all that exist, and another id
    // means that one alone, if it has been created.
    if (IsRenderGUIMode()) return;
    if (meshId != -1) {
        if (const auto& meshes = port::At(meshManList_, meshId)) action(*meshes);
        return;
    }
    for (const auto& meshes : meshManList_) {
        if (meshes) action(*meshes);
    }
}

void Graphics::BeginMesh(int meshId) {
    ForMeshes(meshId, [](MeshManager& meshes) { meshes.BeginMesh(); });
}

void Graphics::EndMesh(int meshId) {
    ForMeshes(meshId, [](MeshManager& meshes) { meshes.EndMesh(); });
}

void Graphics::EndAlterRender(int meshId) {
    ForMeshes(meshId, [](MeshManager& meshes) { meshes.EndAlterRender(); });
}

// Creates managers on first use. Id 3 on an empty list makes four slots, of which the first three
// stay null. The offscreen and dynamic settings are handed over at creation, and the current id
// changes only once the manager exists.
void Graphics::SetCurrentMeshManager(int id) {
    if (id < 0) throw port::IndexOutOfRangeException();
    if (id >= static_cast<int>(meshManList_.size())) meshManList_.resize(id + 1);
    if (!meshManList_[id])
        meshManList_[id] = std::make_unique<MeshManager>(*this, offscreen_ != nullptr, dynamic_);
    meshId_ = id;
}

MeshManager& Graphics::GetMeshManager(int id) const {
    return port::Checked(port::At(meshManList_, id).get());
}

}  // namespace tarvex

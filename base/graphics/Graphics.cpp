#include "base/graphics/Graphics.h"

#include "base/graphics/DrawingWatch.h"
#include "base/port/Log.h"
#include "base/resources/Image.h"
#include "host/Display.h"

#include <algorithm>

namespace tarvex {

// --- Target and life ---------------------------------------------------------------------------------------

Graphics::Graphics() : isGUI_(true) {
    meshManList_.push_back(std::make_unique<MeshManager>(false));
    Init();
}

Graphics::Graphics(Ref<Image> image) {
    meshManList_.push_back(std::make_unique<MeshManager>(false));
    Init(std::move(image));
}

Graphics::Graphics(Offscreen& offscreen, bool dynamic) : offscreen_(&offscreen), dynamic_(dynamic) {
    meshManList_.push_back(std::make_unique<MeshManager>(true));
    Init();
}

Graphics::~Graphics() {
    if (current_ == this) current_ = nullptr;
}

void Graphics::Init(Ref<Image> image) {
    render_ = std::move(image);
    width_ = render_ ? render_->GetWidth() : host::display::Width();
    height_ = render_ ? render_->GetHeight() : host::display::Height();
    ResetRender();
}

/// What a saved state remembers, in the order in which it is unwound.
struct Graphics::StackState {
    int (*depth)(const Graphics&);
    void (Graphics::*pop)();
};
const Graphics::StackState Graphics::kStackStates[kStackStateCount] = {
    {[](const Graphics& g) { return g.clipStack_.Depth(); }, &Graphics::PopClip},
    {[](const Graphics& g) { return g.fontStack_.Depth(); }, &Graphics::PopFont},
    {[](const Graphics& g) { return g.renderModeStack_.Depth(); }, &Graphics::PopRenderMode},
    {[](const Graphics& g) { return static_cast<int>(g.localMatrices_.size()); }, &Graphics::PopMatrix},
    {[](const Graphics& g) { return g.blendModeStack_.Depth(); }, &Graphics::PopBlendMode},
    {[](const Graphics& g) { return g.clipEnableStack_.Depth(); }, &Graphics::PopClipEnable},
    {[](const Graphics& g) { return g.originStack_.Depth(); }, &Graphics::PopOrigin},
    {[](const Graphics& g) { return g.renderQueueStack_.Depth(); }, &Graphics::PopRenderQueue},
    {[](const Graphics& g) { return g.imageClipStack_.Depth(); }, &Graphics::PopImageClip},
    {[](const Graphics& g) { return g.cullingStack_.Depth(); }, &Graphics::PopCulling},
    {[](const Graphics& g) { return g.imageExpandStack_.Depth(); }, &Graphics::PopImageExpand},
};

void Graphics::ResetRender() {
    const auto isPushed = [this](const StackState& state) { return state.depth(*this) > 0; };
    if (DrawingWatch::OnFault && std::ranges::any_of(kStackStates, isPushed))
        DrawingWatch::OnFault(u"a push without its pop");
    clipStack_.Clear();
    clipEnableStack_.Clear();
    renderModeStack_.Clear();
    blendModeStack_.Clear();
    renderQueueStack_.Clear();
    cullingStack_.Clear();
    depthOffsetStack_.Clear();
    originStack_.Clear();
    imageClipStack_.Clear();
    imageExpandStack_.Clear();
    stackState_.Clear();

    color_ = BLACK;
    renderMode_ = {};
    blend_ = {};
    renderQueue_ = 0;
    culling_ = RectF::Null;
    depthOffset_ = 0;
    cameraDepth_ = 0;
    meshId_ = 0;
    flipmode_ = FLIP_NONE;
    imageClip_ = kNoImageClip;
    imageExpand_ = DefaultImageExpand;
    setFigureClip_ = useFigureClip_ = isFigureClipMask_ = false;
    clipRegionGL_.reset();
    clipEnable_ = isGUI_;

    localMatrices_.clear();
    localCoordinates_.clear();
    scale_ = 100;
    ClearRenderRect();
    ResetText();
    StateChanged();
}

void Graphics::Dispose(bool keep) {
    if (keep) return;
    meshManList_.clear();
    meshManList_.resize(1);
    renderCache_ = {};
}

// --- Clip --------------------------------------------------------------------------------------------------

void Graphics::_setClip(const RectF& clip) {
    clipRect_ = clip;
    clipRegion_ = {ToInt(clip.X + 0.01f), ToInt(clip.Y + 0.01f), ToInt(clip.Right() + 0.01f),
                   ToInt(clip.Bottom() + 0.01f)};
    StateChanged();
}

void Graphics::SetClip(float x, float y, float width, float height) {
    CheckClip();
    const RenderMatrix matrix(*this, x, y);
    const RectangleF r = GetTransRect(x, y, width, height);
    _setClip({r.left, r.top, r.Width(), r.Height()});
}

void Graphics::ClearClip() {
    _setClip(renderRect_);
}

void Graphics::PopClip() {
    if (const auto saved = clipStack_.Pop()) _setClip(*saved);
}

void Graphics::ClipRect(float x, float y, float width, float height, bool push) {
    CheckClip();
    if (push) PushClip();
    const RenderMatrix matrix(*this, x, y);
    const RectangleF r = GetTransRect(x, y, width, height);
    const float right = std::min(r.right, clipRect_.Right());
    const float bottom = std::min(r.bottom, clipRect_.Bottom());
    const float left = std::max(r.left, clipRect_.X);
    const float top = std::max(r.top, clipRect_.Y);
    _setClip({left, top, std::max(right - left, 0.0f), std::max(bottom - top, 0.0f)});
}

bool Graphics::IsStencil() const {
    return !render_ || host::gpu::IsTarget(render_->GetImage());
}

bool Graphics::SetClipEnable(bool enable) {
    if (enable && !IsStencil()) return false;
    clipEnable_ = enable;
    clipRegionGL_.reset();
    StateChanged();
    return true;
}

void Graphics::PopClipEnable() {
    if (const auto saved = clipEnableStack_.Pop()) SetClipEnable(*saved);
}

bool Graphics::CheckClip() const {
    static bool warned = false;
    if (!clipEnable_ && !std::exchange(warned, true)) Log::Info(u"クリップが無効です");
    return clipEnable_;
}

void Graphics::SetFigureClipBegin(bool clear) {
    if (!CheckClip()) return;
    FlushMeshes();
    setFigureClip_ = true;
    isFigureClipMask_ = false;
    StateChanged();
    GLClear(true, false, true, -1);
    if (clear) return;

    host::gpu::State state;
    state.stencil = host::gpu::Stencil::Add;
    host::gpu::DrawRect(
        state, {static_cast<float>(clipRegion_.left), static_cast<float>(height_ - clipRegion_.bottom),
                static_cast<float>(clipRegion_.Width()), static_cast<float>(clipRegion_.Height())});
}

void Graphics::SetFigureClipMode(bool clip) noexcept {
    isFigureClipMask_ = !clip;
    StateChanged();
}

void Graphics::SetFigureClipEnd() {
    if (!CheckClip()) return;
    FlushMeshes();
    setFigureClip_ = isFigureClipMask_ = false;
    useFigureClip_ = true;
    StateChanged();
}

void Graphics::ClearFigureClip() {
    if (!CheckClip()) return;
    useFigureClip_ = false;
    clipRegionGL_.reset();
    StateChanged();
}

// --- How things are drawn ----------------------------------------------------------------------------------

void Graphics::SetRenderMode(int op, int srcRatio, int dstRatio) noexcept {
    if (op == OP_ADD && srcRatio + dstRatio == 256) dstRatio--;
    const bool replace = srcRatio > 254 && (op == OP_REPL || (op == OP_ADD && dstRatio == 0));
    renderMode_ = {op, srcRatio, dstRatio, replace};
    StateChanged();
}

void Graphics::PopRenderMode() {
    if (const auto saved = renderModeStack_.Pop()) SetRenderMode(saved->op, saved->src, saved->dst);
}

void Graphics::SetBlendMode(int mode, int color) {
    if (mode < BLEND_NONE || mode > BLEND_GRAYSCALE) throw port::ArgumentException();
    blend_ = {mode, color};
    StateChanged();
}

void Graphics::PopBlendMode() {
    if (const auto saved = blendModeStack_.Pop()) SetBlendMode(saved->mode, saved->color);
}

void Graphics::SetRenderQueue(int queue) noexcept {
    renderQueue_ = queue;
    StateChanged();
}

void Graphics::PopRenderQueue() {
    if (const auto saved = renderQueueStack_.Pop()) SetRenderQueue(*saved);
}

void Graphics::SetMaterial(std::optional<Material> material) noexcept {
    renderForceMaterial_ = std::move(material);
    StateChanged();
}

void Graphics::PopCulling() {
    if (const auto saved = cullingStack_.Pop()) culling_ = *saved;
}

void Graphics::BeginState() {
    std::array<int, kStackStateCount> depths;
    std::ranges::transform(kStackStates, depths.begin(),
                           [this](const StackState& state) { return state.depth(*this); });
    stackState_.Push(depths);
}

void Graphics::EndState() {
    const auto saved = stackState_.Pop();
    if (!saved) return;
    auto depth = saved->begin();
    for (const StackState& state : kStackStates) {
        if (DrawingWatch::OnFault && state.depth(*this) != *depth && std::uncaught_exceptions() == 0)
            DrawingWatch::OnFault(u"pushes and pops are uneven");
        while (state.depth(*this) > *depth)
            (this->*state.pop)();
        depth++;
    }
}

// --- Depth -------------------------------------------------------------------------------------------------

void Graphics::SetDepth(float depth) {
    GetMeshManager().SetDepth(ToInt((depthOffset_ + depth) * depthScale_));
    setDepthValue_ = depth;
}

void Graphics::SetDepthOffset(float offset) {
    depthOffset_ = offset;
    SetDepth(0);
}

void Graphics::PushDepthOffset(float offset) {
    PushDepthOffset();
    depthOffset_ += offset;
    GetMeshManager().SetDepth(ToInt(depthOffset_ * depthScale_));
}

void Graphics::PopDepthOffset() {
    if (const auto saved = depthOffsetStack_.Pop()) depthOffset_ = *saved;
}

// --- Positions ---------------------------------------------------------------------------------------------

void Graphics::UpdateWorldMatrix() {
    worldMatrix_.SetTranslate(static_cast<float>(renderRect_.X), static_cast<float>(renderRect_.Y));
    worldMatrix_.PreScale(scale_ / 100, scale_ / 100).PreTranslate(origin_.X, origin_.Y);
    UpdateScreenMatrix();
}

void Graphics::UpdateScreenMatrix() noexcept {
    if (localMatrices_.empty())
        screenMatrix_ = worldMatrix_;
    else
        screenMatrix_.SetConcat(localMatrices_.back().all, worldMatrix_);
}

void Graphics::UpdateLocalMatrices(std::size_t from) noexcept {
    for (std::size_t i = from; i < localMatrices_.size(); i++) {
        LocalMatrix& level = localMatrices_[i];
        level.all = level.own;
        if (i > 0) level.all.PostConcat(localMatrices_[i - 1].all);
    }
    UpdateScreenMatrix();
}

void Graphics::Scale(float scaleRatio) {
    scale_ = scaleRatio;
    UpdateWorldMatrix();
}

void Graphics::SetOrigin(float x, float y) {
    origin_ = {x, y};
    UpdateWorldMatrix();
}

void Graphics::PushOrigin(float x, float y, bool concat) {
    PushOrigin();
    if (concat)
        SetOrigin(origin_.X + x, origin_.Y + y);
    else
        SetOrigin(x, y);
}

void Graphics::PopOrigin() {
    if (const auto saved = originStack_.Pop()) SetOrigin(saved->X, saved->Y);
}

void Graphics::SetRenderRect(int x, int y, int width, int height) {
    const auto scaled = [this](int value) { return ToInt(scale_ * static_cast<float>(value) / 100 + 0.01f); };
    renderRect_ = {scaled(x), scaled(y), scaled(width), scaled(height)};
    SetOrigin(0, 0);
    ClearClip();
}

void Graphics::ClearRenderRect() {
    renderRect_ = {0, 0, width_, height_};
    SetOrigin(0, 0);
    ClearClip();
}

void Graphics::Screen(int width, int height) {
    const Matrix world = worldMatrix_;
    worldMatrix_.Reset();
    UpdateScreenMatrix();
    SetRenderMode(OP_ADD, 128, 127);
    SetColor(BLACK);
    FillRect(0, 0, static_cast<float>(width_), static_cast<float>(height_));
    SetRenderMode();
    worldMatrix_ = world;
    SetRenderRect((width_ - width) / 2, (height_ - height) / 2, width, height);
}

void Graphics::PushMatrix(const Matrix& matrix) {
    localMatrices_.push_back({matrix, {}});
    UpdateLocalMatrices(localMatrices_.size() - 1);
}

void Graphics::PopMatrix() {
    if (localMatrices_.empty()) {
        Log::Info(u"PopMatrix の呼び出し回数が PushMatrix を超えています");
        return;
    }
    localMatrices_.pop_back();
    UpdateScreenMatrix();
}

void Graphics::SetMatrix(const Matrix& matrix) {
    if (localMatrices_.empty()) {
        worldMatrix_ = matrix;
        UpdateScreenMatrix();
    } else {
        localMatrices_.back().own = matrix;
        UpdateLocalMatrices(localMatrices_.size() - 1);
    }
}

Matrix Graphics::GetMatrix() const noexcept {
    return localMatrices_.empty() ? worldMatrix_ : localMatrices_.back().own;
}

void Graphics::InsertMatrix(int index, const Matrix& matrix) {
    const int at = std::clamp(index, 0, static_cast<int>(localMatrices_.size()));
    localMatrices_.insert(localMatrices_.begin() + at, {matrix, {}});
    UpdateLocalMatrices(at);
}

void Graphics::RemoveMatrix(int index) {
    if (index < 0 || index >= static_cast<int>(localMatrices_.size())) return;
    localMatrices_.erase(localMatrices_.begin() + index);
    UpdateLocalMatrices(index);
}

void Graphics::ClearLocalMatrix() {
    localMatrices_.clear();
    UpdateScreenMatrix();
}

Matrix Graphics::GetLocalMatrix() const noexcept {
    return localMatrices_.empty() ? Matrix() : localMatrices_.back().all;
}

void Graphics::BeginLocalCoordination(float x, float y) {
    const int index = localCoordinates_.empty() ? 0 : localCoordinates_.back().begin;
    InsertMatrix(index, Matrix::Translate(x, y));
    localCoordinates_.push_back({static_cast<int>(localMatrices_.size()), index});
}

bool Graphics::MoveLocalCoordination(float& x, float& y) {
    if (!CheckLocalMatrix()) return false;
    BeginLocalCoordination(x, y);
    x = y = 0;
    return true;
}

void Graphics::EndLocalCoordination() {
    if (localCoordinates_.empty()) return;
    const int index = localCoordinates_.back().index;
    localCoordinates_.pop_back();
    RemoveMatrix(index);
}

void Graphics::RenderMatrix::Move(float& x, float& y) {
    moved_ = true;
    world_ = g_.worldMatrix_;
    inSystem_ = g_.CheckLocalCoordinate();
    if (inSystem_) {
        g_.BeginLocalCoordination(x, y);
    } else {
        g_.worldMatrix_.PreTranslate(x, y);
        g_.UpdateScreenMatrix();
    }
    x = y = 0;
}

void Graphics::RenderMatrix::Restore() {
    g_.worldMatrix_ = world_;
    if (inSystem_)
        g_.EndLocalCoordination();
    else
        g_.UpdateScreenMatrix();
}

RectangleF Graphics::GetTransRect(float x, float y, float width, float height) const noexcept {
    RectangleF r(x, y, x + width, y + height);
    screenMatrix_.MapPoints(r.left, r.top);
    screenMatrix_.MapPoints(r.right, r.bottom);
    return r;
}

PointF Graphics::GetTransPoint(float x, float y) const noexcept {
    screenMatrix_.MapPoints(x, y);
    return {x, y};
}

PointF Graphics::GetTransScale() const noexcept {
    const Matrix::Values& m = screenMatrix_.GetValues();
    return {PointF(m[0], m[1]).Length(), PointF(m[3], m[4]).Length()};
}

}  // namespace tarvex

/*
 * Keeps the state that surrounds a context's drawing: its target, the clip, the stencil figure,
 * the saved stacks, depth and the render rectangle. Rectangles given in drawing coordinates are
 * transformed to pixels of the target first, and every change of the clip ends in _setClip, which
 * keeps the fractional clip and its whole-pixel twin in step. Init binds a target and then resets
 * everything, since the default render rectangle and clip come from the target's size. A figure
 * clip needs its calls in order: begin, the shapes, end.
 */
#include "base/graphics/Graphics.h"

#include "base/graphics/DrawingWatch.h"
#include "base/graphics/TextPlaces.h"
#include "base/port/Log.h"
#include "base/resources/Image.h"
#include "host/Display.h"

#include <algorithm>
#include <cmath>

namespace tarvex {

// --- Target and life ---------------------------------------------------------------------------------------

Graphics::Graphics() : isGUI_(true) {
    meshManList_.push_back(std::make_unique<MeshManager>(*this, false, true));
    Init();
}

Graphics::Graphics(Ref<Image> image) {
    meshManList_.push_back(std::make_unique<MeshManager>(*this, false, true));
    Init(std::move(image));
}

Graphics::Graphics(Offscreen& offscreen, bool dynamic) : offscreen_(&offscreen), dynamic_(dynamic) {
    meshManList_.push_back(std::make_unique<MeshManager>(*this, true, dynamic));
    Init();
}

Graphics::~Graphics() {
    // Keeps GetCurrent from handing out a destroyed context.
    if (current_ == this) current_ = nullptr;
}

void Graphics::Init(Ref<Image> image) {
    render_ = std::move(image);
    linearFilter_ = true;
    width_ = render_ ? render_->GetWidth() : host::display::Width();
    height_ = render_ ? render_->GetHeight() : host::display::Height();
    ResetRender();
}

/// What a saved state remembers, in the order in which it is unwound.
struct Graphics::StackState {
    int (*depth)(const Graphics&);
    void (Graphics::*pop)();
};
// BeginState and EndState both walk this table, so its order is also the order of the saved
// depths. A pop has to take one entry off the stack that its depth function counts, or the loop in
// EndState would not finish.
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
    TextPlaces::End();
    const auto isPushed = [this](const StackState& state) { return state.depth(*this) > 0; };
    // Has to look before the stacks are cleared below, as the leftover pushes are gone afterwards.
    if (DrawingWatch::OnFault && std::ranges::any_of(kStackStates, isPushed))
        DrawingWatch::OnFault(u"a push without its pop");
    clipStack_.Clear();
    clipEnableStack_.Clear();
    depthOffsetStack_.Clear();
    stackState_.Clear();

    color_ = BLACK;
    depthOffset_ = 0;
    cameraDepth_ = 0;
    meshId_ = 0;
    setFigureClip_ = useFigureClip_ = isFigureClipMask_ = false;
    clipRegionGL_.reset();

    ResetModes();
    ResetSpace();
    // Switched on just for ClearRenderRect, whose way through _setClip would otherwise log that
    // clipping is off. The real default follows: on for the screen, off for other targets.
    clipEnable_ = true;
    ClearRenderRect();
    clipEnable_ = isGUI_;
    ResetText();
}

void Graphics::Dispose(bool keep) {
    if (keep) return;
    meshManList_.clear();
    // Leaves one empty slot, so a manager has to be made again before the context collects
    // anything.
    meshManList_.resize(1);
    renderCache_ = {};
    StateChanged();
}

// --- Clip --------------------------------------------------------------------------------------------------

void Graphics::_setClip(const RectF& clip) {
    // Called for its log entry alone: the clip is stored even while clipping is off.
    CheckClip();
    clipRect_ = clip;
    // The hundredth makes up for rounding errors: an edge at 9.995 becomes 10.005 and lands on
    // pixel 10 instead of 9.
    clipRegion_ = {ToInt(clip.X + 0.01f), ToInt(clip.Y + 0.01f), ToInt(clip.Right() + 0.01f),
                   ToInt(clip.Bottom() + 0.01f)};
    StateChanged();
}

void Graphics::SetClip(float x, float y, float width, float height) {
    const RenderMatrix matrix(*this, x, y);
    const RectangleF r = GetTransRect(x, y, width, height);
    _setClip({r.left, r.top, r.Width(), r.Height()});
}

void Graphics::ClearClip() {
    _setClip(renderRect_);
}

void Graphics::PopClip() {
    // The saved clip is already in pixels of the target, so it must not go through SetClip, which
    // would transform it again.
    if (const auto saved = clipStack_.Pop()) _setClip(*saved);
}

void Graphics::ClipRect(float x, float y, float width, float height, bool push) {
    if (push) PushClip();
    const RenderMatrix matrix(*this, x, y);
    const RectangleF r = GetTransRect(x, y, width, height);
    const float right = std::min(r.right, clipRect_.Right());
    const float bottom = std::min(r.bottom, clipRect_.Bottom());
    const float left = std::max(r.left, clipRect_.X);
    const float top = std::max(r.top, clipRect_.Y);
    // With a clip from 0 to 100, a request from 80 to 150 leaves 80 to 100. One from 120 to 150
    // would be -20 wide and becomes an empty clip instead.
    _setClip({left, top, std::max(right - left, 0.0f), std::max(bottom - top, 0.0f)});
}

void Graphics::SetCover(const Rect& part) const {
    const RectF area(part);
    const RectangleF r = GetTransRect(area.X, area.Y, area.Width, area.Height);
    // Rounds inwards, so that pixels covered only in part are not claimed: 10.2 to 20.7 becomes 11
    // to 20. The rectangle is then given from the lower edge of the target upwards.
    const int left = ToInt(std::ceil(r.left)), right = ToInt(std::floor(r.right));
    const int top = ToInt(std::ceil(r.top)), bottom = ToInt(std::floor(r.bottom));
    host::gpu::SetCover({left, height_ - bottom, std::max(right - left, 0), std::max(bottom - top, 0)});
}

bool Graphics::IsStencil() const {
    return !render_ || host::gpu::IsTarget(render_->GetImage());
}

bool Graphics::SetClipEnable(bool enable) {
    // A refusal changes nothing, while switching off succeeds for every target.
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
    // The flag is shared by all contexts and is only set once clipping is found off, so the
    // message appears once per run.
    if (!clipEnable_ && !std::exchange(warned, true)) Log::Info(u"クリップが無効です");
    return clipEnable_;
}

void Graphics::SetFigureClipBegin(bool clear) {
    if (!CheckClip()) return;
    // What was collected earlier has to be drawn before the stencil is cleared and shapes start to
    // go into the figure.
    FlushMeshes();
    setFigureClip_ = true;
    isFigureClipMask_ = false;
    StateChanged();
    GLClear(true, false, true, -1);
    if (clear) return;

    // Starts the figure as the present clip by adding that area to the emptied stencil. Its y is
    // turned over: with a height of 480 and a clip bottom of 400, the rectangle starts at 80.
    host::gpu::State state;
    state.stencil = host::gpu::Stencil::Add;
    host::gpu::DrawRect(
        state, {static_cast<float>(clipRegion_.left), static_cast<float>(height_ - clipRegion_.bottom),
                static_cast<float>(clipRegion_.Width()), static_cast<float>(clipRegion_.Height())});
    if (Log::IsLoggingDrawCall) Log::AddLogDrawCall(u"* SetFigureClipBegin", 1);
}

void Graphics::SetFigureClipMode(bool clip) noexcept {
    isFigureClipMask_ = !clip;
    StateChanged();
}

void Graphics::SetFigureClipEnd() {
    if (!CheckClip()) return;
    // The collected shapes must be drawn while the flags still send them into the figure; only
    // then is it put to use.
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

// --- Saved states ----------------------------------------------------------------------------------------

void Graphics::BeginState() {
    // Only depths are stored, not values: a setting that is changed without a push stays changed
    // after EndState.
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
        // While an exception unwinds the stack, skipped pops are expected and not reported.
        if (DrawingWatch::OnFault && state.depth(*this) != *depth && std::uncaught_exceptions() == 0)
            DrawingWatch::OnFault(u"pushes and pops are uneven");
        // Saved at 2 and now at 4, a stack is popped twice. One that has fallen below its saved
        // depth is left as it is.
        while (state.depth(*this) > *depth)
            (this->*state.pop)();
        depth++;
    }
}

// --- Depth -------------------------------------------------------------------------------------------------

void Graphics::SetDepth(float depth) {
    // With an offset of 1, a depth of 0.5 and the scale of 100, the mesh manager gets 150.
    // GetDepth still returns 0.5.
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

// --- The render rectangle --------------------------------------------------------------------------------

void Graphics::SetRenderRect(int x, int y, int width, int height) {
    // The scale is a percentage: at 150, a value of 10 becomes 15.
    const auto scaled = [this](int value) { return ToInt(scale_ * static_cast<float>(value) / 100 + 0.01f); };
    renderRect_ = {scaled(x), scaled(y), scaled(width), scaled(height)};
    SetOrigin(0, 0);
    ClearClip();
}

void Graphics::ClearRenderRect() {
    // Not scaled, because the size of the target is already in its own pixels.
    renderRect_ = {0, 0, width_, height_};
    SetOrigin(0, 0);
    ClearClip();
}

void Graphics::Screen(int width, int height) {
    const Matrix world = worldMatrix_;
    // The world matrix is set aside so that the fill spans the target, and put back before the new
    // rectangle is set.
    worldMatrix_.Reset();
    UpdateScreenMatrix();
    SetRenderMode(OP_ADD, 128, 127);
    SetColor(BLACK);
    FillRect(0, 0, static_cast<float>(width_), static_cast<float>(height_));
    SetRenderMode();
    worldMatrix_ = world;
    SetRenderRect((width_ - width) / 2, (height_ - height) / 2, width, height);
}

PointF Graphics::GetTransPointGUI(float x, float y) const noexcept {
    const PointF corner = Point(clipRegion_.left, clipRegion_.top);
    return GetTransPoint(x, y) - corner;
}

RectangleF Graphics::GetTransRectGUI(float x, float y, float width, float height) const noexcept {
    const RectangleF r = GetTransRect(x, y, width, height);
    const PointF corner = Point(clipRegion_.left, clipRegion_.top);
    // Both edges move by the same corner, so the size is kept: 130 to 150 in a clip region
    // starting at 100 becomes 30 to 50.
    return {r.left - corner.X, r.top - corner.Y, r.right - corner.X, r.bottom - corner.Y};
}

}  // namespace tarvex

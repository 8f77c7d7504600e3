#pragma once

#include "base/graphics/Font.h"
#include "base/graphics/MeshManager.h"
#include "base/graphics/Rectangle.h"
#include "base/graphics/StateStack.h"
#include "base/port/Core.h"
#include "base/types/Color.h"
#include "base/types/Matrix.h"
#include "base/types/Point.h"
#include "base/types/Rect.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace tarvex {

class Image;
class Offscreen;
class TextFormat;

/// The drawing context: everything on the screen, in an image or in an off-screen target is drawn through
/// one. Positions are logical pixels with y downwards, colours ARGB numbers. Main thread only.
///
/// On the screen each primitive covers the ones before it. Inside BeginGLRender and for other targets
/// primitives are collected instead and drawn in the order of their queues and depths when the context is
/// flushed.
class Graphics {
  public:
    static constexpr int AQUA = -16711681, BLACK = -16777216, BLUE = -16776961, FUCHSIA = -65281;
    static constexpr int GRAY = -8355712, GREEN = -16744448, LIME = -16711936, MAROON = -8388608;
    static constexpr int NAVY = -16777088, OLIVE = -8355840, PURPLE = -8388480, RED = -65536;
    static constexpr int SILVER = -4144960, TEAL = -16744320, WHITE = -1, YELLOW = -256;

    static constexpr int FLIP_NONE = 0, FLIP_HORIZONTAL = 1, FLIP_VERTICAL = 2, FLIP_ROTATE = 3;
    static constexpr int FLIP_ROTATE_LEFT = 4, FLIP_ROTATE_RIGHT = 5;

    static constexpr int ANCHOR_LEFT = 1, ANCHOR_CENTER = 2, ANCHOR_RIGHT = 4;
    static constexpr int ANCHOR_TOP = 16, ANCHOR_MIDDLE = 32, ANCHOR_BOTTOM = 64;

    static constexpr int OP_REPL = 0, OP_ADD = 1, OP_SUB = 2;
    static constexpr int BLEND_NONE = 0, BLEND_COLOR = 1, BLEND_LIGHT = 2, BLEND_GRAYSCALE = 3;

    static constexpr float DefaultImageExpand = 0.24f;
    static constexpr int DepthBits = 24;

    /// The screen.
    Graphics();
    /// An image that is drawn into: a render target.
    explicit Graphics(Ref<Image> image);
    /// One layer of an off-screen target. Its image has to be given by Init.
    Graphics(Offscreen& offscreen, bool dynamic);
    Graphics(const Graphics&) = delete;
    Graphics& operator=(const Graphics&) = delete;
    ~Graphics();

    /// Binds the context to an image, or to the screen, in its present size.
    void Init(Ref<Image> image = nullptr);
    /// Every piece of drawing state back to its default: the start of each paint.
    void ResetRender();
    void Dispose(bool keep);

    /// The context of the last paint.
    static Graphics* GetCurrent() noexcept { return current_; }
    static void SetCurrent(Graphics* g) noexcept { current_ = g; }

    bool IsGUI() const noexcept { return isGUI_; }
    /// Each primitive is drawn at once.
    bool IsRenderGUIMode() const noexcept { return isGUI_ && !glRender_; }
    const Ref<Image>& GetTarget() const noexcept { return render_; }
    Offscreen* GetOffscreen() const noexcept { return offscreen_; }
    int GetTargetWidth() const noexcept { return width_; }
    int GetTargetHeight() const noexcept { return height_; }

    // --- Colours -----------------------------------------------------------------------------------------

    void SetColor(int argb) noexcept { color_ = argb; }
    void SetColor(int r, int g, int b, int a = 255) noexcept { color_ = GetColorOfRGB(r, g, b, a); }
    int GetColor() const noexcept { return color_; }
    /// The components are clamped to 0..255.
    static constexpr int GetColorOfRGB(int r, int g, int b, int a = 255) noexcept {
        return Color(r, g, b, a);
    }
    struct ARGB {
        int A, R, G, B;
    };
    static constexpr ARGB GetColorElements(int color) noexcept {
        const Color c = color;
        return {c.A(), c.R(), c.G(), c.B()};
    }
    static constexpr ColorF ArgbToColor(int argb) noexcept { return Color(argb); }
    static constexpr ColorF RgbToColor(int rgb) noexcept { return Color(rgb | BLACK); }
    static constexpr int ColorToArgb(const ColorF& color) noexcept { return Color(color); }
    static constexpr int ColorToRgb(const ColorF& color) noexcept { return Color(color) | BLACK; }
    /// What ClearRect fills with.
    static inline int background_ = 0;

    /// The top-left corner of a box that is placed at (x, y) by the anchor.
    static constexpr Point GetAnchorPosition(int x, int y, int width, int height, int anchor) noexcept {
        return {x - Anchored(width, width / 2, anchor), y - Anchored(height, height / 2, anchor >> 4)};
    }
    static constexpr PointF GetAnchorPositionF(float x, float y, float width, float height,
                                               int anchor) noexcept {
        return {x - Anchored(width, static_cast<float>(ToInt(width * 0.5f)), anchor),
                y - Anchored(height, static_cast<float>(ToInt(height * 0.5f)), anchor >> 4)};
    }

    // --- Clip --------------------------------------------------------------------------------------------

    void SetClip(float x, float y, float width, float height);
    /// Back to the whole render rectangle.
    void ClearClip();
    void PushClip() { clipStack_.Push(clipRect_); }
    void PushClip(float x, float y, float width, float height) {
        PushClip();
        SetClip(x, y, width, height);
    }
    void PopClip();
    /// Narrows the clip, saving it first when `push` is set.
    void ClipRect(float x, float y, float width, float height, bool push);
    /// In pixels of the target.
    Rect GetClip() const noexcept { return Rect(clipRect_); }
    RectF GetRenderRect() const noexcept { return clipRect_; }
    const Rectangle& GetClipRegion() const noexcept { return clipRegion_; }

    /// Clipping works at all: always on the screen, for images when they are render targets.
    bool IsStencil() const;
    /// False when it can't be switched on.
    bool SetClipEnable(bool enable);
    bool IsClipEnable() const noexcept { return clipEnable_; }
    void PushClipEnable() { clipEnableStack_.Push(clipEnable_); }
    bool PushClipEnable(bool enable) {
        PushClipEnable();
        return SetClipEnable(enable);
    }
    void PopClipEnable();
    /// As IsClipEnable, but logs a refusal.
    bool CheckClip() const;

    /// Between these, drawn shapes make up a figure that later draws are confined to. It starts empty or as
    /// the present clip.
    void SetFigureClipBegin(bool clear);
    void SetFigureClipEnd();
    /// Whether the shapes add to the figure or are cut out of it.
    void SetFigureClipMode(bool clip) noexcept;
    void ClearFigureClip();

    // --- How things are drawn ----------------------------------------------------------------------------

    /// OP_ADD gives target * dstRatio + source * srcRatio (of 255), OP_SUB subtracts the source, OP_REPL
    /// darkens it.
    void SetRenderMode() noexcept { SetRenderMode(OP_REPL, 255, 0); }
    void SetRenderMode(int op, int srcRatio) noexcept {
        SetRenderMode(op, srcRatio, op == OP_ADD ? 255 - srcRatio : 255);
    }
    void SetRenderMode(int op, int srcRatio, int dstRatio) noexcept;
    int GetRenderModeOperator() const noexcept { return renderMode_.op; }
    int GetRenderModeSrcRatio() const noexcept { return renderMode_.src; }
    int GetRenderModeDstRatio() const noexcept { return renderMode_.dst; }
    void PushRenderMode() { renderModeStack_.Push(renderMode_); }
    void PushRenderMode(int op, int srcRatio, int dstRatio) {
        PushRenderMode();
        SetRenderMode(op, srcRatio, dstRatio);
    }
    void PopRenderMode();

    /// BLEND_COLOR mixes what is drawn with the colour, BLEND_LIGHT multiplies by it. Throws
    /// ArgumentException for an unknown mode.
    void SetBlendMode(int mode, int color);
    void SetBlendMode(int mode, int r, int g, int b, int a) { SetBlendMode(mode, GetColorOfRGB(r, g, b, a)); }
    int GetBlendMode() const noexcept { return blend_.mode; }
    int GetBlendColor() const noexcept { return blend_.color; }
    void PushBlendMode() { blendModeStack_.Push(blend_); }
    void PushBlendMode(int mode, int color) {
        PushBlendMode();
        SetBlendMode(mode, color);
    }
    void PushBlendMode(int mode, int r, int g, int b, int a) {
        PushBlendMode(mode, GetColorOfRGB(r, g, b, a));
    }
    void PopBlendMode();

    /// Where drawing is collected, higher queues come later.
    void SetRenderQueue(int queue) noexcept;
    int GetRenderQueue() const noexcept { return renderQueue_; }
    void PushRenderQueue() { renderQueueStack_.Push(renderQueue_); }
    void PushRenderQueue(int queue) {
        PushRenderQueue();
        SetRenderQueue(queue);
    }
    void PopRenderQueue();

    /// For everything drawn from now on, with each draw's own picture. Without one it is chosen by the state.
    void SetMaterial(std::optional<Material> material) noexcept;

    /// Images that lie outside are left out.
    void SetCulling(float x, float y, float width, float height) { culling_ = {x, y, width, height}; }
    void ClearCulling() noexcept { culling_ = RectF::Null; }
    const RectF& GetCulling() const noexcept { return culling_; }
    void PushCulling() { cullingStack_.Push(culling_); }
    void PushCulling(float x, float y, float width, float height) {
        PushCulling();
        SetCulling(x, y, width, height);
    }
    void PopCulling();

    /// Remembers the depth of all stacks but those of depths and local coordinates; EndState pops back to it.
    void BeginState();
    void EndState();

    // --- Depth, where drawing is collected -------------------------------------------------------------

    /// Greater depths lie in front.
    void SetDepth(float depth);
    float GetDepth() const noexcept { return setDepthValue_; }
    void SetDepthOffset(float offset);
    float GetDepthOffset() const noexcept { return depthOffset_; }
    void PushDepthOffset() { depthOffsetStack_.Push(depthOffset_); }
    /// Adds to the present offset.
    void PushDepthOffset(float offset);
    void PopDepthOffset();
    void SetDepthScale(float scale) noexcept { depthScale_ = scale; }
    /// Moves all of an off-screen target's dynamic layer.
    void SetCameraDepth(int depth) noexcept { cameraDepth_ = depth; }
    int GetCameraDepth() const noexcept { return cameraDepth_; }

    // --- Positions ---------------------------------------------------------------------------------------

    /// In percent; 100 is unscaled.
    void Scale(float scaleRatio);
    float GetScale() const noexcept { return scale_; }
    void SetOrigin(float x, float y);
    int GetOriginX() const noexcept { return ToInt(origin_.X); }
    int GetOriginY() const noexcept { return ToInt(origin_.Y); }
    float GetOriginFX() const noexcept { return origin_.X; }
    float GetOriginFY() const noexcept { return origin_.Y; }
    void PushOrigin() { originStack_.Push(origin_); }
    void PushOrigin(float x, float y, bool concat);
    void PopOrigin();

    /// Draws only into a part of the target.
    void SetRenderRect(int x, int y, int width, int height);
    void ClearRenderRect();
    /// Darkens the target and centres a render rectangle of that size in it.
    void Screen(int width, int height);

    /// A local matrix turns and scales each primitive about its own position, or about the origin of the
    /// innermost local coordinate system that was begun after it.
    void PushMatrix(const Matrix& matrix = {});
    void PopMatrix();
    void SetMatrix(const Matrix& matrix);
    Matrix GetMatrix() const noexcept;
    void InsertMatrix(int index, const Matrix& matrix);
    void RemoveMatrix(int index);
    void ClearLocalMatrix();
    bool CheckLocalMatrix() const noexcept { return !localMatrices_.empty() || CheckLocalCoordinate(); }
    bool CheckLocalCoordinate() const noexcept { return !localCoordinates_.empty(); }
    Matrix GetLocalMatrix() const noexcept;
    const Matrix& GetScreenMatrix() const noexcept { return screenMatrix_; }

    void BeginLocalCoordination(float x = 0, float y = 0);
    /// While a local transform is in force, opens a system there, makes x and y 0 and returns true; then
    /// EndLocalCoordination belongs to it.
    bool MoveLocalCoordination(float& x, float& y);
    void EndLocalCoordination();

    /// While it lives and a local transform is in force, the draw position belongs to the matrices, x and y
    /// become 0. Every primitive is drawn inside one.
    class [[nodiscard]] RenderMatrix {
      public:
        RenderMatrix(Graphics& g, float& x, float& y) : g_(g) {
            if (g.CheckLocalMatrix() && (x != 0 || y != 0)) Move(x, y);
        }
        RenderMatrix(const RenderMatrix&) = delete;
        RenderMatrix& operator=(const RenderMatrix&) = delete;
        ~RenderMatrix() {
            if (moved_) Restore();
        }

      private:
        void Move(float& x, float& y);
        void Restore();

        Graphics& g_;
        bool moved_ = false, inSystem_ = false;
        Matrix world_;
    };

    /// Drawing coordinates to pixels of the target. Only two corners of a rectangle are mapped.
    RectangleF GetTransRect(float x, float y, float width, float height) const noexcept;
    PointF GetTransPoint(float x, float y) const noexcept;
    /// The pixels that a unit of x and one of y are long.
    PointF GetTransScale() const noexcept;

    // --- Shapes, in the current colour or the given one --------------------------------------------------

    using OptionalColor = std::optional<int>;

    void FillRect(float x, float y, float width, float height, OptionalColor color = {});
    void FillRectPoint(float left, float top, float right, float bottom, OptionalColor color = {}) {
        FillRect(left, top, right - left, bottom - top, color);
    }
    void ClearRect(float x, float y, float width, float height) {
        FillRect(x, y, width, height, background_);
    }
    /// An outline one pixel wide from (x, y) to (x + width, y + height) inclusive.
    void DrawRect(float x, float y, float width, float height, OptionalColor color = {});
    /// The outline of exactly width * height pixels.
    void DrawRect2(float x, float y, float width, float height, OptionalColor color = {}) {
        DrawRect(x, y, width - 1, height - 1, color);
    }
    void DrawRectPoint(float left, float top, float right, float bottom, OptionalColor color = {}) {
        DrawRect(left, top, right - left - 1, bottom - top - 1, color);
    }
    void DrawLine(float x1, float y1, float x2, float y2, float lineWidth, OptionalColor color = {});
    void FillTriangle(float x1, float y1, float x2, float y2, float x3, float y3, OptionalColor color = {});

    /// Angles in degrees: 0 is right, 90 up. The arc lies on the ellipse within the box, its line inside.
    void DrawArc(float x, float y, float width, float height, float startAngle, float arcAngle,
                 float lineWidth);
    void DrawArc2(float x, float y, float width, float height, float startAngle, float arcAngle) {
        DrawArc(x, y, width - 1, height - 1, startAngle, arcAngle, 1);
    }
    void FillArc(float x, float y, float width, float height, float startAngle, float arcAngle,
                 OptionalColor color = {});
    void FillRoundRect(float x, float y, float width, float height, float radius, OptionalColor color = {});

    /// Triangles over vertices of x, y and z. With an image, texCoords are pairs of its pixels. Without
    /// colors an image keeps its own and a shape has the current one. Local matrices act about the pivot.
    void DrawPolygons(const Ref<Image>& image, std::span<const float> verticies,
                      std::span<const float> texCoords, std::span<const int> colors,
                      std::span<const int> indicies, std::optional<PointF> pivot = {});

    // --- Images ------------------------------------------------------------------------------------------

    void DrawImage(const Ref<Image>& image, float x, float y);
    void DrawImage(const Ref<Image>& image, float dx, float dy, int sx, int sy, int width, int height);
    void DrawScaledImage(const Ref<Image>& image, float dx, float dy, float width, float height, int sx,
                         int sy, int swidth, int sheight);
    /// The slice between two angles, seen from the middle of the source rectangle.
    void DrawImageArc(const Ref<Image>& image, float x, float y, float startAngle, float arcAngle);
    void DrawImageArc(const Ref<Image>& image, float x, float y, int sx, int sy, int width, int height,
                      float startAngle, float arcAngle);
    /// Repeats the image beyond its edges.
    void DrawImageRepeat(const Ref<Image>& image, float x, float y, int sx, int sy, int width, int height);

    /// FLIP_*, for all images until it is set again.
    void SetFlipMode(int flipmode) noexcept { flipmode_ = flipmode; }

    /// Crops images only. NaN leaves an axis open.
    void SetImageClip(float x, float y, float width, float height) { imageClip_ = {x, y, width, height}; }
    void ClearImageClip() noexcept { imageClip_ = kNoImageClip; }
    /// Null when x is open.
    const RectF* GetImageClip() const noexcept {
        return imageClip_.X == imageClip_.X ? &imageClip_ : nullptr;
    }
    void PushImageClip() { imageClipStack_.Push(imageClip_); }
    void PushImageClip(float x, float y, float width, float height) {
        PushImageClip();
        SetImageClip(x, y, width, height);
    }
    void PopImageClip();

    /// By how much images are swollen, so that neighbours leave no gap. One value for all contexts.
    static void SetImageExpand(float expand) noexcept { imageExpand_ = expand; }
    static float GetImageExpand() noexcept { return imageExpand_; }
    void PushImageExpand() { imageExpandStack_.Push(imageExpand_); }
    void PushImageExpand(float expand) {
        PushImageExpand();
        SetImageExpand(expand);
    }
    void PopImageExpand();

    // --- Texts -------------------------------------------------------------------------------------------

    void SetFont(const Font& font);
    const Font& GetFont() const noexcept { return font_; }
    void PushFont() { fontStack_.Push(font_); }
    void PushFont(const Font& font) {
        PushFont();
        SetFont(font);
    }
    void PushFont(int fontSize);
    void PopFont();
    int StringWidth(const Text& text) const { return font_.StringWidth(text); }
    int StringWidth(const TextFormat* lf, const Text& text) const { return font_.StringWidth(lf, text); }
    float StringWidthF(const Text& text) const { return font_.StringWidthF(text); }
    float StringWidthF(const TextFormat* lf, const Text& text) const { return font_.StringWidthF(lf, text); }

    static constexpr int kDefaultAnchor = ANCHOR_LEFT | ANCHOR_TOP;

    /// A null text is drawn as "null". The format, which may be null, places the text in other languages.
    void DrawString(const TextFormat* lf, const Text& text, float x, float y, int anchor = kDefaultAnchor,
                    OptionalColor color = {});
    void DrawString(const Text& text, float x, float y, int anchor = kDefaultAnchor,
                    OptionalColor color = {}) {
        DrawString(nullptr, text, x, y, anchor, color);
    }
    template <std::integral T>
    void DrawString(T value, float x, float y, int anchor = kDefaultAnchor) {
        DrawString(nullptr, ToText(value), x, y, anchor);
    }
    /// The 2 forms always take tags for tags.
    void DrawString2(const TextFormat* lf, const Text& text, float x, float y, int anchor = kDefaultAnchor,
                     OptionalColor color = {});
    void DrawString2(const Text& text, float x, float y, int anchor = kDefaultAnchor,
                     OptionalColor color = {}) {
        DrawString2(nullptr, text, x, y, anchor, color);
    }

    /// `color` is that of the outline or the shadow; the text has the current one.
    void DrawStringBold(const TextFormat* lf, const Text& text, float x, float y, int color,
                        int anchor = kDefaultAnchor);
    void DrawStringBold(const Text& text, float x, float y, int color, int anchor = kDefaultAnchor) {
        DrawStringBold(nullptr, text, x, y, color, anchor);
    }
    void DrawStringBold2(const TextFormat* lf, const Text& text, float x, float y, int color,
                         int anchor = kDefaultAnchor);
    void DrawStringBold2(const Text& text, float x, float y, int color, int anchor = kDefaultAnchor) {
        DrawStringBold2(nullptr, text, x, y, color, anchor);
    }
    void DrawStringShadow(const TextFormat* lf, const Text& text, float x, float y, int color,
                          int anchor = kDefaultAnchor);
    void DrawStringShadow(const Text& text, float x, float y, int color, int anchor = kDefaultAnchor) {
        DrawStringShadow(nullptr, text, x, y, color, anchor);
    }
    void DrawStringShadow2(const TextFormat* lf, const Text& text, float x, float y, int color,
                           int anchor = kDefaultAnchor);
    void DrawStringShadow2(const Text& text, float x, float y, int color, int anchor = kDefaultAnchor) {
        DrawStringShadow2(nullptr, text, x, y, color, anchor);
    }

    /// Fitted into a width: broken into lines when there is a line space, else drawn smaller.
    void DrawText(const TextFormat* lf, const Text& text, float x, float y, float width, int anchor);
    void DrawText(const Text& text, float x, float y, float width, int anchor) {
        DrawText(nullptr, text, x, y, width, anchor);
    }
    void DrawTextBold(const TextFormat* lf, const Text& text, float x, float y, float width, int color,
                      int anchor);
    void DrawTextBold(const Text& text, float x, float y, float width, int color, int anchor) {
        DrawTextBold(nullptr, text, x, y, width, color, anchor);
    }
    void DrawTextShadow(const TextFormat* lf, const Text& text, float x, float y, float width, int color,
                        int anchor);
    void DrawTextShadow(const Text& text, float x, float y, float width, int color, int anchor) {
        DrawTextShadow(nullptr, text, x, y, width, color, anchor);
    }

    static void SetOutlineWidth(float width) noexcept { outlineWidth_ = width; }
    static float GetOutlineWidth() noexcept { return outlineWidth_; }
    static void SetOutlineQuality(int quality) noexcept { outlineQuality_ = quality; }
    static int GetOutlineQuality() noexcept { return outlineQuality_; }
    static void SetLineSpace(int lineSpace) noexcept { lineSpacing_ = lineSpace; }
    static int GetLineSpace() noexcept { return lineSpacing_; }

    /// Neither translated nor searched for tags.
    void DrawPlainString(const Text& text, float x, float y, int anchor, int color) {
        DrawPlain(PlacePlain(text, anchor), x, y, color);
    }
    void DrawPlainStringBold(const Text& text, float x, float y, int anchor, int color, int borderColor);
    /// Texts that a language pack made smaller are moved to the middle of their lines.
    bool fontScaleOffsetEnable_ = true;

    /// Whether texts with "<" hold tags. Pushed values hold for their thread.
    static void SetAutoTextLayout(bool enable) noexcept { autoTextLayout_ = enable; }
    static bool IsAutoTextLayout() noexcept { return autoTextLayout_; }
    static void PushAutoTextLayout(bool enable);
    static bool PopAutoTextLayout();
    static bool PeekAutoTextLayout();

    /// On the screen, each text is drawn as one picture from then on, outline included.
    void PushFontTexture(bool use) {
        useFontTextureStack_.Push(useFontTexture_);
        useFontTexture_ = use;
    }
    void PopFontTexture() { useFontTexture_ = useFontTextureStack_.Pop().value_or(useFontTexture_); }
    /// How paints begin.
    static inline bool DefaultUseFontTexture = false;

    /// When drawing into an image, the balloons queued on it leave this area free.
    void MaskBalloon(int x, int y, int width, int height);

    /// Finished text on the screen, at pixels of the target. Inside a section it is drawn over all the rest.
    void DrawLabel(const host::fonts::Style& style, const Text& text, float x, float y);

    // --- The same for a rectangle or a point, whole or not; a point's height plays no part ---------------

    void SetClip(const RectF& r) { SetClip(r.X, r.Y, r.Width, r.Height); }
    void PushClip(const RectF& r) { PushClip(r.X, r.Y, r.Width, r.Height); }
    void PushOrigin(const PointF& p, bool concat) { PushOrigin(p.X, p.Y, concat); }
    void BeginLocalCoordination(const PointF& p) { BeginLocalCoordination(p.X, p.Y); }
    void FillRect(const RectF& r, OptionalColor color = {}) { FillRect(r.X, r.Y, r.Width, r.Height, color); }
    void DrawRect(const RectF& r, OptionalColor color = {}) { DrawRect(r.X, r.Y, r.Width, r.Height, color); }
    void DrawRect2(const RectF& r, OptionalColor color = {}) {
        DrawRect2(r.X, r.Y, r.Width, r.Height, color);
    }
    void DrawImage(const Ref<Image>& image, const PointF& p) { DrawImage(image, p.X, p.Y); }
    void DrawScaledImage(const Ref<Image>& image, const RectF& to, const Rect& from) {
        DrawScaledImage(image, to.X, to.Y, to.Width, to.Height, from.X, from.Y, from.Width, from.Height);
    }
    void DrawString(const Text& text, const PointF& p, int anchor = kDefaultAnchor,
                    OptionalColor color = {}) {
        DrawString(text, p.X, p.Y, anchor, color);
    }
    void DrawStringBold(const Text& text, const PointF& p, int color, int anchor = kDefaultAnchor) {
        DrawStringBold(text, p.X, p.Y, color, anchor);
    }
    /// From the upper edge of the line, fitted into its width.
    void DrawText(const Text& text, const RectF& line, int anchor) {
        DrawText(text, line.X, line.Y, line.Width, anchor);
    }

    // --- Collecting and flushing ------------------------------------------------------------------------

    /// On the screen: collects what follows until the matching EndGLRender, or a forced one.
    void BeginGLRender(bool clipEnable);
    void EndGLRender(bool force);
    bool IsGLRender() const noexcept { return glRender_; }
    /// Draws what was collected, and what comes next over it. With meshOnly, texts wait on.
    void FlushGLRender(bool meshOnly);
    /// Where the primitives that a section collects land when they are flushed.
    void SetGLMatrix(const host::gpu::Matrix& matrix) noexcept { glMatrix_ = matrix; }
    /// Clears whole buffers of the target now. -1 is opaque black.
    void GLClear(bool clearDepth, bool clearColor, bool clearStencil, int color);

    /// A paint of a context that collects: of all its mesh managers, or of one.
    void BeginMesh(int meshId = -1);
    void EndMesh(int meshId = -1);
    void EndAlterRender(int meshId = -1);
    /// Makes the manager when it is missing.
    void SetCurrentMeshManager(int id);
    MeshManager& GetMeshManager() const { return GetMeshManager(meshId_); }
    MeshManager& GetMeshManager(int id) const;
    /// Null where no manager was made.
    std::span<const std::unique_ptr<MeshManager>> GetMeshManagers() const noexcept { return meshManList_; }
    MeshRecord BeginMeshRecord() { return GetMeshManager().BeginMeshRecord(); }
    void EndMeshRecord() { GetMeshManager().EndMeshRecord(); }

  private:
    static constexpr float kOpen = std::numeric_limits<float>::quiet_NaN();
    static constexpr RectF kNoImageClip{kOpen, kOpen, kOpen, kOpen};

    template <class T>
    static constexpr T Anchored(T size, T half, int anchor) noexcept {
        return (anchor & ANCHOR_CENTER) != 0 ? half : (anchor & ANCHOR_RIGHT) != 0 ? size : T(0);
    }

    /// One of the steps in which the render mode is reached.
    struct RenderPass {
        int op, src, dst;
        int colorRatio, alphaRatio;  // of 255: what the colours are multiplied by
        int opaqueTransOrder = -1;   // 1: the solid pixels only, 2: only the others

        /// Only takes away from the target.
        bool IsFade() const noexcept { return op != OP_REPL && src == 0; }
    };
    struct RenderPasses {
        std::array<RenderPass, 4> list;
        int count = 0;

        const RenderPass* begin() const noexcept { return list.data(); }
        const RenderPass* end() const noexcept { return list.data() + count; }
    };
    RenderPasses GetRenderPass(int alphaType) const noexcept;
    host::gpu::Color PassColor(const RenderPass& pass, ColorF color, bool shape) const noexcept;
    Material GetMaterial(const RenderPass& pass, const Ref<Image>& image, int alphaType, float alpha) const;

    /// In GPU coordinates: at once or into the mesh.
    void Send(const Material& material, std::span<const Quad> quads);
    static void SendNow(const host::gpu::State& state, std::span<const Quad> quads);
    /// The corners in shape_, in one colour.
    void SendShape(const Text& name, OptionalColor color);

    void MapPoint(float x, float y, Vertex& vertex) const noexcept;
    void MapRect(float x, float y, float width, float height, Quad& quad) const noexcept;

    void _setClip(const RectF& clip);
    void StateChanged() noexcept { renderCache_.count = -1; }
    /// What was collected under another clip is drawn first.
    void UpdateGLClip();
    void FlushMeshes();
    void UpdateWorldMatrix();
    void UpdateScreenMatrix() noexcept;
    void UpdateLocalMatrices(std::size_t from) noexcept;

    /// The part of an image that goes through the image clip and the flip to the bitmap path.
    struct ImagePart {
        float dx, dy, width, height;
        float sx, sy, swidth, sheight;
    };
    void _drawImage(const Ref<Image>& image, ImagePart part);
    bool CropImage(ImagePart& part) const noexcept;
    void DrawBlock(const Ref<Image>& image, ImagePart part);
    void DrawArea(const Ref<Image>& image, ImagePart part);
    void DrawPieces(const Ref<Image>& image, int entry, const ImagePart& part);
    void _drawBitmap(const Ref<Image>& image, ImagePart part);
    void SendBitmap(const Ref<Image>& texture, int alphaType, int renderQueue, Quad& quad);
    void ReplayTasks(Image& image, const ImagePart& part);
    static void CountImage(Image& image, int area);
    /// The picture that holds an image's pixels, and where they start in it.
    struct Bitmap {
        const Ref<Image>& texture;
        float x, y, width, height;

        bool IsEmpty() const noexcept { return !(width > 0); }
    };
    static Bitmap GetBitmap(const Ref<Image>& image);

    /// The text part of ResetRender.
    void ResetText();
    struct PlainText {
        Text text;
        int anchor;
        float offsetX, offsetY;  // of the top left corner
        Text source;             // before it was encoded for the typeface
    };
    PlainText PlacePlain(const Text& text, int anchor) const;
    void DrawPlain(const PlainText& text, float x, float y, int color);
    void DrawTextImage(const host::fonts::Style& style, const Text& text, float x, float y);
    ColorF TextColor(int argb) const noexcept;
    static bool IsTagged(const Text& text);
    /// Where the copies of a text stand that make up its outline or its shadow.
    using Surroundings = std::span<const PointF>;
    template <class Draw>
    void DrawAround(Surroundings offsets, Draw draw);
    void DrawString(Surroundings offsets, const TextFormat* lf, const Text& text, float x, float y, int color,
                    int anchor);
    void DrawString2(Surroundings offsets, const TextFormat* lf, const Text& text, float x, float y,
                     int color, int anchor);
    void DrawText(Surroundings offsets, const TextFormat* lf, const Text& text, float x, float y, float width,
                  int color, int anchor);

    static inline Graphics* current_ = nullptr;
    static inline float imageExpand_ = DefaultImageExpand;
    static inline float outlineWidth_ = 1;
    static inline int outlineQuality_ = 0, lineSpacing_ = 0;
    static inline bool autoTextLayout_ = false;

    // Target
    Ref<Image> render_;  // null: the screen
    Offscreen* offscreen_ = nullptr;
    bool isGUI_ = false, dynamic_ = true;
    int width_ = 0, height_ = 0;
    std::vector<std::unique_ptr<MeshManager>> meshManList_;
    int meshId_ = 0;

    // Section
    struct GLText {
        host::fonts::Style style;
        Text text;
        float x, y;
        Rectangle clip;
    };
    void DrawLabelNow(const GLText& label) const;
    template <class Action>
    void ForMeshes(int meshId, Action action);
    static constexpr int kDepthSlices = 64;
    int depthSlice_ = 0;
    bool glRender_ = false;
    int glRenderCount_ = 0;
    host::gpu::Matrix glMatrix_;
    std::vector<GLText> glTextList_;

    // Scratch of the shape that is being drawn.
    std::vector<Quad> shape_;
    std::vector<Vertex> corners_;

    int color_ = BLACK;
    Font font_;
    StateStack<Font> fontStack_;
    PointF textShift_;       // of the copy that is being drawn
    float textOutline_ = 0;  // by which a picture of a text is swollen
    bool useFontTexture_ = false;
    StateStack<bool> useFontTextureStack_;

    RectF clipRect_;
    Rectangle clipRegion_;  // the same in whole pixels
    StateStack<RectF> clipStack_;
    std::optional<Rectangle> clipRegionGL_;  // the clip of what was collected last
    bool clipEnable_ = true;
    StateStack<bool> clipEnableStack_;
    bool setFigureClip_ = false, useFigureClip_ = false, isFigureClipMask_ = false;

    struct RenderMode {
        int op = OP_REPL, src = 255, dst = 0;
        bool isReplace = true;
    };
    RenderMode renderMode_;
    StateStack<RenderMode> renderModeStack_;
    struct BlendState {
        int mode = BLEND_NONE, color = 0;
    };
    BlendState blend_;
    StateStack<BlendState> blendModeStack_;
    int renderQueue_ = 0;
    StateStack<int> renderQueueStack_;
    std::optional<Material> renderForceMaterial_;
    RectF culling_ = RectF::Null;
    StateStack<RectF> cullingStack_;

    float depthOffset_ = 0, depthScale_ = 100, setDepthValue_ = 0;
    StateStack<float> depthOffsetStack_;
    int cameraDepth_ = 0;

    float scale_ = 100;
    PointF origin_;
    StateStack<PointF> originStack_;
    Rect renderRect_;
    Matrix worldMatrix_, screenMatrix_;
    struct LocalMatrix {
        Matrix own, all;  // `all` is followed by those of the levels below
    };
    std::vector<LocalMatrix> localMatrices_;
    struct LocalCoordinate {
        int begin;  // the first level inside the system
        int index;  // the level of its translation
    };
    std::vector<LocalCoordinate> localCoordinates_;

    int flipmode_ = FLIP_NONE;
    RectF imageClip_ = kNoImageClip;
    StateStack<RectF> imageClipStack_;
    StateStack<float> imageExpandStack_;

    struct StackState;
    static constexpr int kStackStateCount = 11;
    static const StackState kStackStates[kStackStateCount];
    StateStack<std::array<int, kStackStateCount>> stackState_;

    /// How the last image was drawn, valid until any state changes.
    struct RenderCache {
        Ref<Image> texture;
        host::gpu::TextureId pixels = host::gpu::TextureId::None;  // of that picture, which may get others
        int alphaType = -1, renderQueue = 0;
        int count = -1;  // of passes; -1: nothing
        std::array<Material, 4> materials;
        std::array<host::gpu::Color, 4> colors;
        std::array<host::gpu::State, 4> states;  // of the materials, where they are drawn at once
    };
    RenderCache renderCache_;
};

}  // namespace tarvex

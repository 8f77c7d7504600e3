#pragma once

#include "base/graphics/DrawingModes.h"
#include "base/graphics/DrawingSpace.h"
#include "base/graphics/Font.h"
#include "base/graphics/MeshManager.h"
#include "base/graphics/Rectangle.h"
#include "base/graphics/StateStack.h"
#include "base/port/Core.h"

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
/// flushed. Its bases hold the modes and the coordinates.
class Graphics : public DrawingModes, public DrawingSpace {
  public:
    /// Whether paints begin with PushFontTexture's switch on.
    static inline bool DefaultUseFontTexture = false;

    /// The screen.
    Graphics();
    /// An image that is drawn into: a render target.
    explicit Graphics(Ref<Image> image);
    /// One layer of an off-screen target. Its image has to be given by Init.
    Graphics(Offscreen& offscreen, bool dynamic);
    Graphics(const Graphics&) = delete;
    Graphics& operator=(const Graphics&) = delete;
    ~Graphics();

    /// Binds the context to an image, or for null to the screen, in its present size.
    void Init(Ref<Image> image);
    /// The target stays.
    void Init() { Init(render_); }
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

    // --- Colours -----------------------------------------------------------------------------------------

    void SetColor(int argb) noexcept { color_ = argb; }
    void SetColor(int r, int g, int b, int a = 255) noexcept { color_ = GetColorOfRGB(r, g, b, a); }
    int GetColor() const noexcept { return color_; }
    /// What ClearRect fills with.
    static void SetBackground(int argb) noexcept { background_ = argb; }
    static int GetBackground() noexcept { return background_; }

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
    /// A solid picture is going to cover this part. What is drawn until the next call may leave it out.
    void SetCover(const Rect& part) const;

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

    // --- Saved states -----------------------------------------------------------------------------------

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

    /// What is drawn next shows this, so that Offscreen::Look finds it there. Only compared; null for
    /// nothing.
    void SetSubject(const void* subject) const {
        if (!IsRenderGUIMode()) GetMeshManager().SetSubject(subject);
    }

    // --- The part of the target that is drawn into ------------------------------------------------------

    /// Draws only into a part of the target.
    void SetRenderRect(int x, int y, int width, int height);
    void ClearRenderRect();
    /// Darkens the target and centres a render rectangle of that size in it.
    void Screen(int width, int height);

    /// Drawing coordinates to those of collected primitives: y upwards from the target's lower edge, in
    /// static layers from its upper one.
    void GetTransPointGL(float x, float y, Vertex& vertex) const noexcept;
    void GetTransRectGL(float x, float y, float width, float height, Quad& quad) const noexcept;
    /// The same to pixels that count from the clip's corner.
    PointF GetTransPointGUI(float x, float y) const noexcept;
    RectangleF GetTransRectGUI(float x, float y, float width, float height) const noexcept;

    // --- Shapes, in the current colour or the given one --------------------------------------------------

    using OptionalColor = std::optional<int>;

    void FillRect(float x, float y, float width, float height, OptionalColor color = {});
    void FillRectPoint(float left, float top, float right, float bottom, OptionalColor color = {}) {
        FillRect(left, top, right - left, bottom - top, color);
    }
    void ClearRect(float x, float y, float width, float height) {
        FillRect(x, y, width, height, background_);
    }
    /// At pixels of the target, whatever the matrices do. Not counted as a shape.
    void FillClipRect(float x, float y, float width, float height);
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
    /// A width of 0 is a hairline where drawing is at once, and nothing elsewhere.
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

    void ImageCheckUse(const Ref<Image>& image);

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
    template <std::convertible_to<const TextFormat*> Format, std::integral T>
    void DrawString(Format lf, T value, float x, float y, int anchor = kDefaultAnchor) {
        DrawString(lf, ToText(value), x, y, anchor);
    }
    void DrawChars(std::u16string_view data, float x, float y, int off, int len) {
        DrawString(Text(data).Substring(off).Substring(0, len), x, y);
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
    /// Texts that a language pack made smaller are moved to the middle of their lines; not while this lives,
    /// unless it is allowed.
    Temporarily<bool> AllowFontScaleOffset(bool allow) {
        return {fontScaleOffsetEnable_, fontScaleOffsetEnable_ && allow};
    }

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

    /// When drawing into an image, the balloons queued on it leave this area free.
    void MaskBalloon(int x, int y, int width, int height);

    /// Finished text on the screen, at pixels of the target. Inside a section it is drawn over all the rest.
    void DrawLabel(const host::fonts::Style& style, const Text& text, float x, float y);

    // --- The same for a rectangle or a point, whole or not; a point's height plays no part ---------------

    void SetClip(const RectF& r) { SetClip(r.X, r.Y, r.Width, r.Height); }
    void PushClip(const RectF& r) { PushClip(r.X, r.Y, r.Width, r.Height); }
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
    void BeginMeshRecord() { GetMeshManager().BeginMeshRecord(); }
    MeshRecord EndMeshRecord() { return GetMeshManager().EndMeshRecord(); }

  private:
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
    /// The corners in shape_, in one colour. Lines, between two corners each, only where drawing is at once.
    void SendShape(const Text& name, OptionalColor color,
                   host::gpu::Primitive primitive = host::gpu::Primitive::Quads);

    void _setClip(const RectF& clip);
    /// What was collected under another clip is drawn first.
    void UpdateGLClip();
    void FlushMeshes();

    /// The part of an image that goes through the image clip and the flip to the bitmap path.
    struct ImagePart {
        float dx, dy, width, height;
        float sx, sy, swidth, sheight;
    };
    void _drawImage(const Ref<Image>& image, ImagePart part);
    void DrawBlocks(const Ref<Image>& image, float x, float y);
    bool CropImage(ImagePart& part) const noexcept;
    void DrawBlock(const Ref<Image>& image, ImagePart part);
    void DrawArea(const Ref<Image>& image, ImagePart part);
    void DrawPieces(const Ref<Image>& image, int entry, const ImagePart& part);
    /// The source in pixels of the texture, not of the logical size.
    static ImagePart InPixels(const Image& image, ImagePart part) noexcept;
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
    /// What copies of a text make around it.
    enum class Surroundings { None, Outline, Shadow };
    template <class Draw>
    void DrawAround(Surroundings around, Draw draw);
    void DrawString(Surroundings around, const TextFormat* lf, const Text& text, float x, float y, int color,
                    int anchor);
    void DrawString2(Surroundings around, const TextFormat* lf, const Text& text, float x, float y, int color,
                     int anchor);
    void DrawText(Surroundings around, const TextFormat* lf, const Text& text, float x, float y, float width,
                  int color, int anchor);

    static inline Graphics* current_ = nullptr;
    static inline int background_ = 0;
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
    bool fontScaleOffsetEnable_ = true;
    bool useFontTexture_ = false;
    StateStack<bool> useFontTextureStack_;

    RectF clipRect_;
    Rectangle clipRegion_;  // the same in whole pixels
    StateStack<RectF> clipStack_;
    std::optional<Rectangle> clipRegionGL_;  // the clip of what was collected last
    bool clipEnable_ = true;
    StateStack<bool> clipEnableStack_;
    bool setFigureClip_ = false, useFigureClip_ = false, isFigureClipMask_ = false;

    float depthOffset_ = 0, depthScale_ = 100, setDepthValue_ = 0;
    StateStack<float> depthOffsetStack_;
    int cameraDepth_ = 0;

    struct StackState;
    static constexpr int kStackStateCount = 11;
    static const StackState kStackStates[kStackStateCount];
    StateStack<std::array<int, kStackStateCount>> stackState_;

    /// How the last image was drawn, valid until any state changes.
    struct RenderCache {
        Ref<Image> texture;
        host::gpu::TextureId pixels = host::gpu::TextureId::None;  // of that picture, which may get others
        int alphaType = -1, renderQueue = 0;
        bool hasMatrix = false;
        int count = 0;  // of passes
        std::array<Material, 4> materials;
        std::array<host::gpu::Color, 4> colors;
        std::array<host::gpu::State, 4> states;  // of the materials, where they are drawn at once
    };
    RenderCache renderCache_;
};

}  // namespace tarvex

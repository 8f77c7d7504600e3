#pragma once

#include "base/graphics/Font.h"
#include "base/port/Core.h"
#include "base/resources/Seb.h"
#include "base/types/Point.h"
#include "base/types/Rect.h"
#include "framework/core/GameScreen.h"
#include "framework/world/surfaces/TfSurfaceBase.h"

#include <cstdint>
#include <optional>

namespace tarvex::framework {

/// The soft keys, the pad with arrow keys and the developers' keys on the screen. Forms never see it: its
/// keys press those of the canvas. The game may derive its own class (EngineTypes::GamePad), which
/// lays out the keys its own way.
class TfGamePad : public TfSurfaceBase<TfGamePad> {
  public:
    enum class Styles {
        Plain,    // a strip below the view
        Overlap,  // soft keys over the lower end of the view
        Hide,
        Tiny,  // as Overlap, narrower
        Full,  // arrow keys below the view
    };
    using KeyModes = GameScreen::KeyModes;
    enum class PanelStates { Hide, Pull, Return, Show };
    enum class PlainSize { Full, Smart, Mini };  // by the room below the view

    // Ids of keys
    static constexpr int ID_SOFT1 = 100, ID_SOFT2 = 101, ID_SOFT3 = 102, ID_SOFT4 = 103, ID_SOFTM = 104;
    static constexpr int ID_WEB = 105;  // a soft key whose label names the web site
    static constexpr int ID_DEBUG = 106, ID_SKIP = 107, ID_DIALOG = 108, ID_HITTEST = 109, ID_SLOW = 110;
    static constexpr int ID_OPTION = 111, ID_LAYOUT = 112, ID_PAUSE = 113, ID_CAPTCHA = 114, ID_HIDE = 115;
    static constexpr int ID_TEXTRECT = 116, ID_TRANSLATE = 117, ID_PROFILE = 118;
    static constexpr int ID_UP = 119, ID_DOWN = 120, ID_LEFT = 121, ID_RIGHT = 122, ID_SELECT = 123;
    static constexpr int ID_PAD = 124, ID_SKIP2 = 125, ID_PAD_MINI = 126;

    static constexpr int FULL_WIDTH = 240;  // of the arrows, in units
    // Heights in units
    static constexpr int SIZE_FULL = 120, SIZE_PLAIN = 67, SIZE_PLAIN_SMART = 48, SIZE_PLAIN_MIN = 45;
    static constexpr int DEBUGPANEL_HEIGHT = 22;
    static constexpr float TINY_SCALE = 0.7f;
    static constexpr float IMAGE_SCALE = 0.667f;  // of the pictures of keys

    TfGamePad();
    ~TfGamePad() override;
    /// None: the pad decides by id itself.
    static TouchKinds MakeTouchKinds() { return {{}, {}}; }

    /// Null before it is made.
    static TfGamePad* GetInstance() noexcept { return instance_; }
    /// Plain before there is a pad.
    static Styles CurrentStyle() noexcept { return instance_ ? instance_->Style : Styles::Plain; }

    Text ClassName() const override { return u"TfGamePad"; }
    bool IsGameSurface() const override { return false; }
    bool IsPad() const override { return true; }
    void RotateClear() override {}

    // --- Model: TfGamePad.cpp ---------------------------------------------------------------------------

    Styles Style = Styles::Plain;  // the surface manager sets it
    static inline Styles DefaultStyle = Styles::Plain;
    bool PullFullPad = false;  // the player wants the full pad; kept in the settings
    Point Offset;              // of everything
    Rect LeftSoftRect = Rect::Null, RightSoftRect = Rect::Null;  // where they were drawn last
    bool TapCursorKey = false;                                   // a finger went down on an arrow key
    Point pullPadOffset_;                                        // of the key that pulls out the full pad

    // The surface manager's
    bool fullPadCapacity_ = false;  // the screen has room for the full pad
    PlainSize plainSize_ = PlainSize::Full;
    int padHeight_ = 0;  // of the strip, in units

    // Developers' switches
    bool visibleTouchRange_ = false;  // touch areas are outlined
    bool hide_ = false;               // their keys are hidden
    bool ShowDebug() const noexcept { return !hide_; }
    void SetShowDebug(bool show) noexcept { hide_ = !show; }
    /// Of their keys.
    int GetOptionPage() const noexcept { return optionPage_; }
    void SetOptionPage(int page) noexcept { optionPage_ = page; }

    /// The style that is used in place of the one that fits the screen.
    virtual Styles OnUpdateStyle(Styles style) { return style; }
    /// Soft keys lie over the view.
    virtual bool IsOverlapStyle() const { return Style == Styles::Overlap || Style == Styles::Tiny; }
    /// A menu is open: the soft keys leave it room.
    virtual bool IsSoftTouchMinimum() const;

    KeyModes GetKeyMode() const;
    bool IsKeyMode() const { return GetKeyMode() != KeyModes::None; }
    void SetDefaultKeyMode(KeyModes mode) noexcept { defaultKeyMode_ = mode; }

    /// The label of a soft key by its id; null: without one.
    static Text GetSoftLabel(int id);
    /// White on dark keys.
    static int GetButtonLabelColor(int faceFrame);
    void LoadSetting();
    void SaveSetting() const;
    void SetLayoutMode(int mode);
    int GetLayoutMode() const noexcept { return layoutMode_; }
    /// All of the pad is collected and drawn at once.
    void SetGLRender(bool use) noexcept { useGLRender_ = use; }
    void ShowDebugPanel() noexcept { panelState_ = PanelStates::Show; }
    void CloseDebugPanel() noexcept { panelState_ = PanelStates::Hide; }
    /// Where the key is that pulls out the full pad; empty where there is none.
    Rect GetPullPadRect(bool offset) const;
    void SetPullPadOffset(int x, int y) noexcept { pullPadOffset_ = {x, y}; }

    // --- Keys: PadKeys.cpp, PadTouches.cpp --------------------------------------------------------------

    /// Draws a key and registers its area; a disabled one is drawn only. `value` is the key it presses.
    void AddTouch(Graphics& g, float x, float y, int id, int value, int anchor, bool enable = true,
                  Ref<TouchOption> option = nullptr);
    /// Only the area of a key whose picture is there already.
    void AddTouch(float x, float y, int id, int value, Ref<TouchOption> option = nullptr);
    /// An area without a picture; null while nothing may be registered.
    Ref<TouchComponent> AddTouch(int id, const Rect& r, int value, const Ref<TouchOption>& option) {
        return AddSharing(id, r.X, r.Y, r.Width, r.Height, value, option);
    }
    void OnTouchEvent(TouchEvent& e) override;

    /// Pictures of keys and the like, which are smaller than in their sheets. PadImages.cpp.
    static void Draw(Graphics& g, float x, float y, const Ref<Seb>& seb, int frame, int anchor,
                     float scale = IMAGE_SCALE);
    static RectF GetBRect(const Ref<Seb>& seb, int frame);

    // --- Drawing: PadDrawing.cpp, PadLayout.cpp ---------------------------------------------------------

    void Draw(Graphics& g) override;
    virtual void DrawBackground(Graphics& g, const Rect& rect);
    /// The keys of the present style.
    virtual void Draw(Graphics& g, const Rect& rect);

    void DrawWatch(Graphics& g, float x, float y) const;
    void DrawBattery(Graphics& g, float x, float y) const;
    void DrawVersion(Graphics& g, float x, float y, int fontSize) const;

    struct DivisionArea {
        float start, end, center;
    };
    static DivisionArea GetDivisionArea(float left, float right, float padding, int index, int count);

  private:
    struct Layout;
    static constexpr int kOptionPages = 2;  // of the developers' keys

    /// Beside the arrows, which lie in the middle.
    int GetFullPadMargin() const { return (GetGameWidth() - FULL_WIDTH) / 2; }
    void DrawFullPad(Graphics& g, const Rect& rect) const;

    Text GetLabel(int id);
    void DrawLabel(Graphics& g, int id, const Text& source, const PointF& place, const RectF& box,
                   bool pressed);
    void AddKeyArea(const Graphics* g, int id, int value, const PointF& place, const RectF& box,
                    Ref<TouchOption> option);

    void HandleKey(const TouchComponent& area, int type);
    void HoldWebKey(const TouchComponent& area, int type);
    void HoldArrow(const TouchComponent& area, int type);
    void AddPressEffect(const TouchComponent& area);
    static void Capture();

    void DrawStyle(Graphics& g);
    void DrawPlain(const Layout& layout, const RectF& rect);
    void DrawOverlap(const Layout& layout, const RectF& rect);
    void DrawTiny(const Layout& layout, const RectF& rect);
    void DrawFull(const Layout& layout, const RectF& rect);

    void UpdateDebugPanel();
    void AddShowArea(const Rect& rect, int flag);
    void DrawDeveloperKeys(Graphics& g, const Rect& keys, int stripSize);
    void DrawDeveloperCorners(Graphics& g);
    void DrawDeveloperRow(Graphics& g, int bottom);
    void DrawDebugPanel(Graphics& g);
    void DrawFullPadKeys(Graphics& g, const Rect& keys);
    void DrawBuildTime(Graphics& g, const Rect& keys) const;

    static inline TfGamePad* instance_ = nullptr;

    Font font_;
    KeyModes defaultKeyMode_ = KeyModes::None;
    int optionPage_ = 0, layoutMode_ = 0;
    int optionCachePage_ = -1;
    Text optionCacheLabel_;  // of that page
    bool useGLRender_ = false;
    PanelStates panelState_ = PanelStates::Hide;
    std::int64_t panelBeginTime_ = 0;
    bool onDebugKey_ = false, mouseDown_ = false;
    std::int64_t webTouchBegin_ = 0;
    int heldArrows_ = 0;  // masks of the arrow keys that a finger holds
};

}  // namespace tarvex::framework

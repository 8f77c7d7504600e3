#pragma once

#include "base/app/forms/UIComponent.h"
#include "base/graphics/Font.h"
#include "base/graphics/Rectangle.h"
#include "base/input/TouchValue.h"
#include "base/port/Core.h"
#include "base/resources/Seb.h"
#include "base/types/Rect.h"
#include "framework/core/GameScreen.h"
#include "framework/world/surfaces/TfSurfaceBase.h"

#include <cstdint>
#include <vector>

namespace tarvex::framework {

class TfFormBase;
class TfTouchEffect;

/// The surface on which the forms are drawn and on which screens and widgets register their touch areas,
/// anew in each paint. What a touch does depends on the id of the area: it writes the area's value to the
/// forms, presses a key, scrolls … The game may derive its own class (EngineTypes::GameView).
class TfGameView : public TfSurfaceBase<TfGameView> {
  public:
    // Ids of touch areas. Their owners handle these in OnTouchEvent:
    static constexpr int TID_CAMERA = 0, TID_SCROLL = 1, TID_SWIPEBOX = 2, TOUCH_BACK = 3;
    static constexpr int TID_MAINMENU = 132, TID_SUBMENU = 133;
    // The view handles these:
    static constexpr int ID_DLGPAGE = 100, ID_DLGCMD = 101, ID_DLGSEL = 102;
    static constexpr int ID_KEYCLICK = 103, ID_KEYPRESS = 104, ID_KEYDOWN = 105, ID_KEYUP = 106;
    static constexpr int ID_LIST = 107, ID_SLIST = 108;
    static constexpr int ID_VSCROLLBAR = 109, ID_VSCROLLBTN = 110, ID_VSCROLLBAR2 = 111, ID_VSCROLLBAR3 = 112;
    static constexpr int ID_UNMARKER = 113, ID_CAMERA = 114, ID_ARROW = 115, ID_TRACKBAR = 116;
    static constexpr int ID_PLUS = 117, ID_MINUS = 118, ID_OVER = 119;
    static constexpr int ID_ARROWPRESS = 120, ID_ARROWPRESS_L = 121, ID_ARROWPRESS_R = 122;
    static constexpr int ID_PAGE_L = 123, ID_PAGE_R = 124, ID_NOTES = 125, ID_BUTTON = 126, ID_CHAT = 127;
    static constexpr int ID_SHARE_BUTTON = 128, ID_APPLINK = 129, ID_TAB = 130, ID_BACK = 131;

    // A value is a kind in the upper 16 bits and a number in the lower ones. With the first kind the number
    // is that of a key.
    static constexpr int VALUE_KEY = 0, VALUE_SELECT = 1 << 16, VALUE_SELECT2 = 2 << 16;
    static constexpr int VALUE_SELECT3 = 3 << 16, VALUE_SCROLL = 4 << 16, VALUE_CATEGORY = 5 << 16;
    static constexpr int VALUE_QUALITY = 6 << 16, VALUE_GAMESPEED = 7 << 16, VALUE_BGM_VOLUME = 8 << 16;
    static constexpr int VALUE_SE_VOLUME = 9 << 16, VALUE_CURRENCY = 10 << 16, VALUE_ORIENTATION = 11 << 16;
    static constexpr int VALUE_PAGE = 12 << 16, VALUE_TAB = 13 << 16, VALUE_DUMMY = GameScreen::VALUE_DUMMY;

    // Numbers of keys: key k has the mask 1 << k.
    static constexpr int KEYID_0 = 0, KEYID_1 = 1, KEYID_2 = 2, KEYID_3 = 3, KEYID_4 = 4, KEYID_5 = 5;
    static constexpr int KEYID_6 = 6, KEYID_7 = 7, KEYID_8 = 8, KEYID_9 = 9, KEYID_ASTERISK = 10;
    static constexpr int KEYID_POUND = 11, KEYID_LEFT = 16, KEYID_UP = 17, KEYID_RIGHT = 18, KEYID_DOWN = 19;
    static constexpr int KEYID_SELECT = 20, KEYID_SOFT1 = 21, KEYID_SOFT2 = 22, KEYID_SOFT3 = 23;
    static constexpr int KEYID_SOFT4 = 24, KEYID_USER1 = 25, KEYID_USER2 = 26, KEYID_USER3 = 27;
    static constexpr int KEYID_USER4 = 28, KEYID_USER5 = 29, KEYID_USER6 = 30;

    TfGameView();
    ~TfGameView() override;
    static TouchKinds MakeTouchKinds();

    /// Null before it is made.
    static TfGameView* GetInstance() noexcept { return instance_; }
    /// In units; zero before there is a view.
    static Size GameSize();

    Text ClassName() const override { return u"TfGameView"; }
    bool IsGameSurface() const override { return true; }
    bool IsGameView() const override { return true; }
    void RotateClear() override { ClearMarker(); }
    using TfSurfaceBase::OnKeyDown;
    void OnKeyDown(int /*key*/) override { ClearMarker(); }

    /// What the soft keys beside or over the view take of it.
    int GetSideSoftWidth() const;
    int GetSideSoftHeight() const;

    // --- Touch areas: TfGameView.cpp, TouchAreas.cpp ----------------------------------------------------

    // All return the area, or null when none was registered. g may be null: without a context.

    static Ref<TouchComponent> AddTouch(Graphics* g, int id, float x, float y, float width, float height,
                                        int value = 0, Ref<TouchOption> opt = nullptr);
    static Ref<TouchComponent> AddTouch(Graphics* g, int id, const RectF& r, int value = 0,
                                        Ref<TouchOption> opt = nullptr) {
        return AddTouch(g, id, r.X, r.Y, r.Width, r.Height, value, std::move(opt));
    }
    /// The whole view.
    static Ref<TouchComponent> AddTouch(int id, int value, Ref<TouchOption> opt = nullptr);
    static Ref<TouchComponent> AddTouch(int id, Ref<TouchOption> opt = nullptr) {
        return AddTouch(id, 0, std::move(opt));
    }
    /// Around a frame of a sheet at a point. Without a sheet the area is as large as its margins. For arrows,
    /// `frame` is their Dir and they are drawn.
    static Ref<TouchComponent> AddTouch(Graphics* g, int id, float x, float y, const Ref<Seb>& seb, int frame,
                                        int value, Ref<TouchOption> opt = nullptr);
    /// Draws a part of an image, too.
    static Ref<TouchComponent> AddTouch(Graphics& g, int id, const Ref<Image>& img, float x, float y, int u,
                                        int v, int width, int height, int value,
                                        Ref<TouchOption> opt = nullptr);

    void EndTouchRegist(Graphics& g) override;

    /// The marked entry of a list: a first touch marks it, a second one chooses it.
    void SetMarker(int id, int value);
    static void ClearMarker();
    static bool CheckMarker(int id, int value) { return CheckMarker(TouchComponent::GetKey(id, value)); }
    static bool CheckMarker(std::int64_t key);
    /// True when the area may act now; else it has been marked.
    static bool DoMarker(const TouchComponent& area);

    struct Thumb {
        int top, height;
    };
    /// Type 0 is the wider bar.
    static Thumb DrawVerticalScroll(Graphics& g, int x, int y, int width, int height, int value, int maximum,
                                    int largeChange, bool touch, int type);

    static inline int TOUCH_RECT_COLOR = 0xFF << 24 | 239 << 16 | 154 << 8 | 22;

    // --- What touches do: TouchHandling.cpp -------------------------------------------------------------

    void OnTouchEvent(TouchEvent& e) override;
    /// The first key of the area's option, if it names any.
    static int GetKey(const TouchComponent& area, int defaultKey);
    /// With a sheet, that frame flashes up at three quarters of its size.
    TfTouchEffect& AddEffect(int id, float x, float y, const Ref<Seb>& seb, int frame,
                             const TouchComponent& area);
    /// The arrow that was touched flies off to its side.
    void AddArrowEffect(const TouchComponent& area, bool right, bool movesRight);
    void AddArrowEffect(const TouchComponent& area, bool right) { AddArrowEffect(area, right, right); }

    // Values of the component whose code runs, or else of the topmost living form.
    static int Get(int type);
    /// The number in the lower 16 bits to the kind in the upper ones.
    static void Set(int value, const TouchComponent* area = nullptr) {
        Set(value, static_cast<std::int16_t>(value), area);
    }
    static void Set(int type, int number, const TouchComponent* area);
    // The same with another holder in place of that form.
    static int Get(TouchValueAccessor& va, int type) { return GetFrom(&va, type); }
    static void Set(TouchValueAccessor& va, int value, const TouchComponent* area = nullptr) {
        Set(va, value, static_cast<std::int16_t>(value), area);
    }
    static void Set(TouchValueAccessor& va, int type, int number, const TouchComponent* area) {
        SetOn(&va, type, number, area);
    }
    /// The topmost living form, or null.
    static Ref<TouchValueAccessor> GetTouchValueAccessor();
    /// The kind by its number or by its value.
    static constexpr int Join(int type, int number) noexcept {
        const int kind = type == static_cast<std::int16_t>(type) ? type : type >> 16;
        return kind << 16 | (number & 0xFFFF);
    }

    /// The page that a touch on the players' group opens; null: none.
    static inline Text ChatUrl;

    // --- Drawing: GameViewDrawing.cpp, Arrows.cpp -------------------------------------------------------

    void Draw(Graphics& g) override;

    /// A frame around something, drawn over everything at the end of the paint.
    enum class Markers { Sprite, Assembled };
    struct DelayPaint {
        Markers kind;
        Rect area;  // from the view's corner
        float scale = 100;
    };
    void AddDelayPaintBuffer(const Graphics& g, Markers kind, const Rect& area);
    static void DrawMarker(Graphics& g, float x, float y, float width, float height);

    // Widgets with their touch areas; `dir` is Dir::LEFT or Dir::RIGHT, others draw nothing.
    static void DrawArrow(Graphics& g, float x, float y, int dir, int value, bool animation, int anchor);
    /// Touched on half of the screen; presses the left or right key. -1: without a value.
    static void DrawPageArrow(Graphics& g, float x, float y, int dir, int value, bool animation, int anchor,
                              TouchOption::OnTouchEventDelegate onTouchMethod = nullptr);
    static void DrawPlusButton(Graphics& g, float x, float y, int value, int anchor,
                               Ref<TouchOption> opt = nullptr);
    static void DrawMinusButton(Graphics& g, float x, float y, int value, int anchor,
                                Ref<TouchOption> opt = nullptr);
    /// For a value from 0 to max.
    static void DrawTrackBar(Graphics& g, float x, float y, float width, int value, int max, int anchor,
                             Ref<TouchOption> opt = nullptr);

    // --- Hints at the buttons of a game controller, while one is used: JoystickHints.cpp ----------------

    enum class JoystickButtons { A, B, X, Y, StickL, StickR, L, R, ZL, ZR };
    static void ShowJoystickButton(Graphics& g, JoystickButtons button, float x, float y);
    static void ShowFadeJoystickButton(Graphics& g, JoystickButtons button, float x, float y, int registerID,
                                       float scaleRatio);
    /// Until the first paint in which the screen doesn't show it any more; then never again.
    static void ShowOnceJoystickButton(Graphics& g, JoystickButtons button, float x, float y);
    static void ShowOnceJoystickButtonZLZR(Graphics& g, float x, float y, float width);
    /// Such a hint.
    struct OnceButton {
        JoystickButtons button_ = JoystickButtons::A;
        Text key_{};  // of the screen
        bool visible_ = true;
        // In this run
        Weak<TfFormBase> form_{};
        int lastDrawFrame_ = -1;  // -1: not yet

        /// "8,ShopForm_1_0,1"
        Text Pack() const;
        /// False, and nothing changes, for a damaged line.
        bool Unpack(const Text& line);
    };
    /// All that were ever shown; read from the settings on first use.
    static std::vector<OnceButton>& GetOnceButtons();
    static void SaveOnceButtons();
    static void ResetOnceButtons();
    /// After the forms were drawn.
    static void UpdateOnceButtons();

  private:
    struct Area;      // what is being registered
    struct Handling;  // of an event

    static int GetFrom(TouchValueAccessor* va, int type);
    static void SetOn(TouchValueAccessor* va, int type, int number, const TouchComponent* area);

    Ref<TouchComponent> Register(Area area);
    Rectangle GetBounds(Area& area, const Point& origin) const;
    void StayBetweenCommands(int value, Rectangle& r) const;
    void DrawHighlights(const Area& area, const RectF& placed, const Point& origin);
    void DrawWidget(Area& area);
    void DrawTrackThumb(Area& area);
    void DrawScrollBar(Area& area);
    void AdjustLists(const Ref<TouchComponent>& bar);
    void HideUselessBar(TouchComponent& bar);
    void DrawDelayPaints(Graphics& g);
    void DrawOverlays(Graphics& g);

    static inline TfGameView* instance_ = nullptr;

    Font font_;  // while the forms draw
    std::int64_t markComponentKey_ = -1;
    Weak<UIComponent> markComponentCom_;  // whose entry is marked; none: the form's
    int markComponentFrame_ = 0;          // blinks
    bool addScrollMargin_ = false;        // the areas of lists reach under the last scroll bar
    std::vector<DelayPaint> delayPaintBuffer_;
    int loopFrame_ = 0;
    std::int64_t pagePressTime_ = 0;
};

}  // namespace tarvex::framework

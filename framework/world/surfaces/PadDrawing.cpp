// The pad in each of its styles, with what surrounds the keys.

#include "base/app/IApplication.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/port/Config.h"
#include "base/port/JSystem.h"
#include "base/port/Log.h"
#include "base/resources/Image.h"
#include "base/resources/Tarvexlib.h"
#include "base/types/Graph.h"
#include "framework/core/R.h"
#include "framework/core/TfFormBase.h"
#include "framework/world/surfaces/PadKeys.h"
#include "framework/world/surfaces/TfGameView.h"
#include "host/Clock.h"

#include <utility>

namespace tarvex::framework {
namespace {

namespace System = R::Framework::System;
constexpr int kOutline = Graphics::GetColorOfRGB(30, 30, 30);

/// What lies between the pad's top and the view.
void DrawStripAbove(Graphics& g, const TfGamePad& pad, const TfGameView& view) {
    const int gap = view.GetY() - pad.GetY();
    const Ref<Seb>& sheet = System::Get(System::KEYPAD);
    const Sprite sprite = sheet->GetSprite(0, 0);
    if (gap < 1 || !sprite.IsImage()) return;
    // Only the lower rows are used when the gap is lower than the sprite: a sprite 20 high over a
    // gap of 8 loses its upper 12. Over a gap of 30 nothing is cut and the sprite is stretched.
    const int cut = std::max(sprite.H - gap, 0);
    g.DrawScaledImage(sheet->GetImage(sprite.TexId), Rect(0, 0, pad.GetWidth(), gap),
                      {sprite.U, sprite.V + cut, sprite.W, sprite.H - cut});
    // Goes over the strip just drawn, so the system's status bar lies on black.
    if (Config::APPLI_TYPE == Config::APPLITYPE_IPHONE)
        g.FillRect(Rect(0, 0, pad.GetWidth(), Canvas::GetInstance().GetStatusBarHeight()), Graphics::BLACK);
}

struct TimeOfDay {
    int hour, minute;
};

/// On the player's clock, which is asked once a minute.
TimeOfDay GetTimeOfDay() {
    // Empty until the first call, which therefore always asks the clock.
    static std::optional<std::int64_t> minuteOfEpoch;
    static TimeOfDay time;
    const std::int64_t now = JSystem::CurrentTimeMillis() / 60'000;
    // Stores the new minute and compares the old one in a single step. A change of the local time
    // zone shows when the next minute begins.
    if (std::exchange(minuteOfEpoch, now) != now) {
        const host::clock::LocalTime local = host::clock::Local();
        time = {local.hour, local.minute};
    }
    return time;
}

}  // namespace

// Draws the pad from the outside in: first the strip above the view, in pixels, then the style
// with its keys, in scaled units. The touch state and the soft key areas are reset even when the
// style is hidden, so nothing of an earlier frame stays behind.
void TfGamePad::Draw(Graphics& g) {
    LeftSoftRect = RightSoftRect = Rect::Null;
    // With no finger on the screen, no arrow can still be held.
    if (!IsTouch()) {
        TapCursorKey = false;
        heldArrows_ = 0;
    }
    // Stands before the return below, so the panel's state goes on even while the pad is hidden.
    if (Config::DEBUG) UpdateDebugPanel();
    if (Style == Styles::Hide) return;

    const Font font = g.GetFont();
    // Kept in a local, so that the end matches the beginning even if the field changes while
    // drawing.
    const bool collects = useGLRender_;
    if (collects) g.BeginGLRender(true);
    Font::PushLocalizeSetting(false);
    const Finally restore([&] {
        g.Scale(100);
        g.ClearRenderRect();
        Font::PopLocalizeSetting();
        g.SetFont(font);
        if (collects) g.EndGLRender(false);
    });
    g.SetRenderRect(GetX(), GetY(), GetWidth(), GetHeight());
    g.SetFont(font_);
    // Has to come before the scale is set, as the strip is measured in pixels.
    if (const TfGameView* view = TfGameView::GetInstance()) DrawStripAbove(g, *this, *view);
    g.Scale(GetScaleRatio());
    DrawStyle(g);
}

void TfGamePad::DrawStyle(Graphics& g) {
    // Pixels to pad units: 300 pixels at a scale of 150 are 200 units.
    const auto units = [&](int pixels) { return ToInt(static_cast<float>(pixels) * 100 / GetScaleRatio()); };
    const TfGameView* view = TfGameView::GetInstance();
    const int width = GetGameWidth(), height = GetGameHeight();
    // Pixels from the bottom of the view to the bottom of the pad. A pad at 0 that is 1280 high,
    // with a view at 80 that is 960 high, leaves 240, which is 120 units at scale 200.
    const int below = view ? GetY() + GetHeight() - view->GetY() - view->GetHeight() : 0;
    const int size = units(below);
    // Begins and ends with whole units, so that no gap shows.
    const int top = units(GetHeight() - below);
    // One unit higher than the rest, to cover what rounding leaves at the bottom: with a height of
    // 640 and a top of 520 it is 121.
    const Rect background(Offset.X, top + Offset.Y, width, height + 1 - top);
    Rect keys;
    switch (Style) {
        case Styles::Plain: {
            const Rect strip(Offset.X, height - size + Offset.Y, width, size);
            if (strip.Width > 0 && strip.Height > 0) DrawBackground(g, background);
            // While the developers' keys are hidden, the strip itself brings them back. The lowest
            // priority lets the pad's own keys win.
            if (hide_) AddShowArea(strip, TouchOption::FLAG_MIN_PRIORITY);
            keys = {strip.X, strip.Y, strip.Width, padHeight_};
            break;
        }
        case Styles::Full:
            // The full pad has a fixed height, counted from the top of the strip, and not the
            // height of the strip.
            keys = {Offset.X, height - size + Offset.Y, width, SIZE_FULL};
            DrawFullPad(g, background);
            break;
        case Styles::Overlap:
            // This style and the ones below have no strip: their keys lie along the bottom edge,
            // over whatever is there.
            keys = {Offset.X, height - 44, width, 44};
            break;
        default:
            keys = {Offset.X, height - 37, width, 37};
            break;
    }
    Draw(g, keys);
    // The developers' keys and the build time come last, so they lie on top of the pad.
    if (!Config::DEBUG) return;
    DrawDeveloperKeys(g, keys, size);
    DrawBuildTime(g, keys);
}

void TfGamePad::DrawBackground(Graphics& g, const Rect& rect) {
    System::Get(System::KEYPAD)->DrawRect(g, rect, 1, Seb::WrapModes::Scale, Seb::WrapModes::Magnify);
}

/// The arrows keep their shape; the ground at both sides of them is stretched.
void TfGamePad::DrawFullPad(Graphics& g, const Rect& rect) const {
    const Ref<Seb>& sheet = System::Get(System::FULLPAD);
    const Sprite pad = sheet->GetSprite(0, 0);
    const Ref<Image> image = pad.IsImage() ? sheet->GetImage(pad.TexId) : nullptr;
    if (!image) return;
    // An eighth of the picture at either end serves as ground: a sprite 320 wide gives 40.
    const int margin = GetFullPadMargin(), ground = pad.W / 8;
    const auto draw = [&](int left, int right, int sourceX, int sourceWidth) {
        g.DrawScaledImage(image, RectF(Rect(rect.X + left, rect.Y, right - left, rect.Height)),
                          {pad.U + sourceX, pad.V, sourceWidth, pad.H});
    };
    // The left ground fills the margin, the whole picture stands in the middle at FULL_WIDTH, and
    // the right ground fills the rest up to the edge.
    draw(0, margin, 0, ground);
    draw(margin, margin + FULL_WIDTH, 0, pad.W);
    draw(margin + FULL_WIDTH, rect.Width, pad.W - ground, ground);
}

// --- Clock, battery and version ----------------------------------------------------------------------------

void TfGamePad::DrawWatch(Graphics& g, float x, float y) const {
    const TimeOfDay now = GetTimeOfDay();
    const int hour = now.hour, minute = now.minute;
    const Ref<Seb>& sheet = System::Get(System::WATCH);
    // One less than the frame's width, so neighbours overlap by one unit.
    const float digit = GetBRect(sheet, 0).Width - 1, colon = GetBRect(sheet, 10).Width - 1;
    const auto draw = [&](float right, int frame, int anchor) { Draw(g, right, y, sheet, frame, anchor); };
    draw(x, minute % 10, Graphics::ANCHOR_RIGHT);
    draw(x - digit, minute / 10, Graphics::ANCHOR_RIGHT);
    // The colon is centred on its own width, the digits hang from their right edge. With a digit
    // step of 7 and a colon step of 3, x = 100 puts them at 100, 93, 84.5, 83 and 76.
    draw(x - 2 * digit - colon / 2, 10, Graphics::ANCHOR_CENTER);
    draw(x - 2 * digit - colon, hour % 10, Graphics::ANCHOR_RIGHT);
    // No leading zero for the hour: 9:05, but 12:05.
    if (hour >= 10) draw(x - 3 * digit - colon, hour / 10, Graphics::ANCHOR_RIGHT);
}

void TfGamePad::DrawBattery(Graphics& g, float x, float y) const {
    const IApplication* app = IApplication::GetCurrentApp();
    const Ref<Seb>& sheet = System::Get(System::BATTERY);
    // The last frame is the one for charging, the others are levels: with 6 frames, 5 means
    // charging and 0 to 4 show the charge.
    const int last = sheet->GetMaxFrame() - 1;
    // Fewer than two frames can't show both, and a device without a battery shows nothing.
    if (!app || last < 1 || !app->HasBattery()) return;
    const int frame = app->IsBatteryCharging() ? last : Graph::Easing(0, last - 1, 100, app->GetBattery());
    Draw(g, x, y, sheet, frame, 0);
}

void TfGamePad::DrawVersion(Graphics& g, float x, float y, int fontSize) const {
    // The last two digits are the minor version: 105 becomes "ver 1.05", 1230 becomes "ver 12.30".
    const int version = Config::APPLI_VERSION, minor = version % 100;
    g.PushFont(fontSize);
    const Finally pop([&] { g.PopFont(); });
    g.SetColor(Graphics::WHITE);
    g.DrawStringBold(Concat(u"ver ", version / 100, minor < 10 ? u".0" : u".", minor), x, y, kOutline,
                     Graphics::ANCHOR_CENTER);
}

// --- For developers ----------------------------------------------------------------------------------------

namespace {

/// Their keys, five on each page.
constexpr int kPages[2][5] = {
    {TfGamePad::ID_HITTEST, TfGamePad::ID_DEBUG, TfGamePad::ID_SKIP, TfGamePad::ID_SLOW, TfGamePad::ID_HIDE},
    {TfGamePad::ID_CAPTCHA, TfGamePad::ID_PAUSE, TfGamePad::ID_LAYOUT, TfGamePad::ID_PROFILE,
     TfGamePad::ID_TRANSLATE},
};
/// Those of the narrow panel.
constexpr int kPanel[] = {TfGamePad::ID_CAPTCHA,   TfGamePad::ID_DEBUG,   TfGamePad::ID_HIDE,
                          TfGamePad::ID_LAYOUT,    TfGamePad::ID_PAUSE,   TfGamePad::ID_TEXTRECT,
                          TfGamePad::ID_TRANSLATE, TfGamePad::ID_HITTEST, TfGamePad::ID_PROFILE,
                          TfGamePad::ID_SKIP};

/// None on a page that doesn't exist.
std::span<const int> KeysOfPage(int page) {
    // `optionPage_` is used as an index, so the range is checked here and the callers can loop
    // over the result without a test.
    if (page < 0 || page >= std::ssize(kPages)) return {};
    return kPages[page];
}

// Debug and the two skip keys also carry a key mask; the others work by their id alone and pass 0.
constexpr int ValueOf(int id) noexcept {
    return id == TfGamePad::ID_DEBUG                               ? KeyMasks::KEY_0
           : id == TfGamePad::ID_SKIP || id == TfGamePad::ID_SKIP2 ? KeyMasks::KEY_4
                                                                   : 0;
}

}  // namespace

/// A touch there shows the developers' keys again.
void TfGamePad::AddShowArea(const Rect& rect, int flag) {
    AddTouch(ID_HIDE, rect, 0, TouchOption::Create(flag));
}

void TfGamePad::DrawDeveloperKeys(Graphics& g, const Rect& keys, int stripSize) {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    // They stay out of captured pictures, and out of the change between forms, except on the full
    // pad.
    if (!forms || forms->IsCapturing() || (forms->IsFormChanging() && Style != Styles::Full)) return;
    const Temporarily quiet(Log::IsLoggingDrawCall, false);
    switch (Style) {
        case Styles::Plain:
            if (plainSize_ != PlainSize::Mini && !hide_) DrawDeveloperRow(g, keys.Y + stripSize);
            break;
        case Styles::Full:
            DrawFullPadKeys(g, keys);
            break;
        default:
            // Here the two corner keys replace the panel, and only while a single form is open.
            if (Style == Styles::Overlap && Config::PTW) {
                if (forms->GetFormsNum() == 1) DrawDeveloperCorners(g);
            } else if (panelState_ != PanelStates::Hide) {
                DrawDebugPanel(g);
            }
            break;
    }
}

/// Above the soft keys.
void TfGamePad::DrawDeveloperCorners(Graphics& g) {
    // 5 units from either side, and 55 from the bottom, which clears the 44 of the overlapping
    // keys.
    const PointF right = Point(GetGameWidth() - 5, GetGameHeight() - 55);
    AddTouch(g, 5, right.Y, ID_DEBUG, ValueOf(ID_DEBUG), Graphics::ANCHOR_LEFT);
    AddTouch(g, right.X, right.Y, ID_SKIP, ValueOf(ID_SKIP), Graphics::ANCHOR_RIGHT);
}

// A row of seven cells: 0 for the mini pad key, 1 to 5 for the keys of the page, 6 for the key
// that turns to another page.
void TfGamePad::DrawDeveloperRow(Graphics& g, int bottom) {
    const auto y = static_cast<float>(bottom - 19);
    const auto draw = [&](int cell, int id) {
        const DivisionArea area = GetDivisionArea(
            static_cast<float>(Offset.X + 3), static_cast<float>(Offset.X + GetGameWidth() - 3), 0, cell, 7);
        AddTouch(g, area.center, y, id, ValueOf(id), Graphics::ANCHOR_CENTER);
    };
    if (GameScreen::FullPad && fullPadCapacity_) draw(0, ID_PAD_MINI);
    // Two keys are enough here; cells 2 and 4 lie evenly around the middle one.
    if (Config::PTW) {
        draw(2, ID_DEBUG);
        draw(4, ID_SKIP);
        return;
    }
    // Starts at 1, as cell 0 is kept for the mini pad key even when that isn't drawn.
    int cell = 1;
    for (const int id : KeysOfPage(optionPage_))
        draw(cell++, id);
    draw(6, ID_OPTION);
}

/// Slides down from the top.
void TfGamePad::DrawDebugPanel(Graphics& g) {
    constexpr int kAnchor = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
    const int width = GetGameWidth();
    // In place of the panel, a touch on the top 32 units of the screen brings it back.
    if (hide_) {
        AddShowArea({0, 0, width, 32}, 0);
        return;
    }
    const auto time = static_cast<float>(JSystem::CurrentTimeMillis() - panelBeginTime_);
    // 1 is fully out of sight and 0 fully open. Pull runs from 1 to 0 and Return from 0 to 1, in
    // 200 milliseconds; in other states the panel stands open.
    const float slide = panelState_ == PanelStates::Pull     ? Graph::Easing(1.0f, 0.0f, 200, time)
                        : panelState_ == PanelStates::Return ? Graph::Easing(0.0f, 1.0f, 200, time)
                                                             : 0;
    const float top = -DEBUGPANEL_HEIGHT * slide;
    g.FillRect(0, top, static_cast<float>(width), DEBUGPANEL_HEIGHT, Graphics::GetColorOfRGB(0, 0, 0, 64));
    // The keys take their height from the moving top, so they slide along with the panel.
    const float y = top + DEBUGPANEL_HEIGHT / 2;
    // The narrow panel shows its whole list at once and has no pages. Its keys take top priority.
    if (Style == Styles::Tiny) {
        int x = width / 18;
        for (const int id : kPanel) {
            AddTouch(g, static_cast<float>(x), y, id, ValueOf(id), kAnchor, true,
                     TouchOption::Create(TouchOption::FLAG_TOP_PRIORITY));
            x += width / 9;
        }
        return;
    }
    const auto draw = [&](int cell, int id) {
        const auto middle = static_cast<float>(width / 2);
        AddTouch(g, GetDivisionArea(middle - 97, middle + 137, 0, cell, 7).center, y, id, ValueOf(id),
                 kAnchor);
    };
    // The page's five keys take cells 0 to 4 and the key for the next page cell 5; here no cell is
    // kept for the mini pad.
    int cell = 0;
    for (const int id : KeysOfPage(optionPage_))
        draw(cell++, id);
    draw(5, ID_OPTION);
}

void TfGamePad::DrawFullPadKeys(Graphics& g, const Rect& keys) {
    if (hide_) {
        // The touch area that brings the keys back lies where they were, at the left of the pad.
        AddShowArea({1, keys.Y + 50, 55, 40}, 0);
        return;
    }
    constexpr struct {
        int id, x, y;
    } kKeys[2][4] = {{{ID_DEBUG, 1, 50}, {ID_HITTEST, 30, 50}, {ID_HIDE, 1, 72}, {ID_OPTION, 30, 72}},
                     {{ID_LAYOUT, 0, 50}, {ID_CAPTCHA, 30, 50}, {ID_PROFILE, 0, 72}, {ID_OPTION, 30, 72}}};
    // With PTW the first table is used whatever the page, and the next line keeps only the debug
    // key of it. Otherwise any page but 0 shows the second.
    for (const auto& key : kKeys[Config::PTW || optionPage_ == 0 ? 0 : 1]) {
        if (Config::PTW && key.id != ID_DEBUG) continue;
        AddTouch(g, static_cast<float>(key.x), static_cast<float>(keys.Y + key.y), key.id, ValueOf(key.id),
                 0);
    }
    // Belongs to no page and is drawn with PTW too, but not while the keys are hidden.
    AddTouch(g, 188, static_cast<float>(keys.Y + 53), ID_SKIP2, ValueOf(ID_SKIP2), 0);
}

/// On the boot and the title screen.
void TfGamePad::DrawBuildTime(Graphics& g, const Rect& keys) const {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    // Judged by the down form, so another form on top of the title doesn't take the text away.
    const Ref<TfFormBase> down = forms ? As<TfFormBase>(forms->GetDownForm()) : nullptr;
    const bool isStart =
        down && (down->FormStyle == FormStyles::Title || down->FormStyle == FormStyles::Boot);
    if (!isStart || Config::ENGINE_EDITOR) return;
    constexpr int kBelow = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM;
    const auto bottom = static_cast<float>(keys.Bottom());
    g.PushFont(7);
    const Finally pop([&] { g.PopFont(); });
    g.SetColor(Graphics::WHITE);
    if (Style == Styles::Full) {
        const Point at(keys.Right() - 32, keys.Y + 78);
        g.DrawStringBold(u"BUILD TIME", at, kOutline, Graphics::ANCHOR_CENTER);
        g.DrawStringBold(Config::BUILD_TIMESTAMP, at + Point(0, 10), kOutline, Graphics::ANCHOR_CENTER);
        return;
    }
    const bool aboveKeys = Style == Styles::Plain && !hide_;
    // A plain pad that is hidden but could become a full one has something at its bottom edge that
    // the text must clear.
    const bool abovePull = Style == Styles::Plain && hide_ && GameScreen::FullPad && fullPadCapacity_;
    // With the bottom at 640, the text ends at 618 above the row of keys, at 615.5 in the second
    // case and otherwise at 637.5.
    g.DrawStringBold(Concat(u"BUILD TIME  ", Config::BUILD_TIMESTAMP),
                     static_cast<float>(keys.X + keys.Width / 2),
                     bottom - (aboveKeys   ? 22.0f
                               : abovePull ? 24.5f
                                           : 2.5f),
                     kOutline, kBelow);
}

}  // namespace tarvex::framework

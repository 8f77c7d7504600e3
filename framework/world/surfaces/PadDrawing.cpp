// The pad in each of its styles, with what surrounds the keys.

#include "base/app/IApplication.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/graphics/Graphics.h"
#include "base/port/Config.h"
#include "base/port/JSystem.h"
#include "base/port/Log.h"
#include "base/port/time/JCalendar.h"
#include "base/resources/Image.h"
#include "base/types/Graph.h"
#include "framework/core/R.h"
#include "framework/core/TfFormBase.h"
#include "framework/core/engines/TfBootFormEngine.h"
#include "framework/core/engines/TfTitleFormEngine.h"
#include "framework/world/surfaces/PadKeys.h"
#include "framework/world/surfaces/TfGameView.h"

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
    const int cut = std::max(sprite.H - gap, 0);
    g.DrawScaledImage(sheet->GetImage(sprite.TexId), 0, 0, static_cast<float>(pad.GetWidth()),
                      static_cast<float>(gap), sprite.U, sprite.V + cut, sprite.W, sprite.H - cut);
}

}  // namespace

void TfGamePad::Draw(Graphics& g) {
    LeftSoftRect = RightSoftRect = Rect::Null;
    if (!IsTouch()) {
        tapCursorKey_ = false;
        heldArrows_ = 0;
    }
    if (Config::DEBUG) UpdateDebugPanel();
    if (Style == Styles::Hide) return;

    const Font font = g.GetFont();
    Font::PushLocalizeSetting(false);
    const Finally restore([&] {
        g.Scale(100);
        g.ClearRenderRect();
        Font::PopLocalizeSetting();
        g.SetFont(font);
    });
    g.SetRenderRect(GetX(), GetY(), GetWidth(), GetHeight());
    g.SetFont(font_);
    const TfGameView* view = TfGameView::GetInstance();
    if (view) DrawStripAbove(g, *this, *view);
    g.Scale(GetScaleRatio());

    const int width = GetGameWidth(), height = GetGameHeight();
    const int below = view ? GetY() + GetHeight() - view->GetY() - view->GetHeight() : 0;
    const int size = ToInt(static_cast<float>(below) * 100 / GetScaleRatio());
    // Begins and ends with whole units, so that no gap shows.
    const int top = ToInt(static_cast<float>(GetHeight() - below) * 100 / GetScaleRatio());
    const Rect background(Offset.X, top + Offset.Y, width, height + 1 - top);
    Rect keys;
    switch (Style) {
        case Styles::Plain: {
            const Rect strip(Offset.X, height - size + Offset.Y, width, size);
            if (strip.Width > 0 && strip.Height > 0) DrawBackground(g, background);
            if (hide_) AddShowArea(strip, TouchOption::FLAG_MIN_PRIORITY);
            keys = {strip.X, strip.Y, strip.Width, padHeight_};
            break;
        }
        case Styles::Full:
            keys = {Offset.X, height - size + Offset.Y, width, SIZE_FULL};
            System::Get(System::FULLPAD)
                ->DrawRect(g, static_cast<float>(background.X), static_cast<float>(background.Y),
                           static_cast<float>(background.Width), static_cast<float>(background.Height), 0,
                           Seb::WrapModes::Scale, Seb::WrapModes::Scale);
            break;
        case Styles::Overlap:
            keys = {Offset.X, height - 44, width, 44};
            break;
        default:
            keys = {Offset.X, height - 37, width, 37};
            break;
    }
    Draw(g, keys);
    if (Config::DEBUG) DrawDeveloperKeys(g, keys, size);
}

void TfGamePad::DrawBackground(Graphics& g, const Rect& rect) {
    System::Get(System::KEYPAD)
        ->DrawRect(g, static_cast<float>(rect.X), static_cast<float>(rect.Y), static_cast<float>(rect.Width),
                   static_cast<float>(rect.Height), 1, Seb::WrapModes::Scale, Seb::WrapModes::Magnify);
}

// --- Clock, battery and version ----------------------------------------------------------------------------

void TfGamePad::DrawWatch(Graphics& g, float x, float y) const {
    const JCalendar now = JCalendar::GetInstance();
    const int hour = now.Get(JCalendar::HOUR_OF_DAY), minute = now.Get(JCalendar::MINUTE);
    const Ref<Seb>& sheet = System::Get(System::WATCH);
    const float digit = GetBRect(sheet, 0).Width - 1, colon = GetBRect(sheet, 10).Width - 1;
    const auto draw = [&](float right, int frame, int anchor) { Draw(g, right, y, sheet, frame, anchor); };
    draw(x, minute % 10, Graphics::ANCHOR_RIGHT);
    draw(x - digit, minute / 10, Graphics::ANCHOR_RIGHT);
    draw(x - 2 * digit - colon / 2, 10, Graphics::ANCHOR_CENTER);
    draw(x - 2 * digit - colon, hour % 10, Graphics::ANCHOR_RIGHT);
    if (hour >= 10) draw(x - 3 * digit - colon, hour / 10, Graphics::ANCHOR_RIGHT);
}

void TfGamePad::DrawBattery(Graphics& g, float x, float y) const {
    const IApplication* app = IApplication::GetCurrentApp();
    const Ref<Seb>& sheet = System::Get(System::BATTERY);
    const int last = sheet->GetMaxFrame() - 1;
    if (!app || last < 1) return;
    const int frame = app->IsBatteryCharging() ? last : Graph::Easing(0, last - 1, 100, app->GetBattery());
    Draw(g, x, y, sheet, frame, 0);
}

void TfGamePad::DrawVersion(Graphics& g, float x, float y, int fontSize) const {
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

constexpr int ValueOf(int id) noexcept {
    return id == TfGamePad::ID_DEBUG                               ? KeyMasks::KEY_0
           : id == TfGamePad::ID_SKIP || id == TfGamePad::ID_SKIP2 ? KeyMasks::KEY_4
                                                                   : 0;
}

}  // namespace

/// A touch there shows the developers' keys again.
void TfGamePad::AddShowArea(const Rect& rect, int flag) {
    AddSharing(ID_HIDE, rect.X, rect.Y, rect.Width, rect.Height, 0, TouchOption::Create(flag));
}

void TfGamePad::DrawDeveloperKeys(Graphics& g, const Rect& keys, int stripSize) {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    if (!forms || forms->IsCapturing() || forms->IsFormChanging()) return;
    const Temporarily quiet(Log::IsLoggingDrawCall, false);
    const Ref<TfFormBase> down = As<TfFormBase>(forms->GetDownForm());
    const bool isStart =
        down && (down->GetEngine<TfTitleFormEngine>() || down->GetEngine<TfBootFormEngine>());
    switch (Style) {
        case Styles::Plain:
            if (plainSize_ != PlainSize::Mini && !hide_) DrawDeveloperRow(g, keys.Y + stripSize);
            break;
        case Styles::Full:
            DrawFullPadKeys(g, keys);
            break;
        default:
            if (panelState_ != PanelStates::Hide) DrawDebugPanel(g);
            break;
    }
    if (isStart && !Config::ENGINE_EDITOR) DrawBuildTime(g, keys);
}

void TfGamePad::DrawDeveloperRow(Graphics& g, int bottom) {
    const auto y = static_cast<float>(bottom - 19);
    const auto draw = [&](int cell, int id) {
        const DivisionArea area = GetDivisionArea(
            static_cast<float>(Offset.X + 3), static_cast<float>(Offset.X + GetGameWidth() - 3), 0, cell, 7);
        AddTouch(g, area.center, y, id, ValueOf(id), Graphics::ANCHOR_CENTER);
    };
    if (GameScreen::FullPad && fullPadCapacity_) draw(0, ID_PAD_MINI);
    if (Config::PTW) {
        draw(2, ID_DEBUG);
        draw(4, ID_SKIP);
        return;
    }
    int cell = 1;
    for (const int id : kPages[optionPage_])
        draw(cell++, id);
    draw(6, ID_OPTION);
}

/// Slides down from the top.
void TfGamePad::DrawDebugPanel(Graphics& g) {
    constexpr int kAnchor = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
    const int width = GetGameWidth();
    if (hide_) {
        AddShowArea({0, 0, width, 32}, 0);
        return;
    }
    const auto time = static_cast<float>(JSystem::CurrentTimeMillis() - panelBeginTime_);
    const float slide = panelState_ == PanelStates::Pull     ? Graph::Easing(1.0f, 0.0f, 200, time)
                        : panelState_ == PanelStates::Return ? Graph::Easing(0.0f, 1.0f, 200, time)
                                                             : 0;
    const float top = -DEBUGPANEL_HEIGHT * slide;
    g.FillRect(0, top, static_cast<float>(width), DEBUGPANEL_HEIGHT, Graphics::GetColorOfRGB(0, 0, 0, 64));
    const float y = top + DEBUGPANEL_HEIGHT / 2;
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
    int cell = 0;
    for (const int id : kPages[optionPage_])
        draw(cell++, id);
    draw(5, ID_OPTION);
}

void TfGamePad::DrawFullPadKeys(Graphics& g, const Rect& keys) {
    if (hide_) {
        AddShowArea({1, keys.Y + 50, 55, 40}, 0);
        return;
    }
    constexpr struct { int x, y; } kPlaces[] = {{1, 50}, {30, 50}, {1, 72}, {30, 72}};
    constexpr int kKeys[2][4] = {{ID_DEBUG, ID_HITTEST, ID_HIDE, ID_OPTION},
                                 {ID_LAYOUT, ID_CAPTCHA, ID_PROFILE, ID_OPTION}};
    for (std::size_t i = 0; i < std::size(kPlaces); i++) {
        const int id = kKeys[Config::PTW ? 0 : optionPage_][i];
        if (Config::PTW && id != ID_DEBUG) continue;
        AddTouch(g, static_cast<float>(kPlaces[i].x), static_cast<float>(keys.Y + kPlaces[i].y), id,
                 ValueOf(id), 0);
    }
    AddTouch(g, 188, static_cast<float>(keys.Y + 53), ID_SKIP2, ValueOf(ID_SKIP2), 0);
}

void TfGamePad::DrawBuildTime(Graphics& g, const Rect& keys) const {
    constexpr int kBelow = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM;
    const auto bottom = static_cast<float>(keys.Bottom());
    g.PushFont(7);
    const Finally pop([&] { g.PopFont(); });
    g.SetColor(Graphics::WHITE);
    if (Style == Styles::Full) {
        const auto x = static_cast<float>(keys.Right() - 32), y = static_cast<float>(keys.Y + 78);
        g.DrawStringBold(u"BUILD TIME", x, y, kOutline, Graphics::ANCHOR_CENTER);
        g.DrawStringBold(Config::BUILD_TIMESTAMP, x, y + 10, kOutline, Graphics::ANCHOR_CENTER);
        return;
    }
    const bool aboveKeys = Style == Styles::Plain && !hide_;
    const bool abovePull = Style == Styles::Plain && hide_ && GameScreen::FullPad && fullPadCapacity_;
    g.DrawStringBold(Concat(u"BUILD TIME  ", Config::BUILD_TIMESTAMP),
                     static_cast<float>(keys.X + keys.Width / 2),
                     bottom - (aboveKeys   ? 22.0f
                               : abovePull ? 24.5f
                                           : 2.5f),
                     kOutline, kBelow);
}

}  // namespace tarvex::framework

// Painting the forms and the loading display.

#include "base/app/IApplication.h"
#include "base/app/OnlineServices.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/app/forms/UIComponent.h"
#include "base/graphics/Graphics.h"
#include "base/graphics/ProfilerView.h"
#include "base/input/Canvas.h"
#include "base/input/SurfaceManagerBase.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/resources/Image.h"
#include "base/resources/ResourceManager.h"
#include "base/resources/Seb.h"
#include "base/resources/Tarvexlib.h"
#include "host/Clock.h"
#include "host/Display.h"

#include <limits>
#include <utility>

namespace tarvex {
namespace {

constexpr int kLoadingFont = 8;

/// The surface's touch registration, switched off until the scope ends.
class RegistrationOff {
  public:
    // The state before is read first and put back at the end, so nested scopes restore correctly.
    // With `off` false, or without a current surface, surface_ is null and nothing is touched.
    explicit RegistrationOff(bool off)
        : surface_(off ? SurfaceManagerBase::CurrentSurface() : nullptr),
          before_(surface_ && surface_->registTouch()) {
        if (surface_) surface_->SetTouchRegistEnable(false);
    }
    RegistrationOff(const RegistrationOff&) = delete;
    RegistrationOff& operator=(const RegistrationOff&) = delete;
    ~RegistrationOff() {
        if (surface_) surface_->SetTouchRegistEnable(before_);
    }

  private:
    SurfaceBase* surface_;
    bool before_;
};

/// What a desktop's window shows around the game.
void DrawWallpaper(Graphics& g) {
    const Ref<Seb> wallpaper = Tarvexlib::GetSeb(Tarvexlib::STEAM_BG);
    if (!wallpaper) return;
    wallpaper->DrawRect(g, 0, 0, static_cast<float>(host::display::Width()),
                        static_cast<float>(host::display::Height()), 0, Seb::WrapModes::Repeat,
                        Seb::WrapModes::Repeat);
}

}  // namespace

void FormManagerBase::OnDraw() {
    if (formStack_.IsEmpty()) return;
    Canvas& canvas = Canvas::GetInstance();
    // Repeated in each frame of the loading, as the Init that runs on the worker may set labels of
    // its own meanwhile.
    if (asyncRunning_) canvas.SetSoftLabel(u"", u"", nullptr, nullptr);
    PreDraw();
    if (Config::COUNT_ENABLE) {
        Config::drawImageCount_ = Config::drawStringCount_ = Config::drawShapeCount_ = 0;
        Config::drawImageArea_ = Config::drawSourceImageArea_ = 0;
    }
    // Wraps before the sum can overflow: 2147483646 + 1 leaves the remainder 0.
    Config::checkCount_ = (Config::checkCount_ + 1) % std::numeric_limits<int>::max();

    SurfaceManagerBase* surfaces = canvas.GetSurfaceManager();
    // The touch areas of the last picture are dropped here; painting registers the new ones.
    if (surfaces) surfaces->ClearTouchComponent();
    {
        // The next update comes even when the picture fails.
        const Finally ready([this] {
            const Ref<FormBase> top = GetTopForm();
            if (top && top->IsAlive()) top->formProcMode_ = MODE_PREUPDATE;
        });
        // The request is cleared as it is read, so it costs one picture. The top form still
        // becomes ready for its update, and Drawn and CheckTermination still run.
        if (!std::exchange(drawskip_, false)) PaintFrame();
    }
    Drawn();
    ResourceManager::CloseJarCache();
    CheckTermination();
}

void FormManagerBase::PaintFrame() {
    Canvas& canvas = Canvas::GetInstance();
    if (SurfaceManagerBase* surfaces = canvas.GetSurfaceManager()) surfaces->DoAdjustSurfaceLayout();
    Graphics* g = canvas.BeginPaint();
    if (!g) return;
    // Set up only after BeginPaint has given a Graphics, so EndPaint matches a paint that has
    // begun, also when Paint throws.
    const Finally end([&] {
        canvas.EndPaint();
        Image::UnuseExpirationImages();
    });
    Paint(*g);
    // During loading the picture shows the loading display and not the top form, so the presses
    // aren't told of it.
    if (!asyncRunning_) canvas.Presses().OnPainted(GetTopForm().Get());
}

void FormManagerBase::Paint(Graphics& g) {
    if (std::exchange(surfaceChanged_, false)) drawall_ = true;
    if (Config::APPLI_TYPE == Config::APPLITYPE_STEAM) DrawWallpaper(g);
    Canvas& canvas = Canvas::GetInstance();
    SurfaceManagerBase* const surfaces = canvas.GetSurfaceManager();
    if (surfaces) {
        // The print form is drawn after the surfaces, which puts it above the forms, but still
        // between begin and end of the registration, so that its touch areas count too. The ad
        // display and the touch effect come later and cover both.
        surfaces->BeginTouchRegist(g);
        surfaces->Draw(g);
        if (printForm_) DrawPrintForm(g);
        surfaces->EndTouchRegist(g);
        surfaces->DrawComponents(g);
    }
    OnlineServices::GetInstance().DrawAdLoading(g);
    canvas.DrawTouchEffect(g);
    if (Profiler::Visible() && surfaces && !surfaces->GetSurfaceList().IsEmpty()) {
        const Ref<SurfaceBase> first = surfaces->GetSurfaceList().FirstElement();
        Profiler::Draw(g, static_cast<float>(first->GetX()), static_cast<float>(first->GetY()),
                       static_cast<float>(first->GetWidth()), static_cast<float>(first->GetHeight()),
                       first->GetScaleRatio() / 100);
    }
}

void FormManagerBase::Draw(Graphics& g) {
    // Runs on each way out, also after a loading frame or an error, so a request to draw all forms
    // lasts for one call.
    const Finally done([this] { drawall_ = false; });
    if (asyncRunning_) {
        DrawAsyncLoading(g);
        return;
    }
    try {
        // An exception from one form ends the drawing of the forms above it and of the floating
        // components for this frame. It is counted and logged, and the rest of the frame goes on.
        DrawForms(g);
        DrawFloats(g);
    } catch (const std::exception& error) {
        ++IApplication::FailedPaints;
        Log::Error(u"Draw", error);
    }
}

// Draws the forms from `first` to `last`, bottom up. With FRAMEWORK set, `first` is the topmost
// live form that fills the screen and doesn't show those below, and drawall_ has no effect.
// Otherwise the range is the whole stack, and the loop decides which of the lower forms are drawn.
void FormManagerBase::DrawForms(Graphics& g) {
    const bool framework = Config::FRAMEWORK;  // it decides by itself what is visible
    if (framework) drawall_ = false;
    int last = formStack_.Size() - 1, first = 0;
    if (framework) {
        for (int i = last; i > 0; --i) {
            const Ref<FormBase>& form = formStack_[i];
            if (!form->IsAlive() || !form->IsFilledScreen() || form->IsShowLowerForm()) continue;
            first = i;
            break;
        }
        // While a wait is on, the form that waits is the last one drawn, so what lies above it
        // stays hidden. An index below `first`, such as -1, changes nothing.
        const int waiting = wait_ > 0 ? formStack_.IndexOf(Lock(waitForm_)) : -1;
        if (waiting >= first) last = waiting;
    }
    int shown = last;  // from here on, all above let it show through
    // In a stack of four where forms 3 and 2 show the lower form and form 1 doesn't, `shown` goes
    // from 3 to 1. Forms 1 to 3 are then drawn, and form 0 only if it passes the test in the loop.
    while (shown > first && formStack_[shown]->IsShowLowerForm()) {
        --shown;
    }

    // Given back to each form before it draws, so that a font set by one doesn't carry over to the
    // next.
    const Font font = g.GetFont();
    const SurfaceBase* surface = SurfaceManagerBase::CurrentSurface();
    // The size is read again each turn, because drawing a form may shorten the stack.
    for (int i = first; i <= last && i < formStack_.Size(); ++i) {
        const Ref<FormBase> form = formStack_[i];
        if (i < shown && !drawall_ && !(framework ? form->IsFilledScreen() : form->CheckMainWindow()))
            continue;
        g.SetFont(font);
        // Touches go to the last form drawn, or to others that the surface lets through by force.
        // During a wait no form registers them.
        DrawForm(g, form, wait_ <= 0 && (i == last || (surface && surface->CanForceRegistTouch(form))));
    }
}

void FormManagerBase::DrawForm(Graphics& g, const Ref<FormBase>& form, bool regist) {
    if (!form->IsAlive()) return;
    const RegistrationOff off(!regist);
    // For the length of the step GetCurrentForm answers this form, even when it isn't the top one.
    const Temporarily current(currentForm_, form);
    // Asked once and kept, so that begin and end stay paired even if the setting changes while the
    // form draws.
    const bool section = SurfaceManagerBase::IsAutoGLRender();
    if (section) g.BeginGLRender(true);
    const Finally end([&] {
        if (section) g.EndGLRender(false);
    });
    DoMethod(form, CallMethodType::Draw, &g);
}

void FormManagerBase::DrawFloats(Graphics& g) {
    // During a wait the floating components are still drawn but take no touches. They come after
    // all the forms, so one that belongs to the bottom form also lies above the top form.
    const RegistrationOff off(wait_ > 0);
    for (int i = 0; i < formStack_.Size(); ++i) {
        const Ref<FormBase> form = formStack_[i];
        for (int j = 0; j < form->Components.Size(); ++j) {
            const Ref<UIComponent> component = form->Components[j];
            if (component->DisplayMode == DisplayModes::Float) component->Draw(g);
        }
    }
}

// --- Loading ---------------------------------------------------------------------------------------------

void FormManagerBase::DrawAsyncLoading(Graphics& g) {
    // Zero means that the clock hasn't started. The first loading frame starts it, so the time
    // handed on counts from that frame and not from the start of the worker.
    if (asyncBeginTime_ == 0) asyncBeginTime_ = host::clock::MonotonicMs();
    const std::int64_t time = host::clock::MonotonicMs() - asyncBeginTime_;
    if (asyncMethod_) {
        asyncMethod_(g, time);
        return;
    }
    const SurfaceBase& surface = port::Checked(SurfaceManagerBase::CurrentSurface());
    g.SetColor(0, 0, 0);
    g.FillRect(0, 0, static_cast<float>(surface.GetGameWidth()), static_cast<float>(surface.GetGameHeight()));
    DrawLoadingMark(g, time, u"Loading");
}

void FormManagerBase::DrawLoading(Graphics& g, int screenAlpha, int screenColor, const Text& text) {
    const std::int64_t time = host::clock::MonotonicMs() - asyncBeginTime_;
    // A custom method replaces the whole display: the alpha, the colour and the text given here
    // are then not used.
    if (asyncMethod_) {
        asyncMethod_(g, time);
        return;
    }
    const SurfaceBase& surface = port::Checked(SurfaceManagerBase::CurrentSurface());
    g.PushOrigin(0, 0, false);
    const Finally pop([&] { g.PopOrigin(); });
    g.SetColor(screenColor);
    if (screenAlpha > 0) {
        g.PushRenderMode();
        // The two weights add up to 255: an alpha of 100 gives 100 and 155. At 255 the fill keeps
        // the current render mode, and at 0 or below there is no fill, only the mark.
        if (screenAlpha != 255) g.SetRenderMode(Graphics::OP_ADD, screenAlpha, 255 - screenAlpha);
        g.FillRect(0, 0, static_cast<float>(surface.GetGameWidth()),
                   static_cast<float>(surface.GetGameHeight()));
        g.PopRenderMode();
    }
    DrawLoadingMark(g, time, text);
}

void FormManagerBase::DrawLoadingMark(Graphics& g, std::int64_t time, const Text& text) {
    const SurfaceBase& surface = port::Checked(SurfaceManagerBase::CurrentSurface());
    const int width = surface.GetGameWidth(), height = surface.GetGameHeight();
    g.PushFont(kLoadingFont);
    const Finally pop([&] { g.PopFont(); });
    const int textWidth = g.StringWidth(text);
    // For a game size of 480 by 320 and a text 60 wide, the spinner is placed at 446, 300, above
    // the middle of the text. The text runs from 416 to 476, with its bottom at 316.
    Tarvexlib::DrawSpinner(g, static_cast<float>(width - textWidth / 2 - 4), static_cast<float>(height - 20),
                           0.13f, time);
    g.SetColor(255, 255, 255);
    g.DrawString(text, static_cast<float>(width - textWidth - 4), static_cast<float>(height - 4),
                 Graphics::ANCHOR_BOTTOM);
}

// --- The form above everything ---------------------------------------------------------------------------

void FormManagerBase::SetPrintForm(const Ref<FormBase>& form) {
    // The new form is in place before the old one's Finish runs. The results of Finish and Init
    // are ignored, so a print form must do each in a single call. It isn't on the stack and gets
    // no Update from here.
    if (const Ref<FormBase> before = std::exchange(printForm_, form))
        DoMethod(before, CallMethodType::Finish);
    if (printForm_) DoMethod(printForm_, CallMethodType::Init);
}

void FormManagerBase::DrawPrintForm(Graphics& g) {
    // The surfaces may leave an origin and a clip behind; the print form starts from the corner
    // with the whole area.
    g.SetOrigin(0, 0);
    g.ClearClip();
    // An error here costs only the print form. It is logged but not counted in FailedPaints.
    try {
        DoMethod(printForm_, CallMethodType::Draw, &g);
    } catch (const std::exception& error) {
        Log::Info(u"DrawPrintForm", error);
    }
}

}  // namespace tarvex

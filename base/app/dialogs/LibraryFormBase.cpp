/*
 * Takes touches on the game's surface and turns them into key clicks and changes of one selected
 * index, and gives derived forms shared sizing and drawing. Init hooks the surface and Finish
 * unhooks it. While a form draws, it adds touch areas whose value packs a kind in the high half
 * and a number in the low half. A later touch on such an area comes back through OnTouchEvent, and
 * Set unpacks the value into the top form, where the next Update can find the new selection or
 * key.
 */
#include "base/app/dialogs/LibraryFormBase.h"

#include "base/app/IApplication.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextLayout.h"
#include "base/input/Canvas.h"
#include "base/input/SurfaceManagerBase.h"
#include "base/port/UiThread.h"
#include "base/resources/Tarvexlib.h"

#include <limits>

namespace tarvex {
namespace {

constexpr int kValueMask = 0xFFFF;

// Wraps to 0 at the largest int, as one more would be signed overflow, which is undefined.
void CountUp(int& steps) {
    steps = steps == std::numeric_limits<int>::max() ? 0 : steps + 1;
}

constexpr int Type(int value) {
    return value & ~kValueMask;
}

// Sign-extends the low half, so a negative number survives packing: Tv(VALUE_SELECT, -1) is
// 0x2FFFF, and this gives -1 again.
constexpr int Value(int value) {
    return static_cast<std::int16_t>(value);
}

// The scale ratio is a percentage: at 200, a screen of 640 by 960 pixels is 320 by 480 units.
Size ToUnits(float width, float height) {
    const float ratio = port::Checked(IApplication::GetCurrentApp()).GetScaleRatio() / 100;
    return {ToInt(width / ratio), ToInt(height / ratio)};
}

}  // namespace

bool LibraryFormBase::Init() {
    update_ = draw_ = 0;
    Canvas& canvas = Canvas::GetInstance();
    RunOnUiThread([&] {
        canvas.DecideKeyState();
        SurfaceManagerBase* surfaces = canvas.GetSurfaceManager();
        if (!surfaces) return;
        for (const Ref<SurfaceBase>& surface : surfaces->GetSurfaceList().List()) {
            if (!surface->IsGameView()) continue;
            view_ = surface;
            // The lambda calls the virtual method, so an override in a derived form gets the
            // touches. Only the first game view in the list is hooked.
            view_->RegistTouchEventHook(Self(this), [this](TouchEvent& e) { return OnTouchEvent(e); });
            break;
        }
    });
    return true;
}

bool LibraryFormBase::Update() {
    CountUp(update_);
    return true;
}

void LibraryFormBase::Draw(Graphics& /*g*/) {
    CountUp(draw_);
}

bool LibraryFormBase::Finish() {
    // view_ is null if Init found no game view; then there is no hook to remove.
    if (view_) RunOnUiThread([this] { view_->UnregistTouchEventHook(this); });
    return true;
}

// --- Touches -----------------------------------------------------------------------------------------------

bool LibraryFormBase::OnTouchEvent(TouchEvent& e) {
    // Touches outside the two kinds of areas are passed on; those on them stop here, even if their
    // event type triggers nothing.
    if (!e.component || (e.component->id != ID_ARROW && e.component->id != ID_DLGCMD)) return true;
    if (e.component->id == ID_ARROW) {
        OnTouchArrow(e.type, e.component->value, e);
    } else {
        OnTouchDlgCmd(e.type, e.component->value, e);
    }
    return false;
}

void LibraryFormBase::OnTouchDlgCmd(int type, int v, TouchEvent& e) {
    if (type != TouchEvent::TYPE_UP && type != TouchEvent::TYPE_ENTER) return;
    // The value goes in before the click, so that the form that handles the key already sees the
    // new selection. Entering an area only selects; letting go also clicks.
    Set(v, *e.component);
    if (type == TouchEvent::TYPE_UP) Canvas::GetInstance().KeyClick(GetKey(*e.component, Canvas::KEY_SELECT));
}

void LibraryFormBase::OnTouchArrow(int type, int v, TouchEvent& e) {
    if (type == TouchEvent::TYPE_CLICK) Set(v, *e.component);
}

int LibraryFormBase::GetTouchValue(int type, int /*index*/) {
    return Type(type) == VALUE_SELECT ? select_ : 0;
}

void LibraryFormBase::SetTouchValue(int type, int value) {
    if (Type(type) == VALUE_SELECT) select_ = value;
    // The number names a bit of the key mask: 16 clicks 0x10000. Masking with 31 keeps the shift
    // within the width of an int.
    if (Type(type) == VALUE_KEY) Canvas::GetInstance().KeyClick(static_cast<int>(1u << (value & 31)));
}

int LibraryFormBase::Join(int type, int v) noexcept {
    // The type may come plain or already in the high half: Join(2, 5) and Join(0x20000, 5) both
    // give 0x20005.
    const int high = type == static_cast<std::int16_t>(type) ? type : type >> 16;
    return static_cast<int>(static_cast<unsigned>(high) << 16) | (v & kValueMask);
}

TouchValueAccessor& LibraryFormBase::GetTouchValueAccessor() {
    return *port::Checked(FormManagerBase::GetInstance()).GetTopForm();
}

int LibraryFormBase::Get(int type) {
    return Get(GetTouchValueAccessor(), type);
}

int LibraryFormBase::Get(TouchValueAccessor& va, int type) {
    return va.GetTouchValue(Type(type), 0);
}

void LibraryFormBase::Set(int value, const TouchComponent& c) {
    Set(GetTouchValueAccessor(), value, c);
}

void LibraryFormBase::Set(int type, int value, const TouchComponent& c) {
    Set(GetTouchValueAccessor(), type, value, c);
}

void LibraryFormBase::Set(TouchValueAccessor& va, int value, const TouchComponent& c) {
    Set(va, Type(value), Value(value), c);
}

void LibraryFormBase::Set(TouchValueAccessor& va, int type, int value, const TouchComponent& c) {
    // A value without a kind writes nothing itself, but the option's further values still apply,
    // in their order and after the main one. One area can so select a row and then click a key.
    if (Type(type) != 0) va.SetTouchValue(Type(type), value);
    if (!c.option) return;
    for (const int extension : c.option->extendValues) {
        if (Type(extension) != 0) va.SetTouchValue(Type(extension), Value(extension));
    }
}

int LibraryFormBase::GetKey(const TouchComponent& c, int defaultKey) {
    return c.option && !c.option->keys.empty() ? c.option->keys.front() : defaultKey;
}

void LibraryFormBase::AddTouch(int ID, int x, int y, int w, int h, int value, Ref<TouchOption> option) {
    const FormManagerBase& forms = port::Checked(FormManagerBase::GetInstance());
    SurfaceBase* surface = SurfaceManagerBase::CurrentSurface();
    if (surface && forms.GetCurrentForm() == forms.GetTopForm())
        surface->AddTouchComponent(ID, x, y, w, h, value, std::move(option));
}

void LibraryFormBase::AddTouch(Graphics& g, int ID, int x, int y, int w, int h, int value,
                               Ref<TouchOption> option) {
    // Callers place areas relative to the origin of g, as they do their drawing, so the origin is
    // added here. A scaling matrix is not taken into account.
    AddTouch(ID, x + g.GetOriginX(), y + g.GetOriginY(), w, h, value, std::move(option));
}

void LibraryFormBase::AddTouch(int ID, Ref<TouchOption> option) {
    const Size screen = ScreenSize();
    AddTouch(ID, 0, 0, screen.Width, screen.Height, 0, std::move(option));
}

bool LibraryFormBase::IsPushSoftLabel(const Text& softlabel, int key) {
    Canvas& canvas = Canvas::GetInstance();
    return (canvas.GetSoftLabelL() == softlabel && canvas.CheckKeyPulse(Canvas::KEY_SOFT1)) ||
           (canvas.GetSoftLabelR() == softlabel && canvas.CheckKeyPulse(Canvas::KEY_SOFT2)) ||
           (key != 0 && canvas.CheckKeyPulse(key));
}

// --- For the derived forms ---------------------------------------------------------------------------------

Size LibraryFormBase::ScreenSize() {
    const IApplication& app = port::Checked(IApplication::GetCurrentApp());
    return ToUnits(static_cast<float>(app.GetWidth()), static_cast<float>(app.GetHeight()));
}

Size LibraryFormBase::AreaSize(const Graphics& g) {
    const RectF area = g.GetRenderRect();
    return ToUnits(area.Width, area.Height);
}

bool LibraryFormBase::MoveSelect(int key, int step, int count) {
    if (!Canvas::GetInstance().CheckKeyRepeat(key)) return false;
    // Adding count first keeps the remainder from going negative: from 0 with step -1 and count 7
    // the result is 6. The count must be above 0, and a step back no larger than the count.
    select_ = (select_ + count + step) % count;
    return true;
}

void LibraryFormBase::FillScreen(Graphics& g, int alpha) {
    const Size screen = ScreenSize();
    // One more, as the size was rounded down.
    g.FillRect(0, 0, static_cast<float>(screen.Width + 1), static_cast<float>(screen.Height + 1),
               Graphics::GetColorOfRGB(0, 0, 0, alpha));
}

void LibraryFormBase::DrawTitle(Graphics& g, const Text& title, int x, int y) {
    g.SetColor(Tarvexlib::COLOR_TITLE);
    g.DrawString(title, static_cast<float>(x), static_cast<float>(y + 5),
                 Graphics::ANCHOR_CENTER | Graphics::ANCHOR_TOP);
}

void LibraryFormBase::DrawButton(Graphics& g, const Text& caption, int x, int y, int width, bool selected) {
    Tarvexlib::DrawBar(g, static_cast<float>(x), static_cast<float>(y), static_cast<float>(width),
                       selected ? Tarvexlib::Bar::Selected : Tarvexlib::Bar::Normal);
    DrawCaption(g, caption, x, y, width, 16, selected);
}

void LibraryFormBase::DrawCaption(Graphics& g, const Text& caption, int x, int y, int width, int height,
                                  bool selected, int lineSpace) {
    TextLayout::Draw(g, caption, static_cast<float>(x), static_cast<float>(y), static_cast<float>(width),
                     static_cast<float>(height), selected ? Tarvexlib::COLOR_SELECTED : Tarvexlib::COLOR_TEXT,
                     lineSpace, Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
}

}  // namespace tarvex

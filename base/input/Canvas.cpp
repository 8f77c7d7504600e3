/*
 * Covers the canvas's screen size, painting, soft key labels and vibration. Questions about the
 * screen go to TarvexPlugin, though a set aspect ratio replaces its height. A paint of the screen
 * runs from BeginPaint to EndPaint, and graphics_ points to its context for that time. Soft labels
 * exist twice, as set and as shown; UpdateSoftLabel copies the first to the second, and the search
 * for the back and menu keys reads the second.
 */
#include "base/input/Canvas.h"

#include "base/app/forms/FormManagerBase.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/graphics/Graphics.h"
#include "host/Display.h"

#include <algorithm>
#include <utility>

namespace tarvex {
namespace {

// Checks the number before it becomes an index into the label arrays.
std::size_t SoftKey(int type) {
    if (type < Canvas::SOFT_KEY_1 || type > Canvas::SOFT_KEY_4)
        throw port::IndexOutOfRangeException(Concat(u"soft key ", type));
    return static_cast<std::size_t>(type);
}

// Keeps each label once, in lower case and in order of registration, which FindSoftKey relies on.
void Add(std::vector<Text>& labels, const Text& label) {
    const Text lower = label.ToLower();
    if (std::ranges::find(labels, lower) == labels.end()) labels.push_back(lower);
}

}  // namespace

Canvas& Canvas::GetInstance() {
    if (!instance_) {
        // Assigned before Init runs, so that code called from there gets this canvas and does not
        // make another.
        instance_ = new Canvas;
        instance_->Init();
    }
    return *instance_;
}

Canvas::Canvas() = default;

void Canvas::Init() {
    for (const char16_t* label : {u"戻る", u"Back", u"中止", u"Cancel"}) {
        RegistBackSoftLabel(Text(std::u16string_view(label)));
    }
    for (const char16_t* label : {u"メニュー", u"ﾒﾆｭｰ", u"Menu"}) {
        RegistMenuSoftLabel(Text(std::u16string_view(label)));
    }
    InitJoystick();
    InitScreenCursor();
    SetScreenPointer(static_cast<float>(host::display::Width() / 2),
                     static_cast<float>(host::display::Height() / 2));
    UpdateAdMobView();
}

// --- Screen ------------------------------------------------------------------------------------------------

int Canvas::GetWidth() const {
    return TarvexPlugin::GetWidth();
}

int Canvas::GetHeight() const {
    if (aspectRatio_ == 0) return TarvexPlugin::GetHeight();
    // For 16 to 9 the ratio is 56.25, so a width of 1280 gives 720. The 0.01 makes up for a
    // product that falls just short of a whole number.
    return ToInt(aspectRatio_ * static_cast<float>(GetWidth()) / 100 + 0.01f);
}

void Canvas::SetAspectRatio(int width, int height) {
    // A width below 1 counts as 1, which avoids a division by zero. A height of 0 gives the ratio
    // 0, and with it the screen's own height.
    aspectRatio_ = static_cast<float>(height * 100) / static_cast<float>(std::max(width, 1));
}

void Canvas::SetAspectRatio() {
    aspectRatio_ = 0;
}

int Canvas::GetStatusBarHeight() const {
    return TarvexPlugin::GetStatusBarHeight();
}

int Canvas::GetStatusBarPosition() const {
    return TarvexPlugin::GetStatusBarPosition();
}

bool Canvas::IsFullscreen() const {
    return TarvexPlugin::IsFullscreen();
}

void Canvas::SetBackground(int argb) noexcept {
    Graphics::SetBackground(argb);
}

int Canvas::GetBackColor() const noexcept {
    return Graphics::GetBackground();
}

void Canvas::Fullscreen(bool enable) {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    // A request during capturing is dropped, not kept for later.
    if (!forms || !forms->IsCapturing()) TarvexPlugin::Fullscreen(enable);
}

// --- Painting ----------------------------------------------------------------------------------------------

Graphics* Canvas::BeginPaint() {
    // Callers must expect null here: a second paint is not nested in the open one. The context
    // itself is made once and used again.
    if (graphics_) return nullptr;
    if (!graphicsBuffer_) graphicsBuffer_ = std::make_unique<Graphics>();
    graphics_ = graphicsBuffer_.get();
    graphics_->Init();
    BeginPaint(*graphics_);
    return graphics_;
}

void Canvas::EndPaint() {
    EndPaint(port::Checked(graphics_));
}

void Canvas::BeginPaint(Graphics& g, int meshId) {
    g.BeginMesh(meshId);
    OpenPaint(g, meshId);
}

void Canvas::BeginAlterStaticRender(Graphics& g, int meshId) {
    OpenPaint(g, meshId);
}

// Gives every paint the same start, with a fresh render state and the default font. The id -1
// leaves the current mesh manager as it is.
void Canvas::OpenPaint(Graphics& g, int meshId) {
    g.ResetRender();
    g.SetFont(Font());
    if (meshId != -1 && !g.IsRenderGUIMode()) g.SetCurrentMeshManager(meshId);
    Graphics::SetCurrent(&g);
}

void Canvas::EndPaint(Graphics& g, int meshId) {
    g.EndMesh(meshId);
    g.EndGLRender(true);
    // Closing a context of one's own leaves an open paint of the screen alone.
    if (graphics_ == &g) graphics_ = nullptr;
}

void Canvas::EndAlterStaticRender(Graphics& g, int meshId) {
    g.EndAlterRender(meshId);
    g.EndGLRender(true);
    if (graphics_ == &g) graphics_ = nullptr;
}

// --- Soft keys ---------------------------------------------------------------------------------------------

void Canvas::SetSoftLabel(Text sk1, Text sk2, Text sk3, Text sk4) {
    softLabel_ = {std::move(sk1), std::move(sk2), std::move(sk3), std::move(sk4)};
}

void Canvas::SetSoftLabel(int type, Text label) {
    softLabel_[SoftKey(type)] = std::move(label);
    // Copies all four labels, so those still waiting from the other overload appear as well.
    UpdateSoftLabel();
}

void Canvas::UpdateSoftLabel() {
    showSoftLabel_ = softLabel_;
}

const Text& Canvas::GetSoftLabel(int id) const {
    return showSoftLabel_[SoftKey(id)];
}

void Canvas::RegistBackSoftLabel(const Text& label) {
    Add(backSoftLabels_, label);
}

void Canvas::UnregistBackSoftLabel(const Text& label) {
    // Stored labels are in lower case, so the one to remove must be, too.
    std::erase(backSoftLabels_, label.ToLower());
}

void Canvas::RegistMenuSoftLabel(const Text& label) {
    Add(menuSoftLabels_, label);
}

void Canvas::UnregistMenuSoftLabel(const Text& label) {
    std::erase(menuSoftLabels_, label.ToLower());
}

int Canvas::GetShowBackSoftKey() const {
    return FindSoftKey(backSoftLabels_, 2);
}

int Canvas::GetShowMenuSoftKey() const {
    return FindSoftKey(menuSoftLabels_, 2);
}

// The order of the labels decides before that of the keys. If the first key shows "Cancel" and the
// second "Back", the second is the back key, because "Back" was registered earlier. The result is
// KEY_SOFT1 shifted by the key's index.
int Canvas::FindSoftKey(const std::vector<Text>& labels, int keys) const {
    std::array<Text, 4> shown;
    std::ranges::transform(showSoftLabel_, shown.begin(), [](const Text& label) { return label.ToLower(); });
    for (const Text& label : labels) {
        for (int i = 0; i < keys; ++i) {
            if (shown[static_cast<std::size_t>(i)] == label) return KEY_SOFT1 << i;
        }
    }
    return -1;
}

// --- Device ------------------------------------------------------------------------------------------------

void Canvas::Vibrator(bool on) {
    // The explicit type picks the overload for milliseconds; a plain 100 would be ambiguous
    // between it and bool. False does not stop a vibration that is running.
    if (on) Vibrator(std::int64_t{100});
}

void Canvas::Vibrator(std::int64_t ms) {
    // No pause first, then one vibration.
    const std::int64_t pattern[] = {0, ms};
    Vibrator(std::span(pattern));
}

void Canvas::Vibrator(std::span<const std::int64_t> pattern) {
    TarvexPlugin::Vibrator(pattern);
}

}  // namespace tarvex

// Hints at the buttons of a game controller.

#include "base/app/IApplication.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/input/TarvexlibInput.h"
#include "base/port/strings/JNumber.h"
#include "framework/core/TfFormBase.h"
#include "framework/world/surfaces/TfGamePad.h"
#include "framework/world/surfaces/TfGameView.h"
#include "host/Settings.h"

#include <algorithm>
#include <vector>

namespace tarvex::framework {
namespace {

constexpr const char* kSetting = "@ONCE_BUTTONS";

bool UsesJoystick() {
    // Without a pad there are no hints either.
    const TfGamePad* pad = TfGamePad::GetInstance();
    return pad && pad->GetKeyMode() == TfGamePad::KeyModes::Joystick;
}

/// The screen is shown without the hint, or is gone.
bool HasLeft(const TfGameView::OnceButton& button) {
    // The form is held weakly, so a hint doesn't keep its screen alive; a form that was destroyed
    // counts as left.
    const Ref<TfFormBase> form = Lock(button.form_);
    if (!form || !form->IsAlive()) return true;
    // A form that is covered or inactive hasn't left: it may not be drawing just now. Only when it
    // is in front and a frame has passed without the hint is the hint done.
    return form->CheckMainWindow() && form->IsActive() && IApplication::TotalFrames() > button.lastDrawFrame_;
}

}  // namespace

// One line of the setting, such as "3,Name_1_2,1". The key must hold no comma, since Unpack
// accepts exactly three parts.
Text TfGameView::OnceButton::Pack() const {
    return Concat(static_cast<int>(button_), u",", key_, u",", visible_ ? 1 : 0);
}

bool TfGameView::OnceButton::Unpack(const Text& line) {
    const std::vector<Text> parts = line.Split(u",");
    if (parts.size() != 3) return false;
    try {
        // Parsed before the other fields are set, so a line with a bad number leaves the button as
        // it was.
        button_ = static_cast<JoystickButtons>(port::Parse<int>(parts[0]));
    } catch (const Exception&) {
        return false;
    }
    key_ = parts[1];
    visible_ = parts[2] == u"1";
    return true;
}

std::vector<TfGameView::OnceButton>& TfGameView::GetOnceButtons() {
    // Read from the settings once, on the first call; from then on this list is what counts, and
    // changes are written back from it.
    static std::vector<OnceButton> buttons = [] {
        std::vector<OnceButton> stored;
        for (const Text& line : Text::FromUtf8(host::settings::GetText(kSetting)).Split(u"\n")) {
            OnceButton button;
            // A line that can't be read is dropped, and is gone from the settings with the next
            // save.
            if (button.Unpack(line.Trim())) stored.push_back(button);
        }
        return stored;
    }();
    return buttons;
}

void TfGameView::SaveOnceButtons() {
    port::TextBuilder lines;
    for (const OnceButton& each : GetOnceButtons()) {
        // The line break goes between entries, so there is none at the end.
        if (lines.Length() > 0) lines.Add(u'\n');
        lines.Add(each.Pack());
    }
    host::settings::SetText(kSetting, lines.Build().ToUtf8());
    host::settings::Save();
}

void TfGameView::ShowJoystickButton(Graphics& g, JoystickButtons button, float x, float y) {
    if (!UsesJoystick()) return;
    g.PushMatrix(Matrix::Scale(0.34f, 0.34f));
    // Takes the matrix back however the method ends, so the small scale doesn't reach later
    // drawing.
    const Finally pop([&] { g.PopMatrix(); });
    Tarvexlib::DrawButtons(g, static_cast<float>(ToInt(x)), static_cast<float>(ToInt(y)),
                           static_cast<int>(button), 0, true);
}

void TfGameView::ShowFadeJoystickButton(Graphics& g, JoystickButtons button, float x, float y, int registerID,
                                        float scaleRatio) {
    if (!UsesJoystick()) return;
    const float scale = g.GetScale() / 100;
    // The canvas gets screen pixels, so the origin and the scale are worked in here: at scale 200,
    // an origin of 10 and x = 5 give 30.
    Canvas::GetInstance().SetJoystickButtonDraw(
        static_cast<int>(button), ToInt(scale * (g.GetOriginFX() + x)), ToInt(scale * (g.GetOriginFY() + y)),
        registerID, ToInt(scaleRatio));
}

void TfGameView::ShowOnceJoystickButton(Graphics& g, JoystickButtons button, float x, float y) {
    if (!UsesJoystick()) return;
    const Ref<TfFormBase> form = As<TfFormBase>(Checked(FormManagerBase::GetInstance()).GetCurrentForm());
    // Type and state belong to the key, so each state of a screen has a hint of its own.
    const Text key = Concat(form->ClassName(), u"_", form->type_.Value, u"_", form->state_.Value);
    std::vector<OnceButton>& buttons = GetOnceButtons();
    auto found = std::ranges::find_if(
        buttons, [&](const OnceButton& each) { return each.button_ == button && each.key_ == key; });
    if (found == buttons.end()) {
        buttons.push_back({button, key});
        // Adding may move the list's memory, so the iterator has to be taken anew.
        found = buttons.end() - 1;
        SaveOnceButtons();
    }
    // Hidden entries stay in the list; without them the hint would be added again and shown again.
    if (!found->visible_) return;
    // The first draw of this run binds the hint to its form, by which HasLeft later judges it.
    if (found->lastDrawFrame_ == -1) found->form_ = form;
    found->lastDrawFrame_ = IApplication::TotalFrames();
    ShowJoystickButton(g, button, x, y);
}

void TfGameView::ShowOnceJoystickButtonZLZR(Graphics& g, float x, float y, float width) {
    ShowOnceJoystickButton(g, JoystickButtons::ZL, x - 12, y);
    ShowOnceJoystickButton(g, JoystickButtons::ZR, x + width + 12, y);
}

void TfGameView::ResetOnceButtons() {
    host::settings::DeleteKey(kSetting);
    host::settings::Save();
    // The list has to be emptied too: it isn't read from the settings again, and the next save
    // would bring the old entries back.
    GetOnceButtons().clear();
}

void TfGameView::UpdateOnceButtons() {
    bool changed = false;
    for (OnceButton& each : GetOnceButtons()) {
        // Skips what is already hidden, what wasn't drawn in this run and what is still in use.
        // The settings are then written once for all changes.
        if (!each.visible_ || each.lastDrawFrame_ == -1 || !HasLeft(each)) continue;
        each.visible_ = false;
        changed = true;
    }
    if (changed) SaveOnceButtons();
}

}  // namespace tarvex::framework

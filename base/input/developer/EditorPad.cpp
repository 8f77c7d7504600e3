#include "base/input/developer/EditorPad.h"

#include "base/port/Core.h"
#include "host/Files.h"
#include "host/Input.h"

#include <cstdlib>
#include <vector>

namespace tarvex {
namespace {

/// The keys of the keyboard that a name of the file stands for.
std::vector<int> KeysOf(const Text& name) {
    namespace key = host::input::key;
    static const std::pair<Text, std::vector<int>> kKeys[] = {
        {u"Up", {key::Up}},
        {u"Right", {key::Right}},
        {u"Down", {key::Down}},
        {u"Left", {key::Left}},
        {u"A", {key::KeypadEnter}},
        {u"B", {key::Backspace}},
        {u"L", {'z', key::LeftShift, key::LeftControl}},
        {u"R", {'x', key::RightShift, key::RightControl}},
    };
    for (const auto& [known, keys] : kKeys)
        if (name == known) return keys;
    for (int digit = 0; digit < 10; ++digit)
        if (name == Concat(u"Num", digit)) return {key::Keypad0 + digit};
    return {};
}

}  // namespace

void EditorPad::Load() {
    buttons_.clear();
    const auto file = host::files::Read(host::files::DataFolder() + "/engine_joystick.ini");
    if (!file) return;
    for (const Text& line : Text::FromUtf8(std::string(file->begin(), file->end())).Split(u"\n")) {
        const std::vector<Text> parts = line.Split(u"=");
        const long button = parts.size() < 2 ? 0 : std::strtol(parts[1].ToUtf8().c_str(), nullptr, 10);
        if (button < 1 || button > static_cast<int>(host::input::Button::Count)) continue;
        for (const int code : KeysOf(parts[0].Trim()))
            buttons_[code] = static_cast<int>(button) - 1;
    }
    host::input::OpenControllers();
}

bool EditorPad::IsHeld(int keyCode) const {
    const auto found = buttons_.find(keyCode);
    return found != buttons_.end() &&
           host::input::IsButtonHeld(static_cast<host::input::Button>(found->second));
}

}  // namespace tarvex

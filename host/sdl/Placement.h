// Where the player left the window. It opens there again.
#pragma once

#include <optional>

namespace host::display {

/// On the desktop. A window that fills the screen keeps the place that it had before.
struct Placement {
    int x = 0, y = 0;           // of its frame
    int width = 0, height = 0;  // without that
    enum class Fills { Nothing, Desktop, Screen } fills = Fills::Nothing;

    bool operator==(const Placement&) const = default;
};

/// Among the settings.
std::optional<Placement> ReadPlacement();
void WritePlacement(const Placement& placement);

/// Some screen shows all of the window's size, and its title bar where it would be.
bool HasRoom(const Placement& placement);

}  // namespace host::display

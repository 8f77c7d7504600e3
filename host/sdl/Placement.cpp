/*
 * Keeps the window's place as one line of text among the settings, reads it back only if it is
 * complete and in range, and checks it against the screens there are now.
 */
#include "host/sdl/Placement.h"

#include <SDL.h>

#include <cstdio>
#include <string>

#include "host/Display.h"
#include "host/Settings.h"

namespace host::display {
namespace {

constexpr char kKey[] = "@WINDOW";  // "1366x700+277+190 1"

}  // namespace

std::optional<Placement> ReadPlacement() {
    Placement p;
    int fills = 0;
    const std::string text = settings::GetText(kKey);
    // A setting that is empty or cut short yields fewer than five numbers. The widths keep each
    // within an int, and the signs part the last two: "+277+190" is x 277, y 190.
    if (std::sscanf(text.c_str(), "%6dx%6d%7d%7d %1d", &p.width, &p.height, &p.x, &p.y, &fills) != 5 ||
        p.width < kLeastSide || p.height < kLeastSide || fills < 0 || fills > 2)
        return std::nullopt;
    p.fills = static_cast<Placement::Fills>(fills);
    return p;
}

void WritePlacement(const Placement& p) {
    char text[64];
    std::snprintf(text, sizeof text, "%dx%d%+d%+d %d", p.width, p.height, p.x, p.y,
                  static_cast<int>(p.fills));
    settings::SetText(kKey, text);
}

bool HasRoom(const Placement& p) {
    // The middle of the upper edge: x 277 and width 1366 give 960.
    const SDL_Point title{p.x + p.width / 2, p.y};
    for (int i = 0; i < SDL_GetNumVideoDisplays(); ++i) {
        SDL_Rect screen;
        if (SDL_GetDisplayUsableBounds(i, &screen) == 0 && SDL_PointInRect(&title, &screen) &&
            p.width <= screen.w && p.height <= screen.h)
            return true;
    }
    return false;
}

}  // namespace host::display

/*
 * Keeps one program-wide list of the transformed rectangles noted between Begin and End, and since
 * End leaves the list in place, Touch can go on testing against it until the next Begin.
 */
#include "base/graphics/TextPlaces.h"

#include "base/graphics/Graphics.h"

#include <algorithm>
#include <vector>

namespace tarvex::TextPlaces {
namespace {

bool isNoting = false;
std::vector<RectangleF> places;

}  // namespace

void Begin() {
    places.clear();
    isNoting = true;
}

void End() {
    isNoting = false;
}

bool AreNoted() {
    return isNoting;
}

void Note(const Graphics& g, float x, float y, float width, float height) {
    if (isNoting && g.IsGUI()) places.push_back(g.GetTransRect(x, y, width, height));
}

bool Touch(const Graphics& g, float x, float y, float width, float height) {
    const RectangleF area = g.GetTransRect(x, y, width, height);
    return std::ranges::any_of(places, [&](const RectangleF& text) {
        // Strict on all four sides, so areas that only share an edge don't touch.
        return area.left < text.right && text.left < area.right && area.top < text.bottom &&
               text.top < area.bottom;
    });
}

}  // namespace tarvex::TextPlaces

/*
 * Divides overlapping touch areas so that neighbours don't compete for the same spot, and works
 * out the free stretch between the soft keys. AddSharing registers an area and hands it to Share,
 * which collects the areas that meet it and may collide with it, then lets Divide cut each pair
 * along one axis. Both partners change, so areas registered earlier in the paint can shrink as
 * well.
 */
#include "framework/world/surfaces/TfSurfaceBase.h"

#include "framework/world/surfaces/TfGamePad.h"

#include <algorithm>

namespace tarvex::framework {
namespace {

// Only the low five bits of the id count, so ids that are 32 apart share a bit: 100 and 132 both
// give bit 4.
std::uint32_t BitOf(const TouchComponent& area) noexcept {
    return 1U << (area.id & 31);
}

// Compares ownership without locking, which also works for expired references; two empty ones
// count as the same owner.
bool IsSameOwner(const TouchComponent& a, const TouchComponent& b) noexcept {
    return !a.component.owner_before(b.component) && !b.component.owner_before(a.component);
}

bool Meet(const TouchComponent& a, const TouchComponent& b) noexcept {
    return TfSurface::CheckHitRect(a.x, a.y, a.width, a.height, b.x, b.y, b.width, b.height);
}

// Left squared, since Share needs only the order.
int Distance(const TouchComponent& a, const TouchComponent& b) noexcept {
    const int dx = a.x + a.width / 2 - (b.x + b.width / 2), dy = a.y + a.height / 2 - (b.y + b.height / 2);
    return dx * dx + dy * dy;
}

/// How two stretches overlap, and which one lies in front.
struct Overlap {
    // Must stay declared before length, whose initializer reads it.
    bool otherFirst;
    int length;

    Overlap(int position, int size, int otherPosition, int otherSize) noexcept
        : otherFirst(otherPosition < position ||
                     (otherPosition == position && otherPosition + otherSize / 2 < position + size / 2)),
          length(otherFirst ? otherPosition + otherSize - position : position + size - otherPosition) {}

    /// Each gets half of what both have.
    void Divide(int& position, int& size, int& otherPosition, int& otherSize) const noexcept {
        // The rear stretch moves by as much as it shrinks, so its far end stays put. With 0 to 51
        // and 40 to 80, length is 11, half 5 and rest 6: they become 0 to 46 and 46 to 80.
        const int half = length / 2, rest = length - half;
        (otherFirst ? otherSize : size) -= half;
        (otherFirst ? position : otherPosition) += rest;
        (otherFirst ? size : otherSize) -= rest;
    }
};

void Divide(TouchComponent& area, TouchComponent& other) noexcept {
    const Overlap across(area.x, area.width, other.x, other.width);
    const Overlap down(area.y, area.height, other.y, other.height);
    const bool sameColumn = other.x == area.x && other.width == area.width;
    const bool sameRow = other.y == area.y && other.height == area.height;
    // Cuts along the axis with the smaller overlap, except that areas in one row are always split
    // side by side and those in one column one above the other. Identical areas count as a row: at
    // a width of 100 each keeps 50, the new one on the left.
    if (sameRow || (across.length < down.length && !sameColumn)) {
        across.Divide(area.x, area.width, other.x, other.width);
    } else {
        down.Divide(area.y, area.height, other.y, other.height);
    }
}

}  // namespace

TfSurface::Span TfSurface::GetBottomSize() const {
    const TfGamePad::Styles style = TfGamePad::CurrentStyle();
    const float side = style == TfGamePad::Styles::Tiny ? 44 : style == TfGamePad::Styles::Overlap ? 62 : 0;
    return {side, static_cast<float>(GetGameWidth()) - 2 * side};
}

TfSurface::Span TfSurface::AdjustBottomSize(float x, float width) const {
    const Span bottom = GetBottomSize();
    const float left = std::max(x, bottom.x);
    // With a free stretch from 62 to 418, x = 0 and width = 100 give 62 and 38.
    return {left, std::min(x + width, bottom.x + bottom.width) - left};
}

Ref<TouchComponent> TfSurface::AddSharing(int id, int x, int y, int width, int height, int value,
                                          const Ref<TouchOption>& option) {
    Ref<TouchComponent> area = AddTouchComponent(id, x, y, width, height, value, option);
    if (area) Share(*area);
    return area;
}

std::uint32_t TfSurface::CollisionBits(const TouchComponent& area) const noexcept {
    const TouchKind* kind = kinds_.Find(area.id);
    const std::uint32_t bits = kind && kind->IsCollision ? BitOf(area) : 0;
    // An option can add bits for further ids, even where the kind itself doesn't collide.
    return area.option ? bits | static_cast<std::uint32_t>(area.option->collisionBits) : bits;
}

/// Looks at every area of this paint, for each new one: the cheap tests come first.
void TfSurface::Share(TouchComponent& area) {
    const std::uint32_t bits = CollisionBits(area);
    const int priority = area.GetPriority();
    buffer_.clear();
    for (const Ref<TouchComponent>& component : components_) {
        TouchComponent& other = *component;
        if (&other == &area || !Meet(area, other)) continue;
        // It is enough that one of the two names the other's bit.
        if ((CollisionBits(other) & BitOf(area)) == 0 && (bits & BitOf(other)) == 0) continue;
        if (other.GetPriority() != priority || !IsSameOwner(area, other)) continue;
        // The farthest first, equals in the order of their registration
        const Neighbour neighbour{&other, Distance(area, other)};
        const auto place = std::find_if(buffer_.begin(), buffer_.end(), [&](const Neighbour& listed) {
            return listed.distance < neighbour.distance;
        });
        buffer_.insert(place, neighbour);
    }
    // Dividing starts only after the search, so the order rests on the distances before any cut.
    // Each cut then works on what the previous ones left of the area.
    for (const Neighbour& neighbour : buffer_) {
        Divide(area, *neighbour.area);
    }
}

}  // namespace tarvex::framework

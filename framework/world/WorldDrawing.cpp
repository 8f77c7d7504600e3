/*
 * Paints a world in two stages. Static and dynamic objects are first rendered, in world units,
 * into the layers of an offscreen picture. OnDraw then scales the part the camera sees onto the
 * screen, puts the objects of the draw list over it and adds the touch area that moves the camera.
 * FindSubject asks the same offscreen picture what lies under a point.
 */
#include "base/graphics/Graphics.h"
#include "base/graphics/Offscreen.h"
#include "base/resources/Image.h"
#include "base/resources/Seb.h"
#include "framework/world/WorldMap.h"
#include "framework/world/WorldPasses.h"
#include "framework/world/surfaces/TfGameView.h"

#include <algorithm>

namespace tarvex::framework {
namespace {

/// While it lives, the parts of sprites stand on the map.
Temporarily<Seb::DepthDelegate> StandOn(const WorldMap* map) {
    // Without a map the depth is just y. The function keeps a plain pointer to the map, and the
    // result must be held in a named variable, or the method is gone again before anything is
    // drawn.
    return {Seb::DepthMethod, [map](float x, float y) { return map ? map->GetDepthPosition({x, y}) : y; }};
}

/// The lowest Y first. The list is that of the last paint and hardly out of order; equals stay as they were,
/// so that nothing flickers.
void SortByY(std::vector<WorldObject*>& objects) {
    for (std::size_t i = 1; i < objects.size(); i++) {
        WorldObject* const object = objects[i];
        std::size_t place = i;
        // Larger ones move up a place until the object fits: Ys of 5, 7, 6 become 5, 6, 7 with one
        // shift. The strict comparison is what keeps equals in order.
        for (; place > 0 && object->Position.Y < objects[place - 1]->Position.Y; place--)
            objects[place] = objects[place - 1];
        objects[place] = object;
    }
}

}  // namespace

float WorldComponent::DepthMethod(float x, float y) const {
    const WorldMap* map = GetMap();
    return map ? map->GetDepthPosition({x, y}) : y;
}

const void* WorldComponent::FindSubject(const PointF& at) const {
    if (!Offscreen.Object) return nullptr;
    const auto look = [&](const PointF& shift) {
        return Offscreen.Object->Look(at.X + shift.X, at.Y + shift.Y);
    };
    constexpr float kGap = 3;
    MeshManager::Sight seen = look({});
    // Closes narrow gaps in a subject. For the point (10, 20) it compares (13, 20) with (7, 20),
    // then (10, 23) with (10, 17). If both sides show the same subject and both are before what is
    // seen so far, that subject wins. The second pair has to beat the result of the first.
    for (const PointF side : {PointF(kGap, 0), PointF(0, kGap)}) {
        const MeshManager::Sight one = look(side), other = look(PointF() - side);
        if (one.subject == other.subject && one.IsBefore(seen) && other.IsBefore(seen)) seen = one;
    }
    return seen.subject;
}

void WorldComponent::OnOffscreenLayout(int& width, int& height, int& /*format*/, int& /*filterMode*/) {
    // Large enough for the widest view
    const int zoom = std::min(Camera.GetScaleMin(), 50);
    // The zoom is a percentage of at most 50, so the picture has at least twice the viewport's
    // width and height. A viewport 799 wide at 50 gives 800 * 100 / 50 + 1 = 1601. Multiplying
    // first keeps the integer division from losing the fraction.
    width = (Camera.Viewport.Width + 1) * 100 / zoom + 1;
    height = (Camera.Viewport.Height + 1) * 100 / zoom + 1;
}

/// In its units. The screen may end within a unit of the view.
Size WorldComponent::SeenSize() const noexcept {
    // The pixel added before the conversion matches the one by which OnDraw may widen the view at
    // the screen's edge.
    return {Camera.ToWorld(Camera.Viewport.Width + 1) + 1, Camera.ToWorld(Camera.Viewport.Height + 1) + 1};
}

void WorldComponent::OnStaticRender(Graphics& g, tarvex::Offscreen& /*offscreen*/) {
    // Held to the end of the method, so that staticRender_ draws with the same depths as the
    // objects.
    const Temporarily depth = StandOn(GetMap());
    ForEachLive(static_, [&](WorldObject& object) { object.StaticRender(g); });
    if (staticRender_) staticRender_(g);
}

void WorldComponent::OnDynamicRender(Graphics& g, tarvex::Offscreen& offscreen) {
    const tarvex::Size seen = SeenSize();
    offscreen.SetShownSize(seen.Width, seen.Height);
    const PointF corner = Camera.Position();
    const Rect& viewport = Camera.Viewport;
    // Both layers move by the same corner and stay unscaled: with the corner at (100, 40), an
    // object at (130, 50) lands at (30, 10). The zoom comes in OnDraw.
    offscreen.SetDynamicsTransform(-corner.X, -corner.Y, 0, 1, 1);
    offscreen.SetStaticsTransform(-corner.X, -corner.Y, 0, 1, 1);

    const WorldMap* map = GetMap();
    // On a deluxe map the camera's depth must come from the map as well, taken half a viewport
    // right of and below the corner. Otherwise, as without a map, the corner's Y serves.
    const bool deluxe = map && map->IsDeluxDepth();
    const float cameraDepth =
        deluxe ? map->GetDepthPosition({corner.X + static_cast<float>(viewport.Width / 2),
                                        corner.Y + static_cast<float>(viewport.Height / 2)})
               : corner.Y;
    g.SetCameraDepth(ToInt(cameraDepth));

    const Temporarily depth = StandOn(map);
    g.PushCulling(corner.X, corner.Y, static_cast<float>(seen.Width), static_cast<float>(seen.Height));
    // Pops the culling even if an object throws while rendering.
    const Finally pop([&] { g.PopCulling(); });
    // Sorts the member list itself, so the next paint starts from this order. It has to come
    // before ForEachLive, which goes through a copy.
    SortByY(dynamic_);
    ForEachLive(dynamic_, [&](WorldObject& object) { object.DynamicRender(g); });
    if (dynamicRender_) dynamicRender_(g);
}

bool WorldComponent::CoversView() const noexcept {
    const tarvex::Size seen = SeenSize();
    return Offscreen.Object && Offscreen.Object->Covers(seen.Width, seen.Height);
}

void WorldComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    // Fills if the top byte of the color isn't zero: 0x00FFFFFF is skipped, 0x01000000 is not.
    // Unsigned, because a color with the highest bit set would be negative as an int.
    if (static_cast<unsigned>(BackColor) > 0xFFFFFFU) g.FillRect(x, y, width, height, BackColor);
    const RectF viewport = RectF(Camera.Viewport);
    RectF view(Offset.X + viewport.X, Offset.Y + viewport.Y, viewport.Width, viewport.Height);
    const tarvex::Size screen = TfGameView::GameSize();
    // A viewport that reaches the right or bottom edge of the screen gets one pixel more there.
    if (Camera.Viewport.Right() == screen.Width) view.Width += 1;
    if (Camera.Viewport.Bottom() == screen.Height) view.Height += 1;
    if (const Ref<Image> layers = Offscreen.Image()) {
        const tarvex::Size seen = SeenSize();
        const float ratio = Camera.Ratio();
        // The type is copied here, before the next line may change it, and put back when the block
        // ends. Opaque is used just when the picture covers the whole view; elsewhere the
        // background must show through.
        const Finally restore([&, type = layers->GetAlphaType()] { layers->SetAlphaType(type); });
        if (CoversView()) layers->SetAlphaType(Image::ALPHATYPE_OPAQUE);
        g.PushClip(view);
        // The scaled picture can be larger than the view, hence the clip: 401 units at a ratio of
        // 2 make 802 pixels for a view of 800.
        g.DrawScaledImage(layers, view.X, view.Y, ratio * static_cast<float>(seen.Width),
                          ratio * static_cast<float>(seen.Height), 0, 0, seen.Width, seen.Height);
        g.PopClip();
    }
    if (!Blur() && !draw_.empty()) DrawObjects(g, view);
    AddCameraTouch(g, view);
}

/// Over the finished picture, as the camera sees them.
void WorldComponent::DrawObjects(Graphics& g, const RectF& view) {
    const float zoom = Camera.Ratio();
    g.PushClip(view);
    g.PushOrigin(Point(ToInt(view.X), ToInt(view.Y)), false);
    g.PushMatrix(Matrix::Scale(zoom, zoom));
    g.BeginLocalCoordination();
    // Together with the scale above, a world point p lands at zoom * (p - corner) from the view's
    // corner, as in GetScreenPosition, apart from the height H.
    g.PushMatrix(Matrix::Translate(-Camera.Position().X, -Camera.Position().Y));
    // Undoes the five pushes and the local coordination in reverse order. It must stay below the
    // last push, or an early exit would pop what was never pushed.
    const Finally pop([&] {
        g.PopMatrix();
        g.EndLocalCoordination();
        g.PopMatrix();
        g.PopOrigin();
        g.PopClip();
    });
    ForEachLive(draw_, [&](WorldObject& object) { object.Draw(g); });
}

/// A drag or a pinch that began on the world keeps it wherever the fingers go.
void WorldComponent::AddCameraTouch(Graphics& g, const RectF& view) {
    const TfGameView* surface = TfGameView::GetInstance();
    if (!surface) return;
    constexpr int kHold = TouchOption::FLAG_TOP_PRIORITY | TouchOption::FLAG_CANCEL_SCREEN_LIMIT;
    // While the camera's touch is held, the area no longer follows the view and the hold flags are
    // added; the wheel flag is set in both cases.
    const bool held = surface->CheckFirstTouch(TfGameView::TID_CAMERA);
    const RectF area = held ? RectF(-1000, -1000, 2000, 2000) : view;
    TfGameView::AddTouch(&g, TfGameView::TID_CAMERA, area, 0,
                         TouchOption::Drag(1, 1, TouchOption::FLAG_WHEEL | (held ? kHold : 0)));
}

bool WorldComponent::OnTouchEvent(TouchEvent& e) {
    // Touches of other components give true. The camera's own gives false even when TouchEnable is
    // off and nothing moves.
    if (e.component->id != TfGameView::TID_CAMERA) return true;
    if (Camera.TouchEnable) Camera.TouchCamera(e);
    return false;
}

}  // namespace tarvex::framework

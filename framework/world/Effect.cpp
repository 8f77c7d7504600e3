/*
 * Plays a picture sequence once, at a fixed place or beside a tracked object, then disposes
 * itself. Each update uses up Delay first, and only then follows the object and advances Frame.
 * Picture() turns Frame into the index on which both the drawing and the end rest.
 */
#include "framework/world/Effect.h"

#include "base/graphics/Graphics.h"
#include "framework/world/WorldComponent.h"

#include <algorithm>

namespace tarvex::framework {

Effect::Effect(const Ref<WorldMap>& map)
    : WorldObject(Flags::Draw | Flags::Update | Flags::Render), Map(map) {}

Ref<Effect> Effect::Make(const Ref<WorldMap>& map, const PointF& pos, const Ref<tarvex::Seb>& seb, int wait,
                         int delay) {
    const Ref<Effect> effect = port::Make<Effect>(map);
    effect->Position = pos;
    effect->Seb = seb;
    effect->Wait = wait;
    effect->Delay = delay;
    return Checked(map->World).Add(effect);
}

void Effect::SetTracking(const Ref<WorldObject>& object, const PointF& offset) {
    TrackObject = object;
    TrackOffset = offset;
    Position = object->Position + offset;
}

// With Wait 2, Frame 0 to 2 give picture 0 and Frame 3 gives 1. The lower bound keeps a Wait of -1
// from dividing by zero.
int Effect::Picture() const noexcept {
    return Frame / std::max(Wait + 1, 1);
}

float Effect::GetDepth() const {
    return (Map ? Map->GetDepthPosition(Position) : Position.Y) + 1;
}

void Effect::OnUpdate() {
    // With Delay 3, two updates end here; the third reaches 0 and already advances Frame.
    if (Delay > 0 && --Delay > 0) return;
    if (TrackObject) {
        if (TrackObject->IsDisposed()) {
            Dispose();
            return;
        }
        Position = TrackObject->Position + TrackOffset;
    }
    Frame++;
    if (Seb && Picture() >= Seb->GetMaxFrame()) Dispose();
}

void Effect::OnDynamicRender(Graphics& g) {
    if (!Seb || Delay > 0) return;
    const int picture = std::min(Picture(), Seb->GetMaxFrame() - 1);
    Seb->Draw(g, Position.X, Position.Y - Position.H, picture);
}

}  // namespace tarvex::framework

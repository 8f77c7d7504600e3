#pragma once

#include "base/port/Core.h"
#include "base/resources/Seb.h"
#include "framework/world/WorldMap.h"

namespace tarvex::framework {

/// An animation that plays once on the map. The game's effects derive from it.
class Effect : public WorldObject {
  public:
    /// Without a map its depth is that of its Y.
    explicit Effect(const Ref<WorldMap>& map = nullptr);
    /// In the map's world.
    static Ref<Effect> Make(const Ref<WorldMap>& map, const PointF& pos, const Ref<tarvex::Seb>& seb,
                            int wait = 0, int delay = 0);

    Text ClassName() const override { return u"Effect"; }

    Ref<WorldMap> Map;
    Ref<tarvex::Seb> Seb;
    int Wait = 0;   // updates for which a frame stays, beside the first
    int Delay = 0;  // updates before it starts
    int Frame = 0;  // updates since then

    /// It goes with the object, and disappears with it.
    void SetTracking(const Ref<WorldObject>& object, const PointF& offset);
    Ref<WorldObject> TrackObject;
    PointF TrackOffset;

    float GetDepth() const override;

  protected:
    void OnUpdate() override;
    void OnDynamicRender(Graphics& g) override;

  private:
    int Picture() const noexcept;
};

}  // namespace tarvex::framework

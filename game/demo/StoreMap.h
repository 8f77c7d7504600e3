#pragma once

#include "framework/map/TfMapOf.h"
#include "game/demo/ChipModel.h"

namespace game::demo {

/// The store and the street before it.
class StoreMap : public TfMapOf<TfMapChip, TfBuilding, ChipModel> {
  public:
    Text ClassName() const override { return u"demo.StoreMap"; }

    /// A new shelf on a free place of the floor, in place of which people can still be served.
    bool PlaceShelf(const Location& cell);
    bool RemoveShelf(const Location& cell);
    bool IsFloor(const Location& cell) const;

    void Light(Color daylight);

  protected:
    int OnGetDefaultGround(int /*xi*/, int /*yi*/) const override { return ChipModel::GRASS; }
    void OnSetup(int stage) override;
    void OnUpdate() override;
    void OnStaticRenderMapChip(Graphics& g, TfMapChip& chip, ChipModel& model, int frame, int groundHeight,
                               int floorHeight, TfBuilding* building) override;
    void OnDynamicRenderMapChip(Graphics& g, TfMapChip& chip, ChipModel& model, int frame, int groundHeight,
                                int floorHeight, TfBuilding* building) override;
    void OnDoorEnter(MapObject& obj, std::int64_t doorId, TfBuilding* build, const Text& arg,
                     const PointF& p1, const PointF& p2, int frame) override;

  private:
    bool IsFree(const Location& cell) const;

    int doorFrame_ = 0, doorOpen_ = 0;  // how far it is open, and how long it stays so
};

}  // namespace game::demo

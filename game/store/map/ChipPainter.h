#pragma once

#include "base/graphics/Graphics.h"
#include "game/store/map/GameMap.h"

namespace game {

class LayoutData;

/// One model on one chip, and what both passes of the map need to draw it.
class ChipPainter {
  public:
    ChipPainter(Graphics& g, GameMap& map, MapChip& chip, ChipModel& model, int frame, int groundHeight,
                Building* building)
        : g_(g),
          map_(map),
          chip_(chip),
          model_(model),
          building_(building),
          frame_(frame),
          ground_(groundHeight),
          x_(chip.X()),
          y_(chip.Y()) {}

    /// People see its front, not its back.
    static constexpr bool FacesFront(int rotation) noexcept {
        return rotation == Dir::RIGHT || rotation == Dir::DOWN;
    }
    static constexpr float ShelfDepthOffset(int rotation) noexcept {
        return FacesFront(rotation) ? GameMap::DEPTH_OFFSET_SHELF_DOWN_RIGHT
                                    : GameMap::DEPTH_OFFSET_SHELF_UP_LEFT;
    }
    /// A shelf's special look has its front from frame 0 on and its back from 4 on.
    static constexpr int AltLookFrame(int rotation) noexcept { return FacesFront(rotation) ? 0 : 4; }

  protected:
    static Seb& ChipSheet(int id);
    /// The rival's, or the player's that is in force.
    const LayoutData& Layout(bool rival) const;

    void SetDepth(DepthLayer layer, float offset = 0) const { g_.SetDepth(chip_.GetDepth(layer) + offset); }
    /// Until the result goes.
    auto Nearer(float offset) const {
        g_.PushDepthOffset(offset);
        return Finally([&g = g_] { g.PopDepthOffset(); });
    }

    /// What is drawn until the result goes is the building itself, which a touch then finds there.
    auto Body() const {
        const bool chosen = model_.Check(ChipModel::FLAG_SELECT | ChipModel::FLAG_REPLACEABLE);
        g_.SetSubject(chosen ? building_ : nullptr);
        return Finally([&g = g_] { g.SetSubject(nullptr); });
    }

    /// A frame on the chip at the present depth; one of 10000 or more is mirrored about the chip's middle.
    /// `img` stands in for the sheet's own picture, and layer -1 means all.
    void DrawSheet(Seb& sheet, int frame, int img = -1, int layer = -1, const Point& shift = {}) const;
    /// Cut and sorted like the model.
    void RenderSheet(Seb& sheet, int frame, float depthOffset = 0) const;
    /// A layer of a break room or a toilet, which cover two cells, by the way they face.
    void DrawRoom(DepthLayer depth, int layer) const;

    Graphics& g_;
    GameMap& map_;
    MapChip& chip_;
    ChipModel& model_;
    Building* const building_;  // null for a layer
    int frame_;
    const int ground_;
    const int x_, y_;
};

}  // namespace game

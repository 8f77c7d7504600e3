/*
 * Draws the sheets of one model on one chip of the map, and the goods on the rows of a shelf.
 * DrawSheet puts frames straight at the chip's position and at whatever depth is in force, so the
 * depth must be set first, as DrawRoom does. RenderSheet instead hands the sheet to the model's
 * own RenderSeb. DrawShelfProduct needs no painter and takes its position and direction from the
 * caller.
 */
#include "game/store/map/ChipPainter.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/resid/Res.h"
#include "game/store/AppDraw.h"
#include "game/store/business/RivalManager.h"
#include "game/store/map/MapManager.h"

namespace game {

Seb& ChipPainter::ChipSheet(int id) {
    return *Res::GetSeb(Res::Package::chip, id);
}

const LayoutData& ChipPainter::Layout(bool rival) const {
    const RivalData* chain =
        rival ? Data::rivalData.Find(RivalManager::GetInstance().GetMapRivalId(map_.MapId())) : nullptr;
    // A map without a known rival falls back to the player's layout, even if the rival's was asked
    // for.
    return chain ? Data::layoutData[chain->layout_] : PlayerData::GetInstance().GetLayout(map_.MapId());
}

void ChipPainter::DrawSheet(Seb& sheet, int frame, int img, int layer, const Point& shift) const {
    const bool mirrored = Seb::IsFlipFrame(frame);
    // The mirror mark is taken off for the remainder and put back after it. In a sheet of 4
    // frames, a mirrored frame 5 becomes a mirrored frame 1.
    frame = Seb::GetFlipFrame(port::Remainder(Seb::GetRemoveFlipFrame(frame), sheet.GetMaxFrame()), mirrored);
    const int last = layer == -1 ? sheet.GetLayersNum() - 1 : layer;
    for (int line = std::max(layer, 0); line <= last; line++) {
        Sprite sprite = sheet.GetSprite(frame, line);
        if (sprite.IsImage() && img != -1) sprite.TexId = img;
        // A mirrored frame is placed from the other side of the chip, hence the shift by its
        // width.
        sheet.Draw(g_, x_ + shift.X + (mirrored ? GameMap::SIZE_W : 0), y_ + shift.Y, Resource::chip->img,
                   nullptr, sprite);
    }
}

void ChipPainter::RenderSheet(Seb& sheet, int frame, float depthOffset) const {
    model_.RenderSeb(g_, chip_, ground_, frame_, frame, sheet, map_, DepthLayer::Normal, depthOffset);
}

void ChipPainter::DrawRoom(DepthLayer depth, int layer) const {
    const int rotation = chip_.GetRotation();
    const bool front = FacesFront(rotation);
    SetDepth(depth, front ? GameMap::DEPTH_OFFSET_1X2_DOWN_RIGHT : GameMap::DEPTH_OFFSET_1X2_UP_LEFT);
    // Two frames serve four directions: 0 is the front and 1 the back, and even rotations mirror
    // them.
    DrawSheet(Checked(model_.GetSeb()), Seb::GetFlipFrame(front ? 0 : 1, rotation % 2 == 0), -1, layer);
}

// The frames of a shelf's rows follow the frame of the shelf itself.
void AppDraw::DrawShelfProduct(Graphics& g, int x, int y, int h, ChipModel& chip, int dir, Building* building,
                               GameMap* map, bool forceShow) {
    const ModelCore& core = Checked(chip.Core);
    // Without a direction, or without a frame for it, the chip's present frame is used.
    const int modelFrame =
        dir != -1 && core.GetRotationFrame(dir) != -1 ? core.GetRotationFrame(dir) : chip.frame_;
    const bool special = building && building->altSebId_ != -1;
    Seb& sheet = special ? *Res::GetSeb(Res::Package::chip, building->altSebId_) : Checked(chip.GetSeb());
    // For a special look the rows start at frame 1 seen from the front and at frame 5 from the
    // back.
    const int first = 1 + (special ? ChipPainter::AltLookFrame(dir) : Seb::GetRemoveFlipFrame(modelFrame));
    const GameMap& on = map ? *map : MapManager::GetInstance().currentMap_();
    // A sheet with too few frames ends the rows early.
    for (int row = 0; row < Building::kRows && first + row < sheet.GetMaxFrame(); row++) {
        if (forceShow || (building && !building->isOutOfStockShelf(row)))
            chip.RenderSeb(g, x, y, h, modelFrame, first + row, sheet, on, DepthLayer::Normal, 0);
    }
}

}  // namespace game

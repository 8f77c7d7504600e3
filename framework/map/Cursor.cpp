/*
 * Asks the map's world for the cursor at each call and turns it into a cell, keeping no position
 * itself. The map must have a World.
 */
#include "framework/map/Cursor.h"

#include "framework/map/TfMap.h"
#include "framework/world/WorldComponent.h"

namespace tarvex::framework {

Point Cursor::GetPoint() const {
    return port::Checked(map_.World).Cursor();
}

Location Cursor::GetLocation() const {
    return map_.GetCellLocation(PointF(GetPoint()), true);
}

bool Cursor::IsValid() const {
    return map_.CheckDataRange(GetLocation());
}

}  // namespace tarvex::framework

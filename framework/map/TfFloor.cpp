/*
 * Keeps one level of a map as a grid of pointers into chip storage that the derived class owns,
 * and saves it cell by cell.
 */
#include "framework/map/TfFloor.h"

#include "base/io/StreamUtil.h"

namespace tarvex::framework {

void TfFloor::Init(TfMap* map, int rank, int width, int height) {
    map_ = map;
    rank_ = rank;
    mapchips_ = Grid<TfMapChip*>(width, height);
    MakeChips(width * height);
}

TfMapChip& TfFloor::MakeChip(int xi, int yi) {
    // Row by row: with a width of 10, cell (3, 2) is chip 23.
    TfMapChip& chip = ChipAt(yi * mapchips_.Width() + xi);
    chip.Init(map_, rank_, xi, yi);
    mapchips_[yi][xi] = &chip;
    return chip;
}

void TfFloor::Serialize(OutputStream& stream) const {
    for (const TfMapChip* chip : mapchips_) {
        StreamUtil::WriteBoolean(stream, chip != nullptr);
        if (chip) chip->Serialize(stream);
    }
    OnSerialize(stream);
}

void TfFloor::Deserialize(InputStream& stream) {
    ForCells({0, 0, mapchips_.Width(), mapchips_.Height()}, [&](int xi, int yi) {
        // The flag stands for an empty cell too, so Init must have set the saved size beforehand.
        if (StreamUtil::ReadBoolean(stream)) MakeChip(xi, yi).Deserialize(stream);
    });
    OnDeserialize(stream);
}

}  // namespace tarvex::framework

#pragma once

/// What PlayerData keeps at hand about each store, so that nobody has to ask its whole map.
namespace game::StoreFigures {

void UpdateMapSellingProduct(int mapId);
void UpdateMapShelfTotalCharm(int mapId);
void UpdateClerkTotalWill();
void UpdateMapParameter();

}  // namespace game::StoreFigures

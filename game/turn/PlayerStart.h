#pragma once

/// What the player has when a game begins.
namespace game::PlayerStart {

/// After the maps and the people.
void NewGame();
/// What every game has from its start, as far as the player hasn't found it yet.
void FindInitialRows();
/// Opens the slot for the store that begins in the area of the same number.
void InitStore(int mapId);
void InitClerk();
void InitProduct();
void InitSpRack();
void InitItem();

}  // namespace game::PlayerStart

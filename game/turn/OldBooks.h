#pragma once

namespace game {

/// For a game of an earlier version, in whose books only the pages of the shown store turned with the year.
void SortOldBooks();

}  // namespace game

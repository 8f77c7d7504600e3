#pragma once

namespace game {
class CustomerData;
}

/// What waits for the player behind the entries of the game menu, which are named by MenuData::ID. All of it
/// is about the store that is shown.
namespace game::MenuState {

/// Its screen has something that the player hasn't seen.
bool HasUnseen(int menuId);
/// That, or the entry was discovered lately.
bool HasNews(int menuId);
/// How many things can be done there now; 0 for an entry that doesn't count.
int GetCount(int menuId);

/// Only those are listed.
bool HasVisited(const CustomerData& customer);
/// Customers who can take a sample.
int GetVacantCustomerNum();

}  // namespace game::MenuState

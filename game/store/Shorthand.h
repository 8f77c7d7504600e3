/*
 * Gives short names to three singletons and adds a row count and a sum of the rivals' wins. The
 * namespace is inline, so code inside game can call them without a qualifier.
 */
#pragma once

#include "game/player/PlayerData.h"
#include "game/store/business/RivalManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/HumanManager.h"

#include <algorithm>
#include <functional>
#include <numeric>

namespace game {
inline namespace shorthand {

// For files that ask the whole game about everything.

inline PlayerData& Player() {
    return PlayerData::GetInstance();
}
inline MapManager& Maps() {
    return MapManager::GetInstance();
}
inline HumanManager& People() {
    return HumanManager::GetInstance();
}

template <class Table, class Test>
int CountRows(const Table& table, Test test) {
    return static_cast<int>(std::ranges::count_if(table, test));
}

inline int RivalWins() {
    const auto& wins = RivalManager::GetInstance().rival_win_num_;
    // Starts from an int 0, so the sum is an int and an empty list gives 0.
    return std::accumulate(wins.begin(), wins.end(), 0);
}

}  // namespace shorthand
}  // namespace game

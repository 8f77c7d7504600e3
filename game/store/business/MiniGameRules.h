#pragma once

#include "game/Prelude.h"

#include <vector>

namespace game {
class CustomerData;
class ItemData;
}  // namespace game

/// The game of pairing products that each regular offers once: who offers it, how hard it is, what it pays.
namespace game::MiniGameRules {

struct LevelData {
    int fieldWidth_, fieldHeight_;
    int gameTime_;  // in frames
    Text name_;
    int hint_;
    int singleFreq_;  // of every four groups of four tiles, so many are two different pairs
    int item_;        // treasures
    int ideaMax_, ideaPerfect_;

    constexpr int TileNum() const { return fieldWidth_ * fieldHeight_; }
    /// For so many tiles that were removed. It rises slowly at first.
    int GetIdeaScore(int removed) const;
    /// For not playing.
    constexpr int DefaultIdea() const { return ideaMax_ / 4; }
};

const LevelData& GetLevel(const CustomerData& customer);
/// Enough kinds were found for the customer's board.
bool HasProducts(const CustomerData& customer);
bool CanPlay(const CustomerData& customer);

/// One product for each kind of tile that the player's finds allow, mixed. Those that look alike are one
/// kind.
std::vector<int> PickProducts();
/// What the treasures hold, mixed.
std::vector<ItemData*> PickItems();
void Reward(CustomerData& customer, int ideas, const std::vector<ItemData*>& items, bool perfect);

}  // namespace game::MiniGameRules

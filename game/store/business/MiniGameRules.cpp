/*
 * Decides whether a customer offers the pairing game, picks the products and items for its board,
 * and pays out the result. The customer's level selects a row of a fixed table, and the found
 * products, grouped into kinds, must suffice for that row's board. Reward sets the flag that makes
 * CanPlay refuse the same customer afterwards.
 */
#include "game/store/business/MiniGameRules.h"

#include "base/types/Graph.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/Finds.h"

namespace game::MiniGameRules {
namespace {

using Define::MINIGAME_IDEA_MAX, Define::MINIGAME_IDEA_PERFECT;
// The boards have 36, 42, 56 and 64 tiles. The last two levels share their idea limits and differ
// only in height and name.
constexpr LevelData kLevels[] = {
    {6, 6, 900, u"やさしいﾚﾍﾞﾙ", 3, 1, 1, MINIGAME_IDEA_MAX[0], MINIGAME_IDEA_PERFECT[0]},
    {7, 6, 900, u"ふつうﾚﾍﾞﾙ", 2, 2, 3, MINIGAME_IDEA_MAX[1], MINIGAME_IDEA_PERFECT[1]},
    {8, 7, 900, u"つよいﾚﾍﾞﾙ", 1, 2, 5, MINIGAME_IDEA_MAX[2], MINIGAME_IDEA_PERFECT[2]},
    {8, 8, 900, u"最強ﾚﾍﾞﾙ", 1, 2, 5, MINIGAME_IDEA_MAX[2], MINIGAME_IDEA_PERFECT[2]},
};

/// The found products of each kind.
std::vector<std::vector<const ProductData*>> FoundKinds() {
    std::vector<std::vector<const ProductData*>> kinds;
    for (const ProductData& product : Data::productData) {
        if (!PlayerData::GetInstance().product_find.at(static_cast<std::size_t>(product.id_))) continue;
        // Group -1 means that a product resembles no other, so it always opens a kind of its own,
        // even when the search has matched an earlier -1. Groups 2, -1, 2, -1 thus give three
        // kinds. A new kind gets its product at once, which keeps front() valid.
        const auto kind = std::ranges::find(kinds, product.minigameGroup_,
                                            [](const auto& alike) { return alike.front()->minigameGroup_; });
        (product.minigameGroup_ == -1 || kind == kinds.end() ? kinds.emplace_back() : *kind)
            .push_back(&product);
    }
    return kinds;
}

}  // namespace

int LevelData::GetIdeaScore(int removed) const {
    return Graph::Easing(1, ideaMax_, TileNum(), removed, -50);
}

// Levels outside the table are clamped: 0 gets the easiest board, 9 the hardest.
const LevelData& GetLevel(const CustomerData& customer) {
    return kLevels[std::clamp<int>(customer.minigameLevel_, 1, std::size(kLevels)) - 1];
}

// One kind per pair of tiles: the 36 tiles of the first level need 18 kinds, the 64 of the last
// need 32. Products that look alike count once.
bool HasProducts(const CustomerData& customer) {
    return std::ssize(FoundKinds()) >= (GetLevel(customer).TileNum() + 1) / 2;
}

// The level is tested here because GetLevel would turn 0 into the easiest board. HasProducts comes
// last, as it goes through all products.
bool CanPlay(const CustomerData& customer) {
    return PlayerData::GetInstance().flg_game.Has(PlayerData::GAME_MINIGAME_ENABLE) &&
           customer.minigameLevel_ >= 1 && customer.Check2(CustomerData::FLAG2_FIRST_VISIT) &&
           customer.IsRegular() && !customer.Check2(CustomerData::FLAG2_MINIGAME_PLAYED) &&
           HasProducts(customer);
}

// No two of the ids come from the same kind, so tiles with different ids can be told apart.
std::vector<int> PickProducts() {
    std::vector<int> ids;
    for (const auto& alike : FoundKinds())
        ids.push_back(IListExtension::Random(alike)->id_);
    MyExtensions::Shuffle(ids);
    return ids;
}

std::vector<ItemData*> PickItems() {
    std::vector<ItemData*> items = RecordsOf(Data::itemData, [](const ItemData& item) {
        return item.itemType_ == ItemData::ITEMTYPE::FOR_PRODUCT &&
               PlayerData::GetInstance().item_find.at(static_cast<std::size_t>(item.id_));
    });
    MyExtensions::Shuffle(items);
    return items;
}

// The game counts as played whether or not it was perfect.
void Reward(CustomerData& customer, int ideas, const std::vector<ItemData*>& items, bool perfect) {
    AppData::AddIdea(ideas, true);
    for (const ItemData* item : items)
        Finds::ReceiveItem(item->id_, 1);
    customer.SetFlag2(CustomerData::FLAG2_MINIGAME_PLAYED);
    if (perfect) customer.SetFlag2(CustomerData::FLAG2_MINIGAME_PERFECT);
}

}  // namespace game::MiniGameRules

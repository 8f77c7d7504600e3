// What a player does to the store that is shown, without the screens, and what must hold of its people.
#pragma once

#include "framework/core/TfFormBase.h"
#include "game/data/Data.h"
#include "game/shell/Screens.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/Customer.h"
#include "game/store/people/HumanManager.h"
#include "game/store/people/Vehicle.h"

#include <string>
#include <vector>

namespace support::store {

constexpr int kShelf = 440, kBigShelf = 442, kBaskets = 420, kCopier = 422, kEatIn = 425, kBench = 504,
              kVendingMachine = 505;

game::GameMap& Map();
/// Null when the rules of building don't allow it there. Rotation -1: the model's own.
game::Building* Place(int modelId, const tarvex::Location& cell, int rotation = -1);
/// The first cell, row by row, that takes it.
game::Building& PlaceAnywhere(int modelId);
bool Move(game::Building& building, const tarvex::Location& to);
void Demolish(game::Building& building);
/// These products, slot by slot, with full stock.
void Sell(game::Building& shelf, const std::vector<int>& products);
/// All that is known and fits it.
void SellAnything(game::Building& shelf);
/// To just before that hour of this month, or of the next when it has passed, begins.
int StepsUntilHour(int hour);
/// One that heads for the player's store.
port::Ref<game::Customer> Invite(int customerId = 0);

/// Describes the first place in a queue, use point or reservation that is held for somebody who isn't after
/// it.
std::string FindGhost();
std::string Describe(const game::Human& human);

/// Notes the screens of a kind that are asked for while it lives, and opens none, or a blank form.
template <class Screen>
class Opened : public std::vector<Screen> {
  public:
    explicit Opened(bool blankForm = false) : real_(game::screens::factory<Screen>) {
        game::screens::factory<Screen> = [this, blankForm](const Screen& screen) {
            this->push_back(screen);
            return blankForm ? port::Make<game::TfFormBase>(game::FormStyles::Dialog) : nullptr;
        };
    }
    Opened(const Opened&) = delete;
    Opened& operator=(const Opened&) = delete;
    ~Opened() { game::screens::factory<Screen> = real_; }

  private:
    std::function<port::Ref<tarvex::framework::TfFormBase>(const Screen&)> real_;
};

}  // namespace support::store

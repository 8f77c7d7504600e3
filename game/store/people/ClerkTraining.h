#pragma once

#include "game/Prelude.h"

#include <span>

namespace game {

class Clerk;
class ClerkData;

/// Levels that are bought with K points, and the plan for the points that each level brings.
namespace ClerkTraining {

/// In rain and snow the levels that are bought are given a second time, for nothing.
bool IsDoubled(const ClerkData& clerk);
/// How many can be bought at once; at least 1.
int GetLimit(const ClerkData& clerk);
int GetCost(const ClerkData& clerk, int levels);
/// Takes the price, which the caller has seen to be there. Returns how often Raise is to give the levels.
int Buy(const ClerkData& clerk, int levels);
/// As far as there is room. What experience it has towards the next level stays.
void Raise(Clerk& clerk, int levels);

/// The cleaning drill is used up, and has taught them so much.
void FinishDrill(std::span<const Weak<Clerk>> clerks, int exp);

int GetPointLeft(const ClerkData& clerk);
/// The plan leaves room under the parameter's cap. An aura doesn't count.
bool HasRoom(const ClerkData& clerk, int param);

}  // namespace ClerkTraining
}  // namespace game

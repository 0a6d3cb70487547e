#pragma once

#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

// Calculates how much of a base has been built.
namespace Zendrik::Game {

// Returns the part as a percentage of the whole, rounded to the nearest integer: 1 of 8 gives 12, because halves are
// rounded to the even number. Returns 0 if the whole is 0.
int ToPercent(int part, int whole);
int GetPercentComplete(Shared::IUser& user, const Shared::BuilderDescription& builder);

// A weapon that the player can make in the workshop while building a base.
struct WeaponStep {
  const Shared::BuildingData* Weapon;
  int Percent;  // how much of the base has to be built first
};
// Returns the weapons of a base in the order in which they come.
std::vector<WeaponStep> GetWeaponSteps(Shared::IUser& user, const Shared::BuilderDescription& builder);

}  // namespace Zendrik::Game

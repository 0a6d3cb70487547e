#pragma once

#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

// How far a base has been built, in whole percent.
namespace Zendrik::Game {

// Halves go to the even neighbour. 0 of nothing.
int ToPercent(int part, int whole);
// Counts the upgrades of each building, and its last grade once more.
int GetPercentComplete(Shared::IUser& user, const Shared::BuilderDescription& builder);

// A weapon that the base leads to.
struct WeaponStep {
  const Shared::BuildingData* Weapon;
  int Percent;  // of the buildings that come before it
};
std::vector<WeaponStep> GetWeaponSteps(Shared::IUser& user, const Shared::BuilderDescription& builder);

}  // namespace Zendrik::Game

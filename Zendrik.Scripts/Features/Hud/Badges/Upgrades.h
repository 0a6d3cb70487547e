#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"

// What makes the player stronger.
namespace Zendrik::Game {

// The upgrades that they can pay for now. While a weapon waits in the workshop, its alone.
int CountBaseUpgrades(Shared::IUser& user);
// But for the weapon's.
int CountGearUpgrades(Shared::IUser& user);
// Whether nothing is left, at any price.
bool HasAllUpgrades(Shared::IUser& user);

// What to do after a defeat, for more power: the first of these that is possible.
enum class PowerAdvice { Gear, Base, Supplies, None };
PowerAdvice AdviceForPower(Shared::IUser& user);

}  // namespace Zendrik::Game

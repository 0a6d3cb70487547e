#pragma once

#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Game {

// The player gets a reward for the first friend who has used the player's link, for the second, and so on.
// InvitationSteps returns the actions that give these rewards, and StepsTakenOf returns how many the player has got.
std::vector<const Shared::ActionDescription*> InvitationSteps(const Shared::IUser& user);
Shared::ICounterData& StepsTakenOf(Shared::IUser& user);

}  // namespace Zendrik::Game

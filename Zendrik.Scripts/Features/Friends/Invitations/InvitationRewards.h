#pragma once

#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Game {

// The actions of the track that pays for friends who come through the player's link, and how many have been made.
std::vector<const Shared::ActionDescription*> InvitationSteps(const Shared::IUser& user);
Shared::ICounterData& StepsTakenOf(Shared::IUser& user);

}  // namespace Zendrik::Game

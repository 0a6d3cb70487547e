/*
 * Reads whether the player's current base counts as seen, and marks it as seen through an action
 * from the metadata.
 */
#include "Zendrik.Scripts/Features/Base/States/CurrentBuilderSeenProvider.h"

#include "Engine/Scopes/ServiceClass.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Game {

const Engine::Services<CurrentBuilderSeenProvider> services;

bool CurrentBuilderSeenProvider::SeenState() const {
  return Shared::GetCurrentBuilder(_user).IsSeen.Value();
}

// A base already seen ends the test before the action is made. A failed action gives false too.
bool CurrentBuilderSeenProvider::TryMakeSeen() {
  return !SeenState() && _user.Metadata().Actions.Get("set_builder_seen_reward").Make(_user).IsRight();
}

}  // namespace Zendrik::Game

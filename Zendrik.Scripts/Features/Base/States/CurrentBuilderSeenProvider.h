#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Game {

// Remembers whether the player has already visited their current base.
class CurrentBuilderSeenProvider {
 public:
  explicit CurrentBuilderSeenProvider(Shared::IUser& user) : _user(user) {}

  bool SeenState() const;
  // Remembers the player's visit. Returns false if the player had visited the base before.
  bool TryMakeSeen();

 private:
  Shared::IUser& _user;
};

}  // namespace Zendrik::Game

#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Game {

// Whether the player has been to their current base.
class CurrentBuilderSeenProvider {
 public:
  explicit CurrentBuilderSeenProvider(Shared::IUser& user) : _user(user) {}

  bool SeenState() const;
  // False when it was seen before.
  bool TryMakeSeen();

 private:
  Shared::IUser& _user;
};

}  // namespace Zendrik::Game

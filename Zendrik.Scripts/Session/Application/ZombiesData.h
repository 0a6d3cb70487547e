#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Framework/Collections/OrderedMap.h"
#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Fields/Fields.h"

namespace Zendrik::Game {

// Remembers on this device which enemies the player has met on the board. The id of an enemy is the key of the template
// by which the enemy is shown.
class ZombiesData {
 public:
  struct Stored {
    std::vector<std::string> ShownZombies;
    Framework::OrderedMap<std::string, std::string> SavedBosses;  // the boss of each path, by the path's id

    static constexpr Framework::Members<&Stored::ShownZombies, &Stored::SavedBosses> DeclareFields;
  };

  Stored Memory;
  // Raised when `Memory` has changed and must be saved.
  Framework::Event<> OnChanged;

  // Returns true if the player hasn't met this enemy yet.
  bool IsFirstZombie(std::string_view id) const;
  void AddShownZombie(std::string_view id);
  const std::string* TryGetSavedBoss(const std::string& pathId) const;
  void SaveBoss(const std::string& pathId, std::string_view id);
  void ForgetBoss(const std::string& pathId);
};

}  // namespace Zendrik::Game

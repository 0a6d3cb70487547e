#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Framework/Collections/OrderedMap.h"
#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Fields/Fields.h"

namespace Zendrik::Game {

// Remembers on this device which enemies the camera has introduced on the board, and how bosses look. The id of an
// enemy is the key of the template by which the enemy is shown.
class ZombiesData {
 public:
  struct Stored {
    std::vector<std::string> ShownZombies;
    Framework::OrderedMap<std::string, std::string> SavedBosses;  // by the path's id, until the boss is killed

    static constexpr Framework::Members<&Stored::ShownZombies, &Stored::SavedBosses> DeclareFields;
  };

  Stored Memory;
  // Raised when `Memory` has changed and must be saved.
  Framework::Event<> OnChanged;

  // Returns true if the camera hasn't introduced this enemy yet.
  bool IsFirstZombie(std::string_view id) const;
  void AddShownZombie(std::string_view id);
  const std::string* TryGetSavedBoss(const std::string& pathId) const;
  void SaveBoss(const std::string& pathId, std::string_view id);
  void ForgetBoss(const std::string& pathId);
};

}  // namespace Zendrik::Game

#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Framework/Collections/OrderedMap.h"
#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Fields/Fields.h"

namespace Zendrik::Game {

// What this device remembers of the board's enemies, each by the key of its look's template.
class ZombiesData {
 public:
  struct Stored {
    std::vector<std::string> ShownZombies;
    Framework::OrderedMap<std::string, std::string> SavedBosses;  // by the id of their path

    static constexpr Framework::Members<&Stored::ShownZombies, &Stored::SavedBosses> DeclareFields;
  };

  Stored Memory;
  Framework::Event<> OnChanged;

  bool IsFirstZombie(std::string_view id) const;
  void AddShownZombie(std::string_view id);
  // Null for none.
  const std::string* TryGetSavedBoss(const std::string& pathId) const;
  void SaveBoss(const std::string& pathId, std::string_view id);
  void ForgetBoss(const std::string& pathId);
};

}  // namespace Zendrik::Game

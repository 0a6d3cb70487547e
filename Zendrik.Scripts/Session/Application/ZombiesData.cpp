#include "Zendrik.Scripts/Session/Application/ZombiesData.h"

#include <algorithm>
#include <utility>

namespace Zendrik::Game {

bool ZombiesData::IsFirstZombie(std::string_view id) const {
  return std::ranges::find(Memory.ShownZombies, id) == Memory.ShownZombies.end();
}

void ZombiesData::AddShownZombie(std::string_view id) {
  if (!IsFirstZombie(id)) return;
  Memory.ShownZombies.emplace_back(id);
  OnChanged.Raise();
}

const std::string* ZombiesData::TryGetSavedBoss(const std::string& pathId) const {
  return Memory.SavedBosses.Find(pathId);
}

void ZombiesData::SaveBoss(const std::string& pathId, std::string_view id) {
  Memory.SavedBosses.Set(pathId, std::string(id));
  OnChanged.Raise();
}

// Only a boss that has beaten the player stays remembered, so that it looks the same when it comes again.
void ZombiesData::ForgetBoss(const std::string& pathId) {
  if (!TryGetSavedBoss(pathId)) return;

  // An OrderedMap can't remove an entry, so a new one is made from all the others.
  const auto before = std::exchange(Memory.SavedBosses, {});
  for (const auto& [path, boss] : before) {
    if (path != pathId) Memory.SavedBosses.Set(path, boss);
  }
  OnChanged.Raise();
}

}  // namespace Zendrik::Game

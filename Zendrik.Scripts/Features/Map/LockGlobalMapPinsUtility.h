#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

namespace Zendrik::Game {

// Lets a lesson decide which locations and bases the player can tap on the map.
class LockGlobalMapPinsUtility {
 public:
  bool IsLockPin(const std::string& pathId) const { return _availablePins && !_availablePins->contains(pathId); }
  bool IsLockBuilder(const std::string& id) const { return _availableBuilders && !_availableBuilders->contains(id); }

  // Pins are locations, and builders are bases. A second call adds its ids to those of the first.
  void LockPins(const std::vector<std::string>& allowed) { Lock(_availablePins, allowed); }
  void LockBuilders(const std::vector<std::string>& allowed) { Lock(_availableBuilders, allowed); }
  void UnlockPins() { _availablePins.reset(); }
  void UnlockBuilders() { _availableBuilders.reset(); }

 private:
  // The ids of what can be tapped, or std::nullopt while everything can be tapped.
  using Available = std::optional<std::set<std::string>>;

  static void Lock(Available& available, const std::vector<std::string>& allowed) {
    if (!available) available.emplace();
    available->insert(allowed.begin(), allowed.end());
  }

  Available _availablePins, _availableBuilders;
};

}  // namespace Zendrik::Game

#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

namespace Zendrik::Game {

// Lets a story line leave only some of the locations and bases of the map to be tapped. A service of the session.
class LockGlobalMapPinsUtility {
 public:
  bool IsLockPin(const std::string& pathId) const { return _availablePins && !_availablePins->contains(pathId); }
  bool IsLockBuilder(const std::string& id) const { return _availableBuilders && !_availableBuilders->contains(id); }

  // What earlier calls have excluded stays free.
  void LockPins(const std::vector<std::string>& excluded) { Lock(_availablePins, excluded); }
  void LockBuilders(const std::vector<std::string>& excluded) { Lock(_availableBuilders, excluded); }
  void UnlockPins() { _availablePins.reset(); }
  void UnlockBuilders() { _availableBuilders.reset(); }

 private:
  using Available = std::optional<std::set<std::string>>;

  static void Lock(Available& available, const std::vector<std::string>& excluded) {
    (available ? *available : available.emplace()).insert(excluded.begin(), excluded.end());
  }

  Available _availablePins, _availableBuilders;
};

}  // namespace Zendrik::Game

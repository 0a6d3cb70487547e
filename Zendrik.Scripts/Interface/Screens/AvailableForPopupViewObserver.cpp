/*
 * Collects the screens that hold popups back, and answers whether one may come up now. A screen is
 * known by its address; its type serves only for the names in the list. Nothing is cached, so each
 * question is answered from the current state.
 */
#include "Zendrik.Scripts/Interface/Screens/AvailableForPopupViewObserver.h"

#include <algorithm>

#include "Orvane.Framework/Text/TypeName.h"
#include "Zendrik.Scripts/Session/Running/Presence.h"

namespace Zendrik::Game {

bool AvailableForPopupViewObserver::IsAvailableForPopup() const {
  return _blockers.empty() && !ManualBlockFlag.Value() && IsPlayerHere();
}

std::vector<std::string> AvailableForPopupViewObserver::GetBlockersList() const {
  std::vector<std::string> names;  // of the screens that keep popups from coming up by themselves
  for (const Blocker& blocker : _blockers) {
    std::string name = Framework::TypeName(*blocker.Type);
    // Two blockers of one class give one name, so the result can be shorter than _blockers.
    if (std::ranges::find(names, name) == names.end()) names.push_back(std::move(name));
  }
  return names;
}

void AvailableForPopupViewObserver::AddBlocker(const void* screen, const std::type_info& type) {
  // A screen added twice has one entry, so a single RemoveBlocker frees it.
  const bool isKnown = std::ranges::find(_blockers, screen, &Blocker::Screen) != _blockers.end();
  if (!isKnown) _blockers.push_back({screen, &type});
}

void AvailableForPopupViewObserver::RemoveBlocker(const void* screen) {
  std::erase_if(_blockers, [&](const Blocker& blocker) { return blocker.Screen == screen; });
}

void AvailableForPopupViewObserver::Dispose() {
  _blockers.clear();
  ManualBlockFlag.Clear();
}

}  // namespace Zendrik::Game

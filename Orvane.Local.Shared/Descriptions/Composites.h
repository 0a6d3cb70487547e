#pragma once

#include <vector>

// Searches in trees of rewards, requirements, amounts, prices or their results: whatever has a ForEachChild. They go
// depth first, a node before its children.
//
//   if (Exists<RandomBossReward>(*tile.Pass)) ...
//   ForEach<ICounterAwardResult>(made.AwardResult(), [](const ICounterAwardResult& changed) { ... });
namespace Zendrik::Shared {

template <class TNeed, class T, class Action>
void ForEach(const T& element, Action&& action) {
  if (const auto* match = dynamic_cast<const TNeed*>(&element)) action(*match);
  element.ForEachChild([&](const auto& child) { ForEach<TNeed>(child, action); });
}

// The first match that the filter accepts, or null.
template <class TNeed, class T, class Filter>
const TNeed* TryGet(const T& element, Filter&& filter) {
  const auto* found = dynamic_cast<const TNeed*>(&element);
  if (found && filter(*found)) return found;
  found = nullptr;
  element.ForEachChild([&](const auto& child) {
    if (!found) found = TryGet<TNeed>(child, filter);
  });
  return found;
}

template <class TNeed, class T>
const TNeed* TryGet(const T& element) {
  return TryGet<TNeed>(element, [](const TNeed&) { return true; });
}

template <class TNeed, class T>
bool Exists(const T& element) {
  return TryGet<TNeed>(element) != nullptr;
}

template <class TNeed, class T>
std::vector<const TNeed*> GetOfType(const T& element) {
  std::vector<const TNeed*> matches;
  ForEach<TNeed>(element, [&](const TNeed& match) { matches.push_back(&match); });
  return matches;
}

}  // namespace Zendrik::Shared

#pragma once

#include <vector>

// Searches for all elements of one type, TNeed, in a tree of rewards, requirements, amounts, prices or their results.
// For example, the reward of an action often consists of several other rewards. The element at the top is looked at
// first, and each element before its children.
//
//   if (Exists<RandomBossReward>(*tile.Pass)) ...
//   ForEach<ICounterAwardResult>(*made.AsRight().AwardResult, [](const ICounterAwardResult& changed) { ... });
namespace Zendrik::Shared {

template <class TNeed, class T, class Action>
void ForEach(const T& element, Action&& action) {
  if (const auto* match = dynamic_cast<const TNeed*>(&element)) action(*match);
  element.ForEachChild([&](const auto& child) { ForEach<TNeed>(child, action); });
}

// Returns the first part, from the top, that the filter accepts, or null.
template <class TNeed, class T, class Filter>
const TNeed* TryGet(const T& element, Filter&& filter) {
  const auto* const match = dynamic_cast<const TNeed*>(&element);
  if (match && filter(*match)) return match;

  const TNeed* found = nullptr;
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

/*
 * Combines the registered filters into one, which accepts a type only if each of them does.
 */
#include "Zendrik.Scripts/Interface/Popups/StatePopupFilter.h"

#include <algorithm>

namespace Zendrik::Game {
namespace {

const Services<CompositeSceneStateDependenceFilter> services;

}  // namespace

void CompositeSceneStateDependenceFilter::RemoveFilter(const IUISceneStateDependenceFilter& filter) {
  // Erases only the first match by address, so a filter added twice needs two calls.
  if (const auto found = std::ranges::find(_filters, &filter); found != _filters.end()) _filters.erase(found);
}

bool CompositeSceneStateDependenceFilter::CanHandle(const std::type_info& type) const {
  // True when the list is empty.
  return std::ranges::all_of(_filters, [&](const auto* filter) { return filter->CanHandle(type); });
}

}  // namespace Zendrik::Game

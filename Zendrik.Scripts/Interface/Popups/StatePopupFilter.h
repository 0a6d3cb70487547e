#pragma once

#include <vector>

#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

using IUISceneStateDependenceFilter = IUIStatePopupFilter;

// Game states open and close some screens by themselves. During the tutorial, a step can forbid that by a filter. This
// class asks all filters that are active: a screen is opened or closed only if all of them allow it.
class CompositeSceneStateDependenceFilter : public IUIStatePopupFilter {
 public:
  // Adds a filter. Call RemoveFilter before you destroy the filter.
  void AddFilter(const IUISceneStateDependenceFilter& filter) { _filters.push_back(&filter); }
  void RemoveFilter(const IUISceneStateDependenceFilter& filter);

  bool CanHandle(const std::type_info& type) const override;

 private:
  std::vector<const IUISceneStateDependenceFilter*> _filters;
};

}  // namespace Zendrik::Game

#pragma once

#include <vector>

#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

using IUISceneStateDependenceFilter = IUIStatePopupFilter;

// Game states open and close some screens by themselves. A step of a lesson can forbid that by a filter.
class CompositeSceneStateDependenceFilter : public IUIStatePopupFilter {
 public:
  // Call RemoveFilter before you destroy the filter.
  void AddFilter(const IUISceneStateDependenceFilter& filter) { _filters.push_back(&filter); }
  void RemoveFilter(const IUISceneStateDependenceFilter& filter);

  bool CanHandle(const std::type_info& type) const override;

 private:
  std::vector<const IUISceneStateDependenceFilter*> _filters;
};

}  // namespace Zendrik::Game

#pragma once

#include <vector>

#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

using IUISceneStateDependenceFilter = IUIStatePopupFilter;

// Lets a game state open or close a screen only if all the filters do that the steps of a story have added. A filter is
// removed before it ends, once for each time that it was added.
class CompositeSceneStateDependenceFilter : public IUIStatePopupFilter {
 public:
  void AddFilter(const IUISceneStateDependenceFilter& filter) { _filters.push_back(&filter); }
  void RemoveFilter(const IUISceneStateDependenceFilter& filter);

  bool CanHandle(const std::type_info& type) const override;

 private:
  std::vector<const IUISceneStateDependenceFilter*> _filters;
};

}  // namespace Zendrik::Game

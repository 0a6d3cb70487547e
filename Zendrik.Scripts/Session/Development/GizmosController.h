#pragma once

#include <string>
#include <vector>

namespace Zendrik::Game {

// Draws gizmos: lines and marks in a scene that help developers.
class IGizmosDrawer {
 public:
  virtual ~IGizmosDrawer() = default;
  virtual std::string Name() const = 0;
  virtual void DrawGizmos() = 0;
};

// The game itself never calls the drawers. A drawer must be removed before it is destroyed.
class GizmosController {
 public:
  struct GizmosDrawerWrapper {
    IGizmosDrawer* GizmosDrawer;
    bool IsActive = true;
  };

  void AddGizmosDrawer(IGizmosDrawer& drawer) { _gizmosDrawers.push_back({&drawer}); }
  void RemoveGizmosDrawer(const IGizmosDrawer* drawer) {
    std::erase_if(_gizmosDrawers, [&](const GizmosDrawerWrapper& each) { return each.GizmosDrawer == drawer; });
  }
  std::vector<GizmosDrawerWrapper>& Drawers() { return _gizmosDrawers; }

 private:
  std::vector<GizmosDrawerWrapper> _gizmosDrawers;
};

}  // namespace Zendrik::Game

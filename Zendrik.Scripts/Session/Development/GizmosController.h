#pragma once

#include <string>
#include <vector>

namespace Zendrik::Game {

// Draws lines and marks into a scene for developers.
class IGizmosDrawer {
 public:
  virtual ~IGizmosDrawer() = default;
  virtual std::string Name() const = 0;
  virtual void DrawGizmos() = 0;
};

// Knows the drawers that there are, for a tool to call; the game calls none. A drawer is removed before it goes.
class GizmosController {
 public:
  struct GizmosDrawerWrapper {
    IGizmosDrawer* GizmosDrawer;
    bool IsActive = true;
  };

  void AddGizmosDrawer(IGizmosDrawer& drawer) { _gizmosDrawers.push_back({&drawer}); }
  // As often as it was added.
  void RemoveGizmosDrawer(const IGizmosDrawer* drawer) {
    std::erase_if(_gizmosDrawers, [&](const GizmosDrawerWrapper& each) { return each.GizmosDrawer == drawer; });
  }
  std::vector<GizmosDrawerWrapper>& Drawers() { return _gizmosDrawers; }

 private:
  std::vector<GizmosDrawerWrapper> _gizmosDrawers;
};

}  // namespace Zendrik::Game

#pragma once

#include "Engine/Input/EventSystem.h"
#include "Engine/Interface/Rectangle.h"

namespace Engine {

// Finds what a finger touches on the canvas of the same object: graphics with `RaycastTarget`, and widgets and scroll
// views, which can be touched anywhere in their rectangles. If an object further below has a raycaster of its own, this
// raycaster leaves out that object and all that lies in it.
//
// A search runs in every frame in which a finger moves, so it allocates no memory.
class GraphicRaycaster : public Raycaster {
 public:
  void Raycast(Vector2 screenPosition, std::vector<PointerHit>& hits) override;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDestroyed() override;

 protected:
  // Override this to return false for objects that the finger should ignore. What lies behind them is then touched.
  virtual bool Accepts(const Object& /*object*/) const { return true; }

 private:
  struct Probe;
  void Search(const Rectangle& rectangle, Probe probe, std::vector<PointerHit>& hits) const;
};

}  // namespace Engine

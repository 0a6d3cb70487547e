#pragma once

#include "Engine/Input/EventSystem.h"
#include "Engine/Interface/Rectangle.h"

namespace Engine {

// Finds what a finger touches on the canvas of the same object: graphics with `RaycastTarget`, and the whole rectangles
// of widgets and scroll views. A canvas further below is left out if it has a raycaster of its own. This class runs in
// every frame, so it allocates no memory.
class GraphicRaycaster : public Raycaster {
 public:
  void Raycast(Vector2 screenPosition, std::vector<PointerHit>& hits) override;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDestroyed() override;

 protected:
  // Called for each object under the finger. If it returns false, the finger goes through the object.
  virtual bool Accepts(const Object& /*object*/) const { return true; }

 private:
  struct Probe;
  void Search(const Rectangle& rectangle, Probe probe, std::vector<PointerHit>& hits) const;
};

}  // namespace Engine

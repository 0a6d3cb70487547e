#pragma once

#include "Engine/Input/EventSystem.h"
#include "Engine/Interface/Rectangle.h"

namespace Engine {

// Stands beside a canvas and finds what lies below it, down to the canvases that have a raycaster of their own:
// graphics that are raycast targets, and the rectangles of widgets and scroll views. Nothing is allocated.
class GraphicRaycaster : public Raycaster {
 public:
  void Raycast(Vector2 screenPosition, std::vector<PointerHit>& hits) override;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDestroyed() override;

 protected:
  // Asked for each object that is hit; one that is refused is not there for the finger.
  virtual bool Accepts(const Object& /*object*/) const { return true; }

 private:
  struct Probe;
  void Search(const Rectangle& rectangle, Probe probe, std::vector<PointerHit>& hits) const;
};

}  // namespace Engine

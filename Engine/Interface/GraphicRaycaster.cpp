#include "Engine/Interface/GraphicRaycaster.h"

#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Graphic.h"
#include "Engine/Rendering/Camera.h"

namespace Engine {
namespace {

const Register<GraphicRaycaster> classes;

}  // namespace

// Collects what decides whether the finger touches an object: where the finger is, and what the object inherits from
// the objects above it, such as a mask that hides it.
struct GraphicRaycaster::Probe {
  Vector2 Position;
  int SortingOrder = 0;
  bool IsMasked = false;      // a mask hides what is at this place
  bool IsLetThrough = false;  // a CanvasGroup lets the finger through
  bool IsHidden = false;      // a canvas is disabled

  // Adds what the canvas and the CanvasGroup on the rectangle's object decide.
  void InheritFrom(const Rectangle& rectangle) {
    const Rectangle::KnownComponents& components = rectangle.Components;
    if (components.Canvas) {
      if (!components.Canvas->IsEnabled()) IsHidden = true;
      const bool hasOwnOrder = components.Canvas->OverrideSorting || components.Canvas->IsRoot();
      if (hasOwnOrder) {
        SortingOrder = components.Canvas->SortingOrder;
        IsMasked = false;  // masks above have no effect on such a canvas
      }
    }
    if (components.Group) {
      // The finger goes through if this group or one above it lets it through.
      const bool isLetThroughAbove = IsLetThrough && !components.Group->IgnoreParentGroups;
      IsLetThrough = isLetThroughAbove || !components.Group->BlocksRaycasts;
    }
  }

  // Call this after the rectangle itself was checked, because a mask hides only the objects below it.
  void InheritMaskOf(const Rectangle& rectangle) {
    if (!rectangle.Components.Mask || IsMasked) return;
    const Rect visible = rectangle.Components.Mask->Padding.Inside(rectangle.Area());
    IsMasked = !visible.Contains(rectangle.ScreenToLocal(Position));
  }

  void InheritDownTo(const Rectangle* rectangle) {
    if (!rectangle) return;
    InheritDownTo(rectangle->Parent());
    InheritFrom(*rectangle);
    InheritMaskOf(*rectangle);
  }
};

void GraphicRaycaster::OnCreated() {
  Rectangle::Of(Owner()).Components.Raycaster = this;
}

void GraphicRaycaster::OnEnabled() {
  Raycaster::OnEnabled();
  Rectangle::Of(Owner()).Components.Raycaster = this;
}

void GraphicRaycaster::OnDestroyed() {
  Rectangle* const rectangle = Owner().Rectangle();
  if (rectangle && rectangle->Components.Raycaster == this) rectangle->Components.Raycaster = nullptr;
}

// Adds all objects of this canvas that are under the finger to `hits`.
void GraphicRaycaster::Raycast(Vector2 screenPosition, std::vector<PointerHit>& hits) {
  const Rectangle* const rectangle = Owner().Rectangle();
  if (!rectangle || !rectangle->Components.Canvas) return;
  Canvas& canvas = *rectangle->Components.Canvas;
  const Camera* const camera = canvas.EventCamera();
  if (canvas.IsInWorld() && !camera) return;  // nobody sees it

  const std::size_t first = hits.size();
  Probe probe{screenPosition};
  probe.InheritDownTo(rectangle->Parent());  // a mask or a CanvasGroup above this canvas may keep the finger out
  Search(*rectangle, probe, hits);
  if (!camera) return;

  // In the world, the finger touches the nearest thing. All objects of a canvas get the distance of the canvas. Among
  // them, the finger then touches the one that was drawn last, as on the screen.
  const float distance = Distance(camera->Owner().Position(), canvas.Root().Owner().Position());
  for (PointerHit& hit : std::span(hits).subspan(first)) {
    hit.IsInScene = true;
    hit.Distance = distance;
  }
}

void GraphicRaycaster::Search(const Rectangle& rectangle, Probe probe, std::vector<PointerHit>& hits) const {
  probe.InheritFrom(rectangle);
  if (probe.IsHidden) return;

  Object& object = rectangle.Owner();
  const Graphic* const graphic = rectangle.Components.Graphic;
  const bool isWidget = rectangle.Components.Selectable || rectangle.Components.ScrollView;
  const bool isTarget = isWidget || (graphic && graphic->RaycastTarget);
  const bool isMasked = probe.IsMasked && (!graphic || graphic->IsMaskable());
  if (isTarget && !probe.IsLetThrough && !isMasked) {  // a CanvasGroup may let the finger through
    const Vector2 local = rectangle.ScreenToLocal(probe.Position);
    const Rect area = graphic ? graphic->RaycastPadding.Around(rectangle.Area()) : rectangle.Area();
    const bool isHit = area.Contains(local) && (!graphic || graphic->IsHit(local));
    if (isHit && Accepts(object)) {
      hits.push_back({.Object = object,
                      .Raycaster = this,
                      .SortingOrder = probe.SortingOrder,
                      .WorldPosition = object.ToWorld().Point({local.X, local.Y, 0})});
    }
  }

  probe.InheritMaskOf(rectangle);  // only now, because a mask hides only what is below it
  for (const auto& child : object.Children()) {
    const Rectangle* const below = child->Rectangle();
    if (!below || !child->IsActiveInScene() || child->IsDestroyed()) continue;
    const bool hasOwnRaycaster = below->Components.Raycaster;  // which then searches there itself
    if (!hasOwnRaycaster) Search(*below, probe, hits);
  }
}

}  // namespace Engine

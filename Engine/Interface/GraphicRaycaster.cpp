#include "Engine/Interface/GraphicRaycaster.h"

#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Graphic.h"
#include "Engine/Rendering/Camera.h"

namespace Engine {
namespace {

const Register<GraphicRaycaster> classes;

}  // namespace

// The finger, as the objects above have handed it down.
struct GraphicRaycaster::Probe {
  Vector2 Position;
  int SortingOrder = 0;
  bool IsMasked = false, IsLetThrough = false, IsHidden = false;

  void Pass(const Rectangle& rectangle) {
    const Rectangle::Neighbours& beside = rectangle.Beside;
    if (beside.Canvas) {
      IsHidden |= !beside.Canvas->IsEnabled();
      if (beside.Canvas->OverrideSorting || beside.Canvas->IsRoot()) {
        SortingOrder = beside.Canvas->SortingOrder;
        IsMasked = false;
      }
    }
    if (beside.Group)
      IsLetThrough = (IsLetThrough && !beside.Group->IgnoreParentGroups) || !beside.Group->BlocksRaycasts;
  }
  void PassMask(const Rectangle& rectangle) {
    if (!rectangle.Beside.Mask || IsMasked) return;
    IsMasked = !rectangle.Beside.Mask->Padding.Inside(rectangle.Area()).Contains(rectangle.ScreenToLocal(Position));
  }
  void PassDownTo(const Rectangle* rectangle) {
    if (!rectangle) return;
    PassDownTo(rectangle->Parent());
    Pass(*rectangle);
    PassMask(*rectangle);
  }
};

void GraphicRaycaster::OnCreated() {
  Rectangle::Of(Owner()).Beside.Raycaster = this;
}

void GraphicRaycaster::OnEnabled() {
  Raycaster::OnEnabled();
  Rectangle::Of(Owner()).Beside.Raycaster = this;
}

void GraphicRaycaster::OnDestroyed() {
  Rectangle* const rectangle = Owner().Rectangle();
  if (rectangle && rectangle->Beside.Raycaster == this) rectangle->Beside.Raycaster = nullptr;
}

void GraphicRaycaster::Raycast(Vector2 screenPosition, std::vector<PointerHit>& hits) {
  const Rectangle* const rectangle = Owner().Rectangle();
  if (!rectangle || !rectangle->Beside.Canvas) return;
  Canvas& canvas = *rectangle->Beside.Canvas;
  const Camera* const camera = canvas.EventCamera();
  if (canvas.IsInWorld() && !camera) return;

  const std::size_t first = hits.size();
  Probe probe{screenPosition};
  probe.PassDownTo(rectangle->Parent());
  Search(*rectangle, probe, hits);
  if (!camera) return;
  // One distance for the whole canvas leaves the order within it to the tree.
  const float distance = Distance(camera->Owner().Position(), canvas.Root().Owner().Position());
  for (PointerHit& hit : std::span(hits).subspan(first)) {
    hit.IsInScene = true;
    hit.Distance = distance;
  }
}

void GraphicRaycaster::Search(const Rectangle& rectangle, Probe probe, std::vector<PointerHit>& hits) const {
  probe.Pass(rectangle);
  if (probe.IsHidden) return;
  Object& object = rectangle.Owner();
  const Graphic* const graphic = rectangle.Beside.Graphic;
  const bool isWidget = rectangle.Beside.Selectable || rectangle.Beside.ScrollView;
  const bool isMasked = probe.IsMasked && (!graphic || graphic->IsMaskable());
  if ((isWidget || (graphic && graphic->RaycastTarget)) && !probe.IsLetThrough && !isMasked) {
    const Vector2 local = rectangle.ScreenToLocal(probe.Position);
    const Rect area = graphic ? graphic->RaycastPadding.Around(rectangle.Area()) : rectangle.Area();
    if (area.Contains(local) && (!graphic || graphic->IsHit(local)) && Accepts(object)) {
      hits.push_back({.Object = object,
                      .Raycaster = this,
                      .SortingOrder = probe.SortingOrder,
                      .WorldPosition = object.ToWorld().Point({local.X, local.Y, 0})});
    }
  }
  probe.PassMask(rectangle);
  for (const auto& child : object.Children()) {
    const Rectangle* const below = child->Rectangle();
    if (below && child->IsActiveInScene() && !child->IsDestroyed() && !below->Beside.Raycaster) {
      Search(*below, probe, hits);
    }
  }
}

}  // namespace Engine

#include "Engine/Interface/Canvas.h"

#include <vector>

#include "Engine/Application/Screen.h"
#include "Engine/Interface/Layout.h"
#include "Engine/Objects/World.h"
#include "Engine/Rendering/Camera.h"

namespace Engine {
namespace {

const Register<Canvas, CanvasGroup, Mask> classes;

std::vector<Canvas*> activeCanvases;

int DepthOf(const Object& object) {
  return object.Parent() ? DepthOf(*object.Parent()) + 1 : 0;
}

}  // namespace

void Canvas::DeclareFields(Framework::Fields<Canvas> fields) {
  fields("SortingOrder", &Canvas::SortingOrder);
  fields("OverrideSorting", &Canvas::OverrideSorting);
  fields("Mode", &Canvas::Mode);
  fields("ReferenceSize", &Canvas::ReferenceSize);
  fields("ReferencePixelsPerUnit", &Canvas::ReferencePixelsPerUnit);
  fields("WorldCamera", &Canvas::WorldCamera);
  fields("PlaneDistance", &Canvas::PlaneDistance);
}

void CanvasGroup::DeclareFields(Framework::Fields<CanvasGroup> fields) {
  fields("Alpha", &CanvasGroup::Alpha);
  fields("Interactable", &CanvasGroup::Interactable);
  fields("BlocksRaycasts", &CanvasGroup::BlocksRaycasts);
  fields("IgnoreParentGroups", &CanvasGroup::IgnoreParentGroups);
}

void Mask::DeclareFields(Framework::Fields<Mask> fields) {
  fields("Padding", &Mask::Padding);
}

Canvas* Canvas::Above() const {
  for (const Object* above = Owner().Parent(); above; above = above->Parent()) {
    if (above->Rectangle() && above->Rectangle()->Components.Canvas) return above->Rectangle()->Components.Canvas;
  }
  return nullptr;
}

Canvas& Canvas::Root() {
  Canvas* const above = Above();
  return above ? above->Root() : *this;
}

Camera* Canvas::EventCamera() {
  const Canvas& root = Root();
  if (root.Mode != RenderMode::WorldSpace) return nullptr;
  return root.WorldCamera ? root.WorldCamera.Get() : Camera::Main();
}

void Canvas::OnCreated() {
  Enter(&Engine::Rectangle::KnownComponents::Canvas);
  Fit();
}

void Canvas::OnEnabled() {
  activeCanvases.push_back(this);
  Fit();
}

void Canvas::OnDisabled() {
  std::erase(activeCanvases, this);
}

void Canvas::OnDestroyed() {
  Leave(&Engine::Rectangle::KnownComponents::Canvas);
}

// Makes the canvas as large as the screen if it is shown there and lies in no other canvas. If this was so before, but
// isn't any more, gives the canvas its own size back.
void Canvas::Fit() {
  Engine::Rectangle& rectangle = Rectangle();
  auto& givenSize = rectangle._givenSize;  // width and height
  const bool coversScreen = Mode != RenderMode::WorldSpace && IsRoot();
  if (!coversScreen) {
    if (!rectangle._coversScreen) return;
    rectangle._coversScreen = false;
    _scaleFactor = 1;
    Owner().SetLocalScale(_ownScale);
    givenSize[0] = givenSize[1] = std::nullopt;
    return rectangle.UpdateArea();
  }

  // The reference size must fit into the screen in width and in height. If the screen has other proportions, the canvas
  // becomes wider or higher than the reference size.
  const Vector2 screen = Screen::Extent();
  const float scale = std::min(screen.X / ReferenceSize.X, screen.Y / ReferenceSize.Y);
  if (!(scale > 0)) return;  // the window is minimised and has no size
  const Vector2 size = screen / scale;
  const bool fitsAlready =
      rectangle._coversScreen && scale == _scaleFactor && givenSize[0] == size.X && givenSize[1] == size.Y;
  if (fitsAlready) return;

  if (!rectangle._coversScreen) _ownScale = Owner().Local().Scale;
  rectangle._coversScreen = true;
  _scaleFactor = scale;
  Owner().SetLocalScale({scale, scale, scale});
  givenSize[0] = size.X;
  givenSize[1] = size.Y;
  rectangle.UpdateArea();
}

void Canvas::UpdateAll() {
  for (Canvas* canvas : activeCanvases) canvas->Fit();
  Layout::RebuildDirty();
}

std::span<Canvas* const> Canvas::All() {
  return activeCanvases;
}

// The order is that of a list of all objects, from the top of the tree.
bool ComesBefore(const Object& first, const Object& second) {
  // Goes up from the deeper object until both are equally deep.
  const Object *a = &first, *b = &second;
  const int depthOfFirst = DepthOf(first), depthOfSecond = DepthOf(second);
  for (int depth = depthOfFirst; depth > depthOfSecond; --depth) a = a->Parent();
  for (int depth = depthOfSecond; depth > depthOfFirst; --depth) b = b->Parent();
  if (a == b) return depthOfFirst < depthOfSecond;  // one lies below the other, and the upper one comes first

  while (a->Parent() != b->Parent()) {
    a = a->Parent();
    b = b->Parent();
  }
  if (a->Scene() == b->Scene()) return a->SiblingIndex() < b->SiblingIndex();

  const auto& scenes = a->Scene()->InWorld().Scenes();
  const auto placeOfScene = [&](const Object* object) {
    return std::ranges::find(scenes, object->Scene(), &std::unique_ptr<Scene>::get);
  };
  return placeOfScene(a) < placeOfScene(b);
}

}  // namespace Engine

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
    if (above->Rectangle() && above->Rectangle()->Beside.Canvas) return above->Rectangle()->Beside.Canvas;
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
  Enter(&Engine::Rectangle::Neighbours::Canvas);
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
  Leave(&Engine::Rectangle::Neighbours::Canvas);
}

void Canvas::Fit() {
  Engine::Rectangle& rectangle = Rectangle();
  auto& given = rectangle._givenSize;
  if (Mode == RenderMode::WorldSpace || !IsRoot()) {
    if (!std::exchange(rectangle._coversScreen, false)) return;
    _scaleFactor = 1;
    Owner().SetLocalScale(_ownScale);
    given[0] = given[1] = std::nullopt;
    return rectangle.Apply();
  }
  const Vector2 screen = Screen::Extent();
  const float scale = std::min(screen.X / ReferenceSize.X, screen.Y / ReferenceSize.Y);
  if (!(scale > 0)) return;  // a window that has been minimised
  const Vector2 size = screen / scale;
  if (rectangle._coversScreen && scale == _scaleFactor && given[0] == size.X && given[1] == size.Y) return;
  if (!std::exchange(rectangle._coversScreen, true)) _ownScale = Owner().Local().Scale;
  _scaleFactor = scale;
  Owner().SetLocalScale({scale, scale, scale});
  given[0] = size.X;
  given[1] = size.Y;
  rectangle.Apply();
}

void Canvas::UpdateAll() {
  for (Canvas* canvas : activeCanvases) canvas->Fit();
  Layout::RebuildDirty();
}

std::span<Canvas* const> Canvas::All() {
  return activeCanvases;
}

bool ComesBefore(const Object& first, const Object& second) {
  const Object *a = &first, *b = &second;
  const int deeper = DepthOf(first) - DepthOf(second);
  for (int i = deeper; i > 0; --i) a = a->Parent();
  for (int i = deeper; i < 0; ++i) b = b->Parent();
  if (a == b) return deeper < 0;
  while (a->Parent() != b->Parent()) {
    a = a->Parent();
    b = b->Parent();
  }
  if (a->Scene() != b->Scene()) {
    const auto& scenes = a->Scene()->InWorld().Scenes();
    const auto placeOf = [&](const Object* object) {
      return std::ranges::find(scenes, object->Scene(), &std::unique_ptr<Scene>::get);
    };
    return placeOf(a) < placeOf(b);
  }
  return a->SiblingIndex() < b->SiblingIndex();
}

}  // namespace Engine

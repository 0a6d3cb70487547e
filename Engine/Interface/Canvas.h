#pragma once

#include <span>

#include "Engine/Interface/Rectangle.h"

// The interface is what lies below canvases. It is drawn in the order of the tree, parents first; a canvas that sorts
// on its own takes its part of the tree out of that order.
namespace Engine {

class Camera;

// Both modes of the screen are drawn alike, over the whole scene.
enum class RenderMode { ScreenSpaceOverlay, ScreenSpaceCamera, WorldSpace };

// A root canvas of the screen covers it, scaled so that its reference size just fits. One in the world is as large as
// its rectangle says.
class Canvas : public InterfaceComponent {
 public:
  // Counts for a root canvas, and where OverrideSorting is set. The higher is drawn later.
  int SortingOrder = 0;
  bool OverrideSorting = false;
  RenderMode Mode = RenderMode::ScreenSpaceOverlay;
  Vector2 ReferenceSize{1080, 1920};
  float ReferencePixelsPerUnit = 100;
  Ref<Camera> WorldCamera;  // the main camera where there is none
  float PlaneDistance = 100;

  // The object's own or the nearest above it, active or not; null when there is none.
  static Canvas* Nearest(const Object& object) { return object.FindInParents<Canvas>(); }
  Canvas& Root();
  bool IsRoot() const { return !Above(); }
  // The one that sees it in the world; null on the screen.
  Camera* EventCamera();
  bool IsInWorld() { return Root().Mode == RenderMode::WorldSpace; }
  // Pixels for each unit.
  float ScaleFactor() { return Root()._scaleFactor; }

  // Fits the canvases to the screen and rebuilds every layout that waits for it, as each frame does.
  static void UpdateAll();
  // Those that are active.
  static std::span<Canvas* const> All();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  void OnRearranged() override { Fit(); }
  static void DeclareFields(Framework::Fields<Canvas> fields);

 private:
  Canvas* Above() const;
  void Fit();

  float _scaleFactor = 1;
  Vector3 _ownScale;  // of its object, while it covers the screen
};

// Holds for its object and everything below it.
class CanvasGroup : public InterfaceComponent {
 public:
  float Alpha = 1;
  bool Interactable = true;
  bool BlocksRaycasts = true;
  bool IgnoreParentGroups = false;

  void OnEnabled() override { Enter(&Engine::Rectangle::Neighbours::Group); }
  void OnDisabled() override { Leave(&Engine::Rectangle::Neighbours::Group); }
  static void DeclareFields(Framework::Fields<CanvasGroup> fields);
};

// What lies below it is neither seen nor hit outside the upright box around its rectangle.
class Mask : public InterfaceComponent {
 public:
  Sides Padding;

  void OnEnabled() override { Enter(&Engine::Rectangle::Neighbours::Mask); }
  void OnDisabled() override { Leave(&Engine::Rectangle::Neighbours::Mask); }
  static void DeclareFields(Framework::Fields<Mask> fields);
};

// Whether the first comes before the second in the order of their trees.
bool ComesBefore(const Object& first, const Object& second);

}  // namespace Engine

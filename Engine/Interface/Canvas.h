#pragma once

#include <span>

#include "Engine/Interface/Rectangle.h"

// An object of the interface is only drawn if there is a Canvas on it or above it. Parents are drawn before their
// children, so the children lie on top. Only a canvas with `OverrideSorting` is drawn at another time, together with
// all that lies below it: its `SortingOrder` says which other canvases it covers.
namespace Engine {

class Camera;

// Where a canvas is shown. WorldSpace makes it a thing in the scene. The other two modes both show it on the screen, in
// front of the scene, and there is no difference between them.
enum class RenderMode { ScreenSpaceOverlay, ScreenSpaceCamera, WorldSpace };

// A canvas on the screen that lies in no other canvas covers the whole screen. It is scaled so that `ReferenceSize`
// just fits in: on a screen of 540x1200 pixels, a unit is half a pixel, and the canvas is 1080x2400 units large. A
// canvas in the world is as large as its rectangle.
class Canvas : public InterfaceComponent {
 public:
  // A canvas with a higher order covers one with a lower order. If the canvas lies in another one, the order only
  // counts if `OverrideSorting` is set.
  int SortingOrder = 0;
  bool OverrideSorting = false;
  RenderMode Mode = RenderMode::ScreenSpaceOverlay;
  Vector2 ReferenceSize{1080, 1920};
  float ReferencePixelsPerUnit = 100;
  Ref<Camera> WorldCamera;  // the camera that sees a canvas in the world; if empty, the main camera
  float PlaneDistance = 100;

  // The canvas may be inactive.
  static Canvas* Nearest(const Object& object) { return object.FindInParents<Canvas>(); }
  // The topmost canvas above this one, or this one itself.
  Canvas& Root();
  bool IsRoot() const { return !Above(); }
  Camera* EventCamera();  // null if the canvas is on the screen
  bool IsInWorld() { return Root().Mode == RenderMode::WorldSpace; }
  float ScaleFactor() { return Root()._scaleFactor; }  // pixels for each unit of the canvas

  // Adapts all canvases to the size of the screen, and arranges the layouts that have changed. This happens in each
  // frame.
  static void UpdateAll();
  static std::span<Canvas* const> All();  // the active ones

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
  Vector3 _ownScale;  // the scale that its object had before it was scaled to the screen
};

// Fades its object together with all objects below it, or keeps the player from touching them.
class CanvasGroup : public InterfaceComponent {
 public:
  float Alpha = 1;                  // 0 makes them invisible
  bool Interactable = true;         // false switches off their buttons, which still stop the finger
  bool BlocksRaycasts = true;       // false lets the finger through to what lies behind them
  bool IgnoreParentGroups = false;  // groups further above then have no effect here

  void OnEnabled() override { Enter(&Engine::Rectangle::KnownComponents::Group); }
  void OnDisabled() override { Leave(&Engine::Rectangle::KnownComponents::Group); }
  static void DeclareFields(Framework::Fields<CanvasGroup> fields);
};

// Hides the parts of `Maskable` graphics below it that lie outside its rectangle. A finger can't touch them either.
// If the mask is turned, it hides only what lies outside the upright box around it.
class Mask : public InterfaceComponent {
 public:
  Sides Padding;  // makes the visible area this much smaller

  void OnEnabled() override { Enter(&Engine::Rectangle::KnownComponents::Mask); }
  void OnDisabled() override { Leave(&Engine::Rectangle::KnownComponents::Mask); }
  static void DeclareFields(Framework::Fields<Mask> fields);
};

// Returns true if the first object comes before the second when all objects are listed from the top of the tree:
// parents before their children, and siblings in their order.
bool ComesBefore(const Object& first, const Object& second);

}  // namespace Engine

#pragma once

#include <vector>

#include "Engine/Interface/Canvas.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"
#include "Zendrik.Scripts/Interface/Screens/UILayerStackType.h"
#include "Zendrik.Scripts/Session/Scenes/SceneRoot.h"

namespace Zendrik::Game {

// One of the layers on which screens lie.
struct LayerStackData {
  UILayerStackType StackType = UILayerStackType::GameLayer;
  Ref<Engine::Canvas> Stack;

  static constexpr Members<&LayerStackData::StackType, &LayerStackData::Stack> DeclareFields;
};

// The layers on which screens lie, one above the other. Each is a canvas in Content/Interface/Layers.json.
class UILayerStackManager : public Engine::Component, public IScreenPlane {
 public:
  Ref<Engine::Canvas> BaseCanvas;
  // The parent of views that are not in use, but are kept for later.
  Ref<Engine::Object> PoolRoot;

  Engine::Object& operator[](UILayerStackType stack) const;
  // Among the views on a layer, those with a higher order cover the others.
  void SetLayer(Engine::Object& view, int order, UILayerStackType stack) const;

  // A scene that is shown over the game hides the HUD with this, and shows it again when it ends. If several scenes
  // have hidden it, it comes back only after the last of them has shown it again.
  void SetHudShown(bool isShown);
  void ChangeOverlayMode(Engine::RenderMode mode) const;
  void SetPlaneDistance(float distance) override { BaseCanvas->PlaneDistance = distance; }

  void OnCreated() override;
  static void DeclareFields(Framework::Fields<UILayerStackManager> fields);

 private:
  std::vector<LayerStackData> _layerStack;
  int _scenesOverHud = 0;  // how many scenes hide the HUD now
};
using ILayerStackManager = UILayerStackManager;

}  // namespace Zendrik::Game

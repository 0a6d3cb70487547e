#pragma once

#include <vector>

#include "Engine/Interface/Canvas.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"
#include "Zendrik.Scripts/Interface/Screens/UILayerStackType.h"
#include "Zendrik.Scripts/Session/Scenes/SceneRoot.h"

namespace Zendrik::Game {

struct LayerStackData {
  UILayerStackType StackType = UILayerStackType::GameLayer;
  Ref<Engine::Canvas> Stack;

  static constexpr Members<&LayerStackData::StackType, &LayerStackData::Stack> DeclareFields;
};

// The canvases that every screen lies on; see Content/Interface/Layers.json.
class UILayerStackManager : public Engine::Component, public IScreenPlane {
 public:
  Ref<Engine::Canvas> BaseCanvas;
  // Where pooled views wait.
  Ref<Engine::Object> PoolRoot;

  // Fails for a stack that is not there.
  Engine::Object& operator[](UILayerStackType stack) const;
  // Puts a view on a stack, with a canvas of its own that sorts at the stack's value plus the order.
  void SetLayer(Engine::Object& view, int order, UILayerStackType stack) const;

  // For a scene that is laid over the game: what lies below the fore layer is neither seen nor hit, and runs on.
  // It comes back once each scene that has hidden it shows it again.
  void SetHudShown(bool isShown);
  void ChangeOverlayMode(Engine::RenderMode mode) const;
  void SetPlaneDistance(float distance) override { BaseCanvas->PlaneDistance = distance; }

  void OnCreated() override;
  static void DeclareFields(Framework::Fields<UILayerStackManager> fields);

 private:
  std::vector<LayerStackData> _layerStack;
  int _scenesOverHud = 0;
};
using ILayerStackManager = UILayerStackManager;

}  // namespace Zendrik::Game

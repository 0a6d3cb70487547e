#include "Zendrik.Scripts/Interface/Screens/UILayerStackManager.h"

#include "Engine/Objects/World.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<UILayerStackManager> classes;

}  // namespace

Engine::Object& UILayerStackManager::operator[](UILayerStackType stack) const {
  // If the JSON file lists a layer twice, the later entry counts.
  for (auto layer = _layerStack.rbegin(); layer != _layerStack.rend(); ++layer) {
    if (layer->StackType == stack) return layer->Stack->Owner();
  }
  throw Framework::KeyNotFoundError();
}

void UILayerStackManager::SetLayer(Engine::Object& view, int order, UILayerStackType stack) const {
  Engine::Object& parent = (*this)[stack];
  if (view.Parent() != &parent) view.SetParent(&parent);

  // A canvas of its own gives the view its place among the others.
  auto* canvas = view.Find<Engine::Canvas>();
  if (!canvas) canvas = &view.Add<Engine::Canvas>();
  canvas->OverrideSorting = true;
  canvas->SortingOrder = static_cast<int>(stack) + order;

  // A canvas also needs a raycaster, which finds what lies under the finger. The UiBlockRaycaster leaves out what a
  // lesson has locked, so it replaces the usual one.
  if (view.Find<UiBlockRaycaster>()) return;
  auto* const usualRaycaster = view.Find<Engine::GraphicRaycaster>();
  if (usualRaycaster) DestroyNow(*usualRaycaster);
  view.Add<UiBlockRaycaster>();
}

// Called with false when a scene covers the game, such as that of the chance cards, and with true when the scene is
// removed.
void UILayerStackManager::SetHudShown(bool isShown) {
  _scenesOverHud += isShown ? -1 : 1;
  for (const LayerStackData& layer : _layerStack) {
    const bool isHud = layer.StackType < UILayerStackType::ForeLayer;  // the HUD has the two lowest layers
    if (layer.Stack && isHud) layer.Stack->SetEnabled(_scenesOverHud == 0);
  }
}

void UILayerStackManager::ChangeOverlayMode(Engine::RenderMode mode) const {
  BaseCanvas->Mode = mode;
  Engine::Canvas::UpdateAll();
}

// The UiBlockRaycaster finds what lies under the finger, and leaves out what a lesson has locked.
void UILayerStackManager::OnCreated() {
  for (const LayerStackData& layer : _layerStack) {
    layer.Stack->OverrideSorting = true;
    layer.Stack->SortingOrder = static_cast<int>(layer.StackType);
    layer.Stack->Owner().Add<UiBlockRaycaster>();
  }
}

void UILayerStackManager::DeclareFields(Framework::Fields<UILayerStackManager> fields) {
  fields("LayerStack", &UILayerStackManager::_layerStack);
  fields("BaseCanvas", &UILayerStackManager::BaseCanvas);
  fields("PoolRoot", &UILayerStackManager::PoolRoot);
}

}  // namespace Zendrik::Game

#include "Zendrik.Scripts/Interface/Screens/UILayerStackManager.h"

#include "Engine/Objects/World.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<UILayerStackManager> classes;

}  // namespace

Engine::Object& UILayerStackManager::operator[](UILayerStackType stack) const {
  for (auto layer = _layerStack.rbegin(); layer != _layerStack.rend(); ++layer) {
    if (layer->StackType == stack) return layer->Stack->Owner();
  }
  throw Framework::KeyNotFoundError();
}

void UILayerStackManager::SetLayer(Engine::Object& view, int order, UILayerStackType stack) const {
  Engine::Object& parent = (*this)[stack];
  if (view.Parent() != &parent) view.SetParent(&parent);

  auto* canvas = view.Find<Engine::Canvas>();
  if (!canvas) canvas = &view.Add<Engine::Canvas>();
  canvas->OverrideSorting = true;
  canvas->SortingOrder = static_cast<int>(stack) + order;

  if (view.Find<UiBlockRaycaster>()) return;
  if (auto* const plain = view.Find<Engine::GraphicRaycaster>()) DestroyNow(*plain);
  view.Add<UiBlockRaycaster>();
}

void UILayerStackManager::SetHudShown(bool isShown) {
  _scenesOverHud += isShown ? -1 : 1;
  for (const LayerStackData& layer : _layerStack) {
    if (layer.Stack && layer.StackType < UILayerStackType::ForeLayer) layer.Stack->SetEnabled(_scenesOverHud == 0);
  }
}

void UILayerStackManager::ChangeOverlayMode(Engine::RenderMode mode) const {
  BaseCanvas->Mode = mode;
  Engine::Canvas::UpdateAll();
}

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

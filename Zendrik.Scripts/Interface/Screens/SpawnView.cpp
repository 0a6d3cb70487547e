#include "Zendrik.Scripts/Interface/Screens/SpawnView.h"

#include "Engine/Objects/Lifetime.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

namespace Zendrik::Game {

Engine::Object* SpawnView(const Engine::LoadHandle<Engine::Object>& source, Engine::Object* parent) {
  if (!source.Result() || !parent) {
    source.Release();
    return nullptr;
  }

  std::unique_ptr<Engine::Object> copy = source.Result()->Clone();
  copy->SetActive(false);  // until the caller shows it
  Engine::Object& view = parent->AddChild(std::move(copy));

  // The template, with everything that it refers to, stays loaded until the copy is destroyed.
  Engine::UntilDestroyed(view).OnCancelled([source] { source.Release(); });
  return &view;
}

Engine::Object* SpawnView(const Engine::LoadHandle<Engine::Object>& source, const ScreenRow& row) {
  UILayerStackManager& layers = ScreenContext::Current().Layers();
  Engine::Object* const view = SpawnView(source, &layers[row.Stack]);
  if (view) layers.SetLayer(*view, row.Order, row.Stack);
  return view;
}

}  // namespace Zendrik::Game

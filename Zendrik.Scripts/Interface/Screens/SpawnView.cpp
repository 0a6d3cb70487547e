#include "Zendrik.Scripts/Interface/Screens/SpawnView.h"

#include "Engine/Objects/Lifetime.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

namespace Zendrik::Game {

// Adds a copy of a loaded template (`source`) to a parent, and returns the copy, which is still switched off. Returns
// null if the load has failed or there is no parent.
Engine::Object* SpawnView(const Engine::LoadHandle<Engine::Object>& source, Engine::Object* parent) {
  if (!source.Result() || !parent) {
    source.Release();
    return nullptr;
  }

  std::unique_ptr<Engine::Object> copy = source.Result()->Clone();
  copy->SetActive(false);
  Engine::Object& view = parent->AddChild(std::move(copy));

  // The template, with everything that it refers to, stays loaded until the copy is destroyed.
  Engine::UntilDestroyed(view).OnCancelled([source] { source.Release(); });
  return &view;
}

// Adds a copy of a loaded template (`source`) to the layer that the screen's row names. Returns null if the load has
// failed.
Engine::Object* SpawnView(const Engine::LoadHandle<Engine::Object>& source, const ScreenRow& row) {
  UILayerStackManager& layers = ScreenContext::Current().Layers();
  Engine::Object* const view = SpawnView(source, &layers[row.Stack]);
  if (view) layers.SetLayer(*view, row.Order, row.Stack);
  return view;
}

}  // namespace Zendrik::Game

#include "Zendrik.Scripts/Start/Dialogs/AsyncLoadComponent.h"

#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

namespace Zendrik::Game {

Framework::Awaiter<Engine::Object*> AsyncLoadObject::Instance() {
  if (!_load) _load = InstantiateAsync();
  return *_load;
}

// The copy is added to the layer that is above everything else.
Framework::Awaiter<Engine::Object*> AsyncLoadObject::InstantiateAsync() {
  _unit = &_loadModel.Load<Engine::Object>(_key);  // keeps the template loaded until Destroy gives it back
  co_await *_unit;
  if (!_unit->Result()) throw Framework::KeyNotFoundError("There is no template \"" + _key + "\".");
  _instance = ScreenContext::Current().Layers()[UILayerStackType::EmergencyLayer].AddChild(_unit->Result()->Clone());
  co_return _instance.Get();
}

void AsyncLoadObject::Destroy() {
  if (_instance) Engine::Destroy(*_instance);
  _instance = nullptr;
  _load.reset();
  _loadModel.Unload(std::exchange(_unit, nullptr));
}

}  // namespace Zendrik::Game

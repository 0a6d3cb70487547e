#pragma once

#include <optional>
#include <string>

#include "AssetManagement/LoadModel.h"
#include "Engine/Objects/Object.h"

// A view that is shown above everything else, such as an error dialog. It works without the services that manage
// screens. It is loaded when Get is called for the first time, and destroyed together with this object:
//
//   AsyncLoadComponent<ConnectionWidget> _widget{loadModel, "connection_widget"};
//   (co_await _widget.Get())->Show();
namespace Zendrik::Game {

// Use the derived class AsyncLoadComponent.
class AsyncLoadObject {
 public:
  AsyncLoadObject(AssetManagement::LoadModel& loadModel, std::string key)
      : _loadModel(loadModel), _key(std::move(key)) {}
  ~AsyncLoadObject() { Destroy(); }

  // Returns true if the view is loaded or being loaded.
  bool IsRequested() const { return _load.has_value(); }
  // Coroutines that are still waiting for the view never continue.
  void Destroy();

 protected:
  // Fails if the template can't be loaded.
  Framework::Awaiter<Engine::Object*> Instance();

 private:
  Framework::Awaiter<Engine::Object*> InstantiateAsync();

  AssetManagement::LoadModel& _loadModel;
  const std::string _key;
  AssetManagement::LoadUnitModel<Engine::Object>* _unit = nullptr;
  std::optional<Framework::Awaiter<Engine::Object*>> _load;
  Engine::Ref<Engine::Object> _instance;
};

template <class TComponent>
class AsyncLoadComponent : public AsyncLoadObject {
 public:
  using AsyncLoadObject::AsyncLoadObject;

  // Fails if the template can't be loaded or has no such component.
  Framework::Awaiter<TComponent*> Get() {
    TComponent* const component = (co_await Instance())->template Find<TComponent>();
    if (!component) throw Framework::InvalidCastError();
    co_return component;
  }
};

}  // namespace Zendrik::Game

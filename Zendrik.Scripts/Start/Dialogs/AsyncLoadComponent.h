#pragma once

#include <optional>
#include <string>

#include "AssetManagement/LoadModel.h"
#include "Engine/Objects/Object.h"

// One view on the emergency layer, outside the management of screens. It is loaded when first asked for, and goes with
// its holder:
//
//   AsyncLoadComponent<ConnectionWidget> _widget{loadModel, "connection_widget"};
//   (co_await _widget.Get())->Show();
namespace Zendrik::Game {

class AsyncLoadObject {
 public:
  AsyncLoadObject(AssetManagement::LoadModel& loadModel, std::string key)
      : _loadModel(loadModel), _key(std::move(key)) {}
  ~AsyncLoadObject() { Destroy(); }

  // It is there, or on its way.
  bool IsRequested() const { return _load.has_value(); }
  // Those who wait for it never resume.
  void Destroy();

 protected:
  // Fails when the template can't be loaded.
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

  Framework::Awaiter<TComponent*> Get() {
    TComponent* const component = (co_await Instance())->template Find<TComponent>();
    if (!component) throw Framework::InvalidCastError();
    co_return component;
  }
};

}  // namespace Zendrik::Game

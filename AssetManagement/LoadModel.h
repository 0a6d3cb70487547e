#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Content/Assets.h"
#include "Orvane.Tools/Awaiting/AwaitModel.h"
#include "Orvane.Tools/Controllers/Controllers.h"

// Loading that is driven by a model: whoever holds the LoadModel asks for assets, and a LoadModelController, which is
// switched with its scope, loads them.
//
//   auto& unit = loadModel.Load<Object>("ConnectionWidget");
//   co_await unit;
//   Object& widget = parent.AddChild(unit.Result()->Clone());
//   ...
//   loadModel.Unload(&unit);   // the unit is gone
namespace AssetManagement {

// One asset that was asked for. It completes when the load is over, whether it succeeded or not.
class AnyLoadUnitModel : public Tools::BaseAsyncDisposeModel<> {
 public:
  ~AnyLoadUnitModel() override;

  const std::string& Key() const { return _key; }

 protected:
  using Start = Engine::AnyLoadHandle (*)(std::string_view key);
  AnyLoadUnitModel(std::string_view key, Start start) : _key(key), _start(start) {}

  void* Loaded() const { return _handle.IsValid() ? _handle.Loaded().Target() : nullptr; }

 private:
  friend class LoadModelController;

  void Load();
  void OnLoaded();

  std::string _key;
  Start _start;
  Engine::AnyLoadHandle _handle;
  Framework::Subscription _loaded;
};

template <class T>
class LoadUnitModel final : public AnyLoadUnitModel {
 public:
  explicit LoadUnitModel(std::string_view key)
      : AnyLoadUnitModel(
            key, [](std::string_view of) -> Engine::AnyLoadHandle { return Engine::Assets::Current().Load<T>(of); }) {}

  // Null until it is loaded, and when that failed.
  T* Result() const { return static_cast<T*>(Loaded()); }
};

class LoadModel {
 public:
  // Each call gives a unit of its own, which belongs to this model until it is unloaded.
  template <class T>
  LoadUnitModel<T>& Load(std::string_view key) {
    return static_cast<LoadUnitModel<T>&>(Add(std::make_unique<LoadUnitModel<T>>(key)));
  }
  // Lets the asset go and destroys the unit; those who wait for it never resume. Null does nothing.
  void Unload(AnyLoadUnitModel* unit);

  // Raised for each new unit, and for each that is about to go.
  Framework::Event<AnyLoadUnitModel&> Loading, Unloading;

 private:
  AnyLoadUnitModel& Add(std::unique_ptr<AnyLoadUnitModel> unit);

  std::vector<std::unique_ptr<AnyLoadUnitModel>> _units;
};

// Loads what is asked for while it is active. What it has begun goes on without it.
class LoadModelController final : public Tools::IController {
 public:
  explicit LoadModelController(LoadModel& model) : _model(model) {}

  void Activate() override;
  void Deactivate() override { _loading = {}; }

 private:
  void OnLoading(AnyLoadUnitModel& unit) { unit.Load(); }

  LoadModel& _model;
  Framework::Subscription _loading;
};

}  // namespace AssetManagement

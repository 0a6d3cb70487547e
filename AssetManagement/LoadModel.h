#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Content/Assets.h"
#include "Orvane.Tools/Awaiting/AwaitModel.h"
#include "Orvane.Tools/Controllers/Controllers.h"

// Lets a part of the game ask for assets, while something else loads them. The part calls LoadModel::Load, and a
// LoadModelController does the loading, but only while this controller is active:
//
//   auto& unit = loadModel.Load<Object>("ConnectionWidget");
//   co_await unit;   // until it is loaded
//   Object& widget = parent.AddChild(unit.Result()->Clone());
//   ...
//   loadModel.Unload(&unit);   // also destroys `unit`
namespace AssetManagement {

// An asset that was asked for. A coroutine can wait for it by co_await, until the load has succeeded or failed.
class AnyLoadUnitModel : public Tools::BaseAsyncDisposeModel<> {
 public:
  ~AnyLoadUnitModel() override;

  const std::string& Key() const { return _key; }

 protected:
  // Starts to load the asset with this key. LoadUnitModel<T> passes a function that loads a T.
  using Start = Engine::AnyLoadHandle (*)(std::string_view key);
  AnyLoadUnitModel(std::string_view key, Start start) : _key(key), _start(start) {}

  // Returns null if the asset isn't loaded. LoadUnitModel<T> converts the pointer to a T*.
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

  // Null if the asset isn't loaded yet or couldn't be loaded.
  T* Result() const { return static_cast<T*>(Loaded()); }
};

// Keeps the assets that the game has asked for by Load, until it releases them by Unload.
class LoadModel {
 public:
  // The caller waits for the asset by the returned unit, which belongs to this model until Unload is called.
  template <class T>
  LoadUnitModel<T>& Load(std::string_view key) {
    return static_cast<LoadUnitModel<T>&>(Add(std::make_unique<LoadUnitModel<T>>(key)));
  }
  // Releases the asset, and destroys its unit. Coroutines that still wait for it never continue. `unit` may be null.
  void Unload(AnyLoadUnitModel* unit);

  // `Loading` is raised for each asset that Load is called for, and `Unloading` just before its unit is destroyed.
  Framework::Event<AnyLoadUnitModel&> Loading, Unloading;

 private:
  AnyLoadUnitModel& Add(std::unique_ptr<AnyLoadUnitModel> unit);

  std::vector<std::unique_ptr<AnyLoadUnitModel>> _units;
};

// A load that has begun is completed even if the controller is no longer active.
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

#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "Engine/Content/LoadHandle.h"
#include "Engine/Interface/Rectangle.h"
#include "Orvane.DataBinding/Binding/UIBindingBrain.h"
#include "Orvane.DataBinding/Screens/IDataBindingViewAnimation.h"

// The library's own small layer of screens, for a host that has none: a view model loads its template, binds it to its
// model, shows and hides it. What is asked for while the template loads is done, in order, once it is there. The game's
// screens have a larger layer of their own.
namespace DataBinding {

class DataBindingViewModel {
 public:
  using Completion = std::function<void()>;

  virtual ~DataBindingViewModel();

  bool HasPrefabInstance() const { return static_cast<bool>(_brain); }
  bool IsShowed() const { return _isShowed; }

  // After a load that fails, nothing that waits for it runs.
  void CreateInstanceIfRequired(Completion completion = {});
  void ReleaseInstanceIfRequired();
  void Show(Completion completion = {});
  void ShowInstantly();
  // The instance stays.
  void Hide(Completion completion = {});
  void HideInstantly();

 protected:
  // The model is found among the manager's records by its class; throws without one.
  DataBindingViewModel(const Engine::Class& modelClass, bool isSingleton);

  virtual IDataBindingViewAnimation* ViewAnimation() const { return nullptr; }
  virtual void SetInstanceIsActive(bool isActive);
  virtual void HandleInstanceCreation() {}
  virtual void HandleInstanceRelease() {}
  virtual Engine::Object* Parent() const { return _parent.Get(); }
  virtual void Place(Engine::Object& /*instance*/) {}
  void Bind(UIBindingBrain& brain);

  std::unique_ptr<ModelAsset> _model;

 private:
  bool IsLoading() const { return _template.IsValid() && !_template.IsDone(); }
  void OnLoaded();
  void AfterLoad(Completion action);
  void Activate(Completion completion);
  void Deactivate(Completion completion);

  std::string _address;
  Ref<Engine::Object> _parent;
  Engine::LoadHandle<Engine::Object> _template;
  Framework::Subscription _loaded;
  std::vector<Completion> _waiting;
  Ref<UIBindingBrain> _brain;
  bool _isShowed = false;
};

template <class TModel>
class DataBindingSingletonViewModel : public DataBindingViewModel {
 public:
  DataBindingSingletonViewModel() : DataBindingViewModel(Engine::Class::Of<TModel>(), true) {}

  TModel& Model() const { return static_cast<TModel&>(*_model); }
};

// Is in the manager's registry for as long as it lives; without an id it gets a new one.
class IDataBindingMultipleViewModel : public DataBindingViewModel {
 public:
  ~IDataBindingMultipleViewModel() override;

  const std::string& Id() const { return _id; }

 protected:
  IDataBindingMultipleViewModel(const Engine::Class& modelClass, std::string id);

 private:
  std::string _id;
};

template <class TModel>
class DataBindingMultipleViewModel : public IDataBindingMultipleViewModel {
 public:
  explicit DataBindingMultipleViewModel(const RectTransformReactivePropertyAsset& parent, std::string id = {})
      : IDataBindingMultipleViewModel(Engine::Class::Of<TModel>(), std::move(id)), _parentTransform(parent) {}

  TModel& Model() const { return static_cast<TModel&>(*_model); }

 private:
  Engine::Object* Parent() const override {
    return _parentTransform.Value() ? &_parentTransform.Value()->Owner() : nullptr;
  }

  const RectTransformReactivePropertyAsset& _parentTransform;
};

// Adopts each brain that its parent's model is given from now on. An instance of its own takes the same place.
template <class TModel>
class ChildViewModel : public IDataBindingMultipleViewModel {
 public:
  explicit ChildViewModel(const UIBindingBrainPropertyAsset& brain, std::string id = {})
      : IDataBindingMultipleViewModel(Engine::Class::Of<TModel>(), std::move(id)),
        _subscription(brain.Listen(Framework::On<&ChildViewModel::OnNext>(this))) {}

  TModel& Model() const { return static_cast<TModel&>(*_model); }

 private:
  void OnNext(const Ref<UIBindingBrain>& brain) {
    if (!brain) return;
    _place = Engine::Rectangle::Of(brain->Owner()).Place();
    _adoptedParent = brain->Owner().Parent();
    Bind(*brain);
  }
  Engine::Object* Parent() const override { return _adoptedParent.Get(); }
  void Place(Engine::Object& instance) override { Engine::Rectangle::Of(instance).SetPlace(_place); }

  Framework::Subscription _subscription;
  Engine::Anchoring _place;
  Ref<Engine::Object> _adoptedParent;
};

// Keeps view models, without their instances, for another use.
template <class T>
class ViewModelPool {
 public:
  explicit ViewModelPool(std::function<std::unique_ptr<T>()> create) : _create(std::move(create)) {}

  T& Get() {
    if (_idle.empty()) return *_unreleased.emplace_back(_create());
    T& taken = *_unreleased.emplace_back(std::move(_idle.back()));
    _idle.pop_back();
    return taken;
  }
  void Release(T& viewModel) {
    const auto found = std::ranges::find(_unreleased, &viewModel, &std::unique_ptr<T>::get);
    if (found == _unreleased.end()) return;
    std::unique_ptr<T> released = std::move(*found);
    _unreleased.erase(found);
    released->ReleaseInstanceIfRequired();
    if (_idle.size() < MostIdle) _idle.push_back(std::move(released));
  }
  void ReleaseAll() {
    while (!_unreleased.empty()) Release(*_unreleased.front());
  }

 private:
  static constexpr std::size_t MostIdle = 10000;

  std::function<std::unique_ptr<T>()> _create;
  std::vector<std::unique_ptr<T>> _unreleased, _idle;
};

}  // namespace DataBinding

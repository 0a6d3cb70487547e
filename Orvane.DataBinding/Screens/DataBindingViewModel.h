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

// A small layer of screens, for programs that have none of their own. The game has a larger one and doesn't use this.
//
// A view model is the code of one screen. It loads the screen's template, makes an instance of it (the view), joins the
// view to its model, and shows and hides the view:
//
//   _gift.Show([this] { PlayFanfare(); });   // called once the view is shown
//
// Show and Hide can be called while the template is still loading. These calls are then carried out, in their order,
// once the template is loaded.
namespace DataBinding {

class DataBindingViewModel {
 public:
  using Completion = std::function<void()>;

  virtual ~DataBindingViewModel();

  bool HasPrefabInstance() const { return static_cast<bool>(_brain); }
  bool IsShowed() const { return _isShowed; }

  // If the view can't be loaded, the completion isn't called.
  void CreateInstanceIfRequired(Completion completion = {});
  // The model keeps its values.
  void ReleaseInstanceIfRequired();
  // Both functions first load the view if necessary. Only Show plays its animation.
  void Show(Completion completion = {});
  void ShowInstantly();
  // Both functions only switch the view off. It stays loaded.
  void Hide(Completion completion = {});
  void HideInstantly();

 protected:
  // Throws a KeyNotFoundError if DataBindingUIManager doesn't know from what template the view for this model is made.
  DataBindingViewModel(const Engine::Class& modelClass, bool isSingleton);

  virtual IDataBindingViewAnimation* ViewAnimation() const { return nullptr; }
  virtual void SetInstanceIsActive(bool isActive);
  // Called when the view has been joined to the model, and when it is destroyed.
  virtual void HandleInstanceCreation() {}
  virtual void HandleInstanceRelease() {}
  // If there is no parent, the view lies at the top of the scene.
  virtual Engine::Object* Parent() const { return _parent.Get(); }
  virtual void Place(Engine::Object& /*instance*/) {}
  // From now on, this view model shows and hides the view that has `brain` on its root.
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
  std::vector<Completion> _afterLoad;
  Ref<UIBindingBrain> _brain;
  bool _isShowed = false;
};

// DataBindingUIManager finds this view model by its class.
template <class TModel>
class DataBindingSingletonViewModel : public DataBindingViewModel {
 public:
  DataBindingSingletonViewModel() : DataBindingViewModel(Engine::Class::Of<TModel>(), /*isSingleton=*/true) {}

  TModel& Model() const { return static_cast<TModel&>(*_model); }
};

// A view model of which there may be several, each with its own id. While it exists, DataBindingUIManager finds it by
// this id. If the id is empty, a new one is made.
class IDataBindingMultipleViewModel : public DataBindingViewModel {
 public:
  ~IDataBindingMultipleViewModel() override;

  const std::string& Id() const { return _id; }

 protected:
  IDataBindingMultipleViewModel(const Engine::Class& modelClass, std::string id);

 private:
  std::string _id;
};

// The view model of one of several similar views, such as the rows of a list. Each new row is put into the list, which
// is a part of another view. That view's model refers to the list by the property `parent`.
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

// Shows and hides a part of another view, such as one panel of a dialog. The dialog's model refers to the panel by the
// property `brain`. If the panel is destroyed, Show makes a new one from the template, at the same place.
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

// The views are destroyed when their view models are given back.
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
  std::vector<std::unique_ptr<T>> _unreleased;  // those that are lent
  std::vector<std::unique_ptr<T>> _idle;        // those that have been taken back
};

}  // namespace DataBinding

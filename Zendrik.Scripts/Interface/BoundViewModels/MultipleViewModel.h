#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "Engine/Interface/Rectangle.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/BindingViewModel.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenPool.h"

// Bound view models of which there are any number: rows, cells, panels. Code makes each with the place of its view, and
// owns it or leaves that to a pool.
//
//   class GiftItemViewModel : public MultipleViewModel<GiftItemModel> { using MultipleViewModel::MultipleViewModel; ...
//   ViewModelPool<GiftItemViewModel> _items{[this] { return std::make_unique<GiftItemViewModel>(Model().Items); }};
//   _items.Get().Show();
namespace Zendrik::Game {

// Under what a view is made: a rectangle, an object, or what a property holds at that moment. The property outlives the
// view model.
class ViewParent {
 public:
  ViewParent() = default;
  ViewParent(Engine::Object& parent) : _fixed(parent) {}
  ViewParent(Engine::Rectangle& parent) : _fixed(parent.Owner()) {}
  ViewParent(const RectTransformReactivePropertyAsset& parent) : _property(&parent) {}

  Engine::Object* Get() const;

 private:
  Ref<Engine::Object> _fixed;
  const RectTransformReactivePropertyAsset* _property = nullptr;
};

class MultipleViewModelBase : public BindingViewModel {
 protected:
  MultipleViewModelBase(NewModel model, ViewParent parent) : BindingViewModel(std::move(model)), _parent(parent) {}
  MultipleViewModelBase(NewModel model, UIBindingBrain& existing);
  MultipleViewModelBase(NewModel model, const UIBindingBrainPropertyAsset& brainProperty);

  bool HideOnBackButton() const override { return false; }

 private:
  bool LoadsInstance() const final { return _loads; }
  Engine::Object* CreateInstance(const Engine::LoadHandle<Engine::Object>& source, const ScreenRow& row) final;
  void BindGiven(const Ref<UIBindingBrain>& brain);

  ViewParent _parent;
  bool _loads = true;
  Subscription _brains;
};
using IMultipleViewModel = MultipleViewModelBase;

template <class TModel>
struct MultipleViewModel : WithModelAsset<MultipleViewModelBase, TModel> {
  explicit MultipleViewModel(const ViewParent& parent) : MultipleViewModel::WithModelAsset(parent) {}
};

// Is bound from the start to a view that lies inside another, and never destroys it. It needs no row.
template <class TModel>
struct ExistingViewModel : WithModelAsset<MultipleViewModelBase, TModel> {
  explicit ExistingViewModel(UIBindingBrain& existing) : ExistingViewModel::WithModelAsset(existing) {}
};

// The same for the view that a property of the parent's model is given from now on.
template <class TModel>
struct ChildMultipleViewModel : WithModelAsset<MultipleViewModelBase, TModel> {
  explicit ChildMultipleViewModel(const UIBindingBrainPropertyAsset& brainProperty)
      : ChildMultipleViewModel::WithModelAsset(brainProperty) {}
};

// Keeps the view models of a list. One that comes back gives up its view and keeps its model.
class AnyViewModelPool {
 public:
  void Release(MultipleViewModelBase& viewModel);
  void ReleaseAll();
  // Of the idle ones; destroying the pool destroys all.
  void Dispose() { _pool.DisposeIdle(); }

 protected:
  ScreenPool _pool;
};

template <class T>
class ViewModelPool : public AnyViewModelPool {
 public:
  explicit ViewModelPool(std::function<std::unique_ptr<T>()> create) : _create(std::move(create)) {}

  T& Get() {
    ScreenPool::Item* const idle = _pool.TakeIdle();
    return static_cast<T&>(idle ? *idle : _pool.Add(_create()));
  }
  std::vector<T*> UnreleasedViewModels() const { return _pool.HandedOut<T>(); }

 private:
  std::function<std::unique_ptr<T>()> _create;
};

// Loads the views of all, then shows one after the other over so many seconds: of real time, or, with an action for the
// end of each show, of game time. Those without a view are passed over. The caller cancels or stops it before any of
// them is destroyed: StartTask(ShowWithIntervals(_items.UnreleasedViewModels(), 1)).
Awaiter<> ShowInTurn(std::vector<BindingViewModel*> viewModels, double totalDuration, CancellationToken token,
                     Completion repeatableAction);
template <class T>
Awaiter<> ShowWithIntervals(const std::vector<T*>& viewModels, double totalDuration, CancellationToken token = {},
                            Completion repeatableAction = {}) {
  return ShowInTurn({viewModels.begin(), viewModels.end()}, totalDuration, std::move(token),
                    std::move(repeatableAction));
}

}  // namespace Zendrik::Game

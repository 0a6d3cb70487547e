#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "Engine/Interface/Rectangle.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/BindingViewModel.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenPool.h"

// Bound view models for things of which there are several, such as the items of a list. The screen that has the list
// creates them, and says into which object their views are put. It keeps them as members, or in a pool, which reuses
// them:
//
//   class GiftItemViewModel : public MultipleViewModel<GiftItemModel> { using MultipleViewModel::MultipleViewModel; ...
//   ViewModelPool<GiftItemViewModel> _items{[this] { return std::make_unique<GiftItemViewModel>(Model().Items); }};
//   _items.Get().Show();
namespace Zendrik::Game {

// The object into which a view is put. If it is given as a property, this must refer to the object when the view is
// made, and must live longer than the view model.
class ViewParent {
 public:
  ViewParent() = default;
  ViewParent(Engine::Object& parent) : _fixed(parent) {}
  ViewParent(Engine::Rectangle& parent) : _fixed(parent.Owner()) {}
  ViewParent(const RectTransformReactivePropertyAsset& parent) : _property(&parent) {}

  Engine::Object* Get() const;  // null if it doesn't exist yet or was destroyed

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
  void BindExisting(const Ref<UIBindingBrain>& part);

  ViewParent _parent;
  bool _loads = true;  // false if the view is one that exists already
  Subscription _brains;
};
using IMultipleViewModel = MultipleViewModelBase;

// The base of items that load a view of their own.
template <class TModel>
struct MultipleViewModel : WithModelAsset<MultipleViewModelBase, TModel> {
  explicit MultipleViewModel(const ViewParent& parent) : MultipleViewModel::WithModelAsset(parent) {}
};

// The base of items that use a part of another screen's view as their own. They need no row in Content/Screens/.
template <class TModel>
struct ExistingViewModel : WithModelAsset<MultipleViewModelBase, TModel> {
  explicit ExistingViewModel(UIBindingBrain& existing) : ExistingViewModel::WithModelAsset(existing) {}
};

// A property in the model of another screen says which part of its view this item uses.
template <class TModel>
struct ChildMultipleViewModel : WithModelAsset<MultipleViewModelBase, TModel> {
  explicit ChildMultipleViewModel(const UIBindingBrainPropertyAsset& brainProperty)
      : ChildMultipleViewModel::WithModelAsset(brainProperty) {}
};

// Reuses the view models of a list. Release destroys the view, and keeps the view model for later.
class AnyViewModelPool {
 public:
  void Release(MultipleViewModelBase& viewModel);
  void ReleaseAll();
  void Dispose() { _pool.DisposeIdle(); }

 protected:
  ScreenPool _pool;
};

template <class T>
class ViewModelPool : public AnyViewModelPool {
 public:
  explicit ViewModelPool(std::function<std::unique_ptr<T>()> create) : _create(std::move(create)) {}

  // The view model isn't shown yet.
  T& Get() {
    ScreenPool::Item* const idle = _pool.TakeIdle();
    return static_cast<T&>(idle ? *idle : _pool.Add(_create()));
  }
  std::vector<T*> UnreleasedViewModels() const { return _pool.ItemsInUse<T>(); }

 private:
  std::function<std::unique_ptr<T>()> _create;
};

// Shows the items of a list one after the other, the last one after `totalDuration` seconds. `repeatableAction` is
// called for each item that was shown. With it, the seconds count the game's time, and without it, real time.
//
// The view models must not be destroyed before this has ended. So start it by StartTask, which ends it together with
// the screen:
//
//   StartTask(ShowWithIntervals(_items.UnreleasedViewModels(), 1));
Awaiter<> ShowInTurn(std::vector<BindingViewModel*> viewModels, double totalDuration, CancellationToken token,
                     Completion repeatableAction);
template <class T>
Awaiter<> ShowWithIntervals(const std::vector<T*>& viewModels, double totalDuration, CancellationToken token = {},
                            Completion repeatableAction = {}) {
  return ShowInTurn({viewModels.begin(), viewModels.end()}, totalDuration, std::move(token),
                    std::move(repeatableAction));
}

}  // namespace Zendrik::Game

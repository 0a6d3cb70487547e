#pragma once

#include <map>
#include <memory>
#include <typeindex>

#include "Engine/Scopes/Scope.h"
#include "Zendrik.Scripts/Interface/Presenters/UIViewPresenter.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenPool.h"

// Presenters of which there are many at once: items of lists, bubbles, banners. Their constructors are handed services,
// and each belongs to whoever asked for it, or to its pool.
namespace Zendrik::Game {

class UILayerStackManager;

// Its view begins switched off.
class MultipleUIPresenterBase : public UIViewPresenterBase {
 public:
  // Switches the view off and parks it, if there is a place.
  void Release(Engine::Object* newContainerPoint);
  // Brings the view back, still switched off.
  void Return(Engine::Object& dynamicContainerPoint);

 protected:
  void OnSetView() override { AnyView()->Owner().SetActive(false); }
};

template <class TView>
struct MultipleUIPresenter : TypedPresenter<MultipleUIPresenterBase, TView> {};

// Makes a presenter with a view from the template of its row:
//
//   std::unique_ptr<BubbleUIPresenter> bubble = co_await _factory.Instantiate<BubbleUIPresenter>(*View()->Bubbles);
class MultipleUIPresenterFactory : public Service {
 public:
  explicit MultipleUIPresenterFactory(Engine::Scope& scope) : _scope(scope) {}

  // Null when the template can't be loaded or has no view, which is logged, and when the parent has gone. Fails
  // without a row.
  template <class T>
  Awaiter<std::unique_ptr<T>> Instantiate(Engine::Object& parent) {
    std::unique_ptr<UIViewPresenterBase> made = co_await Instantiate(Engine::ServiceClass::Of<T>(), parent);
    co_return std::unique_ptr<T>(static_cast<T*>(made.release()));
  }
  Awaiter<std::unique_ptr<UIViewPresenterBase>> Instantiate(const Engine::ServiceClass& presenter,
                                                            Ref<Engine::Object> parent);

 private:
  Engine::Scope& _scope;
};
using IMultipleUIPresenterFactory = MultipleUIPresenterFactory;

// Keeps released presenters, hidden and with their views parked, and hands out the last of them first.
class AnyMultipleUIPresenterPool : public IDisposable {
 public:
  AnyMultipleUIPresenterPool(MultipleUIPresenterFactory& factory, Engine::Object& dynamicContainer,
                             Engine::Object& poolRoot, std::size_t capacity);

  // Nothing happens to one that is not handed out. One beyond the capacity is disposed.
  void Release(MultipleUIPresenterBase& presenter);
  void ReleaseAll();
  void ChangeDynamicContainer(Engine::Object& root) { _dynamicContainer = root; }
  // Of the idle ones.
  void Dispose() override { _pool.DisposeIdle(); }

 protected:
  Awaiter<MultipleUIPresenterBase*> Take(const Engine::ServiceClass& presenter);

  ScreenPool _pool;

 private:
  MultipleUIPresenterFactory& _factory;
  Ref<Engine::Object> _dynamicContainer, _staticContainer;
};

template <class T>
struct MultipleUIPresenterPool : AnyMultipleUIPresenterPool {
  using AnyMultipleUIPresenterPool::AnyMultipleUIPresenterPool;

  // Under the dynamic container and not yet shown; null when none could be made.
  Awaiter<T*> GetOrCreate() { co_return static_cast<T*>(co_await Take(Engine::ServiceClass::Of<T>())); }
  std::vector<T*> UnreleasedPresenters() const { return _pool.HandedOut<T>(); }
};

// One pool for each class of presenter.
class MultipleUIPresenterPoolFactory : public IDisposable {
 public:
  MultipleUIPresenterPoolFactory(MultipleUIPresenterFactory& factory, UILayerStackManager& layers);

  // The container counts only for the call that makes the pool.
  template <class T>
  MultipleUIPresenterPool<T>& GetOrCreatePool(Engine::Object* container) {
    std::unique_ptr<AnyMultipleUIPresenterPool>& pool = _pools[typeid(T)];
    if (!pool) pool.reset(new MultipleUIPresenterPool<T>(_factory, container ? *container : *_root, *_root, 100));
    return static_cast<MultipleUIPresenterPool<T>&>(*pool);
  }
  void Dispose() override;

 private:
  MultipleUIPresenterFactory& _factory;
  Ref<Engine::Object> _root;
  std::map<std::type_index, std::unique_ptr<AnyMultipleUIPresenterPool>> _pools;
};
using IMultipleUIPresenterPoolFactory = MultipleUIPresenterPoolFactory;

// Pools the children of a presenter, whose views are copies of one that it has at hand:
//
//   _items.emplace(_scope, *View()->ItemTemplate, *View()->Items);   // std::optional<UIViewFactory<ItemPresenter>>
//   _items->GetOrCreate().Init(user);
class AnyUIViewFactory {
 public:
  AnyUIViewFactory(Engine::Scope& scope, UIView& prefab, Engine::Object& root)
      : _scope(scope), _prefab(prefab), _root(root) {}

  // Hides it, without animation.
  void Release(UIViewPresenterBase& presenter);
  void ReleaseAll();
  // Disposes the idle ones.
  void Clear() { _pool.DisposeIdle(); }

 protected:
  UIViewPresenterBase& Take(const Engine::ServiceClass& presenter);

  ScreenPool _pool;

 private:
  Engine::Scope& _scope;
  Ref<UIView> _prefab;
  Ref<Engine::Object> _root;
};

template <class T>
struct UIViewFactory : AnyUIViewFactory {
  using AnyUIViewFactory::AnyUIViewFactory;

  // Shown, without animation.
  T& GetOrCreate() { return static_cast<T&>(Take(Engine::ServiceClass::Of<T>())); }
  std::vector<T*> UnreleasedPresenters() const { return _pool.HandedOut<T>(); }
};

}  // namespace Zendrik::Game

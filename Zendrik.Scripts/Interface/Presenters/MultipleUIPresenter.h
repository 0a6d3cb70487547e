#pragma once

#include <map>
#include <memory>
#include <typeindex>

#include "Engine/Scopes/Scope.h"
#include "Zendrik.Scripts/Interface/Presenters/UIViewPresenter.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenPool.h"

// Presenters for things of which there are several, such as the items of a list. Code makes as many as it needs, by a
// factory or a pool:
//
// - MultipleUIPresenterFactory makes presenters that belong to the caller, and loads a template for each.
// - MultipleUIPresenterPool does the same, but reuses presenters that the caller has released.
// - UIViewFactory is a pool too, for presenters whose views are copies of an object that the screen already has.
//
// As with services, the constructors of such presenters get the services that they need.
namespace Zendrik::Game {

class UILayerStackManager;

// The base of presenters that a MultipleUIPresenterFactory makes.
class MultipleUIPresenterBase : public UIViewPresenterBase {
 public:
  // Called by a pool when the presenter isn't needed any more.
  void Release(Engine::Object* newContainerPoint);
  // Called by a pool when the presenter is used again.
  void Return(Engine::Object& dynamicContainerPoint);

 protected:
  void OnSetView() override { AnyView()->Owner().SetActive(false); }
};

template <class TView>
struct MultipleUIPresenter : TypedPresenter<MultipleUIPresenterBase, TView> {};

// A JSON file in Content/Screens/ names the template for the view of each class:
//
//   std::unique_ptr<BubbleUIPresenter> bubble = co_await _factory.Instantiate<BubbleUIPresenter>(*View()->Bubbles);
class MultipleUIPresenterFactory : public Service {
 public:
  explicit MultipleUIPresenterFactory(Engine::Scope& scope) : _scope(scope) {}

  // Returns null, and logs an error, if the template can't be loaded or has no UIView. Also returns null if the parent
  // was destroyed meanwhile. Throws a KeyNotFoundError if no row in Content/Screens/ names the class.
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

// The views of presenters in use lie in the object `dynamicContainer`, and those of idle presenters in `poolRoot`. Use
// this class as a MultipleUIPresenterPool<T>.
class AnyMultipleUIPresenterPool : public IDisposable {
 public:
  AnyMultipleUIPresenterPool(MultipleUIPresenterFactory& factory, Engine::Object& dynamicContainer,
                             Engine::Object& poolRoot, std::size_t capacity);

  // Hides a presenter, and keeps it for later, unless as many as `capacity` are kept already.
  void Release(MultipleUIPresenterBase& presenter);
  void ReleaseAll();
  void ChangeDynamicContainer(Engine::Object& root) { _dynamicContainer = root; }
  void Dispose() override { _pool.DisposeIdle(); }

 protected:
  Awaiter<MultipleUIPresenterBase*> Take(const Engine::ServiceClass& presenter);

  ScreenPool _pool;

 private:
  MultipleUIPresenterFactory& _factory;
  Ref<Engine::Object> _dynamicContainer, _staticContainer;  // the parents of the views in use, and of the idle ones
};

template <class T>
struct MultipleUIPresenterPool : AnyMultipleUIPresenterPool {
  using AnyMultipleUIPresenterPool::AnyMultipleUIPresenterPool;

  // The presenter isn't shown yet. Returns null if its view can't be made.
  Awaiter<T*> GetOrCreate() { co_return static_cast<T*>(co_await Take(Engine::ServiceClass::Of<T>())); }
  std::vector<T*> UnreleasedPresenters() const { return _pool.ItemsInUse<T>(); }
};

// All screens share these pools.
class MultipleUIPresenterPoolFactory : public IDisposable {
 public:
  MultipleUIPresenterPoolFactory(MultipleUIPresenterFactory& factory, UILayerStackManager& layers);

  // If the pool already exists, `container` is ignored.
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

// Reuses the presenters of a list whose template is an object of the screen's own view, so that nothing has to be
// loaded. Use this class as a UIViewFactory<T>:
//
//   _items.emplace(_scope, *View()->ItemTemplate, *View()->Items);   // std::optional<UIViewFactory<ItemPresenter>>
//   _items->GetOrCreate().Init(user);
class AnyUIViewFactory {
 public:
  AnyUIViewFactory(Engine::Scope& scope, UIView& prefab, Engine::Object& root)
      : _scope(scope), _prefab(prefab), _root(root) {}

  // Hides a presenter, and keeps it for later.
  void Release(UIViewPresenterBase& presenter);
  void ReleaseAll();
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

  // Also shows the presenter, without an animation.
  T& GetOrCreate() { return static_cast<T&>(Take(Engine::ServiceClass::Of<T>())); }
  std::vector<T*> UnreleasedPresenters() const { return _pool.ItemsInUse<T>(); }
};

}  // namespace Zendrik::Game

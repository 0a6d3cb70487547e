#include "Zendrik.Scripts/Interface/Presenters/MultipleUIPresenter.h"

#include "Engine/Content/Assets.h"
#include "Engine/Log/Logger.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Interface/Screens/SpawnView.h"

namespace Zendrik::Game {

void MultipleUIPresenterBase::Release(Engine::Object* newContainerPoint) {
  if (!HasViewInstance()) return;
  AnyView()->Owner().SetActive(false);
  if (newContainerPoint) AnyView()->Owner().SetParent(newContainerPoint);
}

void MultipleUIPresenterBase::Return(Engine::Object& dynamicContainerPoint) {
  if (!HasViewInstance()) return;
  Engine::Object& view = AnyView()->Owner();
  if (view.Parent() != &dynamicContainerPoint) view.SetParent(&dynamicContainerPoint);
}

// Each class of presenters has a row in Content/Screens/ that names the template of its view.
Awaiter<std::unique_ptr<UIViewPresenterBase>> MultipleUIPresenterFactory::Instantiate(
    const Engine::ServiceClass& presenter, Ref<Engine::Object> parent) {
  const ScreenRow& row = ScreenContext::Current().Rows.Get(presenter.Type);
  const Engine::LoadHandle<Engine::Object> source = Engine::Assets::Current().Load<Engine::Object>(row.Template);
  co_await source.Done();

  // During the load, `parent` may have been destroyed, or the scope that makes the presenter.
  Engine::Object* const instance = SpawnView(source, _scope.IsDestroyed() ? nullptr : parent.Get());
  if (!instance) co_return nullptr;
  auto* const view = instance->Find<UIView>();
  if (!view) {
    Engine::Logger::LogError("has not UIView for " + row.Template);
    Destroy(*instance);
    co_return nullptr;
  }

  std::unique_ptr<UIViewPresenterBase> made = _scope.Make<UIViewPresenterBase>(presenter);
  made->SetAudioContainerKey(row.AudioContainerKey);
  made->SetView(view);
  co_return made;
}

AnyMultipleUIPresenterPool::AnyMultipleUIPresenterPool(MultipleUIPresenterFactory& factory,
                                                       Engine::Object& dynamicContainer, Engine::Object& poolRoot,
                                                       std::size_t capacity)
    : _pool(capacity), _factory(factory), _dynamicContainer(dynamicContainer), _staticContainer(poolRoot) {}

Awaiter<MultipleUIPresenterBase*> AnyMultipleUIPresenterPool::Take(const Engine::ServiceClass& presenter) {
  if (!_dynamicContainer) co_return nullptr;  // the object that has the views of the list was destroyed
  ScreenPool::Item* item = _pool.TakeIdle();
  if (!item) {
    std::unique_ptr<UIViewPresenterBase> made = co_await _factory.Instantiate(presenter, _dynamicContainer);
    if (!made) co_return nullptr;
    item = &_pool.Add(std::move(made));
  }

  // Views of idle presenters lie in another object, and "Return" means that the view comes back from there. A new view
  // has to be moved too if ChangeDynamicContainer was called while it was loading.
  auto* const taken = static_cast<MultipleUIPresenterBase*>(item);
  if (_dynamicContainer) taken->Return(*_dynamicContainer);
  co_return taken;
}

void AnyMultipleUIPresenterPool::Release(MultipleUIPresenterBase& presenter) {
  if (!_pool.IsInUse(presenter)) return;

  // Switching the view off isn't enough: as long as the presenter counts as shown, no popup comes up by itself.
  if (presenter.ViewIsShowed().Value()) presenter.HideView(/*useAnimation=*/false);
  presenter.Release(_staticContainer.Get());  // moves the view to the object in which idle views lie

  // If somebody has destroyed the view, the presenter can't be used again.
  if (presenter.HasViewInstance()) {
    _pool.Return(presenter);
  } else {
    _pool.Drop(presenter);
  }
}

void AnyMultipleUIPresenterPool::ReleaseAll() {
  for (MultipleUIPresenterBase* presenter : _pool.ItemsInUse<MultipleUIPresenterBase>()) Release(*presenter);
}

MultipleUIPresenterPoolFactory::MultipleUIPresenterPoolFactory(MultipleUIPresenterFactory& factory,
                                                               UILayerStackManager& layers)
    : _factory(factory), _root(layers.PoolRoot) {}

void MultipleUIPresenterPoolFactory::Dispose() {
  for (const auto& [type, pool] : _pools) pool->Dispose();
}

// Shows one more item of a list. Its view is a copy of the template `_prefab`, unless an idle item can be used again.
UIViewPresenterBase& AnyUIViewFactory::Take(const Engine::ServiceClass& presenter) {
  auto* taken = static_cast<UIViewPresenterBase*>(_pool.TakeIdle());
  if (!taken) {
    taken = &static_cast<UIViewPresenterBase&>(_pool.Add(_scope.Make<UIViewPresenterBase>(presenter)));
    Engine::Object& copy = _root->AddChild(_prefab->Owner().Clone());
    taken->SetView(copy.Find<UIView>());
  }
  taken->ShowView(/*useAnimation=*/false);
  return *taken;
}

void AnyUIViewFactory::Release(UIViewPresenterBase& presenter) {
  if (!_pool.IsInUse(presenter)) return;
  presenter.HideView(/*useAnimation=*/false);
  _pool.Return(presenter);
}

void AnyUIViewFactory::ReleaseAll() {
  for (UIViewPresenterBase* presenter : _pool.ItemsInUse<UIViewPresenterBase>()) Release(*presenter);
}

}  // namespace Zendrik::Game

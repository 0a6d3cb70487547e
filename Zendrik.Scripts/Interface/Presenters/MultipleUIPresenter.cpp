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

Awaiter<std::unique_ptr<UIViewPresenterBase>> MultipleUIPresenterFactory::Instantiate(
    const Engine::ServiceClass& presenter, Ref<Engine::Object> parent) {
  const ScreenRow& row = ScreenContext::Current().Rows.Get(presenter.Type);
  const Engine::LoadHandle<Engine::Object> source = Engine::Assets::Current().Load<Engine::Object>(row.Template);
  co_await source.Done();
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
  if (!_dynamicContainer) co_return nullptr;
  ScreenPool::Item* item = _pool.TakeIdle();
  if (!item) {
    std::unique_ptr<UIViewPresenterBase> made = co_await _factory.Instantiate(presenter, _dynamicContainer);
    if (!made) co_return nullptr;
    item = &_pool.Add(std::move(made));
  }
  auto* const taken = static_cast<MultipleUIPresenterBase*>(item);
  if (_dynamicContainer) taken->Return(*_dynamicContainer);
  co_return taken;
}

void AnyMultipleUIPresenterPool::Release(MultipleUIPresenterBase& presenter) {
  if (!_pool.IsHandedOut(presenter)) return;
  // One that still counted as shown would hold popups back for good.
  if (presenter.ViewIsShowed().Value()) presenter.HideView(false);
  presenter.Release(_staticContainer.Get());
  presenter.HasViewInstance() ? _pool.Return(presenter) : _pool.Drop(presenter);
}

void AnyMultipleUIPresenterPool::ReleaseAll() {
  for (MultipleUIPresenterBase* presenter : _pool.HandedOut<MultipleUIPresenterBase>()) Release(*presenter);
}

MultipleUIPresenterPoolFactory::MultipleUIPresenterPoolFactory(MultipleUIPresenterFactory& factory,
                                                               UILayerStackManager& layers)
    : _factory(factory), _root(layers.PoolRoot) {}

void MultipleUIPresenterPoolFactory::Dispose() {
  for (const auto& [type, pool] : _pools) pool->Dispose();
}

UIViewPresenterBase& AnyUIViewFactory::Take(const Engine::ServiceClass& presenter) {
  auto* taken = static_cast<UIViewPresenterBase*>(_pool.TakeIdle());
  if (!taken) {
    taken = &static_cast<UIViewPresenterBase&>(_pool.Add(_scope.Make<UIViewPresenterBase>(presenter)));
    taken->SetView(_root->AddChild(_prefab->Owner().Clone()).Find<UIView>());
  }
  taken->ShowView(false);
  return *taken;
}

void AnyUIViewFactory::Release(UIViewPresenterBase& presenter) {
  if (!_pool.IsHandedOut(presenter)) return;
  presenter.HideView(false);
  _pool.Return(presenter);
}

void AnyUIViewFactory::ReleaseAll() {
  for (UIViewPresenterBase* presenter : _pool.HandedOut<UIViewPresenterBase>()) Release(*presenter);
}

}  // namespace Zendrik::Game

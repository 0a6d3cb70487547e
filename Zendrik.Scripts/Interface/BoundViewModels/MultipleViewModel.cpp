#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.DataBinding/Binding/UIBindingBrain.h"
#include "Zendrik.Scripts/Interface/Screens/SpawnView.h"

namespace Zendrik::Game {

Engine::Object* ViewParent::Get() const {
  if (!_property) return _fixed.Get();
  return _property->Value() ? &_property->Value()->Owner() : nullptr;
}

MultipleViewModelBase::MultipleViewModelBase(NewModel model, UIBindingBrain& existing)
    : BindingViewModel(std::move(model)), _loads(false) {
  Bind(existing);
}

MultipleViewModelBase::MultipleViewModelBase(NewModel model, const UIBindingBrainPropertyAsset& brainProperty)
    : BindingViewModel(std::move(model)),
      _loads(false),
      _brains(brainProperty.Listen(On<&MultipleViewModelBase::BindGiven>(this))) {}

Engine::Object* MultipleViewModelBase::CreateInstance(const Engine::LoadHandle<Engine::Object>& source,
                                                      const ScreenRow&) {
  return SpawnView(source, _parent.Get());
}

void MultipleViewModelBase::BindGiven(const Ref<UIBindingBrain>& brain) {
  if (brain && !IsDisposed()) Bind(*brain);
}

void AnyViewModelPool::Release(MultipleViewModelBase& viewModel) {
  if (!_pool.IsHandedOut(viewModel)) return;
  viewModel.ReleaseInstanceIfRequired();
  _pool.Return(viewModel);
}

void AnyViewModelPool::ReleaseAll() {
  for (MultipleViewModelBase* viewModel : _pool.HandedOut<MultipleViewModelBase>()) Release(*viewModel);
}

Awaiter<> ShowInTurn(std::vector<BindingViewModel*> viewModels, double totalDuration, CancellationToken token,
                     Completion repeatableAction) {
  for (BindingViewModel* viewModel : viewModels) viewModel->CreateInstanceIfRequired();
  for (const BindingViewModel* viewModel : viewModels) {
    while (viewModel->IsLoading()) co_await Engine::NextFrame(token);
  }
  for (BindingViewModel* viewModel : viewModels) {
    const double interval = totalDuration / static_cast<double>(viewModels.size());
    co_await (repeatableAction ? Engine::Seconds(interval, token) : Engine::UnscaledSeconds(interval, token));
    if (viewModel->HasTemplateInstance()) viewModel->Show(repeatableAction);
  }
}

}  // namespace Zendrik::Game

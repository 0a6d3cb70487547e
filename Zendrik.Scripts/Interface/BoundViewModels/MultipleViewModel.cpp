#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.DataBinding/Binding/UIBindingBrain.h"
#include "Zendrik.Scripts/Interface/Screens/SpawnView.h"

namespace Zendrik::Game {

Engine::Object* ViewParent::Get() const {
  if (!_property) return _fixed.Get();
  const Ref<Engine::Rectangle>& parent = _property->Value();
  return parent ? &parent->Owner() : nullptr;
}

MultipleViewModelBase::MultipleViewModelBase(NewModel model, UIBindingBrain& existing)
    : BindingViewModel(std::move(model)), _loads(false) {
  Bind(existing);
}

MultipleViewModelBase::MultipleViewModelBase(NewModel model, const UIBindingBrainPropertyAsset& brainProperty)
    : BindingViewModel(std::move(model)),
      _loads(false),
      _brains(brainProperty.Listen(On<&MultipleViewModelBase::BindExisting>(this))) {}

Engine::Object* MultipleViewModelBase::CreateInstance(const Engine::LoadHandle<Engine::Object>& source,
                                                      const ScreenRow&) {
  return SpawnView(source, _parent.Get());
}

// Called when another screen has chosen the part of its view that this item uses.
void MultipleViewModelBase::BindExisting(const Ref<UIBindingBrain>& part) {
  if (part && !IsDisposed()) Bind(*part);
}

void AnyViewModelPool::Release(MultipleViewModelBase& viewModel) {
  if (!_pool.IsInUse(viewModel)) return;
  viewModel.ReleaseInstanceIfRequired();
  _pool.Return(viewModel);
}

void AnyViewModelPool::ReleaseAll() {
  for (MultipleViewModelBase* viewModel : _pool.ItemsInUse<MultipleViewModelBase>()) Release(*viewModel);
}

// Shows the items of a list one after the other, and calls `repeatableAction` for each. This parameter also chooses the
// clock: with an action, the game's time counts, and without one, real time.
Awaiter<> ShowInTurn(std::vector<BindingViewModel*> viewModels, double totalDuration, CancellationToken token,
                     Completion repeatableAction) {
  for (BindingViewModel* viewModel : viewModels) viewModel->CreateInstanceIfRequired();
  for (const BindingViewModel* viewModel : viewModels) {
    while (viewModel->IsLoading()) co_await Engine::NextFrame(token);
  }

  const double secondsForEach = totalDuration / static_cast<double>(viewModels.size());
  for (BindingViewModel* viewModel : viewModels) {
    if (repeatableAction) {
      co_await Engine::Seconds(secondsForEach, token);
    } else {
      co_await Engine::UnscaledSeconds(secondsForEach, token);
    }

    const bool couldBeLoaded = viewModel->HasTemplateInstance();
    if (couldBeLoaded) viewModel->Show(repeatableAction);
  }
}

}  // namespace Zendrik::Game

#include "Zendrik.Scripts/Interface/Views/View.h"

#include "Engine/Objects/Lifetime.h"
#include "Engine/Objects/World.h"

namespace Zendrik::Game {

ViewBase::ViewBase(ViewModelBase& viewModel, Engine::Component& instance)
    : _viewModel(&viewModel), _instance(instance) {
  Keep(viewModel._destroyed.Listen(On<&ViewBase::OnViewModelDestroyed>(this)));
  viewModel.IsAttached.SetValue(true);
}

ViewBase::~ViewBase() {
  ViewModelBase* const viewModel = _viewModel;
  Detach(false);
  if (viewModel) viewModel->IsAttached.SetValue(false);
  if (_ownsInstance) DestroyInstance();
}

void ViewBase::Bind() {
  if (!_instance || !_viewModel || std::exchange(_isBound, true)) return;
  if (auto* const component = dynamic_cast<ViewComponent*>(_instance.Get())) {
    Keep(component->Destroyed.Listen(On<&ViewBase::Destroy>(this)));
  } else {
    Engine::UntilDestroyed(_instance->Owner()).OnCancelled([this, lifeTime = LifeTimeToken()] {
      if (!lifeTime.IsCancelled()) Destroy();
    });
  }
  BindViewModel();
}

void ViewBase::Dispose() {
  Detach(true);
}

void ViewBase::Destroy() {
  Dispose();
  DestroyInstance();
}

ViewModelBase& ViewBase::AnyViewModel() const {
  if (!_viewModel) throw Framework::InvalidOperationError("The view has been disposed.");
  return *_viewModel;
}

void ViewBase::DestroyInstance() {
  if (_instance) Engine::Destroy(_instance->Owner());
}

ViewBase& ViewBase::AdoptPart(ViewBase* part) {
  _parts.emplace_back(part);
  part->Bind();
  return *part;
}

// Without hooks where the derived part of the view or of its view model is gone already.
void ViewBase::Detach(bool callsHooks) {
  if (!_viewModel) return;
  ClearBindings();
  _lifeTime.Cancel();
  // The parts stay in memory: this may run inside a handler of theirs.
  for (const auto& part : _parts) callsHooks ? part->Dispose() : part->Detach(false);
  if (callsHooks && std::exchange(_isBound, false)) UnbindViewModel();
  ViewModelBase* const viewModel = std::exchange(_viewModel, nullptr);
  if (callsHooks && viewModel) viewModel->IsAttached.SetValue(false);
}

ActivationViewBase::ActivationViewBase(ViewModelBase& viewModel, Engine::Component& instance)
    : ViewBase(viewModel, instance) {
  Keep(viewModel.CallShow.OnCall.Listen(On<&ActivationViewBase::Activate>(this)));
  Keep(viewModel.CallHide.OnCall.Listen(On<&ActivationViewBase::Deactivate>(this)));
  Keep(viewModel.CallDispose.OnCall.Listen(On<&ActivationViewBase::Destroy>(this)));
}

void ActivationViewBase::Activate() {
  if (Root()) Root()->SetActive(true);
}

void ActivationViewBase::Deactivate() {
  if (Root()) Root()->SetActive(false);
}

void ActivationViewBase::FollowBackground(const BlurDemand& demand, UIWindowComponent& window) {
  Follow(demand.IsBackgroundActive, [&window](bool isActive) { window.SetBackgroundActive(isActive); });
}

void ActivationViewBase::OnViewModelDestroyed() {
  ViewBase::OnViewModelDestroyed();
  DestroyInstance();
}

}  // namespace Zendrik::Game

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
  Detach();
  if (viewModel) viewModel->IsAttached.SetValue(false);
  if (_ownsInstance) DestroyInstance();
}

void ViewBase::Bind() {
  if (!_instance || !_viewModel || _isBound) return;
  _isBound = true;
  EndWithInstance();
  BindViewModel();
}

// `_instance` is the component that shows the view's values on the screen. Only a ViewComponent has an event for its
// end. For any other component, the end of its object counts.
void ViewBase::EndWithInstance() {
  auto* const component = dynamic_cast<ViewComponent*>(_instance.Get());
  if (component) {
    Keep(component->Destroyed.Listen(On<&ViewBase::Destroy>(this)));
  } else {
    // UntilDestroyed returns a CancellationToken, which is cancelled when the object is destroyed.
    Engine::UntilDestroyed(_instance->Owner()).OnCancelled([this, lifeTime = LifeTimeToken()] {
      const bool isDisposed = lifeTime.IsCancelled();  // `this` may be destroyed then
      if (!isDisposed) Destroy();
    });
  }
}

// The views of the parts are only disposed and not destroyed, for one of them may be calling this function.
void ViewBase::Dispose() {
  if (!_viewModel) return;
  EndBindings();
  for (const auto& part : _parts) part->Dispose();

  const bool wasBound = std::exchange(_isBound, false);
  if (wasBound) UnbindViewModel();

  // UnbindViewModel may have called Dispose again.
  ViewModelBase* const viewModel = std::exchange(_viewModel, nullptr);
  if (viewModel) viewModel->IsAttached.SetValue(false);
}

// Called when the view or its view model is being destroyed. So it calls neither virtual functions of the view nor the
// view model.
void ViewBase::Detach() {
  if (!_viewModel) return;
  EndBindings();
  for (const auto& part : _parts) part->Detach();
  _viewModel = nullptr;
}

void ViewBase::EndBindings() {
  ClearBindings();
  _lifeTime.Cancel();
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

// A screen can consist of several views, for example one for the screen and one for its timer.
ViewBase& ViewBase::AdoptPart(ViewBase* part) {
  _parts.emplace_back(part);
  part->Bind();
  return *part;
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

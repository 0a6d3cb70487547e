#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

#include "Engine/Interface/Canvas.h"
#include "Zendrik.Scripts/Interface/Blur/BlurController.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/UIViewModelService.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Interface/Screens/SpawnView.h"

namespace Zendrik::Game {

SingletonViewModelBase::SingletonViewModelBase(NewModel model) : BindingViewModel(std::move(model)) {
  if (ScreenContext* context = ScreenContext::TryCurrent()) context->ViewModels().Register(*this);
}

SingletonViewModelBase::~SingletonViewModelBase() {
  HandleShowedChanged(false);
  if (ScreenContext* context = ScreenContext::TryCurrent()) context->ViewModels().Unregister(*this);
}

void SingletonViewModelBase::Dispose() {
  if (ScreenContext* context = ScreenContext::TryCurrent()) context->ViewModels().Unregister(*this);
  BindingViewModel::Dispose();
}

Engine::Object* SingletonViewModelBase::CreateInstance(const Engine::LoadHandle<Engine::Object>& source,
                                                       const ScreenRow& row) {
  return SpawnView(source, row);
}

void SingletonViewModelBase::HandleShowedChanged(bool isShowed) {
  ScreenContext* const context = ScreenContext::TryCurrent();
  if (!context) return;
  const bool blocks = isShowed && !dynamic_cast<IAvailableForPopupView*>(this);
  blocks ? context->Popups.AddBlocker(this, typeid(*this)) : context->Popups.RemoveBlocker(this);
}

void BlockerSingletonViewModelBase::Show(Completion completion) {
  ForgetLostView();
  if (!IsDisposed()) _block.Raise();
  SingletonViewModelBase::Show(std::move(completion));
}

BlurSingletonViewModelBase::BlurSingletonViewModelBase(NewModel model, BlurController& blur)
    : BlockerSingletonViewModelBase(std::move(model), blur.Feedback()), BlurDemand(blur) {}

void BlurSingletonViewModelBase::Show(Completion completion) {
  ForgetLostView();
  if (IsDisposed() || (IsDemandingBlur() && !_isShowPending)) return;
  if (completion) _completions.push_back(std::move(completion));
  if (!std::exchange(_isShowPending, true)) Forget(ShowProcess());
}

Awaiter<> BlurSingletonViewModelBase::ShowProcess() {
  bool isBlurred = false;
  try {
    isBlurred = co_await DemandBlur();
  } catch (...) {
    Engine::Log::Exception(std::current_exception());
  }
  if (!isBlurred) {
    if (!IsDemandingBlur()) LeaveStage();
    co_return;
  }
  _isShowPending = false;
  BlockerSingletonViewModelBase::Show([completions = std::exchange(_completions, {})] {
    for (const Completion& completion : completions) completion();
  });
  if (IsShowed()) CreateInstanceIfRequired([this] { ShowBackground(false, IsBackgroundActive.Value()); });
}

void BlurSingletonViewModelBase::LeaveStage() {
  _isShowPending = false;
  const std::vector<Completion> cutShort = std::exchange(_completions, {});
  BlockerSingletonViewModelBase::LeaveStage();
  WithdrawBlur();
  if (IsDisposed()) return;
  for (const Completion& completion : cutShort) Engine::Guard(completion);
}

void BlurSingletonViewModelBase::ShowBackground(bool, bool isActive) const {
  const Engine::Object* const background = TemplateInstance() ? TemplateInstance()->FindChild("Background") : nullptr;
  if (auto* const group = background ? background->Find<Engine::CanvasGroup>() : nullptr) {
    group->Alpha = isActive ? 1 : 0;
  }
}

}  // namespace Zendrik::Game

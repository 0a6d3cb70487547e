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

// Called when the screen was shown or hidden. While it is shown, no popup comes up by itself, unless it is a part of
// the HUD.
void SingletonViewModelBase::HandleShowedChanged(bool isShowed) {
  ScreenContext* const context = ScreenContext::TryCurrent();
  if (!context) return;
  const bool isPartOfHud = dynamic_cast<IAvailableForPopupView*>(this) != nullptr;
  if (isShowed && !isPartOfHud) {
    context->Popups.AddBlocker(this, typeid(*this));
  } else {
    context->Popups.RemoveBlocker(this);
  }
}

// Shows the screen, and keeps widgets from coming up until it is hidden.
void BlockerSingletonViewModelBase::Show(Completion completion) {
  // Releasing a lost view would let widgets come up again, so this has to be done first.
  ForgetLostView();
  if (!IsDisposed()) _widgetsBlock.Raise();
  SingletonViewModelBase::Show(std::move(completion));
}

BlurSingletonViewModelBase::BlurSingletonViewModelBase(NewModel model, BlurController& blur)
    : BlockerSingletonViewModelBase(std::move(model), blur.Feedback()), BlurDemand(blur) {}

// Shows the screen as soon as the game behind it is blurred.
void BlurSingletonViewModelBase::Show(Completion completion) {
  ForgetLostView();
  const bool isShown = IsDemandingBlur() && !_isShowPending;
  if (IsDisposed() || isShown) return;

  // If a show is already waiting for the blur, it will call this completion too.
  if (completion) _completions.push_back(std::move(completion));
  if (_isShowPending) return;
  _isShowPending = true;
  Forget(ShowProcess());
}

// Waits for the blur, and then shows the screen.
Awaiter<> BlurSingletonViewModelBase::ShowProcess() {
  bool isBlurred = false;
  try {
    isBlurred = co_await DemandBlur();
  } catch (...) {
    Engine::Log::Exception(std::current_exception());
  }
  if (!isBlurred) {
    // The screen was hidden meanwhile, or the game can't be blurred. But if Show was called again since, another
    // ShowProcess is waiting for the blur, and must not be disturbed.
    if (!IsDemandingBlur()) CleanUpShow();
    co_return;
  }

  _isShowPending = false;
  BlockerSingletonViewModelBase::Show([completions = std::exchange(_completions, {})] {
    for (const Completion& completion : completions) completion();
  });
  if (IsShowed()) CreateInstanceIfRequired([this] { ShowBackground(false, IsBackgroundActive.Value()); });
}

// Removes the blur, and lets widgets come up again. If Show is still waiting for the blur, ends that, and calls its
// completions.
void BlurSingletonViewModelBase::CleanUpShow() {
  _isShowPending = false;
  const std::vector<Completion> completions = std::exchange(_completions, {});
  BlockerSingletonViewModelBase::CleanUpShow();
  WithdrawBlur();
  if (IsDisposed()) return;
  for (const Completion& completion : completions) Engine::Guard(completion);
}

// Shows or hides the view's own background, which is the object "Background". Not all views have one.
void BlurSingletonViewModelBase::ShowBackground(bool, bool isActive) const {
  const Engine::Object* const view = TemplateInstance();
  const Engine::Object* const background = view ? view->FindChild("Background") : nullptr;
  if (!background) return;
  auto* const group = background->Find<Engine::CanvasGroup>();
  if (group) group->Alpha = isActive ? 1 : 0;
}

}  // namespace Zendrik::Game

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

// Popups that come up by themselves wait until this screen is hidden, unless it is an IAvailableForPopupView.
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

void BlockerSingletonViewModelBase::Show(Completion completion) {
  // If somebody else has destroyed the view, ForgetLostView hides the screen. Hiding it lowers _widgetsBlock, so
  // ForgetLostView has to be called before Raise.
  ForgetLostView();
  if (!IsDisposed()) _widgetsBlock.Raise();  // keeps widgets away until the screen is hidden
  SingletonViewModelBase::Show(std::move(completion));
}

BlurSingletonViewModelBase::BlurSingletonViewModelBase(NewModel model, BlurController& blur)
    : BlockerSingletonViewModelBase(std::move(model), blur.Feedback()), BlurDemand(blur) {}

void BlurSingletonViewModelBase::Show(Completion completion) {
  ForgetLostView();  // if somebody else has destroyed the view, the screen counts as hidden, and can be shown again
  if (IsDisposed()) return;

  // The demand for the blur lasts from the first call of Show until the screen is hidden. At first, Show waits for the
  // blur (_isShowPending), and then the screen is shown.
  const bool isWaitingForBlur = _isShowPending;
  const bool isShown = !isWaitingForBlur && IsDemandingBlur();
  if (isShown) return;  // `completion` is called when the screen appears, and it won't appear a second time

  if (completion) _completionsOfShow.push_back(std::move(completion));
  if (isWaitingForBlur) return;  // the earlier call shows the screen
  _isShowPending = true;
  Forget(ShowProcess());
}

// The second half of Show: waits until the game behind the screen is blurred, and then shows the screen.
Awaiter<> BlurSingletonViewModelBase::ShowProcess() {
  bool isBlurred = false;  // stays false if the screen is hidden meanwhile, or if the game can't be blurred
  try {
    isBlurred = co_await DemandBlur();
  } catch (...) {
    Engine::Log::Exception(std::current_exception());
  }
  if (isBlurred) co_return ShowOverBlur();

  // This demand for the blur has ended, also after an error. If there is a new one, Show was called again meanwhile,
  // and another ShowProcess will show the screen.
  const bool wasShowCalledAgain = IsDemandingBlur();
  if (!wasShowCalledAgain) CleanUpShow();  // also calls those who wait for the end of Show
}

// Shows the screen when the game behind it is blurred. Show may have been called several times until then, each time
// with a completion.
void BlurSingletonViewModelBase::ShowOverBlur() {
  _isShowPending = false;
  BlockerSingletonViewModelBase::Show([completions = std::exchange(_completionsOfShow, {})] {
    for (const Completion& completion : completions) completion();
  });

  // Some views have a background of their own, which is needed, for example, if the screen lies over another one. One
  // of the completions may already have hidden the screen again.
  if (IsShowed()) CreateInstanceIfRequired([this] { ShowBackground(IsBackgroundActive.Value()); });
}

// Called when the screen is hidden or couldn't be shown. If Show is still waiting for the blur, its completions are
// called now, so that nobody waits for ever.
void BlurSingletonViewModelBase::CleanUpShow() {
  _isShowPending = false;
  const std::vector<Completion> completionsOfShow = std::exchange(_completionsOfShow, {});
  BlockerSingletonViewModelBase::CleanUpShow();  // lets widgets appear on the board again
  WithdrawBlur();                                // removes the blur, or ends the wait for it
  if (IsDisposed()) return;                      // a disposed screen calls nobody any more
  for (const Completion& completion : completionsOfShow) Engine::Guard(completion);
}

// The view's own background is needed where the blurred game can't be the background.
void BlurSingletonViewModelBase::ShowBackground(bool isActive) const {
  const Engine::Object* const view = TemplateInstance();
  const Engine::Object* const background = view ? view->FindChild("Background") : nullptr;
  if (!background) return;
  auto* const group = background->Find<Engine::CanvasGroup>();
  if (group) group->Alpha = isActive ? 1 : 0;
}

}  // namespace Zendrik::Game

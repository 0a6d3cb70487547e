#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"

#include <fmt/format.h>

#include "Engine/Content/Assets.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Zendrik.Scripts/Interface/Blur/BlurController.h"
#include "Zendrik.Scripts/Interface/Presenters/UIPresenterService.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Interface/Screens/SpawnView.h"

namespace Zendrik::Game {

SingletonUIPresenterBase::SingletonUIPresenterBase() {
  ScreenContext* const context = ScreenContext::TryCurrent();
  if (context) context->Presenters().Register(*this);
}

SingletonUIPresenterBase::~SingletonUIPresenterBase() {
  ScreenContext* const context = ScreenContext::TryCurrent();
  if (context) context->Presenters().Unregister(*this);
}

// Shows the screen, and then calls the completion. The view may have to be loaded first.
void SingletonUIPresenterBase::ShowView(bool useAnimation, Completion completion) {
  if (Disposed().Value()) return;
  if (ViewIsShowed().Value()) {
    if (completion) completion();
    return;
  }

  // If a show is already waiting for the view or for the blur, it will call this completion too.
  if (completion) _completions.push_back(std::move(completion));
  if (_isShowPending) return;
  _isShowPending = true;
  Forget(ShowWhenReady(useAnimation, ++_shows));
}

// Waits for the blur, if the screen needs it, and loads the view if there is none yet. Then shows the view. `number` is
// the value that _shows has for this show: if _shows changes, the screen was hidden meanwhile.
Awaiter<> SingletonUIPresenterBase::ShowWhenReady(bool useAnimation, unsigned number) {
  try {
    const bool isPrepared = co_await PrepareShow();
    if (!isPrepared && number == _shows) DropPendingShow();
    if (number == _shows) co_await CreateInstanceIfRequiredAsync();
  } catch (...) {
    Engine::Log::Exception(std::current_exception());
  }
  const bool wasHidden = number != _shows;
  if (wasHidden) co_return;

  _isShowPending = false;
  Completion completeAll;
  if (!_completions.empty()) {
    completeAll = [completions = std::exchange(_completions, {})] {
      for (const Completion& completion : completions) completion();
    };
  }
  if (HasViewInstance()) {
    UIViewPresenterBase::ShowView(useAnimation, std::move(completeAll));
    co_return;
  }

  // The view couldn't be loaded. Log this, and let nobody wait in vain.
  CleanUpShow();
  Engine::Guard([this] { ThrowNoView(); });
  if (completeAll) completeAll();
}

// Hides the screen, and then calls the completion. Also ends a show that is still waiting.
void SingletonUIPresenterBase::HideView(bool useAnimation, Completion completion) {
  // If a show is still waiting for the view or for the blur, it ends here, and its completions are called below.
  const std::vector<Completion> showCompletions = std::exchange(_completions, {});
  DropPendingShow();
  CleanUpShow();
  UIViewPresenterBase::HideView(useAnimation, std::move(completion));
  for (const Completion& showCompletion : showCompletions) Engine::Guard(showCompletion);
}

// Ends the show that is still waiting for the view or for the blur. Its completions are not called.
void SingletonUIPresenterBase::DropPendingShow() {
  ++_shows;
  _isShowPending = false;
  _completions.clear();
}

Awaiter<> SingletonUIPresenterBase::WaitUntilHidden() {
  while (_isShowPending || ViewIsShowed().Value()) co_await Engine::NextFrame();
}

// Loads the view if there is none yet. Returns whether there is one now.
Awaiter<bool> SingletonUIPresenterBase::CreateInstanceIfRequiredAsync(std::string_view containerName) {
  if (HasViewInstance() || Disposed().Value()) co_return HasViewInstance();

  // If the view is already loading, wait for that.
  const bool isLoading = _load && !_load->IsCompleted();
  if (!isLoading) _load = Load(std::string(containerName));
  const Awaiter<> load = *_load;  // a copy, because _load is emptied if the view is released meanwhile
  co_await load;
  co_return HasViewInstance();
}

// Loads the template of the row, and makes the view from it. `containerName` is the template's name if there are
// several rows, and otherwise empty.
Awaiter<> SingletonUIPresenterBase::Load(std::string containerName) {
  const ScreenStorage& rows = ScreenContext::Current().Rows;
  const ScreenRow* const row =
      containerName.empty() ? &rows.Get(typeid(*this)) : rows.Find(typeid(*this), containerName);
  if (!row) co_return Engine::Logger::LogError("Not found Container " + containerName);

  // ReleaseInstanceIfRequired may be called during the load. The view isn't needed any more then.
  const Framework::CancellationToken released = _release.Token();
  const Engine::LoadHandle<Engine::Object> source = Engine::Assets::Current().Load<Engine::Object>(row->Template);
  co_await Engine::WasCancelled(OrCancelled(source.Done(), released));
  if (released.IsCancelled()) co_return source.ReleaseWhenDone();

  Engine::Object* const instance = SpawnView(source, *row);
  if (!instance) co_return;
  auto* const view = instance->Find<UIView>();
  if (!view) {
    Engine::Logger::LogError(fmt::format("has not UIView for {0}", row->Template));
    co_return Destroy(*instance);
  }
  SetAudioContainerKey(row->AudioContainerKey);
  SetView(view);
  OnViewLoaded();
}

// Hides the screen, and destroys its view.
void SingletonUIPresenterBase::ReleaseInstanceIfRequired() {
  // A derived class may override HideView to release the view. So don't call the override, which would call this again.
  const bool isShown = ViewIsShowed().Value() || _isShowPending;
  if (isShown) SingletonUIPresenterBase::HideView(/*useAnimation=*/false);

  // If the view is still loading, it won't be made.
  _load.reset();
  std::exchange(_release, {}).Cancel();

  UIView* const view = AnyView();
  if (view) Destroy(view->Owner());
  SetView(nullptr);
}

// Called when the presenter is disposed.
void SingletonUIPresenterBase::OnDispose() {
  DropPendingShow();
  CleanUpShow();
  _release.Cancel();
  ScreenContext* const context = ScreenContext::TryCurrent();
  if (context) context->Presenters().Unregister(*this);
  UIViewPresenterBase::OnDispose();
}

Awaiter<bool> BlockerSingletonUIPresenterBase::PrepareShow() {
  _widgetsBlock.Raise();
  return Framework::ToAsync(true);
}

BlurSingletonUIPresenterBase::BlurSingletonUIPresenterBase(BlurController& blur)
    : BlockerSingletonUIPresenterBase(blur.Feedback()), BlurDemand(blur) {
  UntilDisposed().Follow(IsBackgroundActive, [this](bool) { OnViewLoaded(); });
}

// Waits for the blur, and then keeps widgets from coming up. Returns false if the screen was hidden meanwhile.
Awaiter<bool> BlurSingletonUIPresenterBase::PrepareShow() {
  const bool isBlurred = co_await DemandBlur();
  if (!isBlurred) co_return false;
  co_return co_await BlockerSingletonUIPresenterBase::PrepareShow();
}

void BlurSingletonUIPresenterBase::CleanUpShow() {
  BlockerSingletonUIPresenterBase::CleanUpShow();
  WithdrawBlur();
}

// Shows the view's own background if the blurred game can't be the background.
void BlurSingletonUIPresenterBase::OnViewLoaded() {
  const UIView* const view = AnyView();
  if (view) view->SetBackgroundActive(IsBackgroundActive.Value());
}

}  // namespace Zendrik::Game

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

void SingletonUIPresenterBase::ShowView(bool useAnimation, Completion completion) {
  if (Disposed().Value()) return;
  if (ViewIsShowed().Value()) {
    if (completion) completion();
    return;
  }

  // If an earlier call of ShowView is still waiting, for example for the view to load, it will call this completion
  // too.
  if (completion) _completions.push_back(std::move(completion));
  if (_isShowPending) return;
  _isShowPending = true;
  Forget(ShowWhenReady(useAnimation));
}

// The second half of ShowView. PrepareShow blurs the game behind the screen, if the screen needs this.
Awaiter<> SingletonUIPresenterBase::ShowWhenReady(bool useAnimation) {
  // CancelPendingShow raises _hideCount when the screen is hidden.
  const auto wasHidden = [this, countAtStart = _hideCount] { return _hideCount != countAtStart; };
  try {
    const bool isPrepared = co_await PrepareShow();
    if (wasHidden()) co_return;
    if (!isPrepared) co_return CancelPendingShow();  // somebody has called off the blur, so the screen can't be shown
    co_await CreateInstanceIfRequiredAsync();
  } catch (...) {
    Engine::Log::Exception(std::current_exception());
  }

  // Even after an error, somebody may wait for the end of ShowView. If there is no view, FinishShow only tells them.
  if (!wasHidden()) FinishShow(useAnimation);
}

// The end of ShowView, when the view is loaded.
void SingletonUIPresenterBase::FinishShow(bool useAnimation) {
  _isShowPending = false;

  // A view takes only one completion. So make one that calls all of them.
  Completion completeAll;
  if (!_completions.empty()) {
    completeAll = [completions = std::exchange(_completions, {})] {
      for (const Completion& completion : completions) completion();
    };
  }
  if (HasViewInstance()) return UIViewPresenterBase::ShowView(useAnimation, std::move(completeAll));

  // The view couldn't be loaded. The completions are called all the same, so that nobody waits forever.
  CleanUpShow();                             // removes the blur, and lets widgets appear again
  Engine::Guard([this] { ThrowNoView(); });  // logs the error that ThrowNoView throws
  if (completeAll) completeAll();
}

void SingletonUIPresenterBase::HideView(bool useAnimation, Completion completion) {
  // Whoever has called ShowView may still wait for its completion, so it is called at the end.
  const std::vector<Completion> showCompletions = std::exchange(_completions, {});
  CancelPendingShow();
  CleanUpShow();  // removes the blur, and lets widgets appear on the board again
  UIViewPresenterBase::HideView(useAnimation, std::move(completion));
  for (const Completion& showCompletion : showCompletions) Engine::Guard(showCompletion);  // calls it, and logs errors
}

void SingletonUIPresenterBase::CancelPendingShow() {
  ++_hideCount;  // ShowWhenReady looks at this after each wait
  _isShowPending = false;
  _completions.clear();
}

Awaiter<> SingletonUIPresenterBase::WaitUntilHidden() {
  while (_isShowPending || ViewIsShowed().Value()) co_await Engine::NextFrame();
}

// If the screen has several templates for its view, `containerName` says which one to load.
Awaiter<bool> SingletonUIPresenterBase::CreateInstanceIfRequiredAsync(std::string_view containerName) {
  if (HasViewInstance()) co_return true;
  if (Disposed().Value()) co_return false;

  const bool isLoading = _load && !_load->IsCompleted();
  if (!isLoading) _load = Load(std::string(containerName));
  const Awaiter<> load = *_load;  // a copy, because _load is emptied if the view is released meanwhile
  co_await load;
  co_return HasViewInstance();
}

// Each presenter has a row in Content/Screens/ that names its template. If it has several, `containerName` says which
// one to use.
Awaiter<> SingletonUIPresenterBase::Load(std::string containerName) {
  const ScreenStorage& rows = ScreenContext::Current().Rows;
  const ScreenRow* const row =
      containerName.empty() ? &rows.Get(typeid(*this)) : rows.Find(typeid(*this), containerName);
  if (!row) co_return Engine::Logger::LogError("Not found Container " + containerName);

  // ReleaseInstanceIfRequired ends the load early, by cancelling this token. WasCancelled only keeps the wait from
  // throwing an error then.
  const Framework::CancellationToken released = _stopLoad.Token();
  const Engine::LoadHandle<Engine::Object> source = Engine::Assets::Current().Load<Engine::Object>(row->Template);
  co_await Engine::WasCancelled(OrCancelled(source.Done(), released));
  if (released.IsCancelled()) co_return source.ReleaseWhenDone();
  MakeViewOf(source, *row);
}

// `row` names the layer of the screen and its sounds.
void SingletonUIPresenterBase::MakeViewOf(const Engine::LoadHandle<Engine::Object>& source, const ScreenRow& row) {
  Engine::Object* const instance = SpawnView(source, row);
  if (!instance) return;
  auto* const view = instance->Find<UIView>();
  if (!view) {
    Engine::Logger::LogError(fmt::format("has not UIView for {0}", row.Template));
    return Destroy(*instance);
  }
  SetAudioContainerKey(row.AudioContainerKey);
  SetView(view);
  OnViewLoaded();
}

void SingletonUIPresenterBase::ReleaseInstanceIfRequired() {
  // A derived class may override HideView to release the view. So don't call the override, which would call
  // ReleaseInstanceIfRequired again.
  const bool isShown = ViewIsShowed().Value() || _isShowPending;
  if (isShown) SingletonUIPresenterBase::HideView(/*useAnimation=*/false);

  // If the view is still loading, let Load end without making it.
  _load.reset();
  std::exchange(_stopLoad, {}).Cancel();

  UIView* const view = AnyView();
  if (view) Destroy(view->Owner());
  SetView(nullptr);
}

void SingletonUIPresenterBase::OnDispose() {
  CancelPendingShow();
  CleanUpShow();       // removes the blur, and lets widgets appear again
  _stopLoad.Cancel();  // if the view is still loading, Load ends without making it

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

Awaiter<bool> BlurSingletonUIPresenterBase::PrepareShow() {
  const bool isBlurred = co_await DemandBlur();
  if (!isBlurred) co_return false;  // the screen was hidden meanwhile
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

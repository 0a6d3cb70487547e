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
  if (ScreenContext* context = ScreenContext::TryCurrent()) context->Presenters().Register(*this);
}

SingletonUIPresenterBase::~SingletonUIPresenterBase() {
  if (ScreenContext* context = ScreenContext::TryCurrent()) context->Presenters().Unregister(*this);
}

void SingletonUIPresenterBase::ShowView(bool useAnimation, Completion completion) {
  if (Disposed().Value()) return;
  if (ViewIsShowed().Value()) {
    if (completion) completion();
    return;
  }
  if (completion) _completions.push_back(std::move(completion));
  if (!std::exchange(_isShowPending, true)) Forget(ShowWhenReady(useAnimation, ++_shows));
}

Awaiter<> SingletonUIPresenterBase::ShowWhenReady(bool useAnimation, unsigned number) {
  try {
    const bool hasStage = co_await TakeStage();
    if (!hasStage && number == _shows) DropPendingShow();
    if (number == _shows) co_await CreateInstanceIfRequiredAsync();
  } catch (...) {
    Engine::Log::Exception(std::current_exception());
  }
  if (number != _shows) co_return;

  _isShowPending = false;
  Completion complete;
  if (!_completions.empty()) {
    complete = [completions = std::exchange(_completions, {})] {
      for (const Completion& completion : completions) completion();
    };
  }
  if (HasViewInstance()) co_return UIViewPresenterBase::ShowView(useAnimation, std::move(complete));
  LeaveStage();
  Engine::Guard([this] { ThrowNoView(); });
  if (complete) complete();
}

void SingletonUIPresenterBase::HideView(bool useAnimation, Completion completion) {
  // A show that was still waiting is over as well.
  const std::vector<Completion> cutShort = std::exchange(_completions, {});
  DropPendingShow();
  LeaveStage();
  UIViewPresenterBase::HideView(useAnimation, std::move(completion));
  for (const Completion& shown : cutShort) Engine::Guard(shown);
}

void SingletonUIPresenterBase::DropPendingShow() {
  ++_shows;
  _isShowPending = false;
  _completions.clear();
}

Awaiter<> SingletonUIPresenterBase::WaitUntilHidden() {
  while (_isShowPending || ViewIsShowed().Value()) co_await Engine::NextFrame();
}

Awaiter<bool> SingletonUIPresenterBase::CreateInstanceIfRequiredAsync(std::string_view containerName) {
  if (HasViewInstance() || Disposed().Value()) co_return HasViewInstance();
  if (!_load || _load->IsCompleted()) _load = Load(std::string(containerName));
  const Awaiter<> load = *_load;
  co_await load;
  co_return HasViewInstance();
}

Awaiter<> SingletonUIPresenterBase::Load(std::string containerName) {
  const ScreenStorage& rows = ScreenContext::Current().Rows;
  const ScreenRow* const row =
      containerName.empty() ? &rows.Get(typeid(*this)) : rows.Find(typeid(*this), containerName);
  if (!row) co_return Engine::Logger::LogError("Not found Container " + containerName);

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

void SingletonUIPresenterBase::ReleaseInstanceIfRequired() {
  // Not the override: that may be who is releasing.
  if (ViewIsShowed().Value() || _isShowPending) SingletonUIPresenterBase::HideView(false);
  _load.reset();
  std::exchange(_release, {}).Cancel();
  if (UIView* const view = AnyView()) Destroy(view->Owner());
  SetView(nullptr);
}

void SingletonUIPresenterBase::OnDispose() {
  DropPendingShow();
  LeaveStage();
  _release.Cancel();
  if (ScreenContext* context = ScreenContext::TryCurrent()) context->Presenters().Unregister(*this);
  UIViewPresenterBase::OnDispose();
}

Awaiter<bool> BlockerSingletonUIPresenterBase::TakeStage() {
  _block.Raise();
  return Framework::ToAsync(true);
}

BlurSingletonUIPresenterBase::BlurSingletonUIPresenterBase(BlurController& blur)
    : BlockerSingletonUIPresenterBase(blur.Feedback()), BlurDemand(blur) {
  UntilDisposed().Follow(IsBackgroundActive, [this](bool) { OnViewLoaded(); });
}

Awaiter<bool> BlurSingletonUIPresenterBase::TakeStage() {
  if (!co_await DemandBlur()) co_return false;
  co_return co_await BlockerSingletonUIPresenterBase::TakeStage();
}

void BlurSingletonUIPresenterBase::LeaveStage() {
  BlockerSingletonUIPresenterBase::LeaveStage();
  WithdrawBlur();
}

void BlurSingletonUIPresenterBase::OnViewLoaded() {
  if (const UIView* const view = AnyView()) view->SetBackgroundActive(IsBackgroundActive.Value());
}

}  // namespace Zendrik::Game

#include "Zendrik.Scripts/Interface/BoundViewModels/BindingViewModel.h"

#include "Engine/Content/Assets.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Orvane.DataBinding/Binding/UIBindingBrain.h"
#include "Orvane.DataBinding/Screens/IDataBindingViewAnimation.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

namespace Zendrik::Game {
namespace {

void Invoke(const Completion& completion) {
  if (completion) completion();
}

// The error of one keeps none of the others waiting.
void InvokeAll(const std::vector<Completion>& completions) {
  for (const Completion& completion : completions) Engine::Guard(completion);
}

}  // namespace

BindingViewModel::BindingViewModel(NewModel model)
    : _modelClass(model.Class), _model(std::move(model.Model)), _modelIsActive(model.IsActive) {}

BindingViewModel::~BindingViewModel() {
  if (!_brain) return;
  _brain->Dispose();
  if (!_ownsView) return;
  // It would be drawn once more, under what takes its place.
  _brain->Owner().SetActive(false);
  Destroy(_brain->Owner());
}

Engine::Object* BindingViewModel::TemplateInstance() const {
  return _brain ? &_brain->Owner() : nullptr;
}

Awaiter<> BindingViewModel::WaitUntilHidden() {
  while (_isShowed || IsShowPending()) co_await Engine::NextFrame();
}

void BindingViewModel::Show(Completion completion) {
  if (_isDisposed) return;
  ForgetLostView();
  if (_isShowed) {
    return WhenLoaded(
        [this, completion] { _isShowPlaying&& completion ? _afterShow.push_back(completion) : Invoke(completion); });
  }
  SetShowed(true);
  CreateInstanceIfRequired([this, completion] { ActivateInstance(completion); });
}

void BindingViewModel::Hide(Completion completion) {
  const bool wasShowed = _isShowed;
  LeaveStage();
  SetShowed(false);
  if (!wasShowed && (_brain || _load)) return WhenLoaded(std::move(completion));
  WhenLoaded([this, completion] { DeactivateInstance(completion); });
}

void BindingViewModel::ShowInstantly() {
  ForgetLostView();
  if (_isShowed || _isDisposed) return;
  SetShowed(true);
  // A hide that is still playing would leave it shown and unseen.
  if (_brain && _isInstanceActive) return ActivateInstance({});
  CreateInstanceIfRequired([this] { SetInstanceIsActive(_isShowed); });
}

void BindingViewModel::HideInstantly() {
  LeaveStage();
  if (!_isShowed) return;
  SetShowed(false);
  if (_brain) SetInstanceIsActive(false);
  _isShowPlaying = false;
  InvokeAll(std::exchange(_afterShow, {}));
}

void BindingViewModel::HandleBackButton() {
  if (HideOnBackButton()) HandleBackButtonInternal();
}

void BindingViewModel::ActivateInstance(Completion completion) {
  // It was hidden while it loaded, or the load has failed.
  if (!_isShowed) return Invoke(completion);
  SetInstanceIsActive(true);
  IDataBindingViewAnimation* const animation = _brain && _brain->Owner().IsActiveInScene() ? ViewAnimation() : nullptr;
  if (!animation) return Invoke(completion);
  if (completion) _afterShow.push_back(std::move(completion));
  _isShowPlaying = true;
  animation->InvokeAfterShowCompletion(WhileAlive([this] {
    _isShowPlaying = false;
    InvokeAll(std::exchange(_afterShow, {}));
  }));
  animation->PlayShowAnimation();
}

void BindingViewModel::DeactivateInstance(Completion completion) {
  const Completion deactivate = WhileAlive([this, completion = std::move(completion)] {
    if (!_isShowed) SetInstanceIsActive(false);
    if (!_isShowed && ReleaseInstanceOnHide()) StartTask(ReleaseNextFrame());
    Invoke(completion);
  });
  // A show that is cut short is over as well.
  _isShowPlaying = false;
  const std::vector<Completion> cutShort = std::exchange(_afterShow, {});
  IDataBindingViewAnimation* const animation =
      !_isShowed && _brain && _brain->Owner().IsActiveInScene() ? ViewAnimation() : nullptr;
  if (animation) {
    animation->InvokeAfterHideCompletion(deactivate);
    animation->PlayHideAnimation();
  } else {
    deactivate();
  }
  InvokeAll(cutShort);
}

Awaiter<> BindingViewModel::ReleaseNextFrame() {
  co_await Engine::NextFrame();
  if (!_isShowed && !IsShowPending()) ReleaseInstanceIfRequired();
}

IDataBindingViewAnimation* BindingViewModel::ViewAnimation() const {
  return _brain ? _brain->Owner().Find<IDataBindingViewAnimation>() : nullptr;
}

void BindingViewModel::SetInstanceIsActive(bool isActive) {
  _isInstanceActive = isActive;
  if (_modelIsActive) _modelIsActive->SetValue(isActive);
  if (_brain && _ownsView) _brain->Owner().SetActive(isActive);
}

void BindingViewModel::SetShowed(bool isShowed) {
  if (std::exchange(_isShowed, isShowed) == isShowed) return;
  ListenToBackButton(isShowed && TakesBackButton());
  HandleShowedChanged(isShowed);
  const ScreenContext* const context = ScreenContext::TryCurrent();
  if (const ScreenRow* const row = context ? context->Rows.Find(typeid(*this)) : nullptr) {
    ScreenContext::CallSound(row->AudioContainerKey, isShowed);
  }
  OnShowedStatusChanged.Raise(isShowed, *this);
}

void BindingViewModel::WhenLoaded(Completion call) {
  if (_load && call) return _afterLoad.push_back(WhileAlive(std::move(call)));
  Invoke(call);
}

Completion BindingViewModel::WhileAlive(Completion call) const {
  return [alive = std::weak_ptr(_alive), call = std::move(call)] {
    if (!alive.expired()) call();
  };
}

void BindingViewModel::CreateInstanceIfRequired(Completion completion) {
  if (_isDisposed) return;
  const bool starts = !_brain && !_load && LoadsInstance();
  if (starts) _load.emplace();
  WhenLoaded(std::move(completion));
  if (starts) Forget(Load());
}

Awaiter<bool> BindingViewModel::CreateInstanceIfRequiredAsync() {
  CreateInstanceIfRequired();
  return _load ? _load->GetAwaiter() : Framework::ToAsync(HasTemplateInstance());
}

Awaiter<> BindingViewModel::Load() {
  const std::weak_ptr alive = _alive;
  Engine::Object* instance = nullptr;
  try {
    const ScreenRow& row = ScreenContext::Current().Rows.Get(typeid(*this));
    const Engine::LoadHandle<Engine::Object> source = Engine::Assets::Current().Load<Engine::Object>(row.Template);
    co_await source.Done();
    if (alive.expired()) co_return source.Release();
    TakeConstants(row.Model.Get());
    _hasConstantsOfRow = true;
    instance = CreateInstance(source, row);
    auto* const brain = instance ? instance->Find<UIBindingBrain>() : nullptr;
    if (brain && !row.Model) TakeConstants(brain->ModelAsset());
    if (instance && !brain) {
      Engine::Logger::LogError(row.Template + " has no UIBindingBrain.");
      Destroy(*std::exchange(instance, nullptr));
    }
  } catch (...) {
    Engine::Logger::LogError("A screen can't be shown: " + Framework::Describe(std::current_exception()));
  }
  FinishLoad(instance);
}

void BindingViewModel::FinishLoad(Engine::Object* instance) {
  Framework::Deferred<bool> load = std::move(*_load);
  const std::weak_ptr alive = _alive;
  if (instance) {
    _brain = instance->Find<UIBindingBrain>();
    _hasView = _ownsView = true;
    _brain->Initialize(*_model);
  }
  if (alive.expired()) return load.Complete(false);
  _load.reset();
  const std::vector<Completion> waiting = std::exchange(_afterLoad, {});
  if (instance) {
    Engine::Guard([this] { HandleInstanceCreation(); });
  } else {
    LeaveStage();
    SetShowed(false);
  }
  InvokeAll(waiting);
  load.Complete(instance != nullptr);
}

// Not in the constructor, which does not know the class of the row yet.
DataBinding::ModelAsset& BindingViewModel::AnyModel() const {
  const ScreenContext* const context = _hasConstantsOfRow ? nullptr : ScreenContext::TryCurrent();
  if (const ScreenRow* const row = context ? context->Rows.Find(typeid(*this)) : nullptr) {
    _hasConstantsOfRow = true;
    TakeConstants(row->Model.Get());
  }
  return *_model;
}

void BindingViewModel::TakeConstants(const Engine::DataAsset* authored) const {
  if (!authored) return;
  if (typeid(*authored) != _modelClass.Type()) throw Framework::InvalidCastError();
  _modelClass.CopyFields(dynamic_cast<void*>(_model.get()), dynamic_cast<const void*>(authored));
}

void BindingViewModel::Bind(UIBindingBrain& brain) {
  if (_brain == &brain) return;
  if (_brain) _brain->Dispose();
  if (const DataBinding::ModelAsset* authored = brain.ModelAsset();
      authored && typeid(*authored) == _modelClass.Type()) {
    TakeConstants(authored);
    _hasConstantsOfRow = true;
  }
  brain.Initialize(*_model);
  _brain = brain;
  _hasView = true;
}

void BindingViewModel::ReleaseInstanceIfRequired() {
  _alive = std::make_shared<char>();
  _afterLoad.clear();
  _afterShow.clear();
  _isShowPlaying = _isInstanceActive = false;
  std::optional<Framework::Deferred<bool>> load = std::exchange(_load, std::nullopt);
  const bool hadView = std::exchange(_hasView, false);
  if (UIBindingBrain* const brain = std::exchange(_brain, nullptr).Get()) {
    brain->Dispose();
    if (_ownsView) {
      brain->Owner().SetActive(false);
      Destroy(brain->Owner());
    }
  }
  LeaveStage();
  SetShowed(false);
  ClearBindings();
  std::exchange(_lifeTime, {}).Cancel();
  if (hadView || load) {
    _model->ResetValues();
    HandleInstanceRelease();
  }
  // One that is being finished has been taken out.
  if (load && !hadView) load->Complete(false);
}

void BindingViewModel::ForgetLostView() {
  if (_hasView && !_brain) ReleaseInstanceIfRequired();
}

void BindingViewModel::Dispose() {
  if (!std::exchange(_isDisposed, true)) ReleaseInstanceIfRequired();
}

}  // namespace Zendrik::Game

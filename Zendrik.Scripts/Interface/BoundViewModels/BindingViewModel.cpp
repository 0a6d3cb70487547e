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

// Calls all of them, even if one throws an error, which is logged.
void InvokeAll(const std::vector<Completion>& completions) {
  for (const Completion& completion : completions) Engine::Guard(completion);
}

}  // namespace

BindingViewModel::BindingViewModel(NewModel model)
    : _modelClass(model.Class), _model(std::move(model.Model)), _modelIsActive(model.IsActive) {}

// Destroys the view, unless it belongs to somebody else.
BindingViewModel::~BindingViewModel() {
  if (!_brain) return;
  _brain->Dispose();
  if (!_ownsView) return;

  // Destroy takes effect only at the end of the frame, so the view is switched off, or it would still be drawn.
  _brain->Owner().SetActive(false);
  Destroy(_brain->Owner());
}

Engine::Object* BindingViewModel::TemplateInstance() const {
  return _brain ? &_brain->Owner() : nullptr;
}

Awaiter<> BindingViewModel::WaitUntilHidden() {
  while (_isShowed || IsShowPending()) co_await Engine::NextFrame();
}

// Shows the screen with its animation, and then calls the completion. Loads the view first if there is none.
void BindingViewModel::Show(Completion completion) {
  if (_isDisposed) return;
  ForgetLostView();
  if (!_isShowed) {
    SetShowed(true);
    CreateInstanceIfRequired([this, completion] { ActivateInstance(completion); });
    return;
  }

  // The screen is already shown, so only the completion is left to be called.
  WhenLoaded([this, completion] {
    if (_isShowPlaying && completion) {
      _afterShow.push_back(completion);
    } else {
      Invoke(completion);
    }
  });
}

// Hides the screen with its animation, and then calls the completion.
void BindingViewModel::Hide(Completion completion) {
  const bool wasShowed = _isShowed;
  CleanUpShow();
  SetShowed(false);

  // If the view was hidden already, no animation is played.
  const bool hasView = _brain || _load;
  if (!wasShowed && hasView) return WhenLoaded(std::move(completion));
  WhenLoaded([this, completion] { DeactivateInstance(completion); });
}

// Shows the screen without an animation.
void BindingViewModel::ShowInstantly() {
  ForgetLostView();
  if (_isShowed || _isDisposed) return;
  SetShowed(true);

  // If the view is still active, the animation that hides it is playing, and would switch the view off at its end. So
  // the other animation, which shows the view, has to replace it.
  const bool isBeingHidden = _brain && _isInstanceActive;
  if (isBeingHidden) return ActivateInstance({});
  CreateInstanceIfRequired([this] { SetInstanceIsActive(_isShowed); });
}

// Hides the screen without an animation.
void BindingViewModel::HideInstantly() {
  CleanUpShow();
  if (!_isShowed) return;
  SetShowed(false);
  if (_brain) SetInstanceIsActive(false);

  // If the animation of Show was still playing, it has ended with this.
  _isShowPlaying = false;
  InvokeAll(std::exchange(_afterShow, {}));
}

void BindingViewModel::HandleBackButton() {
  if (HideOnBackButton()) HandleBackButtonInternal();
}

// The second half of Show, after the view was loaded: switches the view on, plays its animation, and then calls the
// completion.
void BindingViewModel::ActivateInstance(Completion completion) {
  // The screen was hidden meanwhile, or its view couldn't be loaded.
  if (!_isShowed) return Invoke(completion);

  SetInstanceIsActive(true);
  IDataBindingViewAnimation* const animation = PlayableAnimation();
  if (!animation) return Invoke(completion);

  if (completion) _afterShow.push_back(std::move(completion));
  _isShowPlaying = true;
  animation->InvokeAfterShowCompletion(WhileAlive([this] {
    _isShowPlaying = false;
    InvokeAll(std::exchange(_afterShow, {}));
  }));
  animation->PlayShowAnimation();
}

// The second half of Hide: plays the animation that hides the view, then switches the view off, and calls the
// completion.
void BindingViewModel::DeactivateInstance(Completion completion) {
  const Completion onHidden = WhileAlive([this, completion = std::move(completion)] {
    // The screen may have been shown again during the animation. The view then stays as it is.
    if (!_isShowed) SetInstanceIsActive(false);
    if (!_isShowed && ReleaseInstanceOnHide()) StartTask(ReleaseNextFrame());
    Invoke(completion);
  });

  // If the animation of Show is still playing, it ends here, and those who wait for it are called below.
  _isShowPlaying = false;
  const std::vector<Completion> afterShow = std::exchange(_afterShow, {});

  IDataBindingViewAnimation* const animation = _isShowed ? nullptr : PlayableAnimation();
  if (animation) {
    animation->InvokeAfterHideCompletion(onHidden);
    animation->PlayHideAnimation();
  } else {
    onHidden();
  }
  InvokeAll(afterShow);
}

// Releases the view in the next frame, unless the screen is shown again by then.
Awaiter<> BindingViewModel::ReleaseNextFrame() {
  co_await Engine::NextFrame();
  if (!_isShowed && !IsShowPending()) ReleaseInstanceIfRequired();
}

IDataBindingViewAnimation* BindingViewModel::ViewAnimation() const {
  return _brain ? _brain->Owner().Find<IDataBindingViewAnimation>() : nullptr;
}

IDataBindingViewAnimation* BindingViewModel::PlayableAnimation() const {
  const bool canBeSeen = _brain && _brain->Owner().IsActiveInScene();
  return canBeSeen ? ViewAnimation() : nullptr;
}

void BindingViewModel::SetInstanceIsActive(bool isActive) {
  _isInstanceActive = isActive;
  if (_modelIsActive) _modelIsActive->SetValue(isActive);
  if (_brain && _ownsView) _brain->Owner().SetActive(isActive);
}

// Stores whether the screen is shown. If that has changed, tells everybody who has to know, and plays the sound of
// opening or closing that the screen's row names.
void BindingViewModel::SetShowed(bool isShowed) {
  if (_isShowed == isShowed) return;
  _isShowed = isShowed;

  ListenToBackButton(isShowed && TakesBackButton());
  HandleShowedChanged(isShowed);
  const ScreenRow* const row = FindRow();
  if (row) ScreenContext::CallSound(row->AudioContainerKey, isShowed);
  OnShowedStatusChanged.Raise(isShowed, *this);
}

const ScreenRow* BindingViewModel::FindRow() const {
  const ScreenContext* const context = ScreenContext::TryCurrent();
  return context ? context->Rows.Find(typeid(*this)) : nullptr;
}

// Calls the function now, or when the view is loaded if it is still loading.
void BindingViewModel::WhenLoaded(Completion call) {
  if (_load && call) {
    _afterLoad.push_back(WhileAlive(std::move(call)));
  } else {
    Invoke(call);
  }
}

Completion BindingViewModel::WhileAlive(Completion call) const {
  return [alive = std::weak_ptr(_alive), call = std::move(call)] {
    if (!alive.expired()) call();
  };
}

// Loads the view if there is none yet, and then calls the completion.
void BindingViewModel::CreateInstanceIfRequired(Completion completion) {
  if (_isDisposed) return;
  const bool hasToLoad = !_brain && !_load && LoadsInstance();
  if (hasToLoad) _load.emplace();
  WhenLoaded(std::move(completion));
  if (hasToLoad) Forget(Load());
}

Awaiter<bool> BindingViewModel::CreateInstanceIfRequiredAsync() {
  CreateInstanceIfRequired();
  return _load ? _load->GetAwaiter() : Framework::ToAsync(HasTemplateInstance());
}

// Loads the template that the row names, and makes the view from it. FinishLoad is called in any case, even if this
// fails.
Awaiter<> BindingViewModel::Load() {
  const std::weak_ptr alive = _alive;
  Engine::Object* instance = nullptr;
  try {
    const ScreenRow& row = ScreenContext::Current().Rows.Get(typeid(*this));
    const Engine::LoadHandle<Engine::Object> source = Engine::Assets::Current().Load<Engine::Object>(row.Template);
    co_await source.Done();
    const bool wasReleased = alive.expired();
    if (wasReleased) co_return source.Release();

    CopyConstants(row.Model.Get());
    _hasConstantsOfRow = true;
    instance = CreateInstance(source, row);
    auto* const brain = instance ? instance->Find<UIBindingBrain>() : nullptr;

    // The row may contain values for the model that never change, such as the size of an icon. If it doesn't, the
    // template may. They are copied into the model.
    if (brain && !row.Model) CopyConstants(brain->ModelAsset());
    if (instance && !brain) {
      Engine::Logger::LogError(row.Template + " has no UIBindingBrain.");
      Destroy(*std::exchange(instance, nullptr));
    }
  } catch (...) {
    Engine::Logger::LogError("A screen can't be shown: " + Framework::Describe(std::current_exception()));
  }
  FinishLoad(instance);
}

// Joins the new view to the model, and calls everybody who has waited for it. `instance` is null if the load has
// failed.
void BindingViewModel::FinishLoad(Engine::Object* instance) {
  Framework::Deferred<bool> load = std::move(*_load);
  const std::weak_ptr alive = _alive;
  if (instance) {
    _brain = instance->Find<UIBindingBrain>();
    _hasView = _ownsView = true;
    _brain->Initialize(*_model);
  }

  // Initialize calls those who listen to the model. One of them may have released the view, or even destroyed this
  // object.
  if (alive.expired()) return load.Complete(false);

  _load.reset();
  const std::vector<Completion> waiting = std::exchange(_afterLoad, {});
  if (instance) {
    Engine::Guard([this] { HandleInstanceCreation(); });
  } else {
    CleanUpShow();
    SetShowed(false);
  }
  InvokeAll(waiting);
  load.Complete(instance != nullptr);
}

// Returns the model. The first call copies the constants into it that the row gives. The constructor can't do this, for
// there, typeid(*this) is not yet the class that the row names.
DataBinding::ModelAsset& BindingViewModel::AnyModel() const {
  const ScreenRow* const row = _hasConstantsOfRow ? nullptr : FindRow();
  if (row) {
    _hasConstantsOfRow = true;
    CopyConstants(row->Model.Get());
  }
  return *_model;
}

void BindingViewModel::CopyConstants(const Engine::DataAsset* authored) const {
  if (!authored) return;
  if (typeid(*authored) != _modelClass.Type()) throw Framework::InvalidCastError();
  _modelClass.CopyFields(dynamic_cast<void*>(_model.get()), dynamic_cast<const void*>(authored));
}

// Joins the model to a view that already exists.
void BindingViewModel::Bind(UIBindingBrain& brain) {
  if (_brain == &brain) return;
  if (_brain) _brain->Dispose();

  // The template may contain values for the model that never change, such as the size of an icon. Copy them.
  const DataBinding::ModelAsset* const authored = brain.ModelAsset();
  if (authored && typeid(*authored) == _modelClass.Type()) {
    CopyConstants(authored);
    _hasConstantsOfRow = true;
  }
  brain.Initialize(*_model);
  _brain = brain;
  _hasView = true;
}

// Destroys the view or stops loading it, hides the screen, ends its bindings, and resets the model.
void BindingViewModel::ReleaseInstanceIfRequired() {
  // Functions that still wait for an animation or for the load must not do anything any more. WhileAlive checks _alive
  // for this.
  _alive = std::make_shared<char>();
  _afterLoad.clear();
  _afterShow.clear();
  _isShowPlaying = _isInstanceActive = false;

  // Forget the view before anything is called that may release it once more.
  std::optional<Framework::Deferred<bool>> load = std::exchange(_load, std::nullopt);
  const bool hadView = std::exchange(_hasView, false);
  UIBindingBrain* const brain = std::exchange(_brain, nullptr).Get();
  if (brain) {
    brain->Dispose();
    if (_ownsView) {
      brain->Owner().SetActive(false);
      Destroy(brain->Owner());
    }
  }

  CleanUpShow();
  SetShowed(false);
  ClearBindings();
  std::exchange(_lifeTime, {}).Cancel();
  if (hadView || load) {
    _model->ResetValues();
    HandleInstanceRelease();
  }

  // Tell those who wait for the view that there is none. If there are both a view and a load, FinishLoad is running,
  // and will tell them.
  if (load && !hadView) load->Complete(false);
}

void BindingViewModel::ForgetLostView() {
  const bool wasDestroyed = _hasView && !_brain;
  if (wasDestroyed) ReleaseInstanceIfRequired();
}

void BindingViewModel::Dispose() {
  if (_isDisposed) return;
  _isDisposed = true;
  ReleaseInstanceIfRequired();
}

}  // namespace Zendrik::Game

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

// Calls all completions, even if one of them throws an error. The error is logged.
void InvokeAll(const std::vector<Completion>& completions) {
  for (const Completion& completion : completions) Engine::Guard(completion);
}

}  // namespace

BindingViewModel::BindingViewModel(NewModel model)
    : _modelClass(model.Class), _model(std::move(model.Model)), _modelIsActive(model.IsActive) {}

// Destroys the view, unless it existed before and belongs to somebody else. `_brain` is the component on the view's
// root that joins the view to the model.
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
  ForgetLostView();  // if somebody else has destroyed the view, a new one is loaded below
  if (!_isShowed) {
    SetShowed(true);
    CreateInstanceIfRequired([this, completion] { ActivateInstance(completion); });
    return;
  }

  // Show was called before, so only the completion is left to be called: after the animation if that is still playing,
  // and otherwise at once.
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
  CleanUpShow();  // removes the blur, and lets widgets appear on the board again
  SetShowed(false);

  // WhenLoaded calls a function at once, or after the load if the view is still loading. If the view was hidden
  // already, only the completion is called: the animation must not be played again.
  const bool hasView = _brain || _load;
  if (!wasShowed && hasView) return WhenLoaded(std::move(completion));
  WhenLoaded([this, completion] { DeactivateInstance(completion); });
}

// Shows the screen without an animation.
void BindingViewModel::ShowInstantly() {
  ForgetLostView();  // if somebody else has destroyed the view, a new one is loaded below
  if (_isShowed || _isDisposed) return;
  SetShowed(true);

  // If the view is still active, the animation that hides it is playing, and would switch the view off at its end. So
  // the other animation, which shows the view, has to replace it.
  const bool isBeingHidden = _brain && _isInstanceActive;
  if (isBeingHidden) return ActivateInstance({});

  // The screen may be hidden again while its view is loading. The view then stays switched off.
  CreateInstanceIfRequired([this] { SetInstanceIsActive(_isShowed); });
}

// Hides the screen without an animation.
void BindingViewModel::HideInstantly() {
  CleanUpShow();  // removes the blur, and lets widgets appear on the board again
  if (!_isShowed) return;
  SetShowed(false);
  if (_brain) SetInstanceIsActive(false);

  // If the animation of Show was still playing, hiding the screen has ended it. So call the functions that wait for its
  // end.
  _isShowPlaying = false;
  InvokeAll(std::exchange(_afterShow, {}));
}

void BindingViewModel::HandleBackButton() {
  if (HideOnBackButton()) HandleBackButtonInternal();
}

// The second half of Show, after the view was loaded: switches the view on, plays its animation, and then calls the
// completion.
void BindingViewModel::ActivateInstance(Completion completion) {
  // The screen may have been hidden during the load. It also counts as hidden if its view couldn't be loaded.
  if (!_isShowed) return Invoke(completion);

  SetInstanceIsActive(true);
  IDataBindingViewAnimation* const animation = PlayableAnimation();
  if (!animation) return Invoke(completion);

  // When the animation has ended, call this completion, and those that further calls of Show add to _afterShow. If the
  // view is released before, WhileAlive keeps them from being called.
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
  // Called at the end of the animation, unless the view is released before.
  const Completion onHidden = WhileAlive([this, completion = std::move(completion)] {
    // The screen may have been shown again during the animation. The view then stays as it is. Otherwise, it is
    // switched off. Some screens also destroy their view whenever they are hidden (ReleaseInstanceOnHide).
    if (!_isShowed) SetInstanceIsActive(false);
    if (!_isShowed && ReleaseInstanceOnHide()) StartTask(ReleaseNextFrame());
    Invoke(completion);
  });

  // If the animation of Show is still playing, it ends here. The functions that wait for its end are called below.
  _isShowPlaying = false;
  const std::vector<Completion> afterShow = std::exchange(_afterShow, {});

  // If Hide had to wait for the view, the screen may have been shown again since. In this case, don't play the
  // animation that hides it.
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

// Returns the animation that shows and hides the view. Returns null if there is none, or if nobody could see it.
IDataBindingViewAnimation* BindingViewModel::PlayableAnimation() const {
  const bool canBeSeen = _brain && _brain->Owner().IsActiveInScene();
  return canBeSeen ? ViewAnimation() : nullptr;
}

// Switches the view on or off, and tells the model, if that has a member IsActive. A view that was there before belongs
// to another screen, and isn't switched here.
void BindingViewModel::SetInstanceIsActive(bool isActive) {
  _isInstanceActive = isActive;
  if (_modelIsActive) _modelIsActive->SetValue(isActive);
  if (_brain && _ownsView) _brain->Owner().SetActive(isActive);
}

// Stores whether the screen counts as shown. This doesn't switch the view on or off. If the value has changed, plays
// the sound of opening or closing that the screen's row names, and tells all listeners.
void BindingViewModel::SetShowed(bool isShowed) {
  if (_isShowed == isShowed) return;
  _isShowed = isShowed;

  ListenToBackButton(isShowed && TakesBackButton());
  HandleShowedChanged(isShowed);  // singletons keep popups from coming up while they are shown
  const ScreenRow* const row = FindRow();
  if (row) ScreenContext::CallSound(row->AudioContainerKey, isShowed);
  OnShowedStatusChanged.Raise(isShowed, *this);
}

const ScreenRow* BindingViewModel::FindRow() const {
  const ScreenContext* const context = ScreenContext::TryCurrent();
  return context ? context->Rows.Find(typeid(*this)) : nullptr;
}

// Calls the function. If the view is still loading, which is the case as long as _load has a value, FinishLoad calls
// the function later.
void BindingViewModel::WhenLoaded(Completion call) {
  if (_load && call) {
    _afterLoad.push_back(WhileAlive(std::move(call)));  // the call is left out if the view is released before
  } else {
    Invoke(call);
  }
}

// Returns a function that calls `call`. If the view is released before, the function does nothing.
Completion BindingViewModel::WhileAlive(Completion call) const {
  return [alive = std::weak_ptr(_alive), call = std::move(call)] {
    if (!alive.expired()) call();
  };
}

// Loads the view if there is none yet, and then calls the completion.
void BindingViewModel::CreateInstanceIfRequired(Completion completion) {
  if (_isDisposed) return;
  const bool hasToLoad = !_brain && !_load && LoadsInstance();
  if (hasToLoad) _load.emplace();  // so that WhenLoaded lets the completion wait for the load
  WhenLoaded(std::move(completion));
  if (hasToLoad) Forget(Load());
}

// Loads the view if there is none yet. Returns whether there is one in the end.
Awaiter<bool> BindingViewModel::CreateInstanceIfRequiredAsync() {
  CreateInstanceIfRequired();
  return _load ? _load->GetAwaiter() : Framework::ToAsync(HasTemplateInstance());
}

// Loads the template that the screen's row names, and makes the view from it. Then calls FinishLoad, even if this has
// failed. If the view was released meanwhile, it isn't needed any more, and nothing else happens.
Awaiter<> BindingViewModel::Load() {
  const std::weak_ptr alive = _alive;
  Engine::Object* instance = nullptr;
  try {
    const ScreenRow& row = ScreenContext::Current().Rows.Get(typeid(*this));
    const Engine::LoadHandle<Engine::Object> source = Engine::Assets::Current().Load<Engine::Object>(row.Template);
    co_await source.Done();
    const bool wasReleased = alive.expired();  // each release replaces _alive
    if (wasReleased) co_return source.Release();

    // Copy the constants of the model, such as the size of an icon. They are in the screen's row. If the row has none,
    // they are in the template's UIBindingBrain, the component that joins the view to the model.
    CopyConstants(row.Model.Get());
    _hasConstantsOfRow = true;
    instance = CreateInstance(source, row);
    auto* const brain = instance ? instance->Find<UIBindingBrain>() : nullptr;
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

// The end of Load: joins the new view to the model, and calls everybody who has waited for it. `instance` is the root
// of the view, or null if the load has failed.
void BindingViewModel::FinishLoad(Engine::Object* instance) {
  // Until the view is joined, _load keeps a value, for std::move doesn't empty an optional. So if somebody calls Show
  // meanwhile, its completion waits too.
  Framework::Deferred<bool> load = std::move(*_load);
  const std::weak_ptr alive = _alive;
  if (instance) {
    _brain = instance->Find<UIBindingBrain>();
    _hasView = _ownsView = true;
    _brain->Initialize(*_model);
  }

  // Initialize calls those who listen to the model. One of them may have released the view, or even destroyed this
  // object. Whoever waits for the load then learns that there is no view.
  const bool wasReleased = alive.expired();  // each release replaces _alive
  if (wasReleased) return load.Complete(false);

  _load.reset();
  const std::vector<Completion> waiting = std::exchange(_afterLoad, {});
  if (instance) {
    Engine::Guard([this] { HandleInstanceCreation(); });  // logs errors, so that the others are called all the same
  } else {
    // A screen without a view can't be seen, so it must not count as shown.
    CleanUpShow();  // removes the blur, and lets widgets appear on the board again
    SetShowed(false);
  }
  InvokeAll(waiting);
  load.Complete(instance != nullptr);
}

// Returns the model. Each screen has a row in Content/Screens/, which may give the model constants, such as the size of
// an icon. The first call copies them into the model. The constructor can't do this: the row is found by the screen's
// own class, and in the constructor, typeid(*this) is still a base class.
DataBinding::ModelAsset& BindingViewModel::AnyModel() const {
  const ScreenRow* const row = _hasConstantsOfRow ? nullptr : FindRow();
  if (row) {
    _hasConstantsOfRow = true;
    CopyConstants(row->Model.Get());
  }
  return *_model;
}

// Copies constants from a JSON file (`authored`) into the model, such as the size of an icon.
void BindingViewModel::CopyConstants(const Engine::DataAsset* authored) const {
  if (!authored) return;
  if (typeid(*authored) != _modelClass.Type()) throw Framework::InvalidCastError();
  _modelClass.CopyFields(dynamic_cast<void*>(_model.get()), dynamic_cast<const void*>(authored));
}

// Joins the model to a view that already exists. `brain` is the component on the view's root that joins the two.
void BindingViewModel::Bind(UIBindingBrain& brain) {
  if (_brain == &brain) return;
  if (_brain) _brain->Dispose();

  // The template may contain values for the model that never change, such as the size of an icon. Copy them.
  const DataBinding::ModelAsset* const authored = brain.ModelAsset();
  if (authored && typeid(*authored) == _modelClass.Type()) {
    CopyConstants(authored);
    _hasConstantsOfRow = true;  // so that AnyModel doesn't replace them by those of the screen's row
  }
  brain.Initialize(*_model);
  _brain = brain;
  _hasView = true;
}

// Destroys the view or stops loading it, hides the screen, ends its bindings, and resets the model.
void BindingViewModel::ReleaseInstanceIfRequired() {
  // Functions that still wait for an animation or for the load must not do anything any more. They were made by
  // WhileAlive, and so do nothing once _alive is replaced.
  _alive = std::make_shared<char>();
  _afterLoad.clear();
  _afterShow.clear();
  _isShowPlaying = _isInstanceActive = false;

  // Forget the view before anything is called that may release it again. `brain` is the component on the view's root.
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

  CleanUpShow();  // removes the blur, and lets widgets appear on the board again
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

// If somebody else has destroyed the view, releases what is left of it, so that a new one can be loaded.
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

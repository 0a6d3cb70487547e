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

BindingViewModel::~BindingViewModel() {
  if (_brain) DestroyView(*_brain);
}

// Separates the view from the model, and destroys the view. `brain` is the component on the view's root that joins the
// two.
void BindingViewModel::DestroyView(UIBindingBrain& brain) const {
  brain.Dispose();
  if (!_ownsView) return;  // the view existed before, and belongs to somebody else

  // Destroy takes effect only at the end of the frame, so the view is switched off, or it would still be drawn.
  brain.Owner().SetActive(false);
  Destroy(brain.Owner());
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

  // A view that is hidden already must not play its animation again. So only the completion is left to be called.
  const bool hasView = _brain || _load;  // _load has a value while the view is loading
  const bool isViewHidden = hasView && !wasShowed;
  if (isViewHidden) return WhenLoaded(std::move(completion));

  // DeactivateInstance plays the animation. If the view is still loading, WhenLoaded calls the function only after
  // that.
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

// The second half of Hide, after the view was loaded: plays the animation that hides the view. When it has ended,
// FinishHide switches the view off, and calls the completion.
void BindingViewModel::DeactivateInstance(Completion completion) {
  // If the animation of Show is still playing, it ends here. The functions that wait for its end are called below.
  _isShowPlaying = false;
  const std::vector<Completion> afterShow = std::exchange(_afterShow, {});

  // If the view is released during the animation, WhileAlive keeps FinishHide from being called.
  PlayHideAnimation(WhileAlive([this, completion = std::move(completion)] { FinishHide(completion); }));
  InvokeAll(afterShow);
}

// Plays the animation that hides the view, and calls `finish` at its end. Calls `finish` at once if there is no
// animation, or if the screen was shown again while Hide was waiting for the view.
void BindingViewModel::PlayHideAnimation(const Completion& finish) const {
  IDataBindingViewAnimation* const animation = _isShowed ? nullptr : PlayableAnimation();
  if (!animation) return finish();
  animation->InvokeAfterHideCompletion(finish);
  animation->PlayHideAnimation();
}

// The end of Hide, after the animation: switches the view off, and calls the completion. If the screen was shown again
// during the animation, the view stays switched on.
void BindingViewModel::FinishHide(const Completion& completion) {
  if (!_isShowed) SetInstanceIsActive(false);
  if (!_isShowed && ReleaseInstanceOnHide()) StartTask(ReleaseNextFrame());  // some screens load a new view each time
  Invoke(completion);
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

// Called when the view is released. Functions that wait for the load or for the end of an animation are never called.
void BindingViewModel::DropWaitingCalls() {
  _alive = std::make_shared<char>();  // WhileAlive has made these functions, so they do nothing from now on
  _afterLoad.clear();
  _afterShow.clear();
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

    // JSON files can give the model constants, such as the size of an icon. They are in the screen's row.
    CopyConstants(row.Model.Get());
    _hasConstants = true;  // so that AnyModel doesn't copy them again
    instance = CreateJoinableInstance(source, row);

    // If there are none in the row, they may be on the view.
    const bool hasRowConstants = static_cast<bool>(row.Model);
    if (instance && !hasRowConstants) CopyConstants(instance->Find<UIBindingBrain>()->ModelAsset());
  } catch (...) {
    Engine::Logger::LogError("A screen can't be shown: " + Framework::Describe(std::current_exception()));
  }
  FinishLoad(instance);
}

// Copies the loaded template, and returns the copy. Returns null if the copy can't be joined to the model, because it
// has no UIBindingBrain.
Engine::Object* BindingViewModel::CreateJoinableInstance(const Engine::LoadHandle<Engine::Object>& source,
                                                         const ScreenRow& row) {
  Engine::Object* const instance = CreateInstance(source, row);
  if (!instance || instance->Find<UIBindingBrain>()) return instance;
  Engine::Logger::LogError(row.Template + " has no UIBindingBrain.");
  Destroy(*instance);
  return nullptr;
}

// The end of Load: joins the new view to the model, and calls everybody who has waited for it. `instance` is the root
// of the view, or null if the load has failed.
void BindingViewModel::FinishLoad(Engine::Object* instance) {
  // This promise tells those who wait for the load whether there is a view. Take it out of this object first, because
  // JoinView may destroy the object.
  Framework::Deferred<bool> promise = std::move(*_load);
  if (instance) {
    const bool isJoined = JoinView(*instance);
    if (!isJoined) return promise.Complete(false);  // the view was released meanwhile
  }

  // From now on, the view doesn't count as loading any more. `waiting` has the functions that wait for this.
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
  promise.Complete(instance != nullptr);
}

// Joins the new view to the model. This calls those who listen to the model, and one of them may release the view, or
// even destroy this object. Returns false in this case.
bool BindingViewModel::JoinView(Engine::Object& instance) {
  const std::weak_ptr alive = _alive;
  _brain = instance.Find<UIBindingBrain>();
  _hasView = _ownsView = true;
  _brain->Initialize(*_model);
  const bool wasReleased = alive.expired();  // each release replaces _alive
  return !wasReleased;
}

// Returns the model. When it is first used, gives it the constants that JSON files have for it.
DataBinding::ModelAsset& BindingViewModel::AnyModel() const {
  if (!_hasConstants) CopyConstantsOfRow();
  return *_model;
}

// Copies the constants into the model that the screen's row in Content/Screens/ has for it, such as the size of an
// icon. The constructor can't do this, because FindRow needs the screen's own class: in the constructor, typeid(*this)
// is still a base class.
void BindingViewModel::CopyConstantsOfRow() const {
  const ScreenRow* const row = FindRow();
  if (!row) return;
  _hasConstants = true;
  CopyConstants(row->Model.Get());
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
  if (_brain) _brain->Dispose();  // separates the model from the view that it had before

  // The view may have constants for the model, such as the size of an icon.
  const DataBinding::ModelAsset* const constants = brain.ModelAsset();
  if (constants && typeid(*constants) == _modelClass.Type()) {
    CopyConstants(constants);
    _hasConstants = true;  // so that AnyModel doesn't replace them by those of the screen's row
  }
  brain.Initialize(*_model);
  _brain = brain;
  _hasView = true;
}

// Destroys the view or stops loading it, hides the screen, ends its bindings, and resets the model.
void BindingViewModel::ReleaseInstanceIfRequired() {
  DropWaitingCalls();
  _isShowPlaying = _isInstanceActive = false;

  // Take the view and its load out of this object first, because what is called below may call this function again.
  std::optional<Framework::Deferred<bool>> load = std::exchange(_load, std::nullopt);
  const bool hadView = std::exchange(_hasView, false);
  UIBindingBrain* const brain = std::exchange(_brain, nullptr).Get();  // the component on the view's root
  if (brain) DestroyView(*brain);

  // Hide the screen.
  CleanUpShow();  // removes the blur, and lets widgets appear on the board again
  SetShowed(false);

  // End the subscriptions and coroutines that are only needed while there is a view, and reset the model.
  ClearBindings();
  std::exchange(_lifeTime, {}).Cancel();
  if (hadView || load) {
    _model->ResetValues();
    HandleInstanceRelease();
  }

  // Tell those who wait for the load that there is no view. FinishLoad does this itself if it is just joining the view
  // to the model. Only then, there are both a view and a load.
  const bool isJoiningView = load && hadView;
  if (load && !isJoiningView) load->Complete(false);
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

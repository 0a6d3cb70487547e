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

// Calls all completions, even if one of them throws an error.
void InvokeAll(const std::vector<Completion>& completions) {
  for (const Completion& completion : completions) Engine::Guard(completion);
}

}  // namespace

BindingViewModel::BindingViewModel(NewModel model)
    : _modelClass(model.Class), _model(std::move(model.Model)), _modelIsActive(model.IsActive) {}

BindingViewModel::~BindingViewModel() {
  if (_viewRoot) DestroyView(*_viewRoot);
}

void BindingViewModel::DestroyView(UIBindingBrain& viewRoot) const {
  viewRoot.Dispose();      // separates the view from the model
  if (!_ownsView) return;  // it belongs to another screen

  // Destroy takes effect only at the end of the frame, so the view is switched off, or it would still be drawn.
  viewRoot.Owner().SetActive(false);
  Destroy(viewRoot.Owner());
}

Engine::Object* BindingViewModel::TemplateInstance() const {
  return _viewRoot ? &_viewRoot->Owner() : nullptr;
}

Awaiter<> BindingViewModel::WaitUntilHidden() {
  while (_isShowed || IsShowPending()) co_await Engine::NextFrame();
}

void BindingViewModel::Show(Completion completion) {
  if (_isDisposed) return;
  ForgetLostView();  // if somebody else has destroyed the view, a new one is loaded below
  if (!_isShowed) {
    SetShowed(true);
    CreateInstanceIfRequired([this, completion] { ActivateInstance(completion); });
    return;
  }

  // Show was called before, so only the completion is left to be called.
  WhenLoaded([this, completion] {
    if (_isShowPlaying && completion) {
      _afterShow.push_back(completion);
    } else {
      Invoke(completion);
    }
  });
}

void BindingViewModel::Hide(Completion completion) {
  const bool wasShowed = _isShowed;
  MarkHidden();

  // If the view is hidden already, it must not play its animation again, and only `completion` is called.
  const bool hasView = _viewRoot || IsLoading();
  const bool isViewHidden = hasView && !wasShowed;
  if (isViewHidden) return WhenLoaded(std::move(completion));

  // DeactivateInstance plays the animation, switches the view off, and calls `completion`. If there is no view, it only
  // sets the model's IsActive to false, and calls `completion`.
  WhenLoaded([this, completion] { DeactivateInstance(completion); });
}

// Shows the screen without an animation, unless its view is just disappearing.
void BindingViewModel::ShowInstantly() {
  ForgetLostView();  // if somebody else has destroyed the view, a new one is loaded below
  if (_isShowed || _isDisposed) return;
  SetShowed(true);

  // If the view of a hidden screen is still switched on, the animation of Hide is playing, and would switch it off at
  // its end. Only the animation of Show stops this, so ActivateInstance plays that one.
  const bool isDisappearing = _viewRoot && _isInstanceActive;
  if (isDisappearing) {
    ActivateInstance({});
  } else {
    // The screen may be hidden during the load. Then _isShowed is false.
    CreateInstanceIfRequired([this] { SetInstanceIsActive(_isShowed); });
  }
}

// MarkHidden doesn't switch the view off.
void BindingViewModel::MarkHidden() {
  CleanUpShow();  // removes the blur, and lets widgets appear on the board again
  SetShowed(false);
}

void BindingViewModel::HideInstantly() {
  CleanUpShow();  // removes the blur, or ends the wait for it, and lets widgets appear on the board again
  if (!_isShowed) return;
  SetShowed(false);
  if (_viewRoot) SetInstanceIsActive(false);
  InvokeAll(EndShowAnimation());  // the completions of Show, if its animation was still playing
}

void BindingViewModel::HandleBackButton() {
  if (HideOnBackButton()) HandleBackButtonInternal();
}

// The second half of Show, after the view was loaded.
void BindingViewModel::ActivateInstance(Completion completion) {
  // The screen may have been hidden during the load. It also counts as hidden if its view couldn't be loaded.
  if (!_isShowed) return Invoke(completion);

  SetInstanceIsActive(true);
  IDataBindingViewAnimation* const animation = PlayableAnimation();
  if (!animation) return Invoke(completion);

  // When the animation has ended, EndShowAnimation returns the completions in _afterShow, and InvokeAll calls them. If
  // the view is released before, WhileAlive keeps them from being called.
  if (completion) _afterShow.push_back(std::move(completion));
  _isShowPlaying = true;
  animation->InvokeAfterShowCompletion(WhileAlive([this] { InvokeAll(EndShowAnimation()); }));
  animation->PlayShowAnimation();
}

// Returns the completions that have waited for the end of the animation, for the caller to call them.
std::vector<Completion> BindingViewModel::EndShowAnimation() {
  _isShowPlaying = false;
  return std::exchange(_afterShow, {});
}

// The second half of Hide, when no view is loading any more.
void BindingViewModel::DeactivateInstance(Completion completion) {
  // The animation of Show may still be playing, and ends now.
  const std::vector<Completion> completionsOfShow = EndShowAnimation();

  // If the view is released during the animation, WhileAlive keeps FinishHide from being called.
  PlayHideAnimation(WhileAlive([this, completion = std::move(completion)] { FinishHide(completion); }));
  InvokeAll(completionsOfShow);  // last, because one of them may show the screen again
}

// The screen may have been shown again while Hide was waiting for the view.
void BindingViewModel::PlayHideAnimation(const Completion& finish) const {
  IDataBindingViewAnimation* const animation = _isShowed ? nullptr : PlayableAnimation();
  if (!animation) return finish();
  animation->InvokeAfterHideCompletion(finish);
  animation->PlayHideAnimation();
}

// The end of Hide, after the animation. Meanwhile, the screen may have been shown again.
void BindingViewModel::FinishHide(const Completion& completion) {
  if (!_isShowed) SetInstanceIsActive(false);
  if (!_isShowed && ReleaseInstanceOnHide()) StartTask(ReleaseNextFrame());  // some screens load a new view each time
  Invoke(completion);
}

Awaiter<> BindingViewModel::ReleaseNextFrame() {
  co_await Engine::NextFrame();
  if (!_isShowed && !IsShowPending()) ReleaseInstanceIfRequired();
}

IDataBindingViewAnimation* BindingViewModel::ViewAnimation() const {
  return _viewRoot ? _viewRoot->Owner().Find<IDataBindingViewAnimation>() : nullptr;
}

IDataBindingViewAnimation* BindingViewModel::PlayableAnimation() const {
  const bool canBeSeen = _viewRoot && _viewRoot->Owner().IsActiveInScene();
  return canBeSeen ? ViewAnimation() : nullptr;
}

void BindingViewModel::SetInstanceIsActive(bool isActive) {
  _isInstanceActive = isActive;
  if (_modelIsActive) _modelIsActive->SetValue(isActive);
  if (_viewRoot && _ownsView) _viewRoot->Owner().SetActive(isActive);  // some views belong to other screens
}

// Stores whether the screen counts as shown, without switching its view on or off.
void BindingViewModel::SetShowed(bool isShowed) {
  if (_isShowed == isShowed) return;
  _isShowed = isShowed;

  ListenToBackButton(isShowed && TakesBackButton());
  HandleShowedChanged(isShowed);           // most screens keep popups from coming up while they are shown
  const ScreenRow* const row = FindRow();  // the screen's settings in Content/Screens/, such as sounds
  if (row) ScreenContext::CallSound(row->AudioContainerKey, isShowed);
  OnShowedStatusChanged.Raise(isShowed, *this);
}

const ScreenRow* BindingViewModel::FindRow() const {
  const ScreenContext* const context = ScreenContext::TryCurrent();
  return context ? context->Rows.Find(typeid(*this)) : nullptr;
}

void BindingViewModel::WhenLoaded(Completion call) {
  if (IsLoading() && call) {
    _loadWaiters->Functions.push_back(WhileAlive(std::move(call)));  // FinishLoad calls it
  } else {
    Invoke(call);
  }
}

// Once the view is released, the returned function does nothing.
Completion BindingViewModel::WhileAlive(Completion call) const {
  return [alive = std::weak_ptr(_alive), call = std::move(call)] {
    if (!alive.expired()) call();
  };
}

// Functions that wait for the load or for the end of an animation are never called.
void BindingViewModel::DropWaitingCalls() {
  _alive = std::make_shared<char>();  // WhileAlive has made these functions, so they do nothing from now on
  if (IsLoading()) _loadWaiters->Functions.clear();
  _afterShow.clear();
  _isShowPlaying = false;
}

void BindingViewModel::CreateInstanceIfRequired(Completion completion) {
  if (_isDisposed) return;
  const bool usesViewOfOther = !LoadsInstance();  // some screens use a part of another screen's view, and load nothing
  const bool hasToLoad = !_viewRoot && !IsLoading() && !usesViewOfOther;
  if (!hasToLoad) return WhenLoaded(std::move(completion));

  _loadWaiters.emplace();             // from now on, IsLoading returns true
  WhenLoaded(std::move(completion));  // stores the completion, which FinishLoad will call
  Forget(Load());
}

Awaiter<bool> BindingViewModel::CreateInstanceIfRequiredAsync() {
  CreateInstanceIfRequired();
  return IsLoading() ? _loadWaiters->Coroutines.GetAwaiter() : Framework::ToAsync(HasTemplateInstance());
}

// Loads the template that the screen's row names, makes the view from it, and joins the view to the model.
Awaiter<> BindingViewModel::Load() {
  // If the view is released or this object is destroyed, what _alive points to now is gone.
  const auto wasReleased = [alive = std::weak_ptr(_alive)] { return alive.expired(); };
  Engine::Object* view = nullptr;  // stays null if the load fails
  try {
    const ScreenRow& row = ScreenContext::Current().Rows.Get(typeid(*this));
    const Engine::LoadHandle<Engine::Object> source = Engine::Assets::Current().Load<Engine::Object>(row.Template);
    co_await source.Done();
    if (wasReleased()) co_return source.Release();

    // The screen's row may have constants for the model, such as the size of an icon. If it has none, those in the
    // template count.
    if (row.Model) CopyConstants(row.Model.Get());
    view = CreateView(source, row);  // null if the template has no UIBindingBrain, which it needs
    if (view && !row.Model) CopyConstants(view->Find<UIBindingBrain>()->ModelAsset());
  } catch (...) {
    Engine::Logger::LogError("A screen can't be shown: " + Framework::Describe(std::current_exception()));
  }

  // JoinView may call code that releases the view, or even destroys this object.
  if (view) JoinView(*view);
  if (!wasReleased()) FinishLoad(/*hasView=*/view != nullptr);
}

// Makes a view from the loaded template. The view's UIBindingBrain joins its buttons and labels to the model.
Engine::Object* BindingViewModel::CreateView(const Engine::LoadHandle<Engine::Object>& source, const ScreenRow& row) {
  Engine::Object* const instance = CreateInstance(source, row);
  if (!instance || instance->Find<UIBindingBrain>()) return instance;
  Engine::Logger::LogError(row.Template + " has no UIBindingBrain.");
  Destroy(*instance);
  return nullptr;
}

// The UIBindingBrain lets the view show the values of the model.
void BindingViewModel::JoinView(Engine::Object& view) {
  _viewRoot = view.Find<UIBindingBrain>();
  _ownsView = true;
  _viewRoot->Initialize(*_model);
}

// `hasView` is false if the load has failed.
void BindingViewModel::FinishLoad(bool hasView) {
  LoadWaiters waiters = *std::exchange(_loadWaiters, std::nullopt);  // from now on, IsLoading returns false
  if (hasView) {
    Engine::Guard([this] { HandleInstanceCreation(); });  // logs errors, so that the others are told all the same
  } else {
    MarkHidden();  // a screen without a view can't be seen, so it must not count as shown
  }
  InvokeAll(waiters.Functions);
  waiters.Coroutines.Complete(hasView);  // lets the coroutines go on, and tells them whether there is a view
}

DataBinding::ModelAsset& BindingViewModel::AnyModel() const {
  if (!_hasConstants) CopyConstantsOfRow();
  return *_model;
}

// The constructor can't call this: FindRow needs the class of the screen, but in the constructor, typeid(*this) is
// still a base class.
void BindingViewModel::CopyConstantsOfRow() const {
  const ScreenRow* const row = FindRow();
  if (!row) return;
  _hasConstants = true;  // even if the row has no constants, so that AnyModel doesn't look for them again
  CopyConstants(row->Model.Get());
}

// `authored` comes from a JSON file, and has constants such as the size of an icon.
void BindingViewModel::CopyConstants(const Engine::DataAsset* authored) const {
  if (!authored) return;
  if (typeid(*authored) != _modelClass.Type()) throw Framework::InvalidCastError();
  _modelClass.CopyFields(dynamic_cast<void*>(_model.get()), dynamic_cast<const void*>(authored));
  _hasConstants = true;
}

void BindingViewModel::Bind(UIBindingBrain& viewRoot) {
  if (_viewRoot == &viewRoot) return;
  if (_viewRoot) _viewRoot->Dispose();  // separates the model from the view that it had before

  // The template of the view may contain constants for the model, such as the size of an icon.
  const DataBinding::ModelAsset* const constants = viewRoot.ModelAsset();
  const bool areForThisModel = constants && typeid(*constants) == _modelClass.Type();
  if (areForThisModel) CopyConstants(constants);
  viewRoot.Initialize(*_model);  // joins the two
  _viewRoot = viewRoot;
}

void BindingViewModel::ReleaseInstanceIfRequired() {
  DropWaitingCalls();  // functions that wait for the load or an animation are never called

  // The model still has the values of the view that ends here, so it gets its first ones again. If there was no view,
  // code may already have filled the model for the next one, so it keeps its values.
  const bool mustResetModel = _viewRoot || WasViewDestroyedByOthers() || IsLoading();

  // From now on, IsLoading returns false. If a load is still running, it ends without a view.
  std::optional<LoadWaiters> stoppedLoad = std::exchange(_loadWaiters, std::nullopt);

  // Empty _viewRoot first, because code that notices the end of the view may call this function again.
  _isInstanceActive = false;
  UIBindingBrain* const viewRoot = std::exchange(_viewRoot, nullptr).Get();
  if (viewRoot) DestroyView(*viewRoot);

  MarkHidden();
  ClearBindings();  // the subscriptions and coroutines that need the view
  std::exchange(_lifeTime, {}).Cancel();

  if (mustResetModel) {
    _model->ResetValues();
    HandleInstanceRelease();
  }

  // Last, because the coroutines that learn here that there is no view may show the screen again.
  if (stoppedLoad) stoppedLoad->Coroutines.Complete(false);
}

void BindingViewModel::ForgetLostView() {
  if (WasViewDestroyedByOthers()) ReleaseInstanceIfRequired();
}

void BindingViewModel::Dispose() {
  if (_isDisposed) return;
  _isDisposed = true;
  ReleaseInstanceIfRequired();
}

}  // namespace Zendrik::Game

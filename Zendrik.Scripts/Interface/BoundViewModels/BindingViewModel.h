#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "Engine/Content/LoadHandle.h"
#include "Orvane.DataBinding/Models/ModelAsset.h"
#include "Zendrik.Scripts/Interface/Screens/BackButton.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"

namespace DataBinding {
class IDataBindingViewAnimation;
}

// The first generation of screens (Interface/Screens/ScreenRows.h lists all three). A bound view model has a model,
// which is a struct with everything that the screen shows (Orvane.DataBinding/Models/ModelAsset.h). When the screen is
// first shown, the view model loads the screen's template, and copies it: this copy is the view. The UIBindingBrain on
// the view joins it to the model, so that the view shows each value of the model in the object of the same name.
//
// Releasing means to destroy the view, and to give the model its first values again. After that, the screen can be
// shown again, with a new view.
//
// SingletonViewModel.h has the bases for screens of which there is one, and MultipleViewModel.h those for items of
// lists.
//
// Some subscriptions and coroutines are needed only while there is a view. Start these in HandleInstanceCreation, by
// Keep, OnCommand and StartTask, and they end when the view is released. Subscriptions and coroutines that are members
// of the view model last as long as the view model itself.
namespace Zendrik::Game {

// Lets features declare the models of their screens without writing DataBinding:: before each type.
using namespace DataBinding;

struct ScreenRow;

// The base of all bound view models. It loads, shows, hides and releases the view.
class BindingViewModel : public IDisposable, public IBackButtonHandler, protected Bindings {
 public:
  ~BindingViewModel() override;

  bool HasTemplateInstance() const { return static_cast<bool>(_viewRoot); }
  // Returns the root of the view, or null if there is no view.
  Engine::Object* TemplateInstance() const;
  bool IsLoading() const { return _loadWaiters.has_value(); }
  // Returns true from the call of Show until the call of Hide, even while the view is still loading.
  bool IsShowed() const { return _isShowed; }
  // Returns true if Show was called, but IsShowed is still false. This happens only with blurred screens, which first
  // wait until the game behind them is blurred.
  virtual bool IsShowPending() const { return false; }
  // Raised whenever IsShowed has changed, with its new value.
  Framework::Event<bool, BindingViewModel&> OnShowedStatusChanged;
  // Waits until the screen is not shown, and not about to be shown either.
  Awaiter<> WaitUntilHidden();

  // Show and Hide play the view's animation, if it has one, and then call `completion`. If the view can't be loaded,
  // the screen stays hidden, but `completion` is called too. If the view is released before the end of the animation,
  // `completion` is never called.
  virtual void Show(Completion completion = {});
  virtual void Hide(Completion completion = {});
  // ShowInstantly and HideInstantly show and hide the screen without an animation.
  virtual void ShowInstantly();
  virtual void HideInstantly();
  // Open and Close do the same as Show and Hide. They have no parameter, so that an event can call them.
  void Open() { Show(); }
  void Close() { Hide(); }
  void HandleBackButton() final;

  // Loads the view if there is none yet, without showing it, and then calls `completion`. CreateInstanceIfRequiredAsync
  // returns whether there is a view in the end.
  void CreateInstanceIfRequired(Completion completion = {});
  Awaiter<bool> CreateInstanceIfRequiredAsync();
  // Destroys the view, or stops loading it. The screen is hidden after that.
  void ReleaseInstanceIfRequired();
  // Releases the view. The screen can never be shown again. If a derived class overrides Dispose, it has to call the
  // version of its base class at its end.
  void Dispose() override;
  bool IsDisposed() const { return _isDisposed; }

 protected:
  // What a derived class passes to the constructor: the new model, its class, and its member IsActive, which is null if
  // the model doesn't have one.
  struct NewModel {
    const Engine::Class& Class;
    std::unique_ptr<DataBinding::ModelAsset> Model;
    BooleanReactivePropertyAsset* IsActive;
  };
  explicit BindingViewModel(NewModel model);

  // HandleInstanceCreation is called after a new view has been joined to the model, and HandleInstanceRelease after the
  // view has been released.
  virtual void HandleInstanceCreation() {}
  virtual void HandleInstanceRelease() {}
  // Return true to release the view one frame after each Hide, unless the screen is shown again before.
  virtual bool ReleaseInstanceOnHide() const { return false; }
  // Return true to let the back key close the screen.
  virtual bool HideOnBackButton() const { return true; }
  // Returns true if a press of the back key goes to this screen while it is shown, and not to the screens behind it. A
  // screen can take the press and yet stay open.
  virtual bool TakesBackButton() const { return HideOnBackButton(); }
  virtual void HandleBackButtonInternal() { Hide(); }
  // Returns the component on the view's root that animates showing and hiding, or null if there is none.
  virtual IDataBindingViewAnimation* ViewAnimation() const;
  // InstanceIsActive returns true if the view is switched on, and SetInstanceIsActive switches it on or off. The
  // model's member IsActive gets the same value.
  bool InstanceIsActive() const { return _isInstanceActive; }
  virtual void SetInstanceIsActive(bool isActive);

  // This token is cancelled when the view is released.
  const CancellationToken& LifeTimeToken() const { return _lifeTime.Token(); }
  // Calls the function when a command of the model is raised. A command is an event, such as a press of a certain
  // button.
  void OnCommand(const VoidCommandAsset& command, std::function<void()> call) {
    Keep(command.Listen(Hold<>(std::move(call))));
  }

  // Returns the model. Screens call Model() instead, which returns it in its own class.
  DataBinding::ModelAsset& AnyModel() const;
  // Uses a part of another screen's view as the view of this screen. A release doesn't destroy this part.
  void Bind(UIBindingBrain& viewRoot);
  // If somebody else has destroyed the view, forgets it, so that Show loads a new one.
  void ForgetLostView();
  // Returns false if this screen uses a part of another screen's view, and so never loads a view.
  virtual bool LoadsInstance() const { return true; }
  // Copies the loaded template into the object in which the view belongs. Returns null if this object doesn't exist.
  virtual Engine::Object* CreateInstance(const Engine::LoadHandle<Engine::Object>& source, const ScreenRow& row) = 0;
  // Called whenever the screen is hidden or couldn't be shown, even if it wasn't shown before. Blocking screens then
  // let widgets appear on the board again, and blurred screens also remove the blur.
  virtual void CleanUpShow() {}
  // Called whenever IsShowed has changed.
  virtual void HandleShowedChanged(bool /*isShowed*/) {}

 private:
  // Returns the view's animation, or null if there is none, or if the view is switched off, so that it can't be seen.
  IDataBindingViewAnimation* PlayableAnimation() const;
  // Returns true if somebody else has destroyed the view. _viewRoot is empty then, but still knows the view's id.
  bool IsViewLost() const { return !_viewRoot && _viewRoot.InstanceId() != 0; }
  // Returns the screen's row in Content/Screens/, or null if there is none.
  const ScreenRow* FindRow() const;
  Awaiter<> Load();
  Engine::Object* CreateJoinableInstance(const Engine::LoadHandle<Engine::Object>& source, const ScreenRow& row);
  void JoinView(Engine::Object& view);
  void FinishLoad(bool hasView);
  void DestroyView(UIBindingBrain& viewRoot) const;
  void CopyConstantsOfRow() const;
  // Copies constants from a JSON file (`authored`) into the model. Does nothing if `authored` is null.
  void CopyConstants(const Engine::DataAsset* authored) const;
  void SetShowed(bool isShowed);
  void MarkHidden();
  void WhenLoaded(Completion call);
  void DropWaitingCalls();
  void ActivateInstance(Completion completion);
  std::vector<Completion> EndShowAnimation();
  void DeactivateInstance(Completion completion);
  void PlayHideAnimation(const Completion& finish) const;
  void FinishHide(const Completion& completion);
  Awaiter<> ReleaseNextFrame();
  // Returns a function that calls `call`, but does nothing once the view is released or this object is destroyed.
  Completion WhileAlive(Completion call) const;

  // Everybody who waits while the view is loading. When the load has ended, first the functions are called. Then the
  // coroutines go on, and learn whether there is a view.
  struct LoadWaiters {
    std::vector<Completion> Functions;
    Framework::Deferred<bool> Coroutines;
  };

  const Engine::Class& _modelClass;
  std::unique_ptr<DataBinding::ModelAsset> _model;
  BooleanReactivePropertyAsset* _modelIsActive;
  Ref<UIBindingBrain> _viewRoot;            // the component on the view's root; null if there is no view
  std::optional<LoadWaiters> _loadWaiters;  // has a value only while the view is loading
  std::vector<Completion> _afterShow;       // called when the animation of Show has ended
  Framework::CancellationSource _lifeTime;
  std::shared_ptr<const void> _alive = std::make_shared<char>();  // replaced at each release; see WhileAlive
  bool _ownsView = false;              // false if the view existed before, and so isn't destroyed by a release
  mutable bool _hasConstants = false;  // true once the model has got its constants from a JSON file; see AnyModel
  bool _isShowed = false;
  bool _isShowPlaying = false;  // true while the animation of Show is playing
  bool _isInstanceActive = false;
  bool _isDisposed = false;
};
using IBindingViewModel = BindingViewModel;

// Gives a screen its model: creates a TModel together with the screen, and returns it from Model(). `Base` is the base
// class of the screen, such as SingletonViewModelBase.
template <class Base, class TModel>
class WithModelAsset : public Base {
 public:
  TModel& Model() const { return static_cast<TModel&>(this->AnyModel()); }

 protected:
  template <class... Arguments>
  explicit WithModelAsset(Arguments&&... arguments) : Base(Make(), std::forward<Arguments>(arguments)...) {}

 private:
  static typename Base::NewModel Make() {
    typename Base::NewModel made{.Class = Engine::Class::Of<TModel>(),
                                 .Model = MakeModel(Engine::Class::Of<TModel>(), nullptr),
                                 .IsActive = nullptr};
    constexpr bool hasIsActive = requires { &TModel::IsActive; };
    if constexpr (hasIsActive) made.IsActive = &static_cast<TModel&>(*made.Model).IsActive;
    return made;
  }
};

}  // namespace Zendrik::Game

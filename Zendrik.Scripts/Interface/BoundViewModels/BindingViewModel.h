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

class BindingViewModel : public IDisposable, public IBackButtonHandler, protected Bindings {
 public:
  ~BindingViewModel() override;

  bool HasTemplateInstance() const { return static_cast<bool>(_viewRoot); }
  Engine::Object* TemplateInstance() const;  // the root of the view; null if there is no view
  bool IsLoading() const { return _loadWaiters.has_value(); }
  bool IsShowed() const { return _isShowed; }  // also while the view is still loading
  // True while a blurred screen waits until the game behind it is blurred. IsShowed is still false then.
  virtual bool IsShowPending() const { return false; }
  Framework::Event<bool, BindingViewModel&> OnShowedStatusChanged;
  Awaiter<> WaitUntilHidden();

  // Show and Hide play the view's animation, if it has one, and then call `completion`. If the view can't be loaded,
  // the screen stays hidden, but `completion` is called too. If the view is released before the end of the animation,
  // `completion` is never called.
  virtual void Show(Completion completion = {});
  virtual void Hide(Completion completion = {});
  virtual void ShowInstantly();
  virtual void HideInstantly();
  // Events can call these functions, because they have no parameters.
  void Open() { Show(); }
  void Close() { Hide(); }
  void HandleBackButton() final;

  // Loads the view if there is none yet, without showing it. CreateInstanceIfRequiredAsync returns whether there is a
  // view in the end.
  void CreateInstanceIfRequired(Completion completion = {});
  Awaiter<bool> CreateInstanceIfRequiredAsync();
  // Destroys the view, or stops loading it. The screen is hidden after that.
  void ReleaseInstanceIfRequired();
  // The screen can never be shown again. If a derived class overrides Dispose, it has to call the version of its base
  // class at its end.
  void Dispose() override;
  bool IsDisposed() const { return _isDisposed; }

 protected:
  // IsActive points to the model's member of this name, or is null if the model doesn't have one.
  struct NewModel {
    const Engine::Class& Class;
    std::unique_ptr<DataBinding::ModelAsset> Model;
    BooleanReactivePropertyAsset* IsActive;
  };
  explicit BindingViewModel(NewModel model);

  // HandleInstanceCreation is called after a new view has been joined to the model.
  virtual void HandleInstanceCreation() {}
  virtual void HandleInstanceRelease() {}
  // Return true to release the view one frame after each Hide, unless the screen is shown again before.
  virtual bool ReleaseInstanceOnHide() const { return false; }
  virtual bool HideOnBackButton() const { return true; }
  // A screen can take a press of the back key from the screens behind it, and yet stay open.
  virtual bool TakesBackButton() const { return HideOnBackButton(); }
  virtual void HandleBackButtonInternal() { Hide(); }
  virtual IDataBindingViewAnimation* ViewAnimation() const;  // null if the view has none
  // Switching the view on or off also sets the model's member IsActive.
  bool InstanceIsActive() const { return _isInstanceActive; }
  virtual void SetInstanceIsActive(bool isActive);

  const CancellationToken& LifeTimeToken() const { return _lifeTime.Token(); }  // cancelled when the view is released
  // A command of the model is an event, such as a press of a certain button.
  void OnCommand(const VoidCommandAsset& command, std::function<void()> call) {
    Keep(command.Listen(Hold<>(std::move(call))));
  }

  // Screens call Model() instead, which returns the model in its own class.
  DataBinding::ModelAsset& AnyModel() const;
  // Uses a part of another screen's view as the view of this screen. A release doesn't destroy this part.
  void Bind(UIBindingBrain& viewRoot);
  // Lets Show load a new view if somebody else has destroyed the old one.
  void ForgetLostView();
  // Returns false if this screen uses a part of another screen's view, and so never loads a view.
  virtual bool LoadsInstance() const { return true; }
  // Returns null if there is no object into which the view can be put.
  virtual Engine::Object* CreateInstance(const Engine::LoadHandle<Engine::Object>& source, const ScreenRow& row) = 0;
  // Called whenever the screen is hidden or couldn't be shown. Blurred screens, for example, remove the blur.
  virtual void CleanUpShow() {}
  virtual void HandleShowedChanged(bool /*isShowed*/) {}

 private:
  IDataBindingViewAnimation* PlayableAnimation() const;
  // If somebody else has destroyed the view, _viewRoot is empty, but still knows its id.
  bool WasViewDestroyedByOthers() const { return !_viewRoot && _viewRoot.InstanceId() != 0; }
  const ScreenRow* FindRow() const;  // in Content/Screens/; null if there is none
  Awaiter<> Load();
  Engine::Object* CreateView(const Engine::LoadHandle<Engine::Object>& source, const ScreenRow& row);
  void JoinView(Engine::Object& view);
  void FinishLoad(bool hasView);
  void DestroyView(UIBindingBrain& viewRoot) const;
  void CopyConstantsOfRow() const;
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
  Completion WhileAlive(Completion call) const;

  // Everybody who waits while the view is loading. The coroutines learn whether there is a view in the end.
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
  mutable bool _hasConstants = false;  // true once the model has got its constants, if there are any; see AnyModel
  bool _isShowed = false;
  bool _isShowPlaying = false;  // true while the animation of Show is playing
  bool _isInstanceActive = false;
  bool _isDisposed = false;
};
using IBindingViewModel = BindingViewModel;

// `Base` is the base class of a screen, such as SingletonViewModelBase.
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

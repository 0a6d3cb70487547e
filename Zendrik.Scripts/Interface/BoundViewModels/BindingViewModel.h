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

// A bound view model owns a model, loads the template of its row when it is first shown, and has the template's
// UIBindingBrain join the two. Its forms are in SingletonViewModel.h and MultipleViewModel.h.
//
// The model and its listeners last as long as the view model; releasing the view empties the values. What is bound
// through Keep, OnCommand and StartTask holds until that release, so HandleInstanceCreation is the place for it. Member
// coroutines end with the view model.
namespace Zendrik::Game {

// A model is declared in the words of the binding library.
using namespace DataBinding;

struct ScreenRow;

class BindingViewModel : public IDisposable, public IBackButtonHandler, protected Bindings {
 public:
  ~BindingViewModel() override;

  bool HasTemplateInstance() const { return static_cast<bool>(_brain); }
  // Null without one.
  Engine::Object* TemplateInstance() const;
  bool IsLoading() const { return _load.has_value(); }
  // From the call of Show on, also while the view loads.
  bool IsShowed() const { return _isShowed; }
  virtual bool IsShowPending() const { return false; }
  Framework::Event<bool, BindingViewModel&> OnShowedStatusChanged;
  // Over when it is neither shown nor about to be.
  Awaiter<> WaitUntilHidden();

  // Completions follow the animation of the view, if that has one. When the load fails they run with the view model
  // hidden; a release drops them.
  virtual void Show(Completion completion = {});
  virtual void Hide(Completion completion = {});
  virtual void ShowInstantly();
  virtual void HideInstantly();
  // Show and Hide in the shape of handlers.
  void Open() { Show(); }
  void Close() { Hide(); }
  void HandleBackButton() final;

  void CreateInstanceIfRequired(Completion completion = {});
  // Whether there is a view afterwards, new or not.
  Awaiter<bool> CreateInstanceIfRequiredAsync();
  // Destroys the view or gives up its load. The view model counts as hidden afterwards.
  void ReleaseInstanceIfRequired();
  // It is never shown again. An override ends with this one.
  void Dispose() override;
  bool IsDisposed() const { return _isDisposed; }

 protected:
  struct NewModel {
    const Engine::Class& Class;
    std::unique_ptr<DataBinding::ModelAsset> Model;
    BooleanReactivePropertyAsset* IsActive;
  };
  explicit BindingViewModel(NewModel model);

  // After a new view was bound, and after one was released.
  virtual void HandleInstanceCreation() {}
  virtual void HandleInstanceRelease() {}
  // The view is released a frame after each Hide, unless it is shown again by then.
  virtual bool ReleaseInstanceOnHide() const { return false; }
  virtual bool HideOnBackButton() const { return true; }
  // Whether the back key is its own while it is shown, so that nothing closes behind it.
  virtual bool TakesBackButton() const { return HideOnBackButton(); }
  virtual void HandleBackButtonInternal() { Hide(); }
  // The one on the root of the view, if there is one.
  virtual IDataBindingViewAnimation* ViewAnimation() const;
  // The model's IsActive, and with it the root of the view.
  bool InstanceIsActive() const { return _isInstanceActive; }
  virtual void SetInstanceIsActive(bool isActive);

  // Cancelled when the view is released.
  const CancellationToken& LifeTimeToken() const { return _lifeTime.Token(); }
  void OnCommand(const VoidCommandAsset& command, std::function<void()> call) {
    Keep(command.Listen(Hold<>(std::move(call))));
  }

  // For the forms.
  DataBinding::ModelAsset& AnyModel() const;
  // Takes a view that belongs to somebody else.
  void Bind(UIBindingBrain& brain);
  // A view that somebody else has destroyed is released now.
  void ForgetLostView();
  // False for those who are only ever handed a view.
  virtual bool LoadsInstance() const { return true; }
  virtual Engine::Object* CreateInstance(const Engine::LoadHandle<Engine::Object>& source, const ScreenRow& row) = 0;
  // Gives back what a show has taken; called however the show ends, and also when there was none.
  virtual void LeaveStage() {}
  virtual void HandleShowedChanged(bool /*isShowed*/) {}

 private:
  Awaiter<> Load();
  void FinishLoad(Engine::Object* instance);
  void TakeConstants(const Engine::DataAsset* authored) const;
  void SetShowed(bool isShowed);
  void WhenLoaded(Completion call);
  void ActivateInstance(Completion completion);
  void DeactivateInstance(Completion completion);
  Awaiter<> ReleaseNextFrame();
  // The call, unless the view has been released or the view model destroyed by then.
  Completion WhileAlive(Completion call) const;

  const Engine::Class& _modelClass;
  std::unique_ptr<DataBinding::ModelAsset> _model;
  BooleanReactivePropertyAsset* _modelIsActive;
  Ref<UIBindingBrain> _brain;
  std::optional<Framework::Deferred<bool>> _load;
  std::vector<Completion> _afterLoad, _afterShow;
  Framework::CancellationSource _lifeTime;
  std::shared_ptr<const void> _alive = std::make_shared<char>();
  bool _hasView = false;  // until it is released, even where somebody else has destroyed it
  bool _ownsView = false;
  mutable bool _hasConstantsOfRow = false;
  bool _isShowed = false;
  bool _isShowPlaying = false;
  bool _isInstanceActive = false;
  bool _isDisposed = false;
};
using IBindingViewModel = BindingViewModel;

// Gives one of the bases its model.
template <class Base, class TModel>
class WithModelAsset : public Base {
 public:
  TModel& Model() const { return static_cast<TModel&>(this->AnyModel()); }

 protected:
  template <class... Arguments>
  explicit WithModelAsset(Arguments&&... arguments) : Base(Make(), std::forward<Arguments>(arguments)...) {}

 private:
  static typename Base::NewModel Make() {
    typename Base::NewModel made{Engine::Class::Of<TModel>(), MakeModel(Engine::Class::Of<TModel>(), nullptr), nullptr};
    if constexpr (requires { &TModel::IsActive; }) made.IsActive = &static_cast<TModel&>(*made.Model).IsActive;
    return made;
  }
};

}  // namespace Zendrik::Game

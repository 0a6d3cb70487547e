#include "Orvane.DataBinding/Screens/DataBindingViewModel.h"

#include <fmt/format.h>

#include <random>

#include "Engine/Content/Assets.h"
#include "Orvane.DataBinding/Screens/DataBindingUIManager.h"

namespace DataBinding {
namespace {

void Run(const DataBindingViewModel::Completion& completion) {
  if (completion) completion();
}

// For instance "1b9d6bcd-bbfd-4b2d-9b5d-ab8dfbbd4bed".
std::string NewId() {
  std::random_device random;
  return fmt::format("{:08x}-{:04x}-{:04x}-{:04x}-{:04x}{:08x}", random(), random() >> 16, random() >> 16,
                     random() >> 16, random() >> 16, random());
}

}  // namespace

DataBindingViewModel::DataBindingViewModel(const Engine::Class& modelClass, bool isSingleton) {
  const DataBindingViewModelData& data = DataBindingUIManager::Instance().DataOf(modelClass.Type(), isSingleton);
  _model = MakeModel(modelClass, data.Model.Get());
  _address = data.Template.Key;
  _parent = data.Parent;
}

DataBindingViewModel::~DataBindingViewModel() {
  // A view that wasn't made from this view model's own template is a part of another view, such as a panel of a dialog.
  // It isn't destroyed here.
  if (_template.IsValid()) ReleaseInstanceIfRequired();
}

// OnLoaded makes the view from the template, and calls the completion.
void DataBindingViewModel::CreateInstanceIfRequired(Completion completion) {
  if (HasPrefabInstance()) return Run(completion);
  _afterLoad.push_back(std::move(completion));
  if (IsLoading()) return;

  if (_template.IsValid()) _template.Release();  // the view that was made from it has been destroyed
  _template = Engine::Assets::Current().Load<Engine::Object>(_address);
  if (_template.IsDone()) return OnLoaded();
  _loaded = _template.Completed().Listen(Framework::On<&DataBindingViewModel::OnLoaded>(this));
}

void DataBindingViewModel::OnLoaded() {
  const std::vector<Completion> waiting = std::exchange(_afterLoad, {});
  const Engine::Object* const source = _template.Result();
  if (!source) {  // it couldn't be loaded, so there is no view that the completions could use
    _isShowed = false;
    return;
  }
  if (!source->Find<UIBindingBrain>()) ThrowWithoutWidget(*source, typeid(UIBindingBrain));

  Engine::Object* const parent = Parent();
  Engine::Object& instance =
      parent ? parent->AddChild(source->Clone()) : Engine::World::Current().ActiveScene().Add(source->Clone());
  Place(instance);
  _brain = instance.Find<UIBindingBrain>();
  SetInstanceIsActive(false);  // until Activate shows the view
  Bind(*_brain);

  // A completion may destroy this view model together with its model. `alive` then becomes null.
  const Ref<ModelAsset> alive(*_model);
  for (const Completion& action : waiting) {
    if (alive) Run(action);
  }
}

void DataBindingViewModel::Bind(UIBindingBrain& brain) {
  _brain = brain;
  brain.Initialize(*_model);
  HandleInstanceCreation();
}

void DataBindingViewModel::SetInstanceIsActive(bool isActive) {
  if (_brain) _brain->Owner().SetActive(isActive);
}

// Destroys the view, or stops loading it.
void DataBindingViewModel::ReleaseInstanceIfRequired() {
  const bool hadInstance = IsLoading() || HasPrefabInstance();
  _afterLoad.clear();  // what should have been done once the view is loaded
  if (_brain) {        // the component on the view's root that has joined the view to the model
    _brain->Dispose();
    Destroy(_brain->Owner());
  }
  if (_template.IsValid()) _template.Release();

  if (hadInstance) {
    _isShowed = false;
    HandleInstanceRelease();
  }
}

void DataBindingViewModel::AfterLoad(Completion action) {
  if (IsLoading()) {
    _afterLoad.push_back(std::move(action));
  } else {
    action();
  }
}

void DataBindingViewModel::Activate(Completion completion) {
  SetInstanceIsActive(true);
  IDataBindingViewAnimation* const animation = ViewAnimation();
  if (!animation) return Run(completion);
  animation->InvokeAfterShowCompletion(std::move(completion));
  animation->PlayShowAnimation();
}

void DataBindingViewModel::Deactivate(Completion completion) {
  // The completion may destroy this view model. Its model is destroyed with it, and `alive` becomes null. Or it may
  // show the view again. In both cases, don't switch the view off.
  const auto finish = [this, alive = Ref<ModelAsset>(*_model), completion = std::move(completion)] {
    if (alive) Run(completion);
    if (alive && !_isShowed) SetInstanceIsActive(false);
  };

  IDataBindingViewAnimation* const animation = HasPrefabInstance() ? ViewAnimation() : nullptr;
  if (!animation) return finish();
  animation->InvokeAfterHideCompletion(finish);
  animation->PlayHideAnimation();
}

void DataBindingViewModel::Show(Completion completion) {
  const bool wasShowed = std::exchange(_isShowed, true);
  // Even if the view was shown, somebody may have destroyed it since.
  const bool isDestroyed = !HasPrefabInstance() && !IsLoading();
  if (!wasShowed || isDestroyed) {
    return CreateInstanceIfRequired([this, completion] { Activate(completion); });
  }

  // An earlier call of Show already shows the view, or will do so once it is loaded. Only call the completion: at once
  // if the view is there, even if its animation still plays.
  if (HasPrefabInstance()) return Run(completion);
  // If the view is still loading, call it together with the completion of the earlier call, which waits for the
  // animation.
  AfterLoad([this, completion] {
    if (IDataBindingViewAnimation* const animation = ViewAnimation()) {
      animation->InvokeAfterShowCompletion(completion);
    } else {
      Run(completion);
    }
  });
}

void DataBindingViewModel::Hide(Completion completion) {
  const bool wasShowed = std::exchange(_isShowed, false);
  AfterLoad([this, wasShowed, completion] {
    if (wasShowed) {
      Deactivate(completion);
    } else {
      Run(completion);
    }
  });
}

void DataBindingViewModel::ShowInstantly() {
  if (!std::exchange(_isShowed, true)) CreateInstanceIfRequired([this] { SetInstanceIsActive(true); });
}

void DataBindingViewModel::HideInstantly() {
  if (std::exchange(_isShowed, false)) AfterLoad([this] { SetInstanceIsActive(false); });
}

IDataBindingMultipleViewModel::IDataBindingMultipleViewModel(const Engine::Class& modelClass, std::string id)
    : DataBindingViewModel(modelClass, /*isSingleton=*/false), _id(id.empty() ? NewId() : std::move(id)) {
  DataBindingUIManager::Instance().Register(*this);
}

IDataBindingMultipleViewModel::~IDataBindingMultipleViewModel() {
  if (DataBindingUIManager::Exists()) DataBindingUIManager::Instance().Unregister(*this);
}

}  // namespace DataBinding

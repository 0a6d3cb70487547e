#include "Zendrik.Scripts/Features/Map/Locations/LandingPins.h"

#include "Engine/Frames/Time.h"
#include "Engine/Frames/Waits.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Map/LockGlobalMapPinsUtility.h"
#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapState.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

GlobalMapLandingPinsViewModel::GlobalMapLandingPinsViewModel(Shared::IUser& user, GlobalMapSceneProvider& scene,
                                                             ClientData& clientData, LockGlobalMapPinsUtility& locks,
                                                             GlobalMapLocationInfoViewFactory& infoFactory,
                                                             GlobalMapLocationInfoViewModel& info)
    : _user(user), _scene(scene), _clientData(clientData), _locks(locks), _info(infoFactory, info) {
  for (const Shared::PathDescription& path : user.Metadata().Paths) {
    _landingPins.push_back(std::make_unique<LandingPinViewModel>(path));
  }
}

int GlobalMapLandingPinsViewModel::CurrentLandingNum() const {
  return _user.CurrentPath().Path().Index();
}

bool GlobalMapLandingPinsViewModel::IsAvailable(const Shared::PathDescription& path) const {
  return _user.Metadata().Actions.Get(path.StartAction).Requirement->IsMet(_user);
}

GlobalMapLandingViewState GlobalMapLandingPinsViewModel::StateOf(const Shared::PathDescription& path) const {
  using enum GlobalMapLandingViewState;
  if (path.Index() <= CurrentLandingNum()) return path.Index() == CurrentLandingNum() ? Current : Passed;
  if (!IsAvailable(path)) return Locked;
  const Shared::PathDescription* const next = _user.Metadata().Paths.Enum().TryFromIndex(path.Index() + 1);
  return !_user.Paths()[path].IsNew.Value() || (next && IsAvailable(*next)) ? Available : AvailableNew;
}

Awaiter<> GlobalMapLandingPinsViewModel::Activate() {
  NeedShow.SetValue(_scene.Root()->CameraSystem().CameraScenarioType != GlobalMapCameraScenarioType::BuilderPins &&
                    _clientData.InitialGlobalMapFocus != GlobalMapFocus::Builder);
  for (const auto& pin : _landingPins) pin->State.SetValue(StateOf(pin->Model()));
  return ViewModel::Activate();
}

Awaiter<> GlobalMapLandingPinsViewModel::OpenLandingInfo(const LandingPinViewModel& pin) {
  if (_scene.Root()->CameraSystem().HasMovedDuringTouch() || _locks.IsLockPin(pin.Model().Id())) co_return;
  GlobalMapLocationInfoViewModel* const info = co_await _info.CreatePopUp();
  co_await info->UpdateData(pin.Model(), pin.State.Value());
  // The player may have left the map by now.
  if (IsShown().Value() && info->IsAttached.Value()) co_await info->Activate();
}

// Shows the pins, and one more for the player's character, which stands on the pin of the current location.
class GlobalMapLandingPinsView : public View<GlobalMapLandingPinsViewModel, GlobalMapLandingPinsViewComponent> {
 public:
  using View::View;

 private:
  void BindViewModel() override {
    const auto& pins = ViewModel().LandingPins();
    const auto current = static_cast<std::size_t>(ViewModel().CurrentLandingNum());
    for (std::size_t i = 0; i < Instance().LandingPins.size(); ++i) {
      LandingPinViewComponent& pin = *Instance().LandingPins[i];
      pin.Owner().SetActive(i < pins.size());
      if (i >= pins.size()) continue;
      BindPin(*pins[i], pin);
      pin.PinId = pins[i]->Model().Id();
      pin.PinAnimationState->SetState(i < current);
      Follow(pins[i]->State, [&pin](GlobalMapLandingViewState is) { pin.StateGroup->SetState(static_cast<int>(is)); });
      if (i != current) continue;
      BindPin(*pins[i], *Instance().CharacterPin);
      Instance().CharacterPin->Owner().SetPosition(pin.Owner().Position());
    }
    Follow(ViewModel().IsShown(), [this](bool isShown) {
      _appearing.Stop();
      Root()->SetActive(isShown && ViewModel().NeedShow.Value());
      if (Root()->IsActive()) _appearing.Start(PlayPinsAnimations());
    });
  }
  void UnbindViewModel() override { _appearing.Stop(); }

  void BindPin(const LandingPinViewModel& pin, BasePinViewComponent& component) {
    component.LandingNumText->SetText(std::to_string(pin.Model().Index() + 1));
    Listen(component.ClickHandlerComponent->PointerClick,
           [this, &pin](auto&) { Forget(ViewModel().OpenLandingInfo(pin)); });
  }

  Awaiter<> PlayPinsAnimations() {
    DataBinding::AnimationExtension::PlayFromStart(*Instance().CharacterPin->CharacterPinAnimator, "Appear");
    const std::size_t count = std::min(Instance().LandingPins.size(), ViewModel().LandingPins().size());
    float time = 0;
    for (std::size_t i = 0; i < count; ++i) {
      const bool isPassed = ViewModel().LandingPins()[i]->State.Value() == GlobalMapLandingViewState::Passed;
      Instance().LandingPins[i]->PinAnimationState->SetState(1);
      for (const auto& tween : Instance().LandingPins[i]->PinAnimations) tween->Play(isPassed);
      if (isPassed) continue;
      time += Engine::Time::Delta();
      co_await Engine::Seconds(Instance().LandingPinsAppearAnimationCurveInterval.At(time));
    }
  }

  Framework::Tasks _appearing;
};

// Shows the pins while the map is open. Its constructor already puts the character's pin in its place, because the
// camera is then pointed there. So this service must be created before GlobalMapCutsceneController.
class GlobalMapLandingPinsController : public IStateActivatable<GlobalMapState> {
 public:
  GlobalMapLandingPinsController(GlobalMapLandingPinsViewModel& viewModel, GlobalMapSceneProvider& scene)
      : _viewModel(viewModel),
        _view(MakeView<GlobalMapLandingPinsView>(viewModel, *scene.Root()->Holder->LandingPinsHolderMono)) {}

  Awaiter<> StateActivateAsync(CancellationToken) override { return _viewModel.Activate(); }

  void StateDeactivate() override {
    _viewModel.Close();
    _view->Dispose();
  }

 private:
  GlobalMapLandingPinsViewModel& _viewModel;
  std::unique_ptr<ViewBase> _view;
};

namespace {

const Register<CharacterPinViewComponent, LandingPinViewComponent, GlobalMapLandingPinsViewComponent> classes;
const Services<GlobalMapLandingPinsViewModel, GlobalMapLandingPinsController> services;

}  // namespace
}  // namespace Zendrik::Game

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

// Makes a pin on the map for each location. In code, a location is called "path" or "landing".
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
  if (path.Index() < CurrentLandingNum()) return Passed;
  if (path.Index() == CurrentLandingNum()) return Current;
  if (!IsAvailable(path)) return Locked;

  // Only the last location that the player can go to is marked as new, and only until they have been there.
  const bool isNew = _user.Paths()[path].IsNew.Value();
  const Shared::PathDescription* const next = _user.Metadata().Paths.Enum().TryFromIndex(path.Index() + 1);
  const bool isLast = !next || !IsAvailable(*next);
  return isNew && isLast ? AvailableNew : Available;
}

// The map shows either the bases, which are called "builders" in code, or the pins of the locations.
Awaiter<> GlobalMapLandingPinsViewModel::Activate() {
  const bool isFlightBetweenBases =
      _scene.Root()->CameraSystem().CameraScenarioType == GlobalMapCameraScenarioType::BuilderPins;
  const bool comesFromBase = _clientData.InitialGlobalMapFocus == GlobalMapFocus::Builder;
  const bool showsBases = isFlightBetweenBases || comesFromBase;
  NeedShow.SetValue(!showsBases);  // NeedShow is about the pins
  for (const auto& pin : _landingPins) pin->State.SetValue(StateOf(pin->Model()));
  return ViewModel::Activate();
}

Awaiter<> GlobalMapLandingPinsViewModel::OpenLandingInfo(const LandingPinViewModel& pin) {
  const bool isFlying = _scene.Root()->CameraSystem().IsCurrentProcess();
  if (isFlying || _locks.IsLockPin(pin.Model().Id())) co_return;
  GlobalMapLocationInfoViewModel* const info = co_await _info.CreatePopUp();
  co_await info->UpdateData(pin.Model(), pin.State.Value());
  // The player may have left the map meanwhile.
  if (IsShown().Value() && info->IsAttached.Value()) co_await info->Activate();
}

// One more pin is for the player's character. It stands on the pin of the current location.
class GlobalMapLandingPinsView : public View<GlobalMapLandingPinsViewModel, GlobalMapLandingPinsViewComponent> {
 public:
  using View::View;

 private:
  void BindViewModel() override {
    const std::size_t locations = ViewModel().LandingPins().size();
    for (std::size_t i = 0; i < Instance().LandingPins.size(); ++i) {
      const bool hasLocation = i < locations;  // the scene may have more pins than there are locations
      Instance().LandingPins[i]->Owner().SetActive(hasLocation);
      if (hasLocation) PreparePin(i);
    }

    // The map shows either these pins or the bases. NeedShow is true if it shows the pins.
    Follow(ViewModel().IsShown(), [this](bool isShown) {
      _appearing.Stop();
      Root()->SetActive(isShown && ViewModel().NeedShow.Value());
      if (Root()->IsActive()) _appearing.Start(PlayPinsAnimations());
    });
  }
  void UnbindViewModel() override { _appearing.Stop(); }

  void PreparePin(std::size_t index) {
    const LandingPinViewModel& location = *ViewModel().LandingPins()[index];
    LandingPinViewComponent& pin = *Instance().LandingPins[index];
    BindPin(location, pin);
    pin.PinId = location.Model().Id();  // by this id, a lesson finds the pin

    // Pins of locations that the player hasn't passed are hidden (state 0) until PlayPinsAnimations lets them appear.
    const auto current = static_cast<std::size_t>(ViewModel().CurrentLandingNum());
    const bool isPassed = index < current;
    pin.PinAnimationState->SetState(isPassed);
    Follow(location.State,
           [&pin](GlobalMapLandingViewState state) { pin.StateGroup->SetState(static_cast<int>(state)); });
    if (index == current) PutCharacterOn(pin, location);
  }

  void PutCharacterOn(const LandingPinViewComponent& pin, const LandingPinViewModel& location) {
    BindPin(location, *Instance().CharacterPin);
    Instance().CharacterPin->Owner().SetPosition(pin.Owner().Position());
  }

  void BindPin(const LandingPinViewModel& pin, BasePinViewComponent& component) {
    component.LandingNumText->SetText(std::to_string(pin.Model().Index() + 1));
    Listen(component.ClickHandlerComponent->PointerClick,
           [this, &pin](auto&) { Forget(ViewModel().OpenLandingInfo(pin)); });
  }

  // Lets the pins appear one after the other.
  Awaiter<> PlayPinsAnimations() {
    DataBinding::AnimationExtension::PlayFromStart(*Instance().CharacterPin->CharacterPinAnimator, "Appear");
    const std::size_t count = std::min(Instance().LandingPins.size(), ViewModel().LandingPins().size());
    float placeOnCurve = 0;
    for (std::size_t i = 0; i < count; ++i) {
      const LandingPinViewComponent& pin = *Instance().LandingPins[i];
      const bool isPassed = ViewModel().LandingPins()[i]->State.Value() == GlobalMapLandingViewState::Passed;
      pin.PinAnimationState->SetState(1);  // no longer hidden
      for (const auto& tween : pin.PinAnimations) tween->Play(/*immediately=*/isPassed);
      if (isPassed) continue;

      // Pause before the next pin appears. The curve says how long. Each pin reads it a tiny step further on (the
      // length of one frame), so that the pauses slowly become longer or shorter from pin to pin.
      placeOnCurve += Engine::Time::Delta();
      const float pauseSeconds = Instance().LandingPinsAppearAnimationCurveInterval.At(placeOnCurve);
      co_await Engine::Seconds(pauseSeconds);
    }
  }

  Framework::Tasks _appearing;
};

// This service must be created before GlobalMapCutsceneController, which points the camera to the character's pin.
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

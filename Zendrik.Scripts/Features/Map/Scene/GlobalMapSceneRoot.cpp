#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapSceneRoot.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Hud/TopPanel/TopPanel.h"
#include "Zendrik.Scripts/Features/Map/Bases/BaseMarkers.h"
#include "Zendrik.Scripts/Features/Map/Locations/PinComponents.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<GlobalMapSceneRoot> classes;

GlobalMapBuilderPinsSystem PinsOf(const GlobalMapReferencesHolderMono& holder) {
  return {holder.Pins, holder.Settings->BuilderPins.PinsInDelay, holder.Settings->BuilderPins.PinsOutDelay};
}

}  // namespace

void GlobalMapSceneRoot::DeclareFields(Framework::Fields<GlobalMapSceneRoot> fields) {
  SceneRoot::DeclareFields(fields);
  fields("Holder", &GlobalMapSceneRoot::Holder);
}

// Has to be called once, after the scene has been loaded.
void GlobalMapSceneRoot::Init(InputService& input, CameraObject& camera, Shared::IUser& user,
                              TopPanelUIPresenter& topPanel) {
  _user = &user;
  _topPanel = &topPanel;
  // CameraScenarioController calls the CameraStateMachine in each frame while the map is shown.
  auto system = std::make_unique<GlobalMapCameraSystem>(*Holder, input, camera, user);
  _cameraSystem = system.get();
  CameraStateMachine = std::move(system);
}

// The last base that the player has finished is the one before the current base.
int GlobalMapSceneRoot::CurrentBuilderIndex() const {
  const Shared::BuilderDescription* const current = _user->CurrentBuilder().Value();
  return (current ? current->Index() : 0) - 1;
}

// Returns the point at which the camera looks to show this base.
Engine::Vector3 GlobalMapSceneRoot::BuilderPoint(int index) const {
  const GlobalMapBuilderPinsSystem pins = PinsOf(*Holder);
  return Holder->Settings->BuilderPins.BaseToBaseAnimation ? pins.GetPinTransformPosition(index)
                                                           : pins.GetPinFocusPosition(index);
}

Engine::Vector3 GlobalMapSceneRoot::CharacterPoint() const {
  return {Holder->CameraXOffset, 0, Holder->LandingPinsHolderMono->CharacterPin->CameraFocusPosition().Z};
}

// If there is no such location, returns the point for the player's location.
Engine::Vector3 GlobalMapSceneRoot::LocationPoint(int pinIndex) const {
  Engine::Vector3 point = CharacterPoint();
  const auto& pins = Holder->LandingPinsHolderMono->LandingPins;
  const bool hasPin = pinIndex >= 0 && pinIndex < std::ssize(pins);
  if (hasPin) point.Z = pins[pinIndex]->CameraFocusPosition().Z;  // the camera never moves sideways
  return point;
}

void GlobalMapSceneRoot::SetCameraToCharacter() {
  _cameraSystem->SetCameraToPin(CharacterPoint());
}

void GlobalMapSceneRoot::RefreshCurrentBuildersPin() {
  const int currentBase = CurrentBuilderIndex() + 1;
  PinsOf(*Holder).PlayAnimation(currentBase, /*immediately=*/true);
}

// Makes the camera look at the base with the index `from`, and then fly to the next one, unless `immediately` is true.
void GlobalMapSceneRoot::UpdateBuilderPins(int from, bool immediately, bool addPlusOne, Callback onAnimationEnd) {
  ++_animationCounter;  // IsAnimationPlaying returns true until `onEnd` is called
  const Callback onEnd = [self = Ref<GlobalMapSceneRoot>(*this), onAnimationEnd] {
    if (onAnimationEnd) onAnimationEnd();
    if (self) --self->_animationCounter;  // `self` is null if the map has been destroyed meanwhile
  };

  _cameraSystem->SetCameraToPin(BuilderPoint(from));
  const GlobalMapBuilderPinsSystem markers = PinsOf(*Holder);
  if (immediately) {
    const int lastLit = addPlusOne ? from + 1 : from;
    markers.PlayAnimation(lastLit, /*immediately=*/true);
    onEnd();
  } else {
    markers.PlayAnimation(from, /*immediately=*/true);
    StartRoutine(FlyToBuilder(from + 1, onEnd));  // lights the next marker after the flight
  }
}

// After the flight, the marker of the base lights up.
Awaiter<> GlobalMapSceneRoot::FlyToBuilder(int index, Callback onEnd) {
  const auto& settings = Holder->Settings->BuilderPins;
  const bool zooms = settings.BaseToBaseAnimation;  // the camera comes closer to the map on the way
  const float seconds =
      _cameraSystem->PlayAnimation(BuilderPoint(index - 1), BuilderPoint(index), zooms, settings.CameraInDelay,
                                   settings.CameraOutDelay, settings.CameraSpeed);
  co_await Engine::Seconds(seconds);

  PinsOf(*Holder).PlayAnimation(index, /*immediately=*/false, [this, onEnd] {
    onEnd();
    AnimateCameraCutsceneCompleteTrigger.Call(GlobalMapCameraScenarioType::BuilderPins);  // a lesson may wait for this
  });
}

// Flies from the base that the player has just finished to the new one.
void GlobalMapSceneRoot::ActivateBuilderCutscene(Callback builderAnimationEnd) {
  _topPanel->HideView(false);
  _cameraSystem->CameraScenarioType = GlobalMapCameraScenarioType::BuilderPins;
  UpdateBuilderPins(CurrentBuilderIndex(), /*immediately=*/false, /*addPlusOne=*/false, std::move(builderAnimationEnd));
}

void GlobalMapSceneRoot::ActivateLandingCutscene(int pinIndex, Callback callback, CancellationToken token) {
  StartRoutine(FlyToLanding(pinIndex, std::move(callback), std::move(token)));
}

// `token` is cancelled when the player leaves the map.
Awaiter<> GlobalMapSceneRoot::FlyToLanding(int pinIndex, Callback callback, CancellationToken token) {
  _cameraSystem->CameraScenarioType = GlobalMapCameraScenarioType::LandingPins;  // the player can't drag the map now
  const auto& settings = Holder->Settings->LandingPins;
  const float seconds =
      _cameraSystem->PlayAnimation(CharacterPoint(), LocationPoint(pinIndex), /*isZoomNeeded=*/false,
                                   settings.CameraInDelay, settings.CameraOutDelay, settings.CameraSpeed);

  const bool hasLeftMap = co_await Engine::WasCancelled(Engine::Seconds(seconds, token));
  if (!hasLeftMap && callback) callback();
  CompleteCameraCutscene();  // a lesson may wait for the end of the flight
  ResetCameraScenario();     // the player can drag the map again
}

}  // namespace Zendrik::Game

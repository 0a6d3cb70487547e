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

// Returns the markers of the bases.
GlobalMapBuilderPinsSystem PinsOf(const GlobalMapReferencesHolderMono& holder) {
  return {holder.Pins, holder.Settings->BuilderPins.PinsInDelay, holder.Settings->BuilderPins.PinsOutDelay};
}

}  // namespace

void GlobalMapSceneRoot::DeclareFields(Framework::Fields<GlobalMapSceneRoot> fields) {
  SceneRoot::DeclareFields(fields);
  fields("Holder", &GlobalMapSceneRoot::Holder);
}

// Creates the camera of the map. Has to be called once, after the scene has been loaded.
void GlobalMapSceneRoot::Init(InputService& input, CameraObject& camera, Shared::IUser& user,
                              TopPanelUIPresenter& topPanel) {
  _user = &user;
  _topPanel = &topPanel;
  // CameraScenarioController calls the CameraStateMachine in each frame while the map is shown, and so moves the
  // camera.
  auto system = std::make_unique<GlobalMapCameraSystem>(*Holder, input, camera, user);
  _cameraSystem = system.get();
  CameraStateMachine = std::move(system);
}

// Returns the index of the last base that the player has finished, which is the one before the current base. Returns -1
// if the player is still at the first base.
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

// Returns the point at which the camera looks to show the player's location.
Engine::Vector3 GlobalMapSceneRoot::CharacterPoint() const {
  return {Holder->CameraXOffset, 0, Holder->LandingPinsHolderMono->CharacterPin->CameraFocusPosition().Z};
}

// Returns the point at which the camera looks to show this location. If there is no such location, returns the point
// for the player's location.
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

// Lights the markers of all bases up to the current one, without an animation.
void GlobalMapSceneRoot::RefreshCurrentBuildersPin() {
  const int currentBase = CurrentBuilderIndex() + 1;
  PinsOf(*Holder).PlayAnimation(currentBase, /*immediately=*/true);
}

// Makes the camera look at the base with the index `from`, and lights the markers up to this base. Then the camera
// flies to the next base, whose marker is lit at the end. If `immediately` is true, there is no flight, and
// `addPlusOne` says whether the next marker is lit as well.
void GlobalMapSceneRoot::UpdateBuilderPins(int from, bool immediately, bool addPlusOne, Callback onAnimationEnd) {
  ++_animationCounter;  // IsAnimationPlaying returns true until `onEnd` is called
  const Callback onEnd = [self = Ref<GlobalMapSceneRoot>(*this), onAnimationEnd] {
    if (onAnimationEnd) onAnimationEnd();
    if (self) --self->_animationCounter;  // `self` is null if the map has been destroyed meanwhile
  };

  _cameraSystem->SetCameraToPin(BuilderPoint(from));
  const bool isNextLit = immediately && addPlusOne;  // before a flight, the next marker is still dark
  PinsOf(*Holder).PlayAnimation(isNextLit ? from + 1 : from, /*immediately=*/true);
  if (immediately) {
    onEnd();
  } else {
    StartRoutine(FlyToBuilder(from + 1, onEnd));
  }
}

// Flies to the base with this index from the one before it, and lights its marker. Then calls `onEnd`, and tells the
// lessons that wait for the end of the flight.
Awaiter<> GlobalMapSceneRoot::FlyToBuilder(int index, Callback onEnd) {
  const auto& settings = Holder->Settings->BuilderPins;
  const float seconds = _cameraSystem->PlayAnimation(
      BuilderPoint(index - 1), BuilderPoint(index), /*isZoomNeeded=*/settings.BaseToBaseAnimation,
      settings.CameraInDelay, settings.CameraOutDelay, settings.CameraSpeed);
  co_await Engine::Seconds(seconds);
  PinsOf(*Holder).PlayAnimation(index, /*immediately=*/false, [this, onEnd] {
    onEnd();
    AnimateCameraCutsceneCompleteTrigger.Call(GlobalMapCameraScenarioType::BuilderPins);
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

// Flies from the player's location to another one, and then calls `callback`, unless the flight was cancelled. If there
// is no such location, the camera stays where it is.
Awaiter<> GlobalMapSceneRoot::FlyToLanding(int pinIndex, Callback callback, CancellationToken token) {
  // This says that the camera flies between locations. PlayAnimation then lets it speed up and slow down. Until
  // ResetCameraScenario is called, the player can't drag the map.
  _cameraSystem->CameraScenarioType = GlobalMapCameraScenarioType::LandingPins;
  const auto& settings = Holder->Settings->LandingPins;
  const float seconds =
      _cameraSystem->PlayAnimation(CharacterPoint(), LocationPoint(pinIndex), /*isZoomNeeded=*/false,
                                   settings.CameraInDelay, settings.CameraOutDelay, settings.CameraSpeed);

  const bool wasCancelled = co_await Engine::WasCancelled(Engine::Seconds(seconds, token));
  if (!wasCancelled && callback) callback();
  CompleteCameraCutscene();  // tells the lessons that the flight has ended
  ResetCameraScenario();
}

}  // namespace Zendrik::Game

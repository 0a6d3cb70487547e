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

void GlobalMapSceneRoot::Init(InputService& input, CameraObject& camera, Shared::IUser& user,
                              TopPanelUIPresenter& topPanel) {
  _user = &user;
  _topPanel = &topPanel;
  auto system = std::make_unique<GlobalMapCameraSystem>(*Holder, input, camera, user);
  _cameraSystem = system.get();
  CameraStateMachine = std::move(system);
}

int GlobalMapSceneRoot::CurrentBuilderIndex() const {
  const Shared::BuilderDescription* const current = _user->CurrentBuilder().Value();
  return (current ? current->Index() : 0) - 1;
}

Engine::Vector3 GlobalMapSceneRoot::BuilderPoint(int index) const {
  const GlobalMapBuilderPinsSystem pins = PinsOf(*Holder);
  return Holder->Settings->BuilderPins.BaseToBaseAnimation ? pins.GetPinTransformPosition(index)
                                                           : pins.GetPinFocusPosition(index);
}

Engine::Vector3 GlobalMapSceneRoot::CharacterPoint() const {
  return {Holder->CameraXOffset, 0, Holder->LandingPinsHolderMono->CharacterPin->CameraFocusPosition().Z};
}

void GlobalMapSceneRoot::SetCameraToCharacter() {
  _cameraSystem->SetCameraToPin(CharacterPoint());
}

void GlobalMapSceneRoot::RefreshCurrentBuildersPin() {
  PinsOf(*Holder).PlayAnimation(CurrentBuilderIndex() + 1, true);
}

void GlobalMapSceneRoot::UpdateBuilderPins(int from, bool immediately, bool addPlusOne, Callback onAnimationEnd) {
  ++_animationCounter;
  const Callback onEnd = [self = Ref<GlobalMapSceneRoot>(*this), onAnimationEnd] {
    if (onAnimationEnd) onAnimationEnd();
    if (self) --self->_animationCounter;
  };
  _cameraSystem->SetCameraToPin(BuilderPoint(from));
  PinsOf(*Holder).PlayAnimation(from + (immediately && addPlusOne), true);
  if (immediately) return onEnd();
  StartRoutine(FlyToBuilder(from + 1, onEnd));
}

Awaiter<> GlobalMapSceneRoot::FlyToBuilder(int index, Callback onEnd) {
  const auto& settings = Holder->Settings->BuilderPins;
  co_await Engine::Seconds(_cameraSystem->PlayAnimation(BuilderPoint(index - 1), BuilderPoint(index),
                                                        settings.BaseToBaseAnimation, settings.CameraInDelay,
                                                        settings.CameraOutDelay, settings.CameraSpeed));
  PinsOf(*Holder).PlayAnimation(index, false, [this, onEnd] {
    onEnd();
    AnimateCameraCutsceneCompleteTrigger.Call(GlobalMapCameraScenarioType::BuilderPins);
  });
}

void GlobalMapSceneRoot::ActivateBuilderCutscene(Callback builderAnimationEnd) {
  _topPanel->HideView(false);
  _cameraSystem->CameraScenarioType = GlobalMapCameraScenarioType::BuilderPins;
  UpdateBuilderPins(CurrentBuilderIndex(), false, false, std::move(builderAnimationEnd));
}

void GlobalMapSceneRoot::ActivateLandingCutscene(int pinIndex, Callback callback, CancellationToken token) {
  StartRoutine(FlyToLanding(pinIndex, std::move(callback), std::move(token)));
}

Awaiter<> GlobalMapSceneRoot::FlyToLanding(int pinIndex, Callback callback, CancellationToken token) {
  const auto& settings = Holder->Settings->LandingPins;
  const auto& pins = Holder->LandingPinsHolderMono->LandingPins;
  _cameraSystem->CameraScenarioType = GlobalMapCameraScenarioType::LandingPins;
  Engine::Vector3 to = CharacterPoint();
  if (pinIndex >= 0 && pinIndex < std::ssize(pins)) to.Z = pins[pinIndex]->CameraFocusPosition().Z;
  const float seconds = _cameraSystem->PlayAnimation(CharacterPoint(), to, false, settings.CameraInDelay,
                                                     settings.CameraOutDelay, settings.CameraSpeed);
  if (!co_await Engine::WasCancelled(Engine::Seconds(seconds, token)) && callback) callback();
  CompleteCameraCutscene();
  ResetCameraScenario();
}

}  // namespace Zendrik::Game

#pragma once

#include <functional>
#include <vector>

#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"

namespace Engine {
class Animation;
class Material;
class ParticleSystem;
}  // namespace Engine
namespace DataBinding {
class TweenAnimation;
}

// The markers of the bases on the map: small models, which are dark until the player has reached the base, and then
// lit.
namespace Zendrik::Game {

class AudioManager;
class DeviceQualitySettingModel;
struct GlobalMapBuilderWidgetComponent;

class PinContainerBaseMono : public Engine::Component {
 public:
  Ref<Engine::Object> PinTransform, PinFocusPoint;  // where the marker is, and where the camera looks to show it
  Ref<GlobalMapBuilderWidgetComponent> BuilderWidget;

  void Init(DeviceQualitySettingModel& quality, AudioManager& audio);
  bool IsLit() const { return _isActive; }
  // Lights the marker, and then calls `onAnimationEnd`. The animation waits `inDelay` seconds before it begins, and
  // `outDelay` seconds at its end.
  void ShowFinalState(bool immediately, float inDelay = 0, float outDelay = 0, Completion onAnimationEnd = {});
  // Makes the marker dark.
  void ResetPin();

  void OnDestroyed() override { _bindings.ClearBindings(); }
  static void DeclareFields(Framework::Fields<PinContainerBaseMono> fields);

 private:
  void PlayLighting(float inDelay, float outDelay) const;
  void ShowState();
  void UpdateMaterial() const;

  Ref<Engine::Object> _model;  // what becomes dark or lit, by one of these materials
  Ref<Engine::Material> _unactiveHighQualityMaterial, _unactiveLowQualityMaterial, _activeMaterial;
  // The parts of the animation that lights the marker. Each may be null.
  Ref<Engine::Object> _animatedObject;
  Ref<Engine::ParticleSystem> _appearParticles;
  Ref<DataBinding::TweenAnimation> _swapMaterialAnimation;

  DeviceQualitySettingModel* _quality = nullptr;
  AudioManager* _audio = nullptr;
  bool _isActive = false;
  std::vector<Completion> _onAnimationEnd;  // called when the marker has been lit
  Bindings _bindings;
};

struct PinContainerSimpleMono : PinContainerBaseMono {};

// A marker with parts that begin to move when the map opens, such as a flag.
struct PinContainerAnimateMono : PinContainerBaseMono {
  std::vector<Ref<Engine::Animation>> Animations;

  // Called by a clip of the marker that plays whenever the map opens.
  void StartAdditionalAnimations();

  static void DeclareFields(Framework::Fields<PinContainerAnimateMono> fields);
  static void DeclareMethods(Engine::Methods<PinContainerAnimateMono> methods);
};

// All markers, in the order of the bases.
struct GlobalMapBuilderPinsSystem {
  const std::vector<Ref<PinContainerBaseMono>>& Pins;
  float PinsInDelay, PinsOutDelay;  // the delays for ShowFinalState

  // Lights the markers up to this index, the last of them with an animation unless `immediately` is true, and makes all
  // others dark.
  void PlayAnimation(int pinIndex, bool immediately, Completion onAnimationEnd = {}) const;
  Engine::Vector3 GetPinTransformPosition(int pinIndex) const { return Nearest(pinIndex).PinTransform->Position(); }
  Engine::Vector3 GetPinFocusPosition(int pinIndex) const { return Nearest(pinIndex).PinFocusPoint->Position(); }
  PinContainerBaseMono& Nearest(int pinIndex) const;
};

}  // namespace Zendrik::Game

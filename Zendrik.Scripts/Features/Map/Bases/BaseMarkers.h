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

// The bases as they stand on the map: unlit until the player has reached them.
namespace Zendrik::Game {

class AudioManager;
class DeviceQualitySettingModel;
struct GlobalMapBuilderWidgetComponent;

class PinContainerBaseMono : public Engine::Component {
 public:
  Ref<Engine::Object> PinTransform, PinFocusPoint;
  Ref<GlobalMapBuilderWidgetComponent> BuilderWidget;

  void Init(DeviceQualitySettingModel& quality, AudioManager& audio);
  bool IsLit() const { return _isActive; }
  // Calls back once it shows as lit.
  void ShowFinalState(bool immediately, float inDelay = 0, float outDelay = 0, Completion onAnimationEnd = {});
  void ResetPin();

  void OnDestroyed() override { _bindings.ClearBindings(); }
  static void DeclareFields(Framework::Fields<PinContainerBaseMono> fields);

 private:
  void ShowState();

  Ref<Engine::Object> _model;  // all of whose renderers show the state
  Ref<Engine::Material> _unactiveHighQualityMaterial, _unactiveLowQualityMaterial, _activeMaterial;
  // These three may be absent.
  Ref<Engine::Object> _animatedObject;
  Ref<Engine::ParticleSystem> _appearParticles;
  Ref<DataBinding::TweenAnimation> _swapMaterialAnimation;

  DeviceQualitySettingModel* _quality = nullptr;
  AudioManager* _audio = nullptr;
  bool _isActive = false;
  std::vector<Completion> _onAnimationEnd;
  Bindings _bindings;
};

struct PinContainerSimpleMono : PinContainerBaseMono {};

struct PinContainerAnimateMono : PinContainerBaseMono {
  std::vector<Ref<Engine::Animation>> Animations;

  // For content.
  void StartAdditionalAnimations();

  static void DeclareFields(Framework::Fields<PinContainerAnimateMono> fields);
  static void DeclareMethods(Engine::Methods<PinContainerAnimateMono> methods);
};

// All markers. An index without one stands for the nearest.
struct GlobalMapBuilderPinsSystem {
  const std::vector<Ref<PinContainerBaseMono>>& Pins;
  float PinsInDelay, PinsOutDelay;

  // Lights those up to the index and no others. Calls back when the last is lit, or at once where there is no such one.
  void PlayAnimation(int pinIndex, bool immediately, Completion onAnimationEnd = {}) const;
  Engine::Vector3 GetPinTransformPosition(int pinIndex) const { return Nearest(pinIndex).PinTransform->Position(); }
  Engine::Vector3 GetPinFocusPosition(int pinIndex) const { return Nearest(pinIndex).PinFocusPoint->Position(); }
  PinContainerBaseMono& Nearest(int pinIndex) const;
};

}  // namespace Zendrik::Game

#pragma once

#include "Engine/Objects/Component.h"
#include "Orvane.DataBinding/Models/Properties.h"
#include "Orvane.Framework/Events/Event.h"
#include "Zendrik.Scripts/Common/Haptics/Haptics.h"

// Components that let the player feel what happens. None plays anything while vibration is switched off.
namespace Zendrik::Game {

// What a component plays: a preset of the device or its own rendering of one, a clip (None), or a short tick (Custom).
enum class CustomPresetType {
  Custom = -2,
  None,
  Selection,
  Success,
  Warning,
  Failure,
  LightImpact,
  MediumImpact,
  HeavyImpact,
  RigidImpact,
  SoftImpact
};

class VibrationFeedbackComponent : public Engine::Component {
 public:
  void Execute();
  static void Execute(HapticPreset vibrationType);
  void SetPreset(CustomPresetType vibrationType) { _vibrationType = vibrationType; }

  static void DeclareFields(Framework::Fields<VibrationFeedbackComponent> fields);

 private:
  Framework::Awaiter<> PlaySuccess();
  void PlayConstant(float amplitude, float seconds) const;

  CustomPresetType _vibrationType = CustomPresetType::Selection;
  Engine::Ref<HapticClip> _hapticClip;
  float _frequency = 0;
  float _pulseDelay = 0.3f;  // between the two pulses of Success
};

using VibrationFeedbackPropertyAsset = DataBinding::ReferenceProperty<VibrationFeedbackComponent>;

// Plays on every click of the button on its object.
class VibrationButtonFeedback : public VibrationFeedbackComponent {
 public:
  void OnCreated() override;

 private:
  void OnClicked() { Execute(); }

  Framework::Subscription _clicked;
};

// Plays when the input field on its object is selected, and a preset each when its text changes and is submitted.
class VibrationInputFieldFeedback : public VibrationFeedbackComponent {
 public:
  void OnCreated() override;

  static void DeclareFields(Framework::Fields<VibrationInputFieldFeedback> fields);

 private:
  void OnSelected() { Execute(); }
  void OnChanged(const std::string&) { Execute(_fieldChange); }
  void OnSubmitted(const std::string&) { Execute(_submit); }

  HapticPreset _fieldChange = HapticPreset::Selection;
  HapticPreset _submit = HapticPreset::Selection;
  Framework::Subscription _selected, _changed, _submitted;
};

// Plays several times in a row each time it is made active.
class VibrationFeedBackEmitter : public VibrationFeedbackComponent {
 public:
  // Cleared when a burst begins. Set during a burst, it starts the next one right after.
  bool IsActive = false;
  float Delay = 0;     // seconds before the first
  float Interval = 0;  // and between two
  int Count = 0;

  void Update() override;

  static void DeclareFields(Framework::Fields<VibrationFeedBackEmitter> fields);

 private:
  Framework::Awaiter<> PlayBurst();

  Engine::Routine _burst;
};

// Plays again and again while it is active.
class CycleVibrationFeedbackComponent : public VibrationFeedbackComponent {
 public:
  void SetActiveVibration(bool isActive) { _isActive = isActive; }

  void Update() override;

 private:
  bool _isActive = false;
};

}  // namespace Zendrik::Game

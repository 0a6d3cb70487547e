#pragma once

#include "Engine/Objects/Component.h"
#include "Orvane.DataBinding/Models/Properties.h"
#include "Orvane.Framework/Events/Event.h"
#include "Zendrik.Scripts/Common/Haptics/Haptics.h"

// Components that make the device vibrate when something happens in the game, such as a click on a button. They do
// nothing if the player has switched vibration off.
namespace Zendrik::Game {

// `None` plays the HapticClip, and `Custom` a short tick. The others have the same numbers as in HapticPreset.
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

// The derived classes call Execute by themselves, for example when a button is clicked.
class VibrationFeedbackComponent : public Engine::Component {
 public:
  // Plays the vibration that was set up for this component.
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
  float _pulseDelay = 0.3f;  // seconds between the two pulses of Success
};

using VibrationFeedbackPropertyAsset = DataBinding::ReferenceProperty<VibrationFeedbackComponent>;

// Vibrates whenever the button on the same object is clicked.
class VibrationButtonFeedback : public VibrationFeedbackComponent {
 public:
  void OnCreated() override;

 private:
  void OnClicked() { Execute(); }

  Framework::Subscription _clicked;
};

// Vibrates when the input field on the same object is selected, changed or submitted.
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

// Vibrates several times in a row.
class VibrationFeedBackEmitter : public VibrationFeedbackComponent {
 public:
  // Set this to true to start a series of vibrations. It becomes false when the series begins.
  bool IsActive = false;
  float Delay = 0;     // seconds before the first vibration
  float Interval = 0;  // seconds between two vibrations
  int Count = 0;       // how often it vibrates

  void Update() override;

  static void DeclareFields(Framework::Fields<VibrationFeedBackEmitter> fields);

 private:
  Framework::Awaiter<> PlayBurst();

  Engine::Routine _burst;
};

// Repeats its vibration until it is switched off.
class CycleVibrationFeedbackComponent : public VibrationFeedbackComponent {
 public:
  void SetActiveVibration(bool isActive) { _isActive = isActive; }

  void Update() override;

 private:
  bool _isActive = false;
};

}  // namespace Zendrik::Game

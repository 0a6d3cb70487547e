#include "Zendrik.Scripts/Common/Haptics/VibrationFeedback.h"

#include <fmt/format.h>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/InputField.h"
#include "Engine/Objects/Object.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<VibrationFeedbackComponent, VibrationButtonFeedback, VibrationInputFieldFeedback,
                       VibrationFeedBackEmitter, CycleVibrationFeedbackComponent>
    classes;

template <class T>
T& Neighbour(const Engine::Component& component) {
  T* const found = component.Owner().Find<T>();
  if (found) return *found;
  throw Framework::InvalidOperationError(
      fmt::format("{} needs a {} on its object.", ToText(component), Framework::TypeName(typeid(T))));
}

}  // namespace

void VibrationFeedbackComponent::DeclareFields(Framework::Fields<VibrationFeedbackComponent> fields) {
  fields("VibrationType", &VibrationFeedbackComponent::_vibrationType);
  fields("HapticClip", &VibrationFeedbackComponent::_hapticClip);
  fields("Frequency", &VibrationFeedbackComponent::_frequency);
  fields("PulseDelay", &VibrationFeedbackComponent::_pulseDelay);
}

void VibrationFeedbackComponent::Execute() {
  IHaptics* haptics = IHaptics::IfWanted();
  if (!haptics) return;

  // What isn't listed here is a preset that the device knows.
  switch (_vibrationType) {
    case CustomPresetType::Success:
      StartRoutine(PlaySuccess());  // two pulses, the second one stronger
      return;
    case CustomPresetType::LightImpact:
      return PlayConstant(/*amplitude=*/0.35f, /*seconds=*/0.01f);
    case CustomPresetType::MediumImpact:
      return PlayConstant(/*amplitude=*/0.55f, /*seconds=*/0.0125f);
    case CustomPresetType::SoftImpact:
      return PlayConstant(/*amplitude=*/0.25f, /*seconds=*/0.009f);
    case CustomPresetType::Custom:
      return PlayConstant(/*amplitude=*/0.45f, /*seconds=*/0.011f);
    case CustomPresetType::None:  // no preset, but a vibration from a file, if one is named
      if (_hapticClip) haptics->PlayClip(*_hapticClip);
      return;
    default:
      return haptics->PlayPreset(static_cast<HapticPreset>(_vibrationType));  // both enums have the same numbers
  }
}

void VibrationFeedbackComponent::Execute(HapticPreset vibrationType) {
  IHaptics* const haptics = IHaptics::IfWanted();
  if (haptics) haptics->PlayPreset(vibrationType);
}

void VibrationFeedbackComponent::PlayConstant(float amplitude, float seconds) const {
  IHaptics* const haptics = IHaptics::IfWanted();
  if (haptics) haptics->PlayConstant(amplitude, _frequency, seconds);
}

Framework::Awaiter<> VibrationFeedbackComponent::PlaySuccess() {
  PlayConstant(0.5f, 0.01f);  // an amplitude of 0.5, for 0.01 seconds
  co_await Engine::Seconds(_pulseDelay);
  PlayConstant(0.7f, 0.01f);
}

void VibrationButtonFeedback::OnCreated() {
  _clicked = Neighbour<Engine::Button>(*this).Clicked.Listen(Framework::On<&VibrationButtonFeedback::OnClicked>(this));
}

void VibrationInputFieldFeedback::DeclareFields(Framework::Fields<VibrationInputFieldFeedback> fields) {
  VibrationFeedbackComponent::DeclareFields(fields);
  fields("FieldChange", &VibrationInputFieldFeedback::_fieldChange);
  fields("Submit", &VibrationInputFieldFeedback::_submit);
}

void VibrationInputFieldFeedback::OnCreated() {
  auto& field = Neighbour<Engine::InputField>(*this);
  _selected = field.Selected.Listen(Framework::On<&VibrationInputFieldFeedback::OnSelected>(this));
  _changed = field.Changed.Listen(Framework::On<&VibrationInputFieldFeedback::OnChanged>(this));
  _submitted = field.Submitted.Listen(Framework::On<&VibrationInputFieldFeedback::OnSubmitted>(this));
}

void VibrationFeedBackEmitter::DeclareFields(Framework::Fields<VibrationFeedBackEmitter> fields) {
  VibrationFeedbackComponent::DeclareFields(fields);
  fields("IsActive", &VibrationFeedBackEmitter::IsActive);
  fields("Delay", &VibrationFeedBackEmitter::Delay);
  fields("Interval", &VibrationFeedBackEmitter::Interval);
  fields("Count", &VibrationFeedBackEmitter::Count);
}

void VibrationFeedBackEmitter::Update() {
  if (!IsActive || _burst.IsRunning()) return;
  IsActive = false;
  _burst = StartRoutine(PlayBurst());
}

Framework::Awaiter<> VibrationFeedBackEmitter::PlayBurst() {
  co_await Engine::Seconds(Delay);
  for (int i = 0; i < Count; ++i) {
    if (i > 0) co_await Engine::Seconds(Interval);
    Execute();
  }
}

// Repeats the vibration until _isActive is false. Use only one such component at a time, and no other vibrations beside
// it: while it isn't active, it stops whatever the device plays, because the device doesn't say who has started it.
void CycleVibrationFeedbackComponent::Update() {
  IHaptics* device = IHaptics::Device;
  if (!device) return;
  const bool isPlaying = device->IsPlayingClip();
  if (_isActive && !isPlaying) Execute();
  if (!_isActive && isPlaying) device->Stop();
}

}  // namespace Zendrik::Game

#include "Zendrik.Scripts/Features/Map/Bases/BaseMarkers.h"

#include "Engine/Animation/Animation.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Common/Settings/DeviceQuality.h"
#include "Zendrik.Scripts/Features/Map/Bases/BaseLabels.h"

namespace Zendrik::Game {
namespace {
const Register<PinContainerBaseMono, PinContainerSimpleMono, PinContainerAnimateMono> classes;
}  // namespace

// In the content, the private members have these names. One is really spelled "ActiveMatrial" there.
void PinContainerBaseMono::DeclareFields(Framework::Fields<PinContainerBaseMono> fields) {
  using Self = PinContainerBaseMono;
  Members<&Self::PinTransform, &Self::PinFocusPoint, &Self::BuilderWidget>()(fields);
  fields("Model", &Self::_model);
  fields("UnactiveHighQualityMaterial", &Self::_unactiveHighQualityMaterial);
  fields("UnactiveLowQualityMaterial", &Self::_unactiveLowQualityMaterial);
  fields("ActiveMatrial", &Self::_activeMaterial);
  fields("AnimatedObject", &Self::_animatedObject);
  fields("AppearParticles", &Self::_appearParticles);
  fields("SwapMaterialAnimation", &Self::_swapMaterialAnimation);
}

// Has to be called once, after the map has been loaded.
void PinContainerBaseMono::Init(DeviceQualitySettingModel& quality, AudioManager& audio) {
  _quality = &quality;
  _audio = &audio;
  // While the marker is dark, its material depends on the quality setting.
  _bindings.Listen(quality.Profile().Changed, [this](auto&&...) {
    if (!_isActive) ShowState();
  });
  // At the end of this animation, the marker gets its new material.
  if (_swapMaterialAnimation) _bindings.Listen(_swapMaterialAnimation->Complete, [this] { ShowState(); });
  ResetPin();
}

// Lights the marker of a base on the map, at once or with an animation.
void PinContainerBaseMono::ShowFinalState(bool immediately, float inDelay, float outDelay, Completion onAnimationEnd) {
  _isActive = true;                                                          // ShowState shows a lit marker from now on
  if (onAnimationEnd) _onAnimationEnd.push_back(std::move(onAnimationEnd));  // ShowState calls this function

  const bool playsAnimation = !immediately && _swapMaterialAnimation;
  if (playsAnimation) {
    PlayLighting(inDelay, outDelay);  // waits so many seconds before and after it, and then calls ShowState
  } else {
    ShowState();
  }
}

// The player has reached a base, so its marker on the map lights up.
void PinContainerBaseMono::PlayLighting(float inDelay, float outDelay) const {
  if (_animatedObject) _animatedObject->SetActive(true);
  _swapMaterialAnimation->Delay = inDelay;
  _swapMaterialAnimation->EndDelay = outDelay;
  _swapMaterialAnimation->Play();
  if (_appearParticles) _appearParticles->Play();
  _audio->PlayWithDelay(AudioGroupType::GlobalMap, _audio->References.GlobalMapAudioDescription.ChipAudio, inDelay);
}

void PinContainerBaseMono::ResetPin() {
  _isActive = false;
  ShowState();
}

// Called at the end of the animation that lights the marker, and whenever the marker changes without an animation.
void PinContainerBaseMono::ShowState() {
  if (_animatedObject) _animatedObject->SetActive(false);  // it is only seen during the animation
  UpdateMaterial();

  // ShowFinalState has stored these functions.
  for (const Completion& call : std::exchange(_onAnimationEnd, {})) call();
}

// The marker of a base is dark until the player has reached the base.
void PinContainerBaseMono::UpdateMaterial() const {
  const bool isHighQuality = _quality->CurrentProfile().EnableHighQualityPin;
  const auto& darkMaterial = isHighQuality ? _unactiveHighQualityMaterial : _unactiveLowQualityMaterial;
  const auto& material = _isActive ? _activeMaterial : darkMaterial;
  for (auto* renderer : _model->FindAllInChildren<Engine::Renderer>(Engine::Search::All)) {
    renderer->SharedMaterial = material;
  }
}

void PinContainerAnimateMono::StartAdditionalAnimations() {
  for (const auto& animation : Animations) animation->Play();
}

void PinContainerAnimateMono::DeclareFields(Framework::Fields<PinContainerAnimateMono> fields) {
  PinContainerBaseMono::DeclareFields(fields);
  fields("Animations", &PinContainerAnimateMono::Animations);
}

void PinContainerAnimateMono::DeclareMethods(Engine::Methods<PinContainerAnimateMono> methods) {
  methods("StartAdditionalAnimations", &PinContainerAnimateMono::StartAdditionalAnimations);
}

// Lights the markers of the bases up to this one (ShowFinalState), and makes the others dark (ResetPin).
void GlobalMapBuilderPinsSystem::PlayAnimation(int pinIndex, bool immediately, Completion onAnimationEnd) const {
  for (int i = 0; i < std::ssize(Pins); ++i) {
    if (i < pinIndex) Pins[i]->ShowFinalState(/*immediately=*/true);
    if (i > pinIndex) Pins[i]->ResetPin();
  }

  const bool hasPin = pinIndex >= 0 && pinIndex < std::ssize(Pins);
  if (hasPin) {
    Pins[pinIndex]->ShowFinalState(immediately, PinsInDelay, PinsOutDelay, std::move(onAnimationEnd));
  } else if (onAnimationEnd) {
    onAnimationEnd();
  }
}

PinContainerBaseMono& GlobalMapBuilderPinsSystem::Nearest(int pinIndex) const {
  return *Pins.at(std::min<std::size_t>(std::max(pinIndex, 0), Pins.size() - 1));
}

}  // namespace Zendrik::Game

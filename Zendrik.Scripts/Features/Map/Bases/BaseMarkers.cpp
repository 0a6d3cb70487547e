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

// Lets the JSON files in Content/ set these members by their names.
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

// Has to be called once, after the map has been loaded. Makes the marker of a base dark. From now on, the marker also
// changes when the quality of the graphics does.
void PinContainerBaseMono::Init(DeviceQualitySettingModel& quality, AudioManager& audio) {
  _quality = &quality;
  _audio = &audio;
  // While the marker is dark, its material depends on the quality setting.
  _bindings.Listen(quality.Profile().Changed, [this](auto&&...) {
    if (!_isActive) ShowState();
  });
  // When the marker lights up, this animation is played. At its end, the marker gets its new material.
  if (_swapMaterialAnimation) _bindings.Listen(_swapMaterialAnimation->Complete, [this] { ShowState(); });
  ResetPin();
}

// Lights the marker of a base on the map, and then calls `onAnimationEnd`. If `immediately` is false, the marker lights
// up with an animation, which waits `inDelay` seconds before it begins, and `outDelay` seconds at its end.
void PinContainerBaseMono::ShowFinalState(bool immediately, float inDelay, float outDelay, Completion onAnimationEnd) {
  _isActive = true;                                                          // ShowState shows a lit marker from now on
  if (onAnimationEnd) _onAnimationEnd.push_back(std::move(onAnimationEnd));  // ShowState calls this function

  const bool playsAnimation = !immediately && _swapMaterialAnimation;
  if (playsAnimation) {
    PlayLighting(inDelay, outDelay);  // calls ShowState when the animation has ended
  } else {
    ShowState();
  }
}

// Plays the animation that lights the marker of a base. The animation begins after `inDelay` seconds, and waits another
// `outDelay` seconds at its end.
void PinContainerBaseMono::PlayLighting(float inDelay, float outDelay) const {
  if (_animatedObject) _animatedObject->SetActive(true);
  _swapMaterialAnimation->Delay = inDelay;
  _swapMaterialAnimation->EndDelay = outDelay;
  _swapMaterialAnimation->Play();
  if (_appearParticles) _appearParticles->Play();
  _audio->PlayWithDelay(AudioGroupType::GlobalMap, _audio->References.GlobalMapAudioDescription.ChipAudio, inDelay);
}

// Makes the marker dark.
void PinContainerBaseMono::ResetPin() {
  _isActive = false;
  ShowState();
}

// Shows the marker of a base on the map as it has to look now: lit if `_isActive` is true, and dark otherwise. Called
// at the end of the animation that lights the marker, and whenever the marker changes without an animation.
void PinContainerBaseMono::ShowState() {
  if (_animatedObject) _animatedObject->SetActive(false);  // it is only seen during the animation
  UpdateMaterial();

  // Tell those who wait until the marker is lit. ShowFinalState has stored their functions.
  for (const Completion& call : std::exchange(_onAnimationEnd, {})) call();
}

// Gives the marker of a base the material for a lit marker, or for a dark one.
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

// Lights the markers of some bases on the map (`Pins`), from the first base to the one with the index `pinIndex`, and
// makes all others dark. If `immediately` is false, the last of these markers lights up with an animation. Then calls
// `onAnimationEnd`.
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

// Returns the marker with this index. If the index is too low, returns the first marker, and if it is too high, the
// last.
PinContainerBaseMono& GlobalMapBuilderPinsSystem::Nearest(int pinIndex) const {
  return *Pins.at(std::min<std::size_t>(std::max(pinIndex, 0), Pins.size() - 1));
}

}  // namespace Zendrik::Game

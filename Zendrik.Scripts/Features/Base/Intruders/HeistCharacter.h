#pragma once

#include "Engine/Animation/Animation.h"
#include "Engine/Animation/Animator.h"
#include "Engine/Objects/Object.h"
#include "Engine/Splines/Spline.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

// The thief in a base, who walks along a path to the loot while a clip moves the camera.
namespace Zendrik::Game {

class CharacterCustomizationObserverMono;

// The thief of one gender, beside its animator.
class HeistCharacterProviderMono : public Engine::Component {
 public:
  Ref<Engine::Animator> CharacterHeistAnimator;
  Ref<Engine::Object> CharacterRoot, WeaponContainer;

  Engine::Spline LootPath;                           // in the world
  float MovementTimeStart = 0, MovementTimeEnd = 1;  // the stretch of it that is being walked
  float MovementProgress = 0;                        // as a distance
  const Engine::StateBehaviour* ExecutionOwner = nullptr;

  // It is at the loot.
  bool CheckIsCharacterReady() const { return _isAnimationDone; }
  void StartHeistAnimation();
  void ScheduledHeistStart(float delay) { StartRoutine(BeReadyIn(delay)); }

  void OnEnabled() override { _isAnimationDone = false; }
  using Self = HeistCharacterProviderMono;
  static constexpr Members<&Self::CharacterHeistAnimator, &Self::CharacterRoot, &Self::WeaponContainer> DeclareFields;

 private:
  Framework::Awaiter<> BeReadyIn(float seconds);

  bool _isAnimationDone = false;
};

class HeistCharacterHolderMono : public Engine::Component {
 public:
  Ref<Engine::Object> WallSliceRoot, CameraRoot;
  Ref<Engine::Animation> CameraAnimation;
  Ref<Engine::SplineContainer> LootPath;
  float LootPoint = 1;  // the share of it at which the first walk ends
  Ref<CharacterCustomizationObserverMono> GenderInfo;
  std::vector<Ref<HeistCharacterProviderMono>> Genders;

  Ref<HeistCharacterProviderMono> CharacterProvider;

  void Prepare();
  void PlayHeist() const;

  static void DeclareFields(Framework::Fields<HeistCharacterHolderMono> fields);
};

}  // namespace Zendrik::Game

#pragma once

#include "Engine/Animation/Animation.h"
#include "Engine/Animation/Animator.h"
#include "Engine/Objects/Object.h"
#include "Engine/Splines/Spline.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

// The thief in a heist: the player's own character, who walks to the loot in somebody else's base. Meanwhile an
// animation moves the camera.
namespace Zendrik::Game {

class CharacterCustomizationObserverMono;

// The thief as a man or as a woman. This component lies on the same object as the animator that moves the thief.
class HeistCharacterProviderMono : public Engine::Component {
 public:
  Ref<Engine::Animator> CharacterHeistAnimator;
  Ref<Engine::Object> CharacterRoot, WeaponContainer;

  Engine::Spline LootPath;  // the way to the loot, in world coordinates
  // Where the piece of the path that the thief is walking now begins and ends: 0 is the path's beginning, and 1 its
  // end.
  float MovementTimeStart = 0, MovementTimeEnd = 1;
  float MovementProgress = 0;                              // how far the thief has walked on the path, as a length
  const Engine::StateBehaviour* ExecutionOwner = nullptr;  // the animator's state that moves the thief now

  // Returns true when the thief has reached the loot, and the player can open the lockers with the loot.
  bool CheckIsCharacterReady() const { return _isAnimationDone; }
  void StartHeistAnimation();
  // Call this when the thief has reached the loot. After `delay` seconds, the player can open the lockers.
  void ScheduledHeistStart(float delay) { StartRoutine(BeReadyIn(delay)); }

  void OnEnabled() override { _isAnimationDone = false; }
  using Self = HeistCharacterProviderMono;
  static constexpr Members<&Self::CharacterHeistAnimator, &Self::CharacterRoot, &Self::WeaponContainer> DeclareFields;

 private:
  Framework::Awaiter<> BeReadyIn(float seconds);

  bool _isAnimationDone = false;
};

// Everything that a base's scene needs for a heist.
class HeistCharacterHolderMono : public Engine::Component {
 public:
  Ref<Engine::Object> WallSliceRoot, CameraRoot;
  Ref<Engine::Animation> CameraAnimation;
  Ref<Engine::SplineContainer> LootPath;
  float LootPoint = 1;  // where the first piece of the path ends: 0 is the path's beginning, 1 its end
  Ref<CharacterCustomizationObserverMono> GenderInfo;
  std::vector<Ref<HeistCharacterProviderMono>> Genders;  // the man and the woman

  Ref<HeistCharacterProviderMono> CharacterProvider;  // the thief with the player's gender, whom Prepare chooses

  // Chooses the thief by the player's gender, and puts the camera at the beginning of its way.
  void Prepare();
  // Lets the thief walk to the loot, while an animation moves the camera.
  void PlayHeist() const;

  static void DeclareFields(Framework::Fields<HeistCharacterHolderMono> fields);
};

}  // namespace Zendrik::Game

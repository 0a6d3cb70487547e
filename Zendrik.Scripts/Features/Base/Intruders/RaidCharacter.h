#pragma once

#include "Engine/Animation/Animator.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Building.h"

// The raider in a base: kicks the door in, sneaks to the chest that the player picks, opens it and runs. Its animator
// leads it through that; RaidBehaviours.cpp has what the states do.
namespace Zendrik::Game {

class CharacterCustomizationObserverMono;
class RaidCharacterHolderMono;

struct RaidAnimationInfo {
  std::vector<Ref<Engine::AnimatorController>> RaidingAnimators;  // by gender
  Ref<Engine::AnimationClip> DoorClip;
  float RaidStartShiftByForward = 0;  // from the door, where the camera begins
  float RaidEndShiftByForward = 0;    // and where the raider waits
  float RaidFirstPhaseAnimationStartNormalizedTime = 0;
  float RaidLastPhaseTimeSecondsBeforeExit = 0;

  static void DeclareFields(Framework::Fields<RaidAnimationInfo> fields);
};

// The raider of one gender, beside its animator.
class RaidCharacterProviderMono : public Engine::Component {
 public:
  Ref<Engine::Animator> CharacterRaidAnimator;
  Ref<Engine::Object> CharacterMotionRoot, CharacterSkeletonLocator;
  Ref<Engine::Object> LeftFootTransform, RightFootTransform;

  Ref<RaidCharacterHolderMono> MyHolder;
  Ref<RaidChestInformation> ChestInformation;
  Engine::Spline FreeMoveHelperPath;  // in the world
  bool IsCharacterRaidReady = false;  // the door is down

  Framework::Event<> CharacterAnimationDoorEvent, BreakDoorEvent, ShakeEvent, ChestOpenEvent, RunawayEvent;
  Framework::Event<> AlertShowEvent, AlertHideEvent, ShowRewardEvent, ExitRaidEvent;

  void OnEnabled() override { IsCharacterRaidReady = false; }
  static void DeclareFields(Framework::Fields<RaidCharacterProviderMono> fields);
  static void DeclareMethods(Engine::Methods<RaidCharacterProviderMono> methods);

 private:
  template <auto Event>
  void Raise() {
    (this->*Event).Raise();
  }
  void RaidReady() { IsCharacterRaidReady = true; }
};

class RaidCharacterHolderMono : public Engine::Component {
 public:
  std::vector<Ref<Engine::Object>> HiddenLights, RaidLights;
  Ref<CharacterCustomizationObserverMono> GenderInfo;
  std::vector<Ref<RaidCharacterProviderMono>> Genders;
  Game::RaidAnimationInfo RaidAnimationInfo;
  // The door is seen while the holder is hidden, so these two lie outside it.
  Ref<Engine::Animation> DoorAnimationComponent;
  Ref<Engine::Object> DoorRoot;
  Ref<Engine::Object> ExplosionObject;

  Ref<RaidCharacterProviderMono> CharacterProvider;

  BuildingRoomControllerMono& RaidingRoom() const { return *_raidingRoom; }
  Vector3 BuilderRaidingPosition() const { return _raidingRoom->RadingDoor->MeshTransform->Position(); }
  Vector3 BuilderRaidingDirection() const;

  void Prepare(CameraObject& camera);
  void SetBuildingToRaid(BuildingPartsGroupsMono& building);
  // For the victim's own base: only takes the door off its wall.
  void Raided(BuildingPartsGroupsMono& building);
  void StartDoorAnimation(bool immediately) const;
  // Its outcome is set by then.
  void SetChestForInteraction(RaidChestInformation& chest) const;

  static void DeclareFields(Framework::Fields<RaidCharacterHolderMono> fields);

 private:
  void SetupCharacterPath(int splineIndex) const;
  void OnDoor();
  void OnChestOpen();
  void StartRunawayAnimation() { SetupCharacterPath(1); }

  Ref<CameraObject> _cameraObject;
  Ref<BuildingRoomControllerMono> _raidingRoom;
  std::size_t _currentGender = 0;
  Framework::Subscription _door, _chestOpen, _runaway;
};

}  // namespace Zendrik::Game

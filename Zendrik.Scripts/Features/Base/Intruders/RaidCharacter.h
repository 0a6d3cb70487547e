#pragma once

#include "Engine/Animation/Animator.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Building.h"

// The raider: the player's own character in somebody else's base. The raider kicks in the door, sneaks to the chest
// that the player has picked, opens it and runs away. The states of the raider's animator lead through these steps.
// RaidBehaviours.cpp holds what the states do.
namespace Zendrik::Game {

class CharacterCustomizationObserverMono;
class RaidCharacterHolderMono;

struct RaidAnimationInfo {
  std::vector<Ref<Engine::AnimatorController>> RaidingAnimators;  // one for each gender
  Ref<Engine::AnimationClip> DoorClip;
  float RaidStartShiftByForward = 0;                     // the camera first looks at the point this far behind the door
  float RaidEndShiftByForward = 0;                       // the raider waits this far behind the door
  float RaidFirstPhaseAnimationStartNormalizedTime = 0;  // where the door's clip begins, from 0 to 1
  float RaidLastPhaseTimeSecondsBeforeExit = 0;          // how long the raider runs on before the raid ends

  static void DeclareFields(Framework::Fields<RaidAnimationInfo> fields);
};

// The raider as a man or as a woman. This component lies on the same object as the animator that moves the raider. At
// certain moments of the raider's animations, it raises events, to which the scene, the camera and the screens react.
class RaidCharacterProviderMono : public Engine::Component {
 public:
  Ref<Engine::Animator> CharacterRaidAnimator;
  // CharacterMotionRoot is moved when the raider walks. Some clips only move the raider's body, and
  // CharacterSkeletonLocator tells where the body is.
  Ref<Engine::Object> CharacterMotionRoot, CharacterSkeletonLocator;
  Ref<Engine::Object> LeftFootTransform, RightFootTransform;

  Ref<RaidCharacterHolderMono> MyHolder;
  Ref<RaidChestInformation> ChestInformation;
  Engine::Spline FreeMoveHelperPath;  // the path that the raider follows now, in world coordinates
  bool IsCharacterRaidReady = false;  // the raider is in the house, and the player can pick a chest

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

// Everything that a base's scene needs for a raid.
class RaidCharacterHolderMono : public Engine::Component {
 public:
  std::vector<Ref<Engine::Object>> HiddenLights, RaidLights;
  Ref<CharacterCustomizationObserverMono> GenderInfo;
  std::vector<Ref<RaidCharacterProviderMono>> Genders;  // the man and the woman
  Game::RaidAnimationInfo RaidAnimationInfo;
  // The animation of the falling door, and the object that it moves. The owner of the base sees both during the repair,
  // while this component's own object is hidden.
  Ref<Engine::Animation> DoorAnimationComponent;
  Ref<Engine::Object> DoorRoot;
  Ref<Engine::Object> ExplosionObject;

  Ref<RaidCharacterProviderMono> CharacterProvider;  // the raider with the player's gender, whom Prepare chooses

  BuildingRoomControllerMono& RaidingRoom() const { return *_raidingRoom; }
  Vector3 BuilderRaidingPosition() const { return _raidingRoom->RadingDoor->MeshTransform->Position(); }
  // The direction from the door into the room.
  Vector3 BuilderRaidingDirection() const;

  // Chooses the raider by the player's gender. Call this first.
  void Prepare(CameraObject& camera);
  // Shows the raider at the door of this building, and lets the raid begin.
  void SetBuildingToRaid(BuildingPartsGroupsMono& building);
  // Puts the raider and the door of this building where the raid's animations begin.
  void Raided(BuildingPartsGroupsMono& building);
  // Lets the door fall. If `immediately` is true, only shows the door lying on the floor.
  void StartDoorAnimation(bool immediately) const;
  // Sends the raider to this chest. Call chest.SetSuccess first, because it decides how the raider reacts.
  void SetChestForInteraction(RaidChestInformation& chest) const;

  static void DeclareFields(Framework::Fields<RaidCharacterHolderMono> fields);

 private:
  enum PathOfChest { ToChest, AwayFromChest };  // the indices of the paths in RaidChestInformation::SplineContainer

  void LetClipMoveDoor(const Vector3& raiderPlace, const Engine::Rotation& facing) const;
  void SetupCharacterPath(PathOfChest splineIndex) const;
  void OnDoor();
  void OnChestOpen();
  void StartRunawayAnimation() { SetupCharacterPath(AwayFromChest); }

  Ref<CameraObject> _cameraObject;
  Ref<BuildingRoomControllerMono> _raidingRoom;
  std::size_t _currentGender = 0;
  Framework::Subscription _door, _chestOpen, _runaway;
};

}  // namespace Zendrik::Game

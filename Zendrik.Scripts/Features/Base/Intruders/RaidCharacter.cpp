#include "Zendrik.Scripts/Features/Base/Intruders/RaidCharacter.h"

#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomizationObserverMono.h"

namespace Zendrik::Game {

const Engine::Register<RaidCharacterProviderMono, RaidCharacterHolderMono> classes;

void RaidAnimationInfo::DeclareFields(Framework::Fields<RaidAnimationInfo> fields) {
  using Self = RaidAnimationInfo;
  Members<&Self::RaidingAnimators, &Self::DoorClip, &Self::RaidStartShiftByForward, &Self::RaidEndShiftByForward,
          &Self::RaidFirstPhaseAnimationStartNormalizedTime, &Self::RaidLastPhaseTimeSecondsBeforeExit>()(fields);
}

void RaidCharacterProviderMono::DeclareFields(Framework::Fields<RaidCharacterProviderMono> fields) {
  using Self = RaidCharacterProviderMono;
  Members<&Self::CharacterRaidAnimator, &Self::CharacterMotionRoot, &Self::CharacterSkeletonLocator,
          &Self::LeftFootTransform, &Self::RightFootTransform>()(fields);
}

// Clips of the raider's animations can call these methods by name.
void RaidCharacterProviderMono::DeclareMethods(Engine::Methods<RaidCharacterProviderMono> methods) {
  using Self = RaidCharacterProviderMono;
  methods("StartDoorAnimation", &Self::Raise<&Self::CharacterAnimationDoorEvent>);
  methods("BreakDoor", &Self::Raise<&Self::BreakDoorEvent>);
  methods("StartShake", &Self::Raise<&Self::ShakeEvent>);
  methods("RaidReady", &Self::RaidReady);
  methods("StartChestOpen", &Self::Raise<&Self::ChestOpenEvent>);
  methods("RaidAlertShow", &Self::Raise<&Self::AlertShowEvent>);
  methods("RaidAlertHide", &Self::Raise<&Self::AlertHideEvent>);
  methods("StartRunawayAnimation", &Self::Raise<&Self::RunawayEvent>);
  methods("ShowReward", &Self::Raise<&Self::ShowRewardEvent>);
  methods("ExitRaid", &Self::Raise<&Self::ExitRaidEvent>);
}

void RaidCharacterHolderMono::DeclareFields(Framework::Fields<RaidCharacterHolderMono> fields) {
  using Self = RaidCharacterHolderMono;
  Members<&Self::HiddenLights, &Self::RaidLights, &Self::GenderInfo, &Self::Genders, &Self::RaidAnimationInfo,
          &Self::DoorAnimationComponent, &Self::DoorRoot, &Self::ExplosionObject>()(fields);
}

Vector3 RaidCharacterHolderMono::BuilderRaidingDirection() const {
  return _raidingRoom->RaidingDirectionTransform->Rotation() * Vector3{0, 0, 1};
}

void RaidCharacterHolderMono::Prepare(CameraObject& camera) {
  _cameraObject = camera;
  _currentGender = static_cast<std::size_t>(GenderInfo->CurrentGender);
  CharacterProvider = Genders.at(_currentGender);
  CharacterProvider->MyHolder = this;
}

void RaidCharacterHolderMono::SetBuildingToRaid(BuildingPartsGroupsMono& building) {
  using Framework::On;
  RaidCharacterProviderMono& raider = *CharacterProvider;
  raider.CharacterMotionRoot->SetActive(true);
  Owner().SetActive(true);

  for (const auto& light : HiddenLights) light->SetActive(false);
  for (const auto& light : RaidLights) light->SetActive(true);

  // The raider's animation raises these events at the right moments.
  _door = raider.CharacterAnimationDoorEvent.Listen(On<&RaidCharacterHolderMono::OnDoor>(this));
  _chestOpen = raider.ChestOpenEvent.Listen(On<&RaidCharacterHolderMono::OnChestOpen>(this));
  _runaway = raider.RunawayEvent.Listen(On<&RaidCharacterHolderMono::StartRunawayAnimation>(this));

  Raided(building);  // puts the raider and the door in their places
  raider.CharacterRaidAnimator->SetTrigger("StartRaidAnimation");
}

// Prepares the animations of a raid in this building. Also called when the owner comes to repair it, because the last
// frame of such an animation shows them the door lying on the floor.
void RaidCharacterHolderMono::Raided(BuildingPartsGroupsMono& building) {
  _raidingRoom = building.ChestRoom;
  CharacterProvider->CharacterRaidAnimator->SetController(RaidAnimationInfo.RaidingAnimators.at(_currentGender).Get());

  // When the raider has kicked in the door, they come in up to this place. From the start, the raid's clips move their
  // body and the door relative to it.
  const Vector3 place = BuilderRaidingPosition() + BuilderRaidingDirection() * RaidAnimationInfo.RaidEndShiftByForward;
  const Engine::Rotation facing = Engine::Rotation::Looking(BuilderRaidingDirection());
  CharacterProvider->CharacterMotionRoot->SetPosition(place);
  CharacterProvider->CharacterMotionRoot->SetRotation(facing);
  LetClipMoveDoor(place, facing);
}

// When the raider kicks in the door, an animation moves DoorRoot. So the door of this house is hung on DoorRoot.
void RaidCharacterHolderMono::LetClipMoveDoor(const Vector3& raiderPlace, const Engine::Rotation& facing) const {
  Engine::Object& doorWithHinge = *_raidingRoom->RadingDoor->DoorTransform->Parent();
  const Engine::Object& wall = *doorWithHinge.Parent();
  Engine::Object& animationOrigin = *DoorRoot->Parent();  // the animation moves DoorRoot relative to this

  // The animation is made for a door that stands exactly at the position of its wall. If this door stands a bit beside
  // it, move the whole animation by the same distance.
  animationOrigin.SetPosition(raiderPlace + doorWithHinge.Position() - wall.Position());
  animationOrigin.SetRotation(facing);

  // Hang the door exactly on DoorRoot, which moves it from now on. SetParent keeps the door's place relative to its
  // parent, so this place can be cleared first.
  doorWithHinge.SetLocal({});
  doorWithHinge.SetParent(DoorRoot.Get());
}

void RaidCharacterHolderMono::StartDoorAnimation(bool immediately) const {
  Engine::ClipState& fall = DoorAnimationComponent->State(*RaidAnimationInfo.DoorClip);
  if (immediately) return DoorAnimationComponent->Show(fall.Name, 1);                    // the door lies on the floor
  fall.SetNormalizedTime(RaidAnimationInfo.RaidFirstPhaseAnimationStartNormalizedTime);  // leaves out the beginning
  DoorAnimationComponent->Play(fall.Name);
}

// The animator's "Alert" is true if the raider finds rewards in the chest, and false if the chest is a trap.
void RaidCharacterHolderMono::SetChestForInteraction(RaidChestInformation& chest) const {
  CharacterProvider->ChestInformation = chest;
  CharacterProvider->CharacterRaidAnimator->SetBool("Alert", chest.IsAlert());
  SetupCharacterPath(ToChest);
}

// Lets the raider go to the chest that the player has picked, or away from it.
void RaidCharacterHolderMono::SetupCharacterPath(PathOfChest splineIndex) const {
  CharacterProvider->FreeMoveHelperPath = CharacterProvider->ChestInformation->SplineContainer->InWorld(splineIndex);
  CharacterProvider->CharacterRaidAnimator->SetTrigger("FreePathMovementEnabled");
}

// When the raider kicks in the door, the walls are cut away, so that the player can see the room.
void RaidCharacterHolderMono::OnDoor() {
  _raidingRoom->UpdateWallsMaterial(/*immediately=*/true, /*isCurrentFloor=*/true);
  StartDoorAnimation(/*immediately=*/false);
}

void RaidCharacterHolderMono::OnChestOpen() {
  const RaidChestInformation& chest = *CharacterProvider->ChestInformation;
  chest.BuilderChestObject->OpenChest(/*exploded=*/chest.IsTrap(), *_cameraObject, /*immediately=*/false);
  if (!chest.IsTrap()) return;

  // There is one explosion for all chests, so move it to the chest that explodes.
  ExplosionObject->SetPosition(chest.BuilderChestObject->ChestTransform->Position());
  ExplosionObject->SetActive(true);
}

}  // namespace Zendrik::Game

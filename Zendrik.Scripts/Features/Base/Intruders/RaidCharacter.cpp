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
  _door = raider.CharacterAnimationDoorEvent.Listen(On<&RaidCharacterHolderMono::OnDoor>(this));
  _chestOpen = raider.ChestOpenEvent.Listen(On<&RaidCharacterHolderMono::OnChestOpen>(this));
  _runaway = raider.RunawayEvent.Listen(On<&RaidCharacterHolderMono::StartRunawayAnimation>(this));
  Raided(building);
  raider.CharacterRaidAnimator->SetTrigger("StartRaidAnimation");
}

void RaidCharacterHolderMono::Raided(BuildingPartsGroupsMono& building) {
  _raidingRoom = building.ChestRoom;
  CharacterProvider->CharacterRaidAnimator->SetController(RaidAnimationInfo.RaidingAnimators.at(_currentGender).Get());
  const Vector3 place = BuilderRaidingPosition() + BuilderRaidingDirection() * RaidAnimationInfo.RaidEndShiftByForward;
  const Engine::Rotation facing = Engine::Rotation::Looking(BuilderRaidingDirection());
  CharacterProvider->CharacterMotionRoot->SetPosition(place);
  CharacterProvider->CharacterMotionRoot->SetRotation(facing);

  Engine::Object& pivot = *_raidingRoom->RadingDoor->DoorTransform->Parent();
  DoorRoot->Parent()->SetPosition(place + pivot.Position() - pivot.Parent()->Position());
  DoorRoot->Parent()->SetRotation(facing);
  pivot.SetLocal({});
  pivot.SetParent(DoorRoot.Get());
}

void RaidCharacterHolderMono::StartDoorAnimation(bool immediately) const {
  Engine::ClipState& state = DoorAnimationComponent->State(*RaidAnimationInfo.DoorClip);
  if (immediately) return DoorAnimationComponent->Show(state.Name, 1);
  state.SetNormalizedTime(RaidAnimationInfo.RaidFirstPhaseAnimationStartNormalizedTime);
  DoorAnimationComponent->Play(state.Name);
}

void RaidCharacterHolderMono::SetChestForInteraction(RaidChestInformation& chest) const {
  CharacterProvider->ChestInformation = chest;
  CharacterProvider->CharacterRaidAnimator->SetBool("Alert", chest.IsAlert());
  SetupCharacterPath(0);
}

void RaidCharacterHolderMono::SetupCharacterPath(int splineIndex) const {
  CharacterProvider->FreeMoveHelperPath = CharacterProvider->ChestInformation->SplineContainer->InWorld(splineIndex);
  CharacterProvider->CharacterRaidAnimator->SetTrigger("FreePathMovementEnabled");
}

void RaidCharacterHolderMono::OnDoor() {
  _raidingRoom->UpdateWallsMaterial(true, true);
  StartDoorAnimation(false);
}

void RaidCharacterHolderMono::OnChestOpen() {
  const RaidChestInformation& chest = *CharacterProvider->ChestInformation;
  chest.BuilderChestObject->OpenChest(chest.IsTrap(), *_cameraObject, false);
  if (!chest.IsTrap()) return;
  ExplosionObject->SetPosition(chest.BuilderChestObject->ChestTransform->Position());
  ExplosionObject->SetActive(true);
}

}  // namespace Zendrik::Game

#include "Zendrik.Scripts/Features/Base/Scene/Buildings/BuildingParts.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Geometry/Random.h"
#include "Engine/Log/Logger.h"
#include "Zendrik.Scripts/Common/Application/GameManager.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/Base/People/Npcs.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Rooms.h"
#include "Zendrik.Scripts/Features/Base/Scene/CutScenes.h"

namespace Zendrik::Game {

const Engine::Register<BuilderAnimationParams, BuildingMaterialTweenAnimation, BuildingFoundationPartMono,
                       BuildingInteriorPartMono, BuildingCompositePartMono, BuildingReplacePartMono, BuildingPartsMono>
    classes;

void BuilderAnimationParams::PlayPartAnimationParamsSound() const {
  if (AudioElement.IsEmpty() || !GameManager::AudioManager) return;
  GameManager::AudioManager->Play(AudioGroupType::Builder, AudioElement);
}

// 0 is the beginning of the clip, when the part is hidden, and 1 its end.
void BuildingPartState::SetAnimationFrame(float share) {
  if (!PartAnimation || AppearAnimations.empty()) return;
  _animationClip = AppearAnimations[Engine::Random::Range(0, static_cast<int>(AppearAnimations.size()))];
  PartAnimation->Show(PartAnimation->State(*_animationClip).Name, share);
}

// Called whenever the base is shown. Hides the part, unless it was built at an earlier visit. If `reset` is true, hides
// it in any case.
void BuildingPartState::SetInitialPartState(bool reset) {
  const bool isFirstTime = PartStateIndex == NeverPrepared;
  if (isFirstTime || reset) {
    PartStateIndex = Hidden;
    SetAnimationFrame(0);  // the part appears in a clip, and can't be seen at its beginning
  } else {
    ForceSkipAnimation();  // if the part was built earlier, it is there at once; otherwise, it stays hidden
  }
}

void BuildingPartState::ImmediateAppear() {
  PartStateIndex = Shown;
  SetAnimationFrame(1);
}

void BuildingPartState::PlayAppearAnimation(float speed) {
  PartStateIndex = Shown;
  const bool hasClip = PartAnimation && _animationClip;
  if (!hasClip) return;  // the part can be seen already, because only the beginning of a clip can hide it

  const bool canPlay = PartAnimation->IsActiveInScene();
  if (!canPlay) return SetAnimationFrame(1);  // show the end of the clip
  PartAnimation->State(*_animationClip).Speed = speed;
  PartAnimation->Play(*_animationClip);
}

void BuildingPartState::ForceSkipAnimation() {
  const bool isShown = PartStateIndex == Shown;
  if (isShown) SetAnimationFrame(1);
}

void BuildingPartState::StartParticles() const {
  if (EffectAnimation) EffectAnimation->Play();
  if (EffectObject) EffectObject->Play();
}

// Some parts belong to another floor of the base as soon as they are built.
void BuildingPartState::CheckFloorOverride(Engine::Object& part) const {
  const bool isThereAlready = OverrideFloorTransform == part.Parent();
  if (!OverrideFloorTransform || isThereAlready) return;
  part.SetParent(OverrideFloorTransform.Get(), Engine::Keep::WorldPlacement);
}

void BuildingAbstractPartMono::DeclareFields(Framework::Fields<BuildingAbstractPartMono> fields) {
  using Self = BuildingAbstractPartMono;
  Members<&Self::BuildingPartState, &Self::FocusPoint, &Self::MyRoom, &Self::PartAnimationParams,
          &Self::LinkedNpcControllers, &Self::LinkedCutSceneControllers, &Self::TrophyPointSpawnPosition>()(fields);
}

void BuildingAbstractPartMono::DeclareMethods(Engine::Methods<BuildingAbstractPartMono> methods) {
  methods("StartParticles", &BuildingAbstractPartMono::StartParticles);
}

// What the scene's file doesn't name is looked for on the part itself.
void BuildingAbstractPartMono::OnCreated() {
  Game::BuildingPartState& state = BuildingPartState;
  if (!PartAnimationParams) PartAnimationParams = Owner().Find<BuilderAnimationParams>();
  if (!state.EffectObject) state.EffectObject = Owner().Find<Engine::ParticleSystem>();
  if (!state.PartAnimation) state.PartAnimation = Owner().Find<Engine::Animation>();
  if (!state.PartAnimation || !state.AppearAnimations.empty()) return;
  for (const Engine::ClipState& clip : state.PartAnimation->States()) state.AppearAnimations.push_back(clip.Clip);
}

void BuildingAbstractPartMono::SetPartState(bool reset) {
  BuildingPartState.SetInitialPartState(reset);
  for (const auto& cutScene : LinkedCutSceneControllers) cutScene->SetInitialCutSceneState(reset);
}

void BuildingAbstractPartMono::StartPartAnimation(bool immediately, bool isObjectPart) {
  BuildingPartState.CheckFloorOverride(Owner());  // some parts belong to another floor as soon as they are built
  if (immediately) {
    BuildingPartState.ImmediateAppear();
  } else {
    PlayPartAnimationParamsSound();
    BuildingPartState.PlayAppearAnimation(/*speed=*/1);
  }
  StartLinkedNpcs(immediately);
  for (const auto& cutScene : LinkedCutSceneControllers) cutScene->Appear(immediately);

  // Tell the room, whose RoomRoofObject appears after its last part. If this is only a piece of a larger part
  // (isObjectPart), it doesn't count.
  CountForRoom(/*isRoofThereAtOnce=*/immediately, isObjectPart);
}

void BuildingAbstractPartMono::StartLinkedNpcs(bool immediately) const {
  for (const auto& npc : LinkedNpcControllers) npc->StartNpcBehaviour(immediately);
}

void BuildingAbstractPartMono::CountForRoom(bool isRoofThereAtOnce, bool isObjectPart) {
  if (!isObjectPart && MyRoom) MyRoom->RoomCompleteMethod(*this, /*immediately=*/isRoofThereAtOnce);
}

void BuildingAbstractPartMono::PlayPartAnimationParamsSound() const {
  if (PartAnimationParams) return PartAnimationParams->PlayPartAnimationParamsSound();
  Engine::Logger::LogWarning("Part animation params for building part - " + Name() + " is null! Cannot play sound!");
}

void BuildingAbstractPartMono::AddLinkedNpc(NpcContainerMono& npc) {
  const bool isShown = BuildingPartState.PartStateIndex == Game::BuildingPartState::Shown;
  if (isShown) npc.StartNpcBehaviour(/*immediately=*/false);
  const bool isNew = std::ranges::count(LinkedNpcControllers, Ref(npc)) == 0;
  if (isNew) LinkedNpcControllers.emplace_back(npc);
}

Vector3 BuildingAbstractPartMono::GetTrophyPointSpawnPosition() const {
  return (TrophyPointSpawnPosition ? *TrophyPointSpawnPosition : Owner()).Position();
}

BuildingPartList PartsOfChildren(const Engine::Object& object) {
  BuildingPartList parts;
  for (const auto& child : object.Children()) {
    auto* const part = child->Find<BuildingAbstractPartMono>();
    if (part) parts.emplace_back(part);
  }
  return parts;
}

void BuildingCompositePartMono::OnCreated() {
  if (BuildingParts.empty()) BuildingParts = PartsOfChildren(Owner());
}

void BuildingCompositePartMono::Init() {
  for (const auto& part : BuildingParts) part->Init();
}

void BuildingCompositePartMono::SetPartState(bool reset) {
  for (const auto& part : BuildingParts) part->SetPartState(reset);
}

// Shows a part that consists of several pieces. `isObjectPart` says that this is itself only a piece of another part,
// and doesn't count as a part of the room.
void BuildingCompositePartMono::StartPartAnimation(bool immediately, bool isObjectPart) {
  BuildingPartState.CheckFloorOverride(Owner());  // some parts belong to another floor as soon as they are built
  StopAllRoutines();                              // an earlier call may still be showing the pieces
  const bool canPlay = Owner().IsActiveInScene();
  if (immediately || !canPlay) {
    for (const auto& piece : BuildingParts) piece->StartPartAnimation(/*immediately=*/true, /*isObjectPart=*/true);
  } else {
    StartRoutine(Cascade());
  }

  // Tell the room that it has one more part. After the last one, RoomRoofObject appears, with an animation even if the
  // part was there at once.
  CountForRoom(/*isRoofThereAtOnce=*/false, isObjectPart);
}

Framework::Awaiter<> BuildingCompositePartMono::Cascade() {
  for (const auto& piece : BuildingParts) {
    piece->StartPartAnimation(/*immediately=*/false, /*isObjectPart=*/true);
    co_await Engine::Seconds(DelayBetweenComponents);
  }
}

// The part itself always counts as shown (1), because the player doesn't have to build it.
void BuildingReplacePartMono::SetPartState(bool reset) {
  BuildingPartState.PartStateIndex = Game::BuildingPartState::Shown;
  BuildingCompositePartMono::SetPartState(reset);
}

void BuildingReplacePartMono::StartPartAnimation(bool immediately, bool isObjectPart) {
  BuildingPartState.PartStateIndex = Game::BuildingPartState::Shown;
  StartLinkedNpcs(immediately);
  BuildingCompositePartMono::StartPartAnimation(immediately, isObjectPart);
}

void BuildingPartsMono::OnCreated() {
  if (BuildingParts.empty()) BuildingParts = PartsOfChildren(Owner());
}

void BuildingPartsMono::UpdatePartView(int partIndex, bool immediately) const {
  const bool exists = partIndex >= 0 && partIndex < std::ssize(BuildingParts);
  if (!exists) return;
  const int first = immediately ? 0 : partIndex;
  for (int i = first; i <= partIndex; ++i) BuildingParts[i]->StartPartAnimation(immediately, /*isObjectPart=*/false);
}

}  // namespace Zendrik::Game

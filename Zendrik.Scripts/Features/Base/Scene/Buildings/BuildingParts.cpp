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

void BuildingPartState::SetAnimationFrame(float share) {
  if (!PartAnimation || AppearAnimations.empty()) return;
  _animationClip = AppearAnimations[Engine::Random::Range(0, static_cast<int>(AppearAnimations.size()))];
  PartAnimation->Show(PartAnimation->State(*_animationClip).Name, share);
}

void BuildingPartState::SetInitialPartState(bool reset) {
  if (PartStateIndex == -1 || reset) {
    PartStateIndex = 0;
    SetAnimationFrame(0);
  }
  ForceSkipAnimation();
}

void BuildingPartState::ImmediateAppear() {
  PartStateIndex = 1;
  SetAnimationFrame(1);
}

void BuildingPartState::PlayAppearAnimation(float speed) {
  PartStateIndex = 1;
  if (!PartAnimation || !_animationClip) return;
  if (!PartAnimation->IsActiveInScene()) return SetAnimationFrame(1);
  PartAnimation->State(*_animationClip).Speed = speed;
  PartAnimation->Play(*_animationClip);
}

void BuildingPartState::ForceSkipAnimation() {
  if (PartStateIndex == 1) SetAnimationFrame(1);
}

void BuildingPartState::StartParticles() const {
  if (EffectAnimation) EffectAnimation->Play();
  if (EffectObject) EffectObject->Play();
}

void BuildingPartState::CheckFloorOverride(Engine::Object& part) const {
  if (!OverrideFloorTransform || OverrideFloorTransform == part.Parent()) return;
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
  BuildingPartState.CheckFloorOverride(Owner());
  if (immediately) {
    BuildingPartState.ImmediateAppear();
  } else {
    PlayPartAnimationParamsSound();
    BuildingPartState.PlayAppearAnimation(1);
  }
  StartLinkedNpcs(immediately);
  for (const auto& cutScene : LinkedCutSceneControllers) cutScene->Appear(immediately);
  CountForRoom(immediately, isObjectPart);
}

void BuildingAbstractPartMono::StartLinkedNpcs(bool immediately) const {
  for (const auto& npc : LinkedNpcControllers) npc->StartNpcBehaviour(immediately);
}

void BuildingAbstractPartMono::CountForRoom(bool immediately, bool isObjectPart) {
  if (!isObjectPart && MyRoom) MyRoom->RoomCompleteMethod(*this, immediately);
}

void BuildingAbstractPartMono::PlayPartAnimationParamsSound() const {
  if (PartAnimationParams) return PartAnimationParams->PlayPartAnimationParamsSound();
  Engine::Logger::LogWarning("Part animation params for building part - " + Name() + " is null! Cannot play sound!");
}

void BuildingAbstractPartMono::AddLinkedNpc(NpcContainerMono& npc) {
  if (BuildingPartState.PartStateIndex > 0) npc.StartNpcBehaviour(false);
  if (std::ranges::count(LinkedNpcControllers, Ref(npc)) == 0) LinkedNpcControllers.emplace_back(npc);
}

Vector3 BuildingAbstractPartMono::GetTrophyPointSpawnPosition() const {
  return (TrophyPointSpawnPosition ? *TrophyPointSpawnPosition : Owner()).Position();
}

BuildingPartList PartsOfChildren(const Engine::Object& object) {
  BuildingPartList parts;
  for (const auto& child : object.Children()) {
    if (auto* const part = child->Find<BuildingAbstractPartMono>()) parts.emplace_back(part);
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

void BuildingCompositePartMono::StartPartAnimation(bool immediately, bool isObjectPart) {
  BuildingPartState.CheckFloorOverride(Owner());
  StopAllRoutines();
  if (immediately || !Owner().IsActiveInScene()) {
    for (const auto& part : BuildingParts) part->StartPartAnimation(true, true);
  } else {
    StartRoutine(Cascade());
  }
  CountForRoom(false, isObjectPart);
}

Framework::Awaiter<> BuildingCompositePartMono::Cascade() {
  for (const auto& part : BuildingParts) {
    part->StartPartAnimation(false, true);
    co_await Engine::Seconds(DelayBetweenComponents);
  }
}

void BuildingReplacePartMono::SetPartState(bool reset) {
  BuildingPartState.PartStateIndex = 1;
  BuildingCompositePartMono::SetPartState(reset);
}

void BuildingReplacePartMono::StartPartAnimation(bool immediately, bool isObjectPart) {
  BuildingPartState.PartStateIndex = 1;
  StartLinkedNpcs(immediately);
  BuildingCompositePartMono::StartPartAnimation(immediately, isObjectPart);
}

void BuildingPartsMono::OnCreated() {
  if (BuildingParts.empty()) BuildingParts = PartsOfChildren(Owner());
}

void BuildingPartsMono::UpdatePartView(int partIndex, bool immediately) const {
  if (partIndex < 0 || partIndex >= std::ssize(BuildingParts)) return;
  for (int i = immediately ? 0 : partIndex; i <= partIndex; ++i)
    BuildingParts[i]->StartPartAnimation(immediately, false);
}

}  // namespace Zendrik::Game

#include "Zendrik.Scripts/Features/Base/People/Npcs.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Geometry/Random.h"
#include "Zendrik.Scripts/Features/Base/People/NpcBehaviours.h"
#include "Zendrik.Scripts/Features/Base/Scene/BuilderMono.h"

namespace Zendrik::Game {

const Engine::Register<NpcControllerMono, NpcContainerMono, NpcContainersHolderMono, BuilderNpcMono,
                       NpcActionsContainerMono>
    classes;

void NpcControllerMono::DeclareFields(Framework::Fields<NpcControllerMono> fields) {
  using Self = NpcControllerMono;
  Members<&Self::BuildingIndex, &Self::NpcAnimator, &Self::IdleAnimAmount, &Self::WaitAfterCompleteBuildingTime,
          &Self::SplineIndex, &Self::MoveSpeed, &Self::HasActionAfterCompleteBuilding, &Self::LookBefore,
          &Self::LookAfter>()(fields);
}

void NpcControllerMono::DeclareMethods(Engine::Methods<NpcControllerMono> methods) {
  methods("OnCompleteActionNpc", &NpcControllerMono::OnCompleteActionNpc);
  methods("OnIdleActionNpc", &NpcControllerMono::OnIdleActionNpc);
}

void NpcControllerMono::OnCreated() {
  for (auto* const idle : NpcAnimator->Behaviours<NpcIdleBehaviour>()) {
    _idleEntered.push_back(idle->OnStateEntered.Listen(Framework::On<&NpcControllerMono::SetRandomIdle>(this)));
  }
}

// Whoever was on the way when the base was left has arrived meanwhile.
void NpcControllerMono::OnEnabled() {
  if (_wasInitialized) CompleteAction(true);
}

void NpcControllerMono::PrepareSpline(Engine::Spline spline, Engine::Object* target, bool immediately) {
  _preparedSpline = std::move(spline);
  _preparedTarget = target;
  if (immediately || _wasInitialized) return SetMovementComplete();
  Owner().SetPosition(_preparedSpline->Position(0));
  for (auto* const walk : NpcAnimator->Behaviours<NpcMovementBehaviour>()) {
    walk->Init(Owner(), *_preparedSpline, _preparedSpline->Length() / MoveSpeed, target);
  }
}

void NpcControllerMono::SetMovementComplete() const {
  if (_preparedSpline) {
    Owner().SetPosition(_preparedSpline->Position(1));
    Owner().SetRotation(FacingOnGround(_preparedSpline->Tangent(1)));
  }
  if (_preparedTarget) Owner().SetRotation(FacingOnGround(_preparedTarget->Position() - Owner().Position()));
}

void NpcControllerMono::BuildingCompletedBehaviour(bool immediately) {
  if (std::exchange(_wasInitialized, true) || !Owner().IsActiveInScene()) return;
  immediately ? CompleteAction(true) : void(StartRoutine(CompleteLater()));
}

Framework::Awaiter<> NpcControllerMono::CompleteLater() {
  co_await Engine::Seconds(WaitAfterCompleteBuildingTime);
  CompleteAction(false);
}

void NpcControllerMono::CompleteAction(bool immediately) const {
  if (_preparedSpline && immediately) {
    SetMovementComplete();
    NpcAnimator->SetTrigger("StartCompleteAction");
  } else if (_preparedSpline) {
    NpcAnimator->SetBool("IsMove", true);
  }
  NpcAnimator->SetBool("IsCompleteAction", HasActionAfterCompleteBuilding);
}

void NpcControllerMono::SetRandomIdle() {
  if (IdleAnimAmount < 2) return;
  _currentIdleIndex = _currentIdleIndex != 0 ? 0 : Engine::Random::Range(1, IdleAnimAmount);
  NpcAnimator->SetInteger("IdleIndex", _currentIdleIndex);
}

void NpcControllerMono::ShowLook(bool isAfter) const {
  if (LookBefore) LookBefore->SetActive(!isAfter);
  if (LookAfter) LookAfter->SetActive(isAfter);
}

void NpcContainerMono::StartNpcBehaviour(bool immediately) {
  Game::NpcControllerMono& npc = *NpcControllerMono;
  npc.Owner().SetActive(true);
  // Its part is shown again and again, and does not bring one to the end of the way who is still on it.
  if (!std::exchange(WasInitialized, true)) {
    if (NpcPath && !NpcPath->Splines.empty())
      npc.PrepareSpline(NpcPath->InWorld(), FinalActionDirection.Get(), immediately);
    npc.BuildingCompletedBehaviour(immediately);
  }
}

void NpcContainersPartCouple::DeclareFields(Framework::Fields<NpcContainersPartCouple> fields) {
  Members<&NpcContainersPartCouple::NpcWalker, &NpcContainersPartCouple::WalkInitializerPart>()(fields);
}

void NpcContainersHolderMono::LinkNpcToBuilderPart() const {
  HideNpcForHeistAndRaid();
  for (const auto& [walker, part] : NpcWalkers) part->AddLinkedNpc(*walker);
}

void NpcContainersHolderMono::HideNpcForHeistAndRaid() const {
  for (const NpcContainersPartCouple& couple : NpcWalkers) couple.NpcWalker->NpcControllerMono->Deactivate();
}

void BuilderNpcMono::DeclareFields(Framework::Fields<BuilderNpcMono> fields) {
  Members<&BuilderNpcMono::BuilderMono, &BuilderNpcMono::Spline, &BuilderNpcMono::NpcControllers>()(fields);
}

void BuilderNpcMono::OnCreated() {
  _completed = BuilderMono->OnBuildingCompleted.Listen(Framework::On<&BuilderNpcMono::OnBuildingCompleted>(this));
  for (const auto& npc : NpcControllers) {
    if (Spline) npc->PrepareSpline(Spline->InWorld(npc->SplineIndex), nullptr, false);
  }
}

void BuilderNpcMono::OnBuildingCompleted(int buildingIndex, bool immediately) {
  for (const auto& npc : NpcControllers) {
    if (npc->BuildingIndex == buildingIndex) npc->BuildingCompletedBehaviour(immediately);
  }
}

void BuilderNpcMono::HideNpcForHeistAndRaid() const {
  for (const auto& npc : NpcControllers) npc->Deactivate();
}

}  // namespace Zendrik::Game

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

// If the person was on the way to their place when the player left the base, they are there when the player comes back.
void NpcControllerMono::OnEnabled() {
  const bool wasSent = _wasInitialized;
  if (wasSent) CompleteAction(/*immediately=*/true);
}

// Gives the person a path, which they walk when BuildingCompletedBehaviour is called.
void NpcControllerMono::PrepareSpline(Engine::Spline spline, Engine::Object* lookTarget, bool immediately) {
  _preparedSpline = std::move(spline);
  _preparedTarget = lookTarget;

  // If BuildingCompletedBehaviour was called before, the person has walked already. So don't put them back to the
  // beginning of the path.
  const bool hasWalked = _wasInitialized;
  if (immediately || hasWalked) return SetMovementComplete();

  Owner().SetPosition(_preparedSpline->Position(0));
  const float seconds = _preparedSpline->Length() / MoveSpeed;
  for (auto* const walk : NpcAnimator->Behaviours<NpcMovementBehaviour>()) {
    walk->Init(Owner(), *_preparedSpline, seconds, lookTarget);
  }
}

void NpcControllerMono::SetMovementComplete() const {
  if (_preparedSpline) {
    Owner().SetPosition(_preparedSpline->Position(1));
    Owner().SetRotation(FacingOnGround(_preparedSpline->Tangent(1)));
  }
  // At the end of the path, the person looks at this object, if there is one.
  if (_preparedTarget) Owner().SetRotation(FacingOnGround(_preparedTarget->Position() - Owner().Position()));
}

// The person walks to their place, or is there at once if `immediately` is true.
void NpcControllerMono::BuildingCompletedBehaviour(bool immediately) {
  const bool wasSent = _wasInitialized;
  if (wasSent) return;     // people who have come stay in the base
  _wasInitialized = true;  // OnEnabled reads this

  // A hidden person can't walk. As soon as the person is shown, OnEnabled puts them in their place.
  const bool isHidden = !Owner().IsActiveInScene();
  if (isHidden) return;
  if (immediately) {
    CompleteAction(/*immediately=*/true);
  } else {
    StartRoutine(WalkAfterPause());
  }
}

// During the pause, the player can look at what has been built.
Framework::Awaiter<> NpcControllerMono::WalkAfterPause() {
  co_await Engine::Seconds(WaitAfterCompleteBuildingTime);
  CompleteAction(/*immediately=*/false);
}

// Sends the person to their place, where they begin to work or to rest.
void NpcControllerMono::CompleteAction(bool immediately) const {
  const bool hasPath = _preparedSpline.has_value();  // a person without a path is in their place already
  if (hasPath) GoToEndOfPath(immediately);

  const bool works = HasActionAfterCompleteBuilding;  // otherwise, the person rests
  NpcAnimator->SetBool("IsCompleteAction", works);
}

void NpcControllerMono::GoToEndOfPath(bool immediately) const {
  if (immediately) {
    SetMovementComplete();
    NpcAnimator->SetTrigger("StartCompleteAction");  // the animator leaves out the walk
  } else {
    NpcAnimator->SetBool("IsMove", true);  // the animator begins the walk, and NpcMovementBehaviour moves the person
  }
}

void NpcControllerMono::SetRandomIdle() {
  if (IdleAnimAmount < 2) return;
  const bool wasPlain = _currentIdleIndex == 0;
  _currentIdleIndex = wasPlain ? Engine::Random::Range(1, IdleAnimAmount) : 0;
  NpcAnimator->SetInteger("IdleIndex", _currentIdleIndex);
}

// Shows what belongs to the person at work (`isAfter`), such as a hammer, or what belongs to them at rest.
void NpcControllerMono::ShowLook(bool isAfter) const {
  if (LookBefore) LookBefore->SetActive(!isAfter);
  if (LookAfter) LookAfter->SetActive(isAfter);
}

// A walker is a person who comes when a certain part of the base is built. This is called whenever the part is shown.
void NpcContainerMono::StartNpcBehaviour(bool immediately) {
  Game::NpcControllerMono& npc = *NpcControllerMono;
  npc.Owner().SetActive(true);

  // Later calls do nothing more. The walker may still be on their way, and would otherwise jump to the end of the path.
  if (WasInitialized) return;
  WasInitialized = true;
  const bool hasPath = NpcPath && !NpcPath->Splines.empty();
  if (hasPath) npc.PrepareSpline(NpcPath->InWorld(), FinalActionDirection.Get(), immediately);
  npc.BuildingCompletedBehaviour(immediately);
}

void NpcContainersPartCouple::DeclareFields(Framework::Fields<NpcContainersPartCouple> fields) {
  Members<&NpcContainersPartCouple::NpcWalker, &NpcContainersPartCouple::WalkInitializerPart>()(fields);
}

void NpcContainersHolderMono::LinkNpcToBuilderPart() const {
  HideNpcForHeistAndRaid();  // hides the walkers, here without a heist or a raid
  for (const auto& [walker, part] : NpcWalkers) part->AddLinkedNpc(*walker);  // each comes when this part is built
}

void NpcContainersHolderMono::HideNpcForHeistAndRaid() const {
  for (const NpcContainersPartCouple& couple : NpcWalkers) couple.NpcWalker->NpcControllerMono->Deactivate();
}

void BuilderNpcMono::DeclareFields(Framework::Fields<BuilderNpcMono> fields) {
  Members<&BuilderNpcMono::BuilderMono, &BuilderNpcMono::Spline, &BuilderNpcMono::NpcControllers>()(fields);
}

// The people walk their paths when their stage of the base is finished, and OnBuildingCompleted is called.
void BuilderNpcMono::OnCreated() {
  _completed = BuilderMono->OnBuildingCompleted.Listen(Framework::On<&BuilderNpcMono::OnBuildingCompleted>(this));
  for (const auto& npc : NpcControllers) {
    if (Spline) npc->PrepareSpline(Spline->InWorld(npc->SplineIndex), /*lookTarget=*/nullptr, /*immediately=*/false);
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

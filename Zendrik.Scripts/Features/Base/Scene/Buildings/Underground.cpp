#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Underground.h"

namespace Zendrik::Game {

const Engine::Register<BuildingFoundationUndergroundMonoPart, BuildingWallUndergroundMono,
                       BuildingUndergroundDrillPartMono, WiresAnimationController, BuildingTransformatorPartMono>
    classes;

void BuildingWallUndergroundMono::UpdateWallAndBlockerMaterials(bool isCurrentFloor) {
  BuildingWallPartMono::UpdateWallAndBlockerMaterials(isCurrentFloor);
  HideGround();
  if (BuildingPartState.EffectObject) BuildingPartState.EffectObject->Stop();
}

void BuildingUndergroundDrillPartMono::DeclareMethods(Engine::Methods<BuildingUndergroundDrillPartMono> methods) {
  BuildingAbstractPartMono::DeclareMethods(methods);
  methods("FinishAnimation", &BuildingUndergroundDrillPartMono::FinishAnimation);
}

// The parts that stand are shown anew after this, and count from the start.
void BuildingUndergroundDrillPartMono::SetPartState(bool) {
  ShowAtRest();
  PartAnimator->SetInteger("PartState", _stateIndex = 0);
}

void BuildingUndergroundDrillPartMono::StartPartAnimation(bool immediately, bool) {
  _isAnimationFinished = false;
  PartAnimator->SetInteger("PartState", _shownIndex = ++_stateIndex);
  immediately ? ShowAtRest() : PlayPartAnimationParamsSound();
}

// An animator forgets its state whenever its floor is hidden.
void BuildingUndergroundDrillPartMono::ShowAtRest() {
  PartAnimator->Play("Immidiate_" + std::to_string(_shownIndex), 0, 1);
  if (_shownIndex > 0) FinishAnimation();
}

void BuildingUndergroundDrillPartMono::FinishAnimation() {
  _isAnimationFinished = true;
  if (const auto call = std::exchange(_animateFinished, {})) call();
}

void BuildingUndergroundDrillPartMono::CheckForAnimationFinished(std::function<void()> call) {
  _animateFinished = std::move(call);
  if (_isAnimationFinished) FinishAnimation();
}

void WiresAnimationController::DeclareFields(Framework::Fields<WiresAnimationController> fields) {
  using Self = WiresAnimationController;
  Members<&Self::AnimationTime, &Self::SplineContainer, &Self::ObjectToActivate, &Self::VfxTransform,
          &Self::WiresRenderer>()(fields);
}

void WiresAnimationController::Animate() {
  ObjectToActivate->SetActive(true);
  StopAllRoutines();
  StartRoutine(Run());
}

Framework::Awaiter<> WiresAnimationController::Run() {
  for (float left = AnimationTime; left > 0; left -= Engine::Time::Delta()) {
    const float share = 0.965f - left / AnimationTime;
    VfxTransform->SetLocalPosition(SplineContainer->Splines.at(0).Position(share));
    if (WiresRenderer->SharedMaterial) WiresRenderer->SharedMaterial->SetFloat("_AnimationTimer", share);
    co_await Engine::NextFrame();
  }
}

void BuildingTransformatorPartMono::StartPartAnimation(bool immediately, bool) {
  SourcePart->CheckForAnimationFinished([wires = WiresAnimationController] {
    if (wires) wires->Animate();
  });
  if (!immediately) PlayPartAnimationParamsSound();
}

}  // namespace Zendrik::Game

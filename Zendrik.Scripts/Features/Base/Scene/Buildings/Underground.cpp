#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Underground.h"

namespace Zendrik::Game {

const Engine::Register<BuildingFoundationUndergroundMonoPart, BuildingWallUndergroundMono,
                       BuildingUndergroundDrillPartMono, WiresAnimationController, BuildingTransformatorPartMono>
    classes;

void BuildingWallUndergroundMono::UpdateWallAndBlockerMaterials(bool isCurrentFloor) {
  BuildingWallPartMono::UpdateWallAndBlockerMaterials(isCurrentFloor);
  HideGround();  // it may still cover the finished wall
  if (BuildingPartState.EffectObject) BuildingPartState.EffectObject->Stop();
}

void BuildingUndergroundDrillPartMono::DeclareMethods(Engine::Methods<BuildingUndergroundDrillPartMono> methods) {
  BuildingAbstractPartMono::DeclareMethods(methods);
  methods("FinishAnimation", &BuildingUndergroundDrillPartMono::FinishAnimation);
}

// StartPartAnimation is now called again for each step that the player has built, and `_stateIndex` counts these calls.
void BuildingUndergroundDrillPartMono::SetPartState(bool) {
  ShowAtRest();
  _stateIndex = 0;
  PartAnimator->SetInteger("PartState", _stateIndex);
}

// Called once for each step in which the drill is built.
void BuildingUndergroundDrillPartMono::StartPartAnimation(bool immediately, bool) {
  _isAnimationFinished = false;  // FinishAnimation changes this at the end of the step

  // At each visit of the player, this function is called again for all steps, and _stateIndex counts them from 0.
  // _shownIndex isn't set back to 0, so that ShowAtRest can show the drill as it was before these calls come.
  ++_stateIndex;
  _shownIndex = _stateIndex;
  PartAnimator->SetInteger("PartState", _stateIndex);  // the animator plays this step
  if (immediately) {
    ShowAtRest();
  } else {
    PlayPartAnimationParamsSound();
  }
}

// Shows the drill as far as it has been built, without movement. OnEnabled calls this too, because an animator forgets
// its state while it is hidden.
void BuildingUndergroundDrillPartMono::ShowAtRest() {
  const std::string restingState = "Immidiate_" + std::to_string(_shownIndex);
  PartAnimator->Play(restingState, /*layer=*/0, /*normalizedTime=*/1);
  const bool isBuilt = _shownIndex > 0;
  if (isBuilt) FinishAnimation();
}

void BuildingUndergroundDrillPartMono::FinishAnimation() {
  _isAnimationFinished = true;
  const auto call = std::exchange(_animateFinished, {});
  if (call) call();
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

// Moves the spark along the wires. Their material also gets its place, which the present shaders don't use.
Framework::Awaiter<> WiresAnimationController::Run() {
  // `share` is the spark's place on the spline: 0 is the beginning, and 1 the end. It goes from -0.035 to 0.965. So the
  // spark waits a moment at the beginning, and stops a little before the end.
  constexpr float end = 0.965f;
  for (float secondsLeft = AnimationTime; secondsLeft > 0; secondsLeft -= Engine::Time::Delta()) {
    const float share = end - secondsLeft / AnimationTime;
    VfxTransform->SetLocalPosition(SplineContainer->Splines.at(0).Position(share));
    if (WiresRenderer->SharedMaterial) WiresRenderer->SharedMaterial->SetFloat("_AnimationTimer", share);
    co_await Engine::NextFrame();
  }
}

// Lets a spark run along the wires, as soon as the drill is ready.
void BuildingTransformatorPartMono::StartPartAnimation(bool immediately, bool) {
  SourcePart->CheckForAnimationFinished([wires = WiresAnimationController] {
    if (wires) wires->Animate();
  });
  if (!immediately) PlayPartAnimationParamsSound();
}

}  // namespace Zendrik::Game

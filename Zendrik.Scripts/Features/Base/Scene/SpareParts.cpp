/*
 * Plays rewards beside a person, swaps the material of a room's walls, and passes the value of a
 * tween on to the materials of graphics.
 */
#include "Zendrik.Scripts/Features/Base/Scene/SpareParts.h"

namespace Zendrik::Game {

const Engine::Register<MockCameraSystem, BuildingRoomSelectionEffectController, BuildingCraneWinchMono,
                       ImageMaterialTweenAnimation>
    classes;

void BuilderSceneRewardAnimations::Play(Engine::Object& npc, CameraObject& camera) const {
  RewardsAnimationMono->Reset();
  // The new parent keeps the placement in the world, so the next line has to set the local
  // position, or the rewards would stay where they were.
  RewardsAnimationMono->Owner().SetParent(&npc, Engine::Keep::WorldPlacement);
  RewardsAnimationMono->SetLocalPosition(NpcOffset);
  RewardsAnimationMono->Play(&camera.Camera());
}

Engine::Object* BuildingRoomSelectionEffectController::SetRoomSelectionAndGetRoomFocusPoint(bool isSelected) const {
  for (const auto& renderer : WallsBlockersRenderers) {
    renderer->SharedMaterial = isSelected ? WallsBlockerAnimateMaterial : WallsBlockersDummyMaterial;
  }
  return RoomFocusPoint.Get();
}

void ImageMaterialTweenAnimation::OnCurrentValue(const float& value) {
  ForTargets([&](Engine::Graphic& graphic) {
    // A graphic without a material is skipped.
    if (Engine::Material* const material = graphic.Material()) material->SetFloat(ShaderPropertyName, value);
  });
}

}  // namespace Zendrik::Game

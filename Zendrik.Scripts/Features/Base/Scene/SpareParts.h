#pragma once

#include "Engine/Interface/Graphic.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/BuildingParts.h"
#include "Zendrik.Scripts/Features/Board/Actors/RewardsAnimationMono.h"
#include "Zendrik.Scripts/World/Cameras/CameraObject.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

// What the scene of a base may be given besides. None of the present ones uses any of it.
namespace Zendrik::Game {

// A camera that stands still.
struct MockCameraSystem : Engine::Component, ICameraPositionContext, IProcessableObject {
  Vector3 Position, Angles;

  bool IsLoaded() const override { return true; }
  Vector3 CameraPosition() const override { return Position; }
  Engine::Rotation CameraRotation() const override { return Engine::Rotation::FromEuler(Angles); }
  bool IsCurrentProcess() const override { return false; }
  void SpeedUp() override {}

  static constexpr Members<&MockCameraSystem::Position, &MockCameraSystem::Angles> DeclareFields;
};

// Rewards that float up beside one of the people.
struct BuilderSceneRewardAnimations {
  Ref<Game::RewardsAnimationMono> RewardsAnimationMono;
  Vector3 NpcOffset{1.2f, 0, 0};

  void AddItem(const Shared::IAwardResult& award, const Shared::CollectionsService& collections) const {
    RewardsAnimationMono->AddItem(award, collections);
  }
  void ClearItems() const { RewardsAnimationMono->ClearItems(); }
  void Play(Engine::Object& npc, CameraObject& camera) const;

  using Self = BuilderSceneRewardAnimations;
  static constexpr Members<&Self::RewardsAnimationMono, &Self::NpcOffset> DeclareFields;
};

// Lights up the ledges of a room.
struct BuildingRoomSelectionEffectController : Engine::Component {
  Ref<Engine::Object> RoomFocusPoint;
  std::vector<Ref<Engine::Renderer>> WallsBlockersRenderers;
  Ref<Engine::Material> WallsBlockersDummyMaterial, WallsBlockerAnimateMaterial;

  Engine::Object* SetRoomSelectionAndGetRoomFocusPoint(bool isSelected) const;

  using Self = BuildingRoomSelectionEffectController;
  static constexpr Members<&Self::RoomFocusPoint, &Self::WallsBlockersRenderers, &Self::WallsBlockersDummyMaterial,
                           &Self::WallsBlockerAnimateMaterial>
      DeclareFields;
};

// Takes up a grade of a card, and shows nothing for it.
struct BuildingCraneWinchMono : BuildingAbstractPartMono {
  void SetPartState(bool) override {}
  void StartPartAnimation(bool, bool) override {}
};

// Writes to the materials of graphics on a screen.
class ImageMaterialTweenAnimation : public DataBinding::PropertyTween<float, Engine::Graphic> {
  void OnCurrentValue(const float& value) override;
};

}  // namespace Zendrik::Game

#pragma once

#include "Engine/Splines/Spline.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/BuildingParts.h"

// The chests that raiders break open and their owner repairs.
namespace Zendrik::Shared {
class CollectionsService;
struct IAwardResult;
}  // namespace Zendrik::Shared

namespace Zendrik::Game {

class CameraObject;
class RewardsAnimationMono;
class VibrationFeedbackComponent;

class BuilderChestInteriorPartMono : public BuildingInteriorPartMono {
 public:
  Ref<Engine::Object> ChestTransform;
  std::vector<Ref<Engine::Renderer>> ChestRenderers;
  Ref<Engine::AnimationClip> ChestOpenAnimation;
  Ref<Engine::Object> ChestExplosionObject;  // what an explosion leaves
  Ref<Engine::Material> ChestExplodedMaterial;
  Ref<Game::RewardsAnimationMono> RewardsAnimationMono;
  Vector3 WidgetOffset{0, 0.5f, 0}, WidgetRaidedOffset{0, 2.5f, 0};
  Ref<VibrationFeedbackComponent> VibrationFeedback;

  Framework::Event<BuilderChestInteriorPartMono&> ChestOpened;
  Framework::Event<BuilderChestInteriorPartMono&> AwardAnimated;  // its rewards have flown out

  void OpenChest(bool exploded, CameraObject& camera, bool immediately);
  void ChestExplode() const;
  void AddItemsToRewardAnimation(const Shared::IAwardResult& award,
                                 const Shared::CollectionsService& collections) const;

  // Building it anew takes the soot off.
  void StartPartAnimation(bool immediately, bool isObjectPart) override;

  void OnCreated() override;
  static void DeclareFields(Framework::Fields<BuilderChestInteriorPartMono> fields);

 private:
  Framework::Awaiter<> AnimateReward();

  std::vector<Ref<Engine::Material>> _materials;
};

struct RaidChestInformation : Engine::Component {
  Ref<Engine::SplineContainer> SplineContainer;  // from the door to the chest, and away from it
  Ref<BuilderChestInteriorPartMono> BuilderChestObject;
  Ref<BuildingReplacePartMono> BuilderChestFixObject;  // in its place during a repair

  Framework::Event<RaidChestInformation&> Raided;  // the player has picked it
  Framework::Event<RaidChestInformation&> OnRaidSuccess;

  void Raid() { Raided.Raise(*this); }
  void SetSuccess(bool isSuccess);
  bool IsAlert() const { return _isSuccess; }
  bool IsTrap() const { return !_isSuccess; }

  using Self = RaidChestInformation;
  static constexpr Members<&Self::SplineContainer, &Self::BuilderChestObject, &Self::BuilderChestFixObject>
      DeclareFields;

 private:
  bool _isSuccess = false;
};

// Those of one building, by the index of their descriptions.
struct RaidChestSystemMono : Engine::Component {
  std::vector<Ref<RaidChestInformation>> ChestsInformations;

  static constexpr Members<&RaidChestSystemMono::ChestsInformations> DeclareFields;
};

}  // namespace Zendrik::Game

#pragma once

#include "Engine/Splines/Spline.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/BuildingParts.h"

// The chests that raiders break open. Their owner repairs them.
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
  Ref<Engine::Object> ChestExplosionObject;  // what an explosion leaves behind, such as smoke
  Ref<Engine::Material> ChestExplodedMaterial;
  Ref<Game::RewardsAnimationMono> RewardsAnimationMono;
  // Two places, relative to the chest: WidgetOffset is for the button with which the player picks the chest, and
  // WidgetRaidedOffset for the portrait of an earlier raider.
  Vector3 WidgetOffset{0, 0.5f, 0}, WidgetRaidedOffset{0, 2.5f, 0};
  Ref<VibrationFeedbackComponent> VibrationFeedback;

  Framework::Event<BuilderChestInteriorPartMono&> ChestOpened;
  Framework::Event<BuilderChestInteriorPartMono&> AwardAnimated;  // raised when the rewards have flown out of the chest

  // Opens the chest. If `exploded` is true, the chest is black with soot from then on.
  void OpenChest(bool exploded, CameraObject& camera, bool immediately);
  // Makes the chest black with soot.
  void ChestExplode() const;
  // Lets these rewards fly out of the chest when it is opened.
  void AddItemsToRewardAnimation(const Shared::IAwardResult& award,
                                 const Shared::CollectionsService& collections) const;

  void StartPartAnimation(bool immediately, bool isObjectPart) override;

  void OnCreated() override;
  static void DeclareFields(Framework::Fields<BuilderChestInteriorPartMono> fields);

 private:
  Framework::Awaiter<> AnimateReward();

  std::vector<Ref<Engine::Material>> _materials;  // of ChestRenderers, as they are without soot
};

// A chest that raiders can pick.
struct RaidChestInformation : Engine::Component {
  // Two paths: from where the raider waits to the chest, and from the chest to the exit.
  Ref<Engine::SplineContainer> SplineContainer;
  Ref<BuilderChestInteriorPartMono> BuilderChestObject;
  Ref<BuildingReplacePartMono> BuilderChestFixObject;  // the broken chest that the owner sees during the repair

  Framework::Event<RaidChestInformation&> Raided;  // raised when the player has picked this chest
  Framework::Event<RaidChestInformation&> OnRaidSuccess;

  // Call this when the player picks the chest.
  void Raid() { Raided.Raise(*this); }
  // Decides whether the raid succeeds if the player picks this chest. If it doesn't, the chest is a trap.
  void SetSuccess(bool isSuccess);
  // The raider's animator calls this value "Alert".
  bool IsAlert() const { return _isSuccess; }
  bool IsTrap() const { return !_isSuccess; }

  using Self = RaidChestInformation;
  static constexpr Members<&Self::SplineContainer, &Self::BuilderChestObject, &Self::BuilderChestFixObject>
      DeclareFields;

 private:
  bool _isSuccess = false;
};

// The chests of one building, in the order of Shared::RaidChestDescription.
struct RaidChestSystemMono : Engine::Component {
  std::vector<Ref<RaidChestInformation>> ChestsInformations;

  static constexpr Members<&RaidChestSystemMono::ChestsInformations> DeclareFields;
};

}  // namespace Zendrik::Game

/*
 * Opens a raid chest, blackens it with soot and restores it after a repair. The chest's own
 * materials are stored once at creation, an explosion replaces them on the renderers, and an
 * animated appearance puts them back. Rewards have to be added before the chest is opened, because
 * opening starts their flight.
 */
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/RaidChests.h"

#include "Engine/Frames/Waits.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationFeedback.h"
#include "Zendrik.Scripts/Features/Board/Actors/RewardsAnimationMono.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/UniversalRewardsHelper.h"
#include "Zendrik.Scripts/World/Cameras/CameraObject.h"

namespace Zendrik::Game {

const Engine::Register<BuilderChestInteriorPartMono, RaidChestInformation, RaidChestSystemMono> classes;

void BuilderChestInteriorPartMono::DeclareFields(Framework::Fields<BuilderChestInteriorPartMono> fields) {
  using Self = BuilderChestInteriorPartMono;
  MembersAfter<BuildingAbstractPartMono, &Self::ChestTransform, &Self::ChestRenderers, &Self::ChestOpenAnimation,
               &Self::ChestExplosionObject, &Self::ChestExplodedMaterial, &Self::RewardsAnimationMono,
               &Self::WidgetOffset, &Self::WidgetRaidedOffset, &Self::VibrationFeedback>()(fields);
}

void BuilderChestInteriorPartMono::OnCreated() {
  BuildingInteriorPartMono::OnCreated();
  // Keeps the order of ChestRenderers, because StartPartAnimation pairs the two lists by index.
  for (const auto& renderer : ChestRenderers) _materials.push_back(renderer->SharedMaterial);
}

void BuilderChestInteriorPartMono::OpenChest(bool exploded, CameraObject& camera, bool immediately) {
  if (exploded) ChestExplode();

  // Let the rewards that AddItemsToRewardAnimation has added fly out of the chest.
  if (RewardsAnimationMono && RewardsAnimationMono->Owner().IsActiveInScene()) {
    RewardsAnimationMono->Play(&camera.Camera());
    // Started after Play, or the wait could find nothing animating and end at once. Without an
    // active rewards object, AwardAnimated isn't raised.
    StartRoutine(AnimateReward());  // raises AwardAnimated when they have all flown out
  }

  // Open the lid.
  Engine::Animation& animation = *BuildingPartState.PartAnimation;
  if (immediately) {
    // The 1 stands for the clip's end, so the lid is open without any movement.
    animation.Show(animation.State(*ChestOpenAnimation).Name, 1);
  } else {
    animation.Play(*ChestOpenAnimation);
  }
  // Unless `immediately` is true, the lid is only beginning to move now.
  ChestOpened.Raise(*this);
}

Framework::Awaiter<> BuilderChestInteriorPartMono::AnimateReward() {
  // A null reference also ends the wait, so the event still follows.
  co_await Engine::Until([rewards = RewardsAnimationMono] { return !rewards || !rewards->IsAnimating(); });
  AwardAnimated.Raise(*this);
}

void BuilderChestInteriorPartMono::ChestExplode() const {
  ChestExplosionObject->SetActive(true);
  // Only the reference is exchanged, so the materials in `_materials` stay unchanged.
  for (const auto& renderer : ChestRenderers) renderer->SharedMaterial = ChestExplodedMaterial;
}

// If the chest appears with an animation, its owner has just repaired it, and the soot of an explosion disappears.
void BuilderChestInteriorPartMono::StartPartAnimation(bool immediately, bool isObjectPart) {
  if (!immediately) {
    ChestExplosionObject->SetActive(false);
    for (std::size_t i = 0; i < _materials.size(); ++i) ChestRenderers[i]->SharedMaterial = _materials[i];
  }
  BuildingInteriorPartMono::StartPartAnimation(immediately, isObjectPart);
}

// This only shows the rewards: the player gets them elsewhere.
void BuilderChestInteriorPartMono::AddItemsToRewardAnimation(const Shared::IAwardResult& award,
                                                             const Shared::CollectionsService& collections) const {
  for (const auto* const counter : UniversalRewardsHelper::GetRaidUniversalRewards(award)) {
    // RewardsAnimationMono must be set here, while OpenChest also works without it.
    RewardsAnimationMono->AddItem(*counter, collections);
  }
}

void RaidChestInformation::SetSuccess(bool isSuccess) {
  // The new value is stored before the event, so listeners already see it. Setting true, true,
  // false, true raises the event twice.
  const bool wasSuccess = std::exchange(_isSuccess, isSuccess);
  if (isSuccess && !wasSuccess) OnRaidSuccess.Raise(*this);
}

}  // namespace Zendrik::Game

/*
 * Fills the slot of one reward with its icon and fits the slot to whether the reward has a rarity.
 * When the show animation ends, it can open a tooltip.
 */
#include "Zendrik.Scripts/Features/Rewards/Items/RewardItemsSlotMono.h"

#include "Engine/Interface/Rectangle.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<RewardItemsSlotMono> classes;

}  // namespace

void RewardItemsSlotMono::SetSlot(Ref<Engine::Sprite> icon, int grade) {
  // Grade 0 is a rarity too. Each call sets both cases, so a slot can go from a reward with a
  // grade to one without.
  const bool hasRarity = grade >= 0;
  if (RarityState) RarityState->SetState(grade);
  for (const Ref<Engine::Object>& object : HideOnNegativeGrade) object->SetActive(hasRarity);

  // Despite its name, PackWidthHeight is the size of all icons without a rarity, and not only of packs of cards.
  Icon->SetSprite(icon);
  Icon->Rectangle().SetSize(hasRarity ? ResourceWidthHeight : PackWidthHeight);
}

void RewardItemsSlotMono::PlayShowAnimation() {
  if (const Ref<TooltipInstancer> tooltip = TooltipAfterAnimationShowComplete) {
    // This is registered before the base class starts the animation. The lambda holds its own
    // reference and tests it again at the end.
    InvokeAfterShowCompletion([tooltip] {
      if (tooltip) tooltip->TryCreateTooltip();
    });
  }
  ViewAnimationBase::PlayShowAnimation();
}

void RewardItemsSlotMono::DeclareFields(Framework::Fields<RewardItemsSlotMono> fields) {
  using Self = RewardItemsSlotMono;
  MembersAfter<ViewAnimationBase, &Self::Icon, &Self::RarityState, &Self::HideOnNegativeGrade,
               &Self::ResourceWidthHeight, &Self::PackWidthHeight, &Self::TooltipAfterAnimationShowComplete>()(fields);
}

}  // namespace Zendrik::Game

#include "Zendrik.Scripts/Features/Rewards/Items/RewardItemsSlotMono.h"

#include "Engine/Interface/Rectangle.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<RewardItemsSlotMono> classes;

}  // namespace

// Shows this icon. `grade` is the rarity of the reward, or -1 if it has none. Icons with and without a rarity can have
// different sizes: PackWidthHeight is for all icons without a rarity, and not only for packs of cards.
void RewardItemsSlotMono::SetSlot(Ref<Engine::Sprite> icon, int grade) {
  constexpr int noGrade = -1;
  if (RarityState) RarityState->SetState(grade);
  Icon->SetSprite(icon);
  Icon->Rectangle().SetSize(grade == noGrade ? PackWidthHeight : ResourceWidthHeight);
  for (const Ref<Engine::Object>& object : HideOnNegativeGrade) object->SetActive(grade >= 0);
}

// Lets the reward appear. If the reward has a tooltip, the tooltip opens afterwards.
void RewardItemsSlotMono::PlayShowAnimation() {
  if (const Ref<TooltipInstancer> tooltip = TooltipAfterAnimationShowComplete) {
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

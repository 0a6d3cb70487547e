#include "Zendrik.Scripts/Features/Rewards/Items/RewardItemsSlotMono.h"

#include "Engine/Interface/Rectangle.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<RewardItemsSlotMono> classes;

}  // namespace

void RewardItemsSlotMono::SetSlot(Ref<Engine::Sprite> icon, int grade) {
  if (RarityState) RarityState->SetState(grade);
  Icon->SetSprite(icon);
  Icon->Rectangle().SetSize(grade == -1 ? PackWidthHeight : ResourceWidthHeight);
  for (const Ref<Engine::Object>& object : HideOnNegativeGrade) object->SetActive(grade >= 0);
}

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

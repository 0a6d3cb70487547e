#include "Zendrik.Scripts/Features/Rewards/Items/RewardItemsSlotMono.h"

#include "Engine/Interface/Rectangle.h"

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

}  // namespace Zendrik::Game

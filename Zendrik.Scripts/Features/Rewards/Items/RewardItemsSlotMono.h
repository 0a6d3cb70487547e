#pragma once

#include <vector>

#include "Engine/Interface/Image.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"
#include "Zendrik.Scripts/Interface/Animations/ViewAnimation.h"

namespace Zendrik::Game {

class TooltipInstancer;

// Shows the picture of one reward. The clips "Show" and "Hide" let it appear and disappear.
class RewardItemsSlotMono : public ViewAnimationBase {
 public:
  Ref<Engine::Image> Icon;
  Ref<DataBinding::StateElementBase> RarityState;           // optional: shows the grade
  std::vector<Ref<Engine::Object>> HideOnNegativeGrade;     // shown only if there is a grade
  Vector2 ResourceWidthHeight{120, 120};                    // the size of an icon with a grade
  Vector2 PackWidthHeight{120, 120};                        // the size of an icon without a grade
  Ref<TooltipInstancer> TooltipAfterAnimationShowComplete;  // optional: opened when the reward has appeared

  // `grade` is the rarity of the reward, or -1 if it has none.
  void SetSlot(Ref<Engine::Sprite> icon, int grade);
  void PlayShowAnimation() override;

  static void DeclareFields(Framework::Fields<RewardItemsSlotMono> fields);
};

}  // namespace Zendrik::Game

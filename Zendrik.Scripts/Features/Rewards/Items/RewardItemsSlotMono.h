#pragma once

#include <vector>

#include "Engine/Interface/Image.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"
#include "Zendrik.Scripts/Interface/Animations/ViewAnimation.h"

namespace Zendrik::Game {

class TooltipInstancer;

// The place of one reward. It comes and goes by the clips "Show" and "Hide".
class RewardItemsSlotMono : public ViewAnimationBase {
 public:
  Ref<Engine::Image> Icon;
  Ref<DataBinding::StateElementBase> RarityState;  // may be left out
  std::vector<Ref<Engine::Object>> HideOnNegativeGrade;
  Vector2 ResourceWidthHeight{120, 120};
  Vector2 PackWidthHeight{120, 120};                        // of an icon without a grade
  Ref<TooltipInstancer> TooltipAfterAnimationShowComplete;  // may be left out

  // The grade is -1 for none.
  void SetSlot(Ref<Engine::Sprite> icon, int grade);
  void PlayShowAnimation() override;

  static void DeclareFields(Framework::Fields<RewardItemsSlotMono> fields);
};

}  // namespace Zendrik::Game

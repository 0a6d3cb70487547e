#pragma once

#include "Zendrik.Scripts/Interface/Views/View.h"

namespace DataBinding {
class StateElementBase;
}
namespace Engine {
class Animation;
}

// An icon and an amount as a part of a reactive screen. The template is "AnimatedCounterItemView".
namespace Zendrik::Game {

class TooltipInstancer;

struct CounterItemUIComponent : ViewComponent {
  Ref<Engine::Image> Icon;
  Ref<Game::TooltipInstancer> TooltipInstancer;
  Ref<Engine::Text> Value;
  Ref<DataBinding::StateElementBase> CardsAmountGroup;  // 1 shows the cards of a pack
  Ref<Engine::Text> CardsAmountValue;

  static void DeclareFields(Framework::Fields<CounterItemUIComponent> fields);
};

struct AnimatedCounterItemUIComponent : CounterItemUIComponent {
  Ref<Engine::Animation> Animation;
  Engine::Signal<> OnCanStartCounterAnimationEvent;

  // For the clip to call.
  void StartCounterAnimation() { OnCanStartCounterAnimationEvent.Raise(); }

  static void DeclareFields(Framework::Fields<AnimatedCounterItemUIComponent> fields);
  static void DeclareMethods(Engine::Methods<AnimatedCounterItemUIComponent> methods);
};

}  // namespace Zendrik::Game

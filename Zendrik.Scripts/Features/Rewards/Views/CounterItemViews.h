#pragma once

#include "Zendrik.Scripts/Interface/Views/View.h"

namespace DataBinding {
class StateElementBase;
}
namespace Engine {
class Animation;
}

// An icon with an amount, which the views of screens can contain. The template is "AnimatedCounterItemView".
namespace Zendrik::Game {

class TooltipInstancer;

struct CounterItemUIComponent : ViewComponent {
  Ref<Engine::Image> Icon;
  Ref<Game::TooltipInstancer> TooltipInstancer;
  Ref<Engine::Text> Value;
  Ref<DataBinding::StateElementBase> CardsAmountGroup;  // 1 shows how many cards are in a pack
  Ref<Engine::Text> CardsAmountValue;

  static void DeclareFields(Framework::Fields<CounterItemUIComponent> fields);
};

struct AnimatedCounterItemUIComponent : CounterItemUIComponent {
  Ref<Engine::Animation> Animation;

  // Raised in the middle of the animation, when the number can begin to count up.
  Engine::Signal<> OnCanStartCounterAnimationEvent;
  void StartCounterAnimation() { OnCanStartCounterAnimationEvent.Raise(); }

  static void DeclareFields(Framework::Fields<AnimatedCounterItemUIComponent> fields);
  static void DeclareMethods(Engine::Methods<AnimatedCounterItemUIComponent> methods);
};

}  // namespace Zendrik::Game

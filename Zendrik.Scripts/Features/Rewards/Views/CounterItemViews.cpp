/*
 * Registers the components of an item with an icon and an amount, and declares the fields and the
 * method that go by name.
 */
#include "Zendrik.Scripts/Features/Rewards/Views/CounterItemViews.h"

#include "Engine/Animation/Animation.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"

namespace Zendrik::Game {

namespace {

// Nothing reads this object: constructing it does the registering.
const Register<CounterItemUIComponent, AnimatedCounterItemUIComponent> classes;

}  // namespace

void CounterItemUIComponent::DeclareFields(Framework::Fields<CounterItemUIComponent> fields) {
  using Self = CounterItemUIComponent;
  Members<&Self::Icon, &Self::TooltipInstancer, &Self::Value, &Self::CardsAmountGroup, &Self::CardsAmountValue>()(
      fields);
}

void AnimatedCounterItemUIComponent::DeclareFields(Framework::Fields<AnimatedCounterItemUIComponent> fields) {
  // This function hides the one of the base, so without the call the inherited fields would stay
  // undeclared.
  CounterItemUIComponent::DeclareFields(fields);
  Members<&AnimatedCounterItemUIComponent::Animation>()(fields);
}

void AnimatedCounterItemUIComponent::DeclareMethods(Engine::Methods<AnimatedCounterItemUIComponent> methods) {
  // The name is a string, so renaming the method in code alone doesn't change what it is called
  // by.
  methods("StartCounterAnimation", &AnimatedCounterItemUIComponent::StartCounterAnimation);
}

}  // namespace Zendrik::Game

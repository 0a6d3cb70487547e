#include "Zendrik.Scripts/Features/Rewards/Views/CounterItemViews.h"

#include "Engine/Animation/Animation.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {

namespace {

const Register<CounterItemUIComponent, AnimatedCounterItemUIComponent> classes;

}  // namespace

void CounterItemUIComponent::DeclareFields(Framework::Fields<CounterItemUIComponent> fields) {
  using Self = CounterItemUIComponent;
  Members<&Self::Icon, &Self::TooltipInstancer, &Self::Value, &Self::CardsAmountGroup, &Self::CardsAmountValue>()(
      fields);
}

void AnimatedCounterItemUIComponent::DeclareFields(Framework::Fields<AnimatedCounterItemUIComponent> fields) {
  CounterItemUIComponent::DeclareFields(fields);
  Members<&AnimatedCounterItemUIComponent::Animation>()(fields);
}

void AnimatedCounterItemUIComponent::DeclareMethods(Engine::Methods<AnimatedCounterItemUIComponent> methods) {
  methods("StartCounterAnimation", &AnimatedCounterItemUIComponent::StartCounterAnimation);
}

CounterItemNViewModel::CounterItemNViewModel(CounterItemNModel model) : ViewModel(std::move(model)) {
  Listen(IconReferenceField.Changed, [this](const auto&, const auto& icon) { Model().IconRef = icon; });
  Listen(ValueField.Changed, [this](const auto&, const auto& value) { Model().Value = value; });
}

void CounterItemView::BindViewModel() {
  Follow(ViewModel().IconReferenceField, [this](const std::string& icon) {
    if (!icon.empty()) StartTask(LoadIcon(icon));
  });
  Follow(ViewModel().ValueField,
         [this](std::int64_t value) { Instance().Value->SetText(NumberFormatter::AsReward(value)); });
}

Awaiter<> CounterItemView::LoadIcon(std::string reference) {
  Engine::Sprite* const icon = co_await _sprites.LoadAssetAsync(reference);
  if (reference == ViewModel().IconReferenceField.Value()) Instance().Icon->SetSprite(icon);
}

}  // namespace Zendrik::Game

#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Interface/Views/View.h"

namespace DataBinding {
class StateElementBase;
}
namespace Engine {
class Animation;
}

// An icon and an amount as a part of a reactive screen. The templates are "CounterItemView" and
// "AnimatedCounterItemView".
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

struct CounterItemNModel {
  std::string IconRef;
  std::int64_t Value = 0;
};

// Writes its changes back into the model.
struct CounterItemNViewModel : ViewModel<CounterItemNModel> {
  explicit CounterItemNViewModel(CounterItemNModel model = {});

  Property<std::string> IconReferenceField;
  Property<std::int64_t> ValueField;
};

class CounterItemView : public View<CounterItemNViewModel, CounterItemUIComponent> {
 public:
  using View::View;

 protected:
  void BindViewModel() override;

 private:
  Awaiter<> LoadIcon(std::string reference);

  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
};

}  // namespace Zendrik::Game

#pragma once

#include "Zendrik.Scripts/Features/Store/Screen/StoreOfferViewModel.h"

// Shows how many supplies and how much energy the player has, at the top of the store.
namespace Zendrik::Game {

// After a purchase, the old number stays until the player has closed the reward screen. Then a clip is played, in the
// middle of which the new number appears.
class TopPanelItemViewModel : public ViewModel<Shared::ICounterData&> {
 public:
  TopPanelItemViewModel(std::string_view counterId, const StoreServices& store);

  Property<std::int64_t> CounterValue{-1};  // the number that is shown
  // Plays the clip that changes the number.
  Trigger PlayAnimationTrigger;
  // Plays a clip that shows that the amount has changed since the store was last opened or closed.
  Trigger Collected;

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;
  void UpdateValue();

 private:
  void PlayClipIfAmountChanged();

  std::int64_t _noted = 0;  // the amount when the store was last opened or closed
};

// The object of this label has two clips. The default clip calls ChangeValueAnimationEvent at the moment when the
// number should change. The other clip is played when TopPanelItemViewModel::Collected is called.
struct TopPanelItemUIComponent : ViewComponent {
  Ref<Engine::Text> Value;
  std::string CollectAnimationName = "Collect";

  Engine::Signal<> OnChangeValueEvent;
  void ChangeValueAnimationEvent() { OnChangeValueEvent.Raise(); }

  static void DeclareFields(Framework::Fields<TopPanelItemUIComponent> fields);
  static void DeclareMethods(Engine::Methods<TopPanelItemUIComponent> methods);
};

struct TopPanelItemView : View<TopPanelItemViewModel, TopPanelItemUIComponent> {
  using View::View;
  void BindViewModel() override;
};

}  // namespace Zendrik::Game

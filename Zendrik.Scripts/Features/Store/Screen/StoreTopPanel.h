#pragma once

#include "Zendrik.Scripts/Features/Store/Screen/StoreOfferViewModel.h"

// The player's supplies and energy, above the store.
namespace Zendrik::Game {

// What a purchase has brought is counted only after its reward screen and its packs have gone, at a moment of the
// item's clip.
class TopPanelItemViewModel : public ViewModel<Shared::ICounterData&> {
 public:
  TopPanelItemViewModel(std::string_view counterId, const StoreServices& store);

  Property<std::int64_t> CounterValue{-1};
  Trigger PlayAnimationTrigger;
  // The amount is another than when the store was last opened or closed.
  Trigger Collected;

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;
  void UpdateValue();

 private:
  void NoteAmount();

  std::int64_t _noted = 0;
};

// Its clips play on its object. The default one calls it.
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

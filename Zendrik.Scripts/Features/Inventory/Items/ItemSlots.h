#pragma once

#include <optional>

#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Features/Inventory/Items/InventoryItems.h"
#include "Zendrik.Scripts/Interface/Views/View.h"

namespace Engine {
class Animation;
}

namespace Zendrik::Shared {
struct ICounterData;
}

// The places around the character. Each shows what is worn, wielded or kept there, and opens a window about it.
namespace Zendrik::Game {

class TooltipInstancer;

class ItemSlotViewModel : public ViewModel<> {
 public:
  const std::string Type;
  Property<InventoryItem> ShowingItem;

  bool IsTutorialComplete() const;
  // Shows what the player has now. An upgrade leaves this to its animation.
  void UpdateSlotItem();

  Awaiter<> Activate() override;

 protected:
  ItemSlotViewModel(std::string_view type, Shared::IUser& user) : Type(type), _user(user) {}

  virtual Awaiter<InventoryItem> LoadItem() = 0;

  Shared::IUser& _user;
  InventoryItemLoader _items;

 private:
  Awaiter<> ShowLoaded();

  Framework::Tasks _load;
};

class EquipmentSlotViewModel : public ItemSlotViewModel {
 public:
  EquipmentSlotViewModel(Shared::EquipmentData& data, Shared::IUser& user);

  Shared::EquipmentData& Data;

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

 private:
  Awaiter<InventoryItem> LoadItem() override;

  std::optional<Shared::SharedDataObserver> _observer;  // of the weapon, which has no card to animate its change
};

// A keepsake is owned once its counter has been full.
class StorySlotItemViewModel : public ItemSlotViewModel {
 public:
  StorySlotItemViewModel(std::string_view type, std::string_view counterId, Shared::IUser& user);

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

 private:
  Awaiter<InventoryItem> LoadItem() override;

  Shared::ICounterData& _counter;
  bool _isOwned = false;
  std::optional<Shared::SharedDataObserver> _observer;
};

// Its animation has the clips "Upgrade" and "Change". The second calls OnItemChangedAnimationTrigger.
struct ItemSlotUIViewComponent : ViewComponent {
  std::string Type;
  Ref<InventoryItemUIComponent> Item;
  Ref<Engine::Button> Button;
  Ref<Engine::Animation> Animation;
  Ref<TooltipInstancer> TutorialTooltipInstancer;
  Engine::Signal<> OnItemChanged;

  void OnItemChangedAnimationTrigger() { OnItemChanged.Raise(); }

  static void DeclareFields(Framework::Fields<ItemSlotUIViewComponent> fields);
  static void DeclareMethods(Engine::Methods<ItemSlotUIViewComponent> methods);
};

class ItemSlotUIView : public View<ItemSlotViewModel, ItemSlotUIViewComponent> {
 public:
  using View::View;

  // Not before the tutorial is complete.
  Trigger OnButtonClicked;

  void PlayUpgradeItemAnimation() const;
  void PlayChangeItemAnimation() const;

 private:
  void BindViewModel() override;
};

}  // namespace Zendrik::Game

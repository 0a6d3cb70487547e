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

// The slots are the places around the character in the inventory. Each shows a piece of clothing, the weapon or a
// keepsake. A click on a slot opens a window about its item.
namespace Zendrik::Game {

class TooltipInstancer;

class ItemSlotViewModel : public ViewModel<> {
 public:
  const std::string Type;  // the id of what the slot is for, such as "equipment_hat"
  Property<InventoryItem> ShowingItem;

  bool IsTutorialComplete() const;
  // Shows the look that the item has now. After an upgrade, this is called at the right moment of the animation.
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

// A slot for a piece of clothing or the weapon.
class EquipmentSlotViewModel : public ItemSlotViewModel {
 public:
  EquipmentSlotViewModel(Shared::EquipmentData& data, Shared::IUser& user);

  Shared::EquipmentData& Data;

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

 private:
  Awaiter<InventoryItem> LoadItem() override;

  // Shows the weapon's new look as soon as the weapon changes. Clothes don't need this: they are upgraded in the
  // inventory, where an animation shows their new look.
  std::optional<Shared::SharedDataObserver> _observer;
};

// A slot for a keepsake, such as a radio. The player owns a keepsake as soon as its counter has reached its maximum.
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

// The view of a slot. The animation has the clips "Upgrade", and "Change" for a new look. The clip "Change" calls
// OnItemChangedAnimationTrigger when the picture has to be replaced.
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

  // Not called during the tutorial, when a click only opens a tooltip.
  Trigger OnButtonClicked;

  void PlayUpgradeItemAnimation() const;
  void PlayChangeItemAnimation() const;

 private:
  void BindViewModel() override;
};

}  // namespace Zendrik::Game

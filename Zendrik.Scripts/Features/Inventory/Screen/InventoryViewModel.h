#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "Zendrik.Scripts/Features/Inventory/Cards/EquipmentCard.h"
#include "Zendrik.Scripts/Features/Inventory/Items/ItemSlots.h"
#include "Zendrik.Scripts/Interface/ValueViews/AmountViews.h"

namespace Zendrik::Game {

class ZendrikStateMachine;

// Active while the player is in the inventory.
class InventoryViewModel : public ViewModel<> {
 public:
  InventoryViewModel(Shared::IUser& user, ShowPromotionUtility& promotion, ZendrikStateMachine& states);

  // The places around the character: first those for clothes and the weapon, then those for keepsakes.
  std::vector<std::unique_ptr<ItemSlotViewModel>> Slots;
  // A card for each piece of clothing. The weapon has none, because it is upgraded in the workshop.
  std::vector<std::unique_ptr<EquipmentCardViewModel>> EquipmentCards;
  Property<std::string> HealthStat, DamageStat;
  // No screen shows the three members below: the top panel reads these numbers by itself.
  Property<std::int64_t> TrophyRoadProgressStat;
  CounterViewModel SupplyCounter, MineCounter;
  Property<bool> CanShowCloseButton{true};
  // False while the player can't press anything, such as during the celebration of a new set.
  Property<bool> IsInputEnabled{true};
  Trigger1<ItemSlotViewModel*> OnSlotClicked;

  // Completes when the screen has arrived. If Hide is called before that, or if the player leaves the inventory,
  // completes at once.
  Awaiter<> Show() { return Move(/*isIn=*/true); }
  Awaiter<> Hide() { return Move(/*isIn=*/false); }
  Trigger1<bool> MoveTrigger;  // asks the view to move: in if the value is true, otherwise out
  void CompleteMove();
  // Also true while the screen opens.
  bool IsMoving() const { return _move.has_value(); }

  void Leave();

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

 private:
  Awaiter<> Move(bool isIn);
  void FollowStat(const char* id, Property<std::string>& text);

  Shared::IUser& _user;
  ZendrikStateMachine& _states;
  Bindings _stats;
  std::optional<Framework::Deferred<>> _move;  // completed when the screen has been moved; empty if it doesn't move
};

}  // namespace Zendrik::Game

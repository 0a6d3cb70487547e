#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "Zendrik.Scripts/Features/Inventory/Cards/EquipmentCard.h"
#include "Zendrik.Scripts/Features/Inventory/Items/ItemSlots.h"
#include "Zendrik.Scripts/Interface/ValueViews/AmountViews.h"

namespace Zendrik::Game {

class ZendrikStateMachine;

// The inventory's screen. A service of the session, which is active while its state is.
class InventoryViewModel : public ViewModel<> {
 public:
  InventoryViewModel(Shared::IUser& user, ShowPromotionUtility& promotion, ZendrikStateMachine& states);

  // Those of the equipment in the order of the configuration, then those of the keepsakes.
  std::vector<std::unique_ptr<ItemSlotViewModel>> Slots;
  // For all equipment but the weapon.
  std::vector<std::unique_ptr<EquipmentCardViewModel>> EquipmentCards;
  Property<std::string> HealthStat, DamageStat;
  // The screen leaves these three to the top panel.
  Property<std::int64_t> TrophyRoadProgressStat;
  CounterViewModel SupplyCounter, MineCounter;
  Property<bool> CanShowCloseButton{true};
  Property<bool> IsInputEnabled{true};
  Trigger1<ItemSlotViewModel*> OnSlotClicked;

  // These move the screen in and out, and leave it active. Each is over when the view says so, when the other one
  // takes its place, or when the screen is deactivated.
  Awaiter<> Show() { return Move(true); }
  Awaiter<> Hide() { return Move(false); }
  Trigger1<bool> MoveTrigger;  // with whether it comes in
  void CompleteMove();
  // Also while it opens.
  bool IsMoving() const { return _move.has_value(); }

  // Back to the board.
  void Leave();

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

 private:
  Awaiter<> Move(bool isIn);
  void FollowStat(const char* id, Property<std::string>& text);

  Shared::IUser& _user;
  ZendrikStateMachine& _states;
  Bindings _stats;
  std::optional<Framework::Deferred<>> _move;
};

}  // namespace Zendrik::Game

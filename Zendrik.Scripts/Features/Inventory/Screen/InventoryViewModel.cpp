#include "Zendrik.Scripts/Features/Inventory/Screen/InventoryViewModel.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"
#include "Zendrik.Scripts/World/Characters/Looks/EquipCustomizeData.h"

namespace Zendrik::Game {
namespace {

const Services<InventoryViewModel> services;

constexpr const char* FlashCard = "equipment_flash_card";

// The keepsakes, each with the counter that tells whether the player has found it.
constexpr std::pair<const char*, const char*> Keepsakes[] = {{"equipment_radio", "radio_fake_point"},
                                                             {FlashCard, "flashdrive_genesis_fake_point"},
                                                             {"equipment_dog", "dog_fake_point"},
                                                             {"equipment_bike", "bike_fake_point"}};

}  // namespace

InventoryViewModel::InventoryViewModel(Shared::IUser& user, ShowPromotionUtility& promotion,
                                       ZendrikStateMachine& states)
    : SupplyCounter(user.GetCounter("supply")),
      MineCounter(user.GetCounter("mine"), "/" + std::to_string(user.GetCounter("mine_max").Amount())),
      _user(user),
      _states(states) {
  for (const auto& [description, data] : user.Equipment()) {
    // The configuration may list the flash card among the equipment, but it gets its slot as a keepsake, below.
    const bool isFlashCard = description.Id() == FlashCard;
    const bool isWeapon = description.Id() == WeaponItemType;
    if (!isFlashCard) Slots.push_back(std::make_unique<EquipmentSlotViewModel>(data, user));
    if (!isWeapon) EquipmentCards.push_back(std::make_unique<EquipmentCardViewModel>(data, user, promotion));
  }
  for (const auto& [type, counter] : Keepsakes) {
    Slots.push_back(std::make_unique<StorySlotItemViewModel>(type, counter, user));
  }
}

void InventoryViewModel::FollowStat(const char* id, Property<std::string>& text) {
  constexpr int shortenedFrom = 10000;  // smaller numbers are shown with all their digits
  const auto show = [&text](Shared::StatData& stat) {
    text.SetValue(NumberFormatter::AsReward(stat.GetAmount(), shortenedFrom));
  };
  show(_user.GetStat(id));
  _stats.Listen(_user.GetStat(id).OnDirty, show);
}

Awaiter<> InventoryViewModel::Activate() {
  _stats.ClearBindings();
  FollowStat("health", HealthStat);
  FollowStat("damage", DamageStat);

  const auto showPower = [this](Shared::StatData& power) { TrophyRoadProgressStat.SetValue(power.GetAmount()); };
  showPower(_user.GetStat("power"));
  _stats.Listen(_user.GetStat("power").OnDirty, showPower);

  SupplyCounter.Open();
  MineCounter.Open();
  for (const auto& slot : Slots) slot->Open();
  for (const auto& card : EquipmentCards) card->Open();
  IsInputEnabled.SetValue(true);
  _move.emplace();  // IsMoving returns true until the view has moved the screen in and calls CompleteMove
  return ViewModel::Activate();
}

Awaiter<> InventoryViewModel::Deactivate() {
  _stats.ClearBindings();
  SupplyCounter.Close();
  MineCounter.Close();
  for (const auto& slot : Slots) slot->Close();
  for (const auto& card : EquipmentCards) card->Close();
  const Awaiter<> hidden = ViewModel::Deactivate();

  // Somebody may be waiting until the screen has moved in or out. The view can't tell them any more.
  CompleteMove();
  return hidden;
}

// The view moves the screen, and then calls CompleteMove, which completes the result.
Awaiter<> InventoryViewModel::Move(bool isIn) {
  CompleteMove();  // ends the wait for an earlier move
  const bool hasView = IsAttached.Value() && IsShown().Value();
  if (!hasView) return Framework::ToAsync();
  const Awaiter<> moved = _move.emplace().GetAwaiter();
  MoveTrigger.Call(isIn);
  return moved;
}

void InventoryViewModel::CompleteMove() {
  if (auto move = std::exchange(_move, std::nullopt)) move->Complete();
}

void InventoryViewModel::Leave() {
  _states.SwitchToPath(/*unloadCurrentState=*/true);
}

}  // namespace Zendrik::Game

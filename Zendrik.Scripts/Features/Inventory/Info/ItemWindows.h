#pragma once

#include <optional>

#include "Zendrik.Scripts/Features/Inventory/Items/InventoryItems.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"

namespace Engine {
class Localize;
}

namespace Zendrik::Shared {
class IUser;
}

// The windows that tell about an item in the inventory. There is one for keepsakes, one for clothes, and one for the
// weapon. To show a window, first fill its view model, and then open it. The window doesn't follow later changes.
namespace Zendrik::Game {

// What the window about a keepsake, such as the radio, shows.
struct ItemInfoViewModel : ViewModel<> {
  InventoryItem Item;
};

// How much power an item gives the player now, and after the next upgrade.
class StatGrowthViewModel : public ItemInfoViewModel {
 public:
  explicit StatGrowthViewModel(Shared::IUser& user) : _user(user) {}

  std::int64_t Power = 0;
  std::optional<std::int64_t> NextPower;  // empty if there is no next upgrade

 protected:
  Awaiter<> ReadItem(const Shared::EquipmentData& equipment);

  Shared::IUser& _user;
  InventoryItemLoader _items;
};

// What the window about a piece of clothing shows. The item's level says how often upgrades have given it a new look.
class EquipmentInfoViewModel : public StatGrowthViewModel {
 public:
  using StatGrowthViewModel::StatGrowthViewModel;

  int CurrentLevel = 0;
  std::optional<int> NextLevel;  // the level at which the item looks different; empty if there is none
  InventoryItem NextItem;
  std::optional<std::int64_t> LackingPower;  // how much power the next upgrade requires; empty if the player has that

  Awaiter<> Setup(const Shared::EquipmentData& equipment);
};

class WeaponInfoViewModel : public StatGrowthViewModel {
 public:
  using StatGrowthViewModel::StatGrowthViewModel;

  std::string RequirementLocalize;  // the name of the base where the next weapon is made; empty if there is none

  Awaiter<> Setup(const Shared::EquipmentData& weapon);
};

struct ItemInfoUIComponent : ViewComponent {
  Ref<InventoryItemUIComponent> ItemIcon, BannerIcon;
  Ref<DataBinding::StateElementBase> CurrentState;  // 1 if the picture is a banner, which is as wide as the window
  Ref<Engine::Localize> ItemName, Description;
  Ref<Engine::Button> CloseButton;

  static void DeclareFields(Framework::Fields<ItemInfoUIComponent> fields);
};

struct StatGrowthUIComponent : ItemInfoUIComponent {
  Ref<Engine::Text> CurrentPower, NextPower;
  Ref<Engine::Object> Growth;  // shown only if there is a next upgrade

  static void DeclareFields(Framework::Fields<StatGrowthUIComponent> fields);
};

struct EquipmentInfoUIComponent : StatGrowthUIComponent {
  Ref<Engine::Text> CurrentLevel, NextLevel;
  Ref<Engine::Object> ItemUpgradePanel;
  Ref<InventoryItemUIComponent> CurrentItemIcon, NextItemIcon;
  // 0 if the player has the power for the next upgrade, 1 if they need more, and 2 if there is no next upgrade.
  Ref<DataBinding::StateElementBase> ActionStateGroup;
  Ref<Engine::Text> NeededPower;

  static void DeclareFields(Framework::Fields<EquipmentInfoUIComponent> fields);
};

struct WeaponInfoUIComponent : StatGrowthUIComponent {
  Ref<Engine::Object> Requirement;
  Ref<Engine::Localize> RequirementLocalize;

  static void DeclareFields(Framework::Fields<WeaponInfoUIComponent> fields);
};

void ShowInWindow(const ItemInfoViewModel& info, ItemInfoUIComponent& window);
void ShowInWindow(const EquipmentInfoViewModel& info, EquipmentInfoUIComponent& window);
void ShowInWindow(const WeaponInfoViewModel& info, WeaponInfoUIComponent& window);

template <class TViewModel, class TComponent>
class ItemWindowView : public ActivationView<TViewModel, TComponent> {
 public:
  using ItemWindowView::ActivationView::ActivationView;

 private:
  void BindViewModel() override {
    this->OnClick(this->Instance().CloseButton, [this] { this->ViewModel().Close(); });
  }
  void Activate() override {
    ShowInWindow(this->ViewModel(), this->Instance());
    ItemWindowView::ActivationView::Activate();
  }
};

template <class TViewModel, class TComponent>
using ItemWindowFactory = ViewFactory<TComponent, TViewModel, ItemWindowView<TViewModel, TComponent>>;

struct ItemInfoViewFactory : ItemWindowFactory<ItemInfoViewModel, ItemInfoUIComponent> {};
struct EquipmentInfoViewFactory : ItemWindowFactory<EquipmentInfoViewModel, EquipmentInfoUIComponent> {};
struct WeaponInfoViewFactory : ItemWindowFactory<WeaponInfoViewModel, WeaponInfoUIComponent> {};

}  // namespace Zendrik::Game

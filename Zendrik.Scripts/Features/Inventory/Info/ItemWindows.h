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

// The windows that the slots open: about a keepsake, about what is worn, and about the weapon. Each is set up before it
// is activated, and shows the values of that moment.
namespace Zendrik::Game {

struct ItemInfoViewModel : ViewModel<> {
  InventoryItem Item;
};

// The power that an item gives. Nothing comes next at the last grade.
class StatGrowthViewModel : public ItemInfoViewModel {
 public:
  explicit StatGrowthViewModel(Shared::IUser& user) : _user(user) {}

  std::int64_t Power = 0;
  std::optional<std::int64_t> NextPower;

 protected:
  Awaiter<> ReadItem(const Shared::EquipmentData& equipment);

  Shared::IUser& _user;
  InventoryItemLoader _items;
};

class EquipmentInfoViewModel : public StatGrowthViewModel {
 public:
  using StatGrowthViewModel::StatGrowthViewModel;

  int CurrentLevel = 0;
  std::optional<int> NextLevel;  // that of the next look
  InventoryItem NextItem;
  std::optional<std::int64_t> LackingPower;  // what the next upgrade asks for, while the player has less

  Awaiter<> Setup(const Shared::EquipmentData& equipment);
};

class WeaponInfoViewModel : public StatGrowthViewModel {
 public:
  using StatGrowthViewModel::StatGrowthViewModel;

  std::string RequirementLocalize;  // the name of the base at which the next weapon is made, if any

  Awaiter<> Setup(const Shared::EquipmentData& weapon);
};

struct ItemInfoUIComponent : ViewComponent {
  Ref<InventoryItemUIComponent> ItemIcon, BannerIcon;
  Ref<DataBinding::StateElementBase> CurrentState;  // 1 for a banner
  Ref<Engine::Localize> ItemName, Description;
  Ref<Engine::Button> CloseButton;

  static void DeclareFields(Framework::Fields<ItemInfoUIComponent> fields);
};

struct StatGrowthUIComponent : ItemInfoUIComponent {
  Ref<Engine::Text> CurrentPower, NextPower;
  Ref<Engine::Object> Growth;

  static void DeclareFields(Framework::Fields<StatGrowthUIComponent> fields);
};

struct EquipmentInfoUIComponent : StatGrowthUIComponent {
  Ref<Engine::Text> CurrentLevel, NextLevel;
  Ref<Engine::Object> ItemUpgradePanel;
  Ref<InventoryItemUIComponent> CurrentItemIcon, NextItemIcon;
  Ref<DataBinding::StateElementBase> ActionStateGroup;  // there is power for the next grade, too little, no next grade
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

#include "Zendrik.Scripts/Features/Inventory/Info/ItemWindows.h"

#include "Engine/Interface/Button.h"
#include "Engine/Interface/Text.h"
#include "Engine/Log/Logger.h"
#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Equipment/WeaponQueries.h"
#include "Orvane.Local.Shared/Requirements/AmountRequirements.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"

namespace Zendrik::Game {
namespace {

const Register<ItemInfoUIComponent, EquipmentInfoUIComponent, WeaponInfoUIComponent> classes;
const Services<ItemInfoViewFactory, EquipmentInfoViewFactory, WeaponInfoViewFactory, ItemInfoViewModel,
               EquipmentInfoViewModel, WeaponInfoViewModel>
    services;

void ShowGrowth(const StatGrowthViewModel& info, StatGrowthUIComponent& window) {
  ShowInWindow(info, window);
  window.CurrentPower->SetText(std::to_string(info.Power));
  window.Growth->SetActive(info.NextPower.has_value());
  window.NextPower->SetText(std::to_string(info.NextPower.value_or(0)));
}

// Returns how much power the next upgrade requires, or nothing if the player has that much.
std::optional<std::int64_t> FindLackingPower(const Shared::EquipmentData& equipment, Shared::IUser& user) {
  const Shared::ActionDescription& upgrade = user.Metadata().Actions.Get(equipment.Grade().UpgradeAction);
  const auto* const requirement = Shared::TryGet<Shared::AmountRequirement>(*upgrade.Requirement);
  if (!requirement || requirement->IsMet(user)) return std::nullopt;
  return requirement->Second->GetLong(user);  // First is the power that the player has, and Second what they need
}

}  // namespace

Awaiter<> StatGrowthViewModel::ReadItem(const Shared::EquipmentData& equipment) {
  // Each upgrade raises the item's grade by 1.
  const auto powerAt = [&](int grade) {
    return Shared::TryGetItemStatAmount(_user, grade, "power", equipment, Engine::Logger::CreateStructuredLogger());
  };
  const int grade = equipment.GradeIndex.Value();
  Power = powerAt(grade).value_or(0);
  NextPower = equipment.IsFinalGrade() ? std::nullopt : powerAt(grade + 1);
  Item = co_await _items.Load(equipment, equipment.GetIntervalIndex());  // the number of its present look
}

Awaiter<> EquipmentInfoViewModel::Setup(const Shared::EquipmentData& equipment) {
  LackingPower = FindLackingPower(equipment, _user);

  // After several upgrades, an item such as a hat gets a new look. The window shows the number of this look as the
  // item's level. A set of hat, jacket, boots and so on may have several looks in a row, and NextLevel is the first
  // look of the next set.
  CurrentLevel = equipment.GetIntervalIndex();
  NextLevel = equipment.Description.TryGetNextUniqueCollectionIndex(equipment.GradeIndex.Value());
  if (NextLevel) NextItem = co_await _items.Load(equipment, *NextLevel);
  co_await ReadItem(equipment);
}

Awaiter<> WeaponInfoViewModel::Setup(const Shared::EquipmentData& weapon) {
  co_await ReadItem(weapon);

  // The player can make the next weapon when they have built enough of a certain base, which the window names. Despite
  // its name, TryGetNextIntervalGradeIndex returns the number of the next weapon. The player begins with weapon 0.
  RequirementLocalize.clear();
  const std::optional<int> nextWeapon = weapon.Description.TryGetNextIntervalGradeIndex(weapon.GradeIndex.Value());
  if (!nextWeapon) co_return;  // the player has the last weapon
  const Shared::BuilderDescription* const base = Shared::TryGetRequirementBuilder(_user, *nextWeapon);
  if (!base) co_return;

  const auto look = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<BuilderViewDescription>(base->Id());
  RequirementLocalize = look->Name;
  ViewDescriptionManager::Release(look);
}

// The picture is either small, or a banner as wide as the window.
void ShowInWindow(const ItemInfoViewModel& info, ItemInfoUIComponent& window) {
  const Ref<InventoryItemUIComponent>& picture = info.Item.IsBanner ? window.BannerIcon : window.ItemIcon;
  picture->Show(info.Item);
  window.CurrentState->SetState(info.Item.IsBanner);
  window.ItemName->SetTerm(info.Item.Name);
  window.Description->SetTerm(info.Item.Description);
}

// Each upgrade brings power, and some also bring the next level, in which the item looks different. After the last
// level, there may be further upgrades: then NextLevel is empty, but NextPower isn't.
void ShowInWindow(const EquipmentInfoViewModel& info, EquipmentInfoUIComponent& window) {
  ShowGrowth(info, window);
  window.CurrentLevel->SetText(std::to_string(info.CurrentLevel) + " lvl");
  window.NextLevel->SetText(std::to_string(info.NextLevel.value_or(0)) + " lvl");
  window.ItemUpgradePanel->SetActive(info.NextLevel.has_value());
  window.CurrentItemIcon->Show(info.Item);
  window.NextItemIcon->Show(info.NextItem);

  // LackingPower is the power that the next upgrade requires, if the player doesn't have it.
  enum UpgradeState { HasPower, LacksPower, IsLastGrade };
  UpgradeState state = info.LackingPower ? LacksPower : HasPower;
  if (!info.NextPower) state = IsLastGrade;
  window.NeededPower->SetText(std::to_string(info.LackingPower.value_or(0)));
  window.ActionStateGroup->SetState(state);
}

// `RequirementLocalize` names the base in which the next weapon is made, if there is one.
void ShowInWindow(const WeaponInfoViewModel& info, WeaponInfoUIComponent& window) {
  ShowGrowth(info, window);
  window.Requirement->SetActive(!info.RequirementLocalize.empty());
  if (window.Requirement->IsActive()) window.RequirementLocalize->SetTerm(info.RequirementLocalize);
}

void ItemInfoUIComponent::DeclareFields(Framework::Fields<ItemInfoUIComponent> fields) {
  using Self = ItemInfoUIComponent;
  Members<&Self::ItemIcon, &Self::BannerIcon, &Self::CurrentState, &Self::ItemName, &Self::Description,
          &Self::CloseButton>()(fields);
}

void StatGrowthUIComponent::DeclareFields(Framework::Fields<StatGrowthUIComponent> fields) {
  using Self = StatGrowthUIComponent;
  Framework::MembersAfter<ItemInfoUIComponent, &Self::CurrentPower, &Self::NextPower, &Self::Growth>()(fields);
}

void EquipmentInfoUIComponent::DeclareFields(Framework::Fields<EquipmentInfoUIComponent> fields) {
  using Self = EquipmentInfoUIComponent;
  Framework::MembersAfter<StatGrowthUIComponent, &Self::CurrentLevel, &Self::NextLevel, &Self::ItemUpgradePanel,
                          &Self::CurrentItemIcon, &Self::NextItemIcon, &Self::ActionStateGroup, &Self::NeededPower>()(
      fields);
}

void WeaponInfoUIComponent::DeclareFields(Framework::Fields<WeaponInfoUIComponent> fields) {
  using Self = WeaponInfoUIComponent;
  Framework::MembersAfter<StatGrowthUIComponent, &Self::Requirement, &Self::RequirementLocalize>()(fields);
}

}  // namespace Zendrik::Game

#include <algorithm>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Equipment/WeaponQueries.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Hud/Badges/NotifyUIPresenter.h"
#include "Zendrik.Scripts/Features/Hud/Badges/Upgrades.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/BottomPanel.h"

namespace Zendrik::Game {

namespace {

template <class T>
bool CanBeUpgraded(const T& thing, Shared::IUser& user) {
  return !thing.IsFinalGrade() && user.Metadata().Actions.Get(thing.Grade().UpgradeAction).Check(user).IsRight();
}

}  // namespace

int CountBaseUpgrades(Shared::IUser& user) {
  if (const Shared::BuildingData* const weapon = Shared::TryGetEquipData(user)) return CanBeUpgraded(*weapon, user);
  const Shared::BuilderDescription* const builder = user.CurrentBuilder().Value();
  if (!builder) return 0;
  return static_cast<int>(std::ranges::count_if(
      builder->Buildings, [&user](const std::string& id) { return CanBeUpgraded(user.GetBuilding(id), user); }));
}

int CountGearUpgrades(Shared::IUser& user) {
  int count = 0;
  for (const auto& [description, item] : user.Equipment())
    count += description.Id() != Shared::WeaponEquipmentId && CanBeUpgraded(item, user);
  return count;
}

bool HasAllUpgrades(Shared::IUser& user) {
  for (const auto& [description, item] : user.Equipment()) {
    if (!item.IsFinalGrade()) return false;
  }
  const Shared::BuilderDescription* const builder = user.CurrentBuilder().Value();
  return builder && Shared::BuilderIsFinalGrade(user, *builder) && !Shared::NextBuilderWaits(user);
}

PowerAdvice AdviceForPower(Shared::IUser& user) {
  if (CountGearUpgrades(user) > 0) return PowerAdvice::Gear;
  if (CountBaseUpgrades(user) > 0) return PowerAdvice::Base;
  return HasAllUpgrades(user) ? PowerAdvice::None : PowerAdvice::Supplies;
}

class ShelterNotifyPresenter : public NotifyUIPresenter {
 public:
  ShelterNotifyPresenter(Shared::IUser& user, IUIFeedbackContext& feedback)
      : NotifyUIPresenter(&BottomPanelUIView::ShelterUINotifyView, user, feedback) {
    Watch(user.GetCounter("tutorial_end_ts"));
    Watch(user.GetCounter("supply"));
    Watch(user.CurrentBuilder());
  }

 private:
  State UpdateNotifyState() override { return {CountBaseUpgrades(UserData)}; }
};

class InventoryNotifyUIPresenter : public NotifyUIPresenter {
 public:
  InventoryNotifyUIPresenter(Shared::IUser& user, IUIFeedbackContext& feedback)
      : NotifyUIPresenter(&BottomPanelUIView::InventoryUINotifyView, user, feedback) {
    Watch(user.GetCounter("tutorial_end_ts"));
    Watch(user.GetCounter("supply"));
    Watch(user.GetStat("power"));
  }

 private:
  State UpdateNotifyState() override { return {CountGearUpgrades(UserData)}; }
};

namespace {

const Services<ShelterNotifyPresenter, InventoryNotifyUIPresenter> services;

}  // namespace

}  // namespace Zendrik::Game

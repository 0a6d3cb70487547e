#include <algorithm>
#include <array>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Consts.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Equipment/WeaponQueries.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Hud/Badges/NotifyUIPresenter.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/BottomPanel.h"

namespace Zendrik::Game {

namespace {

template <class T>
bool CanBeUpgraded(const T& thing, Shared::IUser& user) {
  return !thing.IsFinalGrade() && user.Metadata().Actions.Get(thing.Grade().UpgradeAction).Check(user).IsRight();
}

// Those that can be paid for now.
int CountRepairs(Shared::IUser& user) {
  return static_cast<int>(std::ranges::count_if(std::array{0, 1, 2, 3}, [&user](int chest) {
    return user.Metadata().Actions.Get(Shared::Consts::Actions::GetRepairAction(chest)).Check(user).IsRight();
  }));
}

// Those that can be paid for now. While a weapon waits in the workshop, its alone. The way from a finished base to the
// next is one too.
int CountUpgrades(Shared::IUser& user) {
  if (const Shared::BuildingData* const weapon = Shared::TryGetEquipData(user)) return CanBeUpgraded(*weapon, user);
  if (Shared::NextBuilderWaits(user)) return 1;
  const Shared::BuilderDescription* const builder = user.CurrentBuilder().Value();
  if (!builder) return 0;
  return static_cast<int>(std::ranges::count_if(
      builder->Buildings, [&user](const std::string& id) { return CanBeUpgraded(user.GetBuilding(id), user); }));
}

}  // namespace

// Until what raiders have broken is repaired, nothing else can be done there. A finished base calls until it has led to
// the next.
class ShelterNotifyPresenter : public NotifyUIPresenter {
 public:
  ShelterNotifyPresenter(Shared::IUser& user, IUIFeedbackContext& feedback)
      : NotifyUIPresenter(&BottomPanelUIView::ShelterUINotifyView, user, feedback) {
    Watch(user.GetCounter("tutorial_end_ts"));
    Watch(user.GetCounter("supply"));
    Watch(user.CurrentBuilder());
    Watch(user.RaidChestsDamage());
  }

 private:
  State UpdateNotifyState() override {
    if (UserData.RaidChestsDamage().IsDamaged()) return {CountRepairs(UserData)};
    const bool isFinished = !Shared::TryGetEquipData(UserData) && Shared::NextBuilderWaits(UserData);
    return {CountUpgrades(UserData), isFinished ? NotifyStateTypes::Alarm : NotifyStateTypes::Counter};
  }
};

// The equipment, but for the weapon.
class InventoryNotifyUIPresenter : public NotifyUIPresenter {
 public:
  InventoryNotifyUIPresenter(Shared::IUser& user, IUIFeedbackContext& feedback)
      : NotifyUIPresenter(&BottomPanelUIView::InventoryUINotifyView, user, feedback) {
    Watch(user.GetCounter("tutorial_end_ts"));
    Watch(user.GetCounter("supply"));
    Watch(user.GetStat("power"));
  }

 private:
  State UpdateNotifyState() override {
    int count = 0;
    for (const auto& [description, item] : UserData.Equipment())
      count += description.Id() != Shared::WeaponEquipmentId && CanBeUpgraded(item, UserData);
    return {count};
  }
};

namespace {

const Services<ShelterNotifyPresenter, InventoryNotifyUIPresenter> services;

}  // namespace

}  // namespace Zendrik::Game

#include <algorithm>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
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

}  // namespace

class ShelterNotifyPresenter : public NotifyUIPresenter {
 public:
  ShelterNotifyPresenter(Shared::IUser& user, IUIFeedbackContext& feedback)
      : NotifyUIPresenter(&BottomPanelUIView::ShelterUINotifyView, user, feedback) {
    Watch(user.GetCounter("tutorial_end_ts"));
    Watch(user.GetCounter("supply"));
    Watch(user.CurrentBuilder());
  }

 private:
  State UpdateNotifyState() override {
    if (const Shared::BuildingData* const weapon = Shared::TryGetEquipData(UserData))
      return {CanBeUpgraded(*weapon, UserData)};
    const Shared::BuilderDescription* const builder = UserData.CurrentBuilder().Value();
    if (!builder) return {0};
    return {static_cast<int>(std::ranges::count_if(builder->Buildings, [this](const std::string& id) {
      return CanBeUpgraded(UserData.GetBuilding(id), UserData);
    }))};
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

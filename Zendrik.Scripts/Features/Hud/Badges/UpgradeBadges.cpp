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

// `thing` is a building or a piece of equipment.
template <class T>
bool CanBeUpgraded(const T& thing, Shared::IUser& user) {
  if (thing.IsFinalGrade()) return false;
  return user.Metadata().Actions.Get(thing.Grade().UpgradeAction).Check(user).IsRight();
}

}  // namespace

// The badge on the base's button shows how many buildings the player can build or upgrade.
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
    // If the player can go on building a weapon, the base's button leads to the workshop instead. The badge then says
    // whether there are enough supplies for this weapon.
    const Shared::BuildingData* const weapon = Shared::TryGetEquipData(UserData);
    if (weapon) return {CanBeUpgraded(*weapon, UserData) ? 1 : 0};

    const Shared::BuilderDescription* const builder = UserData.CurrentBuilder().Value();  // the player's base
    if (!builder) return {0};
    const auto count = std::ranges::count_if(builder->Buildings, [this](const std::string& id) {
      return CanBeUpgraded(UserData.GetBuilding(id), UserData);
    });
    return {static_cast<int>(count)};
  }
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
  // The weapon doesn't count, because it is upgraded in the workshop.
  State UpdateNotifyState() override {
    int count = 0;
    for (const auto& [description, item] : UserData.Equipment()) {
      const bool isWeapon = description.Id() == Shared::WeaponEquipmentId;
      if (!isWeapon && CanBeUpgraded(item, UserData)) ++count;
    }
    return {count};
  }
};

namespace {

const Services<ShelterNotifyPresenter, InventoryNotifyUIPresenter> services;

}  // namespace

}  // namespace Zendrik::Game

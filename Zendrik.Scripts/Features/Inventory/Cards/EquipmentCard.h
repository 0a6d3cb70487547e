#pragma once

#include <memory>
#include <optional>

#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Features/Inventory/Items/InventoryItems.h"
#include "Zendrik.Scripts/Interface/ValueViews/ConditionViews.h"

namespace Zendrik::Shared {
struct ActionDescription;
}

namespace Zendrik::Game {

class ShowPromotionUtility;

// Upgrades one item, grade by grade. It shows the look that the item has next, and how far it is from that.
class EquipmentCardViewModel : public ViewModel<> {
 public:
  struct TutorialLock {
    bool IsLocked = false;
    bool LacksPower = false;  // shown while the tutorial lasts, and only where it is true

    bool operator==(const TutorialLock&) const = default;
  };

  EquipmentCardViewModel(Shared::EquipmentData& data, Shared::IUser& user, ShowPromotionUtility& promotion);

  const std::string Type;
  Property<InventoryItem> NextItem;  // the last look, once there is no other
  Property<float> UpgradePercent;
  Property<TutorialLock> IsLockByTutorial;
  // Of the next upgrade, while it is shown. Either is null where there is none.
  Property<std::shared_ptr<IRequirementViewModel>> Requirement;
  Property<std::shared_ptr<IPriceViewModel>> Price;

  Trigger OnUpgradeBegin, OnUpgradeFailure;
  // With whether the item has reached a set.
  Trigger1<bool> OnUpgradeComplete;

  // Offers supplies where only they are lacking.
  void Upgrade();
  // For story lines: locks a card that has reached the interval, and says whether it has.
  bool TryBlock(int counter, int targetIntervalIndex, int lockIdsLength);
  // An upgrade leaves this to its animation.
  void UpdateNextItem();

  bool IsFullyUpgraded() const;
  bool IsFirstGradeIndex() const { return Percent() == 0; }
  bool IsTutorialComplete() const;

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

 private:
  const Shared::ActionDescription& UpgradeAction() const;
  float Percent() const;
  void UpdateAction();
  Awaiter<> ShowProgress();
  Awaiter<> ShowNextItem();

  Shared::EquipmentData& _data;
  Shared::IUser& _user;
  ShowPromotionUtility& _promotion;
  InventoryItemLoader _items;
  std::optional<Shared::SharedDataObserver> _observer;
  Framework::Tasks _progress, _load;
};

}  // namespace Zendrik::Game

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

// A card on which the player upgrades something that they wear, such as their hat. Each upgrade is a grade. After
// several grades, the item gets a new look. The card shows that next look, and how many upgrades are still missing.
class EquipmentCardViewModel : public ViewModel<> {
 public:
  // The tutorial can lock the card, so that the player upgrades other items first.
  struct TutorialLock {
    bool IsLocked = false;
    bool LacksPower = false;  // during the tutorial, the card may say that the player needs more power

    bool operator==(const TutorialLock&) const = default;
  };

  EquipmentCardViewModel(Shared::EquipmentData& data, Shared::IUser& user, ShowPromotionUtility& promotion);

  const std::string Type;            // the id of the item, such as "equipment_hat"
  Property<InventoryItem> NextItem;  // the next look, or the last one if the item has that already
  Property<float> UpgradePercent;    // how much of the way to the next look is done: from 0 to 1
  Property<TutorialLock> IsLockByTutorial;
  // What the next upgrade requires, or null if it doesn't require anything, and all amounts that it costs. Both are
  // empty if there is no next upgrade, or if the card isn't shown.
  Property<std::shared_ptr<IRequirementViewModel>> Requirement;
  Property<std::vector<std::shared_ptr<IPriceViewModel>>> Prices;

  Trigger OnUpgradeBegin, OnUpgradeFailure;
  // Called with true if the item has reached the next set of clothes, and so has a new look.
  Trigger1<bool> OnUpgradeComplete;

  // If the player only lacks supplies, this offers to buy some.
  void Upgrade();
  // Locks the card if its item has reached the look with the index `targetIntervalIndex`, and returns whether it has.
  // The other two parameters only decide whether the locked card says that the player needs more power.
  bool TryBlock(int counter, int targetIntervalIndex, int lockIdsLength);
  // When the item has just got a new look, EquipmentCardView calls this in the middle of its animation, while the
  // picture can't be seen.
  void UpdateNextItem();

  // True if the item has its last look, after which there are no more upgrades.
  bool IsFullyUpgraded() const;
  // True if the item has just got a new look.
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

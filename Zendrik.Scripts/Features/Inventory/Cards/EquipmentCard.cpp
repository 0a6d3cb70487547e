#include "Zendrik.Scripts/Features/Inventory/Cards/EquipmentCard.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterPrice.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Equipment/EquipmentRewards.h"
#include "Orvane.Local.Shared/Requirements/AmountRequirements.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Store/Promotions/ShowPromotionUtility.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {

EquipmentCardViewModel::EquipmentCardViewModel(Shared::EquipmentData& data, Shared::IUser& user,
                                               ShowPromotionUtility& promotion)
    : Type(data.Description.Id()), _data(data), _user(user), _promotion(promotion) {}

const Shared::ActionDescription& EquipmentCardViewModel::UpgradeAction() const {
  return _user.Metadata().Actions.Get(_data.Grade().UpgradeAction);
}

bool EquipmentCardViewModel::IsFullyUpgraded() const {
  return !_data.Description.TryGetNextIntervalGradeIndex(_data.GradeIndex.Value());
}

bool EquipmentCardViewModel::IsTutorialComplete() const {
  return Game::IsTutorialComplete(_user);
}

// Returns how much of the way to the next look is done. If it takes 4 upgrades, this is 0.25 after the first one.
float EquipmentCardViewModel::Percent() const {
  // GradeIndex counts all upgrades that the item has ever had. Leave out those that led to its present look.
  auto grade = static_cast<std::size_t>(_data.GradeIndex.Value());
  for (const Shared::GradesInterval& look : _data.Description.Intervals) {
    const std::size_t gradeCount = look.Grades.size();
    if (grade < gradeCount) return static_cast<float>(grade) / static_cast<float>(gradeCount);
    grade -= gradeCount;
  }
  return 0;  // never reached, because each grade of the item belongs to a look
}

Awaiter<> EquipmentCardViewModel::Activate() {
  UpdateNextItem();  // shows the look that the item gets next
  UpdateAction();    // shows what the next upgrade requires and costs
  _progress.Start(ShowProgress());

  // After each upgrade, shows the next price and the progress. The picture of the next look has to stay for a moment:
  // EquipmentCardView calls UpdateNextItem when an animation hides it.
  _observer.emplace(_data, [this] {
    UpdateAction();
    _progress.Stop();
    _progress.Start(ShowProgress());
  });
  return ViewModel::Activate();
}

Awaiter<> EquipmentCardViewModel::Deactivate() {
  _observer.reset();
  _progress.Stop();
  Requirement.SetValue(nullptr);
  Prices.SetValue({});
  return ViewModel::Deactivate();
}

// Finds out what the next upgrade requires and costs. Both are empty if there is no next upgrade.
void EquipmentCardViewModel::UpdateAction() {
  std::shared_ptr<IRequirementViewModel> requirement;
  std::vector<std::shared_ptr<IPriceViewModel>> prices;
  if (!IsFullyUpgraded()) {
    if (const auto* power = Shared::TryGet<Shared::AmountRequirement>(*UpgradeAction().Requirement)) {
      requirement = RequirementViewModelFactory(_user).Create(*power);
      requirement->Open();  // from now on, it knows whether the player has enough power
    }
    for (const auto* amount : Shared::GetOfType<Shared::CounterPrice>(*UpgradeAction().Price)) {
      prices.push_back(PriceViewModelFactory(_user).Create(*amount));
      prices.back()->Open();  // from now on, it knows whether the player can pay
    }
  }
  Requirement.SetValue(requirement);
  Prices.SetValue(std::move(prices));
}

// After several upgrades (grades), an item gets a new look. The bar on the card shows how far it is on the way there.
Awaiter<> EquipmentCardViewModel::ShowProgress() {
  const bool hasNewLook = IsFirstGradeIndex();  // it hasn't been upgraded since it got its present look
  if (!hasNewLook) {
    UpgradePercent.SetValue(Percent());
    co_return;
  }

  // First show a full bar for a moment, because the way to the present look is complete. Then show an empty bar for the
  // way to the next look.
  UpgradePercent.SetValue(1);
  if (IsFullyUpgraded()) co_return;  // there is no next look, so the bar stays full
  constexpr float secondsFull = 0.2f;
  co_await Engine::Seconds(secondsFull);
  UpgradePercent.SetValue(0);
}

void EquipmentCardViewModel::UpdateNextItem() {
  _load.Stop();
  _load.Start(ShowNextItem());
}

Awaiter<> EquipmentCardViewModel::ShowNextItem() {
  // Several upgrades (grades) share a look. In the code, such a look is an interval of grades.
  const int present = _data.GetIntervalIndex();
  const int next = IsFullyUpgraded() ? present : present + 1;
  NextItem.SetValue(co_await _items.Load(_data, next));

  // Load the look after the next one too, so that the card can show it at once when the item changes. The item may have
  // changed during the wait above, so ask for its present look again.
  const int afterNext = _data.GetIntervalIndex() + 2;
  if (afterNext < std::ssize(_data.Description.Intervals)) co_await _items.Load(_data, afterNext);
}

void EquipmentCardViewModel::Upgrade() {
  if (IsFullyUpgraded()) return;
  OnUpgradeBegin.Call();  // the character turns so that the player can see the item
  const Shared::IMakeResult made = UpgradeAction().Make(_user);
  if (made.IsRight()) {
    // After several upgrades, the item belongs to the next set of clothes, and looks different.
    using SetReached = Shared::EquipmentCollectionSetCompletionReward::Result;
    const bool hasReachedSet = Shared::Exists<SetReached>(*made.AsRight().AwardResult);
    OnUpgradeComplete.Call(hasReachedSet);  // shows the upgrade on the card and on the character
    return;
  }

  OnUpgradeFailure.Call();  // a finger that stays on the card no longer repeats the upgrade

  // If the player has the power, but too few supplies, offer them some for real money.
  const bool isRequirementMet = made.AsLeft().CheckRequirement.IsRight();
  if (isRequirementMet) _promotion.TryShowPromotion(made.AsLeft().CheckPrice);
}

// In the tutorial, a lesson locks the cards of items that have reached a certain look, so that the player upgrades the
// others first. `lockIdsLength` is the number of cards in the lesson. `counter` is 0 if the item had this look before
// the lesson, and 1 if the lesson has waited for it.
bool EquipmentCardViewModel::TryBlock(int counter, int targetIntervalIndex, int lockIdsLength) {
  const bool hasReachedLook = _data.GetIntervalIndex() >= targetIntervalIndex;
  if (!hasReachedLook) return false;

  // Usually, the player now lacks the power for the next upgrade, and the card says so (EquipmentCardView::State). Only
  // a single card that had its look before the lesson says that the tutorial has locked it.
  const bool isOneOfSeveral = lockIdsLength > 1;
  const bool hasWaited = counter == 1;
  const bool maySayLacksPower = isOneOfSeveral || hasWaited;
  IsLockByTutorial.SetValue({.IsLocked = true, .LacksPower = maySayLacksPower});
  return true;
}

}  // namespace Zendrik::Game

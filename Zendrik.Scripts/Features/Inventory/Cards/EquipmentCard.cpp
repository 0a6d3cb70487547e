#include "Zendrik.Scripts/Features/Inventory/Cards/EquipmentCard.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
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

float EquipmentCardViewModel::Percent() const {
  auto grade = static_cast<std::size_t>(_data.GradeIndex.Value());
  for (const Shared::GradesInterval& interval : _data.Description.Intervals) {
    if (grade < interval.Grades.size()) return static_cast<float>(grade) / static_cast<float>(interval.Grades.size());
    grade -= interval.Grades.size();
  }
  return 0;
}

Awaiter<> EquipmentCardViewModel::Activate() {
  UpdateNextItem();
  UpdateAction();
  _progress.Start(ShowProgress());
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
  Price.SetValue(nullptr);
  return ViewModel::Deactivate();
}

void EquipmentCardViewModel::UpdateAction() {
  std::shared_ptr<ConditionViewModel> requirement, price;
  if (!IsFullyUpgraded()) {
    if (const auto* amount = Shared::TryGet<Shared::AmountRequirement>(*UpgradeAction().Requirement)) {
      requirement = RequirementViewModelFactory(_user).Create(*amount);
      requirement->Open();
    }
    price = PriceViewModelFactory(_user).Create(*UpgradeAction().Price);
    price->Open();
  }
  Requirement.SetValue(requirement);
  Price.SetValue(price);
}

// The bar is seen full before it begins anew.
Awaiter<> EquipmentCardViewModel::ShowProgress() {
  UpgradePercent.SetValue(IsFirstGradeIndex() ? 1 : Percent());
  if (!IsFirstGradeIndex() || IsFullyUpgraded()) co_return;
  co_await Engine::Seconds(0.2f);
  UpgradePercent.SetValue(0);
}

void EquipmentCardViewModel::UpdateNextItem() {
  _load.Stop();
  _load.Start(ShowNextItem());
}

Awaiter<> EquipmentCardViewModel::ShowNextItem() {
  NextItem.SetValue(co_await _items.Load(_data, _data.GetIntervalIndex() + !IsFullyUpgraded()));
  // So that the next swap waits for no load.
  const int afterNext = _data.GetIntervalIndex() + 2;
  if (afterNext < std::ssize(_data.Description.Intervals)) co_await _items.Load(_data, afterNext);
}

void EquipmentCardViewModel::Upgrade() {
  if (IsFullyUpgraded()) return;
  OnUpgradeBegin.Call();
  const Shared::IMakeResult made = UpgradeAction().Make(_user);
  if (made.IsRight()) {
    using SetReached = Shared::EquipmentCollectionSetCompletionReward::Result;
    return OnUpgradeComplete.Call(Shared::Exists<SetReached>(*made.AsRight().AwardResult));
  }
  OnUpgradeFailure.Call();
  if (made.AsLeft().CheckRequirement.IsRight()) _promotion.TryShowPromotion(made.AsLeft().CheckPrice);
}

bool EquipmentCardViewModel::TryBlock(int counter, int targetIntervalIndex, int lockIdsLength) {
  if (_data.GetIntervalIndex() < targetIntervalIndex) return false;
  IsLockByTutorial.SetValue({true, lockIdsLength == 1 ? counter == 1 : lockIdsLength > 1 && counter >= 0});
  return true;
}

}  // namespace Zendrik::Game

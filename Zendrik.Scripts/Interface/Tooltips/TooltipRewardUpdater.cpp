/*
 * Decides when a reward tooltip can open and what it shows. Observers publish a reward or null
 * through their Reward property: one derives it from an action that the user can make, another
 * picks from a list of observers. TooltipRewardUpdater listens to one observer and to the property
 * that holds the tooltip. Each change, of the reward, the tooltip or the active flag, leads to
 * UpdateReward, which works out the whole state again.
 */
#include "Zendrik.Scripts/Interface/Tooltips/TooltipRewardUpdater.h"

#include <algorithm>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Observers/Observer.h"

namespace Zendrik::Game {

ActionRewardObserver::ActionRewardObserver(Shared::IUser& user, const Shared::ActionDescription& action)
    : _user(user), _action(action), _requirement(action.Requirement->Observe(user)) {
  // Subscribe before Activate, so that a change reported during activation isn't missed.
  _requirement->OnValueChanged.Subscribe(Framework::On<&ActionRewardObserver::UpdateValue>(this));
  _requirement->Activate();
}

// Defined here because the header only declares StateObserver, and unique_ptr needs the complete
// type to delete it.
ActionRewardObserver::~ActionRewardObserver() = default;

// The tooltip shows the action's reward only while the player can make the action.
void ActionRewardObserver::UpdateValue(bool, bool) {
  // Both arguments are ignored: the action is checked again as a whole, so the result doesn't
  // depend on which values changed.
  const bool canBeMade = !_action.Check(_user).IsLeft();  // Left is an error
  const bool hasReward = canBeMade && _action.Reward != Shared::Reward::Empty();
  Reward.SetValue(hasReward ? _action.Reward.get() : nullptr);
}

FristRewardObserver::FristRewardObserver(std::vector<std::unique_ptr<IRewardObserver>> rewardObservers)
    : _rewardObservers(std::move(rewardObservers)) {
  for (const auto& observer : _rewardObservers)
    observer->Reward.Changed.Subscribe(Framework::On<&FristRewardObserver::OnRewardChanged>(this));
  // The observers may have had rewards before the subscriptions, and Changed wouldn't report
  // those.
  UpdateReward();
}

void FristRewardObserver::UpdateReward() {
  // The order of the list is the priority. With the rewards {null, A, B} the result is A; if the
  // first observer gets C later, it becomes C. With an empty list it is null.
  const auto first =
      std::ranges::find_if(_rewardObservers, [](const auto& observer) { return observer->Reward.Value() != nullptr; });
  Reward.SetValue(first == _rewardObservers.end() ? nullptr : (*first)->Reward.Value());
}

// The subscription is the last member, so _observer and _isActive, which UpdateReward reads, are
// set up before it and destroyed after it.
TooltipRewardUpdater::TooltipRewardUpdater(const TooltipInstancerReactivePropertyAsset& tooltip)
    : _tooltip(tooltip), _tooltips(tooltip.Listen(Framework::On<&TooltipRewardUpdater::OnTooltipChanged>(this))) {
  UpdateReward();
}

void TooltipRewardUpdater::SetIsActive(bool isActive) {
  _isActive = isActive;
  UpdateReward();
}

void TooltipRewardUpdater::SetRewardObserver(std::unique_ptr<IRewardObserver> observer) {
  // The old observer is destroyed here, together with the property that this object had subscribed
  // to. Passing null is allowed, and closes the tooltip.
  _observer = std::move(observer);
  if (_observer) _observer->Reward.Changed.Subscribe(Framework::On<&TooltipRewardUpdater::OnRewardChanged>(this));
  UpdateReward();
}

// Some buttons have a tooltip that says what the player gets for pressing them.
void TooltipRewardUpdater::UpdateReward() {
  TooltipInstancer* const tooltip = _tooltip.Value().Get();
  // Nothing is lost by returning: when the property gets a tooltip, OnTooltipChanged calls this
  // again.
  if (!tooltip) return;
  const Shared::Reward* const reward = _observer ? _observer->Reward.Value() : nullptr;
  auto* const data = tooltip->GetActiveData<RewardTooltipData>();
  if (!data) throw Framework::InvalidCastError();  // this tooltip isn't of a kind that shows a reward
  // Fill in the data before the tooltip may open. Without a reward the old data stays, but the
  // tooltip can't be opened.
  if (reward) data->Initialize(*reward);
  const bool canBeOpened = _isActive && reward;
  tooltip->SetTooltipActiveStatus(canBeOpened);
}

}  // namespace Zendrik::Game

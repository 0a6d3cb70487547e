/*
 * Carries numbers from view models to their badges and adds them up for the menu's button.
 * NotifyView passes a model's properties on to the badge's component. Models with a collector also
 * join the MoreNotifyAggregator in Activate and leave it in Dispose, and the aggregator sums again
 * when one joins, leaves or changes its number.
 */
#include "Zendrik.Scripts/Features/Hud/Badges/NotifyViewModel.h"

#include <algorithm>

#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/States/StateElement.h"

namespace Zendrik::Game {

namespace {

const Register<NotifyUIComponent> classes;
const Services<MoreNotifyAggregator> services;

}  // namespace

void NotifyViewModel::UpdateDataInternal(int value) {
  _amount.SetValue(value);
  // Zero and negative numbers hide the badge, and 1 is the first that shows it.
  _activeState.SetValue(value < 1 ? ActiveStateTypes::Inactive : ActiveStateTypes::Active);
}

NotifyViewModelWithCollector::~NotifyViewModelWithCollector() {
  // The aggregator holds plain pointers, so a model that is destroyed without Dispose must still
  // leave. After Dispose, this finds nothing to remove.
  _moreNotifyAggregator.Remove(*this);
}

Awaiter<> NotifyViewModelWithCollector::Activate() {
  _moreNotifyAggregator.Add(*this);
  return NotifyViewModel::Activate();
}

void NotifyViewModelWithCollector::Dispose() {
  _moreNotifyAggregator.Remove(*this);
  NotifyViewModel::Dispose();
}

void MoreNotifyAggregator::Add(const INotifyViewModelWithCollector& model) {
  const bool isAlreadyAdded = std::ranges::count(_notifyCollection, &model, &Member::Model) > 0;
  if (isAlreadyAdded) return;
  _notifyCollection.push_back(
      {&model, model.CurrentCount().Changed.Listen(On<&MoreNotifyAggregator::OnCountChanged>(this))});
  // The new model may already have a number, which no change would report.
  Recount();
}

void MoreNotifyAggregator::Remove(const INotifyViewModelWithCollector& model) {
  const auto removed = std::erase_if(_notifyCollection, [&](const Member& member) { return member.Model == &model; });
  if (removed > 0) Recount();
}

void MoreNotifyAggregator::Recount() {
  int sum = 0;
  // The sum takes the full amounts: a badge with 120 that shows 99 still adds 120.
  for (const Member& member : _notifyCollection) sum += member.Model->CurrentCount().Value();
  _notifyCounter.SetValue(sum);
}

void NotifyUIComponent::DeclareFields(Framework::Fields<NotifyUIComponent> fields) {
  using Self = NotifyUIComponent;
  Members<&Self::ActiveState, &Self::NotifyState, &Self::CounterText, &Self::MaxNotifyCount>()(fields);
}

// ActiveState says whether the badge is shown, and NotifyState whether it shows a number or an alarm.
void NotifyView::BindViewModel() {
  NotifyUIComponent& badge = Instance();
  Follow(ViewModel().ActiveState(),
         [&badge](ActiveStateTypes state) { badge.ActiveState->SetState(static_cast<int>(state)); });
  Follow(ViewModel().NotifyState(),
         [&badge](NotifyStateTypes state) { badge.NotifyState->SetState(static_cast<int>(state)); });
  Follow(ViewModel().Amount(),
         [&badge](int amount) { badge.CounterText->SetText(std::to_string(std::min(amount, badge.MaxNotifyCount))); });
}

}  // namespace Zendrik::Game

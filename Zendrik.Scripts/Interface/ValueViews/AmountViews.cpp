/*
 * Turns amounts and counters into the text and icon that interface components show. The view
 * models hold these as properties, and the views' BindViewModel connects them to the component's
 * fields. Activate creates an observer that refreshes the text on each update, and Deactivate
 * drops it. AmountViewModel reads an amount for a given user, and CounterAmountViewModel adds an
 * icon to it; CounterViewModel follows a counter directly, with a postfix and a choice of icon
 * size.
 */
#include "Zendrik.Scripts/Interface/ValueViews/AmountViews.h"

#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Orvane.Local.Shared/Counters/CounterAmounts.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {

const Register<AmountUIComponent, CounterAmountUIComponent, CounterUIComponent> classes;

}  // namespace

AmountViewModel::AmountViewModel(const Shared::Amount& amount, Shared::IUser& user) : ViewModel(amount), _user(user) {
  // Gives Amount a text from the start, before Activate has created the observer.
  OnAmountUpdated();
}

AmountViewModel::~AmountViewModel() = default;

void AmountViewModel::OnAmountUpdated() {
  // Writes out the full number, such as "1234567", while CounterViewModel passes its amount
  // through NumberFormatter.
  Amount.SetValue(std::to_string(Model().GetLong(_user)));
}

Awaiter<> AmountViewModel::Activate() {
  _observer = Shared::ObserveAmount(_user, Model());
  // The subscription has to be there before the observer is activated, or an update reported
  // during activation would be missed.
  _observer->OnUpdated.Subscribe(On<&AmountViewModel::OnAmountUpdated>(this));
  _observer->Activate();
  return ViewModel::Activate();
}

Awaiter<> AmountViewModel::Deactivate() {
  // Without the observer the text stays as it is. The next Activate makes a new observer.
  _observer.reset();
  return ViewModel::Deactivate();
}

CounterAmountViewModel::CounterAmountViewModel(const Shared::CounterAmount& amount, Shared::IUser& user)
    : AmountViewModel(amount, user), _counterId(amount.Counter) {}

Awaiter<> CounterAmountViewModel::Activate() {
  // The icon loads in a task of its own, so the awaiter returned below is only that of the base
  // class and doesn't include the load. Until the load ends, Icon keeps its earlier value.
  StartTask(LoadIcon());
  return AmountViewModel::Activate();
}

Awaiter<> CounterAmountViewModel::LoadIcon() {
  Icon.SetValue(co_await LoadCounterIcon(_counterId));
}

void AmountUIComponent::DeclareFields(Framework::Fields<AmountUIComponent> fields) {
  fields("Amount", &AmountUIComponent::Amount);
}

void CounterAmountUIComponent::DeclareFields(Framework::Fields<CounterAmountUIComponent> fields) {
  Framework::MembersAfter<AmountUIComponent, &CounterAmountUIComponent::Icon>()(fields);
}

void CounterUIComponent::DeclareFields(Framework::Fields<CounterUIComponent> fields) {
  Framework::MembersAfter<CounterAmountUIComponent, &CounterUIComponent::IconSize>()(fields);
}

void CounterAmountView::BindViewModel() {
  Follow(ViewModel().Icon, Instance().Icon);
  Follow(ViewModel().Amount, Instance().Amount);
}

CounterViewModel::CounterViewModel(Shared::ICounterData& counter, std::string postfix)
    : ViewModel(counter), _postfix(std::move(postfix)) {
  OnCounterUpdated();
}

CounterViewModel::~CounterViewModel() = default;

void CounterViewModel::OnCounterUpdated() {
  // The postfix comes after the formatted number, so a postfix of "/10" would follow it directly,
  // with no space added.
  Amount.SetValue(NumberFormatter::AsLargeReward(Model().Amount()) + _postfix);
}

void CounterViewModel::ChangeIconSize(IconSizeType size) {
  // Store the size before starting the load, because LoadIcon reads it at its beginning. A load
  // that is still running also compares its own size with this one when it ends.
  _iconSize = size;
  StartTask(LoadIcon());
}

Awaiter<> CounterViewModel::LoadIcon() {
  // If ChangeIconSize is called during the load, this icon has the wrong size.
  const IconSizeType size = _iconSize;
  const Ref<Engine::Sprite> icon = co_await LoadCounterIcon(Model().Description.Id(), size);
  // If the size goes from A to B during a load, the load for A drops its icon, and the one for B
  // sets it, whichever ends first. If the size goes back to A, the first load's icon is right
  // again and is used.
  const bool isStillWanted = size == _iconSize;
  if (isStillWanted) Icon.SetValue(icon);
}

Awaiter<> CounterViewModel::Activate() {
  _observer = std::make_unique<Shared::SharedDataObserver>(Model(), [this] { OnCounterUpdated(); });
  // The counter may have changed since the constructor or the last Deactivate, while no observer
  // was there to report it.
  OnCounterUpdated();
  StartTask(LoadIcon());
  return ViewModel::Activate();
}

Awaiter<> CounterViewModel::Deactivate() {
  // The observer's callback captures this, so it must not outlive the view model.
  _observer.reset();
  return ViewModel::Deactivate();
}

void CounterView::BindViewModel() {
  // The wanted size is a field of the component, so the view model learns it only here. The call
  // starts a load even if the size is the same as before.
  ViewModel().ChangeIconSize(Instance().IconSize);
  Follow(ViewModel().Icon, Instance().Icon);
  Follow(ViewModel().Amount, Instance().Amount);
}

}  // namespace Zendrik::Game

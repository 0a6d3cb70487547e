/*
 * Turns a price or a requirement into a live part of a screen. The view model factories choose a
 * view model by the kind of price or requirement, and the view factories then choose a view by the
 * kind of view model. ConditionViewModel keeps a check and an observer: when the observer reports
 * a change, OnUpdated runs the check again and writes State. Derived view models add what the
 * player reads, which is a formatted price with its icon, or one side of a comparison.
 */
#include "Zendrik.Scripts/Interface/ValueViews/ConditionViews.h"

#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Counters/CounterAmounts.h"
#include "Orvane.Local.Shared/Counters/CounterPrice.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Requirements/AmountRequirements.h"
#include "Orvane.Local.Shared/Requirements/LogicRequirements.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {

const Register<PriceUIComponent, AmountRequirementUIComponent> classes;
const Services<PriceViewModelFactory, RequirementViewModelFactory, PriceViewFactory, RequirementViewFactory> services;

// A template that gives a requirement the wrong kind of component fails here, with a clear error,
// before a view is made.
template <class T>
T& ComponentAs(Engine::Component& component) {
  T* const found = dynamic_cast<T*>(&component);
  if (!found) throw Framework::ArgumentError("Component has another type");
  return *found;
}

struct CounterPriceView : View<CounterPriceViewModel, PriceUIComponent> {
  using View::View;

  void BindViewModel() override {
    Follow(ViewModel().Amount, Instance().Amount);
    Follow(ViewModel().Icon, Instance().Icon);
    // A template without EnoughState still shows its number and icon.
    Follow(ViewModel().State, [this](bool isEnough) {
      if (Instance().EnoughState) Instance().EnoughState->SetState(isEnough ? 1 : 0);
    });
  }
};

struct AmountRequirementView : View<AmountRequirementViewModel, AmountRequirementUIComponent> {
  using View::View;

  // If the amount belongs to a counter, such as energy, the view may also have an icon.
  void BindViewModel() override {
    // The icon needs both a view model that loads one and a component with a place for it.
    // Otherwise only the number is bound.
    auto* const counter = dynamic_cast<CounterAmountViewModel*>(&ViewModel().TargetAmount());
    auto* const withIcon = dynamic_cast<CounterAmountUIComponent*>(Instance().Amount.Get());
    if (counter && withIcon) {
      AddView<CounterAmountView>(*counter, *withIcon);
    } else {
      AddView<AmountView>(ViewModel().TargetAmount(), *Instance().Amount);
    }
  }
};

}  // namespace

// The check keeps references to the price and the user, so both must outlive this view model.
ConditionViewModel::ConditionViewModel(const Shared::Price& price, Shared::IUser& user)
    : _holds([&] { return price.Check(user).IsRight(); }), _observer(price.Observe(user)) {
  // State has its value before Activate, so a view can be bound earlier.
  State.SetValue(_holds());
  _observer->OnUpdated.Subscribe(On<&ConditionViewModel::OnUpdated>(this));
}

ConditionViewModel::ConditionViewModel(const Shared::Requirement& requirement, Shared::IUser& user)
    : _holds([&] { return requirement.IsMet(user); }), _observer(requirement.Observe(user)) {
  State.SetValue(_holds());
  _observer->OnUpdated.Subscribe(On<&ConditionViewModel::OnUpdated>(this));
}

// The header only declares StateObserver, and deleting the observer needs the whole class, so the
// destructor is defined here.
ConditionViewModel::~ConditionViewModel() = default;

Awaiter<> ConditionViewModel::Activate() {
  _observer->Activate();
  // The player's state may have changed since the constructor or the last Deactivate, so
  // everything is read again. The call is virtual and also renews the text of a price.
  OnUpdated();
  return ViewModel::Activate();
}

Awaiter<> ConditionViewModel::Deactivate() {
  _observer->Deactivate();
  return ViewModel::Deactivate();
}

CounterPriceViewModel::CounterPriceViewModel(const Shared::CounterPrice& price, Shared::IUser& user)
    : ConditionViewModel(price, user), _price(price), _user(user) {
  // While the base constructor runs, a virtual call can't reach this class, so the base sets only
  // State. This call fills in Amount.
  CounterPriceViewModel::OnUpdated();
}

void CounterPriceViewModel::OnUpdated() {
  ConditionViewModel::OnUpdated();
  // AsPrice rounds up, so that the text doesn't promise too low a price: 12,345 becomes 12,400 and
  // is shown as "12.4K".
  Amount.SetValue(NumberFormatter::AsPrice(_price.Amount->GetLong(_user)));
}

Awaiter<> CounterPriceViewModel::Activate() {
  // The load isn't awaited here, so the number needn't wait for the icon.
  StartTask(LoadIcon());
  return ConditionViewModel::Activate();
}

Awaiter<> CounterPriceViewModel::LoadIcon() {
  Icon.SetValue(co_await LoadCounterIcon(_price.Counter));
}

// A requirement compares two amounts, as in "level >= 5", and the player sees one of them.
AmountRequirementViewModel::AmountRequirementViewModel(const Shared::AmountRequirement& requirement,
                                                       Shared::IUser& user, TargetAmountRequirement target)
    : ConditionViewModel(requirement, user) {
  const bool isFirst = target == TargetAmountRequirement::First;
  // With the default target, "level >= 5" shows the 5. The chosen side must not be null, because
  // it is dereferenced below.
  const Shared::Amount* const amount = isFirst ? requirement.First.get() : requirement.Second.get();
  if (const auto* const counter = dynamic_cast<const Shared::CounterAmount*>(amount)) {
    _targetAmount = std::make_unique<CounterAmountViewModel>(*counter, user);
  } else {
    _targetAmount = std::make_unique<LongAmountViewModel>(*amount, user);
  }
}

Awaiter<> AmountRequirementViewModel::Activate() {
  // The shown amount is a view model of its own, which the base class doesn't know, so it has to
  // be opened and closed along with this one.
  _targetAmount->Open();
  return ConditionViewModel::Activate();
}

Awaiter<> AmountRequirementViewModel::Deactivate() {
  _targetAmount->Close();
  return ConditionViewModel::Deactivate();
}

void PriceUIComponent::DeclareFields(Framework::Fields<PriceUIComponent> fields) {
  Framework::MembersAfter<CounterAmountUIComponent, &PriceUIComponent::EnoughState>()(fields);
}

void AmountRequirementUIComponent::DeclareFields(Framework::Fields<AmountRequirementUIComponent> fields) {
  fields("Amount", &AmountRequirementUIComponent::Amount);
}

// The result keeps references to the price and the user.
std::unique_ptr<IPriceViewModel> PriceViewModelFactory::Create(const Shared::Price& price) const {
  const auto* const counter = dynamic_cast<const Shared::CounterPrice*>(&price);
  if (!counter) throw Framework::ArgumentRangeError("price");
  return std::make_unique<CounterPriceViewModel>(*counter, _user);
}

std::unique_ptr<IRequirementViewModel> RequirementViewModelFactory::Create(
    const Shared::Requirement& requirement) const {
  if (const auto* const amount = dynamic_cast<const Shared::AmountRequirement*>(&requirement)) {
    return std::make_unique<AmountRequirementViewModel>(*amount, _user);
  }

  // The only other requirement with a view model is the TrueRequirement, which is always met.
  const bool isAlwaysMet = dynamic_cast<const Shared::TrueRequirement*>(&requirement) != nullptr;
  if (!isAlwaysMet) throw Framework::ArgumentRangeError("requirement");
  return std::make_unique<TrueRequirementViewModel>(requirement, _user);
}

std::unique_ptr<ViewBase> PriceViewFactory::Create(IPriceViewModel& viewModel, PriceUIComponent& component) const {
  // IPriceViewModel and IRequirementViewModel are names for the same class, so the compiler
  // accepts a requirement's view model here. Only this cast tells them apart.
  auto* const counter = dynamic_cast<CounterPriceViewModel*>(&viewModel);
  if (!counter) throw Framework::ArgumentRangeError("viewModel");
  return MakeView<CounterPriceView>(*counter, component);
}

std::unique_ptr<ViewBase> RequirementViewFactory::Create(IRequirementViewModel& viewModel,
                                                         RequirementUIComponent& component) const {
  // The view model of a TrueRequirement is a plain ConditionViewModel, so it has no view and ends
  // in this error.
  auto* const amount = dynamic_cast<AmountRequirementViewModel*>(&viewModel);
  if (!amount) throw Framework::ArgumentRangeError("viewModel");
  return MakeView<AmountRequirementView>(*amount, ComponentAs<AmountRequirementUIComponent>(component));
}

}  // namespace Zendrik::Game

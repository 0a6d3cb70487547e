#pragma once

#include <memory>

#include "Zendrik.Scripts/Interface/ValueViews/AmountViews.h"

namespace DataBinding {
class StateGroup;
}
namespace Zendrik::Shared {
struct AmountRequirement;
struct CounterPrice;
struct Price;
struct Requirement;
class StateObserver;
}  // namespace Zendrik::Shared

// Parts of screens that show what an action costs (a price), or what it requires. The factories at the end choose the
// right classes for a price or a requirement. They throw an ArgumentRangeError for kinds that no screen can show yet.
namespace Zendrik::Game {

// `State` is true as long as the player can pay the price or meets the requirement.
class ConditionViewModel : public ViewModel<> {
 public:
  ConditionViewModel(const Shared::Price& price, Shared::IUser& user);
  ConditionViewModel(const Shared::Requirement& requirement, Shared::IUser& user);
  ~ConditionViewModel() override;

  Property<bool> State;

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

 protected:
  virtual void OnUpdated() { State.SetValue(_holds()); }

 private:
  std::function<bool()> _holds;
  std::unique_ptr<Shared::StateObserver> _observer;
};
using IPriceViewModel = ConditionViewModel;
using IRequirementViewModel = ConditionViewModel;
using TrueRequirementViewModel = ConditionViewModel;

// Shows a price that is paid from a counter, such as 100 supplies.
class CounterPriceViewModel : public ConditionViewModel {
 public:
  CounterPriceViewModel(const Shared::CounterPrice& price, Shared::IUser& user);

  Property<std::string> Amount;
  Property<Ref<Engine::Sprite>> Icon;

  Awaiter<> Activate() override;

 private:
  void OnUpdated() override;
  Awaiter<> LoadIcon();

  const Shared::CounterPrice& _price;
  Shared::IUser& _user;
};

// A requirement compares two amounts, of which one is shown.
enum class TargetAmountRequirement { First, Second };

class AmountRequirementViewModel : public ConditionViewModel {
 public:
  // In the requirement "level >= 5", the second amount is 5.
  AmountRequirementViewModel(const Shared::AmountRequirement& requirement, Shared::IUser& user,
                             TargetAmountRequirement target = TargetAmountRequirement::Second);

  AmountViewModel& TargetAmount() const { return *_targetAmount; }

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

 private:
  std::unique_ptr<AmountViewModel> _targetAmount;
};

struct PriceUIComponent : CounterAmountUIComponent {
  Ref<DataBinding::StateGroup> EnoughState;  // in state 1 if the player can pay, otherwise in state 0; may be missing

  static void DeclareFields(Framework::Fields<PriceUIComponent> fields);
};

struct RequirementUIComponent : ViewComponent {};
struct AmountRequirementUIComponent : RequirementUIComponent {
  Ref<AmountUIComponent> Amount;

  static void DeclareFields(Framework::Fields<AmountRequirementUIComponent> fields);
};

class PriceViewModelFactory {
 public:
  explicit PriceViewModelFactory(Shared::IUser& user) : _user(user) {}
  std::unique_ptr<IPriceViewModel> Create(const Shared::Price& price) const;

 private:
  Shared::IUser& _user;
};

class RequirementViewModelFactory {
 public:
  explicit RequirementViewModelFactory(Shared::IUser& user) : _user(user) {}
  std::unique_ptr<IRequirementViewModel> Create(const Shared::Requirement& requirement) const;

 private:
  Shared::IUser& _user;
};

struct PriceViewFactory {
  std::unique_ptr<ViewBase> Create(IPriceViewModel& viewModel, PriceUIComponent& component) const;
};
struct RequirementViewFactory {
  std::unique_ptr<ViewBase> Create(IRequirementViewModel& viewModel, RequirementUIComponent& component) const;
};

}  // namespace Zendrik::Game

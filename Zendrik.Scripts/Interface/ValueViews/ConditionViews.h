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

// What an action costs and what it asks for, as parts of a screen. The factories throw for kinds that have no view.
namespace Zendrik::Game {

// Follows, while it is shown, whether a price can be paid or a requirement is met.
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

enum class TargetAmountRequirement { First, Second };

class AmountRequirementViewModel : public ConditionViewModel {
 public:
  // The side that is shown has to be a counter or a whole number.
  AmountRequirementViewModel(const Shared::AmountRequirement& requirement, Shared::IUser& user,
                             TargetAmountRequirement target = TargetAmountRequirement::Second);

  AmountViewModel& TargetAmount() const { return *_targetAmount; }

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

 private:
  std::unique_ptr<AmountViewModel> _targetAmount;
};

struct PriceUIComponent : CounterAmountUIComponent {
  Ref<DataBinding::StateGroup> EnoughState;  // 1 when the player has enough; may be left out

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

// Their views are bound.
struct PriceViewFactory {
  std::unique_ptr<ViewBase> Create(IPriceViewModel& viewModel, PriceUIComponent& component) const;
};
struct RequirementViewFactory {
  std::unique_ptr<ViewBase> Create(IRequirementViewModel& viewModel, RequirementUIComponent& component) const;
};

}  // namespace Zendrik::Game

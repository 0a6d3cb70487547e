#pragma once

#include <memory>
#include <optional>
#include <string>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/Icons.h"
#include "Zendrik.Scripts/Interface/Views/View.h"

namespace Zendrik::Shared {
struct Amount;
struct CounterAmount;
class Observer;
class SharedDataObserver;
}  // namespace Zendrik::Shared

// Parts of screens that show a number: an amount from the game's configuration, such as a price, or one of the player's
// counters, such as energy. While such a part is shown, it changes with the player's state. Each has a view model, a
// component, and a view that joins the two (Views/View.h). The templates are in Content/Interface/Values.set.json.
namespace Zendrik::Game {

class AmountViewModel : public ViewModel<const Shared::Amount&> {
 public:
  AmountViewModel(const Shared::Amount& amount, Shared::IUser& user);
  ~AmountViewModel() override;

  Property<std::string> Amount;

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

 private:
  void OnAmountUpdated();

  Shared::IUser& _user;
  std::unique_ptr<Shared::Observer> _observer;
};
using LongAmountViewModel = AmountViewModel;

class CounterAmountViewModel : public AmountViewModel {
 public:
  CounterAmountViewModel(const Shared::CounterAmount& amount, Shared::IUser& user);

  Property<Ref<Engine::Sprite>> Icon;

  Awaiter<> Activate() override;

 private:
  Awaiter<> LoadIcon();

  const std::string& _counterId;
};

struct AmountUIComponent : ViewComponent {
  Ref<Engine::Text> Amount;

  static void DeclareFields(Framework::Fields<AmountUIComponent> fields);
};
struct CounterAmountUIComponent : AmountUIComponent {
  Ref<Engine::Image> Icon;

  static void DeclareFields(Framework::Fields<CounterAmountUIComponent> fields);
};

struct AmountView : View<AmountViewModel, AmountUIComponent> {
  using View::View;
  void BindViewModel() override { Follow(ViewModel().Amount, Instance().Amount); }
};
struct CounterAmountView : View<CounterAmountViewModel, CounterAmountUIComponent> {
  using View::View;
  void BindViewModel() override;
};

// Large numbers are not shortened.
class CounterViewModel : public ViewModel<Shared::ICounterData&> {
 public:
  explicit CounterViewModel(Shared::ICounterData& counter, std::string postfix = {});
  ~CounterViewModel() override;

  Property<std::string> Amount;
  Property<Ref<Engine::Sprite>> Icon;

  void ChangeIconSize(IconSizeType size);
  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

 private:
  void OnCounterUpdated();
  Awaiter<> LoadIcon();

  std::string _postfix;
  IconSizeType _iconSize = IconSizeType::Medium;
  std::unique_ptr<Shared::SharedDataObserver> _observer;
};
using CounterWithPostfixViewModel = CounterViewModel;

struct CounterUIComponent : CounterAmountUIComponent {
  IconSizeType IconSize = IconSizeType::Medium;

  static void DeclareFields(Framework::Fields<CounterUIComponent> fields);
};

struct CounterView : View<CounterViewModel, CounterUIComponent> {
  using View::View;
  void BindViewModel() override;
};

}  // namespace Zendrik::Game

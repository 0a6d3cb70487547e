#pragma once

#include <cstdint>
#include <vector>

#include "Zendrik.Scripts/Interface/Views/View.h"

namespace DataBinding {
class StateElementBase;
}

// Badges are small circles with a number, for example on the buttons in the menu. Their template is "NotifyBadge". This
// badge shows the number 3 on the button of the album:
//
//   struct AlbumNotifyViewModel : NotifyViewModelWithCollector {
//     void UpdateData() override { UpdateDataInternal(3); }
//   };
//   AddView<NotifyView>(badge, *Instance().AlbumBadge);
namespace Zendrik::Game {

enum class ActiveStateTypes : std::uint8_t { Active, Inactive };
enum class NotifyStateTypes : std::uint8_t { Counter, Alarm };

class NotifyViewModel : public ViewModel<> {
 public:
  const Property<ActiveStateTypes>& ActiveState() const { return _activeState; }
  const Property<NotifyStateTypes>& NotifyState() const { return _notifyState; }
  const Property<int>& Amount() const { return _amount; }

 protected:
  // The badge is shown if the number is at least 1.
  virtual void UpdateDataInternal(int value);

  Property<ActiveStateTypes> _activeState{ActiveStateTypes::Inactive};
  Property<NotifyStateTypes> _notifyState{NotifyStateTypes::Counter};
  Property<int> _amount;
};
using INotifyViewModel = NotifyViewModel;

class MoreNotifyAggregator;

// A badge on a button in the menu.
class NotifyViewModelWithCollector : public NotifyViewModel {
 public:
  explicit NotifyViewModelWithCollector(MoreNotifyAggregator& aggregator) : _moreNotifyAggregator(aggregator) {}
  ~NotifyViewModelWithCollector() override;

  const Property<int>& CurrentCount() const { return _amount; }
  // Calls UpdateDataInternal with the present number.
  virtual void UpdateData() {}

  Awaiter<> Activate() override;
  void Dispose() override;

 private:
  MoreNotifyAggregator& _moreNotifyAggregator;
};
using INotifyViewModelWithCollector = NotifyViewModelWithCollector;

// Nothing uses these two names.
using ClanNotifyViewModel = NotifyViewModelWithCollector;
using RatingNotifyViewModel = NotifyViewModelWithCollector;

// Adds up the numbers on the badges in the menu. The button that opens the menu shows the sum.
class MoreNotifyAggregator {
 public:
  const Property<int>& NotifyCounter() const { return _notifyCounter; }

  // A badge that is added twice counts once.
  void Add(const INotifyViewModelWithCollector& model);
  void Remove(const INotifyViewModelWithCollector& model);

 private:
  struct Member {
    const INotifyViewModelWithCollector* Model;
    Subscription Changes;
  };

  void OnCountChanged(const int&, const int&) { Recount(); }
  void Recount();

  std::vector<Member> _notifyCollection;
  Property<int> _notifyCounter;
};

struct NotifyUIComponent : ViewComponent {
  Ref<DataBinding::StateElementBase> ActiveState, NotifyState;
  Ref<Engine::Text> CounterText;
  int MaxNotifyCount = 99;  // higher numbers are shown as this one

  static void DeclareFields(Framework::Fields<NotifyUIComponent> fields);
};

struct NotifyView : View<INotifyViewModel, NotifyUIComponent> {
  using View::View;
  void BindViewModel() override;
};

}  // namespace Zendrik::Game

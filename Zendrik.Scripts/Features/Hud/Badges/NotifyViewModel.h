#pragma once

#include <cstdint>
#include <vector>

#include "Zendrik.Scripts/Interface/Views/View.h"

namespace DataBinding {
class StateElementBase;
}

// The badges of reactive screens: those of the menu's entries, and the shop button's. Their template is "NotifyBadge".
//
//   struct AlbumNotifyViewModel : NotifyViewModelWithCollector { void UpdateData() override { UpdateDataInternal(3); }
//   }; AddView<NotifyView>(badge, *Instance().AlbumBadge);
namespace Zendrik::Game {

enum class ActiveStateTypes : std::uint8_t { Active, Inactive };
enum class NotifyStateTypes : std::uint8_t { Counter, Alarm };

class NotifyViewModel : public ViewModel<> {
 public:
  const Property<ActiveStateTypes>& ActiveState() const { return _activeState; }
  const Property<NotifyStateTypes>& NotifyState() const { return _notifyState; }
  const Property<int>& Amount() const { return _amount; }

 protected:
  // It is shown from 1 on.
  virtual void UpdateDataInternal(int value);

  Property<ActiveStateTypes> _activeState{ActiveStateTypes::Inactive};
  Property<NotifyStateTypes> _notifyState{NotifyStateTypes::Counter};
  Property<int> _amount;
};
using INotifyViewModel = NotifyViewModel;

class MoreNotifyAggregator;

// Counts towards the badge of the menu's button, from its first activation until it is disposed or destroyed.
class NotifyViewModelWithCollector : public NotifyViewModel {
 public:
  explicit NotifyViewModelWithCollector(MoreNotifyAggregator& aggregator) : _moreNotifyAggregator(aggregator) {}
  ~NotifyViewModelWithCollector() override;

  const Property<int>& CurrentCount() const { return _amount; }
  // Counts again.
  virtual void UpdateData() {}

  Awaiter<> Activate() override;
  void Dispose() override;

 private:
  MoreNotifyAggregator& _moreNotifyAggregator;
};
using INotifyViewModelWithCollector = NotifyViewModelWithCollector;

// Nothing waits behind these two.
using ClanNotifyViewModel = NotifyViewModelWithCollector;
using RatingNotifyViewModel = NotifyViewModelWithCollector;

// The sum of the menu's badges. A service of the session, which outlives its members.
class MoreNotifyAggregator {
 public:
  const Property<int>& NotifyCounter() const { return _notifyCounter; }

  // Nothing happens to one that is a member already, or to one that is none.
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
  int MaxNotifyCount = 99;

  static void DeclareFields(Framework::Fields<NotifyUIComponent> fields);
};

struct NotifyView : View<INotifyViewModel, NotifyUIComponent> {
  using View::View;
  void BindViewModel() override;
};

}  // namespace Zendrik::Game

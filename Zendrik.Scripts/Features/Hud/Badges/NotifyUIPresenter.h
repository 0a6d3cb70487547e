#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Features/Hud/Badges/NotifyViewModel.h"
#include "Zendrik.Scripts/Interface/Presenters/UIViewPresenter.h"

namespace Engine {
class Animation;
}
namespace Framework::Replication {
class IData;
}
namespace Zendrik::Shared {
class Observer;
}

// The badges of the bottom panel's buttons. Their template is "PanelBadge".
namespace Zendrik::Game {

struct BottomPanelUIView;
struct IUIFeedbackContext;

struct PanelUINotifyView : UIView {
  using NotifyType = NotifyStateTypes;

  std::string RequirementAction;  // whose requirement says whether the feature behind the button is open
  Ref<DataBinding::StateElementBase> ActiveState, NotifyState;
  Ref<Engine::Text> CounterText;
  Ref<Engine::Animation> ShowAnimation;  // may be left out

  // The content stays hidden while the feature is shut.
  void SetActiveState(bool enable, Shared::IUser& user) const;

  static void DeclareFields(Framework::Fields<PanelUINotifyView> fields);
};

// Counts again at the end of a frame in which something has changed, but not while rewards are being shown.
class NotifyUIPresenter : public UIViewPresenter<PanelUINotifyView>, public IAvailableForPopupView {
 public:
  using Place = Ref<PanelUINotifyView> BottomPanelUIView::*;

  NotifyUIPresenter(Place place, Shared::IUser& user, IUIFeedbackContext& feedback);
  ~NotifyUIPresenter() override;

  // Of its view in the bottom panel, which hands that to every badge that has a row.
  const Place ViewPlace;

 protected:
  struct State {
    int Count = 0;
    NotifyStateTypes Type = NotifyStateTypes::Counter;
  };

  virtual State UpdateNotifyState() = 0;
  void SetDirty();
  // Any change of it makes the badge dirty.
  void Watch(Framework::Replication::IData& data);
  void OnSetView() override;
  void OnDispose() override;

  Shared::IUser& UserData;

 private:
  void OnLateUpdateAction();

  IUIFeedbackContext& _uiFeedbackContext;
  std::vector<std::unique_ptr<Shared::Observer>> _observers;
  Subscription _lateUpdate;
  bool _isDirty = false;
};

// The sum of the menu's badges.
class MoreNotifyUIPresenter : public NotifyUIPresenter {
 public:
  MoreNotifyUIPresenter(MoreNotifyAggregator& aggregator, Shared::IUser& user, IUIFeedbackContext& feedback);

 private:
  State UpdateNotifyState() override { return {_moreNotifyAggregator.NotifyCounter().Value()}; }

  MoreNotifyAggregator& _moreNotifyAggregator;
};

}  // namespace Zendrik::Game

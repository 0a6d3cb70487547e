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

// The badges on the buttons of the bottom panel: small circles with a number. Their template is "PanelBadge".
namespace Zendrik::Game {

struct BottomPanelUIView;
struct IUIFeedbackContext;

struct PanelUINotifyView : UIView {
  using NotifyType = NotifyStateTypes;

  std::string RequirementAction;  // the feature is open if this action's requirement is met
  Ref<DataBinding::StateElementBase> ActiveState, NotifyState;
  Ref<Engine::Text> CounterText;
  Ref<Engine::Animation> ShowAnimation;  // optional

  // The badge stays hidden as long as the feature behind the button isn't open.
  void SetActiveState(bool enable, Shared::IUser& user) const;

  static void DeclareFields(Framework::Fields<PanelUINotifyView> fields);
};

// A badge that shows how many things the player can do behind a button. While rewards are being shown, it isn't
// updated.
class NotifyUIPresenter : public UIViewPresenter<PanelUINotifyView>, public IAvailableForPopupView {
 public:
  using Place = Ref<PanelUINotifyView> BottomPanelUIView::*;

  NotifyUIPresenter(Place place, Shared::IUser& user, IUIFeedbackContext& feedback);
  ~NotifyUIPresenter() override;

  const Place ViewPlace;  // such as &BottomPanelUIView::InventoryUINotifyView

 protected:
  struct State {
    int Count = 0;
    NotifyStateTypes Type = NotifyStateTypes::Counter;
  };

  // The badge is hidden if the count is 0.
  virtual State UpdateNotifyState() = 0;
  // Updates the badge at the end of this frame.
  void SetDirty();
  // From now on, the badge is updated whenever this data changes.
  void Watch(Framework::Replication::IData& data);
  void OnSetView() override;
  void OnDispose() override;

  Shared::IUser& UserData;

 private:
  void OnLateUpdateAction();
  void ShowState(const State& state, const PanelUINotifyView& view);

  IUIFeedbackContext& _uiFeedbackContext;
  std::vector<std::unique_ptr<Shared::Observer>> _observers;
  Subscription _lateUpdate;
  bool _isDirty = false;
};

// The badge on the menu's button shows the sum of all badges in the menu.
class MoreNotifyUIPresenter : public NotifyUIPresenter {
 public:
  MoreNotifyUIPresenter(MoreNotifyAggregator& aggregator, Shared::IUser& user, IUIFeedbackContext& feedback);

 private:
  State UpdateNotifyState() override { return {_moreNotifyAggregator.NotifyCounter().Value()}; }

  MoreNotifyAggregator& _moreNotifyAggregator;
};

}  // namespace Zendrik::Game

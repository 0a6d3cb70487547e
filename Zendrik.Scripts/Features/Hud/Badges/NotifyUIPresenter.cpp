/*
 * Gathers changes to the data behind the bottom panel's badges, so that several changes before a
 * late update lead to one count. A change only marks the presenter as dirty through SetDirty.
 * OnLateUpdateAction later asks the subclass for its number and writes it to the view, which
 * itself checks whether the player may use the feature.
 */
#include "Zendrik.Scripts/Features/Hud/Badges/NotifyUIPresenter.h"

#include "Engine/Animation/Animation.h"
#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Application/GameManager.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/BottomPanel.h"
#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"

namespace Zendrik::Game {

namespace {

const Register<PanelUINotifyView> classes;
const Services<MoreNotifyUIPresenter> services;

}  // namespace

void PanelUINotifyView::SetActiveState(bool enable, Shared::IUser& user) const {
  constexpr int Shown = 0, Hidden = 1;
  // The requirement is looked up only if `enable` is true, so hiding a badge, as OnSetView does,
  // needs no valid RequirementAction.
  const auto canUseFeature = [&] { return user.Metadata().Actions.Get(RequirementAction).Requirement->IsMet(user); };
  const bool isShown = enable && canUseFeature();
  // This must be read before SetState overwrites it. The clip plays only when the badge appears: a
  // count that goes from 0 to 2 starts it, but from 2 to 3 doesn't.
  const bool wasShown = ActiveState->State() == Shown;
  ActiveState->SetState(isShown ? Shown : Hidden);

  const bool hasAppeared = isShown && !wasShown;
  if (hasAppeared && ShowAnimation) {
    ShowAnimation->Stop();
    ShowAnimation->Play();
  }
}

void PanelUINotifyView::DeclareFields(Framework::Fields<PanelUINotifyView> fields) {
  using Self = PanelUINotifyView;
  Members<&Self::RequirementAction, &Self::ActiveState, &Self::NotifyState, &Self::CounterText, &Self::ShowAnimation>()(
      fields);
}

NotifyUIPresenter::NotifyUIPresenter(Place place, Shared::IUser& user, IUIFeedbackContext& feedback)
    : ViewPlace(place), UserData(user), _uiFeedbackContext(feedback) {}

// The destructor is defined here because the header only declares Observer, and the unique_ptrs
// need the complete type to delete it.
NotifyUIPresenter::~NotifyUIPresenter() = default;

// The badge stays hidden until UpdateNotifyState has counted its number.
void NotifyUIPresenter::OnSetView() {
  View()->SetActiveState(/*enable=*/false, UserData);
  HideView(/*useAnimation=*/false);
  SetDirty();
}

void NotifyUIPresenter::OnDispose() {
  _observers.clear();
  _lateUpdate = {};
  UIViewPresenter::OnDispose();
}

void NotifyUIPresenter::Watch(Framework::Replication::IData& data) {
  // The observer is held by pointer, so it stays at its address when the vector grows.
  Shared::Observer& observer = *_observers.emplace_back(std::make_unique<Shared::Observer>());
  observer.AddDependedData(data).Activate();
  observer.OnUpdated.Subscribe(On<&NotifyUIPresenter::SetDirty>(this));
}

void NotifyUIPresenter::SetDirty() {
  GameManager* const game = GameManager::Instance();
  // Without a view the request is dropped, and OnSetView makes its own once there is one. If an
  // update is already pending, its subscription is enough.
  if (!game || !View() || _isDirty) return;
  _isDirty = true;
  _lateUpdate = game->OnLateUpdate.Listen(On<&NotifyUIPresenter::OnLateUpdateAction>(this));
}

// After SetDirty has asked for an update, this function is called at the end of each frame until the badge has been
// updated.
void NotifyUIPresenter::OnLateUpdateAction() {
  const bool isRewardShown = _uiFeedbackContext.GlobalNotificationsFlag.Value();
  if (isRewardShown) return;  // the badge keeps its number; try it again in the next frame

  // Both are reset before the count, so that a change raised during UpdateNotifyState can ask for
  // another update. If they were reset afterwards, that new request would be lost.
  _isDirty = false;
  _lateUpdate = {};

  const Ref<PanelUINotifyView> view = View();
  if (view) ShowState(UpdateNotifyState(), *view);
}

void NotifyUIPresenter::ShowState(const State& state, const PanelUINotifyView& view) {
  const bool isNeeded = state.Count > 0;
  if (isNeeded) {
    ShowView(/*useAnimation=*/false);
  } else {
    HideView(/*useAnimation=*/false);
  }
  view.CounterText->SetText(std::to_string(state.Count));
  // The enum's value is the index of the state: Counter is 0 and Alarm is 1.
  view.NotifyState->SetState(static_cast<int>(state.Type));
  // If the player can't use the feature behind the button yet, this hides the badge again.
  view.SetActiveState(isNeeded, UserData);
}

MoreNotifyUIPresenter::MoreNotifyUIPresenter(MoreNotifyAggregator& aggregator, Shared::IUser& user,
                                             IUIFeedbackContext& feedback)
    : NotifyUIPresenter(&BottomPanelUIView::MoreNotifyView, user, feedback), _moreNotifyAggregator(aggregator) {
  UntilDisposed().Listen(aggregator.NotifyCounter().Changed, [this](const int&, const int&) { SetDirty(); });
}

}  // namespace Zendrik::Game

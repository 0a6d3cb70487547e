#include "Zendrik.Scripts/Features/LiveEvents/MiniEvents/MiniEventsWindowController.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.Framework/Text/EnumName.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationFeedback.h"
#include "Zendrik.Scripts/Features/LiveEvents/EventLooks.h"
#include "Zendrik.Scripts/Features/LiveEvents/MiniEvents/MiniEventPopUps.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/EventModels.h"
#include "Zendrik.Scripts/Features/LiveEvents/Progress/EventBoard.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/BindingViewModel.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {

IMiniEventPopUp& MiniEventsWindowController::PopUpOf(const MiniEventView& view) const {
  for (IMiniEventPopUp& popUp : _miniEventPopUps) {
    if (popUp.WindowType() == view.PopUpWindowType) return popUp;
  }
  throw Framework::KeyNotFoundError(std::string(Framework::EnumName(view.PopUpWindowType)));
}

Awaiter<> MiniEventsWindowController::ShowPopUp(MiniEventModel& model) {
  const MiniEventView* const view = co_await LoadEventView<MiniEventView>(model.Id());
  if (view->Description.empty()) co_return;  // this client can't explain the boost

  IMiniEventPopUp& window = PopUpOf(*view);
  const bool isOpenOrQueued = window.Screen().IsShowed() || _queued.contains(&model);
  if (isOpenOrQueued) co_return;
  _queued.insert(&model);

  const auto run = [this, &window, &model, view](PopupTriggerEvent) { return Run(window, model, *view); };
  _popups.AddRootPopup(
      std::make_unique<SimpleTaskExecutor>(run, /*sortIndex=*/700, PopupTriggerEvent::Any, /*overLocked=*/false));
}

// Called when the window that explains the boost is the next popup to be shown.
Awaiter<> MiniEventsWindowController::Run(IMiniEventPopUp& popUp, MiniEventModel& model, const MiniEventView& view) {
  _queued.erase(&model);
  if (!model.IsActive()) co_return;  // the boost has ended while its window was waiting

  BindingViewModel& screen = popUp.Screen();
  popUp.Setup(model, view);
  screen.Show();
  model.MarkSeen();
  _analytics.SendScreenSwitch(model.Id());
  while (screen.IsShowed() || screen.IsShowPending()) {
    popUp.SetupTimer(model);
    co_await Engine::NextFrame();
  }
}

// When a boost begins, shows the window that explains it. This is only done for boosts with the setting
// ShowPopUpOnStart, and only as long as the player hasn't seen the window yet.
class MiniEventsWindowStartController : public IStateActivatable<PathState>, public IStateTickable<PathState> {
 public:
  MiniEventsWindowStartController(ClientData& clientData, const EventBoard& board, MiniEventsWindowController& windows)
      : _events(clientData.EventsData), _board(board), _windows(windows) {}

  // QueueIfNew notes the boosts that have begun, and StateTick shows the windows that explain them.
  Awaiter<> StateActivateAsync(CancellationToken) override {
    for (MiniEventModel* boost : _events.GetOfType<MiniEventModel>()) {
      _bindings.StartTask(QueueIfNew(*boost));
      _bindings.Listen(boost->OnStateChanged,
                       [this, boost](IEventModel&, bool) { _bindings.StartTask(QueueIfNew(*boost)); });
    }
    co_return;
  }
  void StateDeactivate() override {
    _bindings.ClearBindings();
    _awaitingEvents.clear();
  }
  // When a boost ("mini event" in the code) has begun, QueueIfNew puts it into _awaitingEvents. As soon as the board is
  // at rest, this shows the window that explains the boost.
  void StateTick() override {
    if (_awaitingEvents.empty() || _board.IsStepPlaying() || !IsTutorialComplete(_board.User)) return;

    const std::vector<MiniEventModel*> events = std::exchange(_awaitingEvents, {});
    for (MiniEventModel* model : events) {
      if (!IsNew(*model)) continue;  // it may have ended, or the player may have seen it meanwhile
      Forget(_windows.ShowPopUp(*model));
      VibrationFeedbackComponent::Execute(HapticPreset::Selection);  // a short vibration
    }
  }

 private:
  static bool IsNew(const MiniEventModel& model) { return model.IsActive() && !model.Event.Seen.Value(); }

  // StateTick shows the boost's window as soon as the board is at rest.
  Awaiter<> QueueIfNew(MiniEventModel& model) {
    if (!IsNew(model)) co_return;
    const MiniEventView* const view = co_await LoadEventView<MiniEventView>(model.Id());
    if (view->ShowPopUpOnStart) _awaitingEvents.push_back(&model);
  }

  EventsData& _events;
  const EventBoard& _board;
  MiniEventsWindowController& _windows;
  std::vector<MiniEventModel*> _awaitingEvents;  // the boosts whose windows wait until the board is at rest
  Bindings _bindings;
};

namespace {
const Services<MiniEventsWindowController, MiniEventsWindowStartController> services;
}  // namespace

}  // namespace Zendrik::Game

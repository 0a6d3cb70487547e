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

// Returns the window that explains this boost: `view` says which type of window that is. Throws an error if there is
// none of that type.
IMiniEventPopUp& MiniEventsWindowController::PopUpOf(const MiniEventView& view) const {
  for (IMiniEventPopUp& popUp : _miniEventPopUps) {
    if (popUp.WindowType() == view.PopUpWindowType) return popUp;
  }
  throw Framework::KeyNotFoundError(std::string(Framework::EnumName(view.PopUpWindowType)));
}

// Queues the window that explains the boost as a popup, unless the window is already queued or open. Popups are shown
// one after the other, and when this one is next, Run shows the window.
Awaiter<> MiniEventsWindowController::ShowPopUp(MiniEventModel& model) {
  const MiniEventView* const view = co_await LoadEventView<MiniEventView>(model.Id());
  if (!view) co_return;

  IMiniEventPopUp& window = PopUpOf(*view);
  const bool isOpenOrQueued = window.Screen().IsShowed() || _queued.contains(&model);
  if (isOpenOrQueued) co_return;
  _queued.insert(&model);

  // Most other popups come before this one, because its sortIndex is high. Another popup may also cover it, because
  // overLocked is false.
  const auto run = [this, &window, &model, view](PopupTriggerEvent) { return Run(window, model, *view); };
  _popups.AddRootPopup(
      std::make_unique<SimpleTaskExecutor>(run, /*sortIndex=*/700, PopupTriggerEvent::Any, /*overLocked=*/false));
}

// Called when the window that explains the boost is the next popup to be shown. Opens it, and returns when the player
// has closed it.
Awaiter<> MiniEventsWindowController::Run(IMiniEventPopUp& popUp, MiniEventModel& model, const MiniEventView& view) {
  _queued.erase(&model);
  if (!model.IsActive()) co_return;  // the boost has ended while its window was waiting

  // Show the window, and count down the time that is left for the boost until the player closes it.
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

  // Called when the player comes to the board. A mini event is a boost, such as twice as many supplies for an hour. If
  // one has begun, or begins later, QueueIfNew notes it, and StateTick shows the window that explains it.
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
  // Called in each frame while the player is on the board. Shows the windows of the new boosts that QueueIfNew has put
  // into `_awaitingEvents`, as soon as the board is at rest and the tutorial is over.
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

  // If the boost is new to the player and has the setting ShowPopUpOnStart, puts it into `_awaitingEvents`. StateTick
  // then shows its window as soon as the board is at rest.
  Awaiter<> QueueIfNew(MiniEventModel& model) {
    if (!IsNew(model)) co_return;
    const MiniEventView* const view = co_await LoadEventView<MiniEventView>(model.Id());
    if (view && view->ShowPopUpOnStart) _awaitingEvents.push_back(&model);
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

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
  if (!view) co_return;
  IMiniEventPopUp& popUp = PopUpOf(*view);
  if (popUp.Screen().IsShowed() || !_queued.insert(&model).second) co_return;
  auto popup = std::make_unique<SimpleTaskExecutor>(
      [this, &popUp, &model, view](PopupTriggerEvent) { return Run(popUp, model, *view); }, 700, PopupTriggerEvent::Any,
      false);
  _popups.AddRootPopup(std::move(popup));
}

Awaiter<> MiniEventsWindowController::Run(IMiniEventPopUp& popUp, MiniEventModel& model, const MiniEventView& view) {
  _queued.erase(&model);
  if (!model.IsActive()) co_return;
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

// Shows the popup of a boost that asks for it, once in each of its runs.
class MiniEventsWindowStartController : public IStateActivatable<PathState>, public IStateTickable<PathState> {
 public:
  MiniEventsWindowStartController(ClientData& clientData, const EventBoard& board, MiniEventsWindowController& windows)
      : _events(clientData.EventsData), _board(board), _windows(windows) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    for (MiniEventModel* model : _events.GetOfType<MiniEventModel>()) {
      _bindings.StartTask(TryQueue(*model));
      _bindings.Listen(model->OnStateChanged,
                       [this, model](IEventModel&, bool) { _bindings.StartTask(TryQueue(*model)); });
    }
    co_return;
  }
  void StateDeactivate() override {
    _bindings.ClearBindings();
    _awaitingEvents.clear();
  }
  void StateTick() override {
    if (_awaitingEvents.empty() || _board.IsStepPlaying() || !IsTutorialComplete(_board.User)) return;
    for (MiniEventModel* model : std::exchange(_awaitingEvents, {})) {
      if (!IsNew(*model)) continue;
      Forget(_windows.ShowPopUp(*model));
      VibrationFeedbackComponent::Execute(HapticPreset::Selection);
    }
  }

 private:
  static bool IsNew(const MiniEventModel& model) { return model.IsActive() && !model.Event.Seen.Value(); }

  Awaiter<> TryQueue(MiniEventModel& model) {
    if (!IsNew(model)) co_return;
    const MiniEventView* const view = co_await LoadEventView<MiniEventView>(model.Id());
    if (view && view->ShowPopUpOnStart) _awaitingEvents.push_back(&model);
  }

  EventsData& _events;
  const EventBoard& _board;
  MiniEventsWindowController& _windows;
  std::vector<MiniEventModel*> _awaitingEvents;
  Bindings _bindings;
};

namespace {
const Services<MiniEventsWindowController, MiniEventsWindowStartController> services;
}  // namespace

}  // namespace Zendrik::Game

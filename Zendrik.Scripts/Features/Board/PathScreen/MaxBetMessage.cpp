#include "Zendrik.Scripts/Features/Board/PathScreen/MaxBetMessage.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

const Services<MaxBetMessageViewModel> services;

}  // namespace

// Called when the message has been loaded. If the player leaves the board, the message is hidden.
void MaxBetMessageViewModel::HandleInstanceCreation() {
  Listen(_states.OnGameStateChange, [this](IState*, IState& next) {
    if (!next.Is<PathState>()) Hide();
  });
}

// Called when the message is shown: plays its animation, and hides the message when the animation has ended.
void MaxBetMessageViewModel::Initialize() {
  if (!IsShowed()) return;
  _timer.ClearBindings();
  const float seconds = AnimationExtension::PlayFromStart(*Model().AnimationComponent.Value());
  _timer.StartTask(HideAfter(seconds));
}

Awaiter<> MaxBetMessageViewModel::HideAfter(float seconds) {
  co_await Engine::Seconds(seconds);
  Hide();
}

}  // namespace Zendrik::Game

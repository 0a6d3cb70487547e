/*
 * Keeps the message on screen for one run of its animation and then hides it, or sooner if the
 * game changes to a state other than PathState.
 */
#include "Zendrik.Scripts/Features/Board/PathScreen/MaxBetMessage.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

const Services<MaxBetMessageViewModel> services;

}  // namespace

void MaxBetMessageViewModel::HandleInstanceCreation() {
  Listen(_states.OnGameStateChange, [this](IState*, IState& next) {
    if (!next.Is<PathState>()) Hide();
  });
}

void MaxBetMessageViewModel::Initialize() {
  if (!IsShowed()) return;
  // A countdown left from an earlier call would hide the message too soon.
  _timer.ClearBindings();
  const float seconds = AnimationExtension::PlayFromStart(*Model().AnimationComponent.Value());
  _timer.StartTask(HideAfter(seconds));
}

Awaiter<> MaxBetMessageViewModel::HideAfter(float seconds) {
  co_await Engine::Seconds(seconds);
  Hide();
}

}  // namespace Zendrik::Game

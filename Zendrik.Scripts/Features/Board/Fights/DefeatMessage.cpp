/*
 * Shows the message for one run of its animation clip and then hides it again.
 */
#include "Zendrik.Scripts/Features/Board/Fights/DefeatMessage.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"

namespace Zendrik::Game {
namespace {

const Services<DefeatMessageViewModel> services;

}  // namespace

void DefeatMessageViewModel::Say() {
  // A call while the message is visible changes nothing, so the clip isn't started again halfway.
  if (IsShowed()) return;
  _run.ClearBindings();
  _run.StartTask(Run());
}

Awaiter<> DefeatMessageViewModel::Run() {
  if (!co_await CreateInstanceIfRequiredAsync()) co_return;
  Show();
  // PlayFromStart returns the time to wait, so a longer clip keeps the message on the screen
  // longer with no change here.
  co_await Engine::Seconds(AnimationExtension::PlayFromStart(*Model().AnimationComponent.Value()));
  Hide();
}

}  // namespace Zendrik::Game

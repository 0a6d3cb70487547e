#include "Zendrik.Scripts/Features/Board/Fights/DefeatMessage.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"

namespace Zendrik::Game {
namespace {

const Services<DefeatMessageViewModel> services;

}  // namespace

void DefeatMessageViewModel::Say(bool wasWeaker) {
  if (IsShowed()) return;
  Show([this, wasWeaker] {
    if (!IsShowed()) return;
    Model().Hint.SetValue(wasWeaker ? "fight_lost_weaker" : "fight_lost_close");
    _timer.StartTask(HideAfter(AnimationExtension::PlayFromStart(*Model().AnimationComponent.Value())));
  });
}

Awaiter<> DefeatMessageViewModel::HideAfter(float seconds) {
  co_await Engine::Seconds(seconds);
  Hide();
}

}  // namespace Zendrik::Game

#include "Zendrik.Scripts/Features/Board/Fights/DefeatMessage.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Zendrik.Scripts/Interface/Widgets/BannerTurn.h"

namespace Zendrik::Game {
namespace {

const Services<DefeatMessageViewModel> services;

}  // namespace

void DefeatMessageViewModel::Say(bool wasWeaker) {
  if (IsShowed()) return;
  _run.ClearBindings();
  _run.StartTask(Run(wasWeaker));
}

Awaiter<> DefeatMessageViewModel::Run(bool wasWeaker) {
  const BannerTurn turn;
  co_await turn.Comes();
  if (!co_await CreateInstanceIfRequiredAsync()) co_return;
  Show();
  Model().Hint.SetValue(wasWeaker ? "fight_lost_weaker" : "fight_lost_close");
  co_await Engine::Seconds(AnimationExtension::PlayFromStart(*Model().AnimationComponent.Value()));
  Hide();
}

}  // namespace Zendrik::Game

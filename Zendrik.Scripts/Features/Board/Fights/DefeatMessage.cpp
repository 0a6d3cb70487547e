#include "Zendrik.Scripts/Features/Board/Fights/DefeatMessage.h"

#include <array>

#include "Engine/Frames/Waits.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Zendrik.Scripts/Features/Hud/Badges/Upgrades.h"

namespace Zendrik::Game {
namespace {

const Services<DefeatMessageViewModel> services;

// By PowerAdvice.
constexpr std::array HintsForTheWeaker{"fight_lost_gear", "fight_lost_base", "fight_lost_supplies", "fight_lost_again"};

}  // namespace

DefeatMessageViewModel::DefeatMessageViewModel(Shared::IUser& user) : _user(user) {}

void DefeatMessageViewModel::Say(bool wasWeaker) {
  if (IsShowed()) return;
  _run.ClearBindings();
  _run.StartTask(Run(wasWeaker));
}

Awaiter<> DefeatMessageViewModel::Run(bool wasWeaker) {
  if (!co_await CreateInstanceIfRequiredAsync()) co_return;
  Show();
  Model().Hint.SetValue(wasWeaker ? HintsForTheWeaker.at(static_cast<std::size_t>(AdviceForPower(_user)))
                                  : "fight_lost_close");
  co_await Engine::Seconds(AnimationExtension::PlayFromStart(*Model().AnimationComponent.Value()));
  Hide();
}

}  // namespace Zendrik::Game

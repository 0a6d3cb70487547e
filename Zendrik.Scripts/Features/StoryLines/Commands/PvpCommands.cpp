#include "Orvane.Local.Shared/Pvp/PvpCombatData.h"
#include "Zendrik.Scripts/Features/Pvp/PvpExtensions.h"
#include "Zendrik.Scripts/Features/Pvp/Screen/PvpScreen.h"
#include "Zendrik.Scripts/Features/StoryLines/Commands/Awaiters.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

struct AwaitPvpStartUICommandScriptable : StoryLineCommandScriptable {
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const auto& screen = story.Resolve<PvpScreenViewModel>();
    co_await WaitUntil([&] { return screen.IsShown().Value(); });
  }
};

struct AwaitPvpDecisionCommandScriptable : StoryLineCommandScriptable {
  // Waits until the player has decided whether to greet or to attack the other survivor.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const auto& screen = story.Resolve<PvpScreenViewModel>();
    co_await WaitUntil([&] { return screen.Decision.IsSelectedDecisionMade() || screen.IsShown().Value(); });

    co_await WaitUntil([&] {
      return screen.Decision.IsSelectedDecisionMade() || screen.IsTimeOut.Value() || !screen.IsShown().Value();
    });
  }
};

struct AwaitPvpResultCommandScriptable : StoryLineCommandScriptable {
  // Waits until a fight with another survivor has begun, and then until it is decided.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const auto& states = story.Resolve<GameStateMachineModel>();
    const auto isUnderWay = [&] {
      return PvpExtensions::ServerState(story.User()).State() != Shared::PvpStateData::PvpState::None;
    };
    // If the fight was decided before this command began, don't wait for the next one. The player is then still in the
    // scene of the fight (PvpState).
    co_await WaitUntil([&] { return isUnderWay() || states.IsIn<PvpState>(); });
    co_await WaitUntil([&] { return !isUnderWay(); });
  }
};

struct AwaitPvpCompleteUICommandScriptable : StoryLineCommandScriptable {
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const auto& states = story.Resolve<GameStateMachineModel>();
    co_await WaitUntil([&] { return states.IsIn<PathState>(); });
  }
};

const Register<AwaitPvpStartUICommandScriptable, AwaitPvpDecisionCommandScriptable, AwaitPvpResultCommandScriptable,
               AwaitPvpCompleteUICommandScriptable>
    classes;

}  // namespace
}  // namespace Zendrik::Game

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Base/Intruders/RaidCharacter.h"
#include "Zendrik.Scripts/Features/Heists/HeistScreen.h"
#include "Zendrik.Scripts/Features/Raids/AttackStates.h"
#include "Zendrik.Scripts/Features/Raids/OutgoingRaid.h"
#include "Zendrik.Scripts/Features/Raids/RaidScreen.h"
#include "Zendrik.Scripts/Features/StoryLines/Bubble.h"
#include "Zendrik.Scripts/Features/StoryLines/Commands/Awaiters.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

// These commands of the story lines wait for something in the player's own raids and heists, for example until the
// player has chosen a chest.
namespace Zendrik::Game {
namespace {

RaidCharacterProviderMono* RaiderOf(const Ref<BuilderSceneRoot>& base) {
  return base && base->CharacterHolder ? base->CharacterHolder->CharacterProvider.Get() : nullptr;
}

// In a raid, the player's character breaks into another player's base. The chests can be seen while it is inside.
bool IsRaiderInside(const Ref<BuilderSceneRoot>& base) {
  const RaidCharacterProviderMono* const raider = RaiderOf(base);
  return raider && raider->IsCharacterRaidReady;
}

// Waits until a raid or heist has come to the point that the step is about: `isThere` then returns true. If the attack
// is called off before, the rest of the step is skipped, because it would wait forever. `attacksDue` is the counter
// that says how many raids or heists the player is about to make.
Awaiter<> WaitInAttack(StoryResolver& story, Shared::ICounterData& attacksDue, std::function<bool()> isThere) {
  // The step may begin before the raid or heist is due.
  co_await WaitUntil([&] { return isThere() || attacksDue.Amount() > 0; });

  // If the attack isn't due anymore, but the player is still on the board, it was called off.
  const auto isCalledOff = [&] {
    return attacksDue.Amount() == 0 && story.Resolve<GameStateMachineModel>().IsIn<PathState>();
  };
  co_await WaitUntil([&] { return isThere() || isCalledOff(); });
  story.SkipsRestOfStep = !isThere();
}

struct AwaitRaidReadyUICommandScriptable : StoryLineCommandScriptable {
  // Waits until the player's character has broken into the raided base, and the player can choose a chest there.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const auto& scene = story.Resolve<RaidSceneProvider>();
    const auto& scenarios = story.Resolve<ScenariosService>();
    const auto canChoose = [&] {
      // If the player goes to another opponent, a scenario covers the screen until the new base has been loaded. The
      // raider is still inside the old one then.
      const bool isScreenCovered = scenarios.NeedWait();
      return IsRaiderInside(scene.Root()) && !isScreenCovered;
    };
    // If the raid is called off, `raidsDue` becomes 0, and WaitInAttack ends as well.
    Shared::ICounterData& raidsDue = story.User().GetCounter("raid_availability_points");
    co_await story.RunDuringStep(WaitInAttack(story, raidsDue, canChoose));
  }
};

struct AwaitRaidRewardUICommandScriptable : StoryLineCommandScriptable {
  // Waits until the reward of the raid is shown, or until the player has left the raided base.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const auto& scene = story.Resolve<RaidSceneProvider>();
    const auto& states = story.Resolve<GameStateMachineModel>();
    // The base may still be loading. If that fails, the player returns to the board.
    co_await WaitUntil([&] { return scene.Root() || states.IsIn<PathState>(); });

    const Ref<BuilderSceneRoot> base = scene.Root();  // becomes null when the scene is closed
    bool isShown = false;
    Bindings heard;
    if (RaiderOf(base)) heard.Listen(RaiderOf(base)->ShowRewardEvent, [&] { isShown = true; });
    co_await WaitUntil([&] { return isShown || !base; });
  }
};

struct AwaitRaidChestClickCommandScriptable : StoryLineCommandScriptable {
  std::string NextStoryLineStep;
  static constexpr Members<&AwaitRaidChestClickCommandScriptable::NextStoryLineStep> DeclareFields{};

  // Waits until the player has raided a chest, and then begins the next step of the story. Also ends if the player
  // leaves this base, for example for that of another opponent.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const auto& next = story.User().Metadata().StoryLineSteps.Get(NextStoryLineStep);
    const Ref<BuilderSceneRoot> base = co_await WaitRoot<RaidSceneProvider>(story);

    // The next step begins even if the chest was a trap.
    bool isCompleted = false;
    Bindings heard;
    heard.Listen(story.Resolve<OutgoingRaidModel>().OnRaidCompleted, [&](bool /*isSuccess*/) {
      if (isCompleted) return;  // otherwise, a second call would complete the next step too
      isCompleted = true;
      story.Make(next.CompleteCurrentAndStartAction);
    });

    // An earlier command (AwaitRaidReadyUI) has waited until the player can pick a chest, so IsPicking() is true now.
    const auto& screen = story.Resolve<RaidScreenPresenter>();
    co_await WaitUntil([&] {
      const bool hasLeftBase = !IsRaiderInside(base);
      const bool hasChosenChest = !screen.IsPicking();
      return hasLeftBase || hasChosenChest;
    });

    // Earlier commands of this step have shown a speech bubble, and a hand (the "fist") that points at a chest.
    story.Resolve<StoryLineBubbleViewModel>().Hide();
    story.Resolve<StoryLineFistViewModel>().Hide();

    co_await WaitUntil([&] { return isCompleted || !base; });  // `base` becomes null when the scene is closed
  }
};

struct WaitHeistCommandScriptable : StoryLineCommandScriptable {
  HeistScreenPresenter::StateType State = HeistScreenPresenter::StateType::HeistDone;
  static constexpr Members<&WaitHeistCommandScriptable::State> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const auto& screen = story.Resolve<HeistScreenPresenter>();
    const auto hasState = [&] { return screen.State() == State; };
    Shared::ICounterData& heistsDue = story.User().GetCounter("heist_availability_points");
    co_await story.RunDuringStep(WaitInAttack(story, heistsDue, hasState));
  }
};

const Register<AwaitRaidReadyUICommandScriptable, AwaitRaidRewardUICommandScriptable,
               AwaitRaidChestClickCommandScriptable, WaitHeistCommandScriptable>
    classes;

}  // namespace
}  // namespace Zendrik::Game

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

// Raids and heists. A raid's waits end with its scene at the latest.
namespace Zendrik::Game {
namespace {

RaidCharacterProviderMono* RaiderOf(const Ref<BuilderSceneRoot>& base) {
  return base && base->CharacterHolder ? base->CharacterHolder->CharacterProvider.Get() : nullptr;
}

// The door is down, and the chests can be seen.
bool IsInside(const RaidCharacterProviderMono* raider) {
  return raider && raider->IsCharacterRaidReady;
}

// An attack that was due may be called off. The step is given up then: while it plays, no base can be finished.
Awaiter<> WaitInAttack(StoryResolver& story, std::string_view points, std::function<bool()> isThere) {
  return WaitUntil([&story, &due = story.User().GetCounter(points), isThere, wasDue = false]() mutable {
    if (isThere()) return true;
    wasDue |= due.Amount() > 0;
    story.SkipsRestOfStep = wasDue && due.Amount() == 0 && story.Resolve<GameStateMachineModel>().IsIn<PathState>();
    return story.SkipsRestOfStep;
  });
}

struct AwaitRaidReadyUICommandScriptable : StoryLineCommandScriptable {
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const auto& scene = story.Resolve<RaidSceneProvider>();
    const auto& scenarios = story.Resolve<ScenariosService>();
    // Another opponent may just have been chosen, whose base is still on its way.
    co_await WaitInAttack(story, "raid_availability_points",
                          [&] { return IsInside(RaiderOf(scene.Root())) && !scenarios.NeedWait(); });
  }
};

struct AwaitRaidRewardUICommandScriptable : StoryLineCommandScriptable {
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const auto& scene = story.Resolve<RaidSceneProvider>();
    const auto& states = story.Resolve<GameStateMachineModel>();
    // The base of another opponent may be loading, and may never come.
    co_await WaitUntil([&] { return scene.Root() || states.IsIn<PathState>(); });
    const Ref<BuilderSceneRoot> base = scene.Root();
    bool isShown = false;
    Bindings heard;
    if (RaiderOf(base)) heard.Listen(RaiderOf(base)->ShowRewardEvent, [&] { isShown = true; });
    co_await WaitUntil([&] { return isShown || !base; });
  }
};

// Takes away what was said of the chests when one is picked, for a slow line may take long to judge that. Moves the
// story on in the frame in which the raid is paid, however that has gone.
struct AwaitRaidChestClickCommandScriptable : StoryLineCommandScriptable {
  std::string NextStoryLineStep;
  static constexpr Members<&AwaitRaidChestClickCommandScriptable::NextStoryLineStep> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const auto& next = story.User().Metadata().StoryLineSteps.Get(NextStoryLineStep);
    const Ref<BuilderSceneRoot> base = co_await WaitRoot<RaidSceneProvider>(story);
    bool isReady = false;
    Bindings heard;
    heard.Listen(story.Resolve<OutgoingRaidModel>().OnRaidCompleted, [&](bool) {
      if (!std::exchange(isReady, true)) story.Make(next.CompleteCurrentAndStartAction);
    });
    const auto& screen = story.Resolve<RaidScreenPresenter>();
    // Where the door is still closed, another opponent has been chosen since.
    co_await WaitUntil([&] { return !IsInside(RaiderOf(base)) || !screen.IsPicking(); });
    story.Resolve<StoryLineBubbleViewModel>().Hide();
    story.Resolve<StoryLineFistViewModel>().Hide();
    co_await WaitUntil([&] { return isReady || !base; });
  }
};

struct WaitHeistCommandScriptable : StoryLineCommandScriptable {
  HeistScreenPresenter::StateType State = HeistScreenPresenter::StateType::HeistDone;
  static constexpr Members<&WaitHeistCommandScriptable::State> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const auto& screen = story.Resolve<HeistScreenPresenter>();
    co_await WaitInAttack(story, "heist_availability_points", [&] { return screen.State() == State; });
  }
};

const Register<AwaitRaidReadyUICommandScriptable, AwaitRaidRewardUICommandScriptable,
               AwaitRaidChestClickCommandScriptable, WaitHeistCommandScriptable>
    classes;

}  // namespace
}  // namespace Zendrik::Game

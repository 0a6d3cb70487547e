/*
 * Each command is a small struct that names its settings in DeclareFields and takes everything
 * else from the StoryResolver it is given, so the commands share no state with each other. Those
 * that change the story line look up a ready-made action by id, or take the action ids directly,
 * and pass them to story.Make. Those that wait suspend in ExecuteInternal until a delay has passed
 * or a condition on live game data holds.
 */
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/StoryLines/Commands/Awaiters.h"
#include "Zendrik.Scripts/Features/StoryLines/StoryLineViewDescriptions.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

// These commands begin and complete the steps of story lines, or wait until something has changed in the player's
// state.
namespace Zendrik::Game {
namespace {

struct StartStoryLineStepCommandScriptable : InstantStoryCommand {
  std::string StoryLineStep;
  static constexpr Members<&StartStoryLineStepCommandScriptable::StoryLineStep> DeclareFields{};

  void Do(StoryResolver& story) override {
    story.Make(story.User().Metadata().StoryLineSteps.Get(StoryLineStep).StartAction);
  }
};

struct CompleteAndStartStoryLineStepCommandScriptable : InstantStoryCommand {
  std::string NextStoryLineStep;
  static constexpr Members<&CompleteAndStartStoryLineStepCommandScriptable::NextStoryLineStep> DeclareFields{};

  void Do(StoryResolver& story) override {
    // The id names the step that begins, not the one that ends. A single action does both, so no
    // separate command has to complete the current step first.
    story.Make(story.User().Metadata().StoryLineSteps.Get(NextStoryLineStep).CompleteCurrentAndStartAction);
  }
};

struct CompleteStoryLineStepCommandScriptable : InstantStoryCommand {
  std::string StoryLineType;
  static constexpr Members<&CompleteStoryLineStepCommandScriptable::StoryLineType> DeclareFields{};

  void Do(StoryResolver& story) override {
    // This looks in StoryLines, not in StoryLineSteps, so StoryLineType has to be the id of a
    // whole line.
    story.Make(story.User().Metadata().StoryLines.Get(StoryLineType).CompleteStepAction);
  }
};

struct ExecuteActionsCommandScriptable : InstantStoryCommand {
  std::vector<std::string> ActionIds;
  static constexpr Members<&ExecuteActionsCommandScriptable::ActionIds> DeclareFields{};

  void Do(StoryResolver& story) override {
    // The actions are made in the order of the list, an id that occurs twice is made twice, and an
    // empty list does nothing.
    for (const std::string& id : ActionIds) story.Make(id);
  }
};

struct DelayCommandScriptable : StoryLineCommandScriptable {
  int DelayInMilliseconds = 1000;
  static constexpr Members<&DelayCommandScriptable::DelayInMilliseconds> DeclareFields{};

  // Dividing by 1000.0 keeps the fraction: 1500 gives 1.5 seconds, while an integer division would
  // give 1, and 500 would give 0.
  Awaiter<> ExecuteInternal(StoryResolver&) override { co_await Engine::Seconds(DelayInMilliseconds / 1000.0); }
};

struct WaitWhileStoryStepCommandScriptable : StoryLineCommandScriptable {
  std::string StoryLineId, StoryLineStepId;
  using Self = WaitWhileStoryStepCommandScriptable;
  static constexpr Members<&Self::StoryLineId, &Self::StoryLineStepId> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const Shared::StoryLineData& line = story.User().GetStoryLine(StoryLineId);
    // The active step is fetched anew at each check. Having none also ends the wait, and this has
    // to be tested first, because Id() needs a step.
    co_await WaitUntil([&] { return !line.TryGetActiveStep() || line.TryGetActiveStep()->Id() != StoryLineStepId; });
  }
};

struct AwaitSceneReadySceneCommandScriptable : StoryLineCommandScriptable {
  PreferSceneType PreferScene = PreferSceneType::Path;
  static constexpr Members<&AwaitSceneReadySceneCommandScriptable::PreferScene> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const GameStateMachineModel& states = story.Resolve<GameStateMachineModel>();
    co_await WaitUntil([&] { return IsInScene(states, PreferScene); });
  }
};

struct AwaitCounterCommandScriptable : StoryLineCommandScriptable {
  std::string CounterId;
  std::int64_t MatchedValue = 0;
  using Self = AwaitCounterCommandScriptable;
  static constexpr Members<&Self::CounterId, &Self::MatchedValue> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    auto& counter = story.User().GetCounter(CounterId);
    // With ">=", a counter that jumps past the value still ends the wait: for 3, going from 2 to 5
    // is enough. An amount reached earlier counts too.
    co_await WaitUntil([&] { return counter.Amount() >= MatchedValue; });
  }
};

struct AwaitIncreaseStatCommandScriptable : StoryLineCommandScriptable {
  std::string Stat;
  std::int64_t Amount = 0;
  using Self = AwaitIncreaseStatCommandScriptable;
  static constexpr Members<&Self::Stat, &Self::Amount> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    Shared::StatData& stat = story.User().GetStat(Stat);
    // Only what is gained from here on counts. With 10 at the start and an Amount of 5, the wait
    // ends at 15, and if the stat first drops to 8, it has to regain those 2 as well.
    const auto start = stat.GetAmount();
    co_await WaitUntil([&] { return stat.GetAmount() - start >= Amount; });
  }
};

const Register<StartStoryLineStepCommandScriptable, CompleteAndStartStoryLineStepCommandScriptable,
               CompleteStoryLineStepCommandScriptable, ExecuteActionsCommandScriptable, DelayCommandScriptable,
               WaitWhileStoryStepCommandScriptable, AwaitSceneReadySceneCommandScriptable,
               AwaitCounterCommandScriptable, AwaitIncreaseStatCommandScriptable>
    classes;

}  // namespace
}  // namespace Zendrik::Game

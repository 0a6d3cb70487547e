#include "Zendrik.Scripts/Features/StoryLines/Playing/StoryLinePipeline.h"

#include <fmt/format.h>

#include "Engine/Frames/Time.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Session/Running/SessionSteps.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {
namespace {

// For the log: a DelayCommandScriptable is called "Delay".
std::string NameOf(const StoryLineCommandScriptable& command) {
  std::string name = Framework::TypeName(typeid(command));
  constexpr std::string_view ending = "CommandScriptable";
  if (name.ends_with(ending)) name.resize(name.size() - ending.size());
  return name;
}

}  // namespace

StoryLineStepExecutor::StoryLineStepExecutor(Engine::Scope& scope)
    : _filters(scope.Resolve<CompositeSceneStateDependenceFilter>()),
      _story(scope, scope.Resolve<ActualResolverProvider>()) {}

// `description` lists the commands of a step of the story line, such as a lesson.
void StoryLineStepExecutor::Start(StoryLineViewDescription& description) {
  if (_isStarted) throw Framework::InvalidOperationError("A step of the story line is playing.");
  _description = description;
  _startedCommands = 0;
  _isStarted = true;
  // The log calls the commands "steps", and counts the end as one of them: see LogEnd.
  const std::size_t loggedCount = description.Commands.size() + 1;
  Engine::Logger::Log(
      fmt::format("StoryLine Start {0} {1} with {2} steps", description.Id(), description.Description, loggedCount));

  _filters.AddFilter(*this);  // from now on, CanHandle decides which screens can open
  // While the step locks the screen, the player can still press these elements.
  for (const std::string& id : description.ExcludedFromBlockUiElements()) _story.Exclude(id);

  // CheckTaskExecuting starts the commands when the player has come to the scene.
  Begin(_story.RunDuringStep(LoadScene(description.SceneSelectionData)));
}

namespace {

// A step of a story, such as a lesson in the base, takes place in a certain scene. Takes the player there. Tries again
// until they are there, because the step might otherwise wait forever, for example for a tap on a building.
Awaiter<> EnterScene(ZendrikStateMachine& machine, PreferSceneType scene) {
  constexpr double secondsBetweenTries = 5;
  const auto isThere = [&] { return IsInScene(machine.StateMachineModel(), scene); };
  while (true) {
    // If the scene can't be loaded, the machine cancels the change to it.
    const bool hasFailed = co_await Engine::WasCancelled(machine.SwitchStateInternal(scene));
    if (!hasFailed) co_return;

    const double nextTry = Engine::Time::Now() + secondsBetweenTries;
    co_await WaitUntil([&] { return isThere() || Engine::Time::Now() >= nextTry; });
    if (isThere()) co_return;  // the player has come to the scene in another way
  }
}

// If the task, usually a command, fails, the error is only logged, so that the next command can follow.
Awaiter<> Reported(Awaiter<> task) {
  try {
    co_await task;
  } catch (const Framework::CancelledError&) {
  } catch (...) {
    Engine::Logger::LogError("A command of the story has failed: " + Framework::Describe(std::current_exception()));
  }
}

// The log shows the end of a step as one more command, which locks all elements again: see StoryResolver::EndStep.
void LogEnd(std::size_t commandCount) {
  Engine::Logger::Log(fmt::format("StoryLine Execute {0} Step UiBlockRemoveExclusionsCommand", commandCount + 1));
}

}  // namespace

// CheckTaskExecuting starts the next command when the task is completed.
void StoryLineStepExecutor::Begin(Awaiter<> task) {
  _currentTask = _story.RunDuringStep(Reported(std::move(task)));
}

// Takes the player to the scene where the step takes place, before the commands of the step.
Awaiter<> StoryLineStepExecutor::LoadScene(const SceneSelectionData& data) {
  const bool canBeAnywhere = data.PreferScene == PreferSceneType::Default;
  const bool isFirstStep = _story.CompletedSteps == 0;  // the first of this story line since the game was loaded
  if (canBeAnywhere || (data.LoadOnlyIfFirstStep && !isFirstStep)) co_return;

  // The game ignores a request for a scene while it is changing to another one, so wait until this change is over.
  ZendrikStateMachine& machine = _story.Resolve<ZendrikStateMachine>();
  const GameStateMachineModel& states = machine.StateMachineModel();
  co_await WaitUntil([&] { return !states.IsSwitchingState(); });
  if (IsInScene(states, data.PreferScene)) co_return;

  for (const auto& command : data.BeforeSceneCommands) co_await command->Execute(_story);
  co_await _story.RunDuringStep(EnterScene(machine, data.PreferScene));
  co_await WaitUntil([&] { return states.State()->IsActivatablesCompleted(); });
  for (const auto& command : data.AfterSceneCommands) co_await command->Execute(_story);
}

// Called in each frame. Returns false if no step is playing anymore.
bool StoryLineStepExecutor::CheckTaskExecuting() {
  // Many commands don't have to wait for anything, so several of them may run in one frame.
  while (_isStarted) {
    // A command that was stopped from outside is abandoned: it will never be completed, so don't wait for it.
    const bool isCommandRunning = _currentTask && !_currentTask->IsCompleted() && !_currentTask->IsAbandoned();
    if (isCommandRunning) return true;

    // A command sets SkipsRestOfStep if the commands after it would wait for something that won't happen anymore.
    const bool isUnloaded = !_description;  // the list of commands has been destroyed
    if (isUnloaded || _story.SkipsRestOfStep) {
      Stop();
      return false;
    }

    const bool areAllCommandsDone = _startedCommands == _description->Commands.size();
    if (areAllCommandsDone) {
      LogEnd(_startedCommands);
      Stop();
      return false;
    }
    StartNextCommand();
  }
  return false;
}

// A command may be missing in the JSON files.
void StoryLineStepExecutor::StartNextCommand() {
  StoryLineCommandScriptable* const command = _description->Commands[_startedCommands].Get();
  ++_startedCommands;
  if (!command) return;  // CheckTaskExecuting goes on with the next one
  Engine::Logger::Log(fmt::format("StoryLine Execute {0} Step {1}", _startedCommands, NameOf(*command)));
  Begin(command->Execute(_story));
}

std::string StoryLineStepExecutor::ToString() const {
  const StoryLineCommandScriptable* const command =
      _startedCommands > 0 ? _description->Commands[_startedCommands - 1].Get() : nullptr;
  return fmt::format("{} at {} {}", _description->Id(), _startedCommands, command ? NameOf(*command) : "");
}

// Ends the step, whether or not all of its commands have been carried out.
void StoryLineStepExecutor::Stop() {
  if (!_isStarted) return;
  _isStarted = false;
  _currentTask.reset();
  _story.EndStep();
  _filters.RemoveFilter(*this);  // from now on, this step doesn't keep any screen from opening
  ++_story.CompletedSteps;
}

bool StoryLineStepExecutor::CanHandle(const std::type_info& type) const {
  return !_description || !_description->Blocks(type);
}

bool StoryLinePipeline::Has(std::string_view stepId) const {
  const bool isPlaying = _executor.Playing() && _executor.Playing()->Id() == stepId;
  return isPlaying || std::ranges::find(_queue, stepId, &Queued::Id) != _queue.end();
}

// The list of the step's commands is loaded meanwhile.
void StoryLinePipeline::Enqueue(std::string stepId) {
  if (_isDisposed) return;
  const auto content = ViewDescriptionManager::GetViewDescription<StoryLineViewDescription>(stepId);
  Forget(content);
  _queue.push_back({std::move(stepId), content});
}

void StoryLinePipeline::Clear() {
  _queue.clear();
  _executor.Stop();
}

void StoryLinePipeline::Interrupt() {
  Clear();
  _executor.Story().LetGo();
}

bool StoryLinePipeline::Update() {
  if (_executor.CheckTaskExecuting()) return true;  // true: a step is playing or waiting
  if (_queue.empty()) {
    // A step may leave its lock to the next one, but there is none.
    if (HasLockedScreen()) {
      Engine::Logger::LogWarning("The last step of the story has ended without unlocking the screen");
      _executor.Story().LetGo();
    }
    return false;
  }

  // A load that was stopped is abandoned: it will never be completed.
  const auto content = _queue.front().Content;
  const bool isLoading = !content.IsCompleted() && !content.IsAbandoned();
  if (isLoading) return true;

  // A step without a list of commands is left out.
  _queue.pop_front();
  const bool isLoaded = content.IsCompleted() && !content.IsFailed() && content.GetResult();
  if (isLoaded) _executor.Start(*content.GetResult());
  return true;
}

void StoryLinePipeline::Dispose() {
  _isDisposed = true;
  Clear();
}

}  // namespace Zendrik::Game

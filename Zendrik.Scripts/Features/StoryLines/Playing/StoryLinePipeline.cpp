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

void StoryLineStepExecutor::Start(StoryLineViewDescription& description) {
  if (_isStarted) throw Framework::InvalidOperationError("A step of the story line is playing.");
  _description = description;
  _step = 0;
  _isStarted = true;
  Engine::Logger::Log(fmt::format("StoryLine Start {0} {1} with {2} steps", description.Id(), description.Description,
                                  description.Commands.size() + 1));
  _filters.AddFilter(*this);
  for (const std::string& id : description.ExcludedFromBlockUiElements()) _story.Exclude(id);
  Begin(_story.Own(LoadScene(description.SceneSelectionData)));
}

namespace {

constexpr double SecondsBetweenLoads = 5;

// One that fails holds nothing up: the next begins.
Awaiter<> Reported(Awaiter<> task) {
  try {
    co_await task;
  } catch (const Framework::CancelledError&) {
  } catch (...) {
    Engine::Logger::LogError("A command of the story has failed: " + Framework::Describe(std::current_exception()));
  }
}

}  // namespace

void StoryLineStepExecutor::Begin(Awaiter<> task) {
  _currentTask = _story.Own(Reported(std::move(task)));
}

Awaiter<> StoryLineStepExecutor::LoadScene(const SceneSelectionData& data) {
  if (data.PreferScene == PreferSceneType::Default || (data.LoadOnlyIfFirstStep && _story.CompletedSteps > 0))
    co_return;
  ZendrikStateMachine& machine = _story.Resolve<ZendrikStateMachine>();
  const GameStateMachineModel& states = machine.StateMachineModel();
  // A request during another switch would be dropped.
  co_await WaitUntil([&] { return !states.IsSwitchingState(); });
  if (IsInScene(states, data.PreferScene)) co_return;
  for (const auto& command : data.BeforeSceneCommands) co_await command->Execute(_story);
  // Without its scene the step could wait for ever for what is there.
  while (co_await Engine::WasCancelled(machine.SwitchStateInternal(data.PreferScene))) {
    const double next = Engine::Time::Now() + SecondsBetweenLoads;
    co_await WaitUntil([&] { return IsInScene(states, data.PreferScene) || Engine::Time::Now() >= next; });
    if (IsInScene(states, data.PreferScene)) break;
  }
  co_await WaitUntil([&] { return states.State()->IsActivatablesCompleted(); });
  for (const auto& command : data.AfterSceneCommands) co_await command->Execute(_story);
}

bool StoryLineStepExecutor::CheckTaskExecuting() {
  while (_isStarted) {
    if (_currentTask && !_currentTask->IsCompleted() && !_currentTask->IsAbandoned()) return true;
    if (!_description || _story.SkipsRestOfStep) {
      Stop();
    } else if (_step == _description->Commands.size()) {
      Engine::Logger::Log(fmt::format("StoryLine Execute {0} Step UiBlockRemoveExclusionsCommand", _step + 1));
      Stop();
    } else if (StoryLineCommandScriptable* const command = _description->Commands[_step++].Get()) {
      Engine::Logger::Log(fmt::format("StoryLine Execute {0} Step {1}", _step, NameOf(*command)));
      Begin(command->Execute(_story));
    }
  }
  return false;
}

std::string StoryLineStepExecutor::ToString() const {
  const StoryLineCommandScriptable* const command = _step > 0 ? _description->Commands[_step - 1].Get() : nullptr;
  return fmt::format("{} at {} {}", _description->Id(), _step, command ? NameOf(*command) : "");
}

void StoryLineStepExecutor::Stop() {
  if (!std::exchange(_isStarted, false)) return;
  _currentTask.reset();
  _story.EndStep();
  _filters.RemoveFilter(*this);
  ++_story.CompletedSteps;
}

bool StoryLineStepExecutor::CanHandle(const std::type_info& type) const {
  return !_description || !_description->Blocks(type);
}

bool StoryLinePipeline::Has(std::string_view stepId) const {
  return (_executor.Playing() && _executor.Playing()->Id() == stepId) ||
         std::ranges::find(_queue, stepId, &Queued::Id) != _queue.end();
}

void StoryLinePipeline::Enqueue(std::string stepId) {
  if (_isDisposed) return;
  const auto look = ViewDescriptionManager::GetViewDescription<StoryLineViewDescription>(stepId);
  Forget(look);
  _queue.push_back({std::move(stepId), look});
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
  if (_executor.CheckTaskExecuting()) return true;
  if (_queue.empty()) return false;
  const auto look = _queue.front().Look;
  if (!look.IsCompleted() && !look.IsAbandoned()) return true;
  _queue.pop_front();
  if (look.IsCompleted() && !look.IsFailed() && look.GetResult()) _executor.Start(*look.GetResult());
  return true;
}

void StoryLinePipeline::Dispose() {
  _isDisposed = true;
  Clear();
}

}  // namespace Zendrik::Game

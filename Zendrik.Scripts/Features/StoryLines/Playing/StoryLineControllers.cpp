#include <list>

#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Features/Base/States/StoryScenarioState.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollButton.h"
#include "Zendrik.Scripts/Features/StoryLines/Playing/StoryLinePipeline.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

// These controllers play a step of a story line as soon as it becomes active in the player's state. A step that was
// active when the game was closed is played again from its beginning.
namespace Zendrik::Game {

// Plays all story lines except "main". Several of them can play at the same time.
class StoryLineController final : public IScopeLoader<SessionInstaller>,
                                  public IScopeTickable<SessionInstaller>,
                                  public IStoryScenarioActiveStateProvider,
                                  public IDisposable {
 public:
  StoryLineController(Engine::Scope& scope, Shared::IUser& user, PopupManager& popups)
      : _scope(scope), _user(user), _popups(popups) {}

  Awaiter<> ScopeLoadAsync(CancellationToken) override {
    for (const Shared::StoryLineDescription& description : _user.Metadata().StoryLines) {
      if (description.Id() == "main") continue;
      Line& line = _lines.emplace_back(_scope, _user.StoryLines()[description]);
      if (description.Id() == "tutorial" && !IsTutorialComplete(_user)) _tutorial = &line.Pipeline;
    }
    _ledBack =
        _scope.Resolve<ZendrikStateMachine>().OnLedBack.Listen(Framework::On<&StoryLineController::OnLedBack>(this));
    co_return;
  }

  void ScopeTick() override {
    // A popup that has come by itself could else never be closed.
    UiBlockController::Instance().IsSuspended = _popups.IsExecutingPopups();
    if (_tutorial && IsTutorialComplete(_user)) {
      _tutorial->Interrupt();
      std::exchange(_tutorial, nullptr)->Enqueue("complete_tutorial");
    }
    for (Line& line : _lines) {
      if (line.Pipeline.HasLostSubject()) line.BeginAnew();
      line.Pipeline.Update();
    }
  }

  bool StoryScenarioIsActive() const override {
    return std::ranges::any_of(_lines, [](const Line& line) { return line.Pipeline.IsActive(); });
  }
  bool HoldsBase() const override {
    return std::ranges::any_of(_lines, [](const Line& line) {
      return line.Pipeline.IsActive() && !line.Pipeline.WaitsForBoard() && line.Data.TryGetActiveStep();
    });
  }
  std::string WhatPlays() const override {
    std::string all;
    for (const Line& line : _lines) {
      if (line.Pipeline.IsActive()) all += (all.empty() ? "" : ", ") + line.Pipeline.ToString();
    }
    return all;
  }

  void Dispose() override {
    _ledBack = {};
    for (Line& line : _lines) line.Pipeline.Dispose();
    UiBlockController::Instance().IsSuspended = false;
    DiceRollButton::CanHold = true;
  }

 private:
  struct Line {
    Line(Engine::Scope& scope, Shared::StoryLineData& data)
        : Data(data), Pipeline(scope), Observer(data, [this] { Begin(); }, Shared::DataObserverOptions::CallOnCreate) {}

    void Begin() {
      if (const auto* step = Data.TryGetActiveStep()) Pipeline.Enqueue(step->Id());
    }
    void BeginAnew() {
      Pipeline.Interrupt();
      Begin();
    }

    Shared::StoryLineData& Data;
    StoryLinePipeline Pipeline;
    Shared::SharedDataObserver Observer;
  };

  // What a step has locked the interface for can't be reached, so it begins anew.
  void OnLedBack() {
    for (Line& line : _lines) {
      if (line.Pipeline.HoldsInterface()) line.BeginAnew();
    }
  }

  Engine::Scope& _scope;
  Shared::IUser& _user;
  PopupManager& _popups;
  Framework::Subscription _ledBack;
  std::list<Line> _lines;
  StoryLinePipeline* _tutorial = nullptr;  // null if the tutorial is complete
};

// Plays the story line "main", which takes place in the bases. Each step begins when its base is shown, and stands
// still while the base shows something else, such as the result of a construction.
class MainStoryLineController final : public IStateActivatable<BuilderState>,
                                      public IStateTickable<BuilderState>,
                                      public IMainStoryLine,
                                      public IDisposable {
 public:
  MainStoryLineController(Engine::Scope& scope, Shared::IUser& user, BuilderSceneProvider& scene)
      : _user(user), _scene(scene), _pipeline(scope) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    if (!_user.Metadata().StoryLines.Contains("main")) co_return;
    _observer.emplace(
        _user.GetStoryLine("main"), [this] { TryEnqueueCurrentStep(); }, Shared::DataObserverOptions::CallOnCreate);
  }

  void StateDeactivate() override {
    _observer.reset();
    // Nothing would lift its lock outside the base. The step begins anew at the next entry.
    if (_pipeline.HoldsInterface()) _pipeline.Interrupt();
  }

  void StateTick() override {
    const BuilderSceneRoot* const root = _scene.Root();
    if (!root) return;
    if (root->IsCutSceneActive || (!root->Animations->NeedWait() && !root->WaitRewardProcess.IsWaitProcess())) {
      _pipeline.Update();
    }
  }

  bool IsPlaying() const override { return _pipeline.IsActive(); }
  std::string WhatPlays() const override { return _pipeline.ToString(); }
  void Dispose() override { _pipeline.Dispose(); }

 private:
  void TryEnqueueCurrentStep() {
    const Shared::StoryLineStepDescription* const step = _user.GetStoryLine("main").TryGetActiveStep();
    if (!step || !_scene.Root() || _pipeline.Has(step->Id())) return;
    const auto* const ofBase = dynamic_cast<const Shared::BuilderStoryLineStepDescription*>(step);
    if (!ofBase || ofBase->BuilderId == _scene.Root()->BuilderDescription->Id()) _pipeline.Enqueue(step->Id());
  }

  Shared::IUser& _user;
  BuilderSceneProvider& _scene;
  StoryLinePipeline _pipeline;
  std::optional<Shared::SharedDataObserver> _observer;
};

namespace {
const Services<StoryLineController, MainStoryLineController> services;
}

}  // namespace Zendrik::Game

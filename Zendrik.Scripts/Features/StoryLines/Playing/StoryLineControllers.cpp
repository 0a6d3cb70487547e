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

// The controllers in this file play a step of a story line as soon as it becomes active in the player's state. A step
// that was active when the game was closed is played again from its beginning.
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
      if (description.Id() == "main") continue;  // MainStoryLineController plays it
      Line& line = _lines.emplace_back(_scope, _user.StoryLines()[description]);

      // As soon as the player has completed the tutorial, ScopeTick plays one more step, which cleans up after it.
      if (description.Id() == "tutorial" && !IsTutorialComplete(_user)) _tutorial = &line.Pipeline;
    }

    // A step of a story may lock the screen, and take the player to another scene. If that scene can't be entered, the
    // player stays elsewhere, and couldn't press anything there. So OnLedBack plays this step from its start.
    _ledBack =
        _scope.Resolve<ZendrikStateMachine>().OnLedBack.Listen(Framework::On<&StoryLineController::OnLedBack>(this));
    co_return;
  }

  void ScopeTick() override {
    // A popup may open by itself while a lesson has locked the screen. The player has to be able to close it.
    UiBlockController::Instance().IsSuspended = _popups.IsExecutingPopups();

    const bool isTutorialJustCompleted = _tutorial && IsTutorialComplete(_user);
    if (isTutorialJustCompleted) PlayEndOfTutorial();  // also sets _tutorial to null

    // Each Line is a story, such as the tutorial. Its Pipeline plays one step of the story at a time.
    for (Line& line : _lines) {
      // The button that this step explains may have been destroyed, for example because its event is over. The step
      // then begins again, and waits for a new button.
      if (line.Pipeline.HasLostSubject()) line.BeginAgain();
      line.Pipeline.Update();
    }
  }

  bool StoryScenarioIsActive() const override {
    return std::ranges::any_of(_lines, [](const Line& line) { return line.Pipeline.IsActive(); });
  }
  // Returns true while the base has to wait for a story line, for example before the player is led to the next base.
  bool HoldsBase() const override {
    return std::ranges::any_of(_lines, [](const Line& line) {
      return line.Pipeline.IsActive() && !line.Pipeline.WaitsForBoard() && line.Data.TryGetActiveStep();
    });
  }
  // For diagnostics.
  std::string WhatPlays() const override {
    std::string all;
    for (const Line& line : _lines) {
      if (!line.Pipeline.IsActive()) continue;
      if (!all.empty()) all += ", ";
      all += line.Pipeline.ToString();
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
      const auto* const step = Data.TryGetActiveStep();
      if (step) Pipeline.Enqueue(step->Id());
    }
    void BeginAgain() {
      Pipeline.Interrupt();
      Begin();
    }

    Shared::StoryLineData& Data;
    StoryLinePipeline Pipeline;
    Shared::SharedDataObserver Observer;
  };

  // The step "complete_tutorial" removes everything that the tutorial has locked or hidden, and shows the last lesson.
  void PlayEndOfTutorial() {
    _tutorial->Interrupt();
    std::exchange(_tutorial, nullptr)->Enqueue("complete_tutorial");
  }

  // Called when a scene couldn't be entered. If a step has locked the screen for that scene, the player couldn't press
  // anything now.
  void OnLedBack() {
    for (Line& line : _lines) {
      if (line.Pipeline.HasLockedScreen()) line.BeginAgain();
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

  // Called when the player leaves the base.
  void StateDeactivate() override {
    _observer.reset();
    // Outside the base, nothing would unlock the screen. The step begins again when the player returns.
    if (_pipeline.HasLockedScreen()) _pipeline.Interrupt();
  }

  // The story waits while the base shows something else, but not during a cut scene, which belongs to the story.
  void StateTick() override {
    const BuilderSceneRoot* const root = _scene.Root();
    if (!root) return;
    const bool isBusy = root->Animations->NeedWait() || root->WaitRewardProcess.IsWaitProcess();
    if (root->IsCutSceneActive || !isBusy) _pipeline.Update();
  }

  bool IsPlaying() const override { return _pipeline.IsActive(); }
  std::string WhatPlays() const override { return _pipeline.ToString(); }
  void Dispose() override { _pipeline.Dispose(); }

 private:
  // Plays the next step of the story, unless it belongs to another base than the one where the player is.
  void TryEnqueueCurrentStep() {
    const Shared::StoryLineStepDescription* const step = _user.GetStoryLine("main").TryGetActiveStep();
    if (!step || !_scene.Root() || _pipeline.Has(step->Id())) return;

    const auto* const stepOfBase = dynamic_cast<const Shared::BuilderStoryLineStepDescription*>(step);
    const bool isElsewhere = stepOfBase && stepOfBase->BuilderId != _scene.Root()->BuilderDescription->Id();
    if (!isElsewhere) _pipeline.Enqueue(step->Id());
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

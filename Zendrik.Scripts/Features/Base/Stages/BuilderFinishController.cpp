#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Base/Stages/IFlightToNextBase.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderFinishModel.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Features/Base/States/StoryScenarioState.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {

// Takes the player on to the next base when a base is finished and everything has been shown.
class BuilderFinishController final : public IStateActivatable<BuilderState>, public IStateTickable<BuilderState> {
 public:
  BuilderFinishController(Shared::IUser& user, BuilderSceneProvider& scene, ScenariosService& scenarios,
                          IStoryScenarioActiveStateProvider& stories, IMainStoryLine& mainStory,
                          BuilderFinishModel& model, PopupManager& popups, IFlightToNextBase& flight)
      : _user(user),
        _scene(scene),
        _scenarios(scenarios),
        _stories(stories),
        _mainStory(mainStory),
        _model(model),
        _popups(popups),
        _flight(flight) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    _model.IsBuilderBlocked.SetValue(BuilderIsBlocked());
    co_return;
  }
  void StateDeactivate() override {}

  // Takes the player to the next base as soon as this one is finished.
  void StateTick() override {
    _model.IsBuilderBlocked.SetValue(BuilderIsBlocked());
    if (_model.IsBuilderBlocked.Value()) return;

    const Shared::BuilderDescription& builder = *_scene.Root()->BuilderDescription;
    const bool hasNextBase = !builder.NextBuilderAction.empty();
    if (!hasNextBase || !Shared::BuilderIsFinalGrade(_user, builder)) return;

    // Wait for popups that still have to show what the finished base has brought.
    if (_popups.IsExecutingPopups()) return;
    if (_popups.HasAwaitingPopups({PopupTriggerEvent::BuilderIdle, PopupTriggerEvent::BuilderCompleteAnimation}))
      return;

    // This action makes the next base the player's current one.
    const bool isNextBaseOpen = _user.Metadata().Actions.Get(builder.NextBuilderAction).Make(_user).IsRight();
    if (isNextBaseOpen) _flight.Begin();
  }

 private:
  // Returns whether the base or a story is showing something that nobody should interrupt.
  bool BuilderIsBlocked() const {
    const bool isStoryPlaying = _scenarios.NeedWait() || _stories.HoldsBase() || _mainStory.IsPlaying();
    if (isStoryPlaying) return true;

    const BuilderSceneRoot* const root = _scene.Root();
    if (!root) return true;  // the base isn't loaded
    return root->Animations->NeedWait() || root->WaitRewardProcess.IsWaitProcess() || root->IsCutSceneActive;
  }

  Shared::IUser& _user;
  BuilderSceneProvider& _scene;
  ScenariosService& _scenarios;
  IStoryScenarioActiveStateProvider& _stories;
  IMainStoryLine& _mainStory;
  BuilderFinishModel& _model;
  PopupManager& _popups;
  IFlightToNextBase& _flight;
};

// Locks the buttons at the top of the screen while the base is playing something.
class BuilderUiBlockController final : public IStateActivatable<BuilderState>, Bindings {
 public:
  BuilderUiBlockController(BuilderFinishModel& model, UICommander& commander) : _model(model), _commander(commander) {}

  // The buttons at the top of the screen can be pressed only while _isFree is true.
  Awaiter<> StateActivateAsync(CancellationToken) override {
    _commander.AddInteractableFlagToPathUIButtons(_isFree, ButtonGroup::PathTopPanel);
    Follow(_model.IsBuilderBlocked, [this](bool isBlocked) { _isFree.SetValue(!isBlocked); });
    co_return;
  }
  void StateDeactivate() override {
    ClearBindings();
    _commander.RemoveInteractableFlagFromPathUIButtons(_isFree, ButtonGroup::PathTopPanel);
  }

 private:
  BuilderFinishModel& _model;
  UICommander& _commander;
  Shared::SetFlag _isFree{true};  // the buttons can be pressed while this is true
};

const Services<BuilderFinishModel, BuilderFinishController, BuilderUiBlockController> services;

}  // namespace Zendrik::Game

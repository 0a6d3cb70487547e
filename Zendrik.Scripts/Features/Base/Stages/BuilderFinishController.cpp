#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderFinishModel.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Features/Base/States/NextBuilderDescriptionContext.h"
#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapState.h"
#include "Zendrik.Scripts/Features/StoryLines/StoryScenarioState.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Screens/AvailableForPopupViewObserver.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {

// When a base is finished and all has been shown, takes the player over the map to the next.
class BuilderFinishController final : public IStateActivatable<BuilderState>, public IStateTickable<BuilderState> {
 public:
  BuilderFinishController(Shared::IUser& user, BuilderSceneProvider& scene, ScenariosService& scenarios,
                          IStoryScenarioActiveStateProvider& stories, IMainStoryLine& mainStory,
                          NextBuilderDescriptionContext& context, ZendrikStateMachine& machine,
                          BuilderFinishModel& model, PopupManager& popups, AvailableForPopupViewObserver& screens,
                          GlobalMapSceneProvider& map, InputService& input)
      : _user(user),
        _scene(scene),
        _scenarios(scenarios),
        _stories(stories),
        _mainStory(mainStory),
        _context(context),
        _machine(machine),
        _model(model),
        _popups(popups),
        _screens(screens),
        _map(map),
        _input(input) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    _model.IsBuilderBlocked.SetValue(BuilderIsBlocked());
    co_return;
  }
  void StateDeactivate() override {}

  void StateTick() override {
    _model.IsBuilderBlocked.SetValue(BuilderIsBlocked());
    if (_model.IsBuilderBlocked.Value()) return;
    const Shared::BuilderDescription& builder = *_scene.Root()->BuilderDescription;
    if (builder.NextBuilderAction.empty() || !Shared::BuilderIsFinalGrade(_user, builder)) return;
    if (_popups.IsExecutingPopups() || !_screens.IsAvailableForPopup()) return;
    if (_popups.HasAwaitingPopups({PopupTriggerEvent::BuilderIdle, PopupTriggerEvent::BuilderCompleteAnimation}))
      return;
    if (_user.Metadata().Actions.Get(builder.NextBuilderAction).Make(_user).IsRight()) Forget(ActivateGlobalMap());
  }

 private:
  bool BuilderIsBlocked() const {
    const BuilderSceneRoot* const root = _scene.Root();
    return _scenarios.NeedWait() || _stories.HoldsBase() || _mainStory.IsPlaying() || !root ||
           root->Animations->NeedWait() || root->WaitRewardProcess.IsWaitProcess() || root->IsCutSceneActive;
  }

  Awaiter<> ActivateGlobalMap() {
    _context.SetStoryLineContext();
    _input.SetActiveInput(false);
    try {
      co_await _machine.SwitchToGlobalMap();
    } catch (...) {
      _input.SetActiveInput(true);
      throw;
    }
    _input.SetActiveInput(true);
    if (GlobalMapSceneRoot* const map = _map.Root()) {
      map->ActivateBuilderCutscene([self = ServiceRef(*this)] {
        if (self) Forget(self->BuilderAnimationEnd());
      });
    } else {
      Engine::Logger::LogError("Root global map is NULL");
    }
    co_await _scene.Unload();
  }

  Awaiter<> BuilderAnimationEnd() {
    const auto isOnMap = [this] { return _machine.StateMachineModel().IsIn<GlobalMapState>(); };
    try {
      if (isOnMap() && !_scene.IsSceneLoaded().Value()) co_await _scene.Load();
    } catch (const Framework::Error&) {
      // The state tries once more, and then leads to the board.
    }
    if (isOnMap()) co_await _machine.SwitchToBuilder();
  }

  Shared::IUser& _user;
  BuilderSceneProvider& _scene;
  ScenariosService& _scenarios;
  IStoryScenarioActiveStateProvider& _stories;
  IMainStoryLine& _mainStory;
  NextBuilderDescriptionContext& _context;
  ZendrikStateMachine& _machine;
  BuilderFinishModel& _model;
  PopupManager& _popups;
  AvailableForPopupViewObserver& _screens;
  GlobalMapSceneProvider& _map;
  InputService& _input;
};

// The top panel leads nowhere while the base plays something.
class BuilderUiBlockController final : public IStateActivatable<BuilderState>, Bindings {
 public:
  BuilderUiBlockController(BuilderFinishModel& model, UICommander& commander) : _model(model), _commander(commander) {}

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
  Shared::SetFlag _isFree{true};
};

const Services<BuilderFinishModel, BuilderFinishController, BuilderUiBlockController> services;

}  // namespace Zendrik::Game

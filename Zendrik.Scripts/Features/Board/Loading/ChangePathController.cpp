#include <optional>

#include "Engine/Frames/Waits.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Loading/ChangePathModel.h"
#include "Zendrik.Scripts/Features/Board/Loading/PathLoadingScreen.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {

// Builds the board anew when the player moves to another path, because the board's scene and services are made for one
// path only. A loading screen covers this. Afterwards, the player is on the board. If the path changes again in the
// meantime, the board is built once more.
class ChangePathController : public IScopeStarter<SessionInstaller>,
                             public IStateActivatable<PathState>,
                             public IDisposable {
 public:
  ChangePathController(Shared::IUser& user, ChangePathModel& model, PathSceneProvider& scene,
                       ZendrikStateMachine& states, ScopesManager& scopes, PathLoadingViewFactory& screens,
                       AnalyticsModel& analytics)
      : _user(user),
        _model(model),
        _scene(scene),
        _states(states),
        _scopes(scopes),
        _screens(screens),
        _analytics(analytics) {
    _observer.emplace(user.CurrentPath().PathData, [this] {
      _model.IsBoardStale = true;
      if (_isActive) BeginLoad();
    });
  }

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    _isActive = true;
    co_return;
  }
  Awaiter<> StateActivateAsync(CancellationToken) override {
    BeginLoad();
    co_return;
  }
  void StateDeactivate() override {}
  void Dispose() override {
    _observer.reset();
    OwnCoroutines().Abandon();
  }

 private:
  void BeginLoad() {
    if (_model.IsBoardStale && (!_load || _load->IsCompleted() || _load->IsAbandoned())) {
      Framework::Forget(_load.emplace(Load()));
    }
  }

  Awaiter<> Load() {
    // The action that has changed the path is still being made.
    co_await Engine::NextFrame();
    while (_model.IsBoardStale) {
      PathLoadingViewModel screen(_user.CurrentPath().Path(), _analytics);
      const auto view = co_await _screens.CreateAsync(screen);
      co_await screen.LoadDataAsync();
      if (view) co_await screen.FadeIn();
      while (_model.IsBoardStale) co_await Rebuild();
      screen.Close();
      while (view && view->Root()->IsActive()) co_await Engine::NextFrame();
    }
  }

  Awaiter<> Rebuild() {
    const GameStateMachineModel& game = _states.StateMachineModel();
    while (game.IsSwitchingState()) co_await Engine::NextFrame();
    if (std::exchange(_model.ReloadState, false) || game.IsIn<PathState>()) co_await _states.SwitchToEmptyAsync(true);

    ScopeModel& scope = _scopes.Get(ScopeNames::Path);
    scope.Destroy();
    if (PathSceneRoot* board = _scene.Root()) board->Dispose();
    co_await _scene.Unload();
    // The old services and what they hold go at the end of the frame.
    co_await Engine::NextFrame();

    _model.IsBoardStale = false;
    co_await _scene.Load();
    co_await scope.Load();
    co_await _states.SwitchToPathAsync();
    while (game.IsIn<PathState>() && !game.State()->IsActivatablesCompleted()) co_await Engine::NextFrame();
  }

  Shared::IUser& _user;
  ChangePathModel& _model;
  PathSceneProvider& _scene;
  ZendrikStateMachine& _states;
  ScopesManager& _scopes;
  PathLoadingViewFactory& _screens;
  AnalyticsModel& _analytics;
  std::optional<Shared::SharedDataObserver> _observer;
  std::optional<Awaiter<>> _load;
  bool _isActive = false;
};

namespace {
const Services<ChangePathModel, ChangePathController> services;
}  // namespace

}  // namespace Zendrik::Game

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

// Builds the board again when the player moves to another path, because the board's scene and services are made for one
// path only. Afterwards, the player is on the board.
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
      // While the session is still starting, the board can't be built yet. StateActivateAsync does it when the player
      // enters the board.
      if (_hasSessionStarted) BeginLoad();
    });
  }

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    _hasSessionStarted = true;
    co_return;
  }
  // The path may have changed before the player enters the board.
  Awaiter<> StateActivateAsync(CancellationToken) override {
    BeginLoad();
    co_return;
  }
  void StateDeactivate() override {}
  void Dispose() override {
    _observer.reset();
    OwnCoroutines().Abandon();  // ends Load, if it is still running
  }

 private:
  void BeginLoad() {
    const bool isLoading = _load && !_load->IsCompleted() && !_load->IsAbandoned();
    if (_model.IsBoardStale && !isLoading) Framework::Forget(_load.emplace(Load()));
  }

  Awaiter<> Load() {
    // Wait for the next frame, because the action that has changed the path is still being made.
    co_await Engine::NextFrame();

    // The path may change again while the loading screen fades out.
    while (_model.IsBoardStale) co_await RebuildBehindLoadingScreen();
  }

  Awaiter<> RebuildBehindLoadingScreen() {
    PathLoadingViewModel screen(_user.CurrentPath().Path(), _analytics);
    const auto view = co_await _screens.CreateAsync(screen);  // null if the screen can't be loaded
    co_await screen.LoadDataAsync();
    if (view) co_await screen.FadeIn();

    while (_model.IsBoardStale) co_await Rebuild();  // again if the path has changed during Rebuild

    screen.Close();
    while (view && view->Root()->IsActive()) co_await Engine::NextFrame();  // until it has faded out
  }

  // Completes when everything on the new board is ready.
  Awaiter<> Rebuild() {
    co_await LeaveState();
    ScopeModel& services = _scopes.Get(ScopeNames::Path);
    co_await Unload(services);

    // If the path changes while the next board is being loaded, the flag becomes true again, and the board is built
    // once more.
    _model.IsBoardStale = false;
    co_await _scene.Load();
    co_await services.Load();
    co_await _states.SwitchToPathAsync();

    const GameStateMachineModel& game = _states.StateMachineModel();
    while (game.IsIn<PathState>() && !game.State()->IsActivatablesCompleted()) co_await Engine::NextFrame();
  }

  // A player who isn't on the board, but in the base, for example, usually stays there until the new board is ready.
  Awaiter<> LeaveState() {
    // Wait if the player is just on the way from one place of the game to another.
    const GameStateMachineModel& game = _states.StateMachineModel();
    while (game.IsSwitchingState()) co_await Engine::NextFrame();

    // With `ReloadState`, the player also has to leave any other place, such as the base.
    const bool mustLeave = game.IsIn<PathState>() || _model.ReloadState;
    _model.ReloadState = false;  // it only counts for this change of the path
    if (mustLeave) co_await _states.SwitchToEmptyAsync(/*clearPrevious=*/true);
  }

  Awaiter<> Unload(ScopeModel& services) {
    services.Destroy();
    if (PathSceneRoot* board = _scene.Root()) board->Dispose();
    co_await _scene.Unload();
    co_await Engine::NextFrame();  // everything that belonged to the old board is destroyed at the end of the frame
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
  bool _hasSessionStarted = false;
};

namespace {
const Services<ChangePathModel, ChangePathController> services;
}  // namespace

}  // namespace Zendrik::Game

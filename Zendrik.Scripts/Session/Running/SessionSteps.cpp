#include "Zendrik.Scripts/Session/Running/SessionSteps.h"

#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Promises/Together.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/States/SceneState.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {

// Returns the scope of the present game state, such as the board, in which lessons find their services.
Engine::Scope* ActualResolverProvider::ActualResolver() const {
  if (!_model.State()) return nullptr;

  // The repair of the base and states without a scene have no services of their own for lessons.
  const auto* const state = dynamic_cast<const SceneStateBase*>(_model.State());
  const bool hasScene = state != nullptr;
  if (!hasScene || state->Is<FixingBuilderState>()) return &_session;
  return _scopes.Get(state->ScopeName()).LifetimeScope();
}

// The scopes of duels and heists are missing here, because they are opened below the board's scope.
struct SessionScopesManagerInitializer {
  // The scopes are opened later.
  explicit SessionScopesManagerInitializer(ScopesManager& scopes) {
    scopes.CreateScopeModel<PathInstaller>(ScopeNames::Path);
    scopes.CreateScopeModel<BuilderInstaller>(ScopeNames::Builder);
    scopes.CreateScopeModel<EquipInstaller>(ScopeNames::Equip);
    scopes.CreateScopeModel<RaidInstaller>(ScopeNames::Raid);
    scopes.CreateScopeModel<GlobalMapInstaller>(ScopeNames::GlobalMap);
    scopes.CreateScopeModel<CharacterCustomizationInstaller>(ScopeNames::CharacterCustomization);
    scopes.CreateScopeModel<InventoryInstaller>(ScopeNames::Inventory);
    scopes.CreateScopeModel<CompletedBuilderInstaller>(ScopeNames::CompletedBuilder);
    scopes.CreateScopeModel<FixingBuilderInstaller>(ScopeNames::FixingBuilder);
  }
};

class StartGameSessionLoader final : public IInitialStepsLoader {
 public:
  explicit StartGameSessionLoader(All<IInitialSessionStep> steps) : _steps(std::move(steps)) {}

  Awaiter<> Execute(CancellationToken token) override {
    for (IInitialSessionStep& step : _steps) {
      Engine::Logger::Log("step " + Framework::TypeName(typeid(step)) + " - start async", "client");
      co_await step.Execute(token);
      if (token.IsCancelled()) co_return;
    }
  }

 private:
  const All<IInitialSessionStep> _steps;
};

// Loads a session, and takes the player to the board.
class SessionController final : public Service {
 public:
  SessionController(GameLoadingStateProvider& loadingState, ZendrikStateMachine& stateMachine,
                    All<IInitialStepsLoader> loaders, Shared::IUser& user, ScopesManager& scopes)
      : _loadingState(loadingState.GameLoadingState),
        _stateMachine(stateMachine),
        _loaders(std::move(loaders)),
        _user(user),
        _scopes(scopes) {}

  // The token is cancelled when the session is closed.
  Awaiter<> Load(CancellationToken token) {
    _loadingState.SetValue(GameLoadStateType::SessionLoad);
    for (IInitialStepsLoader& loader : _loaders) {
      co_await loader.Execute(token);
      if (token.IsCancelled()) co_return;
    }

    // The services of the board and the base are started now, so that the player can enter both without waiting.
    co_await Framework::AllOf(
        std::vector{_scopes.Get(ScopeNames::Path).Load(), _scopes.Get(ScopeNames::Builder).Load()});
    if (token.IsCancelled()) co_return;

    // The tutorial decides itself where the player begins.
    if (!IsInTutorial() && !_stateMachine.StateMachineModel().IsIn<PathState>()) {
      co_await _stateMachine.SwitchToPathAsync(/*unloadCurrentScene=*/false);
    }
    if (!token.IsCancelled()) _loadingState.SetValue(GameLoadStateType::GameReady);
  }

 private:
  bool IsInTutorial() const {
    if (!_user.Metadata().StoryLines.Contains("tutorial")) return !IsTutorialComplete(_user);
    return _user.GetStoryLine("tutorial").TryGetActiveStep() != nullptr;
  }

  Tools::Property<GameLoadStateType>& _loadingState;
  ZendrikStateMachine& _stateMachine;
  const All<IInitialStepsLoader> _loaders;
  Shared::IUser& _user;
  ScopesManager& _scopes;
};

class SessionScopeLoader final : public IScopeLoader<SessionInstaller> {
 public:
  SessionScopeLoader(All<ISessionPreloader> preloaders, SessionController& session)
      : _preloaders(std::move(preloaders)), _session(session) {}

  Awaiter<> ScopeLoadAsync(CancellationToken token) override {
    for (ISessionPreloader& preloader : _preloaders) {
      co_await preloader.Load(token);
      if (token.IsCancelled()) co_return;
    }
    co_await _session.Load(token);
  }

 private:
  const All<ISessionPreloader> _preloaders;
  SessionController& _session;
};

const Services<ActualResolverProvider, SessionScopesManagerInitializer, StartGameSessionLoader, SessionController,
               SessionScopeLoader>
    services;

}  // namespace Zendrik::Game

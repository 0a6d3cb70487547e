#pragma once

#include <string>

#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

class ISceneProvider;
struct CameraSettings;

// A game state is what the player is doing at the moment: they are on the board, in the base, on the map and so on.
// Exactly one state is the current one (see GameStateMachineModel.h). Each state is a service of the session, and can
// be entered and left any number of times.
class IState : public virtual Service {
 public:
  // Null if the state has no scene.
  virtual ISceneProvider* AnySceneProvider() const { return nullptr; }
  // Null while the state's scene isn't loaded.
  const Game::CameraSettings* CameraSettings() const;

  // Returns true if the player only passes through this state. Going back never leads to such a state.
  bool IsTransitioning() const { return _isTransitioning; }
  // True from when Enter has ended until Exit is called.
  bool IsActive() const { return _isActive; }
  // Returns true while all services that work in this state are active (see StateHooks.h).
  bool IsActivatablesCompleted() const { return _isActivatablesCompleted; }
  void SetActivatablesComplete(bool isComplete) { _isActivatablesCompleted = isComplete; }

  Awaiter<> Enter();
  void Exit(IState& next);

  // Classes derived from TState don't count. TState needs only to be declared.
  template <class TState>
  bool Is() const {
    return Is(Engine::KeyOf<TState>());
  }
  bool Is(Engine::ServiceKey type) const;
  // Returns the name of the state's class, such as "PathState".
  std::string Name() const;

 protected:
  explicit IState(bool isTransitioning) : _isTransitioning(isTransitioning) {}

  // The token is cancelled when the state is left, even if OnEnter hasn't ended.
  virtual Awaiter<> OnEnter(CancellationToken token) = 0;
  virtual void OnExit(IState& next) = 0;

 private:
  const bool _isTransitioning;
  bool _isActive = false;
  bool _isActivatablesCompleted = false;
  Framework::CancellationSource _source;
};

// The player is nowhere: at the beginning and the end of a session, and on some ways between two states.
class EmptyState final : public IState {
 public:
  EmptyState() : IState(true) {}

 private:
  Awaiter<> OnEnter(CancellationToken) override { return Framework::ToAsync(); }
  void OnExit(IState&) override {}
};

}  // namespace Zendrik::Game

#pragma once

#include <string>

#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

class ISceneProvider;
struct CameraSettings;

// One mode of the game. Each is a service of the session, and is entered and left any number of times.
class IState : public virtual Service {
 public:
  // Null for a state without a scene.
  virtual ISceneProvider* AnySceneProvider() const { return nullptr; }
  // Those of its scene, while that is loaded.
  const Game::CameraSettings* CameraSettings() const;

  // The player never comes back to it by going back.
  bool IsTransitioning() const { return _isTransitioning; }
  // From the end of Enter to Exit.
  bool IsActive() const { return _isActive; }
  // All of its hooks have been activated.
  bool IsActivatablesCompleted() const { return _isActivatablesCompleted; }
  void SetActivatablesComplete(bool isComplete) { _isActivatablesCompleted = isComplete; }

  Awaiter<> Enter();
  void Exit(IState& next);

  // Of exactly that class, which need only be declared.
  template <class TState>
  bool Is() const {
    return Is(Engine::KeyOf<TState>());
  }
  bool Is(Engine::ServiceKey type) const;
  std::string Name() const;

 protected:
  explicit IState(bool isTransitioning) : _isTransitioning(isTransitioning) {}

  // The token is cancelled when the state is left.
  virtual Awaiter<> OnEnter(CancellationToken token) = 0;
  virtual void OnExit(IState& next) = 0;

 private:
  const bool _isTransitioning;
  bool _isActive = false;
  bool _isActivatablesCompleted = false;
  Framework::CancellationSource _source;
};

// Between two states with scenes, and at both ends of a session.
class EmptyState final : public IState {
 public:
  EmptyState() : IState(true) {}

 private:
  Awaiter<> OnEnter(CancellationToken) override { return Framework::ToAsync(); }
  void OnExit(IState&) override {}
};

}  // namespace Zendrik::Game

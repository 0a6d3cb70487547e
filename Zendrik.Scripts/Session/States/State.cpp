#include "Zendrik.Scripts/Session/States/State.h"

#include <string_view>

#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"

namespace Zendrik::Game {

const Services<EmptyState> services;

const CameraSettings* IState::CameraSettings() const {
  const ISceneProvider* provider = AnySceneProvider();
  const ISceneRoot* root = provider ? provider->AnyRoot() : nullptr;
  return root ? root->GetCameraSettings() : nullptr;
}

Awaiter<> IState::Enter() {
  _source = {};  // a new one each time, because Exit cancels it
  const CancellationToken token = _source.Token();
  co_await OnEnter(token);

  // The player may have left the state before it was ready.
  const bool wasLeft = token.IsCancelled();
  if (!wasLeft) _isActive = true;
}

void IState::Exit(IState& next) {
  _source.Cancel();
  OnExit(next);
  _isActive = false;
}

bool IState::Is(Engine::ServiceKey type) const {
  return std::string_view(typeid(*this).name()) == type;
}

std::string IState::Name() const {
  return Engine::ServiceName(typeid(*this).name());
}

}  // namespace Zendrik::Game

/*
 * Builds and ends the object that screens share, and hands it out through _current. The
 * constructor makes the services, then puts a copy of the layers into the scene. It sets _current
 * last, so if it throws, _current is left as it was.
 */
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

#include "Engine/Content/Assets.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/UIViewModelService.h"
#include "Zendrik.Scripts/Interface/Presenters/UIPresenterService.h"

namespace Zendrik::Game {

ScreenContext::ScreenContext()
    : _viewModels(std::make_unique<UIViewModelService>()), _presenters(std::make_unique<UIPresenterService>()) {
  const auto* const layers = dynamic_cast<Engine::Object*>(Engine::Assets::Current().LoadForGood("Layers"));
  if (!layers) throw Framework::KeyNotFoundError("There is no template \"Layers\".");

  // The first scene stays until the program ends, so the layers are put there.
  _layers = Engine::World::Current().FirstScene().Add(layers->Clone()).Find<UILayerStackManager>();
  _current = this;  // from now on, Current returns this object
}

ScreenContext::~ScreenContext() {
  // The members are destroyed after this body, so a screen that stops listening to the back key
  // then finds no context, and ListenToBackButton returns at once.
  if (_current == this) _current = nullptr;
  if (_layers) Destroy(_layers->Owner());
}

ScreenContext& ScreenContext::Current() {
  if (!_current) throw Framework::InvalidOperationError("There is no screen context.");
  return *_current;
}

void ScreenContext::CallSound(const std::optional<std::string>& audioContainerKey, bool isShow) {
  // Without a context or a key, nothing is raised.
  if (_current && audioContainerKey) _current->DialogSound.Raise(*audioContainerKey, isShow);
}

}  // namespace Zendrik::Game

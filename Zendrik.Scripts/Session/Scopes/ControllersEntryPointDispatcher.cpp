#include "Orvane.Tools/Controllers/Controllers.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

// IController comes from a library that doesn't know scopes, so the scope can't call it without this class.
class ControllersEntryPointDispatcher final : public IStartable, public IDisposable {
 public:
  explicit ControllersEntryPointDispatcher(All<Tools::IController> controllers)
      : _controllers(std::move(controllers)) {}

  void Start() override {
    while (_active < _controllers.size()) {
      // Counted first, so that the controller is also deactivated if its Activate throws an error or ends the scope.
      Tools::IController& next = _controllers[_active];
      ++_active;
      next.Activate();
    }
  }
  void Dispose() override {
    for (std::size_t i = 0; i < _active; ++i) _controllers[i].Deactivate();
  }

 private:
  const All<Tools::IController> _controllers;
  std::size_t _active = 0;  // how many of them have been activated
};

const Services<ControllersEntryPointDispatcher> services;

}  // namespace Zendrik::Game

#include "Orvane.Tools/Controllers/Controllers.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

// Activates all IControllers of its scope when the scope starts, and deactivates them when the scope ends, both in the
// order in which they were registered. IController comes from a library that doesn't know scopes, so the scope can't
// call it without this class.
class ControllersEntryPointDispatcher final : public IStartable, public IDisposable {
 public:
  explicit ControllersEntryPointDispatcher(All<Tools::IController> controllers)
      : _controllers(std::move(controllers)) {}

  // Called when the scope, a set of services, starts. Activates all its controllers, and Dispose deactivates them
  // again.
  void Start() override {
    while (_active < _controllers.size()) {
      // Each controller is counted before it is activated. So it is also deactivated if its Activate throws an error or
      // ends the scope.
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

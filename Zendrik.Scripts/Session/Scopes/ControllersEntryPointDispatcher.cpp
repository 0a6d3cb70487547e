#include "Orvane.Tools/Controllers/Controllers.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

// Keeps the plain controllers of its scope active from its start to its end. Both go in the order of registration.
class ControllersEntryPointDispatcher final : public IStartable, public IDisposable {
 public:
  explicit ControllersEntryPointDispatcher(All<Tools::IController> controllers)
      : _controllers(std::move(controllers)) {}

  void Start() override {
    while (_active < _controllers.size()) _controllers[_active++].Activate();
  }
  void Dispose() override {
    for (std::size_t i = 0; i < _active; ++i) _controllers[i].Deactivate();
  }

 private:
  const All<Tools::IController> _controllers;
  std::size_t _active = 0;
};

const Services<ControllersEntryPointDispatcher> services;

}  // namespace Zendrik::Game

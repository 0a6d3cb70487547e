#include "Zendrik.Scripts/Session/Errors/ExceptionsModel.h"

#include "Engine/Log/Log.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

// Each exception in the engine's log stops the game, such as one that nobody has caught.
class LogMessageExceptionController final : public IStartable, public IDisposable {
 public:
  explicit LogMessageExceptionController(ExceptionsModel& exceptions) : _exceptions(exceptions) {}

  void Start() override {
    _written = Engine::Log::Written().Listen(Framework::On<&LogMessageExceptionController::OnWritten>(this));
  }
  void Dispose() override { _written = {}; }

 private:
  void OnWritten(const Engine::LogEntry& entry) {
    if (entry.Kind != Engine::LogKind::Exception) return;
    _exceptions.Process(SystemExceptionParameters(entry.Text, entry.Stack));
  }

  ExceptionsModel& _exceptions;
  Framework::Subscription _written;
};

const Services<ExceptionsModel, LogMessageExceptionController> services;

}  // namespace Zendrik::Game

/*
 * Provides an IDebugLogger that draws nothing, so code that makes labels can run without them.
 * Callers that ask IsActiveDebugInfo first skip their calls, and the others get the same empty
 * label each time.
 */
#include "Zendrik.Scripts/Session/Development/DebugLogger.h"

#include "Engine/Scopes/ServiceClass.h"

namespace Zendrik::Game {
namespace {

// Shows no labels.
class DummyLogger final : public IDebugLogger {
 public:
  bool IsActiveDebugInfo() const override { return false; }
  IDebugMessageLog& LogWorld(std::string_view, const LogParams&) override { return _empty; }
  IDebugMessageLog& LogWorld(std::string_view, const LookToCameraLogParams&) override { return _empty; }
  IDebugMessageLog& LogWorld(std::string_view, const RotationFixedLogParams&) override { return _empty; }
  IDebugMessageLog& LogCanvas(std::string_view, const LogParams&) override { return _empty; }

 private:
  // It has no state, so all callers can share one object.
  struct EmptyDebugMessageLog final : IDebugMessageLog {
    void SetText(std::string_view) override {}
  } _empty;
};

const Engine::Services<DummyLogger> services;

}  // namespace
}  // namespace Zendrik::Game

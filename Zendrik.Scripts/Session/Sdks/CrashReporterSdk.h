#pragma once

#include <optional>
#include <string>

#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Promises/Awaiter.h"

namespace Zendrik::Game {

// Between AttachToLog and DetachFromLog, the crash reporter also gets what is written by the Engine::Logger. So Log
// must not use the Engine::Logger itself, or it would never end.
class ICrashReporterSdk : public Engine::ICrashReporter {
 public:
  ~ICrashReporterSdk() override { DetachFromLog(); }

  // Returns what the crash reporter needs and the device doesn't have, or std::nullopt if nothing is missing.
  virtual Framework::Awaiter<std::optional<std::string>> CheckAndFixDependencies() = 0;
  // From now on, exceptions that nobody catches are reported as crashes.
  virtual void Start() = 0;
  virtual void SetCollectionEnabled(bool isEnabled) = 0;
  virtual Framework::Awaiter<std::string> GetAppInstanceId() = 0;
  virtual void SetCustomKey(const std::string& key, const std::string& value) = 0;
  virtual void SetUserId(const std::string& id) = 0;

  bool IsRunning() const { return Engine::Logger::CrashReporter == this; }
  void AttachToLog() {
    Engine::Logger::CrashReporter = this;
    Engine::Logger::EnableCrashReports = true;
  }
  void DetachFromLog() {
    if (!IsRunning()) return;
    Engine::Logger::CrashReporter = nullptr;
    Engine::Logger::EnableCrashReports = false;
  }
};

}  // namespace Zendrik::Game

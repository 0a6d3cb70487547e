#pragma once

#include <optional>
#include <string>

#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Promises/Awaiter.h"

namespace Zendrik::Game {

// A failure of the SDK itself, which the game can do without.
struct CrashReporterError : Framework::Error {
  using Error::Error;
};

// Collects crashes, with the log lines that led to them. It runs while the log writes to it.
class ICrashReporterSdk : public Engine::ICrashReporter {
 public:
  ~ICrashReporterSdk() override { DetachFromLog(); }

  // Tells what the device lacks for it, if anything.
  virtual Framework::Awaiter<std::optional<std::string>> CheckAndFixDependencies() = 0;
  // What nobody catches counts as fatal.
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

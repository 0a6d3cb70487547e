/*
 * Passes the network library's log lines to the engine's logger under one common tag, each at its
 * own level.
 */
#pragma once

#include "Engine/Log/Logger.h"
#include "Orvane.Local.Network/NetworkLogger.h"

namespace Zendrik::Game {

// Debug lines are kept only for crash reports.
class EngineNetworkLogger final : public Network::INetworkLogger {
 public:
  // Read anew at each call, so a later change of either setting counts. Debug doesn't check it and
  // passes on whatever it gets.
  bool KeepsDebug() const override { return Engine::Logger::CrashReporter && Engine::Logger::EnableCrashReports; }
  void Debug(const std::string& text) override { Engine::Logger::Log(text, Tag); }
  void Warning(const std::string& text) override { Engine::Logger::LogWarning(text, Tag); }
  void Error(const std::string& text) override { Engine::Logger::LogError(text, Tag); }

 private:
  static constexpr std::string_view Tag = "network";
};

}  // namespace Zendrik::Game

#pragma once

#include <exception>
#include <string>
#include <string_view>
#include <variant>

#include "Orvane.Framework/Logging/StructuredLogger.h"

// The game's own log. Each line says in which frame it was written and what it is about:
//
//   Logger::Log("Connected", "network");        // [120][network] Connected
//   Logger::LogError("No sprite", this);        // [120][Toolbar (Canvas)] No sprite
//
// Errors reach the engine's log. Everything else is kept by the crash reporter alone, to be sent along with a report.
// Only the main thread writes here.
namespace Engine {

class Entity;

class ICrashReporter {
 public:
  virtual ~ICrashReporter() = default;
  // Keeps a line for the reports that may follow.
  virtual void Log(const std::string& line) = 0;
  // Reports an error that the game survived.
  virtual void RecordException(const std::exception_ptr& exception) = 0;
};

// Nothing, a tag for where the line comes from, or the object that it is about.
using LogContext = std::variant<std::monostate, std::string_view, const Entity*>;

class Logger {
 public:
  // Whoever starts the crash reporter sets it, and switches the reports on once it may receive them. It outlives its
  // last line.
  static inline ICrashReporter* CrashReporter = nullptr;
  static inline bool EnableCrashReports = false;

  static void Log(std::string_view info, const LogContext& context = {});
  static void LogWarning(std::string_view info, const LogContext& context = {}) { Log(info, context); }
  static void LogDebug(std::string_view info, const LogContext& context = {}) { Log(info, context); }
  // Shows no tag. The cause is the exception that the info tells of. Within a catch block, that is the caught one.
  static void LogError(std::string_view info, const LogContext& context = {},
                       const std::exception_ptr& cause = std::current_exception());

  // Reported whether reports are switched on or not.
  static void LogException(const std::exception_ptr& exception, const Entity* context = nullptr);
  static void SendCrashReport(const std::exception_ptr& exception);

  // For rules that know no engine. Of what they say, errors alone are written.
  static Framework::StructuredLogger CreateStructuredLogger();
  // Writes an event by its level.
  static void Emit(const Framework::LogEvent& event);
};

}  // namespace Engine

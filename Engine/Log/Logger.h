#pragma once

#include <exception>
#include <string>
#include <string_view>
#include <variant>

#include "Orvane.Framework/Logging/StructuredLogger.h"

// The game's own log. Each line begins with the number of the frame, and what the line is about:
//
//   Logger::Log("Connected", "network");        // [120][network] Connected
//   Logger::LogError("No sprite", this);        // [120][Toolbar (Canvas)] No sprite
//
// Errors are also written to the engine's log (Log.h). All other lines go only to the crash reporter, which sends them
// together with the next report. Only the main thread may write here.
namespace Engine {

class Entity;

// Sends reports about errors to the developers.
class ICrashReporter {
 public:
  virtual ~ICrashReporter() = default;
  // Keeps a line, and sends it together with the next report.
  virtual void Log(const std::string& line) = 0;
  // Reports an error after which the game goes on.
  virtual void RecordException(const std::exception_ptr& exception) = 0;
};

// What a line is about: nothing, a tag such as "network", or an object.
using LogContext = std::variant<std::monostate, std::string_view, const Entity*>;

class Logger {
 public:
  // CrashReporter is null if no reporter is running, and must exist until the last line is written. If
  // EnableCrashReports is false, it only gets the exceptions that are passed to LogException.
  static inline ICrashReporter* CrashReporter = nullptr;
  static inline bool EnableCrashReports = false;

  static void Log(std::string_view info, const LogContext& context = {});
  static void LogWarning(std::string_view info, const LogContext& context = {}) { Log(info, context); }
  static void LogDebug(std::string_view info, const LogContext& context = {}) { Log(info, context); }
  // If `context` is an object, the line names it. `cause` is the exception that has led to the error: by default, the
  // one that is being caught.
  static void LogError(std::string_view info, const LogContext& context = {},
                       const std::exception_ptr& cause = std::current_exception());

  // Reports the exception even if EnableCrashReports is false.
  static void LogException(const std::exception_ptr& exception, const Entity* context = nullptr);
  // Reports an exception without logging it.
  static void SendCrashReport(const std::exception_ptr& exception);

  // Returns a logger for the game's rules, which can't use the engine. Only errors are written to it.
  static Framework::StructuredLogger CreateStructuredLogger();
  // Writes an event as an error or as a normal line, depending on its level.
  static void Emit(const Framework::LogEvent& event);
};

}  // namespace Engine

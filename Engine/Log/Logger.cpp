/*
 * Builds the lines of the game's log and passes them to the crash reporter, the engine's log or
 * both. Errors and exceptions reach the engine's log whatever the settings are; other lines are
 * dropped unless reports are sent. The two static settings are read anew at each call.
 */
#include "Engine/Log/Logger.h"

#include <fmt/format.h>

#include "Engine/Frames/Time.h"
#include "Engine/Log/Log.h"
#include "Engine/Log/StackTraces.h"
#include "Engine/Objects/Entity.h"

namespace Engine {
namespace {

// Returns null for a tag, for an empty context and for a null object alike, so callers need only
// one check.
const Entity* EntityOf(const LogContext& context) {
  const auto* entity = std::get_if<const Entity*>(&context);
  return entity ? *entity : nullptr;
}

// Returns the whole line, such as "[120][network] Connected".
std::string CreateMessage(std::string_view info, const LogContext& context) {
  std::string line = fmt::format("[{}]", Time::Frame());
  if (const auto* tag = std::get_if<std::string_view>(&context)) {
    line += fmt::format("[{}]", *tag);
  } else if (const Entity* entity = EntityOf(context)) {
    line += fmt::format("[{}]", ToText(*entity));
  }
  return line.append(" ").append(info);
}

bool SendsReports() {
  return Logger::EnableCrashReports && Logger::CrashReporter;
}

}  // namespace

void Logger::Log(std::string_view info, const LogContext& context) {
  // Without a reporter, the line isn't even formatted.
  if (SendsReports()) CrashReporter->Log(CreateMessage(info, context));
}

void Logger::LogError(std::string_view info, const LogContext& context, const std::exception_ptr& cause) {
  const Entity* entity = EntityOf(context);
  const std::string line = CreateMessage(info, entity);
  // The reporter gets the stack as text below the line, while the engine's log gets `cause`
  // itself.
  if (SendsReports()) CrashReporter->Log(cause ? line + '\n' + StackOf(cause) : line);
  // Before `::`, C++ ignores functions, so this is the class Engine::Log, not Logger::Log.
  Log::Error(line, entity, cause);
}

void Logger::LogException(const std::exception_ptr& exception, const Entity* context) {
  if (CrashReporter) CrashReporter->RecordException(exception);
  Log::Exception(exception, context);
}

void Logger::SendCrashReport(const std::exception_ptr& exception) {
  if (SendsReports()) CrashReporter->RecordException(exception);
}

Framework::StructuredLogger Logger::CreateStructuredLogger() {
  return {Framework::LogLevel::Error, &Logger::Emit};
}

void Logger::Emit(const Framework::LogEvent& event) {
  // Lower levels end here, before the event's exception is looked at.
  if (event.Level < Framework::LogLevel::Error) return Log(event.Text);
  if (event.Exception) LogException(event.Exception);
  LogError(event.Text);
}

}  // namespace Engine

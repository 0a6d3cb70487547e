#include "Zendrik.Scripts/Common/Diagnostics/CrashReportException.h"

#include <fmt/format.h>

#include "Orvane.Framework/Text/EnumName.h"

namespace Zendrik::Game {
namespace {

// Removes the "at", or another short word, from the beginning of a stack trace such as "at Lobby.Start". The
// constructor writes an "at" of its own.
std::string_view Trim(std::string_view stackTrace) {
  const std::size_t space = stackTrace.substr(0, 5).find(' ');
  const bool beginsWithShortWord = stackTrace.size() > 4 && space != stackTrace.npos;
  return beginsWithShortWord ? stackTrace.substr(space) : stackTrace;
}

}  // namespace

CrashReportException::CrashReportException(CrashReportExceptionType type, std::string message,
                                           std::string_view stackTrace, int errorCode)
    : CrashReportException(type, fmt::format("error_code_{0}", errorCode), std::move(message), stackTrace) {}

CrashReportException::CrashReportException(CrashReportExceptionType type, std::string_view prefix, std::string message,
                                           std::string_view stackTrace)
    : Error(std::move(message)),
      _stackTrace(fmt::format("at {}{}.{}", Framework::EnumName(type), prefix, Trim(stackTrace))) {}

}  // namespace Zendrik::Game

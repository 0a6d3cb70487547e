#pragma once

#include <string>
#include <string_view>

#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Game {

enum class CrashReportExceptionType { Start, Quit, ReStart };

// What the crash reporter is given for an error that the player was shown. Reports are sorted by their stack trace, so
// its first line names the kind of error and its code.
class CrashReportException : public Framework::Error {
 public:
  CrashReportException(CrashReportExceptionType type, std::string message, std::string_view stackTrace, int errorCode);
  CrashReportException(CrashReportExceptionType type, std::string_view prefix, std::string message,
                       std::string_view stackTrace);

  const std::string& StackTrace() const { return _stackTrace; }

 private:
  std::string _stackTrace;
};

}  // namespace Zendrik::Game

#pragma once

#include <string>
#include <string_view>

#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Game {

enum class CrashReportExceptionType { Start, Quit, ReStart };

// The error that the crash reporter gets when an error dialog is shown. The crash reporter groups its reports by the
// stack trace. So the first line of StackTrace() names the kind of error and its code, such as
// "at ReStarterror_code_1234.", and equal errors come into the same group.
class CrashReportException : public Framework::Error {
 public:
  CrashReportException(CrashReportExceptionType type, std::string message, std::string_view stackTrace, int errorCode);
  // For errors without an error code. `prefix` names the kind of error instead: with "pay", the first line of
  // StackTrace() is "at ReStartpay.".
  CrashReportException(CrashReportExceptionType type, std::string_view prefix, std::string message,
                       std::string_view stackTrace);

  const std::string& StackTrace() const { return _stackTrace; }

 private:
  std::string _stackTrace;
};

}  // namespace Zendrik::Game

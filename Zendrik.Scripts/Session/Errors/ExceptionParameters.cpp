/*
 * Builds the errors that the game reports. A constant table holds what is fixed for each kind: the
 * printed name, the two text keys and two flags. OfKind copies one row into a new
 * ExceptionParameters and adds the caller's condition and stack trace. The functions at the end
 * choose the kind, and the one for technical works also fills in two times. KindName goes back to
 * the table through the error's Kind, and ToString uses it to begin its text.
 */
#include "Zendrik.Scripts/Session/Errors/ExceptionParameters.h"

#include <fmt/format.h>

namespace Zendrik::Game {
namespace {

using Terms = ExceptionDialogConstants;

struct KindOfException {
  const char* Name;
  bool IsErrorRestartNeed;
  const char* CaptionTerm;
  const char* DescriptionTerm;
  // Of the kinds that have a function below, only System and NotStored have false here.
  bool SendToCrashReporter;
};

// In the order of ExceptionKind.
constexpr KindOfException KindsOfExceptions[] = {
    {"ExceptionParameters", false, "", "", false},
    {"SystemExceptionParameters", true, Terms::HeaderTerm, Terms::SystemExceptionTerm, false},
    {"NetworkExceptionParameters", false, Terms::NetworkHeaderTerm, Terms::NetworkExceptionTerm, true},
    {"LoadingExceptionParameters", true, Terms::HeaderTerm, Terms::GameLoadingExceptionTerm, true},
    {"VersionNotFoundParameters", false, Terms::HeaderTerm, Terms::GameLoadingExceptionTerm, true},
    {"LocationLoadingExceptionParameters", true, Terms::HeaderTerm, Terms::LocationLoadingExceptionTerm, true},
    {"TestExceptionParameters", true, Terms::HeaderTerm, Terms::SystemExceptionTerm, true},
    {"TechnicalWorksExceptionParameters", true, Terms::HeaderTerm, Terms::TechnicalWorksExceptionTerm, true},
    {"NoEthernetExceptionParameters", true, Terms::NetworkHeaderTerm, Terms::NoEthernetExceptionTerm, true},
    {"NotStoredParameters", true, Terms::HeaderTerm, Terms::NotStoredTerm, false},
};

// The number of the kind is the index of its row, so a new kind needs a row at the same position:
// LocationLoading is 5 and takes the sixth row. StartTs and Duration aren't set here and stay 0.
ExceptionParameters OfKind(ExceptionKind kind, std::string condition, std::string stackTrace) {
  const KindOfException& fixed = KindsOfExceptions[static_cast<int>(kind)];
  return {.IsErrorRestartNeed = fixed.IsErrorRestartNeed,
          .CaptionTerm = fixed.CaptionTerm,
          .DescriptionTerm = fixed.DescriptionTerm,
          .Condition = std::move(condition),
          .StackTrace = std::move(stackTrace),
          .SendToCrashReporter = fixed.SendToCrashReporter,
          .Kind = kind};
}

}  // namespace

// The result points to a string constant, so it stays valid after the error is gone.
const char* ExceptionParameters::KindName() const {
  return KindsOfExceptions[static_cast<int>(Kind)].Name;
}

std::string ExceptionParameters::ToString() const {
  const auto print = [](bool value) { return value ? "True" : "False"; };
  std::string time;
  // This text begins with a comma because it directly follows the last field: 1000 and 500 give ",
  // StartTs = 1000, Duration = 500". For other kinds it stays empty.
  if (Kind == ExceptionKind::TechnicalWorks) time = fmt::format(", StartTs = {}, Duration = {}", StartTs, Duration);
  return fmt::format(
      "{} {{ IsErrorRestartNeed = {}, CaptionTerm = {}, DescriptionTerm = {}, Condition = {}, StackTrace = {}, "
      "SendToCrashReporter = {}{} }}",
      KindName(), print(IsErrorRestartNeed), CaptionTerm, DescriptionTerm, Condition, StackTrace,
      print(SendToCrashReporter), time);
}

ExceptionParameters SystemExceptionParameters(std::string condition, std::string stackTrace) {
  return OfKind(ExceptionKind::System, std::move(condition), std::move(stackTrace));
}
ExceptionParameters NetworkExceptionParameters(std::string condition, std::string stackTrace) {
  return OfKind(ExceptionKind::Network, std::move(condition), std::move(stackTrace));
}
ExceptionParameters LoadingExceptionParameters(std::string condition, std::string stackTrace) {
  return OfKind(ExceptionKind::Loading, std::move(condition), std::move(stackTrace));
}
// The player reads the same texts as for Loading, but IsErrorRestartNeed is false.
ExceptionParameters VersionNotFoundParameters(std::string condition, std::string stackTrace) {
  return OfKind(ExceptionKind::VersionNotFound, std::move(condition), std::move(stackTrace));
}
ExceptionParameters LocationLoadingExceptionParameters(std::string condition, std::string stackTrace) {
  return OfKind(ExceptionKind::LocationLoading, std::move(condition), std::move(stackTrace));
}
// Has the texts of System, but SendToCrashReporter is true.
ExceptionParameters TestExceptionParameters(std::string condition, std::string stackTrace) {
  return OfKind(ExceptionKind::Test, std::move(condition), std::move(stackTrace));
}

// A dialog shows this error to the player: the services are being maintained until a certain time. `condition` says for
// the log what has happened. Both times are in milliseconds.
ExceptionParameters TechnicalWorksExceptionParameters(std::string condition, std::string stackTrace,
                                                      std::int64_t startTs, std::int64_t duration) {
  ExceptionParameters error = OfKind(ExceptionKind::TechnicalWorks, std::move(condition), std::move(stackTrace));
  // The table has no times, so they are added after OfKind has filled in the rest.
  error.StartTs = startTs;
  error.Duration = duration;
  return error;
}
// Takes no stack trace, so that field stays empty. The caption is the one that Network uses.
ExceptionParameters NoEthernetExceptionParameters(std::string condition) {
  return OfKind(ExceptionKind::NoEthernet, std::move(condition), {});
}
ExceptionParameters NotStoredParameters(std::string condition) {
  return OfKind(ExceptionKind::NotStored, std::move(condition), {});
}

}  // namespace Zendrik::Game

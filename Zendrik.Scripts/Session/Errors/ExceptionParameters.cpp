#include "Zendrik.Scripts/Session/Errors/ExceptionParameters.h"

#include <fmt/format.h>

namespace Zendrik::Game {
namespace {

using Terms = ExceptionDialogConstants;

// What is the same for all errors of a kind.
struct KindOfException {
  const char* Name;
  bool IsErrorRestartNeed;
  const char* CaptionTerm;
  const char* DescriptionTerm;
  bool SendToCrashReporter;
};

// These are in the same order as in ExceptionKind.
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

ExceptionParameters OfKind(ExceptionKind kind, std::string condition, std::string stackTrace) {
  const KindOfException& fixed = KindsOfExceptions[static_cast<int>(kind)];
  return {fixed.IsErrorRestartNeed,
          fixed.CaptionTerm,
          fixed.DescriptionTerm,
          std::move(condition),
          std::move(stackTrace),
          fixed.SendToCrashReporter,
          kind};
}

}  // namespace

const char* ExceptionParameters::KindName() const {
  return KindsOfExceptions[static_cast<int>(Kind)].Name;
}

std::string ExceptionParameters::ToString() const {
  const auto text = [](bool value) { return value ? "True" : "False"; };
  return fmt::format(
      "{} {{ IsErrorRestartNeed = {}, CaptionTerm = {}, DescriptionTerm = {}, Condition = {}, StackTrace = {}, "
      "SendToCrashReporter = {}{} }}",
      KindName(), text(IsErrorRestartNeed), CaptionTerm, DescriptionTerm, Condition, StackTrace,
      text(SendToCrashReporter),
      Kind == ExceptionKind::TechnicalWorks ? fmt::format(", StartTs = {}, Duration = {}", StartTs, Duration) : "");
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
ExceptionParameters VersionNotFoundParameters(std::string condition, std::string stackTrace) {
  return OfKind(ExceptionKind::VersionNotFound, std::move(condition), std::move(stackTrace));
}
ExceptionParameters LocationLoadingExceptionParameters(std::string condition, std::string stackTrace) {
  return OfKind(ExceptionKind::LocationLoading, std::move(condition), std::move(stackTrace));
}
ExceptionParameters TestExceptionParameters(std::string condition, std::string stackTrace) {
  return OfKind(ExceptionKind::Test, std::move(condition), std::move(stackTrace));
}
ExceptionParameters TechnicalWorksExceptionParameters(std::string condition, std::string stackTrace,
                                                      std::int64_t startTs, std::int64_t duration) {
  ExceptionParameters error = OfKind(ExceptionKind::TechnicalWorks, std::move(condition), std::move(stackTrace));
  error.StartTs = startTs;
  error.Duration = duration;
  return error;
}
ExceptionParameters NoEthernetExceptionParameters(std::string condition) {
  return OfKind(ExceptionKind::NoEthernet, std::move(condition), {});
}
ExceptionParameters NotStoredParameters(std::string condition) {
  return OfKind(ExceptionKind::NotStored, std::move(condition), {});
}

}  // namespace Zendrik::Game

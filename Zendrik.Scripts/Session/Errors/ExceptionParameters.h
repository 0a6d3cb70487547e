#pragma once

#include <cstdint>
#include <string>

// The errors that stop the game, with the texts for the dialog that tells the player:
//
//   exceptions.Process(NetworkExceptionParameters("authorization attempts expired"));
//   if (error.Kind == ExceptionKind::NoEthernet) ...
namespace Zendrik::Game {

// The keys of the dialog's texts in the translations.
struct ExceptionDialogConstants {
  static constexpr const char* HeaderTerm = "exception_dialog_caption";
  static constexpr const char* NetworkHeaderTerm = "exception_dialog_network_caption";
  static constexpr const char* RestartButtonTerm = "exception_dialog_restart_button";
  static constexpr const char* QuitButtonTerm = "application_quit_button";
  static constexpr const char* ReconnectButtonTerm = "connection_error_button";
  static constexpr const char* SystemExceptionTerm = "exception_dialog_system_description";
  static constexpr const char* NetworkExceptionTerm = "exception_dialog_network_description";
  static constexpr const char* GameLoadingExceptionTerm = "exception_dialog_loading_description";
  static constexpr const char* LocationLoadingExceptionTerm = "exception_dialog_location_description";
  static constexpr const char* TechnicalWorksExceptionTerm = "technical_works_description";
  static constexpr const char* NoEthernetExceptionTerm = "connection_error_description";
  static constexpr const char* NotStoredTerm = "exception_dialog_not_stored_description";
};

enum class ExceptionKind {
  Other,
  System,
  Network,
  Loading,
  VersionNotFound,
  LocationLoading,
  Test,
  TechnicalWorks,
  NoEthernet,
  NotStored,
};

// The functions below make such an error of each kind.
struct ExceptionParameters {
  bool IsErrorRestartNeed = false;  // nothing but ToString reads it
  std::string CaptionTerm;
  std::string DescriptionTerm;
  std::string Condition;  // what has happened, for the log
  std::string StackTrace;
  bool SendToCrashReporter = false;

  ExceptionKind Kind = ExceptionKind::Other;
  // When maintenance begins and how long it lasts, in milliseconds. Only errors of the kind TechnicalWorks have these.
  std::int64_t StartTs = 0;
  std::int64_t Duration = 0;

  bool operator==(const ExceptionParameters&) const = default;
  const char* KindName() const;
  std::string ToString() const;
};

ExceptionParameters SystemExceptionParameters(std::string condition, std::string stackTrace = {});
ExceptionParameters NetworkExceptionParameters(std::string condition, std::string stackTrace = {});
ExceptionParameters LoadingExceptionParameters(std::string condition, std::string stackTrace = {});
ExceptionParameters VersionNotFoundParameters(std::string condition, std::string stackTrace = {});
ExceptionParameters LocationLoadingExceptionParameters(std::string condition, std::string stackTrace = {});
ExceptionParameters TestExceptionParameters(std::string condition, std::string stackTrace = {});
ExceptionParameters TechnicalWorksExceptionParameters(std::string condition, std::string stackTrace,
                                                      std::int64_t startTs, std::int64_t duration);
ExceptionParameters NoEthernetExceptionParameters(std::string condition);
ExceptionParameters NotStoredParameters(std::string condition);

}  // namespace Zendrik::Game

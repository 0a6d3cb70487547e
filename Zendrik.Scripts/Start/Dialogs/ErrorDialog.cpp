#include "Zendrik.Scripts/Start/Dialogs/ErrorDialog.h"

#include <fmt/format.h>
#include <openssl/sha.h>

#include <ctime>

#include "Engine/Application/Application.h"
#include "Engine/Interface/Text.h"
#include "Engine/Log/Logger.h"
#include "Engine/Text/Localize.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/Application/GameManager.h"
#include "Zendrik.Scripts/Common/Diagnostics/CrashReportException.h"
#include "Zendrik.Scripts/Interface/Dialogs/UniversalConfirmPopup.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Session/Application/BuildSettings.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionsModel.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeInitializer.h"
#include "Zendrik.Scripts/Start/Dialogs/AsyncLoadComponent.h"
#include "Zendrik.Scripts/Start/Dialogs/SystemDialog.h"

namespace Zendrik::Game {
namespace {

std::string GetBodyText(const ExceptionParameters& error) {
  if (error.Kind != ExceptionKind::TechnicalWorks) return Engine::Localization::Translate(error.DescriptionTerm);
  const std::time_t end = (error.StartTs + error.Duration) / 1000;
  std::tm local{};
  char time[64] = "?";
  if (localtime_r(&end, &local)) {
    std::strftime(time, sizeof(time), Engine::Localization::Translate("technical_works_time_format").c_str(), &local);
  }
  return Engine::Localization::Translate(error.DescriptionTerm, {{"TECHNIAL_WORKS_END_TIME", time}});
}

// What the dialog shows, so that the player can tell the support. The log holds the same words.
std::string GetExceptionInfo(const ExceptionParameters& error) {
  return fmt::format("error code: {0}", GetExceptionCode(error));
}

// "0" before the player is loaded.
std::string GetPublicId() {
  return std::to_string(GameManager::UserData ? GameManager::UserData->PublicId().Value() : 0);
}

}  // namespace

int GetExceptionCode(const ExceptionParameters& error) {
  // Each 16-bit unit beyond ASCII counts as a question mark.
  std::vector<unsigned char> ascii;
  for (const unsigned char byte : error.Condition + error.StackTrace) {
    if (byte < 0x80) ascii.push_back(byte);
    if (byte >= 0xC0) ascii.insert(ascii.end(), byte >= 0xF0 ? 2 : 1, '?');
  }
  unsigned char digest[SHA_DIGEST_LENGTH];
  SHA1(ascii.data(), ascii.size(), digest);
  int code = 0;
  for (const unsigned char byte : digest) code += byte * 9973;
  return code;
}

class ExceptionDialog final : public SystemDialog {
 public:
  Ref<Engine::Text> Header, Body, ButtonText, ExceptionInfo;
  Ref<Engine::Button> CopyIdButton;
  Ref<Engine::LocalizationParamsManager> LocalizationParamsManager;
  Ref<Engine::Animation> CopyIdAnimation;

  // Completes when the player confirms.
  Awaiter<> Show(const ExceptionParameters& error, std::string_view buttonTerm, std::string publicId) {
    Header->SetText(Engine::Localization::Translate(error.CaptionTerm));
    Body->SetText(GetBodyText(error));
    ButtonText->SetText(Engine::Localization::Translate(buttonTerm));
    ExceptionInfo->SetText(GetExceptionInfo(error));
    LocalizationParamsManager->SetParameterValue("ID", publicId);
    _bindings.OnClick(CopyIdButton, [this, publicId] {
      CopyIdAnimation->Play();
      Engine::Application::Current().CopyToClipboard(publicId);
    });
    SystemDialog::Show();
    return _confirmed.GetAwaiter();
  }

  using Self = ExceptionDialog;
  static constexpr MembersAfter<SystemDialog, &Self::Header, &Self::Body, &Self::ButtonText, &Self::ExceptionInfo,
                                &Self::CopyIdButton, &Self::LocalizationParamsManager, &Self::CopyIdAnimation>
      DeclareFields{};

 private:
  void OnConfirmClick() override {
    if (!IsShown()) return;
    Hide();
    _confirmed.Complete();
  }
  void OnBackgroundClick() override {}

  Framework::Deferred<> _confirmed;
};

// Shows the first error that reaches the bus while its scope lives. Its answer ends that scope, or the application, so
// that later errors are dropped.
class ExceptionDialogController : public IStartable, public IDisposable {
 public:
  explicit ExceptionDialogController(Engine::Scope& scope)
      : _scope(scope), _dialog(scope.Resolve<AssetManagement::LoadModel>(), "exception_dialog") {}

  void Start() override {
    _errors.Listen(_scope.Resolve<ExceptionsModel>().ExceptionReceived(), [this](const ExceptionParameters& error) {
      if (!std::exchange(_isShown, true)) Framework::Forget(ProcessException(error));
    });
  }

  void Dispose() override {
    _errors.ClearBindings();
    _dialog.Destroy();
    _pause.reset();
  }

 protected:
  virtual std::string_view GetTerm(const ExceptionParameters& error) const = 0;
  virtual void Process(const ExceptionParameters& error) = 0;

  void Reload() const { _scope.Resolve<ILobbyReloadController>().Reload(); }

 private:
  Awaiter<> ProcessException(ExceptionParameters error) {
    Report(error);
    // The game may have taken the player's fingers away.
    _scope.Resolve<InputService>().SetActiveInput(true);
    UiBlockController::Instance().UnlockUi();

    if (error.Kind == ExceptionKind::NoEthernet || error.Kind == ExceptionKind::VersionNotFound) {
      UniversalConfirmPopupViewModel& popup = *co_await _scope.Resolve<UniversalConfirmPopupFacade>().CreatePopUp();
      namespace Variants = UniversalConfirmPopupVariants;
      co_await (error.Kind == ExceptionKind::NoEthernet ? Variants::AskEthernetConnection(popup)
                                                        : Variants::AskNewVersionExist(popup));
      // A popup that goes with the scope answers too.
      if (_scope.Token().IsCancelled()) co_return;
      if (error.Kind == ExceptionKind::VersionNotFound) {
        Engine::Application::Current().OpenUrl(_scope.Resolve<BuildSettings>().GooglePlayUrl);
      }
    } else {
      ExceptionDialog& dialog = *co_await _dialog.Get();
      _pause = _scope.Resolve<GamePauseStateProvider>().Hold(PauseState::Full);
      co_await dialog.Show(error, GetTerm(error), GetPublicId());
      _pause.reset();
    }
    Process(error);
  }

  static void Report(const ExceptionParameters& error) {
    if (error.SendToCrashReporter) {
      Engine::Logger::SendCrashReport(std::make_exception_ptr(CrashReportException(
          CrashReportExceptionType::ReStart, error.Condition, error.StackTrace, GetExceptionCode(error))));
    }
    Engine::Logger::LogError(
        fmt::format("Receive exception. Source = {0} \nCondition = {1} \nStack trace = {2}\n{3}, ID: {4}",
                    error.KindName(), error.Condition, error.StackTrace, GetExceptionInfo(error), GetPublicId()),
        "client", /*cause=*/nullptr);  // the text has its stack already
  }

  Engine::Scope& _scope;
  AsyncLoadComponent<ExceptionDialog> _dialog;
  GamePauseStateProvider::Pause _pause;
  Bindings _errors;
  bool _isShown = false;
};

// Before there is a lobby, only a missing connection is worth another try.
class LoadExceptionHandleController final : public ExceptionDialogController {
 public:
  using ExceptionDialogController::ExceptionDialogController;

 private:
  std::string_view GetTerm(const ExceptionParameters& error) const override {
    return error.Kind == ExceptionKind::NoEthernet ? ExceptionDialogConstants::ReconnectButtonTerm
                                                   : ExceptionDialogConstants::QuitButtonTerm;
  }
  void Process(const ExceptionParameters& error) override {
    error.Kind == ExceptionKind::NoEthernet ? Reload() : Engine::Application::Current().Quit();
  }
};

class ExceptionHandleController final : public ExceptionDialogController {
 public:
  using ExceptionDialogController::ExceptionDialogController;

 private:
  std::string_view GetTerm(const ExceptionParameters&) const override {
    return ExceptionDialogConstants::RestartButtonTerm;
  }
  void Process(const ExceptionParameters&) override { Reload(); }
};

const Register<ExceptionDialog> classes;
const Services<LoadExceptionHandleController, ExceptionHandleController> services;

}  // namespace Zendrik::Game

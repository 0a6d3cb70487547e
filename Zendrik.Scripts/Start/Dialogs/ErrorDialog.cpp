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

// For maintenance of the servers, the text says when it will end.
std::string GetBodyText(const ExceptionParameters& error) {
  if (error.Kind != ExceptionKind::TechnicalWorks) return Engine::Localization::Translate(error.DescriptionTerm);

  const std::time_t endSeconds = (error.StartTs + error.Duration) / 1000;
  std::tm localTime{};
  char time[64] = "?";  // stays so if the time is too large for a date
  if (localtime_r(&endSeconds, &localTime)) {
    const std::string format = Engine::Localization::Translate("technical_works_time_format");
    std::strftime(time, sizeof(time), format.c_str(), &localTime);
  }
  // "TECHNIAL" is misspelt on purpose: the translations spell the name of this parameter in the same way.
  return Engine::Localization::Translate(error.DescriptionTerm, {{"TECHNIAL_WORKS_END_TIME", time}});
}

// The player can tell the support this number, which the log also contains.
std::string GetExceptionInfo(const ExceptionParameters& error) {
  return fmt::format("error code: {0}", GetExceptionCode(error));
}

// The support finds the player by this id. It is "0" if the player isn't loaded yet.
std::string GetPublicId() {
  return std::to_string(GameManager::UserData ? GameManager::UserData->PublicId().Value() : 0);
}

// "für 😀" gives "f?r ??", with two question marks for characters that have two units in UTF-16.
std::vector<unsigned char> ToAscii(const std::string& text) {
  std::vector<unsigned char> ascii;
  for (const unsigned char byte : text) {
    // In UTF-8, characters beyond ASCII begin with a byte of 0xC0 or more. Their further bytes are smaller.
    const bool isAscii = byte < 0x80;
    const bool beginsOther = byte >= 0xC0;
    const bool hasTwoUnits = byte >= 0xF0;
    if (isAscii) ascii.push_back(byte);
    if (beginsOther) ascii.push_back('?');
    if (hasTwoUnits) ascii.push_back('?');
  }
  return ascii;
}

}  // namespace

int GetExceptionCode(const ExceptionParameters& error) {
  const std::vector<unsigned char> text = ToAscii(error.Condition + error.StackTrace);
  unsigned char digest[SHA_DIGEST_LENGTH]{};  // stays 0 if OpenSSL makes no digests
  SHA1(text.data(), text.size(), digest);

  // The sum is short enough to be read out. The factor only spreads the numbers of different errors further apart.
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

  // Completes when the player has pressed the dialog's button.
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

class ExceptionDialogController : public IStartable, public IDisposable {
 public:
  explicit ExceptionDialogController(Engine::Scope& scope)
      : _scope(scope), _dialog(scope.Resolve<AssetManagement::LoadModel>(), "exception_dialog") {}

  void Start() override {
    _errors.Listen(_scope.Resolve<ExceptionsModel>().ExceptionReceived(), [this](const ExceptionParameters& error) {
      if (_isShown) return;  // only the first error is shown, because the game reloads or ends after it
      _isShown = true;
      Framework::Forget(ProcessException(error));
    });
  }

  void Dispose() override {
    _errors.ClearBindings();
    _dialog.Destroy();
    _pause.reset();
  }

 protected:
  // Returns the key of the text on the button.
  virtual std::string_view GetTerm(const ExceptionParameters& error) const = 0;
  // Reloads the game or ends it, when the player has confirmed the dialog.
  virtual void Process(const ExceptionParameters& error) = 0;

  void Reload() const { _scope.Resolve<ILobbyReloadController>().Reload(); }

 private:
  Awaiter<> ProcessException(ExceptionParameters error) {
    Report(error);
    UnlockInterface();  // so that the player can press the button, whatever has locked the interface

    // A missing connection and an outdated client are no faults of the game, so an ordinary popup shows them.
    const bool isOffline = error.Kind == ExceptionKind::NoEthernet;
    const bool isOutdated = error.Kind == ExceptionKind::VersionNotFound;
    if (isOffline || isOutdated) {
      UniversalConfirmPopupViewModel& popup = *co_await _scope.Resolve<UniversalConfirmPopupFacade>().CreatePopUp();
      namespace Variants = UniversalConfirmPopupVariants;
      co_await (isOffline ? Variants::AskEthernetConnection(popup) : Variants::AskNewVersionExist(popup));

      // The wait also ends if the game is closed or reloaded while the popup is shown.
      const bool isGameEnding = _scope.Token().IsCancelled();
      if (isGameEnding) co_return;
      if (isOutdated) Engine::Application::Current().OpenUrl(_scope.Resolve<BuildSettings>().GooglePlayUrl);
    } else {
      ExceptionDialog& dialog = *co_await _dialog.Get();
      _pause = _scope.Resolve<GamePauseStateProvider>().Hold(PauseState::Full);
      co_await dialog.Show(error, GetTerm(error), GetPublicId());
      _pause.reset();
    }
    Process(error);  // reloads the game or closes it, as the button says
  }

  void UnlockInterface() const {
    _scope.Resolve<InputService>().SetActiveInput(true);
    UiBlockController::Instance().UnlockUi();
  }

  static void Report(const ExceptionParameters& error) {
    if (error.SendToCrashReporter) {
      // The type is always ReStart, because the game has to start again after every error that is shown here.
      Engine::Logger::SendCrashReport(std::make_exception_ptr(CrashReportException(
          CrashReportExceptionType::ReStart, error.Condition, error.StackTrace, GetExceptionCode(error))));
    }
    Engine::Logger::LogError(
        fmt::format("Receive exception. Source = {0} \nCondition = {1} \nStack trace = {2}\n{3}, ID: {4}",
                    error.KindName(), error.Condition, error.StackTrace, GetExceptionInfo(error), GetPublicId()),
        "client", /*cause=*/nullptr);  // without a cause, because the text already contains the stack trace
  }

  Engine::Scope& _scope;
  AsyncLoadComponent<ExceptionDialog> _dialog;
  GamePauseStateProvider::Pause _pause;
  Bindings _errors;
  bool _isShown = false;
};

// For errors of the start steps.
class LoadExceptionHandleController final : public ExceptionDialogController {
 public:
  using ExceptionDialogController::ExceptionDialogController;

 private:
  std::string_view GetTerm(const ExceptionParameters& error) const override {
    return error.Kind == ExceptionKind::NoEthernet ? ExceptionDialogConstants::ReconnectButtonTerm
                                                   : ExceptionDialogConstants::QuitButtonTerm;
  }
  void Process(const ExceptionParameters& error) override {
    if (error.Kind == ExceptionKind::NoEthernet) {
      Reload();
    } else {
      Engine::Application::Current().Quit();  // a reload would most likely fail again
    }
  }
};

// For errors that happen after the start steps.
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

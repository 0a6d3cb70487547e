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

// Returns the text that describes the error to the player. For maintenance of the servers, it says when this will end.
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

// Returns the line with the error's number, which the player can tell the support. The log contains the same line.
std::string GetExceptionInfo(const ExceptionParameters& error) {
  return fmt::format("error code: {0}", GetExceptionCode(error));
}

// Returns the id by which the support finds the player, or "0" if the player isn't loaded yet.
std::string GetPublicId() {
  return std::to_string(GameManager::UserData ? GameManager::UserData->PublicId().Value() : 0);
}

// Returns the text in ASCII. All other characters become question marks: one for most letters, and two for those that
// have two units in UTF-16, such as emojis. "für 😀" gives "f?r ??".
std::vector<unsigned char> ToAscii(const std::string& text) {
  std::vector<unsigned char> ascii;
  for (const unsigned char byte : text) {
    // In UTF-8, the first byte of a character says how long the character is. All further bytes are from 0x80 to 0xBF,
    // and are left out.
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

// Calculates the number of an error from its texts, so that the same error always has the same number.
int GetExceptionCode(const ExceptionParameters& error) {
  const std::vector<unsigned char> text = ToAscii(error.Condition + error.StackTrace);
  unsigned char digest[SHA_DIGEST_LENGTH]{};  // stays 0 if OpenSSL makes no digests
  SHA1(text.data(), text.size(), digest);

  // Add up the bytes of the checksum. This gives a number that is short enough to be read out. The factor only spreads
  // the numbers of different errors further apart.
  int code = 0;
  for (const unsigned char byte : digest) code += byte * 9973;
  return code;
}

// The dialog that tells the player about an error. It also shows the player's id, with a button that copies it.
class ExceptionDialog final : public SystemDialog {
 public:
  Ref<Engine::Text> Header, Body, ButtonText, ExceptionInfo;
  Ref<Engine::Button> CopyIdButton;
  Ref<Engine::LocalizationParamsManager> LocalizationParamsManager;
  Ref<Engine::Animation> CopyIdAnimation;

  // Shows the dialog, and completes when the player has pressed its button.
  Awaiter<> Show(const ExceptionParameters& error, std::string_view buttonTerm, std::string publicId) {
    Header->SetText(Engine::Localization::Translate(error.CaptionTerm));
    Body->SetText(GetBodyText(error));
    ButtonText->SetText(Engine::Localization::Translate(buttonTerm));
    ExceptionInfo->SetText(GetExceptionInfo(error));

    // Show the player's id, with a button that copies it.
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

// Shows a dialog for the first error that is reported to the ExceptionsModel. When the player has confirmed it, the
// game reloads or ends. So further errors aren't shown.
class ExceptionDialogController : public IStartable, public IDisposable {
 public:
  explicit ExceptionDialogController(Engine::Scope& scope)
      : _scope(scope), _dialog(scope.Resolve<AssetManagement::LoadModel>(), "exception_dialog") {}

  // Begins to listen for errors.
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
  // Returns the key of the text on the button. Content/*.terms have the texts.
  virtual std::string_view GetTerm(const ExceptionParameters& error) const = 0;
  // Is called when the player has confirmed the dialog, and reloads the game or ends it.
  virtual void Process(const ExceptionParameters& error) = 0;

  void Reload() const { _scope.Resolve<ILobbyReloadController>().Reload(); }

 private:
  // Shows the error, and waits until the player has confirmed it.
  Awaiter<> ProcessException(ExceptionParameters error) {
    Report(error);
    UnlockInterface();  // so that the player can press the button, whatever has locked the interface

    // A missing connection and an outdated client are no faults of the game, so an ordinary popup shows them. All other
    // errors are shown by the ExceptionDialog, which also has the player's id.
    const bool isOffline = error.Kind == ExceptionKind::NoEthernet;
    const bool isOutdated = error.Kind == ExceptionKind::VersionNotFound;
    if (isOffline || isOutdated) {
      UniversalConfirmPopupViewModel& popup = *co_await _scope.Resolve<UniversalConfirmPopupFacade>().CreatePopUp();
      namespace Variants = UniversalConfirmPopupVariants;
      co_await (isOffline ? Variants::AskEthernetConnection(popup) : Variants::AskNewVersionExist(popup));

      // The wait also ends if the game is closed or reloaded while the popup is shown. Then nothing is left to do.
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

  // The game may have locked the interface. Unlocks it, so that the player can press the dialog's button.
  void UnlockInterface() const {
    _scope.Resolve<InputService>().SetActiveInput(true);
    UiBlockController::Instance().UnlockUi();
  }

  // Writes the error to the log, and sends it to the crash reporter if it is a fault of the game.
  static void Report(const ExceptionParameters& error) {
    if (error.SendToCrashReporter) {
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

// Shows errors of the start steps. If there is no connection, the player can try again. All other errors would only
// repeat themselves, so they end the application.
class LoadExceptionHandleController final : public ExceptionDialogController {
 public:
  using ExceptionDialogController::ExceptionDialogController;

 private:
  std::string_view GetTerm(const ExceptionParameters& error) const override {
    return error.Kind == ExceptionKind::NoEthernet ? ExceptionDialogConstants::ReconnectButtonTerm
                                                   : ExceptionDialogConstants::QuitButtonTerm;
  }
  // The player has confirmed the error. Without a connection they can try again, but other errors end the application.
  void Process(const ExceptionParameters& error) override {
    if (error.Kind == ExceptionKind::NoEthernet) {
      Reload();
    } else {
      Engine::Application::Current().Quit();
    }
  }
};

// Shows errors that happen after the start steps. When the player has confirmed one, the game reloads.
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

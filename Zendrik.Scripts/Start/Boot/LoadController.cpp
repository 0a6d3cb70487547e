#include <fmt/format.h>

#include <system_error>

#include "Engine/Log/Logger.h"
#include "Engine/Log/StackTraces.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Session/Lobby/LoadContext.h"
#include "Zendrik.Scripts/Session/Lobby/Lobby.h"
#include "Zendrik.Scripts/Session/Lobby/StartStep.h"

namespace Zendrik::Game {
namespace {

struct StartStepRow {
  std::string_view Name;                 // the class of the step
  bool (*Runs)() = [] { return true; };  // returns false if the step is skipped
};

constexpr StartStepRow StartOrder[] = {
    {"ATTrackingStep"},
    {"CheckEthernetConnectionStep", [] { return !StaticOptions::TestEnvironment; }},
    {"AdsConsentStep"},
    {"ConsentReaderStep"},
    {"CrashReporterStartStep"},
    {"GetDeviceIdStep"},
    {"InitializeUIStep"},
    {"InitializeCameraStep"},
    {"DeviceQualitySettingStep"},
    {"LoadClientConfigStep"},
    {"InitSocialServiceDataStep"},
    {"LoadGameSettingsStep"},
    {"AddressableContentInitializeStep"},
    {"LoadAudioStep"},
    {"LoadMetadataStep"},
    {"SetTimeCreatingStep"},
    {"ShowLicenseAgreementDialogStep", [] { return StaticOptions::IsRelease && !StaticOptions::TestEnvironment; }},
    {"WuxConnectCreateStep", [] { return StaticOptions::IsRelease; }},
    {"LoadAuthTokenStep"},
    {"SelectServerAddressStep"},
    {"PrewarmingShaders"},
    {"PreloadStep"},
};

}  // namespace

// If a start step fails, the services for the start stay, because the error dialog is one of them.
class LoadController final : public IAsyncStartable {
 public:
  LoadController(Engine::Scope& scope, ExceptionsModel& exceptions, LobbyLifetimeScopeService& lobby)
      : _scope(scope), _exceptions(exceptions), _lobby(lobby) {
    _context->Exceptions = &exceptions;
  }

  Awaiter<> StartAsync(CancellationToken token) override {
    // The start ends early if a step has reported a failure, or if the game is reloaded.
    const CancellationToken failure = _context->LoadStepsCancellationTokenSource.Token();
    const auto hasToStop = [&] { return failure.IsCancelled() || token.IsCancelled(); };
    std::string_view currentStep;
    try {
      for (const StartStepRow& row : StartOrder) {
        if (!row.Runs()) continue;  // for example in tests
        currentStep = row.Name;
        const Engine::ServiceClass* const step = Engine::ServiceClass::Find(row.Name);
        if (!step) throw Framework::KeyNotFoundError("There is no such step.");
        co_await Execute(*step, failure);
        if (hasToStop()) co_return;
      }

      currentStep = "Lobby";             // not a step, but if opening it fails, the error names it like one
      _lobby.Open(std::move(_context));  // the services of the running game
      _scope.Dispose();                  // the scope of the start steps, which is no longer needed
    } catch (const std::exception& error) {
      if (!token.IsCancelled()) ShowError(error, currentStep);
    }
  }

 private:
  // Tells the player that the start has failed. Call this only within a catch block.
  void ShowError(const std::exception& error, std::string_view step) {
    const std::exception_ptr exception = std::current_exception();
    Engine::Logger::LogException(exception);

    // A std::system_error means that the disk is full or broken, unless it says that a file is missing.
    const auto* const systemError = dynamic_cast<const std::system_error*>(&error);
    const bool isOfDisk = systemError && systemError->code() != std::errc::no_such_file_or_directory;
    if (isOfDisk) {
      _exceptions.Process(NotStoredParameters(error.what()));
    } else {
      const std::string details = fmt::format("{}\n{}", error.what(), Engine::StackOf(exception));
      _exceptions.Process(LoadingExceptionParameters(fmt::format("{} failed", step), details));
    }
  }

  Awaiter<> Execute(const Engine::ServiceClass& step, CancellationToken token) {
    if (step.IsDerivedFrom(typeid(SyncStartStep))) {
      _scope.Resolve<SyncStartStep>(step).Execute(*_context);
      return Framework::ToAsync();
    }
    Engine::Logger::Log("step " + step.Name() + " - start async", "client");
    return _scope.Resolve<AsyncStartStep>(step).Execute(*_context, std::move(token));
  }

  Engine::Scope& _scope;
  ExceptionsModel& _exceptions;
  LobbyLifetimeScopeService& _lobby;
  std::unique_ptr<LoadContext> _context = std::make_unique<LoadContext>();
};

const Services<LoadController> services;

}  // namespace Zendrik::Game

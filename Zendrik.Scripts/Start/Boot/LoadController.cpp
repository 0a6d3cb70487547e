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
  std::string_view Name;
  bool (*Runs)() = [] { return true; };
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

// Runs the start steps, hands what they made to a new lobby, and closes its own scope. After a failure the scope stays,
// with its error dialog.
class LoadController final : public IAsyncStartable {
 public:
  LoadController(Engine::Scope& scope, ExceptionsModel& exceptions, LobbyLifetimeScopeService& lobby)
      : _scope(scope), _exceptions(exceptions), _lobby(lobby) {
    _context->Exceptions = &exceptions;
  }

  Awaiter<> StartAsync(CancellationToken token) override {
    const CancellationToken failed = _context->LoadStepsCancellationTokenSource.Token();
    std::string_view doing;
    try {
      for (const StartStepRow& row : StartOrder) {
        if (!row.Runs()) continue;
        doing = row.Name;
        const Engine::ServiceClass* const step = Engine::ServiceClass::Find(row.Name);
        if (!step) throw Framework::KeyNotFoundError("There is no such step.");
        co_await Execute(*step, failed);
        if (failed.IsCancelled() || token.IsCancelled()) co_return;
      }
      doing = "Lobby";
      _lobby.Open(std::move(_context));
      _scope.Dispose();
    } catch (const std::exception& error) {
      if (token.IsCancelled()) co_return;
      // Without a dialog the loading screen would stay for ever.
      const std::exception_ptr exception = std::current_exception();
      Engine::Logger::LogException(exception);
      const auto* const refusal = dynamic_cast<const std::system_error*>(&error);
      const bool isOfDisk = refusal && refusal->code() != std::errc::no_such_file_or_directory;
      _exceptions.Process(
          isOfDisk ? NotStoredParameters(error.what())
                   : LoadingExceptionParameters(fmt::format("{} failed", doing),
                                                fmt::format("{}\n{}", error.what(), Engine::StackOf(exception))));
    }
  }

 private:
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

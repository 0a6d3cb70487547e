// The start steps that ask which data the player allows the game to collect, and start the outside services that depend
// on the answer.

#include <fmt/format.h>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Log.h"
#include "Engine/Log/Logger.h"
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"
#include "Zendrik.Scripts/Session/Lobby/StartStep.h"
#include "Zendrik.Scripts/Session/Sdks/AnswerOf.h"
#include "Zendrik.Scripts/Session/Sdks/ConsentSdk.h"
#include "Zendrik.Scripts/Session/Sdks/CrashReporterSdk.h"
#include "Zendrik.Scripts/Session/Social/SocialServiceModel.h"

namespace Zendrik::Game {

// On iOS, the system itself asks the player whether the game may track them. This step waits for one frame, so that the
// question can appear.
class ATTrackingStep final : public AsyncStartStep {
 public:
  explicit ATTrackingStep(const AppClientInfo& info) : _info(info) {}

  Awaiter<> Execute(LoadContext&, CancellationToken) override {
    if (_info.Attribution.Enabled && _info.Platform == StorePlatform::ios) co_await Engine::NextFrame();
  }

 private:
  const AppClientInfo& _info;
};

class AdsConsentStep final : public AsyncStartStep {
 public:
  AdsConsentStep(const AppClientInfo& info, IConsentSdk& sdk) : _info(info), _sdk(sdk) {}

  // If the player can't be asked, the game starts anyway, with the answers that are already stored.
  Awaiter<> Execute(LoadContext&, CancellationToken) override {
    // The form is only shown on phones.
    if (!_info.IsMobile()) co_return Engine::Logger::Log("The initialization of ads is skipped");

    try {
      const IConsentSdk::Failure updateFailure = co_await AnswerOf(_sdk.UpdateConsentInformation(), "no answer");
      if (updateFailure) {
        Engine::Logger::LogError("Error OnConsentInfoUpdated: " + *updateFailure, "client");
        co_return;
      }

      const IConsentSdk::Failure formFailure = co_await AnswerOf(_sdk.ShowConsentFormIfRequired(), "no answer");
      if (formFailure) Engine::Logger::LogError("Error OnLoadAndShowConsentForm: " + *formFailure, "client");
    } catch (const std::exception& error) {
      Engine::Logger::LogError(fmt::format("The player can't be asked for consent: {}", error.what()), "client");
    }
  }

 private:
  const AppClientInfo& _info;
  IConsentSdk& _sdk;
};

class ConsentReaderStep final : public SyncStartStep {
 public:
  ConsentReaderStep(AppClientInfo& info, IConsentSdk& sdk) : _info(info), _sdk(sdk) {}

  // Services that collect data look for the player's answers in AppClientInfo before they start.
  void Execute(LoadContext&) override {
    if (!_info.IsMobile()) return;  // the form is only shown on phones
    const Answers answers = Read();
    Engine::Logger::Log(fmt::format("GDPR Result - User Need Consent: {0}, TCF Purposes: {1}, App Purposes: {2}",
                                    answers.UserNeedConsent, answers.TcfPurposes, answers.AppPurposes));
    _info.GdprData.UserNeedConsent = answers.UserNeedConsent;
    _info.GdprData.TcfPurposes.Set(answers.TcfPurposes);  // what the player allows to outside services
    _info.GdprData.AppPurposes.Set(answers.AppPurposes);  // what the player allows to the makers of the game
  }

 private:
  struct Answers {
    bool UserNeedConsent;                  // whether the law requires the player's consent
    std::string TcfPurposes, AppPurposes;  // for each purpose "1" if the player agrees, and "0" if not
  };

  // The keys come from the TCF, a standard for consent forms.
  Answers Read() {
    constexpr const char* noPurpose = "00000000000";  // a digit for each purpose; 0 means that the player refuses
    try {
      // Only a stored "0" says that the law doesn't apply. A player who hasn't been asked yet has allowed nothing.
      return {.UserNeedConsent = _sdk.StoredValue("IABTCF_gdprApplies") != "0",
              .TcfPurposes = _sdk.StoredValue("IABTCF_PurposeConsents").value_or(noPurpose),
              .AppPurposes = _sdk.StoredValue("IABTCF_PublisherConsent").value_or(noPurpose)};
    } catch (const std::exception& error) {
      Engine::Logger::LogError(
          fmt::format("[UmpHelper] Android Error: Failed to read SharedPreferences. Details: {}", error.what()));
      // If the answers can't be read, the game must behave as if the player had not agreed to anything.
      return {.UserNeedConsent = true, .TcfPurposes = noPurpose, .AppPurposes = noPurpose};
    }
  }

  AppClientInfo& _info;
  IConsentSdk& _sdk;
};

class CrashReporterStartStep final : public AsyncStartStep {
 public:
  CrashReporterStartStep(AppClientInfo& info, ICrashReporterSdk& sdk) : _info(info), _sdk(sdk) {}

  // The game starts even without the crash reporter.
  Awaiter<> Execute(LoadContext&, CancellationToken) override {
    if (!_info.IsMobile()) co_return;  // there is only a crash reporter on phones
    try {
      if (_info.GdprData.AllowsCrashReporter()) {
        co_await StartReporter();
      } else {
        StopReporter();  // it may still run if the player has withdrawn the consent and the game has reloaded
      }
    } catch (const std::exception& error) {
      Engine::Guard([this] { StopReporter(); });  // an error here is only logged
      Engine::Logger::LogError(error.what());
    }
  }

 private:
  void StopReporter() {
    if (!_sdk.IsRunning()) return;
    _sdk.DetachFromLog();
    _sdk.SetCollectionEnabled(false);
  }

  Awaiter<> StartReporter() {
    const std::optional<std::string> missing = co_await AnswerOf(_sdk.CheckAndFixDependencies(), "no answer");
    if (missing) throw Framework::Error("Could not resolve all dependencies of the crash reporter: " + *missing);
    _sdk.Start();
    _sdk.SetCollectionEnabled(_info.GdprData.AllowsCrashCollection());
    _sdk.AttachToLog();
    _info.AnalyticsAppInstanceId = co_await AnswerOf(_sdk.GetAppInstanceId(), "");
  }

  AppClientInfo& _info;
  ICrashReporterSdk& _sdk;
};

// This has to come after LoadClientConfigStep, which finds out which social networks are available.
class InitSocialServiceDataStep final : public SyncStartStep {
 public:
  explicit InitSocialServiceDataStep(SocialServiceData& data) : _data(data) {}

  void Execute(LoadContext&) override { _data.Init(); }

 private:
  SocialServiceData& _data;
};

const Services<ATTrackingStep, AdsConsentStep, ConsentReaderStep, CrashReporterStartStep, InitSocialServiceDataStep>
    services;

}  // namespace Zendrik::Game

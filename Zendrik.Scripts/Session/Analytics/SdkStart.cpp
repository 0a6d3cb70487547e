// Starts the SDKs of outside services at the beginning of each session, and tells them who plays.

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "Engine/Log/Logger.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Local.Network/SignIn/NetworkAuthModel.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/IdsAndNames.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"
#include "Zendrik.Scripts/Session/Links/DeepLinks.h"
#include "Zendrik.Scripts/Session/Links/Invitations.h"
#include "Zendrik.Scripts/Session/Running/SessionSteps.h"
#include "Zendrik.Scripts/Session/Sdks/AnalyticsSdk.h"
#include "Zendrik.Scripts/Session/Sdks/AttributionSdk.h"
#include "Zendrik.Scripts/Session/Sdks/CrashReporterSdk.h"

namespace Zendrik::Game {

// Adds the player's ids to all crash reports.
class CrashReporterSessionKeysController {
 public:
  CrashReporterSessionKeysController(Shared::IUser& user, const Network::NetworkModel& network, ICrashReporterSdk& sdk)
      : _user(user), _network(network), _sdk(sdk) {}

  void Init() {
    if (!_sdk.IsRunning()) return;                                       // for example without consent
    _sdk.SetCustomKey("pid", std::to_string(_user.PublicId().Value()));  // the id that other players see

    // The account's id is part of what the account service has sent at the sign-in.
    const std::optional<Network::AuthData>& signIn = _network.AuthModel.AuthData().Value();
    _sdk.SetUserId(signIn ? signIn->Uid : "");
    Engine::Logger::Log("The crash reporter knows the player", "client");
  }

 private:
  Shared::IUser& _user;
  const Network::NetworkModel& _network;
  ICrashReporterSdk& _sdk;
};

// Starts the service that finds out by which advertisement or invitation a player has come.
class AttributionInitController {
 public:
  AttributionInitController(const AppClientInfo& info, Shared::IUser& user, IAttributionSdk& sdk,
                            AttributionDeepLinkReceiver& links, InvitationLinkGenerator& invitations,
                            const AnalyticsModel& analytics)
      : _config(info.Attribution),
        _user(user),
        _sdk(sdk),
        _links(links),
        _invitations(invitations),
        _analytics(analytics) {}

  void Init() {
    if (!_config.Enabled) return;

    // First everything is set up, so that nothing is missed when the service starts.
    _sdk.EnableTcfDataCollection();  // lets the service read what the player has consented to
    _sdk.Initialize(_config.DevKey, _config.AppId);
    _invitations.Init(_config.InvitationsConfig);
    _links.Init();
    _sdk.ObserveStoreTransactions();  // lets the service count purchases by itself
    _sdk.SetDebug(false);
    _sdk.SetCustomerUserId(std::to_string(_user.PublicId().Value()));
    _sdk.SetAdditionalData(_analytics.AttributionIds());
    _sdk.Start();
    Engine::Logger::Log("Attribution has started", "client");
  }

 private:
  const AttributionConfig& _config;
  Shared::IUser& _user;
  IAttributionSdk& _sdk;
  AttributionDeepLinkReceiver& _links;
  InvitationLinkGenerator& _invitations;
  const AnalyticsModel& _analytics;
};

class AnalyticsInitController {
 public:
  AnalyticsInitController(Shared::IUser& user, const AppClientInfo& info, IAnalyticsSdk& sdk)
      : _user(user), _info(info), _sdk(sdk) {}

  void Init() {
    if (!_info.IsMobile()) return;  // the service exists only on phones
    _sdk.Initialize(_info.AnalyticsAppKey, std::to_string(_user.PublicId().Value()), _info.Version);
    Engine::Logger::Log("Analytics have started", "client");
    _sdk.CustomEvent("start_session", {{"device_id", _info.DeviceDigest()}, {"language_code", _info.LanguageCode}});
  }

 private:
  Shared::IUser& _user;
  const AppClientInfo& _info;
  IAnalyticsSdk& _sdk;
};

class InitThirdPartyAnalyticsStep final : public IInitialSessionStep {
 public:
  InitThirdPartyAnalyticsStep(CrashReporterSessionKeysController& crashReporter, AttributionInitController& attribution,
                              AnalyticsInitController& analytics)
      : _crashReporter(crashReporter), _attribution(attribution), _analytics(analytics) {}

  Awaiter<> Execute(CancellationToken) override {
    _crashReporter.Init();
    _attribution.Init();
    _analytics.Init();
    return Framework::ToAsync();
  }

 private:
  CrashReporterSessionKeysController& _crashReporter;
  AttributionInitController& _attribution;
  AnalyticsInitController& _analytics;
};

class AttributionConversionController final : public IStartable {
 public:
  explicit AttributionConversionController(IAttributionSdk& sdk) : _sdk(sdk) {}

  // ConversionData says by which advertisement the player has come to install the game, and AppOpenAttribution by which
  // one they have opened it now.
  void Start() override {
    using Framework::On;
    using Self = AttributionConversionController;
    _events[0] = _sdk.ConversionDataReceived.Listen(On<&Self::OnConversionDataSuccess>(this));
    _events[1] = _sdk.ConversionDataFailed.Listen(On<&Self::OnConversionDataFail>(this));
    _events[2] = _sdk.AppOpenAttributionReceived.Listen(On<&Self::OnAppOpenAttribution>(this));
    _events[3] = _sdk.AppOpenAttributionFailed.Listen(On<&Self::OnAppOpenAttributionFailure>(this));
    Engine::Logger::Log(fmt::format("[{0}]: started", Name), "client");
  }

 private:
  static constexpr std::string_view Name = "AttributionConversionController";

  // Writes to the log how the player has come to install the game.
  void OnConversionDataSuccess(const std::string& conversionData) {
    _sdk.Log("onConversionDataSuccess", conversionData);
    const auto data = nlohmann::json::parse(conversionData, nullptr, false);
    if (!data.is_object() || data.empty()) {
      return Engine::Logger::LogError("[OnConversionDataSuccess]: cannot read callback conversion data!", "client");
    }

    const auto textOf = [&](const char* key) {
      const auto found = data.find(key);
      return found != data.end() && found->is_string() ? found->get<std::string>() : "";
    };
    Engine::Logger::Log(fmt::format("[{0}]: install status: {1}", Name, textOf("af_status")), "client");

    const bool isByAdvertisement = textOf("af_status") == "Non-organic";
    if (!isByAdvertisement) return;
    Engine::Logger::Log(fmt::format("[OnConversionDataSuccess]: paid install with media source: {0}, campaign: {1}",
                                    textOf("media_source"), textOf("campaign")),
                        "client");
  }

  void OnConversionDataFail(const std::string& error) {
    Engine::Logger::LogError(fmt::format("[{0}]: conversion data fail with error: {1}", Name, error), "client");
    _sdk.Log("onConversionDataFail", error);
  }

  void OnAppOpenAttribution(const std::string& attributionData) { _sdk.Log("onAppOpenAttribution", attributionData); }

  void OnAppOpenAttributionFailure(const std::string& error) {
    Engine::Logger::LogError(fmt::format("[{0}]: app open attribution fail with error: {1}", Name, error), "client");
    _sdk.Log("onAppOpenAttributionFailure", error);
  }

  IAttributionSdk& _sdk;
  Framework::Subscription _events[4];
};

const Services<CrashReporterSessionKeysController, AttributionInitController, AnalyticsInitController,
               InitThirdPartyAnalyticsStep, AttributionConversionController>
    services;

}  // namespace Zendrik::Game

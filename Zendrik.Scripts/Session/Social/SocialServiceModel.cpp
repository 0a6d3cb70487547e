/*
 * Keeps the list of social networks offered on this device, and turns requests from features into
 * log-ins and log-outs there. SocialServiceModel does none of this work itself: it checks that the
 * network is available and raises a request, which SocialServiceController hears and carries out
 * on the network's component. The outcome comes back through SetAuthorization and SetState, so
 * callers watch those properties instead of getting a return value. Requests have no effect before
 * StartAsync has subscribed the controller.
 */
#include "Zendrik.Scripts/Session/Social/SocialServiceModel.h"

#include <fmt/format.h>

#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Text/EnumName.h"
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"
#include "Zendrik.Scripts/Session/Sdks/SocialLoginSdk.h"

namespace Zendrik::Game {
namespace {

using Network::SocialServiceState;
using Network::SocialType;

// "{0}" stands for the name of the social network.
void LogFor(SocialType type, fmt::format_string<std::string_view> line) {
  Engine::Logger::Log(fmt::format(line, IdOf(type)), "client");
}

void LogErrorFor(SocialType type, fmt::format_string<std::string_view> line) {
  Engine::Logger::LogError(fmt::format(line, IdOf(type)), "client");
}

}  // namespace

// Can be called again: it rebuilds both lists from nothing. Disposing an old component makes a
// log-in that is under way there fail, so whoever waits for it gets Left.
void SocialServiceData::Init() {
  _socialTypes.clear();
  // The list is emptied first, so that nobody finds an old component while it is being disposed.
  for (const SocialServiceInfo& old : std::exchange(_networks, {})) old.Component->Dispose();

  // Both conditions must hold. Otherwise both lists stay empty.
  if (_info.IsMobile() && _info.FacebookAvailable) {
    _networks.push_back({.Type = SocialType::Facebook,
                         .Component = std::make_unique<FacebookComponent>(_sdk),
                         .ConnectedAction = "fb_connected"});  // rewards the player for connecting this account
  }
  for (const SocialServiceInfo& network : _networks) {
    LogFor(network.Type, "available social service type: {0}");
    _socialTypes.push_back(network.Type);
  }
}

void SocialServiceModel::SetState(SocialServiceState state) {
  // Logged before the change, because SetValue overwrites the old state that the line shows.
  Engine::Logger::Log(fmt::format("social service model state set to {0} from {1}", Framework::EnumName(state),
                                  Framework::EnumName(_state.Value())),
                      "client");
  _state.SetValue(state);
}

void SocialServiceModel::LogIn(SocialType type) {
  // A refused request only leaves a line in the log. The state stays as it was, so nobody who
  // watches it is told.
  if (!_data.TryGetComponent(type)) {
    return LogErrorFor(type, "SocialServiceModel: Trying to login with not available social type: {0}");
  }
  LogFor(type, "Logging in with social type: {0}");
  LogInRequest.Call(type);  // the SocialServiceController logs the player in
}

void SocialServiceModel::LogOut(SocialType type) {
  if (!_data.TryGetComponent(type)) return LogErrorFor(type, "Trying to logout with not available social type: {0}");
  LogFor(type, "Logging out with social type: {0}");
  LogOutRequest.Call(type);
}

// If an earlier log-in at the social network is still valid, the player is logged in without being asked.
void SocialServiceModel::CheckExistingAuthorization(SocialType type) {
  // Unlike in LogIn and LogOut, a missing network is no error here.
  if (!_data.TryGetComponent(type)) {
    return LogFor(type, "Trying to check existing auth with not available social type: {0}");
  }
  LogFor(type, "Checking existing authorization with social type: {0}");
  CheckExistingAuthorizationRequest.Call(type);
}

const Tools::Property<SocialServiceModel::Authorization>& SocialServiceModel::GetAuthorization(SocialType type) {
  return _authorizations[type];
}

// With std::nullopt, the player is logged out.
void SocialServiceModel::SetAuthorization(SocialType type, Authorization authorization) {
  // Tells only whether there is an authorization, because its content includes a secret token.
  Engine::Logger::Log(fmt::format("Authorization with social type ({0}) is set to {1}", IdOf(type),
                                  authorization ? "SocialAuthorization" : ""),
                      "client");
  _authorizations[type].SetValue(std::move(authorization));
}

// Carries out what features ask for by the SocialServiceModel.
class SocialServiceController final : public IAsyncStartable, public IDisposable {
 public:
  SocialServiceController(const SocialServiceData& data, SocialServiceModel& model, ISocialLoginSdk& sdk)
      : _data(data), _model(model), _sdk(sdk) {}

  // Listens before the SDK is initialized, so a request that comes during the wait is already
  // handled.
  Awaiter<> StartAsync(CancellationToken) override {
    using Framework::On;
    using Self = SocialServiceController;
    _requests.push_back(_model.LogInRequest.OnCall.Listen(On<&Self::OnLogInRequest>(this)));
    _requests.push_back(_model.LogOutRequest.OnCall.Listen(On<&Self::OnLogOutRequest>(this)));
    _requests.push_back(_model.CheckExistingAuthorizationRequest.OnCall.Listen(On<&Self::OnCheckRequest>(this)));
    co_await _sdk.Initialize();
    Engine::Logger::Log("The social login is initialized", "client");
  }

  void Dispose() override {
    _logIns.Stop();
    _requests.clear();
  }

 private:
  void OnLogInRequest(SocialType type) { _logIns.Start(LogIn(type)); }

  void OnLogOutRequest(SocialType type) {
    BaseSocialComponent* const component = _data.TryGetComponent(type);
    if (!component) return _model.SetState(SocialServiceState::Error);
    _model.SetState(SocialServiceState::Process);
    component->LogOut();
    // Cleared before Success is set, so that whoever reacts to the state no longer finds the old
    // authorization.
    _model.SetAuthorization(type, std::nullopt);
    _model.SetState(SocialServiceState::Success);
  }

  // Logs the player in without asking them.
  void OnCheckRequest(SocialType type) {
    BaseSocialComponent* const component = _data.TryGetComponent(type);
    // A check that finds nothing, or fails, changes neither state nor authorization.
    // FacebookComponent wants more than a minute of validity left: a token that expires at
    // 1,000,000 ms counts at 930,000, but not at 940,000.
    if (component && component->AuthorizationExists()) _logIns.Start(TryLogin(type, *component));
  }

  // An unavailable network and a failed log-in both end in Error, but only the second writes the
  // warning.
  Awaiter<> LogIn(SocialType type) {
    BaseSocialComponent* const component = _data.TryGetComponent(type);
    if (component) {
      _model.SetState(SocialServiceState::Process);
      // `Own` makes sure that Dispose can end this log-in while it is under way.
      const bool isLoggedIn = co_await _logIns.Own(TryLogin(type, *component));
      if (isLoggedIn) co_return;  // TryLogin has set the state
      Engine::Logger::LogWarning("Can't get auth info", "client");
    }
    _model.SetState(SocialServiceState::Error);
  }

  Awaiter<bool> TryLogin(SocialType type, BaseSocialComponent& component) {
    // If the same FacebookComponent is asked to log in again meanwhile, this wait never ends, and
    // only the later log-in reports a result.
    const BaseSocialComponent::Result result = co_await component.LogIn();
    // Sets no state, because the callers differ: LogIn goes on to Error, while a check stays
    // silent.
    if (result.IsLeft()) co_return false;

    const Network::SocialAuthorization& authorization = result.AsRight();
    // An authorization without an expiration time is logged with 0.
    Engine::Logger::Log(fmt::format("SocialServiceController: authorization user id {0}, expiration time {1}",
                                    authorization.SocialUserId, authorization.ExpirationTime.value_or(0)),
                        "client");
    _model.SetAuthorization(type, authorization);
    _model.SetState(SocialServiceState::Success);
    co_return true;
  }

  const SocialServiceData& _data;
  SocialServiceModel& _model;
  ISocialLoginSdk& _sdk;
  std::vector<Framework::Subscription> _requests;
  // Holds the log-ins from both requests and checks, so that Dispose can stop them all.
  Framework::Tasks _logIns;
};

const Services<SocialServiceData, SocialServiceModel, SocialServiceController> services;

}  // namespace Zendrik::Game

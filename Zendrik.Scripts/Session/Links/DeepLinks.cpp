#include "Zendrik.Scripts/Session/Links/DeepLinks.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>

#include "Engine/Log/Logger.h"
#include "Engine/Scopes/ServiceClass.h"
#include "Orvane.Framework/Text/EnumName.h"
#include "Orvane.Framework/Text/Utf8.h"
#include "Zendrik.Scripts/Common/Application/UrlHelpers.h"
#include "Zendrik.Scripts/Session/Sdks/AttributionSdk.h"
#include "Zendrik.Scripts/Session/Sdks/SystemLinks.h"

namespace Zendrik::Game {
namespace {

constexpr std::size_t MaxLinkBytes = 8192;

bool IsWellFormed(const DeepLink& link) {
  std::string all = link.BaseUrl;
  for (const auto& [name, value] : link.Parameters) all.append("&").append(name).append("=").append(value);
  const auto isControl = [](unsigned char c) { return c < 0x20 || c == 0x7F; };
  return !link.BaseUrl.empty() && all.size() <= MaxLinkBytes && std::ranges::none_of(all, isControl) &&
         Framework::DecodeUtf8(all) == all;
}

std::string WithoutValues(const DeepLink& link) {
  std::vector<std::string_view> names;
  for (const auto& [name, value] : link.Parameters) names.push_back(name);
  return fmt::format("{} ({})", link.BaseUrl.substr(0, link.BaseUrl.find_first_of("?#")), fmt::join(names, ", "));
}

struct ParameterText {
  std::optional<std::string> operator()(std::monostate) const { return std::nullopt; }
  std::optional<std::string> operator()(bool value) const { return value ? "True" : "False"; }
  std::optional<std::string> operator()(const auto& value) const { return fmt::format("{}", value); }
};

const Engine::Services<EngineDeepLinkReceiver, AttributionDeepLinkReceiver, DeepLinkManager> services;

}  // namespace

Framework::Subscription IDeepLinkReceiver::Listen(Framework::Handler<const DeepLink&> handler) {
  Framework::Subscription subscription = _received.Listen(handler);
  if (_deepLink) handler(*_deepLink);
  return subscription;
}

void IDeepLinkReceiver::Receive(DeepLink link) {
  if (!IsWellFormed(link)) return Engine::Logger::LogWarning("deeplink refused: it is malformed", "client");
  Engine::Logger::Log("run deeplink: " + WithoutValues(link), "client");
  _deepLink = link;
  _received.Raise(link);
}

EngineDeepLinkReceiver::EngineDeepLinkReceiver(ISystemLinks& system)
    : _activations(system.LinkActivated.Listen(Framework::On<&EngineDeepLinkReceiver::OnDeepLinkActivated>(this))) {
  OnDeepLinkActivated(system.LaunchLink());
}

void EngineDeepLinkReceiver::OnDeepLinkActivated(const std::string& address) {
  if (address.empty()) return;
  const UrlHelpers::Parameters parameters = UrlHelpers::ParseUrlParams(address);
  Receive({address.substr(0, address.find('?')), TextMap(parameters.begin(), parameters.end())});
}

void AttributionDeepLinkReceiver::Init() {
  if (_resolutions.IsSubscribed()) return;
  _resolutions = _sdk.DeepLinkReceived.Listen(Framework::On<&AttributionDeepLinkReceiver::OnResolved>(this));
}

void AttributionDeepLinkReceiver::OnResolved(const ResolvedDeepLink& resolved) {
  using enum ResolvedDeepLink::Outcome;
  Engine::Logger::Log(fmt::format("deeplink OnDeepLinkReceived status: {0}", Framework::EnumName(resolved.Status)),
                      "client");
  if (resolved.Status == Error) Engine::Logger::Log("deeplink error: " + resolved.Error, "client");
  if (resolved.Status != Found) return;
  Engine::Logger::Log(resolved.IsDeferred ? "deeplink is deferred" : "deeplink is direct", "client");

  TextMap parameters;
  for (const auto& [name, value] : resolved.Parameters) {
    if (const std::optional<std::string> text = std::visit(ParameterText(), value)) parameters[name] = *text;
  }
  if (const auto address = parameters.find("af_dp"); address != parameters.end())
    Receive({address->second, parameters});
}

DeepLinkManager::DeepLinkManager(Engine::All<IDeepLinkReceiver> receivers) {
  for (IDeepLinkReceiver& receiver : receivers) {
    _receivers.push_back(receiver.Listen(Framework::On<&DeepLinkManager::OnReceived>(this)));
  }
}

Framework::Subscription DeepLinkManager::ListenToUpdates(Framework::Handler<> handler) {
  Framework::Subscription subscription = _updated.Listen(handler);
  if (_deepLink) handler();
  return subscription;
}

void DeepLinkManager::OnReceived(const Game::DeepLink& link) {
  _deepLink = link;
  _updated.Raise();
}

}  // namespace Zendrik::Game

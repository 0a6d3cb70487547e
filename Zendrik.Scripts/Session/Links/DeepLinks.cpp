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

// Anybody can send a link to a player, so the rest of the game only gets links with harmless texts.
bool IsWellFormed(const DeepLink& link) {
  if (link.BaseUrl.empty()) return false;
  std::string all = link.BaseUrl;
  for (const auto& [name, value] : link.Parameters) all.append("&").append(name).append("=").append(value);
  if (all.size() > MaxLinkBytes) return false;

  const auto isControlCharacter = [](unsigned char c) { return c < 0x20 || c == 0x7F; };
  if (std::ranges::any_of(all, isControlCharacter)) return false;

  const bool isValidUtf8 = Framework::DecodeUtf8(all) == all;  // invalid bytes would be replaced
  return isValidUtf8;
}

// Gives, for example, "https://example.com/invite (id, token)".
std::string WithoutValues(const DeepLink& link) {
  std::vector<std::string_view> names;
  for (const auto& [name, value] : link.Parameters) names.push_back(name);
  const std::string address = link.BaseUrl.substr(0, link.BaseUrl.find_first_of("?#"));
  return fmt::format("{} ({})", address, fmt::join(names, ", "));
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

// Called when the player has opened the game by a link, such as a friend's invitation.
void IDeepLinkReceiver::Receive(DeepLink link) {
  if (!IsWellFormed(link)) {
    Engine::Logger::LogWarning("deeplink refused: it is malformed", "client");
    return;
  }

  Engine::Logger::Log("run deeplink: " + WithoutValues(link), "client");  // the values may be secret

  _deepLink = link;  // for those who begin to listen later
  _received.Raise(link);
}

EngineDeepLinkReceiver::EngineDeepLinkReceiver(ISystemLinks& system)
    : _activations(system.LinkActivated.Listen(Framework::On<&EngineDeepLinkReceiver::OnDeepLinkActivated>(this))) {
  OnDeepLinkActivated(system.LaunchLink());
}

void EngineDeepLinkReceiver::OnDeepLinkActivated(const std::string& address) {
  if (address.empty()) return;
  const UrlHelpers::Parameters parameters = UrlHelpers::ParseUrlParams(address);
  Receive(
      {.BaseUrl = address.substr(0, address.find('?')), .Parameters = TextMap(parameters.begin(), parameters.end())});
}

void AttributionDeepLinkReceiver::Init() {
  if (_resolutions.IsSubscribed()) return;
  _resolutions = _sdk.DeepLinkReceived.Listen(Framework::On<&AttributionDeepLinkReceiver::OnResolved>(this));
}

// Called when the attribution service has looked up by which link the player has come.
void AttributionDeepLinkReceiver::OnResolved(const ResolvedDeepLink& resolved) {
  using enum ResolvedDeepLink::Outcome;
  Engine::Logger::Log(fmt::format("deeplink OnDeepLinkReceived status: {0}", Framework::EnumName(resolved.Status)),
                      "client");
  if (resolved.Status == Error) Engine::Logger::Log("deeplink error: " + resolved.Error, "client");
  if (resolved.Status != Found) return;
  // Deferred means that the player has tapped the link first, and installed the game afterwards.
  Engine::Logger::Log(resolved.IsDeferred ? "deeplink is deferred" : "deeplink is direct", "client");

  // The values may be numbers or empty, but the rest of the game only knows texts.
  TextMap parameters;
  for (const auto& [name, value] : resolved.Parameters) {
    const std::optional<std::string> text = std::visit(ParameterText(), value);
    if (text) parameters[name] = *text;
  }

  // The link itself is one of the parameters.
  const auto address = parameters.find("af_dp");
  if (address != parameters.end()) Receive({.BaseUrl = address->second, .Parameters = parameters});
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

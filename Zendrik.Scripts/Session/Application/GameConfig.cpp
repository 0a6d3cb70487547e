#include "Zendrik.Scripts/Session/Application/GameConfig.h"

#include <fmt/format.h>

#include "Engine/Log/Logger.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"

namespace Zendrik::Game {

std::string QVConnectionInfo::GetUrl() const {
  std::string_view rest = Address, scheme = "http";
  if (const std::size_t end = rest.find("://"); end != rest.npos) {
    scheme = rest.substr(0, end);
    rest.remove_prefix(end + 3);
  }
  std::string_view host = rest.substr(0, rest.find_first_of("/?#"));
  rest.remove_prefix(host.size());
  // The colons of an IPv6 address stand in brackets.
  if (const std::size_t port = host.find_last_of(":]"); port != host.npos && host[port] == ':')
    host = host.substr(0, port);
  return fmt::format("{}://{}:{}{}{}", scheme, host, Port, rest.starts_with('/') ? "" : "/", rest);
}

bool TechnicalWorksConfig::ConnectionRestartReady(const Framework::INow& now) const {
  constexpr double fiveMinutes = 300'000;
  return Enable && now.Get() >= static_cast<double>(StartTs) - fiveMinutes;
}

GameConfig::GameConfig(ClientConfig clientConfig, std::string analyticUrl)
    : AnalyticUrl(std::move(analyticUrl)), _clientConfig(std::move(clientConfig)) {
  TestEnvironment = StaticOptions::TestEnvironment;
}

std::vector<std::string> GameConfig::ConnectionUrls() const {
  std::vector<std::string> urls;
  for (const QVConnectionInfo& address : _clientConfig.ServerAddresses) urls.push_back(address.GetUrl());
  return urls;
}

void GameConfig::InitializeQvUrl(std::string url) {
  QvUrl = std::move(url);
  Engine::Logger::Log("QV URL: " + QvUrl);
}

}  // namespace Zendrik::Game

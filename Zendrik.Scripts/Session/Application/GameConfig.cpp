#include "Zendrik.Scripts/Session/Application/GameConfig.h"

#include <fmt/format.h>

#include "Engine/Log/Logger.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"

namespace Zendrik::Game {

// "example.com/v1" and port 80 give "http://example.com:80/v1".
std::string QVConnectionInfo::GetUrl() const {
  // The scheme and the host are taken from `rest`, so that the path is left over.
  std::string_view rest = Address;
  std::string_view scheme = "http";
  constexpr std::string_view schemeEnd = "://";
  const std::size_t schemeLength = rest.find(schemeEnd);
  if (schemeLength != rest.npos) {
    scheme = rest.substr(0, schemeLength);
    rest.remove_prefix(schemeLength + schemeEnd.size());
  }
  std::string_view host = rest.substr(0, rest.find_first_of("/?#"));
  rest.remove_prefix(host.size());

  // An IPv6 address has colons too, but in brackets: "[::1]". So only a colon after the last bracket begins a port.
  const std::size_t last = host.find_last_of(":]");
  const bool hasPort = last != host.npos && host[last] == ':';
  if (hasPort) host = host.substr(0, last);

  const std::string_view slash = rest.starts_with('/') ? "" : "/";
  return fmt::format("{}://{}:{}{}{}", scheme, host, Port, slash, rest);
}

bool TechnicalWorksConfig::ConnectionRestartReady(const Framework::INow& now) const {
  constexpr double fiveMinutes = 300'000;  // in milliseconds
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

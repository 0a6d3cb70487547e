#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Orvane.Local.Network/NetworkContext.h"

// The client configuration. The client downloads it at every start, to learn at which addresses the services are, and
// whether there is maintenance ("technical works").
namespace Zendrik::Game {

// The address of an account service, which is also called "QV".
struct QVConnectionInfo {
  std::string Address;
  std::int32_t Port = 0;

  // Address "example.com/v1" and Port 80 give "http://example.com:80/v1".
  std::string GetUrl() const;
};

// When the services will be down for maintenance.
struct TechnicalWorksConfig {
  bool Enable = false;
  std::int64_t StartTs = 0;   // milliseconds since 1970-01-01 UTC
  std::int64_t Duration = 0;  // milliseconds

  // Players have to stop from five minutes before the maintenance begins until Enable is set to false.
  bool ConnectionRestartReady(const Framework::INow& now) const;
};

// An entry of the client configuration. Each version of the client has an entry of its own. "Metadata" is the
// configuration of the game's rules, which the client downloads afterwards.
struct ClientConfig {
  std::int32_t Version = 0;
  TechnicalWorksConfig TechnicalWorks;
  std::vector<QVConnectionInfo> ServerAddresses;  // of account services
  std::vector<std::string> CdnUrls;
  std::optional<std::int32_t> MetadataVersion;
  std::vector<std::string> MetadataUrlPatterns;
  bool FacebookAvailable = true;
};

// The client configuration for this build, and other settings for the connection. It is made again whenever the game is
// loaded again.
class GameConfig : public Network::NetworkSettings {
 public:
  // In seconds, and only for requests that send analytics.
  static constexpr int TimeoutServer = 10;

  explicit GameConfig(ClientConfig clientConfig, std::string analyticUrl = {});

  const std::string AnalyticUrl;

  // The addresses of the account services. The client passes the first that answers to InitializeQvUrl.
  std::vector<std::string> ConnectionUrls() const;
  void InitializeQvUrl(std::string url);
  const std::vector<std::string>& CdnUrls() const { return _clientConfig.CdnUrls; }
  // The server may change this while the game runs.
  TechnicalWorksConfig& TechnicalWorks() { return _clientConfig.TechnicalWorks; }
  // The version of the game's rules, or nothing if the client takes those that are built into it.
  std::optional<std::int32_t> Version() const { return _clientConfig.MetadataVersion; }
  const std::vector<std::string>& UrlPatterns() const { return _clientConfig.MetadataUrlPatterns; }

 private:
  ClientConfig _clientConfig;
};

}  // namespace Zendrik::Game

#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Orvane.Local.Network/NetworkContext.h"

// What the client fetches at every start to learn where its services are.
namespace Zendrik::Game {

struct QVConnectionInfo {
  std::string Address;
  std::int32_t Port = 0;

  // With a scheme, "http" where it has none, the port, and a path.
  std::string GetUrl() const;
};

// Times are milliseconds, since 1970-01-01 UTC.
struct TechnicalWorksConfig {
  bool Enable = false;
  std::int64_t StartTs = 0;
  std::int64_t Duration = 0;

  // From five minutes before the start, for as long as it is enabled.
  bool ConnectionRestartReady(const Framework::INow& now) const;
};

struct ClientConfig {
  std::int32_t Version = 0;
  TechnicalWorksConfig TechnicalWorks;
  std::vector<QVConnectionInfo> ServerAddresses;  // of the account service
  std::vector<std::string> CdnUrls;
  std::optional<std::int32_t> MetadataVersion;
  std::vector<std::string> MetadataUrlPatterns;
  bool FacebookAvailable = true;
};

// The entry for this build as the rest of the client reads it, until the next reload.
class GameConfig : public Network::NetworkSettings {
 public:
  // How many seconds a request may take that brings rows of analytics. No other request goes by this.
  static constexpr int TimeoutServer = 10000;

  explicit GameConfig(ClientConfig clientConfig, std::string analyticUrl = {});

  const std::string AnalyticUrl;

  // One of them becomes the QvUrl.
  std::vector<std::string> ConnectionUrls() const;
  void InitializeQvUrl(std::string url);
  const std::vector<std::string>& CdnUrls() const { return _clientConfig.CdnUrls; }
  // The server may move it while the game runs.
  TechnicalWorksConfig& TechnicalWorks() { return _clientConfig.TechnicalWorks; }
  // Of the game's configuration.
  std::optional<std::int32_t> Version() const { return _clientConfig.MetadataVersion; }
  const std::vector<std::string>& UrlPatterns() const { return _clientConfig.MetadataUrlPatterns; }

 private:
  ClientConfig _clientConfig;
};

}  // namespace Zendrik::Game

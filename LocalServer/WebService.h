#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "Engine/Storage/Files.h"
#include "LocalServer/HttpServer.h"

namespace LocalServer {

// What the client asks of the web besides its account:
//
//   GET  /config.json            the client configuration, which names all the rest
//   GET  /configuration/VERSION  the game's configuration, compressed
//   POST /analytics              lines that are added to "Analytics.csv"
//   GET  /terms-of-service, /privacy-policy, /store   a few words in place of those pages
class WebService {
 public:
  static constexpr const char* AnalyticsFile = "Analytics.csv";
  // Takes the place of the one before when the file has grown to this size, and a new one begins.
  static constexpr const char* OldAnalyticsFile = "Analytics.old.csv";
  static constexpr std::uintmax_t MaxAnalytics = 64 << 20;

  // Milliseconds, the first since 1970. Those who are playing are told the start alone, so they must know the duration
  // before there is any maintenance.
  struct Window {
    std::int64_t Start = 0;
    std::int64_t Duration = 60 * 60 * 1000;
  };

  WebService(const Engine::Files& files, const HttpServer& http, std::span<const std::uint8_t> configuration)
      : _files(files), _http(http), _configuration(configuration) {}

  // Nothing for a request that is another's.
  std::optional<HttpAnswer> Handle(const HttpRequest& request) const;

  int ClientVersion = 1;  // the one that is served; clients of another are told to update
  std::optional<Window> Maintenance;

 private:
  std::string ClientConfiguration() const;
  HttpAnswer Collect(const std::string& lines) const;

  const Engine::Files& _files;
  const HttpServer& _http;
  const std::span<const std::uint8_t> _configuration;  // the game's
};

}  // namespace LocalServer

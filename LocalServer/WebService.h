#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "Engine/Storage/Files.h"
#include "LocalServer/HttpServer.h"

namespace LocalServer {

// Answers some of the client's web requests:
//
//   GET  /config.json            the client configuration, for example where the accounts are
//   GET  /configuration/VERSION  the game's configuration, compressed
//   POST /analytics              lines that are added to "Analytics.csv"
//   GET  /terms-of-service, /privacy-policy, /store   a few words instead of these pages
class WebService {
 public:
  static constexpr const char* AnalyticsFile = "Analytics.csv";
  // When Analytics.csv has grown to MaxAnalytics bytes, it is renamed to this, and a new file is begun.
  static constexpr const char* OldAnalyticsFile = "Analytics.old.csv";
  static constexpr std::uintmax_t MaxAnalytics = 64 << 20;

  // When maintenance starts, in milliseconds since 1970, and how many milliseconds it lasts.
  struct Window {
    std::int64_t Start = 0;
    std::int64_t Duration = 60 * 60 * 1000;
  };

  WebService(const Engine::Files& files, const HttpServer& http, std::span<const std::uint8_t> configuration)
      : _files(files), _http(http), _configuration(configuration) {}

  // Returns nothing if the request isn't for this service.
  std::optional<HttpAnswer> Handle(const HttpRequest& request) const;

  int ClientVersion = 1;  // clients of another version are told to update
  std::optional<Window> Maintenance;

 private:
  std::string ClientConfiguration() const;
  HttpAnswer Collect(const std::string& lines) const;

  const Engine::Files& _files;
  const HttpServer& _http;
  const std::span<const std::uint8_t> _configuration;  // the game's
};

}  // namespace LocalServer

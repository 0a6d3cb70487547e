#include "LocalServer/WebService.h"

#include <fmt/format.h>

#include <fstream>
#include <nlohmann/json.hpp>

#include "LocalGame/GameConfiguration.h"

namespace LocalServer {

std::optional<HttpAnswer> WebService::Handle(const HttpRequest& request) const {
  const std::string call = request.Method + " " + request.Path;
  if (call == "GET /config.json") return HttpAnswer{200, ClientConfiguration()};
  if (call == fmt::format("GET /configuration/{}", Zendrik::LocalGame::ConfigurationVersionOf(_configuration))) {
    return HttpAnswer{200, {_configuration.begin(), _configuration.end()}};
  }
  if (call == "POST /analytics") return Collect(request.Body);
  if (call == "GET /terms-of-service" || call == "GET /privacy-policy" || call == "GET /store") {
    return HttpAnswer{200,
                      "This game runs on your own machine, and sends nothing anywhere else.\n"
                      "Your account is kept in the game's data folder: delete that, and the account is gone.\n"
                      "A published build names its own pages in Content/Settings/BuildSettings.json.\n"
                      "\n"
                      "Dieses Spiel wird nur auf deinem eigenen Rechner gespielt und sendet sonst niemandem etwas.\n"
                      "Dein Konto liegt im Datenordner des Spiels: Ohne den Ordner ist auch das Konto weg.\n"};
  }
  return std::nullopt;
}

std::string WebService::ClientConfiguration() const {
  using Json = nlohmann::json;
  const Window window = Maintenance.value_or(Window{});
  const Json entry = {
      {"version", ClientVersion},
      {"technical_works",
       {{"enable", Maintenance.has_value()}, {"start_ts", window.Start}, {"duration", window.Duration}}},
      {"server_addresses", Json::array({{{"address", "http://" + _http.Host()}, {"port", _http.Port()}}})},
      {"cdn_urls", Json::array({_http.Url()})},
      {"metadata_version", Zendrik::LocalGame::ConfigurationVersionOf(_configuration)},
      {"metadata_url_patterns", Json::array({_http.Url() + "/configuration/{0}"})},
  };
  return Json{{"versions", Json::array({entry})}}.dump();
}

HttpAnswer WebService::Collect(const std::string& lines) const {
  if (lines.empty()) return {400, ""};
  std::filesystem::create_directories(_files.Folder());
  std::error_code isNew;
  const std::uintmax_t size = std::filesystem::file_size(_files.Path(AnalyticsFile), isNew);
  if (!isNew && size >= MaxAnalytics) {
    std::filesystem::rename(_files.Path(AnalyticsFile), _files.Path(OldAnalyticsFile));
  }
  std::ofstream file(_files.Path(AnalyticsFile), std::ios::app | std::ios::binary);
  file << lines << (lines.ends_with('\n') ? "" : "\n") << std::flush;
  return {file ? 200 : 500, ""};
}

}  // namespace LocalServer

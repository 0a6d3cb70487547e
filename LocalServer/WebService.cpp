#include "LocalServer/WebService.h"

#include <fmt/format.h>

#include <fstream>
#include <nlohmann/json.hpp>

#include "Engine/Storage/Flushing.h"
#include "LocalGame/GameConfiguration.h"

namespace LocalServer {

namespace {

constexpr const char* AboutThisGame =
    "This game runs on your own machine, and sends nothing anywhere else.\n"
    "All accounts of this server are kept in {0}: delete that folder, and they are gone.\n"
    "A published build names its own pages in Content/Settings/BuildSettings.json.\n"
    "\n"
    "Dieses Spiel wird nur auf deinem eigenen Rechner gespielt und sendet sonst niemandem etwas.\n"
    "Alle Konten dieses Servers liegen in {0}: Ohne den Ordner sind sie weg.\n";

// Others on this machine must not see what the player does. If the file belongs to another user, it stays as it is.
void HideFromOthers(const std::filesystem::path& file) {
  using std::filesystem::perms;
  std::error_code error;
  std::filesystem::permissions(file, perms::owner_read | perms::owner_write, error);
}

}  // namespace

std::optional<HttpAnswer> WebService::Handle(const HttpRequest& request) const {
  const std::string call = request.Method + " " + request.Path;
  const int configurationVersion = Zendrik::LocalGame::ConfigurationVersionOf(_configuration);
  if (call == "GET /config.json") return HttpAnswer{200, ClientConfiguration()};
  if (call == fmt::format("GET /configuration/{}", configurationVersion)) {
    return HttpAnswer{200, {_configuration.begin(), _configuration.end()}};
  }
  if (call == "POST /analytics") {
    HttpAnswer answer;
    Engine::WaitForDisk([&] { answer = Collect(request.Body); });
    return answer;
  }
  // A published game has a page of its own for each of these.
  if (call == "GET /terms-of-service" || call == "GET /privacy-policy" || call == "GET /store") {
    return HttpAnswer{200, fmt::format(AboutThisGame, std::filesystem::absolute(_files.Folder()).string())};
  }
  return std::nullopt;
}

// The client reads this first when it starts.
std::string WebService::ClientConfiguration() const {
  using Json = nlohmann::json;
  // Send the usual duration even if no maintenance is planned. If it is announced while somebody plays, their client is
  // told when it begins, but not how long it takes.
  const Window window = Maintenance.value_or(Window{});  // by default, a Window lasts an hour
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

// Clients report what players do in the game. Adds these lines to a file.
HttpAnswer WebService::Collect(const std::string& lines) const {
  if (lines.empty()) return {400, ""};

  const std::filesystem::path path = _files.Path(AnalyticsFile);
  if (std::filesystem::exists(path) && std::filesystem::file_size(path) >= MaxAnalytics) {
    HideFromOthers(path);  // an older version may have left it readable
    std::filesystem::rename(path, _files.Path(OldAnalyticsFile));
  }

  std::ofstream file(path, std::ios::app | std::ios::binary);
  if (!file) return {500, ""};
  HideFromOthers(path);

  const std::uintmax_t sizeBefore = std::filesystem::file_size(path);
  file << lines << (lines.ends_with('\n') ? "" : "\n");
  file.close();
  if (file) return {200, ""};

  // The disk may be full, so that only half a line was written. Cut it off again: it would spoil the next line.
  std::filesystem::resize_file(path, sizeBefore);
  return {500, ""};
}

}  // namespace LocalServer

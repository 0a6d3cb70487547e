#include "Zendrik.Scripts/Common/Application/UrlHelpers.h"

#include <algorithm>

#include "Engine/Log/Logger.h"

namespace Zendrik::Game::UrlHelpers {

Parameters ParseUrlParams(std::string_view url) {
  Parameters parameters;
  std::size_t at = url.find('?');
  if (url.empty()) {
    Engine::Logger::LogWarning("Empty url was passed", std::string_view("client"));
  } else if (at == url.npos) {
    Engine::Logger::LogError("No url params found", std::string_view("client"));
  }
  while (at < url.size()) {
    const std::size_t end = std::min(url.find('&', at + 1), url.size());
    const std::string_view part = url.substr(at + 1, end - at - 1);
    if (const std::size_t equals = part.find('='); equals != part.npos) {
      parameters.Set(std::string(part.substr(0, equals)), std::string(part.substr(equals + 1)));
    }
    at = end;
  }
  return parameters;
}

std::string AppendUrlParams(std::string_view input, const Parameters& urlParams) {
  std::string query;
  for (const auto& [key, value] : urlParams) query += (query.empty() ? "" : "&") + key + "=" + value;
  return std::string(input) + "?" + query;
}

}  // namespace Zendrik::Game::UrlHelpers
